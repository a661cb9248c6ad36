#pragma once

// Moments that concern the whole match and are announced to both players.

#include "simbridge/events/sim_event.h"

// The storm grows at the end of this player's turn.
struct StormIncreasesStartEvent {
	int playerNumber = 0;
	int64_t effectId = 0;
	bool firstTime = false;

	static constexpr auto kType = SimEventType::StormIncreasesStart;
	FIELDS(AsPlayer(playerNumber), effectId, firstTime)
};

// The storm's triggers have run.
struct StormIncreasesEndEvent {
	int playerNumber = 0;

	static constexpr auto kType = SimEventType::StormIncreasesEnd;
	FIELDS(AsPlayer(playerNumber))
};

// A boss enters a phase, counted from 1.
struct BossPhaseChangeEvent {
	int phaseNumber = 0;
	std::vector<int> phaseEffectIds;

	static constexpr auto kType = SimEventType::BossPhaseChange;
	FIELDS(AsByte(phaseNumber), phaseEffectIds)
};

// A final battle begins under these effects.
struct FinalBattleAnnouncementEvent {
	std::vector<int> battleEffects;

	static constexpr auto kType = SimEventType::FinalBattleAnnouncement;
	FIELDS(battleEffects)
};

// A short text across the board.
struct MessageAnnouncementEvent {
	std::string locsKey;

	static constexpr auto kType = SimEventType::MessageAnnouncement;
	FIELDS(locsKey)
};

// Shakes the camera. Both numbers are scaled by IntConversion; make the record with Of.
struct CameraShakeEvent {
	int magnitude = 0;
	int duration = 0;

	static constexpr auto kType = SimEventType::CameraShake;
	static constexpr float IntConversion = 10000;
	static CameraShakeEvent Of(float worldUnits, float seconds);
	FIELDS(magnitude, duration)
};
