#pragma once

#include <chrono>

enum class PulseAudio { Absent, Silent, WithoutOutput, Ready };

// Asks the sound server whether it can be heard. SDL's driver for it crashes where it has no output, and waits for minutes where
// it accepts a connection and then says nothing. Silent when no answer came in that time; the next call waits on for it.
PulseAudio AskPulseAudio(std::chrono::seconds patience);
