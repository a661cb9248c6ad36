/*
 * Projects one world point through a camera under changing settings and takes it back by way of
 * the viewport and a screen ray, so that each conversion checks the others.
 */
#include "engine/graphics/camera.h"
#include "support/display/fixture.h"
#include "support/near.h"

namespace {

using CameraTest = DisplayTest;

TEST_F(CameraTest, ConvertsBetweenWorldScreenAndViewport)
{
	LoadObjects(R"({"name": "side", "Camera": {"main": false}},
		{"name": "above", "position": [0, 10, 0], "rotation": [90, 0, 0], "scale": 3, "Camera": {"fieldOfView": 90}})");
	Camera& camera = *Camera::Main();
	ASSERT_EQ(camera.Object().name, "above");

	// The camera looks straight down from 10 up, and its view of 90 degrees reaches 10 to each
	// side over 360 pixels. So 5 and 10 become 180 and 360 from the middle, at 820 and 720.
	const Vector3 point = {5, 0, 10};
	const auto expectAt = [&](Vector3 onScreen) {
		EXPECT_TRUE(Near(camera.WorldToScreenPoint(point), onScreen));
		EXPECT_TRUE(Near(camera.ViewportToWorldPoint(camera.WorldToViewportPoint(point)), point));
		const Ray ray = camera.ScreenPointToRay(onScreen.XY());
		EXPECT_TRUE(Near(ray.PointAt(ray.DistanceToPlane({}, Vector3::kUp).value()), point));
	};
	expectAt({820, 720, 10});

	camera.viewport = {0.5f, 0, 0.5f, 0.5f};
	expectAt({1050, 360, 10});
	EXPECT_TRUE(Near(camera.WorldToViewportPoint({}), Vector3{0.5f, 0.5f, 10}));

	camera.orthographic = true;
	camera.orthographicSize = 18;
	expectAt({1010, 280, 10});

	// The viewport is 640 by 360, half as wide as this asks for. The view grows to twice the size,
	// which leaves 5 pixels to a unit instead of 10.
	camera.narrowestAspect = 32.f / 9;
	expectAt({985, 230, 10});

	camera.Object().Destroy();
	EXPECT_EQ(Camera::Main(), nullptr);
}

} // namespace
