/*
 * Shows the code of a private match and lets its host mask or copy it. Show stores the code and
 * the role, and Refresh derives the widgets from them and from the player's saved choice. OnUpdate
 * alone drives the tick, which tells whether the clipboard holds the code.
 */
#include "menus/lobby/private_match_code.h"

#include "audio/audio.h"
#include "engine/graphics/screen.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kMask = "??????";

// Reading the clipboard asks whichever program owns it.
constexpr TimeSpan kClipboardPeriod = 250ms;

} // namespace

void PrivateMatchCode::OnCreate()
{
	Listen(showHideCodeBtn->onClick, &PrivateMatchCode::ShowHidePrivateCode);
	Listen(copyCodeToClipboardBtn->onClick, &PrivateMatchCode::CopyCodeToClipboard);
}

void PrivateMatchCode::OnUpdate()
{
	if (role == Role::Guest || Clock::RealTimeSpan() < nextLookAtClipboard)
		return;
	nextLookAtClipboard = Clock::RealTimeSpan() + kClipboardPeriod;
	copyCodeToClipboardTick->SetActive(!code.empty() && Clipboard::Get() == code);
}

void PrivateMatchCode::Show(std::string newCode, Role newRole)
{
	code = std::move(newCode);
	role = newRole;
	Object().SetActive(true);
	Refresh();
}

void PrivateMatchCode::Refresh()
{
	// Only a host can have the code masked; a guest, or a host without a player, sees it. An empty
	// code stays empty instead of turning into the mask.
	const bool isHidden = role == Role::Host && Game::Player() && !Game::Player()->Data().canShowPrivateMatchCode;
	privateMatchCodeTxt->SetText(isHidden && !code.empty() ? kMask : code);
	hostTools->SetActive(role == Role::Host);
	showHideCodeBtn->interactable = copyCodeToClipboardBtn->interactable = !code.empty();
	showCodeImg->SetActive(isHidden);
	hideCodeImg->SetActive(!isHidden);
}

void PrivateMatchCode::ShowHidePrivateCode()
{
	Audio::PlayClick();
	if (const auto player = Game::Player()) {
		player->Data().canShowPrivateMatchCode = !player->Data().canShowPrivateMatchCode;
		player->SaveAndSync();
	}
	Refresh();
}

void PrivateMatchCode::CopyCodeToClipboard()
{
	Audio::PlaySelect();
	Clipboard::Set(code);
	// A due time of zero makes the next OnUpdate look at once, so the tick need not wait out the
	// 250 ms.
	nextLookAtClipboard = {};
}

REGISTER_KINDS(PrivateMatchCode);
