/*
 * Turns board text into a running match and the match back into the same notation, so that a test
 * can compare what one action did. The constructor builds the board through Put and Create, keeps
 * a snapshot of the zones, subscribes to the bus and throws away what the setup caused.
 * ExpectCases then performs an action, takes the happenings and compares the zones with the
 * snapshot. Records and bus events share one list, which has to be filled in the order in which
 * things happened.
 */
#include "simulation/behaviours/game_actions/action_board.h"

#include <fmt/ranges.h>
#include <nlohmann/json.hpp>

#include <regex>
#include <sstream>

namespace {

// Names that begin with @ serve inside records and actions but cannot be placed from board text,
// whose pattern takes only word characters. Tests depend on the numbers here: Harvest's TriggerMax
// of 3, for example, appears in expected happenings.
constexpr std::string_view kRecords = R"({
	"@Plimps": {"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerPlimp"]},
	"@TheirPlimps": {"kind": "AllTargetsOfTypes", "targetTypes": ["OpponentPlimp"]},
	"@Monkeys": {"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerMonkey"]},
	"@Hand": {"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerCard"]},
	"@Deck": {"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerDeckCard"]},

	"@HasGold": {"kind": "CompareVariableToValue", "actualVariableOwner": "OwnerHero", "actualVariableName": "CurrentGold",
		"valueCondition": "GreaterThan", "targetValue": 0},
	"@Refuse": {"kind": "EmptyAction", "conditions": ["@HasGold"]},
	"@Mark": {"kind": "PlayEffect", "effectData": "Spark", "targetGatherer": "TargetSelected"},
	"@Wave": {"kind": "PlayAnimation", "animationKey": "Wave", "targetGatherer": "TargetSelected"},
	"@Pause": {"kind": "Delay", "delaySeconds": 1},

	"@Unit": {"variables": {"CardPlayCharges": 1, "MaxCardPlayCharges": 1, "CostToPlayCard": 1, "GoldAmount": 2}},
	"@Plimp": {"extends": "@Unit", "kind": "PlimpCard", "customVariables": {"CurrentHealth": 2, "MaxHealth": 2,
		"CurrentDelay": 1, "PlimptoniumModifier": 1.0, "IsUndead": 0, "TriggerCount": 0}},
	"@Monkey": {"extends": "@Unit", "kind": "MonkeyCard", "customVariables": {"BasicDamage": 1, "CurrentAmmo": 2, "MaxAmmo": 2,
		"TempAmmo": 0, "CurrentReloadDelay": 2, "MaxReloadDelay": 2}},

	"Puffling": {"extends": "@Plimp"},
	"GoldenPlimp": {"extends": "@Plimp"},
	"Hailstone": {"extends": "@Unit", "kind": "PlimpCard",
		"customVariables": {"CurrentHealth": 3, "MaxHealth": 3, "CurrentDelay": 4, "Immobile": 1, "Revive": 1},
		"cardArtData": {"kind": "PlimpArt",
			"cardAudioData": {"kind": "AudioCard", "damageCardData": "Thud", "damageArmourData": "Clank"}}},
	"Lookout": {"extends": "@Monkey"},
	"EvenMoreSpikes": {"extends": "@Monkey"},
	"Juggler": {"extends": "@Monkey", "customTriggers": {"kind": "MatchStartTrigger", "triggerOnCreate": true,
		"actions": {"kind": "PlayEffect", "effectData": "Spark"}}},
	"PinPrick": {"kind": "PowerCard", "variables": {"CardPlayCharges": 1, "CostToPlayCard": 1}, "specificToHero": ["Harrow"]},
	"Hiccup": {"kind": "PowerCard", "variables": {"CardPlayCharges": 1, "CostToPlayCard": 2, "DoublePowers": true},
		"specificToHero": ["Pyralis"], "coreCardTriggers": [{"kind": "CardPlayedTrigger", "ownerOnly": true,
		"checkTargetting": true, "targetGatherer": "TargetSelected"}]},
	"RomanLegionaryPlimp": {"kind": "Hero", "variables": {"CurrentHealth": 5, "CurrentShield": 1, "IsProtected": 0},
		"heroArtData": {"kind": "HeroArt", "heroAudioData": {"kind": "AudioHero", "heroDamagedData": "Thud",
		"heroShieldDamagedData": "Clank", "heroShieldDestroyedData": "Crack", "heroImmuneDamagedData": "Ping",
		"heroVoiceDamagedData": "Ouch", "heroDeathData": "Groan"}}},

	"Curse": {"kind": "ChildObject", "uniqueId": 1, "variables": {"SpawnAmount": 2, "CardIndex": 0}},
	"Fog": {"kind": "MatchEffect", "uniqueId": 2},
	"Gale": {"kind": "PhaseEffect", "uniqueId": 3, "variables": {"TargetBossPhase": 2}},
	"Hail": {"kind": "PhaseEffect", "uniqueId": 4, "variables": {"TargetBossPhase": 2}},
	"Snare": {"kind": "Trap", "variables": {"CurrentHealth": 1}},
	"Crate": {"kind": "Blocker"},
	"Harvest": {"kind": "VictoryCondition", "variables": {"TriggerCount": 0, "TriggerMax": 3}},
	"Hint": {"kind": "InfoObject", "uniqueId": 5},
	"Spark": {"kind": "Effect", "uniqueId": 11},
	"Smoke": {"kind": "Effect", "uniqueId": 12},
	"Wave": {"kind": "AnimationObject", "uniqueId": 21},
	"Pebble": {"kind": "ProjectileArt", "uniqueId": 31},
	"Arrow": {"kind": "Marker", "uniqueId": 41},
	"Welcome": {"kind": "Message", "uniqueId": 51},
	"Tutorial_PlimpAttack": {"kind": "Message", "uniqueId": 52},
	"Thud": {"kind": "Audio", "uniqueId": 61},
	"Clank": {"kind": "Audio", "uniqueId": 62},
	"Crack": {"kind": "Audio", "uniqueId": 63},
	"Ping": {"kind": "Audio", "uniqueId": 64},
	"Ouch": {"kind": "Audio", "uniqueId": 65},
	"Groan": {"kind": "Audio", "uniqueId": 66},
	"Yodel": {"kind": "Audio", "uniqueId": 67, "cosmeticId": "Storm"},
	"AvatarTinker": {"kind": "EmoteCosmeticObject", "emoteSound": "Ping",
		"voiceLines": [{"hero": "Harrow", "audioData": ["Ouch"]}]},
	"AvatarCook": {"kind": "EmoteCosmeticObject",
		"voiceLines": [{"hero": "Harrow"}, {"hero": "Pyralis", "audioData": ["Groan"]}]},
	"Act2": {"kind": "CampaignStep"},
	"Campaign1": {"kind": "Campaign"}
})";

const GameData& Records()
{
	static const GameData records(kRecords, BareRecords());
	return records;
}

// Skips white space before each piece, so "a, b" gives "a" and "b", and runs of spaces give no
// empty words when the separator is a space. Empty text gives no pieces, which lets an empty
// expectation stand for no happenings.
std::vector<std::string> Split(const std::string& text, char separator)
{
	std::vector<std::string> pieces;
	std::istringstream stream(text);
	for (std::string piece; std::getline(stream >> std::ws, piece, separator);)
		pieces.push_back(piece);
	return pieces;
}

void Append(std::string& text, std::string_view piece, std::string_view separator = " ")
{
	text += fmt::format("{}{}", text.empty() ? "" : separator, piece);
}

// The sizes of the zones are left out, because the zones themselves are compared.
std::string Describe(const VariableObject& object, const std::string& place = "")
{
	static const std::regex zoneSize("(Monkey|Plimp|Hand|Deck|Graveyard)Count$");
	std::string details;
	for (const auto& [variable, value] : object.GetModifiedVariables()) {
		if (!object.Is<Hero>() || !std::regex_search(ToString(variable), zoneSize))
			Append(details, fmt::format("{}={}", ToString(variable), value));
	}
	for (const ChildObject* child : object.children) {
		// A hero's children make up the effects zone, so naming them here as well would report one
		// change twice. Other objects show their children with values, as in
		// Puffling(+Curse(SpawnAmount=30)).
		if (!object.Is<Hero>())
			Append(details, "+" + Describe(*child));
	}
	return std::string(object.dataName) + place + (details.empty() ? "" : "(" + details + ")");
}

std::string Describe(const Simulation::Blocker& blocker, const std::string& place)
{
	return blocker.data->name + place;
}

template <class Object>
std::string Describe(const std::vector<Object*>& zone)
{
	std::string text;
	for (const Object* object : zone) {
		// Plimps have a boardIndex too, but the row is written by order alone, so their place is
		// left out: Puffling Hailstone, as against Lookout@2.
		if constexpr (requires { object->boardIndex; } && !std::is_same_v<Object, Simulation::Plimp>)
			Append(text, Describe(*object, fmt::format("@{}", object->boardIndex)));
		else
			Append(text, Describe(*object));
	}
	return text;
}

std::string Describe(const Graveyard& graveyard)
{
	std::string text;
	for (int i = 0; i < graveyard.GetGraveyardSize(); ++i)
		Append(text, graveyard.GetCardData(i)->name);
	return text;
}

// The order of the branches matters: pointers are followed first, so a null one gives "none"
// before anything is read through it. The last branch takes what fmt can print by itself, such as
// "true" for a bool.
template <class T>
std::string Word(const T& value)
{
	if constexpr (std::is_pointer_v<T>)
		return value ? Word(*value) : "none";
	else if constexpr (std::is_base_of_v<VariableObject, T>)
		return std::string(value.dataName);
	else if constexpr (std::is_same_v<T, Simulation::Player>)
		return Word(value.playerIndex);
	else if constexpr (NamedEnum<T>)
		return ToString(value);
	else
		return fmt::format("{}", value);
}

} // namespace

ActionBoard::ActionBoard(std::string_view board) : TestMatch("{}", {}, Records()), owner(&HeroOf(0))
{
	for (Simulation::Player* player : sim.players)
		player->deck->cards.clear();

	// The place is a single digit, and the details end at the first closing parenthesis, so a
	// child can be given by name but not with values of its own.
	static const std::regex zonePattern(R"((their )?([a-z ]+):([^;]*))"), objectPattern(R"((\w+)(?:@(\d))?(?:\(([^)]*)\))?)");
	for (const std::string& clause : Split(std::string(board), ';')) {
		std::smatch zone;
		if (!std::regex_match(clause, zone, zonePattern))
			throw std::invalid_argument("not a zone: " + clause);
		for (std::sregex_iterator object(zone[3].first, zone[3].second, objectPattern), end; object != end; ++object)
			Put(zone[1].matched, zone[2], object->str(1), object->length(2) ? std::stoi(object->str(2)) : -1, object->str(3));
	}
	// The order counts: the snapshot needs the finished board, listeners added now have not heard
	// the setup's bus events, and the last call discards the records, errors and draws that the
	// setup left behind.
	written = Zones();
	ListenToBus();
	TakeHappenings();
}

// Goes through the details twice: values first, since Create takes them, then roles and children,
// since they need the object. Of "owner CurrentHealth=1 +Curse" the first pass takes only
// CurrentHealth. Roles and children need a zone for which Create returns an object; blocked zones
// and the graveyard give null.
void ActionBoard::Put(int side, const std::string& zone, const std::string& name, int place, const std::string& details)
{
	const std::vector<std::string> words = Split(details, ' ');
	VariableMap values;
	for (const std::string& word : words) {
		if (const size_t sign = word.find('='); sign != std::string::npos)
			values[ParseEnum<VariableId>(word.substr(0, sign)).value()] = std::stoi(word.substr(sign + 1));
	}

	VariableObject* object = Create(side, zone, name, place, values);
	for (const std::string& word : words) {
		if (word == "owner")
			owner = object;
		else if (word == "target")
			parameters.target = object;
		else if (word == "from")
			parameters.from = object;
		else if (word.starts_with('+'))
			GiveChild(*object, word.substr(1));
	}
}

VariableObject* ActionBoard::Create(
	int side, const std::string& zone, const std::string& name, int place, const VariableMap& values)
{
	Simulation::Player& player = Side(side);
	if (zone == "row")
		return &PlacePlimp(side, name, values);
	if (zone == "slots")
		return &PlaceMonkey(side, name, place, values);
	if (zone == "traps")
		return &PlaceTrap(side, name, place, values);
	if (zone == "hand")
		return &GiveCard(side, name, values);
	if (zone == "effects")
		return &GiveChild(*player.hero, name, values);
	if (zone == "goals")
		return &GiveVictoryCondition(side, name, values);
	if (zone == "deck")
		return player.deck->cards.emplace_back(&player.CreateCard(data.store.Get<CardData>(name)));
	if (zone == "hero") {
		// The existing hero takes new data instead of being replaced, so the default owner, set
		// before the text is read, still points at side 0's hero.
		player.hero->SetData(data.store.Get<HeroData>(name), values);
		return player.hero;
	}

	if (zone == "blocked row")
		player.playField->AddPlimpBlocker(place, data.store.Get<BlockerData>(name).uniqueId);
	else if (zone == "blocked slots")
		player.playField->AddMonkeyBlocker(place, data.store.Get<BlockerData>(name).uniqueId);
	else if (zone == "graveyard")
		player.graveyard->plimps.push_back(&data.store.Get<PlimpCardData>(name));
	else
		throw std::invalid_argument("no such zone: " + zone);
	return nullptr;
}

GameAction& ActionBoard::Attach(std::string_view json)
{
	GameAction& action = sim.Create<GameAction>(*Parse<std::shared_ptr<const GameActionData>>(json), *owner, nullptr);
	action.OnAddAction();
	return action;
}

// Each zone gets an entry even when it is empty, so that Changes finds a counterpart for every
// name. Changes lists the zones in the order they are entered here, so hand comes before deck in
// expected texts.
OrderedMap<std::string, std::string> ActionBoard::Zones() const
{
	OrderedMap<std::string, std::string> zones;
	for (const Simulation::Player* player : sim.players) {
		const std::string whose = player->playerIndex == 0 ? "" : "their ";
		zones[whose + "hero"] = Describe(*player->hero);
		zones[whose + "effects"] = Describe(player->hero->children);
		zones[whose + "goals"] = Describe(player->hero->victoryConditions);
		zones[whose + "row"] = Describe(player->playField->plimps);
		zones[whose + "slots"] = Describe(player->playField->monkeys);
		zones[whose + "traps"] = Describe(player->playField->traps);
		zones[whose + "blocked row"] = Describe(player->playField->plimpBlockers);
		zones[whose + "blocked slots"] = Describe(player->playField->monkeyBlockers);
		zones[whose + "hand"] = Describe(player->hand->cards);
		zones[whose + "deck"] = Describe(player->deck->cards);
		zones[whose + "graveyard"] = Describe(*player->graveyard);
	}
	return zones;
}

std::string ActionBoard::Changes() const
{
	std::string changes;
	for (const auto& [zone, now] : Zones()) {
		// A deck that goes from Puffling to nothing gives "deck: -", while one that is empty both
		// times is left out.
		if (now != *written.Find(zone))
			Append(changes, zone + ": " + (now.empty() ? "-" : now), "; ");
	}
	return changes;
}

// The listeners keep a pointer to this board, so it has to stay at its address for as long as the
// match runs.
void ActionBoard::ListenToBus()
{
	const auto note = [this](std::string text, const auto&... arguments) {
		// Takes in the records sent so far before adding the event. Without this,
		// "AddCardToPlayerHand, drawn Puffling" would come out the other way round, because the
		// record would be noted only later.
		NoteRecords();
		(Append(text, Word(arguments)), ...);
		happenings.push_back(text);
	};
	const auto listen = [&](auto& list, const char* name) {
		list.Add({}, [=](auto&&... arguments) { note(name, arguments...); });
	};
	listen(sim.onCardCreatedActions, "created");
	listen(sim.onChildCreatedActions, "created");
	listen(sim.onPreDrawCardActions, "drawing");
	listen(sim.onDrawCardActions, "drawn");
	listen(sim.onCardPlayedActions, "played");
	listen(sim.onMonkeyAttackActions, "attack");
	listen(sim.onPreDamageAction, "before");
	listen(sim.onPlimpShieldDestroyedActions, "broken");
	listen(sim.onHeroShieldDestroyedActions, "broken");
	listen(sim.onPlimpDamagedActions, "damaged");
	listen(sim.onHeroDamagedActions, "damaged");
	listen(sim.onPostDamageAction, "after");
	listen(sim.onVariableInflictedActions, "inflicted");
	listen(sim.onGoldChangedActions, "gold");
	listen(sim.onPlimptoniumChangedActions, "plimptonium");
	listen(sim.onHeroAbilityUsedActions, "used");
	listen(sim.onHeroAbilityTriggeredActions, "triggered");
	listen(sim.onBossPhaseChangeActions, "phase");
	listen(sim.onTutorialStepCompleteActions, "completed");
	listen(sim.onVictoryConditionChangedActions, "progress");

	// The number is the modifier by which the hero would earn Plimptonium.
	sim.onPlimpPlacedActions.Add(
		{}, [=](Simulation::Plimp& plimp) { note("placed", plimp.GetInt(VariableId::PlimptoniumModifier)); });
}

void ActionBoard::NoteRecords()
{
	static const std::regex comma(",");
	// Names are kept after their objects are gone, so a record about a removed card can still be
	// written as "RemoveCardFromHand 0 Puffling" instead of with its number.
	for (SimulationObject* object : sim.simObjects) {
		if (const auto* named = As<VariableObject>(object))
			names[named->id] = named->dataName;
	}

	// The counter lives on between calls, so each record is looked at once, even if it is skipped
	// below. This needs events to grow only at its end.
	for (; notedRecords < events.size(); ++notedRecords) {
		const ISimEvent& event = *events[notedRecords];
		std::string text = ToString(event.Type());
		if (!event.IsFor(0) || text.ends_with("VariableChanged"))
			continue;

		const FieldView fields = event.Fields();
		Json values = Json::object();
		JsonWriter().WriteFields(fields, values);
		for (const Field& field : *fields.table) {
			const Json& value = values[std::string(field.name)];
			// Only fields of the ObjectId type are looked up, so a plain number that happens to
			// equal an id stays a number. An id without a known name is written as its number too.
			// Commas in a list become spaces, because ExpectHappenings splits at commas: [1,2] is
			// written [1 2].
			const std::string* name = field.type == &ObjectId::FieldType() ? names.Find(ObjectId(value.get<int>())) : nullptr;
			if (!value.is_object())
				Append(text,
					name                    ? *name
						: value.is_string() ? value.get<std::string>()
											: std::regex_replace(value.dump(), comma, " "));
		}
		happenings.push_back(text);
	}
}

// Counts by replaying: the generator saved last time is stepped until its output equals what the
// current one would give next. After two draws it yields two other numbers and then the match, so
// the result is 2. The limit ends the search if no match turns up, as can happen when the
// generator was replaced in between.
int ActionBoard::TakeDraws()
{
	constexpr int kMostDraws = 1000;
	int draws = 0;
	// The look ahead is made on a copy, so that it does not use up a number of the match.
	for (const int next = Random(sim.random).Next(); draws < kMostDraws && randomBefore.Next() != next;)
		++draws;
	randomBefore = sim.random;
	return draws;
}

// Records are noted once more, as some may have been sent after the last bus event. Errors and
// draws are not tied to a moment, so they go to the end. A second call straight afterwards gives
// an empty list.
std::vector<std::string> ActionBoard::TakeHappenings()
{
	NoteRecords();
	for (const std::string& message : errors.Messages(LogSeverity::Error))
		happenings.push_back("error " + message);
	errors.entries.clear();
	if (const int draws = TakeDraws())
		happenings.push_back(fmt::format("draws {}", draws));
	return std::exchange(happenings, {});
}

void ExpectHappenings(const std::vector<std::string>& actual, const std::string& expected)
{
	// The added space stops a match inside a word: "created" fits "created Curse", but "progress 0
	// 2" does not fit "progress 0 20". The lists must also be equally long, so a happening that is
	// not expected fails the test.
	const auto beginsWith = [](const std::string& whole, const std::string& words) {
		return (whole + " ").starts_with(words + " ");
	};
	EXPECT_TRUE(std::ranges::equal(actual, Split(expected, ','), beginsWith))
		<< fmt::format("expected: {}\nhappened: {}", expected, fmt::join(actual, ", "));
}

void ExpectCases(std::initializer_list<ActionCase> cases)
{
	for (const ActionCase& row : cases) {
		SCOPED_TRACE(fmt::format("{} on \"{}\"", row.action, row.before));
		ActionBoard board(row.before);
		board.parameters.metaData = row.metaData;
		const bool succeeded = board.Attach(row.action).PerformAction(board.parameters);

		// The list is taken before "refused" is added, which puts that word behind errors and
		// draws.
		std::vector<std::string> happenings = board.TakeHappenings();
		if (!succeeded)
			happenings.push_back("refused");
		EXPECT_EQ(board.Changes(), row.after);
		ExpectHappenings(happenings, row.happenings);
	}
}
