#pragma once

// The text that travels with an entry of a leaderboard: "av,13;ts,250;medals,5:2#7:1". The services write it, the game reads it.

#include "common/records/cosmetic_id.h"
#include "data/medals.h"
#include "engine/core/clock.h"

#include <optional>

// Keys with their values, in the order in which they were added. Nothing is escaped.
class MetadataBuilder {
public:
	static constexpr char kMetadataSeparator = ';';
	static constexpr char kKvpSeparator = ',';

	// Throws std::invalid_argument when a key occurs twice.
	explicit MetadataBuilder(std::string_view source = {});

	// An empty value, like the number 0, removes the key. An empty key is a std::invalid_argument.
	void Set(const std::string& key, const std::string& value);
	void Set(const std::string& key, int64_t value);

	std::optional<std::string> Get(std::string_view key) const;
	std::optional<int32_t> TryGetInt(std::string_view key) const;
	std::optional<int64_t> TryGetLong(std::string_view key) const;

	// Nothing without entries.
	std::optional<std::string> ToString() const;

private:
	OrderedMap<std::string, std::string> metadatas;
};

// What any entry says: when it was made, which orders equal scores.
struct BaseLeaderboardMetadata {
	static constexpr const char* kTimeStampKey = "ts";

	// Sorts after every real one.
	static constexpr int64_t kNoTimeStamp = INT64_MAX;

	// Also takes the form {"timeStamp": 250}. A text without a readable one gives kNoTimeStamp.
	static int64_t GetTimeStamp(std::string_view metadataString);

	// A text with the time stamp alone.
	std::string Write() const;

	void SetDate(DateTime dateTime);

	// In milliseconds since 1970.
	int64_t timeStamp = 0;
};

// What an entry of a boss's leaderboard says of its player.
struct BossBattleLeaderboardMetadata : BaseLeaderboardMetadata {
	static constexpr const char* kMetadataAvatarKey = "av";
	static constexpr const char* kMetadataMedalsKey = "medals";
	static constexpr char kMetadataMedalsSeparator = '#';
	static constexpr char kMetadataMedalsCountSeparator = ':';
	static constexpr int kMedalDisplayCount = 3;

	// Strangers wrote the text: whatever cannot be read keeps its default.
	static BossBattleLeaderboardMetadata Read(std::string_view rawMetadata);

	std::string Write() const;

	CosmeticId avatarId = CosmeticId::AvatarBaseScout;
	std::vector<MedalCountData> medals;
};
