#pragma once

#include "data/stat_type.h"

#include <algorithm>
#include <initializer_list>
#include <map>

// How a match's count is merged into the stored one: it is added, it is a best to raise that to, or it continues a run.
enum class StatKind { Common, Target, Streak };

// For good: wallets hold the counts.
constexpr StatKind StatKindOf(StatType type)
{
	using enum StatType;
	constexpr StatType kBests[] = {MaxOverkillHeroDamage, MaxDamageInOneTurn, MaxHeroDamageInOneTurn, MaxPlayedCardsInOneTurn,
		LunetPrologueCompleted, LBCampaignCompleted, LBMaxWizardDamage, LBMaxDamageInTurn, LBMaxAmmo, LBBeatHarrow,
		LBBeatFinalMinion, LBWinWithoutPotion, LBBeatWithHero, BeatBossPhase};
	constexpr StatType kStreaks[] = {RankedWinStreak, RankedSeasonWinStreak, WinStreak, LossStreak};
	if (std::ranges::count(kBests, type) > 0)
		return StatKind::Target;
	return std::ranges::count(kStreaks, type) > 0 ? StatKind::Streak : StatKind::Common;
}

// A type of that kind. The compiler refuses any other.
template <StatKind kKind>
struct StatOfKind {
	consteval StatOfKind(StatType type) : type(type)
	{
		if (StatKindOf(type) != kKind)
			throw "StatKindOf lacks this type, so wallets would add its counts up.";
	}

	StatType type;
};

// Names one statistic. The parameter is a card, a hero, a map and so on, as its number; 0 for a type that takes none.
struct StatId {
	constexpr StatId(StatType type) : type(type) {}

	template <class Parameter>
	constexpr StatId(StatType type, Parameter parameter) : type(type), parameter(static_cast<int>(parameter))
	{}

	bool operator==(const StatId&) const = default;

	StatType type;
	int parameter = 0;
};

// One statistic with its count, as a match gathers it or as the wallet "Stats" holds it. What sets the types apart
// (the parameter and the bounds of the count) is a table in stat_wrapper.cpp.
class IStatWrapper {
public:
	static constexpr char kStatSeparator = ':';
	static constexpr size_t kLongestKey = 32;

	struct Serialized {
		std::string statKey;
		int count = 0;

		bool operator==(const Serialized&) const = default;
	};

	// Such as "WinGame" or "PlayCard:2". One that is too long is logged, and returned whole.
	static std::string GetStatKey(StatType statType, std::initializer_list<int> parameters = {});

	// Nothing for a malformed key; nothing and an error in the log for a type that is no statistic.
	static std::optional<IStatWrapper> Deserialize(std::string_view statKey, int count);

	// Some types keep only 1 or 0, and some nothing below 0.
	explicit IStatWrapper(StatId id, int count = 0);

	Serialized Serialize() const { return {StatKey(), count}; }
	std::string StatKey() const;

	StatKind Kind() const { return StatKindOf(id.type); }
	bool IsCommonTypeStat() const { return Kind() == StatKind::Common; }
	bool IsTargetTypeStat() const { return Kind() == StatKind::Target; }
	bool IsStreakTypeStat() const { return Kind() == StatKind::Streak; }

	// Stops at the ends of the count's range.
	void Add(int amount);

	// For the maxima of one turn: the count is the largest sum of any turn.
	void Increment(int turn, int amount);

	// For the largest value seen.
	void KeepLarger(int value);

	StatId id;
	int count = 0;

private:
	std::map<int, int> sumPerTurn;
};
