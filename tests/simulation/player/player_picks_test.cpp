/*
 * Opens target and card picks directly on the player and checks which answers are accepted,
 * refused or passed on. Two hooks note the answers that get through, so a refused one must leave
 * no mark in that list, no event and the pick still open. Targets are answered all at once, while
 * offered cards are picked one by one, each with an id of its own.
 */
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

// The tests stand in for the actions that open picks, and note the answers that reach them.
struct Picks : testing::Test {
	Picks()
	{
		match.sim.onTargetPickedActions.Add({}, [this](auto targets, bool) { answers.emplace_back(targets); });
		match.sim.onCardPickedActions.Add({}, [this](Simulation::Card& card, bool) { answers.push_back({&card}); });
	}

	void OfferPlimps()
	{
		// The candidates have the weights 2 and 1, so a test can tell which of them heads the list
		// of legal actions.
		player.StartTargetPicking({.uniqueId = 3, .targetCount = 2}, {{first.id, 2}, {second.id, 1}}, player.hero->id);
		// Starting a pick by hand does not replace the action that would normally open it, so the
		// legal actions are brought up to date here.
		player.CompileAndSendAvailableActions();
	}

	// The reason, once it is sure that nothing was sent.
	std::string RefusalOf(const std::function<bool()>& command)
	{
		// Clears the log too, so the last line can only come from this command. An empty result
		// means that it was refused without a reason.
		match.Clear();
		EXPECT_FALSE(command());
		EXPECT_TRUE(match.events.empty());
		return match.log.empty() ? "" : match.log.back();
	}

	TestMatch match;
	Simulation::Player& player = match.Side(0);
	Simulation::Plimp& first = match.PlacePlimp(1, "Puffling");
	Simulation::Plimp& second = match.PlacePlimp(1, "Puffling");
	std::vector<Targets> answers;
};

TEST_F(Picks, OnlyCandidatesOfAnOpenPickAreAccepted)
{
	const std::string notOpen = "[PlayerPickTargets] No targets are being picked!";
	const auto target = [](const SimulationObject& object) { return "[PlayerPickTargets] Target " + ToString(object.id); };
	EXPECT_EQ(RefusalOf([&] { return match.Pick(0, {}); }), notOpen);

	OfferPlimps();
	const Hero& hero = match.HeroOf(1);
	EXPECT_EQ(RefusalOf([&] { return match.Pick(1, {&first}); }), notOpen);
	// The first target is valid here and in the next two cases, but one bad target sinks the whole
	// answer. The deck is an object with an id, yet it is not found as a target.
	EXPECT_EQ(RefusalOf([&] { return match.Pick(0, {&first, player.deck}); }), target(*player.deck) + " does not exist!");
	EXPECT_EQ(RefusalOf([&] { return match.Pick(0, {&first, &hero}); }), target(hero) + " was not offered!");
	// A candidate can be used once in an answer, so its repetition is reported like a target that
	// was not offered.
	EXPECT_EQ(RefusalOf([&] { return match.Pick(0, {&first, &first}); }), target(first) + " was not offered!");
	EXPECT_EQ(RefusalOf([&] { return player.SendNewTargetPicked(std::array{hero.id}); }), target(hero) + " was not offered!");

	// The pick has survived all the refusals. The targets are given in reverse, and the hook must
	// receive them in the player's order, not that of the offer.
	EXPECT_TRUE(match.Pick(0, {&second, &first}));
	EXPECT_EQ(RefusalOf([&] { return match.Pick(0, {&first}); }), notOpen);
	EXPECT_EQ(answers, (std::vector<Targets>{{&second, &first}}));
}

TEST_F(Picks, HighlightingKeepsThePickOpenAndAnEmptyAnswerClosesIt)
{
	OfferPlimps();
	// Only marks a target: the choice is stored, and the candidates with their weights stay as
	// they were.
	EXPECT_TRUE(player.SendNewTargetPicked(std::array{second.id}));
	EXPECT_EQ(player.pickEvent.currentTargets, std::vector{second.id});
	EXPECT_EQ(player.availableActions->canSelectTarget.at(0).playWeight, 2);

	// Accepted although the pick asks for two targets. The hook still hears of it, with an empty
	// list.
	EXPECT_TRUE(match.Pick(0, {}));
	EXPECT_FALSE(player.IsPickingTargets());
	EXPECT_EQ(answers, std::vector<Targets>(1));
}

TEST_F(Picks, EachOfferedCardCanBePickedOnceUntilItIsWithdrawn)
{
	const std::string notOffered = "[PlayerPickPreviewCard] Card was not offered!";
	const std::array offers = {
		player.DrawPreviewCardFromDeck(0), player.DrawPreviewCardFromDeck(1), player.DrawPreviewCardFromDeck(2)};
	player.CompileAndSendAvailableActions();

	EXPECT_EQ(RefusalOf([&] { return player.PlayerPickPreviewCard(first.id); }), "[PlayerPickPreviewCard] Card doesn't exist!");
	// The fourth card is in the deck but was not offered; only the first three were.
	EXPECT_EQ(RefusalOf([&] { return player.PlayerPickPreviewCard(player.deck->cards[3]->id, true); }), notOffered);
	EXPECT_EQ(RefusalOf([&] { return match.Side(1).PlayerPickPreviewCard(offers[0]); }), notOffered);
	EXPECT_TRUE(player.IsPickingCards());

	EXPECT_TRUE(player.PlayerPickPreviewCard(offers[1]));
	// One pick is enough to let other commands through, but the remaining offers stay valid, as
	// the pick of offers[0] below shows.
	EXPECT_FALSE(player.IsPickingCards());
	EXPECT_EQ(RefusalOf([&] { return player.PlayerPickPreviewCard(offers[1]); }), notOffered);
	EXPECT_TRUE(player.PlayerPickPreviewCard(offers[0]));

	// The list includes two cards that were already picked. After this the third one is refused as
	// well.
	player.RemovePreviewCard(offers);
	EXPECT_EQ(RefusalOf([&] { return player.PlayerPickPreviewCard(offers[2]); }), notOffered);
	EXPECT_EQ(answers.size(), 2);
}

TEST_F(Picks, AnOfferFromTheGraveyardCanBePickedUntilTheTurnEnds)
{
	// Puts a card into the graveyard, so that there is something to offer.
	match.Play(match.GiveCard(0, "PinPrick"));
	const ObjectId taken = player.DrawPreviewCardFromGraveyard(0);
	// The same graveyard position is offered twice. Each offer has its own id, so taking one does
	// not use up the other, and the other is there to be tested after the turn.
	const ObjectId left = player.DrawPreviewCardFromGraveyard(0);
	EXPECT_TRUE(player.PlayerPickPreviewCard(taken));

	match.PassTurn();
	EXPECT_FALSE(player.PlayerPickPreviewCard(left));
}

} // namespace
