#pragma once

#include <nlohmann/json_fwd.hpp>

// Objects keep the order of their members. Include "engine/core/json.h" to look inside one;
// it is slow to compile, so only source files do.
using Json = nlohmann::ordered_json;
