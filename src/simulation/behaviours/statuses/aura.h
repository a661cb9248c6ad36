#pragma once

#include "simulation/behaviours/game_action.h"

// What an aura does to its targets: keep something on each of them, or greet the new ones.
struct AuraActionData : Record {
	// A kind that keeps something on a target returns an id for it, and is handed that id to take it back.
	virtual bool IsLasting() const { return false; }
	virtual int ApplyAura(GameAction& /*aura*/, VariableObject& /*target*/) const { return 0; }
	virtual void RemoveAura(VariableObject& /*target*/, int /*id*/, bool /*silent*/) const {}

	// For a kind that keeps a status: the variable that it rewrites.
	virtual std::optional<VariableId> Variable() const { return std::nullopt; }

	// Called only when there are new targets. An aura without a lasting kind never has any.
	virtual void AppliedAuraToTargets(GameAction& /*aura*/, const Targets& /*newcomers*/) const {}
};

// The action that keeps effects on a changing set of targets. Each time it performs, it takes them off everything
// that it held and puts them on everything that it finds, so that their amounts are worked out afresh.
struct AuraData : GameActionData {
	// Waits for its trigger's first firing instead of applying as soon as it is attached.
	bool silentInitialize = false;

	// Also reports the removal from a target that gets the effects straight back.
	bool nonSilentRemoval = false;
	std::vector<std::shared_ptr<const AuraActionData>> actions;

	FIELDS_WITH_BASE(GameActionData, silentInitialize, nonSilentRemoval, actions)

	// Failing conditions do not leave it as it is: they strip every target.
	bool IsGatedByConditions() const override { return false; }

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override;
	void OnAddAction(GameAction& action) const override;
	void OnRemoveAction(GameAction& action) const override;
	void OnMatchLoaded(GameAction& action, const ActionParameterPackage& parameters) const override;
};
