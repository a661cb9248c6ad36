#include "engine/sound/pulse_audio.h"

#include "engine/core/global_state.h"

#include <future>
#include <pulse/pulseaudio.h>
#include <thread>

using std::chrono::steady_clock;

namespace {

// A server that is not there is known at once. After a longer wait SDL would only wait as long again.
constexpr std::chrono::seconds kLongestRefusal(1);

// Valid while the server is being asked.
std::future<PulseAudio> answer;

const GlobalState reset([] { answer = {}; });

// PipeWire gives "@DEFAULT_SINK@" while nothing manages its devices, and then no sound ever ends. A source of such a
// name only says that there is no microphone, but without any name SDL crashes.
bool IsDevice(const char* name)
{
	return name && *name != '@';
}

void TakeAnswer(pa_context*, const pa_server_info* server, void* found)
{
	if (server)
		*static_cast<PulseAudio*>(found) =
			IsDevice(server->default_sink_name) && server->default_source_name ? PulseAudio::Ready : PulseAudio::WithoutOutput;
}

// Where the server says nothing, the library gives up after half a minute.
PulseAudio WaitForAnswer()
{
	const auto asked = steady_clock::now();
	pa_mainloop* loop = pa_mainloop_new();
	pa_context* context = pa_context_new(pa_mainloop_get_api(loop), "Zuv");
	const auto goOn = [loop] { return pa_mainloop_iterate(loop, true, nullptr) >= 0; };
	const auto isConnecting = [context] {
		const pa_context_state_t state = pa_context_get_state(context);
		return PA_CONTEXT_IS_GOOD(state) && state != PA_CONTEXT_READY;
	};

	pa_context_connect(context, nullptr, PA_CONTEXT_NOFLAGS, nullptr);
	while (isConnecting() && goOn()) {
	}
	PulseAudio found = PulseAudio::Silent;
	if (pa_operation* question = pa_context_get_server_info(context, TakeAnswer, &found)) {
		while (pa_operation_get_state(question) == PA_OPERATION_RUNNING && goOn()) {
		}
		pa_operation_unref(question);
	}
	pa_context_disconnect(context);
	pa_context_unref(context);
	pa_mainloop_free(loop);

	const bool wasRefused = found == PulseAudio::Silent && steady_clock::now() - asked < kLongestRefusal;
	return wasRefused ? PulseAudio::Absent : found;
}

} // namespace

PulseAudio AskPulseAudio(std::chrono::seconds patience)
{
	if (!answer.valid()) {
		std::packaged_task<PulseAudio()> question(WaitForAnswer);
		answer = question.get_future();
		std::thread(std::move(question)).detach();
	}
	return answer.wait_for(patience) == std::future_status::ready ? answer.get() : PulseAudio::Silent;
}
