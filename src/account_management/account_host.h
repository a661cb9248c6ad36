#pragma once

#include "engine/core/enum.h"
#include "engine/core/task.h"

struct AccountManagementConfig;

namespace Vessa {
class Api;
class VessaAccount;
struct UserModel;
} // namespace Vessa

namespace Vessa::Client {
class VessaAccountController;
}

namespace AccountScreens {

// A member's name is also the key of its button's text.
NAMED_ENUM(SignInProvider, int32_t, LinkingCode, Email, Apple, GameCenter, Steam, GooglePlay);

// What signing in needs of a store's own games service.
class IGamesServices {
public:
	struct LocalUser {
		std::string id;
		std::string name;
	};

	static constexpr std::string_view kSuccess = "Success";

	virtual ~IGamesServices() = default;

	// Does nothing when it is active already.
	virtual void Activate() = 0;
	virtual bool IsAuthenticated() const = 0;

	// Asks the player, and gives the name of the outcome.
	virtual Task<std::string> ManuallyAuthenticate() = 0;
	virtual LocalUser User() const = 0;
};

// All that the account pages know of the game. The getters are asked at every use.
struct AccountHost {
	// Throws std::invalid_argument, with the name of the first that is missing or gives nothing.
	void Check() const;

	std::function<void()> logOut;
	std::function<void()> closeMenu;
	std::function<bool()> canCloseOnNewSignIn;
	std::function<Vessa::Api*()> getApi;

	// Null while nobody is signed in.
	std::function<std::shared_ptr<Vessa::VessaAccount>()> getVessaAccount;
	std::function<Vessa::Client::VessaAccountController*()> getVessaAccountController;
	std::function<const AccountManagementConfig*()> getAccountManagementConfig;
	std::function<Task<bool>(std::string)> checkForProfanity;

	// The rest may be left out. A user is null after a sign-in that changed no profile.
	std::function<void(const Vessa::UserModel*)> onUserUpdated;
	std::function<void(const Vessa::UserModel*)> onUserLoggedin;
	std::function<void(std::exception_ptr, const std::string& buttonName)> onExceptionCaught;

	// The account will be removed after that time, or is to stay after all.
	std::function<void(std::optional<TimeSpan> timeLeft)> onRemovalChanged;
	std::function<void()> playClickSound;
	std::function<void()> onAgeGateShown;
	std::function<void(int age)> onAgeGatePassed;
	std::function<void()> onRegistrationAccepted;
	std::function<void(SignInProvider)> onLoginProviderSelected;

	// Whether the player probably has no account yet. A form that can make one then opens on that.
	std::function<bool()> isNewcomer = [] { return false; };

	// How many lines of an unknown failure the player is shown. A negative number changes nothing.
	std::optional<int> maxErrorLinesOverride;

	// Otherwise neither linking another device nor letters are offered or spoken of: to the support, a parent or the player.
	bool reachesOthers = true;

	// Without it, signing in through the store is not offered.
	std::shared_ptr<IGamesServices> gamesServices;
};

// Calls one of the callbacks that may be left out.
template <class Callback, class... Args>
void Raise(const Callback& callback, Args&&... arguments)
{
	if (callback)
		callback(std::forward<Args>(arguments)...);
}

// A failure of the account pages' own. Where there is a text for its key, the player is shown that.
struct AccountManagementException : std::runtime_error {
	explicit AccountManagementException(const std::string& key) : std::runtime_error(key), ErrorMessageLocKey(key) {}

	static AccountManagementException UnknownError() { return AccountManagementException("UNKNOWN_ERROR"); }

	std::string ErrorMessageLocKey;
};

} // namespace AccountScreens
