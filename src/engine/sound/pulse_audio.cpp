#include "engine/sound/pulse_audio.h"

#include <memory>
#include <pulse/pulseaudio.h>

namespace {

void TakeAnswer(pa_context*, const pa_server_info* server, void* found)
{
	if (server)
		*static_cast<PulseAudio*>(found) =
			server->default_sink_name && server->default_source_name ? PulseAudio::Ready : PulseAudio::WithoutOutput;
}

} // namespace

PulseAudio FindPulseAudio()
{
	const std::unique_ptr<pa_mainloop, void (*)(pa_mainloop*)> loop(pa_mainloop_new(), pa_mainloop_free);
	const std::unique_ptr<pa_context, void (*)(pa_context*)> context(
		pa_context_new(pa_mainloop_get_api(loop.get()), "Zuv"), pa_context_unref);
	const auto goOn = [&] { return pa_mainloop_iterate(loop.get(), true, nullptr) >= 0; };
	const auto isConnecting = [&] {
		const pa_context_state_t state = pa_context_get_state(context.get());
		return PA_CONTEXT_IS_GOOD(state) && state != PA_CONTEXT_READY;
	};

	pa_context_connect(context.get(), nullptr, PA_CONTEXT_NOFLAGS, nullptr);
	while (isConnecting() && goOn()) {
	}

	PulseAudio found = PulseAudio::Absent;
	if (pa_operation* question = pa_context_get_server_info(context.get(), TakeAnswer, &found)) {
		while (pa_operation_get_state(question) == PA_OPERATION_RUNNING && goOn()) {
		}
		pa_operation_unref(question);
	}
	pa_context_disconnect(context.get());
	return found;
}
