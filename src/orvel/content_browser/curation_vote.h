#pragma once

#include "engine/core/clock.h"
#include "engine/core/fields.h"

namespace Orvel {

// Flags: a vote or a report may give several.
NAMED_ENUM(RejectionReason, int32_t, OffensiveGraphics = 1, OffensiveLanguage = 2, OffensiveAreas = 4, IDontLikeIt = 8,
	TooEasy = 16, TooDifficult = 32, OffensiveInteractable = 64);

constexpr RejectionReason operator|(RejectionReason a, RejectionReason b)
{
	return static_cast<RejectionReason>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

// What one curator thinks of a piece of content. It travels as a text: "V_user_seconds" or "R_user_seconds_reason", after "A_"
// for an administrator. So a user id with an underscore does not read back.
struct CurationVote {
	static std::optional<CurationVote> TryParse(std::string_view rawString);
	std::string ToString() const;

	bool IsValidationVote() const { return !RejectionReason; }

	// A curator has one vote.
	bool operator==(const CurationVote& other) const { return UserId == other.UserId; }

	std::string UserId;
	DateTime VoteTime;
	bool IsAdminVote = false;
	std::optional<Orvel::RejectionReason> RejectionReason;
};

// The first vote of each curator. One empty entry stands for all that could not be read.
struct CurationVotes : std::vector<std::optional<CurationVote>> {
	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

} // namespace Orvel
