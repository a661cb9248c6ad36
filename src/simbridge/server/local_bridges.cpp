#include "simbridge/server/local_bridges.h"

void LocalClientBridge::Send(IServerMessage command)
{
	if (const auto server = serverBridge.lock())
		server->Relay(command);
}

void LocalServerBridge::Send(IServerMessage message)
{
	if (const auto client = clientBridge.lock())
		client->HandleMessage(message);
}

void LocalServerBridge::Stop(Parting parting)
{
	// A client that stopped first has left of its own accord.
	if (const auto client = clientBridge.lock(); client && !client->serverBridge.expired())
		client->sessionFailed = parting != Parting::MatchOver;
	clientBridge.reset();
}
