/*
 * Keeps one configuration for the whole client, replaced as a whole by Initialize and read through
 * Current.
 */
#include "orvel/config.h"

#include "engine/core/global_state.h"
#include "vessa/errors/errors.h"

namespace Orvel {
namespace {

constexpr TimeSpan kUsualTimeout = 15s;
constexpr TimeSpan kUsualSweepstakesCacheTime = 5s;

Config current;

const GlobalState reset([] {
	// This puts back only the current configuration, so the two static times need their own lines.
	Config::Reset();
	Config::WebRequestTimeout = kUsualTimeout;
	Config::SweepstakesCacheTime = kUsualSweepstakesCacheTime;
});

} // namespace

TimeSpan Config::WebRequestTimeout = kUsualTimeout;
TimeSpan Config::SweepstakesCacheTime = kUsualSweepstakesCacheTime;

const Config& Config::Current()
{
	return current;
}

void Config::Initialize(Config config)
{
	current = std::move(config);
}

void Config::Validate() const
{
	// The default ids of -1 fail here, so a configuration fresh from Reset is refused.
	if (AppId < 1 || SkuId < 1 || !GetVessaSession)
		throw Vessa::InvalidOperationException("The game services are not configured");
}

} // namespace Orvel
