#pragma once

#include <string>
#include <typeinfo>

// Without namespace or template arguments: "runtime_error".
std::string SimpleTypeName(const std::type_info& type);
