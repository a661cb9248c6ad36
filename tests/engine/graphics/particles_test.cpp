/*
 * Plays particle effects on a stepped clock through the display fixture, checking painted pixels
 * in one test and the number of quads in the other.
 */
#include "engine/graphics/particles.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "support/display/fixture.h"

namespace {

class ParticlesTest : public DisplayTest {
protected:
	int Drawn() { return int(application.GetRenderer().Paint().vertices.size()) / 4; }
};

TEST_F(ParticlesTest, FlyFallAndChangeAlikeAtAnyFrameRate)
{
	for (const int frames : {1, 50}) {
		Scenes::LoadText("Test", R"({"objects": [{"Canvas": {}, "children": [{"Particles": {
			"burst": 1, "life": 2, "direction": 0, "spread": 0, "speed": 200, "gravity": [0, -200], "size": 40,
			"color": "#f00", "endColor": "#00f", "sizeOverLife": [[0, 1], [0.5, 3]], "alphaOverLife": [[0, 1]]}}]}]})");
		for (int frame = 0; frame < frames; ++frame)
			application.Step(FromSeconds(1.0 / frames));
		Capture();
		// After one second speed has carried it 200 right and gravity 100 down, from the middle
		// (640, 360) to (840, 260). Half its life is gone, so red is halfway to blue and the size
		// is 40 * 3 = 120, which puts 64 past the edge.
		EXPECT_TRUE(LooksLike(PixelAt(840, 260), 0x800080));
		EXPECT_TRUE(LooksLike(PixelAt(840 + 37, 260), 0x400040, 12));
		EXPECT_TRUE(LooksLike(PixelAt(840 + 64, 260), 0x000000));
	}
}

TEST_F(ParticlesTest, ABurstDiesOutAStreamLastsItsDurationAndEnablingStartsAnew)
{
	LoadInterface(R"({"name": "fountain", "Particles": {"burst": 30, "rate": 10, "duration": 3, "speed": [20, 90]}})");
	const Ref<Particles> fountain = Find<Particles>("fountain");
	for (int round = 0; round < 2; ++round) {
		// At 450 ms, 5 streamed particles (0, 100 ... 400 ms) join the burst of 30. At 3450 ms
		// only those from 2500 to 2900 ms are left.
		for (const auto& [pause, count] : {std::pair(450ms, 35), {2000ms, 10}, {1000ms, 5}, {1000ms, 0}}) {
			application.Step(pause);
			EXPECT_EQ(Drawn(), count);
		}
		fountain->SetEnabled(false);
		fountain->SetEnabled(true);
	}
	EXPECT_THROW(LoadInterface(R"({"Particles": {"rate": 1e6}})"), SceneError);
}

} // namespace
