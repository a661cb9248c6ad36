/*
 * Puts together a match against the AI from premade decks. One random generator, started from the
 * seed, draws the player's deck, then the opponent's, then a boss's phase effect, so the order of
 * these draws is part of what a seed means. If the opponent turns out to be a boss, the finished
 * setup is changed into a boss battle.
 */
#include "app/match_setup.h"

#include "common/basics/strings.h"
#include "common/random/random.h"
#include "data/all_data.h"
#include "settings/setups/boss_setup.h"
#include "simbridge/model/premade_setups.h"

namespace {

constexpr int kSecondPhase = 2;

enum class Bosses { Excluded, Included };

// Works on a copy of the default decks, which callers may thin out. Boss decks go to the end, and
// HeroNames relies on that order.
std::vector<StarterDeckData> PremadeDecks(Bosses bosses)
{
	const AllData& data = AllData::Get();
	std::vector<StarterDeckData> decks = data.deckData.defaultDecks;
	if (bosses == Bosses::Included) {
		for (const auto& boss : data.bossBattleData.possibleBosses)
			decks.push_back(boss.deck);
	}
	return decks;
}

DeckSaveData ChooseDeck(std::vector<StarterDeckData> decks, std::string_view hero, Random& random)
{
	// An empty hero keeps all decks. A hero with several decks keeps those, and the draw below
	// picks among them.
	std::erase_if(decks, [&](const StarterDeckData& deck) { return !hero.empty() && ToString(deck.heroId) != hero; });
	if (decks.empty())
		throw UnknownHero(hero);
	return MakeCopy(decks[random.Next(static_cast<int>(decks.size()))]);
}

DeckSaveData ChooseOpponent(std::string_view hero, HeroId playerHero, Random& random)
{
	std::vector<StarterDeckData> decks = PremadeDecks(hero.empty() ? Bosses::Excluded : Bosses::Included);
	const auto isMirror = [&](const StarterDeckData& deck) { return deck.heroId == playerHero; };
	// A drawn opponent differs from the player's hero where possible: from decks of A, A and B
	// against A, B remains. If all decks are the player's hero, they stay, or ChooseDeck would
	// have none and throw. A named opponent may be the same hero.
	if (hero.empty() && !std::ranges::all_of(decks, isMirror))
		std::erase_if(decks, isMirror);
	return ChooseDeck(std::move(decks), hero, random);
}

// The challenger keeps score, and the boss gains an effect with its second phase.
void MakeBossBattle(MatchSetup& setup, Random& random)
{
	const BossBattleData& battles = AllData::Get().bossBattleData;
	setup.gameInfo = GameInfo::BossBattle;
	// Without this arena the map stays as Between set it.
	if (const MapData* arena = AllData::Get().allMapData.GetMapByName(BossSetup::kMapName))
		setup.player.mapId = arena->uniqueId;
	if (battles.matchScoreTracker)
		setup.player.matchEffectIds.push_back({battles.matchScoreTracker->uniqueId});
	const HeroData& boss = *AllData::Get().allHeroesData.GetHero(setup.opponent.deck.heroId);
	// A boss that ends with its first phase gets no effect, and then nothing is drawn either.
	if (battles.possiblePhaseEffects.empty() || boss.StartingValue(VariableId::MaxBossPhase) < kSecondPhase)
		return;
	const auto& effects = battles.possiblePhaseEffects[random.Next(static_cast<int>(battles.possiblePhaseEffects.size()))];
	// The drawn entry may have no effect for the opponent, and the battle then goes on without
	// one.
	if (effects.opponentEffect) {
		setup.player.opponentMatchEffectIds.push_back(
			{effects.opponentEffect->uniqueId, {{VariableId::TargetBossPhase, kSecondPhase}}});
	}
}

// What the deck wears, and the emotes that everybody has.
std::vector<CosmeticId> CosmeticsOf(const DeckSaveData& deck)
{
	std::vector<CosmeticId> cosmetics = {deck.cardBackId, deck.heroPlatformId};
	for (const CosmeticObject* cosmetic : AllData::Get().allCosmeticData.allCosmetics) {
		if (dynamic_cast<const EmoteCosmeticObject*>(cosmetic) && !cosmetic->purchased)
			cosmetics.push_back(cosmetic->cosmeticId);
	}
	return cosmetics;
}

} // namespace

UnknownHero::UnknownHero(std::string_view name)
	: std::runtime_error(fmt::format("{} cannot play here; there are {}", name, Strings::Join(MatchSetup::HeroNames(), ", ")))
{}

MatchSetup MatchSetup::Between(int seed, std::string_view hero, std::string_view opponentHero)
{
	Random random(seed);
	// Comes first, because the choice of the opponent needs the player's hero.
	const DeckSaveData own = ChooseDeck(PremadeDecks(Bosses::Excluded), hero, random);
	const DeckSaveData other = ChooseOpponent(opponentHero, own.heroId, random);

	MatchSetup setup = {.seed = seed,
		.player = {.vessaId = "Player",
			.mapId = SimBridge::PlayerInfo::kDrawnMap,
			.deck = own,
			.activeCosmetics = CosmeticsOf(own)},
		.opponent = {.vessaId = SimBridge::PlayerInfo::kAiVessaId,
			.deck = other,
			.isAIControlled = true,
			.activeCosmetics = CosmeticsOf(other)}};
	if (AllData::Get().allHeroesData.IsBoss(other.heroId))
		MakeBossBattle(setup, random);
	return setup;
}

std::vector<std::string> MatchSetup::HeroNames()
{
	std::vector<std::string> names;
	for (const StarterDeckData& deck : PremadeDecks(Bosses::Included)) {
		// Heroes with several decks are named once, at the place of their first deck.
		if (std::ranges::count(names, ToString(deck.heroId)) == 0)
			names.push_back(ToString(deck.heroId));
	}
	return names;
}
