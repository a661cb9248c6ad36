#pragma once

#include "simbridge/model/deck_save_data.h"
#include "simbridge/model/game_info.h"

using SerializableVariablePair = VariableMap;

// A match effect, with the variables that it sets on the hero. An id of -1 means none.
struct MatchEffectId {
	static constexpr size_t kMaxVariableCount = 50;

	int matchEffectId = -1;
	SerializableVariablePair modifiedVariables;

	bool operator==(const MatchEffectId&) const = default;
	FIELDS(matchEffectId, ByteCount<kMaxVariableCount>(modifiedVariables))
};

// A consumable for the belt, with the variables that differ from its record.
struct ConsumableId {
	static constexpr size_t kMaxVariableCount = 50;

	int consumableId = -1;
	SerializableVariablePair modifiedVariables;

	bool operator==(const ConsumableId&) const = default;
	FIELDS(consumableId, ByteCount<kMaxVariableCount>(modifiedVariables))
};

// Something that a set-up asked for and may not have. A dedicated server logs the message under kLogTag and
// sends the analytics event that the kind names; anywhere else the removal is silent.
struct SetupRemoval {
	static constexpr std::string_view kLogTag = "Hacker";
	NESTED_ENUM(
		Kind, uint8_t, HackedMatchEffectIds, HackedOpponentMatchEffectIds, HackedConsumableIds, HackedHeroVariableOverrides);

	Kind kind = {};
	size_t count = 0;
	std::string message;

	// What was removed, as the analytics event names it.
	std::string removed;
};

namespace SimBridge {

// What one player brings into a match.
struct PlayerInfo {
	static constexpr const char* kAiVessaId = "NOVESSA_AIPlayer";
	static constexpr size_t kMaxCosmeticCount = 50;

	// As a map: the players veto some, and one of the others is drawn.
	static constexpr int kDrawnMap = -1;

	std::string vessaId;
	std::vector<MatchEffectId> matchEffectIds;

	// In a match against the AI, the session makes these the AI's own.
	std::vector<MatchEffectId> opponentMatchEffectIds;
	std::vector<ConsumableId> consumableIds;
	VariableMap heroVariableOverrides;

	int mapId = 0;
	DeckSaveData deck;
	bool isAIControlled = false;
	bool friendlyAI = false;
	std::vector<CosmeticId> activeCosmetics;

	// The first active cosmetic that is an avatar, or the default one.
	CosmeticId GetAvatar() const;

	// Whether the match begins with that. Some lessons deal every card themselves.
	bool ChoosesHand() const;

	// Trims effects, consumables and overrides to what the kind of match allows, and says what went.
	// Throws std::logic_error when there is something to judge and no rule for the game type or campaign.
	std::vector<SetupRemoval> Validate(const GameInfo& gameInfo);

	bool operator==(const PlayerInfo&) const = default;
	FIELDS(vessaId, AsInt16(mapId), matchEffectIds, opponentMatchEffectIds, consumableIds, heroVariableOverrides, isAIControlled,
		deck, ByteCount<kMaxCosmeticCount>(activeCosmetics), Unsent(friendlyAI))
};

} // namespace SimBridge
