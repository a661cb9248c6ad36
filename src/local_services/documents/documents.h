#pragma once

#include "local_services/local_services.h"

namespace Local {

// The fixed table of what the game downloads. The entity tag of each document is a hash of its bytes.
class Documents final : public Module {
public:
	// The plain JSON of a document as it stands at that time. It is asked at every request.
	using Source = std::function<std::string(DateTime now)>;

	explicit Documents(LocalServices& services);

	// Signs and scrambles it. Throws std::logic_error when the game could not read the present text back.
	void ServeSettings(Source settings);
	void ServeBankCatalogue(std::string catalogue);

private:
	LocalServices& services;
};

} // namespace Local
