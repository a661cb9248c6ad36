#pragma once

#include <chrono>
#include <memory>

struct pa_context;
struct pa_mainloop;
struct pa_operation;

enum class PulseAudio { Absent, Silent, WithoutOutput, Ready };

// Asks the sound server whether it can be heard. SDL's driver for it crashes where it has no output, and waits for minutes where
// it accepts a connection and then says nothing.
class PulseAudioQuestion {
public:
	PulseAudioQuestion();
	~PulseAudioQuestion();

	// Silent for as long as there is no answer. Waits for one no longer than that.
	PulseAudio Answer(std::chrono::microseconds patience = {});

private:
	struct Release {
		void operator()(pa_mainloop* loop) const;
		void operator()(pa_context* context) const;
		void operator()(pa_operation* request) const;
	};

	void Ask();
	bool Listen(std::chrono::microseconds patience);

	std::chrono::steady_clock::time_point asked;
	std::unique_ptr<pa_mainloop, Release> loop;
	std::unique_ptr<pa_context, Release> context;
	std::unique_ptr<pa_operation, Release> request;
	PulseAudio answer = PulseAudio::Silent;
};
