#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/user.h"

namespace Vessa {

struct User_Find : EndpointBase {
	NESTED_ENUM(Method, int32_t, EMAIL, Vessa_ID, PROVIDER_ID, DISPLAY_NAME, SHORTCODE);
	using Users = OrderedMap<std::string, UserModel>;

	Task<Users> Call(const Texts& keys, Method method, bool includeOnlineStatus = false) const;
	Task<std::optional<UserModel>> Call(const std::string& key, Method method, bool includeOnlineStatus = false) const;
};

struct User_Current : EndpointBase {
	Task<UserModel> Call() const;
};

struct User_Update : EndpointBase {
	// What is not set stays as it is.
	struct Changes {
		std::optional<int32_t> age;
		std::optional<int32_t> avatar;
		MaybeText gender;
		MaybeText displayName;
		MaybeText continent;
		MaybeText country;
	};

	Task<UserModel> Call(const Changes& changes) const;
};

struct User_DisplayNameCheck : EndpointBase {
	Task<bool> Call(const std::string& displayName) const;
};

struct User_LinkEmail : EndpointBase {
	Task<UserModel> Call(const std::string& email, const std::string& password) const;
};

struct User_LinkFacebook : EndpointBase {
	Task<UserModel> Call(const std::string& accessToken) const;
};

struct User_LinkEpic : EndpointBase {
	Task<UserModel> Call(const std::string& epicID) const;
};

// Throws std::invalid_argument for a platform that cannot be linked.
struct User_LinkPlatform : EndpointBase {
	Task<UserModel> Call(AuthProviderType authProvider, const std::string& identifier, const std::string& confirmation,
		const MaybeText& steamSessionTicket = {}) const;
};

struct User_LinkGameCenterPlayerIDs : EndpointBase {
	Task<> Call(const std::string& oldID, const std::string& newID) const;
};

// A code that signs another device in to this account.
struct User_GetVessaCode : EndpointBase {
	Task<std::string> Call() const;
};

// Gives the time until the account is gone.
struct User_Delete : EndpointBase {
	NESTED_ENUM(ConfirmationType, int32_t, EMAIL_PASSWORD, SHORTCODE_CRC, ADMIN, SUPPORT_CONTACT, LAPSED_USER);

	Task<TimeSpan> Call(const std::string& confirmation, ConfirmationType confirmationType) const;
};

struct User_CancelDelete : EndpointBase {
	Task<bool> Call() const;
};

// Gives an address at which the player is signed in.
struct User_WebAuthToken : EndpointBase {
	Task<std::string> Call(const std::string& destination, const MaybeText& additional) const;
};

struct User_AnonSendRecovery : EndpointBase {
	Task<bool> Call(const std::string& emailAddress) const;
};

struct User_SetOnline : EndpointBase {
	Task<OnlineModel> Call(TimeSpan duration, const std::string& playSession, const MaybeText& gameState = {}) const;
};

struct User_GetOnline : EndpointBase {
	Task<OnlineModel> Call(const std::string& vessaID) const;
};

// Claims the account's one play session for this long; by force, also from another device.
struct User_CheckAndSetPlaySession : EndpointBase {
	Task<SetPlaySessionResponse> Call(TimeSpan duration, const MaybeText& gameState, bool forceSession) const;
};

struct User_GetGamestates : EndpointBase {
	Task<OrderedMap<std::string, int32_t>> Call() const;
};

} // namespace Vessa
