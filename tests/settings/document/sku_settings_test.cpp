/*
 * Checks how the settings document is downloaded, refreshed, cached and replaced, against a fake
 * server. Each test serves documents that differ in one number, lets simulated time pass and reads
 * back the installed number. The fixture also records the number from each announcement, which
 * shows when a new document took effect and when nothing was announced. Time matters throughout,
 * because a refresh soon after a successful one does not reach the server.
 */
#include "settings/application.h"
#include "settings/served_documents.h"
#include "vessa/utils/texture_material.h"

using namespace SkuSettings;
using testing::Each;
using testing::ElementsAre;

namespace {

class SkuSettingsTest : public ServedDocumentsTest {
protected:
	SkuSettingsTest()
	{
		// Names the branch to load: "live" for everyone, "trial" for the player with the code
		// ABC123.
		documents["/appdocs/21/appdocs/skuBranch"] =
			FakeServices::Signed(R"({"Default": {"branch": "live"}, "ABC123": {"branch": "trial"}})").body;
		Messaging<OnSkuSettingsChanged>::Register(
			{this, [this](const Sku& sku) { announced.push_back(sku.settings.maxErrorLines); }});
	}

	static std::string PathOf(const std::string& branch)
	{
		return "/qmapi/skusettings/" + Vessa::Hash::HexMD5("21_2103" + branch) + ".json";
	}

	void Serve(const std::string& json, const std::string& branch = "live")
	{
		documents[PathOf(branch)] = Vessa::TextureMaterial::change(FakeServices::Signed(json).body);
	}

	// The tests tell documents apart by this one setting.
	static std::string Numbered(int number)
	{
		return Json{{"events", Json::array()}, {"settings", {{"maxErrorLines", number}}}}.dump();
	}

	static bool RefreshLater()
	{
		// Lets the cache life run out first; otherwise the refresh would return false without
		// asking the server.
		StepFor(31s, 1s);
		return Outcome(Refresh());
	}

	std::vector<int> announced;
};

TEST_F(SkuSettingsTest, TheStartWaitsOutEveryKindOfTroubleWithoutFlooding)
{
	const LogCapture log;
	services->offline = true;
	const Task<> start = Initialise(ShowError());
	StepFor(10s);
	// Four calls in 10 seconds, as tries come 3 seconds apart: at 0, 3, 6 and 9.
	EXPECT_EQ(services->calls.size(), 4);

	services->offline = false;
	for (const char* unusable : {"null", R"({"settings": 3})"}) {
		Serve(unusable);
		shown.clear();
		StepFor(36s);
		EXPECT_THAT(shown, testing::AllOf(testing::SizeIs(12), Each("SkuDownloadFailed"))) << unusable;
	}
	// The 4 offline tries and 12 for each of the two unusable documents.
	EXPECT_EQ(log.Count("Can't retrieve SKU Settings! "), 28);
	EXPECT_EQ(Instance(), nullptr);
	// With no document installed the built-in default answers.
	EXPECT_EQ(MaxErrorLines(), 2);

	Serve(Numbered(5));
	// The same start that began offline now finishes; it never had to be called again.
	Outcome(start);
	EXPECT_EQ(shown.back(), "");
	EXPECT_EQ(MaxErrorLines(), 5);
	EXPECT_THAT(announced, ElementsAre(5));
}

TEST_F(SkuSettingsTest, ARefreshInstallsOnlyWhatIsNewAndSound)
{
	Serve(Numbered(5));
	Outcome(Initialise({}));
	const auto first = Instance();
	// Installing the same object again must not announce it, so the list at the end holds 5 only
	// once.
	SetInstance(first);
	EXPECT_FALSE(RefreshLater());

	Serve("null");
	EXPECT_FALSE(RefreshLater());
	Serve(R"({"settings": 3})");
	// Valid JSON of the wrong shape throws, whereas "null" and a missing document just report that
	// nothing changed. The first instance stays in each case.
	EXPECT_THROW(RefreshLater(), SkuDeserialisationError);
	documents.erase(PathOf("live"));
	EXPECT_FALSE(RefreshLater());
	EXPECT_EQ(Instance(), first);

	Serve(Numbered(6));
	// Needs no wait, because the refresh before it failed. Two callers at once are both told of
	// the change, yet 6 is announced once.
	const Task<bool> one = Refresh();
	EXPECT_TRUE(Outcome(Refresh()));
	EXPECT_TRUE(one.Result());
	EXPECT_THAT(announced, ElementsAre(5, 6));

	// Within the cache life the server is not asked.
	Serve(Numbered(7));
	EXPECT_FALSE(Outcome(Refresh()));
}

TEST_F(SkuSettingsTest, APlayersOwnBranchWins)
{
	const std::string version = QMApplication::VersionText();
	Serve(Numbered(5));
	Serve(Numbered(9), "trial");
	SetShortCodeSource([] { return ""; });
	EXPECT_THAT(GetSkuBranchNames(), ElementsAre(version));
	Outcome(Initialise({}));

	QMApplication::Current().IsPublicBeta = true;
	SetShortCodeSource([] { return "ABC123"; });
	// The player's code comes before the beta branch, and the version comes last.
	EXPECT_THAT(GetSkuBranchNames(), ElementsAre("ABC123", "public-beta", version));
	// The cache life has not passed since the start, but another branch is now wanted, so its
	// document is fetched and 9 replaces 5.
	EXPECT_TRUE(Outcome(Refresh()));
	EXPECT_EQ(MaxErrorLines(), 9);
}

TEST_F(SkuSettingsTest, TheDevicesCopyServesWithoutANetworkAndALimitEndsTheWait)
{
	Serve(Numbered(5));
	Outcome(Initialise({}));
	services->offline = true;
	// Empties the memory, so the second 5 in the list can only come from the copy kept on the
	// device.
	SetInstance(nullptr);
	StepFor(31s, 1s);
	Outcome(Initialise(ShowError()));
	EXPECT_THAT(announced, ElementsAre(5, 5));

	services->offline = false;
	HoldEveryAnswer();
	StepFor(31s, 1s);
	// The server never answers here, so only the two-second limit can end the call, and it ends
	// without a document.
	EXPECT_EQ(Outcome(DownloadOrLoadFromFile({.timeoutOverride = 2s})), std::nullopt);
}

} // namespace
