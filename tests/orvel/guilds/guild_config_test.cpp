/*
 * Checks how a guild key is kept and renewed, how error codes are translated and which server ids
 * are accepted. GuildConfig holds one shared state, which Update fills, Validate renews when
 * needed and Reset clears. The fixture's callback hands out a task that finishes only when the
 * test calls Answer, so a renewal can be answered beforehand or left open while the state changes.
 */
#include "orvel/guilds/error_messages.h"
#include "orvel/guilds/event_requests.h"
#include "orvel/guilds/guild_config.h"
#include "support/services/fake_services.h"
#include "vessa/errors/errors.h"

using namespace Orvel;

namespace {

class GuildKeys : public testing::Test {
protected:
	GuildKeys()
	{
		GuildConfig::Initialize([this] {
			++refreshes;
			return answer.GetTask();
		});
	}

	// Called before Validate, it makes the renewal finish at once; called after, it ends one that
	// is under way.
	void Answer(const char* guildId, const char* key)
	{
		answer.SetResult(Vessa::Guild_GetMemberResponse{{.guildID = guildId}, key});
	}

	TaskCompletionSource<Vessa::Guild_GetMemberResponse> answer;
	int refreshes = 0;
	// Bound once, yet it shows later updates, renewals and resets.
	const GuildConfig& guild = GuildConfig::Current();
};

TEST_F(GuildKeys, AKeyIsRenewedAfter55MinutesOfItsLastUpdate)
{
	GuildConfig::Update("g", "first");
	Clock::Advance(30min);
	GuildConfig::Update("g", "second");
	// The first key is now 84 min 59 s old but the last update only 54 min 59 s, so no renewal is
	// due. One second later, at exactly 55 minutes, it is.
	Clock::Advance(55min - 1s);
	Answer("other", "fresh");
	Outcome(GuildConfig::Validate());
	EXPECT_EQ(refreshes, 0);

	Clock::Advance(1s);
	Outcome(GuildConfig::Validate());
	// The first call stored a new key with a new time, so this one asks for nothing.
	Outcome(GuildConfig::Validate());
	EXPECT_EQ(refreshes, 1);
	EXPECT_EQ(guild.GuildId + ' ' + guild.GuildToken->GuildKey, "other fresh");
}

TEST_F(GuildKeys, ARenewalMustBringAGuildAndAGoodKey)
{
	for (const auto& [guildId, key] : {std::pair{"g", "ERROR"}, {"g", ""}, {"", "key"}}) {
		// The last round's task is already finished, so each round needs a new source.
		answer = {};
		Answer(guildId, key);
		// A key of ERROR counts as unusable whatever its age, which forces a renewal in each of
		// the three rounds.
		GuildConfig::Update("g", "ERROR");
		EXPECT_THROW(Outcome(GuildConfig::Validate()), Vessa::InvalidOperationException) << guildId << '/' << key;
	}
	EXPECT_EQ(refreshes, 3);

	// An exception from the callback reaches the caller of Validate unchanged.
	GuildConfig::Initialize([]() -> Task<Vessa::Guild_GetMemberResponse> { throw Vessa::NetworkException("url", "down"); });
	GuildConfig::Update("g", "");
	EXPECT_THROW(Outcome(GuildConfig::Validate()), Vessa::NetworkException);

	// Without a callback Validate fails, even right after an update with a usable key.
	GuildConfig::Initialize(nullptr);
	GuildConfig::Update("g", "key");
	EXPECT_THROW(Outcome(GuildConfig::Validate()), Vessa::InvalidOperationException);
}

TEST_F(GuildKeys, AResetHoldsAgainstARenewalUnderWay)
{
	GuildConfig::Update("g", "ERROR");
	const Task<> renewing = GuildConfig::Validate();
	GuildConfig::Reset();
	Answer("g", "late");
	EXPECT_THROW(Outcome(renewing), Vessa::InvalidOperationException);
	// After a reset there is no guild to renew for, so this fails without calling back, and
	// refreshes stays at 1.
	EXPECT_THROW(Outcome(GuildConfig::Validate()), Vessa::InvalidOperationException);
	EXPECT_EQ(refreshes, 1);
	EXPECT_EQ(guild.GuildId, "");
}

TEST_F(GuildKeys, ALateRenewalDoesNotBringBackTheFormerGuild)
{
	GuildConfig::Update("former", "ERROR");
	const Task<> renewing = GuildConfig::Validate();
	GuildConfig::Reset();
	GuildConfig::Update("next", "key");
	Answer("former", "late");
	// The late answer is dropped, but the waiting call still succeeds because the next guild has a
	// usable key by then.
	Outcome(renewing);
	EXPECT_EQ(guild.GuildId + ' ' + guild.GuildToken->GuildKey, "next key");
}

TEST(ErrorCodes, OnlyTheExactCodeHasAPublicOne)
{
	using namespace ErrorMessageExtensions;
	EXPECT_EQ(GetErrorCode("GUILD_MISSMATCH"), "ZEK449");
	EXPECT_EQ(GetErrorCode("QUEST_NOT_COMPLETED"), "BNJYCF");
	EXPECT_EQ(GetErrorMessage("INVALID_USER_TICKETS_ID"), ErrorMessages::InvalidUserEntryId);
	// The lookup is exact, including case and the doubled S. Unknown codes get P2UBEJ from one
	// function and P3UBEX from the other.
	for (const auto& unknown : std::vector<Vessa::MaybeText>{"guild_missmatch", "INVALID_USER_ENTRY_ID", "", std::nullopt}) {
		EXPECT_EQ(GetErrorCode(unknown), "P2UBEJ");
		EXPECT_EQ(GetErrorMessage(unknown), (ErrorMessage{"UNKNOWN", "P3UBEX"}));
	}
}

TEST(ServerIds, TheContestTakesPositive32BitIds)
{
	constexpr uint64_t kLargest = 2'147'483'647;
	UserServerIds ids = {kLargest, kLargest, 1};
	EXPECT_TRUE(ids.IsValidForCt());
	EXPECT_EQ(ids.CtGuildEntryId(), 2'147'483'647);
	// The largest signed 32-bit value passes, and one more is refused, as is a zero in any of the
	// three places.
	for (const UserServerIds& bad : {UserServerIds{kLargest + 1, 1, 1}, {1, kLargest + 1, 1}, {0, 1, 1}, {1, 0, 1}, {1, 1, 0}})
		EXPECT_FALSE(bad.IsValidForCt()) << ToJsonText(bad);

	ids.SetCtUserEntryId(-1);
	// The id is stored as unsigned 64-bit, where -1 wraps to the largest value. Reading it back as
	// a contest id throws instead of returning -1.
	EXPECT_EQ(ids.UserEntryId, UINT64_MAX);
	EXPECT_THROW(ids.CtUserEntryId(), std::out_of_range);
}

} // namespace
