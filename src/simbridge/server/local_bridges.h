#pragma once

// The two ends of a seat in one process. A message is never written: it arrives within the call that sends it.

#include "simbridge/client/client_bridge.h"
#include "simbridge/server/server_bridge.h"

// The client's end of a match in its own process. A command that fails throws to its caller.
class LocalClientBridge final : public ClientBridge {
public:
	using ClientBridge::ClientBridge;

	void LocalInit(std::weak_ptr<ServerBridge> bridge) { serverBridge = std::move(bridge); }
	void Stop() override { serverBridge.reset(); }

	// Only when the session ended before its match did, so that no screen waits for it for ever.
	bool HasTimedOut() const override { return sessionFailed; }

private:
	friend class LocalServerBridge;

	void Send(IServerMessage command) override;

	std::weak_ptr<ServerBridge> serverBridge;
	bool sessionFailed = false;
};

// The host's end of the same seat.
class LocalServerBridge final : public ServerBridge {
public:
	void LocalInit(std::weak_ptr<LocalClientBridge> bridge) { clientBridge = std::move(bridge); }
	void Send(IServerMessage message) override;
	void Stop(Parting parting) override;

private:
	std::weak_ptr<LocalClientBridge> clientBridge;
};
