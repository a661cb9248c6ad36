// What it costs to write and to read the records of a real match, bare and inside their frames.

#include "data/game_data.h"
#include "local_services/host/exhibition_match.h"
#include "simbridge/protocol/message_receiver.h"

#include <benchmark/benchmark.h>

namespace {

const std::vector<SimEventPtr>& Records()
{
	// The match is played at the first call and kept for the whole run. The benchmarks all ask for
	// their bytes once before their loops, so playing it is never part of a measured time.
	static const std::vector<SimEventPtr> records = [] {
		GameData::Shipped().Install();
		const std::vector<DeckSaveData> decks = StarterDecks();
		return ExhibitionMatch{1, {decks.at(0), decks.at(1)}}.PlayInProcess().records[0];
	}();
	return records;
}

Bytes Bare()
{
	BinaryWriter writer;
	for (const SimEventPtr& event : Records())
		event->Serialize(writer);
	// A member of a local is not moved by a plain return, so without the move the whole buffer
	// would be copied.
	return std::move(writer.bytes);
}

Bytes Framed()
{
	BinaryWriter writer;
	// A fresh counter for each stream, to match DecodeFramed, which reads each stream with a fresh
	// receiver.
	MessageCounter counter;
	for (const SimEventPtr& event : Records())
		WriteFrame(writer, counter.Number(SimEventMessage{event}));
	return std::move(writer.bytes);
}

void Report(benchmark::State& state, const Bytes& bytes)
{
	using benchmark::Counter;
	const auto records = static_cast<double>(Records().size());
	state.counters["records"] = records;
	state.counters["bytes"] = static_cast<double>(bytes.size());
	// Inverted, the rate becomes the time per record: 500 records in an iteration of 1 ms show as
	// 2 us.
	state.counters["per record"] = Counter(records, Counter::kIsIterationInvariantRate | Counter::kInvert);
}

void Encode(benchmark::State& state, Bytes (*encode)())
{
	// The first call may have to play the match, so it comes before the loop starts the clock.
	Bytes bytes = encode();
	for (auto _ : state)
		benchmark::DoNotOptimize(bytes = encode());
	Report(state, bytes);
}

void DecodeBare(benchmark::State& state)
{
	const Bytes bytes = Bare();
	for (auto _ : state) {
		// Bare records carry no count, so the end of the bytes is the only end. Each Deserialize
		// must take exactly what Serialize wrote, or the next one starts in the wrong place.
		for (BinaryReader reader(bytes); reader.Remaining() > 0;)
			benchmark::DoNotOptimize(ISimEvent::Deserialize(reader));
	}
	Report(state, bytes);
}

void DecodeFramed(benchmark::State& state)
{
	const Bytes bytes = Framed();
	for (auto _ : state) {
		size_t handled = 0;
		MessageReceiver("Benchmark").Receive(bytes, [&](const IServerMessage&) { ++handled; });
		// A receiver that dropped messages would only look faster, so a wrong count voids the
		// result instead of being reported.
		if (handled != Records().size())
			return state.SkipWithError("Records were lost");
	}
	Report(state, bytes);
}

} // namespace

BENCHMARK_CAPTURE(Encode, bare, Bare)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Encode, framed, Framed)->Unit(benchmark::kMicrosecond);
BENCHMARK(DecodeBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(DecodeFramed)->Unit(benchmark::kMicrosecond);
