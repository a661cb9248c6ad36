/*
 * Plays a side of a match by choosing among weighed moves and issuing them as player commands.
 * StartTurn resets what belongs to the turn and makes the AI active. From then on Update acts
 * whenever the pause after the last action is over, or ends the turn when nothing is left to do. A
 * move that was refused is remembered until the next StartTurn and kept out of the weighing.
 */
#include "simulation/ai/ai_player.h"

#include "data/all_data.h"
#include "simbridge/events/play_events.h"
#include "simbridge/events/presentation_events.h"
#include "simbridge/model/available_actions.h"
#include "simulation/behaviours/game_actions/sounds.h"
#include "simulation/match.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Pauses in the playback, in milliseconds, that let a person follow.
constexpr int kShortWaitTime = 500;
constexpr int kLongWaitTime = 1000;

constexpr double kSecondsBetweenActions = 1;
constexpr double kEmoteChance = 0.5;
// A move must weigh more than this; one at exactly 0.25 is not done.
constexpr float kWorthDoing = 0.25f;

// The cards that a friendly AI plays in one turn.
constexpr int kMaxPlayed = 2;

// Weights of 0.25, 0.4, 0.7 and 0.7 leave the last two, and the generator picks one of them. The
// result points into moves, so that vector must outlive it; null means that nothing is worth
// doing.
const AIMove* TryGetHighestWeightedAction(const std::vector<WeightedObject>& moves, Random& random)
{
	std::vector<const AIMove*> candidates;
	float highest = kWorthDoing;
	for (const auto& [move, weight] : moves) {
		if (weight > highest) {
			highest = weight;
			// A new highest weight throws out the candidates gathered so far.
			candidates = {&move};
		} else if (weight == highest && !candidates.empty()) {
			candidates.push_back(&move);
		}
	}
	return candidates.empty() ? nullptr : candidates[random.Next(static_cast<int>(candidates.size()))];
}

} // namespace

// random is declared before hoverRandom in the class, so it is ready when its first number seeds
// the other.
AIDude::AIDude(Simulation::Player& player, bool friendly, int seed)
	: player(player), friendly(friendly), random(seed), hoverRandom(random.Next())
{}

void AIDude::WaitingForConfirmMap()
{
	player.PlayerConfirmMap(/*vetoMap=*/false, player.sim.activeMap->uniqueId);
}

void AIDude::WaitingForPlayerReady()
{
	player.PlayerReady();
}

void AIDude::WaitingForConfirmHand()
{
	player.PlayerConfirmHand();
}

void AIDude::StartTurn()
{
	cardsPlayed = 0;
	activePlayer = true;
	noGoodActions = false;
	refusedThisTurn.clear();
	if (player.sim.currentRound == 1 && !player.sim.IsTutorialMatch() && random.NextDouble() < kEmoteChance)
		PlayGoodLuckEmote();
	player.sim.AddSimEvent(DelayEvent{kLongWaitTime});
}

void AIDude::PlayGoodLuckEmote()
{
	const HeroId hero = player.hero->data->heroId;
	const auto* emote = AllData::Instance()->allCosmeticData.GetEmoteFromId(CosmeticId::EmoteGoodLuck);
	if (std::ranges::count(HeroIdExtensions::PlayerFacingHeroes, hero) > 0 && emote && !emote->voiceLines.empty())
		SendEmote(player, *emote);
}

void AIDude::UpdateHoverCards()
{
	const double now = player.sim.services.RealTime();
	if (now <= lastHoverTime)
		return;
	// Holds the moment until which the next hover waits, not that of the last one: a draw of 0.5
	// gives now + 2.6 seconds. It moves on even when the hand is empty.
	lastHoverTime = now + std::lerp(0.2, 5.0, hoverRandom.NextDouble());
	if (const auto& cards = player.hand->cards; !cards.empty())
		player.HoveredOverCard(cards[hoverRandom.Next(static_cast<int>(cards.size()))]->id);
}

void AIDude::Update()
{
	if (!activePlayer || delayTime > player.sim.services.GameTime())
		return;
	if (HasValidAction())
		DoRandomAction();
	else if (player.availableActions->isActivePlayer && player.IsPlayerTurn())
		EndTurn();
}

bool AIDude::HasValidAction() const
{
	const AvailableActions& actions = *player.availableActions;
	const auto anyValid = [](const auto& entries) {
		return std::ranges::any_of(entries, [](auto& entry) { return entry.valid; });
	};
	const auto usable = [](const UseHeroAbility& entry) {
		return entry.valid && (!entry.requiresATarget || !entry.validTargets.empty());
	};
	// An open choice has to be answered even after noGoodActions is set, so it is tested first.
	if (anyValid(actions.canSelectPreviewCard) || anyValid(actions.canSelectTarget))
		return true;
	return !noGoodActions &&
		(anyValid(actions.playCards) || !actions.canAttackWithMonkeys.empty() ||
			std::ranges::any_of(actions.canUseHeroAbility, usable));
}

void AIDude::DoRandomAction()
{
	// cardsPlayed rises for a friendly AI alone, so other AIs keep their cards in the weighing all
	// turn.
	const auto moves = WeighMoves(player, cardsPlayed < kMaxPlayed, refusedThisTurn);
	const AIMove* move = TryGetHighestWeightedAction(moves, random);
	if (!move) {
		// Only a choice whose answer was refused leads here twice.
		if (std::exchange(noGoodActions, true))
			EndTurn();
		// Returns without a pause. With noGoodActions set, the next Update finds no valid action
		// and ends the turn, unless a choice is open.
		return;
	}

	// A card may cancel a legal move. Without a turn timer, trying it again would never end.
	if (!Run(*move))
		refusedThisTurn.push_back(*move);
	player.sim.AddSimEvent(DelayEvent{kLongWaitTime});
	WaitBeforeNextAction();
}

bool AIDude::Run(const AIMove& move)
{
	switch (move.kind) {
	case AIMove::Kind::PlayCard:
		return RunPlayCardAction(move);
	case AIMove::Kind::AttackWithMonkey:
		return player.PlayerAttackWithMonkey(move.subject, move.target);
	case AIMove::Kind::SelectPreviewCard:
		return player.PlayerPickPreviewCard(move.subject);
	case AIMove::Kind::SelectTargets:
		return RunSelectTargets();
	case AIMove::Kind::UseHeroAbility:
		return player.PlayerUseHeroAbility(move.target, move.abilityIndex);
	}
	return false;
}

bool AIDude::RunPlayCardAction(const AIMove& move)
{
	// WeighMoves listed this move just before and skips cards that it cannot find, so the card is
	// there.
	auto& card = *player.sim.FindObject<Simulation::Card>(move.subject);
	const int slot = dynamic_cast<const MonkeyCardData*>(card.data) ? ChooseMonkeyIndex(card) : 0;
	player.HoveredOverCard(card.id);
	player.sim.AddSimEvent(DelayEvent{kShortWaitTime});
	// Counted before the play, so a refused card uses up one of the friendly AI's plays as well.
	if (friendly)
		++cardsPlayed;
	return player.PlayerPlayCard(card.id, kRemotePlaceholderId, move.target, slot);
}

bool AIDude::RunSelectTargets()
{
	// What was offered may have left the board since, and one such id would have the whole pick refused.
	auto offered = player.availableActions->canSelectTarget;
	std::erase_if(offered, [&](const auto& entry) { return !player.sim.FindObject<PlayFieldObject>(entry.id); });

	std::vector<ObjectId> picked;
	// Takes the first targetCount offers, or fewer if fewer are left. With upto set, those without
	// a positive weight are left out, so the pick may be empty.
	for (int index = 0; index < player.pickEvent.targetCount && index < std::ssize(offered); ++index) {
		if (!player.pickEvent.upto || offered[index].playWeight > 0)
			picked.push_back(offered[index].id);
	}
	return player.PlayerPickTargets(picked);
}

void AIDude::EndTurn()
{
	player.sim.AddSimEvent(DelayEvent{kLongWaitTime});
	// Cleared before the command, so that an Update during it would do nothing.
	activePlayer = false;
	player.PlayerEndTurn();

	// A rule vetoed the end, or started the turn anew. Either may have brought new moves.
	if (player.IsPlayerTurn()) {
		// refusedThisTurn is left alone here, so that moves refused earlier in the turn are not
		// tried again.
		activePlayer = true;
		noGoodActions = false;
		WaitBeforeNextAction();
	}
}

void AIDude::WaitBeforeNextAction()
{
	// Update acts again once GameTime has reached this value.
	delayTime = player.sim.services.GameTime() + kSecondsBetweenActions;
}
