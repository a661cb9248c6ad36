/*
 * Kills a process that is in the middle of a batch and checks, by the end of a pipe, that its
 * helpers are gone too.
 */
#include "engine/system/descriptor.h"
#include "programs/match/search/match_batch.h"

#include <csignal>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

TEST(MatchBatch, ItsProcessesEndWithTheOneThatIsKilled)
{
	int ends[2];
	ASSERT_EQ(pipe2(ends, O_CLOEXEC), 0);
	const Descriptor reading(ends[0]);
	Descriptor writing(ends[1]);
	const pid_t player = fork();
	if (player == 0) {
		PlayAll(1, [&](int) -> ExhibitionMatch {
			for ([[maybe_unused]] const ssize_t written = write(ends[1], "!", 1);;)
				pause();
		});
	}
	// Kept open here, the pipe would never end and poll would time out after a minute.
	writing.Close();

	// Its end comes when nobody is left who could write.
	char begun;
	ASSERT_EQ(read(reading.Number(), &begun, 1), 1);
	kill(player, SIGKILL);
	waitpid(player, nullptr, 0);
	pollfd end = {reading.Number(), POLLIN, 0};
	EXPECT_EQ(poll(&end, 1, 60'000), 1);
}
