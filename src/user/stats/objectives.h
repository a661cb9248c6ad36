#pragma once

// Goals that are measured by the signed-in player's statistics. They keep no progress of their own.

#include "data/card_enums.h"
#include "data/ids.h"
#include "user/stats/stat_wrapper.h"

#include <functional>
#include <span>

struct MapData;

// A count to reach, and the rule that says how far the player has come.
class Objective {
public:
	virtual ~Objective() = default;

	virtual int GetProgress() const = 0;

	// The statistics of whoever is signed in. The first player's setup sets it; until then all progress is 0.
	static inline std::function<std::span<const IStatWrapper>()> playerStats;

	int target = 0;

protected:
	// The sum of the counts of one type, over the parameters that count.
	static int Sum(StatType type, const std::function<bool(int parameter)>& counts = {});
	static int First(StatType type);
};

template <StatType kType>
struct SummingObjective final : Objective {
	int GetProgress() const override { return Sum(kType); }
};

template <StatType kType>
struct SingleTurnObjective final : Objective {
	int GetProgress() const override { return First(kType); }
};

// Counts the cards played of one type, or with None of every type. A card without a type never counts.
template <StatType kType, class Type>
struct CardTypeObjective final : Objective {
	int GetProgress() const override
	{
		return Sum(kType, [this](int parameter) {
			const auto type = static_cast<Type>(parameter);
			return type != Type::None && (typeToCheck == Type::None || type == typeToCheck);
		});
	}

	Type typeToCheck = Type::None;
};

using PlimptoniumUsedObjective = SummingObjective<StatType::UsePlimptonium>;
using DealHeroDamageObjective = SummingObjective<StatType::DealHeroDamage>;
using DrawCardObjective = SummingObjective<StatType::DrawCard>;
using GainPlimptoniumObjective = SummingObjective<StatType::GainPlimptonium>;
using GainGoldObjective = SummingObjective<StatType::GainGold>;
using PlayCardObjective = SummingObjective<StatType::PlayCard>;
using PlayGameObjective = SummingObjective<StatType::PlayGame>;
using PopPlimpObjective = SummingObjective<StatType::PopPlimp>;
using PopRedPlimpObjective = SummingObjective<StatType::PopRedPlimp>;
using SetPlimpOnFireObjective = SummingObjective<StatType::SetPlimpOnFire>;
using WinGameCustomDeckObjective = SummingObjective<StatType::WinGameWithCustomDeck>;
using WinGameObjective = SummingObjective<StatType::WinGame>;
using WinGameObjectiveOnLowHealth = SummingObjective<StatType::WinGameWithLowHealth>;

using DealPlimpDamageSingleTurnObjective = SingleTurnObjective<StatType::MaxDamageInOneTurn>;
using PlayCardSingleTurnObjective = SingleTurnObjective<StatType::MaxPlayedCardsInOneTurn>;

// Despite its name, it reads the running total.
using DealHeroDamageSingleTurnObjective = SingleTurnObjective<StatType::DealHeroDamage>;

using PlayPlimpObjective = CardTypeObjective<StatType::PlayPlimpCardType, PlimpType>;
using PlayMonkeyObjective = CardTypeObjective<StatType::PlayMonkeyCardType, MonkeyType>;
using PlayPowerObjective = CardTypeObjective<StatType::PlayPowerCardType, PowerType>;

struct CraftCardObjective final : Objective {
	int GetProgress() const override;

	// None counts every rarity.
	Rarity rarityToCheck = Rarity::None;
};

struct HeroAbilityUsedObjective final : Objective {
	int GetProgress() const override;

	// Without a list nothing counts; with an empty one every ability does.
	std::optional<std::vector<int>> abilityIndex;
};

struct PopPlimpWithMonkeyTypeObjective final : Objective {
	int GetProgress() const override;

	MonkeyType typeToCheck = MonkeyType::None;
};

struct WinGameOnMapObjective final : Objective {
	int GetProgress() const override;

	const MapData* map = nullptr;
};

struct WinGameWithHeroObjective final : Objective {
	int GetProgress() const override;

	HeroId heroToCheck = HeroId::None;
};

// The statistic of the Plimps that monkeys of a type pop. Only three types have one.
std::optional<StatType> PopStatOf(MonkeyType type);
