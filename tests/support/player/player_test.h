#pragma once

#include "support/local_services/local_services_test.h"
#include "user/game.h"
#include "user/player_service.h"

struct Sku;

// A game without screens. It only notes what it is asked to do.
class BareGame : public Game {
public:
	using Game::LoadPlayerService;

	Task<std::shared_ptr<ZuvPlayer>> LoadPlayer() override { return playerService->LoadAndInitializePlayer(); }
	void LoadAdHandler(const std::string&) override {}
	void RestartGameAsync() override { ++restarts; }
	void LogoutAndRestartGameAsync() override { ++logouts; }
	void Quit(int code) override { exitCode = code; }
	Task<> OnInvalidSession() override;
	void HandleConflictAsync(Vessa::Client::DataConflict<PlayerSaveData> conflict) override { conflicts.push_back(conflict); }
	bool IsIngame() const override { return ingame; }
	Task<> CleanUpServerAndBridge() override { return {}; }

	bool ingame = false;
	int restarts = 0;
	int logouts = 0;
	int invalidSessions = 0;
	std::optional<int> exitCode;
	std::vector<Vessa::Client::DataConflict<PlayerSaveData>> conflicts;
};

// The real services with the shipped content and settings, and a player who is signed in to a new account and set up. The player
// owns nothing yet. Step frames with StepFor or Await; the save routine runs as they pass.
class PlayerTest : public LocalServicesTest {
protected:
	void SetUp() override;
	void TearDown() override;

	// The task's result, after as many frames as it takes. Throws when it has not ended within a minute of game time.
	template <class T>
	static T Await(Task<T> task)
	{
		StepUntil([&] { return task.IsDone(); });
		return task.Result();
	}

	// Ends the game as a restart does, and starts one that has not loaded a player yet.
	void StartGame();

	// The same, then loads and sets up whoever is signed in on the device.
	void Restart();

	// Logs out and starts again, with a player who has no account.
	void LogOut();

	// For a player without an account. It becomes `account`.
	void SignIn(TestAccount other);

	// What the title screen does for a new player: the two free packs and the first deck.
	void GiveStarterPacks();

	// Installs a changed copy of the settings document, in the game alone.
	static void ChangeSettings(const std::function<void(Sku&)>& change);

	TestAccount account;
	Ref<BareGame> game;
	std::shared_ptr<ZuvPlayer> player;

private:
	void LoadPlayer();
};
