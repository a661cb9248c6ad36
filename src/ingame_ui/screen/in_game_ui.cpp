// The screen's life: opening, playing the records, and leaving.

#include "ingame_ui/screen/in_game_ui.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "engine/graphics/camera.h"
#include "engine/scene/templates.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card_preview_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/announcer.h"
#include "ingame_ui/panels/emotes.h"
#include "ingame_ui/panels/end_game_ui.h"
#include "ingame_ui/panels/hover_panel.h"
#include "ingame_ui/panels/match_history.h"
#include "ingame_ui/panels/message_display.h"
#include "ingame_ui/panels/pre_match.h"
#include "ingame_ui/panels/side_panels.h"
#include "ingame_ui/panels/storm.h"
#include "ingame_ui/panels/turn_timer.h"
#include "ingame_ui/panels/tutorial_guide.h"
#include "ingame_ui/playback/playback.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/match_flow_events.h"

namespace {

constexpr std::string_view kArenaCameraName = "ArenaCameraDiagonal";
constexpr TimeSpan kIntroDelay = 5ms;
constexpr TimeSpan kBlackoutTime = 100ms;

Ref<InGameUI> instance;

} // namespace

FIELDS_OF(InGameUI, Menu, clientUI, opponentUI, announcer, turnTimer, damageIndicators, storm, sidePanels, history, emoteOptions,
	messageObject, tutorial, bossPhaseUI, finalBattleAnnouncementUI, standardEndGameUITemplate, bossEndGameUITemplate,
	endGameContainer, exitBlackout)

InGameUI* InGameUI::Instance()
{
	return instance;
}

// Opening.

Task<> InGameUI::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	match = std::dynamic_pointer_cast<const InGameMenuData>(openData);
	if (!match || !match->bridge)
		throw std::invalid_argument("The match screen needs an InGameMenuData with a bridge");
	instance = this;
	using enum InputController::PointingDevice;
	InputController::SetPointingDevice(MatchScreenServices::Get().IsMobile() ? Touch : Mouse);

	const GameType gameType = match->gameInfo.GameType;
	const bool isBossBattle = gameType == GameType::BossBattle;
	activeEndGameUI = Instantiate(*(isBossBattle ? bossEndGameUITemplate : standardEndGameUITemplate), endGameContainer);
	activeEndGameUI->Init(Bridge().GetClientPlayerNumber(), std::bind_front(&InGameUI::Exit, this),
		GameTypeExtensions::CanEarnStatsAndXp(gameType));
	sidePanels->Init(*match);
	InitHoverPanels();

	// No match is lost for want of the score to beat.
	if (isBossBattle)
		co_await TaskExtensions::Await(ReadBossEvent(), TaskExceptionHandling::Ignore);
	if (Exists())
		co_await InitHalves();
	if (!Exists())
		co_return;

	// The opponent's pointer over their hand is no part of the order of things, so it is shown as soon as it moves. Nor may a
	// turn that ran out wait until its attacks have been shown.
	Listen(Bridge().OnSimEventReceived, [this](const SimEventPtr& event) {
		const auto* end = event->As<EndTurnEvent>();
		if (event->Type() == SimEventType::HoveredOverCard)
			Playback::Play(event, *this);
		else if (end && !end->actionDenied && Bridge().IsClientPlayer(end->playerNumber))
			clientUI->EndTurn();
	});

	isReady = true;
	TaskExtensions::RunAsync(MessageHandler(), TaskExceptionHandling::Throw);
}

Task<> InGameUI::ReadBossEvent()
{
	bossEventId = MatchScreenServices::Get().GetActiveBossEventId();
	previousScore = bossEventId ? co_await MatchScreenServices::Get().GetDailyBossScore(*bossEventId) : 0;
}

Task<> InGameUI::InitHalves()
{
	const GameInfo& game = match->gameInfo;
	co_await clientUI->Init(match->bridge, Bridge().GetClientPlayerNumber(), false, game.GameType, opponentUI, game.IsTutorial(),
		std::bind_front(&InGameUI::ToggleAll, this));
	if (Exists())
		co_await opponentUI->Init(match->bridge, Bridge().GetOpponentPlayerNumber(), true, game.GameType);
}

void InGameUI::InitHoverPanels()
{
	for (HoverPanel* panel : Object().FindAllBelow<HoverPanel>(Search::IncludeInactive)) {
		if (dynamic_cast<StormHoverPanel*>(panel)) {
			panel->Init(*this, std::bind_front(&StormIndicator::GetStormVariables, storm),
				std::bind_front(&StormIndicator::GetStormLocsKey, storm),
				std::bind_front(&StormIndicator::HoveredOverStorm, storm));
		} else {
			panel->Init(*this, std::bind_front(&InGameUI::GetGameVariables, this));
		}
	}
}

Task<> InGameUI::PlayIntro()
{
	co_await Delay(kIntroDelay);
	if (!Exists())
		co_return;
	Bridge().IAmReady();
	clientUI->preGame->AwaitOpponent();
}

// The arena.

Task<> InGameUI::LoadMap(std::string sceneName)
{
	const Ref<Scene> arena = co_await ResourceLoader::LoadSceneAsync(sceneName, LoadMode::Additive);
	if (!Exists() || exiting) {
		Scenes::Unload(*arena);
		co_return;
	}
	UnLoadMap();
	loadedMap = arena;
	Scenes::SetActive(*arena);

	const std::vector<Camera*> cameras = arena->FindAll<Camera>();
	const auto found = std::ranges::find_if(
		cameras, [](const Camera* camera) { return camera->Object().name.find(kArenaCameraName) != std::string::npos; });
	if (found == cameras.end())
		throw SceneError(fmt::format("{} has no camera named {}", sceneName, kArenaCameraName));
	arenaCamera = *found;
	startingCameraPosition = arenaCamera->Object().WorldPosition();
}

void InGameUI::UnLoadMap()
{
	if (loadedMap)
		Scenes::Unload(*loadedMap);
}

// Every frame.

Task<> InGameUI::MessageHandler()
{
	while (Exists() && !exiting) {
		const SimEventPtr event = Bridge().TryPopMessage();
		idle = !event && !Playback::IsPausing();
		if (!event) {
			Playback::HeedPress();
			co_await NextFrame();
			continue;
		}
		if (event->Type() == SimEventType::HoveredOverCard)
			continue;

		// One record that cannot be shown must not cost the player the rest of the match. A playback that the closing of the
		// screen cuts short has not failed.
		try {
			co_await Playback::Play(event, *this);
		} catch (const std::exception& error) {
			if (Exists() && !exiting)
				QMDebug::LogErrorFormat("Failed to play {}: {}", ToString(event->Type()), error.what());
		}
	}
}

void InGameUI::OnUpdate()
{
	if (!isReady)
		return;
	Menu::OnUpdate();
	if (!Exists() || exiting)
		return;

	// Until the rewards have come, the end panel may have no way out of its own.
	const ServerLoss loss = result ? ServerLoss::None : Bridge().LossOfServer();
	if (loss != ServerLoss::None)
		return ShowTimeOut(loss);
	showingDisconnected = loss;
	if (activePlayer < 0 || endedGame)
		return;

	turnTimer->ShowTime(Bridge().GetTurnTime(), Bridge().IsClientPlayer(activePlayer) && clientUI->hasGivenUpTurn);
	turnTimer->countdown->SetBool("AboveCards", clientUI->cardPreviewUI->IsPreviewingCards());
	damageIndicators->Show(opponentUI->playFieldUI->GetPlimpDamage(), clientUI->playFieldUI->GetPlimpDamage());
}

// The message goes as soon as the server is heard again, and gives way to another when more is known.
void InGameUI::ShowTimeOut(ServerLoss loss)
{
	// A server may hang up as soon as it has sent the end, which may still wait to be shown. Only a message can keep the
	// rest waiting for ever.
	const bool isStillShowing = !idle && (!messageObject->HasMessages() || Bridge().IsEndWaiting());
	if (loss == showingDisconnected || isStillShowing)
		return;
	if (std::exchange(showingDisconnected, loss) == ServerLoss::None)
		QMDebug::LogError("Session Timed out!");

	const auto leave = [self = Ref(this)] {
		if (self)
			self->Exit(MatchExit::MainMenu);
	};
	const auto isTrue = [self = Ref(this), loss] { return self && self->showingDisconnected == loss; };
	TaskExtensions::RunAsync(MenuPopups::ShowServerLost(TextOfLoss(loss), loss == ServerLoss::Silence, leave, isTrue));
}

// Only the host knows whether the match went on: it may be gone itself, and the last blow may have reached it.
std::string_view InGameUI::TextOfLoss(ServerLoss loss) const
{
	if (endedGame)
		return "NetworkException";
	const bool counts = GameTypeExtensions::IsRanked(match->gameInfo.GameType);
	switch (loss) {
	case ServerLoss::Silence:
		return counts ? "ConnectionSilentRanked" : "ConnectionSilent";
	case ServerLoss::BrokenOff:
		return "MatchBrokenOff";
	default:
		return counts ? "ConnectionLostRanked" : "NetworkException";
	}
}

// Panels.

bool InGameUI::HasCustomEscKey()
{
	if (!exiting && !clientUI->CallOff() && !activeEndGameUI->HasCustomKey() && !PressEscapeButton())
		ToggleOptions();
	return true;
}

void InGameUI::ToggleAll()
{
	sidePanels->CloseAll();
}

void InGameUI::ToggleOptions()
{
	sidePanels->Toggle(*sidePanels->optionsPanel);
}

// Leaving.

bool InGameUI::Exit(MatchExit way)
{
	Audio::PlayClick();

	// The way to the main menu is offered by a popup that is shown once, so no lock may refuse it.
	if (exiting || (way != MatchExit::MainMenu && InputController::IsInputLocked(InputLockType::InGameUI)))
		return false;
	exiting = true;
	exitBlackout->SetActive(true);
	TaskExtensions::RunAsync(Leave(way));
	return true;
}

Task<> InGameUI::Leave(MatchExit way)
{
	co_await Delay(kBlackoutTime);
	if (!Exists())
		co_return;
	UnLoadMap();
	MatchScreenServices::Get().LeaveMatch(way, result);
}

void InGameUI::OnClose()
{
	Menu::OnClose();
	ToggleAll();
	Release();
	Audio::FadeMusic();
}

// A restart unloads the screen without closing it.
void InGameUI::OnDestroy()
{
	Release();
	UnLoadMap();
}

void InGameUI::Release()
{
	if (instance != this)
		return;
	exiting = true;
	instance = nullptr;
	InputController::SetInputLock(InputLockType::None);
	TaskExtensions::RunAsync(MatchScreenServices::Get().CleanUpServerAndBridge());
}

REGISTER_KINDS(InGameUI);
