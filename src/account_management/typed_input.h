#pragma once

#include "engine/ui/input_field.h"

struct AccountManagementConfig;

namespace AccountScreens {

// "ABCDE-FGHIJ-KL", wherever its dashes were.
std::string GetDashedLinkingCode(std::string_view linkingCode, const AccountManagementConfig& config);

// What is left of a typed code: in capitals, no longer than a code, and dashed.
std::string CleanLinkingCode(std::string_view typed, const AccountManagementConfig& config);
std::string CleanDisplayName(std::string_view typed, const AccountManagementConfig& config);
bool IsValidEmailAddress(std::string_view emailAddress, const AccountManagementConfig& config);

std::string TrimmedText(const InputField& field);

// Cleans the field's text without a change event. The caret stays behind what it was behind, so that a slip in the middle of
// a text can be mended.
void RewriteInput(InputField& field, const std::function<std::string(const std::string&)>& clean);

// Keeps the keyboard in a page's fields: the first is selected when the page opens, Tab and Shift+Tab go round them, and
// after Enter or a popup the player can type on where they were.
class TabInputField : public Component {
public:
	void SelectFirst();

	// Those that are hidden or locked are passed over.
	std::vector<Ref<InputField>> inputFields;

	FIELDS(inputFields)

protected:
	void OnCreate() override;
	void OnLateUpdate() override;

private:
	void SelectNext();
	bool TrySelect(int index);

	int currentIndex = -1;
	bool wantsFocus = false;
	bool hasLeftByTab = false;
};

} // namespace AccountScreens
