// Plays matches between two AIs without a window.

#include "common/records/text_source.h"
#include "common/text/unicode.h"
#include "data/game_data.h"
#include "local_services/host/exhibition_match.h"
#include "programs/command_line.h"
#include "programs/match/balance.h"
#include "programs/match/challengers.h"
#include "programs/match/kinds.h"
#include "programs/match/narrator.h"
#include "programs/match/worth.h"
#include "simbridge/protocol/server_logging.h"

namespace {

// What the command line asks for. The defaults play one match between the first two starter decks
// with seed 1 and tell it.
struct Options {
	int seed = 1;
	// Empty unless --balance is given, which is how Run knows to play many matches.
	std::optional<int> balanceMatches;
	std::vector<std::string> cards;
	std::string deck;
	std::string otherDeck;
	bool tcp = false;
	bool records = false;
	bool quiet = false;
	bool log = false;
	bool listDecks = false;
	bool listKinds = false;
};

// The starter decks under the titles that a player sees.
std::vector<DeckSaveData> TitledDecks()
{
	std::vector<DeckSaveData> decks = StarterDecks();
	// The decks carry text keys as names, so a text source must be installed before this runs.
	for (DeckSaveData& deck : decks)
		deck.deckName = ILocProvider::Active().GetText(deck.deckName);
	return decks;
}

// Matches the title or the hero, ignoring case, and the first such deck in the list is taken. The
// result refers into decks, which must outlive it.
const DeckSaveData& DeckNamed(const std::vector<DeckSaveData>& decks, const std::string& name)
{
	for (const DeckSaveData& deck : decks) {
		if (Unicode::EqualsIgnoreCase(name, deck.deckName) || Unicode::EqualsIgnoreCase(name, ToString(deck.heroId)))
			return deck;
	}
	throw CLI::ValidationError("There is no deck '" + name + "'; see --decks");
}

const CardData& CardNamed(const std::string& name)
{
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		// Cards that are not available to the player are treated as unknown.
		if (card->availableToPlayer && Unicode::EqualsIgnoreCase(name, ToString(card->DataId)))
			return *card;
	}
	throw CLI::ValidationError("There is no card '" + name + "' for decks");
}

ZuvCollection<DeckSaveData> ChooseDecks(const std::vector<DeckSaveData>& decks, const Options& options)
{
	// DECK needs OTHER_DECK on the command line, so when the first name is given the second is
	// too.
	if (options.deck.empty())
		return {decks.at(0), decks.at(1)};
	return {DeckNamed(decks, options.deck), DeckNamed(decks, options.otherDeck)};
}

void PrintRecords(const std::vector<SimEventPtr>& records, bool raw)
{
	// One narrator takes all records in order, because later ones refer to objects by ids that it
	// learned from earlier ones.
	Narrator narrator;
	for (const SimEventPtr& event : records) {
		if (const std::string line = raw ? ToString(*event) : narrator.Describe(*event); !line.empty())
			fmt::print("{}\n", line);
	}
}

void PlayOne(const ExhibitionMatch& match, const Options& options)
{
	const MatchTranscript transcript = options.tcp ? match.PlayOverTcp() : match.PlayInProcess();
	if (!options.quiet)
		PrintRecords(transcript.records[0], options.records);

	const EndMatchWinner result = transcript.End().endMatchWinner;
	const int seat = static_cast<int>(result);
	// The winner's number is also the index of the seat, so a draw must be sorted out before it is
	// used: a 0 reads setups[0] and prints as seat 1.
	const std::string winner =
		result == EndMatchWinner::Draw ? "none" : fmt::format("seat {} ({})", seat + 1, match.setups[seat].deck.deckName);
	fmt::print("winner: {}\nturns: {}\nhash: {:016x}\n", winner, transcript.Turns(), transcript.Hash());
}

void Run(const Options& options)
{
	// The kinds are listed without the game data, so this returns before anything is installed.
	if (options.listKinds)
		return PrintKinds();

	// Set before the data is installed, so that errors logged meanwhile show too. They go to
	// stderr and stay out of the results on stdout.
	ServerLogging::SetSink([all = options.log](const std::string& line) {
		if (all || line.starts_with("[ERROR]"))
			fmt::print(stderr, "{} {}\n", ServerLogging::DateString(), line);
	});
	GameData::Shipped().Install();
	TableTextSource::English().Install();
	const std::vector<DeckSaveData> decks = TitledDecks();

	if (options.listDecks) {
		for (const DeckSaveData& deck : decks)
			fmt::print("{:<20}{}\n", ToString(deck.heroId), deck.deckName);
	} else if (!options.cards.empty()) {
		// --worth needs --balance, so the number of matches is there to dereference.
		for (const std::string& card : options.cards)
			PrintWorth(decks, CardNamed(card), *options.balanceMatches, options.seed);
	} else if (options.balanceMatches) {
		PrintBalance(decks, *options.balanceMatches, options.seed);
		PrintChallengers(decks, *options.balanceMatches, options.seed);
	} else {
		PlayOne({options.seed, ChooseDecks(decks, options)}, options);
	}
}

} // namespace

int main(int count, char** arguments)
{
	Options options;
	CommandLine line("zuv_match", "Lets two AIs play a match, and tells it.");
	line.footer("Name a deck by its hero or its title, as in: zuv_match --seed 7 harrow solenne");
	auto* deck = line.add_option("DECK", options.deck, "The first seat's deck; without decks, the first two of the list play.");
	// Positional options are filled in the order they are added, so this one must come after DECK.
	deck->needs(line.add_option("OTHER_DECK", options.otherDeck, "The second seat's deck."));
	line.add_option("--seed", options.seed, "The same seed and decks give the same match; 1 unless given.")->option_text("N");
	auto* tcp = line.add_flag("--tcp", options.tcp, "Play through a match host on the loopback address.");
	auto* records = line.add_flag("--records", options.records, "Print every record that the first seat is sent.");
	line.add_flag("--quiet", options.quiet, "Print only the result.");
	line.add_flag("--log", options.log, "Print the session's log, not only its errors.");
	auto* balance = line.add_option("--balance", options.balanceMatches,
							"Play N matches between all starter decks instead, then search for decks that beat them.")
						->option_text("N")
						->check(CLI::Range(1, std::numeric_limits<int>::max()))
						->excludes(deck, tcp, records);
	// take_all replaces the default take_last, which would keep just the last card.
	line.add_option("--worth", options.cards, "With --balance: say how often decks with CARD beat the same decks without it.")
		->option_text("CARD...")
		->take_all()
		->needs(balance);
	line.add_flag("--decks", options.listDecks, "List the starter decks.");
	line.add_flag("--kinds", options.listKinds, "List the kinds that rules are made of, with their fields.");
	// The work runs after parsing and inside the handlers of CommandLine::Run, so a deck or card
	// that is not found ends with a message and 2.
	return line.Run(count, arguments, [&] {
		Run(options);
		return 0;
	});
}
