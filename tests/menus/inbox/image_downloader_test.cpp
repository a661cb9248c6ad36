/*
 * Checks how banner pictures are addressed, fetched and kept. A load looks for a stored copy first
 * and goes to the wire when there is none, when it is too old or when it cannot be read. Tests
 * move the clock and set the answers for one path, then count the requests or read the error. The
 * last one fills the places for loads that run at the same time.
 */
#include "menus/inbox/image_downloader.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/storage_factory.h"
#include "support/game/game_test.h"

#include <gmock/gmock.h>

using namespace ImageDownloader;
using testing::HasSubstr;

namespace {

constexpr const char* kBanner = "WelcomeLetter.jpg";
// The path under which the wire sees the request for kBanner, so the two constants have to name
// the same file.
constexpr const char* kPath = "appdocs/21/assets/assets/WelcomeLetter.jpg";

class ImageDownloaderTest : public GameTest {
protected:
	Sprite Load(std::string source = kBanner) { return WaitFor(LoadSpriteFromCache(std::move(source))); }

	// Turns an exception into its text. A load that succeeds gives "none", so a test that expected
	// an error fails with a readable message.
	std::string FailureOf(std::string source = kBanner)
	try {
		Load(std::move(source));
		return "none";
	} catch (const std::exception& error) {
		return error.what();
	}
};

TEST_F(ImageDownloaderTest, AnAddressGetsItsPrefixQualityAndLanguage)
{
	BootToTitle();
	EXPECT_EQ(GetFinalUrl("{{locale}}/a_{{RES}}.jpg"), SkuSettings::Current().settings.imageUrlPrefix + "English/a_HIGH.jpg");
	// A full address is left alone and gets no prefix, even with its scheme in capitals.
	EXPECT_EQ(GetFinalUrl("HTTPS://example.org/a.png"), "HTTPS://example.org/a.png");
	// The widths lie on both sides of each limit: 1024 is the first HIGH and 2048 the first ULTRA.
	for (const auto& [width, quality] : {std::pair(1023, "LOW"), {1024, "HIGH"}, {2047, "HIGH"}, {2048, "ULTRA"}})
		EXPECT_EQ(GetImageQualityForDevice(width), quality);
}

TEST_F(ImageDownloaderTest, ACopyServesForFiveMinutesAndIsThenRevalidated)
{
	const Vector2 size = Load().Region().Size();
	PassTime(4min);
	Load();
	EXPECT_EQ(wire->CountOf(kPath), 1);

	// The copy is now six minutes old, so the game asks again and sends the tag it holds. The
	// answer 304 has no body: the old picture is used and its five minutes begin anew, which is
	// why no third request follows four minutes later.
	PassTime(2min);
	wire->Answer(kPath, {.status = 304});
	EXPECT_EQ(Load().Region().Size(), size);
	EXPECT_EQ(wire->calls.back().request.headers.Get("If-None-Match"), Download(kPath).headers.Get("ETag"));
	PassTime(4min);
	Load();
	EXPECT_EQ(wire->CountOf(kPath), 2);

	PassTime(2min);
	// A copy that is too old is not used as a way out when the request fails.
	wire->Fail(kPath);
	EXPECT_THAT(FailureOf(), HasSubstr("ConnectionError"));
}

TEST_F(ImageDownloaderTest, WhatIsNoPictureFailsAndIsNotKept)
{
	// These sources end without the name of a file and are turned down before any request is sent.
	for (const char* source : {"folder/", "folder/..", ".?a=b.jpg"})
		EXPECT_THAT(FailureOf(source), HasSubstr("names no picture"));
	EXPECT_TRUE(wire->calls.empty());

	EXPECT_THAT(FailureOf("missing.jpg"), HasSubstr("responseCode: 404"));
	wire->Answer(kPath, {.status = 200});
	EXPECT_THAT(FailureOf(), HasSubstr("No data downloaded!"));
	// The status says success but the body is a web page, so the picture has to be checked before
	// it is kept. Had it been kept, the last load here would fail.
	wire->Answer(kPath, {.status = 200, .body = "<html>Please log in to this network</html>"});
	EXPECT_THROW(Load(), PictureError);

	wire->Mend();
	wire->Hold(kPath);
	EXPECT_THAT(FailureOf(), HasSubstr("Exceeded 30s"));
	wire->Release();
	EXPECT_TRUE(Load());
}

TEST_F(ImageDownloaderTest, ADamagedCopyIsFetchedAnew)
{
	const auto storage = StorageManagerFactory::CreateStorageManager(StoragePath::ImageBanners);
	// The creation time is now, so this copy counts as fresh and would be used if its picture
	// could be read. The other damaged copy is not even complete JSON.
	const ImageCache noPicture = {.Etag = "tag", .B64ImageData = "QUhPWQ==", .CreationTime = Clock::UtcNow().UnixTime() / 1ms};
	for (const std::string& damaged : {std::string("{\""), ToJsonText(noPicture)}) {
		const LogCapture log;
		storage->WriteBytes(Bytes(damaged.begin(), damaged.end()), kBanner);
		EXPECT_TRUE(Load());
		EXPECT_EQ(log.Count("cannot be read"), 1);
	}
}

TEST_F(ImageDownloaderTest, AFifthLoadWaitsUntilOneEnds)
{
	wire->Hold(kPath);
	const CancellationSource first;
	std::vector<Task<>> loads = {LoadSpriteFromCache(kBanner, first.Token())};
	for (int more = 0; more < 4; ++more)
		loads.push_back(LoadSpriteFromCache(kBanner));
	// Five loads were started and four reach the wire. The extra second makes sure that the fifth
	// is really waiting.
	WaitUntil([this] { return wire->held == 4; });
	Wait(1s);
	EXPECT_EQ(wire->held, 4);

	// Cancelling one load frees its place, and the waiting one goes out while the others are still
	// held.
	first.Cancel();
	WaitUntil([this] { return wire->held == 5; });
	EXPECT_THROW(loads.front().Result(), TaskCancelled);
	wire->Release();
	// Leaves out the first load, which was cancelled and would throw here.
	WaitFor(WhenAll({loads.begin() + 1, loads.end()}));
}

} // namespace
