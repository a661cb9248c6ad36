#include "engine/input/focus.h"

namespace {

Ref<Component> holder;

} // namespace

Component* Focus::Holder()
{
	return holder;
}

KeyboardHandler* Focus::Handler()
{
	return dynamic_cast<KeyboardHandler*>(Holder());
}

void Focus::Give(Component* component)
{
	if (component == Holder())
		return;
	KeyboardHandler* previous = Handler();
	holder = component;
	if (previous)
		previous->OnBlur();

	// The one that lost it may have passed it on.
	if (component == Holder() && Handler())
		Handler()->OnFocus();
}
