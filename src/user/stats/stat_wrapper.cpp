#include "user/stats/stat_wrapper.h"

#include "common/basics/debug.h"
#include "common/basics/enum_text.h"
#include "common/basics/saturate.h"
#include "data/card_enums.h"
#include "data/ids.h"

#include <algorithm>

namespace {

using ParameterReader = std::optional<int> (*)(std::string_view);

template <class Parameter>
std::optional<int> Read(std::string_view text)
{
	if constexpr (NamedEnum<Parameter>) {
		const auto value = EnumAsString::TryParse<Parameter>(text);
		return value ? std::optional(static_cast<int>(*value)) : std::nullopt;
	} else {
		return Strings::Parse<int>(text);
	}
}

enum class CountRule { Plain, LargestTurn, LargestSeen, OneOrZero };

struct StatForm {
	StatType type;
	ParameterReader parameter = nullptr;
	StatKind kind = StatKind::Common;
	CountRule rule = CountRule::Plain;
};

// A type that is not listed is a plain tally without a parameter.
constexpr StatForm kForms[] = {
	{StatType::PlayCard, Read<CardId>},
	{StatType::PlayPlimpCardType, Read<PlimpType>},
	{StatType::PlayMonkeyCardType, Read<MonkeyType>},
	{StatType::PlayPowerCardType, Read<PowerType>},
	{StatType::UseHeroAbility, Read<int>},
	{StatType::WinGameOnMap, Read<int>},
	{StatType::WinGameWithHero, Read<HeroId>},
	{StatType::CraftCard, Read<Rarity>},
	{StatType::BossDamage, Read<int>},
	{StatType::PlayGameWithHero, Read<HeroId>},
	{StatType::LoseGameWithHero, Read<HeroId>},
	{StatType::CompleteTutorialOneStep, Read<CampaignStepId>},
	{StatType::CompleteTutorialTwoStep, Read<CampaignStepId>},
	{StatType::RankedSeasonWinWithHero, Read<HeroId>},
	{StatType::UseHeroAbilityWithHero, Read<HeroId>},

	{StatType::MaxOverkillHeroDamage, nullptr, StatKind::Target, CountRule::LargestTurn},
	{StatType::MaxDamageInOneTurn, nullptr, StatKind::Target, CountRule::LargestTurn},
	{StatType::MaxHeroDamageInOneTurn, nullptr, StatKind::Target, CountRule::LargestTurn},
	{StatType::MaxPlayedCardsInOneTurn, nullptr, StatKind::Target, CountRule::LargestTurn},
	{StatType::LBMaxDamageInTurn, nullptr, StatKind::Target, CountRule::LargestTurn},
	{StatType::LBMaxWizardDamage, nullptr, StatKind::Target, CountRule::LargestSeen},
	{StatType::LBMaxAmmo, nullptr, StatKind::Target, CountRule::LargestSeen},
	{StatType::LBBeatFinalMinion, Read<HeroId>, StatKind::Target, CountRule::OneOrZero},
	{StatType::LBBeatWithHero, Read<HeroId>, StatKind::Target, CountRule::OneOrZero},
	{StatType::LunetPrologueCompleted, nullptr, StatKind::Target},
	{StatType::LBCampaignCompleted, nullptr, StatKind::Target},
	{StatType::LBBeatHarrow, nullptr, StatKind::Target},
	{StatType::LBWinWithoutPotion, nullptr, StatKind::Target},
	{StatType::BeatBossPhase, Read<int>, StatKind::Target},

	{StatType::RankedWinStreak, nullptr, StatKind::Streak},
	{StatType::RankedSeasonWinStreak, nullptr, StatKind::Streak},
	{StatType::WinStreak, nullptr, StatKind::Streak},
	{StatType::LossStreak, nullptr, StatKind::Streak},
};

StatForm FormOf(StatType type)
{
	const auto* found = std::ranges::find(kForms, type, &StatForm::type);
	return found == std::end(kForms) ? StatForm{type} : *found;
}

// The turn under which a stored maximum is kept.
constexpr int kStoredTurn = -1;

int SaturatingSum(int a, int b)
{
	return Saturate<int>(int64_t{a} + b);
}

} // namespace

std::string IStatWrapper::GetStatKey(StatType statType, std::initializer_list<int> parameters)
{
	std::string key = ToString(statType);
	for (const int parameter : parameters)
		key += kStatSeparator + std::to_string(parameter);
	if (key.size() > kLongestKey)
		QMDebug::LogErrorFormat("Generated invalid length ({0}) stat key! '{1}'", key.size(), key);
	return key;
}

std::optional<IStatWrapper> IStatWrapper::Deserialize(std::string_view statKey, int count)
{
	const std::vector<std::string> parts = Strings::Split(statKey, kStatSeparator);
	const std::optional<StatType> type = EnumAsString::TryParse<StatType>(parts[0]);
	if (!type)
		return std::nullopt;
	if (*type == StatType::Unkown || !IsDefined(*type)) {
		const std::string reason = fmt::format("Missing case for {0}.{1}!", "StatType", ToString(*type));
		QMDebug::LogErrorFormat("Failed deserializing {0}. {1}: {2}", ToString(*type), "UnknownStatistic", reason);
		return std::nullopt;
	}

	const ParameterReader read = FormOf(*type).parameter;
	if (!read)
		return IStatWrapper(*type, count);
	const std::optional<int> parameter = parts.size() > 1 ? read(parts[1]) : std::nullopt;
	if (!parameter)
		return std::nullopt;
	return IStatWrapper({*type, *parameter}, count);
}

IStatWrapper::IStatWrapper(StatId id, int count) : id(id), count(count)
{
	const CountRule rule = FormOf(id.type).rule;
	if (rule == CountRule::LargestTurn && count != 0)
		sumPerTurn[kStoredTurn] = count;
	else if (rule == CountRule::LargestSeen)
		this->count = std::max(count, 0);
	else if (rule == CountRule::OneOrZero)
		this->count = count > 0 ? 1 : 0;
}

std::string IStatWrapper::StatKey() const
{
	return FormOf(id.type).parameter ? GetStatKey(id.type, {id.parameter}) : GetStatKey(id.type);
}

StatKind IStatWrapper::Kind() const
{
	return FormOf(id.type).kind;
}

void IStatWrapper::Add(int amount)
{
	count = SaturatingSum(count, amount);
}

void IStatWrapper::Increment(int turn, int amount)
{
	sumPerTurn[turn] = SaturatingSum(sumPerTurn[turn], amount);
	count = std::ranges::max_element(sumPerTurn, {}, [](const auto& entry) { return entry.second; })->second;
}

void IStatWrapper::KeepLarger(int value)
{
	count = std::max(count, value);
}
