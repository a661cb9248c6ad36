#pragma once

#include <exception>
#include <string>

// What the player is told about a failure. Both take null.
namespace ExceptionExtension {

std::string GetLocalizedErrorMessage(std::exception_ptr failure);

// A time-out, a socket's error, or any failure of a request to the account service.
bool IsInternetConnectionException(std::exception_ptr failure);

} // namespace ExceptionExtension
