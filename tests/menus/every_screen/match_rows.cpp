/*
 * Opens a match against a local opponent and stops it at successive points: waiting, opening hand,
 * first turn, popups over the board and defeat. OpenTurn builds on OpenHand, and the later states
 * build on OpenTurn, so a change to either moves the rows after it. Progress is awaited by
 * watching for buttons to appear, not by fixed delays.
 */
#include "app/match_setup.h"
#include "app/quick_play.h"
#include "data/all_data.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/pointer_places.h"
#include "ingame_ui/units/hero_ui.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "simbridge/events/match_flow_events.h"
#include "simbridge/server/local_bridges.h"

namespace {

void OpenHand(EveryScreen& game)
{
	game.BootToMainMenu();
	game.WaitFor(QuickPlay::Install()->Open(MatchSetup::Between(1, "Harrow", "Pyralis")));
	game.WaitFor(MenuManager::Instance()->CloseScene(MenuNames::MainMenu));
	game.WaitUntil([&] { return game.IsShown("confirmHandBtn"); });
}

// Loaded, while the opponent is not.
void OpenEmptyBoard(EveryScreen& game)
{
	game.BootToMainMenu();
	const auto match = std::make_shared<InGameUI::InGameMenuData>();
	match->bridge = std::make_shared<LocalClientBridge>();
	// The bridge is made by hand and is given this one event, so the screen has a map to load but
	// hears nothing more from here and stays waiting for the opponent. At least one player-facing
	// map must exist.
	match->bridge->ReceiveNewEventMessage(
		MakeSimEvent(LoadMapEvent{AllData::Get().allMapData.GetPlayerFacingMaps()[0]->uniqueId}));
	const Ref<InGameUI> screen =
		game.WaitFor(MenuManager::Instance()->OpenMenu<InGameUI>(MenuNames::InGameUI, match, {.transitional = true}));
	game.WaitFor(MenuManager::Instance()->CloseScene(MenuNames::MainMenu));
	screen->PlayIntro();
	game.WaitUntil([&] { return game.IsShown("waitingForOpponent"); });
}

void OpenTurn(EveryScreen& game)
{
	OpenHand(game);
	game.Press("confirmHandBtn");
	// The button alone is not enough: the UI must also be idle, or the clicks and hovers that
	// follow could land while something is still playing.
	game.WaitUntil([&] { return game.IsShown("endTurnBtn") && InGameUI::Instance()->IsIdle(); });
}

// The number is 0 for the player's own.
auto PressedHero(int playerNumber)
{
	return [=](EveryScreen& game) {
		OpenTurn(game);
		// Aims at the hero by its id, so no screen position is fixed here. Player 0 leads to the
		// emotes, player 1 to the mute panel.
		game.player.Click(PointerPlaces::OnTarget(InGameUI::Instance()->GetPlayerUI(playerNumber)->heroUI->GetId()));
	};
}

void OpenDefeat(EveryScreen& game)
{
	OpenTurn(game);
	// Conceding ends the match at once, with no need to play it out.
	InGameUI::Instance()->Bridge().Concede();
	game.WaitUntil([&] { return game.IsShown("exitBtn"); });
}

} // namespace

SCREEN_ROWS(Match, {"MatchLoaded", "waitingForOpponent", OpenEmptyBoard}, {"MatchHand", "preGame", OpenHand},
	{"MatchHero", "opponentHero/popup",
		[](EveryScreen& game) {
			OpenHand(game);
			game.Press("opponentHero/openButton");
		}},
	{"MatchStorm", "InGameUI",
		[](EveryScreen& game) {
			OpenTurn(game);
			game.Hover("stormContainer");
		}},
	{"MatchOptions", "optionsPanel",
		[](EveryScreen& game) {
			OpenTurn(game);
			game.Press("optionsButton");
		}},
	{"MatchEmotes", "emoteSelectPopup", PressedHero(0)}, {"MatchMute", "mutePanel", PressedHero(1)},
	{"MatchDefeat", "standardEndGameUI", OpenDefeat});
