#pragma once

#include "engine/app/application.h"
#include "engine/input/input.h"

class SceneObject;

// A step that cannot be read or done.
struct ScriptError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Uses the application as a player would. Every action runs the frames that it needs.
class ScriptedPlayer {
public:
	explicit ScriptedPlayer(Application& application) : application(application) {}

	// The first active object of that name. "Shop/close" is a "close" anywhere below a "Shop". Throws ScriptError.
	static SceneObject& Find(std::string_view path);

	// The middle of an object of the interface or the world, in pixels from the window's bottom left corner.
	static Vector2 PositionOf(const SceneObject& object);

	void MoveTo(Vector2 point);
	void Press(PointerButton button = PointerButton::Left);
	void Release(PointerButton button = PointerButton::Left);
	void Click(Vector2 point, PointerButton button = PointerButton::Left);
	void Drag(Vector2 from, Vector2 to);
	void TurnWheel(float notches);
	void Type(std::string text);

	// Presses the keys in order, and lets them go.
	void PressKeys(const std::vector<Key>& keys);
	void Wait(TimeSpan time);

	// The texts on the object, once no request or worker is at work and they have stood still for a while. Throws ScriptError if
	// they never do.
	std::string Read(std::string_view path);

	// Runs frames until the condition holds; false when the time ran out or the application quit.
	bool Await(const std::function<bool()>& condition, TimeSpan limit);

	// The same, and meanwhile clicks the first of these places that can be pressed.
	bool AwaitClicking(const std::function<bool()>& condition, const std::vector<std::string>& places, TimeSpan limit);

	// A step that the game adds to the language of scripts.
	void AddStep(std::string name, std::function<void()> step) { addedSteps[std::move(name)] = std::move(step); }

	// One step a line; docs/drawing.md lists them. All lines are read before the first is done. Throws a ScriptError
	// that names the line.
	void Run(std::string_view script, std::string_view source = "script");

	// Does each line of an open file, such as a pipe, as it comes. Headless, time stands still meanwhile, unless it is real.
	void Follow(int descriptor, std::string_view source);

private:
	using Action = std::function<void()>;

	Action ReadLine(const std::string& line);

	Application& application;
	std::map<std::string, Action> addedSteps;
};
