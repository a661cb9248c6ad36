/*
 * Checks that a pooled buffer goes to one holder at a time, returns empty, and is kept only at its
 * original size and up to the pool's limit.
 */
#include "simbridge/protocol/pooled_buffers.h"

#include "support/support.h"

#include <list>

TEST(PooledBuffers, ABufferServesOneHolderAtATimeAndComesBackEmpty)
{
	std::optional<PooledBinaryWriter> first(std::in_place, 64);
	first->WriteString("abc");
	const uint8_t* memory = first->bytes.data();
	EXPECT_NE(PooledBinaryWriter(64).bytes.data(), memory);

	// Clearing first leaves the buffer of first as the only one to come back.
	BinaryWriterPool().Clear();
	first.reset();
	EXPECT_NE(PooledBinaryWriter(32).bytes.data(), memory);
	const PooledBinaryWriter next(64);
	EXPECT_EQ(next.bytes.data(), memory);
	EXPECT_TRUE(next.bytes.empty());
}

TEST(PooledBuffers, ThePoolKeepsNeitherTooManyNorThoseThatGrew)
{
	PooledBinaryWriter(2).WriteString("too long");
	EXPECT_EQ(BinaryWriterPool().AvailableCount(), 0u);

	std::list<PooledBinaryReader> held;
	// Holds one more than the pool may keep.
	while (held.size() <= BufferPool::MaxPoolSize)
		held.emplace_back(64);
	held.clear();
	EXPECT_EQ(BinaryReaderPool().AvailableCount(), BufferPool::MaxPoolSize);
}
