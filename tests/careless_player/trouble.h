#pragma once

#include "common/random/random.h"
#include "support/local_services/test_wire.h"

// Spells in which the services now and then do not answer, answer late, or lose a reply.
class Trouble {
public:
	Trouble(TestWire& wire, int seed);
	~Trouble();

	void Begin();
	void End();
	bool IsOn() const { return isOn; }

	// Whether a spell is on or has only just ended, so that the game may still complain of it.
	bool Lingers() const { return isOn || sinceEnd < kAftermath; }

	// Of the time that the game has played.
	void Pass(TimeSpan time) { sinceEnd += time; }

private:
	// Longer than any request and its repetitions take.
	static constexpr TimeSpan kAftermath = 2min;

	std::optional<WebResponse> Meddle(const TestWire::Call& call);

	TestWire& wire;
	Random random;
	bool isOn = false;
	TimeSpan sinceEnd = kAftermath;
};
