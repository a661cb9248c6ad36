#pragma once

#include <stdexcept>
#include <string>

// Scrambles documents so that they do not lie about as plain text. It keeps no secret. The form is a label, the checksum of the
// content in 8 digits, and the content with each byte shifted.
namespace Vessa::TextureMaterial {

struct ScrambleError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Scrambles.
std::string change(std::string_view plain);

// Unscrambles. With the check, a wrong label or checksum is a ScrambleError.
std::string Change(std::string_view scrambled, bool check = true);

// Whether this looks scrambled.
bool MayChange(std::string_view bytes);

// For bytes that may or may not be scrambled.
std::string Plain(std::string_view bytes);

} // namespace Vessa::TextureMaterial
