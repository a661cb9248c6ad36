/*
 * Makes small bundles, lists them in the content that comes with the game and lets the real
 * loading screen download them from a simulated server. Serve has to come before Load, since it
 * writes the list and the body that the loader asks for. The tests then change the served bodies,
 * the connection or the cached files, and check what is fetched again, what is kept and what ends
 * up on disk.
 */
#include "app/bundles/bundle_loader.h"

#include "app/bundles/bundle_store.h"
#include "app/startup_settings.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "engine/core/paths.h"
#include "engine/system/crypto.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/initial_loading_ui.h"
#include "support/game/game_test.h"
#include "support/game/sent_events.h"

namespace {

constexpr const char* kAddress = "https://cdn.zuv.invalid/bundles";

class Bundles : public GameTest {
protected:
	Bundles()
	{
		LayOverContent(build.path);
		// Looks the path up at each call, so a test can replace or remove a body while a download
		// is running. Other paths get no answer from here.
		wire->intercept = [this](const TestWire::Call& call) -> std::optional<WebResponse> {
			const std::string* body = served.Find(call.path);
			return body ? std::optional(WebResponse{.status = 200, .body = *body}) : std::nullopt;
		};
	}

	// Lists a bundle of one file, blown up to the size. Gives its path on the server.
	std::string Serve(const std::string& name, const std::string& file, const std::string& text, size_t size = 200)
	{
		// A bundle is a JSON object that maps file names to their contents in Base64.
		std::string bundle = Json{{file, ToBase64(AsBytes(text))}}.dump();
		// Spaces after a JSON document are allowed, so the bundle stays readable at the larger
		// size. The size must not be less than the JSON's own length, or the text would be cut.
		bundle.resize(size, ' ');
		// Taken after the padding, because hash and size have to fit the bytes that are served.
		infos[name] = {.hash = ToHex(Crypto::Md5(AsBytes(bundle))), .size = static_cast<int64_t>(size)};
		// Writes the whole list anew, so bundles from earlier calls stay in it, and a name used
		// again gets its new hash.
		build.Write(BundleInfo::kFileName, ToJsonText(infos));
		const std::string path = "bundles/" + name + "_" + infos[name].hash + ".bundle";
		served[path] = bundle;
		return path;
	}

	// On the real loading screen, with a network that the test switches.
	Task<> Load()
	{
		// Only the first call boots the game and opens the screen; later ones load again on the
		// same screen.
		if (!screen) {
			BootToTitle();
			screen = WaitFor(MenuManager::Instance()->OpenMenu<InitialLoadingUI>(
				MenuNames::InitialLoadingUI, nullptr, {.unloadCurrentScene = true}));
		}
		// The task is returned unfinished, so a test can press buttons while it runs. The
		// connection is asked for through the flag, which may change meanwhile.
		return BundleLoader::LoadBundlesAsync(kAddress, *screen, [this] { return online; });
	}

	static std::string CacheFolder() { return UserFolders::Temporary() + "/bundles"; }

	// What comes with the game.
	const TemporaryFolder build;
	OrderedMap<std::string, std::string> served;
	BundleInfos infos;
	Ref<InitialLoadingUI> screen;
	bool online = true;
};

} // namespace

TEST_F(Bundles, AsksWaitsForAConnectionAndKeepsWhatArrivedBeforeAFailure)
{
	const std::string first = Serve("charts", "notes/north.txt", "Fog", 3 << 20);
	const std::string second = Serve("songs", "notes/shanty.txt", "Heave", (5 << 19));
	// Puts a body in place that does not fit the listed hash, and keeps the right one for later.
	const std::string sound = std::exchange(served[second], "cut short");
	const SentEvents sent;
	const Task<> loading = Load();
	WaitForText("another 5 MB");
	// 3 << 20 is 3145728 and 5 << 19 is 2621440, together 5767168 bytes or 5.5 MB, which the
	// screen shows as 5.
	EXPECT_EQ(sent.Named("ftue_content_download").at(0)["bytes"], "5767168");
	EXPECT_FALSE(application.IsScreenSleepAllowed());

	online = false;
	Press("downloadConfirmBtn");
	Wait(12s);
	EXPECT_TRUE(ShowsText("Waiting for a connection"));
	EXPECT_EQ(wire->CountOf(first), 0);

	online = true;
	WaitForText("The download failed");
	// The 3 MB that arrived still count out of 5.5, so the bar stands at about 0.545 after the
	// failure.
	EXPECT_NEAR(screen->progressImage->fillAmount, 3 / 5.5, 0.001);
	served[second] = sound;
	// Nothing is pressed here: the loader tries again by itself, and fetches only the bundle that
	// failed.
	WaitFor(loading);
	EXPECT_TRUE(ShowsText("100% (5/5MB)"));
	EXPECT_EQ(wire->CountOf(first), 1);
	EXPECT_TRUE(application.IsScreenSleepAllowed());
	EXPECT_EQ(WaitFor(ResourceLoader::LoadAsync(TextAssetReference("notes/shanty.txt")).GetTask())->text, "Heave");
}

TEST_F(Bundles, ANewVersionReplacesTheOldWithItsTextsAndThenNeedsNoServer)
{
	for (const char* weather : {"Fog", "Rain"}) {
		Serve("charts", "texts/en/north.csv", fmt::format("North,\"{}\"", weather));
		const Task<> loading = Load();
		Press("downloadConfirmBtn");
		WaitFor(loading);
		EXPECT_EQ(LocalizationManager::Instance().GetText("North"), weather);
	}
	// Only the folder of the newest hash is left, so the old version was removed.
	EXPECT_EQ(Files::ListFolders(CacheFolder() + "/charts"), std::vector{infos["charts"].hash});

	QuitGame();
	LayOverContent(build.path);
	// With nothing left on the server, "Rain" can only come from the cache.
	served.clear();
	StartupSettings::Current().bundleAddress = kAddress;
	BootToTitle();
	EXPECT_EQ(LocalizationManager::Instance().GetText("North"), "Rain");
}

TEST_F(Bundles, ADamagedCopyIsFetchedAgain)
{
	const std::string path = Serve("charts", "texts/en/north.csv", "North,\"Fog\"");
	const std::string file = CacheFolder() + "/charts/" + infos["charts"].hash + "/texts/en/north.csv";
	// The first entry does nothing, which is the plain first download; the others cut the unpacked
	// file short and delete it. Each leads to a new download, three in all.
	const std::function<void()> damages[] = {
		[] {}, [&] { Files::Write(file, AsBytes("North,\"")); }, [&] { Files::Delete(file); }};
	for (const auto& damage : damages) {
		damage();
		const Task<> loading = Load();
		Press("downloadConfirmBtn");
		WaitFor(loading);
		EXPECT_EQ(LocalizationManager::Instance().GetText("North"), "Fog");
	}
	EXPECT_EQ(wire->CountOf(path), 3);
	// Finishes without a press of the button, because an undamaged copy leaves nothing to
	// download.
	WaitFor(Load());
}

TEST_F(Bundles, NoNameFromTheServerLeadsOutOfTheCache)
{
	const LogCapture log;
	Serve("../charts", "north.txt", "Fog");
	const Task<> loading = Load();
	Wait(3500ms);
	// The bad name is refused at each attempt, and the loader goes on trying instead of crashing.
	EXPECT_EQ(log.Count("unusable name"), 4);
	EXPECT_EQ(log.Count("GAME CRASHED"), 0);

	// Clears the list so that the bad bundle name is gone. The load that is still running picks up
	// the new list.
	infos = {};
	Serve("charts", "../../../north.txt", "Fog");
	Press("downloadConfirmBtn");
	WaitForText("The download failed");
	// From bundles/charts/<hash>, three steps up lead to the temporary folder itself, so this is
	// where the file would have landed.
	EXPECT_FALSE(Files::FileExists(UserFolders::Temporary() + "/north.txt"));
	EXPECT_TRUE(Files::ListFiles(CacheFolder(), true).empty());
}
