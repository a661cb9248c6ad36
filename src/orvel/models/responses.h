#pragma once

// A refusal is a reply like any other: ask Success(). Only an invalid session is thrown.

#include "orvel/models/quests.h"
#include "orvel/models/store.h"

namespace Orvel {

struct EndpointResponseBase {
	// An empty error is an error too.
	bool Success() const { return !Error; }

	MaybeText Error;

	FIELDS(Error)
};

using EmptyResponse = EndpointResponseBase;

// What every claim reports: what it granted, also in place of spares; the spares, of which the player had enough and got none;
// and the wallets after it.
struct ClaimResponseBase : EndpointResponseBase {
	std::optional<Wallets> Rewards;
	std::optional<Wallets> ShardedRewards;
	std::optional<Wallets> NewBalances;

	FIELDS_WITH_BASE(EndpointResponseBase, Rewards, ShardedRewards, NewBalances)
};

struct GetQuestsResponse : EndpointResponseBase {
	bool Success() const { return !Error && PlayerQuests; }

	std::optional<ActiveQuests> PlayerQuests;

	FIELDS_WITH_BASE(EndpointResponseBase, PlayerQuests)
};

struct ClaimQuestsResponse : ClaimResponseBase {
	std::optional<ActiveQuests> PlayerQuests;
	std::optional<ActiveQuest> NewQuest;

	FIELDS_WITH_BASE(ClaimResponseBase, PlayerQuests, NewQuest)
};

struct RerollQuestResponse : GetQuestsResponse {
	bool Success() const { return GetQuestsResponse::Success() && NewQuest; }

	std::optional<ActiveQuest> NewQuest;

	FIELDS_WITH_BASE(GetQuestsResponse, NewQuest)
};

struct RewardsClaimResponse : ClaimResponseBase {
	bool Success() const { return !Error && Rewards && NewBalances; }
};

using ClaimAchievementResponse = RewardsClaimResponse;

struct ClaimedAchievementsResponse : EndpointResponseBase {
	Texts ClaimedIds;

	FIELDS_WITH_BASE(EndpointResponseBase, ClaimedIds)
};

struct DailyRewardsClaimResponse : RewardsClaimResponse {
	DateTime NextClaimTime;
	int32_t CurrentRewardIndex = -1;

	FIELDS_WITH_BASE(RewardsClaimResponse, NextClaimTime, CurrentRewardIndex)
};

struct DailyStoreGetResponse : EndpointResponseBase {
	bool Success() const { return !Error && DailyStoreInfo; }

	std::optional<Orvel::DailyStoreInfo> DailyStoreInfo;

	FIELDS_WITH_BASE(EndpointResponseBase, DailyStoreInfo)
};

struct DailyStoreClaimResponse : ClaimResponseBase {
	bool Success() const { return !Error && DailyStoreInfo && Rewards; }

	std::optional<Orvel::DailyStoreInfo> DailyStoreInfo;

	FIELDS_WITH_BASE(ClaimResponseBase, DailyStoreInfo)
};

struct OpenCardPackResponse : ClaimResponseBase {
	bool Success() const { return !Error && Rewards; }
};

} // namespace Orvel
