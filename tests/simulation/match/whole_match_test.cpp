#include "support/match/match_watcher.h"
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
	void ExpectSoundMatches(const GameData& records)
	{
		records.Install();
		for (int seed = 1 + GetParam(); seed <= RandomMatchCount(); seed += kBatches) {
			HeadlessMatch match(RandomMatchOptions(seed));
			ASSERT_EQ(PlayRandomlyAndWatch(match, seed), "") << "seed " << seed;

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
	ExpectSoundMatches(GameData::Shipped());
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

// The number was taken from a run: it shows that every build type and processor plays the same matches.
// Take it anew only for a deliberate change to the rules, to a record's binary form, or to these cards.
TEST(Determinism, ASeedMeansTheSameRecordsInEveryBuild)
{
	BrawlRecords().Install();
	Bytes records;
	for (int seed = 1; seed <= 10; ++seed) {
		HeadlessMatch match(RandomMatchOptions(seed));
		for (RandomDriver driver(match, seed); !match.sim.matchEnded;)
			driver.Step();
		const Bytes bytes = match.EventBytes();
		records.insert(records.end(), bytes.begin(), bytes.end());
	}
	EXPECT_EQ(Fingerprint(records), 17390644844349996130u);
}

} // namespace
