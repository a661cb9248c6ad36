#pragma once

#include <string>
#include <vector>

// For each unit of the text, whether a line may start with it. Words stay whole in every language, and so do amounts with
// their unit; Japanese breaks between phrases.
std::vector<bool> LineStartsIn(const std::u16string& units, std::string_view language);
