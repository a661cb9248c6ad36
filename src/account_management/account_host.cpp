/*
 * Checks that a host has what the account pages can't do without, and throws at the first member
 * that fails.
 */
#include "account_management/account_host.h"

namespace AccountScreens {

void AccountHost::Check() const
{
	const auto require = [](bool given, const char* name) {
		if (!given)
			throw std::invalid_argument(std::string("The host of the account pages gives no ") + name);
	};
	require(bool(logOut), "logOut");
	require(bool(closeMenu), "closeMenu");
	require(bool(canCloseOnNewSignIn), "canCloseOnNewSignIn");
	// The test before the && keeps an empty getter from being called, which would throw
	// std::bad_function_call without a name.
	require(getApi && getApi(), "getApi");
	// Only its presence is tested, because null is a proper answer here.
	require(bool(getVessaAccount), "getVessaAccount");
	require(getVessaAccountController && getVessaAccountController(), "getVessaAccountController");
	require(getAccountManagementConfig && getAccountManagementConfig(), "getAccountManagementConfig");
	require(bool(checkForProfanity), "checkForProfanity");
}

} // namespace AccountScreens
