#pragma once

#include "simbridge/protocol/frames.h"

#include <functional>

// The receiving end of one connection: turns bytes into messages and applies the rules of sequence numbers.
// A message that came before is dropped; one out of order is reported, but never held back.
class MessageReceiver {
public:
	using Handler = std::function<void(const IServerMessage&)>;

	// The name stands in the log beside a failure of the handler.
	explicit MessageReceiver(std::string name) : name(std::move(name)) {}

	// Hands over every message that these bytes complete. One that cannot be read or handled is reported and
	// costs no other. Whatever is reported counts as damage, and a receiver that has met more damage than it
	// tolerates reads nothing more.
	void Receive(std::span<const uint8_t> bytes, const Handler& handle);

	// Reports an error of the connection itself.
	void ReportFailure(std::string_view kind, std::string_view what) const;

	bool HasMetDamage() const { return damageMet > 0; }
	bool HasGivenUp() const { return damageTolerated && damageMet > *damageTolerated; }

	std::optional<int> damageTolerated;

private:
	bool IsToBeHandled(const ReceivedNetworkMessage& received);
	bool IsFirstSight(int id);
	void ReportDamage(std::string_view what);

	std::string name;
	FrameReader frames;

	// The first and the last id of each run that came in order. A sound peer makes only one.
	std::vector<std::pair<int, int>> receivedIds;

	int lastHandledId = 0;
	ServerMessageType lastReceivedType = ServerMessageType::Unknown;
	int damageMet = 0;
};
