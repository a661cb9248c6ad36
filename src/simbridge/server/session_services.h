#pragma once

#include "engine/core/log.h"
#include "simulation/match/match_services.h"

// How long a session waits for its players.
struct SessionLimits {
	TimeSpan maxStartWaitTime = 1min;
	TimeSpan maxStartWaitTimePrivateMatch = 10min;
	bool canKillStaleSessions = true;
};

// What a session needs from the program around it, beyond what its rules need.
class SessionServices : public MatchServices {
public:
	// Asked once for each match.
	virtual int GetSeed(const GameInfo& gameInfo) { return gameInfo.GetSeed(CurrentDailyChallengeId()); }

	// Whole days since 1970, unless the settings move the start of the day.
	virtual int CurrentDailyChallengeId() const;

	// A seat was lost. From now on the rules answer for it, unless this ends the match.
	virtual void PlayerDropped(MatchSimulator&, int /*side*/) {}

	// Says how the match ended, just before its rewards are asked for.
	virtual void MatchEnded(const EndMatchEvent&) {}

	// For whoever reads the log: a client sent what no game sends, and an error of the rules ended the match.
	virtual void ClientRefused(const SetupContext&, const std::string& /*what*/) {}
	virtual void MatchFailed(const std::string& report) { EngineLog::Warning(report); }

	// Offers the player the report of a failure.
	virtual void CopyToClipboard(const std::string&) {}

	SessionLimits serverSettings;
};

// For one match that can be played again: the seed decides the deal and the AI's choices, and the clocks
// start with it.
class SeededServices : public SessionServices {
public:
	explicit SeededServices(int seed);

	int GetSeed(const GameInfo&) override { return seed; }
	int NextAISeed() override;
	double RealTime() const override { return ToSeconds(Clock::RealTimeSpan() - start); }
	double GameTime() const override { return RealTime(); }

private:
	int seed;
	int aiCount = 0;
	TimeSpan start = Clock::RealTimeSpan();
};
