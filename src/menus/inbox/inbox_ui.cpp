/*
 * Builds the inbox list once and then keeps it in step with the save. Starting connects the
 * buttons and asks for gifts; if that succeeds, what ListMail returns becomes rows, and afterwards
 * rows are only removed. Opening a letter or deleting an entry changes the player's data first and
 * then calls Refresh, which works out the rows' state, the badge and the claim button anew.
 */
#include "menus/inbox/inbox_ui.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "menus/framework/menu_popups.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/zuv_player.h"

void InboxUI::OnStart()
{
	player = Game::PlayerWithWallets();
	if (!player)
		return;

	for (const Ref<Button>& button : {inboxbtn, closeInboxBtn, inboxBg})
		Listen(button->onClick, &InboxUI::TogglePanel);
	Listen(claimAll->onClick, [this] { ClaimGifts(UnclaimedCodes()); });
	Listen(claimCodeBtn->onClick, &InboxUI::ClaimCode);
	Listen(codeInputField->onSubmit, &InboxUI::ClaimCode);
	Listen(codeInputField->onValueChanged, &InboxUI::ValidateInput);
	Listen(codeInputField->onSelect, &InboxUI::InputClipboard);
	Listen(errorPopup->closedPanel, &InboxUI::ShowPendingRewards);
	Listen(player->gifting->claimResults, &InboxUI::ClaimedCode);
	Refresh();
	CheckForGifts();
}

void InboxUI::TogglePanel()
{
	Audio::PlayClick();
	inboxPanel->SetActive(!inboxPanel->IsActive());
}

void InboxUI::Refresh()
{
	const std::vector<InboxRow*> rows = Rows();
	for (InboxRow* row : rows)
		row->Refresh(*player);
	// Counted from the save and not from the rows, so the badge already shows unread letters while
	// the list is loading or after it has failed.
	pendingTxt->ShowCount(
		std::ranges::count_if(ListMail(*player), [this](const Mail& letter) { return !letter.IsClaimed(*player); }));
	claimAll->interactable = !UnclaimedCodes().empty();
	emptyItem->SetActive(rows.empty() && loadEnded && !inboxLoadingFailed->IsActive());
}

Task<> InboxUI::TryShowPatchNotes()
{
	// Destroying the inbox ends the wait too, as loadEnded might then never be set.
	co_await TaskExtensions::WaitUntil([this] { return !Exists() || loadEnded; });
	const auto latest = SkuSettings::GetLatestActiveOrEndedEvent<PatchNotesEvent>();
	if (!Exists() || !latest)
		co_return;
	for (const InboxRow* row : Rows()) {
		if (!row->mail.code && row->mail.id == latest->id && !row->mail.IsClaimed(*player))
			OpenMail(row->mail);
	}
}

Task<> InboxUI::CheckForGifts()
{
	bool isRead = false;
	try {
		isRead = co_await player->gifting->CheckAndRecieve();
	} catch (const std::exception&) {
		QMDebug::LogError("Failed reading the inbox! " + GetTypeAndMessage(std::current_exception()));
	}
	if (!Exists())
		co_return;

	// Set after a failure as well, or TryShowPatchNotes would go on waiting and hold up whatever
	// follows it.
	loadEnded = true;
	inboxLoading->SetActive(false);
	inboxLoadingFailed->SetActive(!isRead);
	if (!isRead)
		co_return;
	for (Mail& mail : ListMail(*player))
		AddRow(std::move(mail));
	Refresh();
}

void InboxUI::AddRow(Mail mail)
{
	auto& row = container->Add<InboxRow>();
	row.Object().name = mail.id;
	row.mail = std::move(mail);
	Listen(row.readBtn->onClick, [this, &row] { OpenMail(row.mail); });
	Listen(row.claimBtn->onClick, [this, &row] { ClaimGifts({row.mail.code->code}); });
	Listen(row.binBtn->onClick, [this, &row] { BinClicked(row); });
}

void InboxUI::OpenMail(const Mail& letter)
{
	Audio::PlayClick();
	// Only an id that is new to the set is worth a save; reading a letter again changes nothing.
	if (player->Data().claimedInboxItems.insert(letter.id))
		player->SaveAndSync();
	Refresh();

	const LocalizationManager& texts = LocalizationManager::Instance();
	letterPopup->SetMessage(texts.GetText(letter.locs + ".Title"), texts.GetText(letter.locs + ".Description"));
	letterPopup->Show();
	letterPopup->SetBanner(letter.banner);
}

// Nobody sends a gift a second time.
void InboxUI::BinClicked(InboxRow& row)
{
	Audio::PlayClick();
	if (!row.mail.code || row.mail.IsClaimed(*player))
		return DeleteEntry(row);
	// The question can outlast the inbox or the row, so both are held as Refs and tested when the
	// answer comes.
	const auto discard = [self = Ref(this), row = Ref(&row)] {
		if (self && row)
			self->DeleteEntry(*row);
	};
	TaskExtensions::RunAsync(MenuPopups::Ask({.title = TextOf("Inbox.Discard"),
		.body = TextOf("Inbox.Discard.Note"),
		.right = {TextOf("Cancel"), [] {}},
		.left = {TextOf("Deck.Delete"), discard}}));
}

void InboxUI::DeleteEntry(InboxRow& row)
{
	// A letter's id is remembered so that ListMail leaves it out. Boss notices go the same way:
	// deleting the "_started" one does not hide the later "_ending" one, which has another id.
	if (row.mail.code)
		player->gifting->RemoveGift(row.mail.id);
	else
		player->Data().deletedPatchNotes.insert(row.mail.id);
	player->Save();
	row.Object().Destroy();
	Refresh();
}

std::vector<InboxRow*> InboxUI::Rows() const
{
	// Rows in a hidden panel must be found too, since patch notes are looked up whether or not the
	// panel is open.
	return container->Object().FindAllBelow<InboxRow>(Search::IncludeInactive);
}

REGISTER_KINDS(InboxUI);
