/*
 * Leads the player through a purchase with the game's currencies, from the question to the
 * outcome. SetupPurchase turns the costs into an order and stores it in a callback, together with
 * the outcomes. ConfirmClicked runs that callback under the busy cover, and PurchaseResult tells
 * of a failure. Both confirming and cancelling finish in End, which takes the question down before
 * it runs the chosen outcome.
 */
#include "menus/rewards/purchase_popups.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "data/wallet_keys.h"
#include "menus/common/top_bar.h"
#include "menus/framework/menu_popups.h"
#include "settings/error_texts.h"
#include "user/game.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

REGISTER_KINDS(PurchaseResult, PurchaseItemPopup);

namespace {

void RequireText(std::string_view name, std::string_view value)
{
	if (value.find_first_not_of(" \t\r\n") == value.npos)
		throw std::invalid_argument(fmt::format("'{}' cannot be null or whitespace.", name));
}

// Costs of 300 in one currency and 50 universal tokens give a price of 350, 50 tokens and a single
// part of 350, as the tokens are added to the first part. A cost of 50 tokens alone gives a price
// of 50 and no parts.
ProductOrder OrderFor(std::string productId, const std::vector<CraftingCost>& costs)
{
	ProductOrder order = {.productId = std::move(productId)};
	for (const CraftingCost& cost : costs) {
		order.price += cost.cost;
		if (cost.currency->name == WalletKeys::kUniversalToken)
			order.universalTokens += cost.cost;
		else
			order.parts.push_back(cost);
	}

	// Without another currency they are the price itself.
	if (!order.parts.empty())
		order.parts.front().cost += order.universalTokens;
	return order;
}

} // namespace

void PurchaseResult::OnCreate()
{
	Listen(confirm->onClick, &PurchaseResult::ConfirmClicked);
	if (confirmBG)
		Listen(confirmBG->onClick, &PurchaseResult::ConfirmClicked);
}

void PurchaseResult::SetupResult(std::string localizedTitleText, std::string localizedDescriptionText)
{
	title->SetText(std::move(localizedTitleText));
	if (description)
		description->SetText(std::move(localizedDescriptionText));
	Audio::Play("UIWooshShort");
	Object().SetActive(true);
}

void PurchaseResult::ShowFailure(VessaPurchaseFailedReason reason)
{
	SetupResult(TextOf("StorePurchaseFailed"), TextOf(ExceptionExtension::TextKeyOf(ToString(reason))));
}

void PurchaseResult::ShowFailure(std::exception_ptr failure)
{
	// The result popup stays hidden in this case, so its closed callback is not run.
	if (ExceptionExtension::IsInvalidSession(failure))
		return TaskExtensions::RunAsync(MenuPopups::ShowLoggedOutPopup());
	SetupResult(TextOf("DEZ.Error"), ExceptionExtension::GetLocalizedErrorMessage(failure));
}

void PurchaseResult::ConfirmClicked()
{
	Audio::PlayClick();
	Object().SetActive(false);
	// Runs after the popup is hidden, so the callback may show it again.
	if (closed)
		closed();
}

void PurchaseItemPopup::OnCreate()
{
	Listen(confirm->onClick, [this] { TaskExtensions::RunAsync(ConfirmClicked(), TaskExceptionHandling::Throw); });
	Listen(cancel->onClick, &PurchaseItemPopup::CancelClicked);
	Listen(backgroundButton->onClick, &PurchaseItemPopup::CancelClicked);
}

void PurchaseItemPopup::SetupPurchase(const std::string& titleText, std::string productId,
	const std::vector<CraftingCost>& purchasingCosts, ArrivalCheck hasArrived, Outcomes newOutcomes)
{
	// The checks come before any change, so a call that throws leaves the earlier purchase and the
	// screen as they were.
	RequireText("titleText", titleText);
	RequireText("productId", productId);
	const ProductOrder order = OrderFor(std::move(productId), purchasingCosts);
	// The price is the sum of all costs, so an empty list fails here as well.
	if (order.price <= 0)
		throw std::logic_error("Purchasing requires at least one currency cost!");

	buy = [order, hasArrived](ZuvPlayer& player) { return player.Buy(order, hasArrived); };
	outcomes = std::move(newOutcomes);
	title->SetText(TextOf(titleText));
	ShowCosts(purchasingCosts);
	question->SetActive(true);
}

void PurchaseItemPopup::ShowCosts(const std::vector<CraftingCost>& costs)
{
	std::vector<const CurrencyObject*> currencies;
	// Emptied first, since the popup is used again and would otherwise keep the rows of the last
	// purchase.
	costDisplayContainer->Clear();
	for (const auto& [currency, cost] : costs) {
		costDisplayContainer->Add<Price>().Show(*currency, cost);
		currencies.push_back(currency);
	}
	if (TopBar* topBar = TopBar::Instance())
		topBar->SetCurrency(currencies, TopBar::MoveToStore::Yes);
}

Task<> PurchaseItemPopup::ConfirmClicked()
{
	const auto player = Game::Player();
	// While the scope is held, a second confirmation gets an empty one and stops, and
	// CancelClicked refuses too.
	const BusyFlag::Scope scope = processing->Begin();
	if (!scope || !player)
		co_return;

	// Tokens that were converted are spent on the item even when the player has left meanwhile.
	Audio::PlayClick();
	const VessaPurchaseResult result = co_await buy(*player);
	// Without the popup there is no one to tell, and neither the failure popup nor an outcome
	// follows.
	if (!Exists())
		co_return;
	if (!result.success)
		purchaseFailed->ShowFailure(result.purchaseFailedReason);
	End(result.success ? outcomes.OnSuccess : outcomes.OnFailed);
}

void PurchaseItemPopup::CancelClicked()
{
	if (IsProcessingPurchase())
		return;
	Audio::PlayClick();
	End(outcomes.OnCancelled);
}

// The outcome is a copy, since it may set up the next purchase.
void PurchaseItemPopup::End(std::function<void()> outcome)
{
	// The top bar and the question are cleared before the outcome runs. The other way round, they
	// would wipe out a purchase that the outcome has just set up.
	if (TopBar* topBar = TopBar::Instance())
		topBar->ClearCurrency();
	question->SetActive(false);
	if (outcome)
		outcome();
}
