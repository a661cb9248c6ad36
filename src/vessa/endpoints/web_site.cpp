/*
 * Talks to the ReZO web site through the service: reads the game store, the user's details and
 * inventory, and buys or consumes items and sets achievements. The site's replies do not match the
 * models member by member, so handlers pick the values out by key. ReadItems does this for both
 * the store and the inventory, FlagOf turns numeric flags into bools, and ElementOf fetches list
 * entries with a check on the length.
 */
#include "vessa/endpoints/web_site.h"

namespace Vessa {
namespace {

// The site sends its flags as numbers.
bool FlagOf(const JsonValue& number)
{
	return number.As<int32_t>() != 0;
}

// The key for the name is a parameter because the two lists differ: the store uses "itemname" and
// the inventory "name". The other keys are shared.
std::vector<ReZO_ItemModel> ReadItems(const JsonValue& list, std::string_view nameKey)
{
	std::vector<ReZO_ItemModel> items;
	for (const JsonValue& item : list.As<std::vector<JsonValue>>()) {
		// The designated initializers have to stay in the order in which ReZO_ItemModel declares
		// its members, as C++ demands.
		items.push_back({.id = item["id"].As<int32_t>(),
			.cost = item["cost"].As<int32_t>(),
			.name = item[nameKey].As<std::string>(),
			.description = item["description"].As<std::string>(),
			.thumnailUrl = item["thumbnail"].As<std::string>(),
			.hidden = FlagOf(item["hidden"]),
			.isACombo = FlagOf(item["iscombo"]),
			.maxBuyable = item["maxbuyable"].As<int32_t>(),
			.maxOwnable = item["maxquantity"].As<int32_t>(),
			.uuid = item["uuid"].AsText(),
			.tag = item["tag"].AsText()});
	}
	return items;
}

JsonValue ElementOf(const JsonValue& list, size_t index)
{
	const auto elements = list.As<std::vector<JsonValue>>();
	// Guards the access below, which does not check by itself. Index 2 needs at least three
	// elements; a list of two throws.
	if (index >= elements.size())
		throw JsonError("The list in the reply is too short");
	return elements[index];
}

} // namespace

Task<std::vector<ReZO_ItemModel>> ReZO_GetGameStore::Call(const std::string& gameName) const
{
	return Send<std::vector<ReZO_ItemModel>>("/rezo/game/store", {{"gameName", gameName}},
		[](const JsonValue& reply) { return ReadItems(reply["store"], "itemname"); });
}

Task<ReZO_UserInfoModel> ReZO_GetUserInfo::Call(const std::string& userID) const
{
	return Send<ReZO_UserInfoModel>("/rezo/user/info", {{"userid", userID}}, [](const JsonValue& reply) {
		// The details come as a list, of which the first entry is used. An empty list throws a
		// JsonError instead of giving a user with zero points.
		const JsonValue info = ElementOf(reply["info"], 0);
		return ReZO_UserInfoModel{.active = FlagOf(info["active"]),
			.admin = FlagOf(info["admin"]),
			.qmCoins = info["merls"].As<int32_t>(),
			.points = info["points"].As<int32_t>()};
	});
}

Task<std::vector<ReZO_ItemModel>> ReZO_GetUserInventory::Call(const std::string& userID, const std::string& gameName) const
{
	return Send<std::vector<ReZO_ItemModel>>("/rezo/user/inventory", {{"userid", userID}, {"gameName", gameName}},
		[](const JsonValue& reply) { return ReadItems(reply["inventory"]["items"], "name"); });
}

Task<ReZO_ReceiptModel> ReZO_ItemBuy::Call(const std::string& userID, int32_t itemID, const std::string& tag) const
{
	// The item id is sent as text, so 42 goes out as "42".
	return SendFor<ReZO_ReceiptModel>(
		"/rezo/user/item/buy", {{"userid", userID}, {"itemid", std::to_string(itemID)}, {"itemtag", tag}}, "receipt");
}

Task<> ReZO_ItemConsume::Call(const std::string& userID, const std::string& itemUuid) const
{
	return Post("/rezo/user/item/consume", {{"userid", userID}, {"itemuuid", itemUuid}});
}

Task<ReZO_SetAchievement::Response> ReZO_SetAchievement::Call(
	const std::string& userID, int32_t achievementID, const std::string& gameName, int32_t percent) const
{
	// The achievement id goes out as text but the percentage as a number. The result is true when
	// the third element of "consumed" is "u"; a shorter list throws from ElementOf and does not
	// count as false.
	return Send<Response>("/rezo/user/achievement/set",
		{{"userid", userID}, {"achid", std::to_string(achievementID)}, {"gamename", gameName}, {"perc", percent}},
		[](const JsonValue& reply) { return Response{ElementOf(reply["consumed"], 2).AsText() == "u"}; });
}

} // namespace Vessa
