#pragma once

#include "engine/ui/input_field.h"
#include "menus/inbox/inbox_row.h"
#include "menus/inbox/message_popup.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"

// The main menu's inbox: letters and gifts in one list, and a field for gift codes. It asks for the list once, when it starts,
// and lives on while its panel is hidden, for the badge on its button.
class InboxUI : public Component {
public:
	void TogglePanel();

	// Brings the rows and the badge up to date with the save and the language.
	void Refresh();

	// Once the list is there, opens the latest patch notes if they are unread.
	Task<> TryShowPatchNotes();

	Ref<Button> inboxbtn;
	Ref<NotificationPip> pendingTxt;

	Ref<SceneObject> inboxPanel;
	Ref<Button> closeInboxBtn;
	Ref<Button> inboxBg;
	Ref<ItemList> container;
	Ref<SceneObject> emptyItem;
	Ref<SceneObject> inboxLoading;
	Ref<SceneObject> inboxLoadingFailed;

	Ref<Button> claimAll;
	Ref<InputField> codeInputField;
	Ref<Button> claimCodeBtn;
	Ref<BusyCover> claiming;

	Ref<ImageMessagePopup> letterPopup;
	Ref<MessagePopup> errorPopup;

	FIELDS(Optional(inboxbtn), Optional(pendingTxt), inboxPanel, closeInboxBtn, inboxBg, container, emptyItem, inboxLoading,
		inboxLoadingFailed, claimAll, codeInputField, claimCodeBtn, claiming, letterPopup, errorPopup)

protected:
	void OnStart() override;

private:
	using ClaimResult = User::PlayerGiftManager::ClaimResult;

	struct ClaimError {
		std::string message;
		std::string codeLine;
	};

	Task<> CheckForGifts();
	void AddRow(Mail mail);
	void OpenMail(const Mail& letter);
	void BinClicked(InboxRow& row);
	void DeleteEntry(InboxRow& row);
	std::vector<InboxRow*> Rows() const;

	// These are in inbox_claims.cpp.
	void ValidateInput(const std::string& text);
	void InputClipboard();
	std::vector<std::string> UnclaimedCodes() const;
	Task<> ClaimCode();
	Task<> ClaimGifts(std::vector<std::string> codes);
	void ClaimedCode(const ClaimResult& result, const Orvel::RewardTable& rewards, const std::string& code);
	void ShowOutcome();
	void ShowPendingRewards();

	// The screen lasts no longer than its player's run.
	std::shared_ptr<ZuvPlayer> player;
	bool loadEnded = false;

	// What claims have brought, and the player has not been shown yet.
	Orvel::RewardTable pendingRewards;
	std::optional<ClaimError> pendingError;
};
