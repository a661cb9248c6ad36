#pragma once

#include "data/rewards.h"
#include "engine/ui/widget.h"
#include "menus/widgets/kit.h"
#include "menus/widgets/tooltip.h"
#include "orvel/models/achievements.h"

// One feat in a line: what it asks, how far it is and what it pays. Its template is "hub/feat".
class FeatSelectButton : public Component {
public:
	enum class Claimed { No, Yes };

	// Without ClaimFeat it offers no claim.
	void Init(std::string id, const FeatArtData& artData, const Orvel::AchievementProgress& featProgress, Claimed isClaimed,
		std::function<void(FeatSelectButton&)> ClaimFeat = {});
	void SetClaimed();

	bool IsClaimed() const { return claimed; }
	bool IsReadyToClaim() const { return progress >= 1 && !claimed; }

	// Sorts the feat that is nearest to its goal first.
	int GetProgressInverseNormalized() const;

	std::string featId;
	FeatArtData::FeatCategories category = {};

	Ref<Tooltip> tooltip;
	Ref<Image> featIcon;
	Ref<QM_TextUI> featTitle;
	Ref<QM_TextUI> featDescription;
	Ref<ProgressBar> progressSlider;
	Ref<Button> collectFeatReward;

	// One of these shows.
	Ref<SceneObject> progressObject;
	Ref<SceneObject> claimObject;
	Ref<SceneObject> claimedObject;
	Ref<ItemList> currencyContent;

	FIELDS(Optional(tooltip), featIcon, featTitle, featDescription, progressSlider, collectFeatReward, progressObject,
		claimObject, claimedObject, currencyContent)

protected:
	void OnCreate() override;

private:
	void ShowState();

	std::function<void(FeatSelectButton&)> claimFeat;
	bool claimed = false;

	// The score as a share of the goal, which it may exceed.
	double progress = 0;
};

// Sorts the feats to claim first, then the others by their progress, and the claimed ones last.
int SortByCompleted(const Ref<FeatSelectButton>& row);

// Moves the rows into the given order among their siblings:
//     std::ranges::stable_sort(rows, {}, SortByCompleted);
//     SortFeatsBy(rows);
void SortFeatsBy(const std::vector<Ref<FeatSelectButton>>& ordered);
