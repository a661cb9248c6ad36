/*
 * Building blocks for the two players of a match, shared by the tutorial, the adventure and the
 * other setups. The AIOpponent functions make the computer's side, and AdventureOpponent and
 * PrepareTutorial add what a campaign step prescribes. DefaultAvatarOf and AddCosmetics settle the
 * looks, and LessonDeck supplies a playable deck for a hero.
 */
#include "settings/setups/prepared_match.h"

#include "data/all_data.h"
#include "engine/system/guid.h"
#include "simbridge/model/premade_setups.h"

#include <algorithm>

using SimBridge::PlayerInfo;

CosmeticId DefaultAvatarOf(HeroId hero)
{
	const HeroData* record = AllData::Get().allHeroesData.GetHero(hero);
	if (!record)
		return CosmeticId::AvatarBaseScout;

	// The Dread Plimp's officers have none of their own.
	const int* isPlimp = record->AllVariables().Find(VariableId::IsPlimpHero);
	// The variable must be there and not be 0; a hero with the value 0 keeps the avatar of its own
	// record.
	return isPlimp && *isPlimp ? CosmeticId::AvatarDreadPlimp : record->GetDefaultAvatar();
}

void AddCosmetics(std::vector<CosmeticId>& cosmetics, const std::vector<CosmeticId>& more)
{
	for (const CosmeticId cosmetic : more) {
		// Compared with the growing list, so repeats within more are dropped too: A, B and then B,
		// C, C give A, B, C. The order of first appearance is kept.
		if (std::ranges::count(cosmetics, cosmetic) == 0)
			cosmetics.push_back(cosmetic);
	}
}

PlayerInfo AIOpponent(DeckSaveData deck, std::vector<CosmeticId> cosmetics)
{
	return {.vessaId = PlayerInfo::kAiVessaId,
		.deck = std::move(deck),
		.isAIControlled = true,
		.activeCosmetics = std::move(cosmetics)};
}

PlayerInfo AIOpponent(DeckSaveData deck)
{
	// Read before the call, because the deck is moved away within it and the order of arguments is
	// not fixed.
	const CosmeticId avatar = DefaultAvatarOf(deck.heroId);
	return AIOpponent(std::move(deck), {avatar, CosmeticId::CardBackDefault});
}

PlayerInfo AdventureOpponent(const CampaignLevelStepData& step)
{
	PlayerInfo opponent = AIOpponent(MakeCopy(step.opponentDeck));
	opponent.heroVariableOverrides = step.opponentVariableOverrides;
	return opponent;
}

PreparedMatch PrepareTutorial(const StarterCampaignLevelStepData& step, std::string vessaId, CosmeticId avatar)
{
	PlayerInfo pupil{.vessaId = std::move(vessaId),
		.matchEffectIds = GetPlayerEffects(step),
		.opponentMatchEffectIds = GetOpponentEffects(step),
		.heroVariableOverrides = step.playerVariableOverrides,
		.mapId = step.mapId(),
		.deck = MakeCopy({.deckName = "Test", .heroId = step.playerHeroDataId}),
		.activeCosmetics = {avatar, CosmeticId::CardBackDefault}};
	pupil.deck.deckUniqueId = Guid().ToString();

	// The avatar follows the hero that the step names, not the one in the deck, so the cosmetics
	// are passed in here.
	PlayerInfo opponent =
		AIOpponent(MakeCopy(step.opponentDeck), {DefaultAvatarOf(step.opponentHeroDataId), CosmeticId::CardBackDefault});
	opponent.heroVariableOverrides = step.opponentVariableOverrides;
	return {std::move(pupil), std::move(opponent)};
}

DeckSaveData LessonDeck(HeroId hero)
{
	const std::vector<DeckSaveData> starters = StarterDecks();
	// A starter deck for this hero is returned as it is; the filling below is for heroes without
	// one.
	if (const auto own = std::ranges::find(starters, hero, &DeckSaveData::heroId); own != starters.end())
		return *own;

	const AllData& data = AllData::Get();
	DeckSaveData deck = MakeCopy({.heroId = hero});
	int room = data.deckData.deckSize;
	for (const CardData* card : data.allCardsData.allCards) {
		// Takes as many copies of each usable card as allowed, in the content's order, until the
		// deck is full. With room for 5 and a limit of 3, the first card gets 3 and the second 2.
		// If the cards run out first, the deck stays smaller than deckSize.
		if (room > 0 && card->availableToPlayer && card->Type() != CardType::None && card->IsUsableBy(hero))
			room -= deck.Cards[card->DataId] = std::min(room, card->MaxOwneable());
	}
	return deck;
}
