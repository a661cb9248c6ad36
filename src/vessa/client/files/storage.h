#pragma once

#include "engine/core/binary.h"
#include "engine/core/event.h"

namespace Vessa::Client {

// Where the copies of one file live.
class IStorage {
public:
	// Answers whether the copy is sound.
	using Reader = std::function<bool(const std::string& copyName, const Bytes& copy)>;

	explicit IStorage(std::string name) : Name(std::move(name)) {}
	virtual ~IStorage() = default;

	// Offers the copies, best first, until one is sound. False when none was.
	virtual bool ReadFirstSound(const Reader& reader) = 0;

	// Stores a whole new copy. When that fails, or the process dies, the copy before it can still be read.
	virtual void Write(const Bytes& copy) = 0;

	virtual void Wipe() = 0;

	const std::string Name;
};

// Holds its one copy in memory, for a host that stores it by its own means.
class MemoryStreamStorage : public IStorage {
public:
	explicit MemoryStreamStorage(std::string name, Bytes bytes = {}) : IStorage(std::move(name)), buffer(std::move(bytes)) {}

	bool ReadFirstSound(const Reader& reader) override { return !buffer.empty() && reader(Name, buffer); }
	void Write(const Bytes& copy) override;
	void Wipe() override { Write({}); }

	// After every write; with no bytes after a wipe.
	Event<const Bytes&> SaveEvent;

private:
	Bytes buffer;
};

// Holds its one copy as Base64 in the preferences, under its name.
class PreferenceStorage : public IStorage {
public:
	using IStorage::IStorage;

	bool ReadFirstSound(const Reader& reader) override;
	void Write(const Bytes& copy) override;
	void Wipe() override;
};

// Throws FormatException for a text that is no Base64.
Bytes DecodeBase64(std::string_view text, std::string_view what);

} // namespace Vessa::Client
