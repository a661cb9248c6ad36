#include "simulation/behaviours/statuses/aura.h"

#include "simulation/behaviours/content_error.h"

#include <algorithm>
#include <utility>

namespace {

bool Contains(const Targets& targets, const VariableObject* target)
{
	return std::ranges::find(targets, target) != targets.end();
}

// A gatherer may find an object under two types; an aura still holds it once.
Targets WithoutRepeats(const Targets& targets)
{
	Targets distinct;
	for (VariableObject* target : targets) {
		if (!Contains(distinct, target))
			distinct.push_back(target);
	}
	return distinct;
}

// What one live aura holds. Every effect that it puts on or takes off is reported to the bus, and a rule may
// answer by performing or removing this very aura; either waits until the cycle is over.
class Aura {
public:
	bool Perform(const AuraData& data, GameAction& action, const ActionParameterPackage& parameters)
	{
		// A trigger that was removed during a firing still runs in it, but nothing would ever undo this.
		if (detached)
			return false;
		if (std::exchange(cycling, true)) {
			outdated = true;
			return true;
		}

		// One repeat only: a cycle always reports, so an aura that listens to such reports would never rest.
		outdated = false;
		const auto cycle = [&] { return SkipIfWrong(action.owner, [&] { return Cycle(data, action, parameters); }); };
		const bool held = cycle();
		if (outdated && !detached)
			cycle();

		cycling = false;
		if (detached)
			RemoveAuras({});
		return held;
	}

	void Detach()
	{
		detached = true;
		if (!cycling)
			RemoveAuras({});
	}

private:
	struct Effect {
		const AuraActionData* kind;
		VariableObject* target;
		int id;
	};

	bool Cycle(const AuraData& data, GameAction& action, const ActionParameterPackage& parameters)
	{
		if (!action.ConditionsMet(parameters)) {
			RemoveAuras({});
			return false;
		}

		Targets found = WithoutRepeats(action.GetTargets(parameters));
		const Targets before = RemoveAuras(data.nonSilentRemoval ? Targets{} : found);
		appliedTargets = std::move(found);

		Targets newcomers;
		for (VariableObject* target : appliedTargets) {
			if (!Contains(before, target)) {
				newcomers.push_back(target);
				continue;
			}
			for (const auto& kind : data.actions)
				Apply(*kind, action, *target);
		}
		Welcome(data, action, newcomers);
		return true;
	}

	void Welcome(const AuraData& data, GameAction& action, const Targets& newcomers)
	{
		if (newcomers.empty() || std::ranges::none_of(data.actions, &AuraActionData::IsLasting))
			return;
		for (const auto& kind : data.actions) {
			for (VariableObject* target : newcomers)
				Apply(*kind, action, *target);
			SkipIfWrong(action.owner, [&] { kind->AppliedAuraToTargets(action, newcomers); });
		}
	}

	void Apply(const AuraActionData& kind, GameAction& action, VariableObject& target)
	{
		if (kind.IsLasting())
			effects.push_back({&kind, &target, kind.ApplyAura(action, target)});
	}

	// Strips every target, some of them without reports, and returns who they were.
	Targets RemoveAuras(const Targets& quietly)
	{
		const std::vector<Effect> held = std::exchange(effects, {});
		Targets stripped = std::exchange(appliedTargets, {});
		for (VariableObject* target : stripped) {
			for (const Effect& effect : held) {
				if (effect.target == target)
					effect.kind->RemoveAura(*target, effect.id, Contains(quietly, target));
			}
		}
		return stripped;
	}

	Targets appliedTargets;
	std::vector<Effect> effects;
	bool cycling = false;
	bool outdated = false;
	bool detached = false;
};

} // namespace

bool AuraData::Perform(GameAction& action, const ActionParameterPackage& parameters) const
{
	return action.State<Aura>().Perform(*this, action, parameters);
}

void AuraData::OnAddAction(GameAction& action) const
{
	if (!silentInitialize)
		Perform(action, {&action.owner, &action.owner});
}

void AuraData::OnRemoveAction(GameAction& action) const
{
	action.State<Aura>().Detach();
}

void AuraData::OnMatchLoaded(GameAction& action, const ActionParameterPackage& parameters) const
{
	Perform(action, parameters);
}

REGISTER_KINDS(AuraData);
