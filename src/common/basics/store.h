#pragma once

#include "engine/core/enum.h"

namespace Common {

// Where a build is sold. Documents and requests name a store by its member.
// clang-format off
NAMED_ENUM(Store, int32_t,
	None, Apple, AppleArcade, Netflix, Google, Amazon, AmazonKids, Epic, Steam, Windows, Microsoft = 9, Xbox, PlayStation,
	Switch, GameServer, CorvexEditor);
// clang-format on

} // namespace Common
