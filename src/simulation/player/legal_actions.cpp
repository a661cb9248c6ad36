// The record of what a side may do. The order of the questions here is part of the rules, because a
// condition or a calculator may draw from the match's generator.

#include "data/cards.h"
#include "simulation/match.h"
#include "simulation/match/target_queries.h"

namespace Simulation {
namespace {

// The greatest weight over the targets, but no less than the floor.
float BestWeight(const MatchSimulator& sim, const TargetIds& targets, float floor, auto weigh)
{
	for (ObjectId target : targets)
		floor = std::max(floor, weigh(sim.FindObject(target)));
	return floor;
}

// The weight of something that is used on one of the targets, or else on none.
float WeightOfUse(const MatchSimulator& sim, bool requiresATarget, const TargetIds& targets, auto weigh)
{
	return requiresATarget ? BestWeight(sim, targets, 0, weigh) : std::max(0.0f, weigh(nullptr));
}

float WeightOfCard(Card& card, bool requiresATarget, const TargetIds& targets)
{
	Player& opponent = card.player.Opponent();
	return WeightOfUse(card.sim, requiresATarget, targets,
		[&](VariableObject* target) { return card.GetPlayWeight(card.player, opponent, target); });
}

SelectPreviewCard DescribePreview(Card& card)
{
	const bool requiresATarget = card.DoesPlayCardRequiresTarget();
	return {card.id, true, WeightOfCard(card, requiresATarget, requiresATarget ? card.GetPlayTargets() : TargetIds())};
}

void DescribeAbility(UseHeroAbility& entry, Hero& hero, int index, const Candidates& livingUnits)
{
	entry.heroUniqueId = hero.id;
	entry.abilityIndex = index;
	entry.validTargets = hero.GetAbilityTargets(index, livingUnits);
	entry.requiresATarget = hero.DoesHeroAbilityRequiresTarget(index);
	entry.abilityWeight = WeightOfUse(hero.sim, entry.requiresATarget, entry.validTargets,
		[&](VariableObject* target) { return hero.GetAbilityWeight(hero.player, hero.player.Opponent(), index, target); });
	entry.valid = hero.CanUseAbility(index);
}

void DescribeCard(::PlayCard& entry, Card& card, const Candidates& allUnits)
{
	entry.id = card.id;
	entry.needsPlayfieldPosition = card.data->GoesOnPlayfield();
	entry.enoughGold = card.CanPlay();
	entry.validTargets = card.GetPlayTargets(allUnits);
	entry.requiresATarget = card.DoesPlayCardRequiresTarget();
	entry.valid = entry.enoughGold && !(entry.requiresATarget && entry.validTargets.empty());
	entry.playWeight = WeightOfCard(card, entry.requiresATarget, entry.validTargets);
}

std::optional<AttackWithMonkey> DescribeAttack(Monkey& monkey, const Candidates& attackableUnits)
{
	if (!monkey.CanAttack())
		return std::nullopt;
	TargetIds targets = monkey.GetAttackTargets(attackableUnits);
	if (targets.empty())
		return std::nullopt;

	const float weight = BestWeight(monkey.sim, targets, 1,
		[&](VariableObject* target) { return monkey.GetAttackWeight(monkey.player, monkey.player.Opponent(), target); });
	return AttackWithMonkey{monkey.id, std::move(targets), weight};
}

UseConsumable DescribeConsumable(Consumable& consumable)
{
	UseConsumable entry{.id = consumable.id, .valid = consumable.CanUse(), .playWeight = 1};
	entry.validTargets = consumable.GetUseTargets();
	entry.requiresATarget = consumable.DoesConsumableRequiresTarget();
	entry.valid = entry.valid && !(entry.requiresATarget && entry.validTargets.empty());
	return entry;
}

// A hero that does not hold the variable allows it.
bool Allows(const Hero& hero, VariableId permission)
{
	return !hero.HasVariable(permission) || hero.GetBool(permission, false);
}

void DescribeTurn(Player& player, AvailableActions& actions)
{
	Hero& hero = *player.hero;
	actions.canProgress = player.sim.canProgress.Ask();
	actions.canEndTurn = Allows(hero, VariableId::AllowEndTurn);
	actions.showEndTurn = Allows(hero, VariableId::ShowEndTurn);

	for (Card* card : player.previewCards)
		actions.canSelectPreviewCard.push_back(DescribePreview(*card));
	for (const auto& [id, weight] : player.selectableTargets)
		actions.canSelectTarget.push_back({id, true, weight});

	// Questions change nothing on the board, so the same units serve them all.
	const Candidates allUnits = AllUnits(player.sim);
	const Candidates livingUnits = LivingUnits(player.sim);
	const Candidates attackableUnits = WithoutMonkeys(livingUnits);

	actions.canUseHeroAbility.reserve(kHeroAbilities);
	for (int index = 1; index <= kHeroAbilities; ++index)
		DescribeAbility(actions.canUseHeroAbility.emplace_back(), hero, index, livingUnits);

	actions.playCards.reserve(player.hand->cards.size());
	for (Card* card : player.hand->cards)
		DescribeCard(actions.playCards.emplace_back(), *card, allUnits);

	actions.canAttackWithMonkeys.reserve(player.playField->monkeys.size());
	for (Monkey* monkey : player.playField->monkeys) {
		if (std::optional<AttackWithMonkey> attack = DescribeAttack(*monkey, attackableUnits))
			actions.canAttackWithMonkeys.push_back(std::move(*attack));
	}
	for (Consumable* consumable : hero.consumables)
		actions.canUseConsumable.push_back(DescribeConsumable(*consumable));
}

} // namespace

void Player::CompileAndSendAvailableActions()
{
	const Random before = sim.random;
	UpdateActionsEvent update{.playerNumber = playerIndex};
	AvailableActions& actions = update.availableActions;
	actions.isActivePlayer = IsPlayerTurn();
	actions.canConcede = !sim.matchEnded && !HasLost();
	actions.hasProgressLimiter = sim.hasProgressionLimiter.Ask();
	if (MayAct())
		DescribeTurn(*this, actions);

	// The player keeps the very record that is sent, rather than a copy of all its lists.
	sentActions = MakeSimEvent(std::move(update));
	availableActions = {sentActions, &sentActions->As<UpdateActionsEvent>()->availableActions};
	sim.AddSimEvent(sentActions);

	// An answer that a rule rolled for holds only once.
	actionsHoldAt = sim.random == before ? sim.happenings : kNever;
}

void Player::SendAvailableActionsAtStartOfPlay()
{
	const bool onlyStartWasSent = sim.happenings == actionsHoldAt + 1;
	if (onlyStartWasSent)
		sim.AddSimEvent(sentActions);
	else
		CompileAndSendAvailableActions();
}

} // namespace Simulation
