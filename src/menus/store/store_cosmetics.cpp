/*
 * Fills a shelf with the cosmetics that the bank sells for coins and takes the player through
 * buying one. Fill is the centre: it joins the catalogue, the player's possessions and the seen
 * record into entries, and makes an item for each. A click leads to Buy, which prepares the popup
 * that all sections share. After a success or a failure, OnTried asks the deals to update, so that
 * the shelf does not keep old prices.
 */
#include "menus/store/store_cosmetics.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "menus/profile/cosmetic_rules.h"
#include "menus/profile/cosmetic_tile.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CosmeticForSale, StoreDealCosmetics);

using TaskExtensions::RunAsync;

namespace {

constexpr int kDaysUntilCountdown = 2;

// The same name finds the price in the bank's catalogue and later buys the product, so the two
// cannot drift apart.
std::string ProductOf(const CosmeticObject& cosmetic)
{
	return "Cosmetic_" + ToString(cosmetic.cosmeticId);
}

bool IsOwned(const ZuvPlayer& player, CosmeticId cosmetic)
{
	return player.PlayerCosmeticManager->HasPurchasedCosmetic(cosmetic);
}

void ChooseEmotes()
{
	const auto record = std::make_shared<MainMenuData>();
	record->assigningEmotes = true;
	GoTo(MenuNames::MainMenu, record);
}

// An emote is heard only in matches that it was chosen for.
Task<> ShowBought(CosmeticId cosmetic)
{
	co_await MenuPopups::ShowRewardsPanel({{WalletKeys::kCosmetics, {{ToString(cosmetic), 1}}}}, {}, {.isIAP = true});
	// Asked only after the rewards panel has been awaited, and only for an emote.
	if (AllData::Get().allCosmeticData.GetEmoteFromId(cosmetic))
		co_await MenuPopups::Ask({.title = TextOf("Store.NewEmote"),
			.body = TextOf("Store.NewEmote.Body"),
			.right = {TextOf("Store.NewEmote.Choose"), ChooseEmotes},
			.left = {TextOf("Later"), [] {}}});
}

} // namespace

std::optional<int32_t> PriceOfCosmetic(const CosmeticObject& cosmetic, const VessaBankData& bank)
{
	const BankItem* product = bank.Find(ProductOf(cosmetic));
	if (!product || !product->forSale || !cosmetic.largeIcon.RuntimeKeyIsValid())
		return std::nullopt;
	// A cosmetic with a limited-time key needs a running offer as well, even while the bank has it
	// for sale.
	if (!cosmetic.limitedTimeKey.empty() && !IsOnOffer(cosmetic))
		return std::nullopt;
	// A product may cost something from several wallets. The first part that asks for coins gives
	// the price, and a product without such a part is not listed at all.
	for (const BankItem::Cost& part : product->costs) {
		const int32_t* coins = part.wallet == WalletKeys::kCurrencies ? part.cost.Find(WalletKeys::kDuziviRudid) : nullptr;
		if (coins)
			return *coins;
	}
	return std::nullopt;
}

void CosmeticForSale::Show(const CosmeticObject& cosmetic, int32_t cost, bool isOwned, bool isNew)
{
	Object().name = cosmetic.name;
	label->localizeKey = ToString(cosmetic.cosmeticId) + ".Name";
	ResourceLoader::LoadSpriteFromSpriteReference(cosmetic.largeIcon, picture.Get());
	ShowHeroSign(cosmetic, *heroSign);
	Store::ShowPrice(*price, cost);
	price->Object().SetActive(!isOwned);
	owned->SetActive(isOwned);
	// An owned cosmetic never counts as new, even if it was not seen in the store before.
	newPip->Object().SetActive(isNew && !isOwned);
	button->interactable = !isOwned;
}

void StoreDealCosmetics::Init(StoreDeals& deals)
{
	StoreDealItem::Init(deals);
	// When the countdown ends the shelf is filled again, which drops what is no longer on offer
	// and starts the countdown for the next offer, if there is one.
	if (endsIn)
		Listen(endsIn->onEnded, &StoreDealCosmetics::UpdateDetails);
}

void StoreDealCosmetics::UpdateDetails()
{
	RunAsync(Fill());
}

Task<> StoreDealCosmetics::Fill()
{
	const auto player = Game::PlayerWithWallets();
	const auto bank = co_await BankData::GetVessaBankData();
	// The shelf may have gone while the bank's data was awaited.
	if (!Exists() || !player)
		co_return;
	const std::vector<Entry> entries = EntriesFor(*player, *bank);
	Object().SetActive(!entries.empty());
	// Cleared only after the wait. From here to the last item nothing is awaited, so two
	// overlapping fills replace each other's items and do not mix them.
	shelf->Clear();
	for (const Entry& entry : entries) {
		auto& item = shelf->Add<CosmeticForSale>();
		item.Show(*entry.cosmetic, entry.price, entry.isOwned, IsNew(entry.cosmetic->cosmeticId));
		// A shelf that is filled but not running has not been looked at, so its items stay unseen.
		if (IsRunning())
			player->Data().seenStoreCosmetics.SetCosmeticSeen(entry.cosmetic->cosmeticId);
		// The entry is captured by value, because the vector is gone by the time of the click.
		Listen(item.button->onClick, [this, entry] { Buy(*entry.cosmetic, entry.price); });
	}
	player->Save();

	const auto offers = SkuSettings::GetActiveEvents<LimitedTimeStoreItems>();
	// Counts down to the offer that ends first. With offers ending in 3 and 5 days it shows 3, and
	// the refill at its end moves on to the other.
	if (endsIn && !offers.empty())
		endsIn->Start((*std::ranges::min_element(offers, {}, [](const auto& offer) { return offer->endDate; }))->endDate,
			[](TimeSpan left) {
				return ZuvTimeUtil::GetDisplayTimeRemaining(left, kDaysUntilCountdown, ZuvTimeUtil::TimerDisplayType::Ends);
			});
}

std::vector<StoreDealCosmetics::Entry> StoreDealCosmetics::EntriesFor(const ZuvPlayer& player, const VessaBankData& bank) const
{
	std::vector<Entry> entries;
	for (const CosmeticObject* cosmetic : AllData::Get().allCosmeticData.allCosmetics) {
		const std::optional<int32_t> price = BelongsHere(*cosmetic) ? PriceOfCosmetic(*cosmetic, bank) : std::nullopt;
		if (price)
			entries.push_back({.cosmetic = cosmetic, .price = *price, .isOwned = IsOwned(player, cosmetic->cosmeticId)});
	}
	// Puts what can still be bought in front and keeps the order within both groups. If A and C
	// are owned, A B C D becomes B D A C.
	std::ranges::stable_partition(entries, [](const Entry& entry) { return !entry.isOwned; });
	return entries;
}

bool StoreDealCosmetics::BelongsHere(const CosmeticObject& cosmetic) const
{
	// A limited-time cosmetic goes only to the shelf with an empty kind, whatever its own kind is,
	// so it is not listed twice.
	if (!cosmetic.limitedTimeKey.empty())
		return sells.empty();
	return Kinds::NameOf(cosmetic) == sells;
}

// On the very first visit all would be.
bool StoreDealCosmetics::IsNew(CosmeticId cosmetic) const
{
	const SeenStoreCosmeticsData& seenBefore = storeDeals->seenBefore;
	return seenBefore.HasSeenAny() && !seenBefore.HasSeenCosmetic(cosmetic);
}

void StoreDealCosmetics::Buy(const CosmeticObject& cosmetic, int32_t price)
{
	Audio::PlayClick();
	if (!Store::CanPay(price))
		return;
	const Store& store = *storeDeals->store;
	const CosmeticId id = cosmetic.cosmeticId;
	// Preview and description belong to the store and serve every section, so they are set anew
	// for each purchase before the popup is set up.
	ResourceLoader::LoadSpriteFromSpriteReference(cosmetic.largeIcon, store.purchasePreview.Get());
	std::string description = TextOf(ToString(id) + ".Description");
	if (const HeroData* hero = OnlyHeroOf(cosmetic))
		description += "\n" + LocalizationManager::Instance().Format("Cosmetic.OnlyFor", TextOf(hero->heroArtData->heroName));
	store.purchaseDescription->SetText(std::move(description));
	store.purchaseItemPopup->SetupPurchase(ToString(id) + ".Name", ProductOf(cosmetic),
		{{AllData::Get().allCurrencyData.GetDuziviRudid(), price}},
		{[id](const ZuvPlayer& player) { return IsOwned(player, id); }, 0},
		{.OnSuccess = [this, id] { OnBought(id); },
			.OnFailed = [this] { OnTried(); },
			.OnCancelled = [this] { storeDeals->store->ShowBalances(); }});
	store.ShowBalances();
}

void StoreDealCosmetics::OnBought(CosmeticId cosmetic)
{
	// Not awaited, so the shelf is updated while the reward is still on show.
	RunAsync(ShowBought(cosmetic), TaskExceptionHandling::Throw);
	OnTried();
}

// The price or what the player has may be another now.
void StoreDealCosmetics::OnTried()
{
	storeDeals->store->ShowBalances();
	storeDeals->UpdateStore();
}
