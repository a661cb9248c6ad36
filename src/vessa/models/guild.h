/*
 * Describes guilds and their members as the service sends them, and does the arithmetic on
 * membership flags. A guild's status arrives nested under statusInfo; AfterRead lifts it into
 * status, which IsActive, CanJoin and CanAutoJoin then compare by its place in GuildStatus. Plus,
 * Minus and Includes work on copies, so a caller has to store the state they return.
 */
#pragma once

#include "vessa/utils/values.h"

namespace Vessa {

// The order matters, because GuildModel compares these with less-than. A new value changes the
// answers depending on where it is put.
NAMED_ENUM(GuildStatus, int32_t, UNKNOWN, OPEN, FILTERED, CLOSED, DISBANDED);
NAMED_ENUM(GuildNameAvailability, int32_t, AVAILABLE, TAKEN, PROFANE);

// A set of flags.
NAMED_ENUM(GuildMembershipState, int32_t, NONE = 0, JOIN_REJECTED = 1, JOIN_BLOCKED = 2, JOIN_PENDING = 4, IS_MEMBER = 8,
	CAN_ACCEPT_PENDING_MEMBERS = 16, CAN_REMOVE_MEMBERS = 32, STATE_IS_LOCKED = 64, CAN_REVOKE_MEMBER_PERMISSIONS = 128,
	CAN_GRANT_MEMBER_PERMISSIONS = 256, CAN_MODIFY_GUILD_INFO = 512, CUSTOM_PERMISSION_A = 65536, CUSTOM_PERMISSION_B = 131072,
	CUSTOM_PERMISSION_C = 262144, MAXIMUM = 2147483647);

constexpr int32_t ToNumber(GuildMembershipState state)
{
	return static_cast<int32_t>(state);
}

// JOIN_PENDING (4) plus IS_MEMBER (8) gives 12. Adding a flag that is already set changes nothing.
constexpr GuildMembershipState Plus(GuildMembershipState state, GuildMembershipState toAdd)
{
	return GuildMembershipState(ToNumber(state) | ToNumber(toAdd));
}

// 12 minus JOIN_PENDING (4) leaves 8. Flags that were not set are ignored, which a plain
// subtraction would get wrong.
constexpr GuildMembershipState Minus(GuildMembershipState state, GuildMembershipState toRemove)
{
	return GuildMembershipState(ToNumber(state) & ~ToNumber(toRemove));
}

// Any one of the tested flags is enough.
constexpr bool Includes(GuildMembershipState state, GuildMembershipState toTest)
{
	// A state of 40 tested for 48 shares the bit 32, so the answer is true. Testing for NONE is
	// false for every state.
	return (ToNumber(state) & ToNumber(toTest)) != 0;
}

struct GuildStatusInfo {
	GuildStatus id = GuildStatus::OPEN;

	FIELDS(id)
};

struct GuildModel {
	bool IsActive() const { return status < GuildStatus::DISBANDED; }
	bool CanJoin() const { return status < GuildStatus::CLOSED; }
	// Stricter than CanJoin: a FILTERED guild can be joined, but not automatically.
	bool CanAutoJoin() const { return status < GuildStatus::FILTERED; }

	// Without a statusInfo the status keeps the value it had, which is UNKNOWN in a new model.
	void AfterRead(JsonReader&) { status = RawStatus ? RawStatus->id : status; }

	std::string guildID;
	std::string shortcode;
	std::string name;
	std::string owner;
	int32_t numMembers = 0;
	int32_t numMembersPending = 0;
	bool full = false;
	int32_t maximumMembers = 0;
	std::string tagline;
	int64_t lastUpdated = 0;
	int32_t activityRating = 0;
	std::string safeName;
	GuildStatus status = GuildStatus::UNKNOWN;
	std::optional<GuildStatusInfo> RawStatus;

	FIELDS(guildID, shortcode, name, owner, numMembers, numMembersPending, full, maximumMembers, tagline, lastUpdated,
		activityRating, safeName, Named("statusInfo", RawStatus))
};

struct GuildMemberModel {
	std::string qmapiID;
	GuildMembershipState permissions = GuildMembershipState::NONE;

	FIELDS(qmapiID, permissions)
};

struct GuildAndScore {
	GuildModel guild;
	int64_t score = 0;
};

struct Guild_GetMemberResponse {
	GuildModel guildModel;
	std::string guildKey;

	FIELDS(Named("guild", guildModel), guildKey)
};

} // namespace Vessa
