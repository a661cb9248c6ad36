#pragma once

#include "engine/scene/scene_object.h"
#include "user/game.h"

class Application;
class InitialLoadingUI;
class MenuManager;

// The component of the scene "Main". It takes the game from the start to the title, and apart again for a restart.
// docs/startup.md has the order of things.
class ZuvGame : public Game {
public:
	static constexpr const char* kSceneName = "Main";

	// For a program that is about to end: runs frames until the player's progress is in the cloud, or the limit for that is over.
	// Where even the device could not take it, the player is asked, and may answer to stay: then it gives false.
	enum class IfUnsaved { Ask, Quit };
	static bool FlushBeforeQuit(Application& application, IfUnsaved ifUnsaved);

	Task<std::shared_ptr<ZuvPlayer>> LoadPlayer() override;
	void LoadAdHandler(const std::string& userId) override;

	// One at a time: a call during a restart does nothing.
	void RestartGameAsync() override;

	// Syncs first. When that fails, the player may try again, log out anyway, or stay.
	void LogoutAndRestartGameAsync() override;

	// Callers that come together share one popup.
	Task<> OnInvalidSession() override;

	void HandleConflictAsync(Vessa::Client::DataConflict<PlayerSaveData> conflict) override;
	void Quit(int exitCode) override;
	bool IsIngame() const override;
	Task<> CleanUpServerAndBridge() override;

	// What is seen until the loading screen stands. Until the splash comes, the sign for the first wait on the server hides it.
	Ref<SceneObject> initialCamera;
	Ref<SceneObject> waitingSign;

	FIELDS(initialCamera, waitingSign)

protected:
	void OnCreate() override;
	void OnDestroy() override { ending.Cancel(); }
	void OnApplicationQuit() override;

private:
	enum class Account { Keep, LogOut };

	Task<> StartUp();
	Task<> LoadClient();
	Task<> LoadFromServer(Ref<InitialLoadingUI> loadingScreen);
	Task<> TellOfFailedSave();
	Task<std::shared_ptr<ZuvPlayer>> ExplainFailedLoad(std::exception_ptr failure);

	Task<> SyncAndLogOut();
	Task<> TellAndLogOut();
	Task<> Restart(Account account);

	Ref<MenuManager> menuManager;
	CancellationSource ending;
	Task<> loggingOut;
	Task<> tellingOfInvalidSession;
};
