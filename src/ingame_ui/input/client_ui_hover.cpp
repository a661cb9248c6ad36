// What the local half shows of the things under the pointer.

#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/halves/deck_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/ability_description.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "simbridge/client/client_bridge.h"

namespace {

bool IsPlimp(const Cards::Card& card)
{
	return card.cardData->Type() == CardType::Plimp;
}

// Only of a power that brings Plimptonium itself is it certain that it can take effect a second time.
bool TakesEffectTwice(const Cards::Card& card, const PlayFieldUI& field)
{
	// The threshold is an upper bound here: at 3, a power that costs 3 is doubled and one that
	// costs 4 is not. One monkey must meet all three conditions; two that meet them between them
	// do not count.
	return card.cardData->Type() == CardType::Power && card.GetInt(VariableId::PlimptoniumIncrease) > 0 &&
		std::ranges::any_of(field.Monkeys(), [cost = card.GetInt(VariableId::CostToPlayCard)](const InGameUI::Monkey* monkey) {
			return monkey->GetBool(VariableId::DoublePowers) && monkey->GetBool(VariableId::TriggerCount) &&
				cost <= monkey->GetInt(VariableId::GoldThreshold);
		});
}

// What playing the card would bring the hero, or below zero take from it.
int PlimptoniumChange(const Cards::Card& card, const HeroUI& hero, const HeroUI& enemy, const PlayFieldUI& field)
{
	// Adds up the card's own effect, the hero's share and that of the monkeys on the field. A card
	// with an increase of 3 and a reduction of 1 starts at 2; if it counts plimps and the enemy
	// has 3 of them, that becomes 6.
	const int cost = card.GetInt(VariableId::CostToPlayCard);
	int change = card.GetInt(VariableId::PlimptoniumIncrease) - card.GetInt(VariableId::PlimptoniumReduce);
	if (card.GetBool(VariableId::PlimpCount))
		change *= enemy.GetInt(VariableId::PlimpCount);

	if (IsPlimp(card)) {
		// The modifier loses its fraction before it is multiplied: cost 4 with 1.5 gives 4, not 6.
		int gain = cost * static_cast<int>(card.GetFloat(VariableId::PlimptoniumModifier));
		// A stunned hero adds nothing of its own to a plimp, but the cost times the modifier still
		// counts.
		if (!hero.GetBool(VariableId::AbilityStun))
			gain += hero.GetInt(VariableId::PlimptoniumIncrease) - hero.GetInt(VariableId::PlimptoniumReduce);
		// Only this part is kept from going below zero. The card's own change may still be
		// negative, and so may the total.
		change += std::max(0, gain);
	}
	if (card.cardData->Type() == CardType::Power)
		change += hero.GetInt(VariableId::PlimptoniumOffset);
	// Here the threshold is a lower bound, the reverse of the doubling test: at 3, a card that
	// costs 5 brings the monkey's offset and one that costs 2 does not.
	for (const InGameUI::Monkey* monkey : field.Monkeys())
		change += cost >= monkey->GetInt(VariableId::GoldThreshold) ? monkey->GetInt(VariableId::PlimptoniumOffset) : 0;
	// Doubling comes last, so it also covers what the hero and the monkeys add: 3 becomes 6.
	return TakesEffectTwice(card, field) ? 2 * change : change;
}

} // namespace

// Both description panels and the opponent's hero must exist by now, as they are dereferenced
// here. One handler serves both heroes; std::ref hands it the panel itself, where std::bind_front
// would otherwise store a copy.
void ClientUI::BindHovers()
{
	Listen(playFieldUI->onHoveredOverCard, &ClientUI::OnHoveredOverCard);
	Listen(playFieldUI->onHoveredOffCard, &ClientUI::OnHoveredOffCard);
	Listen(handUI->onHoveredCard, &ClientUI::OnHoveredCard);
	Listen(handUI->offHoveredCard, &ClientUI::OffHoveredCard);
	Listen(heroUI->onHoverOverHero, std::bind_front(&ClientUI::DescribeAbility, this, std::ref(*heroDescription)));
	Listen(opponentUI->heroUI->onHoverOverHero,
		std::bind_front(&ClientUI::DescribeAbility, this, std::ref(*opponentHeroDescription)));

	ColliderButton& deckButton = *playerDeckUI->deckButton;
	Listen(deckButton.OnClicked, [this] { cardsInfoPanel->SetActive(!cardsInfoPanel->IsActive()); });
	// TapBoard closes the panel on a press elsewhere. This flag makes it spare a press on the deck
	// button, which could otherwise close the panel just before the click toggles it open again.
	Listen(deckButton.OnHovered, [this](bool isHovered) { isHoveringGraveInfo = isHovered; });
}

void ClientUI::HideHovers()
{
	hoverCards->HideAllHoverCards();
	heroDescription->Hide();
	opponentHeroDescription->Hide();
}

// For a pointer that has rested on something since before an action.
void ClientUI::UpdateHovers()
{
	// The exchange stores the new answer and yields that of the last frame, so the rest runs only
	// when hovering becomes possible again. For no, yes, yes over three frames, it runs once, in
	// the second.
	const bool couldHover =
		std::exchange(mayHover, !IsPerformingAction() && !InputController::IsInputLocked(InputLockType::HoverCard));
	if (couldHover || !mayHover)
		return;

	playFieldUI->RenewHover();
	for (const PlayerUI* half : {static_cast<const PlayerUI*>(this), static_cast<const PlayerUI*>(opponentUI.Get())}) {
		// Abilities are numbered from 1, so the last number is kCount itself.
		for (int number = 1; number <= HeroAbility::kCount; ++number) {
			const HeroAbilityButton* ability = half && half->heroUI ? half->heroUI->GetAbility(number) : nullptr;
			if (ability && ability->button->IsPointerOver())
				ability->button->OnHovered(true);
		}
	}
}

void ClientUI::OnHoveredOverCard(ObjectId objectId, const CardData* card, const VariableMap& variables, Vector3 objectPosition,
	const std::vector<int64_t>& infos, const std::vector<CosmeticId>& cosmetics)
{
	// The pointer's own hovers are held back here. ShowHoverCard asks only whether the game is
	// over, so a direct call to it gets through while hovering is locked.
	if (!IsPerformingAction() && !InputController::IsInputLocked(InputLockType::HoverCard))
		ShowHoverCard(objectId, card, variables, objectPosition, infos, cosmetics, HoverCards::kNoMarker);
}

void ClientUI::ShowHoverCard(ObjectId objectId, const CardData* card, const VariableMap& variables, Vector3 objectPosition,
	const std::vector<int64_t>& infos, const std::vector<CosmeticId>& cosmetics, int markerId)
{
	if (!gameOver)
		hoverCards->ShowHoverCard(objectId, card, variables, objectPosition, infos, cosmetics, markerId);
}

void ClientUI::HideHoverCard(ObjectId objectId)
{
	hoverCards->HideHoverCard(objectId);
}

Task<> ClientUI::ShowMarker(int markerId)
{
	return hoverCards->ShowMarker(markerId);
}

void ClientUI::HideMarkers()
{
	hoverCards->HideMarkers();
}

Task<> ClientUI::ShowPlimpLimitReachedAsync()
{
	return hoverCards->ShowPlimpLimitReachedAsync();
}

void ClientUI::OnHoveredCard(Cards::Card& card)
{
	if (IsPlimp(card) && heroUI->GetInt(VariableId::PlimpCount) >= heroUI->GetInt(VariableId::PlimpLimit))
		hoverCards->ShowOrUpdatePlimpLimitReached();
	// Remembered even while another card is held, because EndGrab returns to the preview of the
	// hovered card. Until then the preview belongs to the held one.
	currHoveredCard = card;
	if (!currGrabbedCard)
		PreviewCard(&card);

	// The rules take it as a sign that somebody is there, which a card that comes to a resting pointer is not.
	if (InputController::GetInputDelta() != Vector2())
		bridge->HoveredOverCard(card.id);
}

void ClientUI::OffHoveredCard(Cards::Card& card)
{
	if (IsPlimp(card))
		hoverCards->ReleasePlimpLimit();
	currHoveredCard = {};
	// A held card soon leaves the place where it was hovered, and its preview must not go with
	// that.
	if (!grab)
		PreviewCard(nullptr);
}

// Null clears both the side panel and the Plimptonium preview. A card that would change nothing
// also hides the preview, as a change of 0 counts as none.
void ClientUI::PreviewCard(const Cards::Card* card)
{
	cardsInfoPanel->SetActive(card && (card->GetInt(VariableId::UsesGraveyard) > 0 || card->GetInt(VariableId::IsUndead) > 0));
	if (const int change = card ? PlimptoniumChange(*card, *heroUI, *opponentUI->heroUI, *playFieldUI) : 0)
		heroUI->ShowPlimptoniumGainedPreview(change);
	else
		heroUI->HidePlimptoniumPreview();
}

void ClientUI::DescribeAbility(
	AbilityDescription& panel, bool hovered, const std::string& title, const std::string& text, int cost)
{
	// Anything but a permitted hover hides the panel, so a pointer that leaves while abilities are
	// locked still closes it.
	if (hovered && !IsPerformingAction() && !InputController::IsInputLocked(InputLockType::UseHeroPower))
		panel.Show(title, text, cost);
	else
		panel.Hide();
}
