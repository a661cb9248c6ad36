#include "support/match/card_watcher.h"
#include "support/match/random_driver.h"
#include "support/match/skirmish_records.h"
#include "support/support.h"

#include <cstdlib>

namespace {

// Each set of cards is played in batches, so that ctest can share them out among its shards.
constexpr int kBatches = 4;

// ZUV_RANDOM_MATCHES=40 makes a quick run, and 10000 a long one. The number is for each set of cards.
int RandomMatchCount()
{
	const char* asked = std::getenv("ZUV_RANDOM_MATCHES");
	return asked ? std::atoi(asked) : 1000;
}

struct RandomMatches : testing::TestWithParam<int> {
	template <class Watcher = MatchWatcher>
	void ExpectSoundMatches(const GameData& records)
	{
		records.Install();
		for (int seed = 1 + GetParam(); seed <= RandomMatchCount(); seed += kBatches) {
			HeadlessMatch match(RandomMatchOptions(seed));
			ASSERT_EQ(PlayRandomlyAndWatch(match, seed, Watcher(match)), "") << "seed " << seed;

			// A screen refuses a record with a player, a slot or a position that does not exist.
			for (const SimEventPtr& event : match.events) {
				BinaryWriter writer;
				event->Serialize(writer);
				BinaryReader reader(writer.bytes);
				ASSERT_NO_THROW(ISimEvent::Deserialize(reader)) << "seed " << seed << ": " << ToString(*event);
			}
		}
	}
};

TEST_P(RandomMatches, LeaveTheBoardWholeWithSimpleCards)
{
	ExpectSoundMatches(SkirmishRecords());
}

TEST_P(RandomMatches, LeaveTheBoardWholeWithCardsThatUpsetIt)
{
	ExpectSoundMatches(BrawlRecords());
}

TEST_P(RandomMatches, LeaveTheBoardWholeWithTheRealCards)
{
	ExpectSoundMatches<CardWatcher>(GameData::Shipped());
}

INSTANTIATE_TEST_SUITE_P(Batch, RandomMatches, testing::Range(0, kBatches));

// FNV-1a, which unlike std::hash is the same everywhere.
uint64_t Fingerprint(const Bytes& bytes)
{
	uint64_t hash = 14695981039346656037u;
	for (uint8_t byte : bytes)
		hash = (hash ^ byte) * 1099511628211u;
	return hash;
}

TEST(Determinism, MatchesThatShareAProcessDoNotAffectEachOther)
{
	BrawlRecords().Install();
	HeadlessMatch alone(RandomMatchOptions(7));
	for (RandomDriver driver(alone, 7); !alone.sim.matchEnded;)
		driver.Step();

	HeadlessMatch again(RandomMatchOptions(7));
	HeadlessMatch other(RandomMatchOptions(8));
	for (RandomDriver driver(again, 7), otherDriver(other, 7); !again.sim.matchEnded;) {
		otherDriver.Step();
		GlobalRandom().Next();
		driver.Step();
	}
	EXPECT_TRUE(again.EventBytes() == alone.EventBytes());
	EXPECT_FALSE(other.EventBytes() == alone.EventBytes());
}

// The numbers were taken from a run: they show that every build type and processor plays the same matches.
// Take them anew only for a deliberate change to the rules, to a record's binary form, or to these cards.
TEST(Determinism, ASeedMeansTheSameRecordsInEveryBuild)
{
	BrawlRecords().Install();
	const uint64_t fingerprints[] = {6932978470105245553u, 9062609252170607296u, 3879996666128049825u, 13391204291427804153u,
		14094509533641238583u, 3288208385993387790u, 7541996510546508979u, 12880831525616292883u, 4703314436826265007u,
		5243201274805799746u};
	for (int seed = 1; seed <= std::ssize(fingerprints); ++seed) {
		HeadlessMatch match(RandomMatchOptions(seed));
		for (RandomDriver driver(match, seed); !match.sim.matchEnded;)
			driver.Step();
		EXPECT_EQ(Fingerprint(match.EventBytes()), fingerprints[seed - 1]) << "seed " << seed;
	}
}

} // namespace
