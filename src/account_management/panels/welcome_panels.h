#pragma once

// The pages that lead a player without an account to a way of signing in.

#include "account_management/panels/panel.h"
#include "engine/animation/animator.h"
#include "engine/core/ordered_map.h"

namespace AccountScreens {

class AgePromptPanel : public AccountManagementPanel<> {
public:
	Ref<InputField> ageInputField;
	Ref<AsyncButton> submitBtn;

	// Says what an age is. The bool "Refused" lights it up once something else was given.
	Ref<Animator> ageNote;

	FIELDS(ageInputField, submitBtn, ageNote)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	void SaveAgeAndContinue();
};

class AdultConsentPanel : public AccountManagementPanel<> {
public:
	Ref<AsyncButton> agreeBtn;

	FIELDS(agreeBtn)

protected:
	void AwakePanel() override;
};

// One button for each way of signing in.
class ProviderSelector : public AccountManagementPanel<> {
public:
	void InstantiateButtons(const std::vector<Ref<SignInPanel>>& signInPanels);

	Ref<SceneObject> buttonContainer;
	Ref<ProviderAsyncButton> providerButtonTemplate;
	OrderedMap<SignInProvider, Sprite> signInProviderIcons;

	FIELDS(buttonContainer, providerButtonTemplate, signInProviderIcons)
};

// Opens one of the configured pages in the system's browser, or else the game's own text.
class PolicyLinks : public Component {
public:
	Ref<AsyncButton> termsButton;
	Ref<AsyncButton> privacyButton;

	FIELDS(termsButton, privacyButton)

protected:
	void OnCreate() override;
};

} // namespace AccountScreens
