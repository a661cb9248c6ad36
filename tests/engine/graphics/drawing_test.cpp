/*
 * Builds small scenes from JSON, draws them and compares single pixels, whole pictures or the
 * batches of the draw list with what is expected. Tests with a device parameter run on both
 * devices. Expect captures the screen anew on each call, so a test can change a component and
 * simply ask again. The later tests look past the pixels at what was filled, rasterised, kept or
 * shared to get there.
 */
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/changed_areas.h"
#include "engine/graphics/image.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/strip.h"
#include "engine/ui/canvas_group.h"
#include "support/display/fixture.h"

#include <SDL.h>

namespace {

constexpr uint32_t kBlack = 0x000000, kWhite = 0xffffff, kRed = 0xff0000, kGreen = 0x00ff00, kBlue = 0x0000ff;

// Shapes are drawn on a square of 20 by 20 units with y pointing down, as in any SVG. At a size of
// 200, one unit is therefore ten pixels.
Sprite Drawing(std::string shapes)
{
	return Sprite(Picture::FromSvg(R"(<svg width="20" height="20">)" + shapes + "</svg>"));
}

// Red above on the left, green above on the right, blue below.
Sprite Flag()
{
	return Drawing(R"(<rect width="10" height="10" fill="#f00"/><rect x="10" width="10" height="10" fill="#0f0"/>
		<rect y="10" width="20" height="10" fill="#00f"/>)");
}

// A point measured from the middle of the screen, and the colour that it should have.
struct Spot {
	// y counts upwards here, so a positive one lies in the upper half of the screen.
	int x, y;
	uint32_t rgb;
};

// Runs on the best device that there is, and on the software one.
class DrawingTest : public DisplayTest, public testing::WithParamInterface<bool> {
protected:
	DrawingTest() : DisplayTest({.softwareDrawing = GetParam()}) {}

	void Expect(std::initializer_list<Spot> spots)
	{
		Capture();
		for (const Spot& spot : spots) {
			EXPECT_TRUE(LooksLike(PixelAt(Screen::Width() / 2 + spot.x, Screen::Height() / 2 + spot.y), spot.rgb))
				<< "at " << spot.x << ", " << spot.y;
		}
	}

	// At the size of the hidden window, whose pixels can be read then.
	void ExpectChangesToLookLikeTheWhole()
	{
		// The canvas shrinks with the window: what is 1280 by 720 units in a scene is 320 by 180
		// pixels here, a quarter of the size.
		Resize(320, 180);
		const Bitmap whole = Capture();
		Renderer& renderer = application.GetRenderer();
		renderer.Paint();
		// Fills the areas that differ from what was submitted before. The pixels are read back
		// straight from the window, so anything stale that was left standing shows up as a
		// difference.
		renderer.SubmitChanges();
		Bitmap shown(whole.width, whole.height);
		SDL_RenderReadPixels(renderer.device.get(), nullptr, SDL_PIXELFORMAT_RGBA32, shown.pixels.data(), shown.width * 4);
		// Alpha is left out of the comparison, since it is not visible in a window.
		const auto isSame = [](Pixel a, Pixel b) { return a.r == b.r && a.g == b.g && a.b == b.b; };
		EXPECT_TRUE(std::ranges::equal(shown.pixels, whole.pixels, isSame));
	}
};

INSTANTIATE_TEST_SUITE_P(
	Devices, DrawingTest, testing::Bool(), [](const auto& info) { return info.param ? "Software" : "Best"; });

TEST_P(DrawingTest, PaintsByOrderThenByTreeWithInheritedAlphaAndClipping)
{
	// lifted has a canvas of its own, so it is sorted apart from its parent and also escapes the
	// clipping: it shows at a height of 100, where the window has ended at 50. The two alphas of
	// 0.5 multiply to 0.25, which turns white into 0x404040.
	LoadObjects(R"(
		{"name": "front", "Canvas": {"sortOrder": 1}, "children": [{"name": "dot", "size": 10, "Image": {"color": "#fff"}}]},
		{"name": "back", "Canvas": {}, "children": [
			{"name": "window", "size": 100, "Image": {"color": "#f00"}, "ClipRect": {}, "children": [
				{"name": "lifted", "size": [10, 300], "position": [30, 0], "Canvas": {"sortOrder": 5},
					"Image": {"color": "#00f"}},
				{"name": "bar", "size": [300, 20], "Image": {"color": "#0f0"}},
				{"name": "hidden", "active": false, "size": 100, "Image": {}}]},
			{"name": "faded", "position": [-200, 0], "CanvasGroup": {"alpha": 0.5}, "children": [
				{"name": "twice", "size": 50, "CanvasGroup": {"alpha": 0.5}, "Image": {}}]}]})");

	Expect({{0, 0, kWhite}, {-30, 0, kGreen}, {-30, 30, kRed}, {49, 0, kGreen}, {50, 0, kBlack}, {30, 0, kBlue}, {30, 100, kBlue},
		{-200, 0, 0x404040}});

	const auto namesAt = [](float x) {
		std::string names;
		for (const Graphic* graphic : Canvas::GraphicsAt({640 + x, 360}))
			names += graphic->Object().name + " ";
		return names;
	};
	// Names come from the top down. The clipping counts for hits as well: bar reaches to 150, but
	// at 80 nothing is hit.
	EXPECT_EQ(namesAt(0), "dot bar window ");
	EXPECT_EQ(namesAt(30), "lifted bar window ");
	EXPECT_EQ(namesAt(80), "");
}

TEST_P(DrawingTest, DuskFallsAndLiftsInAMomentAndOnlyToTheEye)
{
	LoadInterface(R"({"name": "ground", "size": 100, "Image": {}},
		{"name": "dusk", "active": false, "size": 50, "Dusk": {"color": "#000c"}},
		{"name": "next", "active": false, "size": 50, "Dusk": {"color": "#000c"}})");
	SceneObject &dusk = *Scenes::FindObject("dusk"), &next = *Scenes::FindObject("next");
	const auto expectHits = [](size_t count) { EXPECT_EQ(Canvas::GraphicsAt({640, 360}).size(), count); };

	// The third of nine pictures.
	dusk.SetActive(true);
	// For the pointer the dusk is there at once, while the eye still sees it fall.
	expectHits(2);
	Step(2);
	Expect({{0, 0, 0x525252}});
	Wait(1s);
	// The colour has an alpha of 0xcc, or 0.8, which leaves a fifth of the white: 51, or 0x33.
	Expect({{0, 0, 0x333333}, {30, 0, kWhite}});

	// One popup follows another, first with the same dusk.
	dusk.SetActive(false);
	dusk.SetActive(true);
	// One frame is enough, as a dusk that comes back at once does not fall again from the start.
	Step();
	Expect({{0, 0, 0x333333}});
	dusk.Destroy();
	next.SetActive(true);
	// While one dusk takes over from the other the ground must get neither lighter nor darker, so
	// this looks in the middle of the change and not just after it.
	Step(4);
	Expect({{0, 0, 0x333333}});
	Wait(1s);

	next.Destroy();
	// The dusk is gone for the pointer already, although the picture lightens over the next
	// frames.
	expectHits(1);
	Step(2);
	Expect({{0, 0, 0x9e9e9e}, {30, 0, kWhite}});
	Wait(1s);
	Expect({{0, 0, kWhite}});
}

TEST_P(DrawingTest, ImageStretchesKeepsAspectAndFills)
{
	LoadInterface(R"({"name": "image", "size": [400, 200], "Image": {}})");
	Image& image = Find<Image>("image");
	image.sprite = Flag();
	Expect({{-190, 90, kRed}, {-2, 2, kRed}, {2, 2, kGreen}, {0, -90, kBlue}});

	image.color.a = 0.5f;
	Expect({{-190, 90, 0x800000}});

	image.color.a = 1;
	// The square picture now takes 200 of the 400 pixels in width, from -100 to 100.
	image.keepAspect = true;
	Expect({{-110, 50, kBlack}, {-90, 50, kRed}});

	// A quarter of 200 pixels ends at -50, so the two points lie just to either side of that edge.
	// Vertical filling starts at the bottom and has its edge at the same distance.
	image.fillAmount = 0.25f;
	Expect({{-51, 50, kRed}, {-49, 50, kBlack}});
	image.fill = ImageFill::Vertical;
	Expect({{0, -52, kBlue}, {0, -48, kBlack}});
	// Radial filling starts at the top and goes clockwise, so a quarter is the upper right. At
	// 0.875 the last eighth is missing, the slice just left of the top.
	image.fill = ImageFill::Radial;
	Expect({{50, 50, kGreen}, {50, -50, kBlack}, {-50, 50, kBlack}});
	image.fillAmount = 0.875f;
	Expect({{50, 50, kGreen}, {50, -50, kBlue}, {-50, -50, kBlue}, {-80, 20, kRed}, {-20, 80, kBlack}});

	image.fillAmount = 1;
	// Half the side of the square makes it a circle, and its corners go.
	image.cornerRadius = 100;
	Expect({{-50, 50, kRed}, {50, 50, kGreen}, {0, -95, kBlue}, {-90, 90, kBlack}, {90, 90, kBlack}, {90, -90, kBlack}});
}

TEST_P(DrawingTest, ATiltedPictureLargerThanTheScreenLeavesNoGaps)
{
	LoadInterface(R"({"name": "image", "size": [2400, 1800], "rotation": 10, "Image": {}})");
	Find<Image>("image").sprite = Flag();
	Expect({{-600, 200, kRed}, {600, 300, kGreen}, {-600, -300, kBlue}, {600, -300, kBlue}});
	// The picture covers the whole screen even when tilted, so any dark pixel would be a gap
	// between pieces that it was divided into.
	EXPECT_EQ(std::ranges::count_if(Capture().pixels, [](Pixel pixel) { return LooksLike(pixel, kBlack, 100); }), 0);
}

TEST_P(DrawingTest, AGroupTintsGreysAndFlashesPicturesAndBoxesAlike)
{
	LoadInterface(R"({"name": "group", "CanvasGroup": {}, "children": [
		{"name": "image", "size": 100, "position": [-100, 0], "Image": {}}, {"size": 100, "Image": {"color": "#f00"}}]})");
	// Only the upper half is painted. The clear half has to stay clear under every effect, the
	// flash too, and so expectBoth looks there for black.
	Find<Image>("image").sprite = Drawing(R"(<rect width="20" height="10" fill="#f00"/>)");
	CanvasGroup& group = Find<CanvasGroup>("group");
	const auto expectBoth = [&](uint32_t rgb) { Expect({{-100, 25, rgb}, {0, 25, rgb}, {-100, -25, kBlack}}); };

	group.tint = {0.5f, 1, 1};
	expectBoth(0x800000);
	group.tint = {};
	group.grey = 1;
	// The weight of red in grey is 0.299, and 255 times that is 76, or 0x4c. The plain red box
	// must give the same as the red picture.
	expectBoth(0x4c4c4c);
	group.flash = 1;
	expectBoth(kWhite);
}

TEST_P(DrawingTest, ADrawingMayUseNamedColoursClipPathsAndShapesOfItsOwn)
{
	LoadInterface(R"({"name": "image", "size": 200, "Image": {}})");
	Find<Image>("image").sprite = Drawing(R"svg(<defs><rect id="box" width="20" height="20"/></defs>
		<clipPath id="top"><rect width="20" height="10"/></clipPath>
		<use href="#box" fill="rgba(0, 0, 255, 0.5)"/><use href="#box" fill="gold" clip-path="url(#top)"/>)svg");
	// Gold is clipped to the upper half and hides the blue there. Below, the blue of half strength
	// shows on black as 0x80.
	Expect({{0, 50, 0xffd700}, {0, -50, 0x000080}});
}

TEST_P(DrawingTest, FillingOnlyWhatChangedLooksTheSame)
{
	LoadInterface(R"({"name": "flag", "size": [1230, 700], "Image": {}}, {"name": "small flag", "size": 230, "Image": {}},
		{"name": "ball", "size": 100, "Image": {"cornerRadius": 50, "color": "#ffffff80"}})");
	Find<Image>("flag").sprite = Find<Image>("small flag").sprite = Flag();
	// The first round fills the kept picture, and each later one moves the half transparent ball
	// over it. Were its old place not filled again, or filled twice, the colours would be off.
	for (int step = 0; step < 6; ++step) {
		Find("ball").localPosition = {float(step * 37), float(step * 11), 0};

		// Most of the screen, so that what was kept of it is out of date.
		if (step == 3)
			Find("flag").localPosition = {60, 0, 0};
		if (step == 5)
			Find("small flag").SetActive(false);
		ExpectChangesToLookLikeTheWhole();
	}
}

TEST_P(DrawingTest, ABackdropThatDoesNotFitToThePixelCanBeFilledInParts)
{
	// The sky is 2 units larger than the canvas on each side, which is half a pixel at the small
	// window size. Parts filled on their own must sample the gradient at the same places as the
	// whole would.
	LoadInterface(
		R"({"name": "sky", "size": [1284, 724], "Image": {}}, {"name": "ball", "size": 100, "Image": {"cornerRadius": 50}})");
	Find<Image>("sky").sprite = Sprite(Picture::FromSvg(R"svg(<svg width="16" height="9"><linearGradient id="dusk"><stop/>
		<stop offset="1" stop-color="#fff"/></linearGradient><rect width="16" height="9" fill="url(#dusk)"/></svg>)svg"));
	for (int step = 0; step < 4; ++step) {
		Find("ball").localPosition = {float(step * 100), 0, 0};
		ExpectChangesToLookLikeTheWhole();
	}
}

TEST_P(DrawingTest, ABackdropIsCopiedPixelByPixelAtAnOddWindowSize)
{
	// With odd sides the scale is 1079 / 720, about 1.4986, so neither the size nor the position
	// of the sky comes out in whole pixels by itself.
	Resize(1919, 1079);
	LoadInterface(R"({"name": "sky", "size": [1760, 1040], "Image": {}})");
	Find<Image>("sky").sprite =
		Sprite(Picture::FromSvg(R"(<svg width="1760" height="1040"><rect width="1760" height="1040"/></svg>)"));
	Capture();
	const DrawList::Batch& sky = application.GetRenderer().Paint().batches[0];
	EXPECT_EQ(sky.brush.sampling, Sampling::Nearest);
	// Six indices are two triangles: the backdrop is one rectangle and was not divided.
	EXPECT_EQ(sky.indexCount, 6);
}

TEST_P(DrawingTest, OnlyTheSurroundingsOfWhatAppearsAreFilledAnew)
{
	LoadInterface(
		R"({"anchor": "fill", "Image": {"color": "#00f"}}, {"name": "ball", "size": 100, "Image": {"cornerRadius": 50}})");
	SceneObject& ball = Find("ball");
	Renderer& renderer = application.GetRenderer();
	// The picture submitted first has no ball, so that the ball is all that differs in the next
	// one.
	ball.SetActive(false);
	renderer.Paint();
	renderer.SubmitChanges();
	ball.SetActive(true);
	DrawList picture = renderer.Paint();
	const std::vector<Rect> areas = ChangedAreas(renderer.Submitted(), picture, false);
	float changed = 0;
	for (const Rect& area : areas)
		changed += area.width * area.height;
	// The disc covers about 7850 pixels, so less than 7500 would miss a part of it. The upper
	// bound is a square of twice its side, far below the 921,600 pixels of the screen.
	EXPECT_GT(changed, 100 * 75);
	EXPECT_LT(changed, 200 * 200);
}

TEST_P(DrawingTest, APictureThatIsFilledAsAWholeCountsOnceForAllThatMovesOnIt)
{
	LoadInterface(
		R"({"name": "flag", "size": [640, 440], "Image": {}}, {"name": "ball", "position": [-200, 0], "size": 50, "Image": {}},
		{"name": "next", "position": [200, 0], "size": 50, "Image": {}})");
	Find<Image>("flag").sprite = Flag();
	Capture();
	Renderer& renderer = application.GetRenderer();
	renderer.Paint();
	renderer.SubmitChanges();
	// The two vanish 400 pixels apart, but both lie on the flag. Filling the flag covers both
	// places, so a single area has to come out.
	Find("ball").SetActive(false);
	Find("next").SetActive(false);
	DrawList picture = renderer.Paint();
	EXPECT_EQ(ChangedAreas(renderer.Submitted(), picture, true).size(), 1u);
}

TEST_P(DrawingTest, AMaskFillsOnlyTheEdgesOfALargeOpaqueBox)
{
	// The radius is no whole number, so the edges of the corner pieces do not fall on pixels by
	// themselves.
	LoadInterface(R"({"size": [500, 400], "Image": {"color": "#f00", "cornerRadius": 20.3}})");
	const auto hasNoTexture = [](const DrawList::Batch& batch) { return !batch.brush.texture; };
	// The one batch without a texture is the plain middle of the box; what surrounds it is drawn
	// through a mask.
	EXPECT_EQ(std::ranges::count_if(application.GetRenderer().Paint().batches, hasNoTexture), 1);

	// The corners take about 350 pixels away, and a gap beside the middle would take as many more.
	const auto isRed = [](Pixel pixel) { return pixel.r > 100; };
	EXPECT_GT(std::ranges::count_if(Capture().pixels, isRed), 500 * 400 - 500);
}

TEST_P(DrawingTest, AFrameShowsTheNearestSizeWhileAWorkerMakesTheRightOne)
{
	LoadInterface(R"({"name": "image", "size": 20, "Image": {}})");
	Find<Image>("image").sprite = Flag();
	Capture();
	// Paints anew on each call, so polling it also gives the renderer the chance to take up the
	// finished size.
	const auto shown = [&] { return application.GetRenderer().Paint().batches.at(0).brush.texture; };
	const SDL_Texture* small = shown();

	Find("image").rect.sizeDelta = {400, 400};
	// The first picture at the new size must not wait, so the small texture is stretched for the
	// time being.
	EXPECT_EQ(shown(), small);
	EXPECT_TRUE(PollUntil([&] { return shown() != small; }));
}

TEST_P(DrawingTest, OnlyWhatAnOpaqueBackdropHidesIsLeftOut)
{
	LoadInterface(R"({"anchor": "fill", "Image": {"color": "#ff0000"}},
		{"name": "backdrop", "anchor": "fill", "Image": {"color": "#0000ff"}})");
	const auto drawsTheRed = [&] {
		// Looks for red corners among the vertices, not for red pixels, because a hidden box would
		// not show in the pixels either way.
		return std::ranges::count(application.GetRenderer().Paint().vertices, Pixel{255, 0, 0, 255}, &Vertex::color) > 0;
	};
	EXPECT_FALSE(drawsTheRed());

	Image& backdrop = Find<Image>("backdrop");
	backdrop.color.a = 0.99f;
	EXPECT_TRUE(drawsTheRed());

	backdrop.color.a = 1;
	// Two units less in height leave a line of one pixel free at the top and at the bottom, where
	// the red is visible again.
	Find("backdrop").rect.sizeDelta = {0, -2};
	EXPECT_TRUE(drawsTheRed());
}

TEST_P(DrawingTest, AStripShowsOnlyTheSegmentsThatHaveASprite)
{
	LoadInterface(R"({"name": "strip", "Strip": {"width": 20, "spline": {"points": [
		{"position": [-100, 0], "height": 3}, {"position": [0, 0], "spriteIndex": 1, "height": 3}, {"position": [100, 0]}]}}})");
	// There is one sprite, with index 0. The segment from the middle to the right asks for index 1
	// and stays empty.
	Find<Strip>("strip").sprites = {Drawing(R"(<rect width="20" height="20" fill="#f00"/>)")};
	// The width of 20 times the height of 3 makes the strip 60 pixels high, so it ends 30 above
	// its line.
	Expect({{-50, 25, kRed}, {-50, 35, kBlack}, {50, 0, kBlack}});
}

TEST_P(DrawingTest, BorderKeepsItsWidthAndBoxItsShape)
{
	LoadInterface(R"({"name": "frame", "size": [400, 200], "Image": {"border": 6}},
		{"name": "box", "size": 100, "Image": {"color": "#00f", "cornerRadius": 30, "outlineWidth": 6, "outlineColor": "#fff"}})");
	// The red edge is 4 of 20 units wide. Stretched with the picture it would be 80 pixels wide at
	// the sides; with the border it stays 4.
	Find<Image>("frame").sprite = Drawing(R"(<rect width="20" height="20" fill="#f00"/>
		<rect x="4" y="4" width="12" height="12" fill="#0f0"/>)");

	Expect({{-198, 0, kRed}, {-194, 0, kGreen}, {100, 97, kRed}, {100, 93, kGreen}});
	// The outline lies inside the box, from 44 to 50. The point at 47, 47 is beyond the rounded
	// corner and shows the frame behind.
	Expect({{0, 0, kBlue}, {47, 0, kWhite}, {41, 0, kBlue}, {47, 47, kGreen}});

	// No part of it is painted twice.
	Find<Image>("box").color.a = 0.5f;
	// Half blue over green gives 0x008080. Where two pieces overlapped it would be 0x0040c0, so
	// the points are spread over the middle and near the edges.
	Expect({{0, 0, 0x008080}, {38, 0, 0x008080}});
	Find<Image>("box").outlineWidth = 0;
	Expect({{-15, -40, 0x008080}, {15, 40, 0x008080}, {-15, 40, 0x008080}, {15, -40, 0x008080}});
}

TEST_P(DrawingTest, PictureAtItsOwnSizeIsCopiedPixelForPixel)
{
	// The position is off by fractions, which would blur the pixels into each other if the picture
	// were not moved to whole ones.
	LoadInterface(R"({"name": "image", "size": 4, "position": [0.3, -0.2], "Image": {}})");
	Bitmap bitmap(4, 4, {255, 0, 0, 255});
	// Row 0 is at the top, so the green pixel at 1, 1 appears at -1, 0 and the one at 3, 3 at 1,
	// -2.
	bitmap.At(3, 3) = bitmap.At(1, 1) = {0, 255, 0, 255};
	Find<Image>("image").sprite = Sprite(Picture::FromBitmap(bitmap));

	Expect({{-2, 1, kRed}, {-1, 0, kGreen}, {0, -1, kRed}, {1, -2, kGreen}, {2, -2, kBlack}});
}

TEST_P(DrawingTest, TransparentPixelsDoNotDarkenAnEnlargedPicture)
{
	LoadInterface(R"({"name": "paper", "anchor": "fill", "Image": {}}, {"name": "image", "size": 200, "Image": {}})");
	// The second pixel stays clear. Enlarging mixes the two in the middle, and if the clear one
	// brought its colour along, a grey seam would show on the white paper.
	Bitmap bitmap(2, 1);
	bitmap.At(0, 0) = {255, 255, 255, 255};
	Find<Image>("image").sprite = Sprite(Picture::FromBitmap(bitmap));

	Expect({{-20, 0, kWhite}, {0, 0, kWhite}, {20, 0, kWhite}});
}

TEST_P(DrawingTest, AFrameIsWholeAroundTheClearPartsThatAreNotFilled)
{
	LoadInterface(R"({"name": "frame", "size": 200, "Image": {}})");
	Find<Image>("frame").sprite = Drawing(R"(<path d="M2 2H18V18H2ZM4 6H17V16H4Z" fill="#f00" fill-rule="evenodd"/>)");
	// The hole is off the middle, so a mistake on one side cannot be hidden by the opposite one.
	// It reaches from -60 to 70 across and from -60 to 40 upwards, and each edge is checked 2
	// pixels to either side.
	Expect({{-82, 0, kBlack}, {-78, 0, kRed}, {-62, 0, kRed}, {-58, 0, kBlack}, {68, 0, kBlack}, {72, 0, kRed}, {78, 0, kRed},
		{82, 0, kBlack}, {0, 78, kRed}, {0, 42, kRed}, {0, 38, kBlack}, {0, -58, kBlack}, {0, -62, kRed}, {0, -78, kRed}});

	Find("frame").localRotation = Quaternion::FromEuler({0, 0, 90});
	// The same points turned by a quarter counterclockwise: what was at x, y is now at -y, x.
	Expect({{0, -82, kBlack}, {0, -78, kRed}, {0, -62, kRed}, {0, -58, kBlack}, {0, 68, kBlack}, {0, 72, kRed}, {0, 78, kRed},
		{0, 82, kBlack}, {-78, 0, kRed}, {-42, 0, kRed}, {-38, 0, kBlack}, {58, 0, kBlack}, {62, 0, kRed}, {78, 0, kRed}});
}

TEST_P(DrawingTest, WorldIsSortedByQueueThenDepthBetweenTheCanvases)
{
	// With an orthographic size of 360 one unit is one pixel. badge is further away than its
	// parent and yet in front of it, so children are drawn with their root. queued is the furthest
	// of all but has a later queue. turned shows its back and behind lies at the back of the
	// camera, so neither of these large white boxes may appear.
	LoadObjects(R"(
		{"name": "camera", "position": [0, 0, -10], "Camera": {"orthographic": true, "orthographicSize": 360}},
		{"name": "near", "size": 100, "Image": {"color": "#f00"}, "children": [
			{"name": "badge", "size": 20, "position": [0, 0, 50], "Image": {"color": "#fff"}}]},
		{"name": "far", "size": [200, 60], "position": [0, 0, 5], "Image": {"color": "#0f0"}},
		{"name": "queued", "size": 10, "position": [30, 0, 99], "DrawGroup": {"queue": 3002}, "Image": {"color": "#000"}},
		{"name": "turned", "size": 900, "rotation": [0, 180, 0], "DrawGroup": {"oneSided": true}, "Image": {}},
		{"name": "behind", "size": 900, "position": [0, 0, -20], "Image": {}},
		{"name": "line", "Line": {"points": [[-200, 200, 0], [200, 200, 0]], "width": 20, "color": "#f00", "endColor": "#0f0"}},
		{"name": "sky", "Canvas": {"sortOrder": -1}, "Image": {"color": "#00f"}})");

	Expect({{0, 0, kWhite}, {-30, 0, kRed}, {30, 0, kBlack}, {80, 0, kGreen}, {200, 0, kBlue}});
	// The line is 20 wide around a height of 200, so 207 is on it and 213 is not. Halfway along,
	// its two colours are mixed evenly.
	Expect({{-198, 207, kRed}, {0, 200, 0x808000}, {0, 213, kBlue}});

	Camera::Main()->viewport = {0, 0, 0.5f, 1};
	Camera::Main()->orthographicSize = 36;
	// The world is enlarged ten times, and the red box would reach across the middle, but the
	// camera ends there. The sky belongs to a canvas and is not cut by the viewport.
	Expect({{-2, 100, kRed}, {2, 100, kBlue}});
	Camera::Main()->layers = {"Cards"};
	// Nothing in the scene is on that layer, so the camera draws nothing, and the canvas remains.
	Expect({{-2, 100, kBlue}});
}

TEST_P(DrawingTest, TiltedPictureKeepsItsPerspective)
{
	LoadObjects(R"({"name": "camera", "position": [0, 0, -6], "Camera": {}},
		{"name": "floor", "size": 6, "rotation": [60, 0, 0], "Image": {}})");
	Find<Image>("floor").sprite = Flag();

	// Drawn as two flat triangles, the point where the colours meet would be far from the middle.
	Expect({{-5, 5, kRed}, {5, 5, kGreen}, {-5, -5, kBlue}, {5, -5, kBlue}});

	// Part of it is behind the camera now.
	Find("floor").localScale = {4, 4, 4};
	Expect({{-8, 8, kRed}, {8, 8, kGreen}, {0, -300, kBlue}, {0, 350, kBlack}});
}

using CanvasTest = DisplayTest;

TEST_F(CanvasTest, ReferenceSizeAlwaysFits)
{
	LoadInterface(R"({"name": "corner", "anchor": "topRight", "size": 100})");
	const struct {
		PixelSize screen;
		Vector2 canvas;
		float scale;
	} cases[] = {{{1920, 1080}, {1280, 720}, 1.5f}, {{1024, 768}, {1280, 960}, 0.8f}, {{2340, 1080}, {1560, 720}, 1.5f},
		{{3440, 1440}, {1720, 720}, 2}};
	for (const auto& [screen, canvas, scale] : cases) {
		Resize(screen.width, screen.height);
		EXPECT_LT(Distance(Find("canvas").Size(), canvas), 0.01f);
		EXPECT_LT(Distance(PositionOf("corner"), Screen::Size() - Vector2{50, 50} * scale), 0.01f);
	}

	Screen::SetSize({1400, 720}, {.right = 80});
	Find<Canvas>("canvas").keepToSafeArea = true;
	Step();
	// Without the 80 pixels on the right the area is 1320 wide at a scale of 1, and the middle of
	// the corner object is 50 inside it.
	EXPECT_EQ(PositionOf("corner"), (Vector2{1270, 670}));
}

TEST_F(CanvasTest, PointerCanPassThroughWhatIsTransparent)
{
	LoadInterface(R"({"name": "image", "size": 200, "Image": {"hitAlpha": 0.95}})");
	Find<Image>("image").sprite = Drawing(R"(<rect width="10" height="10"/>)");

	// The first point is on the painted quarter at the upper left, the second in the clear part
	// below it, though both are within the rectangle.
	EXPECT_EQ(Canvas::GraphicsAt({590, 410}).size(), 1);
	EXPECT_EQ(Canvas::GraphicsAt({590, 310}).size(), 0);
}

TEST_F(CanvasTest, PicturesAreRasterisedRarelyAndForgottenBeyondTheBudget)
{
	LoadInterface(R"({"name": "image", "size": 300, "Image": {}})");
	Renderer& renderer = application.GetRenderer();
	Find<Image>("image").sprite = Flag();
	for (int side = 300; side <= 360; side += 3) {
		Find("image").rect.sizeDelta = {float(side), float(side)};
		renderer.Paint();
		Step();
	}
	EXPECT_GT(renderer.pictures.Bytes(), 0);
	// The loop shows 21 sizes. Less than three pictures of the largest size may be kept, so most
	// of the steps must have reused what was there.
	EXPECT_LT(renderer.pictures.Bytes(), 3 * 360 * 360 * 4);

	renderer.pictures.budget = 2'000'000;
	for (int i = 0; i < 20; ++i) {
		Find<Image>("image").sprite = Flag();
		renderer.Paint();
		Step();
		renderer.Paint();
	}
	// The budget may be exceeded by one picture of the largest size, not by more.
	EXPECT_LE(renderer.pictures.Bytes(), 2'000'000 + 360 * 360 * 4);
}

TEST_F(CanvasTest, SmallPicturesShareATextureThatForgetsTheLongUnseen)
{
	LoadInterface(R"({"name": "image", "size": 250, "Image": {}})");
	Renderer& renderer = application.GetRenderer();
	renderer.pictures.waits = true;
	const auto textureOfAnother = [&] {
		Find<Image>("image").sprite = Flag();
		return renderer.Paint().batches.at(0).brush.texture;
	};
	const SDL_Texture* shared = textureOfAnother();
	// Each round brings a new picture that needs room of its own. The texture stays the same one
	// only if the room of those no longer seen is used again.
	for (int shown = 1; shown < 200; ++shown)
		ASSERT_EQ(textureOfAnother(), shared) << "after " << shown;
	Capture();
	// The colours are checked close to the corners, to see that the picture now in the reused room
	// is complete and the right way up.
	EXPECT_TRUE(LooksLike(PixelAt(640 - 120, 360 + 120), kRed));
	EXPECT_TRUE(LooksLike(PixelAt(640 + 120, 360 + 120), kGreen));
	EXPECT_TRUE(LooksLike(PixelAt(640 + 120, 360 - 120), kBlue));
}

TEST_F(CanvasTest, WhatStaysInSightDoesNotKeepTheSharedTextureFull)
{
	Renderer& renderer = application.GetRenderer();
	renderer.pictures.waits = true;
	std::vector<std::shared_ptr<const Picture>> staying;
	// Asking for a picture also counts as showing it, so this is called for that effect as well as
	// for the answer. A picture without a texture of its own is in the shared one.
	const auto isShared = [&](const auto& picture) { return renderer.pictures.Get(*picture, 1).own == nullptr; };
	const auto showFrames = [&](int count, int newPictures) {
		for (; count > 0; --count) {
			std::ranges::for_each(staying, isShared);
			for (int i = 0; i < newPictures; ++i)
				isShared(Picture::FromBitmap(Bitmap(240, 240, {255, 255, 255, 255})));
			renderer.pictures.EndFrame();
		}
	};
	for (int screen = 0; screen < 4; ++screen) {
		staying.push_back(Picture::FromBitmap(Bitmap(240, 240, {255, 255, 255, 255})));
		// Five frames with eight new pictures each crowd the shared texture around the one that
		// stays. The forty quiet frames after them give the renderer time to let the forty go.
		showFrames(5, 8);
		showFrames(40, 0);
	}
	// The four that stayed were taken in at different times. They must not hold on to the room
	// around them, and must still be in the shared texture themselves.
	EXPECT_GE(renderer.sharedTexture.PagesLeft(), 4);
	EXPECT_TRUE(std::ranges::all_of(staying, isShared));
}

TEST_F(CanvasTest, APictureThatTheScreenCutsIsAnUprightPartOfItsTexture)
{
	LoadInterface(R"({"name": "image", "size": [1600, 1000], "Image": {}})");
	Find<Image>("image").sprite = Flag();
	application.GetRenderer().pictures.waits = true;
	const std::vector<Vertex> corners = application.GetRenderer().Paint().vertices;
	// Four corners are one upright rectangle: the screen cuts the picture without dividing it.
	ASSERT_EQ(corners.size(), 4);
	for (const Vertex& corner : corners) {
		// The picture sticks out by 160 on the left and 140 at the top. The screen's left edge is
		// therefore at 0.1 of its width, and the right one, at 1280, at 0.9.
		EXPECT_NEAR(corner.uv.x, (corner.position.x + 160) / 1600, 1e-6);
		EXPECT_NEAR(corner.uv.y, (corner.position.y + 140) / 1000, 1e-6);
	}
}

TEST_F(CanvasTest, GlyphsShowNothingOfThePagesAroundTheirs)
{
	SDL_Renderer* device = application.GetRenderer().device.get();
	SharedTexture shared(device);
	std::vector<TexturePage> pages;
	// Paints all pages white, so that whatever is drawn from beyond the glyph is bright.
	while (shared.PagesLeft() > 0) {
		pages.push_back(shared.TakePage());
		pages.back().Add(Bitmap(pages.back().side, pages.back().side, {255, 255, 255, 255}));
	}
	const TexturePage& inTheMiddle = pages[SharedTexture::kPagesAcross + 1];
	// This page has white neighbours. The glyph put into it is clear and 2 pixels smaller each
	// way, which leaves room between it and them.
	shared.GiveBack(inTheMiddle);
	GlyphCache glyphs(shared);
	const GlyphCache::Entry blank = glyphs.Add({}, Bitmap(inTheMiddle.side - 2, inTheMiddle.side - 2), {});

	// Much enlarged, so that there are pixels that lie between the last of the glyph and the next.
	constexpr int kSide = 1100;
	const Texture target(
		SDL_CreateTexture(device, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, kSide, kSide), SDL_DestroyTexture);
	SDL_SetRenderTarget(device, target.get());
	// Black, so that a clear glyph that is blended over it leaves every pixel at 0.
	SDL_SetRenderDrawColor(device, 0, 0, 0, 255);
	SDL_RenderClear(device);
	std::vector<SDL_Vertex> corners;
	for (const Vector2 corner : {Vector2{0, 0}, Vector2{1, 0}, Vector2{1, 1}, Vector2{0, 1}}) {
		const Vector2 uv = blank.uv.PointAt(corner);
		corners.push_back({{corner.x * kSide, corner.y * kSide}, {255, 255, 255, 255}, {uv.x, uv.y}});
	}
	SDL_SetTextureBlendMode(blank.texture, SDL_BLENDMODE_BLEND);
	SDL_RenderGeometry(device, blank.texture, corners.data(), 4, std::array{0, 1, 2, 0, 2, 3}.data(), 6);
	Bitmap shown(kSide, kSide);
	// Reads from the current target, so the target may be reset only after this.
	SDL_RenderReadPixels(device, nullptr, SDL_PIXELFORMAT_RGBA32, shown.pixels.data(), kSide * 4);
	SDL_SetRenderTarget(device, nullptr);
	EXPECT_EQ(std::ranges::count_if(shown.pixels, [](Pixel pixel) { return pixel.r > 0; }), 0);
}

} // namespace
