/*
 * Covers how a guild's members pay for items in the team store and how far each item is funded.
 * Contributions go out as guild requests to the fake services, while balances come from bank
 * wallets, read either through an override function or from the fake bank. The override is shared
 * state that replaces the request altogether, so tests that install it expect no calls. The last
 * test covers the percentage arithmetic alone.
 */
#include "orvel/game_services_test.h"
#include "orvel/guilds/guild_config.h"
#include "orvel/team_store/team_store.h"

using namespace Orvel;
using namespace Orvel::TeamWebRequests;

namespace {

class TeamStore : public GameServicesTest {
protected:
	TeamStore()
	{
		// The renewal callback answers with an empty member, so the guild and key that the tests
		// find in the headers come from the update below.
		GuildConfig::Initialize([]() -> Task<Vessa::Guild_GetMemberResponse> { co_return Vessa::Guild_GetMemberResponse(); });
		GuildConfig::Update("g", "key");
		reply.body = R"({"PlayerBalance":7,"ItemBalance":30})";
	}

	// The last four entries have no team trophy price above zero or no name, and none of them may
	// turn up among the contributions.
	const TrophyStoreBankData catalogue = FromJsonText<TrophyStoreBankData>(R"({"items":{
		"Flag":{"cost":{"maxTeamTrophies":8}}, "DailyTeamPower":{"cost":{"maxTeamTrophies":40}},
		"EventTeamRelicOak":{"cost":{"maxTeamTrophies":5}}, "Free":{"cost":{"trophies":3,"maxTeamTrophies":0}},
		"Unpriced":{}, "Gone":null, "":{"cost":{"maxTeamTrophies":1}}}})");
};

TEST_F(TeamStore, AContributionIsAGuildRequest)
{
	// An empty event id is sent as NO_EVENT and not left blank.
	const std::pair<const char*, const char*> cases[] = {
		{"e", R"({"EventId":"e","ItemId":"Flag","Amount":1})"}, {"", R"({"EventId":"NO_EVENT","ItemId":"Flag","Amount":1})"}};
	for (const auto& [eventId, body] : cases) {
		const ContributionResponse response = Outcome(Team_ContributeTrophies(player, "Flag", 1, eventId));
		EXPECT_EQ(ToJsonText(response), R"({"Error":null,"PlayerBalance":7,"ItemBalance":30})");
		const FakeServices::Call& sent = services->calls.back();
		EXPECT_EQ(sent.path, "/store/contribute");
		EXPECT_EQ(sent.request.body, body);
		EXPECT_EQ(sent.request.headers.Get("Player-Id"), "a@b.c");
		EXPECT_EQ(sent.request.headers.Get("Guild-Id"), "g");
		EXPECT_EQ(sent.request.headers.Get("Ct-Token"), "key");
	}
}

TEST_F(TeamStore, NothingIsSentWithoutAnItemAnAmountOrACatalogue)
{
	// The amount is zero here too, so the exception shows that the item is checked first. A zero
	// amount alone gives an error response with balances of -1.
	EXPECT_THROW(Outcome(Team_ContributeTrophies(player, "", 0, "e")), std::invalid_argument);
	EXPECT_EQ(ToJsonText(Outcome(Team_ContributeTrophies(player, "Flag", 0, "e"))),
		R"({"Error":"NOT_ENOUGH_TROPHIES","PlayerBalance":-1,"ItemBalance":-1})");
	EXPECT_FALSE(Outcome(Team_GetItemsContributions(player, "g", "e", {}, 3)));
	EXPECT_TRUE(services->calls.empty());
}

TEST_F(TeamStore, EachItemIsFundedFromTheGuildsWalletOrTheEvents)
{
	// The 99s are decoys: one of them in the result would mean that an item was read from the
	// wrong wallet. Any other owner throws, which the last read relies on.
	OverrideBankFunction([](std::string owner, std::string name) -> Task<Wallet> {
		if (owner + ' ' + name == "Guild_g teamTrophyStore")
			co_return Wallet{{"Flag", 3}, {"DailyTeamPower", 99}, {"EventTeamRelicOak", 99}};
		if (owner + ' ' + name == "Guild_g_e teamTrophyStore")
			co_return Wallet{{"Flag", 99}, {"DailyTeamPower", 1}, {"DailyTeamPower1", 2}, {"EventTeamRelicOak", 4}};
		throw std::runtime_error("no such wallet");
	});
	// The count of 2 adds DailyTeamPower0 and DailyTeamPower1 beside the plain item, each at its
	// price of 40. A balance that the wallet lacks counts as 0.
	const ContributionsByItem expected = {{"Flag", {3, 8}}, {"DailyTeamPower", {1, 40}}, {"DailyTeamPower0", {0, 40}},
		{"DailyTeamPower1", {2, 40}}, {"EventTeamRelicOak", {4, 5}}};
	EXPECT_EQ(Outcome(Team_GetItemsContributions(player, "g", "e", catalogue, 2)), expected);
	EXPECT_THROW(Outcome(Team_GetItemsContributions(player, "g", "other", catalogue, 2)), std::runtime_error);
	EXPECT_TRUE(services->calls.empty());
}

TEST_F(TeamStore, WithoutAnEventOnlyTheGuildsWalletIsFetched)
{
	reply = FakeServices::Signed(R"({"wallets":{"teamTrophyStore":{"currencies":{"Flag":6,"EventTeamRelicOak":4}}}})");
	// The relic's 4 in the guild's wallet is ignored, because that item is funded only by an
	// event's wallet and there is no event.
	const ContributionsByItem expected = {{"Flag", {6, 8}}, {"DailyTeamPower", {0, 40}}, {"EventTeamRelicOak", {0, 5}}};
	EXPECT_EQ(Outcome(Team_GetItemsContributions(player, "g", "", catalogue, 0)), expected);
	ASSERT_EQ(services->calls.size(), 1u);
	EXPECT_EQ(services->calls[0].path, "/bank/balances");
	EXPECT_EQ(services->calls[0].data, R"({"accountHolder":"Guild_g","wallets":["teamTrophyStore"]})");
}

TEST_F(TeamStore, AReadUnderWayOutlivesTheOverrideThatBeganIt)
{
	auto wallet = std::make_shared<Wallet>(Wallet{{"Flag", 3}});
	const std::weak_ptr<Wallet> captured = wallet;
	// The pointer is moved into the function, so the test keeps only a weak one. The coroutine
	// reads the capture after its delay and would find it destroyed if the read did not keep the
	// function alive.
	OverrideBankFunction([wallet = std::move(wallet)](std::string, std::string) -> Task<Wallet> {
		co_await Delay(1s);
		co_return *wallet;
	});
	const Task<Wallet> read = GetBankWallet(player, "owner", "name");
	OverrideBankFunction(nullptr);
	ASSERT_FALSE(captured.expired());
	EXPECT_EQ(Outcome(read), (Wallet{{"Flag", 3}}));
}

TEST(TeamStoreFunding, HalvesOfAPercentGoToTheEvenNeighbour)
{
	// 1 of 8 is 12.5 and gives 12, 3 of 8 is 37.5 and gives 38. The result stops at 100, a price
	// of 0 gives 0, and 1 << 29 times 100 must not overflow 32 bits.
	const std::array<int32_t, 3> cases[] = {{1, 8, 12}, {3, 8, 38}, {8, 8, 100}, {9, 8, 100}, {5, 0, 0}, {1 << 29, 1 << 30, 50}};
	for (const auto& [balance, price, percentage] : cases)
		EXPECT_EQ((TeamStoreItemContributions{balance, price}.PercentageFunded()), percentage) << balance << " of " << price;
}

} // namespace
