/*
 * Plays simulation records into the screen of a running match and checks how the views take them
 * up, and how long a record delays the next. The fixture starts a match and adds one plimp with a
 * known id to the local side, so records can address it directly. Tests queue several records and
 * play the last, then look at the plimp, the heroes and the hand cards.
 */
#include "data/all_data.h"
#include "data/card_id.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/card.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/name_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/events/presentation_events.h"
#include "simbridge/events/variable_events.h"
#include "support/screen/match_screen_test.h"

#include <gmock/gmock.h>

namespace {

using enum VariableId;

// The records about variables and show, on the screen of a running match.
class UnitPlaybackTest : public MatchScreenTest {
protected:
	static constexpr ObjectId kPlimpId{900};
	// An id that no view here is given, for records that must find no one.
	static constexpr ObjectId kNobody{901};

	UnitPlaybackTest()
	{
		StartMatch(MatchSetup::Between(3, "Harrow", "Pyralis"));
		// Players are numbered 0 and 1, so 1 - own addresses the opponent.
		own = Bridge().GetClientPlayerNumber();
		Finish(Ui().clientUI->AddPlimp(CardId::Puffling, kPlimpId, {}, {}, -1));
	}

	// Looks the plimp up by id on each call and dereferences the result, so it has to be on the
	// field.
	InGameUI::Plimp& Plimp() const { return *Ui().clientUI->playFieldUI->GetPlimp(kPlimpId); }

	// How long the record holds back those behind it.
	double SecondsOf(auto record)
	{
		// This measures game time, and it works because Play returns only when the record lets the
		// next one through.
		const double start = Clock::Time();
		Play(record);
		return Clock::Time() - start;
	}

	int own = 0;
};

TEST_F(UnitPlaybackTest, VariablesReachUnitsHeroesAndHandCards)
{
	HeroUI& enemy = *Ui().opponentUI->heroUI;
	Cards::Card& card = *Ui().clientUI->handUI->GetCards().front();
	Queue(TargetVariableAddedEvent{.playerNumber = own, .id = kPlimpId, .variable = CustomValueOne, .value = 4});
	// The value is the new total and the change is the difference, so the health text must read 7
	// whatever the change says.
	Queue(
		TargetVariableChangedEvent{.playerNumber = 1 - own, .id = enemy.id, .variable = CurrentHealth, .value = 7, .change = -3});
	Queue(CardVariableAddedEvent{.playerNumber = own, .id = card.id, .variable = CustomValueTwo, .value = 2});
	Play(CardVariableChangedEvent{.playerNumber = own, .id = card.id, .variable = CostToPlayCard, .value = 9});

	EXPECT_EQ(Plimp().GetVariable(CustomValueOne), 4);
	EXPECT_EQ(enemy.GetRoot("health").FindBelow<Text>()->GetText(), "7");
	EXPECT_EQ(card.GetInt(CustomValueTwo), 2);
	EXPECT_EQ(card.GetInt(CostToPlayCard), 9);
}

TEST_F(UnitPlaybackTest, NewDataCountsOnlyWhenAllowedAndOfTheViewsKind)
{
	// Sends new data to the plimp and returns the data it holds afterwards, so a refused change
	// shows up as the old id.
	const auto become = [&](CardId card, bool denied) {
		Play(TargetDataChangedEvent{
			.playerNumber = own, .id = kPlimpId, .dataId = static_cast<int>(card), .actionDenied = denied});
		return Plimp().cardData->DataId;
	};
	// The two refused changes come first because the third one really replaces Puffling: one is
	// denied by the rules, the other names a card of a different kind.
	EXPECT_EQ(become(CardId::Hailstone, true), CardId::Puffling);
	EXPECT_EQ(become(CardId::GateWarden, false), CardId::Puffling);
	EXPECT_EQ(become(CardId::Hailstone, false), CardId::Hailstone);

	HeroUI& hero = *Ui().clientUI->heroUI;
	Text& plate = *Ui().clientUI->playerNameUI->heroName;
	// The plate follows a change of hero only while it shows the hero's name. "Pyralis" becomes
	// "Solenne", but "A player" stays.
	for (const char* name : {"A player", "Pyralis"}) {
		// Puts the hero back to Pyralis, since the previous pass left it as Solenne. The plate is
		// set after this, so that this change cannot touch the name under test.
		Play(TargetDataChangedEvent{.playerNumber = own, .id = hero.id, .dataId = static_cast<int>(HeroId::Pyralis)});
		plate.SetText(name);
		Play(TargetDataChangedEvent{.playerNumber = own, .id = hero.id, .dataId = static_cast<int>(HeroId::Solenne)});
		EXPECT_EQ(plate.GetText(), name == std::string("Pyralis") ? "Solenne" : name);
	}
	EXPECT_EQ(hero.GetAbility(1)->icon->sprite.Address(), "pictures/heroes/Solenne/ability1.svg");
}

TEST_F(UnitPlaybackTest, RecordsAboutNobodyShowNothing)
{
	// Has to exist before the records are played, or their errors would be missed.
	const LogCapture log;
	Queue(TargetVariableChangedEvent{.playerNumber = own, .id = kNobody, .variable = CurrentHealth});
	Queue(CardVariableChangedEvent{.playerNumber = 1 - own, .id = kNobody, .variable = CurrentHealth});
	Queue(ConsumableVariableChangedEvent{.playerNumber = own, .id = kNobody, .variable = CurrentHealth});
	Queue(VictoryConditionVariableChangedEvent{.playerNumber = 1 - own, .id = kNobody, .variable = CurrentHealth});
	Queue(TargetUsedAbilityEvent{.sourceId = kNobody, .animationKey = 5});
	Queue(TargetPlayAnimationEvent{.id = kNobody, .animationKey = 5});
	Queue(TargetPlayEffectEvent{.id = kNobody, .effectId = 5});
	Play(CardDataChangedEvent{.playerNumber = own, .id = kNobody});
	// Eight records address nobody, and exactly one error may come of them; the rest are passed
	// over silently.
	EXPECT_THAT(log.Messages(LogSeverity::Error), testing::ElementsAre(testing::HasSubstr("No such card found")));
}

TEST_F(UnitPlaybackTest, DelaysEffectsAndCuesHoldBackTheNextRecord)
{
	const EffectData& effect = *AllEffectData::GetEffectWithName("PlimptoniumGainEffect");
	const AnimationObject& cue = *AllData::Get().allAnimationData.allAnimations.Find("Cast");
	const ObjectId card = Ui().clientUI->handUI->GetCards().front()->id;
	// Waiting ends on whole frames, so the measured times cannot match the data exactly.
	constexpr double kFewFrames = 0.06;

	EXPECT_NEAR(SecondsOf(DelayEvent{.delayMilliseconds = 1000}), 1, kFewFrames);
	EXPECT_NEAR(SecondsOf(TargetPlayEffectEvent{.id = kPlimpId, .effectId = effect.uniqueId}), effect.delay, kFewFrames);
	// A cue can also address a card in the hand, not just a unit on the board.
	EXPECT_NEAR(SecondsOf(TargetPlayAnimationEvent{.id = card, .animationKey = cue.uniqueId}), cue.animDuration, kFewFrames);
	// The cue and the effect run one after the other, so their times add up. This holds although
	// the target does not exist.
	EXPECT_NEAR(SecondsOf(TargetUsedAbilityEvent{.sourceId = Ui().clientUI->heroUI->id,
					.animationKey = cue.uniqueId,
					.effectKey = effect.uniqueId,
					.targetId = kNobody,
					.abilityId = 1}),
		cue.animDuration + effect.delay, kFewFrames);
}

TEST_F(UnitPlaybackTest, TheAbilitiesOfBothHeroesExplainThemselvesOnHover)
{
	for (const PlayerUI* half : {Ui().GetPlayerUI(0), Ui().GetPlayerUI(1)}) {
		std::string told;
		// The listener writes into a string local to this pass, so it has to be removed before the
		// pass ends.
		const ListenerId listener = half->heroUI->onHoverOverHero.Add(
			[&](bool, const std::string&, const std::string& description, int) { told = description; });
		player.MoveTo(ScriptedPlayer::PositionOf(half->heroUI->GetAbility(1)->Object()));
		EXPECT_THAT(told, testing::HasSubstr("Plimp"));
		player.MoveTo({640, 360});
		// Leaving the ability must raise the event again with an empty description; without it the
		// old text would still be here.
		EXPECT_EQ(told, "");
		half->heroUI->onHoverOverHero.Remove(listener);
	}
}

} // namespace
