#pragma once

#include "engine/scene/component.h"

struct RankedSeasonEvent;

enum class ClaimOutcome { Paid, NothingToClaim, Failed };

// Claims all that the player has reached in a season. The wallets take it in any case; while the asker exists, it hears onPaid,
// and the player sees the rewards or the failure. Ends when they have closed that.
Task<ClaimOutcome> ClaimSeasonRewards(
	std::shared_ptr<const RankedSeasonEvent> season, Ref<Component> asker, std::function<void()> onPaid = {});
