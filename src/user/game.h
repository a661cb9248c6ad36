#pragma once

#include "engine/scene/component.h"

class AdHandler;
class ClientBridge;
class IServer;
class ZuvPlayer;
struct PlayerSaveData;

namespace User {
class PlayerService;
}

namespace Vessa::Client {
template <class T>
struct DataConflict;
}

// The running game as the player and the screens know it: who plays, and the match that is on. The program derives the
// component of the main scene from it, and supplies all that needs a screen.
class Game : public Component {
public:
	// Each is null while there is none, and from the moment that a restart begins.
	static Game* Instance();
	static User::PlayerService* PlayerService();
	static std::shared_ptr<ZuvPlayer> Player();
	static ::AdHandler* AdHandler() { return Instance() ? Instance()->adHandler.get() : nullptr; }

	// The same, but also null until the player is set up.
	static std::shared_ptr<ZuvPlayer> PlayerWithWallets();

	// Null when the player cannot play on, and has been told why.
	virtual Task<std::shared_ptr<ZuvPlayer>> LoadPlayer() = 0;
	virtual void LoadAdHandler(const std::string& userId) = 0;

	virtual void RestartGameAsync() = 0;
	virtual void LogoutAndRestartGameAsync() = 0;
	virtual void Quit(int exitCode) = 0;

	// Tells the player that the service has ended the session, then logs out.
	virtual Task<> OnInvalidSession() = 0;

	// The cloud holds another device's save. The sync waits until one of the two is chosen.
	virtual void HandleConflictAsync(Vessa::Client::DataConflict<PlayerSaveData> conflict) = 0;

	// Whether a match or its rewards are on screen.
	virtual bool IsIngame() const = 0;
	virtual Task<> CleanUpServerAndBridge() = 0;

	// The server only for a match in this process.
	std::shared_ptr<IServer> Server;
	std::shared_ptr<ClientBridge> Bridge;

protected:
	// Becomes the instance. An override calls this first.
	void OnCreate() override;

	// A restart calls this before it takes the game apart.
	static void ClearInstance();

	// Adds the player service to this object, once. It reads the settings document as it stands then.
	void LoadPlayerService();

	Ref<User::PlayerService> playerService;
	std::shared_ptr<::AdHandler> adHandler;
};
