/*
 * Feeds a frame saver the same small picture sixty times, as a second of frames would, and counts
 * how often it asks for a drawing. The picture drawn last is kept and handed back on the next
 * question, so movement is measured from what the player sees and not from the frame before.
 */
#include "engine/app/frame_saver.h"

#include "engine/core/frame_loop.h"
#include "support/support.h"

namespace {

// A picture in which one triangle moves, drawn for a second after the player's last touch was forgotten.
struct FrameSaverTest : testing::Test {
	FrameSaverTest()
	{
		picture.vertices.resize(3);
		picture.indices = {0, 1, 2};
		DrawnInASecond(0);
	}

	bool IsDue(bool hasFocus = true)
	{
		const bool isDue = saver.IsDue(shown, picture, FrameLoop::kUsualFrame, hasFocus);
		// Replaced only when a frame is due, so that small steps add up: at 0.05 pixels a frame, a
		// tenth of the frames are still enough to follow.
		if (isDue)
			shown = picture;
		return isDue;
	}

	int DrawnInASecond(float pixelsPerFrame, bool hasFocus = true)
	{
		int drawn = 0;
		for (int frame = 0; frame < 60; ++frame) {
			picture.vertices[0].position.x += pixelsPerFrame;
			drawn += IsDue(hasFocus);
		}
		return drawn;
	}

	DrawList picture, shown;
	FrameSaver saver;
};

TEST_F(FrameSaverTest, DrawsWhatDriftsHalfAsOftenWhatCrawlsRarelyAndWhatStandsStillNotAtAll)
{
	EXPECT_EQ(DrawnInASecond(0), 0);
	EXPECT_NEAR(DrawnInASecond(0.05f), 10, 1);
	EXPECT_NEAR(DrawnInASecond(1), 30, 1);
	EXPECT_EQ(DrawnInASecond(10), 60);
	EXPECT_NEAR(DrawnInASecond(10, false), 20, 1);
}

TEST_F(FrameSaverTest, ShowsEveryChangeAtOnceWhileThePlayerIsActive)
{
	saver.Wake();
	// Full rate for the half second after the touch gives 30, then the rate without focus, 20 a
	// second, gives 10.
	EXPECT_NEAR(DrawnInASecond(1, false), 30 + 10, 2);
	EXPECT_EQ(DrawnInASecond(0), 1);
}

TEST_F(FrameSaverTest, DrawsTheSamePictureAgainWhenItsTexturesOrTheWindowLostTheirContents)
{
	++picture.textureChanges;
	EXPECT_TRUE(IsDue());
	EXPECT_FALSE(IsDue());
	saver.Forget();
	EXPECT_TRUE(IsDue(false));
	EXPECT_FALSE(IsDue());
}

TEST_F(FrameSaverTest, NoticesThatTwoPicturesHaveChangedPlaces)
{
	const Brush one = {.blend = Blend::Mix}, other = {.blend = Blend::Add};
	picture.batches = {{.brush = one, .firstIndex = 0}, {.brush = other, .firstIndex = 3}};
	// Lets the first arrangement be drawn, so that the next count is for the swap alone.
	DrawnInASecond(0);
	picture.batches = {{.brush = one, .firstIndex = 3}, {.brush = other, .firstIndex = 0}};
	EXPECT_EQ(DrawnInASecond(0), 1);
}

} // namespace
