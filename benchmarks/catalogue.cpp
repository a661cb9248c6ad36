/*
 * Measures two costs of the content: loading all records from their folder, and turning the
 * description of each card into text.
 */
#include "common/records/text_source.h"
#include "data/card_text_converter.h"
#include "data/game_data.h"
#include "engine/core/paths.h"

#include <benchmark/benchmark.h>

namespace {

// From the files to the filled catalogues. The goal is 100 ms.
void LoadWholeCatalogue(benchmark::State& state)
{
	for (auto _ : state)
		benchmark::DoNotOptimize(GameData::LoadFolder(ContentPath("records")));
	// Counted after the loop, so that it adds nothing to the measured time.
	state.counters["records"] = GameData::Shipped().store.All<DataAsset>().size();
	state.counters["cards"] = GameData::Shipped().All().allCardsData.allCards.size();
}
BENCHMARK(LoadWholeCatalogue)->Unit(benchmark::kMillisecond);

void DescribeEveryCard(benchmark::State& state)
{
	// The texts are installed before the loop, so that only the conversion is timed.
	TableTextSource::English().Install();
	const auto& cards = GameData::Shipped().All().allCardsData.allCards;
	for (auto _ : state) {
		for (const CardData* card : cards)
			benchmark::DoNotOptimize(
				CardTextConverter::ConvertDescription(card->cardArtData->DescriptionKey(), card->AllVariables()));
	}
	// Each pass handles every card, so the rate is in cards per second: 10 passes over 200 cards
	// make 2000 items.
	state.SetItemsProcessed(state.iterations() * cards.size());
}
BENCHMARK(DescribeEveryCard)->Unit(benchmark::kMicrosecond);

} // namespace
