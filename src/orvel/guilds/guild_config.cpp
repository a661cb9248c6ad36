#include "orvel/guilds/guild_config.h"

#include "engine/core/global_state.h"
#include "vessa/errors/errors.h"

namespace Orvel {
namespace {

// A key is given up this long before it runs out.
constexpr TimeSpan kRenewalMargin = 5min;

GuildConfig current;
const GlobalState reset([] { current = {}; });

} // namespace

std::string Constants::GetGuildWalletId(const std::string& guildId)
{
	return "Guild_" + guildId;
}

std::string Constants::GetGuildEventWalletId(const std::string& guildId, const std::string& eventId)
{
	return GetGuildWalletId(guildId) + '_' + eventId;
}

TimeSpan GuildToken::Now()
{
	return std::chrono::round<std::chrono::milliseconds>(Clock::RealTimeSpan());
}

void GuildToken::Refresh(std::string guildKey)
{
	GuildKey = std::move(guildKey);
	CreationTime = Now();
}

bool GuildToken::IsValid() const
{
	return !GuildKey.empty() && GuildKey != Constants::FailedGuildKey &&
		Now() < CreationTime + Constants::GuildTokenLife - kRenewalMargin;
}

const GuildConfig& GuildConfig::Current()
{
	return current;
}

void GuildConfig::Initialize(GuildInfoSource getGuildInfo)
{
	current.GetGuildInfo = std::move(getGuildInfo);
}

void GuildConfig::Update(std::string guildId, std::string guildKey)
{
	current.GuildId = std::move(guildId);
	current.GuildToken.emplace(std::move(guildKey));
}

void GuildConfig::Reset()
{
	current.GuildId.clear();
	current.GuildToken.reset();
}

Task<> GuildConfig::Validate()
{
	if (current.GetGuildInfo && current.GuildToken && !current.GuildToken->IsValid())
		co_await RefreshGuildToken();
	if (!current.GetGuildInfo || !current.GuildToken || !current.GuildToken->IsValid() || current.GuildId.empty())
		throw Vessa::InvalidOperationException("");
}

Task<> GuildConfig::RefreshGuildToken()
{
	// A copy, since the host may replace its callback during the wait.
	const GuildInfoSource getGuildInfo = current.GetGuildInfo;
	const std::string guildId = current.GuildId;
	const Vessa::Guild_GetMemberResponse member = co_await getGuildInfo();

	// A late answer must not undo a reset, nor a move to another guild.
	if (current.GuildToken && current.GuildId == guildId)
		Update(member.guildModel.guildID, member.guildKey);
}

} // namespace Orvel
