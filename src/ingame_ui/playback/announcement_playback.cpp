/*
 * Turns announcement events into calls on the screen and its panels. Some handlers pass on the
 * task of the panel they call; others start something and return an empty task at once. The boss
 * phase and the final battle first wait until the announcer is free.
 */
#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "ingame_ui/panels/announcer.h"
#include "ingame_ui/panels/boss_panels.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "simbridge/events/announcement_events.h"

namespace {

Task<> DoAction(const StormIncreasesStartEvent& event, InGameUI& screen)
{
	return screen.OnStormIncreasesStart(event.playerNumber, event.effectId, event.firstTime);
}

Task<> DoAction(const StormIncreasesEndEvent&, InGameUI& screen)
{
	screen.OnStormIncreasesEnd();
	return {};
}

Task<> DoAction(const BossPhaseChangeEvent& event, InGameUI& screen)
{
	co_await screen.announcer->UntilFree();
	// The screen may have closed during the wait, so its panels are touched only after this check.
	// The event is read here too, and must outlive the task.
	if (screen.Exists())
		co_await screen.bossPhaseUI->ShowPhase(event.phaseNumber, event.phaseEffectIds);
}

Task<> DoAction(const FinalBattleAnnouncementEvent& event, InGameUI& screen)
{
	co_await screen.announcer->UntilFree();
	if (!screen.Exists())
		co_return;
	Audio::Play("MatchFound");
	co_await screen.finalBattleAnnouncementUI->Show(event.battleEffects);
}

Task<> DoAction(const MessageAnnouncementEvent& event, InGameUI& screen)
{
	return screen.announcer->Announce(event.locsKey);
}

Task<> DoAction(const CameraShakeEvent& event, InGameUI& screen)
{
	constexpr float kScale = CameraShakeEvent::IntConversion;
	// Runs on its own, so the handler does not last as long as the shake.
	TaskExtensions::RunAsync(screen.RunCameraShake(event.magnitude / kScale, event.duration / kScale));
	return {};
}

REGISTER_PLAYBACK(StormIncreasesStartEvent, StormIncreasesEndEvent, BossPhaseChangeEvent, FinalBattleAnnouncementEvent,
	MessageAnnouncementEvent, CameraShakeEvent);

} // namespace
