#include "account_management/panels/welcome_panels.h"

#include "account_management/panels/sign_in_panels.h"
#include "common/basics/strings.h"
#include "engine/app/application.h"
#include "engine/scene/templates.h"
#include "settings/document/account_config.h"

namespace AccountScreens {

REGISTER_KINDS(AgePromptPanel, AdultConsentPanel, ProviderSelector, PolicyLinks);

namespace {

constexpr int kOldestAge = 199;

} // namespace

void AgePromptPanel::AwakePanel()
{
	Bind(*submitBtn, &AgePromptPanel::SaveAgeAndContinue);
	SubmitWith(*submitBtn, {ageInputField});
}

void AgePromptPanel::SaveAgeAndContinue()
{
	const auto age = Strings::Parse<int>(ageInputField->GetText());
	if (!age || *age < 0 || *age > kOldestAge)
		return ageInputField->Select();
	Controller().OpenAppropriateConsentPanel(*age);
	Raise(Controller().Host().onAgeGatePassed, *age);
}

void AdultConsentPanel::AwakePanel()
{
	agreeBtn->Initialize([this] { Controller().OpenProviderSelector(); });
}

void ProviderSelector::InstantiateButtons(const std::vector<Ref<SignInPanel>>& signInPanels)
{
	for (const Ref<SignInPanel>& panel : signInPanels) {
		const std::string provider = ToString(panel->signInProvider);
		ProviderAsyncButton& button = Instantiate(*providerButtonTemplate, buttonContainer);
		button.Object().name = provider;
		button.SetLabel(GetLocalizedString(provider));
		button.SetIcon(signInProviderIcons.Find(panel->signInProvider));
		button.Initialize([this, panel] { Controller().OpenPanel(*panel); });
	}
}

void PolicyLinks::OnCreate()
{
	const Ref<AccountManagement> controller = Object().FindAbove<AccountManagement>();
	termsButton->Initialize([controller] { Application::Current().OpenUrl(controller->Config().TermsAndConditionsUrl); });
	privacyButton->Initialize([controller] { Application::Current().OpenUrl(controller->Config().PrivacyPolicyUrl); });
}

} // namespace AccountScreens
