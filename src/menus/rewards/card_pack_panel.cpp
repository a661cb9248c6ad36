/*
 * Turns the contents of an opened pack into a row of face-down cards and leads the player through
 * them. ShowAsync builds the slots and starts the clock in dealingTime, OnUpdate flies the cards
 * to their places, and EndDealing settles them. From then on clicks turn cards over, and
 * CheckOpenAllBtn picks the buttons that fit after each turn. Closing comes last, with or without
 * a wish for the next pack.
 */
#include "menus/rewards/card_pack_panel.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "ingame_ui/cards/card_builder.h"
#include "menus/framework/menu_popups.h"
#include "menus/rewards/rarity_effects.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

#include <numbers>

REGISTER_KINDS(CardPackSlot, CardPackOpenPanel);

using TaskExtensions::RunAsync;

namespace {

// While it lasts, a click on the card does nothing; afterwards a click opens the card's details.
constexpr TimeSpan kTurningTime = 400ms;

constexpr TimeSpan kFlipInterval = 140ms;

// A card's flight from the pack to its place.
constexpr float kDealInterval = 0.1f;
constexpr float kFlightSeconds = 0.3f;
constexpr float kFlightHeight = 36;
constexpr float kFlightTilt = 5;

// More than these are shown smaller.
constexpr float kCardsInRow = 5;

} // namespace

std::vector<CardPackItem> CardsOfPack(const User::RewardGroup& rewards, const User::RewardGroup& overpurchaseRewards)
{
	std::vector<CardPackItem> items;
	const auto add = [&](const User::RewardGroup& group, bool overPurchased) {
		for (const auto& [id, copies] : group.cards) {
			// Three copies give three items, and a negative count gives none.
			if (const CardData* card = AllData::Get().allCardsData.allCards.Find(id))
				items.insert(items.end(), std::max(copies, 0), {card, overPurchased});
			else
				QMDebug::LogError("A pack holds a card without a record: " + ToString(id));
		}
	};
	add(rewards, false);
	add(overpurchaseRewards, true);
	// Stable, so within a rarity the cards that were kept come before those paid in tokens.
	std::ranges::stable_sort(items, {}, [](const CardPackItem& item) { return item.card->cardRarity; });
	return items;
}

Task<> CardPackSlot::Fill(CardPackItem newItem)
{
	// Set before the first wait, so the card's rarity is known while its picture is still being
	// built.
	item = newItem;
	ShowRarity(Object(), item.card->cardRarity);
	animator->SetBool("MaxCopies", item.overPurchased);
	// Stands until the bank has told the number of tokens.
	overTokenCount->SetText("--");
	co_await CardBuilder::Build({.data = item.card, .takesPointer = false}, cardContainer);
	if (!item.overPurchased || !Exists())
		co_return;

	const int32_t tokens = co_await BankData::GetProductOverUTReward(ProductIds::Card(item.card->DataId));
	if (Exists())
		overTokenCount->SetText(LocalizationManager::Instance().FormatInt(tokens));
}

Task<> CardPackSlot::Flip(TimeSpan delay)
{
	// Set before the delay, so that a second call to FlipAllCards passes this card over. With a
	// delay of 280 ms it counts as turning for 680 ms.
	faceUpFrom = Clock::RealTimeSpan() + delay + kTurningTime;
	if (delay > TimeSpan())
		co_await Delay(delay);
	// The panel may have closed during the delay, and then neither sound nor turn should follow.
	if (!IsRunning())
		co_return;
	Audio::Play("CardPlayDefault");
	PlayRaritySweetener(item.card->cardRarity);
	animator->SetTrigger("Flip");
}

void CardPackOpenPanel::OnCreate()
{
	Listen(hurryButton->onClick, &CardPackOpenPanel::Hurry);
	Listen(openAllBtn->onClick, &CardPackOpenPanel::FlipAllCards);
	Listen(openNextBtn->onClick, &CardPackOpenPanel::OpenNext);
	Listen(confirmButton->onClick, &CardPackOpenPanel::CloseRewards);
}

Task<> CardPackOpenPanel::ShowAsync(std::shared_ptr<User::RewardGroup> rewards,
	std::shared_ptr<User::RewardGroup> overpurchaseRewards, std::string newPackType, std::function<void()> newOpenNext)
{
	// Both groups have to be parsed before CardsOfPack reads their cards.
	co_await rewards->ParseAndValidate();
	co_await overpurchaseRewards->ParseAndValidate();
	if (!Exists())
		co_return;

	packType = std::move(newPackType);
	openNext = std::move(newOpenNext);
	if (const CurrencyObject* pack = AllData::Get().allCurrencyData.GetCurrencyFromName(packType))
		packName->SetText(LocalizationManager::Instance().GetText(pack->title));
	BuildCards(CardsOfPack(*rewards, *overpurchaseRewards));
	CheckOpenAllBtn();
	dealingTime = 0;
	rewardAnimator->SetBool("Opening", true);
	ComeUp();
}

void CardPackOpenPanel::OnEscape()
{
	if (IsDealing())
		EndDealing();
	else if (!AreAllRevealed())
		FlipAllCards();
	else
		CloseRewards();
}

// Dealing

void CardPackOpenPanel::BuildCards(const std::vector<CardPackItem>& items)
{
	// Up to five cards keep their full size; eight are scaled to 5 / 8 = 0.625, so the row stays
	// about as wide.
	table->Object().localScale = Vector3::kOne * (kCardsInRow / std::max(kCardsInRow, float(items.size())));
	for (const CardPackItem& item : items) {
		auto& slot = table->Add<CardPackSlot>();
		slot.Object().name = "slot" + std::to_string(slots.size());

		// The first to be dealt lies on top.
		slot.Object().SetSiblingIndex(0);
		slots.push_back(slot);
		Listen(slot.flipButton->onClick, [this, &slot] { CheckAndFlipCard(slot); });
		RunAsync(slot.Fill(item));
	}
}

// With a dealDelay of 1, the card at index 3 starts after 1.3 seconds. An index one past the last
// card is allowed and serves to find the end.
float CardPackOpenPanel::StartOfFlight(size_t index) const
{
	return dealDelay + kDealInterval * float(index);
}

// Places count from the middle of the row: of five cards the first has place -2 and ends at x =
// -480 with a spacing of 240. The arc is 0 at both ends of the way and 1 halfway, where the card
// is 36 high and this one is tilted by 10 degrees. So a card lands level and upright.
void CardPackOpenPanel::PlaceCard(size_t index, float flown)
{
	const float place = float(index) - float(slots.size() - 1) / 2;
	const float way = Eased(Ease::Out, flown);
	const float arc = std::sin(way * std::numbers::pi_v<float>);
	SceneObject& slot = slots[index]->Object();
	slot.localPosition = {place * slotSpacing * way, kFlightHeight * arc, 0};
	slot.localRotation = Quaternion::FromEuler({0, 0, -kFlightTilt * place * arc});
}

void CardPackOpenPanel::OnUpdate()
{
	if (!IsDealing())
		return;

	const float before = *dealingTime;
	const float now = *dealingTime += Clock::UnscaledDeltaTime();
	for (size_t index = 0; index < slots.size(); ++index) {
		const float start = StartOfFlight(index);
		// True in the one frame that passes the start, so each card sounds once: a start at 1.1
		// falls between 1.09 and 1.11. After a slow frame several cards may sound together.
		if (before < start && start <= now)
			Audio::Play("CollectionCardAdded");
		PlaceCard(index, (now - start) / kFlightSeconds);
	}
	// Five cards end at 1 + 0.5 + 0.3 = 1.8 seconds, a tenth after the last has landed. It stands
	// after the loop because EndDealing clears the clock.
	if (now > StartOfFlight(slots.size()) + kFlightSeconds)
		EndDealing();
}

void CardPackOpenPanel::Hurry()
{
	if (IsDealing())
		EndDealing();
}

void CardPackOpenPanel::EndDealing()
{
	dealingTime.reset();
	// The player may have cut the dealing short, so every card is put at the end of its way,
	// wherever it was.
	for (size_t index = 0; index < slots.size(); ++index)
		PlaceCard(index, 1);
	hurryButton->Object().SetActive(false);
	rewardAnimator->SetBool("Opening", false);
}

// Turning over

void CardPackOpenPanel::CheckAndFlipCard(CardPackSlot& slot)
{
	if (closing || slot.IsTurning())
		return;
	if (slot.IsRevealed()) {
		Audio::PlayClick();
		return RunAsync(MenuPopups::ShowCardInfo(*slot.item.card));
	}
	// Not awaited: the card counts as revealed before Flip first waits, so the buttons can be
	// checked right away.
	slot.Flip();
	CheckOpenAllBtn();
}

void CardPackOpenPanel::FlipAllCards()
{
	int turned = 0;
	for (const Ref<CardPackSlot>& slot : slots) {
		// The counter moves on for face-down cards alone. If the second of four is open already,
		// the others turn after 0, 140 and 280 ms, without a gap.
		if (!slot->IsRevealed())
			slot->Flip(kFlipInterval * turned++);
	}
	CheckOpenAllBtn();
}

bool CardPackOpenPanel::AreAllRevealed() const
{
	return std::ranges::all_of(slots, [](const Ref<CardPackSlot>& slot) { return slot->IsRevealed(); });
}

void CardPackOpenPanel::CheckOpenAllBtn()
{
	const auto player = Game::Player();
	// Without openNext the count is 0, which keeps the button for the next pack hidden. OpenNext
	// relies on this when it calls the function untested.
	const int32_t left = player && openNext ? player->PlayerCurrencyManager->GetCurrency(packType) : 0;
	const bool allRevealed = AreAllRevealed();
	openAllBtn->Object().SetActive(!allRevealed);
	openNextBtn->Object().SetActive(allRevealed && left > 0);
	packsLeft->ShowCount(left);
	rewardAnimator->SetBool("AllRevealed", allRevealed);
}

// Closing

void CardPackOpenPanel::OpenNext()
{
	if (closing)
		return;
	// Set before the closing begins, so the animator knows by then that another pack follows.
	rewardAnimator->SetBool("OpensNext", true);
	CloseRewards();
	openNext();
}

void CardPackOpenPanel::CloseRewards()
{
	// The click sounds when the closing really begins, and not for a repeated press.
	if (BeginClosing())
		Audio::PlayClick();
}
