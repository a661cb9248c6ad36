/*
 * Declares the calls to the web site's store, user and achievement endpoints, together with the
 * models they hand back. Each endpoint derives from EndpointBase and has one const Call that
 * returns a Task, so a caller gets the result by awaiting it. The receipt is the one model here
 * that lists its JSON keys.
 */
#pragma once

#include "vessa/endpoints/endpoint.h"

namespace Vessa {

// An item of the web site's store. Only one that is owned has a uuid and a tag.
struct ReZO_ItemModel {
	int32_t id = 0;
	int32_t cost = 0;
	std::string name;
	std::string description;
	std::string thumnailUrl;
	bool hidden = false;
	bool isACombo = false;
	int32_t maxBuyable = 0;
	int32_t maxOwnable = 0;
	MaybeText uuid;
	MaybeText tag;
};

struct ReZO_ReceiptModel {
	LooseText id;
	std::string uuid;
	std::string tag;
	int32_t cost = 0;

	// The quoted keys are what the JSON uses, so a member may be renamed but its key may not.
	FIELDS(Named("itemid", id), Named("itemuuid", uuid), Named("itemtag", tag), Named("itemcost", cost))
};

struct ReZO_UserInfoModel {
	bool active = false;
	bool admin = false;
	int32_t qmCoins = 0;
	int32_t points = 0;
};

struct ReZO_GetGameStore : EndpointBase {
	Task<std::vector<ReZO_ItemModel>> Call(const std::string& gameName) const;
};

struct ReZO_GetUserInfo : EndpointBase {
	Task<ReZO_UserInfoModel> Call(const std::string& userID) const;
};

struct ReZO_GetUserInventory : EndpointBase {
	Task<std::vector<ReZO_ItemModel>> Call(const std::string& userID, const std::string& gameName) const;
};

struct ReZO_ItemBuy : EndpointBase {
	Task<ReZO_ReceiptModel> Call(const std::string& userID, int32_t itemID, const std::string& tag) const;
};

struct ReZO_ItemConsume : EndpointBase {
	// Takes the uuid that an owned item or a receipt carries, not the numeric id that a purchase
	// takes.
	Task<> Call(const std::string& userID, const std::string& itemUuid) const;
};

struct ReZO_SetAchievement : EndpointBase {
	struct Response {
		bool achievedNow = false;
	};

	Task<Response> Call(const std::string& userID, int32_t achievementID, const std::string& gameName, int32_t percent) const;
};

} // namespace Vessa
