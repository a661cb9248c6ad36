/*
 * Sends guild requests to the service and turns the JSON replies into models. A Call typically
 * lists named values for a path and passes them to Send or SendFor of the endpoint base, along
 * with a key that holds the result or a function that reads the whole reply. Functions serve where
 * a reply needs checking, pairing or reshaping; with neither, the reply as a whole is the result.
 */
#include "vessa/endpoints/guild.h"

namespace Vessa {
namespace {

// Both Guild_ListMembers overloads read their replies through this, as both wrap the page in
// "result".
PagedCollection<GuildMemberModel> ReadMembers(const JsonValue& reply)
{
	const JsonValue result = reply.Require("result");
	const auto limit = result["limit"].As<int32_t>();
	// The next offset is worked out from the reply's own offset and limit, so 20 and 10 give 30
	// even if the page came back short; compare it with totalItems to find the end. The sum is
	// made in 64 bits because a signed 32-bit overflow would be undefined; the cast then wraps, so
	// 2147483640 plus 10 becomes -2147483646.
	return {.totalItems = result["total"].As<int32_t>(),
		.nextOffset = static_cast<int32_t>(result["offset"].As<int32_t>() + int64_t(limit)),
		.pageLimit = limit,
		.Items = result["members"].As<std::vector<GuildMemberModel>>()};
}

} // namespace

Task<std::vector<GuildModel>> Guild_GetInfo::Call(const Texts& guildIDs, bool errorOnMissing) const
{
	// Nothing here compares the reply with guildIDs, so match the guilds by their own id and not
	// by position.
	return Send<std::vector<GuildModel>>(
		"/guild/get/id/multi", {{"guildIDs", guildIDs}, {"errorOnMissing", errorOnMissing}}, "guilds");
}

Task<std::optional<GuildModel>> Guild_GetInfo::Call(const std::string& guildID, bool errorOnMissing) const
{
	// guildID is a reference that the coroutine reads when its body runs, so the string has to
	// live until then.
	const auto guilds = co_await Call(Texts{guildID}, errorOnMissing);
	// An empty list becomes nullopt; front() on it would be undefined.
	co_return guilds.empty() ? std::nullopt : std::optional(guilds.front());
}

Task<std::optional<GuildModel>> Guild_GetInfoByName::Call(const std::string& guildName) const
{
	return Send<std::optional<GuildModel>>("/guild/get/name", {{"name", guildName}}, "guild");
}

Task<std::vector<GuildAndScore>> Guild_ListAll::Call(
	const std::vector<GuildStatus>& statusFilter, bool includeFullGuilds, int32_t maxResults) const
{
	const Request request = {{"validStatus", statusFilter}, {"showFull", includeFullGuilds}, {"maximumGuilds", maxResults}};
	// The reply holds guilds and scores as two parallel lists, joined here by position.
	return Send<std::vector<GuildAndScore>>("/guild/list", request, [](const JsonValue& reply) {
		const auto scores = reply["scores"].As<std::vector<int64_t>>();
		std::vector<GuildAndScore> rows;
		for (const GuildModel& guild : reply["guilds"].As<std::vector<GuildModel>>()) {
			// rows.size() is the index of the guild at hand, so this check must come before the
			// score is read. With three guilds and two scores the third round finds 2 == 2 and
			// throws; surplus scores are ignored.
			if (rows.size() == scores.size())
				throw JsonError("There are fewer scores than guilds");
			// The index is evaluated before push_back grows the list, so the first guild takes
			// scores[0].
			rows.push_back({guild, scores[rows.size()]});
		}
		return rows;
	});
}

Task<Guild_Search::Response> Guild_Search::Call(const std::string& searchQuery, int32_t limit, int32_t offset) const
{
	return Send<Response>("/guild/search", {{"searchQuery", searchQuery}, {"limit", limit}, {"offset", offset}});
}

Task<GuildNameAvailability> Guild_CheckName::Call(const std::string& guildName) const
{
	return Send<GuildNameAvailability>("/guild/valid/name", {{"name", guildName}}, [](const JsonValue& reply) {
		// Profanity is tested first, so a name that is both profane and available counts as
		// PROFANE.
		if (reply["isProfane"].As<bool>())
			return GuildNameAvailability::PROFANE;
		return reply["isAvailable"].As<bool>() ? GuildNameAvailability::AVAILABLE : GuildNameAvailability::TAKEN;
	});
}

Task<std::optional<Guild_GetMemberResponse>> Guild_GetMember::Call(const std::string& vessaID) const
{
	using Result = std::optional<Guild_GetMemberResponse>;
	// The flag is tested before the reply is converted, so a non-member's reply is never read as a
	// member.
	return Send<Result>("/guild/get/member", {{"qmapiID", vessaID}},
		[](const JsonValue& reply) { return reply["isGuildMember"].As<bool>() ? reply.As<Result>() : std::nullopt; });
}

Task<std::string> Guild_GenerateName::Call() const
{
	return Send<std::string>("/guild/valid/name/generator", {}, "name");
}

Task<GuildModel> Guild_Create::Call(
	const std::string& name, GuildStatus status, int32_t maxMembers, const std::string& tagLine) const
{
	return SendFor<GuildModel>(
		"/guild/create", {{"name", name}, {"status", status}, {"maximumMembers", maxMembers}, {"tagline", tagLine}}, "guild");
}

Task<GuildModel> Guild_Update::Call(const GuildModel& guild) const
{
	// guildID goes along to tell which guild is meant. The argument itself stays unchanged; the
	// guild as the service now has it is in the result.
	return SendFor<GuildModel>("/guild/update",
		{{"guildID", guild.guildID}, {"name", guild.name}, {"status", guild.status}, {"maximumMembers", guild.maximumMembers},
			{"tagline", guild.tagline}},
		"guild");
}

Task<GuildModel> Guild_UpdateOwner::Call(const std::string& guildID, const std::string& newOwnerID) const
{
	// Here the reply itself is the guild, without the "guild" key that create and update read.
	return Send<GuildModel>("/guild/owner/update", {{"guildID", guildID}, {"newOwnerID", newOwnerID}});
}

Task<GuildMembershipState> Guild_Join::Call(const std::string& guildID) const
{
	return Send<GuildMembershipState>("/guild/members/join", {{"guildID", guildID}}, "joinStatus");
}

Task<> Guild_AcceptMember::Call(const std::string& guildID, const std::string& memberVessaID, bool accept) const
{
	// A refusal takes the same path with accept set to false. Task<> carries no value, so the bool
	// read from "success" does not reach the caller.
	return Send<bool>("/guild/members/accept", {{"guildID", guildID}, {"qmapiID", memberVessaID}, {"accept", accept}}, "success");
}

Task<> Guild_RemoveMember::Call(const std::string& guildID, const std::string& memberVessaID, bool allowDisband) const
{
	return Send<bool>(
		"/guild/members/remove", {{"guildID", guildID}, {"qmapiID", memberVessaID}, {"allowDisband", allowDisband}}, "success");
}

Task<std::vector<GuildMemberModel>> Guild_FindMembers::Call(const std::string& guildID, const Texts& vessaIDs) const
{
	return Send<std::vector<GuildMemberModel>>(
		"/guild/members/find", {{"guildID", guildID}, {"qmapiIDs", vessaIDs}}, [](const JsonValue& reply) {
			// The reply maps ids to members. The keys are dropped and the map's order is kept,
			// which need not be that of vessaIDs.
			std::vector<GuildMemberModel> members;
			for (const auto& entry : reply["members"].As<OrderedMap<std::string, GuildMemberModel>>())
				members.push_back(entry.second);
			return members;
		});
}

Task<PagedCollection<GuildMemberModel>> Guild_ListMembers::Call(const std::string& guildID, int32_t limit, int32_t offset) const
{
	return Send<PagedCollection<GuildMemberModel>>(
		"/guild/members/list", {{"guildID", guildID}, {"limit", limit}, {"offset", offset}}, ReadMembers);
}

Task<PagedCollection<GuildMemberModel>> Guild_ListMembers::Call(const std::string& guildID, int32_t limit, int32_t offset,
	GuildMembershipState minimumPermissions, GuildMembershipState maximumPermissions) const
{
	// The permission bounds go out as numbers, not in the enum's own form.
	return Send<PagedCollection<GuildMemberModel>>("/guild/members/list/filter",
		{{"guildID", guildID}, {"limit", limit}, {"offset", offset}, {"permissionMin", ToNumber(minimumPermissions)},
			{"permissionMax", ToNumber(maximumPermissions)}},
		ReadMembers);
}

Task<GuildMembershipState> Guild_UpdatePermissions::Call(
	const std::string& guildID, const std::string& memberVessaID, GuildMembershipState permissions) const
{
	const Request request = {{"guildID", guildID}, {"qmapiID", memberVessaID}, {"permissions", ToNumber(permissions)}};
	return Send<GuildMembershipState>(path, request, [](const JsonValue& reply) {
		// A refused change throws before "newPermission" is read, so a returned state always stems
		// from a reply that reported success.
		if (!reply["success"].As<bool>())
			throw std::runtime_error("Vessa couldnt change guild permissions.");
		return reply["newPermission"].As<GuildMembershipState>();
	});
}

Task<std::string> Guild_GetInvitationCode::Call(int32_t uses) const
{
	// A count of 5 is sent as "uses"; 1, 0 and negative counts are left out, which leaves the
	// number to the service.
	return Send<std::string>("/guild/members/code", {OnlyIf(uses > 1, {"uses", uses})}, "code");
}

} // namespace Vessa
