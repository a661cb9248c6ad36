#pragma once

#include "engine/ui/widget.h"
#include "menus/rewards/reveal_panel.h"
#include "menus/widgets/kit.h"

struct CardData;

// One card of a pack.
struct CardPackItem {
	const CardData* card = nullptr;

	// The player had enough of it, and was paid in tokens.
	bool overPurchased = false;
};

// One item for each copy, from the commonest to the rarest. A card without a record is logged and left out.
std::vector<CardPackItem> CardsOfPack(const User::RewardGroup& rewards, const User::RewardGroup& overpurchaseRewards);

// A card that lies face down until it is turned over. Its animator hears "Rarity", "MaxCopies" and the trigger "Flip".
class CardPackSlot : public Component {
public:
	Task<> Fill(CardPackItem newItem);

	// It counts as revealed at once, and turns after the delay.
	Task<> Flip(TimeSpan delay = {});

	bool IsRevealed() const { return faceUpFrom.has_value(); }
	bool IsTurning() const { return IsRevealed() && Clock::RealTimeSpan() < *faceUpFrom; }

	CardPackItem item;

	Ref<Animator> animator;
	Ref<Button> flipButton;
	Ref<SceneObject> cardContainer;
	Ref<QM_TextUI> overTokenCount;

	FIELDS(animator, flipButton, cardContainer, overTokenCount)

private:
	std::optional<TimeSpan> faceUpFrom;
};

// Tears a pack open, deals its cards face down, and lets the player turn them over. OpenCardPack brings it up.
// Beside "Show", its animator hears the bools "Opening", "AllRevealed" and "OpensNext".
class CardPackOpenPanel : public RevealPanel<CardPackPopup> {
public:
	Task<> ShowAsync(std::shared_ptr<User::RewardGroup> rewards, std::shared_ptr<User::RewardGroup> overpurchaseRewards,
		std::string newPackType, std::function<void()> newOpenNext) override;

	// Takes the next step: ends the dealing, turns all cards over, closes.
	void OnEscape() override;

	bool IsDealing() const { return dealingTime.has_value(); }
	void FlipAllCards();
	void CloseRewards();

	// In the order in which they lie.
	std::vector<Ref<CardPackSlot>> slots;

	Ref<QM_TextUI> packName;
	Ref<NotificationPip> packsLeft;
	Ref<ItemList> table;

	// Covers all while the cards are dealt.
	Ref<Button> hurryButton;
	Ref<Button> openAllBtn;
	Ref<Button> openNextBtn;
	Ref<Button> confirmButton;

	// From card to card; and the seconds after which the wrapper has come off.
	float slotSpacing = 240;
	float dealDelay = 1;

	FIELDS(
		rewardAnimator, packName, packsLeft, table, hurryButton, openAllBtn, openNextBtn, confirmButton, slotSpacing, dealDelay)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void BuildCards(const std::vector<CardPackItem>& items);
	float StartOfFlight(size_t index) const;
	void PlaceCard(size_t index, float flown);
	void Hurry();
	void EndDealing();

	void CheckAndFlipCard(CardPackSlot& slot);
	bool AreAllRevealed() const;
	void CheckOpenAllBtn();
	void OpenNext();

	std::string packType;
	std::function<void()> openNext;

	// Seconds since it came up, for as long as it deals.
	std::optional<float> dealingTime;
};
