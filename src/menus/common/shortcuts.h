#pragma once

#include "engine/ui/widget.h"
#include "menus/widgets/kit.h"
#include "orvel/models/achievements.h"
#include "orvel/models/quests.h"

// Quests that are complete, and wait to be claimed or replaced.
int CountQuestsToAttend(
	const Orvel::ActiveQuests& quests, const Orvel::Wallet& stats, const Orvel::QuestSettings& settings, DateTime now);

// Feats of the feats screen that are reached and not claimed. One without a record is logged and not counted.
int CountClaimableFeats(const Orvel::AchievementsSettings& settings, const Orvel::Wallet& stats, const Orvel::Texts& claimed);

// The buttons to the collection, the quests, the store and the feats, with a badge wherever something waits.
class Shortcuts : public Component {
public:
	enum class FeatsCache { Trust, Refresh };

	// Switches off what the settings or a maintenance have closed.
	void RefreshState();

	void UpdatePipsAsync(FeatsCache feats);

	Ref<Button> cardCollectionBtn;
	Ref<Button> questsBtn;
	Ref<Button> storeBtn;
	Ref<Button> featsBtn;
	Ref<NotificationPip> cardCollectionPip;
	Ref<NotificationPip> questsPip;
	Ref<NotificationPip> storePip;
	Ref<NotificationPip> featsPip;

	// For cards that were never looked at, and for feats to claim.
	Ref<SceneObject> cardCollectionGlow;
	Ref<SceneObject> featsGlow;

	FIELDS(cardCollectionBtn, questsBtn, storeBtn, featsBtn, cardCollectionPip, questsPip, storePip, featsPip,
		Optional(cardCollectionGlow), Optional(featsGlow))

protected:
	void OnCreate() override;

private:
	void ShowCardPacks();
	Task<> UpdatePips(FeatsCache feats);
};

// Whether the quests are switched on and the services are not in maintenance.
bool AreQuestsOpen();
