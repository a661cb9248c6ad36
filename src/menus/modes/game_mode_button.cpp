/*
 * Moves a poster's cover through its states, from locked or unlockable to open. Subclasses ask for
 * a state through the Show methods, and a click then either starts Unlock or reaches Clicked. Init
 * has to run first, because it fetches the player whose save the other methods read and write.
 */
#include "menus/modes/game_mode_button.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "user/game.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

namespace {

// How long the cover takes to come off.
constexpr TimeSpan kUnlockTime = 500ms;

} // namespace

void GameModeButton::Init(std::function<void(GameType)> setGameType)
{
	SetGameType = std::move(setGameType);
	player = Game::Player();
	seenBefore = player->Data().seenGameModes;
	if (button)
		Listen(button->onClick, &GameModeButton::OnClick);
}

void GameModeButton::ShowLocked(std::string reason)
{
	levelLockedText->SetText(std::move(reason));
	ShowLock(Lock::Locked);
}

void GameModeButton::ShowLevelLocked(int requiredLevel)
{
	ShowLocked(LocalizationManager::Instance().Format("LevelLocked", requiredLevel));
}

void GameModeButton::MarkSeen(GameType mode)
{
	if (!IsRunning())
		return;
	player->Data().seenGameModes.MarkGameModeAsSeen(mode);
	player->Save();
}

void GameModeButton::OnClick()
{
	if (lock == Lock::Unlockable) {
		TaskExtensions::RunAsync(Unlock());
	} else if (lock == Lock::Open) {
		Audio::PlayClick();
		Clicked();
	}
}

void GameModeButton::ShowLock(Lock newLock)
{
	// A refresh that arrives while the cover comes off must not cut the animation short. Unlock
	// ends this state itself.
	if (lock == Lock::Unlocking)
		return;
	lock = newLock;
	lockedAnimator->Object().SetActive(lock != Lock::Open);
	lockedAnimator->SetBool("Unlockable", lock == Lock::Unlockable);
	unlockedExtras->SetActive(lock == Lock::Open);
}

Task<> GameModeButton::Unlock()
{
	// Set before the wait, so that a second click finds neither Unlockable nor Open and does
	// nothing.
	lock = Lock::Unlocking;
	MarkUnlocked();
	player->Save();
	Audio::Play("Boost");
	lockedAnimator->SetTrigger("Unlock");
	co_await Delay(kUnlockTime);
	// The poster may have been destroyed during the wait, and its members must not be touched
	// then.
	if (!Exists())
		co_return;
	// Assigned directly, since ShowLock refuses every change while Unlocking. It must precede
	// UpdateUI, whose ShowOpen would otherwise be ignored and leave the cover object active.
	lock = Lock::Open;
	onUnlocked();
	co_await UpdateUI();
}

bool EarnedGameModeButton::CanUnlock() const
{
	const PlayerSaveData& save = player->Data();
	// A mode that has been seen needs no unlocking click, even if it was not marked as unlocked.
	return player->PlayerXPManager->GetPlayerLevel() >= RequiredLevel() && !save.seenGameModes.HasSeenGameMode(mode) &&
		!save.unlockedGameModes.HasUnlockedGame(mode);
}

void EarnedGameModeButton::MarkUnlocked()
{
	player->Data().unlockedGameModes.MarkUnlocked(mode);
	MarkSeen(mode);
}

bool EarnedGameModeButton::UpdateLock(bool isOnOffer)
{
	const bool hasLevel = player->IsLevelUnlocked(RequiredLevel());
	newObject->SetActive(hasLevel && isOnOffer && IsNew(mode));
	if (!hasLevel) {
		ShowLevelLocked(RequiredLevel());
	} else if (CanUnlock()) {
		ShowUnlockable();
	} else {
		ShowOpen();
		MarkSeen(mode);
	}
	return hasLevel;
}
