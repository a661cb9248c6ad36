#include "careless_player/trouble.h"

namespace {

// One request in so many goes wrong.
constexpr int kChances = 3;

} // namespace

Trouble::Trouble(TestWire& wire, int seed) : wire(wire), random(seed)
{
	wire.intercept = [this](const TestWire::Call& call) { return isOn ? Meddle(call) : std::nullopt; };
}

Trouble::~Trouble()
{
	wire.intercept = {};
}

void Trouble::Begin()
{
	isOn = true;
}

void Trouble::End()
{
	if (!std::exchange(isOn, false))
		return;
	wire.Mend();
	wire.Release();
	sinceEnd = {};
}

// What was decided for the path before no longer counts.
std::optional<WebResponse> Trouble::Meddle(const TestWire::Call& call)
{
	wire.Mend();
	if (random.Next(kChances) > 0)
		return std::nullopt;
	switch (random.Next(4)) {
	case 0:
		return WebResponse::NoReply("no route");
	case 1:
		return WebResponse{.status = 503};
	case 2:
		wire.LoseReplies(call.path);
		return std::nullopt;
	default:
		wire.Hold(call.path);
		return std::nullopt;
	}
}
