#pragma once

#include "vessa/utils/values.h"

namespace Orvel {

// The entries that an event's server gave to a player and to the player's guild.
struct UserServerIds {
	// The territory contest counts in 32 bits. A larger entry is a std::out_of_range.
	int32_t CtGuildEntryId() const;
	int32_t CtUserEntryId() const;
	void SetCtGuildEntryId(int32_t value) { GuildEntryId = static_cast<uint64_t>(value); }
	void SetCtUserEntryId(int32_t value) { UserEntryId = static_cast<uint64_t>(value); }

	bool IsValidForCt() const;
	bool operator==(const UserServerIds&) const = default;

	uint64_t GuildEntryId = 0;
	uint64_t UserEntryId = 0;
	int32_t CtInstanceId = 0;

	FIELDS(GuildEntryId, UserEntryId, Named("InstanceId", CtInstanceId))
};

struct BaseEventRequest {
	std::string EventId;

	FIELDS(EventId)
};

struct BaseSignedInRequest : BaseEventRequest {
	std::optional<Orvel::UserServerIds> UserServerIds;

	FIELDS_WITH_BASE(BaseEventRequest, UserServerIds)
};

} // namespace Orvel
