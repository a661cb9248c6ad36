#pragma once

#include <string>
#include <string_view>
#include <vector>

// What else a typed text can be read as, once full-width and circled letters are plain ones, digits and signs are the letters
// that they stand for, and single letters that were set apart are joined: "Hurens0hn", "시1발", "f u c k". Empty for a text that
// hides nothing.
std::vector<std::string> UndisguisedReadings(std::string_view text);
