#pragma once

#include "engine/core/json_fwd.h"

#include <nlohmann/json.hpp>
#include <string_view>

// Comments are allowed. Throws JsonError naming the source, line and column.
Json ParseJson(std::string_view text, std::string_view source = "JSON");
