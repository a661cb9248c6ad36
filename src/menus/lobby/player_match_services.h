#pragma once

#include "simbridge/client/client_bridge.h"
#include "simbridge/configured/configured_services.h"

// For a bridge of the player who is signed in when it is made.
class PlayerClientServices final : public ClientServices {
public:
	PlayerClientServices();

	std::string GetText(const std::string& locsKey) const override;
	Task<std::string> GetAppropriateDisplayName(std::string accountId) override;
};

// For a match in this process, under the settings document that it began with. Only the services can pay, so it earns nothing.
class PlayerMatchServices final : public ConfiguredServices {
public:
	PlayerMatchServices();

	int CurrentDailyChallengeId() const override;
	std::string RankedSeasonStormId() const override;
	std::string EventStormId() const override;

	void CopyToClipboard(const std::string& report) override;

private:
	explicit PlayerMatchServices(std::shared_ptr<const Sku> document);

	const std::shared_ptr<const Sku> document;
};
