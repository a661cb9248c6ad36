#pragma once

#include "engine/core/clock.h"
#include "engine/scene/scene_object.h"

// Keeps an action from running twice at once. It is busy while the scope lives, so every way out ends that:
//     const BusyFlag::Scope scope = claiming.Begin();
//     if (!scope)
//         co_return;
class BusyFlag {
public:
	using Scope = std::shared_ptr<const void>;

	// Null while it is busy already.
	[[nodiscard]] Scope Begin();

	bool IsBusy() const { return !running.expired(); }

private:
	std::weak_ptr<const void> running;
};

// A BusyFlag that also keeps the pointer from what lies under it, and shows a long wait. Its template is "kit/busy".
class BusyCover : public Component {
public:
	[[nodiscard]] BusyFlag::Scope Begin();
	bool IsBusy() const { return flag.IsBusy(); }

	Ref<SceneObject> shield;
	Ref<SceneObject> sign;

	FIELDS(shield, sign)

protected:
	void OnLateUpdate() override;

private:
	BusyFlag flag;
	TimeSpan since = {};
};
