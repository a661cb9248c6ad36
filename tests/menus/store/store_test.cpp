#include "menus/store/store.h"

#include "support/game/game_test.h"

namespace {
} // namespace
