// The AI against two other ways to play, with the shipped starter decks and fixed seeds.

#include "data/all_data.h"
#include "data/game_data.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/ai/ai_moves.h"
#include "support/match/random_driver.h"
#include "support/support.h"

using enum VariableId;
using Simulation::Player;

namespace {

constexpr int kMatches = 240;

// Plays side 0 as a person would who has understood the game: it trades dear opening cards, spends all its gold,
// and shoots only what pops or is about to arrive. For powers and abilities it trusts the cards' own weights.
class Planner {
public:
	Planner(HeadlessMatch& match, int) : match(match), player(match.Side(0))
	{
		for (const Simulation::Card* card : std::vector(player.hand->cards)) {
			if (card->GetInt(CostToPlayCard) > 3 && player.GetMulliganCount() < player.GetMulliganMax())
				player.PlayerMulliganCard(card->id);
		}
	}

	void Step()
	{
		if (player.pickEvent.IsOpen())
			PickTargets();
		else if (!player.offeredCards.empty())
			player.PlayerPickPreviewCard(player.offeredCards[0]);
		else if (!Shoot() && !PlayBest())
			player.PlayerEndTurn();
		match.AcknowledgeHandOver();
	}

private:
	void PickTargets()
	{
		std::vector<ObjectId> picked;
		for (const SelectTarget& target : player.availableActions->canSelectTarget) {
			if (std::ssize(picked) < player.pickEvent.targetCount)
				picked.push_back(target.id);
		}
		player.PlayerPickTargets(picked);
	}

	// Damage that would reach the hero and is prevented, less what is wasted.
	static float WorthOfShot(const VariableObject& monkey, const VariableObject& plimp)
	{
		const int damage = monkey.GetInt(BasicDamage) - (monkey.GetBool(ArmorPierce) ? 0 : plimp.GetInt(CurrentArmor));
		const int toughness = plimp.GetInt(CurrentHealth) + plimp.GetInt(CurrentShield);
		const float dealt = std::min(damage, toughness);
		return dealt / monkey.GetInt(BasicDamage) / (1 + plimp.GetInt(CurrentDelay)) + dealt / 100;
	}

	bool Shoot()
	{
		WeightedObject best;
		for (const AttackWithMonkey& attack : player.availableActions->canAttackWithMonkeys) {
			for (const ObjectId target : attack.validTargets) {
				const float worth = WorthOfShot(*match.sim.FindObject(attack.id), *match.sim.FindObject(target));
				if (worth > best.weight)
					best = {{AIMove::Kind::AttackWithMonkey, attack.id, target}, worth};
			}
		}
		return best.weight > 0 && player.PlayerAttackWithMonkey(best.move.subject, best.move.target);
	}

	// The gold that would be left over if the card were played with the best of the others.
	int WasteAfter(ObjectId card, const std::vector<WeightedObject>& moves) const
	{
		const auto cost = [&](ObjectId id) { return match.sim.FindObject(id)->GetInt(CostToPlayCard); };
		uint32_t amountsLeft = 1u << (player.hero->GetInt(CurrentGold) - cost(card));
		ObjectId counted = card;
		for (const auto& [move, weight] : moves) {
			if (move.kind == AIMove::Kind::PlayCard && move.subject != card &&
				std::exchange(counted, move.subject) != move.subject)
				amountsLeft |= amountsLeft >> cost(move.subject);
		}
		return std::countr_zero(amountsLeft);
	}

	bool PlayBest()
	{
		std::vector<WeightedObject> moves = WeighMoves(player, true, {});
		std::erase_if(
			moves, [](const auto& entry) { return entry.weight <= 0.25f || entry.move.kind == AIMove::Kind::AttackWithMonkey; });
		if (moves.empty())
			return false;

		const AIMove move = std::ranges::max(moves, {}, [&](const WeightedObject& entry) {
			return entry.weight - (entry.move.kind == AIMove::Kind::PlayCard ? WasteAfter(entry.move.subject, moves) : 0);
		}).move;
		if (move.kind == AIMove::Kind::UseHeroAbility)
			return player.PlayerUseHeroAbility(move.target, move.abilityIndex);
		auto& card = *player.hand->FindCard(move.subject);
		return player.PlayerPlayCard(
			card.id, 0, move.target, card.data->Type() == CardType::Monkey ? ChooseMonkeyIndex(card) : 0);
	}

	HeadlessMatch& match;
	Player& player;
};

// The percentage of matches that side 0 wins against the AI, with every pairing of decks equally often.
template <class Driver>
int WinsAgainstAI()
{
	GameData::Shipped().Install();
	const auto& decks = AllData::Get().deckData.defaultDecks;
	int wins = 0;
	for (int seed = 0; seed < kMatches; ++seed) {
		MatchOptions options{.seed = seed, .stage = MatchOptions::Stage::Mulligan, .recordsEvents = false};
		options.setups[0].deck = MakeCopy(decks[seed % decks.size()]);
		options.setups[1].deck = MakeCopy(decks[seed / decks.size() % decks.size()]);
		options.setups[1].isAIControlled = true;
		HeadlessMatch match(std::move(options));
		Driver driver(match, seed);
		match.Side(0).PlayerConfirmHand();

		for (int step = 0; step < 5000 && !match.sim.matchEnded; ++step) {
			if (match.Side(0).IsPlayerTurn())
				driver.Step();
			else
				match.Tick(1);
			match.AcknowledgeHandOver();
		}
		EXPECT_TRUE(match.sim.matchEnded) << "seed " << seed;
		for (const std::string& line : match.log)
			EXPECT_FALSE(match.IsRefusal(line)) << "seed " << seed << ": refused " << line;
		wins += match.Side(1).HasLost() && !match.Side(0).HasLost();
	}
	return wins * 100 / kMatches;
}

TEST(AIStrength, APlanBeatsItFarMoreOftenThanChanceDoes)
{
	const int byChance = WinsAgainstAI<RandomDriver>();
	const int byPlan = WinsAgainstAI<Planner>();
	RecordProperty("byChance", byChance);
	RecordProperty("byPlan", byPlan);
	EXPECT_LT(byChance, 15);
	EXPECT_GT(byPlan, 30);
}

} // namespace
