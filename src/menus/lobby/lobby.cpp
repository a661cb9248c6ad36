// The lobby's course: opening, finding the match, and the ways out.

#include "menus/lobby/lobby.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/campaigns.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/player_match_services.h"
#include "menus/profile/options_panel.h"
#include "settings/game_time.h"
#include "settings/setups/prepared_match.h"
#include "simbridge/client/remote_client_bridge.h"
#include "simbridge/events/match_flow_events.h"
#include "simbridge/server/single_player_server.h"
#include "user/game.h"
#include "user/zuv_player.h"

using Way = LobbyPlan::Way;

namespace {

constexpr TimeSpan kPauseBeforeMatch = 500ms;
constexpr TimeSpan kLongestWaitAfterCutscene = 10s;

// The stack would refuse without a word.
Task<> WaitUntilScreensCanChange(Ref<Lobby> lobby)
{
	// A destroyed lobby ends the wait too, so callers must test Exists() before they touch it
	// again.
	return TaskExtensions::WaitUntil([lobby] {
		return !lobby ||
			(!lobby->IsOpening && !MenuManager::Instance()->IsLoadingOrUnloadingMenu() && !MenuPopups::IsPopupActive());
	});
}

} // namespace

void Lobby::OnCreate()
{
	Menu::OnCreate();
	Listen(backBtn->onClick, &Lobby::BackClicked);
}

// Reads the record into plan first, since the steps after it depend on plan.way. A match in this
// process is set up at once; any other is sought by FindMatch in the background while the screen
// goes on opening.
Task<> Lobby::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	plan = LobbyPlan::Of(openData);

	if (plan.way == Way::Search)
		rankedMatchSearchStartTime = ZuvTimeUtil::OnlineTime();

	SetUpPlayer();
	if (plan.way == Way::InProcess)
		SetupLocalLobby();
	else
		TaskExtensions::RunAsync(FindMatch(), TaskExceptionHandling::Throw);
	NoteAsPlayed();

	if (plan.As<BossBattleLobbyMenuData>())
		mapVeto->ShowEffects(plan.AllEffects());
	if (plan.As<DailyChallengeLobbyMenuData>())
		mapVeto->ShowEffects(plan.OpponentEffects(), OnlyOwnEffects(plan.PlayerEffects(), plan.OpponentEffects()));
	if (const auto* lesson = plan.As<TutorialLobbyMenuData>(); lesson && lesson->dialogueId != -1)
		ShowCutscene(lesson->dialogueId);
	Audio::PlayMusic("MusicMainMenu");
}

void Lobby::OnUpdate()
{
	Menu::OnUpdate();
	// The bridge is set in both of these stages, which is why it is used below without a test.
	if (!Exists() || IsOpening || (stage != Stage::Connecting && stage != Stage::ChoosingMap))
		return;
	// The exchange stores the new state and returns the old one, so TimeOut runs only on the
	// change to timed out: for false, true, true it runs once, and again only after a frame of
	// false.
	if (!std::exchange(showingDisconnected, bridge->HasTimedOut()) && showingDisconnected)
		TimeOut();
	if (showingDisconnected)
		return;

	// Records wait for the opponent's name, or the match could begin without the opponent.
	if (stage != Stage::ChoosingMap)
		return;
	if (confirmsByItself && mapVeto->CanConfirm())
		mapVeto->ConfirmMap();
	TakeRecord();
}

// A restart unloads the screen without closing it.
void Lobby::OnDestroy()
{
	StopFinding();
	OptionsPanel::CanQuit = true;
}

// Finding the match.

Task<> Lobby::FindMatch()
try {
	finder = std::make_shared<MatchFinder>(plan, Game::Player());
	Listen(finder->onSeatFound, &Lobby::UseBridge);
	Listen(finder->onConnected, &Lobby::OnConnected);
	Listen(finder->onSetback, &Lobby::OnSetback);

	const MatchFinder::Outcome outcome = co_await finder->Find();
	if (outcome == MatchFinder::Outcome::PlayInProcess)
		SetupLocalLobby();
	else if (outcome == MatchFinder::Outcome::GivenUp)
		CloseAsync();
	if (outcome != MatchFinder::Outcome::Refused)
		co_return;

	// The deck choice below would only try the same code again.
	Enter(Stage::Stuck);
	co_await WaitUntilScreensCanChange(this);
	if (Exists() && plan.way == Way::PrivateGuest)
		MenuManager::Instance()->RemoveHistory(MenuNames::DeckSelect);
} catch (...) {
	Fail(std::current_exception());
}

void Lobby::SetupLocalLobby()
{
	// Find may choose this for a match that was planned for a host. The plan must follow, as its
	// effect lists depend on the way. The record must be a TwoPlayerLobbyMenuData here; the result
	// of the cast is not tested.
	plan.way = Way::InProcess;
	const auto& match = *plan.As<TwoPlayerLobbyMenuData>();
	const auto local = std::make_shared<LocalClientBridge>(std::make_shared<PlayerClientServices>());
	local->myPlayerInfo = match.playerOne;

	// A pupil brings no cards, and would lose at the first draw. A game server lends the same.
	if (DeckSaveData& deck = local->myPlayerInfo.deck; plan.As<TutorialLobbyMenuData>() && deck.Cards.empty())
		deck = LessonDeck(deck.heroId);
	// The bridge gets its listener and the stage becomes Connecting before the server starts, or
	// its notice could come too early and be ignored.
	UseBridge(local);

	const auto server = std::make_shared<SinglePlayerServer>(match.gameInfo, std::make_shared<PlayerMatchServices>());
	if (Game* game = Game::Instance())
		game->Server = server;
	server->StartAgainstAI(local, match.playerTwo);
}

// A friend who came earlier would find nobody.
void Lobby::OnConnected(const std::string& id)
{
	if (plan.way != Way::PrivateHost)
		return;
	warningText->Object().SetActive(false);
	statusText->SetText(LocalizationManager::Instance().GetText("Lobby.GiveCode"));
	privateCode->Show(id, PrivateMatchCode::Role::Host);
}

void Lobby::OnSetback(const std::string& warningKey)
{
	DropBridge();
	Enter(Stage::Searching);
	ShowWarning(warningKey);
}

void Lobby::UseBridge(std::shared_ptr<ClientBridge> newBridge)
{
	bridge = std::move(newBridge);
	if (Game* game = Game::Instance())
		game->Bridge = bridge;

	// The notice waits for the opponent's name, and the bridge may have been dropped meanwhile.
	Listen(bridge->OnConnectionEstablished, [this, from = bridge.get()](const ConnectionNotice& notice) {
		if (from == bridge.get() && stage == Stage::Connecting && notice.bothPlayersConnected)
			ConnectionEstablished(notice);
	});
	Enter(Stage::Connecting);
}

void Lobby::DropBridge()
{
	// Setting bridge to null first makes a second call do nothing, as when OnDestroy follows
	// Close.
	if (std::exchange(bridge, nullptr) && Game::Instance())
		TaskExtensions::RunAsync(Game::Instance()->CleanUpServerAndBridge());
}

void Lobby::ConnectionEstablished(const ConnectionNotice& notice)
{
	opponentHero = notice.opponentHero;
	Enter(Stage::ChoosingMap);
	ReportMatchmaking(&notice);
	TaskExtensions::RunAsync(SetUpOpponent(notice));
}

// A null notice reports a search without a match. Without a finder, as for a match set up straight
// from OnOpen, the rank is -1.
void Lobby::ReportMatchmaking(const ConnectionNotice* found) const
{
	AnalyticsManager::Matchmaking(found != nullptr, rankedMatchSearchStartTime, found ? found->opponentVessaId : "",
		finder ? finder->Rank() : -1, plan.Type(), found ? found->matchId : "");
}

// Beginning it.

// One in a frame. All before it that are not meant for the lobby are dropped, since an opponent may send any number of them.
void Lobby::TakeRecord()
{
	while (const SimEventPtr record = bridge->TryPopMessage()) {
		// ShowOffer takes a copy, since the record is released on return while the coroutine may
		// still be waiting.
		if (const auto* offer = record->As<WaitingForMapConfirmationEvent>())
			return TaskExtensions::RunAsync(ShowOffer(*offer), TaskExceptionHandling::Throw);
		if (record->As<MoveToInGameEvent>())
			return TaskExtensions::RunAsync(MoveToInGame(), TaskExceptionHandling::Throw);
		if (record->As<EndMatchEvent>() && finder)
			return finder->OpponentLeft();
	}
}

// A map that this game lacks cannot be accepted, and against the AI no timer would end the wait.
Task<> Lobby::ShowOffer(WaitingForMapConfirmationEvent offer)
try {
	co_await mapVeto->UpdateMapConfirm(bridge, std::move(offer));
	if (Exists() && stage == Stage::ChoosingMap)
		ShowHints();
} catch (...) {
	Fail(std::current_exception());
}

void Lobby::ShowHints()
{
	const auto* lesson = plan.As<TutorialLobbyMenuData>();
	// showMarker also marks that the hints were shown, so a later offer does not begin them again.
	// It is set before ShowMarker, which destroys the arrow if it finds the flag cleared.
	if (!lesson || !lesson->tutorialStepData || lesson->tutorialStepData->lobbyMessages.empty() || hints->showMarker)
		return;
	hints->showMarker = true;
	hints->ShowTutorial(lesson->tutorialStepData->lobbyMessages);
	TaskExtensions::RunAsync(hints->ShowMarker());
}

Task<> Lobby::MoveToInGame()
try {
	// From this stage on OnUpdate takes no records and Close returns at once, so the player cannot
	// back out during the pause.
	Enter(Stage::LoadingGame);
	co_await Delay(kPauseBeforeMatch);
	co_await WaitUntilScreensCanChange(this);
	if (!Exists() || stage != Stage::LoadingGame || !Game::Instance())
		co_return;
	// An end that came during the waits was not taken by TakeRecord, so the bridge is asked for
	// it.
	if (finder && bridge->IsEndWaiting())
		co_return finder->OpponentLeft();
	if (finder)
		finder->HandOver();

	const auto match = std::make_shared<InGameUI::InGameMenuData>();
	match->bridge = bridge;
	match->gameInfo = plan.record->gameInfo;
	match->activeMap = mapVeto->ActiveMapId();
	match->playerHero = plan.record->playerOne.deck.heroId;
	match->opponentHero = opponentHero;
	match->playerEffectIds = plan.PlayerEffects();
	match->opponentEffectIds = plan.OpponentEffects();

	const Ref<InGameUI> screen =
		co_await MenuManager::Instance()->OpenMenu<InGameUI>(MenuNames::InGameUI, match, {.transitional = true});
	// An empty screen must end in Fail, which enters Stuck; in LoadingGame, Close would refuse to
	// leave. The lobby still holds the bridge here, so Fail can clean it up.
	if (!screen)
		throw std::runtime_error("The match screen cannot be opened now");
	// The match screen has its own share of the bridge. Were it kept here, OnDestroy would make
	// DropBridge clean up the running match.
	bridge.reset();
	// The base method is called because the lobby's own Close does nothing in this stage. Closing
	// may destroy the lobby, so only the local screen is used afterwards.
	co_await Menu::Close();
	if (screen)
		co_await screen->PlayIntro();
} catch (...) {
	Fail(std::current_exception());
}

void Lobby::NoteAsPlayed() const
{
	const auto player = Game::Player();
	PlayedGamesData& played = player->Data().lastPlayedGames;
	played.SetLastGamePlayed(plan.lastPlayed.gameType, plan.lastPlayed.campaignId);
	if (plan.lastPlayed.gameType == GameType::PrivateMatch)
		played.joinMatch = plan.way == Way::PrivateGuest;
	player->Save();
}

void Lobby::ShowCutscene(int dialogueId)
{
	Listen(talkingHeads->skipButton->onClick, AnalyticsManager::SkipIntro);
	Listen(talkingHeads->dialogueCompleted, [this] { TaskExtensions::RunAsync(TryConfirmMap(), TaskExceptionHandling::Throw); });
	talkingHeads->turnOffOnComplete = false;
	talkingHeads->StartDialogue(dialogueId);
}

// The dialogue box covers the lobby's warnings, so a match that does not come must not keep the player behind it.
Task<> Lobby::TryConfirmMap()
{
	// OnUpdate now confirms the map as soon as it can, whether the offer came before or comes
	// after the end of the cutscene.
	confirmsByItself = true;
	co_await Delay(kLongestWaitAfterCutscene);
	co_await WaitUntilScreensCanChange(this);
	// Searching, Connecting and Stuck all count as no match, and lead to the main menu.
	if (Exists() && stage != Stage::LoadingGame && stage != Stage::Leaving && stage != Stage::ChoosingMap)
		GoTo(MenuNames::MainMenu, nullptr, Cover::Yes);
}

// Not beginning it.

bool Lobby::HasCustomEscKey()
{
	backBtn->Click();
	return true;
}

void Lobby::BackClicked()
{
	Audio::PlayClick();
	ReportMatchmaking(nullptr);
	CloseAsync();
}

Task<> Lobby::Close()
{
	if (stage == Stage::Leaving || stage == Stage::LoadingGame)
		co_return;
	// Leaving is entered before the first wait, so that OnUpdate stops, a second Close returns at
	// once and Fail stays silent about what breaks off.
	Enter(Stage::Leaving);
	co_await StopFinding();
	co_await WaitUntilScreensCanChange(this);
	if (Exists())
		co_await Menu::Close();
}

// This is a plain function, not a coroutine, so the bridge is dropped by the time it returns, even
// where OnDestroy and Fail ignore the task.
Task<> Lobby::StopFinding()
{
	DropBridge();
	return finder ? finder->Leave() : Task<>();
}

// A server may only be silent for a moment. Then the message goes again, and the players go on.
void Lobby::TimeOut()
{
	QMDebug::LogError("Session Timed out!");
	const bool mayReturn = bridge->LossOfServer() == ServerLoss::Silence;
	const std::string_view silentKey = GameTypeExtensions::IsRanked(plan.Type()) ? "ConnectionSilentRanked" : "ConnectionSilent";
	const auto leave = [self = Ref(this)] {
		if (self)
			self->CloseAsync();
	};
	// The pointer is compared with the current bridge before it is used, so one that was dropped
	// meanwhile is not read.
	const auto isTrue = [self = Ref(this), silent = bridge.get()] {
		return self && self->bridge.get() == silent && silent->HasTimedOut();
	};
	MenuPopups::ShowServerLost(mayReturn ? silentKey : "NetworkException", mayReturn, leave, isTrue);
}

void Lobby::Fail(std::exception_ptr failure)
{
	if (!Exists() || stage == Stage::Leaving)
		return;
	QMDebug::LogException(failure);
	StopFinding();
	Enter(Stage::Stuck);
	ShowWarning("Lobby.Failed");
	TaskExtensions::RunAsync(MenuPopups::ShowInternetErrorPopup(failure));
}

REGISTER_KINDS(Lobby);
