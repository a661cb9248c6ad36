#pragma once

#include "vessa/authentication/tokens.h"
#include "vessa/client/synced_files/synced_file.h"

namespace Vessa::Client {

// Signs one player in to an account, and links further providers to it. Signing in with an account, linking without one, and
// anything after Deactivate is an InvalidOperationException.
class VessaAccountController : public KeptByTasks {
public:
	enum class SignUp { No, TryFirst };

	// The holder deactivates the controller before it goes.
	VessaAccountController(std::shared_ptr<Api> vessa, IVessaAccountHolder& holder);

	Task<> LoginToAuthProvider(TokenPtr token, SignUp signUp);
	Task<> LoginToAuthProvider(AuthProviderType providerType, SignUp signUp);

	// Tries the last token again, if there was one.
	Task<> LoginToAuthProvider(SignUp signUp);

	// Gives the recovery code.
	Task<std::string> LogInToNewChildAccount();
	Task<> LogInToExistingChildAccount(std::string recoveryCode);

	// For a caller that has signed in by itself.
	Task<> LogPlayerIn(const VessaAccountModel& model);

	Task<> LinkToAuthProvider(const AuthenticationProviderToken& token);
	Task<> LinkToAuthProvider(AuthProviderType providerType);
	void LoadNewVessaAccountDetails(const UserModel& newUserModel);

	void Deactivate();

	// The host puts in the platforms that it has.
	AuthenticationProvidersCollection authenticationProviders;

	Event<VessaAccount&> NewVessaAccountEvent;
	Event<VessaAccount&> VessaAccountModifiedEvent;
	const std::shared_ptr<Logger> logger = std::make_shared<Logger>();

private:
	std::shared_ptr<VessaAccount> AccountWhileActive() const;
	std::shared_ptr<VessaAccount> RequireAccount() const;
	void RequireNoAccount() const;

	Task<TokenPtr> GetAuthProviderToken(AuthProviderType providerType) const;
	Task<> Login(TokenPtr token, SignUp signUp);
	Task<> Load(VessaAccountModel model);
	void Watch(std::shared_ptr<VessaAccount> account);

	const std::shared_ptr<Api> vessa;

	// Null once deactivated.
	IVessaAccountHolder* holder;
	TokenPtr currentAuthProviderToken;
	std::shared_ptr<VessaAccount> watched;
	ListenerId watcher = 0;
};

} // namespace Vessa::Client
