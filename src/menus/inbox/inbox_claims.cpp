// How the inbox redeems codes, typed or delivered, and tells what came of it.

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/saturate.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "common/text/unicode.h"
#include "engine/graphics/screen.h"
#include "menus/framework/menu_popups.h"
#include "menus/inbox/inbox_ui.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

using FromInbox = User::PlayerGiftManager::FromInbox;

namespace {

constexpr size_t kUsualCodeLength = 10;

bool BelongsInCode(char letter)
{
	return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9') ||
		letter == '-';
}

} // namespace

void InboxUI::ValidateInput(const std::string& text)
{
	std::string code = text;
	if (std::erase_if(code, std::not_fn(BelongsInCode)) > 0)
		codeInputField->SetTextWithoutNotify(code);
}

// It is only filled in. What looks like a code may be a password, so sending it is left to the player.
void InboxUI::InputClipboard()
{
	const std::string copied = Clipboard::Get();
	if (codeInputField->GetText().empty() && copied.size() == kUsualCodeLength && std::ranges::all_of(copied, BelongsInCode))
		codeInputField->SetText(copied);
}

std::vector<std::string> InboxUI::UnclaimedCodes() const
{
	std::vector<std::string> codes;
	for (const InboxRow* row : Rows()) {
		if (row->mail.code && !row->mail.IsClaimed(*player))
			codes.push_back(row->mail.code->code);
	}
	return codes;
}

Task<> InboxUI::ClaimCode()
{
	// The code of a gift in the list counts for that gift, which would otherwise be left with a button that can only fail.
	const std::string typed = codeInputField->GetText();
	for (const std::string& code : UnclaimedCodes()) {
		if (Unicode::EqualsIgnoreCase(code, typed)) {
			codeInputField->SetText({});
			co_return co_await ClaimGifts({code});
		}
	}

	const BusyFlag::Scope scope = claiming->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	const ClaimResult result = co_await player->gifting->ClaimCode(typed, FromInbox::No);
	if (!Exists())
		co_return;
	if (result.IsSuccess())
		codeInputField->SetText({});
	ShowOutcome();
}

Task<> InboxUI::ClaimGifts(std::vector<std::string> codes)
{
	const BusyFlag::Scope scope = claiming->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();
	std::vector<Task<>> claims;
	for (const std::string& code : codes)
		claims.push_back(
			TaskExtensions::Await(player->gifting->ClaimManyCodes(code, FromInbox::Yes), TaskExceptionHandling::LogError));
	co_await WhenAll(std::move(claims));
	if (Exists())
		ShowOutcome();
}

void InboxUI::ClaimedCode(const ClaimResult& result, const Orvel::RewardTable& rewards, const std::string& code)
{
	for (const auto& [wallet, items] : rewards) {
		for (const auto& [item, count] : items) {
			pendingRewards[wallet][item] += count;
			AnalyticsManager::GainReward("Gifting", wallet, item, Saturate<int>(count));
		}
	}

	const LocalizationManager& texts = LocalizationManager::Instance();
	if (!result.IsSuccess() && pendingError)
		pendingError = {.message = texts.GetText("ClaimAllFail")};
	else if (!result.IsSuccess())
		pendingError = {
			.message = result.LocalizedErrorMessage, .codeLine = code.empty() ? "" : texts.GetText("Code") + ' ' + code};

	// Nobody here waits for a claim that was made before the main menu was last opened.
	if (!claiming->IsBusy())
		ShowOutcome();
}

// The rewards wait until an error has been read.
void InboxUI::ShowOutcome()
{
	Refresh();
	const auto error = std::exchange(pendingError, {});
	if (!error)
		return ShowPendingRewards();
	errorPopup->SetMessage(error->message, error->codeLine);
	errorPopup->Show();
}

void InboxUI::ShowPendingRewards()
{
	const Orvel::RewardTable rewards = std::exchange(pendingRewards, {});
	if (rewards.empty())
		return;
	TaskExtensions::RunAsync(
		MenuPopups::ShowRewardsPanel(User::RewardGroup::BuildRewards(rewards), User::RewardGroup::EmptyRewards()));
}
