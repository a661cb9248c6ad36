/*
 * Checks how downloads are cached in memory, on the device and for the SKU settings. The fixture
 * plays a web server that answers from a map of documents and honours entity tags, so tests change
 * or clear the map to act as the server side. Each layer must reuse what it has when that is
 * allowed, ask again when it is not, and never take a missing, forged or cut document for a good
 * one.
 */
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "support/services/fake_services.h"
#include "vessa/client/caching/sku_settings_helper.h"
#include "vessa/utils/hash.h"
#include "vessa/utils/texture_material.h"

using namespace Vessa;
using namespace Vessa::Client;

namespace {

class Downloads : public testing::Test {
protected:
	Downloads()
	{
		services->intercept = [this](const FakeServices::Call& call) -> WebResponse {
			if (!documents.contains(call.path))
				return {.status = 404};
			const std::string tag = '"' + Hash::HexMD5(documents[call.path]) + '"';
			// The tag is sent out in its weak form, with W/ in front, but compared without it. The
			// client therefore has to strip the prefix to get a 304.
			if (call.request.headers.Get("If-None-Match") == tag)
				return {.status = 304};
			return {.status = 200, .headers = {{sendsTags ? "etag" : "other", "W/" + tag}}, .body = documents[call.path]};
		};
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	std::map<std::string, std::string> documents = {{"/doc", "first"}};
	bool sendsTags = true;
};

TEST_F(Downloads, AreSharedKeptForTheirTimeAndThenChecked)
{
	TaskCache cache;
	const auto loader = std::make_shared<HttpDataLoader>("https://cdn.test/doc");
	const auto first = cache.Get("key", 0, loader);
	EXPECT_EQ(Outcome(cache.Get("key", 0, loader)), "first");
	EXPECT_EQ(Outcome(cache.Get("key", 0, loader, TaskCache::Expiry::Skip)), "first");
	// Three lookups, one request: the later ones share the first.
	EXPECT_EQ(services->calls.size(), 1u);

	// The lookup with 1 asks the server again even though the entry is fresh. The 304 carries no
	// body, so the text comes from the cache.
	EXPECT_EQ(Outcome(cache.Get("key", 1, loader)), "first");
	EXPECT_EQ(services->calls.back().request.headers.Get("If-None-Match"), '"' + Hash::HexMD5("first") + '"');
	documents.clear();
	// The document is gone from the server, so this answer shows that no request was needed. After
	// 61 seconds the entry is too old, and the 404 comes through.
	EXPECT_EQ(Outcome(cache.Get("key", 0, loader)), "first");
	StepFor(61s, 1s);
	EXPECT_THROW(Outcome(cache.Get("key", 1, loader)), NotFoundException);

	documents["/doc"] = "second";
	// The failure before was not kept, or this would throw as well.
	EXPECT_EQ(Outcome(cache.Get("key", 1, loader)), "second");

	// The clock was ahead, and is set right.
	documents["/doc"] = "right";
	Clock::SetUtcNow(Clock::UtcNow() - 24h);
	// The entry now seems to come from a day ahead. It must count as stale, or it would be served
	// until the clock caught up.
	EXPECT_EQ(Outcome(cache.Get("key", 1, loader)), "right");
	Outcome(cache.Get("key-spared", 1, loader));
	cache.Delete("key", "spared");
	// The first Delete has already removed key, so there is nothing left to remove, while the
	// spared entry is still there for the next line.
	EXPECT_FALSE(cache.Delete("key"));
	EXPECT_TRUE(cache.Delete("key-spared"));
}

TEST_F(Downloads, TheCopyOnTheDeviceServesOnlyWhenTheNetworkFails)
{
	const TemporaryFolder root;
	const auto get = [&] {
		return Outcome(std::make_shared<LocalStorageBackedHttpDataLoader>("https://cdn.test/doc", root.path)->Get("../a:b")).data;
	};
	// The slash and the colon of the key become underscores, which keeps the file inside its
	// folder. A damaged copy is no obstacle, as the network is asked first and its answer replaces
	// the file.
	root.Write("kvs/www-cache/.._a_b", "damaged");
	sendsTags = false;
	EXPECT_EQ(get(), "first");
	EXPECT_EQ(
		TextureMaterial::Change(AsText(Files::Read(root.path + "/kvs/www-cache/.._a_b"))), R"({"data":"Zmlyc3Q=","etag":null})");

	documents["/doc"] = "second";
	get();
	services->offline = true;
	EXPECT_EQ(get(), "second");
	services->offline = false;
	documents.clear();
	// A 404 is an answer from the server, not a network failure, so the copy on the device is not
	// used.
	EXPECT_THROW(get(), NotFoundException);
	EXPECT_THROW(FileKeyValueStorage("x", root.path).Save("..", ""), std::invalid_argument);
}

TEST_F(Downloads, SettingsAreChosenByBuildCheckedAndGivenOnlyWhenNew)
{
	const auto helper = std::make_shared<SkuSettingsHelper>(SkuSettingsHelper::Options{21, 2103, FakeServices::kSkuSignature});
	const auto retrieve = [&] { return Outcome(helper->RetrieveByBuild({"unknown", "beta"}, {.returnNullIfUnchanged = true})); };
	const std::string redirects =
		FakeServices::Signed(R"({"Default":{"branch":"main"},"beta":{"branch":"b","status":"deprecated"},)"
							 R"("1.2":{"branch":"old","status":"deprecated"}})")
			.body;
	const std::string mainFile = "/qmapi/skusettings/1fd1b2bb32914b23c07abfa48fa53dd8.json";
	documents["/appdocs/21/appdocs/skuBranch"] = redirects;
	documents[mainFile] = TextureMaterial::change(FakeServices::Signed(R"({"settings":{"a":{}}})").body);

	EXPECT_EQ(retrieve(), R"({"a":{}})");
	// The same settings a second time give no value, as returnNullIfUnchanged asks.
	EXPECT_EQ(retrieve(), std::nullopt);
	// Being deprecated does not rule an entry out here: build 1.2 is still sent to its branch.
	EXPECT_TRUE(helper->GetSkuUrlFromRedirects(redirects, {"1.2"}).ends_with(Hash::HexMD5("21_2103old") + ".json"));

	// The second try must not pass for "unchanged".
	documents[mainFile] = TextureMaterial::change(R"({"sig":"forged","data":"{}"})");
	for (int attempt = 0; attempt < 2; ++attempt)
		EXPECT_EQ(MessageOf<SkuSettingsError>(retrieve), "Signature doesn't match (response: forged)");
	// Four retrievals have run by now, but the list of branches was requested just twice.
	EXPECT_EQ(services->CountOf("/appdocs/21/appdocs/skuBranch"), 2);
	// With the signature check off, the very document refused above is accepted.
	EXPECT_EQ(Outcome(helper->RetrieveByBuild({}, {.checkSig = false})), "{}");
}

TEST_F(Downloads, SettingsThatArriveDamagedNeitherReplaceTheCopyNorPassForCurrent)
{
	const TemporaryFolder root;
	UserFolders::Redirect(root.path);
	const SkuSettingsHelper::Options options = {.skuSignature = FakeServices::kSkuSignature, .useFileCache = true};
	const auto helper = std::make_shared<SkuSettingsHelper>(options);
	const auto publish = [&](const char* settings) {
		documents["/qmapi/skusettings/a"] = TextureMaterial::change(FakeServices::Signed(settings).body);
	};
	publish("[1]");
	EXPECT_EQ(Outcome(helper->Retrieve("a", {})), "[1]");

	publish("[2]");
	const auto serve = services->intercept;
	services->intercept = [&](const FakeServices::Call&) {
		const std::string& whole = documents["/qmapi/skusettings/a"];
		// The reply carries the tag of the whole document but only its first 60 characters. A
		// client that remembered this tag would later be told 304 and keep the wrong settings.
		return WebResponse{.status = 200, .headers = {{"etag", '"' + Hash::HexMD5(whole) + '"'}}, .body = whole.substr(0, 60)};
	};
	EXPECT_THROW(Outcome(helper->Retrieve("a", {})), std::runtime_error);

	services->intercept = serve;
	services->offline = true;
	// A new helper has nothing in memory, so offline it can only read the file, which must still
	// hold the last good settings.
	EXPECT_EQ(Outcome(std::make_shared<SkuSettingsHelper>(options)->Retrieve("a", {})), "[1]");
	services->offline = false;
	// The first helper must fetch the document in full, which shows that it did not keep the tag
	// of the damaged reply.
	EXPECT_EQ(Outcome(helper->Retrieve("a", {})), "[2]");
}

} // namespace
