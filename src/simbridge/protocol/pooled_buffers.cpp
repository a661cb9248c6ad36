/*
 * Lends byte buffers by exact capacity and takes them back through two separate pools, one for
 * writers and one for readers, both of which a reset at the Foundation stage empties.
 */
#include "simbridge/protocol/pooled_buffers.h"

#include "engine/core/global_state.h"

#include <algorithm>

namespace {

const GlobalState reset(
	[] {
		BinaryWriterPool().Clear();
		BinaryReaderPool().Clear();
	},
	GlobalState::Stage::Foundation);

} // namespace

Bytes BufferPool::GetOrCreate(size_t bufferSize)
{
	Bytes buffer;
	if (const auto found = std::ranges::find(available, bufferSize, &Bytes::capacity); found != available.end()) {
		buffer = std::move(*found);
		available.erase(found);
	}
	buffer.reserve(bufferSize);
	return buffer;
}

void BufferPool::Dispose(Bytes buffer, size_t bufferSize)
{
	// A buffer borrowed at 64 bytes that grew to 128 fails the first test and is freed, so a later
	// request for 64 finds only its own size.
	if (buffer.capacity() != bufferSize || available.size() >= MaxPoolSize)
		return;
	buffer.clear();
	available.push_back(std::move(buffer));
}

// The pools are never destroyed: a connection may give its buffer back while the program ends.

BufferPool& BinaryWriterPool()
{
	static BufferPool& pool = *new BufferPool();
	return pool;
}

BufferPool& BinaryReaderPool()
{
	static BufferPool& pool = *new BufferPool();
	return pool;
}
