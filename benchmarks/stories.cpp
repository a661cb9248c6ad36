// Whether the campaigns' stories speak the truth: each sentence about a card, a number or a moment is tried when it is said, in
// matches of AI against AI. The argument is the number of matches for each step. A line that names a number and is missing here
// is listed.

#include "common/basics/strings.h"
#include "common/records/text_source.h"
#include "data/game_data.h"
#include "settings/setups/prepared_match.h"
#include "support/match/stepped_match.h"

#include <fmt/core.h>

namespace {

using enum VariableId;
using Simulation::Plimp;

constexpr int kMatches = 100;
// Ends a match that neither side wins; what was said until then still counts.
constexpr int kLastRound = 30;
constexpr double kOftenEnough = 0.95;

// As it is when somebody speaks.
struct Scene {
	// Only references, so a scene is good for the one call that judges a line and must not be
	// kept.
	const MatchSimulator& sim;
	const Simulation::Player& pupil;
	const Simulation::Player& rival;

	// What has happened since.
	std::span<const SimEventPtr> next;
};

// The line is the key by which a message is matched, and says is merely printed. The check is a
// plain function pointer, so a lambda here cannot capture anything.
struct Sentence {
	std::string_view line;
	std::string_view says;
	bool (*isTrue)(const Scene&);
};

// Gives the first card of that name, or null if the hand has none.
const Simulation::Card* FindInHand(const Scene& scene, std::string_view card)
{
	const auto& cards = scene.pupil.hand->cards;
	const auto found = std::ranges::find(cards, card, &VariableObject::dataName);
	return found == cards.end() ? nullptr : *found;
}

template <class... Names>
bool HoldsAll(const Scene& scene, Names... cards)
{
	// Stops at the first card that is missing. Copies are not counted: the same name twice is met
	// by one card.
	return (FindInHand(scene, cards) && ...);
}

// Of a rule of the place.
int AmountOf(std::string_view rule, VariableId variable)
{
	// The rule has to exist in the data, because the child that is found is used unchecked.
	return AllData::Get().allChildrenData.GetChildWithName(rule)->StartingValue(variable);
}

bool HasRoots(const Simulation::Player& player)
{
	return std::ranges::any_of(std::views::iota(0, PlayField::kPlimpPositions),
		[&](int position) { return player.playField->IsPlimpBlockerAtIndex(position); });
}

// With 3 ArmorAmount and 5 BasicDamage, a plimp of 3 armour passes whatever its health. One of 4
// armour passes with 1 health, as 5 - 4 = 1, and fails with 2. An empty field passes, but a hand
// without the smith does not.
bool OneBlowOfTheKettlesmithIsEnough(const Scene& scene)
{
	const Simulation::Card* smith = FindInHand(scene, "Kettlesmith");
	return smith && std::ranges::all_of(scene.rival.playField->GetAlivePlimps(), [&](const Plimp* plimp) {
		const int armour = plimp->GetInt(CurrentArmor);
		return armour <= smith->GetInt(ArmorAmount) || plimp->GetInt(CurrentHealth) <= smith->GetInt(BasicDamage) - armour;
	});
}

// It has to be larger than any that attacks now.
bool TheBigOneCanWait(const Scene& scene)
{
	// Zero if no plimp has that delay. So the sentence is false with nobody at 3, and true with
	// somebody healthy at 3 and nobody at 0. Equal health is not enough.
	const auto mostHealthAt = [&](int delay) {
		int most = 0;
		for (const Plimp* plimp : scene.rival.playField->GetAlivePlimps())
			most = std::max(most, plimp->GetInt(CurrentDelay) == delay ? plimp->GetInt(CurrentHealth) : 0);
		return most;
	};
	return mostHealthAt(3) > mostHealthAt(0);
}

bool APlimpHasChangedSides(const Scene& scene)
{
	// The one check that looks at events instead of the state: it wants a plimp added to the
	// pupil's field among those from the message on.
	return std::ranges::any_of(scene.next, [&](const SimEventPtr& event) {
		const auto* arrival = event->As<AddPlimpToPlayFieldEvent>();
		return arrival && arrival->playerNumber == scene.pupil.playerIndex;
	});
}

bool AllMonkeysHoldTheirEars(const Scene& scene)
{
	// Also true when the pupil has no monkey alive.
	return std::ranges::all_of(
		scene.pupil.playField->GetAliveMonkeys(), [](const auto* monkey) { return monkey->GetBool(IsStunned); });
}

// clang-format off
const Sentence kSentences[] = {
	{"StarterCampaign2_Step1.Rule", "this is a defender",
		[](const Scene& scene) { return HoldsAll(scene, "UmbrellaGuard") && FindInHand(scene, "UmbrellaGuard")->GetBool(IsDefender); }},
	{"StarterCampaign2_Step2.Smith", "one blow, and any armour is scrap", OneBlowOfTheKettlesmithIsEnough},
	{"StarterCampaign2_Step3.Lantern", "take me along", [](const Scene& scene) { return HoldsAll(scene, "LanternBearer"); }},
	{"StarterCampaign2_Step4.Rule", "the first ability costs 4",
		[](const Scene& scene) { return scene.pupil.hero->GetInt(FirstAbilityPlimptoniumCost) == 4; }},
	{"StarterCampaign2_Step4.Save", "the third ability costs 11, which is all that you can hold",
		[](const Scene& scene) {
			const Hero& hero = *scene.pupil.hero;
			// Cost and cap are both tried, since "all that you can hold" is true only if they are
			// equal.
			return hero.GetInt(ThirdAbilityPlimptoniumCost) == 11 && hero.GetInt(ThirdAbilityPlimptoniumCap) == 11;
		}},
	{"StarterCampaign2_Step5.Rule", "1 more delay", [](const Scene&) { return AmountOf("SlowDough", DelayAmount) == 1; }},
	{"StarterCampaign2_Step5.Read", "the big one at 3 can wait", TheBigOneCanWait},
	{"StarterCampaign2_Step6.Dare", "two at a time",
		[](const Scene& scene) { return scene.rival.hero->GetInt(TurnDrawCount) == 2; }},
	{"StarterCampaign2_Step6.Rule", "whoever has no card left loses",
		// With a storm, an empty deck finds pennies.
		[](const Scene& scene) { return !scene.rival.hero->GetBool(EnableStorm); }},
	{"StarterCampaign2_Step6.Half", "hers melts away twice as fast",
		[](const Scene& scene) {
			return scene.rival.hero->GetInt(TurnDrawCount) == 2 * scene.pupil.hero->GetInt(TurnDrawCount) &&
				scene.rival.deck->cards.size() < scene.pupil.deck->cards.size();
		}},
	{"StarterCampaign2_Step7.Rule", "your monkeys can aim at him",
		[](const Scene& scene) { return scene.rival.hero->GetBool(IsPlimpHero); }},
	{"StarterCampaign2_Step7.Storm", "from the next round on",
		[](const Scene& scene) {
			// A negative id stands for a round without a storm, so this holds only in the last
			// round before one begins.
			const int round = scene.sim.currentRound;
			return scene.sim.GetStormId(round).stormDataId < 0 && scene.sim.GetStormId(round + 1).stormDataId >= 0;
		}},
	{"StarterCampaign3_Step1.Rule", "1 less delay", [](const Scene&) { return AmountOf("ThinAir", DelayAmount) == 1; }},
	{"StarterCampaign3_Step2.Rule", "1 armour", [](const Scene&) { return AmountOf("IcedRopes", ArmorAmount) == 1; }},
	{"StarterCampaign3_Step3.Turns", "whoever floats in front now floats for the other side", APlimpHasChangedSides},
	{"StarterCampaign3_Step4.Hello", "five of hers are on the line",
		[](const Scene& scene) { return scene.rival.playField->GetAlivePlimpCount() == 5; }},
	{"StarterCampaign3_Step4.Rule", "5 gold and my best four cards",
		[](const Scene& scene) {
			return scene.pupil.hero->GetInt(CurrentGold) == 5 && HoldsAll(scene, "NetCaster", "StickyJam", "Deckhand", "PinPrick");
		}},
	{"StarterCampaign3_Step5.Rule", "in round 3, and not before",
		[](const Scene& scene) { return !HasRoots(scene.pupil) && !HasRoots(scene.rival); }},
	{"StarterCampaign3_Step5.Grows", "there is the first root", [](const Scene& scene) { return HasRoots(scene.pupil); }},
	{"StarterCampaign3_Step6.Rule", "monkeys can aim at him",
		[](const Scene& scene) { return scene.rival.hero->GetBool(IsPlimpHero); }},
	{"StarterCampaign4_Step1.Rule", "health for three",
		[](const Scene& scene) {
			// Divided as floats and rounded, so about three times is enough: 80 against 30 is 2.67
			// and passes, where whole numbers would give 2. The range is from 2.5 to just below
			// 3.5.
			return std::lround(scene.rival.hero->GetInt(MaxHealth) / float(scene.pupil.hero->GetInt(MaxHealth))) == 3;
		}},
	{"StarterCampaign4_Step2.Rule", "2 damage, on both tracks",
		[](const Scene& scene) {
			return AmountOf("WashingDay", DamageAmount) == 2 && scene.pupil.playField->GetAliveTrapCount() > 0 &&
				scene.rival.playField->GetAliveTrapCount() > 0;
		}},
	{"StarterCampaign4_Step3.Rings", "all monkeys hold their ears", AllMonkeysHoldTheirEars},
	{"StarterCampaign4_Step4.Rule", "it has to be beaten twice, and I am on your pier already",
		[](const Scene& scene) {
			// Exactly one warden may be there; a second would make the line false.
			return scene.rival.hero->GetInt(MaxBossPhase) == 2 &&
				std::ranges::count(scene.pupil.playField->GetAliveMonkeys(), "LighthouseWarden", &VariableObject::dataName) == 1;
		}},
};
// clang-format on

struct Tally {
	// Judge raises this before it tries the sentence, so an entry that it made has at least 1
	// here, and Print can divide by it.
	int told = 0;
	int wasTrue = 0;
};

// By what is said.
using Tallies = OrderedMap<std::string, Tally>;

// Reads the match's growing list of events and remembers how far it came, so that no message is
// judged twice. Match and tallies are held by reference and have to outlive it.
class Listener {
public:
	Listener(const SteppedMatch& match, Tallies& tallies) : match(match), tallies(tallies) {}

	void Listen()
	{
		for (; heard < match.events.size(); ++heard) {
			if (const auto* message = match.events[heard]->As<ShowMessageEvent>()) {
				// One event can carry several messages, and each is judged by itself.
				for (const int id : message->messageId)
					Judge(AllData::Get().allMessageData.GetMessageFromID(id)->messageDiscriptionKey);
			}
		}
	}

private:
	void Judge(const std::string& line)
	{
		// Side 0 is the pupil, as PlayMatch lists the setups in that order. The state is that at
		// the time of listening, and next begins with the message's own event.
		const Scene scene{match.sim, match.Side(0), match.Side(1), std::span(match.events).subspan(heard)};
		const auto sentence = std::ranges::find(kSentences, line, &Sentence::line);
		// Made for lines without a sentence too, because Print can list only what is in the
		// tallies. Such a line never counts as true, and the end of the table is not dereferenced.
		Tally& tally = tallies[line];
		++tally.told;
		tally.wasTrue += sentence != std::end(kSentences) && sentence->isTrue(scene);
	}

	const SteppedMatch& match;
	Tallies& tallies;
	size_t heard = 0;
};

void PlayMatch(CampaignId campaign, const StarterCampaignLevelStepData& step, int seed, Tallies& tallies)
{
	auto [pupil, rival] = PrepareTutorial(step, "pupil", CosmeticId::AvatarBaseScout);
	pupil.deck = LessonDeck(step.playerHeroDataId);
	// Moved, not copied: the pupil's setup brings these effects for the opponent, and here the
	// rival gets them directly.
	rival.matchEffectIds = std::exchange(pupil.opponentMatchEffectIds, {});
	SteppedMatch match({.setups = {pupil, rival}, .gameInfo = {GameType::Tutorial, campaign, step.campaignStepId}, .seed = seed});
	Listener listener(match, tallies);
	// Catches what is said while the match is set up, before the first turn.
	listener.Listen();
	while (!match.sim.matchEnded && match.sim.currentRound < kLastRound) {
		// Listening within the turn tries a line close to its moment; if it waited for the end of
		// the turn, hands and fields could have changed.
		match.PlayTurn([&] { listener.Listen(); });
		listener.Listen();
	}
}

void Print(const Tallies& tallies, int matches)
{
	for (const auto& [line, tally] : tallies) {
		const auto sentence = std::ranges::find(kSentences, line, &Sentence::line);
		if (sentence != std::end(kSentences)) {
			// Told 80 times in 100 matches and true 72 times, a line shows 90 % true, told in 80
			// %, and is marked, being below 0.95. A line told more than once in a match can pass
			// 100 %.
			const double share = double(tally.wasTrue) / tally.told;
			fmt::print("  {:<30}{:>5.0f} % true, told in {:>3.0f} %  {}{}\n", line, 100 * share, 100.0 * tally.told / matches,
				share < kOftenEnough ? "FALSE TOO OFTEN: " : "", sentence->says);
		} else if (ILocProvider::Active().GetText(line).find_first_of("0123456789") != std::string::npos) {
			fmt::print("  {:<30} names a number, and is not tried\n", line);
		}
	}
}

} // namespace

int main(int count, char** arguments)
{
	// A missing argument and one that is no number both give the default.
	const int matches = count > 1 ? Strings::Parse<int>(arguments[1]).value_or(kMatches) : kMatches;
	// Data and texts are installed first, because the loops below read the campaigns and Print
	// looks up the lines.
	GameData::Shipped().Install();
	TableTextSource::English().Install();
	for (const CampaignId id : {CampaignId::Campaign2, CampaignId::Campaign3, CampaignId::Campaign4}) {
		for (const CampaignStepData* step : AllData::Get().allCampaignData.GetCampaignById(id)->campaignSteps) {
			Tallies tallies;
			// The seeds are the same in each run, so results can be compared. The cast throws if a
			// step is of another type.
			for (int seed = 1; seed <= matches; ++seed)
				PlayMatch(id, dynamic_cast<const StarterCampaignLevelStepData&>(*step), seed, tallies);
			fmt::print("{}\n", ILocProvider::Active().GetText(step->name + ".Title"));
			Print(tallies, matches);
		}
	}
}
