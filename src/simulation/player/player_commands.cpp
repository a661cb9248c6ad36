// The commands of a turn. Each runs its checks in a fixed order and touches nothing until the last has passed.

#include "common/basics/task_extensions.h"
#include "data/cards.h"
#include "data/heroes.h"
#include "simbridge/events/combat_events.h"
#include "simbridge/events/hand_events.h"
#include "simbridge/events/play_events.h"
#include "simulation/behaviours/parameter_package.h"
#include "simulation/match.h"

namespace Simulation {
namespace {

// The action index, and the charges, in the record of a refused command.
constexpr int kDenied = -1;

// A null target is never among the ids, so callers need no check of their own to avoid a crash
// here.
bool IsAmong(const VariableObject* target, const TargetIds& ids)
{
	return target && std::ranges::find(ids, target->id) != ids.end();
}

bool EndsTurnsInPretence(const Hero& hero)
{
	return hero.GetBool(VariableId::FakeEndTurn, false);
}

// The key of a unit's texts, or the name of its record when it has no art.
std::string TextKeyOf(const VariableObject& unit)
{
	// Set only for a monkey or a plimp. Any other unit is named after its player's hero if that
	// hero has art, and falls through to its data name if not.
	const CardData* card = nullptr;
	if (const auto* monkey = unit.As<Monkey>())
		card = monkey->data;
	else if (const auto* plimp = unit.As<Plimp>())
		card = plimp->data;
	else if (const HeroArtData* art = unit.player.hero->data->heroArtData)
		return art->heroName;
	return card && card->cardArtData ? card->cardArtData->cardlocsKey : std::string(unit.dataName);
}

} // namespace

// Null means ready. The turn is checked before open picks, so a side that is out of turn hears
// about that first. The checks for cards, attacks, abilities and consumables all start here.
const char* Player::WhyNotReady() const
{
	if (!MayAct())
		return "It's not your turn!";
	if (IsPickingCards())
		return "Pick cards first!";
	if (IsPickingTargets())
		return "Pick targets first!";
	return nullptr;
}

// Returns the first reason against the play, or null when there is none. The order matters: the
// card must be known to exist before anything is asked of it. The target is tested only if the
// card requires one, and the index only if the card goes on the playfield.
const char* Player::WhyNotPlayable(Card* card, VariableObject* target, int playFieldIndex)
{
	if (const char* reason = WhyNotReady())
		return reason;
	if (!card)
		return "Card doesn't exist!";
	if (!card->CanPlay())
		return "Card can't be played, no space, no gold or AP";
	if (!hand->HasCard(card->id))
		return "Card was not in hand!";
	if (card->DoesPlayCardRequiresTarget() && !(target && IsAmong(target, card->GetPlayTargets())))
		return "Card requires a target and target was null or not a valid target";
	if (card->data->GoesOnPlayfield() && !playField->IsValidPositionIndex(*card, playFieldIndex))
		return "Card goes on playfield and the playfield index is outside the valid range";
	return nullptr;
}

// A failed check and a cancelled play both send the refused event, but only the cancelled one goes
// on to fire its actions and finish the command, since rules have by then been consulted and may
// react.
bool Player::PlayerPlayCard(ObjectId cardObjectId, int placeholderId, ObjectId targetId, int playFieldIndex)
{
	const auto refuse = [&](const char* reason) {
		sim.AddSimEvent(PlayerPlayCardEvent{playerIndex, cardObjectId, placeholderId, kDenied, true, playerIndex});
		LogTag("PlayerPlayCard", reason);
		return false;
	};

	Card* card = sim.FindObject<Card>(cardObjectId);
	VariableObject* target = sim.FindObject(targetId);
	if (const char* reason = WhyNotPlayable(card, target, playFieldIndex))
		return refuse(reason);
	// Despite the name, true means that the play may go on; false means that something objected.
	if (!sim.checkCardPlayedCancel.Ask(*card, target)) {
		refuse("Something cancelled the card being played");
		sim.onCancelledCardPlayedActions.Fire(*card, target);
		FinishCommand();
		return false;
	}

	// Reached only by an accepted play, so refused commands do not count as interaction here.
	sim.PlayerInteraction(playerIndex);
	// The start and end events enclose everything that PlayCard sends in between, so nothing
	// belonging to the play should be moved outside them.
	sim.AddSimEvent(StartPlayCardEvent{playerIndex, card->id, sim.GetNextActionIndex()});
	PlayCard(*card, target, {.playfieldIndex = playFieldIndex, .placeholderId = placeholderId});
	sim.AddSimEvent(EndPlayCardEvent{playerIndex, card->id});
	FinishCommand();
	return true;
}

// Runs the play without asking whether it is allowed; PlayerPlayCard has done that. A card with 3
// charges goes down to 2 and stays in hand, while one with 1 goes down to 0 and is spent.
void Player::PlayCard(Card& card, VariableObject* target, const PlayfieldIndexParameterMetaData& drop)
{
	// Fired before the charges are read, so a reaction that changes them still counts for this
	// play.
	sim.onPreCardPlayedActions.Fire(card, target);
	const int chargesRemaining = card.GetInt(VariableId::CardPlayCharges) - 1;
	const bool isSpent = chargesRemaining <= 0;
	sim.RunChecks();
	SendAvailableActionsAtStartOfPlay();

	card.RevealAndSpendCharge(chargesRemaining, drop);
	// A spent card leaves the hand before its effect runs. The hand count has then already
	// dropped, so an effect that draws can use the freed place.
	if (isSpent)
		hand->RemoveCard(card);

	card.PlayAsOftenAsDue(target, drop);
	// Recorded at each play and not just when the card is spent, so a power with 3 charges can
	// leave 3 records. The cast relies on the type check above it.
	if (card.data->Type() == CardType::Power)
		graveyard->AddPower(static_cast<const PowerCardData&>(*card.data));
	// Destroyed last, because the effect and the graveyard record both still read the card.
	if (isSpent)
		card.Destroy();
}

// An attack has no form without a target, so a null target is refused here, whereas cards,
// abilities and consumables need one only if they say so.
const char* Player::WhyNoAttack(Monkey* monkey, VariableObject* target)
{
	if (const char* reason = WhyNotReady())
		return reason;
	if (!monkey || !monkey->CanAttack())
		return "Could not find monkey or monkey was not allowed to attack";
	if (!target || !IsAmong(target, monkey->GetAttackTargets()))
		return "Could not find target or target was not a valid target";
	return nullptr;
}

bool Player::PlayerAttackWithMonkey(ObjectId monkeyUniqueId, ObjectId targetId)
{
	const auto refuse = [&](const char* reason) {
		sim.AddSimEvent(CancelAttackEvent{playerIndex, monkeyUniqueId, targetId});
		LogTag("PlayerAttackWithMonkey", reason);
	};

	// The monkey is looked up on this side's own playfield, so an id from the other side yields
	// null and is refused. The playfield itself is null until the side has been initialized.
	Monkey* monkey = playField ? FindById(playField->monkeys, monkeyUniqueId) : nullptr;
	VariableObject* target = sim.FindObject(targetId);
	if (const char* reason = WhyNoAttack(monkey, target)) {
		refuse(reason);

		// A screen that offered this attack is out of date, unless only a pick stood in the way.
		if (!MayAct() || !WhyNotReady())
			CompileAndSendAvailableActions();
		return false;
	}
	// As with cards, true lets the attack go ahead. The refusal event goes out before the
	// cancelled actions fire, so their results follow it.
	if (!sim.checkMonkeyAttackCancel.Ask(*monkey, *target)) {
		refuse("Something cancelled the monkey attack");
		sim.onCancelledMonkeyAttackActions.Fire(*monkey, *target);
		FinishCommand();
		return false;
	}

	sim.PlayerInteraction(playerIndex);
	sim.PushLastDebugAction([monkey, target] { return TextKeyOf(*monkey) + " attacking " + TextKeyOf(*target); });
	sim.PerformMonkeyAttack(*this, *monkey, *target);
	CompileAndSendAvailableActions();
	return true;
}

const char* Player::WhyNoAbility(VariableObject* target, int abilityIndex)
{
	if (const char* reason = WhyNotReady())
		return reason;
	// The index is put to CanUseAbility before the target questions use it, so keep this check
	// ahead of them.
	if (!hero->CanUseAbility(abilityIndex))
		return "Hero already used ability this turn or ran out of AP or ability conditions not met";
	if (hero->DoesHeroAbilityRequiresTarget(abilityIndex) && !(target && IsAmong(target, hero->GetAbilityTargets(abilityIndex))))
		return "Hero requires a target and could not find target or there were no valid targets";
	return nullptr;
}

bool Player::PlayerUseHeroAbility(ObjectId targetId, int abilityIndex)
{
	const auto refuse = [&](const char* reason) {
		sim.AddSimEvent(HeroStartUseAbilityEvent{playerIndex, targetId, true, abilityIndex, kDenied});
		LogTag("PlayerUseHeroAbility", reason);
		return false;
	};

	VariableObject* target = sim.FindObject(targetId);
	if (const char* reason = WhyNoAbility(target, abilityIndex))
		return refuse(reason);

	sim.PlayerInteraction(playerIndex);
	// The interaction has already been counted when this is asked, so even a cancelled ability
	// counts as one. The cancelled actions also fire before the refusal event, the reverse of the
	// order for cards and attacks.
	if (!sim.cancelHeroAbility.Ask(*hero, target, abilityIndex)) {
		sim.onCancelledHeroAbilityActions.Fire(*hero, target, abilityIndex);
		refuse("Hero ability cancelled");
		FinishCommand();
		return false;
	}
	sim.PerformHeroAbilityUse(*this, abilityIndex, target, targetId);
	return true;
}

const char* Player::WhyNotUsable(Consumable* consumable, VariableObject* target)
{
	if (const char* reason = WhyNotReady())
		return reason;
	if (!consumable)
		return "No such consumable!";
	if (!consumable->CanUse())
		return "consumable cannot be used at this time";
	if (consumable->DoesConsumableRequiresTarget() && !(target && IsAmong(target, consumable->GetUseTargets())))
		return "consumable requires a target and could not find target or there were no valid targets";
	return nullptr;
}

bool Player::PlayerUseConsumable(ObjectId consumableId, ObjectId targetId)
{
	// Without a hero there are no consumables, so the lookup gives null and WhyNotUsable turns it
	// into an ordinary refusal.
	Consumable* consumable = hero ? hero->GetConsumable(consumableId) : nullptr;
	VariableObject* target = sim.FindObject(targetId);
	if (const char* reason = WhyNotUsable(consumable, target)) {
		sim.AddSimEvent(StartUseConsumableEvent{playerIndex, consumableId, targetId, true, kDenied});
		LogTag("PlayerUseConsumable", reason);
		return false;
	}

	sim.PlayerInteraction(playerIndex);
	sim.AddSimEvent(StartUseConsumableEvent{playerIndex, consumableId, targetId, false, sim.GetNextActionIndex()});
	// Taken from the hero before its effect runs, so the effect sees the hero without it. Use is
	// called on the same object afterwards, so the removal must leave that object alive.
	hero->RemoveConsumable(*consumable);
	consumable->Use(target);
	sim.AddSimEvent(EndUseConsumableEvent{playerIndex, consumableId, targetId});
	FinishCommand();
	return true;
}

// Being out of turn or held back by the rules ends the call silently: unlike the other turn
// commands, this one sends no refusal event.
void Player::PlayerProgressTurn()
{
	if (!MayAct())
		return;

	// Both are always asked: a limiter may roll a chance.
	const bool hasLimiter = sim.hasProgressionLimiter.Ask();
	const bool canProgress = sim.canProgress.Ask();
	// Progress needs both answers to be true: something must be limiting the progression, and
	// nothing may forbid the step.
	if (!hasLimiter || !canProgress)
		return;
	sim.onProgressTurnActions.Fire(*this);
	FinishCommand();
}

// A timeout overrides the rules that may forbid ending the turn, but not the check that it is this
// side's turn. A late timeout for a turn that is already over is therefore refused like any other.
bool Player::PlayerEndTurn(bool timeout)
{
	const auto refuse = [&](const char* reason) {
		sim.AddSimEvent(EndTurnEvent{playerIndex, true});
		LogTag("PlayerEndTurn", reason);
		return false;
	};

	if (!MayAct())
		return refuse("It wasn't your turn so it couldn't be ended");
	if (!timeout && !sim.canEndTurn.Ask(*hero)) {
		refuse("Action Denied");
		sim.onCancelledEndTurnActions.Fire(*this);
		FinishCommand();
		return false;
	}

	isActive = false;
	// A hero with FakeEndTurn set never reaches the real end of turn from here; the pretended one
	// runs in its place.
	if (EndsTurnsInPretence(*hero))
		RunFakeEndTurn();
	else
		sim.EndTurn(timeout);
	sim.RunChecks();
	return true;
}

// Asks for the pretended end directly. Nothing happens unless the hero is marked for it, and
// isActive is left as it was, which PlayerEndTurn does not do.
void Player::PlayerFakeEndTurn()
{
	if (MayAct() && EndsTurnsInPretence(*hero))
		RunFakeEndTurn();
}

// AllowEndTurn is 0 only while the pretended end and its checks run. The available actions are
// sent after each change, so the player's screen follows both, and the turn starts only once the
// value is back at 1.
void Player::RunFakeEndTurn()
{
	hero->SetValue(VariableId::AllowEndTurn, 0);
	CompileAndSendAvailableActions();
	sim.FakeEndTurn();
	sim.RunChecks();
	hero->SetValue(VariableId::AllowEndTurn, 1);
	CompileAndSendAvailableActions();
	sim.StartTurn();
}

void Player::PlayerTransitionReady(int currentRound, int currentPlayer)
{
	sim.SwitchActivePlayers(currentRound, currentPlayer, playerIndex, /*forced=*/false);
}

// Outside the tutorial, a match that is over or a side that has already lost cannot be conceded.
// In the tutorial the concession goes through regardless.
void Player::PlayerConcede(Concession reason)
{
	if (!sim.IsTutorialMatch() && (sim.matchEnded || HasLost()))
		return;

	isActive = false;
	Log("Player conceded: " + sim.GetPlayerVessaId(playerIndex));
	TaskExtensions::RunAsync(sim.ConcedeMatch(playerIndex, reason), TaskExceptionHandling::Throw);
	CompileAndSendAvailableActions();
}

// Hovering counts as interaction, although it changes nothing on the board or in the hand.
void Player::HoveredOverCard(ObjectId cardObjectId)
{
	sim.PlayerInteraction(playerIndex);
	sim.AddSimEvent(HoveredOverCardEvent{Opponent().playerIndex, playerIndex, cardObjectId});
}

void Player::PlayEmote(int emoteId, int audioId, int voiceId)
{
	sim.AddSimEvent(PlayEmoteEvent{playerIndex, emoteId, audioId, voiceId, true});
}

} // namespace Simulation
