#pragma once

#include "menus/lobby/lobby_records.h"
#include "user/save/activity_saves.h"

// What a record asks of the lobby.
struct LobbyPlan {
	enum class Way { InProcess, HostedAI, Search, PrivateHost, PrivateGuest };

	// Throws std::invalid_argument for no record, and for one that the lobby does not know.
	static LobbyPlan Of(const MenuDataPtr& record);

	template <class Record>
	const Record* As() const
	{
		return dynamic_cast<const Record*>(record.get());
	}

	GameType Type() const { return record->gameInfo.GameType; }

	// Whether the match can run in this process instead. Any other gets its prize from its host alone.
	bool CanDoWithoutServer() const { return As<TutorialLobbyMenuData>(); }

	// The match effects that each side is shown with.
	bool ShowsEffects() const;
	std::vector<MatchEffectId> PlayerEffects() const;
	std::vector<MatchEffectId> OpponentEffects() const;

	// Both, the opponent's first and each once.
	std::vector<MatchEffectId> AllEffects() const;

	std::shared_ptr<const LobbyMenuData> record;
	Way way = Way::InProcess;
	PlayedGamesData::PlayedGame lastPlayed;

	// A duel has no match effects, and no way back once the opponent is there.
	bool isDuel = false;
};
