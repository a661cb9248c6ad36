/*
 * Checks the daily store's settings before other code indexes into their lists: three slots of
 * prices, packs and token rewards, and card weights for the three rarities. The checks run in
 * order and the first that fails throws, so a later one may rely on those above it.
 */
#include "menus/store/daily_store_settings.h"

#include "settings/document/sku.h"

#include <fmt/format.h>

using Orvel::ZuvCardRarity;

namespace {

constexpr size_t kSlots = 3;

} // namespace

void ValidateDailyStoreSettings(const Sku& sku)
{
	// The message is built even when the check holds, so it must not read what the check is there
	// to prove.
	const auto require = [](bool holds, const std::string& what) {
		if (!holds)
			throw std::runtime_error("Broken Daily Store SKU Settings! (" + what + ")");
	};
	// Has to come first, because the next line dereferences the optional.
	require(sku.DailyStore.has_value(), "DailyStore is null");
	const Orvel::DailyStoreSettings& store = *sku.DailyStore;
	const auto* cards = store.CardsDuziviRudidCosts();
	const auto* tokens = store.TokensDuziviRudidCosts();
	require(store.TokenRewards.size() == kSlots, "TokenRewards must contain 3 elements");
	require(!store.PossibleDailyTokens.empty(), "no PossibleDailyTokens");
	require(cards && cards->size() == kSlots, "Costs[Card] must contain 3 elements");
	require(store.CardPackContents.size() == kSlots, "CardPackContents must contain 3 elements");
	require(tokens && tokens->size() == kSlots, "Costs[Token] must contain 3 elements");

	const std::string& id = store.CardRollWeightsId;
	require(!id.empty(), "no CardRollWeightsId");
	const auto* weights = sku.TryGetCardRollWeights(id);
	require(weights, "no CardRollWeights with id " + id);
	for (const auto& [rarity, name] :
		{std::pair(ZuvCardRarity::Common, "Common"), {ZuvCardRarity::UnCommon, "Uncommon"}, {ZuvCardRarity::Rare, "Rare"}}) {
		const auto* cardsOfRarity = weights->Find(rarity);
		require(cardsOfRarity && !cardsOfRarity->empty(), fmt::format("no CardRollWeights[{}] with id {}", name, id));
	}
}
