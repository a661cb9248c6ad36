// How often the AI wins each step of the campaigns, at the player's side. The arguments are the number of matches for each, and
// a part of the names of those that are wanted.

#include "campaigns/steps.h"
#include "common/basics/strings.h"
#include "common/records/text_source.h"
#include "data/game_data.h"

#include <fmt/core.h>

namespace {

struct Order {
	int matches = 200;
	std::string_view wanted;
};

void Print(std::string_view campaign, std::vector<CampaignStep> steps, const Order& order)
{
	const auto [matches, wanted] = order;
	std::erase_if(steps, [wanted](const CampaignStep& step) { return step.name.find(wanted) == std::string::npos; });
	if (steps.empty())
		return;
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
	Order order;
	if (count > 1)
		order.matches = Strings::Parse<int>(arguments[1]).value_or(order.matches);
	if (count > 2)
		order.wanted = arguments[2];
	GameData::Shipped().Install();
	TableTextSource::English().Install();
	Print("Starter campaigns", StarterSteps(), order);
	Print("Lunet's adventure", LunetSteps(), order);
	Print("The battleground", BattlegroundSteps(), order);
	Print("Bosses", BossStages(), order);
}
