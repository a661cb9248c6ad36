#pragma once

#include "engine/core/type_name.h"

#include <exception>
#include <stdexcept>
#include <string>
#include <vector>

// Several failures of one operation, in the order in which they happened.
struct AggregateException : std::runtime_error {
	explicit AggregateException(std::vector<std::exception_ptr> failures);

	std::vector<std::exception_ptr> InnerExceptions;
};

// "JsonError: the message"
std::string GetTypeAndMessage(std::exception_ptr exception);

// The type and message, then a line for each exception that is nested or bundled in it. Empty for null.
std::string FullTextOf(std::exception_ptr exception);
