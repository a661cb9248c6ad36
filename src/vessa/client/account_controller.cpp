/*
 * Takes a player from a token, a recovery code or a finished model to an account that the holder
 * keeps. The ways of signing in first require that there is no account and all end in Load, which
 * builds the account, hands it to the holder, watches it and raises NewVessaAccountEvent. Linking
 * and updating require an account instead. The holder pointer doubles as the sign of being active:
 * Deactivate clears it, so code that resumes after an await must look at it again.
 */
#include "vessa/client/account_controller.h"

#include "vessa/vessa_account.h"

namespace Vessa::Client {

VessaAccountController::VessaAccountController(std::shared_ptr<Api> vessa, IVessaAccountHolder& holder)
	: vessa(std::move(vessa)), holder(&holder)
{
	// The holder may have an account already; Watch accepts null when it has none.
	Watch(holder.GetVessaAccount());
	logger->Log(LogLevel::TRACE, "VessaAccountController:: instantiated");
}

Task<> VessaAccountController::LoginToAuthProvider(TokenPtr token, SignUp signUp)
{
	// A plain function and no coroutine, so a refusal is thrown at the call itself.
	RequireNoAccount();
	return Login(std::move(token), signUp);
}

Task<> VessaAccountController::LoginToAuthProvider(AuthProviderType providerType, SignUp signUp)
{
	// Checked before the provider is asked for a token. Load checks again, because an account may
	// have arrived in the meantime.
	RequireNoAccount();
	co_await Login(co_await GetAuthProviderToken(providerType), signUp);
}

Task<> VessaAccountController::LoginToAuthProvider(SignUp signUp)
{
	RequireNoAccount();
	return currentAuthProviderToken ? Login(currentAuthProviderToken, signUp) : Task<>();
}

Task<std::string> VessaAccountController::LogInToNewChildAccount()
{
	RequireNoAccount();
	const ChildVessaAccountModel model = co_await vessa->user_CreateChild.Call();
	// Load works on its own copy, so the recovery code can still be read from the model
	// afterwards.
	co_await Load(model);
	co_return model.recoveryCode;
}

Task<> VessaAccountController::LogInToExistingChildAccount(std::string recoveryCode)
{
	RequireNoAccount();
	co_await Load(co_await vessa->user_LoginRecovery.Call(recoveryCode));
}

Task<> VessaAccountController::LogPlayerIn(const VessaAccountModel& model)
{
	RequireNoAccount();
	return Load(model);
}

Task<> VessaAccountController::LinkToAuthProvider(const AuthenticationProviderToken& token)
{
	return RequireAccount()->LinkNewAuthProvider(token);
}

Task<> VessaAccountController::LinkToAuthProvider(AuthProviderType providerType)
{
	// Refuses before the provider is asked. The other overload looks the account up afresh once
	// the token is there.
	RequireAccount();
	co_await LinkToAuthProvider(*co_await GetAuthProviderToken(providerType));
}

void VessaAccountController::LoadNewVessaAccountDetails(const UserModel& newUserModel)
{
	RequireAccount()->UpdateInfo(newUserModel);
}

void VessaAccountController::Deactivate()
{
	// Cleared first, so that a Load waiting for its account stops when it resumes. Watch(nullptr)
	// then removes the listener, which holds a bare pointer to this controller.
	holder = nullptr;
	Watch(nullptr);
	NewVessaAccountEvent.Clear();
	VessaAccountModifiedEvent.Clear();
}

// Null means that nobody is signed in; a deactivated controller throws instead.
std::shared_ptr<VessaAccount> VessaAccountController::AccountWhileActive() const
{
	if (!holder)
		throw InvalidOperationException("VessaAccountController:: already deactivated");
	return holder->GetVessaAccount();
}

std::shared_ptr<VessaAccount> VessaAccountController::RequireAccount() const
{
	if (auto account = AccountWhileActive())
		return account;
	throw InvalidOperationException("Vessa Account doesn't exist");
}

void VessaAccountController::RequireNoAccount() const
{
	if (AccountWhileActive())
		throw InvalidOperationException("Vessa Account already exists");
}

Task<TokenPtr> VessaAccountController::GetAuthProviderToken(AuthProviderType providerType) const
{
	using enum AuthProviderType;
	if (providerType == EPIC || providerType == VESSA_CODE || providerType == NINTENDO)
		throw std::invalid_argument("undefined authentication provider " + ToString(providerType));
	const auto* provider = authenticationProviders.Find(providerType);
	if (!provider || !*provider)
		throw InvalidOperationException("This device cannot sign in with " + ToString(providerType));
	return (*provider)->AskForAuthToken();
}

Task<> VessaAccountController::Login(TokenPtr token, SignUp signUp)
{
	if (!token)
		throw std::invalid_argument("Signing in needs a token");
	logger->Log(LogLevel::DEBUG, "VessaAccountController:: LoginToAuthProvider...");
	// Kept before the first request, so that a failed attempt can be repeated by the overload that
	// takes no token.
	currentAuthProviderToken = token;
	if (signUp == SignUp::TryFirst)
		co_await vessa->TrySignUp(*token);
	co_await Load(co_await vessa->SignIn(*token));
}

Task<> VessaAccountController::Load(VessaAccountModel model)
{
	// The callers' own checks may lie before an await. When two logins overlap, one that gets here
	// after the other has set its account is refused.
	RequireNoAccount();
	logger->Log(LogLevel::DEBUG, "VessaAccountController:: got new Vessa account, dispatching to game...");
	const auto account = co_await vessa->InstantiateVessaAccount(std::move(model));
	// Deactivate may have run during the await. The new account then reaches neither the holder
	// nor the listeners.
	if (!holder)
		co_return;

	// The holder keeps the account also when its first sync fails, so changes must be saved from now on.
	const Task<> synced = holder->SetVessaAccount(account);
	// SetVessaAccount runs the holder's code, which may have deactivated the controller.
	if (holder)
		Watch(account);
	// A failed sync is thrown here, so NewVessaAccountEvent is raised only after a successful one.
	co_await synced;
	NewVessaAccountEvent(*account);
}

void VessaAccountController::Watch(std::shared_ptr<VessaAccount> account)
{
	// One account is watched at a time. The old listener must go before its id is overwritten, or
	// it could no longer be removed.
	if (watched)
		watched->ModifiedEvent.Remove(watcher);
	watched = std::move(account);
	if (watched)
		watcher = watched->ModifiedEvent.Add([this](VessaAccount& changed) { VessaAccountModifiedEvent(changed); });
}

} // namespace Vessa::Client
