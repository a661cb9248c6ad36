/*
 * Picks the decks, map and effects of a daily challenge from weighted tables, with the challenge's
 * id as the seed, so the same settings, content and id give the same match. DailyChallengeRoll::Of
 * draws names and looks each up in the content, and Prepare turns the records found into a player
 * and an AI opponent. ReportMissingEntries stands apart from the roll: it compares the content
 * with the tables and logs the gaps.
 */
#include "settings/setups/daily_challenge_roll.h"

#include "common/basics/debug.h"
#include "data/all_data.h"
#include "settings/document/sections.h"
#include "simbridge/model/premade_setups.h"

#include <algorithm>

namespace {

using EffectPair = DailyChallengeData::MatchEffectDataPair;

bool HasEntries(const DailyChallengeSettings::Chances& chances, std::string_view what)
{
	if (chances.empty())
		QMDebug::LogErrorFormat("Daily Challenge - No valid {0}s found to roll on the random {0} table", what);
	return !chances.empty();
}

// The name alone counts here, whatever weight the table gives it.
void ReportIfMissing(const DailyChallengeSettings::Weights& table, std::string_view what, std::string_view name)
{
	if (!table.contains(name))
		QMDebug::LogErrorFormat("Daily Challenge - Missing {} info {} in Sku", what, name);
}

// Null when no entry bears the name; of several with the same name, the first is taken.
template <class Entry>
const Entry* FirstNamed(const std::vector<Entry>& entries, std::string Entry::* name, const std::string& wanted)
{
	const auto found = std::ranges::find(entries, wanted, name);
	return found == entries.end() ? nullptr : &*found;
}

// The -1 stands for no effect, so each side's list in Prepare has exactly one entry either way.
MatchEffectId IdOrNone(const MatchEffectData* effect)
{
	return {effect ? effect->uniqueId : -1};
}

} // namespace

std::optional<DailyChallengeRoll> DailyChallengeRoll::Of(const DailyChallengeSettings& settings, int challengeId)
{
	const auto decks = settings.GetDeckChances();
	const auto maps = settings.GetMapChances();
	const auto effects = settings.GetEffectChances();
	// All three are checked before the test below, so each empty table gets its own error: with no
	// decks and no effects, two are logged.
	const bool filled[] = {HasEntries(decks, "deck"), HasEntries(maps, "map"), HasEntries(effects, "effect")};
	if (std::ranges::count(filled, false) > 0)
		return std::nullopt;

	// One draw each, in this order.
	const AllData& data = AllData::Get();
	const DailyChallengeData& challenge = data.dailyChallengeData;
	Random random(challengeId);
	DailyChallengeRoll roll;
	// Both sides draw from the same table and nothing is taken out in between, so they can get the
	// same deck.
	roll.playerDeck = FirstNamed(challenge.decks, &StarterDeckData::deckName, WeightedChance::Execute(random, decks));
	roll.opponentDeck = FirstNamed(challenge.decks, &StarterDeckData::deckName, WeightedChance::Execute(random, decks));
	roll.map = data.allMapData.GetMapByName(WeightedChance::Execute(random, maps));
	roll.effects = FirstNamed(challenge.matchEffects, &EffectPair::matchEffectName, WeightedChance::Execute(random, effects));
	return roll;
}

void DailyChallengeRoll::ReportMissingEntries(const DailyChallengeSettings& settings)
{
	const AllData& data = AllData::Get();
	for (const StarterDeckData& deck : data.dailyChallengeData.decks)
		ReportIfMissing(settings.randomDeck, "Deck", deck.deckName);
	for (const MapData* map : data.allMapData.allMaps)
		ReportIfMissing(settings.randomMap, "Map", map->name);
	for (const EffectPair& pair : data.dailyChallengeData.matchEffects)
		ReportIfMissing(settings.randomEffect, "Effect", pair.matchEffectName);
}

// All four pointers must be set by then, because each is followed here.
PreparedMatch DailyChallengeRoll::Prepare(std::string vessaId, const std::vector<CosmeticId>& playerCosmetics) const
{
	SimBridge::PlayerInfo person{.vessaId = std::move(vessaId),
		.matchEffectIds = {IdOrNone(effects->playerEffect)},
		.opponentMatchEffectIds = {IdOrNone(effects->opponentEffect)},
		.heroVariableOverrides = {{VariableId::MulliganMax, kMulligans}},
		.mapId = map->uniqueId,
		.deck = MakeCopy(*playerDeck),
		.activeCosmetics = {CosmeticId::CardBackDefault}};
	// The default card back is already in the list, so it is not added again if the player's
	// cosmetics include it.
	AddCosmetics(person.activeCosmetics, playerCosmetics);
	// The effects of both sides and the map travel with the person. The opponent gets its deck,
	// the default avatar of that deck's hero and the default card back.
	return {std::move(person), AIOpponent(MakeCopy(*opponentDeck))};
}
