#include "menus/collection/card_overlay.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "ingame_ui/cards/card_builder.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CardOverlay, CardCollectionSpacer);

namespace {

// Of the way that is left, in each second.
constexpr float kGlideSpeed = 26;

} // namespace

void CardOverlay::SetCard(const CardData& shown, std::vector<CraftingCost> costs)
{
	CraftingInfo.emplace(shown, std::move(costs));
	RefreshCraftingInfo();
}

Task<> CardOverlay::Build()
{
	isBegun = true;
	card = co_await CardBuilder::Build({.data = Card(), .takesPointer = false}, cardContainer);
	if (!card)
		co_return;
	SetInDeck(isInDeck);
	co_await CardBuilder::PreparePicture(*card);
	if (!Exists())
		co_return;
	isFaceUp = true;
	animator->SetBool("FaceUp", true);
}

void CardOverlay::SetInDeck(bool inDeck)
{
	isInDeck = inDeck;
	if (card)
		inDeck ? card->SetGlow() : card->ClearGlow();
}

void CardOverlay::SetRefusal(const std::string& locsKey)
{
	isRefused = !locsKey.empty();
	animator->SetBool("Spent", isRefused);
	if (isRefused)
		refusal->SetText(TextOf(locsKey));
}

void CardOverlay::OnUpdate()
{
	CardDisplay::OnUpdate();
	animator->SetBool("Refused", isHovered && isRefused);
}

// One that was dragged and brought back was not meant to be clicked.
void CardOverlay::OnClick(const PointerEvent& event)
{
	if (!event.dragging)
		onClicked();
}

void CardOverlay::ShowCrafting()
{
	const auto player = Game::Player();
	if (!player)
		return;
	const CardCraftingInfo& info = *CraftingInfo;
	const int owned = player->GetCardCount(info.cardData->DataId);
	const int* seen = player->Data().seenCards.SeenCards.Find(info.cardData->DataId);
	text->SetText("x" + LocalizationManager::Instance().FormatInt(owned));
	newCardObject->SetActive(owned > 0 && (!seen || *seen < owned));
	craft->SetActive(info.IsValid());
	maxCrafted->SetActive(info.IsMaxed());
	animator->SetBool("CardCrafted", owned > 0);
	animator->SetBool("Ready", info.CanAffordToCraft());
	if (!info.IsValid())
		return;

	craftBar->fillAmount = info.CurrencyCraftPercent;
	universalBar->fillAmount = info.UniversalCurrencyCraftPercent;
	craftCosts->SetText(info.Progress());
	if (const CurrencyObject& currency = info.ShownCurrency(); std::exchange(shownCurrency, &currency) != &currency)
		ResourceLoader::LoadSpriteFromSpriteReference(currency.icon, craftIcon);
}

void CardCollectionSpacer::OnDragBegin(const PointerEvent& event)
{
	lockedPosition = event.position;
	lift->SetEnabled(true);
}

void CardCollectionSpacer::OnDragEnd(const PointerEvent&)
{
	if (!IsLocked())
		return;
	ReleaseLockedPosition();
	onReleased();
}

void CardCollectionSpacer::ReleaseLockedPosition()
{
	lockedPosition.reset();
	lift->SetEnabled(false);
	graphicsContainer->localPosition = {};
}

void CardCollectionSpacer::OnUpdate()
{
	if (!IsLocked())
		return;
	const Vector3 place = graphicsContainer->WorldPosition();
	const Vector3 target = {lockedPosition->x, lockedPosition->y, place.z};
	graphicsContainer->SetWorldPosition(place + (target - place) * std::min(kGlideSpeed * Clock::UnscaledDeltaTime(), 1.f));
}
