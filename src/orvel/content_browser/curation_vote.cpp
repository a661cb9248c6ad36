/*
 * Converts curation votes to and from their text form, and lists of them to and from JSON.
 * ReadJson hands each text to TryParse and WriteJson uses ToString, so the two must agree on
 * prefixes, separator and order of parts. A text that cannot be read gives an empty optional
 * instead of an error, and the list keeps one such entry.
 */
#include "orvel/content_browser/curation_vote.h"

#include "common/basics/strings.h"
#include "engine/core/json.h"
#include "orvel/utils/date_time_extensions.h"

#include <fmt/core.h>

#include <algorithm>

namespace Orvel {
namespace {

using namespace DateTimeExtensions;

constexpr char kSeparator = '_';
constexpr std::string_view kAdminPrefix = "A_";
constexpr std::string_view kRejectionPrefix = "R_";
constexpr std::string_view kValidationPrefix = "V_";

std::optional<DateTime> TryGetVoteTime(std::string_view text)
{
	constexpr int64_t kFirst = ToUnixTimeSeconds(DateTime());
	constexpr int64_t kLast = ToUnixTimeSeconds(kEndOfTime);

	const auto seconds = Strings::Parse<int64_t>(text);
	// Checked before the addition, so that a huge number cannot carry the time out of DateTime's
	// range.
	if (!seconds || *seconds < kFirst || *seconds > kLast)
		return std::nullopt;
	return kUnixEpoch + std::chrono::seconds(*seconds);
}

} // namespace

std::optional<CurationVote> CurationVote::TryParse(std::string_view rawString)
{
	const bool byAdmin = rawString.starts_with(kAdminPrefix);
	if (byAdmin)
		rawString.remove_prefix(kAdminPrefix.size());

	// "A_R_u1_1700000000_5" has lost its "A_" by now and gives R, u1, 1700000000 and 5, the flags
	// 1 and 4.
	const std::vector<std::string> parts = Strings::Split(rawString, kSeparator);
	const bool validates = rawString.starts_with(kValidationPrefix) && parts.size() == 3;
	const bool rejects = rawString.starts_with(kRejectionPrefix) && parts.size() == 4;
	if (!validates && !rejects)
		return std::nullopt;

	const auto time = TryGetVoteTime(parts[2]);
	const auto reason = rejects ? Strings::Parse<int32_t>(parts[3]) : std::nullopt;
	if (parts[1].empty() || !time || (rejects && !reason))
		return std::nullopt;

	CurationVote vote = {.UserId = parts[1], .VoteTime = *time, .IsAdminVote = byAdmin};
	if (reason)
		vote.RejectionReason = static_cast<Orvel::RejectionReason>(*reason);
	return vote;
}

std::string CurationVote::ToString() const
{
	std::string text = fmt::format("{}{}{}{}{}", IsAdminVote ? kAdminPrefix : "",
		RejectionReason ? kRejectionPrefix : kValidationPrefix, UserId, kSeparator, ToUnixTimeSeconds(VoteTime));
	if (RejectionReason)
		text += kSeparator + std::to_string(static_cast<int32_t>(*RejectionReason));
	return text;
}

void CurationVotes::ReadJson(const Json& json, JsonReader& reader)
{
	if (!json.is_array())
		return reader.Fail("expected a list of votes");

	clear();
	for (const Json& entry : json) {
		auto vote = entry.is_string() ? CurationVote::TryParse(entry.get_ref<const std::string&>()) : std::nullopt;
		// Votes are equal when their users are, and two empty optionals are equal too: "V_a_1",
		// "R_a_2_4", "x", 7 leave a's first vote and one empty entry.
		if (std::ranges::find(*this, vote) == end())
			push_back(std::move(vote));
	}
}

void CurationVotes::WriteJson(Json& json, JsonWriter&) const
{
	json = Json::array();
	// An empty entry becomes null, which reads back as an empty entry.
	for (const auto& vote : *this)
		json.push_back(vote ? Json(vote->ToString()) : Json());
}

} // namespace Orvel
