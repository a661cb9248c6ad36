/*
 * Builds random decks and match setups from a seed, and drives both sides of a match with random
 * commands. Step looks at the current player and settles an offered card first, then an open pick,
 * and only then lets Act choose freely. Act flattens the legal actions into one list of options,
 * draws one, and looks its entry up again by kind and index. All draws of a driver come from its
 * one generator, so adding, dropping or reordering a draw changes every later choice for the same
 * seed.
 */
#include "support/match/random_driver.h"

#include "common/random/random_sequences.h"
#include "data/all_data.h"

using Simulation::Player;

namespace {

// One entry of the legal actions, by its list and its place there.
struct Option {
	enum class Kind { Card, Attack, Ability, Consumable, Progress, EndTurn };

	// The index means something only together with the kind, and only for the actions object that
	// the option was made from.
	Kind kind;
	size_t index;
};

SmallList<Option, 32> OptionsIn(const AvailableActions& actions)
{
	SmallList<Option, 32> options;
	const auto add = [&](Option::Kind kind, const auto& entries, auto isUsable) {
		for (size_t index = 0; index < entries.size(); ++index) {
			if (isUsable(entries[index]))
				options.push_back({kind, index});
		}
	};
	// An entry that needs a target but has none is left out, since ChooseTarget would have nothing
	// to draw from.
	const auto isValid = [](const auto& entry) { return entry.valid && !(entry.requiresATarget && entry.validTargets.empty()); };

	add(Option::Kind::Card, actions.playCards, isValid);
	add(Option::Kind::Attack, actions.canAttackWithMonkeys, [](const AttackWithMonkey&) { return true; });
	add(Option::Kind::Ability, actions.canUseHeroAbility, isValid);
	add(Option::Kind::Consumable, actions.canUseConsumable, isValid);
	if (actions.hasProgressLimiter && actions.canProgress)
		options.push_back({Option::Kind::Progress, 0});
	// Ending the turn is added without a condition, so the list is never empty and Act can always
	// draw from it.
	options.push_back({Option::Kind::EndTurn, 0});
	return options;
}

} // namespace

OrderedMap<CardId, int> RandomDeck(HeroId hero, Random& random)
{
	// One entry for each copy that a deck may hold. Ten ordinary cards and two unique ones give 32
	// entries, and a card drawn three times ends up in the deck with the count 3.
	std::vector<CardId> copies;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->availableToPlayer && card->IsUsableBy(hero) && card->Type() != CardType::None)
			copies.insert(copies.end(), card->StartingValue(VariableId::IsUnique) > 0 ? 1 : 3, card->DataId);
	}

	OrderedMap<CardId, int> deck;
	for (CardId card : TakeRandom(copies, random, AllData::Get().deckData.deckSize))
		++deck[card];
	return deck;
}

MatchOptions RandomMatchOptions(int seed)
{
	Random random(seed);
	const std::vector<HeroId>& heroes = AllData::Get().allHeroesData.heroesOnly;

	MatchOptions options{.seed = seed};
	for (SimBridge::PlayerInfo& setup : options.setups) {
		// The hero comes before the deck, because the deck may hold only cards that this hero can
		// use.
		setup.deck.heroId = heroes.at(random.Next(static_cast<int>(heroes.size())));
		setup.deck.Cards = RandomDeck(setup.deck.heroId, random);
		setup.mapId = -1;
	}
	options.services.aiSeed = seed;
	return options;
}

bool RandomDriver::Step()
{
	Player& player = match.sim.GetCurrentPlayer();
	// Holds its own share of the actions, so they stay alive while the command runs, even if the
	// player is given new ones.
	const std::shared_ptr<const AvailableActions> actions = player.availableActions;

	// Now and then the turn runs out instead, so that picks are left open too.
	constexpr int kCommandsPerTimeout = 40;
	bool accepted = false;
	if (random.Next(kCommandsPerTimeout) == 0)
		accepted = player.PlayerEndTurn(true);
	else if (!player.offeredCards.empty())
		accepted = player.PlayerPickPreviewCard(player.offeredCards[Below(player.offeredCards.size())]);
	else if (player.pickEvent.IsOpen())
		accepted = PickTargets(player, *actions);
	else
		accepted = Act(player, *actions);

	match.AcknowledgeHandOver();
	return accepted;
}

bool RandomDriver::PickTargets(Player& player, const AvailableActions& actions)
{
	// A negative count becomes 0, so that no negative number of targets is drawn.
	const int most = std::max(player.pickEvent.targetCount, 0);
	std::vector<ObjectId> picked;
	// With upto and a count of 2 this draws 0, 1 or 2 targets. Without the added one, the full
	// count would never come up, and a count of 0 would leave an empty range.
	for (const SelectTarget& target : TakeRandom(actions.canSelectTarget, random, player.pickEvent.upto ? Below(most + 1) : most))
		picked.push_back(target.id);
	return player.PlayerPickTargets(picked);
}

bool RandomDriver::Act(Player& player, const AvailableActions& actions)
{
	const SmallList<Option, 32> options = OptionsIn(actions);
	const auto [kind, index] = options[Below(options.size())];
	switch (kind) {
	case Option::Kind::Card: {
		const PlayCard& card = actions.playCards[index];
		const int position = card.needsPlayfieldPosition ? ChoosePosition(player, card.id) : 0;
		return player.PlayerPlayCard(card.id, 0, ChooseTarget(card.requiresATarget, card.validTargets), position);
	}
	case Option::Kind::Attack: {
		const AttackWithMonkey& attack = actions.canAttackWithMonkeys[index];
		return player.PlayerAttackWithMonkey(attack.id, ChooseTarget(true, attack.validTargets));
	}
	case Option::Kind::Ability: {
		const UseHeroAbility& ability = actions.canUseHeroAbility[index];
		return player.PlayerUseHeroAbility(ChooseTarget(ability.requiresATarget, ability.validTargets), ability.abilityIndex);
	}
	case Option::Kind::Consumable: {
		const UseConsumable& consumable = actions.canUseConsumable[index];
		return player.PlayerUseConsumable(consumable.id, ChooseTarget(consumable.requiresATarget, consumable.validTargets));
	}
	case Option::Kind::Progress:
		// Gives no result to pass on, so it counts as accepted.
		player.PlayerProgressTurn();
		return true;
	case Option::Kind::EndTurn:
		break;
	}
	// A rule may hold a turn open, but only once.
	return player.PlayerEndTurn() || player.PlayerEndTurn();
}

int RandomDriver::ChoosePosition(const Player& player, ObjectId cardId)
{
	// The card must be in this player's hand, as the result is dereferenced at once.
	const Simulation::Card& card = *player.hand->FindCard(cardId);
	SmallList<int> positions;
	for (int position = 0; position < PlayField::kPlimpPositions; ++position) {
		if (player.playField->IsValidPositionIndex(card, position))
			positions.push_back(position);
	}
	// With no valid position the command still goes out with 0, and the rules decide on it.
	return positions.empty() ? 0 : positions[Below(positions.size())];
}

ObjectId RandomDriver::ChooseTarget(bool requiresATarget, const TargetIds& targets)
{
	return requiresATarget ? targets[Below(targets.size())] : ObjectId::Default;
}
