/*
 * Checks the order in which components are created, enabled, started, updated and ended, and how
 * objects, references, scenes and poses behave as this happens. Probe writes its hooks into one
 * trace shared by the whole file, which tests take and compare piece by piece. Vandal instead
 * changes the scenes at random from within its hooks and checks its own order by a small state
 * machine. Many expected traces depend on MakeProbe emptying the trace, even when it is called
 * inside a hook.
 */
#include "engine/scene/scene_loop.h"
#include "engine/scene/templates.h"
#include "support/near.h"
#include "support/support.h"

#include <map>
#include <random>

namespace {

std::string trace;

// Leaves the trace empty, so the next comparison sees only what happened since this one.
std::string TakeTrace()
{
	return std::exchange(trace, {});
}

// Notes each hook as "name.hook", and then does what a test has set for it.
struct Probe : Component {
	// The note is written before the action runs, so hooks set off by the action follow it in the
	// trace. Nothing of the probe is read after the action, which may have destroyed it.
	void Note(const std::string& hook)
	{
		trace += (trace.empty() ? "" : " ") + Object().name + "." + hook;
		if (actions.contains(hook))
			actions[hook]();
	}

	void OnCreate() override { Note("create"); }
	void OnEnable() override { Note("enable"); }
	void OnStart() override { Note("start"); }
	void OnUpdate() override { Note("update"); }
	void OnLateUpdate() override { Note("late"); }
	void OnDisable() override { Note("disable"); }
	void OnDestroy() override { Note("destroy"); }
	void OnApplicationFocus(bool focused) override { Note(focused ? "focus" : "blur"); }
	void OnApplicationQuit() override { Note("quit"); }

	void Hear(int number) { Note(std::to_string(number)); }

	// May resume after the component was destroyed. The running coroutine keeps its memory, so the
	// name can still be read and Exists() tells the difference.
	Task<std::string> ReportAfter(TimeSpan wait)
	{
		co_await Delay(wait);
		co_return Object().name + (Exists() ? " exists" : " is gone");
	}

	std::map<std::string, std::function<void()>> actions;
};

REGISTER_KINDS(Probe);

// Adding the component to an active object runs create and enable at once. Emptying the trace
// afterwards lets tests begin with start, but it also drops whatever was noted before.
Probe& MakeProbe(std::string name, SceneObject* parent = nullptr)
{
	Probe& probe = SceneObject::Create(std::move(name), parent).AddComponent<Probe>();
	trace.clear();
	return probe;
}

// Changes the scenes at random from inside every hook, and checks that its own hooks still come in order.
struct Vandal : Component {
	void OnCreate() override { Pass(Phase::New, Phase::Idle), ++living; }
	void OnEnable() override { Pass(Phase::Idle, Phase::Running); }
	void OnUpdate() override { Pass(Phase::Running, Phase::Running); }
	void OnDisable() override { Pass(Phase::Running, Phase::Idle); }
	void OnDestroy() override { Pass(Phase::Idle, Phase::Ended), --living; }

	enum class Phase { New, Idle, Running, Ended };

	// Allows New to Idle, then Idle to Running and back as often as needed, and from Idle to
	// Ended. The new phase is stored before the deed, since the deed may call further hooks of
	// this same component.
	void Pass(Phase from, Phase to)
	{
		EXPECT_EQ(std::exchange(phase, to), from);
		try {
			// The shared budget bounds the chain: deeds can create more vandals, whose hooks would
			// otherwise meddle without end.
			if (deedsLeft > 0 && dice() % 2 == 0)
				--deedsLeft, Meddle(Anyone());
		} catch (const std::logic_error&) {
			// A ring of parents, or a child for an object that is ending, is refused.
		}
	}

	void Meddle(Vandal& victim)
	{
		SceneObject& object = victim.Object();
		// Just one of these is called. The victim may be this very component, and the deed may end
		// the object whose hook is still running.
		const std::function<void()> deeds[] = {[&] { victim.Destroy(); }, [&] { victim.SetEnabled(!victim.IsEnabled()); },
			[&] { object.Destroy(); }, [&] { object.DestroyChildren(); }, [&] { object.SetActive(!object.IsActive()); },
			[&] { object.SetParent(&Anyone().Object()); }, [&] { object.KeepAcrossScenes(); },
			[&] { object.AddComponent<Vandal>(); }, [&] { Instantiate(object, &Object()); },
			[] { Scenes::LoadText("Town", kTown, LoadMode(dice() % 2)); }};
		deeds[dice() % std::size(deeds)]();
	}

	Vandal& Anyone()
	{
		const auto all = Scenes::FindAll<Vandal>(Search::IncludeInactive);
		// An empty list is tested first, which also keeps the remainder below from dividing by
		// zero.
		return all.empty() || dice() % 3 == 0 ? *this : *all[dice() % all.size()];
	}

	// Six vandals on five objects. "Vandal#2" gives one object a second component of the same
	// kind, because the same key may not be written twice.
	static constexpr std::string_view kTown = R"({"objects": [{"Vandal": {}},
		{"Vandal": {}, "children": [{"Vandal": {}, "Vandal#2": {}}, {"Vandal": {}, "children": [{"Vandal": {}}]}]}]})";
	static inline std::mt19937 dice;
	static inline int deedsLeft = 0;
	static inline int living = 0;
	Phase phase = Phase::New;
};

REGISTER_KINDS(Vandal);

} // namespace

TEST(LifeCycle, RunsHooksInOrderAndOnlyWhileActive)
{
	trace.clear();
	// The whole tree is created before any of it is enabled. "hidden" gets no hook while its
	// object is inactive, whereas "off" is created, because only its component is disabled.
	SceneObject& a = Templates::InstantiateText(R"({"name": "a", "Probe": {}, "children": [
		{"name": "hidden", "active": false, "Probe": {}}, {"name": "b", "Probe": {}},
		{"name": "off", "Probe": {"enabled": false}}]})");
	EXPECT_EQ(TakeTrace(), "a.create b.create off.create a.enable b.enable");

	a.FindDescendant("hidden")->SetActive(true);
	EXPECT_EQ(TakeTrace(), "hidden.create hidden.enable");
	SceneLoop::Step();
	// Order follows enabling, not the place in the tree: "hidden" stands before "b" but was
	// enabled after it.
	EXPECT_EQ(TakeTrace(), "a.start b.start hidden.start a.update b.update hidden.update a.late b.late hidden.late");

	a.FindDescendant("hidden")->Destroy();
	a.SetActive(false);
	// Repeating the call must not disable anything twice. The step and the loss of focus that
	// follow must reach nothing inactive.
	a.SetActive(false);
	SceneLoop::Step();
	SceneLoop::NotifyFocus(false);
	EXPECT_EQ(TakeTrace(), "hidden.disable hidden.destroy a.disable b.disable");

	a.SetActive(true);
	SceneLoop::Step();
	// Enabled again, the probes go straight to update, as start comes once in a life.
	EXPECT_EQ(TakeTrace(), "a.enable b.enable a.update b.update a.late b.late");
	SceneLoop::Quit();
	// Every probe hears of the quit before the first is disabled. "off" hears it too, but has no
	// disable, as it was not enabled.
	EXPECT_EQ(TakeTrace(), "a.quit b.quit off.quit a.disable b.disable a.destroy b.destroy off.destroy");
}

TEST(LifeCycle, WhatIsMadeDuringAnUpdateStartsBeforeItIsDrawn)
{
	// MakeProbe empties the trace in the middle of the update, so the earlier notes of "a" are
	// missing below. The new probe gets start and late in this frame, but no update.
	MakeProbe("a").actions["update"] = [] { MakeProbe("new"); };
	SceneLoop::Step(FrameLoop::kUsualFrame, {}, [] { trace += " draw"; });
	EXPECT_EQ(TakeTrace(), "new.start a.late new.late draw");
}

TEST(LifeCycle, WhatInputStartsWaitsAWholeFrameForTheNext)
{
	// Runs in the input part of the frame. The panel is started and updated in that same frame,
	// yet NextFrame must not resume until the following step, before its update.
	const auto openPanel = []() -> Task<> {
		MakeProbe("panel");
		co_await NextFrame();
		trace += " resumed";
	};
	SceneLoop::Step(FrameLoop::kUsualFrame, openPanel);
	EXPECT_EQ(TakeTrace(), "panel.start panel.update panel.late");
	SceneLoop::Step();
	EXPECT_EQ(TakeTrace(), " resumed panel.update panel.late");
}

TEST(LifeCycle, AHookThatThrowsIsLoggedAndTheFrameGoesOn)
{
	const LogCapture log;
	MakeProbe("a").actions["update"] = [] { throw std::runtime_error("broken"); };
	MakeProbe("b");
	SceneLoop::Step();
	// The probe that threw still gets its late update, and "b" is not skipped.
	EXPECT_EQ(TakeTrace(), "a.start b.start a.update b.update a.late b.late");
	EXPECT_EQ(log.Count("broken"), 1);
}

TEST(LifeCycle, AComponentMayDestroyItselfWhileItIsCreated)
{
	SceneObject& object = MakeProbe("a").Object();
	// The function sets the action before create runs. The component ends without having been
	// enabled, so there is no disable either, and the reference already reads null when
	// AddComponent returns.
	const Ref<Probe> second =
		object.AddComponent<Probe>([](Probe& probe) { probe.actions["create"] = [&] { probe.Destroy(); }; });
	EXPECT_EQ(TakeTrace(), "a.create a.destroy");
	EXPECT_FALSE(second);
	EXPECT_EQ(object.Components().size(), 1u);
}

TEST(LifeCycle, HooksMayDestroyTheirSurroundingsAndEachStillEndsOnce)
{
	for (const char* hook : {"update", "disable", "destroy"}) {
		Probe& parent = MakeProbe("parent");
		Probe& child = MakeProbe("child", &parent.Object());
		MakeProbe("sibling", &parent.Object());
		const Ref<SceneObject> object = child.Object();
		// Ends the parent, the sibling and the child itself while a hook of the child is still
		// running.
		child.actions[hook] = [] { Scenes::Unload(Scenes::Active()); };
		SceneLoop::Step();
		// The first step sets off only the "update" action. For "disable" and "destroy" the child
		// is still there and has to be destroyed here to reach the hook.
		if (object)
			object->Destroy();
		SceneLoop::Step();

		for (const std::string end : {"parent.destroy", "child.disable", "child.destroy", "sibling.destroy"}) {
			EXPECT_NE(trace.find(end), trace.npos) << hook << ": " << trace;
			// First and last occurrence are the same, so the hook ran exactly once.
			EXPECT_EQ(trace.find(end), trace.rfind(end)) << hook << ": " << trace;
		}
		EXPECT_TRUE(Scenes::AllRoots().empty());
	}
}

TEST(LifeCycle, HooksKeepTheirOrderWhateverOtherHooksDo)
{
	// The seed fixes the throws of the dice, so the number in a failure's trace repeats that
	// round. The loop stops at the first seed that fails.
	for (int seed = 0; seed < 500 && !HasFailure(); ++seed) {
		SCOPED_TRACE(seed);
		Vandal::dice.seed(seed);
		Vandal::deedsLeft = 40;
		Scenes::LoadText("Town", Vandal::kTown);
		for (int frame = 0; frame < 3; ++frame)
			SceneLoop::Step();
		SceneLoop::Quit();
		// Created and destroyed vandals must balance, including those kept across scenes or added
		// by a deed.
		EXPECT_EQ(Vandal::living, 0);
	}
}

TEST(Ref, ReadsNullAtOnceWhileACoroutineKeepsTheMemory)
{
	Probe& parent = MakeProbe("parent");
	const Ref<Probe> child = MakeProbe("child", &parent.Object());
	const std::weak_ptr<KeptByTasks> memory = child->weak_from_this();
	const Task<std::string> report = child->ReportAfter(1s);

	parent.Object().DestroyChildren();
	EXPECT_TRUE(parent.Object().Children().empty());
	EXPECT_FALSE(child);
	EXPECT_TRUE(child.WasDestroyed());
	// A reference that was not set also reads null, but it must not claim that something was
	// destroyed.
	EXPECT_FALSE(Ref<Probe>().WasDestroyed());
	EXPECT_THROW(child->Hear(1), MissingEntity);

	parent.Object().Destroy();
	// The child is gone for the scene, yet its coroutine still waits and holds the memory. The
	// next step, one second long, ends the wait and releases it.
	SceneLoop::Step();
	EXPECT_FALSE(memory.expired());
	SceneLoop::Step(1s);
	EXPECT_EQ(report.Result(), "child is gone");
	EXPECT_TRUE(memory.expired());
	EXPECT_FALSE(child);
}

TEST(Component, ListensOnlyForAsLongAsItExists)
{
	Event<int> event;
	Probe& probe = MakeProbe("a");
	probe.Listen(event, &Probe::Hear);
	// A plain function is tied to the probe as well, so both listeners leave the event with it.
	probe.Listen(event, [] { trace += " plain"; });
	event(7);
	EXPECT_EQ(TakeTrace(), "a.7 plain");

	probe.Destroy();
	SceneLoop::Step();
	TakeTrace();
	event(8);
	EXPECT_EQ(TakeTrace(), "");
	EXPECT_TRUE(event.Empty());
}

TEST(SceneObject, SearchesDepthFirst)
{
	SceneObject& root = Templates::InstantiateText(R"({"name": "x", "children": [
		{"name": "a", "active": false, "Probe": {}, "children": [{"name": "x"}]}, {"name": "x", "Probe": {}}]})");
	// The root bears the name itself but is not its own descendant. The branch of "a" is searched
	// to its end first, so x/a/x comes before x/x although it lies deeper.
	SceneObject& inner = *root.FindDescendant("x");
	EXPECT_EQ(inner.Path(), "x/a/x");
	EXPECT_EQ(inner.FindAbove<Probe>()->Object().name, "a");
	// "a" holds the first probe but is inactive, so the plain search passes it over.
	EXPECT_EQ(root.FindBelow<Probe>()->Object().Path(), "x/x");
	EXPECT_EQ(root.FindBelow<Probe>(Search::IncludeInactive)->Object().name, "a");
	EXPECT_EQ(Scenes::FindAll<Probe>().size(), 1u);
	EXPECT_EQ(Scenes::FindAll<Probe>(Search::IncludeInactive).size(), 2u);

	root.Children()[1]->SetSiblingIndex(0);
	EXPECT_EQ(root.FindDescendant("x")->Path(), "x/x");
}

TEST(SceneObject, ChangesParentKeepingEitherPose)
{
	SceneObject& parent = Templates::InstantiateText(R"({"position": [10, 0, 0], "rotation": [0, 90, 0], "scale": 2})");
	SceneObject& child = MakeProbe("child").Object();
	child.localPosition = {0, 0, 1};

	child.SetParent(&parent);
	// A quarter turn about y carries z onto x, and the scale doubles it: (0, 0, 1) becomes (2, 0,
	// 0), plus the parent's 10 gives 12.
	EXPECT_TRUE(Near(child.WorldPosition(), {12, 0, 0}));
	child.SetParent(nullptr, Keep::WorldPose);
	EXPECT_TRUE(Near(child.localPosition, {12, 0, 0}));
	EXPECT_TRUE(Near(child.localRotation.Euler(), {0, 90, 0}));
	EXPECT_TRUE(Near(child.localScale, {2, 2, 2}));

	parent.SetActive(false);
	// Undoes the sum above: the child stays where it is in the world, and its local pose returns
	// to (0, 0, 1) with scale 1. The inactive parent disables it.
	child.SetParent(&parent, Keep::WorldPose);
	EXPECT_TRUE(Near(child.localPosition, {0, 0, 1}));
	EXPECT_TRUE(Near(child.localScale, {1, 1, 1}));
	EXPECT_EQ(TakeTrace(), "child.disable");
	EXPECT_THROW(parent.SetParent(&child), std::invalid_argument);
	parent.Destroy();
	EXPECT_THROW(SceneObject::Create("late", &parent), MissingEntity);
}

TEST(SceneObject, RectanglesFollowTheirAnchors)
{
	SceneObject& screen = Templates::InstantiateText(R"({"size": [200, 100], "pivot": 0, "children": [
		{"name": "bar", "anchor": "fillTop", "size": [0, 20], "margin": [10, 5, 30, 0]},
		{"name": "badge", "anchor": "bottomRight", "size": 16, "margin": 4}]})");
	SceneObject& bar = *screen.FindDescendant("bar");
	screen.SetSize({400, 300});
	// Margins run left, top, right, bottom. Across, the bar goes from 10 to 400 - 30 = 370; its
	// top is 300 - 5 = 295 and its bottom 20 lower. Corners start at the bottom left and go by way
	// of the top left.
	EXPECT_EQ(bar.WorldCorners(), (std::array<Vector3, 4>{{{10, 275}, {10, 295}, {370, 295}, {370, 275}}}));
	EXPECT_EQ(screen.FindDescendant("badge")->WorldCorners()[0], (Vector3{380, 4}));
	EXPECT_EQ(bar.OffsetMax(), (Vector2{-30, -5}));

	// Offsets count from the anchored edges: 400 - 100 is 300 wide, from 50 below the top up to
	// it, so the lower edge is at 250.
	bar.SetOffsets({0, -50}, {-100, 0});
	EXPECT_EQ(bar.Size(), (Vector2{300, 50}));
	EXPECT_EQ(bar.WorldCorners()[0], (Vector3{0, 250}));
}

TEST(Scenes, ASingleLoadEndsAllButWhatIsKept)
{
	std::string notices;
	Scenes::onLoaded.Add([&](Scene& scene) { notices += "+" + scene.name; });
	Scenes::onUnloaded.Add([&](Scene& scene) { notices += "-" + scene.name; });
	const Ref<Scene> first =
		Scenes::LoadText("A", R"({"objects": [{"name": "a", "Probe": {}, "children": [{"name": "kept"}]}]})");
	Scenes::LoadText("B", R"({"objects": [{"name": "b"}]})", LoadMode::Additive);
	// An additive load leaves "A" active, so new objects still go there.
	EXPECT_EQ(SceneObject::Create("loose").GetScene(), first);
	Scenes::FindObject("kept")->KeepAcrossScenes();
	TakeTrace();

	// The mistake must be found before anything is created or ended: both scenes stay, and no hook
	// of the bad file's Probe appears in the trace below.
	EXPECT_THROW(Scenes::LoadText("Bad", R"({"objects": [{"Probe": {}, "Unheard": {}}]})"), SceneError);
	EXPECT_EQ(Scenes::Loaded().size(), 2u);
	Scenes::LoadText("C", R"({"objects": [{"name": "c", "Probe": {}}]})");
	EXPECT_EQ(TakeTrace(), "a.disable a.destroy c.create c.enable");
	EXPECT_EQ(notices, "+A+B-A-B+C");
	EXPECT_FALSE(first);
	EXPECT_FALSE(Scenes::FindObject("b"));
	EXPECT_EQ(Scenes::FindObject("kept")->GetScene(), &Scenes::Persistent());
}
