/*
 * Pays gift codes once per account and lists the open ones in an inbox. Codes come from the
 * catalogue and from what BossRewards holds for the account. The only state stored here is two
 * kinds of claims: Redeem and RemoveFromInbox take them, and InboxOf, on which both inbox handlers
 * build, drops each message that has either.
 */
#include "local_services/bank/gifts.h"

#include "common/basics/strings.h"
#include "common/text/unicode.h"
#include "local_services/claims.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "local_services/routes.h"

namespace Local {
namespace {

constexpr const char* kInbox = "inbox";
// These two are kinds of claims, with the code as the period. They are stored, so a new name would
// open every redeemed code again.
constexpr const char* kRedeemed = "gift";
constexpr const char* kRemoved = "giftRemoved";

enum class MessageType { Gift = 2, Code = 3 };

// The last day still counts: a code whose last day is the 10th works until that day ends. Without
// one it never expires.
bool HasExpired(const Gift& gift, DateTime now)
{
	return gift.lastDay && DayOf(now) > DayOf(*gift.lastDay);
}

Json MessageOf(const std::string& code, MessageType type, const Json& payload, DateTime time)
{
	return {{"id", code}, {"type", static_cast<int>(type)}, {"createdAt", Vessa::ToMilliseconds(time.UnixTime())},
		{"messageData", {{"payload", payload.dump()}}}};
}

Json ListOf(const Wallets& rewards)
{
	Json wallets = Json::array();
	for (const auto& [wallet, items] : rewards) {
		Json amounts = Json::array();
		for (const auto& [item, amount] : items)
			amounts.push_back({{"currency", item}, {"value", amount}});
		wallets.push_back({{"name", wallet}, {"value", amounts}});
	}
	return wallets;
}

} // namespace

Gifts::Gifts(LocalServices& services)
	: database(services.database), content(services.Get<Economy>().content), bank(services.Get<Bank>()),
	  bosses(services.Get<BossRewards>())
{
	Routes& routes = *services.routes;
	routes.Add(Service::Account, "support/giftcode/redeem", [this](const Call& call) { return Redeem(call); });
	routes.Add(Service::Account, "pubsub/user/read", [this](const Call& call) { return ReadInbox(call); });
	routes.Add(Service::Account, "pubsub/user/remove", [this](const Call& call) { return RemoveFromInbox(call); });
}

Json Gifts::Redeem(const Call& call)
{
	// "ab-cd" becomes "ABCD", and the claim is kept under that form. InboxOf asks by the gift's
	// own code, so one listed in another form would stay there after it was redeemed.
	const std::string code = Unicode::ToUpper(Strings::Replace(call.Text("giftCode"), "-", ""));
	// Each try is charged first and refunded once the code proves known, so only wrong codes
	// count.
	wrongCodes.Spend(call.account);
	const Gift* gift = content.gifts.Find(code);
	const std::vector<BossRewards::Gift> left = gift ? std::vector<BossRewards::Gift>() : bosses.GiftsFor(call.account, call.now);
	const auto found = std::ranges::find(left, code, &BossRewards::Gift::code);
	// Tells a redeemed code that is no longer listed from a wrong one. Take then refuses it before
	// the end iterator in found could be read.
	const bool isRedeemed = Claims::IsTaken(database, call.account, kRedeemed, code);
	if (!gift && found == left.end() && !isRedeemed)
		throw Refusal("ERR_GIFTING_NOTVALID");
	wrongCodes.Refund(call.account);

	if (!Claims::Take(database, call.account, kRedeemed, code))
		throw Refusal("ERR_GIFTING_ALREADYCONSUMED");
	// Coming after Take, this reports a used code as consumed even when it has expired. The
	// refusal undoes the new claim.
	if (gift && HasExpired(*gift, call.now))
		throw Refusal("ERR_GIFTING_EXPIRED");

	AccountWallets wallets = bank.WalletsOf(call.account);
	const Granted granted = gift ? bank.Grant(wallets, gift->rewards) : bosses.Pay(wallets, *found);
	const Json payload = {{"multiCurrencies", ListOf(granted.rewards)}, {"message", gift ? gift->message : found->message}};
	return {{"redeemMessage", MessageOf(code, MessageType::Gift, payload, call.now)}};
}

Json Gifts::ReadInbox(const Call& call) const
{
	const std::string channel = call.Text("channel");
	Json messages = Json::array();
	if (channel == kInbox) {
		for (const auto& [code, text, arrival] : InboxOf(call))
			messages.push_back(MessageOf(code, MessageType::Code, {{"code", code}, {"message", text}}, arrival));
	}
	return {
		{"channel", {{"channel", channel}, {"messages", messages}, {"serverTime", Vessa::ToMilliseconds(call.now.UnixTime())}}}};
}

Json Gifts::RemoveFromInbox(const Call& call)
{
	const std::string code = call.Text("message");
	const std::vector<Message> inbox = InboxOf(call);
	// Only a code that is in the inbox leaves a claim, so made-up ones store nothing. Redeem
	// ignores this claim: a removed code still pays.
	if (std::ranges::count(inbox, code, &Message::code) > 0)
		std::ignore = Claims::Take(database, call.account, kRemoved, code);
	return {{"message", {{"id", code}}}};
}

std::vector<Gifts::Message> Gifts::InboxOf(const Call& call) const
{
	std::vector<Message> inbox;
	for (const auto& [code, gift] : content.gifts) {
		// A gift without a message is not listed, but can be redeemed by its code.
		if (!gift.message.empty() && !HasExpired(gift, call.now))
			inbox.push_back({code, gift.message, call.now});
	}
	for (const BossRewards::Gift& gift : bosses.GiftsFor(call.account, call.now))
		inbox.push_back({gift.code, gift.message, gift.arrival});
	std::erase_if(inbox, [&](const Message& message) {
		return Claims::IsTaken(database, call.account, kRedeemed, message.code) ||
			Claims::IsTaken(database, call.account, kRemoved, message.code);
	});
	return inbox;
}

} // namespace Local
