/*
 * Builds the front of the store from the deals listed in the settings, and hands out the day's
 * gift. Init copies templates into layouts, and UpdateStore redraws the deals whenever the section
 * is shown, the settings change or a claim ends. A click on the gift takes the busy scope, then
 * goes through Earn and Claim. What has been claimed is read from the player at each redraw, not
 * kept in the deal. Code that resumes after a wait checks Exists(), since the screen may be gone
 * by then.
 */
#include "menus/store/store_deals.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "engine/scene/templates.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

REGISTER_KINDS(StoreDealAd, StoreDealFree, StoreDeals);

using TaskExtensions::RunAsync;

namespace {

// The settings use the first name; the other two are templates, one of which stands in for it.
constexpr const char* kDailyReward = "DailyReward";
constexpr const char* kAdDeal = "AdWatch";
constexpr const char* kFreeDeal = "FreeReward";

// Null when there is none.
SceneObject* FindNamed(const std::vector<Ref<SceneObject>>& references, const std::string& name)
{
	const auto found = std::ranges::find_if(references, [&](const Ref<SceneObject>& object) { return object->name == name; });
	return found == references.end() ? nullptr : found->Get();
}

} // namespace

void StoreDealDaily::Init(StoreDeals& deals)
{
	StoreDealItem::Init(deals);
	Listen(button->onClick, [this] { RunAsync(OnClick(), TaskExceptionHandling::Throw); });
	// The redraw starts the countdown again, now towards the next day's end.
	Listen(nextAdTime->onEnded, [this] { UpdateDetails(); });
}

void StoreDealDaily::UpdateDetails()
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return;
	const bool isTaken = player->HasClaimedDailyAdWatch();
	canClaim->SetActive(!isTaken);
	hasClaimed->SetActive(isTaken);
	button->interactable = !isTaken;
	// The countdown takes a moment and not a duration, so the time left is added to the online
	// clock.
	nextAdTime->Start(ZuvTimeUtil::OnlineTime() + player->GetTimeTillNextDailyAdWatch(),
		[this](TimeSpan left) { return LocalizationManager::Instance().Format(timerKey, ZuvTimeUtil::FormatTimeHHMMSS(left)); });
}

Task<> StoreDealDaily::OnClick()
{
	const auto player = Game::PlayerWithWallets();
	if (!player || player->HasClaimedDailyAdWatch())
		co_return;
	{
		// A second click gets a null scope and leaves. The block ends the scope before
		// UpdateStore, which may exchange this very deal and destroy it.
		const BusyFlag::Scope scope = processing->Begin();
		if (!scope)
			co_return;
		Audio::PlayClick();
		// A pending claim has been earned already, so it skips Earn and goes straight to the
		// purchase.
		if ((player->IsDailyAdWatchPending() || co_await Earn()) && Exists())
			co_await Claim(player);
	}
	if (Exists())
		storeDeals->UpdateStore();
}

// Whoever leaves during the purchase has claimed all the same. A claim that comes too soon follows one that was paid unheard.
Task<> StoreDealDaily::Claim(std::shared_ptr<ZuvPlayer> player)
{
	// Saved before the purchase, so that if this is cut short the next click can claim without
	// earning the gift again.
	player->SetDailyAdWatchPending();
	player->Save();
	// Tells whether the gift of the pending day is paid. The day is copied here, so a change to
	// the save during the purchase does not move the mark. With 20 pending, a paid value of 19 is
	// not enough and 20 is.
	const auto isPaid = [today = player->Data().pendingDailyAdWatch](const ZuvPlayer& claimer) {
		return claimer.PlayerAdventureManager->Paid(WalletKeys::kDailyAdReward) >= today;
	};
	const ProductOrder gift = {.productId = WalletKeys::kDailyAdReward,
		.referenceCode = fmt::format("DailyAdWatchReward_{}", ZuvTimeUtil::GetTodaysDayCount())};
	const VessaPurchaseResult result = co_await player->Buy(gift, {isPaid, isPaid(*player)});
	const bool wasGiven = result.purchaseFailedReason == VessaPurchaseFailedReason::PurchaseTooSoon;
	// Both outcomes use up the day's gift. This comes before the Exists() check, because the save
	// must be right even if nobody is left to see the result.
	if (result.success || wasGiven) {
		player->SetHasClaimedDailyAdWatch(true);
		player->SaveAndSync();
	}
	if (!Exists())
		co_return;
	PurchaseResult& failure = *storeDeals->store->purchaseItemPopup->purchaseFailed;
	if (result.success)
		Store::ShowRewardsAsync(result.rewards, result.sharedRewards, true);
	else if (wasGiven)
		failure.SetupResult(TextOf("Store.Gift.Had.Title"), TextOf("Store.Gift.Had"));
	else
		failure.ShowFailure(result.purchaseFailedReason);
}

Task<bool> StoreDealAd::Earn()
{
	return storeDeals->store->ShowVideo(AdType::DailyReward);
}

void StoreDealFree::UpdateDetails()
{
	StoreDealDaily::UpdateDetails();
	const auto player = Game::PlayerWithWallets();
	// Without a player the base method returns early, and the deal is hidden here.
	Object().SetActive(player && player->HasRemovedAds());
}

void StoreDeals::Init(Store& owner)
{
	store = &owner;
	if (const auto player = Game::Player())
		seenBefore = player->Data().seenStoreCosmetics;
	for (const auto& [id, layout, enabled] : SkuSettings::Current().storeSettings.storeItems) {
		if (enabled)
			AddStoreItem(id, layout);
	}
	// A change of settings redraws the deals that stand here; the list itself is read once, above.
	Messaging<SkuSettings::OnSkuSettingsChanged>::Register({this, [this](const Sku&) { UpdateStore(); }});
}

void StoreDeals::Show()
{
	StoreSection::Show();
	UpdateStore();
	// The exchange uses the request up, so the next Show does not scroll to the same cosmetic
	// again.
	const CosmeticObject* cosmetic =
		AllData::Get().allCosmeticData.GetCosmeticFromId(std::exchange(pointedOut, CosmeticId::NoCosmetic));
	if (SceneObject* item = cosmetic ? layoutContainer->FindDescendant(cosmetic->name) : nullptr)
		scrollView->ScrollTo(*item);
}

void StoreDeals::AddStoreItem(const std::string& itemName, const std::string& layoutName)
{
	// "DailyReward" becomes "AdWatch" for a player who watches adverts and "FreeReward" for one
	// who does not. Any other name is its own template.
	const std::string templateName = itemName != kDailyReward ? itemName : Store::WatchesAds() ? kAdDeal : kFreeDeal;
	const SceneObject* deal = FindNamed(storeItemReferences, templateName);
	if (!deal)
		return QMDebug::LogErrorFormat("The store has no deal '{}'!", itemName);
	// Compares with the latest layout alone, so the order in the settings matters: layouts A, A,
	// B, A make three objects, the first of them with two deals.
	if (!currentLayout || layoutName != currentLayoutName) {
		const SceneObject* layout = FindNamed(layoutReferences, layoutName);
		if (!layout)
			return QMDebug::LogErrorFormat("The store has no layout '{}' for its deal '{}'!", layoutName, itemName);
		currentLayout = &Instantiate(*layout, layoutContainer.Get());
		currentLayoutName = layoutName;
	}
	Add(*deal, *currentLayout);
}

void StoreDeals::Add(const SceneObject& deal, SceneObject& layout)
{
	const Ref<StoreDealItem> item = Instantiate(deal, &layout).GetComponent<StoreDealItem>();
	// Init comes first, as it gives the deal its way back to the store and its listeners.
	item->Init(*this);
	item->UpdateDetails();
	storeItems.push_back(item);
}

void StoreDeals::UpdateStore()
{
	const auto ad = std::ranges::find_if(
		storeItems, [](const Ref<StoreDealItem>& item) { return dynamic_cast<StoreDealAd*>(item.Get()) != nullptr; });
	if (ad != storeItems.end() && !Store::WatchesAds()) {
		// Keeps hold of the old deal after it leaves the list, because its parent is where the new
		// one goes. It is destroyed last, once the replacement stands in the same layout.
		const Ref<StoreDealItem> old = *ad;
		storeItems.erase(ad);
		Add(*FindNamed(storeItemReferences, kFreeDeal), *old->Object().Parent());
		old->Object().Destroy();
	}
	for (const Ref<StoreDealItem>& item : storeItems)
		item->UpdateDetails();
}
