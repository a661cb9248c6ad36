/*
 * Buys and claims products at the bank and keeps the wallet copies in step with its replies. Buy
 * reads the wallets, lets ConvertAndPurchase fill up missing currencies, and looks at the wallets
 * again after a failure. Each request passes through TryPurchaseProduct, which sends one at a
 * time. Failures go to FollowUp, which turns the exception into a reason and marks the wallets as
 * pending. Feats take the same way, with a flag in the save for those that have to be tried again.
 */
#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "data/wallet_keys.h"
#include "settings/remote/bank_data.h"
#include "user/request_handler.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/reward_group.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"
#include "vessa/api.h"

namespace {

using Reason = VessaPurchaseFailedReason;

Reason ReasonForCode(const std::string& code)
{
	static const OrderedMap<std::string, Reason> kReasons = {
		{"ERR_BANK_PURCHASE_TOO_SOON", Reason::PurchaseTooSoon},
		{"ERR_BANK_PURCHASE_ITEM_NOT_FOUND", Reason::PurchaseItemNotFound},
		{"ERR_REQUEST_PARAMETER_MISSING", Reason::RequestParameterMissing},
		{"ERR_NOT_LOGGED_IN", Reason::NotLoggedIn},
		{"ERR_BANK_APP_INVALID_PIP", Reason::AppInvalidPip},
		{"ERR_BANK_APP_INVALID_QUANTITY", Reason::AppInvalidQuantity},
		{"ERR_BANK_APP_INVALID_POP", Reason::AppInvalidPop},
		{"ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT", Reason::AppMaximumPurchaseLimit},
		{"ERR_BANK_PURCHASE_MISSING_IAP", Reason::PurchaseMissingIAP},
	};
	// A code that is not listed becomes UnknownError; the log still has its text.
	const Reason* reason = kReasons.Find(code);
	return reason ? *reason : Reason::UnknownError;
}

// Also logs the failure.
Reason ReasonForFailure(std::exception_ptr failure, const std::string& productID)
{
	const auto logged = [&](Reason reason, const std::string& detail = {}) {
		QMDebug::LogErrorFormat("Error purchasing product '{}'! {}{}", productID, detail, GetTypeAndMessage(failure));
		return reason;
	};
	// Thrown again to be sorted by type. Handlers are tried from the top, so the general
	// InternetException stands below the narrower ones.
	try {
		std::rethrow_exception(failure);
	} catch (const Vessa::ApiDisabledException&) {
		return logged(Reason::ApiDisabledException);
	} catch (const Vessa::ApiUnavailableException&) {
		return logged(Reason::ApiUnavailableException);
	} catch (const Vessa::NetworkException&) {
		return logged(Reason::NetworkException);
	} catch (const Vessa::InvalidSessionException&) {
		return logged(Reason::InvalidSessionException);
	} catch (const Vessa::InvalidRequestException& refusal) {
		return logged(ReasonForCode(refusal.type), refusal.type + " | ");
	} catch (const Vessa::InvalidResponseException&) {
		return logged(Reason::InvalidResponseException);
	} catch (const Vessa::InternetException&) {
		return logged(Reason::InternetException);
	} catch (...) {
		return logged(Reason::UnknownError);
	}
}

void GainCurrencyAnalytics(const std::string& productId, const Vessa::Wallets& rewards)
{
	for (const auto& [wallet, items] : rewards) {
		// Wallets count in 64 bits and the event takes an int, so a count too large for it is cut
		// to the limit instead of wrapping around.
		for (const auto& [item, count] : items)
			AnalyticsManager::GainCurrency(productId, item, wallet, Saturate<int>(count));
	}
}

} // namespace

Task<VessaPurchaseResult> ZuvPlayer::TryPurchaseProduct(
	std::string productID, int quantity, Vessa::MaybeText referenceCode, std::optional<int64_t> price)
{
	// A loop, because several callers may wake when one request ends: the first takes the turn,
	// and the others have to wait again. WhenAny keeps a failure of that earlier request from
	// being thrown here.
	while (!bankItemPurchaseTask.IsDone())
		co_await WhenAny({bankItemPurchaseTask});
	const Task<PurchaseReply> request = TrySendVessaBankItemPurchaseRequest(productID, quantity, std::move(referenceCode), price);
	// Stored before the next wait, so that a caller who comes meanwhile finds the request and
	// queues behind it.
	bankItemPurchaseTask = request;
	const auto [reason, response] = co_await request;
	// FollowUp has already logged this failure and marked the wallets.
	if (!response)
		co_return {.purchaseFailedReason = reason};

	VessaPurchaseResult result = {.success = response->success};
	if (result.success)
		result.rewards = response->GetMergedWalletRewards();
	else
		result.purchaseFailedReason = Reason::NotEnoughFunds;

	// The bank has acted, and whatever goes wrong from here on must not hide that from the caller.
	try {
		// A refusal brings balances too, and they are taken over before anything else can fail.
		UpdateWalletCaches(response->newBalances);
		if (!result.success) {
			QMDebug::LogErrorFormat("Purchase failed! Not enough currency to buy '{}'?", productID);
		} else if (!IsDeactivated()) {
			// Runs on its own, since the buyer need not wait for analytics. For a player who was
			// unloaded meanwhile, nothing is reported.
			TaskExtensions::RunAsync(SpendCurrencyAnalytics(productID, quantity));
			GainCurrencyAnalytics(productID, result.rewards);
			result.sharedRewards = co_await GetSharedRewards(productID, result.rewards);
		}
	} catch (...) {
		QMDebug::LogErrorFormat("Error after purchasing product '{}'! {}", productID, FullTextOf(std::current_exception()));
	}
	co_return result;
}

Task<VessaPurchaseResult> ZuvPlayer::Buy(ProductOrder order, ArrivalCheck hasArrived)
{
	// As often as the purchase itself.
	const Task<> reading = MakeUpForFailedReading(Vessa::WithoutReply::SendAgain);
	co_await WhenAny({reading});
	// Without fresh wallets nobody could tell whether an earlier try went through, so nothing is
	// bought.
	if (!reading.Succeeded())
		co_return {.purchaseFailedReason = co_await FollowUp(reading.Failure(), order.productId)};

	// If it is there already, an earlier request was paid and only its reply was lost. Nothing is
	// paid again.
	if (!hasArrived(*this)) {
		const VessaPurchaseResult result = co_await ConvertAndPurchase(order);
		if (result.success)
			co_return result;
		co_await RefreshWalletCaches(Vessa::WithoutReply::SendAgain);
		// Say the bank sold the product but the connection broke: the result is a failure, yet the
		// wallets now show the product, and the purchase counts as a success. Otherwise the first
		// reason is given.
		if (!hasArrived(*this))
			co_return result;
	}
	// No reply lists the rewards here, so all that the catalogue has for the product is given.
	co_return {.success = true, .rewards = co_await GetSharedRewards(order.productId, {})};
}

// Converts nothing when that takes more universal tokens than the player has been shown, or has.
Task<VessaPurchaseResult> ZuvPlayer::ConvertAndPurchase(ProductOrder order)
{
	int universalTokens = PlayerCurrencyManager->GetUniversalTokens();
	int allMissing = 0;
	std::vector<CraftingCost> conversions;
	for (const auto& [currency, cost] : order.parts) {
		if (currency->name == WalletKeys::kUniversalToken) {
			// What the order costs in universal tokens itself is set aside first, whatever the
			// order of the parts, as the check comes after the loop.
			universalTokens -= cost;
		} else if (const int missing = cost - PlayerCurrencyManager->GetCurrency(currency->name); missing > 0) {
			conversions.push_back({currency, missing});
			allMissing += missing;
		}
	}
	// With 80 tokens, a part of 50 tokens and 30 missing of another currency, 30 are left and 30
	// are needed, which passes if the order allows 30. With 70 tokens it stops before any request
	// is sent.
	if (allMissing > std::min(universalTokens, order.universalTokens))
		co_return {.purchaseFailedReason = Reason::NotEnoughFunds};

	for (const auto& [currency, missing] : conversions) {
		// The missing amount is both quantity and price, so one token pays for one unit. If a
		// later request fails, earlier conversions remain, and the next try finds less missing.
		const VessaPurchaseResult result = co_await TryPurchaseProduct("Convert_" + currency->name, missing, {}, missing);
		if (!result.success)
			co_return result;
	}
	co_return co_await TryPurchaseProduct(order.productId, 1, order.referenceCode, order.price);
}

Task<VessaPurchaseResult> ZuvPlayer::TryClaimProduct(std::string productID)
{
	const VessaPurchaseResult result = co_await TryPurchaseProduct(productID, 1);
	// The limit is reached because the reward was given before, so this counts as claimed.
	if (result.purchaseFailedReason == Reason::AppMaximumPurchaseLimit)
		co_return {.success = true, .rewards = co_await GetSharedRewards(productID, {})};
	co_return result;
}

Task<ZuvPlayer::PurchaseReply> ZuvPlayer::TrySendVessaBankItemPurchaseRequest(
	std::string productID, int quantity, Vessa::MaybeText referenceCode, std::optional<int64_t> price)
{
	// Checked once the turn has come, since the player may have been unloaded in the queue.
	if (IsDeactivated())
		co_return {.failure = Reason::NotLoggedIn};

	// C++ allows no co_await inside a catch block, so the exception is carried out of it for
	// FollowUp.
	std::exception_ptr failure;
	try {
		co_return {.response = co_await GetVessa().bank_PurchaseItem.Call(ID(), productID, quantity, referenceCode, {}, price)};
	} catch (...) {
		failure = std::current_exception();
	}
	co_return {.failure = co_await FollowUp(failure, productID)};
}

Task<Reason> ZuvPlayer::FollowUp(std::exception_ptr failure, std::string productID)
{
	const Reason reason = ReasonForFailure(failure, productID);

	// The reply may be all that was lost, and not every caller looks.
	IsPendingWallets = true;

	// So that whoever looks again sees the new price.
	if (reason == Reason::AppInvalidPip)
		co_await TaskExtensions::Await(BankData::RefreshVessaBankDataCache(), TaskExceptionHandling::LogError);

	// The end of this session is no reason to log the next player out.
	if (reason == Reason::InvalidSessionException && !IsDeactivated())
		co_await VessaRequestHandler::OnInvalidSession();
	co_return reason;
}

Task<Vessa::Wallets> ZuvPlayer::GetSharedRewards(std::string productId, Vessa::Wallets mergedRewards)
{
	Vessa::Wallets spares;
	for (const auto& [wallet, listedItems] : co_await User::RewardGroup::GetDictionaryFromProduct(productId)) {
		// Makes an entry for each listed wallet, which stays empty when nothing is missing from
		// it.
		Vessa::Wallet& missing = spares[wallet];
		for (const auto& [item, listed] : listedItems) {
			const int64_t* granted = mergedRewards[wallet].Find(item);
			// Listed 5 and granted 3 leaves 2; granted 5 or more leaves no entry.
			if (!granted || listed > *granted)
				missing[item] = listed - (granted ? *granted : 0);
		}
	}
	co_return spares;
}

Task<> ZuvPlayer::SpendCurrencyAnalytics(std::string productId, int quantity)
{
	const BankItem::Costs costs = co_await BankData::GetProductCost(productId);
	// The player may have been unloaded while the costs were read.
	if (IsDeactivated())
		co_return;
	for (const BankItem::Cost& part : costs) {
		for (const auto& [currency, unitCost] : part.cost) {
			if (unitCost <= 0)
				continue;
			// Multiplied in 64 bits before it is cut to an int: 3 times 1,000,000,000 would
			// overflow otherwise. The balance is the one after the purchase, as the caches were
			// updated before.
			AnalyticsManager::SpendCurrency(productId, currency, Saturate<int>(int64_t{quantity} * unitCost), true,
				PlayerCurrencyManager->GetCurrency(currency), quantity, unitCost);
		}
	}
}

Task<> ZuvPlayer::CheckAndAwardAddedToDeckFeat()
{
	// While one try is running, further calls get that same task instead of sending a second
	// request.
	if (changeOfPaceFeatTask.IsDone())
		changeOfPaceFeatTask =
			AwardFeat(StatType::AddACardToDeck, "ChangeOfPaceFeat", &PlayerSaveData::isPendingChangeOfPaceFeat);
	return changeOfPaceFeatTask;
}

Task<> ZuvPlayer::CheckAndAwardNoAdditivesNecessaryTask()
{
	// Has a task of its own, so the two feats do not hold each other up until their requests meet
	// in the queue.
	if (noAdditivesNecessaryTask.IsDone()) {
		noAdditivesNecessaryTask = AwardFeat(
			StatType::LBWinWithoutPotion, "NoAdditivesNecessaryFeat", &PlayerSaveData::isPendingNoAdditivesNecessaryFeat);
	}
	return noAdditivesNecessaryTask;
}

Task<> ZuvPlayer::AwardFeat(StatType proof, std::string productID, bool PlayerSaveData::* isPending)
{
	// The reply may be all that was lost, and the bank grants it only once.
	if (Data().*isPending && !co_await PlayerStatsManager->TryRefresh())
		co_return;
	const bool isGranted = PlayerStatsManager->GetCachedStat(proof) >= 1;
	// A feat that the stats already show needs no request and counts as not failed, which clears
	// the flag.
	const bool failed = !isGranted && !(co_await TryPurchaseProduct(productID, 1)).success;
	// Marks the save only when the flag changes: a second failure in a row writes nothing, a
	// success after a failure does.
	if (std::exchange(Data().*isPending, failed) != failed)
		SaveAndSync();
}
