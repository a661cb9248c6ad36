/*
 * Checks sounds from the clip up to the audio driver: lengths, timing, fading with distance, and
 * what is really mixed. Tests derived from SoundTest play through one AudioSource, and those of
 * MixerTest also listen to the output by way of MixerEar. Two tests put a mute socket and a full
 * pipe in place of a sound server, to prove that opening and closing the mixer do not wait for it.
 */
#include "engine/core/paths.h"
#include "engine/sound/audio_source.h"
#include "engine/sound/mixer.h"
#include "engine/sound/sound_device.h"
#include "engine/system/descriptor.h"
#include "support/display/fixture.h"
#include "support/display/hum.h"
#include "support/support.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <fcntl.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

std::shared_ptr<AudioClip> Hum(float seconds)
{
	return std::make_shared<AudioClip>("hum", HumFile(seconds));
}

std::shared_ptr<AudioClip> Beep()
{
	return std::make_shared<AudioClip>("beep", ReadWholeFile(TestPath("engine/sound/beep.ogg")));
}

class SoundTest : public DisplayTest {
protected:
	AudioSource& source = SceneObject::Create("slot").AddComponent<AudioSource>();
};

TEST_F(SoundTest, ClipsKnowTheirLength)
{
	EXPECT_FLOAT_EQ(Hum(1.5f)->length, 1.5f);
	EXPECT_FLOAT_EQ(Beep()->length, 0.25f);
	// Empty input, a bare signature and a file cut after thirty bytes must all be refused when the
	// clip is made.
	for (const std::string& bytes : {std::string(), std::string("OggS"), Hum(1)->bytes.substr(0, 30), std::string("ID3")})
		EXPECT_THROW(AudioClip("broken", bytes), SoundError);
}

TEST_F(SoundTest, EndsOnTheClocksRealTime)
{
	source.Play();
	EXPECT_FALSE(source.IsPlaying());

	// Stops the game's time, while the sound must go on in real time. A delay of 0.5 s plus 1 s of
	// hum ends at 1.5 s, between the checks at 1.45 and 1.55.
	Clock::SetTimeScale(0);
	source.clip = Hum(1);
	source.Play(0.5f);
	Wait(1450ms);
	EXPECT_TRUE(source.IsPlaying());
	Wait(100ms);
	EXPECT_FALSE(source.IsPlaying());

	source.loop = true;
	source.Play();
	Wait(3500ms);
	// After 3.5 s the hum is halfway through its fourth round. That round is played to its end at
	// 4 s, between the checks at 3.9 and 4.1.
	source.loop = false;
	Wait(400ms);
	EXPECT_TRUE(source.IsPlaying());
	Wait(200ms);
	EXPECT_FALSE(source.IsPlaying());

	source.Play();
	source.Object().SetActive(false);
	EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, FadesWithTheDistanceFromTheListener)
{
	SceneObject::Create("ear").AddComponent<AudioListener>().Object().localPosition = {0, 10, 0};
	source.spatialBlend = 0.75f;
	// A quarter of the volume ignores distance and three quarters fade. At 3 the fading part is
	// halved: 0.25 + 0.75 * 0.5 = 0.625; at 50 only the 0.25 is left. The source lies straight
	// ahead, so the balance stays 0.
	for (const auto& [distance, volume] : {std::pair(0.5f, 1.f), {3.f, 0.625f}, {50.f, 0.25f}}) {
		source.Object().localPosition = {0, 10, distance};
		EXPECT_EQ(source.HeardLevel(), (Voice::Level{volume, 0}));
	}
}

TEST_F(SoundTest, ASoundServerThatNeverAnswersIsNotWaitedFor)
{
	const TemporaryFolder folder;
	// The rest of the address is zeroed, and copying one byte less than fits keeps the path
	// terminated.
	sockaddr_un address = {.sun_family = AF_UNIX};
	(folder.path + "/pulse").copy(address.sun_path, sizeof address.sun_path - 1);
	Descriptor server(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
	ASSERT_EQ(bind(server.Number(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
	// The system completes connections to a listening socket before anyone accepts them, so a
	// caller gets through and then hears nothing.
	ASSERT_EQ(listen(server.Number(), 9), 0);
	// The drivers are tried in this order. With no socket at the first path, opening moves on to
	// the dummy at once.
	SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "pulseaudio,dummy", SDL_HINT_OVERRIDE);
	setenv("PULSE_SERVER", (folder.path + "/none").c_str(), true);
	EXPECT_TRUE(Mixer::Open()) << "one that is not there is known at once";
	Mixer::Close();
	setenv("PULSE_SERVER", address.sun_path, true);

	// The library would give up after half a minute, and then ask again.
	EXPECT_FALSE(Mixer::Open());
	Descriptor caller(accept(server.Number(), nullptr, nullptr));
	char heard[4096];
	EXPECT_TRUE(PollUntil([&] { return Mixer::Update(), recv(caller.Number(), heard, sizeof heard, MSG_DONTWAIT) > 0; }));
	// Minus one means that the caller is still connected and has sent nothing more; zero would
	// mean that it had hung up.
	EXPECT_EQ(recv(caller.Number(), heard, sizeof heard, MSG_DONTWAIT), -1) << "it has waited for the end";

	// Closing both ends makes the pending attempt fail, and Update then goes on to the dummy
	// driver.
	server.Close();
	caller.Close();
	EXPECT_TRUE(PollUntil([] { return Mixer::Update(), Mixer::IsOpen(); })) << "the other driver has its turn";
	Mixer::Close();
	unsetenv("PULSE_SERVER");
}

class MixerTest : public SoundTest {
protected:
	// The step comes first, so that changes to the source reach the mixer before the ear judges
	// them.
	bool Hears(float leftShare, float rightShare)
	{
		Step();
		return ear.Hears(leftShare, rightShare);
	}

	MixerEar ear;
};

TEST_F(MixerTest, PlaysShortAndStreamedClipsAsTheSourceSays)
{
	// The long hum is streamed as the mixer's music and the short one is not, yet both must obey
	// the source alike.
	for (const float seconds : {1.f, 30.f}) {
		source.clip = Hum(seconds);
		source.loop = true;
		source.volume = 1;
		source.Play(0.5f);
		EXPECT_TRUE(Hears(0, 0));
		Wait(500ms);
		EXPECT_TRUE(Hears(1, 1));
		EXPECT_EQ(Mix_PlayingMusic(), seconds > 20);
		source.volume = 0.5f;
		EXPECT_TRUE(Hears(0.5f, 0.5f));
		source.mute = true;
		EXPECT_TRUE(Hears(0, 0));
		source.mute = false;
		EXPECT_TRUE(Hears(0.5f, 0.5f));
		source.Stop();
		EXPECT_TRUE(Hears(0, 0));
	}
}

TEST_F(MixerTest, WhatIsStoppedDiesAwayWithoutAClick)
{
	source.clip = Hum(5);
	source.Play();
	EXPECT_TRUE(Hears(1, 1));

	// Static, because the callback must be a plain function without captures, and atomic, because
	// SDL calls it on its audio thread.
	static std::atomic<int> last, steepest;
	last = 16000;
	steepest = 0;
	const auto watch = [](void*, Uint8* bytes, int length) {
		const auto* samples = reinterpret_cast<int16_t*>(bytes);
		// The length counts bytes of 16-bit samples, and every second sample follows one side of
		// the stereo sound. The exchange stores the new sample and yields the one before it.
		for (int i = 0; i < length / 2; i += 2)
			steepest = std::max(steepest.load(), std::abs(samples[i] - last.exchange(samples[i])));
	};
	Mix_SetPostMix(watch, nullptr);
	source.Stop();
	EXPECT_TRUE(PollUntil([] { return last == 0; }));
	// Silence was reached, and no two neighbouring samples were 100 or more apart, so the sound
	// faded and was not cut.
	EXPECT_LT(steepest, 100);
}

TEST_F(SoundTest, ASoundServerThatStandsStillHoldsUpNoEnd)
{
	// A pipe that nobody reads takes the server's place. It has room for half of what the mixer writes at once, so the mixer is
	// in the middle of that once the pipe is full.
	const TemporaryFolder folder;
	const std::string pipe = folder.path + "/pipe";
	ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
	// Opened for both directions, a pipe on Linux does not wait for another party, and the mixer
	// finds a reader when it opens it.
	const Descriptor server(open(pipe.c_str(), O_RDWR | O_CLOEXEC));
	const int room = fcntl(server.Number(), F_GETPIPE_SZ);
	// Fills the pipe up to its last 4096 bytes.
	std::string bytes(room - 4096, ' ');
	ASSERT_EQ(write(server.Number(), bytes.data(), bytes.size()), bytes.size());
	const auto waiting = [&] {
		int count = 0;
		return ioctl(server.Number(), FIONREAD, &count) == 0 ? count : 0;
	};
	setenv("SDL_DISKAUDIOFILE", pipe.c_str(), true);
	SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "disk", SDL_HINT_OVERRIDE);
	ASSERT_TRUE(Mixer::Open());
	ASSERT_TRUE(PollUntil([&] { return waiting() == room; }));

	// Has to return although the mixer's write is stuck. Until that write ends, opening again is
	// refused and not waited for.
	Mixer::Close();
	EXPECT_FALSE(Mixer::Open()) << "it is still busy with the last end";
	SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
	EXPECT_TRUE(PollUntil([&] {
		// Reading only when something is there keeps the test from blocking. Each read makes room,
		// so the stuck write can finish and the mixer can open with the dummy driver.
		if (waiting() > 0)
			EXPECT_GT(read(server.Number(), bytes.data(), bytes.size()), 0);
		return Mixer::Open();
	}));
	Mixer::Close();
}

TEST_F(MixerTest, PlacesSoundAndDecodesOgg)
{
	source.clip = Hum(1);
	source.loop = true;
	source.spatialBlend = 1;
	source.Object().localPosition = {3, 0, 0};
	source.Play();
	// Wholly placed and three to the right, the hum is silent on the left and halved on the right.
	EXPECT_TRUE(Hears(0, 0.5f));

	source.clip = Beep();
	source.spatialBlend = 0;
	source.Play();
	// Asks for any sound at all, as the decoded beep is not compared with a level.
	EXPECT_TRUE(ear.HearsSomething());
}

} // namespace
