#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/widget.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"

// The currencies of the packs that the settings offer, each once, the highest priority first.
std::vector<std::string> CardPackKinds();

// Has the services open one pack and shows its cards, with the offer to open the next; or tells the player why not.
// The cover is the screen's: it is busy until the cards are put away, so that no click spends a pack while the panel loads.
// A reply that comes when the cover is gone only updates the wallets.
Task<> OpenCardPack(std::string cardPackId, Ref<BusyCover> processing);

// Counts the player's unopened packs, leads to them, and is hidden while there are none. Its template is "rewards/pack_button".
class CardPackButton : public Component {
public:
	Ref<Button> button;

	// Hears the trigger "Add".
	Ref<Animator> increaseAnimator;
	Ref<QM_TextUI> cardPackCountTxt;

	// Counts the packs that came while it was on screen.
	Ref<NotificationPip> notificationPip;

	FIELDS(button, increaseAnimator, cardPackCountTxt, notificationPip)

protected:
	void OnCreate() override;

private:
	void RefreshCardPackCount(const std::string& currencyType, int32_t currentAmount, int32_t previousAmount);
	void ShowTotal();
	void OnClicked();

	int64_t newPackCount = 0;
};
