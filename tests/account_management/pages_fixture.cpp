/*
 * Sets up the account pages without the game and gives the tests their hands and eyes. The
 * constructor loads the texts and builds a host whose functions return this object's members or
 * add a note to heard. Show creates the pages and hands them that host, so it has to come before
 * the helpers that press, type or read. Input helpers end by letting time pass, so the next line
 * sees the outcome.
 */
#include "account_management/pages_fixture.h"

#include "account_management/panels/panel.h"
#include "account_management/popups.h"
#include "common/localisation/localization_manager.h"

using namespace AccountScreens;

AccountPagesTest::AccountPagesTest()
{
	LocalizationManager::Instance().Initialise();
	Finish(LocalizationManager::Instance().LoadAsync(Language::English));
	// IVessaAccountHolder is a private base, so the cast has to be made here: make_shared could
	// not convert to it.
	controller = std::make_shared<Vessa::Client::VessaAccountController>(api, static_cast<IVessaAccountHolder&>(*this));

	// A user that is null is noted as "nobody".
	const auto nameOf = [](const Vessa::UserModel* user) { return user ? user->displayName : "nobody"; };
	// The getters look up the members when called, so a test may replace the account under open
	// pages. Closing is just noted, and the pages stay.
	host = {
		.logOut = [this] { heard.push_back("log out"); },
		.closeMenu = [this] { heard.push_back("close"); },
		.canCloseOnNewSignIn = [] { return false; },
		.getApi = [this] { return api.get(); },
		.getVessaAccount = [this] { return account; },
		.getVessaAccountController = [this] { return controller.get(); },
		.getAccountManagementConfig = [this] { return &config; },
		.checkForProfanity = [](std::string name) { return TaskFromResult(name == "Bilge"); },
		.onUserUpdated = [=, this](auto* user) { heard.push_back("updated " + nameOf(user)); },
		.onUserLoggedin = [=, this](auto* user) { heard.push_back("signed in " + nameOf(user)); },
		.onAgeGateShown = [this] { heard.push_back("asked age"); },
		.onAgeGatePassed = [this](int age) { heard.push_back("age " + std::to_string(age)); },
		.onRegistrationAccepted = [this] { heard.push_back("accepted"); },
		.onLoginProviderSelected = [this](SignInProvider provider) { heard.push_back(ToString(provider)); },
	};
}

AccountPagesTest::~AccountPagesTest()
{
	// The controller refers to this object as its account holder, so it is stopped before the
	// members go.
	controller->Deactivate();
}

Task<> AccountPagesTest::SetVessaAccount(std::shared_ptr<Vessa::VessaAccount> signedIn)
{
	account = std::move(signedIn);
	return {};
}

void AccountPagesTest::Show()
{
	SceneObject& canvas = Templates::InstantiateText(R"({"layer": "UI", "Canvas": {}})");
	pages = Templates::Instantiate("account/pages", &canvas).GetComponent<AccountManagement>();
	// Must come before time passes, or the pages would start without a host.
	pages->Initialize(host);
	Settle();
}

void AccountPagesTest::ShowProviders()
{
	Show();
	player.Type("30");
	PressKey(Key::Enter);
	Press("agreeBtn");
}

void AccountPagesTest::ShowSignedIn(const TestAccount& who)
{
	const auto token = std::make_shared<Vessa::EmailToken>();
	token->email = who.email;
	token->password = who.password;
	// Goes past the pages, so heard is still empty when they open.
	Finish(controller->LoginToAuthProvider(token, Vessa::Client::VessaAccountController::SignUp::TryFirst));
	Show();
}

void AccountPagesTest::Press(std::string_view path)
{
	Click(path);
	Settle();
}

void AccountPagesTest::PressKey(Key key)
{
	InputFeed::Press(key);
	Step();
	// No menu passes Escape on here, so the pages are told directly, while the key is still down.
	if (key == Key::Escape)
		pages->EscapePressed();
	InputFeed::Release(key);
	Settle();
}

void AccountPagesTest::Fill(std::string_view field, std::string text)
{
	Press(field);
	player.PressKeys({Key::Control, Key::A});
	player.PressKeys({Key::Backspace});
	player.Type(std::move(text));
}

std::string AccountPagesTest::TextOf(std::string_view path)
{
	return Find(path).FindBelow<Text>()->PlainText();
}

bool AccountPagesTest::IsShown(std::string_view path)
{
	try {
		// Find throws when nothing is at the path, which here simply means "not shown".
		return Find(path).Exists();
	} catch (const ScriptError&) {
		return false;
	}
}

std::string AccountPagesTest::Page() const
{
	// Two panels open at once would give both names in one string, so comparing with a single name
	// also shows that no other is open.
	std::string names;
	for (const auto* panel : pages->Object().FindAllBelow<IAccountManagementPanel>())
		names += panel->Object().name;
	return names;
}

std::string AccountPagesTest::Popup() const
{
	const auto shown = pages->Object().FindAllBelow<AccountManagementPopup>();
	return shown.empty() ? "" : shown.back()->bodyText->GetText();
}

void AccountPagesTest::Dismiss(std::string_view key)
{
	// Compares the beginning, since a detail may follow the text. A wrong text fails the test but
	// the popup is still closed, so the following steps can run.
	EXPECT_THAT(Popup(), testing::StartsWith(pages->GetLocalizedString(key))) << key;
	PressKey(Key::Enter);
}
