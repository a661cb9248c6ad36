/*
 * Drives the match screen as a player would and checks what it shows, what it logs and what it
 * writes to the save. Queue hands a record over and leaves it to later frames, while Play also
 * lets it run, so the outcome can be read right after. Time moves with Step and Wait, so a
 * duration is often pinned down by one check just before it ends and one just after. NotingPlay
 * receives the save's writes and the exits, and the inherited screen reference turning empty is
 * the sign that the match has been left.
 */
#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/graphics/camera.h"
#include "engine/text/markup.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/match_history.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/hero_ui.h"
#include "menus/framework/menu_manager.h"
#include "simbridge/events/all_events.h"
#include "simbridge/server/local_bridges.h"
#include "simulation/match.h"
#include "support/screen/match_screen_test.h"

namespace {

// Notes what the screen writes into the save.
class NotingPlay : public QuickPlay {
public:
	// The writes noted here are not passed on to QuickPlay. Their notes keep the order of the
	// calls, and one test compares whole lists, so two swapped writes make it fail.
	void CountDeckWin(const DeckSaveData&) override { notes.push_back("deck win"); }
	void SetHasWonLastGame(bool won) override { notes.push_back(won ? "won last" : "not won last"); }
	void CompleteCampaignStep(CampaignId, CampaignStepId) override { notes.push_back("step"); }
	void WinBattleground(const std::vector<int>&) override { notes.push_back("run goes on"); }
	LifeLoss LoseBattleground() override
	{
		notes.push_back("life lost");
		return {};
	}

	// An exit is noted first and then passed on, because the tests go on to wait until the screen
	// has really gone. A test that reads the result with value() throws if the screen left without
	// one.
	void LeaveMatch(MatchExit way, const std::optional<MatchResult>& result) override
	{
		exits.emplace_back(way, result);
		QuickPlay::LeaveMatch(way, result);
	}

	std::vector<std::string> notes;
	std::vector<std::pair<MatchExit, std::optional<MatchResult>>> exits;
};

class InGameUITest : public MatchScreenTest {
protected:
	// The initializer of play runs before this body, so one object is both installed as the
	// service and kept in the inherited quickPlay. Tests set nextMatch through one pointer and
	// read notes and exits through the other.
	InGameUITest() { MatchScreenServices::Install(quickPlay = play); }

	// A ScriptError from Find counts as not shown, so a path that does not exist gives the same
	// answer as a hidden object.
	static bool Shows(std::string_view path)
	{
		try {
			return Find(path).IsActiveInHierarchy();
		} catch (const ScriptError&) {
			return false;
		}
	}

	void LoseServer(ServerBridge::Parting parting = ServerBridge::Parting::MatchLost) const
	{
		const auto seat = std::make_shared<LocalServerBridge>();
		// The new seat attaches to the client bridge that the match already uses, so its parting
		// reaches the screen by the usual way. The cast is unchecked: the match must have been
		// opened with a LocalClientBridge.
		seat->LocalInit(std::static_pointer_cast<LocalClientBridge>(Ui().Match().bridge));
		seat->Stop(parting);
	}

	// Parting with MatchOver instead of MatchLost is what takes the popup of a lost server away
	// again.
	void FindServer() const { LoseServer(ServerBridge::Parting::MatchOver); }

	std::shared_ptr<NotingPlay> play = std::make_shared<NotingPlay>();
};

} // namespace

// Instant records must not cost a frame each: ten thousand of them, two failing ones and the first
// turn all pass in a single Step. A failure is logged and the next record still plays. The second
// turn has to wait about a second behind the first, so round 42 is missing at 900 ms and there at
// 1100 ms.
TEST_F(InGameUITest, ThePumpPlaysInstantRecordsInOneFrameAndOutlivesAFailure)
{
	StartMatch();
	const LogCapture log;
	for (int i = 0; i < 10'000; ++i)
		Queue(StormIncreasesEndEvent{});
	Queue(UpdateTutorialTextEvent{.messageId = 987654});
	Queue(ExpiredEvent{.playerNumber = 7});
	Queue(StartTurnEvent{.playerNumber = 0, .currentRound = 41});
	Queue(StartTurnEvent{.playerNumber = 0, .currentRound = 42});

	Step();
	EXPECT_EQ(log.Count("Failed to play UpdateTutorialText"), 1);
	EXPECT_EQ(log.Count("Failed to play Expired"), 1);
	EXPECT_EQ(Ui().CurrentRound(), 41);
	Wait(900ms);
	EXPECT_EQ(Ui().CurrentRound(), 41);
	Wait(200ms);
	EXPECT_EQ(Ui().CurrentRound(), 42);
}

TEST_F(InGameUITest, PausesPassSideBySideAndHoldBackTheBoard)
{
	StartMatch();
	const HeroUI& hero = *Ui().clientUI->heroUI;
	const int gold = hero.GetInt(VariableId::CurrentGold);
	// Side by side the pauses last as long as the longer one, 1000 ms. One after the other they
	// would take 1600 ms, and the gold would still be old at 1100 ms; if the shorter one decided,
	// it would have changed by 900 ms.
	Queue(DelayEvent{1000});
	Queue(DelayEvent{600});
	Queue(TargetVariableChangedEvent{.id = hero.GetId(), .variable = VariableId::CurrentGold, .value = gold + 5, .change = 5});

	Wait(900ms);
	EXPECT_EQ(hero.GetInt(VariableId::CurrentGold), gold);
	Wait(200ms);
	EXPECT_EQ(hero.GetInt(VariableId::CurrentGold), gold + 5);
}

TEST_F(InGameUITest, TheWaitShrinksWithEachActOfTheOpponentAndEndsWithAPressOnTheBoard)
{
	StartMatch();
	const int opponent = Ui().opponentUI->playerId;
	const auto timeOf = [this](auto record) {
		const double start = Clock::Time();
		Play(record);
		return Clock::Time() - start;
	};
	// The attack is played outside the measurement, so only the DelayEvent is timed. The same 1000
	// ms shrink to about 0.59 s after the second attack and to less than 0.5 s after the third.
	const auto pauseAfterAct = [&] {
		Play(StartMonkeyAttackEvent{.playerNumber = opponent});
		return timeOf(DelayEvent{1000});
	};
	EXPECT_NEAR(pauseAfterAct(), 1, 0.05);
	EXPECT_NEAR(pauseAfterAct(), 0.59, 0.05);
	EXPECT_LT(pauseAfterAct(), 0.5);

	// What the player draws keeps its time.
	EXPECT_GE(timeOf(AddCardToPlayerHandEvent{
				  .playerNumber = Me().playerIndex, .cardObjectId = ObjectId(987), .cardId = CardId::Puffling}),
		1);
	// A new turn brings back the full second, although attacks have already been counted.
	Play(StartTurnEvent{.playerNumber = opponent, .currentRound = 2});
	EXPECT_NEAR(pauseAfterAct(), 1, 0.05);

	Queue(DelayEvent{1000});
	Wait(100ms);
	// A press on a button leaves the pause running; the presses on the board then end it within
	// two frames.
	Click("historyButton");
	EXPECT_FALSE(Ui().IsIdle());
	player.Click({640, 400});
	player.Click({640, 400});
	Step(2);
	EXPECT_TRUE(Ui().IsIdle());
}

TEST_F(InGameUITest, ADoubleClickOnTheBellKeepsTheTurnThatTheFirstClickGaveBack)
{
	StartMatch();
	Me().SetPlayerGold(10);
	Me().AddCardToHand(CardId::GoodNightsSleep);
	Bridge().PlayCard(Me().hand->cards.back()->id, 0, ObjectId::Default, 0);
	WaitUntilIdle();
	PassTurn();
	WaitUntilIdle();

	// The first click brings the turn straight back, so a second one 250 ms later could end the
	// new turn as well and must be ignored. The click after two more seconds has to count again,
	// which shows that the bell was not simply dead.
	const Vector2 bell = PositionOf("endTurnBtn");
	player.Click(bell);
	Wait(250ms);
	player.Click(bell);
	Wait(2s);
	EXPECT_EQ(Ui().ActivePlayer(), Me().playerIndex);

	player.Click(bell);
	Wait(100ms);
	EXPECT_NE(Ui().ActivePlayer(), Me().playerIndex);
}

TEST_F(InGameUITest, ConcedingLeadsToTheEndPanelAndOnToTheNextMatch)
{
	quickPlay->nextMatch = [] { return MatchSetup::Between(2); };
	StartMatch();
	const size_t scenes = Scenes::Loaded().size();

	player.PressKeys({Key::Escape});
	Wait(300ms);
	SaveScreenshot("options");
	Click("concedeBtn");
	Wait(300ms);
	SaveScreenshot("concede");
	Click("rightButton");
	Wait(2s);
	SaveScreenshot("defeat");
	EXPECT_TRUE(Shows("endGameDefeat"));

	Click("exitBtn");
	// Escape arrives while the match is being left and must not cause a second exit; the single
	// entry in exits proves it.
	player.PressKeys({Key::Escape});
	// The reference in screen belongs to the old match and empties when that is destroyed, while
	// IsInitialized asks about the new one. Without both, the checks below could run on the match
	// just left.
	WaitUntil([&] { return !screen && InGameUI::IsInitialized() && !MenuManager::Instance()->IsTransitioning(); });
	ASSERT_EQ(play->exits.size(), 1u);
	EXPECT_FALSE(play->exits[0].second.value().win);
	// An unchanged number of scenes and a single main camera show that the old match was taken
	// down and not merely covered by the next.
	EXPECT_EQ(Scenes::Loaded().size(), scenes);
	EXPECT_EQ(std::ranges::count_if(Camera::All(), &Camera::main), 1);
	WaitUntil([&] { return Sim().IsMulliganOpen(); });

	// Until the hands are kept there is nothing to concede.
	player.PressKeys({Key::Escape});
	Wait(300ms);
	SaveScreenshot("options_before_the_match");
	EXPECT_FALSE(Find<Button>("concedeBtn").IsInteractable());
}

TEST_F(InGameUITest, TheResultGoesIntoTheSave)
{
	const GameInfo run = {GameType::Adventure, CampaignId::LancersBattleground};
	// Each row lists the exact notes in their order. A won tutorial counts for the deck and the
	// step but is still written as not won last. A draw counts as not won, and in a battleground
	// run it costs a life.
	const struct {
		EndMatchWinner winner;
		GameInfo game;
		std::vector<std::string> notes;
	} cases[] = {
		{EndMatchWinner::Player0, GameInfo::RankedDuel, {"deck win", "step", "won last"}},
		{EndMatchWinner::Player1, GameInfo::RankedDuel, {"not won last"}},
		{EndMatchWinner::Player0, {GameType::Tutorial}, {"deck win", "step", "not won last"}},
		{EndMatchWinner::Player0, run, {"deck win", "step", "won last", "run goes on"}},
		{EndMatchWinner::Draw, run, {"not won last", "life lost"}},
	};
	StartMatch();
	for (const auto& [winner, game, notes] : cases) {
		play->notes.clear();
		// The rows share one match whose history keeps growing, so only the difference is checked:
		// one line for a win or a loss, none for a draw.
		const size_t lines = Ui().history->Lines().size();
		Play(EndMatchEvent{.endMatchWinner = winner, .gameInfo = game});
		EXPECT_EQ(play->notes, notes);
		EXPECT_EQ(Ui().history->Lines().size() - lines, winner == EndMatchWinner::Draw ? 0u : 1u);
	}
}

TEST_F(InGameUITest, TheHistoryTellsWhatAStormSends)
{
	StartMatch();
	const int own = Ui().clientUI->playerId;
	const int opponent = Ui().opponentUI->playerId;
	// The record names the opponent as the player, yet between the storm's start and end the
	// arrival is credited to the storm's sender. Plimp 901 comes inside that span and adds a line;
	// 902 comes after it and adds none.
	const auto arrive = [&](int id) {
		Play(AddPlimpToPlayFieldEvent{.playerNumber = opponent, .cardId = CardId::Cyclonius, .plimpId = ObjectId(id)});
	};
	Play(StormIncreasesStartEvent{own, AllEffectData::GetEffectWithName("FullscreenStormEffect")->uniqueId});
	arrive(901);
	Play(StormIncreasesEndEvent{own});
	const size_t lines = Ui().history->Lines().size();
	const std::string& line = Ui().history->Lines().back();
	EXPECT_EQ(HistoryText::CardIn(line)->DataId, CardId::Cyclonius);
	EXPECT_EQ(HistoryText::PlayerIn(line), own);

	arrive(902);
	EXPECT_EQ(Ui().history->Lines().size(), lines);
}

TEST_F(InGameUITest, ALostServerOffersTheWayOutAlsoBetweenTheEndAndItsRewards)
{
	StartMatch();
	Play(EndMatchEvent{.endMatchWinner = EndMatchWinner::Player0, .gameInfo = GameInfo::PrivateMatch});
	Wait(500ms);
	SaveScreenshot("victory");
	const LogCapture log;

	// The end has played but its rewards have not, so the player depends on the popup to get out.
	// Escape must leave the popup's button usable.
	LoseServer();
	Wait(500ms);
	player.PressKeys({Key::Escape});
	Click("rightButton");
	WaitUntil([&] { return !screen; });

	EXPECT_EQ(log.Count("Session Timed out!"), 1);
	ASSERT_EQ(play->exits.size(), 1u);
	EXPECT_EQ(play->exits[0].first, MatchExit::MainMenu);
}

TEST_F(InGameUITest, TheNewsOfALostServerGoWhenItIsFoundAgain)
{
	StartMatch();
	const LogCapture log;
	// The capture counts over both rounds, so the total must equal the number of outages, 1 and
	// then 2. The second round shows that a popup once taken away can return.
	for (int outage = 1; outage <= 2; ++outage) {
		LoseServer();
		WaitUntil([] { return MenuPopups::IsPopupActive(); });
		FindServer();
		Wait(100ms);
		EXPECT_FALSE(MenuPopups::IsPopupActive());
		EXPECT_EQ(log.Count("Session Timed out!"), outage);
	}
	EXPECT_TRUE(play->exits.empty());
	EXPECT_TRUE(screen);
}

TEST_F(InGameUITest, AMatchThatEndedBeforeTheServerWasLostCounts)
{
	StartMatch();
	// The message holds up the queue, so the end is known but not yet played when the server goes.
	// That must neither raise the popup nor drop the records: two presses get past the message,
	// and the win still reaches the save.
	Queue(ShowMessageEvent{{AllData::Get().allMessageData.allMessages[0]->uniqueId}});
	Queue(EndMatchEvent{.endMatchWinner = EndMatchWinner::Player0});
	Queue(EndMatchRewardsEvent{.endMatchWinner = EndMatchWinner::Player0});
	LoseServer();
	Wait(500ms);
	EXPECT_FALSE(MenuPopups::IsPopupActive());

	for (int press = 0; press < 2; ++press)
		player.Click({640, 60});
	WaitUntilIdle();
	EXPECT_FALSE(MenuPopups::IsPopupActive());
	EXPECT_THAT(play->notes, testing::Contains("deck win"));
}

TEST_F(InGameUITest, ClosingAtAnyMomentLeavesNothingBehind)
{
	for (const TimeSpan time : {0ms, 40ms, 700ms, 2500ms, 5200ms, 9000ms}) {
		OpenMatch(MatchSetup::Between(3));
		Bridge().ConfirmHand();
		Queue(CameraShakeEvent::Of(0.2f, 3));
		Wait(time);
		// One of the moments takes the screen down through the menu manager instead, since that
		// way out must clean up just as well.
		if (time == 2500ms)
			MenuManager::Instance()->UnloadAll();
		else
			CloseScreen();
		// Four seconds outlast the shake of three, so anything that survived the closing has had
		// time to show itself. Inactive graphics are searched too, because a hidden leftover is
		// still a leftover.
		Wait(4s);
		EXPECT_FALSE(InGameUI::Instance() || quickPlay->Simulator());
		EXPECT_TRUE(Camera::All().empty());
		EXPECT_TRUE(Scenes::FindAll<Graphic>(Search::IncludeInactive).empty());
	}
}

TEST_F(InGameUITest, TheBossPanelCallsAMinionByItsOwnName)
{
	OpenMatch(MatchSetup::Between(1, "Harrow", "MilitaryPlimp"));
	Bridge().ConfirmHand();
	WaitForOwnTurn();
	Click("bossEffectsBtn");
	Wait(300ms);
	EXPECT_EQ(Find<Text>("bossEffectsPanel/heading").GetText(), "Squall Sergeant");
}

TEST_F(InGameUITest, ABossBattleWithoutARunningEventShowsItsPhasesAndItsScore)
{
	OpenMatch(MatchSetup::Between(1, "Harrow", "DreadPlimpArmouredCore"));
	Bridge().ConfirmHand();
	WaitUntil([] { return Shows("bossPhaseUI"); });
	EXPECT_EQ(Find<Text>("bossPhaseUI/bannerTitle").GetText(), "Phase 1");
	EXPECT_FALSE(Shows("activeEffectsObject"));
	WaitForOwnTurn();
	EXPECT_FALSE(Shows("bossPhaseUI") || Shows("stormContainer") || Shows("matchEffectBtn"));

	// The id -1 stands for no effect and is skipped, so two ids give a single child in the
	// container.
	Queue(BossPhaseChangeEvent{.phaseNumber = 2, .phaseEffectIds = {-1, Ui().Match().opponentEffectIds.at(0).matchEffectId}});
	Wait(1s);
	SaveScreenshot("boss_phase");
	EXPECT_EQ(Find("bossPhaseUI/effectContainer").Children().size(), 1u);
	WaitUntilIdle();

	Click("bossEffectsBtn");
	Wait(300ms);
	SaveScreenshot("boss_effects");
	EXPECT_EQ(Find<Text>("bossEffectsPanel/heading").GetText(), "Dread Plimp, stage 1");
	EXPECT_TRUE(Shows("secondPhase/description"));
	EXPECT_FALSE(Shows("thirdPhase"));

	Bridge().Concede();
	Wait(2s);
	SaveScreenshot("boss_end");
	EXPECT_EQ(Find<Text>("score/amount").GetText(), "0");
	EXPECT_FALSE(Shows("highScoreObject"));
	EXPECT_TRUE(Find<Button>("exitBtn").interactable);
}

TEST_F(InGameUITest, AMatchRunsToItsEndFromTheSecondSeatWhileEveryLoadTakesFrames)
{
	ResourceLoader::InitializeAsync(std::make_unique<ResourceProviderCatalog>(ResourceLoader::LoadAssetManifest()));
	MatchSetup setup = MatchSetup::Between(5);
	setup.playerSeat = 1;
	StartMatch(setup);
	ASSERT_EQ(Ui().GetPlayerUI(1), Ui().clientUI.Get());
	// A seat that nobody holds gives an empty result instead of failing.
	EXPECT_FALSE(Ui().GetPlayerUI(7));

	// The player does nothing but pass, so the match is lost in the end. The loop has no limit of
	// its own and relies on the match ending.
	while (!Ui().HasEnded())
		PassTurn();
	EXPECT_EQ(Find<Text>("endGameDescription").GetText(), "You could not weather it.");
}

TEST_F(InGameUITest, AnOpponentWhoLeavesBeforeTheStartStillLeadsToTheEndPanel)
{
	// No simulator is attached to this bridge, so the screen gets only the records queued below.
	// As OpenMatch is not used, screen must be set by hand, or the last wait would have nothing to
	// watch.
	const auto match = std::make_shared<InGameUI::InGameMenuData>();
	match->bridge = std::make_shared<LocalClientBridge>();
	MenuManager::Instance()->OpenMenuAsync(MenuNames::InGameUI, match);
	WaitUntil(InGameUI::Instance);
	screen = InGameUI::Instance();

	Queue(EndMatchEvent{.endMatchWinner = EndMatchWinner::Player0, .hasConceded = true, .wasDisconnect = true});
	Play(EndMatchRewardsEvent{});
	Wait(500ms);
	Click("exitBtn");
	WaitUntil([&] { return !screen; });
	EXPECT_TRUE(play->exits.at(0).second.value().win);
}

TEST_F(InGameUITest, AMessageAfterTheEndKeepsNobodyFromLeaving)
{
	StartMatch();
	Queue(EndMatchEvent{.endMatchWinner = EndMatchWinner::Player0});
	Play(EndMatchRewardsEvent{});
	Wait(500ms);

	// The first press began before the message came.
	player.MoveTo(PositionOf("exitBtn"));
	player.Press();
	// The message turns up between press and release. Whatever becomes of that press, the button
	// must stay usable and the match must be left exactly once.
	Queue(ShowMessageEvent{{AllData::Get().allMessageData.allMessages[0]->uniqueId}});
	Step(2);
	player.Release();
	EXPECT_TRUE(Find<Button>("exitBtn").interactable);
	Click("exitBtn");
	WaitUntil([&] { return !screen; }, 5s);
	EXPECT_EQ(play->exits.size(), 1u);
}

TEST_F(InGameUITest, TagsInANameAreShownAsTyped)
{
	const auto services = std::make_shared<ClientServices>();
	services->displayName = "<link=Card_PinkPlimp><size=900>Bo";
	const auto match = std::make_shared<InGameUI::InGameMenuData>();
	match->bridge = std::make_shared<LocalClientBridge>(services);
	MenuManager::Instance()->OpenMenuAsync(MenuNames::InGameUI, match);
	WaitUntil(InGameUI::Instance);

	const std::string name = HistoryText::Player(0);
	EXPECT_FALSE(HistoryText::CardIn(name));
	std::u16string shown = StyledText::Parse(name).units;
	// Word joiners have no width, so a reader would not see them; they are dropped before the text
	// is compared with what was typed.
	std::erase(shown, u'\u2060');
	EXPECT_EQ(shown, u"<link=Card_PinkPlimp><size=900>Bo");
}

TEST_F(InGameUITest, TheCameraComesBackAfterAShake)
{
	StartMatch();
	const SceneObject& camera = InGameUI::GetActiveCamera()->Object();
	const Vector3 rest = camera.WorldPosition();
	// Play returns while the shake is still running, so the camera is off its place here, by at
	// most the strength of 0.25 plus a little rounding. Once the half second is over the position
	// must match exactly, as a remainder could add up over many shakes.
	Play(CameraShakeEvent::Of(0.25f, 0.5f));
	EXPECT_NE(camera.WorldPosition(), rest);
	EXPECT_LE((camera.WorldPosition() - rest).Length(), 0.251f);
	Wait(600ms);
	EXPECT_EQ(camera.WorldPosition(), rest);
}
