// An opponent who means ill, against the whole game and the real services. From some phase of the match on, the stranger says
// what does not belong there, once or over and over. Whatever it is, the player has something to press within a minute and loses
// nothing, and the stranger gains nothing.
//
// By default the messages come together. This tries each of them alone:
//     ZUV_STRANGERS=1 build/release/bin/lobby_screens_tests --gtest_filter='*Stranger*'

#include "engine/app/survey.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "local_services/bank/bank.h"
#include "menus/lobby/lobby_test.h"
#include "settings/document/sku_settings.h"
#include "simulation/match/match_simulator.h"
#include "support/match/stranger.h"

namespace {

class AStranger : public LobbyTest, public testing::WithParamInterface<std::tuple<Phase, Mischief>> {
protected:
	Vessa::LobbyModel MeetStranger()
	{
		BootToMainMenu();
		Open<RankedSeasonLobbyMenuData>(SkuSettings::GetActiveEvent<RankedSeasonEvent>(), GameInfo::RankedSeason);
		WaitUntil([&] { return wire->CountOf("matchmaking/play") > 0; });
		return WaitFor(RivalApi().matchmaking_Quick.Play.Call(
			{.bucket = GameTypeExtensions::GetMatchmakingBucket(GameType::RankedSeason),
				.maxPlayers = 2,
				.matchmakingVersions = SkuSettings::Current().settings.matchmaking.GetMatchmakingVersions()},
			rivalAccount.id));
	}

	// Presses whatever leads on, until the match is over or the player is back in the search.
	void PlayOn(Stranger& stranger)
	{
		constexpr int kTurns = 2;
		const int searches = wire->CountOf("matchmaking/play");
		for (int turns = 0;;) {
			std::string_view offered;
			WaitForChoice(stranger, [&] {
				offered = Offered();
				return !offered.empty() || wire->CountOf("matchmaking/play") > searches;
			});
			if (offered.empty() || offered == "exitBtn")
				return;
			if (offered == "endTurnBtn" && ++turns > kTurns) {
				MatchSimulator& rules = RulesOfMatch();
				rules.GetPlayer(1 - InGameUI::Instance()->Bridge().GetClientPlayerNumber()).SetPlayerHealth(0);
				rules.RunChecks();
			} else {
				player.Click(*Survey::PointToPress(Find(offered)));
			}
			WaitForChoice(stranger, [&] { return Offered() != offered; });
		}
	}

	int64_t Amount(const TestAccount& owner, std::string_view wallet, std::string_view item) const
	{
		return Services().Get<Local::Bank>().WalletsOf(owner.id).Amount(wallet, item);
	}

private:
	static std::string_view Offered()
	{
		for (const std::string_view button : {"exitBtn", "endTurnBtn", "confirmHandBtn", "confirmMap"}) {
			if (const SceneObject* object = Survey::Find(button); object && Survey::PointToPress(*object))
				return button;
		}
		return {};
	}

	// A minute at most, unless the opponent's clock runs or there is another map to ask for.
	void WaitForChoice(Stranger& stranger, const std::function<bool()>& condition)
	{
		TimeSpan waited = {};
		for (TimeSpan last = Clock::RealTimeSpan(); !condition(); last = Clock::RealTimeSpan()) {
			stranger.Update();
			Step();
			const InGameUI* match = InGameUI::Instance();
			const bool isOccupied = match ? match->ActivePlayer() >= 0 && match->Bridge().GetTurnTime() > 0 : CanPress("vetoMap");
			waited = isOccupied ? TimeSpan() : waited + Clock::RealTimeSpan() - last;
			if (waited > 1min)
				throw std::runtime_error("Nothing to do for a minute. On the screen:\n" + Survey::List());
		}
	}
};

} // namespace

TEST_P(AStranger, HoldsNobodyUpAndGainsNothing)
{
	const auto& [phase, mischief] = GetParam();
	const Vessa::LobbyModel lobby = MeetStranger();
	SimBridge::PlayerInfo setup = OwnSetup();
	setup.vessaId = rivalAccount.id;
	Stranger stranger(lobby, setup, phase, mischief);
	PlayOn(stranger);

	EXPECT_EQ(Amount(rivalAccount, "RankSeason", "Points"), 0);
	EXPECT_EQ(Amount(rivalAccount, "Stats", "WinGame"), 0);
	EXPECT_EQ(Amount(account, "Stats", "LoseGame"), 0);
	const bool isGone = mischief.hangsUp || mischief.name == "Concede";
	const bool neverLoads = mischief.name == "Silence" && phase <= Phase::Loading;
	EXPECT_EQ(Lobbies().attendance.IsPassedOver({rivalAccount.id}), neverLoads || (isGone && phase != Phase::Turns));
	EXPECT_FALSE(Lobbies().attendance.IsPassedOver({account.id}));
}

INSTANTIATE_TEST_SUITE_P(From, AStranger,
	testing::Combine(testing::ValuesIn(EnumValues<Phase>()), testing::ValuesIn(MischiefToTry(std::getenv("ZUV_STRANGERS")))),
	[](const auto& test) { return ToString(std::get<0>(test.param)) + std::get<1>(test.param).name; });
