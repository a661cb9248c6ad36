/*
 * Leads a player by way of an age or an adult's consent to the choice of a provider. The pages
 * decide little themselves: they check what was given and ask the controller to open what comes
 * next. ProviderSelector makes its buttons from the sign-in pages that it is handed, and
 * PolicyLinks passes the terms and the privacy policy to ReadPolicy.
 */
#include "account_management/panels/welcome_panels.h"

#include "account_management/panels/sign_in_panels.h"
#include "account_management/popups.h"
#include "common/basics/strings.h"
#include "common/text/unicode.h"
#include "engine/app/application.h"
#include "engine/scene/templates.h"
#include "settings/document/account_config.h"

namespace AccountScreens {

REGISTER_KINDS(AgePromptPanel, AdultConsentPanel, ProviderSelector, PolicyLinks);

namespace {

constexpr int kOldestAge = 199;

void ReadPolicy(const AccountManagement& pages, const std::string& url, std::string_view titleKey,
	const std::vector<std::string_view>& textKeys)
{
	if (!url.empty()) {
		Application::Current().OpenUrl(url);
		return;
	}
	std::string text;
	// The blank line goes in front of a part only once there is text before it, so none stands at
	// the start or the end.
	for (const std::string_view key : textKeys)
		text += (text.empty() ? "" : "\n\n") + pages.GetLocalizedString(key);
	pages.GetPanel<PolicyPopup>().Show(pages.GetLocalizedString(titleKey), text);
}

} // namespace

void AgePromptPanel::AwakePanel()
{
	Bind(*submitBtn, &AgePromptPanel::SaveAgeAndContinue);
	Listen(ageInputField->onSubmit, [this] { submitBtn->Click(); });
}

void AgePromptPanel::OnOpen()
{
	ageInputField->SetText({});
	// The note may still be lit from an earlier visit.
	ageNote->SetBool("Refused", false);
}

void AgePromptPanel::SaveAgeAndContinue()
{
	// A Japanese keyboard types wide digits.
	const auto age = Strings::Parse<int>(Unicode::PlainCapitals(ageInputField->GetText()));
	// Text that gives no number is refused like one out of range: 0 and 199 pass, -1 and 200 do
	// not.
	if (!age || *age < 0 || *age > kOldestAge) {
		ageNote->SetBool("Refused", true);
		return ageInputField->Select();
	}
	Controller().OpenAppropriateConsentPanel(*age);
	Raise(Controller().Host().onAgeGatePassed, *age);
}

void AdultConsentPanel::AwakePanel()
{
	agreeBtn->Initialize([this] { Controller().OpenProviderSelector(); });
}

// Call it once for a set of pages, as it adds buttons and removes none.
void ProviderSelector::InstantiateButtons(const std::vector<Ref<SignInPanel>>& signInPanels)
{
	for (const Ref<SignInPanel>& panel : signInPanels) {
		// The same string names the object and is the key of its label, so each provider needs a
		// text under its own name.
		const std::string provider = ToString(panel->signInProvider);
		ProviderAsyncButton& button = Instantiate(*providerButtonTemplate, buttonContainer);
		button.Object().name = provider;
		button.SetLabel(GetLocalizedString(provider));
		button.SetIcon(signInProviderIcons.Find(panel->signInProvider));
		// Captures a copy of the Ref, because the list may be gone by the time of the click.
		button.Initialize([this, panel] { Controller().OpenPanel(*panel); });
	}
}

void PolicyLinks::OnCreate()
{
	const Ref<AccountManagement> controller = Object().FindAbove<AccountManagement>();
	termsButton->Initialize([controller] {
		const char* place = controller->Host().reachesOthers ? "Terms.Server" : "Terms.Alone";
		ReadPolicy(*controller, controller->Config().TermsAndConditionsUrl, "TermsAndConditions",
			{"Terms.Free", place, "Terms.Account", "Terms.AsItIs"});
	});
	privacyButton->Initialize([controller] {
		// The chosen list is a temporary, which this reference keeps alive until the handler ends.
		const auto& texts = controller->Host().reachesOthers
			? std::vector<std::string_view>{"Privacy.Server", "Privacy.ServerKeeps", "Privacy.OthersSee", "Privacy.Delete"}
			: std::vector<std::string_view>{"Privacy.Alone", "Privacy.DeviceKeeps", "Privacy.Delete"};
		ReadPolicy(*controller, controller->Config().PrivacyPolicyUrl, "PrivacyPolicy", texts);
	});
}

} // namespace AccountScreens
