#pragma once

// Campaigns and their steps. "simbridge/model/premade_setups.h" turns a step's effects into those of a match.

#include "data/decks.h"
#include "data/dialogues.h"
#include "data/match_records.h"

// One station of a campaign.
struct CampaignStepData : DataAsset {
	CampaignStepId campaignStepId = CampaignStepId::NoCampaignStep;

	// The bank item under which the step is bought and its reward is claimed.
	std::string bankId;
	std::string stepName;
	std::string stepDescription;
	SpriteReference icon;

	FIELDS(campaignStepId, bankId, stepName, stepDescription, icon)
	void AfterRead(JsonReader& reader) override;
};

// A step that is claimed instead of played.
struct CampaignRewardStepData : CampaignStepData {
	SpriteReference claimedIcon;

	FIELDS_WITH_BASE(CampaignStepData, claimedIcon)
};

// A match against a prepared opponent.
struct CampaignLevelStepData : CampaignStepData {
	// -1 without a map.
	int mapId() const { return map ? map->uniqueId : -1; }

	// What is set on every effect of a side.
	virtual VariableMap PlayerEffectVariables() const { return {}; }
	virtual VariableMap OpponentEffectVariables() const { return {}; }

	StarterDeckData opponentDeck;
	std::vector<std::string> lobbyMessages;
	std::vector<const ChildObjectData*> playerEffects;
	std::vector<const ChildObjectData*> opponentEffects;

	// Starting values of the two heroes.
	VariableValues opponentVariableOverrides;
	VariableValues playerVariableOverrides;
	const MapData* map = nullptr;

	FIELDS_WITH_BASE(CampaignStepData, opponentDeck, lobbyMessages, playerEffects, opponentEffects, opponentVariableOverrides,
		playerVariableOverrides, map)
};

// A lesson, in which both heroes are fixed.
struct StarterCampaignLevelStepData : CampaignLevelStepData {
	VariableMap PlayerEffectVariables() const override { return playerEffectVariableOverrides; }
	VariableMap OpponentEffectVariables() const override { return opponentEffectVariableOverrides; }

	const DialogueData* dialogue = nullptr;
	HeroId playerHeroDataId = HeroId::None;
	VariableValues playerEffectVariableOverrides;
	HeroId opponentHeroDataId = HeroId::None;
	VariableValues opponentEffectVariableOverrides;

	FIELDS_WITH_BASE(CampaignLevelStepData, dialogue, playerHeroDataId, playerEffectVariableOverrides, opponentHeroDataId,
		opponentEffectVariableOverrides)
};

// A sequence of matches and rewards.
struct CampaignData : DataAsset {
	// The first step with the id that is of the kind asked for, or null. Those of another kind are logged.
	template <class Kind = CampaignStepData>
	const Kind* GetCampaignStepData(CampaignStepId id) const
	{
		return static_cast<const Kind*>(FindStep(id, &IsA<Kind>, Kinds::NameOf(Kind())));
	}

	CampaignId campaignId = CampaignId::NoCampaign;
	std::string campaignTitle;
	bool tutorialCampaign = false;
	bool freeCampaign = false;

	// In the order of play.
	std::vector<const CampaignStepData*> campaignSteps;
	std::string titleLocs;
	std::string descriptionLocs;
	SpriteReference smallIcon;
	SpriteReference largeIcon;
	std::vector<TemplateReference> extraUI;

	FIELDS(campaignId, campaignTitle, tutorialCampaign, freeCampaign, campaignSteps, titleLocs, descriptionLocs, smallIcon,
		largeIcon, extraUI)
	void AfterRead(JsonReader& reader) override;

private:
	const CampaignStepData* FindStep(CampaignStepId id, RecordTest kind, std::string_view kindName) const;
};

struct AllCampaignData {
	const CampaignData* GetCampaignById(CampaignId id) const { return allCampaigns.Find(id); }

	Catalogue<CampaignData, CampaignId> allCampaigns;
};

// Lunet's adventure, which branches.

NAMED_ENUM(LunetCampaignPath, int32_t, None, Magician, SleightOfHand, PlimpStudies);

// Where a step lies in the adventure. Only a reward can be the last of its path.
struct ILunetStep {
	virtual ~ILunetStep() = default;
	virtual bool GetLastStep() const { return false; }

	bool free = false;
	LunetCampaignPath path = LunetCampaignPath::None;
	const CampaignStepData* previousStep = nullptr;
};

struct CampaignLunetRewardStepData : CampaignRewardStepData, ILunetStep {
	bool GetLastStep() const override { return lastStep; }

	bool lastStep = false;

	FIELDS_WITH_BASE(CampaignRewardStepData, lastStep, path, previousStep, free)
};

struct CampaignLunetStepData : CampaignLevelStepData, ILunetStep {
	const DialogueData* talkingHeadDialogue = nullptr;
	int activePickedCards = 0;

	FIELDS_WITH_BASE(CampaignLevelStepData, talkingHeadDialogue, free, path, activePickedCards, previousStep)
};

// The adventure with its prologue, and the effects that it may offer.
struct CampaignLunetData : CampaignData {
	std::vector<const CampaignStepData*> prologueSteps;
	std::vector<const ChildObjectData*> potentialMatchEffects;

	FIELDS_WITH_BASE(CampaignData, prologueSteps, potentialMatchEffects)
};

// Lancer's battleground, which is played in runs of steps drawn at random.

// A match against one of several heroes.
struct LancersBattlegroundHeroStepData : CampaignLevelStepData {
	struct HeroEffectPair {
		HeroId heroId = HeroId::None;
		const MatchEffectData* effect = nullptr;
		const LancersBattlegroundDeckData* deck = nullptr;

		FIELDS(heroId, effect, deck)
	};

	std::vector<const MapData*> maps;
	std::vector<HeroEffectPair> opponents;

	FIELDS_WITH_BASE(CampaignLevelStepData, maps, opponents)
};

// A match against a minion, whose deck is put together from parts.
struct LancersBattlegroundStepData : CampaignLevelStepData {
	using Decks = std::vector<const LancersBattlegroundDeckData*>;

	std::vector<const MapData*> maps;
	Decks baseDecks;
	Decks bootCampDecks;
	Decks advancedTrainingDecks;
	Decks veteranDecks;
	std::vector<HeroId> allMinions;

	FIELDS_WITH_BASE(CampaignLevelStepData, maps, baseDecks, bootCampDecks, advancedTrainingDecks, veteranDecks, allMinions)
};

// What follows a step of a run.
struct LancersCampaignStepInfoData : DataAsset {
	struct StepOption : Record {};

	// How many of each to offer.
	struct SupplyDropOption : StepOption {
		int cardChoices = 0;
		int itemChoices = 0;
		int potionChoices = 0;

		FIELDS(cardChoices, itemChoices, potionChoices)
	};

	struct DialogueStep : StepOption {
		const DialogueData* dialogueData = nullptr;

		FIELDS(dialogueData)
	};

	std::vector<std::shared_ptr<const StepOption>> stepEndSequence;

	FIELDS(stepEndSequence)
};

// What a run is drawn from.
struct CampaignLancersBattlegroundData : CampaignData {
	// The steps that one position of a run may draw from.
	struct CampaignStepPicks {
		std::vector<CampaignStepId> options;

		FIELDS(options)
	};

	// Null when there is none.
	const PlayableDeckData* GetPlayableDeckWithId(int id) const;

	std::vector<const ConsumableData*> potionPool;
	std::vector<const MatchEffectData*> itemPool;
	std::vector<CampaignStepPicks> possibleSteps;
	std::vector<const PlayableDeckData*> playableDecks;
	std::vector<const LancersCampaignStepInfoData*> postSteps;

	FIELDS_WITH_BASE(CampaignData, potionPool, itemPool, possibleSteps, playableDecks, postSteps)
};
