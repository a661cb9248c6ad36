#pragma once

#include "vessa/client/player_factory.h"
#include "vessa/client/player_service_component.h"

namespace Vessa::Client {

// What a PlayerService is, apart from the game's types.
class PlayerServiceBase : public PlayerServiceComponent {
public:
	// Stops the player or its load, and drops the listeners that wait for one.
	void Unload();

	// Logs out and deletes the player's files. After a failed load, it forgets who was signed in and loses no progress.
	void RemoveCurrentPlayer();

	// These reach the player that is loaded, and every later one.
	void SetPlaySessionConflictAction(std::function<void(PlaySessionConflict)> action);
	void SetDataInvalidAction(std::function<void(DataInvalid)> action);

	std::unique_ptr<File<SavedIdentity>> LoadPlayerIdentityFile(const TokenPtr& token = {}) const
	{
		return Factory().LoadPlayerIdentityFile(token);
	}

	// Raised once for each listener, in the frame after the next player was loaded.
	Event<PlayerBase&> NewPlayerEvent;

	// The player's own ErrorEvent.
	Event<std::exception_ptr> ErrorEvent;

protected:
	explicit PlayerServiceBase(PlayerFactory::Types types) : types(types) {}

	void OnCreate() override;
	void OnDestroy() override { Unload(); }

	PlayerFactory& Factory() const;
	Task<std::shared_ptr<PlayerBase>> LoadPlayer(TokenPtr authToken);
	void SetUntypedDataConflictAction(std::function<void(const UntypedDataConflict&)> action);

	std::shared_ptr<PlayerBase> published;

private:
	// A load that has not published its player: it is under way, or it failed.
	struct Attempt {
		TokenPtr authToken;
		CancellationSource cancellation;
		std::shared_ptr<PlayerBase> player;
		bool failed = false;
	};

	void Stop();
	void Attach(PlayerBase& player);
	Task<> LogIn(std::shared_ptr<PlayerBase> player, TokenPtr authToken);
	Task<> FirstSync(std::shared_ptr<PlayerBase> player, CancellationToken canceller);
	Task<> Announce(std::shared_ptr<PlayerBase> player);

	const PlayerFactory::Types types;
	std::shared_ptr<PlayerFactory> playerFactory;
	std::shared_ptr<Attempt> latestAttempt;
	std::function<void(PlaySessionConflict)> onPlaySessionConflict;
	std::function<void(const UntypedDataConflict&)> onDataConflict;
	std::function<void(DataInvalid)> onDataInvalid;
};

// The component through which the game gets its one player: a PlayerT, which derives from Player<DataT>.
template <class PlayerT, class DataT>
class PlayerService : public PlayerServiceBase {
public:
	PlayerService() : PlayerServiceBase({MakePlayer, MakeDataFile}) {}

	// Null until a load has finished.
	std::shared_ptr<PlayerT> GetPlayer() const { return std::static_pointer_cast<PlayerT>(published); }

	// Reads the files, refreshes the account and syncs; without a network, the player is loaded all the same. An earlier load
	// fails with TaskCancelled, and an earlier player is deactivated. The token is for an ancient flow: load without, then log
	// in.
	Task<std::shared_ptr<PlayerT>> Load(TokenPtr authToken = {})
	{
		co_return std::static_pointer_cast<PlayerT>(co_await LoadPlayer(std::move(authToken)));
	}

	std::unique_ptr<File<DataT>> LoadPlayerDataFile(const TokenPtr& token = {}) const
	{
		return std::unique_ptr<File<DataT>>(static_cast<File<DataT>*>(Factory().LoadPlayerDataFile(token).release()));
	}

	void SetDataConflictAction(DataConflict<DataT>::Handler action)
	{
		SetUntypedDataConflictAction(DataConflict<DataT>::Adapt(std::move(action)));
	}

private:
	static std::shared_ptr<PlayerBase> MakePlayer() { return std::make_shared<PlayerT>(); }
	static std::unique_ptr<FileBase> MakeDataFile(std::shared_ptr<IStorage> storage, Passwords passwords)
	{
		return std::make_unique<File<DataT>>(std::move(storage), std::move(passwords));
	}
};

} // namespace Vessa::Client
