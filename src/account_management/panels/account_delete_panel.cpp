/*
 * Asks the player to confirm, sends the request to delete the account, and shows icons of the
 * games it was given. OnOpen asks for the password or the user id depending on HasPloveProvider,
 * and DeleteAccount makes the same choice again when it sends, so the two must stay in step. The
 * icons load in a task that nobody awaits, beside the rest of the page. Code that follows a wait
 * checks Exists() before it touches the page.
 */
#include "account_management/panels/account_delete_panel.h"

#include "account_management/account_calls.h"
#include "account_management/panels/account_info_panel.h"
#include "account_management/typed_input.h"
#include "engine/scene/templates.h"
#include "engine/system/user_folders.h"
#include "settings/document/account_config.h"
#include "vessa/vessa_account.h"

namespace AccountScreens {

REGISTER_KINDS(AccountDeletePanel);

Task<std::shared_ptr<const Picture>> GameIconLoader::GetOrDownloadImage(std::string url, Vessa::Client::TaskCache& cache)
{
	constexpr float kIconMinutes = 10;

	// The cache key is the bare file name: "icons/7.png?v=2" is cut to "icons/7.png" and then to
	// "7.png". The query still goes out with the full url, but two urls that differ only there
	// share one entry.
	const std::string path = url.substr(0, url.find_first_of("?#"));
	const auto loader = std::make_shared<Vessa::Client::LocalStorageBackedHttpDataLoader>(url, UserFolders::Temporary());
	loader->checkBeforeKeeping = Picture::FromBytes;
	const std::string bytes = co_await cache.Get(path.substr(path.rfind('/') + 1), kIconMinutes, loader);
	co_return bytes.empty() ? nullptr : Picture::FromBytes(bytes);
}

void AccountDeletePanel::AwakePanel()
{
	Bind(*confirmBtn, &AccountDeletePanel::DeleteAccount);
	Bind(*goBackBtn, &AccountDeletePanel::GoBack);
	SubmitWith(*confirmBtn, {confirmationInputField});
}

void AccountDeletePanel::OnOpen()
{
	const auto account = Controller().Account();
	const bool byPassword = HasPloveProvider(*account);
	confirmationTxt->SetText(byPassword
			? GetLocalizedString("AccountDeleteConfirmPassword")
			: Controller().GetLocalizedString("AccountDeleteConfirmUserId", account->Info().shortCode));
	confirmationInputField->password = byPassword;
	confirmationInputField->SetText({});
	LoadGameIcons();
}

Task<> AccountDeletePanel::LoadGameIcons()
{
	if (Controller().Config().GameIconUrl.empty())
		co_return QMDebug::LogError("Invalid game icon url @ SKU settings!");
	if (PanelData.AccountGames.empty())
		QM_VERBOSE(QMDebug::Log("Account with no games???"));

	// Walks a copy, because PanelData can change while an icon is awaited. An id enters the set
	// before its load starts, so a duplicate, or a second run after reopening, adds no second
	// icon.
	for (const int gameId : std::vector(PanelData.AccountGames)) {
		try {
			if (Exists() && InstantiatedIconIds.insert(gameId).second)
				co_await LoadGameIcon(gameId);
		} catch (const std::exception& failure) {
			if (Exists())
				QMDebug::LogErrorFormat("Failed loading icon for Game ID {}! {}", gameId, failure.what());
		}
	}
}

Task<> AccountDeletePanel::LoadGameIcon(int gameId)
{
	const std::string url = StringFormat(Controller().Config().GameIconUrl, gameId);
	const auto picture = co_await GameIconLoader::GetOrDownloadImage(url, GameIconsTaskCache);
	if (!picture)
		throw std::runtime_error(fmt::format("Null texture for Game ID {}", gameId));
	if (!Exists())
		co_return;

	Image& icon = Instantiate(*gameIconTemplate, gameIconTemplate->Object().Parent());
	icon.Object().name = fmt::format("GameIcon_{}", gameId);
	icon.sprite = Sprite(picture);
	icon.Object().SetActive(true);
}

Task<> AccountDeletePanel::DeleteAccount()
{
	using enum Vessa::User_Delete::ConfirmationType;
	const auto account = Controller().Account();
	const bool byPassword = HasPloveProvider(*account);

	// Blanks around a password are part of it.
	const std::string confirmation = byPassword ? confirmationInputField->GetText() : TrimmedText(*confirmationInputField);
	if (byPassword && confirmation.empty())
		co_return Controller().ShowMessage("Error", "EmailInvalidPassword");

	try {
		// The answer is the time left until removal. Zero or less counts as a failure, so the host
		// hears of positive times only.
		const TimeSpan timeLeft = co_await account->user_Delete.Call(confirmation, byPassword ? EMAIL_PASSWORD : SHORTCODE_CRC);
		if (timeLeft <= TimeSpan())
			throw std::runtime_error("Something failed deleting your account...");
		if (Exists())
			Raise(Controller().Host().onRemovalChanged, timeLeft);
	} catch (const Vessa::InvalidRequestException& refusal) {
		// Only a refused password becomes a message here. Other refusals, and a refused user id,
		// go on to the caller.
		if (!Exists() || !byPassword || refusal.type != "ERR_USER_CANT_DELETE_CONFIRMATION")
			throw;
		co_return Controller().ShowMessage("Error", "EmailInvalidPassword");
	} catch (const Vessa::NetworkException&) {
		// It may be only the reply that was lost, and the player must not believe the account safe.
		if (Exists())
			Controller().GetPanel<AccountInfoPanel>().ClearCaches();
		throw;
	}
	if (!Exists())
		co_return;
	confirmationInputField->SetText({});
	// Cleared before going back, so that the info page asks for the new deletion state instead of
	// showing the old one.
	Controller().GetPanel<AccountInfoPanel>().ClearCaches();
	GoBack();
}

} // namespace AccountScreens
