#pragma once

#include "data/ids.h"
#include "engine/ui/input_field.h"
#include "engine/ui/widget.h"

// Asks for a friend's code, and leads through the deck choice to the lobby. Its template is "lobby/join_popup"; it is shown
// by making its object active.
class JoinPrivateMatchPopup : public Component {
public:
	static constexpr int kPrivateMatchCodeLength = 6;

	void Init(std::function<void(GameType)> setGameType) { SetGameType = std::move(setGameType); }

	Ref<InputField> matchCodeInput;
	Ref<Button> submitBtn;
	std::vector<Ref<Button>> closeBtns;
	Ref<SceneObject> lettersOnlyNote;

	FIELDS(matchCodeInput, submitBtn, closeBtns, lettersOnlyNote)

protected:
	void OnCreate() override;
	void OnEnable() override;

private:
	Task<> FocusInput();
	void OnInputStrChanged(const std::string& inputString);
	void SubmitClicked();

	std::function<void(GameType)> SetGameType;
};
