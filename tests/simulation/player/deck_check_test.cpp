/*
 * Runs the check that a match makes of each player's deck, hero and cosmetics before play, and
 * judges it by what side 0 is left with: the deck it brought or a substitute. The options live in
 * the fixture and outlast the matches. A test edits them, and KeepsItsDeck builds a new match from
 * them, so the faults and logs read afterwards belong to the latest run alone. Wallets reach the
 * check through a callback in the options, which a test can fill, make throw or hold back.
 */
#include "data/card_id.h"
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using Cards = OrderedMap<CardId, int>;
using Texts = std::vector<std::string>;

constexpr auto kRecords = R"({
	"Rules": {"kind": "DeckData", "deckSize": 4},
	"Start": {"kind": "StartingData", "harrowStarterDeck": {"heroId": "Harrow", "cards": {"Lookout": 2, "PinPrick": 2}}},
	"Hailstone": {"kind": "PlimpCard", "variables": {"IsUnique": true}},
	"Fogling": {"kind": "PlimpCard", "availableToPlayer": false},
	"Juggler": {"kind": "MonkeyCard", "specificToHero": ["Harrow"]},
	"CardBackDefault": {"kind": "CardBackCosmeticObject"},
	"CardBackKites": {"kind": "CardBackCosmeticObject", "purchased": true},
	"CardBackBells": {"kind": "CardBackCosmeticObject", "purchased": true}
})";

// Side 0 brings a deck with Pyralis to a duel against the AI, whose own is never checked.
struct DeckChecks : testing::Test {
	DeckChecks()
	{
		options.setups[1].isAIControlled = true;
		options.setups[1].vessaId = SimBridge::PlayerInfo::kAiVessaId;
		// 3 + 1 is exactly the deckSize of 4, with Puffling at its limit of 3 and the unique
		// Hailstone at its limit of 1, so changing one count is enough to break a rule.
		setup = SetupOf("ada", HeroId::Pyralis, {{CardId::Puffling, 3}, {CardId::Hailstone, 1}});
		setup.deck.cardBackId = CosmeticId::CardBackDefault;
	}

	void ServeWallets(PlayerWalletsResult wallets)
	{
		options.services.dedicatedServer = true;
		// The lambda holds its own copy of the wallets. A test that edits its wallets afterwards
		// has to call this again for the change to count.
		options.services.wallets = [wallets](const std::string&) { return TaskFromResult(wallets); };
	}

	// Whether the player may play with the deck that it brought.
	bool KeepsItsDeck()
	{
		match.emplace(options);
		const Task<> check = match->sim.ValidateAndInitializePlayers();
		StepUntil([&] { return check.IsDone(); });
		// Result throws when the check was cancelled, so a check that ended that way cannot pass
		// for a mere refusal.
		check.Result();
		return match->Side(0).deck->cardsSaveData == setup.deck.Cards && match->HeroOf(0).data->heroId == setup.deck.heroId;
	}

	const GameData data{kRecords, BareRecords()};
	MatchOptions options{.gameInfo = {.GameType = GameType::RankedDuel}, .stage = MatchOptions::Stage::Constructed};
	// Refers into options, so it has to be declared after it. Edits made through it reach the next
	// match that is built.
	SimBridge::PlayerInfo& setup = options.setups[0];
	std::optional<HeadlessMatch> match;
};

TEST_F(DeckChecks, EveryFaultIsReportedAndTheStarterDeckPlaysInstead)
{
	EXPECT_TRUE(KeepsItsDeck());

	// The reasons are compared in full and in order. 2 + 2 is still 4 cards, so only the second
	// Hailstone is reported, while 5 Puffling break both the size and the limit of copies.
	const std::pair<Cards, Texts> cases[] = {
		{{{CardId::Puffling, 2}, {CardId::Hailstone, 2}}, {"Too many cards: 2 of Hailstone (max: 1)"}},
		{{{CardId::Puffling, 5}}, {"Deck size: 5", "Too many cards: 5 of Puffling (max: 3)"}},
		{{{CardId::Fogling, 2}, {CardId::Drummer, 2}},
			{"Invalid card added to deck: (Fogling)", "Invalid card added to deck: (Drummer)"}},
		{{{CardId::Puffling, 3}, {CardId::Juggler, 1}}, {"Wrong hero card card added to deck: (Juggler), hero: (Pyralis)"}},
	};
	for (const auto& [cards, reasons] : cases) {
		setup.deck.Cards = cards;
		EXPECT_FALSE(KeepsItsDeck());
		EXPECT_EQ(match->services.deckFaults, reasons);
		EXPECT_EQ(match->HeroOf(0).data->heroId, HeroId::Harrow);
	}
}

TEST_F(DeckChecks, TrainingTakesAnyDeckButNoHeroWithoutARecord)
{
	options.gameInfo.GameType = GameType::Training;
	// Nine cards are too many and Fogling is not available to players, yet a training game lets
	// both pass.
	setup.deck.Cards = {{CardId::Fogling, 9}};
	EXPECT_TRUE(KeepsItsDeck());
	setup.deck.heroId = HeroId::Kestrel;
	EXPECT_FALSE(KeepsItsDeck());
}

TEST_F(DeckChecks, AServerDropsUnownedCosmeticsAndRefusesAnUnownedHero)
{
	using enum CosmeticId;
	setup.activeCosmetics = {CardBackKites, CardBackDefault, CardBackFrost, CardBackBells};
	// Kites has an entry, but with 0 copies, and so counts as unowned. CardBackDefault is in no
	// wallet and still stays, as its record is not marked as purchased.
	PlayerWalletsResult wallets{
		{{"Puffling", 3}, {"Hailstone", 1}}, {{"Pyralis", 1}}, {{"CardBackBells", 1}, {"CardBackKites", 0}}};
	ServeWallets(wallets);
	EXPECT_TRUE(KeepsItsDeck());
	EXPECT_EQ(match->services.deckFaults, Texts{"Player doesn't own cosmetics: CardBackKites,CardBackFrost"});
	EXPECT_EQ(match->HeroOf(0).activeCosmetics, (Cosmetics{CardBackDefault, CardBackBells}));

	wallets.herosWallet.clear();
	ServeWallets(wallets);
	EXPECT_FALSE(KeepsItsDeck());
	// The unowned cosmetics are still in the setup, so only the last fault is looked at here.
	EXPECT_EQ(match->services.deckFaults.back(), "Player doesn't own hero: (Pyralis)");
}

TEST_F(DeckChecks, MissingCopiesCostTheDeckOnlyWhereThatIsEnforced)
{
	// The deck has two shortages, one Puffling of three and the only Hailstone. Both are noted
	// whether or not the rule is enforced; enforcement decides only if the deck is lost.
	ServeWallets({.cardsWallet = {{"Puffling", 2}}, .herosWallet = {{"Pyralis", 1}}});
	for (bool enforced : {false, true}) {
		options.services.enforceValidDeck = enforced;
		EXPECT_EQ(KeepsItsDeck(), !enforced);
		EXPECT_EQ(match->services.missingCopies.size(), 2);
		EXPECT_EQ(match->log.at(0), "[Deck Validation] Invalid card! User ID ada has 3 Puffling cards in his deck, but owns 2!");
	}
}

TEST_F(DeckChecks, WithoutWalletsOnlyTheOwnershipIsTakenOnTrust)
{
	options.services.dedicatedServer = true;
	options.services.wallets = [](const std::string&) -> Task<PlayerWalletsResult> { throw std::runtime_error("offline"); };
	EXPECT_TRUE(KeepsItsDeck());
	// A failed request is tried again twice, within about 0.2 seconds in all, before the deck is
	// accepted unseen.
	EXPECT_EQ(match->services.walletRequests, 3);
	EXPECT_NEAR(Clock::RealTime(), 0.2, 0.05);
	EXPECT_EQ(match->log,
		Texts{"[ValidateDeck] Error during validation! Assuming player ada has a valid deck.... runtime_error: offline"});

	// One card instead of four: the rules of deck building still hold when the wallets cannot be
	// had.
	setup.deck.Cards = {{CardId::Puffling, 1}};
	EXPECT_FALSE(KeepsItsDeck());
}

TEST_F(DeckChecks, WalletsThatArriveAfterTheMatchIsGoneCancelTheCheck)
{
	TaskCompletionSource<PlayerWalletsResult> bank;
	options.services.dedicatedServer = true;
	options.services.wallets = [&](const std::string&) { return bank.GetTask(); };
	// The match is a temporary and is destroyed at the end of this statement, while the check
	// still waits for the bank. Only the task is left to tell how it ended.
	const Task<> check = std::make_unique<HeadlessMatch>(options)->sim.ValidateAndInitializePlayers();

	bank.SetResult(PlayerWalletsResult{});
	StepFrames(1);
	EXPECT_THROW(check.Result(), TaskCancelled);
}

} // namespace
