// The time of one frame of a crowded board at 1280 x 720: two full-screen layers, and tilted cards that move, each
// with two pictures and three texts. It opens a window; where there is no display, start it with xvfb-run.

#include "engine/app/application.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/scene/scene_loop.h"
#include "engine/scene/templates.h"
#include "engine/system/device.h"
#include "engine/ui/layout.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <sys/resource.h>

namespace {

constexpr int kColumns = 20, kRows = 10;
constexpr int kCardsInAMatch = 40;

constexpr std::string_view kBoard = R"({"objects": [
	{"name": "sky", "Canvas": {"sortOrder": -1}, "Image": {"sprite": "pictures/sample/night.svg", "blocksPointer": false}},
	{"name": "haze", "Canvas": {}, "Image": {"sprite": "pictures/sample/glow.svg", "color": "#fff3", "blocksPointer": false}},
	{"name": "camera", "position": [0, 14, -7], "rotation": [64, 0, 0], "Camera": {"fieldOfView": 40}}]})";

constexpr std::string_view kCard = R"({"name": "card", "rotation": [90, 0, 0], "scale": 0.005, "DrawGroup": {}, "children": [
	{"name": "art", "position": [0, 55], "size": [176, 146], "Image": {"sprite": "pictures/sample/moth.svg"}},
	{"name": "frame", "size": [200, 280], "Image": {"sprite": "pictures/sample/card_frame.svg"}},
	{"name": "cost", "position": [-75, 115], "size": 40, "Text": {"text": "3", "fontSize": 30, "outlineWidth": 2}},
	{"name": "title", "position": [0, -21], "size": [160, 30], "Text": {"text": "Lantern Moth", "bold": true}},
	{"name": "rules", "position": [0, -80], "size": [160, 80], "Text": {"text": "<b>Dusk:</b> draw a card."}}]})";

void Sway(const std::vector<SceneObject*>& cards)
{
	for (int i = 0; i < int(cards.size()); ++i) {
		const float sway = std::sin(float(Clock::Time()) + float(i)) / 10;
		cards[i]->localPosition = {
			float(i % kColumns - kColumns / 2) * 0.85f + 0.4f + sway, 0, float(i / kColumns - kRows / 2) + 1};
	}
}

double PeakMegabytes()
{
	rusage usage;
	getrusage(RUSAGE_SELF, &usage);
	return double(usage.ru_maxrss) / 1024;
}

// Unless "filled" is set, the triangles are made but not filled, which leaves the share of our own code.
void BoardFrame(benchmark::State& state)
{
	Scenes::LoadText("Board", kBoard);
	std::vector<SceneObject*> cards;
	while (std::ssize(cards) < state.range(0))
		cards.push_back(&Templates::InstantiateText(kCard));
	InputFeed::MovePointer(Screen::Size() / 2);

	Renderer& renderer = Application::Current().GetRenderer();
	const auto draw = [&] {
		Sway(cards);
		Layout::Update();
		renderer.Paint();
		if (state.range(1) == 0)
			return;
		renderer.Submit();
		renderer.Present();
	};
	SceneLoop::Step(FrameLoop::kUsualFrame, Input::Update, draw);
	for (auto _ : state)
		SceneLoop::Step(FrameLoop::kUsualFrame, Input::Update, draw);

	const DrawList& list = renderer.Paint();
	state.SetLabel(fmt::format("{} triangles, {} batches, {:.0f} MB at most, {}", list.indices.size() / 3, list.batches.size(),
		PeakMegabytes(), Device::Graphics().name));
}

BENCHMARK(BoardFrame)
	->ArgNames({"cards", "filled"})
	->ArgsProduct({{0, kCardsInAMatch, kColumns* kRows}, {0, 1}})
	->Unit(benchmark::kMillisecond)
	->UseRealTime()
	->MinTime(1);

} // namespace

int main(int count, char** arguments)
{
	benchmark::Initialize(&count, arguments);

	// The display's pace would hide the frame's own time.
	setenv("SDL_RENDER_VSYNC", "0", true);
	try {
		const Application application({.title = "Frame benchmark"});
		benchmark::RunSpecifiedBenchmarks();
		return 0;
	} catch (const DisplayError& error) {
		fmt::print(stderr, "{}; try xvfb-run.\n", error.what());
		return 1;
	}
}
