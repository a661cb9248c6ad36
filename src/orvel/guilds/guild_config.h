#pragma once

#include "engine/core/task.h"
#include "vessa/models/guild.h"

namespace Orvel {

namespace Constants {

inline constexpr TimeSpan GuildTokenLife = 1h;
inline constexpr std::string_view FailedGuildKey = "ERROR";

// Names for the host's own use.
inline constexpr std::string_view CtBadgesWalletName = "CtBadges";
inline constexpr std::string_view VessaCtFolder = "ct";
inline constexpr std::string_view VessaBossRushFolder = "bossRush";

std::string GetGuildWalletId(const std::string& guildId);
std::string GetGuildEventWalletId(const std::string& guildId, const std::string& eventId);

} // namespace Constants

// The short-lived key that proves membership of a guild. It ages in real time, whatever the server's clock says.
struct GuildToken {
	explicit GuildToken(std::string token) { Refresh(std::move(token)); }

	static TimeSpan Now();

	void Refresh(std::string guildKey);
	bool IsValid() const;

	std::string GuildKey;
	TimeSpan CreationTime;
};

// The guild that requests speak for. The host names it; from then on its key is renewed through the host's callback.
struct GuildConfig {
	using GuildInfoSource = std::function<Task<Vessa::Guild_GetMemberResponse>()>;

	static const GuildConfig& Current();
	static void Initialize(GuildInfoSource getGuildInfo);
	static void Update(std::string guildId, std::string guildKey);

	// Keeps the callback. Requests fail until the next Update.
	static void Reset();

	// Renews a stale key. Fails with InvalidOperationException unless there are a guild and a good key afterwards.
	static Task<> Validate();

	// Empty without a guild.
	std::string GuildId;
	std::optional<Orvel::GuildToken> GuildToken;
	GuildInfoSource GetGuildInfo;

private:
	static Task<> RefreshGuildToken();
};

} // namespace Orvel
