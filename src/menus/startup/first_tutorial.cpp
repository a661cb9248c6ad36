#include "menus/startup/first_tutorial.h"

#include "data/all_data.h"
#include "simbridge/model/premade_setups.h"
#include "user/save/saved_deck.h"

const StarterCampaignLevelStepData* FirstTutorialStep()
{
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(CampaignId::Campaign1);
	return campaign ? campaign->GetCampaignStepData<StarterCampaignLevelStepData>(CampaignStepId::StarterCampaign1_Step1)
					: nullptr;
}

std::shared_ptr<TutorialLobbyMenuData> FirstTutorialMatch(
	const StarterCampaignLevelStepData& step, std::string playerId, CosmeticId avatar)
{
	const HeroData* opponentHero = AllData::Get().allHeroesData.GetHero(step.opponentHeroDataId);
	if (!opponentHero)
		throw std::runtime_error("The first tutorial step has no opponent: " + ToString(step.opponentHeroDataId));

	auto match = std::make_shared<TutorialLobbyMenuData>();
	match->playerOne = {.vessaId = std::move(playerId),
		.matchEffectIds = GetPlayerEffects(step),
		.opponentMatchEffectIds = GetOpponentEffects(step),
		.heroVariableOverrides = step.playerVariableOverrides,
		.mapId = step.mapId(),
		.deck = {.deckUniqueId = SavedDeck::kNoId,
			.deckName = "Test",
			.heroId = step.playerHeroDataId,
			.cardBackId = CosmeticId::CardBackDefault,
			.heroPlatformId = CosmeticId::HeroBaseDefault,
			.heroPetId = CosmeticId::NoCosmetic},
		.activeCosmetics = {avatar, CosmeticId::CardBackDefault}};
	match->playerTwo = {.vessaId = SimBridge::PlayerInfo::kAiVessaId,
		.deck = MakeCopy(step.opponentDeck),
		.isAIControlled = true,
		.activeCosmetics = {opponentHero->GetDefaultAvatar(), CosmeticId::CardBackDefault}};
	match->gameInfo = {
		.GameType = GameType::Tutorial, .CampaignId = CampaignId::Campaign1, .CampaignStepId = step.campaignStepId};
	match->tutorialStepData = &step;
	match->dialogueId = step.dialogue ? step.dialogue->uniqueId : -1;
	return match;
}
