#pragma once

#include "common/localisation/localised_text.h"
#include "data/campaigns.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/ui/toggle.h"
#include "settings/remote/bank_catalogue.h"

// The places on Lunet's map that can be selected. What state a step is in follows from the save each time that it is asked for.

class LunetStep : public Component {
public:
	Ref<Toggle> toggle;

	FIELDS(toggle)

protected:
	void OnCreate() override
	{
		Listen(toggle->onValueChanged, [this](bool value) { ToggleSelected(value); });
	}
	virtual void ToggleSelected(bool) {}
};

// A match or a chest.
class LunetCampaignStep : public LunetStep {
public:
	// The animator's integer "StepState".
	enum class StepState { Playable = 1, Locked, Completed };

	struct Selection {
		CampaignId campaignId;
		CampaignStepId stepId;
		bool unlocked = false;
		bool owned = false;

		// Of a chest.
		BankItem::Rewards rewards;
	};

	// Selects the step if it is the current one. A chest first learns what is in it.
	Task<> Init(bool current, std::function<void(const Selection&)> onClick);

	// Where the player has come to. At a fork that is true of several steps.
	bool GetIsCurrentStep() const;
	bool GetPreviousCompleted() const;

	// Whether the run may come here at all.
	bool GetStepUnlocked() const;
	bool GetStepCompleted() const;
	bool GetCampaignOwned() const;
	bool IsChest() const { return IsA<CampaignRewardStepData>(step); }
	bool FollowsAChest() const { return IsA<CampaignRewardStepData>(Place().previousStep); }

	// The chest has been claimed, which may be this one or the one before it.
	void ChestUnlocked(CampaignStepId stepId);

	const ILunetStep& Place() const { return dynamic_cast<const ILunetStep&>(*step); }

	const CampaignData* campaign = nullptr;
	const CampaignStepData* step = nullptr;
	Ref<Animator> animator;
	Ref<Image> icon;
	Ref<QM_TextUI> title;

	FIELDS_WITH_BASE(LunetStep, Required(campaign), Required(step), animator, icon, title)

protected:
	void ToggleSelected(bool value) override;

private:
	template <class Kind>
	static bool IsA(const CampaignStepData* data)
	{
		return dynamic_cast<const Kind*>(data) != nullptr;
	}

	// A step behind a chest opens when that is claimed and the match before it is won.
	bool GetChestCompleted() const;
	void ShowState(StepState state);

	bool unlocked = false;
	std::function<void(const Selection&)> stepSelect;
	BankItem::Rewards rewards;
};

// The fork, where the player picks a branch.
class LunetChoiceStep : public LunetStep {
public:
	void Init(std::function<void()> onClick) { selected = std::move(onClick); }

protected:
	void ToggleSelected(bool value) override
	{
		if (value && selected)
			selected();
	}

private:
	std::function<void()> selected;
};
