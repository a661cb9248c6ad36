#pragma once

#include "vessa/utils/values.h"

namespace Vessa::Client {

// Bytes under text keys, kept from run to run.
class ILocalKeyValueStorage {
public:
	virtual ~ILocalKeyValueStorage() = default;
	virtual MaybeText Load(const std::string& key) = 0;
	virtual void Save(const std::string& key, std::string_view value) = 0;
};

// One file for each key, in "<root>/kvs/<subdirectory>". The keys "", "." and ".." are a std::invalid_argument.
class FileKeyValueStorage : public ILocalKeyValueStorage {
public:
	FileKeyValueStorage(const std::string& subdirectory, const std::string& rootPath) : folder(rootPath + "/kvs/" + subdirectory)
	{}

	MaybeText Load(const std::string& key) override;
	void Save(const std::string& key, std::string_view value) override;

private:
	std::string PathOf(std::string key) const;

	const std::string folder;
};

// As Base64 in the preferences.
class PreferenceKeyValueStorage : public ILocalKeyValueStorage {
public:
	MaybeText Load(const std::string& key) override;
	void Save(const std::string& key, std::string_view value) override;
};

} // namespace Vessa::Client
