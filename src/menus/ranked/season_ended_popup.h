#pragma once

#include "engine/ui/widget.h"
#include "menus/framework/popup_panels.h"
#include "menus/ranked/season_widgets.h"
#include "menus/widgets/busy.h"

// How far the player came in a season that is over, with a claim for what they have not collected. It stays when that fails.
class RankedSeasonEndedPopup : public SeasonEndPopup {
public:
	Task<> ShowRankedSeasonEnded(std::shared_ptr<const RankedSeasonEvent> season) override;
	void OnEscape() override;

	Ref<SeasonHeading> seasonHeading;
	Ref<RankEmblem> emblem;
	Ref<QM_TextUI> message;
	Ref<Button> claimAllButton;
	Ref<Button> confirmButton;
	Ref<Button> closeButton;
	Ref<BusyCover> busy;

	FIELDS(seasonHeading, emblem, message, claimAllButton, confirmButton, closeButton, busy)

protected:
	void OnCreate() override;

private:
	Task<> ClaimRankedRewards();
	void Hide();

	std::shared_ptr<const RankedSeasonEvent> rankedSeasonEvent;
};
