#pragma once

#include "common/localisation/localised_text.h"
#include "data/ids.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "user/save/seen_saves.h"

class ZuvPlayer;

// A poster on the game-modes screen, which leads to one kind of match. Its template is "modes/poster".
class GameModeButton : public Component {
public:
	// The callback hears which kind of match the poster leads to. UpdateUI comes after this.
	virtual void Init(std::function<void(GameType)> setGameType);
	virtual Task<> UpdateUI() = 0;

	// Whether it counts for its tab's badge, and what it notes when that tab is opened.
	virtual bool HasNotification() const { return false; }
	virtual void SeenNotifications() {}

	Event<> onUnlocked;

	Ref<Button> button;
	Ref<SceneObject> newObject;
	Ref<SceneObject> unlockedExtras;

	// On the cover that hangs over a locked poster. It hears "Unlockable" and "Unlock".
	Ref<Animator> lockedAnimator;
	Ref<QM_TextUI> levelLockedText;

	FIELDS(Optional(button), newObject, unlockedExtras, lockedAnimator, levelLockedText)

protected:
	// An unlockable poster has met its conditions, and waits for the one click that takes its cover off.
	enum class Lock { Locked, Unlockable, Unlocking, Open };

	// Of an open poster; the click has sounded.
	virtual void Clicked() {}

	// Notes in the save that the cover is off.
	virtual void MarkUnlocked() {}

	void ShowLocked(std::string reason);
	void ShowLevelLocked(int requiredLevel);
	void ShowUnlockable() { ShowLock(Lock::Unlockable); }
	void ShowOpen() { ShowLock(Lock::Open); }
	Lock GetLock() const { return lock; }

	// As it was when the screen opened, so that a mode stays new for the whole of the first visit.
	bool IsNew(GameType mode) const { return !seenBefore.HasSeenGameMode(mode); }

	// Only while its tab is open.
	void MarkSeen(GameType mode);

	std::function<void(GameType)> SetGameType;

	// The screen lasts no longer than its player's run.
	std::shared_ptr<ZuvPlayer> player;

private:
	void OnClick();
	void ShowLock(Lock newLock);
	Task<> Unlock();

	Lock lock = Lock::Locked;
	SeenGameModesData seenBefore;
};

// A mode that a level earns, and that the player then unlocks with a click.
class EarnedGameModeButton : public GameModeButton {
public:
	bool CanUnlock() const;
	bool HasNotification() const override { return CanUnlock(); }

protected:
	explicit EarnedGameModeButton(GameType mode) : mode(mode) {}

	virtual int RequiredLevel() const = 0;
	void MarkUnlocked() override;

	// False below the level. A mode is marked as new only while it is on offer.
	bool UpdateLock(bool isOnOffer);

private:
	const GameType mode;
};
