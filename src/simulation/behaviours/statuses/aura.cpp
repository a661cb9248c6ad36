#include "simulation/behaviours/statuses/aura.h"

#include "simulation/behaviours/content_error.h"
#include "simulation/objects/variable_object.h"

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
		if (state == State::Detached)
			return false;
		if (state != State::AtRest) {
			state = State::Outdated;
			return true;
		}

		// One repeat only: a cycle always reports, so an aura that listens to such reports would never rest.
		state = State::Cycling;
		const auto cycle = [&] { return SkipIfWrong(action.owner, [&] { return Cycle(data, action, parameters); }); };
		const bool held = cycle();
		if (state == State::Outdated)
			cycle();

		if (state == State::Detached)
			RemoveAuras({});
		else
			state = State::AtRest;
		return held;
	}

	void Detach()
	{
		if (std::exchange(state, State::Detached) == State::AtRest)
			RemoveAuras({});
	}

private:
	// An outdated one is cycling too, and has been asked to perform meanwhile.
	enum class State { AtRest, Cycling, Outdated, Detached };

	using Readings = SmallList<int, 32>;

	struct Effect {
		const AuraActionData* kind;
		VariableObject* target;
		int id;
	};
	using Effects = SmallList<Effect, 4>;

	bool Cycle(const AuraData& data, GameAction& action, const ActionParameterPackage& parameters)
	{
		if (!action.ConditionsMet(parameters)) {
			RemoveAuras({});
			return false;
		}

		Targets found = WithoutRepeats(action.GetTargets(parameters));
		const Readings shown = Read(data, appliedTargets);
		const Targets before = RemoveAuras(data.nonSilentRemoval ? Targets{} : found);
		appliedTargets = std::move(found);

		Targets newcomers;
		for (VariableObject* target : appliedTargets) {
			const auto held = std::ranges::find(before, target);
			if (held == before.end())
				newcomers.push_back(target);
			else
				Reapply(data, action, *target, shown.begin() + (held - before.begin()) * std::ssize(data.actions));
		}
		Welcome(data, action, newcomers);
		return true;
	}

	// For each target and each kind, what the variable of that kind reads; 0 for a kind without one.
	static Readings Read(const AuraData& data, const Targets& targets)
	{
		Readings readings;
		for (const VariableObject* target : targets) {
			for (const auto& kind : data.actions) {
				const std::optional<VariableId> variable = kind->Variable();
				readings.push_back(variable ? target->GetInt(*variable) : 0);
			}
		}
		return readings;
	}

	// Takes what the target's variables read while it still had the effects.
	void Reapply(const AuraData& data, GameAction& action, VariableObject& target, const int* shown)
	{
		const Readings without = Read(data, {&target});
		for (const auto& kind : data.actions)
			Apply(*kind, action, target);
		if (data.nonSilentRemoval)
			return;

		// A status that was taken off quietly and is back without any effect has told nobody that the value changed.
		const Readings now = Read(data, {&target});
		for (size_t i = 0; i < now.size(); ++i) {
			if (now[i] == without[i] && now[i] != shown[i])
				target.SendUpdatedVariable(*data.actions[i]->Variable(), now[i], static_cast<int>(int64_t{now[i]} - shown[i]));
		}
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
		const Effects held = std::exchange(effects, {});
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
	Effects effects;
	State state = State::AtRest;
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
