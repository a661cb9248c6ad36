/*
 * Sends the friend and invitation requests, and reshapes the replies that are laid out differently
 * from the models. The friend list is joined with a separate map of who is online, and nested
 * invitations are flattened into one list. Requests that only change something read a success flag
 * but give their caller no value.
 */
#include "vessa/endpoints/friends.h"

namespace Vessa {
namespace {

// The reply groups invitations by type, and each group has its own "invites" list. Two groups with
// 2 and 1 entries become three invitations, each taking its type from the key of its group.
std::vector<Invitation> ReadInvitations(const JsonValue& reply)
{
	std::vector<Invitation> invitations;
	for (const auto& [type, category] : reply["invites"].As<OrderedMap<std::string, JsonValue>>()) {
		for (const JsonValue& invite : category["invites"].As<std::vector<JsonValue>>()) {
			// An entry without this object makes the whole reply invalid. The creation time is
			// beside it in the entry, not inside.
			const JsonValue memberData = invite.Require("memberData");
			invitations.push_back({.invitationId = memberData["uuid"].As<std::string>(),
				.inviterId = memberData["inviter"].As<std::string>(),
				.metadata = memberData["metadata"].As<std::string>(),
				.type = type,
				.createdAt = invite["createdAt"].As<UnixMillisecondsDate>()});
		}
	}
	return invitations;
}

} // namespace

Task<> Friends_Action::Call(const std::string& vessaID) const
{
	return Send<bool>(path, {{"friendqmapiID", vessaID}}, "success");
}

Task<> Friends_Update::Call(const std::string& friendVessaID, FriendStatus newStatus) const
{
	// The status goes out as its number, so FRIENDS is sent as 3.
	return Send<bool>(
		"/friends/update", {{"friendqmapiID", friendVessaID}, {"status", static_cast<int32_t>(newStatus)}}, "success");
}

Task<> Friends_SetGameState::Call(const OrderedMap<std::string, JsonValue>& ownGameState, TimeSpan expiresIn) const
{
	return Send<bool>("/friends/status", {{"status", ownGameState}, {"expiresIn", expiresIn}}, "success");
}

Task<> Friends_Settings::Call(const std::string& settingName, FriendSetting value) const
{
	// This reply wraps its flag in a second object, so the plain form with a member name would not
	// reach it.
	return Send<bool>("/friends/settings", {{"setting", settingName}, {"value", value}},
		[](const JsonValue& reply) { return reply["success"]["success"].As<bool>(); });
}

Task<FriendsListResponse> Friends_List::Call() const
{
	return Send<FriendsListResponse>("/friends/list", {}, [](const JsonValue& reply) {
		auto list = reply.As<FriendsListResponse>();
		auto onlineStatus = reply["onlineStatus"].As<OrderedMap<std::string, bool>>();
		// Someone missing from the map counts as offline.
		for (FriendModel& person : list.friends)
			person.isOnline = onlineStatus[person.vessaID];
		return list;
	});
}

Task<std::vector<Invitation>> Invitation_Send::Call(
	const std::string& recipientVessaID, const std::string& invitationType, const MaybeText& metadata, TimeSpan expiresIn) const
{
	// Counted in floating point, so a fraction of a millisecond is kept. The default of seven days
	// is sent as 604800000.
	const double milliseconds = std::chrono::duration<double, std::milli>(expiresIn).count();
	return Send<std::vector<Invitation>>("/friends/invite/send",
		{{"friendqmapiID", recipientVessaID}, {"type", invitationType}, {"metadata", metadata}, {"expiresIn", milliseconds}},
		ReadInvitations);
}

Task<std::vector<Invitation>> Invitation_Get::Call(const Texts& invitationTypes) const
{
	return Send<std::vector<Invitation>>("/friends/invite/get", {{"types", invitationTypes}}, ReadInvitations);
}

Task<std::vector<Invitation>> Invitation_Remove::Call(const std::string& invitationType, const std::string& invitationID) const
{
	return Send<std::vector<Invitation>>(
		"/friends/invite/remove", {{"type", invitationType}, {"uuid", invitationID}}, ReadInvitations);
}

} // namespace Vessa
