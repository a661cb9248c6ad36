/*
 * Caches one preference in memory and writes changes through. Value loads the stored entry on its
 * first call, and SetValue goes through Value before it compares, stores and saves.
 */
#include "spare/tools/player_prefs.h"

#include "engine/system/preferences.h"

#include <cmath>
#include <utility>

namespace {

template <class T>
T GetPref(const std::string& key)
{
	if constexpr (std::is_same_v<T, bool>)
		return Preferences::GetInt(key) > 0;
	else if constexpr (std::is_same_v<T, int32_t>)
		return Preferences::GetInt(key);
	else if constexpr (std::is_same_v<T, float>)
		return Preferences::GetFloat(key);
	else
		return Preferences::GetString(key);
}

template <class T>
void SetPref(const std::string& key, const T& value)
{
	if constexpr (std::is_integral_v<T>)
		Preferences::SetInt(key, value);
	else if constexpr (std::is_same_v<T, float>)
		Preferences::SetFloat(key, value);
	else
		Preferences::SetString(key, value);
}

template <class T>
bool IsSame(const T& a, const T& b)
{
	// NaN differs from itself, so without this case setting NaN again would save every time.
	if constexpr (std::is_same_v<T, float>)
		return a == b || (std::isnan(a) && std::isnan(b));
	else
		return a == b;
}

} // namespace

template <class T>
bool PlayerPrefWrapper<T>::Exists() const
{
	return Preferences::HasKey(key);
}

template <class T>
const T& PlayerPrefWrapper<T>::Value() const
{
	// Marked as read even when the key is absent; the default then stays.
	if (!std::exchange(initialised, true) && Exists())
		value = GetPref<T>(key);
	return value;
}

template <class T>
void PlayerPrefWrapper<T>::SetValue(T newValue)
{
	// Calling Value first also keeps a later read from replacing the new value with the stored
	// one.
	if (IsSame(Value(), newValue) && Exists())
		return;

	value = std::move(newValue);
	SetPref(key, value);
	Preferences::Save();
}

// The member templates are defined in this source file, so each type in use needs its
// instantiation here to link.
template class PlayerPrefWrapper<bool>;
template class PlayerPrefWrapper<int32_t>;
template class PlayerPrefWrapper<float>;
template class PlayerPrefWrapper<std::string>;
