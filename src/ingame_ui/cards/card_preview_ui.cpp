/*
 * Lays offered cards out in a centred row and reports the player's pick to the bridge. Each
 * arrival places the whole row anew, since the number of cards decides spacing and size. Cards
 * rest behind the anchor until they are locked onto the row itself. Init must have supplied the
 * bridge before a pick is made.
 */
#include "ingame_ui/cards/card_preview_ui.h"

#include "ingame_ui/input/input_controller.h"
#include "simbridge/client/client_bridge.h"

REGISTER_KINDS(CardPreviewUI);

namespace {

// A card that is not locked stands this far behind the row's anchor.
constexpr float kRestingDepth = 0.5f;

} // namespace

void CardPreviewUI::Init(std::shared_ptr<ClientBridge> clientBridge)
{
	bridge = std::move(clientBridge);
}

void CardPreviewUI::AddCard(Cards::Card& card)
{
	// A card that is offered again under the same id can be picked again.
	std::erase(picked, card.id);
	lastArrival = Clock::RealTimeSpan();
	Adopt(card, *hoverCardHolder).risesFromBottom = false;
	card.SetBool("CardPlayable", takesPointer);
	SelectionViewCards();
}

std::vector<Cards::Card*> CardPreviewUI::GetCards(std::span<const ObjectId> ids) const
{
	std::vector<Cards::Card*> found = GetCards();
	std::erase_if(found, [&](const Cards::Card* card) { return std::ranges::count(ids, card->id) == 0; });
	return found;
}

HandTransform CardPreviewUI::RowPose(int index, int count) const
{
	const HandTransform anchor = HandTransform::Of(*selectionViewCardHolder);
	// Up to mostAtFullSize cards keep their full size. If that were 5, a row of 10 would get 0.5,
	// which halves both scale and spacing, so the row grows no wider.
	const float fit = std::min(1.f, static_cast<float>(mostAtFullSize) / static_cast<float>(count));
	// Positions are counted from the middle: three cards stand at -1, 0 and 1 steps, four at -1.5,
	// -0.5, 0.5 and 1.5.
	const float along = selectionOffset * fit * (static_cast<float>(index) - static_cast<float>(count - 1) / 2);
	return anchor.Moved(anchor.rotation * Vector3::kRight * along).Scaled(selectionScale * fit);
}

void CardPreviewUI::SelectionViewCards()
{
	const std::vector<Cards::Card*> row = GetCards();
	for (int index = 0; index < std::ssize(row); ++index) {
		const HandTransform pose = RowPose(index, static_cast<int>(row.size()));
		row[index]->handSpacer->handTransform = pose.Moved(pose.rotation * Vector3::kForward * kRestingDepth);
	}
}

void CardPreviewUI::Clear() const
{
	// GetCards returns its own list, so destroying cards does not disturb the loop.
	for (const Cards::Card* card : GetCards())
		card->Object().Destroy();
}

void CardPreviewUI::SelectionLockCards()
{
	const std::vector<Cards::Card*> row = GetCards();
	for (int index = 0; index < std::ssize(row); ++index)
		row[index]->handSpacer->SetLockedPosition(RowPose(index, static_cast<int>(row.size())));
}

void CardPreviewUI::ReleaseSelectionView()
{
	for (Cards::Card* card : GetCards())
		card->handSpacer->ReleaseLockedPosition();
}

void CardPreviewUI::OnUpdate()
{
	if (prompt)
		prompt->SetActive(IsPreviewingCards());
}

void CardPreviewUI::OnGrabbedCard(Cards::Card& card)
{
	// A pick is for good. A pointer that only slides over the row makes none, and neither does a doubled click on the last offer.
	if (!InputController::IsInputDownThisFrame() || InputController::IsDoubledClick(lastArrival))
		return;
	if (!GetCard(card.id) || std::ranges::count(picked, card.id) > 0)
		return;
	// Recorded before the bridge is told, so a further grab of the same card is turned away above.
	picked.push_back(card.id);
	bridge->PickCard(card.id);
}
