/*
 * Gathers outgoing frames in one buffer and feeds incoming bytes to the receiver, which calls the
 * handler. Written messages stay here until Flush hands them to the socket, so each batch of Write
 * calls needs a Flush or Close after it.
 */
#include "simbridge/client/message_connection.h"

#include "engine/net/sockets.h"
#include "simbridge/protocol/server_logging.h"

#include <fmt/core.h>

MessageConnection::MessageConnection(std::shared_ptr<TcpConnection> tcpClient, const std::string& name)
	: receiver(name + ".MessageListenerAsync"), tcpClient(std::move(tcpClient)), name(name)
{}

void MessageConnection::Write(const NetworkMessage& message)
{
	if (!IsConnected())
		return;
	if (!outgoing)
		outgoing.emplace(kDefaultBufferSize);
	try {
		WriteFrame(*outgoing, message);
	} catch (const std::exception& error) {
		ServerLogging::LogError(fmt::format("Exception @ {}.MessageSenderAsync: {}", name, error.what()));
	}
}

void MessageConnection::Flush()
{
	// With nothing new framed, the socket is still asked to push out what it holds from before.
	if (outgoing)
		tcpClient->Send(outgoing->bytes);
	else
		tcpClient->Flush();
	outgoing.reset();
}

size_t MessageConnection::Receive(const MessageReceiver::Handler& handle, size_t limit)
{
	if (!IsConnected())
		return 0;
	PooledBinaryReader incoming(kDefaultBufferSize);
	// A failure is reported only when the read brought nothing, so bytes that did arrive are
	// handled first.
	if (tcpClient->Receive(incoming.bytes, limit) > 0)
		receiver.Receive(incoming.bytes, handle);
	else if (!IsConnected() && !tcpClient->error.empty())
		receiver.ReportFailure("SocketException", tcpClient->error);
	return incoming.bytes.size();
}

void MessageConnection::Close()
{
	Flush();
	tcpClient->Close();
}

bool MessageConnection::IsConnected() const
{
	return tcpClient->IsConnected();
}

size_t MessageConnection::Backlog() const
{
	// With 100 bytes framed here and 40 unsent in the socket, this gives 140.
	return (outgoing ? outgoing->bytes.size() : 0) + tcpClient->UnsentCount();
}
