#pragma once

#include "account_management/panels/panel.h"
#include "vessa/client/caching/task_cache.h"

#include <set>

namespace AccountScreens {

struct AccountDeletePanelData {
	std::vector<int> AccountGames;
};

// Asks for the account to be deleted, which the service does only after a while. The player confirms with the password or,
// without one, with the user id.
class AccountDeletePanel : public AccountManagementPanel<AccountDeletePanelData> {
public:
	Ref<Text> confirmationTxt;
	Ref<InputField> confirmationInputField;
	Ref<AsyncButton> confirmBtn;
	Ref<AsyncButton> goBackBtn;

	// Inactive; copied beside itself for each game.
	Ref<Image> gameIconTemplate;

	FIELDS(confirmationTxt, confirmationInputField, confirmBtn, goBackBtn, gameIconTemplate)

protected:
	void AwakePanel() override;
	void OnOpen() override;

private:
	Task<> LoadGameIcons();
	Task<> LoadGameIcon(int gameId);
	Task<> DeleteAccount();

	Vessa::Client::TaskCache GameIconsTaskCache;
	std::set<int> InstantiatedIconIds;
};

namespace GameIconLoader {

// Null for an empty file. The device keeps a copy.
Task<std::shared_ptr<const Picture>> GetOrDownloadImage(std::string url, Vessa::Client::TaskCache& cache);

} // namespace GameIconLoader

} // namespace AccountScreens
