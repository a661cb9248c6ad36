/*
 * Follows pictures from bytes to sprites: SVG text, PNG and JPEG become bitmaps, and sprites find
 * their picture by file or by name in an atlas. PNG and JPEG files are written to a temporary
 * folder and read back, so the checks cover the way through a real file. The atlas test plays the
 * loader's part, keeping the callback it is handed and answering later.
 */
#include "engine/core/paths.h"
#include "engine/graphics/image.h"
#include "engine/scene/templates.h"
#include "support/display/fixture.h"

#include <SDL_image.h>
#include <filesystem>

namespace {

TEST(PictureTest, DrawingTakesItsSizeFromTheRootAndIsSharpAtAnyScale)
{
	for (const std::string size : {R"(width="40" height="20")", R"(viewBox="0,0,40,20")",
			 "stroke-width=\"3\"\n\twidth='100%' height='100%' viewBox='0 0 40 20'"}) {
		const auto picture = Picture::FromSvg("<svg " + size + R"(><rect width="20" height="20" fill="#f00"/></svg>)");
		const Bitmap bitmap = picture->Rasterise(25);
		ASSERT_EQ(std::pair(bitmap.width, bitmap.height), std::pair(1000, 500)) << size;
		EXPECT_EQ(bitmap.At(499, 250), (Pixel{255, 0, 0, 255}));
		// The transparent pixel beside the shape keeps its red, so that blending neighbours at the
		// edge doesn't mix in black.
		EXPECT_EQ(bitmap.At(500, 250), (Pixel{255, 0, 0, 0}));
		// However large the scale asked for, the longer side stops at 4096 pixels.
		EXPECT_FLOAT_EQ(picture->AvailableScale(1e6f) * 40, 4096);
	}
}

TEST(PictureTest, PngComesBackAndIsReducedByAveraging)
{
	Bitmap stripes(8, 8);
	for (size_t i = 0; i < stripes.pixels.size(); i += 2)
		stripes.pixels[i] = {10, 200, 30, 255};
	const TemporaryFolder folder;
	stripes.SavePng(folder.path + "/stripes.png");
	const std::string bytes = ReadWholeFile(folder.path + "/stripes.png");

	EXPECT_EQ(Bitmap::Decode(bytes).pixels, stripes.pixels);
	// 8 * 0.2 = 1.6 comes out as 2 pixels a side. Half of each area is transparent, so alpha
	// averages to 127, while the clear pixels don't dim the colour.
	EXPECT_EQ(Picture::FromBytes(bytes)->Rasterise(0.2f).pixels, std::vector(4, Pixel{10, 200, 30, 127}));

	EXPECT_THROW(Picture::FromBytes(bytes.substr(0, 40)), PictureError);
	EXPECT_THROW(Picture::FromBytes("GIF89a"), PictureError);
	EXPECT_THROW(Picture::FromSvg("<svg></svg>"), PictureError);
	EXPECT_THROW(stripes.SavePng(folder.path + "/no/such/folder.png"), PictureError);
}

TEST(PictureTest, JpegIsOpaqueAndKeepsItsRowsApart)
{
	// Three bytes a pixel at this width leave a gap after every row.
	SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 17, 32, 24, SDL_PIXELFORMAT_RGB24);
	// The colours meet at row 16, a border between JPEG blocks, so neither bleeds into the other.
	const SDL_Rect top = {0, 0, 17, 16};
	SDL_FillRect(surface, &top, SDL_MapRGB(surface->format, 200, 120, 40));
	const TemporaryFolder folder;
	IMG_SaveJPG(surface, (folder.path + "/banner.jpg").c_str(), 100);
	SDL_FreeSurface(surface);
	const std::string bytes = ReadWholeFile(folder.path + "/banner.jpg");

	const Bitmap bitmap = Bitmap::Decode(bytes);
	ASSERT_EQ(std::pair(bitmap.width, bitmap.height), std::pair(17, 32));
	EXPECT_TRUE(bitmap.IsOpaque());
	EXPECT_TRUE(LooksLike(bitmap.At(16, 8), 0xc87828));
	EXPECT_TRUE(LooksLike(bitmap.At(0, 24), 0x000000));
	EXPECT_THROW(Bitmap::Decode(bytes.substr(0, 30)), PictureError);
}

TEST(SpriteTest, AtlasIsAskedForOnceAndMayArriveLater)
{
	std::vector<std::string> asked;
	SpriteAtlas::Answer answer;
	SpriteAtlas::onRequested.Add([&](const std::string& name, SpriteAtlas::Answer callback) {
		asked.push_back(name);
		answer = callback;
	});
	const Sprite sprite = Sprite::Load("Icons[half]");
	// Loading sends no request. The first GetPicture does, and the second adds none while the
	// answer is pending.
	EXPECT_TRUE(asked.empty());
	EXPECT_EQ(sprite.GetPicture(), nullptr);
	EXPECT_EQ(sprite.GetPicture(), nullptr);

	const TemporaryFolder folder;
	const std::string file = folder.Write(
		"icons.json", R"({"half": {"picture": "pictures/icon.svg", "region": [64, 0, 64, 128]}, "all": "pictures/icon.svg"})");
	// Atlas paths count from the content folder, hence the relative path to the temporary file.
	const auto atlas = SpriteAtlas::Load(std::filesystem::relative(file, ContentPath()));
	answer(atlas);
	EXPECT_EQ(sprite.Region(), (Rect{64, 0, 64, 128}));
	EXPECT_EQ(Sprite::Load("Icons[all]").GetPicture(), sprite.GetPicture());
	EXPECT_EQ(asked, std::vector<std::string>{"Icons"});

	LogCapture log;
	EXPECT_EQ(Sprite::Load("Icons[none]").GetPicture(), nullptr);
	EXPECT_EQ(log.Count("Icons[none]"), 1);
}

TEST(SpriteTest, CopiedImageShowsTheSameAndMissingFileIsAMistake)
{
	Image& image =
		*Templates::InstantiateText(R"({"name": "a", "Image": {"sprite": "pictures/icon.svg"}})").GetComponent<Image>();
	EXPECT_EQ(Instantiate(image).sprite.GetPicture(), Picture::Load("pictures/icon.svg").get());

	// This picture comes from no file, so a copy has to carry the sprite itself rather than find
	// it by path.
	image.sprite = Sprite(Picture::FromBitmap(Bitmap(4, 4)), Rect{1, 1, 2, 2});
	EXPECT_TRUE(Instantiate(image).sprite == image.sprite);

	EXPECT_THROW(Templates::InstantiateText(R"({"name": "b", "Image": {"sprite": "pictures/none.svg"}})"), SceneError);
}

} // namespace
