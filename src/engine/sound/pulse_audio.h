#pragma once

enum class PulseAudio { Absent, WithoutOutput, Ready };

// What a sound server would say now. Where it has no output, SDL's driver for it crashes.
PulseAudio FindPulseAudio();
