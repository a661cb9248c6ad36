#pragma once

#include "engine/core/clock.h"
#include "engine/graphics/image.h"

// Darkens what lies behind a popup. It falls and lifts softly, so that no light flashes between one popup and the next. The
// pointer meets it at once, and nothing where it has gone. Its colour has to let some light through.
class Dusk : public Image {
public:
	Dusk() { color = Color::FromRgba(0x0a0820b8); }

	void Draw(Painter& painter, const Rect& rect) override;

	// From 0 to 1. One that has gone is drawn on until it has lifted.
	float Fallen(double time = Clock::Time()) const;

protected:
	void OnEnable() override { Turn(); }
	void OnDisable() override { Turn(); }

private:
	void Turn();

	float start = 0;
	float end = 0;
	double restsAt = 0;
};
