/*
 * Runs the store screen and gives its sections their shared helpers for prices, balances, rewards
 * and videos. OnCreate sets up the sections whose tabs are open; OnOpen marks a tab but shows no
 * section until ReadPrices has the bank's catalogue. From then on each change of tab goes through
 * OnSectionChanged, which hides all sections before it shows one.
 */
#include "menus/store/store.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "settings/error_texts.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/nexus_code_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(Store);

using TaskExtensions::RunAsync;

namespace {

// Best deals need at least one enabled item, and daily items need settings that are present and
// enabled. Any other tab is open, which is why the search in ToggleFor finds one.
bool IsOpen(StoreTab tab)
{
	const Sku& sku = SkuSettings::Current();
	if (tab == StoreTab::BestDeals)
		return std::ranges::any_of(sku.storeSettings.storeItems, &StoreItemSetting::enabled);
	return tab != StoreTab::DailyItems || (sku.DailyStore && sku.DailyStore->IsEnabled);
}

// Without a player whose wallets are there, nothing is affordable, not even a price of 0: labels
// show TooLittle and CanPay refuses.
bool HasCoins(int32_t amount)
{
	const auto player = Game::PlayerWithWallets();
	return player && player->PlayerCurrencyManager->GetCurrency(WalletKeys::kDuziviRudid) >= amount;
}

} // namespace

void Store::OnCreate()
{
	Menu::OnCreate();
	for (size_t index = 0; index < sections.size(); ++index) {
		const auto& [section, toggle] = sections[index];
		const bool isOpen = IsOpen(static_cast<StoreTab>(index));
		section->Hide();
		toggle->Object().SetActive(isOpen);
		// A closed tab's section is never initialised, yet PointOut and Hide are still called on
		// it, so neither may rely on Init.
		if (!isOpen)
			continue;
		section->Init(*this);
		Listen(toggle->onValueChanged, [this, section = section](bool isOn) {
			if (isOn)
				OnSectionChanged(*section);
		});
	}
	Listen(nexusButton->onClick, [this] { topBar->ToggleNexus(); });
}

Task<> Store::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	Toggle& first = ToggleFor(openData.get());
	if (const auto* record = dynamic_cast<const StoreMenuData*>(openData.get())) {
		for (const Section& entry : sections)
			entry.section->PointOut(record->cosmetic);
	}
	// Only marks the tab. Its section would show prices, so it waits for SelectToggle at the end
	// of ReadPrices.
	first.SetIsOnWithoutNotify(true);
	HideSections();
	ShowBalances();
	// Holds a Ref and tests it, so that a call after the store is gone does nothing.
	topBar->SetNexusCallback([self = Ref(this)] {
		if (self)
			self->CheckNexus();
	});
	nexusButton->Object().SetActive(NexusCodeManager::CanSupportContentCreator());
	CheckNexus();

	// Another device may have changed them.
	if (const auto player = Game::PlayerWithWallets())
		player->RefreshWalletCaches();

	RunAsync(ReadPrices(&first), TaskExceptionHandling::Throw);
}

// The screen is open meanwhile, so that its wait can be seen.
Task<> Store::ReadPrices(Ref<Toggle> first)
{
	BusyFlag::Scope loading = loadingWheel->Begin();
	const Task<> refresh = BankData::RefreshVessaBankDataCache();
	// Waits for the end without throwing, so that a failure can be looked at below, after the
	// check that the screen still exists.
	co_await WhenAny({refresh});
	const std::exception_ptr failure = refresh.Failure();
	if (!Exists())
		co_return;
	if (!failure) {
		// Ends the loading scope now instead of when the coroutine returns, so the section appears
		// with the wait already over.
		loading = nullptr;
		SelectToggle(*first);
		co_return;
	}
	// Only a lost connection is explained to the player and closes the store. Other failures go on
	// to the caller's exception handling.
	if (!ExceptionExtension::IsInternetConnectionException(failure))
		std::rethrow_exception(failure);
	QMDebug::LogErrorFormat("The store cannot read the bank's catalogue! {}", FullTextOf(failure));
	co_await MenuPopups::ShowInternetErrorPopup(failure);
	if (Exists())
		CloseAsync();
}

// A record of another kind, or a tab that is closed or has no section, shows the first that is open. The heroes always are.
Toggle& Store::ToggleFor(const MenuData* record) const
{
	const auto* storeRecord = dynamic_cast<const StoreMenuData*>(record);
	const size_t wanted = storeRecord ? static_cast<size_t>(storeRecord->storeTab) : 0;
	const auto isOpen = [](const Section& entry) { return entry.toggle->Object().IsActive(); };
	// The range is tested before the section is read, since a record may name a tab that has no
	// entry here. The active state is the one that OnCreate gave the toggle.
	const bool isWanted = wanted < sections.size() && isOpen(sections[wanted]);
	return *(isWanted ? sections[wanted] : *std::ranges::find_if(sections, isOpen)).toggle;
}

void Store::SelectToggle(Toggle& toggle)
{
	// OnOpen has already set the first toggle on silently, so its event is raised by hand here;
	// otherwise no section would be shown.
	if (toggle.IsOn())
		toggle.onValueChanged(true);
	else
		toggle.SetIsOn(true);
}

void Store::OnSectionChanged(StoreSection& section)
{
	Audio::PlaySelect();
	HideSections();
	section.Show();
}

void Store::HideSections()
{
	for (const Section& entry : sections)
		entry.section->Hide();
}

bool Store::HasCustomEscKey()
{
	// While an ad is showing, Escape counts as handled and PressEscapeButton is not even called.
	const AdHandler* ads = Game::AdHandler();
	return (ads && ads->IsShowing()) || PressEscapeButton();
}

void Store::ShowBalances() const
{
	const AllCurrencyData& currencies = AllData::Get().allCurrencyData;
	topBar->SetCurrency({currencies.GetDuziviRudid(), currencies.GetUniversalToken()}, TopBar::MoveToStore::No);
}

void Store::CheckNexus()
{
	nexusTick->SetActive(NexusCodeManager::HasValidCreatorId());
}

void Store::ShowRewardsAsync(const Vessa::Wallets& rewards, const Vessa::Wallets& overpurchaseRewards, bool isIAP)
{
	RunAsync(MenuPopups::ShowRewardsPanel(rewards, overpurchaseRewards, {.isIAP = isIAP}), TaskExceptionHandling::Throw);
}

void Store::ShowPrice(Price& label, int32_t cost)
{
	label.Show(
		*AllData::Get().allCurrencyData.GetDuziviRudid(), cost, HasCoins(cost) ? Price::Means::Enough : Price::Means::TooLittle);
}

bool Store::CanPay(int price)
{
	if (HasCoins(price))
		return true;
	RunAsync(MenuPopups::ShowGenericPopup(
		{.title = TextOf("NotEnoughMMTitle"), .body = TextOf("NotEnoughMMDescription"), .right = {TextOf("Cancel"), [] {}}}));
	return false;
}

bool Store::WatchesAds()
{
	const auto player = Game::PlayerWithWallets();
	// With no player, the application's setting alone decides.
	return QMApplication::Current().AdsEnabled && !(player && player->HasRemovedAds());
}

Task<bool> Store::ShowVideo(AdType adType)
{
	AdHandler* ads = Game::AdHandler();
	if (!ads)
		co_return false;
	const AdWatchResult result = co_await ads->ShowRewardedVideo(adType);
	// The store may have been closed during the video, so its popup is touched only if it still
	// exists. The result is returned either way.
	if (!result.success && Exists())
		purchaseItemPopup->purchaseFailed->SetupResult(TextOf("AdWatchFailed"), TextOf(ToString(result.errorCode)));
	co_return result.success;
}
