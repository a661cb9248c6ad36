#pragma once

#include <exception>
#include <string>
#include <string_view>

// What the player is told about a failure. Both take null.
namespace ExceptionExtension {

std::string GetLocalizedErrorMessage(std::exception_ptr failure);

// The key of that text, for a failure that is known by its name. The player's own services are never closed or out of reach:
// where nothing can be written to the device, that is what the player is told.
std::string TextKeyOf(std::string_view failure);

// A time-out, a socket's error, or any failure of a request to the account service.
bool IsInternetConnectionException(std::exception_ptr failure);
bool IsInvalidSession(std::exception_ptr failure);

} // namespace ExceptionExtension
