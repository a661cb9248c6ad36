#pragma once

#include <string>

// What the program says about itself.
namespace AppFacts {

constexpr const char* kProductName = "Zuv";
constexpr const char* kIdentifier = "com.quillmarsh.zuv";
constexpr const char* kFolderName = "zuv";

// Services are sent this name without its ending "Player".
constexpr const char* kPlatform = "LinuxPlayer";

constexpr int kBuildNumber = 1922;

// Three numbers with dots between them.
std::string VersionText();

} // namespace AppFacts

// What the program knows about the machine. What cannot be found out is "unknown".
namespace Device {

// 32 random hexadecimal digits, made once and kept in the persistent folder. It says nothing about the hardware.
std::string UniqueId();

std::string Model();
std::string OperatingSystem();
std::string ProcessorType();
int ProcessorCount();
int ProcessorMegahertz();
int MemoryMegabytes();

// Whether any network beyond the machine itself is connected.
bool IsNetworkReachable();

struct GraphicsFacts {
	std::string name = "unknown";
	std::string version = "unknown";

	// Of the display; 0 when it does not tell.
	float dpi = 0;
};

// Filled in by whoever opens the window.
GraphicsFacts& Graphics();

} // namespace Device
