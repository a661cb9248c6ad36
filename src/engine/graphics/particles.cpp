/*
 * Works out where each living particle is from the time since the object was enabled, and draws
 * them all as one mesh. OnEnable restarts the clock and picks a new seed, and OnUpdate only adds
 * to the time. Draw asks Living for the numbers that can still be alive, and ParticleAt derives
 * each state afresh from seed, number and age. Nothing is stored between frames, so the same
 * number must lead to the same random values every time.
 */
#include "engine/graphics/particles.h"

#include "engine/core/clock.h"
#include "engine/core/global_state.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/texture_cache.h"

REGISTER_KINDS(Particles);

struct Particles::Particle {
	Vector2 position;
	float size;
	float degrees;
	Color color;
};

namespace {

constexpr int kMostParticles = 2000;

// Its multiples spread evenly between whole numbers however few are taken, so a small burst is never lopsided.
constexpr double kGoldenRatio = 1.618033988749895;

uint64_t starts = 0;
const GlobalState reset([] { starts = 0; });

// The same numbers from 0 to 1 for the same seed (SplitMix64).
class Dice {
public:
	explicit Dice(uint64_t seed) : state(seed) {}

	float Next()
	{
		uint64_t bits = state += 0x9e3779b97f4a7c15;
		bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
		bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
		// Keeps 24 bits, as many as a float holds exactly, so the result stays below 1.
		return float(bits >> 40) / (1 << 24);
	}

	float Within(Vector2 range) { return Lerp(range.x, range.y, Next()); }

private:
	uint64_t state;
};

Vector2 Heading(float degrees)
{
	return {std::cos(degrees * kRadiansPerDegree), std::sin(degrees * kRadiansPerDegree)};
}

float Larger(Vector2 range)
{
	return std::max(range.x, range.y);
}

const Sprite& SoftDot()
{
	static const Sprite dot(Picture::FromSvg(R"svg(<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32">
		<radialGradient id="light"><stop offset="0.25" stop-color="#fff"/><stop offset="1" stop-color="#fff" stop-opacity="0"/>
		</radialGradient><circle cx="16" cy="16" r="16" fill="url(#light)"/></svg>)svg"));
	return dot;
}

} // namespace

void Particles::AfterRead(JsonReader& reader)
{
	// ParticleAt divides by the life, hence the strict limit. The count below is the most that can
	// overlap: a burst of 500 and 1000 a second living up to 2 seconds make 2500, which is
	// refused.
	if (burst < 0 || rate < 0 || life.x <= 0 || life.y <= 0)
		reader.Fail("burst and rate cannot be negative, and life must be above zero");
	else if (float(burst) + rate * Larger(life) > kMostParticles)
		reader.Fail("more than " + std::to_string(kMostParticles) + " particles would live at once");
}

void Particles::OnEnable()
{
	time = 0;
	// Leaves the low 32 bits to the particle numbers, so two runs do not share their dice.
	seed = ++starts << 32;
}

void Particles::OnUpdate()
{
	time += Clock::DeltaTime();
}

std::optional<Particles::Particle> Particles::ParticleAt(int64_t number, float age, const Rect& rect) const
{
	// The order of the throws is part of a particle's identity: life, place, speed, size, spin. A
	// throw that is made only in some frames would make the particle jump.
	Dice dice(seed + number);
	const float lived = age / dice.Within(life);
	if (lived >= 1)
		return std::nullopt;

	// From -0.5 to 0.5, with one offset for the whole run. If that offset is 0, numbers 0, 1 and 2
	// get -0.5, 0.118 and -0.264, which a spread of 360 turns into -180, 42 and -95 degrees.
	const float inFan = float(std::fmod(Dice(seed - 1).Next() + number * kGoldenRatio, 1)) - 0.5f;
	// The integral of a speed that decays from 1. With a drag of 2 it is 0.43 after one second and
	// never passes 0.5. Gravity is not slowed by it.
	const float coasted = drag > 0 ? (1 - std::exp(-drag * age)) / drag : age;
	const Vector2 origin = rect.PointAt({dice.Next(), dice.Next()});
	const Color shade = color * (1 - lived) + endColor.value_or(color) * lived;
	return Particle{
		.position = origin + Heading(direction + spread * inFan) * dice.Within(speed) * coasted + gravity * (age * age / 2),
		.size = dice.Within(size) * sizeOverLife.Evaluate(lived),
		.degrees = dice.Within(spin) * age,
		.color = shade.WithAlpha(shade.a * alphaOverLife.Evaluate(lived))};
}

std::vector<Particles::Particle> Particles::Living(const Rect& rect) const
{
	std::vector<Particle> living;
	const auto add = [&](int64_t number, double birth) {
		// Subtracted as doubles and only then narrowed, so that ages stay fine when the time has
		// grown large.
		if (const auto particle = ParticleAt(number, float(time - birth), rect))
			living.push_back(*particle);
	};
	const double earliestBirth = std::max(time - Larger(life), 0.0);
	// The burst is born at time 0, so once the longest life has passed none of it needs a look.
	for (int number = 0; number < burst && earliestBirth == 0; ++number)
		add(number, 0);
	const double latestBirth = duration > 0 ? std::min<double>(time, duration) : time;
	// At time 2.55, with a rate of 10 and lives up to 1 second, this runs from 15 to 25. Number 15
	// is already 1.05 old, and ParticleAt turns it away. A rate of zero never enters the loop, so
	// nothing is divided by it.
	for (auto number = int64_t(earliestBirth * rate); number < latestBirth * rate; ++number)
		add(burst + number, double(number) / rate);
	return living;
}

void Particles::Draw(Painter& painter, const Rect& rect)
{
	const Sprite& shown = sprite ? sprite : SoftDot();
	const Picture* picture = shown.GetPicture();
	const Rect region = shown.Region();
	if (!picture || region.IsEmpty() || Larger(size) <= 0 || !painter.projection.IsInFront(WithZ(rect.Center())))
		return;

	// One texture, as large as the largest at birth, serves them all. Asking for it early has it ready for the first.
	const float pixelsAcross = Larger(size) * Larger(painter.projection.PixelsPerUnit(rect.Center()));
	// In pixels per unit of the picture: 40 pixels across a region 32 wide ask for 1.25.
	const PictureCache::Entry& raster = painter.pictures.Get(*picture, pixelsAcross / region.width);
	for (const Particle& particle : Living(rect)) {
		if (particle.color.a <= 0 || particle.size <= 0 || !painter.projection.IsInFront(WithZ(particle.position)))
			continue;
		const Vector2 across = Heading(particle.degrees) * particle.size;
		const Vector2 up = Vector2{-across.y, across.x} * (region.height / region.width);
		const Pixel ink = painter.Ink(particle.color);
		const auto corner = [&](float x, float y) {
			// Pictures count y from the top, the particle from the bottom.
			const Vector2 uv = region.PointAt({x, 1 - y});
			return painter.AddVertex(painter.projection(particle.position + across * (x - 0.5f) + up * (y - 0.5f)), ink,
				{InsideTexture(uv.x / picture->Size().x), InsideTexture(uv.y / picture->Size().y)});
		};
		// A braced list is evaluated from left to right, unlike the arguments of a call, so the
		// vertices are added in this order.
		const int corners[] = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
		painter.AddQuad(corners[0], corners[1], corners[2], corners[3]);
	}
	painter.Fill(raster, additive ? Blend::Add : Blend::Mix);
}
