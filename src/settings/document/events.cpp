/*
 * Resolves timed events against the settings document. An event's metadata mostly holds keys, and
 * the boss and ranked look-ups follow them into the tables of the Sku they are given. Boss results
 * point into that document, while ranked tiers are expanded into a copy that the event keeps.
 * Patch notes and store items need nothing but their own metadata.
 */
#include "settings/document/events.h"

#include "common/basics/debug.h"
#include "common/basics/enum_text.h"
#include "engine/core/json.h"
#include "settings/document/sku.h"

namespace {

constexpr const char* kDefaultTiers = "default";

// Says so when the event's look-up found nothing.
template <class T>
const T* OrLogMissing(const T* found, const std::string& whatAndEvent)
{
	if (!found)
		QMDebug::LogErrorFormat("Can't find {}! Please verify the event's config in SKU settings.", whatAndEvent);
	return found;
}

// An empty key never reaches the table, so it counts as missing even if the table has an entry
// under "".
template <class T>
const T* FindBossEntry(
	const OrderedMap<std::string, T>& table, std::string_view what, const std::string& key, std::string_view id)
{
	return OrLogMissing(key.empty() ? nullptr : table.Find(key), fmt::format("{} with key '{}' for event ID {}", what, key, id));
}

} // namespace

void EmptyMetadata::WriteJson(Json& json, JsonWriter&) const
{
	// Written as {} so that metadata without fields is still a JSON object.
	json = Json::object();
}

bool BossBattleEvent::IsValid(const Sku& sku) const
{
	// GetStageSettings goes through GetSettings, so this covers missing settings too. If stage 0
	// is not found, the rewards are not looked up or logged.
	return GetStageSettings(0, sku) && GetRewards(sku);
}

const Orvel::BossSettings* BossBattleEvent::GetSettings(const Sku& sku) const
{
	return FindBossEntry(sku.GameEvents.Bosses.Settings, "boss settings", metadata.bossSettings, id);
}

const Orvel::BossRewards* BossBattleEvent::GetRewards(const Sku& sku) const
{
	return FindBossEntry(sku.GameEvents.Bosses.Rewards, "boss rewards", metadata.bossRewards, id);
}

const Orvel::BossStageSettings* BossBattleEvent::GetStageSettings(int stage, const Sku& sku) const
{
	const Orvel::BossSettings* settings = GetSettings(sku);
	// GetSettings has already logged the miss, so no second message is needed.
	if (!settings)
		return nullptr;
	return OrLogMissing(settings->Stages.Find(stage), fmt::format("boss stage settings for stage {} and event ID {}", stage, id));
}

std::vector<CardId> BossBattleEvent::GetBannedCards(const Sku& sku) const
{
	const Orvel::BossSettings* settings = GetSettings(sku);
	if (!settings)
		return {};

	std::vector<CardId> cards;
	for (const std::string& name : settings->BannedCards) {
		// A name that is no known CardId is left out without a log; the other bans still hold.
		if (const auto card = EnumAsString::TryParse<CardId>(name))
			cards.push_back(*card);
	}
	return cards;
}

BossBattleEvent::Stage BossBattleEvent::FindStageSettingsFromGlobalScore(int64_t globalScore, const Sku& sku) const
{
	const Orvel::BossSettings* settings = GetSettings(sku);
	if (!settings)
		return {};

	// Starts at index -1 so that the first look-up is stage 0; with no stages the result stays -1
	// and null. Stages must be numbered without gaps, since the first missing number ends the
	// walk. With completion scores 100, 300 and 600, a score of 300 passes stages 0 and 1 and
	// stops at 2, and 700 also ends at 2.
	Stage reached;
	while (const auto* next = settings->Stages.Find(reached.index + 1)) {
		reached = {.index = reached.index + 1, .settings = next};
		if (globalScore < next->CompletionScore)
			break;
	}
	return reached;
}

int BossBattleEvent::GetDailyId(DateTime now) const
{
	// Days are 24-hour stretches from startDate, not calendar days: 23 hours in is day 1, 24 hours
	// in is day 2. Rounding down makes an hour before the start day 0, where truncation would give
	// 1.
	return floor<std::chrono::days>(now - startDate).count() + 1;
}

TimeSpan BossBattleEvent::GetTimeTillNextDay(DateTime now) const
{
	return ZuvTimeUtil::GetTimeTillNextDay(ZuvTimeUtil::GetTodaysDayCount({}, now), {}, now);
}

const RankedSeasonEvent::Tiers* RankedSeasonEvent::GetTiersSettings(const Sku& sku) const
{
	// Once made, the table is returned whatever sku is passed. Failures are not kept, so each
	// later call tries and logs again.
	if (tiersSettings)
		return &*tiersSettings;

	const Tiers* tiers = FindTiers(sku);
	if (!tiers)
		return nullptr;
	// The wrap in SeasonNumber() needs a number from 1 up: 0 would give (0 - 1) % 9 + 1 = 0, which
	// is no season.
	if (metadata.seasonNumber < 1) {
		QMDebug::LogErrorFormat("Invalid season number metadata: '{}'!", metadata.seasonNumber);
		return nullptr;
	}

	// Season 10 wraps to 1 and is written "01". Replacing in the JSON text reaches every string of
	// the table at once, and reading it back leaves the document itself unchanged.
	const std::string season = fmt::format("{:02}", metadata.SeasonNumber());
	tiersSettings = FromJsonText<Tiers>(Strings::Replace(ToJsonText(*tiers), "{{SEASON_N}}", season));
	return &*tiersSettings;
}

const RankedSeasonEvent::Tiers* RankedSeasonEvent::FindTiers(const Sku& sku) const
{
	const std::string& key = metadata.tierSettings;
	if (key.empty()) {
		QMDebug::LogError("Invalid RankedSeasonEvent metadata on SKU Settings!");
		return nullptr;
	}
	if (!sku.RankedSeason) {
		QMDebug::LogError("Invalid SKU Settings! gameEvents.RankedSeasons.TierSettings shouldn't be null.");
		return nullptr;
	}

	// An empty table counts as missing. Falling back to "default" still logs an error, because the
	// event named a key that gave nothing.
	const auto& tables = sku.RankedSeason->TierSettings;
	if (const Tiers* own = tables.Find(key); own && !own->empty())
		return own;
	if (const Tiers* usual = tables.Find(kDefaultTiers); usual && !usual->empty()) {
		QMDebug::LogErrorFormat("Missing tiers settings with key '{}'! Using default tier settings...", key);
		return usual;
	}
	QMDebug::LogErrorFormat("Invalid or missing tiers settings with key '{}'!", key);
	return nullptr;
}

const Orvel::RankedSeasonTierSettings* RankedSeasonEvent::GetTierSettings(int tier, const Sku& sku) const
{
	// A failed table is logged in there and then again below, this time with the tier.
	const Tiers* tiers = GetTiersSettings(sku);
	const auto* found = tiers ? tiers->Find(tier) : nullptr;
	if (!found)
		QMDebug::LogErrorFormat("Invalid or missing tier settings for tier {} with key '{}'!", tier, metadata.tierSettings);
	return found;
}

std::string PatchNotesEvent::LocsKey() const
{
	return metadata.locsKeyOverride.empty() ? "PatchNotes" + metadata.version : metadata.locsKeyOverride;
}

std::string PatchNotesEvent::BannerKey() const
{
	// Joined with + and not fmt, which would turn the doubled braces into single ones. An override
	// is used whole, without the version.
	return metadata.bannerKeyOverride.empty() ? "Update_" + metadata.version + "_{{RES}}.jpg" : metadata.bannerKeyOverride;
}

bool LimitedTimeStoreItems::IsItemEnabled(std::string_view storeItemName) const
{
	// The pointer tells unlisted from listed as false; both mean not enabled.
	const bool* enabled = metadata.productIDs.Find(storeItemName);
	return enabled && *enabled;
}

std::vector<std::string> LimitedTimeStoreItems::GetEnabledItemNames() const
{
	std::vector<std::string> names;
	for (const auto& [name, enabled] : metadata.productIDs) {
		if (enabled)
			names.push_back(name);
	}
	return names;
}
