/*
 * Models a published piece of content, with its statistics, round range and votes, and the wider
 * record that curators get. The field names exist twice: as constants for whoever addresses a
 * single field, and as the names that each FIELDS list gives. Nothing ties the two together but
 * their spelling, so a renamed field has to change in both places. Both content records replace
 * the default way of writing JSON with WriteJson, which sends their field lists through
 * WriteWithEnumNumbers.
 */
#pragma once

#include "orvel/content_browser/availability_score.h"
#include "orvel/content_browser/curation_vote.h"
#include "orvel/utils/unix_dates.h"
#include "vessa/utils/values.h"

// The fields of a piece of content, as the server and its search index name them.
namespace Orvel::PlayerContentVariables {

// Also the starting value of firstWin and latestWin in PlayerContentStats.
inline constexpr char WinnerPrefix[] = "id_";

inline constexpr char id[] = "id";
inline constexpr char owner[] = "owner";
inline constexpr char map[] = "map";
// PlayerContentInfo holds this field in contentName for every kind of content, not just for
// challenges.
inline constexpr char challengeName[] = "challengeName";
// Only the curation record has this field, where the member is called creationTime.
inline constexpr char createdAt[] = "createdAt";
inline constexpr char gameVersion[] = "gameVersion";
inline constexpr char gameVersionNumber[] = "gameVersionNumber";
inline constexpr char latestVersionBeaten[] = "latestVersionBeaten";
inline constexpr char pageFile[] = "pageFile";
inline constexpr char isUnlosable[] = "isUnlosable";
inline constexpr char isUnwinable[] = "isUnwinable";
inline constexpr char isDeleted[] = "isDeleted";
inline constexpr char availabilityScore[] = "availabilityScore";
inline constexpr char curations[] = "curations";
inline constexpr char validationCount[] = "validationCount";
inline constexpr char rejectionCount[] = "rejectionCount";
// The dotted names follow the nesting of the record: "stats.plays" is the field plays inside the
// member stats.
inline constexpr char plays[] = "stats.plays";
inline constexpr char playsUnique[] = "stats.playsUnique";
inline constexpr char wins[] = "stats.wins";
inline constexpr char winsUnique[] = "stats.winsUnique";
inline constexpr char losses[] = "stats.losses";
inline constexpr char lossesUnique[] = "stats.lossesUnique";
inline constexpr char upvotes[] = "stats.upvotes";
inline constexpr char restarts[] = "stats.restarts";
inline constexpr char firstWin[] = "stats.firstWin";
inline constexpr char latestWin[] = "stats.latestWin";
inline constexpr char startRound[] = "properties.startRound";
inline constexpr char endRound[] = "properties.endRound";

} // namespace Orvel::PlayerContentVariables

namespace Orvel {

// Records hold the number of a kind, not its name, so the existing numbers must not shift when a
// kind is added. A new kind also needs a case in GetEsIndex, which throws for one that it does not
// list.
NAMED_ENUM(ContentType, uint8_t, Challenge, Voyage, Map, Game);

// The name of the search index that holds this kind.
std::string_view GetEsIndex(ContentType contentType);

// The content browser's records give their enumerations as numbers, whoever writes them.
void WriteWithEnumNumbers(FieldView fields, Json& json);

struct PlayerContentStats {
	bool operator==(const PlayerContentStats&) const = default;

	int32_t plays = 0;
	int32_t playsUnique = 0;
	int32_t wins = 0;
	int32_t winsUnique = 0;
	int32_t losses = 0;
	int32_t lossesUnique = 0;
	int32_t upvotes = 0;
	int32_t restarts = 0;
	// Without a winner this is the bare prefix "id_" and not null, so a null check alone does not
	// tell whether anyone has won.
	Vessa::MaybeText firstWin = PlayerContentVariables::WinnerPrefix;
	Vessa::MaybeText latestWin = PlayerContentVariables::WinnerPrefix;

	FIELDS(plays, playsUnique, wins, winsUnique, losses, lossesUnique, upvotes, restarts, firstWin, latestWin)
};

struct PlayerContentProperties {
	int32_t startRound = 0;
	int32_t endRound = 0;
	bool isExtreme = false;

	FIELDS(startRound, endRound, isExtreme)
};

// Describes one thing that a player has published.
struct PlayerContentInfo {
	void WriteJson(Json& json, JsonWriter& writer) const;

	Vessa::MaybeText id;
	Vessa::MaybeText owner;
	Vessa::MaybeText contentName;
	Vessa::MaybeText map;
	int32_t gameVersionNumber = 0;
	Vessa::MaybeText gameVersion;
	int32_t latestVersionBeaten = 0;
	PlayerContentStats stats;
	bool pageFile = false;
	bool isUnlosable = false;
	bool isUnwinable = false;
	bool isDeleted = false;
	PlayerContentProperties properties;
	ContentType contentType = ContentType::Challenge;
	int32_t voyageDifficulty = 0;
	bool isArcadePlayer = false;
	bool isNetflixPlayer = false;
	AvailabilityScore availabilityScore;
	std::optional<CurationVotes> curations;
	int32_t validationCount = 0;
	int32_t rejectionCount = 0;

	// AccoladeExtensions makes sense of these two.
	std::optional<OrderedMap<std::string, int64_t>> rawAccolades;
	// WriteContent removes the key when this is absent. It takes no such step for curations or
	// rawAccolades.
	std::optional<OrderedMap<std::string, Vessa::MaybeText>> topContributors;

	// WriteJson works from this list, so a new member is not written until it is named here as
	// well.
	FIELDS(id, owner, Named("challengeName", contentName), map, gameVersionNumber, gameVersion, latestVersionBeaten, stats,
		pageFile, isUnlosable, isUnwinable, isDeleted, properties, contentType, voyageDifficulty, isArcadePlayer, isNetflixPlayer,
		availabilityScore, curations, validationCount, rejectionCount, rawAccolades, topContributors)
};

struct ReportInfo {
	DateTime ReportTime;
	RejectionReason ReportReason = {};
	Vessa::MaybeText UserId;

	FIELDS(ReportTime, ReportReason, UserId)
};

// A piece of content as the curators see it. The earlier one comes first.
struct PlayerContentCurationInfo : PlayerContentInfo {
	// An absent list and an empty one both count as 0.
	int32_t ReportsCount() const { return reports ? static_cast<int32_t>(reports->size()) : 0; }
	// Only the time counts, so two different records created at the same moment are equivalent,
	// and a sorted set would keep just one of them. As the operator is not defaulted, it brings no
	// == with it.
	std::weak_ordering operator<=>(const PlayerContentCurationInfo& other) const { return creationTime <=> other.creationTime; }
	// Hides the base's method and does not override it, since neither is virtual. A call through a
	// PlayerContentInfo reference therefore leaves out reports and createdAt.
	void WriteJson(Json& json, JsonWriter& writer) const;

	std::optional<std::vector<ReportInfo>> reports;
	UnixDateTime creationTime;

	FIELDS_WITH_BASE(PlayerContentInfo, reports, Named("createdAt", creationTime))
};

} // namespace Orvel
