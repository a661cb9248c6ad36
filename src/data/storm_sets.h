#pragma once

#include "engine/core/ordered_map.h"

#include <optional>
#include <string>

// The name of the child record that a storm brings in each round.
using Storm = OrderedMap<int, std::string>;

// The storms that the settings offer, by id. An id may be listed without a storm.
using StormSets = OrderedMap<std::string, std::optional<Storm>>;
