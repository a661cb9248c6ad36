#pragma once

#include "vessa/deployment.h"
#include "vessa/utils/values.h"

namespace Orvel {

// What the game services' client knows about the game. The player service fills it in, and resets it at log-out.
struct Config {
	using LogHook = std::function<void(const std::string&)>;

	static const Config& Current();
	static void Initialize(Config config);
	static void Reset() { Initialize({}); }

	// These two outlast a reset.
	static TimeSpan WebRequestTimeout;
	static TimeSpan SweepstakesCacheTime;

	// Throws InvalidOperationException unless a request could be made with this.
	void Validate() const;
	const std::string& ApiUrl() const { return Vessa::GetUrlsForEnum(Environment).gameServices; }

	int32_t AppId = -1;
	int32_t SkuId = -1;
	std::function<DateTime()> GetServerTime;

	// Gives an empty text while nobody is signed in.
	std::function<std::string()> GetVessaSession;
	Vessa::Environments Environment = Vessa::Environments::STAGING;
	LogHook Log;
	LogHook LogWarning;
	LogHook LogError;
};

} // namespace Orvel
