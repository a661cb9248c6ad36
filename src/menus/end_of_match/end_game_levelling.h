#pragma once

#include "data/ids.h"
#include "engine/animation/animator.h"
#include "menus/widgets/kit.h"
#include "user/wallets/xp_manager.h"

struct VessaBankData;

// The experience of the player, or of a hero, after a match. A level is bought with experience, so its bar fills once for each
// level that was bought, and then runs to what is left.
class EndGameLevelling : public Component {
public:
	using RewardList = User::PlayerXPManager::RewardList;

	// HeroId::None for the player. From here on it notes what the levels that are bought pay.
	void Init(HeroId hero);

	// What the bar starts from.
	void SetPrevious(int xp, int level);

	// Buys the levels that the experience covers. Fails as the bank does.
	Task<> BuyLevels();

	// Whether the wallet holds anything else than the bar shows.
	bool HasChanged() const { return GetXp() != previousXP || GetLevel() != previousLevel; }

	// Ends when the bar shows what the wallet holds.
	Task<> StartLevelling(TimeSpan delay);

	// Also what has not begun yet.
	void Skip();

	void ShowXpArea(bool show) { xpArea->SetActive(show); }

	int GetXp() const;
	int GetLevel() const;
	int GetLevelCap() const;

	// One entry for each level.
	RewardList rewards;
	RewardList sharedRewards;

	// Hears the bools "Max" and "XpGain", and the triggers "LevelUp" and "FillBarDone".
	Ref<Animator> levelUpAnimator;
	Ref<Image> icon;
	Ref<QM_TextUI> nameTxt;
	Ref<QM_TextUI> levelTxt;
	Ref<SceneObject> xpArea;
	Ref<ProgressBar> xpFillBar;
	Ref<QM_TextUI> xpGainTxt;
	Ref<ItemList> rewardContainer;
	Ref<QM_TextUI> rewardTitle;

	FIELDS(levelUpAnimator, icon, nameTxt, levelTxt, xpArea, xpFillBar, xpGainTxt, rewardContainer, rewardTitle)

private:
	void ShowOwner();
	void SetRewards(const RewardList& granted, const RewardList& shared, HeroId hero);

	// The first level comes without ceremony.
	int ShownLevel() const { return std::max(previousLevel, 1); }

	// Negative for a level that is not for sale, and while the prices are unknown.
	int GetXPCost(int level) const;
	int XpGained(int currentXp, int currentLevel) const;

	Task<> LoadPrices();
	Task<> FillTo(int xp);
	Task<> UnlessSkipped(Task<> animation) const;
	void ShowAtRest();
	void ShowXp(float xp);
	Task<> ShowLevelRewards();

	std::shared_ptr<ZuvPlayer> player;
	HeroId heroId = HeroId::None;
	std::shared_ptr<const VessaBankData> prices;

	// What is shown, or where the present run of the bar began.
	int previousXP = 0;
	int previousLevel = 0;
	bool hasGainedLevel = false;

	TaskCompletionSource<> skipped;
};

// Runs the bar of a feat up to its new score, a moment after it has come into view.
class AnimatingFillBar : public Component {
public:
	void Init(int64_t previous, int64_t desired, int32_t max);
	void Finish();

	Ref<ProgressBar> fillbar;

	FIELDS(fillbar)

protected:
	void OnEnable() override { elapsed = 0; }
	void OnUpdate() override;

private:
	void Show(float value);

	float previousValue = 0;
	float desiredValue = 0;
	int32_t maxValue = 0;
	float elapsed = 0;
};
