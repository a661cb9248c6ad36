#pragma once

#include "common/localisation/localised_text.h"
#include "data/campaigns.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"

class LunetAdventureSaveData;

// What a player is offered before a step. The same state of a save gives the same cards on every device, so the seed and the
// draws are rules. There may be fewer than asked for.
std::vector<const ChildObjectData*> OfferedEffects(const CampaignLunetData& campaign, const LunetAdventureSaveData& save,
	CampaignStepId stepId, std::string_view accountId, size_t count);

// A card with an effect on it. Its animator hears the bool "Flipped", which shows the side with the words, and the triggers
// "Chosen", "NotChosen" and "Show".
class EffectButton : public Component {
public:
	static constexpr int kNoEffect = -1;

	void Init(int effectId, bool flip);
	bool HasId() const { return id != kNoEffect; }

	// One of the offered cards has been picked.
	void CardChosen(int chosenId);

	Ref<Button> button;
	Ref<Animator> animator;
	Ref<QM_TextUI> title;

	// The same on the other side.
	Ref<QM_TextUI> smallTitle;
	Ref<QM_TextUI> text;
	Ref<Image> cardBack;
	Ref<Image> flippedIcon;

	FIELDS(button, animator, title, smallTitle, text, cardBack, flippedIcon)

	int id = kNoEffect;
};

// Offers effects before a match. The one that is picked counts for the rest of the run, also when the player leaves before the
// match. A panel serves for one pick.
class AdventureEffectSelect : public Component {
public:
	void ShowEffectCards(CampaignId campaignId, CampaignStepId stepId);

	// False when there is no offer, or a card has been picked.
	bool TryClose();

	// The match may begin.
	Event<> cardPicked;

	std::vector<Ref<EffectButton>> effectBtns;

	// What the run holds already.
	std::vector<Ref<EffectButton>> inventoryBtns;
	Ref<SceneObject> held;
	Ref<Button> okButton;

	FIELDS(effectBtns, inventoryBtns, held, okButton)

protected:
	void OnCreate() override;

private:
	void CardPicked(int id, CampaignStepId stepId);
	void OkPressed();

	CampaignStepId offeredFor = CampaignStepId::NoCampaignStep;
	bool cardSelected = false;
};
