#pragma once

#include "common/basics/messaging.h"
#include "engine/core/task.h"
#include "orvel/models/responses.h"

class ZuvPlayer;

namespace User {

// One row of a list of quests.
struct QuestDisplayDetails {
	// The daily quests, then the weekly ones.
	static std::vector<QuestDisplayDetails> ParseActiveQuests(const std::optional<Orvel::ActiveQuests>& activeQuests);

	Orvel::QuestPeriod Period() const { return IsDaily ? Orvel::QuestPeriod::Daily : Orvel::QuestPeriod::Weekly; }

	Orvel::ActiveQuest ActiveQuest;
	bool IsDaily = false;
};

// A quest whose score has moved.
struct ProgressedQuest {
	QuestDisplayDetails quest;
	int32_t previousScore = 0;
};

// The player's daily and weekly quests, as the game services last told them. It is a part of its player.
class PlayerQuestsManager {
public:
	struct QuestReplaced : Message<> {};

	explicit PlayerQuestsManager(ZuvPlayer& player) : player(player) {}
	PlayerQuestsManager(const PlayerQuestsManager&) = delete;

	// The last fetch succeeded.
	bool HasValidCache() const { return isValidCache; }

	// Those who ask while a fetch is under way share it.
	Task<> RefreshCache();

	// The same, but a failure of the services is logged. Gives HasValidCache().
	Task<bool> TryRefreshCache();

	// Fetches first when the cache is not valid. When that fails, gives the last quests known.
	Task<std::optional<Orvel::ActiveQuests>> GetQuests();

	// The quests that were unfinished at the previous call and have moved since.
	std::vector<ProgressedQuest> UpdateQuestProgress();

	void UpdateCachedActiveQuests(std::optional<Orvel::ActiveQuests> activeQuests);

	// A refusal is a reply. A blank id fails with std::invalid_argument.
	Task<Orvel::ClaimQuestsResponse> ClaimQuest(std::string questId);
	Task<Orvel::RerollQuestResponse> RerollQuest(std::string questId);

private:
	Task<> Fetch();

	ZuvPlayer& player;
	bool isValidCache = false;
	std::optional<Orvel::ActiveQuests> cachedActiveQuests;
	OrderedMap<std::string, int32_t> previousQuestProgress;
	Task<> refreshCacheTask;

	// Calls of UpdateCachedActiveQuests.
	int64_t updates = 0;
};

} // namespace User
