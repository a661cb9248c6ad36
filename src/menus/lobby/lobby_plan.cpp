/*
 * Works out from a record's class how the lobby finds its match, what is noted as last played and
 * which effects are shown. Of tries the known classes in turn. The effect lists are made anew at
 * each call, so a later change of way changes them too.
 */
#include "menus/lobby/lobby_plan.h"

#include "engine/core/type_name.h"

LobbyPlan LobbyPlan::Of(const MenuDataPtr& record)
{
	// A null record, or one of a class outside LobbyMenuData, leaves given.record null, so that
	// every As below fails and the throw is reached.
	const LobbyPlan given{.record = std::dynamic_pointer_cast<const LobbyMenuData>(record)};
	const auto duel = [&](Way way, GameType type) { return LobbyPlan{given.record, way, {type}, true}; };
	const auto event = [&](Way way, GameType type) { return LobbyPlan{given.record, way, {type}}; };
	const auto campaign = [&](Way way, GameType type) {
		return LobbyPlan{given.record, way, {type, given.record->gameInfo.CampaignId}};
	};

	if (given.As<RankedLobbyMenuData>())
		return duel(Way::Search, GameType::RankedDuel);
	if (given.As<RankedSeasonLobbyMenuData>())
		return duel(Way::Search, GameType::RankedSeason);
	if (given.As<FakeRankedDuelLobbyMenuData>())
		return duel(Way::HostedAI, GameType::RankedDuel);
	if (given.As<CreatePrivateLobbyMenuData>())
		return duel(Way::PrivateHost, GameType::PrivateMatch);
	if (given.As<JoinPrivateLobbyMenuData>())
		return duel(Way::PrivateGuest, GameType::PrivateMatch);
	if (given.As<DailyChallengeLobbyMenuData>())
		return event(Way::HostedAI, GameType::DailyChallenge);
	if (const auto* boss = given.As<BossBattleLobbyMenuData>())
		return event(boss->localGame ? Way::InProcess : Way::HostedAI, GameType::BossBattle);
	// An offline lesson is also a TutorialLobbyMenuData, so the derived class is asked for inside
	// this branch.
	if (given.As<TutorialLobbyMenuData>())
		return campaign(given.As<OfflineTutorialLobbyMenuData>() ? Way::InProcess : Way::HostedAI, GameType::Tutorial);
	if (given.As<AdventureLobbyMenuData>())
		return campaign(Way::HostedAI, GameType::Adventure);
	if (given.As<OfflineAdventureLobbyMenuData>())
		return campaign(Way::InProcess, GameType::Adventure);
	if (given.As<TrainingLobbyMenuData>())
		return campaign(Way::InProcess, GameType::Training);

	// The argument is used, not given.record, which is null for a foreign class and could not name
	// it.
	const MenuData* unknown = record.get();
	throw std::invalid_argument(
		fmt::format("Opening lobby with invalid {} data type!", unknown ? SimpleTypeName(typeid(*unknown)) : ""));
}

// A hosted lesson keeps its script to itself.
bool LobbyPlan::ShowsEffects() const
{
	return way == Way::InProcess || (!isDuel && !As<TutorialLobbyMenuData>());
}

std::vector<MatchEffectId> LobbyPlan::PlayerEffects() const
{
	return ShowsEffects() ? record->playerOne.matchEffectIds : std::vector<MatchEffectId>();
}

std::vector<MatchEffectId> LobbyPlan::OpponentEffects() const
{
	if (!ShowsEffects())
		return {};
	// Hosted matches have only this list; in this process the second player's own effects are
	// added.
	std::vector<MatchEffectId> effects = record->playerOne.opponentMatchEffectIds;
	if (way == Way::InProcess)
		std::ranges::copy(As<TwoPlayerLobbyMenuData>()->playerTwo.matchEffectIds, std::back_inserter(effects));
	return effects;
}

std::vector<MatchEffectId> LobbyPlan::AllEffects() const
{
	std::vector<MatchEffectId> all;
	// Opponent effects 3 and 5 with player effects 5, -1 and 7 give 3, 5 and 7.
	for (const std::vector<MatchEffectId>& side : {OpponentEffects(), PlayerEffects()}) {
		for (const MatchEffectId& effect : side) {
			if (effect.matchEffectId >= 0 && std::ranges::count(all, effect) == 0)
				all.push_back(effect);
		}
	}
	return all;
}
