#pragma once

// Connections borrow their buffers for as long as they read or write, so a host with hundreds of quiet ones
// holds only a few. Main thread only.

#include "engine/core/binary.h"

// Buffers that wait for their next use.
class BufferPool {
public:
	static constexpr size_t MaxPoolSize = 100;

	// An empty buffer with room for exactly so many bytes.
	Bytes GetOrCreate(size_t bufferSize);

	// Keeps the buffer, unless it has outgrown the size that it was made for or the pool is full.
	void Dispose(Bytes buffer, size_t bufferSize);

	void Clear() { available.clear(); }
	size_t AvailableCount() const { return available.size(); }

private:
	std::vector<Bytes> available;
};

BufferPool& BinaryWriterPool();
BufferPool& BinaryReaderPool();

// A writer whose buffer goes back to the pool with it. It may write more than the size asked for.
class PooledBinaryWriter : public BinaryWriter {
public:
	explicit PooledBinaryWriter(size_t bufferSize) : bufferSize(bufferSize)
	{
		bytes = BinaryWriterPool().GetOrCreate(bufferSize);
	}
	PooledBinaryWriter(const PooledBinaryWriter&) = delete;
	~PooledBinaryWriter() { BinaryWriterPool().Dispose(std::move(bytes), bufferSize); }

private:
	const size_t bufferSize;
};

// Room for one read of a connection. It starts empty, so no byte of an earlier read can be taken for a new one.
class PooledBinaryReader {
public:
	explicit PooledBinaryReader(size_t bufferSize) : bytes(BinaryReaderPool().GetOrCreate(bufferSize)), bufferSize(bufferSize) {}
	PooledBinaryReader(const PooledBinaryReader&) = delete;
	~PooledBinaryReader() { BinaryReaderPool().Dispose(std::move(bytes), bufferSize); }

	Bytes bytes;

private:
	const size_t bufferSize;
};
