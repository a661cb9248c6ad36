/*
 * Plays one action in a match of its own, right after a neighbouring card, and gathers what goes
 * wrong as lines of text. The options choose heroes that fit the cards, then both sides get the
 * same units and cards and the board's prepare function changes them. Run plays the neighbour,
 * then the action, then two more turns. Act compares a snapshot from before the action with one
 * from after it to find an action without effect, and counts cards and units to find some that
 * came from nowhere. CardWatcher adds the faults it sees itself.
 */
#include "card_pairs/pair_match.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "engine/core/json.h"
#include "support/match/card_watcher.h"

#include <fmt/core.h>

namespace {

using enum VariableId;
using Simulation::Card;
using Simulation::Monkey;
using Simulation::Player;
using Simulation::Plimp;

const CardData& CardNamed(std::string_view name)
{
	return *AllData::Get().allCardsData.allCards.Find(name);
}

// Fires onCardCreatedActions before the card enters the hand, so its listeners know the card by
// then.
Card& Give(Player& player, const CardData& record)
{
	Card& card = player.CreateCard(record);
	player.sim.onCardCreatedActions.Fire(card);
	player.hand->AddCard(card);
	return card;
}

// The maximum stays at 30 whatever the health, so a plimp placed with 3 counts as damaged and one
// with 0 falls at the next check.
void PlacePlimp(Player& player, int health, int delay)
{
	Plimp& plimp = player.sim.Create<Plimp>(player, Cosmetics());
	plimp.SetData(static_cast<const PlimpCardData&>(CardNamed("Drizzlet")),
		{{CurrentHealth, health}, {MaxHealth, 30}, {CurrentDelay, delay}});
	player.playField->AddPlimp(plimp, 0, 0);
}

void PlaceMonkey(Player& player, std::string_view name)
{
	Monkey& monkey = player.sim.Create<Monkey>(player, Cosmetics());
	// Starts without ammo. The board with every monkey loaded is the one that differs.
	monkey.SetData(static_cast<const MonkeyCardData&>(CardNamed(name)), {{CurrentAmmo, 0}});
	player.playField->AddMonkeyAt(-1, monkey);
}

// What a side is like beforehand.

void LeaveAsItIs(Player&) {}

// The card that is played next is the last that fits.
void FillHand(Player& player)
{
	while (std::ssize(player.hand->cards) + 1 < player.hero->GetInt(MaxHandSize))
		Give(player, CardNamed("Puffling"));
}

void FillRow(Player& player)
{
	while (player.playField->HasSpaceForMonkeys())
		PlaceMonkey(player, "Deckhand");
}

void FillTrack(Player& player)
{
	while (player.playField->HasSpaceForPlimps())
		PlacePlimp(player, 9, 6);
}

// A side without any card loses.
void EmptyDeck(Player& player)
{
	while (player.deck->cards.size() > 1)
		player.deck->DrawCard();
}

void Freeze(Player& player)
{
	for (Plimp* plimp : player.playField->plimps)
		plimp->SetValue(IsFrozen, 1);
	for (Monkey* monkey : player.playField->monkeys)
		monkey->SetValue(IsStunned, 1);
}

void ClearBoard(Player& player)
{
	// Walks over a copy, because each removal changes the list on the field.
	for (Plimp* plimp : SmallList<Plimp*>(player.playField->plimps)) {
		player.playField->RemovePlimp(*plimp);
		plimp->Destroy();
	}
	for (Monkey* monkey : SmallList<Monkey*>(player.playField->monkeys))
		player.playField->RemoveMonkey(*monkey);
}

void ReloadAll(Player& player)
{
	for (Monkey* monkey : player.playField->monkeys)
		monkey->Reload();
}

struct Board {
	std::string_view name;
	void (*prepare)(Player&);
};

// Pair::board is an index into this table, and the names end up in Pair::Name. The callers spread
// pairs by kBoards, so a new row needs a new count there too.
constexpr Board kBoardTable[] = {{"on a plain board", LeaveAsItIs}, {"with full hands", FillHand}, {"with full rows", FillRow},
	{"with full tracks", FillTrack}, {"with empty decks", EmptyDeck}, {"with everyone frozen", Freeze},
	{"on a bare board", ClearBoard}, {"with every monkey loaded", ReloadAll}};
static_assert(std::size(kBoardTable) == kBoards);

MatchOptions OptionsFor(const Pair& pair)
{
	// No starting hand, no draw and no storm: otherwise cards and values would change without the
	// pair's doing.
	MatchOptions options{.heroVariables = {{StartingHandCount, 0}, {TurnDrawCount, 0}, {EnableStorm, 0}}};
	const auto heroFor = [](const CardData* card) {
		return card && !card->specificToHero.empty() ? card->specificToHero.front() : HeroId::Harrow;
	};
	// A card for certain heroes is played by the first of them, any other by Harrow. A neighbour
	// on side 0 has no say in this: the hero there follows the action.
	options.setups[0].deck.heroId = pair.action.card ? heroFor(pair.action.card) : pair.action.hero;
	options.setups[1].deck.heroId = pair.isEnemys ? heroFor(pair.neighbour) : HeroId::Harrow;
	for (SimBridge::PlayerInfo& setup : options.setups)
		setup.deck.Cards = {{CardId::Drizzlet, 2}, {CardId::Deckhand, 2}, {CardId::PinPrick, 2}};
	return options;
}

// What can be seen to change: the blocked places, each value of each object, also below what a status makes of it for now, and
// what clings to it.
using Snapshot = std::vector<std::array<int, 4>>;

// Counts whenever a card is played, or while one throws.
bool ChangesAnyway(const VariableObject& object, VariableId variable)
{
	// These move with the play itself, so with them in the snapshot a card without any effect
	// would seem to have done something.
	constexpr VariableId kCounters[] = {CurrentHandCount, CurrentPowersGraveyardCount, RepeatCount, TriggerCount};
	return object.Is<Hero>() && std::ranges::count(kCounters, variable) > 0;
}

// Everything that the record says, and those of what it leaves on the board.
std::string RulesOf(const Record& record)
{
	Json json;
	JsonWriter().WriteFields(record.Fields(), json);
	std::string rules = json.dump();
	const auto include = [&](const auto& others) {
		for (const auto* other : others) {
			// The quotes match whole names only, so a name within a longer one does not pull in
			// its record. The text grows on the way, so records further on are also found through
			// what was just added.
			if (other != &record && rules.find('"' + other->name + '"') != rules.npos)
				rules += RulesOf(*other);
		}
	};
	include(DataStore::Installed()->All<ChildObjectData>());
	include(DataStore::Installed()->All<TrapData>());
	return rules;
}

// What the tests need to know about a card beforehand.
struct CardTraits {
	explicit CardTraits(const CardData& card)
	{
		constexpr std::string_view kMakers[] = {"AddCardTo", "AddCopyOfCardTo", "CloneMonkey", "ClonePlimp", "CreateCardFrom",
			"CreateMonkeyToken", "CreatePlimpAmalgam", "CreatePlimpToken", "CreatePowerToken", "DrawRandomTypedCard", "GiveCard",
			"ResummonPlimp", "RevivePlimp"};
		const std::string rules = RulesOf(card);
		// Searches for the start of a kind, as the pattern has no closing quote: AddCardTo also
		// finds a kind such as AddCardToHand. It relies on the dump having no space after the
		// colon.
		makesCards = std::ranges::any_of(
			kMakers, [&](std::string_view kind) { return rules.find(fmt::format("\"kind\":\"{}", kind)) != rules.npos; });
		worksOnHiddenCards = rules.find("\"OpponentDeckCard") != rules.npos;
	}

	// Works out the traits of a card once. The revision is part of the key, so a record of newly
	// installed data that lands at an old address is not taken for the former one. References into
	// a map stay valid as it grows.
	static const CardTraits& Of(const CardData& card)
	{
		static std::map<std::pair<int, const CardData*>, CardTraits> known;
		return known.try_emplace({DataStore::Revision(), &card}, card).first->second;
	}

	// Any other only moves those that are there.
	bool makesCards = false;

	// Nobody may learn that there are none.
	bool worksOnHiddenCards = false;
};

// One match for one pair. The watcher is built before the board is filled, so it is there for all
// that follows.
class PairMatch : public HeadlessMatch {
public:
	explicit PairMatch(const Pair& pair) : HeadlessMatch(OptionsFor(pair)), pair(pair), watcher(*this)
	{
		for (Player* player : sim.players) {
			// Has to come before the preparation, since freezing, clearing and reloading work on
			// what already stands there.
			Populate(*player);
			kBoardTable[pair.board].prepare(*player);
		}
	}

	std::string Run()
	{
		// Side 0 has the first turn. For an enemy's neighbour the turn passes over and back again,
		// so the action falls in the turn after it.
		if (pair.isEnemys)
			PassTurn();
		Player& neighbours = Side(pair.isEnemys ? 1 : 0);
		Afford(neighbours);
		// The result is not looked at: if the neighbour cannot be played here, the action is still
		// tried.
		Play(Give(neighbours, *pair.neighbour));
		if (pair.isEnemys)
			PassTurn();

		// The neighbour and the turns may have used up or changed what the side had.
		Afford(Side(0));
		Act();
		faults += watcher.Faults();
		// Lets both sides end a turn, so that effects which wait for one come out as well.
		PassTurn();
		PassTurn();
		return faults + watcher.Faults();
	}

private:
	static void Populate(Player& player)
	{
		// Falls in the check that follows, so there is a lost plimp before the two that stay: one
		// at full health and one badly damaged.
		PlacePlimp(player, 0, 3);
		player.sim.RunChecks();
		PlacePlimp(player, 30, 3);
		PlacePlimp(player, 3, 4);
		PlaceMonkey(player, "Deckhand");
		PlaceMonkey(player, "Lookout");
		for (const char* card : {"Drizzlet", "Deckhand", "PinPrick"})
			Give(player, CardNamed(card));
	}

	// A power for one's own hero may be played for the sake of whoever waits for powers. So the heroes are always in need.
	static void Afford(Player& player)
	{
		player.SetPlayerGold(40);
		player.SetPlayerHealth(25);
		player.SetPlayerPlimptonium(4);
	}

	void Act()
	{
		Player& player = Side(0);
		// A full hand would not take the card, so cards go from the end until there is room.
		while (player.IsHandFull() && pair.action.card)
			player.hand->RemoveCard(*player.hand->cards.back());
		Card* card = pair.action.card ? &Give(player, *pair.action.card) : nullptr;
		if (!card)
			player.SetPlayerPlimptonium(player.hero->GetInt(ThirdAbilityPlimptoniumCap));
		const VariableId currency = card ? CurrentGold : CurrentPlimptonium;
		// Read beforehand, as the play may change the cost or use up the card.
		const int price = card ? card->GetInt(CostToPlayCard) : player.hero->GetAbilityCost(pair.action.ability);
		const Snapshot before = Take(IdOrNone(card));

		// A power is used up.
		const int left = CountPresent() - (card && card->data->Type() == CardType::Power ? 1 : 0);
		// An action that the rules refuse is no fault, so nothing is compared.
		if (!(card ? Play(*card) : UseAbility(player)))
			return;
		// Hands the price back just for the comparison, or paying alone would count as an effect.
		// With 40 gold and a price of 1, the hero has 39, then 40 again while the snapshots are
		// compared, then 39 as before.
		player.hero->AddValue(currency, price);
		if (Take(IdOrNone(card)) == before && !(card && CardTraits::Of(*card->data).worksOnHiddenCards))
			faults += pair.action.Name() + " does nothing, and is paid for\n";
		player.hero->SubtractValue(currency, price);
		// A unit only moves from the hand to the field, which keeps the count, and fewer is
		// allowed. More is a fault unless the card or its neighbour can make cards, since the
		// neighbour may answer the play.
		if (card && CountPresent() > left && !CardTraits::Of(*card->data).makesCards &&
			!CardTraits::Of(*pair.neighbour).makesCards)
			faults += pair.action.Name() + " brings a card or unit from nowhere\n";
	}

	bool Play(Card& card)
	{
		const bool needsTarget = card.DoesPlayCardRequiresTarget();
		const TargetIds targets = needsTarget ? card.GetPlayTargets() : TargetIds();
		// Nothing to aim at counts as a refusal, and the card stays in the hand.
		if (needsTarget && targets.empty())
			return false;
		constexpr int kSlot = 2;
		const bool played =
			card.player.PlayerPlayCard(card.id, 0, ChooseTarget(targets), card.data->GoesOnPlayfield() ? kSlot : 0);
		Settle(card.player);
		return played;
	}

	bool UseAbility(Player& player)
	{
		const int ability = pair.action.ability;
		const bool needsTarget = player.hero->DoesHeroAbilityRequiresTarget(ability);
		const bool used = player.PlayerUseHeroAbility(
			ChooseTarget(needsTarget ? player.hero->GetAbilityTargets(ability) : TargetIds()), ability);
		Settle(player);
		return used;
	}

	ObjectId ChooseTarget(const TargetIds& targets) const
	{
		for (const ObjectId id : targets) {
			// Compares names, so any copy of the neighbour will do, even one that was placed at
			// the start. If no target fits the wish, the first one is taken, so that the action is
			// still tried.
			if ((sim.FindObject(id)->dataName == pair.neighbour->name) == pair.aimsAtNeighbour)
				return id;
		}
		return targets.empty() ? ObjectId::Default : targets.front();
	}

	// Makes whatever choice the rules ask for.
	static void Settle(Player& player)
	{
		if (!player.offeredCards.empty()) {
			player.PlayerPickPreviewCard(player.offeredCards.front());
		} else if (player.pickEvent.IsOpen()) {
			std::vector<ObjectId> picked;
			for (const WeightedTarget& target : player.selectableTargets) {
				// Takes the first targets up to the number asked for, or all of them if there are
				// fewer.
				if (std::ssize(picked) < player.pickEvent.targetCount)
					picked.push_back(target.id);
			}
			player.PlayerPickTargets(picked);
		}
	}

	// Writes one row for each side, then for each object its values and a last row marked -1 for
	// its children and statuses. An object that comes or goes changes the rows too. The played
	// card is left out, since it changes merely by leaving the hand.
	Snapshot Take(ObjectId played) const
	{
		Snapshot snapshot;
		for (const Player* player : sim.players) {
			const PlayField& field = *player->playField;
			snapshot.push_back({player->playerIndex, static_cast<int>(field.plimpBlockers.size()),
				static_cast<int>(field.monkeyBlockers.size())});
		}
		for (SimulationObject* entry : sim.simObjects) {
			const auto* object = As<VariableObject>(entry);
			if (!object || object->id == played)
				continue;
			for (const VariableTable::Entry& value : object->variableLookup) {
				if (!ChangesAnyway(*object, value.variable))
					snapshot.push_back(
						{object->id.value, static_cast<int>(value.variable), object->GetInt(value.variable), value.value});
			}
			snapshot.push_back({object->id.value, -1, static_cast<int>(object->children.size() + object->activeStatuses.size())});
		}
		return snapshot;
	}

	int CountPresent() const
	{
		size_t count = 0;
		for (const Player* player : sim.players) {
			count += player->deck->cards.size() + player->playField->monkeys.size() + player->playField->plimps.size();
			// Counts charges instead of cards: a power with two charges loses one when played and
			// stays, which is the same loss as a single one used up.
			for (const Card* card : player->hand->cards)
				count += card->GetInt(CardPlayCharges);
		}
		return static_cast<int>(count);
	}

	// Only a reference: the pair has to outlive the match.
	const Pair& pair;
	CardWatcher watcher;
	std::string faults;
};

} // namespace

std::string PairAction::Name() const
{
	return card ? card->name : fmt::format("{} {}", ToString(hero), ability);
}

std::string Pair::Name() const
{
	// Gives for example "ReturnToSender beside the enemy's Glassblower, with full hands, aimed at
	// others".
	return fmt::format("{} beside {}{}, {}{}", action.Name(), isEnemys ? "the enemy's " : "", neighbour->name,
		kBoardTable[board].name, aimsAtNeighbour ? "" : ", aimed at others");
}

std::string FaultsOf(const Pair& pair)
{
	return PairMatch(pair).Run();
}
