/*
 * Gathers facts about the machine from system calls, from text files that Linux provides and from
 * a stored identifier. Lookups in those text files share ValueInFile, which answers "unknown"
 * instead of failing. The identifier is read or made at the first request and then kept in memory,
 * while the graphics facts are one shared record that callers may change. A global reset clears
 * both.
 */
#include "engine/system/device.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/system/files.h"
#include "engine/system/guid.h"
#include "engine/system/user_folders.h"

#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

std::string AppFacts::VersionText()
{
	return ZUV_VERSION;
}

namespace Device {
namespace {

std::string uniqueId;
const GlobalState resetId([] { uniqueId.clear(); }, GlobalState::Stage::Foundation);
const GlobalState resetGraphics([] { Graphics() = {}; });

// What follows the key in the first line that starts with it, without separators and quotes.
std::string ValueInFile(const std::string& path, std::string_view key = {})
{
	std::ifstream file(path);
	for (std::string line; std::getline(file, line);) {
		// The search starts behind the key, so "model name : X" gives X. An empty key takes the
		// first line that holds more than separators.
		const size_t start = line.find_first_not_of(" \t:=\"", key.size());
		if (line.starts_with(key) && start != line.npos)
			return line.substr(start, line.find_last_not_of(" \"") + 1 - start);
	}
	return "unknown";
}

Guid LoadOrMakeId()
{
	const std::string path = Files::Join(UserFolders::Persistent(), "device-id");
	const Guid id = Guid::NewGuid();
	try {
		// A missing file leads quietly to a new id, a damaged one is logged first. Text behind the
		// first space or line break is ignored.
		if (const std::optional<Bytes> bytes = Files::ReadIfThere(path)) {
			const std::string_view text = AsText(*bytes);
			if (const auto stored = Guid::Parse(text.substr(0, text.find_first_of(" \r\n"))))
				return *stored;
			EngineLog::Error(path + " is damaged; the device gets a new id");
		}
		Files::Write(path, AsBytes(id.ToDigits()));
	} catch (const std::system_error& error) {
		EngineLog::Error(std::string("The device id will last for this run only. ") + error.what());
	}
	return id;
}

} // namespace

std::string UniqueId()
{
	if (uniqueId.empty())
		uniqueId = LoadOrMakeId().ToDigits();
	return uniqueId;
}

std::string Model()
{
	return ValueInFile("/sys/devices/virtual/dmi/id/product_name");
}

std::string OperatingSystem()
{
	utsname kernel = {};
	uname(&kernel);
	return std::string(kernel.sysname) + " " + kernel.release + " " + ValueInFile("/etc/os-release", "PRETTY_NAME");
}

std::string ProcessorType()
{
	return ValueInFile("/proc/cpuinfo", "model name");
}

int ProcessorCount()
{
	return static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN));
}

int ProcessorMegahertz()
{
	// The fraction is dropped, and "unknown" becomes 0.
	return std::atoi(ValueInFile("/proc/cpuinfo", "cpu MHz").c_str());
}

int MemoryMegabytes()
{
	// Shifting by 20 turns bytes into megabytes: 4194304 pages of 4096 bytes give 16384.
	return static_cast<int>(int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE) >> 20);
}

bool IsNetworkReachable()
{
	ifaddrs* interfaces = nullptr;
	if (getifaddrs(&interfaces) != 0)
		return false;

	bool reachable = false;
	// Comparing both flags at once demands that an interface is running and is not the loopback.
	for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next)
		reachable |= (entry->ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING;
	freeifaddrs(interfaces);
	return reachable;
}

GraphicsFacts& Graphics()
{
	static GraphicsFacts facts;
	return facts;
}

} // namespace Device
