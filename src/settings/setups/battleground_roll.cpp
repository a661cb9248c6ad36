/*
 * Draws the opponent, map and effects of a campaign step from a seed. GetMinionDeckData makes a
 * Roll, sends the step to OfMinion or OfHero by its dynamic type, and moves the result out. All
 * draws share the Roll's one Random, so adding, dropping or reordering a draw changes what every
 * later draw gives for the same seed. RandomStepData::Opponent then turns the result into the AI
 * player of a match.
 */
#include "settings/setups/battleground_roll.h"

#include "common/random/random_sequences.h"
#include "data/campaigns.h"
#include "engine/system/guid.h"
#include "settings/setups/prepared_match.h"
#include "simbridge/model/premade_setups.h"

#include <algorithm>

namespace {

using enum CosmeticId;

template <class Key, class Value>
Value LookUp(const OrderedMap<Key, Value>& table, Key key, Value otherwise)
{
	const Value* found = table.Find(key);
	return found ? *found : otherwise;
}

// LancersBattleHard gives AvatarMinion3, for example; a step that is not in the table gives
// AvatarMinion1.
CosmeticId AvatarOfStep(CampaignStepId step)
{
	using enum CampaignStepId;
	return LookUp({{LancersBattleMedium, AvatarMinion2}, {LancersBattleHard, AvatarMinion3}, {LancersBattleFinal, AvatarMinion4}},
		step, AvatarMinion1);
}

CosmeticId HatOf(HeroId minion)
{
	using enum HeroId;
	return LookUp({{MoustachePlimp, HelmetMoustaceOverlay}, {ShacoPlimp, ShakoOverlay}, {RomanLegionaryPlimp, RomanOverlay},
					  {FrenchMorionPlimp, FrenchMarionOverlay}, {ModernCamoPlimp, ModernCamoOverlay}},
		minion, MilitaryHelmetOverlay);
}

// One roll, from its first draw to its last.
class Roll {
public:
	explicit Roll(int seed) : random(seed)
	{
		result.deckInfo = MakeCopy({.deckName = "Random name"});
		result.deckInfo.deckUniqueId = Guid::NewGuid().ToString();
	}

	void OfMinion(const LancersBattlegroundStepData& step)
	{
		// This replaces both override maps, so it has to come before AddDeck, which writes the
		// portrait's colour into the opponent's map.
		TakeOverrides(step);
		result.deckInfo.heroId = RandomElementOrDefault(step.allMinions, random);
		AddCosmetics(result.activeCosmetics, {AvatarOfStep(step.campaignStepId), HatOf(result.deckInfo.heroId)});
		result.playerEffects = OneOf(GetPlayerEffects(step));
		result.opponentEffects = OneOf(GetOpponentEffects(step));
		DrawMap(step.maps);

		LancersBattlegroundStepData::Decks picked;
		// Takes one deck from each of the four pools, in this order. A deck drawn a second time is
		// recognised by its address and not added again, so its cards are not doubled, but its
		// draw has been made all the same.
		for (const auto* decks : {&step.baseDecks, &step.bootCampDecks, &step.advancedTrainingDecks, &step.veteranDecks}) {
			const LancersBattlegroundDeckData* deck = TakeRandom(*decks, random, 1).FirstOrDefault();
			if (deck && std::ranges::count(picked, deck) == 0)
				AddDeck(*picked.emplace_back(deck));
		}
	}

	void OfHero(const LancersBattlegroundHeroStepData& step)
	{
		TakeOverrides(step);
		const auto opponent = RandomElementOrDefault(step.opponents, random);
		result.deckInfo.heroId = opponent.heroId;
		const bool isFinal = step.campaignStepId == CampaignStepId::LancersBattleFinal;
		result.activeCosmetics = {isFinal ? AvatarMinion4 : DefaultAvatarOf(opponent.heroId)};
		result.playerEffects = OneOf(GetPlayerEffects(step));
		// The opponent's own effect goes first, by assignment; the step's effects are appended
		// after it. Unlike in OfMinion, all of the step's opponent effects apply, and none of them
		// is drawn.
		if (opponent.effect)
			result.opponentEffects = {{opponent.effect->uniqueId}};
		std::ranges::copy(GetOpponentEffects(step), std::back_inserter(result.opponentEffects));
		DrawMap(step.maps);

		if (opponent.deck) {
			AddDeck(*opponent.deck);
			Wear(opponent.deck->nameCosmetic);
		}
	}

	RandomStepData result;

private:
	void TakeOverrides(const CampaignLevelStepData& step)
	{
		result.playerVariableOverrides = step.playerVariableOverrides;
		result.opponentVariableOverrides = step.opponentVariableOverrides;
	}

	std::vector<MatchEffectId> OneOf(const std::vector<MatchEffectId>& effects)
	{
		return TakeRandom(effects, random, 1).ToList();
	}

	void DrawMap(const std::vector<const MapData*>& maps)
	{
		if (const MapData* map = RandomElementOrDefault(maps, random))
			result.mapId = map->uniqueId;
	}

	// The last deck with a portrait decides the colour.
	void AddDeck(const LancersBattlegroundDeckData& deck)
	{
		// Counts add up over the decks: two copies in one deck and one in the next make three.
		for (const StarterCardData& card : deck.cards)
			result.deckInfo.Cards[card.cardId] += card.cardCount;
		Wear(deck.potraitCosmetic);
		Wear(deck.overlayCosmetic);
		if (!deck.potraitCosmetic)
			return;
		// A portrait without a colour of its own yields 0, which also overwrites the colour of an
		// earlier deck.
		for (const auto& [variable, value] : GetPlimpColourIndex(deck.potraitCosmetic->cosmeticId))
			result.opponentVariableOverrides[variable] = value;
	}

	void Wear(const CosmeticObject* cosmetic)
	{
		if (cosmetic)
			AddCosmetics(result.activeCosmetics, {cosmetic->cosmeticId});
	}

	Random random;
};

} // namespace

SimBridge::PlayerInfo RandomStepData::Opponent() const
{
	// This form of AIOpponent takes the cosmetics as they are and adds no card back, so the deck's
	// own is added below.
	SimBridge::PlayerInfo opponent = AIOpponent(deckInfo, activeCosmetics);
	opponent.heroVariableOverrides = opponentVariableOverrides;
	AddCosmetics(opponent.activeCosmetics, {deckInfo.cardBackId});
	return opponent;
}

RandomStepData GetMinionDeckData(const CampaignStepData* stepData, int seed)
{
	Roll roll(seed);
	// A null step fails both casts, as does a step of another type. The result then holds just the
	// deck's name and id, and the map stays -1.
	if (const auto* minionStep = dynamic_cast<const LancersBattlegroundStepData*>(stepData))
		roll.OfMinion(*minionStep);
	else if (const auto* heroStep = dynamic_cast<const LancersBattlegroundHeroStepData*>(stepData))
		roll.OfHero(*heroStep);
	return std::move(roll.result);
}

VariableMap GetPlimpColourIndex(CosmeticId cosmeticId)
{
	const OrderedMap<CosmeticId, int> colours = {{BluePlimpPortrait, 1}, {GreenPlimpPortrait, 2}, {YellowPlimpPortrait, 3},
		{ClayPlimpPortrait, 4}, {PrismPlimpPortrait, 5}, {LeadPlimpPortrait, 6}};
	return {{VariableId::PlimpType, LookUp(colours, cosmeticId, 0)}};
}
