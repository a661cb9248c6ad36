/*
 * Shows one tile for each kind of card pack and keeps the counts in step with the player's wallet.
 * CardPacks::Init builds the tiles and hands them the callback that opens a pack. Each tile then
 * reads its own count from the currency manager by product name. Any change of balance makes all
 * tiles read their counts again.
 */
#include "menus/collection/card_packs_tab.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/rewards/card_packs.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CardPackOpenButton, CardPacks);

using User::PlayerCurrencyManager;

void CardPackOpenButton::Init(std::string newProductName, std::function<void(std::string cardPackId)> TryOpenPack)
{
	productName = std::move(newProductName);
	if (const CurrencyObject* pack = AllCurrencyData::GetCurrencyWithName(productName)) {
		packName->SetText(TextOf(pack->title));
		for (const Ref<Image>& card : cards)
			ResourceLoader::LoadSpriteFromSpriteReference(pack->icon, card);
	}
	// Both buttons do the same. The callback is copied into each listener, because the listeners
	// outlive this call.
	for (const Ref<Button>& button : {openPackButton, pile})
		Listen(button->onClick, [this, TryOpenPack] { TryOpenPack(productName); });
	UpdateState();
}

void CardPackOpenButton::UpdateState()
{
	const auto player = Game::PlayerWithWallets();
	const int packs = player ? player->PlayerCurrencyManager->GetCurrency(productName) : 0;
	packCount->SetText("x" + LocalizationManager::Instance().FormatInt(packs));
	// Place 0 is the empty place, shown only at a count of zero. With 2 packs, places 1 and 2 show
	// while 0 and 3 stay hidden.
	for (int place = 0; place < std::ssize(cards); ++place)
		cards[place]->Object().SetActive(place == 0 ? packs == 0 : packs >= place);
	openPackButton->Object().SetActive(packs > 0);
	pile->interactable = packs > 0;
}

void CardPacks::OnCreate()
{
	Messaging<PlayerCurrencyManager::CurrencyBalanceChanged>::Register(
		{this, [this](const std::string&, int32_t, int32_t) { UpdateCardPacks(); }});
}

void CardPacks::Init(std::function<void(std::string cardPackId)> TryOpenPack)
{
	ShowOdds();
	cardPackParent->Clear();
	// The list refers to the tiles just cleared, so the two are emptied together. Otherwise a
	// second Init would leave old tiles to be updated.
	activeCardPacks.clear();
	for (const std::string& kind : CardPackKinds()) {
		auto& tile = cardPackParent->Add<CardPackOpenButton>();
		tile.Object().name = kind;
		tile.Init(kind, TryOpenPack);
		activeCardPacks.emplace_back(tile);
	}
}

void CardPacks::ShowOdds()
{
	const Sku& settings = SkuSettings::Current();
	// Three chances are required because the last two are read by index below. If anything is
	// missing, the line of odds is hidden.
	const bool areKnown = settings.CardPacks && settings.DailyStore && settings.DailyStore->RareChances.size() == 3;
	odds->Object().SetActive(areKnown);
	if (!areKnown)
		return;
	const auto count = [&](Orvel::ZuvCardRarity rarity) {
		const int32_t* cards = settings.CardPacks->CardPackContents.Find(rarity);
		// A rarity with no entry counts as zero cards.
		return cards ? *cards : 0;
	};
	const std::vector<int32_t>& chances = settings.DailyStore->RareChances;
	odds->SetText(LocalizationManager::Instance().Format("Collection.PackOdds", count(Orvel::ZuvCardRarity::Common),
		count(Orvel::ZuvCardRarity::UnCommon), count(Orvel::ZuvCardRarity::Rare), chances[1], chances[2]));
}

void CardPacks::UpdateCardPacks()
{
	for (const Ref<CardPackOpenButton>& tile : activeCardPacks)
		tile->UpdateState();
}
