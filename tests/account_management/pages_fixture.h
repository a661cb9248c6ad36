#pragma once

#include "account_management/account_management.h"
#include "engine/ui/input_field.h"
#include "settings/document/account_config.h"
#include "support/display/fixture.h"
#include "support/local_services/local_services_test.h"
#include "vessa/client/account_controller.h"
#include "vessa/vessa_account.h"

// The account pages against the real local services, under a host that is no game and notes what it is told.
class AccountPagesTest : public DisplayTest, public TestServices, private Vessa::Client::IVessaAccountHolder {
protected:
	AccountPagesTest();
	~AccountPagesTest() override;

	// Makes the pages, with the host and the configuration as they stand.
	void Show();
	void ShowProviders();
	void ShowSignedIn(const TestAccount& who);

	// Each lets the replies come, and so much time pass that the next click is not a double one.
	void Press(std::string_view path);
	void PressKey(Key key);
	void Settle() { Wait(600ms); }

	// Replaces the field's text, as a player would.
	void Fill(std::string_view field, std::string text);
	void Answer(const std::string& path, const std::string& data) { wire->Answer(path, TestWire::Signed(data)); }

	static std::string TextOf(std::string_view path);
	static std::string Typed(std::string_view field) { return Find<InputField>(field).GetText(); }
	static std::string Focused() { return Focus::Holder() ? Focus::Holder()->Object().name : ""; }
	static bool IsShown(std::string_view path);

	// The name of the open panel, and the body of the front popup or nothing.
	std::string Page() const;
	std::string Popup() const;

	// Closes the popup with Enter, and fails unless it had this key's text.
	void Dismiss(std::string_view key);

	AccountManagementConfig config;
	AccountScreens::AccountHost host;
	Ref<AccountScreens::AccountManagement> pages;
	std::shared_ptr<Vessa::VessaAccount> account;
	std::vector<std::string> heard;

private:
	std::shared_ptr<Vessa::VessaAccount> GetVessaAccount() const override { return account; }
	Task<> SetVessaAccount(std::shared_ptr<Vessa::VessaAccount> signedIn) override;

	const std::shared_ptr<Vessa::Api> api = MakeApi();
	std::shared_ptr<Vessa::Client::VessaAccountController> controller;
};
