// What the teachers say and ask for, by the rules alone, when a pupil acts in another order than meant.

#include "common/records/text_source.h"
#include "data/card_id.h"
#include "data/game_data.h"
#include "settings/setups/prepared_match.h"
#include "support/match/headless_match.h"

namespace {

class LessonWords : public testing::Test {
protected:
	// Lessons count from 1 and are added to the first step's number, so lesson 3 is the first step
	// plus 2. A second call replaces the match, which lets one test go through several lessons.
	void Begin(int lesson)
	{
		GameData::Shipped().Install();
		const auto step = static_cast<CampaignStepId>(static_cast<int>(CampaignStepId::StarterCampaign1_Step1) + lesson - 1);
		const CampaignData& campaign = *AllData::Get().allCampaignData.GetCampaignById(CampaignId::Campaign1);
		const auto& record = *campaign.GetCampaignStepData<StarterCampaignLevelStepData>(step);
		auto [pupil, teacher] = PrepareTutorial(record, "pupil", CosmeticId::AvatarBaseScout);
		pupil.deck = LessonDeck(record.playerHeroDataId);
		// What the pupil's setup holds for the opponent is moved to the teacher, and the pupil
		// keeps an empty list.
		teacher.matchEffectIds = std::exchange(pupil.opponentMatchEffectIds, {});
		match = std::make_unique<HeadlessMatch>(
			MatchOptions{.setups = {pupil, teacher}, .gameInfo = {GameType::Tutorial, CampaignId::Campaign1, step}});
	}

	void Play(std::string_view card)
	{
		const auto actions = match->Side(0).availableActions;
		const auto entry = std::ranges::find_if(
			actions->playCards, [&](const PlayCard& each) { return match->sim.FindObject(each.id)->dataName == card; });
		ASSERT_NE(entry, actions->playCards.end()) << card;
		// A card that needs a target takes the first valid one. The others are given the default
		// id.
		const ObjectId target = entry->requiresATarget ? entry->validTargets.front() : ObjectId::Default;
		EXPECT_TRUE(match->Side(0).PlayerPlayCard(entry->id, 0, target, 0)) << card;
	}

	void FireAll()
	{
		// The list is taken once before the first shot, so each monkey in it fires one time at its
		// first target.
		for (const auto actions = match->Side(0).availableActions; const AttackWithMonkey& each : actions->canAttackWithMonkeys)
			match->Side(0).PlayerAttackWithMonkey(each.id, each.validTargets.front());
	}

	// Every card and every monkey, as the tasks of the first lessons ask for.
	void DoAsTold()
	{
		// The actions are read anew after each move, since a played card or a shot changes what is
		// possible. The cards come first, then the shots, and either loop stops when the match
		// ends.
		const auto actions = [this]() -> const AvailableActions& { return match->ActionsOf(0); };
		while (!match->sim.matchEnded && !actions().CanPlayCards().empty())
			Play(match->sim.FindObject(actions().CanPlayCards().front()->id)->dataName);
		while (!match->sim.matchEnded && !actions().canAttackWithMonkeys.empty()) {
			// Copied, because the shot itself changes the list that it comes from.
			const AttackWithMonkey shot = actions().canAttackWithMonkeys.front();
			ASSERT_TRUE(match->Side(0).PlayerAttackWithMonkey(shot.id, shot.validTargets.front()));
		}
	}

	void PassRound()
	{
		const int round = match->sim.currentRound;
		match->PassTurn();
		EXPECT_EQ(Task(), "") << "it would come back with the next turn";
		// Time has to be moved on by hand, and the handover acknowledged, for the opponent's turn
		// to pass. After 60 seconds the loop gives up, even if the round has not changed.
		for (int second = 0; second < 60 && match->sim.currentRound == round; ++second) {
			match->Tick(1);
			match->AcknowledgeHandOver();
		}
	}

	// What stands along the top of the board.
	std::string Task() const
	{
		// The last event decides. Before the first one there is no task, which gives the same
		// empty text as a task that was cleared.
		const auto tasks = match->Events<UpdateTutorialTextEvent>();
		return tasks.empty() ? "" : AllData::Get().allMessageData.GetMessageFromID(tasks.back().messageId)->messageTitleKey;
	}

	bool HasSaid(std::string_view line) const
	{
		// Lines are looked up by name but sent by id, and one event can carry several ids.
		const int id = AllData::Get().allMessageData.allMessages.Find(line)->uniqueId;
		return std::ranges::any_of(match->Events<ShowMessageEvent>(),
			[&](const ShowMessageEvent& event) { return std::ranges::count(event.messageId, id) > 0; });
	}

	std::unique_ptr<HeadlessMatch> match;
};

TEST_F(LessonWords, ReloadingIsExplainedOnceAMonkeyHasFired)
{
	Begin(2);
	Play("Deckhand");
	PassRound();
	// The Deckhand has not fired yet, so a round has passed without the explanation. It comes in
	// the round after the shot.
	EXPECT_FALSE(HasSaid("Lesson2.Empty"));
	FireAll();
	EXPECT_EQ(Task(), "Lesson2.Finish") << "there is more to do than to ring the bell";
	PassRound();
	EXPECT_TRUE(HasSaid("Lesson2.Empty"));
}

TEST_F(LessonWords, NobodyIsAskedToRingTheBellWhileTheHandPointsAtACard)
{
	Begin(3);
	PassRound();
	// The cards are played in the wrong order on purpose: the teacher has to notice that this one
	// is gone and ask for the other.
	Play("PinPrick");
	EXPECT_TRUE(HasSaid("Lesson3.Gone"));
	EXPECT_EQ(Task(), "Lesson3.PlayPepperCloud");
}

TEST_F(LessonWords, NoCardThatWasPlayedIsAskedForAgain)
{
	Begin(3);
	PassRound();
	Play("PepperCloud");
	EXPECT_EQ(Task(), "Lesson3.RingTheBell") << "the Pin Prick is still there";
}

TEST_F(LessonWords, NoMonkeyThatHasFiredIsToFireAgain)
{
	Begin(2);
	// The first turn goes by without a move, so the pupil is behind what the lesson expects.
	PassRound();
	Play("Lookout");
	FireAll();
	PassRound();
	Play("Deckhand");
	EXPECT_EQ(Task(), "Lesson2.Shoot");

	// One shot does not pop the last one.
	const AttackWithMonkey shot = match->ActionsOf(0).canAttackWithMonkeys.front();
	// The shot goes to the last valid target and not the first, and the task must move on although
	// not everything is popped.
	EXPECT_TRUE(match->Side(0).PlayerAttackWithMonkey(shot.id, shot.validTargets.back()));
	EXPECT_EQ(Task(), "Lesson2.Finish");
}

// The Puffling of the third turn arrives in the fourth.
TEST_F(LessonWords, WhoeverDoesAsTheySayWinsWhenTheyMeanIt)
{
	// Pairs of a lesson and the round in which it must be won: the first in round 4, the second
	// and third in round 3. Winning earlier fails as well.
	for (const auto& [lesson, lastRound] : {std::pair(1, 4), {2, 3}, {3, 3}}) {
		Begin(lesson);
		while (!match->sim.matchEnded && match->sim.currentRound <= lastRound) {
			DoAsTold();
			if (!match->sim.matchEnded)
				match->PassTurn();
			// Waits until it is the pupil's turn again, for up to 60 seconds of the match.
			for (int second = 0; second < 60 && !match->sim.matchEnded && !match->Side(0).isActive; ++second) {
				match->Tick(1);
				match->AcknowledgeHandOver();
			}
		}
		EXPECT_TRUE(match->sim.matchEnded) << lesson;
		EXPECT_EQ(match->sim.currentRound, lastRound) << lesson;
	}
}

TEST_F(LessonWords, TheHailstoneIsWhatTheFirstAbilityLacks)
{
	Begin(4);
	const ObjectId target = match->FieldOf(1).GetAlivePlimps().front()->id;
	// The same target is refused before the Hailstone is played and accepted after it, so the card
	// makes the difference and not the target.
	EXPECT_FALSE(match->Side(0).PlayerUseHeroAbility(target, 1));
	Play("Hailstone");
	EXPECT_TRUE(match->Side(0).PlayerUseHeroAbility(target, 1));
}

TEST_F(LessonWords, TheNumbersInThemAreThoseOfTheCards)
{
	GameData::Shipped().Install();
	// Compares a line of text with the card's own value, so that a change in balance cannot leave
	// a teacher quoting an old number.
	const auto expectNumber = [](const char* line, CardId card, VariableId variable) {
		const int value = AllData::Get().allCardsData.GetCardWithId(card)->StartingValue(variable);
		EXPECT_THAT(TableTextSource::English().table.at(line), testing::HasSubstr(std::to_string(value))) << line;
	};
	expectNumber("Lesson1.Card", CardId::Puffling, VariableId::CurrentHealth);
	expectNumber("Lesson2.Loaded", CardId::Deckhand, VariableId::BasicDamage);
	expectNumber("Lesson2.Relief", CardId::Lookout, VariableId::CostToPlayCard);
	expectNumber("Lesson2.Stout", CardId::Drizzlet, VariableId::CurrentHealth);
	expectNumber("Lesson4.Distil", CardId::Hailstone, VariableId::CostToPlayCard);
}

TEST_F(LessonWords, ATaskThatLastsIsSetAgainInEachTurn)
{
	Begin(1);
	// PassRound checks that the task is cleared on handing over. After four rounds it can only be
	// there because the new turn has set it again.
	for (int round = 1; round < 5; ++round)
		PassRound();
	EXPECT_EQ(Task(), "Lesson1.Finish");
}

// Also when something else than Plimps has taken the room.
TEST_F(LessonWords, AFullTrackIsPointedOutOnce)
{
	Begin(4);
	const auto countWarnings = [this] { return match->Events<PlayerPlimpTrackFullEvent>().size(); };
	// With room for two, the Hailstone gives no warning. Lowering the limit to 1 then fills the
	// track without another card, and two further rounds must bring one warning, not two.
	match->Side(0).hero->SetValue(VariableId::PlimpLimit, 2);
	Play("Hailstone");
	EXPECT_EQ(countWarnings(), 0u);
	match->Side(0).hero->SetValue(VariableId::PlimpLimit, 1);
	PassRound();
	PassRound();
	EXPECT_EQ(countWarnings(), 1u);
}

TEST_F(LessonWords, NobodyIsDealtWhatNoTeacherSpeaksOf)
{
	Begin(4);
	PassRound();
	// PassRound has led to round 2, so the loop's number is the round that begins with the next
	// pass.
	for (int round = 3; round < 10; ++round) {
		for (const Simulation::Player* side : match->sim.players) {
			// Both hands are emptied before each round, so the single card found afterwards is the
			// one just dealt.
			while (!side->hand->cards.empty())
				side->hand->RemoveCard(*side->hand->cards.front());
		}
		PassRound();
		ASSERT_EQ(match->Side(0).hand->cards.size(), 1u) << "round " << round;
		EXPECT_NE(match->Side(0).hand->cards[0]->dataName, "MessageInABottle");
	}
	// The opponent's hand is not looked at, so its played cards are searched instead.
	EXPECT_EQ(
		std::ranges::count(match->Events<OpponentPlayCardEvent>(), CardId::MessageInABottle, &OpponentPlayCardEvent::cardId), 0);
}

TEST_F(LessonWords, WhatACardInHandAsksForIsOverWithTheTurn)
{
	Begin(1);
	// The marker is set as the lesson begins, and handing over the turn must take it away once,
	// even though the card was not played.
	EXPECT_EQ(match->Events<TutorialMessageMarkersEvent>().size(), 1u);
	PassRound();
	EXPECT_EQ(match->Events<TutorialRemoveMessageMarkersEvent>().size(), 1u);
}

} // namespace
