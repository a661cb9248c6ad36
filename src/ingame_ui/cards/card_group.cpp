/*
 * Holds references to cards and relays their pointer events. Adopting a card reparents it, gives
 * it a new spacer and listens to that spacer; hovering then shows or hides the card's infos before
 * the group's own event fires. Destroyed cards leave null references, which the lookups skip.
 */
#include "ingame_ui/cards/card_group.h"

#include "common/basics/debug.h"
#include "engine/graphics/camera.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/animation/info_layout.h"

Cards::Card* CardGroup::GetCard(ObjectId id) const
{
	const auto found = std::ranges::find_if(cards, [id](const Ref<Cards::Card>& card) { return card && card->id == id; });
	return found == cards.end() ? nullptr : found->Get();
}

std::vector<Cards::Card*> CardGroup::GetCards() const
{
	std::vector<Cards::Card*> living(cards.begin(), cards.end());
	std::erase(living, nullptr);
	return living;
}

HandCardSpacer& CardGroup::Adopt(Cards::Card& card, SceneObject& hoverAnchor)
{
	if (GetCard(card.id))
		QMDebug::LogErrorFormat("Trying to add another card with the same ID: {0}", card.id.value);
	cards.emplace_back(card);

	card.cardBtn->interactable = takesPointer;
	card.cardBtn->Object().SetActive(takesPointer);
	// Keeping the world pose stops the card from jumping when its parent changes.
	card.Object().SetParent(&Object(), Keep::WorldPose);

	HandCardSpacer& spacer = card.AddHandSpacer();
	spacer.Init(hoverAnchor);
	Listen(spacer.onGrabbedCard, &CardGroup::OnGrabbedCard);
	Listen(spacer.onHoveredOverCard, &CardGroup::OnHoveredCard);
	Listen(spacer.onHoveredOffCard, &CardGroup::OffHoveredCard);
	return spacer;
}

void CardGroup::RemoveCard(Cards::Card& card)
{
	// A card that this group does not hold is left untouched, its button included.
	if (std::erase_if(cards, [&](const Ref<Cards::Card>& held) { return held.Get() == &card; }) == 0)
		return;

	// Whatever its hover has brought up must go with it. A group that takes it up at once must not find it hovered.
	card.cardBtn->Object().SetActive(false);
}

void CardGroup::OnHoveredCard(Cards::Card& card)
{
	// The boxes open towards the middle of the screen.
	const Camera* camera = Camera::Main();
	// Viewport x runs from 0 at the left edge to 1 at the right, so a card at 0.7 is anchored left
	// and one at 0.3 is not.
	const bool anchoredLeft = camera && camera->WorldToViewportPoint(card.Object().WorldPosition()).x > 0.5f;
	if (card.layout)
		card.layout->opensBelow = HasNeighbours(card);
	card.ShowInfos(card.GetActiveInfos(false), anchoredLeft);
	onHoveredCard(card);
}

void CardGroup::OffHoveredCard(Cards::Card& card)
{
	card.HideInfos();
	offHoveredCard(card);
}
