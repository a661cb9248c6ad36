/*
 * Runs a button's action through the AccountManagement found above it in the scene and shows the
 * spinner while the task is pending. Each update works out interactable again from the button's
 * own IsDisabled and the controller's IsBusy, so one running task switches off the others as well.
 */
#include "account_management/async_button.h"

#include "account_management/account_management.h"

namespace AccountScreens {

REGISTER_KINDS(AsyncButton, ProviderAsyncButton);

AccountManagement& AsyncButton::Controller() const
{
	return *Ref<AccountManagement>(Object().FindAbove<AccountManagement>());
}

void AsyncButton::OnCreate()
{
	Listen(onClick, &AsyncButton::RunTask);
}

void AsyncButton::OnUpdate()
{
	SetDisabled(IsDisabled);
	Button::OnUpdate();
}

void AsyncButton::SetDisabled(bool value)
{
	IsDisabled = value;
	interactable = !IsDisabled && !Controller().IsBusy();
}

void AsyncButton::OnClick(const PointerEvent& event)
{
	if (repeats)
		Click();
	else
		SingleClickButton::OnClick(event);
}

Task<> AsyncButton::RunTask()
{
	if (!action || Controller().IsBusy())
		co_return;
	Raise(Controller().Host().playClickSound);

	const Task<> running = Controller().RunTask(action, text ? text->PlainText() : Object().name);
	if (running.IsDone() || !loadingSpinner)
		co_return;
	loadingSpinner->SetActive(true);
	co_await running;
	// The button's objects may be gone after the wait, so the reference is tested a second time.
	if (loadingSpinner)
		loadingSpinner->SetActive(false);
}

void ProviderAsyncButton::SetIcon(const Sprite* sprite)
{
	icon->Object().SetActive(sprite != nullptr);
	if (sprite)
		icon->sprite = *sprite;
}

} // namespace AccountScreens
