// Feeds the frame reader damaged streams. A fixed number of rounds by default; for as long as you like, with
// new seeds, by ZUV_FUZZ_SECONDS=60. A failure names the seed of its round.

#include "common/random/random.h"
#include "simbridge/protocol/frames.h"
#include "support/support.h"

#include <fmt/ranges.h>
#include <random>

namespace {

constexpr int kUsualRounds = 10'000;

// Sound frames get ids that the damaged ones never have, even after a byte of theirs was changed.
constexpr int kFirstSoundId = 0x0B'5A00;

Bytes Framed(IServerMessage message, int id)
{
	BinaryWriter writer;
	WriteFrame(writer, {std::move(message), id});
	return writer.bytes;
}

// Mostly the small numbers and the FF that counts, codes and separators are made of.
uint8_t AwkwardByte(Random& random)
{
	constexpr uint8_t kLikely[] = {0, 0, 0, 0, 0, 0, 0, 1, 1, 2, 5, 9, 0x7F, 0x80, 0xFF};
	return random.Next(8) == 0 ? random.Next(256) : kLikely[random.Next(std::size(kLikely))];
}

Bytes Noise(Random& random, int size)
{
	Bytes bytes(size);
	std::ranges::generate(bytes, [&] { return AwkwardByte(random); });
	return bytes;
}

// Samples of every message and record, found by letting their readers loose on noise.
std::vector<IServerMessage> MakeCorpus()
{
	Random random(1);
	std::vector<IServerMessage> corpus;
	const auto add = [&](ServerMessageType type, std::optional<SimEventType> record) {
		for (int found = 0, tries = 0; found < 4 && tries < 20'000; ++tries) {
			Bytes bytes = Noise(random, 300);
			if (record)
				bytes[0] = static_cast<uint8_t>(*record);
			BinaryReader reader(bytes);
			try {
				corpus.push_back(ReadPayload(type, reader));
				++found;
			} catch (const BinaryError&) {
			}
		}
	};
	for (int code = static_cast<int>(ServerMessageType::Ping); code <= kServerMessageTypeMaxValue; ++code)
		add(static_cast<ServerMessageType>(code), {});
	for (const SimEventType record : EnumValues<SimEventType>())
		add(ServerMessageType::SimEvent, record);
	return corpus;
}

void Damage(Bytes& frame, Random& random)
{
	const auto somewhere = frame.begin() + random.Next(frame.size());
	switch (random.Next(5)) {
	case 0:
		frame.erase(somewhere, frame.end());
		break;
	case 1:
		frame.erase(somewhere);
		break;
	case 2:
		frame.insert(somewhere, AwkwardByte(random));
		break;
	case 3:
		frame = Noise(random, random.Next(200) == 0 ? 40'000 : random.Next(60));
		break;
	default:
		*somewhere = AwkwardByte(random);
	}
}

// A frame has a length but no checksum, so damage can by chance form a frame that reaches into a sound one.
bool IsCoveredByAChanceFrame(std::span<const uint8_t> stream, size_t soundStart)
{
	for (size_t start = soundStart - std::min(soundStart, kMaxFrameSize); start < soundStart; ++start) {
		FrameReader reader;
		reader.Append(stream.subspan(start));
		if (const auto first = reader.Next(); first && stream.size() - reader.BytesUnread() > soundStart)
			return true;
	}
	return false;
}

// Sound and damaged frames in turns, cut into pieces at random: every sound frame must come out as it went in.
// A loss to a chance frame is counted instead.
void RunRound(const std::vector<IServerMessage>& corpus, int seed, int& lossesByChance)
{
	Random random(seed);
	BinaryWriter stream;
	std::vector<Bytes> sent;
	std::vector<size_t> starts;
	const auto sendSound = [&](IServerMessage message) {
		sent.push_back(Framed(std::move(message), kFirstSoundId + static_cast<int>(sent.size())));
		starts.push_back(stream.bytes.size());
		stream.WriteBytes(sent.back());
	};
	for (int frames = 0; frames < 20; ++frames) {
		const IServerMessage& message = corpus[random.Next(corpus.size())];
		const bool sequenced = UseSequentialMessageId(TypeOf(message));
		if (sequenced && random.Bool()) {
			sendSound(message);
			continue;
		}
		Bytes frame = Framed(message, sequenced ? 1 + frames : NonSequentialMessageId);
		Damage(frame, random);
		stream.WriteBytes(frame);
	}
	// Behind a frame that was cut short, it may take a whole frame's worth to be sure that the rest is not coming.
	sendSound(PlayerReadyMessage{});
	stream.WriteBytes(Bytes(kMaxFrameSize, 0xFF));

	FrameReader reader;
	std::vector<Bytes> received;
	for (std::span<const uint8_t> rest = stream.bytes; !rest.empty() && received.size() < sent.size();) {
		const bool onlyFiller = rest.size() <= kMaxFrameSize;
		const size_t size = onlyFiller ? rest.size() : 1 + random.Next(random.Bool() ? 8 : 1000);
		reader.Append(rest.first(size));
		rest = rest.subspan(size);
		while (const auto next = reader.Next()) {
			if (next->IsValid() && next->id >> 8 == kFirstSoundId >> 8)
				received.push_back(Framed(next->message, next->id));
			if (received == sent)
				return;
		}
		ASSERT_LE(reader.BytesUnread(), kMaxFrameSize) << "seed " << seed;
	}
	if (received == sent)
		return;
	const size_t lost = std::ranges::mismatch(sent, received).in1 - sent.begin();
	ASSERT_TRUE(lost < sent.size() && IsCoveredByAChanceFrame(stream.bytes, starts[lost]))
		<< fmt::format("seed {}: frame {} of {:02X}", seed, lost, fmt::join(stream.bytes, " "));
	++lossesByChance;
}

} // namespace

TEST(Fuzz, NoDamageCostsASoundFrame)
{
	const std::vector<IServerMessage> corpus = MakeCorpus();
	const char* seconds = std::getenv("ZUV_FUZZ_SECONDS");
	const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 0);

	int lossesByChance = 0;
	for (int seed = 0; seed < kUsualRounds && !HasFailure(); ++seed)
		RunRound(corpus, seed, lossesByChance);

	std::mt19937 seeds(std::random_device{}());
	int rounds = kUsualRounds;
	for (; std::chrono::steady_clock::now() < end && !HasFailure(); ++rounds)
		RunRound(corpus, static_cast<int>(seeds() >> 1), lossesByChance);
	EXPECT_LE(lossesByChance, 1 + rounds / 50'000);
	if (seconds)
		fmt::print("{} rounds of 22 frames; {} lost a frame to a chance one\n", rounds, lossesByChance);
}
