/*
 * Declares the requests about friends and invitations, and the models that their replies are read
 * into. FIELDS ties members to JSON names, with Named where the two differ. What does not come
 * straight from one JSON object is filled in by the endpoints.
 */
#pragma once

#include "vessa/endpoints/endpoint.h"

namespace Vessa {

// Friends_Update sends these as numbers, so reordering them or inserting one changes what the
// service is told.
NAMED_ENUM(FriendStatus, int32_t, UNKNOWN, AWAITING_THEIR_RESPONSE, AWAITING_YOUR_RESPONSE, FRIENDS, BLOCKED);
NAMED_ENUM(FriendSetting, int32_t, on, off);

struct FriendModel {
	std::string vessaID;
	FriendStatus status = FriendStatus::UNKNOWN;
	std::string displayName;
	OrderedMap<std::string, JsonValue> GameState;
	// Not among the FIELDS, because the service reports it in a map beside the list. Friends_List
	// fills it in; a model read any other way stays at false.
	bool isOnline = false;

	FIELDS(Named("qmapiID", vessaID), status, displayName, Named("gameState", GameState))
};

struct FriendsListResponse {
	std::vector<FriendModel> friends;
	OrderedMap<std::string, FriendSetting> settings;
	std::string friendsCode;

	FIELDS(Named("friendsList", friends), settings, friendsCode)
};

// Has no FIELDS, since its values come from different levels of the reply and are put together by
// ReadInvitations.
struct Invitation {
	std::string invitationId;
	std::string inviterId;
	std::string metadata;
	std::string type;
	DateTime createdAt;
};

// Requests, accepts, removes or blocks a friend, as its path says.
struct Friends_Action : EndpointBase {
	Task<> Call(const std::string& vessaID) const;

	// Has no default, so whoever creates the endpoint must supply it.
	const char* path;
};

struct Friends_Update : EndpointBase {
	Task<> Call(const std::string& friendVessaID, FriendStatus newStatus) const;
};

struct Friends_SetGameState : EndpointBase {
	Task<> Call(const OrderedMap<std::string, JsonValue>& ownGameState, TimeSpan expiresIn = 2min) const;
};

struct Friends_Settings : EndpointBase {
	Task<> Call(const std::string& settingName, FriendSetting value) const;
};

struct Friends_List : EndpointBase {
	Task<FriendsListResponse> Call() const;
};

// These three give the account's invitations as they are afterwards.
struct Invitation_Send : EndpointBase {
	Task<std::vector<Invitation>> Call(const std::string& recipientVessaID, const std::string& invitationType,
		const MaybeText& metadata, TimeSpan expiresIn = std::chrono::days(7)) const;
};

struct Invitation_Get : EndpointBase {
	Task<std::vector<Invitation>> Call(const Texts& invitationTypes) const;
};

struct Invitation_Remove : EndpointBase {
	Task<std::vector<Invitation>> Call(const std::string& invitationType, const std::string& invitationID) const;
};

} // namespace Vessa
