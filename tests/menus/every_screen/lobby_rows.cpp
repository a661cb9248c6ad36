/*
 * Brings up the lobby for the kinds of match that pass through it, with the popup for joining a
 * private match and the dialogue of the first tutorial. Most rows boot, build the record of their
 * match and hand it to Open, which goes to the lobby and waits for an object that shows it is
 * ready. The daily challenge and the tutorial take the game's own way in, and reach the lobby
 * without Open.
 */
#include "data/all_data.h"
#include "data/game_data.h"
#include "menus/common/navigation.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_names.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/daily_challenge_button.h"
#include "menus/startup/first_tutorial.h"
#include "settings/document/sku_settings.h"
#include "settings/setups/boss_setup.h"
#include "support/game/lesson_records.h"
#include "user/zuv_player.h"

namespace {

SimBridge::PlayerInfo BootWithDeck(EveryScreen& game)
{
	game.BootToMainMenu();
	// The decks belong to the player who is signed in, so they can be read only after the boot.
	return PlayerWithDeck(game.Player().Decks().at(0));
}

void Open(EveryScreen& game, MenuDataPtr record, std::string_view awaited)
{
	GoTo(MenuNames::Lobby, std::move(record));
	// Waits for a part of the lobby and not just for the scene, since that part tells which state
	// it has reached.
	game.WaitUntil([&] { return game.IsShown(awaited); });
}

void OpenSearch(EveryScreen& game)
{
	const SimBridge::PlayerInfo own = BootWithDeck(game);
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	// Stops at the search for an opponent, whereas the fake duel below is awaited at the choice of
	// the map.
	Open(game, std::make_shared<RankedSeasonLobbyMenuData>(own, season, GameInfo::RankedSeason), "searchBoard");
}

void OpenVeto(EveryScreen& game)
{
	Open(game, std::make_shared<FakeRankedDuelLobbyMenuData>(BootWithDeck(game), GameInfo::FakeRankedDuel), "mapVeto");
	game.Wait(1s);
}

void OpenHints(EveryScreen& game)
{
	game.BootToMainMenu();
	const auto* lesson = AllData::Get()
							 .allCampaignData.GetCampaignById(CampaignId::Campaign1)
							 ->GetCampaignStepData<StarterCampaignLevelStepData>(CampaignStepId::StarterCampaign1_Step2);
	// The lesson brings the decks of both sides, so none of the player's own is passed.
	Open(game, LessonMatch(CampaignId::Campaign1, *lesson, game.Player().ID(), game.Save().selectedAvatarId), "tutorialArrow");
}

void OpenBoss(EveryScreen& game)
{
	const SimBridge::PlayerInfo own = BootWithDeck(game);
	// The largest score there is, so the stage found is the one for the highest scores.
	const auto stage = SkuSettings::GetActiveEvent<BossBattleEvent>()->FindStageSettingsFromGlobalScore(INT32_MAX);
	const auto [challenger, boss] = BossSetup::Of(*stage.settings, 2)->Prepare(own.vessaId, own.deck, own.activeCosmetics);
	Open(game, std::make_shared<BossBattleLobbyMenuData>(challenger, boss, GameInfo::BossBattle), "mapVeto");
}

void OpenChallenge(EveryScreen& game)
{
	game.BootToMainMenu();
	// Calls what the button calls, so the record is made by the game itself.
	DailyChallengeButton::PlayDailyChallenge(DailyChallengeButton::GetChallengeId());
	game.WaitUntil([&] { return game.IsShown("mapVeto"); });
}

void OpenHost(EveryScreen& game)
{
	Open(game, std::make_shared<CreatePrivateLobbyMenuData>(BootWithDeck(game), GameInfo::PrivateMatch), "privateCode");
	game.Press("copyCodeToClipboardBtn");
}

void OpenWrongCode(EveryScreen& game)
{
	// Nobody hosts a match under this code, so the lobby ends up with its warning.
	Open(game, std::make_shared<JoinPrivateLobbyMenuData>(BootWithDeck(game), "WWWWWW", GameInfo::PrivateMatch), "warningText");
}

void OpenJoinPopup(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Levels", {{"CurrentLvl", 9}}}});
	// The level and the mark in the save both come before the menu opens, so that the mode is open
	// to the player there.
	game.Save().unlockedGameModes.MarkUnlocked(GameType::PrivateMatch);
	GoTo(MenuNames::GameModes, std::make_shared<GameModesMenuData>(GameType::PrivateMatch));
	game.Press("joinPrivateMatchButton");
	game.Wait(1s);
	// Typed without pressing a field, so the popup must have taken the focus during the wait. The
	// small letters are part of the try.
	game.player.Type("wmw0mw");
}

void OpenDialogue(EveryScreen& game)
{
	// Static, so that the records outlive this function: the game goes on using them while the
	// screen is audited.
	static const GameData records(kLessonRecords, GameData::Shipped());
	game.BootToTitle();
	// Comes after the boot to the title and before the sign-in, so that the tutorial starts with
	// these records.
	records.Install();
	game.startsWithTutorial = true;
	game.SignIn(game.SignUp());
	game.Press("playBtn");
	game.WaitForScreen(MenuNames::Lobby);
	game.Wait(2s);
}

} // namespace

SCREEN_ROWS(Lobby, {"LobbySearch", "Lobby", OpenSearch}, {"LobbyVeto", "Lobby", OpenVeto}, {"LobbyBoss", "Lobby", OpenBoss},
	{"LobbyChallenge", "Lobby", OpenChallenge}, {"LobbyHints", "Lobby", OpenHints}, {"LobbyHost", "Lobby", OpenHost},
	{"LobbyWrongCode", "Lobby", OpenWrongCode}, {"JoinPopup", "joinPrivateMatchPopup", OpenJoinPopup},
	{"Dialogue", "talkingHeads", OpenDialogue});
