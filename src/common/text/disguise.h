#pragma once

#include <string>
#include <string_view>
#include <vector>

// Whether others see a name as what it is: it shows something, and nothing in it is invisible, turns text round, or is piled up
// so high that it runs over other lines.
bool IsLegible(std::string_view name);

// What else a typed text can be read as, once full-width, framed and struck-out letters are plain ones, single letters that were
// set apart are joined, a word in two alphabets, or in letters that all look Latin, is in one, and digits and signs are the
// letters that they stand for: "Hurens0hn", "시1발", "f u c k". Empty for a text that hides nothing.
std::vector<std::string> UndisguisedReadings(std::string_view text);
