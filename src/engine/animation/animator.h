#pragma once

#include "engine/animation/channel.h"

// Code sets named parameters; the controller's data says what moves. Any name may be set and read back, whether
// the controller knows it or not, and also while the object is inactive. Changes show in the late update.
class Animator : public Component {
public:
	void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
	void SetInt(std::string_view name, int value) { Set(name, value); }
	void SetFloat(std::string_view name, float value) { Set(name, value); }

	// Fires once, however often it is set before it shows.
	void SetTrigger(std::string_view name);

	// False and zero until set.
	bool GetBool(std::string_view name) const { return Get(name) != 0; }
	int GetInt(std::string_view name) const { return static_cast<int>(Get(name)); }
	float GetFloat(std::string_view name) const { return static_cast<float>(Get(name)); }

	const AnimatorController& Controller() const { return controller; }
	void SetController(AnimatorController replacement);

	// Puts everything back to rest, looks for the targets anew and shows the parameters again. For after parts
	// were added or replaced.
	void Rebind() { bindingStale = true; }

	// The same, with all parameters forgotten.
	void Restart();

	// The events of the clips. Those of a clip that a parameter no longer holds are dropped; a trigger's always come.
	Event<const AnimationEvent&> onEvent;

	float speed = 1;

	FIELDS(controller, speed)

protected:
	void OnEnable() override { justShown = true; }
	void OnLateUpdate() override;

private:
	struct DueEvent {
		AnimationEvent event;
		float delay;

		// Where its clip is held; none for a trigger's.
		std::optional<size_t> slot;
	};

	void Set(std::string_view name, double value);
	double Get(std::string_view name) const;

	void Unbind();
	void UpdateHeldClips(const AnimatorTable& table);
	void Hold(size_t slot, const Clip& clip);
	void Settle(const Motion& motion, size_t changedSlot);
	void FireTriggers(const AnimatorTable& table);
	void FollowFloats(const AnimatorTable& table);
	void ScheduleEvents(const Clip& clip, std::optional<size_t> slot = {});
	void RaiseEvents(float seconds);
	MotionChannel& ChannelOf(const Motion& motion);

	AnimatorController controller;
	OrderedMap<std::string, double> values;
	std::vector<std::string> triggers;

	// The idle clip, then the present clip of each parameter.
	std::vector<const Clip*> held;
	std::vector<MotionChannel> channels;
	std::vector<DueEvent> dueEvents;
	bool bindingStale = false;
	bool justShown = true;
};
