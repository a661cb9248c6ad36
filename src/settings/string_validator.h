#pragma once

#include <string>
#include <string_view>

// Cleans and checks the texts that players type and servers send.
namespace StringValidator {

// Leaves ASCII letters, digits, single blanks and the allowed symbols. Letters lose their accents.
std::string Validate(std::string_view text, size_t maxLength, std::string_view allowedSymbols = {});
bool IsValidNameChar(char c, std::string_view allowedSymbols = {});

// Both are false for the empty text.
bool IsAlphaNumeric(std::string_view text);
bool IsAlpha(std::string_view text);

// Only an address that passes this may be opened when it comes from a document: http or https, a host, and no white space.
bool IsWebAddress(std::string_view url);

} // namespace StringValidator
