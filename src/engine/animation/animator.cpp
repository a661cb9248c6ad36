/*
 * Turns named parameters into motion once a frame, in the late update. Setting a parameter only
 * stores it; the update compares the clip that each slot should hold with the one it held before,
 * and gives a property's channel to the highest slot that wants it. Triggers play over that, the
 * channels advance, followed floats write after them, and due events go out last. A rebind waits
 * for the start of that update.
 */
#include "engine/animation/animator.h"

#include <utility>

REGISTER_KINDS(Animator);

void Animator::Set(std::string_view name, double value)
{
	if (double* known = values.Find(name))
		*known = value;
	else
		values[std::string(name)] = value;
}

double Animator::Get(std::string_view name) const
{
	const double* value = values.Find(name);
	return value ? *value : 0;
}

void Animator::SetTrigger(std::string_view name)
{
	// A name set again moves to the end: A, B, A fires as B, A, so where both move the same
	// property, A wins.
	std::erase(triggers, name);
	triggers.emplace_back(name);
}

void Animator::SetController(AnimatorController replacement)
{
	// The pointers in held still lead into the old table, which may die here. Unbind has to clear
	// them before Hold compares again.
	controller = std::move(replacement);
	Rebind();
}

void Animator::Restart()
{
	values.clear();
	triggers.clear();
	dueEvents.clear();
	Rebind();
}

void Animator::Unbind()
{
	held.clear();
	std::erase_if(dueEvents, [](const DueEvent& due) { return due.slot.has_value(); });
	justShown = true;
	for (MotionChannel& channel : std::exchange(channels, {}))
		channel.Rest();
}

void Animator::OnLateUpdate()
{
	if (std::exchange(bindingStale, false))
		Unbind();

	// Held here, because whatever a motion activates may replace the controller.
	const auto table = controller.table;
	if (!table)
		return triggers.clear();

	UpdateHeldClips(*table);
	FireTriggers(*table);
	justShown = false;

	const float seconds = speed * (table->realTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
	for (MotionChannel& channel : channels)
		channel.Advance(seconds);
	FollowFloats(*table);
	RaiseEvents(seconds);
}

void Animator::UpdateHeldClips(const AnimatorTable& table)
{
	static const Clip nothing;
	held.resize(table.parameters.size() + 1, &nothing);
	// Forgetting the idle clip makes Hold see a change, so that it starts again. A parameter's
	// clip that is still the same is left as it is.
	if (justShown)
		held[0] = &nothing;
	size_t slot = 0;
	Hold(slot, table.idle);
	for (const auto& [name, parameter] : table.parameters)
		Hold(++slot, parameter.ClipFor(GetFloat(name)));
}

void Animator::Hold(size_t slot, const Clip& clip)
{
	const Clip* before = std::exchange(held[slot], &clip);
	if (before == &clip)
		return;
	std::erase_if(dueEvents, [slot](const DueEvent& due) { return due.slot == slot; });
	ScheduleEvents(clip, slot);
	for (const Clip* touched : {before, &clip}) {
		for (const Motion& motion : *touched) {
			if (!motion.IsEvent())
				Settle(motion, slot);
		}
	}
}

// Hands the motion's channel to the last clip that holds it, unless that one has it already.
void Animator::Settle(const Motion& motion, size_t changedSlot)
{
	MotionChannel& channel = ChannelOf(motion);
	for (size_t slot = held.size(); slot-- > 0;) {
		if (std::ranges::none_of(*held[slot], [&](const Motion& other) { return channel.Carries(other); }))
			continue;
		// A slot above the changed one has the channel already. With slots 0 to 2 and a change in
		// 1, a motion in 2 plays on; if only 0 has one, the channel falls back to it.
		if (slot <= changedSlot)
			channel.Play(*held[slot], justShown);
		return;
	}
	const float usualTime = Motion().time;
	channel.PlayBackToRest(justShown ? 0 : motion.Repeats() ? usualTime : motion.time);
}

void Animator::FireTriggers(const AnimatorTable& table)
{
	for (const std::string& name : std::exchange(triggers, {})) {
		const AnimatorParameter* parameter = table.parameters.Find(name);
		if (!parameter)
			continue;
		ScheduleEvents(parameter->fire);
		for (const Motion& motion : parameter->fire) {
			if (!motion.IsEvent())
				ChannelOf(motion).Play(parameter->fire, false);
		}
	}
}

void Animator::FollowFloats(const AnimatorTable& table)
{
	for (const auto& [name, parameter] : table.parameters) {
		for (const Motion& motion : parameter.follow)
			ChannelOf(motion).Scrub(motion, GetFloat(name));
	}
}

void Animator::ScheduleEvents(const Clip& clip, std::optional<size_t> slot)
{
	for (const Motion& motion : clip) {
		if (motion.IsEvent())
			dueEvents.push_back({motion.event, motion.delay, slot});
	}
	std::ranges::stable_sort(dueEvents, {}, &DueEvent::delay);
}

void Animator::RaiseEvents(float seconds)
{
	for (DueEvent& due : dueEvents)
		due.delay -= seconds;
	while (IsRunning() && !dueEvents.empty() && dueEvents.front().delay <= 0) {
		// Taken off the list before the call, because a handler may restart or disable this
		// animator, which changes the list or ends the loop.
		const AnimationEvent event = std::move(dueEvents.front().event);
		dueEvents.erase(dueEvents.begin());
		onEvent(event);
	}
}

MotionChannel& Animator::ChannelOf(const Motion& motion)
{
	for (MotionChannel& channel : channels) {
		if (channel.Carries(motion))
			return channel;
	}
	// The channel reads its rest value here, at first use, so no motion may have touched the
	// property before. The reference holds only until another channel is added.
	return channels.emplace_back(motion, motion.target.empty() ? &Object() : Object().FindDescendant(motion.target));
}
