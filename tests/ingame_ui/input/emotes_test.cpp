/*
 * Checks how emotes, their sounds and the spoken greeting of the heroes get along. The opponent's
 * emotes wait until the greeting is over, so one fixture hears it out first and the other starts
 * while it is still to be heard. Sounds are judged by the audio sources that are playing at that
 * moment.
 */
#include "ingame_ui/panels/emotes.h"

#include "audio/audio_settings.h"
#include "engine/sound/audio_source.h"
#include "ingame_ui/input/greeting.h"
#include "ingame_ui/input/input_fixture.h"
#include "simbridge/events/play_events.h"
#include "simbridge/events/presentation_events.h"

namespace {

class GreetingTest : public InputTest {
protected:
	// Takes the sources under the root of the first sound slot. One that has finished no longer
	// counts, so callers ask while the sound runs.
	static std::ptrdiff_t CountHeard(std::string_view clip)
	{
		return std::ranges::count_if(Find("Sound Slot 1").Root().FindAllBelow<AudioSource>(),
			[clip](const AudioSource* slot) { return slot->IsPlaying() && slot->clip->name.find(clip) != std::string::npos; });
	}
};

class EmoteTest : public GreetingTest {
protected:
	// The opponent's emotes wait until the heroes have greeted each other.
	void SetUp() override
	{
		InputTest::SetUp();
		while (!HearGreetingOut().IsDone())
			Step();
	}

	PlayerEmoteUI& Own() const { return dynamic_cast<PlayerEmoteUI&>(*Half().emoteUI); }
	EmoteUI& Theirs() const { return *Ui().opponentUI->emoteUI; }

	void TheyEmote(int id) { Play(PlayEmoteEvent{.playerNumber = Opponent().playerIndex, .emoteId = id}); }

	static constexpr int kThanks = static_cast<int>(CosmeticId::EmoteThanks);
};

TEST_F(EmoteTest, TenAMinuteAreSentOneAtATime)
{
	int sent = 0;
	Bridge().OnSimEventReceived.Add([&](const SimEventPtr& event) {
		const auto* emote = event->As<PlayEmoteEvent>();
		sent += emote && emote->playerNumber == Me().playerIndex;
	});
	player.Click(PointerPlaces::OnTarget(Me().hero->id));
	Wait(200ms);
	EXPECT_EQ(CountHeard("/click/"), 1);
	SaveScreenshot("emote_picker");
	Click("EmoteThanks");
	TheyEmote(kThanks + 1);
	Wait(500ms);
	SaveScreenshot("emotes");
	Own().OnEmoteButtonClicked(CosmeticId::EmoteThanks);
	EXPECT_EQ(sent, 1);

	// Nine of the twelve attempts bring the count from 1 to 10, and the last three are refused. At
	// 2.1 s apart, none of the nine comes too soon after the one before.
	for (int attempt = 0; attempt < 12; ++attempt) {
		Wait(2100ms);
		Own().OnEmoteButtonClicked(CosmeticId::EmoteThanks);
	}
	EXPECT_EQ(sent, 10);
	EXPECT_TRUE(Own().cooldownPanel->IsActive());

	// About 12 x 2.1 + 0.5 = 25.7 s have passed since the first emote. Another 37 s make 62.7 s,
	// so that one has left the minute and an eleventh may go.
	Wait(37s);
	EXPECT_FALSE(Own().cooldownPanel->IsActive());
	Own().OnEmoteButtonClicked(CosmeticId::EmoteThanks);
	EXPECT_EQ(sent, 11);
}

TEST_F(EmoteTest, AFloodOfEmotesIsHeardAsRarelyAsItIsSeen)
{
	const int sound = AllData::Get().allCosmeticData.GetEmoteFromId(CosmeticId::EmoteThanks)->emoteSound->uniqueId;
	std::ptrdiff_t most = 0;
	for (int frame = 0; frame < 60; ++frame) {
		Play(PlayEmoteEvent{.playerNumber = Opponent().playerIndex, .emoteId = kThanks, .audioId = sound});
		Step();
		// Counting after each step catches copies that overlap, and a peak of 1 also shows that
		// the sound was heard at all.
		most = std::max(most, CountHeard("sounds/emote.ogg"));
	}
	EXPECT_EQ(most, 1);
}

TEST_F(EmoteTest, WhatIsNoEmoteLeavesTheBubbleFree)
{
	// CardBackDefault is a real cosmetic but no emote, so it is not enough that the id is known.
	for (const int id : {-1, 32000, static_cast<int>(CosmeticId::CardBackDefault)}) {
		TheyEmote(id);
		EXPECT_FALSE(Theirs().IsPlaying()) << id;
	}
	TheyEmote(kThanks);
	EXPECT_TRUE(Theirs().IsPlaying());
}

TEST_F(EmoteTest, AClickOnTheOpponentOffersToMuteThem)
{
	player.Click(PointerPlaces::OnTarget(Opponent().hero->id));
	Step();
	EXPECT_EQ(CountHeard("/click/"), 1);
	Click("muteEmotes");
	Wait(300ms);
	SaveScreenshot("mute");
	TheyEmote(kThanks);
	EXPECT_FALSE(Theirs().IsPlaying());
}

TEST_F(GreetingTest, IsHeardOutBeforeTheOpponentEmotes)
{
	Play(PlayEmoteEvent{.playerNumber = Opponent().playerIndex, .emoteId = static_cast<int>(CosmeticId::EmoteGoodLuck)});
	Wait(2s);
	EXPECT_FALSE(Ui().opponentUI->emoteUI->IsPlaying());
	while (!HearGreetingOut().IsDone())
		Step();
	// The emote was kept and not dropped, so it appears without a new record.
	Step();
	EXPECT_TRUE(Ui().opponentUI->emoteUI->IsPlaying());
}

TEST_F(GreetingTest, HoldsUpNoEmoteWhileTheVoicesAreOff)
{
	Audio::VoiceVolume.Set(0);
	Play(PlayEmoteEvent{.playerNumber = Opponent().playerIndex, .emoteId = static_cast<int>(CosmeticId::EmoteGoodLuck)});
	EXPECT_TRUE(Ui().opponentUI->emoteUI->IsPlaying());
}

TEST_F(GreetingTest, IsNotInterruptedByACryAtABlow)
{
	const AudioHeroData& voice = *Me().hero->data->heroArtData->heroAudioData;
	// Not every blow makes a hero cry out.
	const auto strike = [&] {
		// Twenty blows make it unlikely that a missing cry is mere chance.
		for (int blow = 0; blow < 20; ++blow) {
			for (const AudioData* sound : {voice.heroDamagedData, voice.heroVoiceDamagedData})
				Play(PlayAudioEvent{.audioId = sound->uniqueId});
		}
		Step();
	};
	strike();
	EXPECT_GT(CountHeard("/hit_hero/"), 0);
	EXPECT_EQ(CountHeard("/hurt"), 0);
	while (!HearGreetingOut().IsDone())
		Step();
	strike();
	EXPECT_GT(CountHeard("/hurt"), 0);
}

} // namespace
