/*
 * Translates statistics to and from their text keys and keeps their counts within range. The table
 * kForms decides for each type how its parameter is read and which counts it may start with; the
 * constructor, Deserialize and StatKey all consult it through FormOf. A type that gains a
 * parameter therefore needs a row there, or its key is written without one.
 */
#include "user/stats/stat_wrapper.h"

#include "common/basics/debug.h"
#include "common/basics/enum_text.h"
#include "common/basics/saturate.h"
#include "data/card_enums.h"
#include "data/ids.h"

#include <limits>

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

// A null reader means that the type takes no parameter. The default bounds are those of int, so
// they change nothing.
struct StatForm {
	StatType type;
	ParameterReader parameter = nullptr;
	int lowest = std::numeric_limits<int>::min();
	int highest = std::numeric_limits<int>::max();
};

// A type that is not listed takes no parameter, and any count.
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
	{StatType::BeatBossPhase, Read<int>},
	{StatType::PlayGameWithHero, Read<HeroId>},
	{StatType::LoseGameWithHero, Read<HeroId>},
	{StatType::CompleteTutorialOneStep, Read<CampaignStepId>},
	{StatType::CompleteTutorialTwoStep, Read<CampaignStepId>},
	{StatType::RankedSeasonWinWithHero, Read<HeroId>},
	{StatType::UseHeroAbilityWithHero, Read<HeroId>},
	{StatType::LBBeatFinalMinion, Read<HeroId>, 0, 1},
	{StatType::LBBeatWithHero, Read<HeroId>, 0, 1},
	{StatType::LBMaxWizardDamage, nullptr, 0},
	{StatType::LBMaxAmmo, nullptr, 0},
};

StatForm FormOf(StatType type)
{
	const auto* found = std::ranges::find(kForms, type, &StatForm::type);
	return found == std::end(kForms) ? StatForm{type} : *found;
}

} // namespace

std::string IStatWrapper::GetStatKey(StatType statType, std::initializer_list<int> parameters)
{
	std::string key = ToString(statType);
	for (const int parameter : parameters)
		key += kStatSeparator + std::to_string(parameter);
	// Exactly 32 characters still pass: "RankedSeasonWinWithHero:" takes 24 of them, which leaves
	// 8 for the parameter.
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
	// Further parts are ignored for a type without a parameter: "WinGame:5" reads as WinGame.
	if (!read)
		return IStatWrapper(*type, count);
	// A missing or unreadable parameter refuses the key, so a bare "PlayCard" gives nothing. Parts
	// after the second are not looked at.
	const std::optional<int> parameter = parts.size() > 1 ? read(parts[1]) : std::nullopt;
	if (!parameter)
		return std::nullopt;
	return IStatWrapper({*type, *parameter}, count);
}

IStatWrapper::IStatWrapper(StatId id, int count) : id(id)
{
	const StatForm form = FormOf(id.type);
	// A count of 5 for LBBeatWithHero becomes 1, and -4 for LBMaxAmmo becomes 0.
	this->count = std::clamp(count, form.lowest, form.highest);
	if (id.parameter != 0 && !form.parameter)
		QMDebug::LogErrorFormat("{0} takes no parameter, unless it has a row in kForms", ToString(id.type));
}

std::string IStatWrapper::StatKey() const
{
	return FormOf(id.type).parameter ? GetStatKey(id.type, {id.parameter}) : GetStatKey(id.type);
}

void IStatWrapper::Add(int amount)
{
	// The sum is formed in 64 bits, so it cannot overflow before it is cut: 2147483647 plus 1
	// stays 2147483647.
	count = Saturate<int>(int64_t{count} + amount);
}

void IStatWrapper::Increment(int turn, int amount)
{
	// A turn not met before starts at 0. Amounts 3 and 4 in turn 1 make the count 7; a 5 in turn 2
	// then leaves it at 7.
	int& sum = sumPerTurn[turn];
	sum = Saturate<int>(int64_t{sum} + amount);
	KeepLarger(sum);
}

void IStatWrapper::KeepLarger(int value)
{
	count = std::max(count, value);
}
