#pragma once

#include "engine/scene/component.h"
#include "menus/boss/boss_progress.h"
#include "vessa/models/bank.h"

class ZuvPlayer;

// What the player was paid for one stage.
struct StagePayment {
	int stage = 0;
	Vessa::Wallets rewards;

	// Copies of cards beyond the limit.
	Vessa::Wallets spares;
};

// Claims the rewards of the stages that were beaten since the last claim, first to last. What was drawn at random comes with the
// last of them. While the asker exists, it tells of a failure, after which the next call tries again.
Task<std::vector<StagePayment>> TryClaimStageRewards(
	std::shared_ptr<ZuvPlayer> player, BossProgress progress, Ref<Component> asker);
