#pragma once

// How the mixer gets along with devices that come and go, and the music with that.
namespace Mixer {

// The device is gone, as after a restart of the sound server. The mixer is open again when it is back.
void LoseDevice();

// There is one more device. It ends a silence for lack of any.
void DeviceArrived();

// Once a frame: looks for a missing device every three seconds, and whether a slow sound server has answered.
void Update();

// The number of the device's last opening, from 1. After another one nothing sounds until it is started anew.
int Opening();

// Takes the piece that is being streamed to that second. Nothing without one.
void SkipMusicTo(float seconds);

} // namespace Mixer
