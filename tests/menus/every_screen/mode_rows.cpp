/*
 * Opens the game mode menu and the deck selection with accounts of differing progress. The mode
 * rows reach their menu through the main menu's play button and then press a tab, while the deck
 * rows open DeckSelect directly with a record. Levels, campaigns and decks are set up after the
 * boot but before the menu opens, so that it is built from them. One further suite makes a deck
 * selection row for each player-facing hero.
 */
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "menus/modes/deck_select.h"
#include "support/game/mode_setup.h"
#include "user/zuv_player.h"
#include "vessa/chosen_server.h"

namespace {

void OpenModes(EveryScreen& game, int level, const char* tab)
{
	game.BootToMainMenu();
	// Gives one less than the level wanted: 4 for level 5, and 0 for level 1, which leaves the
	// account as it was.
	game.Give({{"Levels", {{"CurrentLvl", level - 1}}}});
	game.Press("playBtn");
	game.WaitForScreen(MenuNames::GameModes);
	game.Press(tab);
}

auto Tab(const char* tab, int level)
{
	return [=](EveryScreen& game) { OpenModes(game, level, tab); };
}

auto UnlockedTab(const char* tab)
{
	return [=](EveryScreen& game) {
		OpenModes(game, 5, tab);
		for (const char* poster : {"rankedGameMode", "bossBattleGameMode", "dailyChallengeMode"}) {
			// The tabs do not share the same posters, so one that is not shown is passed over and
			// the same function serves both tabs.
			if (game.IsShown(poster))
				game.Press(poster);
		}
	};
}

void OpenModesAtHome(EveryScreen& game)
{
	Vessa::SetPrivateServices(true);
	OpenModes(game, 5, "multiplayerToggle");
}

auto TabWithCampaigns(const char* tab)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// The campaigns have to be there before one can be completed, and both steps come before
		// the menu opens.
		AddTestCampaigns();
		CompleteCampaign(game, CampaignId::Campaign1);
		game.Press("playBtn");
		game.WaitForScreen(MenuNames::GameModes);
		game.Press(tab);
	};
}

void OpenDeckSelect(EveryScreen& game, std::vector<CardId> banned)
{
	// The callback ignores the chosen deck, so confirming a choice would start nothing. The banned
	// cards are moved into the record.
	const auto record = std::make_shared<DeckSelect::DeckSelectMenuData>([](auto&) {}, GameType::RankedDuel, std::move(banned));
	game.WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::DeckSelect, record, {.unloadCurrentScene = true}));
}

void OpenFirstDecks(EveryScreen& game)
{
	game.BootToMainMenu();
	OpenDeckSelect(game, {});
}

auto DeckOf(HeroId hero)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// Just the hero changes and the cards stay as they were. at(0) throws if the account has
		// no deck.
		game.Player().Decks().at(0).heroId = hero;
		game.Save().selectedDeckId = game.Player().Decks().at(0).deckUniqueId;
		OpenDeckSelect(game, {});
	};
}

void OpenManyDecks(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Misc", {{"DeckSlot", 8}}}});
	// Four rounds of two starter decks add eight, and the half-finished one below makes nine on
	// top of those the account began with.
	for (int pair = 0; pair < 4; ++pair) {
		game.Player().GivePyrelStarterDeck();
		game.Player().GiveHarrowStarterDeck();
	}
	// Both names open a tag without closing it, so markup within a deck name is put on screen as
	// well.
	game.Player().Decks().at(0).deckName = "<b>My very best deck of all";
	game.Player().AddNewDeck().deckName = "<i>Half an idea";
	// Bans a card the first deck surely holds, namely its own first one. That deck must not be
	// empty.
	OpenDeckSelect(game, {game.Player().Decks().at(0).Cards.begin()->first});
}

void OpenNoDecks(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Player().Decks().clear();
	OpenDeckSelect(game, {});
}

void OpenLastGame(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Save().lastPlayedGames.SetLastGamePlayed(GameType::RankedDuel, CampaignId::NoCampaign);
	OpenDeckSelect(game, {});
	// Opening the deck selection unloaded the main menu, so going back builds it anew with the
	// last game already recorded.
	game.Press("backButton");
	game.WaitForScreen(MenuNames::MainMenu);
}

std::vector<ScreenRow> DecksOfAllHeroes()
{
	std::vector<ScreenRow> rows;
	// The hero's name ends the row's name, which keeps the rows apart. GoogleTest needs parameter
	// names to be unique and made of letters, digits and underscores.
	for (const HeroId hero : HeroIdExtensions::PlayerFacingHeroes)
		rows.push_back({"DeckSelect" + ToString(hero), "DeckSelect", DeckOf(hero)});
	return rows;
}

} // namespace

INSTANTIATE_TEST_SUITE_P(DecksOfHeroes, EveryScreen, testing::ValuesIn(DecksOfAllHeroes()), testing::PrintToStringParamName());

SCREEN_ROWS(Modes, {"ModesLocked", "GameModes", Tab("multiplayerToggle", 1)},
	{"ModesUnlockable", "GameModes", Tab("multiplayerToggle", 5)},
	{"ModesMultiplayer", "GameModes", UnlockedTab("multiplayerToggle")}, {"ModesAtHome", "GameModes", OpenModesAtHome},
	{"ModesChallenge", "GameModes", UnlockedTab("challengeToggle")},
	{"ModesCampaigns", "GameModes", TabWithCampaigns("campaignToggle")},
	{"ModesTraining", "GameModes", TabWithCampaigns("challengeToggle")},
	{"ModesAdventures", "GameModes", TabWithCampaigns("adventureToggle")}, {"DeckSelect", "DeckSelect", OpenFirstDecks},
	{"DeckSelectMany", "DeckSelect", OpenManyDecks}, {"DeckSelectNone", "DeckSelect", OpenNoDecks},
	{"LastGame", "MainMenu", OpenLastGame});
