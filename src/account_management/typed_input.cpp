/*
 * Cleans what a player types and moves the focus within a form. The cleaning functions turn one
 * string into another by the rules of the config, and RewriteInput applies such a function to a
 * live field without losing the caret. TabInputField notes in wantsFocus that a field should have
 * the focus, and OnLateUpdate keeps trying until it does, but waits while a popup is shown.
 */
#include "account_management/typed_input.h"

#include "account_management/account_management.h"
#include "common/basics/strings.h"
#include "common/text/regex.h"
#include "common/text/unicode.h"
#include "settings/document/account_config.h"

#include <utility>

namespace AccountScreens {

REGISTER_KINDS(TabInputField);

namespace {

// Counted as a reader does: a letter with its marks is one.
std::string FirstCharacters(const std::string& text, int count)
{
	// The editor knows where characters begin, so the cut cannot fall inside one.
	LineEditor line;
	line.SetLine(text);
	return text.substr(0, line.OffsetOf(std::min(count, line.Length())));
}

} // namespace

std::string GetDashedLinkingCode(std::string_view linkingCode, const AccountManagementConfig& config)
{
	if (Strings::IsBlank(linkingCode))
		return {};
	std::u32string dashed;
	int count = 0;
	for (const char32_t letter : Unicode::Decode(Strings::Replace(linkingCode, "-", ""))) {
		// The dash goes in front of a letter, so none is left at the end: with an index of 4,
		// "ABCD" stays as it is and "ABCDE" becomes "ABCD-E". An index of 0 or less adds none.
		if (config.LinkingCodeDashIndex > 0 && count > 0 && count % config.LinkingCodeDashIndex == 0)
			dashed += U'-';
		dashed += letter;
		++count;
	}
	return Unicode::Encode(dashed);
}

std::string CleanLinkingCode(std::string_view typed, const AccountManagementConfig& config)
{
	// Dashes go before the cut, so that they do not use up the length. With a limit of 8 and a
	// dash index of 4, "abcd-efghi" becomes "ABCD-EFGH", if the expression removes none of it.
	const std::string code = Strings::Replace(Regex(config.CodeValidationRegex).Replace(Unicode::ToUpper(typed), ""), "-", "");
	return GetDashedLinkingCode(Unicode::Truncate(code, config.LinkingCodeMaxLength), config);
}

std::string CleanDisplayName(std::string_view typed, const AccountManagementConfig& config)
{
	// Cut after the cleaning, so that removed characters do not count.
	return FirstCharacters(Regex(config.PlayerNameValidation).Replace(typed, ""), config.PlayerNameMaxLength);
}

bool IsValidEmailAddress(std::string_view emailAddress, const AccountManagementConfig& config)
{
	if (emailAddress.find('@') == emailAddress.npos || emailAddress.find('.') == emailAddress.npos || emailAddress.ends_with('.'))
		return false;
	return config.EmailValidationRegex.empty() || Regex(config.EmailValidationRegex, Regex::Case::Ignore).IsMatch(emailAddress);
}

std::string TrimmedText(const InputField& field)
{
	return std::string(Strings::Trim(field.GetText()));
}

void RewriteInput(InputField& field, const std::function<std::string(const std::string&)>& clean)
{
	// The part before the caret is cleaned by itself, and its new length is the caret's new place.
	// When "abcde" becomes "ABCD-E", a caret at 5 moves to 6. It must be read before the text is
	// replaced.
	LineEditor beforeCaret;
	beforeCaret.SetLine(clean(FirstCharacters(field.GetText(), field.CaretPosition())));
	field.SetTextWithoutNotify(clean(field.GetText()));
	field.SetCaretPosition(beforeCaret.Length());
}

void TabInputField::OnCreate()
{
	for (int index = 0; index < std::ssize(inputFields); ++index) {
		Listen(inputFields[index]->onSelect, [this, index] { currentIndex = index; });
		// If Enter leaves the field without the focus, OnLateUpdate gives it back.
		Listen(inputFields[index]->onSubmit, [this] { wantsFocus = true; });
		Listen(inputFields[index]->onTab, [this] {
			// OnLateUpdate sees the same press, and without this mark would move on a second time.
			hasLeftByTab = true;
			SelectNext();
		});
	}
}

void TabInputField::SelectFirst()
{
	currentIndex = 0;
	wantsFocus = !inputFields.empty() && !TrySelect(0);
}

void TabInputField::OnLateUpdate()
{
	// Cleared in each late update, also behind a popup, so that an old mark cannot swallow a later
	// Tab.
	const bool isTabDone = std::exchange(hasLeftByTab, false);
	const bool focused = currentIndex >= 0 && inputFields[currentIndex]->IsFocused();
	if (Object().FindAbove<AccountManagement>()->IsPopupShown()) {
		// The focus is taken from the field but remembered, and comes back once the popup is gone.
		wantsFocus |= focused;
		if (focused)
			Focus::Give(nullptr);
	} else if (Input::WasPressed(Key::Tab) && !isTabDone) {
		SelectNext();
	} else if (wantsFocus) {
		wantsFocus = !focused && !TrySelect(currentIndex);
	}
}

void TabInputField::SelectNext()
{
	const int direction = Input::IsDown(Key::Shift) ? -1 : 1;
	const int count = static_cast<int>(inputFields.size());
	// Without a current field, going back starts from 0 and so reaches the last: of 3 fields, (0 -
	// 1 + 3) % 3 = 2. Going forward from -1 gives 0.
	int index = currentIndex < 0 && direction < 0 ? 0 : currentIndex;
	// Goes round once at most, past fields that cannot take the focus.
	for (int tries = 0; tries < count; ++tries) {
		index = (index + direction + count) % count;
		if (TrySelect(index))
			return;
	}
}

bool TabInputField::TrySelect(int index)
{
	InputField& field = *inputFields[index];
	if (field.IsRunning())
		field.Select();
	return field.IsFocused();
}

} // namespace AccountScreens
