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
constexpr const char* kRedeemed = "gift";
constexpr const char* kRemoved = "giftRemoved";

enum class MessageType { Gift = 2, Code = 3 };

bool HasExpired(const Gift& gift, DateTime now)
{
	return gift.lastDay && DayOf(now) > DayOf(*gift.lastDay);
}

Json MessageOf(const std::string& code, MessageType type, const Json& payload, DateTime now)
{
	return {{"id", code}, {"type", static_cast<int>(type)}, {"createdAt", Vessa::ToMilliseconds(now.UnixTime())},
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
	: database(services.database), content(services.Get<Economy>().content), bank(services.Get<Bank>())
{
	Routes& routes = *services.routes;
	routes.Add(Service::Account, "support/giftcode/redeem", [this](const Call& call) { return Redeem(call); });
	routes.Add(Service::Account, "pubsub/user/read", [this](const Call& call) { return ReadInbox(call); });
	routes.Add(Service::Account, "pubsub/user/remove", [this](const Call& call) { return RemoveFromInbox(call); });
}

Json Gifts::Redeem(const Call& call)
{
	const std::string code = Unicode::ToUpper(Strings::Replace(call.Text("giftCode"), "-", ""));
	wrongCodes.Spend(call.account);
	const Gift* gift = content.gifts.Find(code);
	if (!gift)
		throw Refusal("ERR_GIFTING_NOTVALID");
	wrongCodes.Refund(call.account);

	if (!Claims::Take(database, call.account, kRedeemed, code))
		throw Refusal("ERR_GIFTING_ALREADYCONSUMED");
	if (HasExpired(*gift, call.now))
		throw Refusal("ERR_GIFTING_EXPIRED");

	AccountWallets wallets = bank.WalletsOf(call.account);
	const Granted granted = bank.Grant(wallets, gift->rewards);
	const Json payload = {{"multiCurrencies", ListOf(granted.rewards)}, {"message", gift->message}};
	return {{"redeemMessage", MessageOf(code, MessageType::Gift, payload, call.now)}};
}

Json Gifts::ReadInbox(const Call& call) const
{
	const std::string channel = call.Text("channel");
	Json messages = Json::array();
	for (const auto& [code, gift] : content.gifts) {
		if (channel == kInbox && IsWaiting(code, gift, call))
			messages.push_back(MessageOf(code, MessageType::Code, {{"code", code}, {"message", gift.message}}, call.now));
	}
	return {
		{"channel", {{"channel", channel}, {"messages", messages}, {"serverTime", Vessa::ToMilliseconds(call.now.UnixTime())}}}};
}

Json Gifts::RemoveFromInbox(const Call& call)
{
	const std::string code = call.Text("message");
	if (const Gift* gift = content.gifts.Find(code); gift && IsWaiting(code, *gift, call))
		std::ignore = Claims::Take(database, call.account, kRemoved, code);
	return {{"message", {{"id", code}}}};
}

bool Gifts::IsWaiting(const std::string& code, const Gift& gift, const Call& call) const
{
	return !gift.message.empty() && !HasExpired(gift, call.now) && !Claims::IsTaken(database, call.account, kRedeemed, code) &&
		!Claims::IsTaken(database, call.account, kRemoved, code);
}

} // namespace Local
