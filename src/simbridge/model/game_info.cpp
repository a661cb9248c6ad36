/*
 * Sorts game types into groups, derives their title key and matchmaking bucket, and seeds and
 * reads a GameInfo. The group tests build on each other through IsPublicMatch, so a type added
 * there also becomes multiplayer and ranked.
 */
#include "simbridge/model/game_info.h"

#include "common/random/random.h"

#include <algorithm>
#include <fmt/core.h>

bool GameTypeExtensions::IsMultiplayer(GameType type)
{
	return IsPublicMatch(type) || type == GameType::PrivateMatch;
}

bool GameTypeExtensions::IsSinglePlayer(GameType type)
{
	// A plain complement, so None and undefined values count as single player too.
	return !IsMultiplayer(type);
}

bool GameTypeExtensions::IsPublicMatch(GameType type)
{
	return type == GameType::RankedDuel || type == GameType::RankedSeason;
}

bool GameTypeExtensions::IsRanked(GameType type)
{
	return IsPublicMatch(type) || type == GameType::FakeRankedDuel;
}

bool GameTypeExtensions::CanEarnStatsAndXp(GameType type)
{
	return IsDefined(type) && type != GameType::None && type != GameType::Training && type != GameType::PrivateMatch;
}

std::string GameTypeExtensions::ToTitleLocsKey(GameType type)
{
	if (type == GameType::RankedDuel || type == GameType::FakeRankedDuel)
		return "DUEL";
	if (type == GameType::RankedSeason)
		return "RANKED";
	// The remaining types use their own name in capitals, so Training gives "TRAINING".
	std::string key = ToString(type);
	// The letter is taken as unsigned char because std::toupper is undefined for negative values
	// other than EOF.
	std::ranges::transform(key, key.begin(), [](unsigned char letter) { return std::toupper(letter); });
	return key;
}

std::string GameTypeExtensions::GetMatchmakingBucket(GameType type)
{
	return type == GameType::RankedDuel ? "ranked" : ToString(type);
}

// The leading :: is needed because, inside GameInfo's scope, the member GameType hides the enum of
// that name.
const GameInfo GameInfo::PrivateMatch = {::GameType::PrivateMatch};
const GameInfo GameInfo::RankedDuel = {::GameType::RankedDuel};
const GameInfo GameInfo::FakeRankedDuel = {::GameType::FakeRankedDuel};
const GameInfo GameInfo::RankedSeason = {::GameType::RankedSeason};
const GameInfo GameInfo::Training = {::GameType::Training, ::CampaignId::TrainingCampaign};
const GameInfo GameInfo::BossBattle = {::GameType::BossBattle};

int GameInfo::GetSeed(int currentDailyChallengeId) const
{
	return GameType == ::GameType::DailyChallenge ? currentDailyChallengeId : GlobalRandom().Next();
}

void GameInfo::ReadBinary(BinaryReader& reader)
{
	ReadFields(reader, Fields());
	if (!IsDefined(GameType))
		throw BinaryError(fmt::format("{} doesn't match any valid GameType!", static_cast<int>(GameType)));
}
