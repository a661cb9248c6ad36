// Random matches with cards whose rules are random too, and use every kind there is. Such rules are full of mistakes,
// which may be logged. They may not crash the match, hang it, or break what the screens rely on.

#include "data/match_records.h"
#include "engine/core/json.h"
#include "simulation/behaviours/random_rules/rule_composer.h"
#include "simulation/behaviours/statuses/aura.h"
#include "support/match/match_watcher.h"
#include "support/match/random_driver.h"
#include "support/match/skirmish_records.h"
#include "support/support.h"

#include <cstdlib>
#include <sstream>

namespace {

// What the random rules refer to, and what carries them. The base rules, and cards that ask for picks, are the
// brawl's. The two rules here need an owner or targets that chance would hardly ever give them.
constexpr std::string_view kProps = R"({
	"@Values": {"variables": {
		"CurrentHealth": 3, "MaxHealth": 3, "CurrentShield": 1, "CurrentDelay": 1, "Immobile": 0, "IsStunned": 0, "BasicDamage": 2,
		"CurrentAmmo": 1, "GenericAmount": 2, "RandomChance": 60, "TargetCount": 2, "TriggerCount": 1, "CardIndex": 2
	}},
	"@Spell": {"extends": ["@Power", "@Values"], "$effect": "EmptyAction"},
	"@Drifter": {"extends": ["@Plimp", "@Values"]},
	"@Guard": {"extends": ["@Monkey", "@Values"], "$defends": true},

	"@Host": {"extends": "@Hero", "variables": {"TargetCount": 2, "TriggerCount": 1, "GenericAmount": 2, "EnableStorm": true}},
	"Harrow": {"extends": "@Host"},
	"Pyralis": {"extends": "@Host"},
	"RomanLegionaryPlimp": {"kind": "Hero", "variables": {"CurrentHealth": 9, "MonkeyLimit": 3, "PlimpLimit": 4, "MaxHandSize": 8}},
	"Curse": {"extends": "@Values", "kind": "ChildObject", "uniqueId": 1},
	"Gale": {"extends": "@Values", "kind": "PhaseEffect"},
	"Snare": {"extends": "@Values", "kind": "Trap", "coreTriggers": {"kind": "PlimpLeakedTrigger", "actions": "DestroyTrap"}},
	"AllHands": {"extends": "@Spell", "$effect": {"kind": "MakeOtherMonkeyAttack", "targetGatherer": "@AnyMonkey", "plimpTargets": "@AllPlimps"}},
	"Harvest": {"extends": "@Values", "kind": "VictoryCondition"},
	"Tonic": {"extends": "@Values", "kind": "Consumable"},

	"Crate": {"kind": "Blocker"}, "Hint": {"kind": "InfoObject"}, "Spark": {"kind": "Effect"}, "Wave": {"kind": "AnimationObject"},
	"Pebble": {"kind": "ProjectileArt"}, "Arrow": {"kind": "Marker"}, "Welcome": {"kind": "Message"}, "Thud": {"kind": "Audio"},
	"AvatarTinker": {"kind": "EmoteCosmeticObject"}, "Act2": {"kind": "CampaignStep"}, "Campaign1": {"kind": "Campaign"}
})";

const std::vector<std::string> kPlimps = {"Puffling", "Drizzlet", "Zephyrling", "Hailstone", "Stormwhale", "GoldenPlimp"};
const std::vector<std::string> kMonkeys = {"Lookout", "Juggler", "NightWatch", "Drummer", "Whistler", "EvenMoreSpikes"};
const std::vector<std::string> kPowers = {"PinPrick", "FreshInk", "LooseCog", "PlotTwist", "TallTale", "OilCan"};
const std::vector<std::string> kOtherCarriers = {"Curse", "Gale", "Snare", "Harvest", "Tonic"};

const GameData& Props()
{
	static const GameData props(kProps, BrawlRecords());
	return props;
}

std::vector<std::string> NamesToReferTo()
{
	return {"Puffling", "Drizzlet", "Hailstone", "Lookout", "Juggler", "PinPrick", "FreshInk", "RomanLegionaryPlimp", "Curse",
		"Gale", "Snare", "Harvest", "Crate", "Hint", "Spark", "Wave", "Pebble", "Arrow", "Welcome", "Thud", "AvatarTinker",
		"Act2", "Campaign1", "CurrentHealth", "MaxHealth", "CurrentShield", "CurrentDelay", "Immobile", "IsStunned",
		"BasicDamage", "CurrentAmmo", "GenericAmount", "RandomChance", "CurrentGold", "CurrentPlimptonium", "CostToPlayCard"};
}

// The props, with random rules on top.
class RandomCatalogue {
public:
	explicit RandomCatalogue(int seed) : composer(Props().store, NamesToReferTo(), seed)
	{
		for (const std::string& name : kPlimps)
			AddUnit(name, "@Drifter");
		for (const std::string& name : kMonkeys)
			AddUnit(name, "@Guard");
		for (const std::string& name : kPowers) {
			records[name] = {{"extends", "@Spell"}, {"$effect", Group()}};
			Add<IAICalculator>(name, "playCardCalulators");
		}
		for (const std::string& name : kOtherCarriers)
			records[name] = {{"extends", name}};

		// One rule each: a hero's is always at work, and a bad one brings every match to a halt.
		for (const char* hero : {"Harrow", "Pyralis"}) {
			records[hero] = {{"extends", hero}};
			Add<TriggerData>(hero, "customTriggers");
		}
		Add<TriggerData>(kPowers.front(), "customCardTriggers");
		Add<Condition>("Harvest", "progressLimiters");

		while (!HasEveryKind()) {
			for (const std::vector<std::string>* carriers : {&kPlimps, &kMonkeys, &kOtherCarriers}) {
				for (const std::string& name : *carriers)
					Add<TriggerData>(name, "customTriggers");
			}
			AddRareKinds();
		}
	}

	Json records = Json::object();

private:
	template <class Family>
	void Add(const std::string& name, const char* field)
	{
		records[name][field].push_back(composer.Compose(&IsA<Family>));
	}

	template <class Family>
	bool HasAll() const
	{
		return std::ranges::includes(composer.composed, Kinds::Names(&IsA<Family>));
	}

	bool HasEveryKind() const
	{
		return HasAll<TriggerData>() && HasAll<GameActionData>() && HasAll<Condition>() && HasAll<TargetGatherer>() &&
			HasAll<StatusData>() && HasAll<AuraActionData>() && HasAll<IAICalculator>();
	}

	void AddUnit(const std::string& name, const std::string& model)
	{
		records[name] = {{"extends", model}};
		Add<IAICalculator>(name, "attackCalulators");
	}

	Json Group()
	{
		return {{"kind", "ActionGroup"},
			{"actions", {composer.Compose(&IsA<GameActionData>), composer.Compose(&IsA<GameActionData>)}}};
	}

	// Statuses and aura actions hang on three kinds of action only, and would come up too seldom.
	void AddRareKinds()
	{
		for (int count = 0; count < 3; ++count) {
			const Json status = {{"kind", "StatusAura"}, {"status", composer.Compose(&IsA<StatusData>)}};
			const Json aura = {{"kind", "Aura"}, {"targetGatherer", composer.Compose(&IsA<TargetGatherer>)},
				{"actions", {status, composer.Compose(&IsA<AuraActionData>)}}};
			records[kMonkeys[auras++ % kMonkeys.size()]]["customTriggers"].push_back(
				{{"kind", "PlaystateChangedTrigger"}, {"actions", aura}});
		}
	}

	RuleComposer composer;
	size_t auras = 0;
};

// Some kinds place a Plimp whether or not there is space, by design. And a rule that asks for a pick may refuse the answer.
bool IsTolerated(const std::string& fault)
{
	return fault.starts_with("has no position of its own") || fault.starts_with("the screens show another pick") ||
		fault.starts_with("locked without a choice");
}

std::string SeriousFaults(MatchWatcher& watcher)
{
	std::string serious;
	std::istringstream faults(watcher.Faults());
	for (std::string fault; std::getline(faults, fault);)
		serious += IsTolerated(fault) ? "" : fault + "\n";
	return serious;
}

// A screen refuses a record with a player, a slot or a position that does not exist.
void ExpectReadable(const ISimEvent& event)
{
	BinaryWriter writer;
	try {
		event.Serialize(writer);
	} catch (const std::exception& error) {
		// Some lists travel with a count of one byte, and such rules may well offer hundreds of targets.
		EXPECT_TRUE(std::string_view(error.what()).ends_with("is larger than byte.MaxValue!")) << error.what();
		return;
	}
	BinaryReader reader(writer.bytes);
	EXPECT_NO_THROW(ISimEvent::Deserialize(reader)) << ToString(event);
}

// Such rules may refuse any command, and may keep a match from ever ending.
std::string PlayAWhile(const GameData& records, int seed)
{
	constexpr int kMostCommands = 120;

	// Rules that feed on themselves pile up statuses, cards and triggers, and every further command would take longer.
	constexpr size_t kMostRecords = 10000;

	HeadlessMatch match(RandomMatchOptions(seed));
	match.sim.stormIds.assign(2, {.stormDataId = records.store.Get<ChildObjectData>("Curse").uniqueId});
	for (Simulation::Player* player : match.sim.players) {
		auto& tonic = match.sim.Create<Consumable>(*player);
		tonic.SetData(records.store.Get<ConsumableData>("Tonic"));
		player->hero->AddConsumable(tonic);
	}
	match.sim.GetCurrentPlayer().CompileAndSendAvailableActions();

	RandomDriver driver(match, seed);
	MatchWatcher watcher(match);
	for (int command = 1; command <= kMostCommands && !match.sim.matchEnded && match.events.size() < kMostRecords; ++command) {
		// The rules that hear of a cancelled command may change the board, and neither checks nor legal actions follow.
		if (!driver.Step()) {
			match.sim.RunChecks();
			match.sim.GetCurrentPlayer().CompileAndSendAvailableActions();
		}
		if (const std::string faults = SeriousFaults(watcher); !faults.empty())
			return faults + "at command " + std::to_string(command) + ": " + match.sim.GetLastDebugAction();
	}

	for (const SimEventPtr& event : match.events)
		ExpectReadable(*event);
	return "";
}

int NumberFrom(const char* variable, int usual)
{
	const char* asked = std::getenv(variable);
	return asked ? std::atoi(asked) : usual;
}

// ZUV_RANDOM_CATALOGUES=500 makes a longer run, and ZUV_FIRST_CATALOGUE=37 begins at the one that failed. About one
// in several hundred has rules that run into the limits of a FiringChain at every command, and takes minutes under the
// sanitisers.
TEST(RandomRules, OfEveryKindLeaveTheBoardWhole)
{
	constexpr int kMatchesEach = 3;
	const int first = NumberFrom("ZUV_FIRST_CATALOGUE", 1);
	for (int catalogue = first; catalogue < first + NumberFrom("ZUV_RANDOM_CATALOGUES", 32); ++catalogue) {
		const GameData records(RandomCatalogue(catalogue).records.dump(), Props());
		const LogCapture mistakes;
		for (int seed = 1; seed <= kMatchesEach; ++seed) {
			SCOPED_TRACE(testing::Message() << "catalogue " << catalogue << ", seed " << seed);
			try {
				EXPECT_EQ(PlayAWhile(records, seed), "");
			} catch (const MatchError& error) {
				EXPECT_STREQ(error.what(), "The match has run out of object ids");
			}
		}
	}
}

} // namespace
