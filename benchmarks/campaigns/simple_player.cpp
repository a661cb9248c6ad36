/*
 * Plays a turn by simple rules, through the same calls that the rules offer to any player.
 * PlayTurn repeats Move, and each Move makes one action from the actions that are available at
 * that moment. A Move that returns false means that nothing was left to do or that the action was
 * refused, and the turn is then ended. The generator is seeded, so the choices repeat with the
 * seed.
 */
#include "campaigns/simple_player.h"

#include "data/all_data.h"
#include "simbridge/events/play_events.h"
#include "simbridge/model/available_actions.h"
#include "simulation/ai/ai_moves.h"

using Simulation::Card;

namespace {

// An action that succeeds without changing anything would otherwise keep the turn going forever.
constexpr int kMostMoves = 200;

// An action that needs a target is impossible while none is valid. AnyTarget relies on this check.
template <class Entry>
bool IsPossible(const Entry& entry)
{
	return entry.valid && (!entry.requiresATarget || !entry.validTargets.empty());
}

int CostOf(const VariableObject& object)
{
	return object.GetInt(VariableId::CostToPlayCard);
}

} // namespace

void SimplePlayer::PlayTurn()
{
	// A move can end the turn or the match, so the player's activity is checked before each move
	// and again before the turn is ended.
	for (int moves = 0; moves < kMostMoves && player.isActive && Move(); ++moves) {
	}
	if (player.isActive)
		player.PlayerEndTurn();
}

// Open picks and offered cards come before ordinary actions. After them the order is shooting,
// cards, ability: the next is tried only when the one before returned false.
bool SimplePlayer::Move()
{
	if (player.pickEvent.IsOpen())
		return PickTargets();
	if (!player.offeredCards.empty())
		return player.PlayerPickPreviewCard(player.offeredCards[random.Next(static_cast<int>(player.offeredCards.size()))]);
	return Shoot() || PlayDearestCard() || UseAbility();
}

// Takes the targets in the order offered: with three offered and a count of 2, the first two. If
// fewer are offered than asked for, it sends those.
bool SimplePlayer::PickTargets()
{
	std::vector<ObjectId> picked;
	for (const SelectTarget& offered : player.availableActions->canSelectTarget) {
		if (std::ssize(picked) < player.pickEvent.targetCount)
			picked.push_back(offered.id);
	}
	return player.PlayerPickTargets(picked);
}

bool SimplePlayer::Shoot()
{
	// Only the first entry is looked at, and the list is read afresh on the next move.
	const auto& monkeys = player.availableActions->canAttackWithMonkeys;
	if (monkeys.empty() || monkeys[0].validTargets.empty())
		return false;
	return player.PlayerAttackWithMonkey(monkeys[0].id, monkeys[0].validTargets[0]);
}

bool SimplePlayer::PlayDearestCard()
{
	const PlayCard* dearest = nullptr;
	Card* card = nullptr;
	for (const PlayCard& entry : player.availableActions->playCards) {
		auto* held = player.sim.FindObject<Card>(entry.id);
		// A later card must cost strictly more: of costs 3, 5 and 5, the first 5 is played.
		if (IsPossible(entry) && HasRoomFor(*held) && (!card || CostOf(*held) > CostOf(*card))) {
			dearest = &entry;
			card = held;
		}
	}
	if (!card)
		return false;
	const int slot = card->data->Type() == CardType::Monkey ? ChooseMonkeyIndex(*card) : 0;
	return player.PlayerPlayCard(card->id, kRemotePlaceholderId, AnyTarget(*dearest), slot);
}

// A monkey may take the place of a cheaper one.
bool SimplePlayer::HasRoomFor(const Card& card) const
{
	// On a full field a card of cost 4 fits if a living monkey there costs 3, but not if all cost
	// 4 or more.
	return card.data->Type() != CardType::Monkey || player.playField->HasSpaceForMonkeys() ||
		std::ranges::any_of(
			player.playField->GetAliveMonkeys(), [&](const auto* monkey) { return CostOf(*monkey) < CostOf(card); });
}

bool SimplePlayer::UseAbility()
{
	const auto& abilities = player.availableActions->canUseHeroAbility;
	const auto ability = std::ranges::find_if(abilities, IsPossible<UseHeroAbility>);
	return ability != abilities.end() && player.PlayerUseHeroAbility(AnyTarget(*ability), ability->abilityIndex);
}

// The list must not be empty when a target is required, since the index is drawn from its size.
template <class Entry>
ObjectId SimplePlayer::AnyTarget(const Entry& entry)
{
	const auto& targets = entry.validTargets;
	return entry.requiresATarget ? targets[random.Next(static_cast<int>(targets.size()))] : ObjectId::Default;
}
