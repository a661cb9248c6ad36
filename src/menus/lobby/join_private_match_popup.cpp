/*
 * Takes a match code from the clipboard or the keyboard and turns it into a lobby record. Both
 * sources pass through OnInputStrChanged, which cleans the text and sets the button and the note.
 * SubmitClicked checks the code once more, then opens the deck choice, whose callback opens the
 * lobby.
 */
#include "menus/lobby/join_private_match_popup.h"

#include "audio/audio.h"
#include "common/basics/strings.h"
#include "common/basics/task_extensions.h"
#include "common/text/unicode.h"
#include "engine/graphics/screen.h"
#include "engine/ui/input_field.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/deck_select.h"
#include "settings/string_validator.h"

namespace {

bool IsCode(std::string_view text)
{
	return text.size() == JoinPrivateMatchPopup::kPrivateMatchCodeLength && StringValidator::IsAlpha(text);
}

} // namespace

void JoinPrivateMatchPopup::OnCreate()
{
	for (const Ref<Button>& button : closeBtns) {
		Listen(button->onClick, [this] {
			Audio::PlayClick();
			Object().SetActive(false);
		});
	}
	Listen(submitBtn->onClick, &JoinPrivateMatchPopup::SubmitClicked);
	Listen(matchCodeInput->onSubmit, &JoinPrivateMatchPopup::SubmitClicked);
	Listen(matchCodeInput->onValueChanged, &JoinPrivateMatchPopup::OnInputStrChanged);
	OnInputStrChanged("");
}

void JoinPrivateMatchPopup::OnEnable()
{
	// The text in the field stays unless the clipboard holds a whole code.
	if (const std::string copied = Clipboard::Get(); IsCode(Strings::Trim(copied)))
		OnInputStrChanged(copied);
	TaskExtensions::RunAsync(FocusInput());
}

Task<> JoinPrivateMatchPopup::FocusInput()
{
	co_await NextFrame();
	if (!Exists() || !IsRunning())
		co_return;

	// What is filled in may be the code of the last match, so typing replaces it.
	matchCodeInput->Select();
}

void JoinPrivateMatchPopup::OnInputStrChanged(const std::string& inputString)
{
	std::string_view text = Strings::Trim(inputString);

	// A code that is pasted beside an older one takes its place.
	const std::string clipboard = text.size() > kPrivateMatchCodeLength ? Clipboard::Get() : "";
	// With ABCDEF in the field and GHIJKL pasted behind it, text has 12 letters; the clipboard's
	// GHIJKL is found in it and is kept alone.
	if (const std::string_view copied = Strings::Trim(clipboard); IsCode(copied) && text.find(copied) != text.npos)
		text = copied;
	const std::string code = Unicode::ToUpper(StringValidator::Validate(text, kPrivateMatchCodeLength));
	// This method listens to onValueChanged, so a notifying setter would call it again.
	matchCodeInput->SetTextWithoutNotify(code);
	matchCodeInput->SetCaretPosition(std::ssize(code));
	submitBtn->interactable = code.size() == kPrivateMatchCodeLength;
	lettersOnlyNote->SetActive(!code.empty() && !StringValidator::IsAlpha(code));
}

void JoinPrivateMatchPopup::SubmitClicked()
{
	Audio::PlayClick();
	const std::string code = matchCodeInput->GetText();
	// The field's onSubmit also leads here, whatever the button's state, so an unfinished code
	// must be stopped.
	if (!IsCode(code))
		return;
	if (SetGameType)
		SetGameType(GameType::PrivateMatch);

	// The code is copied, as the callback may run after this popup is gone.
	const auto join = [code](const DeckSaveData& deck) {
		GoTo(MenuNames::Lobby, std::make_shared<JoinPrivateLobbyMenuData>(PlayerWithDeck(deck), code, GameInfo::PrivateMatch));
	};
	GoTo(MenuNames::DeckSelect, std::make_shared<DeckSelect::DeckSelectMenuData>(join, GameType::PrivateMatch));
}

REGISTER_KINDS(JoinPrivateMatchPopup);
