#pragma once

#include "engine/animation/animator.h"
#include "ingame_ui/panels/info_popup.h"
#include "simbridge/model/player_info.h"

// Lists the effects of a boss battle, and those that come with each later phase.
class BossEffectList : public Component {
public:
	struct SkullEventGroup {
		Ref<Text> title;
		Ref<SceneObject> effectContainer;

		FIELDS(Required(title), Required(effectContainer))
	};

	void SetBossEffects(const std::vector<MatchEffectId>& matchEffects);

	// What only the local player has.
	void AddOwnEffects(const std::vector<MatchEffectId>& ownEffects);

	Ref<SceneObject> matchEffectContainer;
	Ref<InfoPopup> matchEffectTemplate;
	SkullEventGroup skullEffectOne, skullEffectTwo, skullEffectThree;

	FIELDS(matchEffectContainer, matchEffectTemplate, skullEffectOne, skullEffectTwo, skullEffectThree)

private:
	const SkullEventGroup& GroupOf(int phase) const;
};

// The side panel of a boss battle: that list, under the boss's name and stage.
class BossInGameInfoPanel : public BossEffectList {
public:
	// The stage counts from 0. A minion has no stages, and is shown by its name alone.
	void SetBossName(int stageIndex, HeroId currentBossId);

	Ref<Text> bossName;

	FIELDS_WITH_BASE(BossEffectList, bossName)
};

// A banner that is hidden but for the time of its announcement.
class TimedBanner : public Component {
public:
	Ref<Animator> animator;

	FIELDS(Optional(animator))

protected:
	Task<> Present(std::string exitTrigger);
};

// Announces a phase of the boss, with its effects.
class BossPhaseUI : public TimedBanner {
public:
	Task<> ShowPhase(int phaseNumber, const std::vector<int>& phaseEffectIds);

	Ref<Text> title;
	Ref<SceneObject> activeEffectsObject;
	Ref<InfoPopup> effectTemplate;
	Ref<SceneObject> effectContainer;

	FIELDS_WITH_BASE(TimedBanner, title, activeEffectsObject, effectTemplate, effectContainer)
};

// Announces a final battle, with the last of its effects.
class FinalBattleUI : public TimedBanner {
public:
	Task<> Show(const std::vector<int>& battleEffectIds);

	Ref<Text> effectText;

	FIELDS_WITH_BASE(TimedBanner, effectText)
};
