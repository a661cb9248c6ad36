#include "programs/match/search/match_batch.h"

#include "engine/system/descriptor.h"

#include <atomic>
#include <csignal>
#include <memory>
#include <optional>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr int kMatchesWorthAProcess = 10;

// A match that whichever process is free first may take.
struct Place {
	std::atomic<bool> isTaken = false;
	std::optional<ExhibitionResult> result;
};

// Memory that a process shares with those that it forks.
class SharedPlaces {
public:
	explicit SharedPlaces(int count)
		: bytes(count * sizeof(Place)), memory(mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))
	{
		if (memory == MAP_FAILED)
			ThrowSystemError("Sharing the results of matches");
		std::uninitialized_value_construct_n(begin(), count);
	}
	SharedPlaces(const SharedPlaces&) = delete;
	~SharedPlaces() { munmap(memory, bytes); }

	Place* begin() const { return static_cast<Place*>(memory); }

private:
	const size_t bytes;
	void* const memory;
};

// Runs the work in a process of its own. A failure ends only that, and it ends with this one, even if this one is killed.
pid_t Fork(const std::function<void()>& work)
{
	const pid_t parent = getpid();
	const pid_t process = fork();
	if (process != 0)
		return process;
	prctl(PR_SET_PDEATHSIG, SIGKILL);
	if (getppid() != parent)
		_exit(EXIT_FAILURE);
	try {
		work();
	} catch (...) {
		_exit(EXIT_FAILURE);
	}
	_exit(EXIT_SUCCESS);
}

EndMatchWinner SeenFromTheOtherSeat(EndMatchWinner winner)
{
	if (winner == EndMatchWinner::Draw)
		return winner;
	return winner == EndMatchWinner::Player0 ? EndMatchWinner::Player1 : EndMatchWinner::Player0;
}

} // namespace

std::vector<ExhibitionResult> PlayAll(int matches, const std::function<ExhibitionMatch(int match)>& matchOf)
{
	if (matches == 0)
		return {};
	const SharedPlaces shared(matches);
	const std::span places(shared.begin(), matches);
	const auto playTheOpenOnes = [&] {
		for (int match = 0; match < matches; ++match) {
			if (!places[match].isTaken.exchange(true))
				places[match].result = matchOf(match).PlayUnwatched();
		}
	};

	// A match steps the frame loop, of which a process has one.
	const int cores = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
	std::vector<pid_t> processes(std::clamp(matches / kMatchesWorthAProcess, 1, cores));
	std::ranges::generate(processes, [&] { return Fork(playTheOpenOnes); });
	for (const pid_t process : processes)
		waitpid(process, nullptr, 0);

	// What failed there is played once more here, so that the caller hears why.
	std::vector<ExhibitionResult> results;
	for (int match = 0; match < matches; ++match)
		results.push_back(places[match].result ? *places[match].result : matchOf(match).PlayUnwatched());
	return results;
}

std::vector<ExhibitionResult> PlayAll(const std::vector<Duel>& duels)
{
	const auto sitsSecond = [](const Duel& duel) { return duel.seed % 2 != 0; };
	std::vector<ExhibitionResult> results = PlayAll(static_cast<int>(duels.size()), [&](int match) {
		const auto& [deck, rival, seed] = duels[match];
		return sitsSecond(duels[match]) ? ExhibitionMatch{seed, {rival, deck}} : ExhibitionMatch{seed, {deck, rival}};
	});
	for (size_t match = 0; match < duels.size(); ++match) {
		if (sitsSecond(duels[match]))
			results[match].winner = SeenFromTheOtherSeat(results[match].winner);
	}
	return results;
}

int SeedOfMatch(int firstSeed, int match)
{
	return static_cast<int>(int64_t{firstSeed} + match);
}
