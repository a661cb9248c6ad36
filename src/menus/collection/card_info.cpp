/*
 * Shows one card with its owned copies, its price and its place in the open deck. SetCard fills
 * CraftingInfo and the texts, and ShowCrafting redraws the price when the base class has refreshed
 * the numbers. Craft checks the price with the bank before and after a purchase, and leaves the
 * purchase itself to the host, as the buttons do with closing and deck changes. Init has to set
 * the host before any of this.
 */
#include "menus/collection/card_info.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "ingame_ui/cards/card_builder.h"
#include "ingame_ui/cards/card_flavour.h"
#include "menus/collection/card_shelf.h"
#include "menus/collection/decks/deck_rules.h"
#include "menus/rewards/rarity_effects.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

REGISTER_KINDS(CardInfo);

namespace {

// Whoever presses again sooner has double-clicked, however slowly, and wants one copy.
constexpr TimeSpan kPauseBetweenCopies = 600ms;

} // namespace

void CardInfo::OnCreate()
{
	CardDisplay::OnCreate();
	Listen(closeCardBtn->onClick, [this] { host->CloseCardInfo(); });
	Listen(closeCardBackgroundBtn->onClick, [this] { host->CloseCardInfo(); });
	Listen(craftButton->onClick, [this] {
		// A press at 10.0 s sets the limit to 10.6 s. One at 10.4 s is dropped and does not move
		// the limit.
		if (Clock::RealTimeSpan() < nextCraft)
			return;
		nextCraft = Clock::RealTimeSpan() + kPauseBetweenCopies;
		TaskExtensions::RunAsync(Craft());
	});
	Listen(addCardBtn->onClick, [this] { host->AddCard(*Card()); });
	Listen(removeCardBtn->onClick, [this] { host->RemoveCard(*Card()); });
	Messaging<OnCardCrafted>::Register({this, [this](const CardData& crafted) { Celebrate(crafted); }});
}

Task<> CardInfo::SetCard(const CardData& card, std::vector<CraftingCost> craftingCosts)
{
	// Card() changes here, which is how an IsPriceCurrent still waiting for the former card
	// notices.
	CraftingInfo.emplace(card, std::move(craftingCosts));
	SetCardSet(card.cardSet);
	ShowHero();
	ShowFlavour();
	keywords->ShowInfo(card.GetActiveInfos(card.AllVariables(), true), card.AllVariables(), false);
	keywordScroll->ScrollToTop();
	RefreshCraftingInfo();

	// A card that is still loading finds its place gone when the next one is shown.
	cardContainer->DestroyChildren();
	co_await CardBuilder::Build({.data = &card, .takesPointer = false}, SceneObject::Create("place", cardContainer));
}

void CardInfo::SetCardSet(CardSet cardSet)
{
	const AllArtData& art = AllData::Get().allArtData;
	const auto show = [this](const char* key, const SpriteReference& icon) {
		cardSetText->SetText(TextOf(key));
		ResourceLoader::LoadSpriteFromSpriteReference(icon, cardSetIcon);
	};
	switch (cardSet) {
	case CardSet::CoreSet_2024:
		return show("ClassicSet", art.classicCardSetIcon);
	case CardSet::Ironveil:
		return show("IronveilSet", art.ironveilCardSetIcon);
	case CardSet::Shadeveil:
		return show("ShadeveilSet", art.shadeveilCardSetIcon);
	default:
		return;
	}
}

// The card itself has only the hero's sign, which a new player does not know.
void CardInfo::ShowHero()
{
	const std::string hero = Collection::GetCardHeroType(*Card());
	onlyFor->Object().SetActive(!hero.empty());
	onlyFor->SetText(LocalizationManager::Instance().Format("Cosmetic.OnlyFor", hero));
}

void CardInfo::ShowFlavour()
{
	const std::string flavour = CardFlavour::IsOnFace(*Card()) ? "" : CardFlavour::Of(*Card());
	flavourText->Object().SetActive(!flavour.empty());
	flavourText->SetText(flavour);
}

// Crafting

void CardInfo::ShowCrafting()
{
	const CardCraftingInfo& info = *CraftingInfo;
	cardsOwned->SetText(LocalizationManager::Instance().Format("CardsCrafted", info.OwnedCardCount, info.MaxAllowed));
	animator->SetBool("CardCrafted", info.OwnedCardCount > 0);
	// Exactly one of the three shows: a maxed card has no price, because Refresh leaves its
	// RequiredTokens at 0.
	craftObject->SetActive(info.IsValid());
	maxObject->SetActive(info.IsMaxed());
	noCraftObject->SetActive(!info.IsValid() && !info.IsMaxed());
	if (info.IsValid())
		ShowPrice();
	// A hidden panel must not change the currencies in the top bar, which the whole screen shares.
	if (!Object().IsActiveInHierarchy())
		return;

	// A new copy may have room in it.
	if (deckBuildingGroup->IsActive())
		DeckChanged(Game::Player()->FindDeck(host->Record().showDeckId));

	std::vector<const CurrencyObject*> currencies;
	if (info.IsValid())
		currencies = info.Currencies();
	if (info.RequiredUniversalTokens > 0)
		currencies.push_back(AllData::Get().allCurrencyData.GetUniversalToken());
	host->SetCurrencies(currencies);
}

void CardInfo::ShowPrice()
{
	const CardCraftingInfo& info = *CraftingInfo;
	// The second share includes the first: with 300 of 400 covered by the card's own tokens and 60
	// universal tokens on hand, the bars stand at 0.75 and 0.9.
	craftBar->fillAmount = info.CurrencyCraftPercent;
	universalBar->fillAmount = info.UniversalCurrencyCraftPercent;
	craftCosts->SetText(info.Progress());

	const bool affordable = info.CanAffordToCraft();
	craftButton->Object().SetActive(affordable);
	finalCosts->Object().SetActive(affordable);
	missingTokens->Object().SetActive(!affordable);
	missingTokens->SetText(LocalizationManager::Instance().Format("Collection.MissingTokens", info.MissingTokens));
	finalCosts->Clear();
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return;
	// A currency of which the player has nothing comes back as 0 and is left out.
	for (const CraftingCost& cost : GetFinalCraftingCosts(info, *player)) {
		if (cost.cost > 0)
			finalCosts->Add<Price>().Show(*cost.currency, cost.cost);
	}
}

Task<> CardInfo::Craft()
{
	// The bank's prices may have changed since the card was opened. Then the new one is shown, and nothing is bought.
	if (!co_await IsPriceCurrent())
		co_return;
	co_await host->CraftCard(*CraftingInfo);
	// The answer is not needed; the call brings the panel to the price of the next copy if that
	// has changed.
	if (Exists())
		co_await IsPriceCurrent();
}

Task<bool> CardInfo::IsPriceCurrent()
{
	const CardData& card = *Card();
	const std::vector<CraftingCost> costs = co_await BankData::GetCardCraftingCost(card.DataId);
	// During the wait the panel may have gone or moved on to another card, and these prices would
	// then land on the wrong one.
	if (!Exists() || Card() != &card)
		co_return false;
	// Order counts too: the same costs in another sequence are taken as a new price.
	const auto isSame = [](const CraftingCost& a, const CraftingCost& b) { return a.currency == b.currency && a.cost == b.cost; };
	if (std::ranges::equal(costs, CraftingInfo->CraftingCosts, isSame))
		co_return true;
	CraftingInfo->CraftingCosts = costs;
	RefreshCraftingInfo();
	co_return false;
}

void CardInfo::Celebrate(const CardData& crafted)
{
	// The message comes for any crafted card, so a panel with another card or out of view keeps
	// still.
	if (&crafted != Card() || !Object().IsActiveInHierarchy())
		return;
	ShowRarity(Object(), crafted.cardRarity);
	Audio::Play("CardPlayDefault");
	PlayRaritySweetener(crafted.cardRarity);
	animator->SetTrigger("CraftCard");
}

// The deck

void CardInfo::DeckChanged(const DeckSaveData* deck)
{
	const auto player = Game::PlayerWithWallets();
	// The group is active only if deck, player and card are all there, so its state stands in for
	// three null checks below.
	deckBuildingGroup->SetActive(deck && player && Card());
	if (!deckBuildingGroup->IsActive())
		return;
	const int* copies = deck->Cards.Find(Card()->DataId);
	cardsInDeck->SetText(fmt::format("x{}", copies ? *copies : 0));
	addCardBtn->Object().SetActive(host->IsEditingDeck());
	removeCardBtn->Object().SetActive(host->IsEditingDeck());
	removeCardBtn->interactable = copies != nullptr;
	const auto reason = DeckRules::RefusalOf(*player, *deck, *Card());
	addCardBtn->interactable = reason == DeckRules::Refusal::None;
	refusal->Object().SetActive(host->IsEditingDeck() && !addCardBtn->interactable);
	// The name of the reason is the last part of its text key, so a new Refusal needs a text of
	// its own.
	refusal->SetText(addCardBtn->interactable ? "" : TextOf("Collection.Refused." + ToString(reason)));
}
