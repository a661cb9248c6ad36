/*
 * Sells the day's card packs and tokens. Init checks the settings, makes a crate for each slot and
 * starts KeepStocked, which tries until a stock arrives; the timer then starts it again when the
 * next one is due. A fetched stock, or one that comes with the reply to a claim or reroll, passes
 * through RefreshDailies into storeInfo, from which ShowStock draws the crates. Purchases and
 * forced refreshes hold the processing flag, so they exclude each other and KeepStocked waits for
 * them. When either fails, the wallets or the stock are read again, because it may have taken
 * effect.
 */
#include "menus/store/store_daily_items.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "engine/scene/templates.h"
#include "menus/store/daily_store_settings.h"
#include "orvel/endpoints.h"
#include "orvel/refusals.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

REGISTER_KINDS(DailyItem, DailyItemsInfo, StoreDailyItems);

using Orvel::DailyStoreClaimType;
using Orvel::DailyStoreInfo;
using Orvel::ZuvCardRarity;
using TaskExtensions::RunAsync;

namespace {

constexpr int kCardsInSmallPack = 5;

// Between attempts to fetch the new day's stock.
constexpr TimeSpan kRetryInterval = 30s;

// A clock that is ahead of the services' would otherwise ask for the new stock in every frame.
constexpr TimeSpan kShortestCountdown = 5s;

LocalizationManager& Locs()
{
	return LocalizationManager::Instance();
}

// Throws if the current document has no daily store, so callers need a validated document or a
// check of their own. It is looked up on each call, so a replaced document counts at once.
const Orvel::DailyStoreSettings& Settings()
{
	return SkuSettings::Current().DailyStore.value();
}

// Counts days with the store's own offset from UTC, so the pip follows the store's day and not the
// device's.
int Today()
{
	return ZuvTimeUtil::GetTodaysDayCount(Settings().DailyUtcOffset);
}

int CardsIn(const Orvel::CardsByRarity& pack)
{
	int cards = 0;
	for (const auto& [rarity, count] : pack)
		cards += count;
	return cards;
}

// A rarity that the pack does not mention counts as 0.
int CountOf(const Orvel::CardsByRarity& pack, ZuvCardRarity rarity)
{
	const int32_t* count = pack.Find(rarity);
	return count ? *count : 0;
}

std::string PackName(const Orvel::CardsByRarity& pack)
{
	return Locs().Format("CardPackName", CardsIn(pack));
}

// For cards the slot number is also the value of the rarity, as in Claim. The order of the slots
// must therefore match the enum.
std::string SourceOf(DailyStoreClaimType type, int slot)
{
	return type == DailyStoreClaimType::Card ? "Daily Store Card Pack " + ToString(static_cast<ZuvCardRarity>(slot))
											 : fmt::format("Daily Store Tokens {}", slot);
}

void ReportPurchase(
	const ZuvPlayer& player, const std::string& source, int price, int balanceBefore, const Vessa::Wallets& rewards)
{
	const char* const coins = WalletKeys::kDuziviRudid;
	// The balance afterwards is worked out, not read: 500 coins before and a price of 120 are
	// reported as 380.
	AnalyticsManager::SpendCurrency(source, coins, price, true, balanceBefore - price, 1, price);
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, count] : items) {
			const int amount = Saturate<int>(count);
			AnalyticsManager::GainCurrency(source, item, wallet, amount);
			// The name must be a card's and the item must lie in the cards wallet; other rewards
			// are reported as a gain only.
			if (const auto card = ParseEnum<CardId>(item); card && wallet == WalletKeys::kCards) {
				AnalyticsManager::CardCrafted(
					item, coins, price, balanceBefore, balanceBefore - price, player.GetCardCount(*card), source, amount);
			}
		}
	}
}

// A request can fail in two ways: it breaks, or it is answered with a refusal. The result is read
// only when the request itself went through.
template <class Reply>
bool HasSucceeded(const Task<Reply>& request)
{
	return request.Succeeded() && request.Result().Success();
}

// What the player has more of than before.
Vessa::Wallets CardsSince(const OrderedMap<CardId, int32_t>& before, const ZuvPlayer& player)
{
	Vessa::Wallets gained;
	for (const auto& [card, copies] : player.PlayerCardManager->GetAllCardCounts()) {
		const auto* earlier = before.Find(card);
		// A card that was not there before counts from 0. With 2 copies before and 5 now, 3 are
		// listed; unchanged cards are left out, so the result can be empty.
		if (const int more = copies - (earlier ? *earlier : 0); more > 0)
			gained[WalletKeys::kCards][ToString(card)] = more;
	}
	return gained;
}

} // namespace

// The crates.

void DailyItem::UpdateDetails(bool available, int cost, std::string title)
{
	Store::ShowPrice(*price, cost);
	rewardQuantity->SetText(std::move(title));
	canPurchase->SetActive(available);
	hasPurchased->SetActive(!available);
	button->interactable = available;
}

void DailyItemsInfo::OnCreate()
{
	// The scene has the texts of the medium crate. The others get copies, from the smallest to the largest.
	const auto& packs = Settings().CardPackContents;
	SceneObject* column = mediumPackTitle->Object().Parent();
	for (int slot = 0; slot < std::ssize(packs); ++slot) {
		const Orvel::CardsByRarity& pack = packs[slot];
		// The scene's own texts serve slot 1, or slot 0 when there is only one pack.
		const bool isMedium = slot == (packs.size() > 1 ? 1 : 0);
		QM_TextUI& title = isMedium ? *mediumPackTitle : Instantiate(*mediumPackTitle, column);
		QM_TextUI& description = isMedium ? *mediumPackDescription : Instantiate(*mediumPackDescription, column);
		title.SetText(PackName(pack));
		description.SetText(Locs().Format("CardPackDescription", CountOf(pack, ZuvCardRarity::Common),
			CountOf(pack, ZuvCardRarity::UnCommon), CountOf(pack, ZuvCardRarity::Rare)));
		// Title and description take neighbouring places, so slot 2 gets 4 and 5. This sets the
		// order on screen, whichever text is the original and whichever a copy.
		title.Object().SetSiblingIndex(2 * slot);
		description.Object().SetSiblingIndex(2 * slot + 1);
	}

	std::vector<int32_t> chances = Settings().RareChances;
	// Pads a short list with zeros, so that the three reads below stay in range: 5 and 10 become
	// 5, 10 and 0.
	chances.resize(3);
	rareRarityDescription->SetText(Locs().Format("RarityChancePercentage", chances[0], chances[1], chances[2]));
}

void StoreDailyItems::Init(Store& owner)
{
	store = &owner;
	try {
		ValidateDailyStoreSettings(SkuSettings::Current());
	} catch (const std::exception& error) {
		// Init ends here, without crates, listeners or a timer. No stock is ever fetched, so
		// ShowStock has nothing to do.
		lateNote->SetActive(true);
		return QMDebug::LogErrorFormat("Failed initializing daily items! {}", error.what());
	}
	const auto player = Game::Player();
	store->dailyPip->SetActive(player && player->Data().lastSeenDailyStoreDay != Today());
	refreshDailies->Object().SetActive(false);
	Listen(refreshDailies->onClick, &StoreDailyItems::AttemptForcedRefresh);
	for (const Ref<Button>& toggle : {infoBtn, infoBackgroundTint, infoClosePanelBtn})
		Listen(toggle->onClick, &StoreDailyItems::ToggleInfoPanel);
	// The crates must exist before the first stock arrives, because ShowStock only fills those it
	// finds in items.
	AddSlots(ClaimType::Card);
	AddSlots(ClaimType::Token);

	const auto keepStocked = [this] { RunAsync(KeepStocked()); };
	Listen(timer->onEnded, keepStocked);
	// New settings redraw the existing crates with the stock at hand. No crates are added or
	// removed.
	Messaging<SkuSettings::OnSkuSettingsChanged>::Register({this, [this](const Sku&) { ShowStock(); }});
	keepStocked();
}

void StoreDailyItems::AddSlots(ClaimType type)
{
	const std::vector<int32_t>& prices = *Settings().Costs.Find(type);
	for (int slot = 0; slot < std::ssize(prices); ++slot) {
		// A pack of 4 common and 1 uncommon cards has 5 and is small; one card more makes it
		// large. This is worked out for tokens too, which is in range because validation demands
		// equally long lists.
		const bool isSmall = CardsIn(Settings().CardPackContents.at(slot)) <= kCardsInSmallPack;
		const auto& original = type == ClaimType::Token ? dailyTokensTemplate
			: isSmall                                   ? smallCardPackTemplate
														: largeCardPackTemplate;
		SceneObject& object = Instantiate(*original, type == ClaimType::Card ? cardContainer.Get() : tokenContainer.Get());
		// A crate without a price is hidden but still added to items, so that an index there
		// remains the slot number.
		object.SetActive(prices[slot] > 0);
		const Ref<DailyItem> item = object.GetComponent<DailyItem>();
		if (type == ClaimType::Card) {
			// With fewer pictures than slots the last one repeats: two pictures give slots 0, 1
			// and 2 the pictures 0, 1 and 1. Tokens get theirs in ShowStock, since they depend on
			// the day's stock.
			const size_t picture = std::min<size_t>(slot, cardPackPictures.size() - 1);
			ResourceLoader::LoadSpriteFromSpriteReference(cardPackPictures.at(picture), item->icon.Get());
		}
		Listen(item->button->onClick, [this, type, slot] {
			Audio::PlayClick();
			RunAsync(PurchaseAsync(type, slot));
		});
		items[type].push_back(item);
	}
}

void StoreDailyItems::Show()
{
	StoreSection::Show();
	ShowStock();
	store->dailyPip->SetActive(false);
	if (const auto player = Game::Player()) {
		// Init compares this with the current day, so the pip stays away until the day changes.
		player->Data().lastSeenDailyStoreDay = Today();
		player->SaveAndSync();
	}
}

void StoreDailyItems::ToggleInfoPanel()
{
	Audio::PlayClick();
	infoPanel->SetActive(!infoPanel->IsActive());
}

// The stock.

// The player is told of the first failure only.
Task<> StoreDailyItems::KeepStocked()
{
	for (bool tells = true; Exists(); tells = false) {
		// A purchase or forced refresh may be under way, and its reply can bring a stock of its
		// own.
		while (Exists() && processing->IsBusy())
			co_await NextFrame();
		// Ends as soon as a stock has arrived, because RefreshDailies has then started the timer
		// that calls this again.
		if (!Exists() || co_await RefreshDailies({}, tells) || !Exists())
			co_return;
		// An earlier stock stays on show while new attempts fail. The note is only for having none
		// at all.
		lateNote->SetActive(!storeInfo);
		co_await Delay(kRetryInterval);
	}
}

Task<bool> StoreDailyItems::RefreshDailies(std::optional<DailyStoreInfo> dailyStoreInfo, bool tellsOfFailure)
{
	// The document may have been replaced since Init. A broken one throws here, before a new stock
	// is stored or drawn.
	ValidateDailyStoreSettings(SkuSettings::Current());
	if (!dailyStoreInfo)
		dailyStoreInfo = co_await FetchStock(tellsOfFailure);
	if (!Exists() || !dailyStoreInfo)
		co_return false;
	// Replaced only by a stock that has really arrived, so a failed fetch leaves the old one in
	// place.
	storeInfo = std::move(dailyStoreInfo);
	ShowStock();
	// If the refresh was due 2 seconds ago, the timer still runs for 5 seconds and does not end at
	// once.
	timer->Start(std::max(DateTime(storeInfo->NextRefreshAt), ZuvTimeUtil::OnlineTime() + kShortestCountdown));
	co_return true;
}

Task<std::optional<DailyStoreInfo>> StoreDailyItems::FetchStock(bool tellsOfFailure)
{
	const auto player = Game::Player();
	if (!player)
		co_return std::nullopt;
	// The scope is not tested here, unlike in PurchaseAsync. After a failed purchase or reroll the
	// caller still holds the flag, and the fetch has to go ahead all the same.
	const BusyFlag::Scope scope = processing->Begin();
	const Task<Orvel::DailyStoreGetResponse> request = Orvel::DAILYSTORE_Get(*player);
	co_await WhenAny({request});
	if (!Exists())
		co_return std::nullopt;
	if (HasSucceeded(request))
		co_return request.Result().DailyStoreInfo;
	ShowFailure("Failed refreshing daily store!", request, tellsOfFailure);
	co_return std::nullopt;
}

void StoreDailyItems::ShowStock()
{
	// Settings changes and Show can lead here before the first stock, or while the document has no
	// daily store, in which case Settings would throw.
	if (!storeInfo || !SkuSettings::Current().DailyStore)
		return;
	lateNote->SetActive(false);
	stock->SetActive(true);
	const Orvel::DailyStoreSettings& settings = Settings();
	for (const auto& [type, slots] : items) {
		for (int slot = 0; slot < std::ssize(slots); ++slot) {
			// Stays empty if no currency has the token's name; the crate then keeps the icon it
			// had.
			std::string title;
			if (type == ClaimType::Card) {
				title = PackName(settings.CardPackContents.at(slot));
			} else if (const auto* currency = AllCurrencyData::GetCurrencyWithName(storeInfo->DailyTokenNames.at(slot))) {
				ResourceLoader::LoadSpriteFromSpriteReference(currency->largeGroupIcon, slots[slot]->icon.Get());
				title = Locs().Format("Store.Tokens", settings.TokenRewards.at(slot), TextOf(currency->title));
			}
			slots[slot]->UpdateDetails(IsAvailable(type, slot), PriceOf(type, slot), std::move(title));
		}
	}
	UpdateRefreshButton();
}

void StoreDailyItems::UpdateRefreshButton()
{
	const auto player = Game::PlayerWithWallets();
	// A refresh is paid for with a video or is free for a player who has removed the ads. With ads
	// switched off and not removed by the player, there is neither.
	const bool isAllowed = QMApplication::Current().AdsEnabled || (player && player->HasRemovedAds());
	refreshDailies->Object().SetActive(storeInfo && storeInfo->CanRequestRefresh(Settings()) && isAllowed);
}

// Reads storeInfo without a check, so callers must make sure that there is a stock.
bool StoreDailyItems::IsAvailable(ClaimType type, int slot) const
{
	const auto& slots = type == ClaimType::Card ? storeInfo->CardSlotsAvailable : storeInfo->TokenSlotsAvailable;
	return slots.at(slot);
}

int StoreDailyItems::PriceOf(ClaimType type, int slot)
{
	return Settings().Costs.Find(type)->at(slot);
}

// Another stock for today.

void StoreDailyItems::AttemptForcedRefresh()
{
	if (processing->IsBusy())
		return;
	Audio::PlayClick();
	// The popup's answer may come after the section is gone, hence the tested Ref.
	const auto refresh = [self = Ref(this)](bool watchAd) {
		if (self)
			RunAsync(self->ForcedRefreshAsync(watchAd));
	};
	// Whoever watches no ads gets the refresh at once, without being asked.
	if (!Store::WatchesAds())
		return refresh(false);
	RunAsync(MenuPopups::ShowGenericPopup({.title = TextOf("Store.Refresh.Title"),
		.body = TextOf("Store.Refresh.Body"),
		.right = {TextOf("Store.Refresh.Watch"), [refresh] { refresh(true); }},
		.left = {TextOf("Cancel"), [] {}}}));
}

Task<> StoreDailyItems::ForcedRefreshAsync(bool watchAd)
{
	const auto player = Game::Player();
	// Checked again, because the stock may have changed while the popup was open.
	if (!player || !storeInfo || !storeInfo->CanRequestRefresh(Settings()))
		co_return;
	const BusyFlag::Scope scope = processing->Begin();
	// An empty scope means that another request holds the flag.
	if (!scope)
		co_return;
	// The flag stays held during the video, so no purchase can begin and KeepStocked does not
	// change the stock before the reroll.
	const bool watched = watchAd && co_await store->ShowVideo(AdType::DailyStoreRefresh);
	// A video that was asked for but not watched to its reward brings no reroll. The attempt is
	// still reported below, with watchAd true and watched false.
	if (Exists() && (watched || !watchAd))
		co_await Reroll(player);
	if (Exists())
		AnalyticsManager::RefreshDailyRewards(watchAd, watched);
}

Task<> StoreDailyItems::Reroll(std::shared_ptr<ZuvPlayer> player)
{
	const Task<Orvel::DailyStoreGetResponse> request = Orvel::DAILYSTORE_Reroll(*player);
	co_await WhenAny({request});
	if (!Exists())
		co_return;
	if (HasSucceeded(request)) {
		// The reply already carries the new stock, so no second request is made.
		co_await RefreshDailies(request.Result().DailyStoreInfo);
		co_return;
	}

	// It may have been done all the same.
	ShowFailure("Failed refreshing!", request);
	// Silent, since the player has just been told of the failed reroll.
	co_await RefreshDailies({}, false);
}

// Buying.

Vessa::Wallets StoreDailyItems::TokensIn(int slot) const
{
	// The name comes from the day's stock and the amount from the settings, matched by slot.
	return {{WalletKeys::kCurrencies, {{storeInfo->DailyTokenNames.at(slot), Settings().TokenRewards.at(slot)}}}};
}

Task<Orvel::DailyStoreClaimResponse> StoreDailyItems::Claim(const ZuvPlayer& player, ClaimType type, int slot) const
{
	const int price = PriceOf(type, slot);
	// A card pack is claimed by rarity, a token by its slot and name. Both send the price along.
	return type == ClaimType::Card ? Orvel::DAILYSTORE_ClaimCard(player, static_cast<ZuvCardRarity>(slot), price)
								   : Orvel::DAILYSTORE_ClaimToken(player, slot, price, storeInfo->DailyTokenNames.at(slot));
}

Task<> StoreDailyItems::PurchaseAsync(ClaimType type, int slot)
{
	const auto player = Game::PlayerWithWallets();
	const BusyFlag::Scope scope = processing->Begin();
	// The order matters: IsAvailable may be asked only once a stock is known to exist. The scope
	// lives to the end of the coroutine and so covers the refresh after the purchase too.
	if (!player || !scope || !storeInfo || !IsAvailable(type, slot))
		co_return;
	const int price = PriceOf(type, slot);
	if (!Store::CanPay(price))
		co_return;
	// Both must be read before the request: the balance for the report, the card counts so that
	// ShowIfBought can tell what was added.
	const int balanceBefore = player->PlayerCurrencyManager->GetCurrency(WalletKeys::kDuziviRudid);
	const auto cardsBefore = player->PlayerCardManager->GetAllCardCounts();
	const Task<Orvel::DailyStoreClaimResponse> request = player->Collect(Claim(*player, type, slot));
	co_await WhenAny({request});
	if (!HasSucceeded(request)) {
		// A failure is shown only when the crate was not found to be gone.
		if (!co_await ShowIfBought(player, type, slot, cardsBefore) && Exists())
			ShowFailure("Failed Orvel purchase request!", request);
		co_return;
	}

	// Whoever leaves meanwhile has bought all the same.
	const Orvel::DailyStoreClaimResponse reply = request.Result();
	// Comes before the check below, so the purchase is reported even if the screen has been
	// closed. It needs only the player, whom this coroutine holds.
	ReportPurchase(*player, SourceOf(type, slot), price, balanceBefore, *reply.Rewards);
	if (!Exists())
		co_return;
	Store::ShowRewardsAsync(*reply.Rewards, reply.ShardedRewards.value_or(Vessa::Wallets()), type == ClaimType::Token);
	co_await RefreshDailies(reply.DailyStoreInfo);
}

// True when the crate is gone. Then it was paid for all the same, and the wallets tell what was in it.
Task<bool> StoreDailyItems::ShowIfBought(
	std::shared_ptr<ZuvPlayer> player, ClaimType type, int slot, OrderedMap<CardId, int32_t> cardsBefore)
{
	// CardsSince compares the player's present counts with the earlier ones, so the wallets must
	// be read first.
	co_await player->RefreshWalletCaches();

	// Else the crate stays, and brings its reply when it is pressed again.
	if (Exists() && !player->IsPendingWallets)
		co_await RefreshDailies({}, false);
	// If the stock was not read again, the old one still calls the crate available, and the caller
	// reports the failure.
	if (!Exists() || IsAvailable(type, slot))
		co_return false;
	const Vessa::Wallets goods = type == ClaimType::Card ? CardsSince(cardsBefore, *player) : TokensIn(slot);
	// With nothing to show there is no panel, but the crate still counts as bought.
	if (!goods.empty())
		Store::ShowRewardsAsync(goods, {}, true);
	co_return true;
}

// Bad news.

template <class Reply>
void StoreDailyItems::ShowFailure(std::string_view logLine, const Task<Reply>& request, bool tells)
{
	const std::exception_ptr failure = request.Failure();
	// No exception means that the services answered with a refusal. Only then may the result be
	// read.
	if (!failure)
		return ShowRefusal(request.Result().Error.value_or(""), tells);
	QMDebug::LogErrorFormat("{} Error: {}", logLine, FullTextOf(failure));

	// While another counter is shown, it would come out of the blue.
	if (tells && IsRunning())
		store->purchaseItemPopup->purchaseFailed->ShowFailure(failure);
}

void StoreDailyItems::ShowRefusal(const std::string& code, bool tells)
{
	// That the crate is gone is seen as soon as the stock can be read.
	if (code == Orvel::Refusals::kAlreadyClaimed)
		return;
	// This refusal and the next are shown even when tells is false, unlike the unknown codes
	// below.
	if (code == Orvel::Refusals::kNotEnoughCoins)
		return ShowError(TextOf("NotEnoughFunds"));
	if (code == Orvel::Refusals::kOfferChanged) {
		// Not awaited. When new settings arrive, the handler registered in Init redraws the
		// prices.
		RunAsync(SkuSettings::Refresh());
		return ShowError(TextOf("AppInvalidPip"));
	}
	QMDebug::LogError("Failed Orvel request! Error: " + code);
	if (tells)
		ShowError(TextOf("InvalidResponseException") + ": " + code);
}

void StoreDailyItems::ShowError(std::string text)
{
	// The popup is shared with the other sections, so a hidden one must not write to it.
	if (IsRunning())
		store->purchaseItemPopup->purchaseFailed->SetupResult(TextOf("DEZ.Error"), std::move(text));
}
