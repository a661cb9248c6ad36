#pragma once

#include "user/zuv_player.h"
#include "vessa/client/player_service.h"

#include <set>

namespace User {

// Loads the game's one player, and carries out the saves and syncs that the player marks as pending.
class PlayerService : public Vessa::Client::PlayerService<ZuvPlayer, PlayerSaveData> {
public:
	static constexpr const char* PLAYER_SAVE_FILE_NAME = "Profile.save";
	static constexpr int DATA_BACKUP_PERIOD_SECONDS = 180;
	static constexpr int PLAY_SESSION_CHECKS_PER_BACKUP = 1;

	// How long a player who leaves is kept waiting for the cloud.
	static constexpr TimeSpan kLeavingTimeLimit = 5s;

	// The player has a save afterwards, but no managers until Setup. A save of a newer game is loaded and never written.
	Task<std::shared_ptr<ZuvPlayer>> LoadAndInitializePlayer();

	// Writes a pending save, inside the call, and waits for a pending sync.
	Task<> FlushSaveAndSync();

	// For quitting, restarting and logging out. Writes a pending save inside the call, syncs what the cloud lacks, and says
	// whether it now has everything. That is also true without a player or an account. Never fails.
	Task<bool> FlushBeforeLeaving(TimeSpan timeLimit = kLeavingTimeLimit);

	// Writes a pending save, then stops the player.
	void Unload();

	// Signs out and deletes the player's files. Progress that the cloud lacks is kept for the account's next sign-in here.
	void LogOut();

	// The save could not be written to the device. Not raised again before a write has succeeded.
	Event<> SaveFailedEvent;

protected:
	void OnCreate() override;
	void OnDestroy() override;
	void OnApplicationPause(bool paused) override;
	void OnApplicationFocus(bool focused) override;
	void OnApplicationQuit() override;

private:
	void Configure();
	void LogOnce(std::string_view what, std::exception_ptr failure);
	Task<> SaveRoutine();
	Task<> SyncOrLeavePending(std::shared_ptr<ZuvPlayer> player);
	void StartFlush();
	void WritePendingSave() const;

	// Empty when nobody is.
	std::string SignedInID() const;
	Task<> SignInAsServer(std::shared_ptr<ZuvPlayer> player);
	Task<> RestartGameAsync();

	std::set<std::string> loggedFailures;
};

} // namespace User
