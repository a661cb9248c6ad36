/*
 * Lists the gifts and codes that wait in the player's inbox, and redeems codes, whether typed in
 * or taken from there. Each way of claiming ends in Redeem, which turns a failed request into a
 * result with a localized text. ClaimManyCodes adds the bookkeeping in the save, the wallet
 * refresh and the event, and ClaimCode puts a one-at-a-time guard around that. The methods that
 * wait on requests may outlast a log-out, so they check for a deactivated player before they touch
 * the session or raise results.
 */
#include "user/progress/gift_manager.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/records/text_source.h"
#include "settings/error_texts.h"
#include "user/request_handler.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace User {
namespace {

using ClaimResult = PlayerGiftManager::ClaimResult;

constexpr const char* kInboxChannel = "inbox";
// These keys are named because they are used in more than one place. ClaimResult::FromError
// recognizes a used or an expired code by the text of the same key that the table below yields.
constexpr const char* kRetryKey = "CodeErrorRetry";
constexpr const char* kUsedKey = "CodeErrorUsed";
constexpr const char* kExpiredKey = "CodeErrorExpired";

const OrderedMap<std::string_view, const char*> kTextKeysOfErrors = {
	{"ERR_GIFTING_ALREADYCONSUMED", kUsedKey},
	{"ERR_GIFTING_NOTVALID", "CodeErrorNotValid"},
	{"ERR_GIFTING_WRONGAPP", "CodeErrorApp"},
	{"ERR_GIFTING_TOOSOON", "CodeErrorSoon"},
	{"ERR_GIFTING_RETRY", kRetryKey},
	{"ERR_GIFTING_MISSINGPROVIDER", "CodeErrorProvider"},
	{"ERR_GIFTING_WRONGPLATFORM", "CodeErrorPlatform"},
	{"ERR_GIFTING_EXPIRED", kExpiredKey},
};

std::string Text(std::string_view key)
{
	return ILocProvider::Active().GetText(key);
}

std::string TextOfFailure(std::exception_ptr failure)
{
	// Rethrowing lets the catch clauses sort the failure by type. The general clause has to stay
	// last, or it would take the refusals and timeouts too.
	try {
		std::rethrow_exception(failure);
	} catch (const Vessa::InvalidRequestException& refusal) {
		return PlayerGiftManager::GetErrorLocKey(refusal);
	} catch (const TimeoutException&) {
		return Text(kRetryKey);
	} catch (const std::exception&) {
		return ExceptionExtension::GetLocalizedErrorMessage(failure);
	}
}

// Logs a payload that is no such model.
template <class Model>
std::optional<Model> ReadPayload(const Vessa::PubSubMessageModel& message, std::string_view modelName)
{
	try {
		// A payload that parses to no model leaves the optional empty. Then value() throws, and
		// the case ends in the same handler as malformed JSON.
		return Vessa::JsonValue::Parse(message.Payload.value_or("")).As<std::optional<Model>>().value();
	} catch (const std::exception&) {
		QMDebug::LogErrorFormat(" - [ERROR] failed deserializing {}", modelName);
		return std::nullopt;
	}
}

// The code was redeemed whether or not its rewards can be listed.
Orvel::RewardTable RewardsIn(const Vessa::PubSubMessageModel& message)
{
	// Rewards() throws on a duplicate wallet or item, and that too ends here as an empty table,
	// not as a failed claim.
	try {
		return Vessa::JsonValue::Parse(message.Payload.value_or("")).As<GiftPackModel>().Rewards();
	} catch (const std::exception&) {
		return {};
	}
}

} // namespace

Orvel::RewardTable GiftPackModel::Rewards() const
{
	Orvel::RewardTable rewards;
	for (const auto& [wallet, gifts] : multiCurrencies) {
		// Duplicates are refused, not added up: a wallet listed twice, with 5 and 3 of an item,
		// throws and yields neither 8 nor 3.
		if (rewards.contains(wallet))
			throw std::invalid_argument("A gift names the wallet '" + wallet + "' twice");
		Orvel::ItemCounts& items = rewards[wallet];
		for (const auto& [item, count] : gifts) {
			if (items.contains(item))
				throw std::invalid_argument("A gift names the item '" + item + "' twice");
			items[item] = count;
		}
	}
	return rewards;
}

ClaimResult ClaimResult::FromError(std::string localizedErrorMessage)
{
	// Both comparisons must run before the text is moved into the result. The text must not be
	// empty, since IsSuccess() takes an empty one for success.
	const bool isExpired = localizedErrorMessage == Text(kExpiredKey);
	const bool isUsed = localizedErrorMessage == Text(kUsedKey);
	return {.LocalizedErrorMessage = std::move(localizedErrorMessage), .IsExpired = isExpired, .WasRedeemedBefore = isUsed};
}

std::string PlayerGiftManager::GetErrorLocKey(const Vessa::InvalidRequestException& invalidRequestException)
{
	// A type outside the table still reaches the user: the general text, a blank line, then the
	// raw type.
	if (const auto* key = kTextKeysOfErrors.Find(invalidRequestException.type))
		return Text(*key);
	return Text("InvalidRequestException") + "\n\n" + invalidRequestException.type;
}

Task<bool> PlayerGiftManager::CheckAndRecieve()
{
	// Holds the player, and with it this manager, alive until the reply has been handled. Without
	// an account the answer is false as well.
	const auto owner = player.Shared();
	const auto account = player.GetVessaAccount();
	if (!account)
		co_return false;

	const auto response = co_await VessaRequestHandler::Request(account->pubSub_Read.Call(kInboxChannel, 0));
	if (!response.success)
		co_return false;
	OnGiftReceived(response.result);
	co_return true;
}

void PlayerGiftManager::OnGiftReceived(const Vessa::PubSubChannelModel& response)
{
	if (response.messages.empty())
		return;

	allExternalGifts.clear();
	allCodes.clear();
	for (const Vessa::PubSubMessageModel& message : response.messages)
		List(message);
	// The event gets a copy, so a handler that has the inbox read again does not lose its argument
	// when the map is cleared. An inbox with codes alone raises nothing.
	if (!allExternalGifts.empty())
		onGiftReceived(GiftPackModel(std::prev(allExternalGifts.end())->second));
}

void PlayerGiftManager::List(const Vessa::PubSubMessageModel& message)
{
	if (message.type == GiftPackModel::kMessageType) {
		if (const auto gift = ReadPayload<GiftPackModel>(message, "GiftPackModel"))
			allExternalGifts[message.id] = *gift;
	} else if (message.type == CodeModel::kMessageType) {
		if (auto code = ReadPayload<CodeModel>(message, "CodeModel")) {
			// The time is not among the payload's fields, so it has to come from the message
			// around it.
			code->createdTime = message.createdAt;

			// Such services list no code that was redeemed.
			if (player.PlayerAdventureManager->TellsWhatWasPaid())
				player.Data().claimedInboxItems.erase(code->code);
			allCodes[message.id] = *code;
		}
	} else {
		QMDebug::LogErrorFormat("{} - [ERROR] Unhandled type recieved. Type = {}", message.Payload.value_or(""), message.type);
	}
}

void PlayerGiftManager::RemoveGift(std::string id)
{
	if (const auto account = player.GetVessaAccount())
		account->pubSub_Remove.Call(id).IgnoreFailure();

	// The inbox is keyed by message id, but the save by code, so the code must be looked up while
	// it is still listed. The pointer leads into allCodes, which is why the erase comes last.
	const CodeModel* code = allCodes.Find(id);
	if (code && player.Data().claimedInboxItems.erase(code->code))
		player.SaveAndSync();
	allCodes.erase(id);
}

void PlayerGiftManager::SetClaimInProgress(bool inProgress)
{
	// Set before the event, so that a handler which asks IsClaimInProgress() gets the new state.
	isClaimInProgress = inProgress;
	claimingCode(inProgress);
}

Task<ClaimResult> PlayerGiftManager::ClaimCode(std::string input, FromInbox fromInbox)
{
	if (isClaimInProgress)
		co_return ClaimResult::FromError(Text(kRetryKey));

	const auto owner = player.Shared();
	// Raised before the first wait, so a second call made during the claim already meets the guard
	// above.
	SetClaimInProgress(true);
	const Task<ClaimResult> claim = ClaimManyCodes(input, fromInbox);
	co_await WhenAny({claim});
	SetClaimInProgress(false);
	// The outcome is taken only after the flag is lowered. A failure that surfaces here can
	// therefore not block later claims.
	co_return claim.Result();
}

Task<ClaimResult> PlayerGiftManager::ClaimManyCodes(std::string input, FromInbox fromInbox)
{
	const auto owner = player.Shared();
	const auto [result, claimedCode] = co_await Redeem(input);
	// A code used before counts as redeemed, because a lost reply may have paid it: wallets are
	// refreshed, though the result stays an error. An expired inbox code is only remembered as
	// used up. After a retry error neither happens.
	const bool isRedeemed = result.IsSuccess() || result.WasRedeemedBefore;
	const bool isUsedUp = isRedeemed || result.IsExpired;
	if (fromInbox == FromInbox::Yes && isUsedUp && player.Data().claimedInboxItems.insert(input))
		player.SaveAndSync();

	if (isRedeemed && !player.IsDeactivated())
		co_await player.RefreshWalletCaches();
	// Comes after the refresh, so listeners find the wallets already reloaded. The player is
	// checked again because that refresh was another wait.
	if (!player.IsDeactivated())
		claimResults(result, result.IsSuccess() ? RewardsIn(claimedCode) : Orvel::RewardTable(), input);
	co_return result;
}

Task<ClaimResult> PlayerGiftManager::ClaimCodeAndResult(std::string giftCode)
{
	co_return (co_await Redeem(giftCode)).result;
}

Task<PlayerGiftManager::Redemption> PlayerGiftManager::Redeem(std::string giftCode)
{
	const auto account = player.GetVessaAccount();
	if (!account)
		co_return {.result = ClaimResult::FromError(Text("LoginRequiredBody"))};
	if (giftCode.empty())
		co_return {.result = ClaimResult::FromError(Text("CodeError"))};

	try {
		co_return {
			.result = ClaimResult::Successful(), .claimedCode = co_await account->support_GiftCodeRedeem.Call(giftCode, false)};
	} catch (const std::exception&) {
		// C++ allows no co_await inside a handler, so the answer to an invalid session is started
		// here and left to run by itself.
		if (ExceptionExtension::IsInvalidSession(std::current_exception()) && !player.IsDeactivated())
			TaskExtensions::RunAsync(VessaRequestHandler::OnInvalidSession());
		QMDebug::LogError("Failed claiming code! " + GetTypeAndMessage(std::current_exception()));

		// The reply may be all that was lost.
		player.IsPendingWallets = true;
		co_return {.result = ClaimResult::FromError(TextOfFailure(std::current_exception()))};
	}
}

} // namespace User
