/*
 * Drives the music calls of Audio and checks what the music source then does, with each test run
 * on either store. A test asks for entries by name, lets time pass with Wait or Step, and reads
 * Track() for the piece and Music() for its level. Requests, fades and playlists share one music
 * slot, so the order of calls decides which piece is heard.
 */
#include "audio/audio_fixture.h"

namespace {

class MusicTest : public EitherStore {
protected:
	void PlayTheme()
	{
		Audio::PlayMusic("Theme");
		AwaitLoads();
	}

	// The pieces that are heard in that time, in order.
	std::vector<int> Listen(TimeSpan time)
	{
		std::vector<int> heard;
		// Samples once in 100ms and skips silence, so a piece that starts over after itself is
		// listed once.
		for (; time > 0s; time -= 100ms) {
			Wait(100ms);
			if (Track() != 0 && (heard.empty() || heard.back() != Track()))
				heard.push_back(Track());
		}
		return heard;
	}
};

WITH_EITHER_STORE(MusicTest);

TEST_P(MusicTest, TheFirstRequestHoldsTheSlotUntilItsPieceEnds)
{
	Audio::PlayMusic("Unknown");
	Audio::PlayMusic("Slow");
	Audio::PlayMusic("Three");
	// Unknown does not hold the slot. Slow does from its request on, even while it loads, so Three
	// is refused.
	EXPECT_EQ(Listen(8s), std::vector{6});
	PlayTheme();
	Audio::PlayMusic("Three");
	Wait(5s);
	EXPECT_EQ(Track(), 2);
	Audio::StopMusic();
	EXPECT_EQ(Track(), 0);
}

TEST_P(MusicTest, FadesInScaledTimeAndThenStartsWhatWaited)
{
	PlayTheme();
	// 0.5 is the music volume setting, as setting it to 1 below gives 0.24. 0.8 is Theme's own
	// volume, as Three reaches the full 0.3.
	EXPECT_FLOAT_EQ(Music().volume, 0.3f * 0.5f * 0.8f);
	Audio::FadeMusic();
	Audio::PlayMusic("Three");
	Audio::PlayMusic("Four");
	// A fade lasts 60 steps: 15 leave 0.75 of the level, 44 more make 59 with Theme still on, and
	// the last two pass the end.
	Step(15);
	EXPECT_NEAR(Music().volume, 0.12 * 0.75, 1e-4);

	Clock::SetTimeScale(0);
	Wait(2s);
	Audio::SetMusicVolume(1);
	EXPECT_NEAR(Music().volume, 0.24 * 0.75, 1e-4) << "the entry's volume and the fade both still count";

	Clock::SetTimeScale(1);
	Step(44);
	EXPECT_EQ(Track(), 2);
	Step(2);
	AwaitLoads();
	EXPECT_EQ(Track(), 3);
	EXPECT_FLOAT_EQ(Music().volume, 0.3f);
}

TEST_P(MusicTest, ASecondFadeJoinsTheFirstAndTheLaterWishWins)
{
	PlayTheme();
	Audio::FadeMusic();
	Audio::PlayMusic("Three");
	Step(30);
	Audio::FadeMusic();
	Audio::PlayMusic("Four");
	Step(15);
	// 30 and 15 steps of the same fade leave a quarter. A fade that began anew would stand at 0.75
	// of what was left.
	EXPECT_NEAR(Music().volume, 0.12 * 0.25, 1e-4);
	EXPECT_EQ(Listen(3s), (std::vector{2, 4}));
	EXPECT_EQ(Track(), 4);
	EXPECT_FLOAT_EQ(Music().volume, 0.15f);
}

TEST_P(MusicTest, FadingSilenceSparesTheNextPiece)
{
	Audio::FadeMusic();
	PlayTheme();
	EXPECT_EQ(Track(), 2);
	Wait(2s);
	EXPECT_EQ(Track(), 2);
}

TEST_P(MusicTest, FadingEndsAPlaylistThatIsStillLoading)
{
	Audio::PlayMusicFromPlaylist({Entry("Slow"), Entry("Three")});
	Audio::FadeMusic();
	// Outlasts the fade, so that a late start of Slow or Three would be caught below.
	Wait(1100ms);
	EXPECT_TRUE(Listen(9s).empty());
}

TEST_P(MusicTest, APlaylistGoesRoundAndTheNextGoesOnFromThere)
{
	const std::vector three = {Entry("Three"), Entry("Four"), Entry("Five")};
	Audio::PlayMusicFromPlaylist(three);
	Wait(1900ms);
	EXPECT_FLOAT_EQ(Music().volume, 0.15f);
	Wait(600ms);
	EXPECT_NEAR(Music().volume, 0.075, 0.02);

	// Each is given its length less a second, so the fades begin at 2, 5, 9, 11 and 14 seconds.
	EXPECT_EQ(Listen(11s), (std::vector{3, 4, 5, 3, 4}));
	// The listening ran from 2.5 to 13.5 seconds, and each piece starts a second after a fade
	// begins: Four at 3, Five at 6, Three at 10, Four at 12. So Four is cut short here and Five is
	// next.
	Audio::FadeMusic();
	Audio::PlayMusicFromPlaylist(three);
	EXPECT_EQ(Listen(5s), (std::vector{4, 5}));

	Audio::FadeMusic();
	Audio::PlayMusicFromPlaylist({Entry("Three"), Entry("Four")});
	EXPECT_EQ(Listen(1500ms), (std::vector{5, 3})) << "the position lay beyond the shorter list";
}

TEST_P(MusicTest, LeavingBetweenTwoTracksKeepsTheNextFromStarting)
{
	Audio::PlayMusicFromPlaylist({Entry("Three"), Entry("Four")});
	// Half a second into the fade from Three to Four.
	Wait(2500ms);
	Audio::FadeMusic();
	EXPECT_EQ(Listen(8s), std::vector{3});
}

TEST_P(MusicTest, OddPlaylistsDoNoHarm)
{
	Audio::PlayMusicFromPlaylist({});
	Audio::PlayMusicFromPlaylist({Entry("Jingle")});
	EXPECT_EQ(Listen(3s), std::vector{1});

	Audio::FadeMusic();
	Wait(1100ms);
	Audio::PlayMusicFromPlaylist({Entry("Three"), Entry("Lost"), Entry("Four")});
	// Lost cannot be played and ends the playlist, so Four is not reached.
	EXPECT_EQ(Listen(8s), std::vector{3});
}

TEST_P(MusicTest, StepsBackForWhoeverSpeaks)
{
	PlayTheme();
	Audio::Play("Greeting", {}, 1);
	Wait(500ms);
	EXPECT_FLOAT_EQ(Music().volume, 0.06f);
	Audio::SetSoundVolume(0, Audio::AudioType::Voice);
	Wait(500ms);
	EXPECT_FLOAT_EQ(Music().volume, 0.12f) << "nobody is heard";
	Audio::SetSoundVolume(1, Audio::AudioType::Voice);
	Wait(500ms);
	Audio::StopSound(1);
	Wait(500ms);
	EXPECT_FLOAT_EQ(Music().volume, 0.12f);
}

TEST_P(MusicTest, AMuteAppliesTheStoredVolume)
{
	PlayTheme();
	// Only stores the value: the source stays at 0.12 until a mute call applies it.
	Audio::MusicVolume.Set(1);
	EXPECT_FLOAT_EQ(Music().volume, 0.12f);
	Audio::MuteMusic(false);
	EXPECT_FLOAT_EQ(Music().volume, 0.24f);
}

TEST_P(MusicTest, AnAdCannotUnmuteWhatThePlayerMuted)
{
	PlayTheme();
	for (const bool byPlayer : {true, false}) {
		Audio::MuteMusic(byPlayer);
		EXPECT_EQ(Music().mute, byPlayer);
		Audio::MuteMusicDuringAd(true);
		EXPECT_TRUE(Music().mute);
		Audio::MuteMusicDuringAd(false);
		EXPECT_EQ(Music().mute, byPlayer);
	}
	EXPECT_EQ(Music().volume, 0) << "it comes back as softly as any piece that is entered in its midst";
}

} // namespace
