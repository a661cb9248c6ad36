/*
 * Answers whether replacing one save with another would lose something. Each save is turned into
 * JSON, its members are picked by name from the lists below, and the two results are compared
 * member by member, down through nested values. The comparison runs one way: the first save must
 * cover the second, while whatever it has beyond that is ignored. The two public functions differ
 * only in whether the kTraces members take part.
 */
#include "user/save/save_comparison.h"

#include "engine/core/json.h"
#include "user/save/player_save_data.h"

#include <fmt/core.h>

namespace {

// Every member of PlayerSaveData stands in one of these lists.

// What every write stamps, and what is chosen anew all the time.
constexpr std::string_view kStamps[] = {"savedByGameVersion", "miscId", "timeStamp", "selectedDeckId", "lastPlayedGames"};

// What was only looked at, counted for analytics or copied from the services.
constexpr std::string_view kTraces[] = {"lastSeenRateGamePrompt", "hasWonLastGame", "seenDailyChallengeId", "seenChallengeTabId",
	"seenBossBattleId", "seenDailyRewardIndex", "seenRankedSeason", "lastSeenDailyStoreDay", "seenCards", "seenGameModes",
	"seenEmotes", "seenStoreCosmetics", "featsCache", "rankedCache", "dailyRewardSaveData", "bossBattleSaveData", "gameIndex",
	"analyticAdventureChoiceCount"};

// Compared by both public functions. The names must match the keys that ToJsonText writes.
constexpr std::string_view kProgress[] = {"version", "savedDecks", "savedDeckWins", "receivedPreBuiltDecks", "hasSeenTutorial",
	"tutorialStage", "tutorialGroup", "hasPurchasedInitialPack", "hasPurchasedAdventurePack", "neverShowRateGamePrompt",
	"unlockedGameModes", "claimedInboxItems", "deletedPatchNotes", "autoAttackEnabled", "canShowPrivateMatchCode",
	"useMobileSettings", "selectedAvatarId", "nexus", "rawSelectedEmotes", "fastForwardSlider", "lunetSaveData",
	"lunetPrologueSaveData", "tutorialSaveData", "trainingSaveData", "lancersBattlegroundSaveData", "starterCampaign1SaveData",
	"starterCampaign2SaveData", "starterCampaign3SaveData", "starterCampaign4SaveData", "lastDailyAdWatch", "pendingDailyAdWatch",
	"isPendingChangeOfPaceFeat", "isPendingNoAdditivesNecessaryFeat"};

bool Names(std::span<const std::string_view> list, std::string_view member)
{
	return std::ranges::count(list, member) > 0;
}

// Stamps are dropped silently. A member in none of the lists throws, with or without traces, so a
// new member must be listed before any comparison can run.
Json MembersOf(const PlayerSaveData& save, bool withTraces)
{
	const Json all = Json::parse(ToJsonText(save));
	Json chosen = Json::object();
	for (const auto& [name, value] : all.items()) {
		if (Names(kProgress, name) || (withTraces && Names(kTraces, name)))
			chosen[name] = value;
		else if (!Names(kTraces, name) && !Names(kStamps, name))
			throw std::logic_error(fmt::format("Say in save_comparison.cpp whether a player would miss \"{}\"", name));
	}
	return chosen;
}

// Every member of a list, and no smaller number.
bool PartHoldsAllOf(const Json& part, const Json& other)
{
	// A null in the other save asks for nothing. Any other value needs its key in the part, even a
	// 0 or a false: {} does not hold {"a": 0}.
	if (part.is_object() && other.is_object()) {
		return std::ranges::all_of(other.items(), [&](const auto& member) {
			return member.value().is_null() ||
				(part.contains(member.key()) && PartHoldsAllOf(part[member.key()], member.value()));
		});
	}
	// Order and repeats do not matter, so [1, 2] holds [2, 2]. Members must be equal, however: [4]
	// does not hold [3], though 4 alone covers 3.
	if (part.is_array() && other.is_array())
		return std::ranges::all_of(other, [&](const Json& member) { return std::ranges::find(part, member) != part.end(); });
	if (part.is_number() && other.is_number())
		return part >= other;
	// A false or an empty text is nothing to lose, so true covers false but false does not cover
	// true.
	return part == other || other == Json(false) || other == Json("");
}

} // namespace

bool SaveComparison::HoldsAllOf(const PlayerSaveData& save, const PlayerSaveData& other)
{
	return PartHoldsAllOf(MembersOf(save, true), MembersOf(other, true));
}

bool SaveComparison::HoldsProgressOf(const PlayerSaveData& save, const PlayerSaveData& other)
{
	return PartHoldsAllOf(MembersOf(save, false), MembersOf(other, false));
}
