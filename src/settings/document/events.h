#pragma once

// The kinds of timed event. A look-up reads the installed document unless it is given another. What it finds there lasts as
// long as that document, so copy it before a wait; what it does not find is logged, and null.

#include "data/ids.h"
#include "orvel/models/bosses.h"
#include "orvel/models/ranked.h"
#include "settings/document/server_event.h"

namespace SkuSettings {
const Sku& Current();
}

struct EmptyMetadata {
	void ReadJson(const Json&, JsonReader&) {}
	void WriteJson(Json& json, JsonWriter& writer) const;
};

// Of a type that this build does not know.
struct UnknownEvent : ServerEvent<EmptyMetadata> {};

struct ServerMaintenanceEvent : ServerEvent<EmptyMetadata> {
	static constexpr std::string_view kKey = "maintenance";
};

struct BossBattleMetadata {
	// Keys of the document's tables of bosses.
	std::string bossSettings;
	std::string bossRewards;

	// The screens show the event as over this long before it is.
	TimeSpan endGraceTime = 15min;

	FIELDS(bossSettings, bossRewards, endGraceTime)
};

struct BossBattleEvent : ServerEvent<BossBattleMetadata> {
	static constexpr std::string_view kKey = "bossBattle";
	static constexpr bool kDisableOnMaintenance = true;

	struct Stage {
		int index = -1;
		const Orvel::BossStageSettings* settings = nullptr;
	};

	// It has a first stage, and rewards.
	bool IsValid(const Sku& sku) const override;

	const Orvel::BossSettings* GetSettings(const Sku& sku = SkuSettings::Current()) const;
	const Orvel::BossStageSettings* GetStageSettings(int stage, const Sku& sku = SkuSettings::Current()) const;
	const Orvel::BossRewards* GetRewards(const Sku& sku = SkuSettings::Current()) const;
	std::vector<CardId> GetBannedCards(const Sku& sku = SkuSettings::Current()) const;

	// The first stage that this score does not complete, or else the last.
	Stage FindStageSettingsFromGlobalScore(int64_t globalScore, const Sku& sku = SkuSettings::Current()) const;

	// The event's first day is 1.
	int GetDailyId(DateTime now = ZuvTimeUtil::OnlineTime()) const;

	// To midnight UTC, whenever the event began.
	TimeSpan GetTimeTillNextDay(DateTime now = ZuvTimeUtil::OnlineTime()) const;
};

struct RankedSeasonMetadata {
	static constexpr int kSeasonsInCycle = 9;

	// Which season's art and rewards are used: 1 to 9, and then 1 again.
	int SeasonNumber() const { return (int64_t{seasonNumber} - 1) % kSeasonsInCycle + 1; }

	int seasonNumber = 0;
	std::string tierSettings = "default";

	// The screens show the season as over this long before it is.
	TimeSpan endGraceTime = 15min;
	std::string stormIdOverride;

	FIELDS(seasonNumber, tierSettings, endGraceTime, stormIdOverride)
};

// Whether a player has rewards to claim is for the player's ranked wallet to say.
struct RankedSeasonEvent : ServerEvent<RankedSeasonMetadata> {
	static constexpr std::string_view kKey = "rankedSeason";
	static constexpr bool kDisableOnMaintenance = true;

	using Tiers = OrderedMap<int32_t, Orvel::RankedSeasonTierSettings>;

	int64_t SeasonId() const { return GetLongId(); }

	// With the season's number in place of "{{SEASON_N}}". The table is made once, and lasts as long as the event.
	const Tiers* GetTiersSettings(const Sku& sku = SkuSettings::Current()) const;
	const Orvel::RankedSeasonTierSettings* GetTierSettings(int tier, const Sku& sku = SkuSettings::Current()) const;

private:
	const Tiers* FindTiers(const Sku& sku) const;

	mutable std::optional<Tiers> tiersSettings;
};

struct PatchNotesMetadata {
	std::string version;
	std::string locsKeyOverride;
	std::string bannerKeyOverride;

	FIELDS(version, locsKeyOverride, bannerKeyOverride)
};

struct PatchNotesEvent : ServerEvent<PatchNotesMetadata> {
	static constexpr std::string_view kKey = "patchNotes";

	std::string LocsKey() const;

	// The banner's loader puts the resolution in place of "{{RES}}".
	std::string BannerKey() const;
};

struct StormSetMetadata {
	std::string stormIdOverride;

	FIELDS(stormIdOverride)
};

// Names the storm of all matches, but for ranked ones in a season that has its own.
struct StormSetEvent : ServerEvent<StormSetMetadata> {
	static constexpr std::string_view kKey = "stormSet";
};

struct IapEventMetaData {
	OrderedMap<std::string, bool> productIDs;

	FIELDS(productIDs)
};

struct LimitedTimeStoreItems : ServerEvent<IapEventMetaData> {
	static constexpr std::string_view kKey = "limitedTimeIap";

	bool IsItemEnabled(std::string_view storeItemName) const;
	std::vector<std::string> GetEnabledItemNames() const;
};
