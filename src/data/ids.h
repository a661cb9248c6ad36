#pragma once

// The identifiers that the rules, the wire and the saves share.

#include "common/collections/small_list.h"
#include "common/records/cosmetic_id.h"
#include "data/campaign_id.h"
#include "data/variable_id.h"
#include "engine/core/value_types.h"

#include <compare>

// Whoever names a card includes "data/card_id.h". Headers do without, so that a new card compiles few files anew. The
// names are weak, since those files use them too.
enum class CardId : int16_t;
[[gnu::weak]] const EnumTable& EnumTableOf(CardId);

// Names one object of a match in commands and event records. An id is never used twice in a match.
struct ObjectId {
	// No object.
	static const ObjectId Default;

	constexpr ObjectId() = default;
	constexpr explicit ObjectId(int value) : value(static_cast<int16_t>(value)) {}
	constexpr auto operator<=>(const ObjectId&) const = default;

	// As a field it is the bare number.
	static const ValueType& FieldType() { return ValueTypeOf<int16_t>(); }

	int16_t value = -1;
};

// What a card, a monkey or an ability may be aimed at. Two full boards fit without an allocation.
using TargetIds = SmallList<ObjectId, 32>;

inline constexpr ObjectId ObjectId::Default{};

inline std::string ToString(ObjectId id)
{
	return std::to_string(id.value);
}

template <>
struct std::hash<ObjectId> {
	size_t operator()(ObjectId id) const noexcept { return static_cast<size_t>(id.value); }
};

// clang-format off
NAMED_ENUM(HeroId, int16_t,
	None, Harrow, Pyralis, Solenne, Fernwald, Lunet, Kestrel, LancerVane, MountainFernwald, Nocturna,

	// The three forms of the great boss
	DreadPlimpArmouredCore = 1001, DreadPlimpDeckManipulation, DreadPlimpBoardDestruction,

	// Its minions
	MilitaryPlimp = 2001, MoustachePlimp, ShacoPlimp, RomanLegionaryPlimp, FrenchMorionPlimp, ModernCamoPlimp);

NAMED_ENUM(GameType, uint8_t,
	None, Tutorial, Training, Adventure, RankedDuel, PrivateMatch, RankedSeason, DailyChallenge, BossBattle, FakeRankedDuel);
// clang-format on

namespace HeroIdExtensions {

inline constexpr std::array<HeroId, 9> PlayerFacingHeroes = {HeroId::Harrow, HeroId::Pyralis, HeroId::Solenne, HeroId::Fernwald,
	HeroId::Lunet, HeroId::Kestrel, HeroId::LancerVane, HeroId::MountainFernwald, HeroId::Nocturna};

} // namespace HeroIdExtensions
