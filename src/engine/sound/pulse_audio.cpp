#include "engine/sound/pulse_audio.h"

#include <pulse/pulseaudio.h>

using std::chrono::steady_clock;

namespace {

// A server that is not there is known at once. After a longer wait SDL would only wait as long again.
constexpr std::chrono::seconds kLongestRefusal(1);

// PipeWire gives "@DEFAULT_SINK@" while nothing manages its devices, and then no sound ever ends. A source of such a
// name only says that there is no microphone, but without any name SDL crashes.
bool IsDevice(const char* name)
{
	return name && *name != '@';
}

void TakeAnswer(pa_context*, const pa_server_info* server, void* answer)
{
	if (server)
		*static_cast<PulseAudio*>(answer) =
			IsDevice(server->default_sink_name) && server->default_source_name ? PulseAudio::Ready : PulseAudio::WithoutOutput;
}

} // namespace

PulseAudioQuestion::PulseAudioQuestion()
{
	Ask();
}

PulseAudioQuestion::~PulseAudioQuestion() = default;

void PulseAudioQuestion::Release::operator()(pa_mainloop* loop) const
{
	pa_mainloop_free(loop);
}

void PulseAudioQuestion::Release::operator()(pa_context* context) const
{
	pa_context_disconnect(context);
	pa_context_unref(context);
}

void PulseAudioQuestion::Release::operator()(pa_operation* request) const
{
	pa_operation_unref(request);
}

void PulseAudioQuestion::Ask()
{
	request.reset();
	context.reset();
	loop.reset(pa_mainloop_new());
	context.reset(pa_context_new(pa_mainloop_get_api(loop.get()), "Zuv"));
	pa_context_connect(context.get(), nullptr, PA_CONTEXT_NOFLAGS, nullptr);
	asked = steady_clock::now();
}

PulseAudio PulseAudioQuestion::Answer(std::chrono::microseconds patience)
{
	const auto end = steady_clock::now() + patience;
	const auto timeLeft = [end] {
		return std::max(std::chrono::microseconds(), duration_cast<std::chrono::microseconds>(end - steady_clock::now()));
	};
	while (answer == PulseAudio::Silent && Listen(timeLeft())) {
	}
	return answer;
}

// False when nothing was heard.
bool PulseAudioQuestion::Listen(std::chrono::microseconds patience)
{
	const auto isOpen = [this] {
		return PA_CONTEXT_IS_GOOD(pa_context_get_state(context.get())) &&
			(!request || pa_operation_get_state(request.get()) == PA_OPERATION_RUNNING);
	};

	// Where there is no server, that is known already, and nothing more is heard.
	const bool hasHeard = isOpen() && pa_mainloop_prepare(loop.get(), static_cast<int>(patience.count())) >= 0 &&
		pa_mainloop_poll(loop.get()) >= 0 && pa_mainloop_dispatch(loop.get()) > 0;
	if (pa_context_get_state(context.get()) == PA_CONTEXT_READY && !request)
		request.reset(pa_context_get_server_info(context.get(), TakeAnswer, &answer));

	if (isOpen() || answer != PulseAudio::Silent)
		return hasHeard;
	if (steady_clock::now() - asked < kLongestRefusal)
		answer = PulseAudio::Absent;
	else
		Ask();
	return false;
}
