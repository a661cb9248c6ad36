/*
 * Checks messages sent to components, components that exist once per program, and the search
 * helpers for scene objects. The tests build objects in code or load them from JSON text, and move
 * SceneLoop by hand where a destruction or a coroutine needs a frame to pass.
 */
#include "common/basics/messaging.h"
#include "common/runtime/component_singleton.h"
#include "common/runtime/scene_object_extensions.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_loop.h"
#include "support/near.h"
#include "support/support.h"

namespace {

struct Chimed : Message<char> {};

struct Ear : Component {};

struct Weather : ComponentSingleton<Weather> {};

TEST(Messaging, ADestroyedComponentIsNotCalledEvenInMidMessage)
{
	SceneObject& object = SceneObject::Create("ear");
	auto& component = object.AddComponent<Ear>();
	std::string heard;
	// This listener comes first, so on 'b' it destroys the object while the second listener is
	// still waiting for the same message. Were the second one called all the same, heard would end
	// as "ab".
	Messaging<Chimed>::Register({&component, [&](char sound) { sound == 'b' ? object.Destroy() : void(); }});
	Messaging<Chimed>::Register({&component, [&](char sound) { heard += sound; }});
	Messaging<Chimed>::Send('a');
	Messaging<Chimed>::Send('b');
	SceneLoop::Step();
	Messaging<Chimed>::Send('c');

	EXPECT_EQ(heard, "a");
	EXPECT_FALSE(Messaging<Chimed>::HasListeners());
}

TEST(ComponentSingleton, IsMadeOnceOutlivesScenesAndStaysAwayAfterQuitting)
{
	const Ref<Weather> weather = Weather::Instance();
	EXPECT_EQ(weather->Object().name, "Weather_Singleton_DDOL");
	SceneObject& other = SceneObject::Create("other");
	// A second Weather is refused through an empty reference, and the object that asked for it
	// stays alive.
	EXPECT_FALSE(other.AddComponent<Weather>().Exists());
	EXPECT_TRUE(other.Exists());

	Scenes::LoadText("Next", R"({"objects": []})");
	EXPECT_EQ(Weather::Instance(), weather.Get());

	SceneLoop::Quit();
	EXPECT_EQ(Weather::Instance(), nullptr);
	// After quitting, the runner must not even call the function, since its body would fail the
	// test.
	RoutineRunner::Run([] { return ADD_FAILURE(), Task<>(); });
}

TEST(ComponentSingleton, OneFromASceneEndsWithIt)
{
	const Ref<Weather> placed = SceneObject::Create("sky").AddComponent<Weather>();
	EXPECT_EQ(Weather::Instance(), placed.Get());
	Scenes::LoadText("Next", R"({"objects": []})");
	EXPECT_TRUE(IsEngineObjectDestroyed(placed));
	EXPECT_EQ(Weather::Instance()->Object().GetScene(), &Scenes::Persistent());
}

TEST(RoutineRunner, KeepsARoutinesCapturesAndLogsItsFailure)
{
	const LogCapture log;
	// The lambda is a temporary that owns text, and the coroutine reads text one frame later, so
	// the runner has to keep the lambda itself alive until the routine ends.
	RoutineRunner::Run([text = std::string(40, 'x')]() -> Task<> {
		co_await NextFrame();
		throw std::runtime_error(text);
	});
	EXPECT_EQ(RoutineRunner::Instance()->nActiveRoutines, 1);
	SceneLoop::Step();
	EXPECT_EQ(RoutineRunner::Instance()->nActiveRoutines, 0);
	EXPECT_EQ(log.Messages(LogSeverity::Exception), std::vector{std::string(40, 'x')});
}

TEST(SceneObjectExtensions, SearchDepthFirst)
{
	SceneObject& root = *Scenes::LoadText("Main", R"({"objects": [{"name": "Root", "children": [
		{"name": "Hidden", "active": false, "children": [{"name": "OkButton"}]},
		{"name": "Panel", "children": [{"name": "BackButton"}]},
		{"name": "OkButton"}]}]})")
							 .Roots()[0];

	EXPECT_EQ(ScenePath(*FindChildWithName(root, "OkButton")), "Main:Root/Hidden/OkButton");
	// Hidden is inactive, so its whole branch is passed over. With false the search stays among
	// the direct children and no longer reaches BackButton.
	EXPECT_EQ(ScenePath(*FindActiveChildThatContainsName(root, "Button")), "Main:Root/Panel/BackButton");
	EXPECT_EQ(ScenePath(*FindActiveChildThatContainsName(root, "Button", false)), "Main:Root/OkButton");
	const auto isButton = [](const SceneObject& object) { return object.name.ends_with("Button"); };
	EXPECT_EQ(ScenePath(*FindRecursive(root, isButton)), "Main:Root/Hidden/OkButton");
	// This OkButton has no children, and null shows that the starting object is not tested itself.
	EXPECT_EQ(FindRecursive(*FindChildWithName(root, "OkButton"), isButton), nullptr);

	std::string visited;
	SetLayerRecursively(root, 3);
	SetLayerRecursively(*FindChildWithName(root, "Panel"), 4);
	ForEachChildInLayer(root, 3, [&](SceneObject& object) { visited += object.name + " "; });
	EXPECT_EQ(visited, "Root Hidden OkButton OkButton ");
}

} // namespace
