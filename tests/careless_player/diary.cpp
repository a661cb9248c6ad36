#include "careless_player/diary.h"

#include <csignal>
#include <deque>
#include <fmt/format.h>
#include <numeric>
#include <unistd.h>

namespace {

constexpr size_t kRemembered = 30;

// On the wall, for one deed with the frames that follow it.
constexpr unsigned kLongestDeedSeconds = 600;

std::string heading;
std::deque<std::string> deeds;

// Always ready, since a dying process cannot put it together.
std::string text;

void Tell(int signal)
{
	[[maybe_unused]] const auto written = write(STDERR_FILENO, text.data(), text.size());
	std::signal(signal, SIG_DFL);
	std::raise(signal);
}

} // namespace

void Diary::Begin(int seed)
{
	heading = fmt::format("The careless player with ZUV_CARELESS_SEED={} did this last:\n", seed);
	deeds.clear();
	text = heading;
	for (const int signal : {SIGSEGV, SIGABRT, SIGALRM})
		std::signal(signal, Tell);
}

void Diary::Note(const std::string& deed)
{
	alarm(kLongestDeedSeconds);
	deeds.push_back(deed + '\n');
	if (deeds.size() > kRemembered)
		deeds.pop_front();
	text = std::accumulate(deeds.begin(), deeds.end(), heading);
}

std::string Diary::Text()
{
	alarm(0);
	return text;
}
