/*
 * Tests lobbies without a human opponent: training, boss battles, hosted duels, daily challenges,
 * adventures and lessons. LobbyPlan first decides from the class of the record whether a match
 * runs in process or at a game server, and the fixture then opens real lobbies of both kinds. The
 * tests follow the offer of a map, the veto and the change to the match, and break in at each
 * stage with Escape, a held reply or a restart. Where a lobby is left, ExpectNothingLeftBehind
 * checks the end.
 */
#include "data/all_data.h"
#include "engine/ui/canvas_group.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_test.h"
#include "menus/modes/deck_select.h"
#include "menus/startup/first_tutorial.h"
#include "settings/document/sku_settings.h"
#include "settings/setups/boss_setup.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/server/single_player_server.h"
#include "simulation/match/match_simulator.h"
#include "simulation/objects/hero.h"
#include "user/game.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SoloLobby : public LobbyTest {
protected:
	SoloLobby() { BootToMainMenu(); }

	void OpenTraining() { Open<TrainingLobbyMenuData>(AIOpponent(OwnSetup().deck), GameInfo::Training); }

	void OpenBoss()
	{
		const auto stage = SkuSettings::GetActiveEvent<BossBattleEvent>()->FindStageSettingsFromGlobalScore(0);
		// A score of 0 selects the stage. Prepare returns both sides together, and the record
		// needs both from the same call.
		const auto [own, boss] = BossSetup::Of(*stage.settings, 0)->Prepare(Player().ID(), OwnSetup().deck, {});
		OpenWith(std::make_shared<BossBattleLobbyMenuData>(own, boss, GameInfo::BossBattle));
	}

	// Either veil counts, so a change from one to the other passes as long as no frame lies
	// between them.
	static bool IsDark() { return IsShown("nightfall") || IsShown("mulliganBackground"); }

	// Hands the offer to the client's bridge as if the server had sent it, while the rules know
	// nothing of it. The bridge has to exist, so a test waits for a real offer first.
	static void Offer(WaitingForMapConfirmationEvent offer)
	{
		Game::Instance()->Bridge->ReceiveNewEventMessage(MakeSimEvent(offer));
	}
};

} // namespace

TEST(LobbyPlan, TakesWayAndEffectsFromTheClassOfTheRecord)
{
	const SimBridge::PlayerInfo own{.matchEffectIds = {{1}, {2}}, .opponentMatchEffectIds = {{2}, {-1}}};
	const SimBridge::PlayerInfo other{.matchEffectIds = {{3}}};
	const GameInfo inCampaign = {GameType::Training, CampaignId::Campaign1};

	const LobbyPlan training = LobbyPlan::Of(std::make_shared<TrainingLobbyMenuData>(own, other, inCampaign));
	EXPECT_EQ(training.way, LobbyPlan::Way::InProcess);
	EXPECT_EQ(training.lastPlayed.campaignId, CampaignId::Campaign1);
	// The player's list for the opponent comes first, then the opponent's own: 2 and -1, then 3.
	EXPECT_THAT(training.OpponentEffects(), ElementsAre(MatchEffectId{2}, MatchEffectId{-1}, MatchEffectId{3}));
	// Starts from the opponent's list without -1 and adds the player's own effects. Of 1 and 2
	// only the 1 is new, which gives 2, 3, 1.
	EXPECT_THAT(training.AllEffects(), ElementsAre(MatchEffectId{2}, MatchEffectId{3}, MatchEffectId{1}));

	const auto boss = std::make_shared<BossBattleLobbyMenuData>(own, other, inCampaign);
	// A boss does not add its own effects: the 3 is absent, and the player's list for the opponent
	// stands alone.
	EXPECT_EQ(LobbyPlan::Of(boss).OpponentEffects(), own.opponentMatchEffectIds);
	// The class of the record wins over the game info, which says training in a campaign. The
	// campaign is dropped as well.
	EXPECT_EQ(LobbyPlan::Of(boss).lastPlayed, PlayedGamesData::PlayedGame{GameType::BossBattle});
	boss->localGame = true;
	EXPECT_EQ(LobbyPlan::Of(boss).way, LobbyPlan::Way::InProcess);

	// A season record without an event is accepted as far as the plan goes.
	const auto season = std::make_shared<RankedSeasonLobbyMenuData>(own, nullptr, GameInfo::RankedSeason);
	EXPECT_EQ(LobbyPlan::Of(season).lastPlayed.gameType, GameType::RankedSeason);
	const LobbyPlan duel = LobbyPlan::Of(std::make_shared<FakeRankedDuelLobbyMenuData>(own, GameInfo::FakeRankedDuel));
	EXPECT_EQ(duel.lastPlayed.gameType, GameType::RankedDuel);
	// The player's effects 1 and 2 are left out of a duel altogether.
	EXPECT_THAT(duel.AllEffects(), IsEmpty());

	EXPECT_THROW(LobbyPlan::Of(nullptr), std::invalid_argument);
	EXPECT_THAT([&] { LobbyPlan::Of(std::make_shared<SaveGameLobbyMenuData>(own, other, inCampaign, nullptr)); },
		testing::ThrowsMessage<std::invalid_argument>("Opening lobby with invalid SaveGameLobbyMenuData data type!"));
}

TEST_F(SoloLobby, LeadsThroughAVetoToAHostedDuelThatPays)
{
	Give({{"Cosmetics", {{"AvatarMinion2", 1}, {"CardBackFrost", 1}}}});
	// Avatar and card back are chosen before Open, because OwnSetup reads the first deck when the
	// record is built.
	Save().selectedAvatarId = CosmeticId::AvatarMinion2;
	Player().Decks().front().cardBackId = CosmeticId::CardBackFrost;
	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	WaitForOffer();
	EXPECT_EQ(LastSent("matchmaking/create")["bucket"], "FakeRankedDuel");
	EXPECT_FALSE(IsShown("vetoTimerObject"));
	EXPECT_EQ(TextAt("playerSide/playerName"), "Tester");
	EXPECT_THAT(Find<Image>("playerSide/avatar").sprite.Address(), testing::HasSubstr("AvatarMinion2"));

	// Nobody walks out of a duel.
	PressKey(Key::Escape);
	const std::string first = TextAt("mapName");
	Press("vetoMap");
	// This click follows the veto immediately and must not count as another one, as the duel
	// allows just one.
	Click("vetoMap");
	WaitForOffer();
	EXPECT_NE(TextAt("mapName"), first);
	EXPECT_EQ(TextAt("vetoMap/label"), "Veto (0/1)");
	EXPECT_FALSE(CanPress("vetoMap"));

	PlayToMulligan();
	// The lobby is gone from the stack, so the match lies directly on the main menu.
	EXPECT_THAT(MenuManager::Instance()->SceneNames(), ElementsAre(MenuNames::MainMenu, MenuNames::InGameUI));
	EXPECT_EQ(InGameUI::Instance()->Match().activeMap, RulesOfMatch().activeMap->uniqueId);
	EXPECT_THAT(Find<Image>("deckBackImage").sprite.Address(), testing::HasSubstr("CardBackFrost"));
	EXPECT_EQ(InGameUI::Instance()->Match().opponentHero, RulesOfMatch().playerInfos[1].deck.heroId);
	// The duel is asked for as FakeRankedDuel but remembered as a ranked one.
	EXPECT_EQ(Save().lastPlayedGames.GetLastGamePlayed([](auto) { return true; }).gameType, GameType::RankedDuel);

	PlayMatch(Ending::Win);
	EXPECT_TRUE(ShowsText("Victory"));
	// The prize is booked by the services, so the cached wallets are refreshed before the points
	// are read.
	WaitFor(Player().RefreshWalletCaches());
	EXPECT_GT(Player().PlayerXPManager->GetPlayerXp(), 0);
}

TEST_F(SoloLobby, StartsTrainingWithoutTheServices)
{
	OpenTraining();
	PlayMatch(Ending::Loss, 1);
	EXPECT_TRUE(ShowsText("Defeat"));
	EXPECT_EQ(wire->CountOf("matchmaking/create"), 0);
}

TEST_F(SoloLobby, LogsWhyAnErrorOfTheRulesHasEndedAMatch)
{
	const LogCapture log;
	OpenTraining();
	WaitForOffer();
	// The cast relies on training running in process. A hosted match leaves Server empty.
	std::static_pointer_cast<SinglePlayerServer>(Game::Instance()->Server)
		->serverSession->EndWithError(std::make_exception_ptr(MatchError("Out of ids")));
	EXPECT_EQ(log.Count("Out of ids"), 1);
}

TEST_F(SoloLobby, AnnouncesNoShipThatIsHereAtOnce)
{
	OpenTraining();
	// The alpha is checked on every poll until the opponent appears. The board may exist in that
	// time but must stay invisible.
	WaitUntil([] {
		if (IsShown("searchBoard"))
			EXPECT_EQ(Find<CanvasGroup>("searchBoard").alpha, 0);
		return IsShown("opponentSide");
	});
}

TEST_F(SoloLobby, EndsInTheDarkInWhichTheOpeningHandBegins)
{
	OpenTraining();
	Press("confirmMap");
	// Waits for the first dark frame. From then on each poll has to find one of the veils until
	// the opening hand can be seen.
	WaitUntil([] { return IsDark(); });
	WaitUntil([] {
		EXPECT_TRUE(IsDark());
		return IsShown("confirmHandBtn");
	});
}

TEST_F(SoloLobby, OpensABossMatchWithoutTheDaysBoardAndThenCallsNoScoreANewBest)
{
	wire->Answer("leaderboard/rank", TestWire::Signed(R"({"rank": {"rank": 5, "total": 9, "score": 42}})"));
	wire->Fail("leaderboard/top");
	OpenBoss();
	PlayToMulligan();
	// Writes the score straight into the hero on the side of the rules. At 40 it stays below the
	// 42 that the services report.
	RulesOfMatch().GetPlayer(Game::Instance()->Bridge->GetClientPlayerNumber()).hero->SetValue(VariableId::PlayerScore, 40);
	PlayMatch(Ending::Loss, 1);
	EXPECT_EQ(TextAt("bossEndGameUI/score/amount"), "40");
	EXPECT_FALSE(IsShown("highScoreObject"));
}

TEST_F(SoloLobby, CanBeLeftAtEveryFrameOfItsOpeningAndEarnsNothingForThat)
{
	const auto wallets = [this] {
		return Get(account, "bank/balances", {{"accountHolder", account.id}, {"wallets", {"Stats", "Currencies", "Levels"}}});
	};
	// Taken before the first round and compared after the last, so a payment in any of the 16
	// rounds would show.
	const Json before = wallets();
	for (int frames = 0; frames < 16; ++frames) {
		SCOPED_TRACE(frames);
		// Rounds 3, 7, 11 and 15 open training, which runs in process; the other twelve open a
		// boss battle.
		frames % 4 == 3 ? OpenTraining() : OpenBoss();
		// The number of the round is also the number of frames, so the moment of leaving moves by
		// one frame each time.
		Step(frames);
		WaitUntil([] { return CanPress("backButton"); }, 1s);
		Find<Button>("backButton").Click();
		ExpectNothingLeftBehind();
	}
	EXPECT_EQ(wallets(), before);
}

TEST_F(SoloLobby, GivesBackASeatThatComesAfterBack)
{
	wire->Hold("matchmaking/create");
	OpenBoss();
	// Makes sure that the request is on its way before Escape. Otherwise the lobby might close
	// without having asked for a seat.
	WaitUntil([this] { return wire->held > 0; });
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	wire->Release();
	// The late reply creates a lobby that nobody wants. It has to be gone again for the count of
	// lobbies to be zero.
	ExpectNothingLeftBehind();
}

TEST_F(SoloLobby, ArmsTheButtonsOnlyForTheNewestOffer)
{
	OpenTraining();
	WaitForOffer();
	const int mapId = RulesOfMatch().activeMap->uniqueId;
	// Uses the map of the running match, so that the client can look it up.
	Offer({.playerOneMapVetoCount = 2, .mapId = mapId, .mapVetoMax = 3, .allowVetos = true});
	Wait(500ms);
	EXPECT_EQ(TextAt("vetoMap/label"), "Veto (2/3)");
	// A new offer disarms the buttons, and half a second is shorter than the pause before the
	// veto.
	EXPECT_FALSE(CanPress("confirmMap"));

	Game::Instance()->Bridge->MapTimeChanged(127.7f);
	Offer({.playerOneMapVetoCount = 0, .playerTwoMapVetoCount = 1, .mapId = mapId, .mapVetoMax = 3, .allowVetos = true});
	Wait(2s);
	EXPECT_TRUE(CanPress("confirmMap"));
	// The veto count of player one is 0 here, and the 1 of player two does not help.
	EXPECT_FALSE(CanPress("vetoMap"));
	// Two seconds off 127.7 leave about 125.7, which is cut to 125, or 2 minutes and 5 seconds.
	EXPECT_EQ(TextAt("vetoTimer"), "02:05");
}

TEST_F(SoloLobby, SaysWhatTheMapDoesBesideTheEffectsOfADailyChallenge)
{
	Open<DailyChallengeLobbyMenuData>(GameInfo{.GameType = GameType::DailyChallenge});
	WaitForOffer();
	const auto offer = [this](const char* map) {
		Offer({.mapId = AllData::Get().allMapData.GetMapByName(map)->uniqueId});
		Wait(1s);
	};
	offer("CrookedRooftops");
	EXPECT_TRUE(ShowsText("A chimney takes up one monkey slot"));
	offer("HarbourQuay");
	// The second map has no text of its own to add, so the description of the first must disappear
	// again.
	EXPECT_FALSE(IsShown("mapDescription"));
}

TEST_F(SoloLobby, OffersBackAfterAFailureThatNoRetryMends)
{
	const LogCapture log;
	wire->Answer("matchmaking/create", TestWire::Signed(R"({"matchID": ""})"));
	OpenBoss();
	Press("rightButton");
	WaitForWarning("Lobby.Failed");
	// ElementsAre with one matcher also demands that exactly one error was logged.
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre(testing::HasSubstr("Received invalid match ID!")));
	PressKey(Key::Escape);
	ExpectNothingLeftBehind();
}

TEST_F(SoloLobby, OffersBackFromADuelOnAMapThatThisGameLacks)
{
	const LogCapture log;
	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	WaitForOffer();
	Offer({.mapId = 9999});
	Press("rightButton");
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre(testing::HasSubstr("No map with ID 9999!")));
	Press("backButton");
	ExpectNothingLeftBehind();
}

TEST_F(SoloLobby, ExplainsItselfWhereALessonAsksForThat)
{
	const auto* lesson = AllData::Get()
							 .allCampaignData.GetCampaignById(CampaignId::Campaign1)
							 ->GetCampaignStepData<StarterCampaignLevelStepData>(CampaignStepId::StarterCampaign1_Step2);
	const auto match = LessonMatch(CampaignId::Campaign1, *lesson, Player().ID(), Save().selectedAvatarId);
	// The menu is opened directly, because LessonMatch has already built the whole record and Open
	// would put the player's first deck into a new one.
	WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::Lobby, match, {.transitional = true, .unloadCurrentScene = true}));
	WaitForOffer();
	WaitUntil([] { return IsShown("confirmMap/tutorialArrow") && IsShown("tutorialText"); });
	// The click lands away from the buttons and just dismisses the text.
	player.Click({640, 200});
	EXPECT_FALSE(IsShown("tutorialText"));

	// It deals every card itself, so no opening hand would lift a veil.
	Press("confirmMap");
	WaitUntil([] {
		EXPECT_FALSE(IsDark());
		return IsOnScreen(MenuNames::InGameUI);
	});
}

TEST_F(SoloLobby, StartsAgainWhenTheServerIsKilledDuringTheVeto)
{
	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	WaitForOffer();
	RestartServices();
	WaitForWarning("ConnectionLostRetry", 1s);
	EXPECT_TRUE(CanPress("backButton"));
	// The old map and opponent are cleared away before the new search brings others.
	EXPECT_FALSE(IsShown("mapVeto") || IsShown("opponentSide"));
	PlayToMulligan();
}

TEST_F(SoloLobby, LeadsBackToTheMainMenuWhenTheServerIsKilledInTheMatch)
{
	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	PlayToMulligan();
	// Starts once the match is running, so that only errors of the break are collected.
	const LogCapture log;
	wire->offline = true;
	RestartServices();
	WaitForText("The match was broken off");
	Press("rightButton");
	ExpectNothingLeftBehind();
	EXPECT_THAT(log.Messages(LogSeverity::Error), ElementsAre("Session Timed out!"));
}

TEST_F(SoloLobby, CanBeLeftWhileTheGameServerNeverAnswers)
{
	UseOwnServer();
	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	WaitUntil("a connection", [this] { return listener.Accept() != nullptr; });
	PressKey(Key::Escape);
	ExpectNothingLeftBehind();

	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	// Nobody accepts this second connection, and the lobby has to give up on it by itself within 8
	// s.
	WaitForWarning("ConnectionTimeoutRetry", 8s);
	Press("backButton");
	ExpectNothingLeftBehind();
}

TEST_F(SoloLobby, PlaysAnAdventureOnlyAtAGameServerWhichAlonePaysItsPrize)
{
	UseOwnServer();
	const CampaignData& campaign = *AllData::Get().allCampaignData.GetCampaignById(CampaignId::LancersBattleground);
	// Searches by type, as the campaign may hold steps of other kinds. The result is dereferenced
	// below, so the campaign has to contain at least one such step.
	const auto level = std::ranges::find_if(
		campaign.campaignSteps, [](const auto* step) { return dynamic_cast<const LancersBattlegroundStepData*>(step); });
	Open<AdventureLobbyMenuData>(GameInfo{GameType::Adventure, campaign.campaignId, (*level)->campaignStepId, 7});
	// A lesson goes on in process at this point. An adventure warns and tries again until a game
	// server answers.
	WaitForWarning("ConnectionTimeoutRetry", 8s);
	wire->Mend();
	WaitForOffer();
	EXPECT_FALSE(Game::Instance()->Server);
}

TEST_F(SoloLobby, LeavesNothingBehindAtARestartOfTheGame)
{
	Open<FakeRankedDuelLobbyMenuData>(GameInfo::FakeRankedDuel);
	WaitForOffer();
	Game::Instance()->RestartGameAsync();
	WaitForScreen(MenuNames::Title);
	PlayToMainMenu();
	// The game is back at the main menu after a new start, so a bridge or lobby that survived the
	// restart would be found here.
	ExpectNothingLeftBehind();
}

TEST_F(SoloLobby, AddsLessThanASecondToItsOwnPausesFromTheDeckToTheMulligan)
{
	// Before the offer, before the veto, before the match and before its intro.
	constexpr TimeSpan kPauses = 50ms + 1s + 500ms + 5ms;

	// The deck selection calls this with the chosen deck, so the way into the lobby is the one a
	// player takes.
	const auto play = [](const DeckSaveData& deck) {
		GoTo(MenuNames::Lobby, std::make_shared<FakeRankedDuelLobbyMenuData>(PlayerWithDeck(deck), GameInfo::FakeRankedDuel));
	};
	GoTo(MenuNames::DeckSelect, std::make_shared<DeckSelect::DeckSelectMenuData>(play, GameType::FakeRankedDuel));
	Press("confirmDeckButton");
	// The clock starts after the press, so the time for opening the deck selection is not counted.
	const TimeSpan start = Clock::RealTimeSpan();
	WaitForOffer();
	Find<Button>("confirmMap").Click();
	WaitForScreen(MenuNames::InGameUI);
	PlayToMulligan();
	EXPECT_LT(Clock::RealTimeSpan() - start, kPauses + 1s);
}
