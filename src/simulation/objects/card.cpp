/*
 * Lets a card ask the simulator's hooks whether and on what it can be played, and carries out the
 * play. PlayAsOftenAsDue runs the triggers through Play, once or, for a doubled power, twice.
 * Before the second run CanPlayOn puts the same questions again, because the first may have
 * changed the match.
 */
#include "simulation/objects/card.h"

#include "simbridge/events/play_events.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match/target_queries.h"
#include "simulation/objects/card_records.h"

namespace Simulation {

void Card::SetData(const CardData& cardData)
{
	data = &cardData;
	Reset(cardData, {});
	AddRecordTriggers(cardData.coreCardTriggers, cardData.customCardTriggers);
}

bool Card::CanPlay()
{
	return sim.canPlayCard.Ask(*this);
}

bool Card::DoesPlayCardRequiresTarget()
{
	return sim.playCardRequiresTarget.Ask(*this);
}

TargetIds Card::GetPlayTargets()
{
	return GetPlayTargets(AllUnits(sim));
}

// Lets the caller choose the candidates: the overload above offers all units, CanPlayOn just the
// living ones.
TargetIds Card::GetPlayTargets(const Candidates& allUnits)
{
	return IdsOfValid(allUnits, sim.isPlayCardTargetValid, *this);
}

void Card::RevealAndSpendCharge(int chargesRemaining, const PlayfieldIndexParameterMetaData& drop)
{
	sim.AddSimEvent(PlayerPlayCardEvent{
		.playerNumber = player.playerIndex,
		.cardObjectId = id,
		.placeholderId = drop.placeholderId,
		.chargesRemaining = chargesRemaining,
		.sendtoPlayerId = player.playerIndex,
	});
	// The opponent's event also carries the card's record id, variables and cosmetics, and the
	// field index in place of the placeholder.
	sim.AddSimEvent(OpponentPlayCardEvent{
		.playerNumber = player.playerIndex,
		.cardObjectId = id,
		.cardId = data->DataId,
		.chargesRemaining = chargesRemaining,
		.playFieldIndex = drop.playfieldIndex,
		.variables = GetModifiedVariables(),
		.cosmetics = activeCosmetics,
		.sendtoPlayerId = player.Opponent().playerIndex,
	});
	// Comes after the events, so the variables sent to the opponent still include this charge. The
	// count that both events show is the caller's.
	SubtractValue(VariableId::CardPlayCharges, 1);
}

void Card::Play(VariableObject* target, int playFieldIndex, int placeholderId)
{
	sim.OnCardPlayed(*this, target, playFieldIndex, placeholderId);
}

void Card::PlayAsOftenAsDue(VariableObject* target, const PlayfieldIndexParameterMetaData& drop)
{
	const bool isPower = data->Type() == CardType::Power;
	// Read before the first play, whose triggers might change the variable.
	const bool isDoubled = isPower && GetBool(VariableId::DoublePowers);

	// Its cost stands, whatever the play does to the hand in which it was dearer or cheaper.
	if (isPower && !player.hand->HasCard(id))
		SettleStatuses();
	Play(target, drop.playfieldIndex, drop.placeholderId);

	// Set before CanPlayOn, so that the hooks asked there can already tell that this is the second
	// play.
	repeats = isDoubled;
	if (isDoubled && CanPlayOn(target))
		Play(target, drop.playfieldIndex, drop.placeholderId);
	repeats = false;
}

bool Card::CanPlayOn(VariableObject* target)
{
	if (!CanPlay())
		return false;
	// A card that needs no target passes even with a null one. Otherwise the target must be among
	// the valid ones as they stand now, after the first play.
	return !DoesPlayCardRequiresTarget() || (target && std::ranges::count(GetPlayTargets(LivingUnits(sim)), target->id) > 0);
}

float Card::GetPlayWeight(Player& player, Player& opponent, VariableObject* target)
{
	return Weigh(data->playCardCalulators, player, opponent, *this, target);
}

float Card::GetPlacementWeight(Player& player, Player& opponent, VariableObject* target, int index)
{
	return Weigh(data->placementCalculators, player, opponent, *this, target, index);
}

bool Card::HasInfo(int64_t infoId) const
{
	return HasKeyword(*data, infoId) || VariableObject::HasInfo(infoId);
}

} // namespace Simulation
