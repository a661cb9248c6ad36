/*
 * Shows the price of a deck slot, buys the slot and reports the outcome through the callback. Each
 * showing notes the slot count, hides price and confirm button, then loads the price in the
 * background. Confirming loads the price again and buys only if it has not changed. Init must come
 * before Show, since the covers and the callback are used without a check.
 */
#include "menus/collection/decks/deck_slot_popup.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(DeckSlotPopup);

using TaskExtensions::RunAsync;

namespace {

int SlotsOf(const ZuvPlayer& player)
{
	return player.GetDeckCounts(ZuvPlayer::DeckFilter::All).slots;
}

int BalanceOf(const ZuvPlayer& player)
{
	return player.PlayerCurrencyManager->GetCurrency(WalletKeys::kDuziviRudid);
}

} // namespace

void DeckSlotPopup::OnCreate()
{
	Listen(deckSlotPurchaseConfirm->onClick, [this] { RunAsync(TryPurchaseDeckSlot()); });
	Listen(closeButton->onClick, &DeckSlotPopup::Cancel);
	Listen(backgroundButton->onClick, &DeckSlotPopup::Cancel);
}

void DeckSlotPopup::Init(
	Ref<BusyCover> newProcessing, Ref<PurchaseResult> newPurchaseFailed, std::function<void(bool purchased)> newOnClosed)
{
	processing = newProcessing;
	purchaseFailed = newPurchaseFailed;
	onClosed = std::move(newOnClosed);
}

void DeckSlotPopup::Show()
{
	Audio::PlayClick();
	// Taken once per showing and handed to the purchase together with SlotsOf, so the count from
	// before the sale can be compared with a later one.
	slotsBefore = SlotsOf(*Game::Player());
	// Price, note and confirm button stay hidden until UpdatePrice knows the cost, so an old price
	// cannot be confirmed.
	deckSlotPurchasePrice->Object().SetActive(false);
	tooLittleNote->SetActive(false);
	deckSlotPurchaseConfirm->Object().SetActive(false);
	Object().SetActive(true);
	RunAsync(UpdatePrice());
}

// The copy of the catalogue may be as old as the last start, so it is renewed before it names a price.
Task<> DeckSlotPopup::UpdatePrice()
{
	const auto player = Game::Player();
	const BusyFlag::Scope scope = askingPrice->Begin();
	co_await TaskExtensions::Await(BankData::RefreshVessaBankDataCache(), TaskExceptionHandling::LogError);
	const int current = co_await BankData::GetDeckSlotMMCost();
	// The popup may have gone during the two waits, so its members are touched only after this
	// check.
	if (!Exists())
		co_return;

	price = current;
	const bool canPay = BalanceOf(*player) >= price;
	deckSlotPurchasePrice->Show(
		*AllData::Get().allCurrencyData.GetDuziviRudid(), price, canPay ? Price::Means::Enough : Price::Means::TooLittle);
	deckSlotPurchasePrice->Object().SetActive(true);
	tooLittleNote->SetActive(!canPay);
	deckSlotPurchaseConfirm->Object().SetActive(canPay);
}

Task<> DeckSlotPopup::TryPurchaseDeckSlot()
{
	const auto player = Game::Player();
	const BusyFlag::Scope scope = processing->Begin();
	if (!scope || !player)
		co_return;

	// A price that has changed meanwhile is for the player to judge.
	Audio::PlayClick();
	// UpdatePrice overwrites the member, so the price the player agreed to is kept here. If 300
	// was shown and 350 comes back, the purchase stops with 350 on display, and another press
	// accepts it.
	const int shownPrice = price;
	co_await UpdatePrice();
	if (!Exists() || price != shownPrice)
		co_return;

	const VessaPurchaseResult result = co_await player->Buy({ProductIds::kDeckSlot, shownPrice}, {SlotsOf, slotsBefore});
	if (!Exists())
		co_return;
	if (!result.success)
		purchaseFailed->ShowFailure(result.purchaseFailedReason);
	End(result.success);
}

void DeckSlotPopup::Cancel()
{
	// While a purchase runs, closing is ignored, so the callback does not report a cancelled sale
	// that may still succeed.
	if (processing->IsBusy())
		return;
	Audio::PlayClick();
	End(false);
}

// Both a finished purchase and a cancellation end here. The popup is hidden before the callback
// runs, so the callback may open it again.
void DeckSlotPopup::End(bool purchased)
{
	Object().SetActive(false);
	onClosed(purchased);
}
