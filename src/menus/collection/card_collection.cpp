#include "menus/collection/card_collection.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "menus/collection/card_crafting.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "menus/rewards/card_packs.h"

using TaskExtensions::RunAsync;

void CardCollection::OnCreate()
{
	Menu::OnCreate();
	for (size_t index = 0; index < tabs.size(); ++index) {
		Listen(tabs[index].toggle->onValueChanged, [this, tab = CardCollectionTab(index)](bool isOn) {
			if (!isOn)
				return;
			Audio::PlayClick();
			ShowTab(tab);
		});
	}
}

Task<> CardCollection::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	record = std::dynamic_pointer_cast<const CardCollectionMenuData>(openData);
	if (!record)
		record = std::make_shared<CardCollectionMenuData>();
	cardsCraftingCostsTask = BankData::GetCardCraftingCosts();
	cardInfo->Init(*this);
	heroController->Init(*this);
	cardPackController->Init(
		[this](std::string pack) { RunAsync(OpenCardPack(std::move(pack), processing), TaskExceptionHandling::LogError); });
	RunAsync(cardController->DisplayCollection(*this, *cardsCraftingCostsTask), TaskExceptionHandling::Throw);
	SetCurrencies({});
	Audio::PlayMusic("MusicCollectionMenu");
	ShowTab(record->selectedTab);
}

bool CardCollection::HasCustomEscKey()
{
	if (processing->IsBusy() || purchaseFailed->TryClose())
		return true;
	if (!cardInfo->Object().IsActive())
		return heroController->TryEscape();
	CloseCardInfo();
	return true;
}

void CardCollection::ShowTab(CardCollectionTab tab)
{
	record->selectedTab = tab;
	for (size_t index = 0; index < tabs.size(); ++index) {
		tabs[index].panel->SetActive(CardCollectionTab(index) == tab);
		tabs[index].toggle->SetIsOnWithoutNotify(CardCollectionTab(index) == tab);
	}
}

void CardCollection::CardClicked(const CardData& card, Mute mute)
{
	record->showCardId = card.DataId;
	cardInfo->Object().SetActive(true);
	const bool hasCosts = cardsCraftingCostsTask->Succeeded();
	std::vector<CraftingCost> costs;
	if (hasCosts) {
		const Collection::CraftingCosts& all = cardsCraftingCostsTask->Result();
		if (const auto found = all.find(card.DataId); found != all.end())
			costs = found->second;
	}
	RunAsync(cardInfo->SetCard(card, std::move(costs)), TaskExceptionHandling::LogError);
	if (mute == Mute::No)
		Audio::Play("CardSelect");
}

void CardCollection::CloseCardInfo()
{
	record->showCardId.reset();
	cardInfo->Object().SetActive(false);
	SetCurrencies({});
	Audio::Play("CardSelect");
}

Task<> CardCollection::CraftCard(const CardCraftingInfo& info)
{
	return ::CraftCard(info, processing, purchaseFailed);
}

void CardCollection::SetCurrencies(const std::vector<const CurrencyObject*>& currencies)
{
	const auto& all = AllData::Get().allCurrencyData;
	topBar->SetCurrency(
		currencies.empty() ? std::vector{all.GetDuziviRudid(), all.GetUniversalToken()} : currencies, TopBar::MoveToStore::Yes);
}

void CardCollection::ShowStore(StoreTab tab)
{
	Audio::PlayClick();
	GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(tab), Cover::Yes);
}

void CardCollection::GoToTutorial()
{
	Audio::PlayClick();
	GoTo(MenuNames::TutorialCampaign);
}

REGISTER_KINDS(CardCollection);
