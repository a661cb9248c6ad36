/*
 * Lays a player's cards out as a fan around a pivot and turns the player's available actions into
 * flags on each card. The layout runs on every update, so a changed count or enlargement only
 * alters the targets that each card's spacer then glides to. The flags are different: they stay as
 * they are until UpdateHand is called again.
 */
#include "ingame_ui/cards/hand_ui.h"

#include "ingame_ui/cards/card_cues.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/action_checks.h"
#include "ingame_ui/input/refusals.h"
#include "ingame_ui/units/hero_ui.h"

REGISTER_KINDS(HandUI);

namespace {

constexpr float kEnlargedRadius = 1.06f;
constexpr float kEnlargedScale = 1.5f;

} // namespace

void HandUI::Init(PlayerUI& player)
{
	playerUI = player;
}

void HandUI::AddCard(Cards::Card& card)
{
	Adopt(card, *cardHoverTransform).hoverScale = CardCues::RaisedScale();
	LayOut();
}

void HandUI::ShowHand()
{
	showingHand = true;
	if (!MatchScreenServices::Get().UseMobileSettings())
		return;
	handHeightOffset = kEnlargedRadius;
	handScaleOffset = kEnlargedScale;
}

void HandUI::HideHand()
{
	showingHand = false;
	// The reset does not ask for the mobile setting, so the hand returns to its size even if that
	// changed while it was shown.
	handHeightOffset = handScaleOffset = 1;
}

bool HandUI::HasNeighbours(const Cards::Card& card) const
{
	return card.handSpacer->IsLocked();
}

void HandUI::LayOut()
{
	const std::vector<Cards::Card*> hand = GetCards();
	if (hand.empty())
		return;

	const Quaternion rotation = Object().WorldRotation();
	const Vector3 forward = rotation * Vector3::kForward;
	const Vector3 pivot = cardAngleAnchor->WorldPosition();
	// The line from the pivot to this object is the fan's radius. Lengthening it pushes the cards
	// outwards and leaves the pivot alone.
	const Vector3 anchorVector = (Object().WorldPosition() - pivot) * handHeightOffset;
	const auto count = static_cast<float>(hand.size());
	// With the default angles, 2 cards lie 15 degrees apart, the maximum. 8 cards get 40 / 8 = 5
	// and run from 17.5 down to -17.5. An empty hand has returned above, so the count is never
	// zero here.
	const float step = std::min(totalHandAngle / count, maxCardAngle);

	// The nearer card is drawn later, so the order of the hand needs nothing more.
	float angle = (count - 1) / 2 * step;
	float nearer = 0;
	for (Cards::Card* card : hand) {
		card->handSpacer->SetHandPosition(pivot + Quaternion::AroundAxis(forward, angle) * anchorVector - forward * nearer,
			rotation * Quaternion::AroundAxis(Vector3::kForward, angle), Vector3::kOne * cardSizeValue * handScaleOffset);
		angle -= step;
		nearer += cardSpacingValue * handScaleOffset;
	}
}

const PlayCard* HandUI::CanPlayCard(ObjectId id) const
{
	return ActionChecks::CanPlayCard(playerUI->availableActions, id);
}

const PlayCard* HandUI::InvalidPlayCard(ObjectId id) const
{
	return ActionChecks::InvalidPlayCard(playerUI->availableActions, id);
}

void HandUI::UpdateHand()
{
	for (Cards::Card* card : GetCards())
		Mark(*card);
}

void HandUI::Mark(Cards::Card& card) const
{
	const bool playable = CanPlayCard(card.id) != nullptr;
	const PlayCard* refused = playable ? nullptr : InvalidPlayCard(card.id);
	// Stays empty for a playable card and for one that has no entry in either list.
	const std::optional<Refusal> refusal = refused ? std::optional(RefusalOf(card)) : std::nullopt;
	card.SetBool("CardPlayable", playable);
	// An empty refusal differs from both values, so such a card counts as affordable.
	card.SetBool("CanAfford", refusal != Refusal::NoGold && refusal != Refusal::NoPlimptonium);
	card.SetBool("HasTargets", !ActionChecks::LacksTarget(refused));
	// An entry in either list, playable or not, is what sets this flag; a card with none leaves it
	// off.
	card.SetBool("ActivePlayersTurn", playable || refused);
	card.SetRefusal(refusal ? "Refusal." + std::string(ToString(*refusal)) : "");
}

Refusal HandUI::RefusalOf(const Cards::Card& card) const
{
	return Refusals::OfCard(
		playerUI->availableActions, card.id, card.cardData->Type(), card.GetVariables(), playerUI->heroUI->Variables());
}
