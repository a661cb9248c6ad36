// How the steps of the campaigns end: when the AI plays them in the player's place, and when a simple player does. The arguments
// are the number of matches for each, and a part of the names of those that are wanted.

#include "campaigns/step_outcome.h"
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

// Of all matches, how many were won, and how many by each blow; and the average of their rounds.
std::string Tally(const CampaignStep& step, Person person, int matches)
{
	int wins = 0;
	std::array<int, 4> winsBy = {};
	int rounds = 0;
	int64_t points = 0;
	for (int seed = 1; seed <= matches; ++seed) {
		const StepOutcome outcome = Play(step.matchOf(seed), person);
		wins += outcome.isWon;
		winsBy[static_cast<size_t>(outcome.lastBlow)] += outcome.isWon;
		rounds += outcome.rounds;
		points += step.pointsOf ? step.pointsOf(outcome.records) : 0;
	}

	const auto share = [matches](int count) { return 100.0 * count / matches; };
	std::string line = fmt::format(" |{:>6.1f} %", share(wins));
	for (const int count : winsBy)
		line += fmt::format("{:>6.1f}", share(count));
	line += fmt::format("{:>7.1f}", double(rounds) / matches);
	return step.pointsOf ? line + fmt::format("{:>7.1f} points", double(points) / matches) : line;
}

void Print(std::string_view campaign, std::vector<CampaignStep> steps, const Order& order)
{
	std::erase_if(steps, [&](const CampaignStep& step) { return step.name.find(order.wanted) == std::string::npos; });
	if (steps.empty())
		return;
	constexpr std::string_view kHeading = " | {:<8} Plimp storm  deck other rounds";
	fmt::print("{:<46}{}{}\n", campaign, fmt::format(kHeading, "AI"), fmt::format(kHeading, "simple"));
	for (const CampaignStep& step : steps)
		fmt::print(
			"  {:<44}{}{}\n", step.name, Tally(step, Person::AI, order.matches), Tally(step, Person::Simple, order.matches));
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
