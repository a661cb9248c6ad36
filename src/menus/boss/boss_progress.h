#pragma once

#include "settings/document/events.h"

// How far all players together have driven the boss of an event. Stages count from 0.
class BossProgress {
public:
	using EventPtr = std::shared_ptr<const BossBattleEvent>;

	// A score that cannot be read counts as 0.
	static Task<BossProgress> Load(EventPtr event);

	BossProgress() = default;
	BossProgress(EventPtr event, int64_t globalScore);

	int StageCount() const;

	// The one being fought. The last stays so after its end.
	BossBattleEvent::Stage CurrentStage() const { return event->FindStageSettingsFromGlobalScore(globalScore); }

	// -1 before the first is beaten.
	int LastBeatenStage() const;

	// How much of the stage is done, from 0 to 1.
	float FillOf(int stage) const;

	EventPtr event;

	// It stops at the highest number instead of turning negative.
	int32_t globalScore = 0;
};
