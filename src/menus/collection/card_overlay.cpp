#include "menus/collection/card_overlay.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "engine/graphics/screen.h"
#include "ingame_ui/cards/card_builder.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CardOverlay, CardCollectionSpacer);

namespace {

// Of the way that is left, in each second.
constexpr float kGlideSpeed = 26;

// Larger than on a card that is shown by itself, for the sake of the small ones.
constexpr float kRulesFontSize = 25;

// Of a card that is enlarged to be read, in the slot's units, and how long the pointer has to rest on it.
constexpr Vector2 kReadSize = {242, 372};
constexpr Vector2 kReadCentre = {0, 0};
constexpr float kSecondsToRead = 0.3f;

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
	card->descriptionText->fontSize = kRulesFontSize;
	SetRead(false);
	co_await CardBuilder::PreparePicture(*card);
	if (!Exists())
		co_return;
	isFaceUp = true;
	animator->SetBool("FaceUp", true);
}

void CardOverlay::SetRead(bool isRead)
{
	if (card)
		card->SetBool("InGrid", !isRead);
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
	const bool isRaised = isHovered && lift->IsEnabled();
	animator->SetBool("Raised", isRaised);
	animator->SetBool("Refused", isRaised && isRefused);
}

// One that was dragged and brought back was not meant to be clicked.
void CardOverlay::OnClick(const PointerEvent&)
{
	if (!Object().GetComponent<CardCollectionSpacer>()->IsLocked())
		onClicked();
}

// Nor is one meant over which another is carried.
void CardOverlay::OnRightClick(const PointerEvent& event)
{
	if (!event.dragging)
		onRightClicked();
}

void CardOverlay::ShowCrafting()
{
	const auto player = Game::Player();
	if (!player)
		return;
	const CardCraftingInfo& info = *CraftingInfo;
	const int owned = player->GetCardCount(info.cardData->DataId);
	text->SetText("x" + LocalizationManager::Instance().FormatInt(owned));
	newCardObject->SetActive(!player->Data().seenCards.HasSeen(info.cardData->DataId, owned));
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

void CardCollectionSpacer::OnPointerExit(const PointerEvent&)
{
	hoveredFor.reset();
	SetRead(false);
	if (!IsLocked())
		ReleaseLockedPosition();
}

void CardCollectionSpacer::SetRead(bool nowRead)
{
	if (std::exchange(isRead, nowRead) == nowRead)
		return;
	if (auto* overlay = Object().GetComponent<CardOverlay>())
		overlay->SetRead(isRead);
}

void CardCollectionSpacer::OnDragBegin(const PointerEvent& event)
{
	lockedPosition = event.position;
	lift->SetEnabled(true);
}

void CardCollectionSpacer::OnDragEnd(const PointerEvent& event)
{
	if (!IsLocked())
		return;
	ReleaseLockedPosition();

	// Not when the window went away meanwhile.
	if (event.hit)
		onReleased();
}

void CardCollectionSpacer::OnDisable()
{
	hoveredFor.reset();
	SetRead(false);
	ReleaseLockedPosition();
}

void CardCollectionSpacer::ReleaseLockedPosition()
{
	lockedPosition.reset();
	lift->SetEnabled(false);
	graphicsContainer->localPosition = {};
}

// So far from its place does an enlarged card stand wholly on the screen.
Vector2 CardCollectionSpacer::WayIntoView() const
{
	const Vector2 scale = Object().WorldScale().XY();
	const Vector2 centre = Object().WorldPosition().XY() + kReadCentre * scale;
	const Vector2 half = kReadSize * scale / 2;
	const auto into = [](float at, float reach, float length) {
		return std::clamp(at, std::min(reach, length / 2), std::max(length - reach, length / 2)) - at;
	};
	return {into(centre.x, half.x, Screen::Size().x), into(centre.y, half.y, Screen::Size().y)};
}

void CardCollectionSpacer::OnUpdate()
{
	// Not while another is carried past it. A finger comes with its press.
	if (hoveredFor && (lift->IsEnabled() || !Input::IsDown() || Input::WasPressed())) {
		lift->SetEnabled(true);
		*hoveredFor += Clock::UnscaledDeltaTime();
	}
	SetRead(hoveredFor && *hoveredFor > kSecondsToRead);
	if (!IsLocked() && !isRead)
		return;
	const Vector3 place = graphicsContainer->WorldPosition();
	const Vector2 to = IsLocked() ? *lockedPosition : Object().WorldPosition().XY() + WayIntoView();
	const Vector3 target = {to.x, to.y, place.z};
	graphicsContainer->SetWorldPosition(place + (target - place) * std::min(kGlideSpeed * Clock::UnscaledDeltaTime(), 1.f));
}
