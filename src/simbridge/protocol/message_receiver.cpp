/*
 * Feeds incoming bytes to the frame reader and passes on what comes out, until no complete message
 * is left or the damage exceeds the limit. IsToBeHandled filters each result first, judging
 * numbered messages by the ids noted before.
 */
#include "simbridge/protocol/message_receiver.h"

#include "simbridge/protocol/server_logging.h"

#include <fmt/core.h>

void MessageReceiver::Receive(std::span<const uint8_t> bytes, const Handler& handle)
{
	if (HasGivenUp())
		return;
	frames.Append(bytes);
	while (!HasGivenUp()) {
		const std::optional<ReceivedNetworkMessage> received = frames.Next();
		if (!received)
			return;
		if (!IsToBeHandled(*received))
			continue;
		try {
			handle(received->message);
		} catch (const std::exception& error) {
			++damageMet;
			ReportFailure("Exception", error.what());
		}
		// This runs even after the handler threw, so its failure does not make the next message
		// look out of sequence.
		if (received->id != NonSequentialMessageId) {
			lastHandledId = received->id;
			lastReceivedType = TypeOf(received->message);
		}
	}
}

void MessageReceiver::ReportFailure(std::string_view kind, std::string_view what) const
{
	ServerLogging::LogError(fmt::format("{} @ {} ({}): {}", kind, name, ToString(lastReceivedType), what));
}

bool MessageReceiver::IsToBeHandled(const ReceivedNetworkMessage& received)
{
	if (received.IsEmptyMessage())
		return false;
	if (!received.IsValid()) {
		ReportDamage(received.error);
		return false;
	}
	if (received.id == NonSequentialMessageId)
		return true;

	const ServerMessageType type = TypeOf(received.message);
	if (!IsFirstSight(received.id)) {
		ReportDamage("Ignoring duplicate ServerMessageType." + ToString(type));
		return false;
	}
	// After 3, a 5 is reported but still handled, and then 6 is expected. The sum is taken in 64
	// bits so that the highest int cannot overflow.
	if (const int64_t expected = int64_t{lastHandledId} + 1; received.id != expected) {
		ReportDamage(fmt::format(
			"Received a message out of sequence! Expected {} | received {} ({})", expected, received.id, ToString(type)));
	}
	return true;
}

bool MessageReceiver::IsFirstSight(int id)
{
	if (std::ranges::any_of(receivedIds, [id](const auto& run) { return run.first <= id && id <= run.second; }))
		return false;
	// Only the last run can grow: the ids 1, 2, 3, 5, 4 leave the runs 1-3, 5-5 and 4-4.
	if (!receivedIds.empty() && int64_t{receivedIds.back().second} + 1 == id)
		receivedIds.back().second = id;
	else
		receivedIds.emplace_back(id, id);
	return true;
}

void MessageReceiver::ReportDamage(std::string_view what)
{
	++damageMet;
	ServerLogging::LogError(what);
}
