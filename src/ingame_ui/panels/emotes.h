#pragma once

#include "common/records/cosmetic_id.h"
#include "engine/animation/animator.h"
#include "engine/text/text.h"
#include "engine/ui/toggle.h"

#include <span>

class ClientBridge;
class PlayerUI;
struct EmoteCosmeticObject;

// A hero's speech bubble. It shows one emote at a time, and only so many in a minute; others are dropped.
// Its template is "match/emotes/bubble", which lies on a canvas and stands beside its half's hero.
class EmoteUI : public Component {
public:
	static constexpr int kEmotesPerMinute = 10;

	void Init(PlayerUI& owner, std::shared_ptr<ClientBridge> clientBridge);

	// Returns at once, and says whether the emote will be shown. The id may come from the opponent, and be none.
	bool PlayEmote(CosmeticId emoteId);

	bool IsPlaying() const { return playing; }

	Ref<SceneObject> emoteContainer;
	Ref<Animator> speechBubbleAnimator;

	FIELDS(emoteContainer, speechBubbleAnimator)

protected:
	bool IsOverLimit() const { return emotePerMinute >= kEmotesPerMinute; }
	bool CanPlay() const { return !playing && !IsOverLimit(); }

	Ref<PlayerUI> player;
	std::shared_ptr<ClientBridge> bridge;

	// What is left of the minute that began with its first emote.
	int secondsLeft = 0;

private:
	Task<> Hold(const EmoteCosmeticObject& emote);
	Task<> Show(const EmoteCosmeticObject& emote);
	Task<> RunMinuteTimer();

	bool playing = false;
	int emotePerMinute = 0;
};

// The local player's bubble, with the picker that a click on their hero opens: "match/emotes/picker".
class PlayerEmoteUI : public EmoteUI {
public:
	void SetStartingData(std::span<const CosmeticId> activeCosmetics);
	void OnEmoteButtonClicked(CosmeticId id);

	Ref<SceneObject> emoteSelectPopup;
	Ref<SceneObject> emoteSelectContainer;
	Ref<SceneObject> emoteBubbleTemplate;
	Ref<SceneObject> empty;
	Ref<Text> cooldownTimerTxt;
	Ref<SceneObject> cooldownPanel;
	Ref<Button> emoteBg;

	FIELDS_WITH_BASE(
		EmoteUI, emoteSelectPopup, emoteSelectContainer, emoteBubbleTemplate, empty, cooldownTimerTxt, cooldownPanel, emoteBg)

protected:
	void OnUpdate() override;

private:
	void AddButton(const EmoteCosmeticObject& emote);
	void TogglePicker();
	int ChooseVoice(const EmoteCosmeticObject& emote) const;
};

// The panel that a click on the opponent's hero opens, to mute their emotes. Its template is "match/emotes/options",
// which fills a canvas.
class EmoteOptionsUI : public Component {
public:
	// Once the opponent's hero is there.
	void Init(PlayerUI& opponentUI);
	void MuteEmotes(bool isOn);

	Ref<SceneObject> mutePanel;
	Ref<Button> mutebg;
	Ref<Button> closeMuteBtn;
	Ref<Toggle> muteEmotes;

	FIELDS(mutePanel, mutebg, closeMuteBtn, muteEmotes)
};
