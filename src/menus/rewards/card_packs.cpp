/*
 * Buys nothing itself but opens packs the player owns, lists the kinds on offer, and runs the
 * button that counts them. OpenCardPack repeats OpenOnePack for as long as the player asks for
 * another; each round sends a request, reports the rewards and waits for the panel. The BusyCover
 * both bars a second opening and shows whether the screen still exists.
 */
#include "menus/rewards/card_packs.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "orvel/endpoints.h"
#include "orvel/refusals.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CardPackButton);

using TaskExtensions::RunAsync;
using User::PlayerCurrencyManager;

namespace {

void ShowError(std::string body)
{
	RunAsync(MenuPopups::ShowOkPopup(TextOf("DEZ.Error"), std::move(body)));
}

void ReportRewards(const ZuvPlayer& player, const std::string& cardPackId, const Vessa::Wallets& rewards)
{
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, count] : items) {
			const int amount = Saturate<int>(count);
			AnalyticsManager::GainCurrency(cardPackId, item, item, amount);
			// Only items of the card wallet whose name is a card's id get this second event; the
			// others are counted as currency alone.
			if (const auto card = ParseEnum<CardId>(item); card && wallet == WalletKeys::kCards)
				AnalyticsManager::CardCrafted(item, "none", -1, -1, -1, player.GetCardCount(*card), cardPackId, amount);
		}
	}
}

void ShowRefusal(const std::string& error)
{
	// Running out of packs is an ordinary answer, so it gets its own text and isn't logged as an
	// error.
	if (error == Orvel::Refusals::kNoPackLeft)
		return ShowError(TextOf("NotEnoughFunds"));
	QMDebug::LogError("Failed Orvel request! Error: " + error);
	ShowError(TextOf("InvalidResponseException") + ": " + error);
}

// Nothing when the request failed, which the player has been told.
Task<std::optional<Orvel::OpenCardPackResponse>> RequestPack(ZuvPlayer& player, std::string cardPackId, Ref<Component> screen)
try {
	co_return co_await player.Collect(Orvel::CARDPACK_Open(player, cardPackId));
} catch (const std::exception& error) {
	// With the screen gone there is nobody to tell, so it ends quietly.
	if (!screen)
		co_return std::nullopt;
	QMDebug::LogErrorFormat("Failed opening card pack! {}", error.what());
	// Started without waiting, as a handler can't co_await.
	RunAsync(MenuPopups::ShowInternetErrorPopup(std::current_exception()));
	co_return std::nullopt;
}

// True when the player asks for the next.
Task<bool> OpenOnePack(std::string cardPackId, Ref<BusyCover> processing)
{
	// Held here through the wait, because RequestPack has just a reference to the player.
	const auto player = Game::Player();
	// Empty when the cover is gone or already busy, and then no request is sent. Otherwise it
	// lasts until the panel has closed, and the next round begins its own.
	const BusyFlag::Scope scope = processing ? processing->Begin() : nullptr;
	if (!player || !scope)
		co_return false;

	const auto reply = co_await RequestPack(*player, cardPackId, processing);
	if (!reply || !processing)
		co_return false;
	if (!reply->Success()) {
		ShowRefusal(reply->Error.value_or(""));
		co_return false;
	}

	ReportRewards(*player, cardPackId, *reply->Rewards);
	// Shared with the callback, which the panel may keep longer than this coroutine lives.
	const auto wantsNext = std::make_shared<bool>(false);
	co_await MenuPopups::ShowCardPackPanel(
		cardPackId, *reply->Rewards, reply->ShardedRewards.value_or(Vessa::Wallets()), [wantsNext] { *wantsNext = true; });
	co_return *wantsNext;
}

} // namespace

std::vector<std::string> CardPackKinds()
{
	std::vector<Orvel::CardPackSettings> packs;
	if (const auto& settings = SkuSettings::Current().CardPacks)
		std::ranges::copy(std::views::values(settings->Packs), std::back_inserter(packs));
	// The highest priority comes first, and equal ones keep their order. Packs of the currencies
	// A, B, A with priorities 3, 2, 1 give A, B, since a repeated currency is dropped below.
	std::ranges::stable_sort(packs, std::greater(), &Orvel::CardPackSettings::DisplayPriority);

	std::vector<std::string> kinds;
	for (const Orvel::CardPackSettings& pack : packs) {
		if (std::ranges::count(kinds, pack.CurrencyName) == 0)
			kinds.push_back(pack.CurrencyName);
	}
	return kinds;
}

Task<> OpenCardPack(std::string cardPackId, Ref<BusyCover> processing)
{
	for (bool wantsOne = true; wantsOne;)
		wantsOne = co_await OpenOnePack(cardPackId, processing);
}

void CardPackButton::OnCreate()
{
	Listen(button->onClick, &CardPackButton::OnClicked);
	Messaging<PlayerCurrencyManager::CurrencyBalanceChanged>::Register({this, &CardPackButton::RefreshCardPackCount});
	ShowTotal();
}

void CardPackButton::RefreshCardPackCount(const std::string& currencyType, int32_t currentAmount, int32_t previousAmount)
{
	// Balances of other currencies are announced here too and must not touch the pip.
	if (std::ranges::count(PlayerCurrencyManager::CurrencyNames::CardPackCurrencies, currencyType) == 0)
		return;
	ShowTotal();
	// Spending a pack takes the pip away; the total has been brought up to date before.
	if (currentAmount <= previousAmount)
		return notificationPip->Hide();

	// Gains add up: from 2 to 5 adds 3, and then from 5 to 6 adds 1. Widened before the
	// subtraction, so that it can't overflow.
	newPackCount += int64_t{currentAmount} - previousAmount;
	increaseAnimator->SetTrigger("Add");
	notificationPip->ShowCount(newPackCount);
}

// Counts the packs of all kinds together. With none, or without a player, the whole button is
// hidden.
void CardPackButton::ShowTotal()
{
	const auto player = Game::Player();
	const int32_t total = player ? player->PlayerCurrencyManager->GetTotalCardPacks() : 0;
	cardPackCountTxt->SetText(LocalizationManager::Instance().FormatInt(total));
	Object().SetActive(total > 0);
}

void CardPackButton::OnClicked()
{
	const auto data = std::make_shared<CardCollectionMenuData>();
	data->selectedTab = CardCollectionTab::CardPacks;
	GoTo(MenuNames::CardCollection, data, Cover::Yes);
}
