#pragma once

#include "local_services/economy/calendar.h"
#include "simbridge/model/player_info.h"

#include <functional>

class LocalServices;

namespace Local {

// What the host fixes when the first player of a match arrives. A match counts for the day, the season and the event in which
// it began.
struct MatchTerms {
	enum class Opponent { Person, FriendlyAI, AI, StrongAI };

	// Only a campaign is taken from the descriptor that the client sent. Nothing when that is not of the lobby's type, or names
	// a step that its campaign lacks, or when the content cannot make the match.
	static std::optional<MatchTerms> Settle(LocalServices& services, GameType type, Opponent opponent, const GameInfo& asked);

	GameInfo gameInfo;
	int challengeDay = 0;
	Season season;
	BossEvent bossEvent;
	int bossDay = 0;
	std::string stormId;

	// Nothing when two people play.
	std::optional<SimBridge::PlayerInfo> aiSetup;

	// Turns what a client sent into what is played; nothing refuses it.
	std::function<std::optional<SimBridge::PlayerInfo>(SimBridge::PlayerInfo)> settleSetup;

	// The player may use its hero and cards without owning them.
	std::optional<DeckSaveData> lentDeck;
};

} // namespace Local
