/*
 * Checks the panels around the board: timer, storm forecast, end of match, objectives, history,
 * options and effects. Those that can stand alone are loaded from their template and fed values
 * directly, while the others are opened by clicks in a running match. Tables of cases reuse one
 * panel where possible, so they also show that nothing sticks from the case before.
 */
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/system/preferences.h"
#include "engine/ui/slider.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/end_game_ui.h"
#include "ingame_ui/panels/match_history.h"
#include "ingame_ui/panels/objectives.h"
#include "ingame_ui/panels/side_panels.h"
#include "ingame_ui/panels/storm.h"
#include "ingame_ui/panels/turn_timer.h"
#include "ingame_ui/screen/history_text.h"
#include "simulation/match.h"
#include "support/display/heard.h"
#include "support/screen/match_screen_test.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

class PanelsTest : public MatchScreenTest {
protected:
	template <class T>
	T& LoadPanel(std::string_view name)
	{
		// The doubled braces are how fmt writes single ones, so only the name is filled in.
		// Inactive objects are searched too, since a panel may start hidden.
		return *LoadInterface(fmt::format(R"({{"template": "match/panels/{}"}})", name)).Find<T>(Search::IncludeInactive);
	}

	static int IdOfChild(std::string_view name) { return AllData::Get().allChildrenData.GetChildWithName(name)->uniqueId; }
};

} // namespace

TEST_F(PanelsTest, TheTimerWarnsInStepsAndCountsDownOnlyTheOwnTurn)
{
	auto& timer = LoadPanel<TurnTimer>("turn_timer");
	timer.StartTurn(true);
	// Times are rounded up, so 10.2 seconds read 0:11. They already warn there, but the countdown
	// starts only at 10. At 0 both flags go off again, and a negative, infinite or undefined time
	// shows a dash.
	const struct {
		float seconds;
		const char* text;
		bool warns, counts;
	} steps[] = {{95, "1:35", false, false}, {10.2f, "0:11", true, false}, {10, "0:10", true, true}, {0, "0:00", false, false},
		{-1, "-", false, false}, {INFINITY, "-", false, false}, {NAN, "-", false, false}};
	for (const auto& [seconds, text, warns, counts] : steps) {
		timer.ShowTime(seconds);
		EXPECT_EQ(timer.playerTurnTimerTxt->GetText(), text);
		EXPECT_EQ(timer.playerTurnTimerAnimator->GetBool("30Seconds"), warns) << text;
		EXPECT_EQ(timer.playerTurnTimerAnimator->GetBool("10Seconds"), counts) << text;
		EXPECT_EQ(timer.countdown->Object().IsActive(), counts) << text;
	}

	// Five seconds would run the countdown in the own turn, but not in the opponent's.
	timer.StartTurn(false);
	timer.ShowTime(5);
	EXPECT_EQ(timer.turnOwnerText->GetText(), "Opponent's turn");
	EXPECT_FALSE(timer.countdown->Object().IsActive());
}

TEST_F(PanelsTest, TheForecastLooksAheadAndTheLastStormStays)
{
	const StormInfo none, storm = {IdOfChild("CreateYellowPlimp")};
	// The round is the index into the table, counted from 0. In round 1 a storm at index 2 comes
	// next turn and one at index 3 in some turns. Past the end the last entry goes on: a table of
	// three in round 5 uses index 2. An empty last entry, an unknown id and an empty table give no
	// forecast.
	const struct {
		std::vector<StormInfo> table;
		int round;
		std::string key;
	} cases[] = {
		{{none, none, none, storm}, 1, "PlimpStorm.InXTurns"},
		{{none, none, storm}, 1, "PlimpStorm.NextTurn"},
		{{none, none, storm}, 5, "PlimpStorm.ThisTurn"},
		{{storm}, 2, "PlimpStorm.ThisTurn"},
		{{none, storm, none}, 2, ""},
		{{none, {32000}}, 1, ""},
		{{}, 1, ""},
	};
	for (const auto& [table, round, key] : cases) {
		const auto forecast = StormForecast::Of(table, round);
		EXPECT_EQ(forecast ? forecast->GetLocsKey() : "", key) << table.size() << " entries, round " << round;
	}

	// A card and an amount given in the entry take the place of those that the storm's own data
	// would bring.
	const auto custom = StormForecast::Of({none, {storm.stormDataId, CardId::PinkPlimp, 3}}, 1).value();
	EXPECT_EQ(custom.GetCard()->DataId, CardId::PinkPlimp);
	EXPECT_EQ(custom.GetVariables()[VariableId::SpawnAmount], 3);

	// Its card tells how many they will be, and how large.
	EXPECT_EQ(custom.GetCardVariables()[VariableId::CardPlayCharges], 3);
	const auto late = StormForecast::Of({none, {IdOfChild("CreateTwoClayPlimps")}}, 1).value();
	const int health = late.data->StartingValue(VariableId::MaxHealth);
	// Makes sure that the storm's health differs from the card's own. Otherwise the next check
	// could not tell which of the two is shown.
	EXPECT_GT(health, late.GetCard()->StartingValue(VariableId::MaxHealth));
	EXPECT_EQ(late.GetCardVariables()[VariableId::CurrentHealth], health);
	EXPECT_EQ(late.GetCardVariables()[VariableId::CardPlayCharges], 2);
}

TEST_F(PanelsTest, HoveringTheStormTellsWhatComes)
{
	StartMatch();
	Hover("stormContainer");
	Wait(500ms);
	SaveScreenshot("storm");
	// The number on the button and the one in the description must agree, whatever round the storm
	// is set for.
	const std::string rounds = Find<Text>("stormCountdown").GetText();
	EXPECT_THAT(Find<Text>("stormContainer/text").GetText(), HasSubstr("In " + rounds + " rounds"));
	EXPECT_THAT(Find<Text>("stormNote").GetText(), HasSubstr("at the enemy are yours"));
}

TEST_F(PanelsTest, TheEndPanelSaysWhy)
{
	using enum EndMatchWinner;
	auto& panel = LoadPanel<StandardEndGameUI>("standard_end");
	// The panel belongs to player 1, so a win by Player1 is a victory here and one by Player0 a
	// defeat.
	panel.Init(1, {}, false);
	// Several causes can be set at once, and the order of precedence shows in the pairs: a
	// disconnect goes before an empty deck, and an empty deck before a concession. A loser who
	// left or conceded gets no reason, nor does a draw.
	const std::pair<EndMatchEvent, std::string> cases[] = {
		{{.endMatchWinner = Draw, .wasDeckOut = true}, ""},
		{{.endMatchWinner = Player1, .wasDeckOut = true, .wasDisconnect = true}, "VictoryDisconnect"},
		{{.endMatchWinner = Player1, .hasConceded = true, .wasDeckOut = true}, "VictoryNoCards"},
		{{.endMatchWinner = Player1, .hasConceded = true}, "VictoryConcede"},
		{{.endMatchWinner = Player1, .gameInfo = {GameType::Tutorial}}, "VictoryObjectiveComplete"},
		{{.endMatchWinner = Player1}, "VictoryNoHealth"},
		{{.endMatchWinner = Player0, .wasDeckOut = true, .wasDisconnect = true}, ""},
		{{.endMatchWinner = Player0, .wasDeckOut = true}, "DefeatNoCards"},
		{{.endMatchWinner = Player0, .hasConceded = true}, ""},
		{{.endMatchWinner = Player0}, "DefeatNoHealth"},
	};
	for (const auto& [end, key] : cases) {
		panel.ShowEndGame(end);
		EXPECT_EQ(panel.endGameDescription->GetText(), LocalizationManager::Instance().TryGetText(key).value_or(""));
		EXPECT_EQ(panel.endGameDescription->Object().IsActive(), !key.empty());
		EXPECT_EQ(panel.endGameVictory->IsActive(), end.endMatchWinner == Player1);
		EXPECT_EQ(panel.endGameDefeat->IsActive(), end.endMatchWinner == Player0);
	}
}

TEST_F(PanelsTest, EscapeSkipsTheRewardsUntilTheyHaveCome)
{
	auto& panel = LoadPanel<BossEndGameUI>("boss_end");
	// Collects the ways out in the order in which the panel asks for them. Returning true tells it
	// that the exit was taken.
	std::vector<MatchExit> exits;
	panel.Init(
		0,
		[&](MatchExit way) {
			exits.push_back(way);
			return true;
		},
		true);
	// Nothing can be skipped before the match has ended.
	EXPECT_FALSE(panel.HasCustomKey());

	panel.SetScore(1200, 900);
	panel.ShowEndGame({});
	// The greater of the two scores, written with a thousands separator.
	EXPECT_EQ(panel.highScore->GetText(), "1,200");
	EXPECT_TRUE(panel.highScoreObject->IsActive());
	// This question also acts: it leaves through the exit that fits the moment, so the number of
	// calls matters. The first skips the rewards, the one after they were awarded ends the screen,
	// and a further one finds nothing to do.
	EXPECT_TRUE(panel.HasCustomKey());
	panel.AwardedRewards();
	EXPECT_TRUE(panel.HasCustomKey());
	EXPECT_FALSE(panel.HasCustomKey());
	EXPECT_EQ(exits, (std::vector{MatchExit::SkipRewards, MatchExit::EndGameRewards}));
}

TEST_F(PanelsTest, AnObjectiveCountsUpAndIsTicked)
{
	auto& panel = LoadPanel<VictoryConditionPanel>("objectives");
	InGameUI::VictoryCondition objective;
	const auto* data = AllData::Get().allVictoryConditionsData.GetVictoryConditionWithName("PlimpBounty");
	objective.Init(0, ObjectId(7), *data, {{VariableId::TriggerMax, 3}});
	panel.AddVictoryCondition(objective);
	const auto& entry = *panel.victoryConditionContainer->FindBelow<VictoryConditionUI>();
	// The panel learns of a change only when it is handed the variables, so each count goes into
	// the objective first and then to the panel by its id.
	const auto countTo = [&](int count) {
		objective.UpdateVariable(VariableId::TriggerCount, count);
		panel.UpdateVictoryCondition(ObjectId(7), objective.Variables());
	};

	countTo(2);
	EXPECT_EQ(entry.count->GetText(), "2/3");
	EXPECT_FALSE(entry.checkBoxObj->IsActive());
	// At 3 of 3 the tick takes the place of the count.
	countTo(3);
	EXPECT_TRUE(entry.tickObj->IsActiveInHierarchy());
	EXPECT_FALSE(entry.countObj->Object().IsActive());

	// An id that the panel does not know must leave the entry alone. After the next removal the
	// entry is gone and may no longer be read.
	panel.RemoveVictoryCondition(ObjectId(8));
	EXPECT_TRUE(entry.Exists());
	panel.RemoveVictoryCondition(ObjectId(7));
	EXPECT_TRUE(panel.victoryConditionContainer->Children().empty());
}

TEST_F(PanelsTest, TheHistoryKeepsFiftyLinesEachWithAPictureAndOpensTheirCards)
{
	StartMatch(MatchSetup::Between(4, "Harrow", "Pyralis"));
	// Lets real turns fill the history, so the pictures are checked on lines that the match itself
	// wrote.
	for (int turn = 0; turn < 4; ++turn)
		PassTurn();
	Click("historyButton");
	Wait(400ms);
	SaveScreenshot("history");
	for (const HistoryRow* row : Ui().history->Object().FindAllBelow<HistoryRow>()) {
		// A row shows either a card or a hero. Whichever is in use must be visible and have a
		// picture loaded.
		const Image& picture = row->cardPicture->Object().IsActive() ? *row->cardPicture : *row->heroPicture;
		EXPECT_TRUE(picture.Object().IsActive() && picture.sprite) << row->line->GetText();
	}

	const CardData& card = *AllData::Get().allCardsData.GetCardWithId(CardId::PinkPlimp);
	for (int line = 1; line <= 51; ++line)
		InGameUI::AddHistoryEntry("HistoryMessageHealthLost", HistoryText::Card(card), line);
	Step(2);
	const auto rows = Ui().history->Object().FindAllBelow<HistoryRow>();
	ASSERT_EQ(rows.size(), 50u);
	// The sign before the number keeps a line with 12 or 42 from passing as 2.
	EXPECT_THAT(rows.front()->line->GetText(), HasSubstr(">2 health"));

	player.Click(ScriptedPlayer::PositionOf(rows.back()->Object()));
	Wait(400ms);
	SaveScreenshot("card_info");
	ASSERT_TRUE(MenuPopups::IsPopupActive());
	// Compares addresses, so the popup must show the very entry from the shared card data.
	EXPECT_EQ(MenuPopups::ActivePopup()->Object().FindBelow<Cards::Card>()->cardData, &card);
	player.PressKeys({Key::Escape});
	EXPECT_FALSE(MenuPopups::IsPopupActive());
	// One Escape closes only the popup on top. The history beneath it takes another.
	EXPECT_TRUE(Ui().sidePanels->historyPanel->IsOpen());
}

TEST_F(PanelsTest, EscapeClosesTheOpenPanelBeforeItOffersTheOptions)
{
	OpenMatch();
	// Returns whether the options are open after the key, so false means that it closed something
	// or opened nothing.
	const auto escape = [this] {
		player.PressKeys({Key::Escape});
		Wait(300ms);
		return Ui().sidePanels->optionsPanel->IsOpen();
	};
	for (const std::string_view opens : {"playerHero/openButton", "historyButton"}) {
		Click(opens);
		Wait(300ms);
		EXPECT_FALSE(escape()) << opens;
	}
	// With nothing else open Escape brings up the options, and pressed again it puts them away.
	EXPECT_TRUE(escape());
	EXPECT_FALSE(escape());
}

TEST_F(PanelsTest, AVolumeIsKeptWhenTheGameEndsWithTheOptionsOpen)
{
	auto& panels = LoadPanel<SidePanels>("side_panels");
	panels.Toggle(*panels.optionsPanel);
	Find<Slider>("music/slider").SetValue(0.25f);
	// The panel is destroyed while it is still open, so the volume cannot depend on being saved
	// when the options are closed.
	panels.Object().Destroy();
	EXPECT_EQ(Preferences::GetFloat("Music Volume"), 0.25f);
}

TEST_F(PanelsTest, WhoeverMovesAVolumeHearsIt)
{
	OpenMatch();
	Click("optionsButton");
	Wait(500ms);
	for (const auto& [slider, sound] : {std::pair("sounds/slider", "select"), {"voices/slider", "voices/probe"}}) {
		Hover(slider);
		// The button stays down on the slider until its sample is heard, and the sample must fall
		// silent once it is released.
		player.Press();
		WaitUntil([&] { return IsHeard(sound); });
		player.Release();
		EXPECT_FALSE(IsHeard(sound));
	}
}

TEST_F(PanelsTest, EachKindOfMatchOffersItsPanels)
{
	constexpr int kThickAir = 203;
	// The names are compared as one string, so the order of the buttons counts as well. Cases
	// without a third entry have no effects on the opponent's side.
	const struct {
		GameInfo game;
		std::string buttons;
		std::vector<MatchEffectId> opponentsEffects;
	} cases[] = {
		{{GameType::Tutorial}, "optionsButton "},
		{GameInfo::RankedSeason, "optionsButton historyButton mapInfoToggleButton "},
		{{GameType::DailyChallenge}, "optionsButton historyButton mapInfoToggleButton "},
		{{GameType::DailyChallenge}, "optionsButton historyButton mapInfoToggleButton matchEffectBtn ", {{kThickAir}}},
		{{GameType::Adventure, CampaignId::LancersBattleground}, "optionsButton historyButton mapInfoToggleButton itemsBtn "},
		{GameInfo::BossBattle, "optionsButton historyButton mapInfoToggleButton bossEffectsBtn "},
	};
	for (const auto& [game, buttons, effects] : cases) {
		InGameUI::InGameMenuData match;
		match.gameInfo = game;
		match.opponentEffectIds = effects;
		// Loaded anew for each case, so no button remains from the kind of match before.
		LoadPanel<SidePanels>("side_panels").Init(match);
		std::string offered;
		// Unlike the search in LoadPanel(), this one does not ask for inactive objects, so the
		// list is meant to hold just what is on offer.
		for (const Button* button : Find("panelButtons").FindAllBelow<Button>())
			offered += button->Object().name + " ";
		EXPECT_EQ(offered, buttons);
	}
}

TEST_F(PanelsTest, OnePanelIsOpenAtATimeAndSharedEffectsAreMarked)
{
	MatchSetup setup = MatchSetup::Between(1);
	setup.gameInfo = {GameType::Adventure, CampaignId::LunetTheAmazing};
	// Payday stands in both lists and the other two effects in one each, so the first row carries
	// the mark of a shared effect and the second does not.
	setup.player.matchEffectIds = {{IdOfChild("Payday")}, {IdOfChild("BountyOnPlimps")}};
	setup.player.opponentMatchEffectIds = {{IdOfChild("Payday")}, {IdOfChild("HardenedShell")}};
	StartMatch(setup);
	const SidePanels& panels = *Ui().sidePanels;

	Click("mapInfoToggleButton");
	Wait(300ms);
	SaveScreenshot("map");
	Click("matchEffectBtn");
	Wait(300ms);
	SaveScreenshot("effects");
	// Nobody closed the map. Opening the effects did.
	EXPECT_FALSE(panels.mapInfoPanel->IsOpen());
	const auto rows = panels.matchEffectContainer->FindAllBelow<InfoPopup>();
	ASSERT_EQ(rows.size(), 2u);
	EXPECT_TRUE(rows[0]->mirrored->IsActive());
	EXPECT_FALSE(rows[1]->mirrored->IsActive());

	// A click beside the panel closes it.
	player.Click({900, 400});
	EXPECT_FALSE(panels.matchEffectPanel->IsOpen());
	// Sets the clock to 8 seconds, within the range that counts down, for the picture that
	// follows.
	Bridge().TurnTimeChanged(8);
	Wait(500ms);
	SaveScreenshot("countdown");
}
