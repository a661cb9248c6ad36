/*
 * Plays emotes in a hero's speech bubble, lets the local player pick one, and lets them mute the
 * opponent's. A picked emote is checked against the limits, sent over the bridge, sounded, and
 * then shown by the base class's PlayEmote. That call starts two tasks that nobody awaits: one
 * holds the bubble until the emote is over, the other counts down the minute. CanPlay reads the
 * flag and the counter that these tasks reset. Init must come before SetStartingData, which
 * reaches the hero through the stored player.
 */
#include "ingame_ui/panels/emotes.h"

#include "audio/audio.h"
#include "audio/audio_settings.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "common/random/random.h"
#include "data/all_data.h"
#include "engine/graphics/image.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/animation_events.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

namespace {

// The least time for which one emote holds the bubble.
constexpr int kSpamDelayMilliseconds = 2000;
constexpr int kWindowSeconds = 60;
// Goes over the bridge as it is when an emote has no sound or voice, and is skipped when playing
// locally.
constexpr int kNoSound = -1;

const EmoteCosmeticObject* FindEmote(CosmeticId id)
{
	return AllData::Get().allCosmeticData.GetEmoteFromId(id);
}

// A click on it then picks it, and opens nothing.
bool IsHeroATarget(const PlayerUI& half)
{
	return half.heroUI->IsHighlighted();
}

void OpenOrClose(SceneObject& popup)
{
	Audio::PlayClick();
	popup.SetActive(!popup.IsActive());
}

// Gives the first text below the object the emote's words, and the image "emoteIcon" its picture.
void Dress(const SceneObject& object, const EmoteCosmeticObject& emote)
{
	if (Text* words = object.FindBelow<Text>())
		words->SetText(LocalizationManager::Instance().GetText(fmt::format("{}.Name", ToString(emote.cosmeticId))));
	if (const SceneObject* icon = object.FindDescendant("emoteIcon"))
		ResourceLoader::LoadSpriteFromSpriteReference(emote.largeIcon, icon->GetComponent<Image>());
}

} // namespace

void EmoteUI::Init(PlayerUI& owner, std::shared_ptr<ClientBridge> clientBridge)
{
	player = owner;
	bridge = std::move(clientBridge);
}

bool EmoteUI::PlayEmote(CosmeticId emoteId)
{
	const EmoteCosmeticObject* emote = FindEmote(emoteId);
	if (!emote || !CanPlay())
		return false;
	// The comparison sees the count before it goes up, so only the first emote of a window starts
	// the timer, and two timers never run at once.
	if (emotePerMinute++ == 0)
		RunMinuteTimer();
	Hold(*emote);
	return true;
}

Task<> EmoteUI::Hold(const EmoteCosmeticObject& emote)
{
	playing = true;
	// If an exception from Show escaped here, the flag would stay set and CanPlay would refuse
	// every later emote.
	co_await TaskExtensions::Await(Show(emote), TaskExceptionHandling::LogError);
	// Fills up the time to the minimum: an emote of 1500 ms holds the bubble for 500 ms more, one
	// of 3000 ms for none.
	co_await TaskUtils::DelayBasedOnGameTime(std::clamp(kSpamDelayMilliseconds - emote.emoteDuration, 0, kSpamDelayMilliseconds));
	playing = false;
}

Task<> EmoteUI::Show(const EmoteCosmeticObject& emote)
{
	emoteContainer->DestroyChildren();
	const Ref<SceneObject> shown = co_await ResourceLoader::InstantiateAsync(emote.emote, emoteContainer);
	// The component may have been destroyed while the emote was loading.
	if (!Exists())
		co_return;
	emoteContainer->SetActive(true);
	auto* listener = shown ? shown->FindBelow<EmoteAnimationListener>() : nullptr;
	if (!listener)
		throw std::runtime_error(fmt::format("The emote {} has no EmoteAnimationListener", ToString(emote.cosmeticId)));

	Dress(*shown, emote);
	speechBubbleAnimator->SetTrigger("On");
	const Ref<Animator> animator = listener->Object().GetComponent<Animator>();
	animator->SetBool("On", true);
	Listen(listener->emoteCompleted, [this] { speechBubbleAnimator->SetTrigger("Off"); });

	co_await TaskUtils::DelayBasedOnGameTime(emote.emoteDuration);
	// The shown emote may be gone after the delay, and its animator with it.
	if (animator)
		animator->SetBool("On", false);
}

Task<> EmoteUI::RunMinuteTimer()
{
	// The countdown lives in a field because the cooldown text reads it while it falls from 60.
	for (secondsLeft = kWindowSeconds; secondsLeft > 0 && Exists(); --secondsLeft)
		co_await TaskUtils::DelayBasedOnGameTime(1000);
	emotePerMinute = 0;
}

void PlayerEmoteUI::SetStartingData(std::span<const CosmeticId> activeCosmetics)
{
	std::vector<CosmeticId> ids(activeCosmetics.begin(), activeCosmetics.end());
	// AddButton gets a dereferenced lookup, so ids that are no emote must go first. What is left
	// also decides whether the empty note shows.
	std::erase_if(ids, [](CosmeticId id) { return !FindEmote(id); });
	std::ranges::sort(ids);
	for (const CosmeticId id : ids)
		AddButton(*FindEmote(id));
	empty->SetActive(ids.empty());

	if (player->heroUI->heroButton)
		Listen(player->heroUI->heroButton->OnClicked, &PlayerEmoteUI::TogglePicker);
	Listen(emoteBg->onClick, [this] { OpenOrClose(*emoteSelectPopup); });
}

void PlayerEmoteUI::AddButton(const EmoteCosmeticObject& emote)
{
	SceneObject& button = Instantiate(*emoteBubbleTemplate, emoteSelectContainer);
	button.name = ToString(emote.cosmeticId);
	button.SetActive(true);
	Dress(button, emote);
	Listen(button.GetComponent<Button>()->onClick, [this, id = emote.cosmeticId] { OnEmoteButtonClicked(id); });
}

void PlayerEmoteUI::TogglePicker()
{
	// While an emote plays a pick would be refused, so the click leaves the picker as it is.
	if (!IsPlaying() && !IsHeroATarget(*player))
		OpenOrClose(*emoteSelectPopup);
}

void PlayerEmoteUI::OnEmoteButtonClicked(CosmeticId id)
{
	const EmoteCosmeticObject* emote = FindEmote(id);
	// PlayEmote makes the same test, but the bridge call and the sounds come before it, and a
	// refused emote must cause neither.
	if (!emote || !CanPlay())
		return;

	const int soundId = emote->emoteSound ? emote->emoteSound->uniqueId : kNoSound;
	const int voiceId = ChooseVoice(*emote);
	bridge->PlayEmote(static_cast<int>(id), soundId, voiceId);
	for (const int audioId : {soundId, voiceId}) {
		if (audioId != kNoSound)
			Audio::Play(audioId);
	}
	PlayEmote(id);
	emoteSelectPopup->SetActive(false);
}

// A line of a voice pack that the player does not own gives way to the standard one.
int PlayerEmoteUI::ChooseVoice(const EmoteCosmeticObject& emote) const
{
	const auto line = std::ranges::find(emote.voiceLines, player->heroUI->GetData()->heroId, &HeroVoiceLine::hero);
	if (line == emote.voiceLines.end() || line->audioData.empty())
		return kNoSound;

	const AudioData* drawn = line->GetAudioData(GlobalRandom().Next(static_cast<int>(line->audioData.size())));
	// The first entry is the fallback for a line that is not owned. The draw may also land on it.
	const AudioData* standard = line->GetAudioData(0);
	if (!drawn || !standard)
		return kNoSound;
	return drawn->IsPurchased(drawn->cosmeticId) ? drawn->uniqueId : standard->uniqueId;
}

void PlayerEmoteUI::OnUpdate()
{
	cooldownPanel->SetActive(IsOverLimit());
	// The text is formatted only while the panel can be seen.
	if (cooldownPanel->IsActiveInHierarchy())
		cooldownTimerTxt->SetText(LocalizationManager::Instance().Format("SecondsLeft", secondsLeft));
}

void EmoteOptionsUI::Init(PlayerUI& opponentUI)
{
	// Set without notifying, so that showing the stored choice does not count as a change by the
	// player.
	muteEmotes->SetIsOnWithoutNotify(Audio::EmotesMuted.Get());
	Listen(muteEmotes->onValueChanged, &EmoteOptionsUI::MuteEmotes);
	for (Button* button : {mutebg.Get(), closeMuteBtn.Get()})
		Listen(button->onClick, [this] { OpenOrClose(*mutePanel); });

	if (!opponentUI.heroUI->heroButton)
		return;
	Listen(opponentUI.heroUI->heroButton->OnClicked, [this, opponent = Ref<PlayerUI>(opponentUI)] {
		if (!IsHeroATarget(*opponent))
			OpenOrClose(*mutePanel);
	});
}

void EmoteOptionsUI::MuteEmotes(bool isOn)
{
	Audio::PlaySelect();
	// Keeps the toggle right when this is called directly. A notification would lead back into
	// this method.
	muteEmotes->SetIsOnWithoutNotify(isOn);
	Audio::MuteOpponentEmotes(isOn);
}

REGISTER_KINDS(EmoteUI, PlayerEmoteUI, EmoteOptionsUI);
