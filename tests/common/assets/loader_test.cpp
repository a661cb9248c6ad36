/*
 * Checks how assets are loaded, delivered and given back, using small files that the fixture
 * writes into a temporary folder. The fixture installs a store over them, and the tests then ask
 * for assets by address, step frames until the handles are done and look at results or errors.
 * Tests of LoaderTest run once for each kind of store, since one finishes inside the call and the
 * other some frames later; those of AssetTest use the delayed store. Files have to be written
 * before the store is installed, so a test that adds one installs again.
 */
#include "common/assets/atlas_late_binding.h"
#include "common/assets/test_assets.h"
#include "engine/content/data_store.h"
#include "engine/graphics/image.h"
#include "engine/sound/audio_clip.h"
#include "support/display/fixture.h"

#include <gmock/gmock.h>

namespace {

using namespace ResourceLoader;
using testing::ElementsAre;

constexpr std::string_view kSquare = R"(<svg width="8" height="8" viewBox="0 0 8 8"><rect width="8" height="8"/></svg>)";
const SpriteReference kFirst("art/first.svg"), kSecond("art/second.svg");

class AssetTest : public DisplayTest {
protected:
	// The default is what TEST_F gets, because the framework builds the fixture without arguments.
	explicit AssetTest(AssetStore store = AssetStore::Delayed)
	{
		assets.Write("art/first.svg", kSquare);
		assets.Write("art/second.svg", kSquare);
		// Begins with a byte order mark, which must be gone from the loaded text.
		assets.Write("art/notes.txt", "\xEF\xBB\xBFwords");
		assets.Write("art/torn.png", "no picture");
		// The region is x, y, width and height, so the star measures 3 by 4.
		assets.Write("atlases/icons.json", R"({"star": {"picture": "pictures/icon.svg", "region": [1, 2, 3, 4]}})");
		assets.Write("materials/glow.json", R"({"texture": "pictures/icon.svg", "additive": true})");
		assets.Write("templates/crate.json", R"({"name": "crate"})");
		assets.Write("templates/broken.json", R"({"Nonsense": {}})");
		// The cellar is inactive from the start and must stay so when a hidden scene is shown. The
		// mouse is there to be destroyed while the scene is hidden.
		assets.Write("scenes/Shop.json", R"({"objects": [
			{"name": "shelf", "Image": {"sprite": "icons[star]"}}, {"name": "cellar", "active": false}, {"name": "mouse"}]})");
		// With the delayed store the first drawing takes ten frames, long enough for a later
		// request for the second to overtake it.
		assets.Install(store, {{kFirst.AssetGUID, 10}});
	}

	template <class T>
	T Arrived(LoadHandle<T> handle)
	{
		// Outlasts the ten frames of the slowest asset. With fewer, kFirst would still be loading
		// here.
		Step(12);
		EXPECT_TRUE(handle.Succeeded()) << handle.Error();
		return handle.Result();
	}

	template <class T>
	std::string ErrorOf(LoadHandle<T> handle)
	{
		Step(12);
		return handle.Error();
	}

	Image& NewImage()
	{
		LoadInterface(R"({"name": "image", "size": 8, "Image": {}})");
		return Find<Image>("image");
	}

	// Pictures are shared by path, so this one ends exactly when every load of it has been given back.
	static std::weak_ptr<const Picture> Watch(const SpriteReference& reference)
	{
		// The weak pointer keeps nothing alive, so it comes back already expired if nobody else
		// holds the picture.
		return Picture::Load(Manifest().ResourcePathForAddress(reference.AssetGUID));
	}

	TestAssets assets;
};

class LoaderTest : public AssetTest, public testing::WithParamInterface<AssetStore> {
protected:
	// GetParam is static and set before the fixture is built, so it can be used although the
	// parameter base is constructed after AssetTest.
	LoaderTest() : AssetTest(GetParam()) {}

	bool Delayed() const { return GetParam() == AssetStore::Delayed; }
};

INSTANTIATE_TEST_SUITE_P(Stores, LoaderTest, testing::ValuesIn(EnumValues<AssetStore>()), testing::PrintToStringParamName());

TEST_P(LoaderTest, LoadsEveryTypeOfAsset)
{
	// The packaged store has finished by the time the call returns.
	EXPECT_EQ(LoadAsync(kFirst).Loading(), Delayed());
	EXPECT_EQ(Arrived(LoadAsync(kFirst)).Region().Size(), (Vector2{8, 8}));
	EXPECT_EQ(Arrived(LoadAsync(SpriteReference("icons[star]"))).Region().Size(), (Vector2{3, 4}));
	EXPECT_EQ(Arrived(LoadAsync(TextureReference("art/first.svg")))->Size(), (Vector2{8, 8}));
	Image& image = NewImage();
	Arrived(LoadAsync(MaterialReference("glow")))->ApplyTo(image);
	EXPECT_TRUE(image.additive && image.sprite.Address() == "pictures/icon.svg");
	// The address of a plain picture also serves as a material, with that picture as its texture.
	EXPECT_TRUE(Arrived(LoadAsync(MaterialReference("art/first.svg")))->texture);
	EXPECT_EQ(Arrived(LoadAsync(TextAssetReference("art/notes.txt")))->text, "words");
	EXPECT_TRUE(Arrived(LoadAtlas("icons"))->Find("star"));

	// One short name, two folders.
	EXPECT_EQ(Arrived(LoadAsync(TemplateReference("widgets/button")))->name, "button");
	EXPECT_TRUE(Arrived(LoadAsync(AnimationControllerReference("widgets/button"))).table);

	// Data assets are found in the installed DataStore and not among the files, which is why Taxes
	// fails by name.
	DataStore store;
	auto record = std::make_unique<DataAsset>();
	record->name = "Prices";
	store.Add(std::move(record));
	store.Install();
	EXPECT_EQ(Arrived(LoadAsync(DataAssetReference("Prices")))->name, "Prices");
	EXPECT_EQ(ErrorOf(LoadAsync(DataAssetReference("Taxes"))), "Error loading Taxes");
}

TEST_P(LoaderTest, LoadsASoundClip)
{
	// A quarter of a second: 2000 samples of one byte, at 8000 a second.
	constexpr char kHeader[] = "RIFF\xF4\7\0\0WAVEfmt \20\0\0\0\1\0\1\0\x40\x1F\0\0\x40\x1F\0\0\1\0\10\0data\xD0\7\0\0";
	// The length is passed because the header contains zeros that would otherwise end the string.
	// One is subtracted for the terminating zero that sizeof counts.
	assets.Write("sounds/hush.wav", std::string(kHeader, sizeof kHeader - 1) + std::string(2000, '\x80'));
	assets.Install(GetParam());
	EXPECT_FLOAT_EQ(Arrived(LoadAsync(AudioClipReference("sounds/hush.wav")))->length, 0.25f);
}

// No frame is stepped here, so even the delayed store has to finish within the call, callback
// included.
TEST_P(LoaderTest, EmptyAddressesSucceedAtOnceWithNothing)
{
	EXPECT_TRUE(LoadAsync(SpriteReference()).Succeeded());
	EXPECT_TRUE(LoadAtlas("").Succeeded());
	EXPECT_TRUE(LoadByLabelAsync<Sprite>("").Succeeded());
	bool told = false;
	InstantiateAsync({}, nullptr, [&](InstanceHandle handle) { told = handle.Succeeded() && !handle.Result(); });
	EXPECT_TRUE(told);
}

TEST_P(LoaderTest, FailuresSayWhatWasAskedFor)
{
	const LogCapture log;
	// An unknown address fails in different places: the delayed store reports it through the
	// handle, the packaged one throws from the call itself.
	if (Delayed())
		EXPECT_EQ(ErrorOf(LoadAsync(SpriteReference("../etc"))), "No asset with the address ../etc was found");
	else
		EXPECT_THROW(LoadAsync(SpriteReference("../etc")), AssetError);

	EXPECT_EQ(ErrorOf(LoadAtlas("maps")), "No atlas with the name maps was found");
	// If the atlas is missing, the error names the atlas; if just the sprite is missing, it names
	// the whole address.
	EXPECT_EQ(ErrorOf(LoadAsync(SpriteReference("maps[x]"))), "No atlas with the name maps was found");
	EXPECT_EQ(ErrorOf(LoadAsync(SpriteReference("icons[moon]"))), "Error loading atlased sprite icons[moon]");
	EXPECT_THAT(ErrorOf(LoadAsync(SpriteReference("art/torn.png"))), testing::MatchesRegex("Error loading .*art/torn.png"));
	// The template file is found, but its unknown component keeps it from being instantiated and
	// is logged once.
	EXPECT_EQ(ErrorOf(InstantiateAsync(TemplateReference("broken"), nullptr)), "Error instantiating templates/broken.json");
	EXPECT_EQ(log.Count("Nonsense"), 1);

	const auto scene = LoadSceneAsync("Nowhere", LoadMode::Additive);
	EXPECT_EQ(ErrorOf(scene), "Error loading Nowhere");
	EXPECT_THROW(scene.GetTask().Result(), AssetError);
}

TEST_P(LoaderTest, ALabelGivesItsAssetsOfTheTypeAskedFor)
{
	int heard = 0;
	// The folder also holds a text and a torn picture, yet just the two drawings come back, and
	// the callback runs once for either of them.
	const auto sprites = Arrived(LoadByLabelAsync<Sprite>("art", [&](const Sprite&) { ++heard; }));
	ASSERT_EQ(sprites.size(), 2u);
	EXPECT_TRUE(sprites[1].Address().ends_with("second.svg"));
	EXPECT_EQ(heard, 2);
	// A label has to match as a whole. One that fits nothing succeeds with an empty list.
	EXPECT_TRUE(Arrived(LoadByLabelAsync<Sprite>("ar")).empty());
}

TEST_P(LoaderTest, AManifestFileAddsToWhatTheFolderHolds)
{
	// Addresses from this file stand beside those derived from the folder, so the same scene
	// answers to both Store and Shop. A loaded text is still named after its file, not after its
	// address.
	assets.Write("assetManifest.json", R"({
		"assets": {"3f2a": {"path": "art/notes.txt", "labels": ["loose"]}, "Store": {"path": "scenes/Shop.json"}},
		"atlases": {"old": {"path": "atlases/icons.json"}}})");
	assets.Install(GetParam());
	EXPECT_EQ(Arrived(LoadAsync(TextAssetReference("3f2a")))->name, "notes");
	EXPECT_EQ(Arrived(LoadByLabelAsync<TextAssetPtr>("loose")).size(), 1u);
	EXPECT_TRUE(Arrived(LoadAsync(SpriteReference("old[star]"))));
	EXPECT_TRUE(SceneExists("Store") && SceneExists("Shop"));
	EXPECT_FALSE(SceneExists("crate"));
}

TEST_P(LoaderTest, ScenesAndInstancesComeAndGo)
{
	const Ref<Scene> shop = Arrived(LoadSceneAsync("Shop", LoadMode::Additive));
	SceneObject* shelf = shop->FindObject("shelf");
	EXPECT_TRUE(IsSceneBuiltIn("Shop"));
	EXPECT_FALSE(IsSceneBuiltIn("crate"));

	Ref<SceneObject> told;
	auto kept = InstantiateAsync(TemplateReference("crate"), shelf, [&](InstanceHandle handle) { told = handle.Result(); });
	EXPECT_EQ(!told, Delayed());
	// Released before the delayed store can deliver it, so no second crate may turn up under the
	// shelf. The frames that follow give a late one time to appear.
	auto cancelled = InstantiateAsync(TemplateReference("crate"), shelf);
	ReleaseInstance(cancelled);
	Step(5);
	EXPECT_THAT(shelf->Children(), ElementsAre(told.Get()));
	ReleaseInstance(kept);
	EXPECT_TRUE(told.WasDestroyed());

	std::vector several = {
		InstantiateAsync(TemplateReference("crate"), shelf), InstantiateAsync(TemplateReference("crate"), shelf)};
	ReleaseAllInstances(several);
	Step(5);
	EXPECT_TRUE(shelf->Children().empty());

	// The parent goes while the crate may still be loading. The crate must not end up elsewhere in
	// the scenes.
	InstantiateAsync(TemplateReference("crate"), shelf);
	shelf->Destroy();
	Step(5);
	EXPECT_FALSE(Scenes::FindObject("crate"));

	Arrived(UnloadSceneAsync(shop));
	EXPECT_TRUE(shop.WasDestroyed());
}

TEST_P(LoaderTest, AssetsAreGivenBack)
{
	auto handle = LoadAsync(kSecond);
	Step(5);
	auto picture = Watch(kSecond);
	EXPECT_FALSE(picture.expired());
	// This was the last owner, so the picture ends at once, without a frame in between.
	Release(handle);
	EXPECT_TRUE(picture.expired());

	// Nobody keeps this handle. The picture lasts for the callback and is then given back by
	// itself.
	LoadAsync(kSecond).WhenDone([&](auto) { picture = Watch(kSecond); });
	Step(5);
	EXPECT_TRUE(picture.expired());

	Image& image = NewImage();
	// Here the image is the owner, and unloading its scene gives the picture back.
	LoadSpriteFromSpriteReference(kSecond, &image);
	Step(5);
	picture = Watch(kSecond);
	EXPECT_FALSE(picture.expired());
	Scenes::Unload(*image.Object().GetScene());
	Step(2);
	EXPECT_TRUE(picture.expired());
}

TEST_P(LoaderTest, OnlyTheLastSpriteAskedForIsShown)
{
	Image& image = NewImage();
	// The first sprite takes ten frames and arrives after the second. It must be dropped and given
	// back, not replace the newer one.
	LoadSpriteFromSpriteReference(kFirst, &image);
	LoadSpriteFromSpriteReference(kSecond, &image);
	Step(20);
	EXPECT_TRUE(image.sprite.Address().ends_with("second.svg"));
	EXPECT_EQ(image.color.a, 1);
	EXPECT_TRUE(Watch(kFirst).expired());

	// A failed load leaves the shown sprite alone. The awaited variant also carries the failure in
	// its task.
	LoadSpriteFromSpriteReference(SpriteReference("art/missing.svg"), &image);
	const Task<> awaited = LoadSpriteFromSpriteReferenceAsync(SpriteReference("art/missing.svg"), &image);
	Step(5);
	EXPECT_TRUE(awaited.Failure());
	EXPECT_TRUE(image.sprite.Address().ends_with("second.svg"));
}

TEST_F(AssetTest, AnEmptyImageThatHadToWaitFadesInRealTime)
{
	Image& image = NewImage();
	// With game time standing still, the fade can advance by real time alone. Alpha is 0 from the
	// request on, about 0.5 after five frames and 1 after nine.
	Clock::SetTimeScale(0);
	LoadSpriteFromSpriteReference(kSecond, &image);
	EXPECT_EQ(image.color.a, 0);
	Step(5);
	EXPECT_NEAR(image.color.a, 0.5, 0.01);
	Step(4);
	EXPECT_EQ(image.color.a, 1);
}

TEST_F(AssetTest, OtherImagesDoNotFade)
{
	// Each image has one reason not to fade: it already shows a sprite, the call forces it, it is
	// inactive, or it was created outside the interface. Three frames are too few for a fade to
	// finish, so full alpha proves that there was none.
	const Scene& scene = LoadInterface(R"({"name": "filled", "Image": {"sprite": "pictures/icon.svg"}},
		{"name": "forced", "Image": {}}, {"name": "hidden", "active": false, "Image": {}})");
	SceneObject::Create("inTheWorld").AddComponent<Image>();
	const auto images = scene.FindAll<Image>(Search::IncludeInactive);
	ASSERT_EQ(images.size(), 4u);
	for (Image* image : images)
		LoadSpriteFromSpriteReference(kSecond, image, image->Object().name == "forced");
	Step(3);
	for (const Image* image : images)
		EXPECT_TRUE(image->color.a == 1 && image->sprite.Address().ends_with("second.svg")) << image->Object().name;
}

TEST_F(AssetTest, AnImageMayBeDestroyedWhileItWaitsOrFades)
{
	// One frame for the wait, four for the fade. Either way the task succeeds and the picture is
	// given back.
	for (const int frames : {1, 4}) {
		Image& image = NewImage();
		const Task<> load = LoadSpriteFromSpriteReferenceAsync(kSecond, &image);
		Step(frames);
		image.Object().Destroy();
		Step(10);
		EXPECT_TRUE(load.Succeeded());
		EXPECT_TRUE(Watch(kSecond).expired());
	}
}

TEST_P(LoaderTest, ASceneIsHiddenUntilItsAtlasHasCome)
{
	using Binding = AtlasLateBinding;
	std::string heard;
	Messaging<Binding::AtlasLoadingStarted>::Register({Binding::Instance(), [&](Scene& scene) { heard += "+" + scene.name; }});
	Messaging<Binding::AtlasLoadingComplete>::Register({Binding::Instance(), [&](Scene& scene) { heard += "-" + scene.name; }});

	const Scene& shop = Scenes::Load("Shop");
	EXPECT_EQ(shop.FindObject("shelf")->IsActive(), !Delayed());
	// An atlas that is still loading cannot be released. The packaged store has icons by now, so
	// an atlas that does not exist stands in for the refusal.
	EXPECT_FALSE(Binding::Instance()->TryReleaseAtlas(Delayed() ? "icons" : "maps"));
	// Showing the scene again has to cope with a hidden object that is gone.
	shop.FindObject("mouse")->Destroy();
	Step(5);
	EXPECT_TRUE(Find<Image>("shelf").sprite.GetPicture());
	EXPECT_FALSE(shop.FindObject("cellar")->IsActive());
	EXPECT_EQ(heard, Delayed() ? "+Shop-Shop" : "");
	EXPECT_TRUE(Binding::Instance()->TryReleaseAtlas("icons"));

	// Makes both stores wait. The shelf is still hidden after 30 frames, and the scene is unloaded
	// during the wait, yet its start must still be paired with a completion.
	Binding::Instance()->FakeAtlasLoadingForSeconds(1);
	Scenes::Load("Shop");
	Step(30);
	EXPECT_FALSE(Scenes::FindObject("shelf")->IsActive());
	Scenes::Unload(Scenes::Active());
	Step(40);
	EXPECT_TRUE(heard.ends_with("+Shop-Shop"));
}

TEST_P(LoaderTest, AtlasRequestsShareALoadAndAFailedOneIsTriedAgain)
{
	AtlasLateBinding::Instance();
	std::vector<AtlasPtr> answers;
	const auto ask = [&](const std::string& name) {
		SpriteAtlas::onRequested(name, [&](AtlasPtr atlas) { answers.push_back(atlas); });
	};
	ask("icons");
	ask("icons");
	Step(5);
	ASSERT_EQ(answers.size(), 2u);
	EXPECT_EQ(answers[0], answers[1]);

	// A failure is logged once and answers nobody. After the file is added a new request succeeds,
	// which makes three answers: two for icons and one for maps.
	const LogCapture log;
	ask("maps");
	Step(5);
	EXPECT_EQ(log.Count("ALB: Couldn't load atlas: maps"), 1);
	assets.Write("atlases/maps.json", "{}");
	assets.Install(GetParam());
	ask("maps");
	Step(5);
	EXPECT_EQ(answers.size(), 3u);
}

} // namespace
