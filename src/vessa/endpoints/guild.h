/*
 * Declares the guild endpoints, one struct for each request or pair of closely related requests.
 * They derive from EndpointBase, which supplies the sending, and a caller awaits the Task that
 * Call gives. An optional result stands for something that may not exist, while a plain model
 * means that the caller counts on getting one.
 */
#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/guild.h"

namespace Vessa {

struct Guild_GetInfo : EndpointBase {
	Task<std::vector<GuildModel>> Call(const Texts& guildIDs, bool errorOnMissing = false) const;
	// Asks through the list overload with a single id and gives its first guild, or nothing if the
	// list is empty.
	Task<std::optional<GuildModel>> Call(const std::string& guildID, bool errorOnMissing = false) const;
};

struct Guild_GetInfoByName : EndpointBase {
	Task<std::optional<GuildModel>> Call(const std::string& guildName) const;
};

// Pairs guilds with scores by position and fails if the reply has fewer scores than guilds.
struct Guild_ListAll : EndpointBase {
	Task<std::vector<GuildAndScore>> Call(
		const std::vector<GuildStatus>& statusFilter, bool includeFullGuilds, int32_t maxResults) const;
};

struct Guild_Search : EndpointBase {
	// Read from the whole reply, so the member names in FIELDS must match the reply's keys.
	struct Response {
		int32_t total = 0;
		int32_t next = 0;
		int32_t found = 0;
		std::vector<GuildModel> guilds;

		FIELDS(total, next, found, guilds)
	};

	Task<Response> Call(const std::string& searchQuery, int32_t limit, int32_t offset) const;
};

// Gives one of three outcomes, with profanity ranking above availability.
struct Guild_CheckName : EndpointBase {
	Task<GuildNameAvailability> Call(const std::string& guildName) const;
};

// Nothing for an account that is in no guild.
struct Guild_GetMember : EndpointBase {
	Task<std::optional<Guild_GetMemberResponse>> Call(const std::string& vessaID) const;
};

struct Guild_GenerateName : EndpointBase {
	Task<std::string> Call() const;
};

struct Guild_Create : EndpointBase {
	Task<GuildModel> Call(const std::string& name, GuildStatus status, int32_t maxMembers, const std::string& tagLine) const;
};

// Sends the guild's name, status, member limit and tag line.
struct Guild_Update : EndpointBase {
	Task<GuildModel> Call(const GuildModel& guild) const;
};

struct Guild_UpdateOwner : EndpointBase {
	Task<GuildModel> Call(const std::string& guildID, const std::string& newOwnerID) const;
};

struct Guild_Join : EndpointBase {
	Task<GuildMembershipState> Call(const std::string& guildID) const;
};

struct Guild_AcceptMember : EndpointBase {
	Task<> Call(const std::string& guildID, const std::string& memberVessaID, bool accept) const;
};

struct Guild_RemoveMember : EndpointBase {
	Task<> Call(const std::string& guildID, const std::string& memberVessaID, bool allowDisband = false) const;
};

struct Guild_FindMembers : EndpointBase {
	// The result may differ from vessaIDs in length and order, so look at the members' own ids.
	Task<std::vector<GuildMemberModel>> Call(const std::string& guildID, const Texts& vessaIDs) const;
};

struct Guild_ListMembers : EndpointBase {
	Task<PagedCollection<GuildMemberModel>> Call(const std::string& guildID, int32_t limit, int32_t offset) const;
	// Uses a separate path that filters by permissions; paging works as in the overload above.
	Task<PagedCollection<GuildMemberModel>> Call(const std::string& guildID, int32_t limit, int32_t offset,
		GuildMembershipState minimumPermissions, GuildMembershipState maximumPermissions) const;
};

// Sets, adds or removes a member's permissions, as its path says, and gives those that the member has then.
struct Guild_UpdatePermissions : EndpointBase {
	Task<GuildMembershipState> Call(
		const std::string& guildID, const std::string& memberVessaID, GuildMembershipState permissions) const;

	// Has no default, so it must be set before Call. Only the pointer is kept, so the text must
	// outlive this object, as a string literal does.
	const char* path;
};

struct Guild_GetInvitationCode : EndpointBase {
	// The default of 1 is not sent at all.
	Task<std::string> Call(int32_t uses = 1) const;
};

} // namespace Vessa
