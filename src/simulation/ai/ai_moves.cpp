/*
 * Turns a player's legal actions into a weighted list of moves, and picks the slot where a played
 * monkey should go. WeighMoves feeds the offers to a Weighing, which drops the excluded moves and
 * asks the card, monkey or hero for a number. The abilities share one table of weights, so their
 * order matters. Nothing is carried out here: the caller chooses from the list, and asks
 * ChooseMonkeyIndex for a slot when it plays a monkey card.
 */
#include "simulation/ai/ai_moves.h"

#include "data/cards.h"
#include "simbridge/model/available_actions.h"
#include "simulation/match.h"

#include <algorithm>
#include <array>

using Simulation::Card;
using Simulation::Monkey;
using Simulation::Player;
using Simulation::Plimp;

namespace {

// An open choice comes before everything else.
constexpr float kPickWeight = 9999999;
// Large enough to order equal weights, too small to matter between moves that really differ.
constexpr float kTieBreak = 0.00001f;

// The targets of a move: those offered, or no object when it takes none.
std::span<const ObjectId> TargetsOf(bool requiresATarget, const TargetIds& validTargets)
{
	// Static because the returned span points at it after the function has ended.
	static const ObjectId none = ObjectId::Default;
	return requiresATarget ? std::span(validTargets) : std::span(&none, 1);
}

// On a full board the AI only trades up.
bool WouldReplaceNoCheaperMonkey(Card& card)
{
	const PlayField& field = *card.player.playField;
	if (!dynamic_cast<const MonkeyCardData*>(card.data) || field.HasSpaceForMonkeys())
		return false;
	const auto monkeys = field.GetAliveMonkeys();
	const int cost = card.GetInt(VariableId::CostToPlayCard);
	// A card of cost 4 is held back when the monkeys cost 4 and 5, but not when they cost 3 and 5.
	// Without living monkeys there is nothing to compare, and the card is weighed as usual.
	return !monkeys.empty() &&
		std::ranges::none_of(monkeys, [cost](const Monkey* monkey) { return monkey->GetInt(VariableId::CostToPlayCard) < cost; });
}

// One weighing of a player's legal actions.
class Weighing {
public:
	Weighing(Player& player, std::span<const AIMove> excluded)
		: player(player), opponent(player.Opponent()), sim(player.sim), excluded(excluded)
	{}

	void AddCard(const PlayCard& entry)
	{
		Card* card = entry.valid ? sim.FindObject<Card>(entry.id) : nullptr;
		if (!card || WouldReplaceNoCheaperMonkey(*card))
			return;
		for (const ObjectId target : TargetsOf(entry.requiresATarget, entry.validTargets)) {
			Add({AIMove::Kind::PlayCard, entry.id, target},
				[&] { return card->GetPlayWeight(player, opponent, sim.FindObject(target)); });
		}
	}

	void AddAttacks(const AttackWithMonkey& entry)
	{
		Monkey* monkey = sim.FindObject<Monkey>(entry.id);
		if (!monkey)
			return;
		int position = 0;
		for (const ObjectId target : entry.validTargets) {
			Plimp* plimp = sim.FindObject<Plimp>(target);
			// Stays null when the target is no Plimp or stands on the player's own side.
			Plimp* opposing = plimp && &plimp->player == &opponent ? plimp : nullptr;
			// Equal targets lose a little more the later they are listed, so the first of them
			// wins without a random draw.
			Add({AIMove::Kind::AttackWithMonkey, entry.id, target},
				[&] { return monkey->GetAttackWeight(player, opponent, opposing) - position * kTieBreak; });
			++position;
		}
	}

	void AddPicks(const AvailableActions& actions)
	{
		for (const SelectPreviewCard& entry : actions.canSelectPreviewCard)
			Add({AIMove::Kind::SelectPreviewCard, entry.id}, [&] { return entry.playWeight + kPickWeight; });
		if (!actions.canSelectTarget.empty())
			Add({AIMove::Kind::SelectTargets}, [] { return kPickWeight; });
	}

	// The strongest ability must come first, so that the weaker ones know what there is to save up for.
	void AddAbility(const UseHeroAbility& entry)
	{
		if (!entry.valid)
			return;
		int position = 0;
		for (const ObjectId target : TargetsOf(entry.requiresATarget, entry.validTargets)) {
			Add({AIMove::Kind::UseHeroAbility, player.hero->id, target, entry.abilityIndex},
				[&] { return CalculateHeroAbilityWeight(entry.abilityIndex, target) - position * kTieBreak; });
			++position;
		}
	}

	std::vector<WeightedObject> moves;

private:
	template <class Weight>
	void Add(const AIMove& move, Weight weight)
	{
		// The weight is computed after this test, so an excluded ability move does not raise
		// abilityChances either.
		if (std::ranges::find(excluded, move) == excluded.end())
			moves.push_back({move, weight()});
	}

	// The ability's best weight so far. With the tie-break, the first target that reached it wins.
	float CalculateHeroAbilityWeight(int abilityIndex, ObjectId target)
	{
		// Ability indices start at 1, the array at 0.
		float& best = abilityChances.at(abilityIndex - 1);
		// Targets that weigh 0.4, 0.6 and 0.5 yield 0.4, 0.6 and 0.6. The caller's tie-break then
		// lowers the third below the second.
		best = std::max(best, player.hero->GetAbilityWeight(player, opponent, abilityIndex, sim.FindObject(target)));
		return ShouldSaveUp(abilityIndex) ? best * 0.5f : best;
	}

	bool ShouldSaveUp(int abilityIndex) const
	{
		const Hero& hero = *player.hero;
		// The last ability has no successor, and reading abilityChances[abilityIndex] for it would
		// run past the array.
		if (abilityIndex == kHeroAbilities)
			return false;
		// The first ability gives way to a better third one whatever the hero can pay.
		if (abilityIndex == 1 && abilityChances[0] < abilityChances[2])
			return true;
		const bool nextIsBetter = abilityChances[abilityIndex - 1] < abilityChances[abilityIndex];
		// If this ability costs 3 and GetAbilityCap of the next gives 5, a hero with 7 saves up
		// and one with 8 does not. The sum is 64 bits wide so that two large ints cannot overflow
		// it.
		const int64_t neededForBoth = int64_t{hero.GetAbilityCost(abilityIndex)} + hero.GetAbilityCap(abilityIndex + 1);
		return nextIsBetter && hero.GetCurrentPlimptonium() < neededForBoth;
	}

	Player& player;
	Player& opponent;
	MatchSimulator& sim;
	std::span<const AIMove> excluded;
	// Filled while the abilities are weighed. One that was not weighed stays at 0, so nobody saves
	// up for it unless the weaker one weighs less than that.
	std::array<float, kHeroAbilities> abilityChances = {};
};

float SlotWeight(Card& card, int slot)
{
	Player& player = card.player;
	const PlayField& field = *player.playField;
	// The small bonus lets an empty slot win over an occupied one of the same weight.
	if (field.HasSpaceForMonkeys())
		return card.GetPlacementWeight(player, player.Opponent(), &card, slot) + (field.HasMonkeyAt(slot) ? 0 : kTieBreak);
	Monkey* occupant = field.FindAliveMonkeyAt(slot);
	return occupant ? occupant->GetReplaceWeight(player, player.Opponent(), occupant, slot) : 0;
}

} // namespace

std::vector<WeightedObject> WeighMoves(Player& player, bool withCards, std::span<const AIMove> excluded)
{
	const AvailableActions& actions = *player.availableActions;
	Weighing weighing(player, excluded);
	if (withCards) {
		for (const PlayCard& entry : actions.playCards)
			weighing.AddCard(entry);
	}
	for (const AttackWithMonkey& entry : actions.canAttackWithMonkeys)
		weighing.AddAttacks(entry);
	weighing.AddPicks(actions);
	for (auto entry = actions.canUseHeroAbility.rbegin(); entry != actions.canUseHeroAbility.rend(); ++entry)
		weighing.AddAbility(*entry);
	// A member of a local object is not moved on return by itself; without std::move the list
	// would be copied.
	return std::move(weighing.moves);
}

int ChooseMonkeyIndex(Card& card)
{
	// A closed slot would be refused, and the card with it.
	const auto isOpen = [&](int slot) { return card.player.playField->IsValidPositionIndex(card, slot); };
	// The fallback for when no slot weighs more than 0: the first open one, or the last slot if
	// none is open.
	int choice = 0;
	while (choice < PlayField::kMonkeySlots - 1 && !isOpen(choice))
		++choice;

	float best = 0;
	// Runs from the middle outwards. Since a later slot must weigh strictly more, equal weights go
	// to the one nearer the front of this list.
	for (const int slot : {2, 3, 1, 4, 0}) {
		if (const float weight = isOpen(slot) ? SlotWeight(card, slot) : 0; weight > best) {
			best = weight;
			choice = slot;
		}
	}
	return choice;
}
