#pragma once

#include "common/localisation/localised_text.h"
#include "engine/animation/animator.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/image.h"
#include "engine/input/pointer.h"
#include "menus/collection/card_display.h"

namespace Cards {
class Card;
}

// A card's place in the collection: the card itself, and below it the copies that the player has and the way to the next.
// Its animator hears the bools "FaceUp", "CardCrafted", "Ready", "Spent", "Raised" and "Refused", and the trigger "CraftCard".
class CardOverlay : public CardDisplay, public PressHandler, public HoverHandler {
public:
	// The card lies face down until it is built and its picture can be drawn.
	void SetCard(const CardData& card, std::vector<CraftingCost> costs);
	Task<> Build();

	bool IsBegun() const { return isBegun; }
	bool IsFaceUp() const { return isFaceUp; }

	// Enlarged, the card shows all that is written on it; in the grid, only its rules, as large as they can be.
	void SetRead(bool isRead);

	void SetBanned(bool banned) { bannedObject->SetActive(banned); }

	// Golden for a card of the deck that is being edited.
	void SetInDeck(bool inDeck);

	// Why that deck takes no further copy; empty when it does. The card is darker then, and says it under the pointer.
	void SetRefusal(const std::string& locsKey);

	void UpdateCrafting() { RefreshCraftingInfo(); }

	void OnClick(const PointerEvent& event) override;
	void OnRightClick(const PointerEvent& event) override;

	void OnPointerEnter(const PointerEvent&) override { isHovered = true; }
	void OnPointerExit(const PointerEvent&) override { isHovered = false; }

	Event<> onClicked;
	Event<> onRightClicked;

	Ref<Cards::Card> card;

	Ref<Animator> animator;
	Ref<SceneObject> cardContainer;
	Ref<QM_TextUI> text;
	Ref<SceneObject> craft;
	Ref<SceneObject> maxCrafted;
	Ref<SceneObject> bannedObject;
	Ref<SceneObject> newCardObject;
	Ref<Image> craftBar;
	Ref<Image> universalBar;
	Ref<QM_TextUI> craftCosts;
	Ref<Image> craftIcon;
	Ref<QM_TextUI> refusal;

	// Its spacer's. The card rises only while it is on.
	Ref<Canvas> lift;

	FIELDS(animator, cardContainer, text, craft, maxCrafted, bannedObject, newCardObject, craftBar, universalBar, craftCosts,
		craftIcon, refusal, lift)

protected:
	void OnUpdate() override;
	void OnDisable() override { isHovered = false; }
	void ShowCrafting() override;

private:
	const CurrencyObject* shownCurrency = nullptr;
	bool isBegun = false;
	bool isFaceUp = false;
	bool isInDeck = false;
	bool isRefused = false;
	bool isHovered = false;
};

// Lets the card of its place be read and dragged away. Under the pointer the graphics lie above everything else, and wholly
// on the screen; dragged, they glide after it. They are back in their place as soon as they are let go.
class CardCollectionSpacer : public Component, public DragHandler, public HoverHandler {
public:
	void OnPointerEnter(const PointerEvent&) override { hoveredFor = 0; }
	void OnPointerExit(const PointerEvent&) override;
	bool WantsDrag(const PointerEvent&) const override { return MayBeGrabbed && MayBeGrabbed(); }
	void OnDragBegin(const PointerEvent& event) override;
	void OnDrag(const PointerEvent& event) override { lockedPosition = event.position; }
	void OnDragEnd(const PointerEvent& event) override;

	bool IsLocked() const { return lockedPosition.has_value(); }

	std::function<bool()> MayBeGrabbed;
	Event<> onReleased;

	Ref<SceneObject> graphicsContainer;

	// Lifts the graphics; off while they are in their place.
	Ref<Canvas> lift;

	FIELDS(graphicsContainer, lift)

protected:
	void OnUpdate() override;
	void OnDisable() override;

private:
	void ReleaseLockedPosition();
	Vector2 WayIntoView() const;
	void SetRead(bool nowRead);

	// In the window's pixels.
	std::optional<Vector2> lockedPosition;

	// In seconds, while the pointer is over it.
	std::optional<float> hoveredFor;
	bool isRead = false;
};
