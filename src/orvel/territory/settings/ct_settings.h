#pragma once

#include "orvel/boss_rush/leaderboard_reward.h"
#include "orvel/territory/settings/map_generation_settings.h"

namespace Orvel {

NAMED_ENUM(NodeType, int32_t, None = -1, Regular, BonusReward, GoldenBanner);
NAMED_ENUM(GuildStance, uint8_t, Undefined, Casual, Competitive);

struct BaseGuildMetadata {
	// The stance goes by its name, also where other enumerations go by number.
	void WriteJson(Json& json, JsonWriter& writer) const;

	GuildStance stance = GuildStance::Undefined;

	FIELDS(stance)
};

struct RelicSettings {
	int32_t MaxSelectable = 4;
	int32_t MaxToSelectFrom = 7;

	FIELDS(MaxSelectable, MaxToSelectFrom)
};

struct TicketSettings {
	int32_t Start() const { return RefilCount; }

	int32_t Max = 9;
	TimeSpan RefilInterval = 24h;
	int32_t RefilCount = 3;
	int32_t GuildShareMax = 20;
	int32_t PurchasePerInterval = 1;
	int32_t GuildTicketAllowancePerRefilInterval = 6;

	FIELDS(Max, RefilInterval, RefilCount, GuildShareMax, PurchasePerInterval, GuildTicketAllowancePerRefilInterval)
};

struct ScoringSettings {
	int32_t Capture = 10;
	TimeSpan HoldInterval = 1h;
	int32_t Hold = 10;
	TimeSpan HoldScoringPeriod = 24h;

	FIELDS(Capture, HoldInterval, Hold, HoldScoringPeriod)
};

// How a capture score decays: multiplier i applies from i intervals after the capture.
struct ScoreIncrementSettings {
	bool HasMultipliers() const { return DegradationMultipliers && !DegradationMultipliers->empty(); }

	// How long after a capture the last multiplier applies; nothing when scores do not decay step by step.
	std::optional<TimeSpan> GetMaxTileHeld() const;

	std::optional<std::vector<float>> DegradationMultipliers;
	TimeSpan DegradationIntervals = 1h;

	FIELDS(DegradationMultipliers, DegradationIntervals)
};

struct CompetitiveCtSettings {
	TimeSpan MinimumAccountAge = 4h;
	TimeSpan SignupCooldown = 24h;
	TimeSpan SignupPeriod = std::chrono::days(6);

	FIELDS(MinimumAccountAge, SignupCooldown, SignupPeriod)
};

struct LeaderboardRewards {
	using Brackets = std::optional<std::vector<LeaderboardReward>>;

	Brackets LocalPlayers;
	Brackets LocalTeams;
	Brackets GlobalPlayers;
	Brackets GlobalTeams;

	FIELDS(LocalPlayers, LocalTeams, GlobalPlayers, GlobalTeams)
};

struct BonusRewards {
	std::optional<std::vector<int32_t>> TeamTrophies;
	Vessa::MaybeText PersonalTicketReward;
	TimeSpan Interval = 24h;

	FIELDS(TeamTrophies, PersonalTicketReward, Interval)
};

struct CtRewardCounts {
	bool operator==(const CtRewardCounts&) const = default;

	int32_t DuziviRudid = 0;
	int32_t TeamTrophies = 0;

	FIELDS(DuziviRudid, TeamTrophies)
};

struct TerritoryContestRewardSettings {
	CtRewardCounts FirstVictory;
	CtRewardCounts ReplayVictory;
	CtRewardCounts NeutralCapture;
	CtRewardCounts TeamCapture;
	CtRewardCounts OpponentCapture;

	FIELDS(FirstVictory, ReplayVictory, NeutralCapture, TeamCapture, OpponentCapture)
};

// A document may name a tile type and give it null.
template <class Settings>
using ByTileType = OrderedMap<CtTileType, std::optional<Settings>>;

// What every territory event has. The document is not ours, so read it leniently: a null record then keeps its defaults.
struct CtSettings : Record {
	// Drops a decay that cannot work, and keeps the sign-up times within their limits.
	void ValidateBase();
	void AfterRead(JsonReader&) override { ValidateBase(); }

	// The decay of a tile's score; null when there is none.
	virtual const ScoreIncrementSettings* GetScoreIncrements(std::optional<CtTileType> tileType) const;

	std::optional<OrderedMap<NodeType, ScoringSettings>> NodeTypeScoring;
	int32_t MaxGuilds = 6;
	TicketSettings Tickets;
	int32_t GuildMaxSize = 0;
	std::optional<ScoreIncrementSettings> ScoreIncrements;
	std::optional<std::vector<int32_t>> StartNodes;
	std::optional<Vessa::Texts> GuildIdBlacklist;
	int32_t RequiredForCompetitive = 5;
	CompetitiveCtSettings Competitive;

	FIELDS(NodeTypeScoring, MaxGuilds, Tickets, GuildMaxSize, ScoreIncrements, StartNodes, GuildIdBlacklist,
		RequiredForCompetitive, Competitive)
};

// A territory event on a map of hexagons.
struct HexfallCtSettings : CtSettings {
	static constexpr TimeSpan MinScoringInterval = 30min;

	// Fills the missing sections, drops decays that cannot work, and raises hold intervals that are too short.
	void Validate();
	void AfterRead(JsonReader& reader) override;

	// The tile type's own decay, else that of regular tiles, else the event's.
	const ScoreIncrementSettings* GetScoreIncrements(std::optional<CtTileType> tileType) const override;

	// At least 1; halves round to the even neighbour.
	int32_t GetGoldmereBonusRewards(int32_t baseReward) const;

	int32_t MapSize = 7;
	RelicSettings Relics;
	std::optional<ByTileType<TerritoryContestRewardSettings>> RewardSettings;
	std::optional<ByTileType<ScoringSettings>> TileTypeScoring;
	std::optional<ByTileType<ScoreIncrementSettings>> TileScoreIncrements;
	std::optional<CtMapGenerationSettings> MapGenerationSettings;
	Orvel::LeaderboardRewards LeaderboardRewards;
	float GoldmereMultiplier = 0.25f;
	std::optional<Orvel::BonusRewards> BonusRewards;

	FIELDS_WITH_BASE(CtSettings, MapSize, Relics, RewardSettings, TileTypeScoring, TileScoreIncrements, MapGenerationSettings,
		LeaderboardRewards, GoldmereMultiplier, BonusRewards)
};

} // namespace Orvel
