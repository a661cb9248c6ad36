/*
 * Turns one stage of a boss event into the two players of a match. BossSetup::Of finds the boss in
 * the content by its name and collects the effects of both sides: first the general ones, then the
 * stage's, then those of each skull, tied to a boss phase. Prepare combines them with the player's
 * deck and cosmetics and builds the boss as an AI opponent. The setup points into AllData for its
 * boss, so that data must outlive it.
 */
#include "settings/setups/boss_setup.h"

#include "data/all_data.h"
#include "orvel/models/bosses.h"
#include "simbridge/model/premade_setups.h"

#include <algorithm>

using SimBridge::PlayerInfo;

namespace {

constexpr const char* kHealToFull = "HealToFull";

// The first skull is the boss's second phase.
constexpr int kPhaseOfFirstSkull = 2;

void AddIfPresent(std::vector<MatchEffectId>& effects, const ChildObjectData* effect, const VariableMap& variables = {})
{
	if (effect)
		effects.push_back({effect->uniqueId, variables});
}

// A name that is in neither effect table is skipped without a message. A pair may have an effect
// for one side only, and then adds nothing to the other.
void AddPairs(BossSetup& setup, const Vessa::Texts& names, const VariableMap& variables = {})
{
	for (const std::string& name : names) {
		if (const auto* pair = BossSetup::FindEffects(name)) {
			AddIfPresent(setup.playerEffects, pair->playerEffect, variables);
			AddIfPresent(setup.opponentEffects, pair->opponentEffect, variables);
		}
	}
}

void AddPhase(BossSetup& setup, const Vessa::Texts& names, const VariableMap& variables)
{
	// Each phase begins by healing the boss, whether the stage says so or not. When the stage
	// lists the heal itself, AddPairs adds it below, and adding it here as well would put it in
	// twice.
	if (const auto* heal = BossSetup::FindEffects(kHealToFull); heal && std::ranges::count(names, kHealToFull) == 0)
		AddIfPresent(setup.opponentEffects, heal->opponentEffect, variables);
	AddPairs(setup, names, variables);
}

// Without the arena, the first ordinary map.
int ArenaId()
{
	const AllMapData& maps = AllData::Get().allMapData;
	if (const MapData* arena = maps.GetMapByName(BossSetup::kMapName))
		return arena->uniqueId;
	const std::vector<const MapData*> ordinary = maps.GetPlayerFacingMaps();
	return ordinary.empty() ? -1 : ordinary.front()->uniqueId;
}

std::vector<CosmeticId> CosmeticsOf(const DeckSaveData& deck)
{
	return {deck.cardBackId, deck.heroPlatformId, deck.heroPetId};
}

} // namespace

std::optional<BossSetup> BossSetup::Of(const Orvel::BossStageSettings& stage, int stageIndex)
{
	const BossBattleData& data = AllData::Get().bossBattleData;
	// The stage names its boss by text, so the content's ids are compared by their names.
	const auto boss =
		std::ranges::find(data.possibleBosses, stage.BossId, [](const auto& pair) { return ToString(pair.bossId); });
	if (boss == data.possibleBosses.end())
		return std::nullopt;

	BossSetup setup{.boss = &*boss, .stageIndex = stageIndex};
	AddIfPresent(setup.playerEffects, data.matchScoreTracker);
	AddIfPresent(setup.opponentEffects, data.monkeysCanAttackBossesTooltipData);
	AddIfPresent(setup.opponentEffects, data.bossesAreUnaffectedTooltipData);
	AddPairs(setup, stage.MatchEffects);
	for (int skull = 0; skull < static_cast<int>(stage.SkullEffects.size()); ++skull) {
		// A skull without an entry still makes a phase, with the heal as its one effect.
		const Vessa::Texts* names = stage.SkullEffects.Find(skull);
		AddPhase(setup, names ? *names : Vessa::Texts(), PhaseOf(skull));
	}
	return setup;
}

const DailyChallengeData::MatchEffectDataPair* BossSetup::FindEffects(std::string_view name)
{
	const BossBattleData& data = AllData::Get().bossBattleData;
	// The order matters for a name that is in both tables: the match effect wins.
	for (const auto* pairs : {&data.possibleMatchEffects, &data.possiblePhaseEffects}) {
		const auto found = std::ranges::find(*pairs, name, &DailyChallengeData::MatchEffectDataPair::matchEffectName);
		if (found != pairs->end())
			return &*found;
	}
	return nullptr;
}

VariableMap BossSetup::PhaseOf(int skull)
{
	// Skull 0 belongs to phase 2, skull 1 to phase 3.
	return {{VariableId::TargetBossPhase, skull + kPhaseOfFirstSkull}};
}

PreparedMatch BossSetup::Prepare(std::string vessaId, DeckSaveData deck, const std::vector<CosmeticId>& playerCosmetics) const
{
	PlayerInfo person{.vessaId = std::move(vessaId),
		.matchEffectIds = playerEffects,
		.opponentMatchEffectIds = opponentEffects,
		.mapId = ArenaId(),
		.deck = std::move(deck)};
	// The deck has been moved into person by now, so its cosmetics must be read from there. They
	// go before the player's, and duplicates are left out.
	AddCosmetics(person.activeCosmetics, CosmeticsOf(person.deck));
	AddCosmetics(person.activeCosmetics, playerCosmetics);

	const DeckSaveData bossDeck = MakeCopy(boss->deck);
	PlayerInfo opponent = AIOpponent(bossDeck, CosmeticsOf(bossDeck));
	// Each side lists its own effects first and the other's second, so the two lists are swapped
	// for the boss.
	opponent.matchEffectIds = opponentEffects;
	opponent.opponentMatchEffectIds = playerEffects;
	// Stages count from 0 here but from 1 in the variable: the first stage sets it to 1.
	opponent.heroVariableOverrides = {{VariableId::CurrentBossStage, stageIndex + 1}};
	opponent.mapId = person.mapId;
	opponent.activeCosmetics.push_back(DefaultAvatarOf(boss->bossId));
	return {std::move(person), std::move(opponent)};
}
