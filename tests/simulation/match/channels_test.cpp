/*
 * Exercises the lists and hooks through which the simulator tells subscribers of events and asks
 * them for permission. Each subscriber adds a letter to one shared string, so the expected text
 * shows both who was called and in what order. Most tests build a list of their own and fire it by
 * hand, while the last two listen to a real match.
 */
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using Simulation::Plimp;

// Subscribers write their letter when they are called.
struct Channels : testing::Test {
	auto Writes(char letter)
	{
		return [this, letter](auto&&...) { calls += letter; };
	}

	auto Answers(char letter, bool answer)
	{
		return [this, letter, answer](auto&&...) { return calls += letter, answer; };
	}

	// Empties the string as well, so that the next firing is judged alone.
	std::string TakeCalls() { return std::exchange(calls, {}); }

	std::string calls;
	TestMatch match;
};

TEST_F(Channels, FiresByDescendingPriorityAndAmongEqualsInOrderOfJoining)
{
	// More subscribers than a snapshot holds in place.
	EventList<> list;
	// Even character codes get 1000 and odd ones 500. As 'b' is 98 and 'a' is 97, b, d, f and so
	// on come first.
	for (char letter = 'a'; letter <= 'z'; ++letter)
		list.Add({letter % 2 == 0 ? 1000 : 500}, Writes(letter));
	list.Fire();
	EXPECT_EQ(calls, "bdfhjlnprtvxzacegikmoqsuwy");
}

TEST_F(Channels, AFiringKeepsToThoseWhoWereSubscribedWhenItBegan)
{
	EventList<> list;
	Subscription& removed = list.Add({1}, Writes('r'));
	Subscription* meddler = nullptr;
	// Runs before 'r' because of its higher priority. The running round still calls 'r' and not
	// yet 'n'; the next one calls only 'n'. Removing twice must do no harm.
	meddler = &list.Add({2}, [&] {
		removed.Remove();
		removed.Remove();
		meddler->Remove();
		list.Add({0}, Writes('n'));
	});

	list.Fire();
	EXPECT_EQ(TakeCalls(), "r");
	list.Fire();
	EXPECT_EQ(TakeCalls(), "n");
}

TEST_F(Channels, APlimpsPlaceFollowsItsDelayFromFiringToFiring)
{
	Plimp& plimp = match.PlacePlimp(0, "Puffling");
	EventList<> list;
	list.Add({500, &plimp}, Writes('P'));
	list.Add({495}, Writes('a'));
	list.Add({491}, Writes('b'));

	// The plimp joins at 500, ahead of 495 and 491. A delay of 5 drops it between the two, and
	// being immobile puts it behind both.
	const std::pair<VariableMap, std::string> cases[] = {
		{{{VariableId::CurrentDelay, 0}}, "Pab"},
		{{{VariableId::CurrentDelay, 5}}, "aPb"},
		{{{VariableId::CurrentDelay, 0}, {VariableId::Immobile, 1}}, "abP"},
	};
	for (const auto& [variables, order] : cases) {
		SetVariables(plimp, variables);
		list.Fire();
		EXPECT_EQ(TakeCalls(), order);
	}
}

TEST_F(Channels, ASubscriberWithASubjectHearsOnlyOfItAndKeepsItsPlace)
{
	Hero& hero = match.HeroOf(0);
	EventList<Hero*> list;
	EventList<Hero*> otherList;
	list.Add({}, Writes('a'));
	list.Add({}, Writes('B'), &hero);
	otherList.Add({}, Writes('X'), &hero);
	list.Add({}, Writes('c'));
	list.Add({}, Writes('D'), &hero).Remove();
	list.Add({}, Writes('E'), &hero);

	list.Fire(&hero);
	EXPECT_EQ(TakeCalls(), "aBcE");
	list.Fire(&match.HeroOf(1));
	list.Fire(nullptr);
	EXPECT_EQ(TakeCalls(), "acac");
}

TEST_F(Channels, AHookAsksNobodyOnceTheAnswerIsSettled)
{
	PermissionHook<> permission;
	RequirementHook<> requirement;
	EXPECT_TRUE(permission.Ask());
	EXPECT_FALSE(requirement.Ask());

	// 'a' settles neither hook, 'b' settles both, and so 'c' is never asked.
	for (const auto& [letter, answer] : {std::pair('a', true), {'b', false}, {'c', true}}) {
		permission.Add(Answers(letter, answer));
		requirement.Add(Answers(letter, !answer));
	}
	EXPECT_FALSE(permission.Ask());
	EXPECT_TRUE(requirement.Ask());
	EXPECT_EQ(calls, "abab");
}

TEST_F(Channels, AVariableChangeReachesTheGeneralListAndThenThatOfItsClass)
{
	VariableObject* objects[] = {
		&match.PlacePlimp(0, "Puffling"), &match.PlaceMonkey(0, "Lookout"), &match.HeroOf(0), &match.GiveCard(0, "PinPrick")};
	match.sim.onPlimpVariableChangedActions.Add({}, Writes('P'));
	match.sim.onMonkeyVariableChangedActions.Add({}, Writes('M'));
	match.sim.onHeroVariableChangedActions.Add({}, Writes('H'));
	match.sim.onVariableChangedActions.Add({}, Writes('-'));

	// Adding 0 is enough to be reported. The card has no list of its own here, hence the lone last
	// dash.
	for (VariableObject* object : objects)
		object->AddValue(VariableId::ConstantValueOne, 0);
	EXPECT_EQ(calls, "-P-M-H-");
}

TEST_F(Channels, TheLastActionIsKeptForReports)
{
	EXPECT_EQ(match.sim.GetLastDebugAction(), "empty");
	match.Play(match.GiveCard(0, "PinPrick"));
	// An empty text must not replace the last action.
	match.sim.PushLastDebugAction(std::string());
	EXPECT_EQ(match.sim.GetLastDebugAction(), "Played Card: PinPrick");
	match.Attack(match.PlaceMonkey(0, "Lookout", 0, {{VariableId::IsAttacker, 1}}), match.PlacePlimp(1, "Puffling"));
	EXPECT_EQ(match.sim.GetLastDebugAction(), "Lookout attacking Puffling");
}

} // namespace
