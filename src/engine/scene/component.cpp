/*
 * Hands a component's switch and removal to LifeCycle; before creation, only the flag changes.
 */
#include "engine/scene/component.h"

#include "engine/scene/life_cycle.h"

void Component::SetEnabled(bool value)
{
	enabled = value;
	if (created)
		LifeCycle::Refresh(*this);
}

void Component::Destroy()
{
	LifeCycle::Destroy(*this);
}
