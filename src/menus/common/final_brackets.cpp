/*
 * Leads from a place in a boss event to its bracket, and from a bracket to its medal or its text.
 * Missing settings or rewards give an empty list or null.
 */
#include "menus/common/final_brackets.h"

#include "common/basics/strings.h"
#include "common/localisation/localization_manager.h"
#include "data/medals.h"
#include "data/rewards.h"

#include <cmath>

std::vector<FinalBracket> FinalBracketsOf(const BossBattleEvent& event)
{
	const Orvel::BossRewards* rewards = event.GetRewards();
	return rewards && rewards->FinalRewards ? rewards->GetSortedFinalRewards() : std::vector<FinalBracket>();
}

const MedalData* MedalOf(const FinalBracket& bracket, const BossBattleEvent& event)
{
	const Orvel::BossSettings* settings = event.GetSettings();
	if (!settings || settings->BossName.empty() || !bracket.Rewards)
		return nullptr;
	// The first line that matches both wallet and prefix decides.
	const auto medal = std::ranges::find_if(*bracket.Rewards, [](const auto& line) {
		return line.WalletId == MedalKeys::kMedalWalletId && line.ItemId.starts_with(MedalKeys::kBossBattleMedalPrefixId);
	});
	if (medal == bracket.Rewards->end())
		return nullptr;
	// Works on a copy, so the id in the settings keeps its placeholders.
	std::string name = medal->ItemId;
	for (const auto& [placeholder, value] : settings->GetItemIdReplacements())
		name = Strings::Replace(name, placeholder, value);
	return AllMedalData::GetMedalWithName(name);
}

const MedalData* GetMedalForRank(const BossBattleEvent& event, int64_t rank, int64_t total)
{
	const std::vector<FinalBracket> brackets = FinalBracketsOf(event);
	// The result points into brackets, which must therefore live until MedalOf has read it.
	const FinalBracket* earned = EarnedBracket(brackets, rank, total);
	return earned ? MedalOf(*earned, event) : nullptr;
}

std::string GetLocalizedRankText(const FinalBracket& bracket)
{
	constexpr std::array kFirstPlaces = {"FirstPlace", "SecondPlace", "ThirdPlace"};
	const LocalizationManager& texts = LocalizationManager::Instance();
	// Places count from 1 here, so 2 picks "SecondPlace" and 4 goes on to the numbered text. A
	// place of 0 or less means a bracket by share.
	if (bracket.Place >= 1 && bracket.Place <= std::ssize(kFirstPlaces))
		return texts.GetText(kFirstPlaces[bracket.Place - 1]);
	if (bracket.Place > 0)
		return texts.Format("XPlace", bracket.Place);

	// Of two numbers that are equally near, the even one.
	const auto percent = static_cast<int>(std::nearbyint(bracket.Perc * 100));
	// A share of 0.1 gives 10, and 0.125 gives 12. From 100 on the text speaks of taking part.
	return percent >= 100 ? texts.GetText("Boss.TookPart") : texts.Format("XPrecPlace", percent);
}
