#pragma once

#include "common/localisation/localised_text.h"
#include "engine/ui/widget.h"

// The code of a private match. Its host may copy it, and hide it from whoever watches the screen.
class PrivateMatchCode : public Component {
public:
	enum class Role { Host, Guest };

	// A host's is empty while there is none.
	void Show(std::string newCode, Role newRole);

	Ref<QM_TextUI> privateMatchCodeTxt;
	Ref<SceneObject> hostTools;
	Ref<Button> showHideCodeBtn;
	Ref<SceneObject> showCodeImg;
	Ref<SceneObject> hideCodeImg;
	Ref<Button> copyCodeToClipboardBtn;
	Ref<SceneObject> copyCodeToClipboardTick;

	FIELDS(privateMatchCodeTxt, hostTools, showHideCodeBtn, showCodeImg, hideCodeImg, copyCodeToClipboardBtn,
		copyCodeToClipboardTick)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void Refresh();
	void ShowHidePrivateCode();
	void CopyCodeToClipboard();

	std::string code;
	Role role = Role::Host;
	TimeSpan nextLookAtClipboard = {};
};
