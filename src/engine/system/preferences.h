#pragma once

#include <cstdint>
#include <string>

// Small values under text keys, kept in the persistent folder. A key holds one type at a time; asking for another gives
// the default. A damaged file is reported and set aside, and the preferences start empty. A file that cannot be
// read may well be sound: it is left alone, and nothing is saved in that run.
namespace Preferences {

bool HasKey(const std::string& key);
int32_t GetInt(const std::string& key, int32_t defaultValue = 0);
float GetFloat(const std::string& key, float defaultValue = 0);
std::string GetString(const std::string& key, const std::string& defaultValue = {});

void SetInt(const std::string& key, int32_t value);
void SetFloat(const std::string& key, float value);
void SetString(const std::string& key, const std::string& value);
void DeleteKey(const std::string& key);

// Writes the file if anything changed. A failure is logged and answered with false; the values stay for the next try.
bool Save();

// Forgets what was not saved, as a new run would.
void Reload();

} // namespace Preferences
