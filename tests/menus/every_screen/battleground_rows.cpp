/*
 * Brings up the Lancers Battleground at the stages of a run, from its poster to its loss or win.
 * The openers build on each other: Welcome enters with the opening talk, PickDeck skips it, and
 * PlayOn starts a run and moves it to the middle. Most of the later ones write to the save and
 * then call OpenAgain, because the screen that is open was set up before the change. An edit
 * without that call may not be seen.
 */
#include "data/all_data.h"
#include "data/card_id.h"
#include "menus/common/navigation.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kScreen = "LancersBattleground";

void OpenGround(EveryScreen& game)
{
	GoTo(kScreen);
	game.WaitForScreen(kScreen);
}

void OpenPosters(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Press("playBtn");
	game.Press("adventureToggle");
}

void Welcome(EveryScreen& game)
{
	game.BootToMainMenu();
	// One deck counts as won and claimed from the start. WinRun takes this back.
	game.Save().lancersBattlegroundSaveData.claimedWonDecks.insert(1);
	OpenGround(game);
	game.Wait(3s);
}

void PickDeck(EveryScreen& game)
{
	Welcome(game);
	game.Press("talkingHeads/skipButton");
}

// After a change of the save.
void OpenAgain(EveryScreen& game)
{
	// Waiting for the main menu makes sure that the old screen is left before the new one is asked
	// for.
	game.Press("backButton");
	game.WaitForScreen(MenuNames::MainMenu);
	OpenGround(game);
}

void PickDeckFromTheStore(EveryScreen& game)
{
	PickDeck(game);
	game.Press("GiantsAtTheGate");
}

// In the middle of a run, with all items that there is room for, and a potion more.
void PlayOn(EveryScreen& game)
{
	PickDeck(game);
	game.Press("confirmBtn");
	// A reference, so the lines below write to the save itself and not to a copy.
	LancersBattlegroundMayhemSaveData& run = game.Save().lancersBattlegroundSaveData;
	run.currentStepIndex = 4;
	// With the stage seen, the run opens on its own screen. OpenPotions sets this to false and
	// gets the roller panel instead.
	run.stageSeen = true;
	run.lives = run.prevLives = 2;
	run.itemIds = {142, 143, 152, 153};
	run.potionIds = {10, 15, 18};
	OpenAgain(game);
}

// A hero under a ring name, or an officer with a hat.
auto MeetOpponent(int step)
{
	return [=](EveryScreen& game) {
		PlayOn(game);
		// Replaces the step 4 that PlayOn has set, for example by 7 for the officer, and so needs
		// a second opening.
		game.Save().lancersBattlegroundSaveData.currentStepIndex = step;
		OpenAgain(game);
		game.Press("playBtn");
		game.WaitUntil([&] { return game.IsShown("mapVeto"); });
		game.Wait(1s);
	};
}

void OpenKitBag(EveryScreen& game)
{
	PlayOn(game);
	game.Press("kitBagBtn");
}

void OpenMissions(EveryScreen& game)
{
	PlayOn(game);
	// Progress is given before the screen opens again, so that the missions have something to
	// show.
	game.GiveOnService({{"Stats", {{"LBPopPlimp", 160}, {"LBPlayPowers", 20}}}});
	OpenAgain(game);
	game.Press("missionBtn");
}

void OpenDrop(EveryScreen& game)
{
	PickDeck(game);
	game.Press("confirmBtn");
	game.WaitUntil([&] { return game.IsShown("rollerPanel"); });
}

// Three with keywords, the only ones that the deck has room for.
void OpenCards(EveryScreen& game)
{
	OpenDrop(game);
	// There is a chosen deck only after OpenDrop has pressed confirmBtn, so this can't move up.
	DeckSaveData& deck = *game.Save().lancersBattlegroundSaveData.chosenDeck;
	// Every card is filled up to three copies and then three cards are emptied again. Only these
	// have room left, so the offers are the same in every run.
	for (const CardData* card : AllData::Get().allCardsData.allCards)
		deck.Cards[card->DataId] = 3;
	for (const CardId card : {CardId::ClockworkSentry, CardId::Hazelurk, CardId::Cloudbank})
		deck.Cards[card] = 0;
	OpenAgain(game);
	// The first panel holds the items; confirming it leads on to the cards.
	game.Press("rollerPanel/confirmBtn");
	game.Wait(1s);
	game.Hover("offer1");
	game.Wait(1s);
}

void OpenPotions(EveryScreen& game)
{
	PlayOn(game);
	game.Save().lancersBattlegroundSaveData.campaignCompleted = true;
	game.Save().lancersBattlegroundSaveData.currentStepIndex = 2;
	// An unseen stage is what brings up the drop again.
	game.Save().lancersBattlegroundSaveData.stageSeen = false;
	OpenAgain(game);
	game.Press("rollerPanel/confirmBtn");
	game.WaitUntil([&] { return game.IsShown("skipBtn"); });
}

void AskWhetherToGiveUp(EveryScreen& game)
{
	PlayOn(game);
	game.Press("showConfirmReset");
}

void LoseRun(EveryScreen& game)
{
	PlayOn(game);
	LancersBattlegroundMayhemSaveData& run = game.Save().lancersBattlegroundSaveData;
	run.lives = 0;
	run.deckProgress = {{2, 0}, {4, 0}, {6, 0}};
	game.GiveOnService({{"Stats", {{"LBPopWithHarrow", 22}, {"LBSetPlimpOnFire", 4}, {"LBPlayPlimp", 60}}}});
	game.Give({});
	OpenAgain(game);
}

void WinRun(EveryScreen& game)
{
	PlayOn(game);
	game.Save().lancersBattlegroundSaveData.currentStepIndex = 8;
	// Undoes the claim made in Welcome, so that with the currency below there is a win still to be
	// claimed.
	game.Save().lancersBattlegroundSaveData.claimedWonDecks.clear();
	game.Give({{"Currencies", {{"Claim_LB_TheLongWatch", 1}}}});
	OpenAgain(game);
	// The talk comes first here as well and has to be skipped before the popup can show.
	game.Press("talkingHeads/skipButton");
	game.WaitUntil([&] { return game.IsShown("winPopup"); });
}

} // namespace

SCREEN_ROWS(Battleground, {"GroundPoster", MenuNames::GameModes, OpenPosters}, {"GroundTalk", "talkingHeads", Welcome},
	{"GroundPickDeck", kScreen, PickDeck}, {"GroundLockedDeck", kScreen, PickDeckFromTheStore}, {"GroundRun", kScreen, PlayOn},
	{"GroundGuest", MenuNames::Lobby, MeetOpponent(4)}, {"GroundOfficer", MenuNames::Lobby, MeetOpponent(7)},
	{"GroundKitBag", "inventoryPanel", OpenKitBag}, {"GroundMissions", "missionPanel", OpenMissions},
	{"GroundDropItems", "rollerPanel", OpenDrop}, {"GroundDropCards", "rollerPanel", OpenCards},
	{"GroundDropPotions", "rollerPanel", OpenPotions}, {"GroundGiveUp", "resetPanel", AskWhetherToGiveUp},
	{"GroundLost", "losePopup", LoseRun}, {"GroundWon", "winPopup", WinRun});
