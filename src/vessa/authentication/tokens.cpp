/*
 * Maps each kind of credential to the endpoints that create, sign in or link an account with it.
 * The platform tokens share one implementation, which finds its endpoints through member pointers
 * and sends the player id with its hash; the other tokens pass their own fields on. Apart from the
 * hash, nothing is computed here, and the methods return the endpoint's task without waiting for
 * it.
 */
#include "vessa/authentication/tokens.h"

#include "engine/core/global_state.h"
#include "vessa/utils/hash.h"
#include "vessa/vessa_account.h"

namespace Vessa {

std::string AuthenticationProviderToken::rawSaltForV2Hash;
// The salt is static and would otherwise outlast the Api that set it.
static const GlobalState reset([] { AuthenticationProviderToken::rawSaltForV2Hash.clear(); });

std::string AuthenticationProviderToken::HashV2(const std::string& input)
{
	// MD5 in hex has 32 digits. Without a salt the result is those 32 characters; with one, the
	// salt's own hash is appended to the input first and the result is "v2-" plus 32 digits, 35 in
	// all. The salt is read at each call, so it has to be set before the first sign-in.
	return rawSaltForV2Hash.empty() ? Hash::HexMD5(input) : "v2-" + Hash::HexMD5(input + Hash::HexMD5(rawSaltForV2Hash));
}

Task<UserModel> PlatformToken::CreateVessaAccount(const Api& api) const
{
	// The same id and hash are sent again at login, so both calls have to run under the same salt.
	return (api.*create).Call(PrimaryIdentifier(), HashV2(PrimaryIdentifier()), displayName, SessionTicket());
}

Task<VessaAccountModel> PlatformToken::LoginToVessaAccount(const Api& api) const
{
	return (api.*login).Call(PrimaryIdentifier(), HashV2(PrimaryIdentifier()), SessionTicket());
}

Task<UserModel> PlatformToken::LinkToVessaAccount(const VessaAccount& account) const
{
	// Both platforms can create and sign in, but not link. These are plain functions, so the
	// exception leaves at the call, before there is a task to await.
	if (provider == AuthProviderType::PLAYSTATION)
		throw NotImplementedException("no endpoint to link playstation accounts");
	if (provider == AuthProviderType::XBOX)
		throw NotImplementedException("no endpoint to link xbox accounts");
	return account.user_LinkPlatform.Call(provider, PrimaryIdentifier(), HashV2(PrimaryIdentifier()), SessionTicket());
}

Task<UserModel> EmailToken::CreateVessaAccount(const Api& api) const
{
	// The display name goes along at creation; signing in and linking leave it out.
	return api.user_CreateVessa.Call(email, password, displayName);
}

Task<VessaAccountModel> EmailToken::LoginToVessaAccount(const Api& api) const
{
	return api.user_LoginVessa.Call(email, password);
}

Task<UserModel> EmailToken::LinkToVessaAccount(const VessaAccount& account) const
{
	return account.user_LinkEmail.Call(email, password);
}

Task<UserModel> EpicToken::CreateVessaAccount(const Api& api) const
{
	return api.user_CreateEpic.Call(accessToken, displayName);
}

Task<VessaAccountModel> EpicToken::LoginToVessaAccount(const Api& api) const
{
	return api.user_LoginEpic.Call(accessToken);
}

Task<UserModel> EpicToken::LinkToVessaAccount(const VessaAccount& account) const
{
	return account.user_LinkEpic.Call(accessToken);
}

Task<UserModel> FacebookToken::CreateVessaAccount(const Api& api) const
{
	return api.user_CreateFacebook.Call(token, displayName);
}

Task<VessaAccountModel> FacebookToken::LoginToVessaAccount(const Api& api) const
{
	return api.user_LoginFacebook.Call(token);
}

Task<UserModel> FacebookToken::LinkToVessaAccount(const VessaAccount& account) const
{
	return account.user_LinkFacebook.Call(token);
}

Task<UserModel> KongToken::CreateVessaAccount(const Api& api) const
{
	return api.user_CreateKong.Call(userID, gameAuthToken, displayName);
}

Task<VessaAccountModel> KongToken::LoginToVessaAccount(const Api& api) const
{
	return api.user_LoginKong.Call(userID, gameAuthToken);
}

Task<UserModel> QMWebsiteToken::CreateVessaAccount(const Api& api) const
{
	return api.user_CreateReZO.Call(userID, token, displayName);
}

Task<VessaAccountModel> QMWebsiteToken::LoginToVessaAccount(const Api& api) const
{
	return api.user_LoginReZO.Call(userID, token);
}

Task<UserModel> VessaCodeToken::CreateVessaAccount(const Api&) const
{
	// Api::TrySignUp swallows this exception, so a caller may try to sign up with any token and
	// then sign in.
	throw NotImplementedException("can't create a Vessa account with a Vessa Code");
}

Task<VessaAccountModel> VessaCodeToken::LoginToVessaAccount(const Api& api) const
{
	return api.user_LoginVessaCode.Call(vessaCode);
}

Task<UserModel> VessaCodeToken::LinkToVessaAccount(const VessaAccount&) const
{
	throw NotImplementedException("can't link accounts with a Vessa Code");
}

} // namespace Vessa
