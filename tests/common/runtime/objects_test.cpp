#include "common/runtime/component_singleton.h"
#include "common/runtime/layout_rect_extensions.h"
#include "common/runtime/message_listener.h"
#include "common/runtime/scene_object_extensions.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_loop.h"
#include "support/near.h"
#include "support/support.h"

namespace {

struct Chimed : Message<char> {};

struct Weather : ComponentSingleton<Weather> {};

class Listening : public testing::Test {
protected:
	static void Send(char sound) { Messaging<Chimed>::Send(sound); }

	SceneObject& object = SceneObject::Create("ear");
	std::string heard;
	Chimed::Callback hear = {this, [this](char sound) { heard += sound; }};
};

TEST_F(Listening, ADestroyedComponentIsNotCalledEvenInMidMessage)
{
	auto& component = object.AddComponent<CameraSwap>();
	Messaging<Chimed>::Register({&component, [&](char sound) { sound == 'b' ? object.Destroy() : void(); }});
	Messaging<Chimed>::Register({&component, [&](char sound) { heard += sound; }});
	Send('a');
	Send('b');
	SceneLoop::Step();
	Send('c');

	EXPECT_EQ(heard, "a");
	EXPECT_FALSE(Messaging<Chimed>::HasListeners());
}

TEST_F(Listening, APlainTargetThatLeavesInMidMessageIsNotCalledThoughItsObjectLives)
{
	Messaging<Chimed>::Register({this, [&](char) { Messaging<Chimed>::Unregister(hear); }});
	ListenWhileAlive<Chimed>(object, hear);
	Send('a');
	EXPECT_EQ(heard, "");
}

TEST_F(Listening, WhileActiveFollowsTheHierarchy)
{
	SceneObject& child = SceneObject::Create("child", &object);
	object.SetActive(false);
	ListenWhileActive<Chimed>(child, hear);
	Send('a');
	object.SetActive(true);
	Send('b');
	object.SetActive(false);
	Send('c');
	object.SetActive(true);
	Send('d');
	child.Destroy();
	Send('e');
	ListenWhileActive<Chimed>(object, hear);
	Send('f');
	EXPECT_EQ(heard, "bdf");
}

TEST_F(Listening, WhileAliveEndsOnceWithTheObjectActiveOrNot)
{
	for (const bool active : {true, false}) {
		SceneObject& owner = SceneObject::Create("owner");
		owner.SetActive(active);
		ListenWhileAlive<Chimed>(owner, hear);
		MessageListener::ListenWhileAlive(owner, [&] { heard += '('; }, [&] { heard += ')'; });
		Send('a');
		owner.Destroy();
		Send('b');
		SceneLoop::Step();
	}
	EXPECT_EQ(heard, "(a)(a)");
}

TEST(ComponentSingleton, IsMadeOnceOutlivesScenesAndStaysAwayAfterQuitting)
{
	const Ref<Weather> weather = Weather::Instance();
	EXPECT_EQ(weather->Object().name, "Weather_Singleton_DDOL");
	SceneObject& other = SceneObject::Create("other");
	EXPECT_FALSE(other.AddComponent<Weather>().Exists());
	EXPECT_TRUE(other.Exists());

	Scenes::LoadText("Next", R"({"objects": []})");
	EXPECT_EQ(Weather::Instance(), weather.Get());

	SceneLoop::Quit();
	EXPECT_EQ(Weather::Instance(), nullptr);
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
	EXPECT_EQ(ScenePath(*FindActiveChildThatContainsName(root, "Button")), "Main:Root/Panel/BackButton");
	EXPECT_EQ(ScenePath(*FindActiveChildThatContainsName(root, "Button", false)), "Main:Root/OkButton");
	const auto isButton = [](const SceneObject& object) { return object.name.ends_with("Button"); };
	EXPECT_EQ(ScenePath(*FindRecursive(root, isButton)), "Main:Root/Hidden/OkButton");
	EXPECT_EQ(FindRecursive(*FindChildWithName(root, "OkButton"), isButton), nullptr);

	std::string visited;
	SetLayerRecursively(root, 3);
	SetLayerRecursively(*FindChildWithName(root, "Panel"), 4);
	ForEachChildInLayer(root, 3, [&](SceneObject& object) { visited += object.name + " "; });
	EXPECT_EQ(visited, "Root Hidden OkButton OkButton ");
}

TEST(LayoutRectExtensions, PlaceTheRectangleInItsParent)
{
	using namespace LayoutRectExtensions;
	SceneObject& parent = SceneObject::Create("parent");
	parent.SetSize({200, 100});
	SceneObject& child = SceneObject::Create("child", &parent);

	StretchToFill(child);
	SetLeft(child, 1);
	SetRight(child, 2);
	SetTop(child, 3);
	SetBottom(child, 4);
	EXPECT_TRUE(Near(GetWorldBounds(child).Min(), {-99, -46, 0}));
	EXPECT_TRUE(Near(GetWorldBounds(child).Max(), {98, 47, 0}));
	SetOffset(child, 0, 10, 20, 0);
	EXPECT_TRUE(Near(NormalisedToWorldPoint(child, {1, 0.5f}), {110, 10, 0}));

	SetAnchor(child, AnchorPresets::HorStretchTop, 5, -10);
	SetPivot(child, PivotPresets::TopLeft);
	SetPivot(child, static_cast<PivotPresets>(9));
	EXPECT_TRUE(Near(NormalisedToWorldPoint(child, {0, 1}), {-95, 40, 0}));
	EXPECT_TRUE(Near(child.Size(), {210, 20}));
}

} // namespace
