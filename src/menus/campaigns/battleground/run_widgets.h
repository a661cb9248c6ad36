#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/widget.h"
#include "menus/campaigns/battleground/run.h"
#include "menus/widgets/kit.h"

struct RandomStepData;

// A place on the way through a run: a lantern, lit where the player stands. Its template is "battleground/step".
class LancersCampaignStep : public Component {
public:
	// As the integer "StepState".
	enum class StepState { Playable = 1, Locked, Completed };

	void Init(const CampaignStepData& step, StepState state);

	// Lives that the next place brings.
	int lifeReward = 0;

	Ref<Animator> animator;
	Ref<Image> stepIcon;
	Ref<QM_TextUI> stepTitle;
	Ref<SceneObject> lifeSign;

	FIELDS(lifeReward, animator, stepIcon, stepTitle, lifeSign)
};

// Whom the player meets at the present place, and what they bring.
class StepInfoPanel : public Component {
public:
	void Show(int stage, const RandomStepData& roll);

	Ref<QM_TextUI> stageNumberTxt;
	Ref<QM_TextUI> opponentName;
	Ref<Image> heroIcon;
	Ref<Image> heroOverlayIcon;
	Ref<QM_TextUI> minionHealth;
	Ref<SceneObject> map;
	Ref<Image> mapIcon;
	Ref<QM_TextUI> mapName;
	Ref<SceneObject> effect;
	Ref<Image> minionEffectIcon;
	Ref<QM_TextUI> effectTitle;
	Ref<QM_TextUI> minionEffect;

	FIELDS(stageNumberTxt, opponentName, heroIcon, heroOverlayIcon, minionHealth, map, mapIcon, mapName, effect, minionEffectIcon,
		effectTitle, minionEffect)

private:
	void ShowOpponent(const RandomStepData& roll);
	void ShowMap(int mapId);
	void ShowEffect(const RandomStepData& roll);
};

// The lives that are left.
class RunHearts : public Component {
public:
	// Those that were lost or gained since the screen last showed them do so now.
	void Show(int lives, int before);

	std::vector<Ref<Animator>> hearts;

	FIELDS(hearts)
};

// How far a locked deck has come. Its template is "battleground/deck_progress".
class DeckUnlockProgress : public Component {
public:
	void Init(const PlayableDeckData& deck);

	Ref<ProgressBar> slider;
	Ref<QM_TextUI> text;
	Ref<Image> icon;

	FIELDS(slider, text, icon)
};

// The end of a run, won or lost, with the locked decks that it has brought nearer.
class RunEndPopup : public Component {
public:
	void Show(const std::vector<const PlayableDeckData*>& progressedDecks);

	Ref<SceneObject> progressTab;

	// In its place when there are none.
	Ref<SceneObject> picture;
	Ref<ItemList> deckProgress;
	Ref<Button> resetRunBtn;

	FIELDS(progressTab, picture, deckProgress, resetRunBtn)
};
