#pragma once

#include "engine/core/enum.h"

// Where a behaviour looks for its targets. "Player" is the side of the asking object; "Card" means
// a card in the hand; a "PlimpHero" is a hero whose IsPlimpHero is set.
// clang-format off
NAMED_ENUM(TargetType, int32_t,
	OpponentMonkey = 1, PlayerMonkey, OpponentPlimp, PlayerPlimp, OpponentHero, PlayerHero, PlayField,
	OpponentCardMonkey, OpponentCardPlimp, OpponentCardPower, PlayerCardMonkey, PlayerCardPlimp, PlayerCardPower,
	OpponentCard, PlayerCard,
	OpponentDeckCardMonkey, OpponentDeckCardPlimp, OpponentDeckCardPower,
	PlayerDeckCardMonkey, PlayerDeckCardPlimp, PlayerDeckCardPower,
	OpponentDeckCard, PlayerDeckCard, OpponentPlimpHero, PlayerPlimpHero);
// clang-format on

// Which part of which graveyard a condition searches.
NAMED_ENUM(GraveyardType, int32_t, OpponentMonkey = 1, PlayerMonkey, OpponentPlimp, PlayerPlimp, OpponentPower, PlayerPower);

// Where a preview card comes from.
NAMED_ENUM(CardSource, int32_t, PlayerDeck = 1, PlayerGraveyard);

NAMED_ENUM(BehaviorTarget, int32_t, TargetsSelf, TargetSelected, TargetRandom, TargetAll);

namespace TargetHelper {

const std::vector<TargetType>& GetAllTargetTypes();
const std::vector<TargetType>& GetAllFriendlyTargetTypes();
const std::vector<TargetType>& GetAllFriendlyMonkeyTypes();
const std::vector<TargetType>& GetAllFriendlyPlimpTypes();

} // namespace TargetHelper
