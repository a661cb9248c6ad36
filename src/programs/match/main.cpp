// Plays matches between two AIs without a window.

#include "common/basics/strings.h"
#include "common/records/text_source.h"
#include "common/text/unicode.h"
#include "data/game_data.h"
#include "local_services/host/exhibition_match.h"
#include "programs/match/balance.h"
#include "programs/match/kinds.h"
#include "programs/match/narrator.h"
#include "simbridge/protocol/server_logging.h"

#include <fmt/core.h>

namespace {

constexpr const char* kUsage = R"(usage: zuv_match [options] [deck deck]   plays one match and tells it
       zuv_match --balance N [--seed N]  plays N matches between all starter decks
       zuv_match --decks                 lists the starter decks
       zuv_match --kinds                 lists the kinds that rules are made of, with their fields

Two AIs play. Name a deck by its hero or its title, as in: zuv_match --seed 7 harrow solenne
Without decks, the first two of the list play.

  --seed N    the same seed and decks give the same match (default 1)
  --tcp       play through a match host on the loopback address
  --records   print every record that the first seat is sent
  --quiet     print only the result
  --log       print the session's log, not only its errors
  --help      print this text
)";

struct Options {
	int seed = 1;
	std::optional<int> balanceMatches;
	std::vector<std::string> deckNames;
	bool tcp = false;
	bool records = false;
	bool quiet = false;
	bool log = false;
	bool listDecks = false;
	bool listKinds = false;
	bool help = false;
};

int NumberAfter(std::span<char*> arguments, size_t& index)
{
	const std::string option = arguments[index];
	if (const auto number = ++index < arguments.size() ? Strings::Parse<int>(arguments[index]) : std::nullopt)
		return *number;
	throw std::invalid_argument(option + " needs a number");
}

Options ParseOptions(std::span<char*> arguments)
{
	Options options;
	const OrderedMap<std::string_view, bool*> switches = {{"--tcp", &options.tcp}, {"--records", &options.records},
		{"--quiet", &options.quiet}, {"--log", &options.log}, {"--decks", &options.listDecks}, {"--kinds", &options.listKinds},
		{"--help", &options.help}, {"-h", &options.help}};
	for (size_t index = 1; index < arguments.size(); ++index) {
		const std::string argument = arguments[index];
		if (bool* const* flag = switches.Find(argument))
			**flag = true;
		else if (argument == "--seed")
			options.seed = NumberAfter(arguments, index);
		else if (argument == "--balance")
			options.balanceMatches = NumberAfter(arguments, index);
		else if (argument.starts_with('-'))
			throw std::invalid_argument("Unknown option " + argument + "; try --help");
		else
			options.deckNames.push_back(argument);
	}
	if (options.balanceMatches && (options.tcp || options.records || !options.deckNames.empty()))
		throw std::invalid_argument("--balance plays all starter decks in process; it takes no decks, --tcp or --records");
	return options;
}

// The starter decks under the titles that a player sees.
std::vector<DeckSaveData> TitledDecks()
{
	std::vector<DeckSaveData> decks = StarterDecks();
	for (DeckSaveData& deck : decks)
		deck.deckName = ILocProvider::Active().GetText(deck.deckName);
	return decks;
}

const DeckSaveData& DeckNamed(const std::vector<DeckSaveData>& decks, const std::string& name)
{
	for (const DeckSaveData& deck : decks) {
		if (Unicode::EqualsIgnoreCase(name, deck.deckName) || Unicode::EqualsIgnoreCase(name, ToString(deck.heroId)))
			return deck;
	}
	throw std::invalid_argument("There is no deck '" + name + "'; try --decks");
}

ZuvCollection<DeckSaveData> ChooseDecks(const std::vector<DeckSaveData>& decks, const std::vector<std::string>& names)
{
	if (names.empty() && decks.size() >= kSides)
		return {decks[0], decks[1]};
	if (names.size() != kSides)
		throw std::invalid_argument(fmt::format("A match takes two decks, not {}; try --decks", names.size()));
	return {DeckNamed(decks, names[0]), DeckNamed(decks, names[1])};
}

void PrintRecords(const std::vector<SimEventPtr>& records, bool raw)
{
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
	const std::string winner =
		result == EndMatchWinner::Draw ? "none" : fmt::format("seat {} ({})", seat + 1, match.setups[seat].deck.deckName);
	fmt::print("winner: {}\nturns: {}\nhash: {:016x}\n", winner, transcript.Turns(), transcript.Hash());
}

void Run(const Options& options)
{
	if (options.help)
		return fmt::print("{}", kUsage);
	if (options.listKinds)
		return PrintKinds();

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
	} else if (options.balanceMatches) {
		PrintBalance(decks, *options.balanceMatches, options.seed);
	} else {
		PlayOne({options.seed, ChooseDecks(decks, options.deckNames)}, options);
	}
}

} // namespace

int main(int count, char** arguments)
{
	try {
		Run(ParseOptions({arguments, static_cast<size_t>(count)}));
		return 0;
	} catch (const std::exception& error) {
		fmt::print(stderr, "zuv_match: {}\n", error.what());
		return 1;
	}
}
