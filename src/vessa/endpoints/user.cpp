/*
 * Finds, changes, links and deletes user accounts, and keeps track of who is online. The calls
 * name their arguments in a request body and say which part of the reply to read, or pass a
 * handler where the reply needs more work. Both forms of User_Find share SearchFor for the request
 * and ReadUsers for the answer. Arguments with a limited set of values, the search method and the
 * provider to link, are checked while the request is built, so a bad one throws before anything is
 * sent.
 */
#include "vessa/endpoints/user.h"

namespace Vessa {
namespace {

Request SearchFor(const Texts& keys, User_Find::Method method, bool includeOnlineStatus)
{
	// The order has to follow User_Find::Method, whose value is the index: EMAIL is 0 and gives
	// "email", SHORTCODE is 4 and gives "shortcode". A new method needs its name at the same place
	// here, since IsDefined would accept it and the index would run past the end.
	constexpr const char* kNames[] = {"email", "qmapiID", "provider", "displayName", "shortcode"};
	if (!IsDefined(method))
		throw std::invalid_argument("Invalid method parameter \"" + ToString(method) + '"');
	return {{"method", kNames[static_cast<int>(method)]}, {"keys", keys}, {"includeOnlineStatus", includeOnlineStatus}};
}

User_Find::Users ReadUsers(const JsonValue& reply)
{
	const auto providerDetails = reply["providerDetails"].As<OrderedMap<std::string, MaybeText>>();
	User_Find::Users users;
	for (auto& [key, user] : reply["users"].As<OrderedMap<std::string, std::optional<UserModel>>>()) {
		// A key can come back with a null user. It is left out of the result, so callers see an
		// unknown key as a missing entry.
		if (!user)
			continue;
		// The details are keyed by the user's vessaID, not by the key that was searched for, so a
		// search by email still finds them.
		const MaybeText* detail = providerDetails.Find(user->vessaID);
		// Xbox is tried first, so a user with both providers gets just the xboxID. A detail that
		// is present but null sets an empty id; without a detail the ids stay as they were read.
		if (detail && user->HasProvider("xbox"))
			user->xboxID = detail->value_or("");
		else if (detail && user->HasProvider("ps"))
			user->psID = detail->value_or("");
		users[key] = *user;
	}
	return users;
}

const char* ProviderCode(AuthProviderType provider)
{
	switch (provider) {
	case AuthProviderType::APPLE:
		return "apl";
	case AuthProviderType::GAMECENTRE:
		return "gc";
	case AuthProviderType::GOOGLEPLAY:
		return "gp";
	case AuthProviderType::NETFLIX:
		return "nf";
	case AuthProviderType::STEAM:
		return "steam";
	// A provider added to the enum ends up here until it gets a code above.
	default:
		throw std::invalid_argument("invalid auth provider for linking: " + ToString(provider));
	}
}

} // namespace

Task<User_Find::Users> User_Find::Call(const Texts& keys, Method method, bool includeOnlineStatus) const
{
	return Send<Users>("/user/search", SearchFor(keys, method, includeOnlineStatus), ReadUsers);
}

Task<std::optional<UserModel>> User_Find::Call(const std::string& key, Method method, bool includeOnlineStatus) const
{
	return Send<std::optional<UserModel>>(
		"/user/search", SearchFor({key}, method, includeOnlineStatus), [key](const JsonValue& reply) {
			// ReadUsers has already removed null users, so a key that is found has a real user.
			// The lookup uses the key exactly as the caller gave it. Find points into this local
			// map, hence the copy in the result.
			const Users users = ReadUsers(reply);
			return users.contains(key) ? std::optional(*users.Find(key)) : std::nullopt;
		});
}

Task<UserModel> User_Current::Call() const
{
	return SendFor<UserModel>("/user/current", {}, "user");
}

Task<UserModel> User_Update::Call(const Changes& changes) const
{
	return SendFor<UserModel>("/user/update",
		{{"age", changes.age}, {"gender", changes.gender}, {"country", changes.country}, {"displayName", changes.displayName},
			{"continent", changes.continent}, {"avatar", changes.avatar}},
		"user");
}

Task<bool> User_DisplayNameCheck::Call(const std::string& displayName) const
{
	return Send<bool>("/user/displayname/check", {{"displayName", displayName}}, "valid");
}

Task<UserModel> User_LinkEmail::Call(const std::string& email, const std::string& password) const
{
	return SendFor<UserModel>("/user/link/plove/session", {{"email", email}, {"password", password}}, "user");
}

Task<UserModel> User_LinkFacebook::Call(const std::string& accessToken) const
{
	return SendFor<UserModel>("/user/link/facebook/session", {{"accessToken", accessToken}}, "user");
}

Task<UserModel> User_LinkEpic::Call(const std::string& epicID) const
{
	return SendFor<UserModel>("/user/link/epic/session", {{"accessToken", epicID}}, "user");
}

Task<UserModel> User_LinkPlatform::Call(AuthProviderType authProvider, const std::string& identifier,
	const std::string& confirmation, const MaybeText& steamSessionTicket) const
{
	// Unlike the sign-in requests, this one passes the session ticket on for any provider, so the
	// caller decides when to give one. ProviderCode runs as the body is built, and its exception
	// leaves Call directly, not through the task.
	return SendFor<UserModel>("/user/link/provider/session",
		{{"provider", ProviderCode(authProvider)}, {"identifier", identifier}, {"confirmation", confirmation},
			{"sessionTicket", steamSessionTicket}},
		"user");
}

Task<> User_LinkGameCenterPlayerIDs::Call(const std::string& oldID, const std::string& newID) const
{
	// Both ids travel in one list, where their position alone tells them apart: the old one first,
	// then the new one.
	return Send<bool>("/user/link/gamecenter/merge", {{"identifiers", Texts{oldID, newID}}}, "done");
}

Task<std::string> User_GetVessaCode::Call() const
{
	return Send<std::string>("/user/create/token", {}, "token");
}

Task<TimeSpan> User_Delete::Call(const std::string& confirmation, ConfirmationType confirmationType) const
{
	// The delay arrives as a number of milliseconds and is turned into a TimeSpan on return, so
	// 86400000 means one day.
	return Send<TimeSpan>("/user/delete", {{"confirmation", confirmation}, {"confirmationType", confirmationType}},
		[](const JsonValue& reply) { return reply["deleteUserDelay"].As<MillisecondsSpan>(); });
}

Task<bool> User_CancelDelete::Call() const
{
	return Send<bool>("/user/delete/cancel", {}, "success");
}

Task<std::string> User_WebAuthToken::Call(const std::string& destination, const MaybeText& additional) const
{
	return Send<std::string>("/user/webauth/token", {{"destination", destination}, {"additional", additional}}, "url");
}

Task<bool> User_AnonSendRecovery::Call(const std::string& emailAddress) const
{
	return Send<bool>("/user/anon/recovery/send", {{"email", emailAddress}}, "success");
}

Task<OnlineModel> User_SetOnline::Call(TimeSpan duration, const std::string& playSession, const MaybeText& gameState) const
{
	return SendFor<OnlineModel>(
		"/user/online", {{"sessionID", playSession}, {"duration", duration}, {"gamestate", gameState}}, "online");
}

Task<OnlineModel> User_GetOnline::Call(const std::string& vessaID) const
{
	return SendFor<OnlineModel>("/user/online/check", {{"qmapiID", vessaID}}, "online");
}

Task<SetPlaySessionResponse> User_CheckAndSetPlaySession::Call(
	TimeSpan duration, const MaybeText& gameState, bool forceSession) const
{
	const Request request = {{"duration", duration}, {"gamestate", gameState}, {"makeCurrent", forceSession}};
	return Send<SetPlaySessionResponse>("/user/online/singleSession", request, [](const JsonValue& reply) {
		const JsonValue online = reply.Require("online");
		// When this session is the active one, the answer is a plain success and otherSession
		// keeps its default. Otherwise the same "online" object describes the session that holds
		// the place, and success is left at its default.
		if (online["currentSessionIsActive"].As<bool>())
			return SetPlaySessionResponse{.success = true};
		return SetPlaySessionResponse{.otherSession = online.As<SetPlaySessionResponse::OtherSession>()};
	});
}

Task<OrderedMap<std::string, int32_t>> User_GetGamestates::Call() const
{
	return Send<OrderedMap<std::string, int32_t>>("/user/online/gamestate", {}, "gamestate");
}

} // namespace Vessa
