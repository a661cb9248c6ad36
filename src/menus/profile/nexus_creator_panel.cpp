/*
 * Shows either an input for a code or the code in force, and UpdateNexusCode decides which from
 * what NexusCodeManager holds. Confirming awaits a check of the typed code and stores it if it is
 * valid; clearing removes the stored one. Both store first and refresh afterwards, because the
 * view is read back from the manager.
 */
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/strings.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "engine/ui/input_field.h"
#include "menus/framework/menu_popups.h"
#include "menus/profile/options_sub_panel.h"
#include "menus/widgets/busy.h"
#include "user/nexus_code_manager.h"
#include "vessa/errors/errors.h"

// Takes the code of a content creator whom the player wants to support, or shows the one that is in force.
class NexusCreatorPanel : public OptionsSubPanel {
public:
	Ref<SceneObject> inputObj;
	Ref<InputField> nexusCodeInput;
	Ref<QM_TextUI> errorTextObj;
	Ref<Button> confirmNexusCode;
	Ref<BusyCover> proccessingObj;

	Ref<SceneObject> validObj;
	Ref<QM_TextUI> validNexusCode;
	Ref<Button> clearNexusCode;

	FIELDS_WITH_BASE(OptionsSubPanel, inputObj, nexusCodeInput, errorTextObj, confirmNexusCode, proccessingObj, validObj,
		validNexusCode, clearNexusCode)

protected:
	void OnCreate() override;
	void OnEnable() override { UpdateNexusCode(); }

private:
	// Writes back without notifying, because onValueChanged is what calls this. "ab 12" becomes
	// "ab12"; other kinds of whitespace are not looked for.
	void RemoveWhitespace(const std::string& text) { nexusCodeInput->SetTextWithoutNotify(Strings::Replace(text, " ", "")); }
	// The key picks the localized error under the input; an empty one clears that line.
	void UpdateNexusCode(std::string_view errorKey = {});
	Task<> ConfirmNexusCode();
	void ClearNexusCode();
};

namespace {

constexpr const char* kInvalidKey = "InvalidCode";
constexpr const char* kOfflineKey = "VessaValidateInternetException";

} // namespace

void NexusCreatorPanel::OnCreate()
{
	OptionsSubPanel::OnCreate();
	Listen(nexusCodeInput->onValueChanged, &NexusCreatorPanel::RemoveWhitespace);
	Listen(nexusCodeInput->onSubmit, &NexusCreatorPanel::ConfirmNexusCode);
	Listen(confirmNexusCode->onClick, &NexusCreatorPanel::ConfirmNexusCode);
	Listen(clearNexusCode->onClick, &NexusCreatorPanel::ClearNexusCode);
}

void NexusCreatorPanel::UpdateNexusCode(std::string_view errorKey)
{
	const bool hasCode = NexusCodeManager::HasValidCreatorId();
	validObj->SetActive(hasCode);
	validNexusCode->SetText(NexusCodeManager::CreatorId().value_or(""));
	inputObj->SetActive(!hasCode);
	errorTextObj->SetText(errorKey.empty() ? "" : LocalizationManager::Instance().GetText(errorKey));
}

Task<> NexusCreatorPanel::ConfirmNexusCode()
{
	// Held until the coroutine ends, so that submitting and clicking in quick succession start one
	// check, not two.
	const BusyFlag::Scope scope = proccessingObj->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	// A copy, so that the code stored after the wait is the one that was checked, even if the
	// field has been edited since.
	const std::string code = nexusCodeInput->GetText();
	if (code.empty())
		co_return UpdateNexusCode(kInvalidKey);

	const Task<bool> check = NexusCodeManager::IsValidCreatorId(code);
	// Waits for the check to end, whichever way. Its outcome is read further down, once it is
	// known that the panel still exists; otherwise a failure is dropped.
	co_await WhenAny({check});
	if (!Exists())
		co_return check.IgnoreFailure();
	try {
		const bool isValid = check.Result();
		if (isValid)
			NexusCodeManager::SetValidCreatorId(code);
		else
			QMDebug::LogError("Nexus Code: " + code + " is invalid");
		// After a valid code the refresh finds it in the manager and swaps the input for the code;
		// an invalid one leaves the input open with the error.
		UpdateNexusCode(isValid ? "" : kInvalidKey);
	} catch (const Vessa::InvalidSessionException&) {
		// This handler and the last one open a popup and leave the error line as it was, while
		// being offline is told in the line itself.
		MenuPopups::ShowLoggedOutPopup().IgnoreFailure();
	} catch (const Vessa::InternetException&) {
		QMDebug::LogError(GetTypeAndMessage(std::current_exception()));
		UpdateNexusCode(kOfflineKey);
	} catch (const std::exception&) {
		MenuPopups::ShowInternetErrorPopup(std::current_exception()).IgnoreFailure();
	}
}

void NexusCreatorPanel::ClearNexusCode()
{
	Audio::PlayClick();
	NexusCodeManager::ClearSavedCode();
	// The input comes back into view with the refresh below, and would still hold the old code.
	nexusCodeInput->SetTextWithoutNotify({});
	UpdateNexusCode();
}

REGISTER_KINDS(NexusCreatorPanel);
