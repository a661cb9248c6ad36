#pragma once

#include "engine/graphics/image.h"
#include "engine/text/text.h"
#include "engine/ui/single_click_button.h"

namespace AccountScreens {

class AccountManagement;

// A button of the account pages. While its action runs it shows a spinner, and it and all the others are off.
class AsyncButton : public SingleClickButton {
public:
	// The action gives a task, or nothing. It replaces an earlier one.
	template <class Action>
	void Initialize(Action newAction)
	{
		if constexpr (std::is_void_v<std::invoke_result_t<Action>>)
			action = [newAction] { return newAction(), Task<>(); };
		else
			action = std::move(newAction);
	}

	void SetLabel(std::string value) { text->SetText(std::move(value)); }

	// Keeps it off, whatever the others do.
	void SetDisabled(bool value);

	void OnClick(const PointerEvent& event) override;

	// For one that is made to be pressed again and again, however fast.
	bool repeats = false;
	Ref<Text> text;
	Ref<SceneObject> loadingSpinner;

	FIELDS_WITH_BASE(Button, repeats, Named("label", Optional(text)), Optional(loadingSpinner))

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	Task<> RunTask();
	AccountManagement& Controller() const;

	std::function<Task<>()> action;
	bool IsDisabled = false;
};

// A button with the sign of its way of signing in.
class ProviderAsyncButton : public AsyncButton {
public:
	// Without a sprite, the icon is hidden.
	void SetIcon(const Sprite* sprite);

	Ref<Image> icon;

	FIELDS_WITH_BASE(AsyncButton, icon)
};

} // namespace AccountScreens
