/*
 * Shows the heroes for sale and runs the popup that buys one. A hero's button opens the popup,
 * which fetches the price and the card side by side. Confirming buys at the price shown, and
 * onEnded then makes StoreHeroes redraw its buttons. The popup is reused for each hero, so heroId
 * says whose answers are still wanted when they arrive.
 */
#include "menus/store/store_heroes.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "data/wallet_keys.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(StoreHeroPurchasePopup, HeroPurchaseButton, StoreHeroes);

using TaskExtensions::RunAsync;

namespace {

const HeroData& RecordOf(HeroId hero)
{
	return *AllData::Get().allHeroesData.allHeroes.Require(hero, "hero");
}

bool IsOwned(HeroId hero)
{
	// Without a player no hero counts as owned, so they are all shown as for sale.
	const auto player = Game::Player();
	return player && player->IsHeroUnlocked(hero);
}

// The cards are the deck's, and thirty of them one by one would keep the player from it.
void Reveal(Vessa::Wallets rewards)
{
	// The parameter is a copy, so the caller's rewards keep their cards.
	rewards.erase(WalletKeys::kCards);
	Store::ShowRewardsAsync(rewards, {}, true);
}

} // namespace

void StoreHeroPurchasePopup::OnCreate()
{
	Listen(confirm->onClick, [this] { RunAsync(ConfirmClicked(), TaskExceptionHandling::Throw); });
	for (const Ref<Button>& way : {cancel, closeButton, bgCancel})
		Listen(way->onClick, &StoreHeroPurchasePopup::CancelClicked);
}

Task<> StoreHeroPurchasePopup::Show(HeroId hero)
{
	const HeroArtData& art = *RecordOf(hero).heroArtData;
	heroId = hero;
	heroName->SetText(TextOf(art.heroName));
	heroDescription->SetText(TextOf(art.heroDescription));
	heroAbilityInfo->ShowHeroAbilities(hero);
	// Stays off until the price arrives, since heroCost may still be that of the hero shown
	// before.
	confirm->interactable = false;
	ShowState();
	Audio::Play("UIWooshShort");
	Object().SetActive(true);
	RunAsync(ShowCard(hero));

	const int32_t cost = co_await BankData::GetHeroDuziviRudidCost(hero);
	// Drops a late answer. If hero A is opened and then B, A's price must not end up on B's popup,
	// nor be charged for B.
	if (!Exists() || heroId != hero)
		co_return;
	heroCost = cost;
	Store::ShowPrice(*price, cost);
	confirm->interactable = true;
}

Task<> StoreHeroPurchasePopup::ShowCard(HeroId hero)
{
	if (shownCard)
		shownCard->Object().Destroy();
	const Ref<HeroCard> built = co_await HeroCard::Build(RecordOf(hero), HeroCard::Edition::Plain, card);
	if (!built)
		co_return;
	// The card is kept if its hero is still the one shown and no other card came first. Opening
	// the same hero twice starts two builds, and the later one to finish is destroyed here.
	if (heroId == hero && !shownCard)
		shownCard = built;
	else
		built->Object().Destroy();
}

void StoreHeroPurchasePopup::ShowState()
{
	canPurchaseObject->SetActive(!IsOwned(heroId));
	hasPurchasedObject->SetActive(IsOwned(heroId));
}

Task<> StoreHeroPurchasePopup::ConfirmClicked()
{
	const auto player = Game::Player();
	// Held until the coroutine ends, so CancelClicked cannot close the popup during the purchase.
	const BusyFlag::Scope scope = processing->Begin();
	if (!player || !scope)
		co_return;
	Audio::PlayClick();
	// The popup stays open when the player cannot pay.
	if (!Store::CanPay(heroCost))
		co_return;

	// Copied, so that the order and the check of its success speak of the same hero across the
	// wait.
	const HeroId hero = heroId;
	const VessaPurchaseResult result = co_await player->Buy(
		{ProductIds::Hero(hero), heroCost}, {[hero](const ZuvPlayer& buyer) { return buyer.IsHeroUnlocked(hero); }, 0});
	if (!Exists())
		co_return;
	// Closes on success and failure alike, before either result is shown.
	Object().SetActive(false);
	if (result.success)
		Reveal(result.rewards);
	else
		purchaseFailed->ShowFailure(result.purchaseFailedReason);
	onEnded();
}

void StoreHeroPurchasePopup::CancelClicked()
{
	if (processing->IsBusy())
		return;
	Audio::PlayClick();
	Object().SetActive(false);
}

void HeroPurchaseButton::Init()
{
	RunAsync(HeroCard::Build(RecordOf(heroId), HeroCard::Edition::Plain, card));
	const auto& decks = AllData::Get().deckData.defaultDecks;
	// A hero without a starter deck leaves the label's key as it was.
	if (const auto deck = std::ranges::find(decks, heroId, &StarterDeckData::heroId); deck != decks.end())
		deckName->localizeKey = deck->deckName;
}

void HeroPurchaseButton::UpdateDetails(const VessaBankData& bank)
{
	const bool isOwned = IsOwned(heroId);
	// An owned hero's price is left untouched.
	if (!isOwned)
		Store::ShowPrice(*price, bank.GetHeroDuziviRudidCost(heroId));
	canPurchaseSash->SetActive(!isOwned);
	hasPurchasedSash->SetActive(isOwned);
}

void StoreHeroes::Init(Store& store)
{
	// The popup borrows the store's failure notice, which is not among its own FIELDS, so this
	// must be set before a purchase can fail.
	purchasePopup->purchaseFailed = store.purchaseItemPopup->purchaseFailed;
	Listen(purchasePopup->onEnded, [this] { RunAsync(UpdateHeroItems()); });
	for (const Ref<HeroPurchaseButton>& hero : heroes) {
		hero->Init();
		Listen(hero->button->onClick, [this, id = hero->heroId] { RunAsync(purchasePopup->Show(id)); });
	}
}

void StoreHeroes::Show()
{
	StoreSection::Show();
	RunAsync(UpdateHeroItems());
}

Task<> StoreHeroes::UpdateHeroItems()
{
	// Until the catalogue is here, the buttons keep what they showed before.
	const auto bank = co_await BankData::GetVessaBankData();
	if (!Exists())
		co_return;
	for (const Ref<HeroPurchaseButton>& hero : heroes)
		hero->UpdateDetails(*bank);
}
