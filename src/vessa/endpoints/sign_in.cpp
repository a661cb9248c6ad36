/*
 * Creates accounts and signs players in by email, platform, web site, token or recovery code. The
 * calls put their arguments into a body of named members and pass it with a path to Send or
 * SendFor, whose task the caller awaits. Requests that create a UserModel read it from the reply's
 * "user" member, while the account logins read the whole reply as the account model. Structs with
 * a provider field end their path with it, so it has to be set before Call.
 */
#include "vessa/endpoints/sign_in.h"

#include "vessa/utils/hash.h"

namespace Vessa {
namespace {

// The platforms that are not Steam send no ticket.
Member TicketOf(const char* provider, const MaybeText& sessionTicket)
{
	// The string_view makes this a comparison of text; two plain char pointers would be compared
	// by address. The provider must not be null, because string_view measures its length.
	return OnlyIf(std::string_view(provider) == "steam", {"sessionTicket", sessionTicket});
}

} // namespace

Task<UserModel> User_CreateVessa::Call(const std::string& email, const std::string& password, const MaybeText& displayName) const
{
	// The display name goes out as "username" here and in User_CreatePlatform, but as
	// "displayName" in the other create requests. Keep the keys apart when sharing code between
	// them.
	return SendFor<UserModel>(
		"/user/create/plove", {{"username", displayName}, {"email", email}, {"password", password}}, "user");
}

Task<UserModel> User_CreateReZO::Call(const std::string& userID, const std::string& token, const MaybeText& displayName) const
{
	return SendFor<UserModel>("/user/create/rezo", {{"userid", userID}, {"displayName", displayName}, {"token", token}}, "user");
}

Task<UserModel> User_CreateKong::Call(
	const std::string& userID, const std::string& gameAuthToken, const MaybeText& displayName) const
{
	return SendFor<UserModel>(
		"/user/create/kongregate", {{"displayName", displayName}, {"userid", userID}, {"token", gameAuthToken}}, "user");
}

Task<UserModel> User_CreateFacebook::Call(const std::string& accessToken, const MaybeText& displayName) const
{
	return SendFor<UserModel>("/user/create/facebook", {{"displayName", displayName}, {"accessToken", accessToken}}, "user");
}

Task<UserModel> User_CreateEpic::Call(const std::string& accessToken, const MaybeText& displayName) const
{
	return SendFor<UserModel>("/user/create/epic", {{"accessToken", accessToken}, {"displayName", displayName}}, "user");
}

Task<UserModel> User_CreatePlatform::Call(const std::string& identifier, const std::string& confirmation,
	const MaybeText& displayName, const MaybeText& sessionTicket) const
{
	// The std::string is needed because two char pointers cannot be added. With the provider
	// "steam" the path becomes "/user/create/steam", and TicketOf lets the session ticket into the
	// body.
	return SendFor<UserModel>(std::string("/user/create/") + provider,
		{{"username", displayName}, {"identifier", identifier}, {"confirmation", confirmation},
			TicketOf(provider, sessionTicket)},
		"user");
}

Task<ChildVessaAccountModel> User_CreateChild::Call() const
{
	// The recovery code is made in the reply handler, after the model has been read, so the caller
	// receives a model that already has it. Reading the reply with As alone would skip that step.
	return Send<ChildVessaAccountModel>("/user/create/anonymous", {}, [](const JsonValue& reply) {
		auto model = reply.As<ChildVessaAccountModel>();
		model.GenerateRecoveryCode();
		return model;
	});
}

Task<VessaAccountModel> User_LoginVessa::Call(const std::string& email, const std::string& password) const
{
	return Send<VessaAccountModel>("/user/login/plove", {{"email", email}, {"password", password}});
}

Task<VessaAccountModel> User_LoginSite::Call(const std::string& userID, const std::string& token) const
{
	return Send<VessaAccountModel>(std::string("/user/login/") + provider, {{"userid", userID}, {"token", token}});
}

Task<VessaAccountModel> User_LoginAccessToken::Call(const std::string& accessToken) const
{
	return Send<VessaAccountModel>(std::string("/user/login/") + provider, {{"accessToken", accessToken}});
}

Task<VessaAccountModel> User_LoginPlatform::Call(
	const std::string& identifier, const std::string& confirmation, const MaybeText& sessionTicket) const
{
	return Send<VessaAccountModel>(std::string("/user/login/") + provider,
		{{"identifier", identifier}, {"confirmation", confirmation}, TicketOf(provider, sessionTicket)});
}

Task<VessaAccountModel> User_LoginVessaCode::Call(const std::string& vessaCode) const
{
	return Send<VessaAccountModel>("/user/login/token", {{"token", vessaCode}});
}

Task<ChildVessaAccountModel> User_LoginRecovery::Call(const std::string& recoveryCode) const
{
	// The handler runs when the reply is there, by which time Call has returned and its reference
	// parameter may be gone. The code is therefore captured by value. Putting it back into the
	// model gives the caller the same code that was used to sign in.
	return Send<ChildVessaAccountModel>(
		"/user/login/recovery", {{"token", recoveryCode}}, [recoveryCode](const JsonValue& reply) {
			auto model = reply.As<ChildVessaAccountModel>();
			model.SetRecoveryCode(recoveryCode);
			return model;
		});
}

Task<std::string> User_LoginSession::Call(const std::string& encryptedSessionID, const std::string& sessionTicket) const
{
	return SendFor<std::string>("/user/login/session",
		{{"encryptedSessionID", encryptedSessionID}, {"sessionTicket", sessionTicket}}, "temporarySessionToken");
}

Task<> User_RefreshSession::Call(const std::string& /*currentSessionId*/, const std::string& /*sessionTicket*/) const
{
	// This is no coroutine, so the exception leaves Call at once and not when the task is awaited.
	// A try block has to enclose the call itself.
	throw NotImplementedException();
}

Task<bool> User_SteamTicket::Call(const std::string& sessionTicket) const
{
	return Send<bool>("/user/steam/ticket", {{"sessionTicket", sessionTicket}}, "success");
}

Task<bool> User_SteamTicket::Call(const Bytes& sessionTicketData) const
{
	// Turns the raw bytes into hex text and goes on with the text overload, so both forms send the
	// same request. The bytes 0x14 0x00 become "1400".
	return Call(ToHex(sessionTicketData));
}

} // namespace Vessa
