#pragma once

#include "local_services/economy/calendar.h"
#include "local_services/local_services.h"

struct Sku;

namespace Local {

// The rules of content/services/economy, and the two documents that tell the game of them. It needs the Documents.
class Economy final : public Module {
public:
	// Throws a JsonError that names the file and the field of every mistake in the content.
	explicit Economy(LocalServices& services);

	// Plain JSON, neither signed nor scrambled. It changes only at midnight UTC.
	const std::string& SettingsDocument(DateTime now) const;

	const EconomyContent& content;

	// The sections of the settings document, all of them present. Its events are empty: ask the calendar.
	const Sku& settings;
	const Calendar calendar;

private:
	mutable std::string settingsDocument;
	mutable int64_t settingsDay = 0;
};

} // namespace Local
