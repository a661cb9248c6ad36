#include "vessa/client/player_service.h"

namespace Vessa::Client {

void PlayerServiceBase::OnCreate()
{
	PlayerServiceComponent::OnCreate();
	playerFactory = std::make_shared<PlayerFactory>(GetVessa(), Options(), types);
	playerFactory->logger->SetParent(logger);
}

void PlayerServiceBase::Unload()
{
	Stop();
	NewPlayerEvent.Clear();
}

void PlayerServiceBase::RemoveCurrentPlayer()
{
	if (published)
		return std::exchange(published, nullptr)->WipeAndDeactivate();
	if (!latestAttempt || !latestAttempt->failed)
		return;

	// Otherwise every later load would read the same dead session.
	const auto attempt = std::exchange(latestAttempt, nullptr);
	const auto account = attempt->player ? attempt->player->GetVessaAccount() : nullptr;
	if (account && account->SessionWasRejected())
		attempt->player->WipeAndDeactivate();
	else
		Factory().WipeIdentityFile(attempt->authToken);
}

void PlayerServiceBase::SetPlaySessionConflictAction(std::function<void(PlaySessionConflict)> action)
{
	onPlaySessionConflict = action;
	if (published)
		published->SetPlaySessionConflictAction(action);
}

void PlayerServiceBase::SetDataInvalidAction(std::function<void(DataInvalid)> action)
{
	onDataInvalid = action;
	if (published)
		published->SetDataInvalidAction(action);
}

void PlayerServiceBase::SetUntypedDataConflictAction(std::function<void(const UntypedDataConflict&)> action)
{
	onDataConflict = action;
	if (published)
		published->SetUntypedDataConflictAction(action);
}

PlayerFactory& PlayerServiceBase::Factory() const
{
	if (!playerFactory)
		throw InvalidOperationException("PlayerService:: not created yet");
	return *playerFactory;
}

Task<std::shared_ptr<PlayerBase>> PlayerServiceBase::LoadPlayer(TokenPtr authToken)
{
	Stop();
	const auto attempt = latestAttempt = std::make_shared<Attempt>(Attempt{authToken});
	const CancellationToken canceller = attempt->cancellation.Token();
	try {
		attempt->player = co_await Factory().CreatePlayer(canceller, authToken);
		canceller.ThrowIfCancellationRequested();
		Attach(*attempt->player);
		co_await LogIn(attempt->player, authToken);
		canceller.ThrowIfCancellationRequested();
		co_await FirstSync(attempt->player, canceller);
		canceller.ThrowIfCancellationRequested();
	} catch (...) {
		attempt->failed = true;
		if (attempt->player)
			attempt->player->Deactivate();
		canceller.ThrowIfCancellationRequested();
		throw;
	}

	latestAttempt = nullptr;
	published = attempt->player;
	Announce(published);
	co_return published;
}

void PlayerServiceBase::Stop()
{
	// A player that is still loading stops at once too, or its download could land in the files of the next.
	if (const auto attempt = std::exchange(latestAttempt, nullptr)) {
		attempt->cancellation.Cancel();
		if (attempt->player)
			attempt->player->Deactivate();
	}
	if (published)
		std::exchange(published, nullptr)->Deactivate();
}

void PlayerServiceBase::Attach(PlayerBase& player)
{
	Listen(player.ErrorEvent, [this](std::exception_ptr error) { ErrorEvent(error); });
	player.SetPlaySessionConflictAction(onPlaySessionConflict);
	player.SetUntypedDataConflictAction(onDataConflict);
	player.SetDataInvalidAction(onDataInvalid);
}

Task<> PlayerServiceBase::LogIn(std::shared_ptr<PlayerBase> player, TokenPtr authToken)
{
	try {
		if (const auto account = player->GetVessaAccount())
			co_await account->RefreshInfo();
		else if (authToken)
			co_await player->AccountController().LoginToAuthProvider(authToken, VessaAccountController::SignUp::TryFirst);
	} catch (const NetworkException& error) {
		logger->Log(LogLevel::INFO, "PlayerService:: -> ignoring network error before first sync: {0}", error.what());
	} catch (const InvalidOperationException& error) {
		logger->Log(LogLevel::INFO, "PlayerService:: -> error before first sync: {0}", error.what());
	}
}

Task<> PlayerServiceBase::FirstSync(std::shared_ptr<PlayerBase> player, CancellationToken canceller)
{
	const auto hasSynced = std::make_shared<bool>(false);
	player->BackupDoneEvent.Add([hasSynced] { *hasSynced = true; });
	try {
		co_await player->ManualBackup(canceller);
		logger->Log(LogLevel::DEBUG, "PlayerService:: first sync complete, player loaded ok");
	} catch (const NetworkException& error) {
		// A player without a save counts as backed up. The account's may be in the cloud alone, and a fresh one would soon stand
		// against it.
		if (player->GetVessaAccount() && !*hasSynced && player->IsBackedUp())
			throw;
		logger->Log(LogLevel::INFO, "PlayerService:: ignoring error in first sync: {0}", error.what());
	}
}

Task<> PlayerServiceBase::Announce(std::shared_ptr<PlayerBase> player)
{
	co_await NextFrame();
	if (player != published)
		co_return;
	NewPlayerEvent(*player);
	NewPlayerEvent.Clear();
}

} // namespace Vessa::Client
