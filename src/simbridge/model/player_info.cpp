/*
 * Trims what a player brings to a match down to what that kind of match permits, and answers two
 * small questions about the avatar and the opening hand. Validate returns at once when all four
 * judged parts are empty; otherwise a Validator turns the game type, and for an adventure the
 * campaign, into a SetupRules. Each part is then cut in place according to its Allow value, and
 * what was taken out goes through Report into the one list that Run hands back.
 */
#include "simbridge/model/player_info.h"

#include "common/basics/strings.h"
#include "data/all_data.h"

#include <fmt/core.h>
#include <utility>

using SimBridge::PlayerInfo;

namespace {

constexpr size_t kMostBattlegroundConsumables = 2;
constexpr int kChallengeMulligans = 5;

// How much of one part of a set-up a kind of match allows.
enum class Allow { None, All, Some };

// What "some" means is particular to each part: see Validator.
struct SetupRules {
	// Each part starts at None, so a rule set names only what it permits: {.overrides = All} still
	// refuses effects and consumables.
	Allow effects = Allow::None;
	Allow opponentEffects = Allow::None;
	Allow consumables = Allow::None;
	Allow overrides = Allow::None;
};

template <NamedEnum E>
[[noreturn]] void ThrowMissingCase(E value)
{
	// Being noreturn, this lets the rule functions end in a default case without a return value.
	throw std::logic_error(fmt::format("{}.{} is missing a switch case!", EnumTableOf(value).typeName, ToString(value)));
}

SetupRules RulesOfAdventure(CampaignId campaign)
{
	using enum Allow;
	switch (campaign) {
	case CampaignId::NoCampaign:
	case CampaignId::TrainingCampaign:
		return {.overrides = All};
	case CampaignId::TutorialCampaign:
		return {.effects = All, .overrides = All};
	case CampaignId::LunetTheAmazing:
	case CampaignId::LunetPrologue:
		return {.effects = All, .opponentEffects = All, .overrides = All};
	case CampaignId::LancersBattleground:
		// The only rule set that lets consumables through.
		return {.effects = All, .opponentEffects = All, .consumables = Some, .overrides = All};
	default:
		ThrowMissingCase(campaign);
	}
}

SetupRules RulesOf(const GameInfo& gameInfo)
{
	using enum Allow;
	switch (gameInfo.GameType) {
	// These types share the empty rule set, which refuses all four parts.
	case GameType::Training:
	case GameType::RankedDuel:
	case GameType::PrivateMatch:
	case GameType::RankedSeason:
	case GameType::FakeRankedDuel:
		return {};
	case GameType::Tutorial:
		return {.effects = All, .opponentEffects = All, .overrides = All};
	case GameType::Adventure:
		return RulesOfAdventure(gameInfo.CampaignId);
	case GameType::DailyChallenge:
		return {.effects = Some, .opponentEffects = Some, .overrides = Some};
	case GameType::BossBattle:
		return {.effects = All, .opponentEffects = All, .overrides = Some};
	default:
		ThrowMissingCase(gameInfo.GameType);
	}
}

template <class Range, class ToText>
std::string CommaList(const Range& entries, ToText toText)
{
	std::vector<std::string> texts;
	for (const auto& entry : entries)
		texts.push_back(toText(entry));
	return Strings::Join(texts, ",");
}

using ChallengeSide = const MatchEffectData* DailyChallengeData::MatchEffectDataPair::*;

// The side is a pointer to member that picks the player's or the opponent's half of each pair. A
// half may be null and is then skipped. An id of -1 passes without a lookup.
bool IsChallengeEffect(const MatchEffectId& effect, ChallengeSide side)
{
	const auto offers = [&](const auto& pair) { return pair.*side && (pair.*side)->uniqueId == effect.matchEffectId; };
	return effect.matchEffectId == -1 || std::ranges::any_of(AllData::Get().dailyChallengeData.matchEffects, offers);
}

// Trims one set-up, and keeps a list of what went.
class Validator {
public:
	Validator(PlayerInfo& setup, const GameInfo& gameInfo) : setup(setup), gameInfo(gameInfo) {}

	std::vector<SetupRemoval> Run()
	{
		using Pair = DailyChallengeData::MatchEffectDataPair;
		const SetupRules rules = RulesOf(gameInfo);
		TrimEffects(setup.matchEffectIds, rules.effects, &Pair::playerEffect, Kind::HackedMatchEffectIds, "Match");
		TrimEffects(setup.opponentMatchEffectIds, rules.opponentEffects, &Pair::opponentEffect,
			Kind::HackedOpponentMatchEffectIds, "Opponent Match");
		TrimConsumables(rules.consumables);
		// RemoveAllOverrides reports without looking at the count, so this test keeps an empty map
		// from being reported as a removal. It also means that a tutorial without overrides gets
		// no end-of-turn entries.
		if (!setup.heroVariableOverrides.empty())
			TrimOverrides(rules.overrides);
		// A member is not moved implicitly on return. The move empties the Validator's list, so
		// one Validator serves for one Run.
		return std::move(removals);
	}

private:
	using Kind = SetupRemoval::Kind;

	// Some: those that the daily challenge offers for that side.
	void TrimEffects(std::vector<MatchEffectId>& effects, Allow allow, ChallengeSide side, Kind kind, std::string_view label)
	{
		std::vector<MatchEffectId> removed;
		// The exchange empties the list first, so kept entries can be pushed back while the loop
		// walks the old contents. Their order stays the same.
		for (MatchEffectId& effect : std::exchange(effects, {})) {
			const bool kept = allow == Allow::All || (allow == Allow::Some && IsChallengeEffect(effect, side));
			(kept ? effects : removed).push_back(std::move(effect));
		}
		if (removed.empty())
			return;
		const std::string ids =
			CommaList(removed, [](const MatchEffectId& effect) { return std::to_string(effect.matchEffectId); });
		Report(kind, removed.size(), fmt::format("Removing invalid {} Effect Ids: {}", label, ids), ToJsonText(removed));
	}

	// Some: the first two.
	void TrimConsumables(Allow allow)
	{
		std::vector<ConsumableId>& consumables = setup.consumableIds;
		const size_t count = consumables.size();
		const size_t most = allow == Allow::Some ? kMostBattlegroundConsumables : 0;
		if (count <= most)
			return;
		// The tail must be copied before resize destroys it. With 5 consumables and a limit of 2,
		// entries 3 to 5 are copied here and the first two stay.
		const std::vector<ConsumableId> removed(consumables.begin() + static_cast<ptrdiff_t>(most), consumables.end());
		consumables.resize(most);

		const std::string ids = CommaList(removed, [](const ConsumableId& entry) { return std::to_string(entry.consumableId); });
		const std::string lead = allow == Allow::Some
			? fmt::format("Had {} consumables when only a max of {} are allowed! Removed: ", count, most)
			: "Removing invalid ConsumableIds: ";
		Report(Kind::HackedConsumableIds, removed.size(), lead + ids, ToJsonText(removed));
	}

	// Some: the boss's stage, or the challenge's mulligans.
	void TrimOverrides(Allow allow)
	{
		// With All outside a tutorial, no branch applies and the overrides stay as they are.
		if (allow == Allow::None)
			RemoveAllOverrides();
		else if (allow == Allow::Some && gameInfo.GameType == GameType::BossBattle)
			KeepOnlyOverride(VariableId::CurrentBossStage, std::nullopt);
		else if (allow == Allow::Some)
			KeepOnlyOverride(VariableId::MulliganMax, kChallengeMulligans);
		else if (gameInfo.IsTutorial())
			LeaveEndOfTurnToTheScript();
	}

	void RemoveAllOverrides()
	{
		// Two texts come from the one map: JSON for the message, and a list such as
		// "MulliganMax#3" for the removed field.
		const VariableMap removed = std::exchange(setup.heroVariableOverrides, {});
		Report(Kind::HackedHeroVariableOverrides, removed.size(),
			"Removing invalid hero variable overrides: " + ToJsonText(removed),
			CommaList(removed, [](const auto& entry) { return fmt::format("{}#{}", ToString(entry.first), entry.second); }));
	}

	void KeepOnlyOverride(VariableId allowed, std::optional<int> fixedValue)
	{
		std::vector<VariableId> removed;
		for (const auto& [variable, value] : std::exchange(setup.heroVariableOverrides, {})) {
			// Without a fixed value the player's own value stands. With a fixed value of 5, an
			// allowed override of 3 is stored as 5 and still listed as removed, while one of 5
			// passes unlisted.
			const int keptValue = fixedValue.value_or(value);
			if (variable == allowed)
				setup.heroVariableOverrides[variable] = keptValue;
			if (variable != allowed || value != keptValue)
				removed.push_back(variable);
		}
		if (removed.empty())
			return;
		const std::string names = CommaList(removed, [](VariableId variable) { return ToString(variable); });
		Report(Kind::HackedHeroVariableOverrides, removed.size(), "Removing invalid hero variable override IDs: " + names, names);
	}

	void LeaveEndOfTurnToTheScript()
	{
		// Fills in 0 only where the set-up says nothing, so a value that the script brings wins.
		// Nothing is taken away, so nothing is reported.
		for (const VariableId variable : {VariableId::ShowEndTurn, VariableId::AllowEndTurn}) {
			if (!setup.heroVariableOverrides.contains(variable))
				setup.heroVariableOverrides[variable] = 0;
		}
	}

	void Report(Kind kind, size_t count, std::string_view what, std::string removed)
	{
		std::string message = fmt::format("{} | GameType {} | PlayerId {}", what, ToString(gameInfo.GameType), setup.vessaId);
		removals.push_back({kind, count, std::move(message), std::move(removed)});
	}

	// Both are references: the trimming changes the caller's set-up directly, and both objects
	// must outlive the Validator.
	PlayerInfo& setup;
	const GameInfo& gameInfo;
	std::vector<SetupRemoval> removals;
};

} // namespace

CosmeticId PlayerInfo::GetAvatar() const
{
	const auto* avatar = AllData::Get().allCosmeticData.First<AvatarCosmeticObject>(activeCosmetics);
	return avatar ? avatar->cosmeticId : CosmeticId::AvatarBaseScout;
}

bool PlayerInfo::ChoosesHand() const
{
	const int* most = heroVariableOverrides.Find(VariableId::MulliganMax);
	// A missing override counts as yes; only a stored 0 says no.
	return !most || *most != 0;
}

std::vector<SetupRemoval> PlayerInfo::Validate(const GameInfo& gameInfo)
{
	// This has to come before Run, because RulesOf throws for a type without a case, such as None,
	// even if there is nothing to trim.
	if (matchEffectIds.empty() && opponentMatchEffectIds.empty() && consumableIds.empty() && heroVariableOverrides.empty())
		return {};
	return Validator(*this, gameInfo).Run();
}
