#pragma once

#include "account_management/account_management.h"
#include "menus/framework/menu.h"

struct ZuvAccountManagementScreenData : MenuData {
	explicit ZuvAccountManagementScreenData(bool closeAfterSignIn = false, bool isNewcomer = false)
		: closeAfterSignIn(closeAfterSignIn), isNewcomer(isNewcomer)
	{}

	bool closeAfterSignIn;

	// Nothing speaks of an account that the player might have.
	bool isNewcomer;
};

// The harbour master's office, where a player signs in and looks after the account. It joins the account pages to the game,
// and needs a player: open it only after Game::LoadPlayer.
class ZuvAccountManagementScreen : public Menu {
public:
	// Restarts the game with nobody signed in.
	static void LogOut();

	// The account pages decide what Escape closes.
	bool HasCustomEscKey() override;

	// The name that the account pages reported last; empty at first and after a log-out. The title prefers it to the stored one.
	static inline std::string DisplayNameOverride;

	Ref<AccountScreens::AccountManagement> accountManagement;

	FIELDS_WITH_BASE(Menu, accountManagement)

protected:
	void OnCreate() override;

private:
	bool CanCloseOnNewSignIn() const;
	bool IsNewcomer() const;
};
