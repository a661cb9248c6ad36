#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/user.h"

namespace Vessa {

struct User_CreateVessa : EndpointBase {
	Task<UserModel> Call(const std::string& email, const std::string& password, const MaybeText& displayName) const;
};

struct User_CreateReZO : EndpointBase {
	Task<UserModel> Call(const std::string& userID, const std::string& token, const MaybeText& displayName) const;
};

struct User_CreateKong : EndpointBase {
	Task<UserModel> Call(const std::string& userID, const std::string& gameAuthToken, const MaybeText& displayName) const;
};

struct User_CreateFacebook : EndpointBase {
	Task<UserModel> Call(const std::string& accessToken, const MaybeText& displayName) const;
};

struct User_CreateEpic : EndpointBase {
	Task<UserModel> Call(const std::string& accessToken, const MaybeText& displayName) const;
};

// For every platform that vouches for a player by an id and its confirmation. The provider is the last word of the path.
struct User_CreatePlatform : EndpointBase {
	Task<UserModel> Call(const std::string& identifier, const std::string& confirmation, const MaybeText& displayName,
		const MaybeText& sessionTicket = {}) const;

	const char* provider;
};

// The answer holds the full recovery code.
struct User_CreateChild : EndpointBase {
	Task<ChildVessaAccountModel> Call() const;
};

struct User_LoginVessa : EndpointBase {
	Task<VessaAccountModel> Call(const std::string& email, const std::string& password) const;
};

// For the sites that hand out a user id and a token.
struct User_LoginSite : EndpointBase {
	Task<VessaAccountModel> Call(const std::string& userID, const std::string& token) const;

	const char* provider;
};

struct User_LoginAccessToken : EndpointBase {
	Task<VessaAccountModel> Call(const std::string& accessToken) const;

	const char* provider;
};

struct User_LoginPlatform : EndpointBase {
	Task<VessaAccountModel> Call(
		const std::string& identifier, const std::string& confirmation, const MaybeText& sessionTicket = {}) const;

	const char* provider;
};

struct User_LoginVessaCode : EndpointBase {
	Task<VessaAccountModel> Call(const std::string& vessaCode) const;
};

struct User_LoginRecovery : EndpointBase {
	Task<ChildVessaAccountModel> Call(const std::string& recoveryCode) const;
};

// Gives a new token for a temporary session.
struct User_LoginSession : EndpointBase {
	Task<std::string> Call(const std::string& encryptedSessionID, const std::string& sessionTicket) const;
};

// The service has no path for this.
struct User_RefreshSession : EndpointBase {
	Task<> Call(const std::string& /*currentSessionId*/, const std::string& /*sessionTicket*/) const;
};

struct User_SteamTicket : EndpointBase {
	Task<bool> Call(const std::string& sessionTicket) const;
	Task<bool> Call(const Bytes& sessionTicketData) const;
};

} // namespace Vessa
