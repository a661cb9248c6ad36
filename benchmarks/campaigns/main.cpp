// How often the AI wins each step of the campaigns, at the player's side. The argument is the number of matches for each.

#include "campaigns/steps.h"
#include "common/basics/strings.h"
#include "common/records/text_source.h"
#include "data/game_data.h"

#include <fmt/core.h>

namespace {

constexpr int kMatches = 200;

void Print(std::string_view campaign, const std::vector<CampaignStep>& steps, int matches)
{
	fmt::print("{}\n", campaign);
	for (const CampaignStep& step : steps) {
		int64_t points = 0;
		const int wins = CountWins(
			matches, step.matchOf, [&](const MatchTranscript& match) { points += step.pointsOf ? step.pointsOf(match) : 0; });
		fmt::print("  {:<44}{:>6.1f} %", step.name, 100.0 * wins / matches);
		fmt::print("{}\n", step.pointsOf ? fmt::format("{:>8.1f} points", double(points) / matches) : "");
	}
}

} // namespace

int main(int count, char** arguments)
{
	const int matches = count > 1 ? Strings::Parse<int>(arguments[1]).value_or(kMatches) : kMatches;
	GameData::Shipped().Install();
	TableTextSource::English().Install();
	Print("Starter campaigns", StarterSteps(), matches);
	Print("Lunet's adventure", LunetSteps(), matches);
	Print("The battleground", BattlegroundSteps(), matches);
	Print("Bosses", BossStages(), matches);
}
