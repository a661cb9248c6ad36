/*
 * Checks a headless match for broken rules between commands, and plays random matches under that
 * check. Faults first runs the new event records through Follow, which keeps what a screen would
 * show in pictures and shownValues, and then compares that with the live players and objects. The
 * order matters, since the comparison holds only once the records are followed up to the present.
 * PlayRandomlyAndWatch gives one command at a time, asks for faults after it, and stops at the
 * first fault, at the end of the match or at its command limit.
 */
#include "support/match/match_watcher.h"

#include "support/match/random_driver.h"

#include <fmt/core.h>

using namespace Simulation;

namespace {

// Compares addresses, not ids, so another object with an equal id does not count as listed.
bool Lists(const auto& list, const SimulationObject* object)
{
	return std::find(list.begin(), list.end(), object) != list.end();
}

// A set drops order and duplicates, so this alone cannot tell that a card is held twice.
// CheckCards counts pointers for that.
std::set<ObjectId> IdsOf(const auto& objects)
{
	std::set<ObjectId> ids;
	for (const SimulationObject* object : objects)
		ids.insert(object->id);
	return ids;
}

// Whether a command of either side still gets through, or time still does something.
bool GoesOnAfterTheEnd(HeadlessMatch& match)
{
	for (Player* player : match.sim.players) {
		// An accepted card may change this very list, so the loop has to return at the first
		// success instead of stepping on.
		for (const Card* card : player->hand->cards) {
			if (player->PlayerPlayCard(card->id, 0, player->Opponent().hero->id, 0))
				return true;
		}
		if (player->PlayerUseHeroAbility(ObjectId::Default, 1) || player->PlayerPickTargets({}) || player->PlayerEndTurn())
			return true;
	}
	// Counted after the commands above, so records sent while those were refused do not matter,
	// only what the ready signals and the tick bring about.
	const size_t sent = match.events.size();
	for (Player* player : match.sim.players)
		player->PlayerTransitionReady(match.sim.currentRound, match.sim.playerTurn);
	match.Tick(1000);
	return match.events.size() != sent;
}

} // namespace

std::string MatchWatcher::Faults()
{
	// The index outlives the call, so no record is followed twice. After 12 records, with 15 now
	// sent, this call takes those at 12, 13 and 14.
	for (; followed < match.events.size(); ++followed)
		Follow(*match.events[followed]);
	// Checked on each call, so an end record that comes too early is a fault just like a missing
	// or a second one.
	Expect(endings == (match.sim.matchEnded ? 1 : 0), "the end of the match was not sent exactly once");

	for (const Player* player : match.sim.players) {
		CheckMonkeys(*player);
		CheckPlimps(*player);
		CheckCards(*player);
		CheckChoices(*player);
		CheckValues(std::array{player->hero});
		CheckValues(player->playField->monkeys);
		CheckValues(player->playField->plimps);
		CheckValues(player->playField->traps);
		CheckValues(player->hand->cards);
		Expect(match.sim.matchEnded || !player->HasLost(), "the match goes on without", player->hero);
	}
	CheckRegistry();
	// Hands over the text and leaves the member empty, so the next call does not repeat faults
	// that no longer hold.
	return std::exchange(faults, {});
}

// An override has to call this one too, or the checks compare the match with a picture that stands
// still.
void MatchWatcher::Follow(const ISimEvent& event)
{
	FollowBoard(event);
	FollowValues(event);
}

void MatchWatcher::FollowBoard(const ISimEvent& event)
{
	if (const auto* drawn = event.As<AddCardToPlayerHandEvent>()) {
		pictures[drawn->playerNumber].hand.insert(drawn->cardObjectId);
	} else if (const auto* chosen = event.As<AddPreviewCardToPlayerHandEvent>()) {
		pictures[chosen->playerNumber].hand.insert(chosen->cardObjectId);
	} else if (const auto* gone = event.As<RemoveCardFromHandEvent>()) {
		pictures[gone->playerNumber].hand.erase(gone->cardId);
	} else if (const auto* plimp = event.As<AddPlimpToPlayFieldEvent>()) {
		pictures[plimp->playerNumber].plimps.insert(plimp->plimpId);
	} else if (const auto* monkey = event.As<AddMonkeyToPlayFieldEvent>()) {
		pictures[monkey->playerNumber].monkeySlots[monkey->id] = monkey->playFieldPosition;
	} else if (const auto* moved = event.As<MoveMonkeyEvent>()) {
		// Keyed by id, so a move overwrites the old slot instead of adding a second one.
		pictures[moved->playerNumber].monkeySlots[moved->id] = moved->playfieldPosition;
	} else if (const auto* removed = event.As<RemovedEvent>()) {
		// Erases the id from both collections without asking which kind left; erasing an absent id
		// does nothing.
		pictures[removed->playerNumber].plimps.erase(removed->id);
		pictures[removed->playerNumber].monkeySlots.erase(removed->id);
	} else if (const auto* asked = event.As<PlayerStartPickingTargets>()) {
		pictures[asked->playerNumber].isPicking = true;
	} else if (const auto* settled = event.As<PlayerStopPickingTargets>()) {
		pictures[settled->playerNumber].isPicking = false;
	} else if (const auto* lock = event.As<LockPlayerInputsEvent>()) {
		pictures[lock->playerNumber].inputLock = lock->inputLock;
	} else if (event.As<EndMatchEvent>()) {
		++endings;
	} else if (event.As<StartTurnEvent>() || event.As<PingEndTurnEvent>() || event.As<PlimpStartAttackEvent>()) {
		Expect(endings == 0, "the turn cycle went on after the end");
	}
}

void MatchWatcher::FollowValues(const ISimEvent& event)
{
	// Overwrites one variable and keeps the others, while a record that brings an object in
	// replaces its whole map.
	const auto change = [this](const auto* change) { shownValues[change->id][change->variable] = change->value; };
	if (const auto* match = event.As<StartMatchEvent>()) {
		for (const StartMatchPlayerValues& side : match->playerStartingValues)
			shownValues[side.heroUniqueId] = side.variables;
	} else if (const auto* card = event.As<AddCardToPlayerHandEvent>()) {
		shownValues[card->cardObjectId] = card->variables;
	} else if (const auto* offer = event.As<GivePlayerPreviewCardEvent>()) {
		shownValues[offer->cardObjectId] = offer->variables;
	} else if (const auto* plimp = event.As<AddPlimpToPlayFieldEvent>()) {
		shownValues[plimp->plimpId] = plimp->variables;
	} else if (const auto* monkey = event.As<AddMonkeyToPlayFieldEvent>()) {
		shownValues[monkey->id] = monkey->variables;
	} else if (const auto* trap = event.As<AddTrapToPlayFieldEvent>()) {
		shownValues[trap->trapId] = trap->variables;
	} else if (const auto* other = event.As<TargetDataChangedEvent>()) {
		// Without shown values, CheckValues falls back to the recorded ones, which is what an
		// object with new data has to match.
		shownValues.erase(other->id);
	} else if (const auto* added = event.As<TargetVariableAddedEvent>()) {
		change(added);
	} else if (const auto* onBoard = event.As<TargetVariableChangedEvent>()) {
		change(onBoard);
	} else if (const auto* inHand = event.As<CardVariableChangedEvent>()) {
		change(inHand);
	}
}

void MatchWatcher::CheckMonkeys(const Player& player)
{
	const PlayField& field = *player.playField;
	std::map<ObjectId, int> slots;
	for (const Monkey* monkey : field.monkeys) {
		const int slot = monkey->boardIndex;
		slots[monkey->id] = slot;
		Expect(monkey->IsAlive() && !monkey->IsDestroyed(), "dead, but still on the board", monkey);
		Expect(slot >= 0 && slot < PlayField::kMonkeySlots && !field.HasMonkeyBlockerAt(slot), "in no open slot", monkey);
		// The lookup gives one monkey for a slot, so if two claim it, at least one of them fails
		// here.
		Expect(field.FindAliveMonkeyAt(slot) == monkey, "shares a slot", monkey);
	}
	// Compares ids and slots together, so a monkey shown in slot 1 but standing in slot 2 is a
	// fault even when the ids agree.
	Expect(slots == pictures[player.playerIndex].monkeySlots, "the screens show other monkeys for", player.hero);
	CheckCounter(player, VariableId::MonkeyCount, field.monkeys.size());
}

void MatchWatcher::CheckPlimps(const Player& player)
{
	const PlayField& field = *player.playField;
	for (const Plimp* plimp : field.plimps) {
		const int position = plimp->boardIndex;
		Expect(!plimp->removed && !plimp->IsDestroyed(), "removed, but still in the row", plimp);
		// Once the match is over, dead Plimps and Plimps without a position may stay in the row.
		// The comparison of ids and the counter below still apply.
		if (match.sim.matchEnded)
			continue;
		Expect(PlayField::IsPlimpAlive(*plimp), "dead, but still in the row", plimp);
		// The range is tested first, so the lookup never gets an index outside the row.
		Expect(position >= 0 && position < PlayField::kPlimpPositions && field.FindPlimpAtIndex(position) == plimp,
			"has no position of its own", plimp);
	}
	Expect(IdsOf(field.plimps) == pictures[player.playerIndex].plimps, "the screens show other Plimps for", player.hero);
	CheckCounter(player, VariableId::PlimpCount, field.plimps.size());
}

void MatchWatcher::CheckCards(const Player& player)
{
	const std::vector<Card*>& hand = player.hand->cards;
	const std::vector<Card*>& deck = player.deck->cards;
	for (const Card* card : hand)
		Expect(!card->IsDestroyed() && std::ranges::count(hand, card) == 1 && !Lists(deck, card), "wrongly in the hand", card);
	for (const Card* card : deck)
		Expect(!card->IsDestroyed(), "destroyed, but still in the deck", card);
	Expect(IdsOf(hand) == pictures[player.playerIndex].hand, "the screens show another hand for", player.hero);

	CheckCounter(player, VariableId::CurrentHandCount, hand.size());
	CheckCounter(player, VariableId::CurrentDeckCount, deck.size());
	CheckCounter(player, VariableId::CurrentMonkeyGraveyardCount, player.graveyard->monkeys.size());
	CheckCounter(player, VariableId::CurrentPlimpGraveyardCount, player.graveyard->plimps.size());
	CheckCounter(player, VariableId::CurrentPowersGraveyardCount, player.graveyard->powers.size());
}

// A lock that no choice lifts would leave the player without a move.
void MatchWatcher::CheckChoices(const Player& player)
{
	const Picture& picture = pictures[player.playerIndex];
	Expect(picture.isPicking == player.pickEvent.IsOpen(), "the screens show another pick for", player.hero);
	Expect(std::ranges::none_of(player.hand->cards, [&](auto* card) { return player.IsOnOffer(card->id); }),
		"offered what is in the hand already", player.hero);
	// A side starts at 1 in its Picture, so this passes until a lock record says otherwise. Any
	// other value needs an open pick or an offered card.
	Expect(picture.inputLock == 1 || picture.isPicking || !player.offeredCards.empty(), "locked without a choice", player.hero);
}

void MatchWatcher::CheckValues(const auto& objects)
{
	for (const VariableObject* object : objects) {
		for (const VariableTable::Entry& entry : object->variableLookup) {
			// A value sent for this object wins over the one in its record. If there is neither,
			// the empty optional equals no number, and the fault prints 0 for it.
			const int* changed = shownValues[object->id].Find(entry.variable);
			const std::optional<int> shown = changed ? *changed : entry.recorded;
			const int value = object->GetInt(entry.variable);
			if (shown != value)
				Expect(false,
					fmt::format("{} is {}, but the screens show {} for", ToString(entry.variable), value, shown.value_or(0)),
					object);
		}
	}
}

void MatchWatcher::CheckCounter(const Player& player, VariableId counter, size_t actual)
{
	const int counted = player.hero->GetInt(counter, false);
	// A hero without the variable is skipped, so records may leave a counter out.
	if (player.hero->HasVariable(counter) && counted != static_cast<int>(actual))
		Expect(false, fmt::format("{} is {} instead of {} for", ToString(counter), counted, actual), player.hero);
}

void MatchWatcher::CheckRegistry()
{
	for (SimulationObject* object : match.sim.simObjects) {
		const auto* unit = As<PlayFieldObject>(object);
		if (!unit || unit->Is<Hero>())
			continue;
		const PlayField& field = *unit->player.playField;
		// Looks only in the field of the player that the unit itself names, so a unit that changed
		// sides must have moved to the new side's lists as well.
		Expect(Lists(field.monkeys, unit) || Lists(field.plimps, unit) || Lists(field.traps, unit),
			"registered, but not on the board", unit);
	}
}

// Without an object the line is the bare fault; otherwise the object's data name and id follow it.
void MatchWatcher::Expect(bool holds, std::string_view fault, const VariableObject* about)
{
	if (!holds)
		Report(about ? fmt::format("{}: {} #{}", fault, about->dataName, about->id.value) : std::string(fault));
}

// The watcher is used in place and keeps its state through the whole match, so it must start with
// the same match that the driver plays.
std::string PlayRandomlyAndWatch(HeadlessMatch& match, int seed, MatchWatcher&& watcher)
{
	// Decks run out long before.
	constexpr int kMostCommands = 5000;

	RandomDriver driver(match, seed);
	for (int command = 1; command <= kMostCommands; ++command) {
		// A false return counts as a refusal only if the last log line is one as well.
		const bool accepted = driver.Step() || !match.IsRefusal(match.log.back());
		const std::string faults = (accepted ? "" : "a legal command was refused: " + match.log.back() + "\n") + watcher.Faults();
		if (!faults.empty())
			return fmt::format("{}at command {}, last action: {}", faults, command, match.sim.GetLastDebugAction());
		// The watcher is asked once more after the late commands, so that records they caused are
		// followed and checked too.
		if (match.sim.matchEnded)
			return GoesOnAfterTheEnd(match) ? "the match goes on after its end" : watcher.Faults();
	}
	return "the match did not end";
}
