#pragma once

#include <cstdint>
#include <string>

// A typed handle on one of the Preferences. It reads its key once, and so misses what others write there afterwards.
template <class T>
class PlayerPrefWrapper {
public:
	explicit PlayerPrefWrapper(std::string key, T defaultValue = {}) : key(std::move(key)), value(std::move(defaultValue)) {}

	// Whether the preferences hold the key now.
	bool Exists() const;

	const T& Value() const;

	// Saves the preferences, unless the value is the same and the key is there.
	void SetValue(T newValue);

private:
	std::string key;
	mutable bool initialised = false;
	mutable T value;
};

// Stored as an integer, of which anything above 0 is true.
using PlayerPrefBool = PlayerPrefWrapper<bool>;

using PlayerPrefInt = PlayerPrefWrapper<int32_t>;
using PlayerPrefFloat = PlayerPrefWrapper<float>;
using PlayerPrefString = PlayerPrefWrapper<std::string>;
