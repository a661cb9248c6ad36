#pragma once

#include "account_management/panels/panel.h"
#include "engine/ui/toggle.h"
#include "vessa/authentication/tokens.h"

namespace AccountScreens {

// The steps of signing in, which are the same for every provider. A derived page supplies the credential.
class SignInPanel : public AccountManagementPanel<> {
public:
	// Whether this device can sign in so.
	virtual bool IsAvailable() const { return true; }

	// A page with a spinner in place of a button signs in as soon as it opens.
	bool HasAutoLogin() const { return !submitBtn; }

	SignInProvider signInProvider = SignInProvider::Email;
	Ref<Text> titleText;
	Ref<AsyncButton> submitBtn;
	Ref<SceneObject> autoLoadingSpinner;

	FIELDS(signInProvider, titleText, Optional(submitBtn), Optional(autoLoadingSpinner))

protected:
	void AwakePanel() override;
	void OnOpen() override;

	virtual std::string TitleLocKey() const { return "SigninInWith" + ToString(signInProvider); }
	virtual bool CanTryCreateFirst() const { return true; }

	// Null while the player has not given enough.
	virtual Task<Vessa::TokenPtr> GetAuthToken() = 0;
	virtual Task<> LoginWith(Vessa::TokenPtr token);

	// Fills in the profile once the player is signed in. Gives the user if that changed anything.
	virtual Task<std::optional<Vessa::UserModel>> UpdatePlayer() { co_return std::nullopt; }

private:
	Task<> Login();
	Task<> LoginAsync();

	Task<> autoLogin;
};

// Signs in with an address and a password, or makes an account of them.
class EmailSignInPanel : public SignInPanel {
public:
	Ref<InputField> emailInputField;
	Ref<InputField> passwordInputField;
	Ref<InputField> playerNameInputField;
	Ref<Text> nameNote;
	Ref<Toggle> signInAccountToggle;
	Ref<Toggle> newAccountToggle;
	Ref<Toggle> subscribeToMarketingToggle;
	Ref<AsyncButton> resetPasswordBtn;

	FIELDS_WITH_BASE(SignInPanel, emailInputField, passwordInputField, playerNameInputField, nameNote, signInAccountToggle,
		newAccountToggle, subscribeToMarketingToggle, resetPasswordBtn)

protected:
	void AwakePanel() override;
	void OnOpen() override;
	std::string TitleLocKey() const override { return newAccountToggle->IsOn() ? "CreateAccount" : "Login"; }

	// It would go on with an account that exists, and a family may share the address and the password.
	bool CanTryCreateFirst() const override { return false; }
	Task<Vessa::TokenPtr> GetAuthToken() override;
	Task<> LoginWith(Vessa::TokenPtr token) override;
	Task<std::optional<Vessa::UserModel>> UpdatePlayer() override;

private:
	struct NewProfile {
		std::string displayName;
		bool subscribes = false;
	};

	void NewAccountToggleChanged();
	Task<> ResetPassword();

	// As the form stood when it was sent; none for an account that exists.
	std::optional<NewProfile> newProfile;
};

// Signs in with a code from another device, or with a child's recovery code.
class VessaCodeSignInPanel : public SignInPanel {
public:
	Ref<InputField> codeInputField;
	Ref<SceneObject> linkingNote;

	FIELDS_WITH_BASE(SignInPanel, codeInputField, linkingNote)

protected:
	void AwakePanel() override;
	void OnOpen() override;
	std::string TitleLocKey() const override { return "LinkingCode"; }
	Task<Vessa::TokenPtr> GetAuthToken() override;
	Task<> LoginWith(Vessa::TokenPtr token) override;

private:
	void ValidateCodeInput();
};

// Signs in as the player whom the store's games service knows.
class GooglePlaySignInPanel : public SignInPanel {
public:
	bool IsAvailable() const override { return Controller().Host().gamesServices != nullptr; }

protected:
	Task<Vessa::TokenPtr> GetAuthToken() override;
};

} // namespace AccountScreens
