#pragma once

#include "menus/framework/menu.h"
#include "menus/startup/quit_popup.h"
#include "menus/widgets/busy.h"

class ZuvPlayer;

// The game's face. It says who is signed in, and its Play button is the one way to a player who is ready.
class TitleScreen : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override;
	bool HasCustomEscKey() override;

	Ref<SceneObject> loggedIn;
	Ref<SceneObject> logIn;
	Ref<SceneObject> loading;
	Ref<Button> playBtn;
	Ref<Button> playedBeforeBtn;
	Ref<Text> loginName;
	Ref<Text> copyrightText;
	Ref<QuitPopup> quitPopup;

	FIELDS_WITH_BASE(Menu, loggedIn, logIn, loading, playBtn, playedBeforeBtn, loginName, copyrightText, quitPopup)

protected:
	void OnStart() override;
	void OnEnable() override { UpdateLoginDetails(); }

private:
	void UpdateLoginDetails();
	void PlayClicked();
	Task<> PlayAsync();
	Task<> Play();
	Task<> OnIvePlayedBeforeClicked();
	Task<> SignIn();
	Task<> LoadPlayer();
	Task<> Report(std::exception_ptr failure);

	// Kept after a failure, so that the next Play need not load it again.
	std::shared_ptr<ZuvPlayer> player;
	BusyFlag busy;
};
