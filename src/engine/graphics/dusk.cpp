#include "engine/graphics/dusk.h"

#include "engine/graphics/painter.h"

REGISTER_KINDS(Dusk);

namespace {

constexpr double kDuskSeconds = 0.15;

} // namespace

void Dusk::Draw(Painter& painter, const Rect& rect)
{
	// One that lifts gives back what another takes as it falls, so that the light stays even between two popups.
	painter.alpha *= (1 - std::pow(1 - color.a, Fallen())) / color.a;
	Image::Draw(painter, rect);
}

float Dusk::Fallen(double time) const
{
	// Most of it at once, or all would be dark for a moment where a bright panel has gone.
	const float rest = std::clamp((restsAt - time) / kDuskSeconds, 0., 1.);
	return Lerp(end, start, rest * rest * rest);
}

void Dusk::Turn()
{
	// The next picture already shows a beginning.
	const double lastPicture = Clock::Time() - Clock::DeltaTime();
	start = Fallen(lastPicture);
	end = IsRunning();
	restsAt = lastPicture + kDuskSeconds;
}
