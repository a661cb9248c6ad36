/*
 * Turns lines of text into player input for a running Application. ReadLine splits a line with
 * Words and makes a closure of it, whose words are checked at once but whose places are looked up
 * only when it runs, since earlier steps may create or move them. Run reads a whole script before
 * it acts, while Follow takes lines from a descriptor and does them one by one. The steps put
 * input into InputFeed and then run frames, so that the application answers before the next step.
 * Failures travel as ScriptError and gain their line number in NamingTheLine.
 */
#include "engine/app/script.h"

#include "engine/app/survey.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/net/web.h"
#include "engine/system/workers.h"
#include "engine/text/text.h"

#include <charconv>
#include <fmt/format.h>
#include <iomanip>
#include <poll.h>
#include <sstream>
#include <unistd.h>

namespace {

constexpr int kDragFrames = 8;
constexpr float kUsualAwaitSeconds = 30;

// Nobody clicks faster, and what a click does needs a moment to begin.
constexpr TimeSpan kTimeBetweenClicks = 500ms;

// In frames, since a busy machine shows few of them in a second.
constexpr int kFramesOfRest = 60;
constexpr TimeSpan kLongestUnrest = 60s;

// The whole word has to be a finite number: "12px" leaves letters over, and "inf" and "nan", which
// from_chars accepts, fail the last test.
std::optional<float> ParseNumber(std::string_view text)
{
	float number = 0;
	const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
	return error == std::errc() && end == text.end() && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

// A word of a script that stands for a point: "640,360" as in a screenshot, from its top left corner, an object, or what a text
// says.
Vector2 PointOf(std::string_view word)
{
	const size_t comma = word.find(',');
	// Without a comma, comma + 1 wraps round to 0 and both halves are the whole word, so "640"
	// parses twice. Only the test for npos below keeps it from being a point.
	const auto x = ParseNumber(word.substr(0, comma)), y = ParseNumber(word.substr(comma + 1));
	// Scripts count y from the top, the input from the bottom: in a window 720 high, "640,100"
	// becomes (640, 620).
	if (comma != word.npos && x && y)
		return {*x, Screen::Size().y - *y};
	// An object's name goes before a text with the same words. When neither exists,
	// ScriptedPlayer::Find throws the error that names the word.
	const Text* text = Survey::Find(word) ? nullptr : Survey::FindText(word);
	const SceneObject& object = text ? text->Object() : ScriptedPlayer::Find(word);
	const auto freePoint = Survey::PointToPress(object);
	// An object with no free point is still aimed at in its middle, so a click on it may land on
	// whatever covers it.
	return freePoint ? *freePoint : ScriptedPlayer::PositionOf(object);
}

// None for a place that nobody could press now.
std::optional<Vector2> PointToPress(std::string_view place)
{
	const SceneObject* object = Survey::Find(place);
	return object ? Survey::PointToPress(*object) : std::nullopt;
}

// An object that takes no presses is ready as soon as it is active; one that does must also have a
// point where a press would reach it.
bool IsReady(std::string_view place)
{
	const SceneObject* object = Survey::Find(place);
	return object && (!Survey::TakesPresses(*object) || Survey::PointToPress(*object));
}

// The words of one line. Double quotes hold a word with spaces together.
class Words {
public:
	explicit Words(const std::string& line) : stream(line) {}

	// Skips the blanks first, so a # begins a comment only where a word could begin; in "a#b" it
	// belongs to the word.
	bool AtEnd() { return (stream >> std::ws).eof() || stream.peek() == '#'; }
	bool AtQuote() { return !AtEnd() && stream.peek() == '"'; }
	// Only a digit counts, so ".5" or "-1" after an awaited place is not taken for its seconds and
	// ends in an error.
	bool AtNumber() { return !AtEnd() && std::isdigit(stream.peek()); }

	std::string Next(std::string_view meaning)
	{
		std::string word;
		if (AtEnd() || !(stream >> std::quoted(word)))
			throw ScriptError(fmt::format("{} is missing", meaning));
		return word;
	}

	float NextNumber()
	{
		const std::string word = Next("a number");
		if (const auto number = ParseNumber(word))
			return *number;
		throw ScriptError(word + " is not a number");
	}

	// Takes all that is left of the line, so no other argument can follow the places.
	std::vector<std::string> NextPlaces()
	{
		std::vector<std::string> places = {Next("a place")};
		while (!AtEnd())
			places.push_back(Next("a place"));
		return places;
	}

	std::vector<Key> NextKeys()
	{
		std::vector<Key> keys;
		// Keys that are held together form one word, joined by plus signs, and stay in the order
		// in which PressKeys presses them.
		std::istringstream names(Next("a key"));
		for (std::string name; std::getline(names, name, '+');) {
			const auto key = ParseEnum<Key>(name);
			if (!key)
				throw ScriptError("there is no key named " + name);
			keys.push_back(*key);
		}
		return keys;
	}

private:
	std::istringstream stream;
};

using Action = std::function<void()>;

Action ReadAwait(Words& words, ScriptedPlayer& player)
{
	// Has to be asked before Next, which strips the quotes that tell a text from an object's name.
	const bool isText = words.AtQuote();
	const std::string wanted = words.Next("a place or a text");
	const float seconds = words.AtNumber() ? words.NextNumber() : kUsualAwaitSeconds;
	std::vector<std::string> clicked;
	if (!words.AtEnd()) {
		if (const std::string word = words.Next({}); word != "clicking")
			throw ScriptError("the step is followed by " + word);
		clicked = words.NextPlaces();
	}
	// The words are copied, because the step may run long after its line has been read; the player
	// has to outlive it.
	return [=, &player] {
		const auto isThere = [&] { return isText ? Survey::ShowsText(wanted) : IsReady(wanted); };
		if (player.AwaitClicking(isThere, clicked, FromSeconds(seconds)))
			return;
		// Looks once more, to tell an object that is there but covered or disabled from one that
		// is missing.
		const std::string failure = isText ? fmt::format("no text says \"{}\"", wanted)
			: Survey::Find(wanted)         ? wanted + " cannot be pressed"
										   : "no active object is named " + wanted;
		throw ScriptError(fmt::format("{} after {} s", failure, seconds));
	};
}

// At once, for a reader at the other end of a pipe.
void Print(std::string_view text)
{
	fmt::print("{}\n", text);
	std::fflush(stdout);
}

// Arguments are read while the closure is made, so a missing word or a bad number is reported
// before the step runs. PointOf stays inside the closures, to find places as they are by then.
Action ReadAction(std::string_view verb, Words& words, ScriptedPlayer& player, Application& application)
{
	if (verb == "move")
		return [&player, place = words.Next("a place")] { player.MoveTo(PointOf(place)); };
	if (verb == "click" || verb == "right-click") {
		const PointerButton button = verb == "click" ? PointerButton::Left : PointerButton::Right;
		return [&player, button, places = words.NextPlaces()] {
			// Each place is looked up after the click before it has run its frames, so the second
			// may be something that the first has opened.
			for (const std::string& place : places)
				player.Click(PointOf(place), button);
		};
	}
	if (verb == "press")
		return [&player] { player.Press(); };
	if (verb == "release")
		return [&player] { player.Release(); };
	if (verb == "drag") {
		const std::string from = words.Next("a place");
		return [&player, from, to = words.Next("a second place")] { player.Drag(PointOf(from), PointOf(to)); };
	}
	if (verb == "wheel")
		return [&player, notches = words.NextNumber()] { player.TurnWheel(notches); };
	if (verb == "type")
		return [&player, text = words.Next("a text")] { player.Type(text); };
	if (verb == "key")
		return [&player, keys = words.NextKeys()] { player.PressKeys(keys); };
	if (verb == "wait")
		return [&player, seconds = words.NextNumber()] { player.Wait(FromSeconds(seconds)); };
	if (verb == "await")
		return ReadAwait(words, player);
	if (verb == "list")
		return [] { Print(Survey::List()); };
	if (verb == "read")
		return [&player, place = words.Next("a place")] { Print(player.Read(place)); };
	if (verb == "screenshot")
		return [&application, path = words.Next("a file name")] { application.Screenshot().SavePng(path); };
	if (verb == "quit")
		return [&application] { application.Quit(); };
	throw ScriptError(fmt::format("there is no step named {}", verb));
}

// None at the end of the file, or once the application has quit.
std::optional<std::string> NextLine(int descriptor, Application& application)
{
	constexpr int kMillisecondsBetweenLooks = 100;
	std::string line;
	pollfd input = {.fd = descriptor, .events = POLLIN};
	// In simulated time no frame runs while the next line is awaited. Otherwise the application
	// has to stay alive, so poll returns at once and a frame fills each gap.
	const bool standsStill = application.options.headless && !application.options.realTime;
	while (!application.ExitCode()) {
		char letter = 0;
		// The wait is cut into pieces of 100 ms so that the loop notices an exit code set
		// meanwhile. A failed poll counts as no input yet.
		if (poll(&input, 1, standsStill ? kMillisecondsBetweenLooks : 0) <= 0) {
			if (!standsStill)
				application.RunFrame();
			continue;
		}
		// One byte at a time, so that nothing behind the line break is taken from the descriptor
		// and lost between calls. At the end, a last line without a break still counts.
		if (TEMP_FAILURE_RETRY(read(descriptor, &letter, 1)) != 1)
			return line.empty() ? std::nullopt : std::optional(line);
		if (letter == '\n')
			return line;
		line += letter;
	}
	return std::nullopt;
}

// The index counts from zero: a failure at index 0 of "script" reads "script:1: ...". Only runtime
// errors are renamed; a std::logic_error passes through as it is.
void NamingTheLine(std::string_view source, size_t index, const Action& work)
{
	try {
		work();
	} catch (const std::runtime_error& error) {
		throw ScriptError(fmt::format("{}:{}: {}", source, index + 1, error.what()));
	}
}

} // namespace

ScriptedPlayer::Action ScriptedPlayer::ReadLine(const std::string& line)
{
	Words words(line);
	// An empty line or a comment still yields an action, since Run takes the number of actions for
	// the number of the line.
	if (words.AtEnd())
		return [] {};
	const std::string verb = words.Next("a step");
	const auto added = addedSteps.find(verb);
	// An added step takes precedence over a built-in one of the same name. It gets no words, so
	// anything behind its name is an error below.
	const Action action = added == addedSteps.end() ? ReadAction(verb, words, *this, application) : added->second;
	if (!words.AtEnd())
		throw ScriptError("the step is followed by " + words.Next({}));
	return action;
}

SceneObject& ScriptedPlayer::Find(std::string_view path)
{
	if (SceneObject* found = Survey::Find(path))
		return *found;
	throw ScriptError(fmt::format("no active object is named {}", path));
}

Vector2 ScriptedPlayer::PositionOf(const SceneObject& object)
{
	const Vector3 center = object.ToWorld(WithZ(object.LocalRect().Center()));
	// Below a Canvas, world coordinates are used as pixels of the window; anything else goes
	// through the main camera.
	if (object.FindAbove<Canvas>())
		return center.XY();
	if (!Camera::Main())
		throw ScriptError("no camera sees " + object.Path());
	return Camera::Main()->WorldToScreenPoint(center).XY();
}

void ScriptedPlayer::MoveTo(Vector2 point)
{
	InputFeed::MovePointer(point);
	application.RunFrame();
}

void ScriptedPlayer::Press(PointerButton button)
{
	InputFeed::Press(button);
	application.RunFrame();
}

void ScriptedPlayer::Release(PointerButton button)
{
	InputFeed::Release(button);
	application.RunFrame();
}

// Takes three frames, so that the pointer has arrived before the press, and press and release are
// never seen in the same frame.
void ScriptedPlayer::Click(Vector2 point, PointerButton button)
{
	MoveTo(point);
	Press(button);
	Release(button);
}

void ScriptedPlayer::Drag(Vector2 from, Vector2 to)
{
	MoveTo(from);
	Press();
	// Counts from 1 to 8, so the last move lands exactly on the goal before the release: from x =
	// 0 to x = 80 the stops are 10, 20 and so on up to 80.
	for (int frame = 1; frame <= kDragFrames; ++frame)
		MoveTo(Lerp(from, to, float(frame) / kDragFrames));
	Release();
}

void ScriptedPlayer::TurnWheel(float notches)
{
	InputFeed::TurnWheel({0, notches});
	application.RunFrame();
}

void ScriptedPlayer::Type(std::string text)
{
	InputFeed::Type(std::move(text));
	application.RunFrame();
}

// All keys are down together for one frame, which makes them a combination, and are let go before
// a second.
void ScriptedPlayer::PressKeys(const std::vector<Key>& keys)
{
	for (const Key key : keys)
		InputFeed::Press(key);
	application.RunFrame();
	for (const Key key : keys)
		InputFeed::Release(key);
	application.RunFrame();
}

void ScriptedPlayer::Wait(TimeSpan time)
{
	const TimeSpan end = Clock::RealTimeSpan() + time;
	while (Clock::RealTimeSpan() < end && !application.ExitCode())
		application.RunFrame();
}

std::string ScriptedPlayer::Read(std::string_view path)
{
	std::string text;
	int framesOfRest = 0;
	// Runs once between frames. A changed text, a web request or a busy worker sets the count back
	// to zero, so a text that stands from the start is returned after 60 frames. The object is
	// found anew each time, and Read throws at once if it has gone.
	const auto isAtRest = [&] {
		std::string now = Survey::TextOf(Find(path));
		const bool isAtWork = Web::IsBusy() || !Workers().IsIdle() || !FileWorker().IsIdle();
		framesOfRest = isAtWork || now != text ? 0 : framesOfRest + 1;
		text = std::move(now);
		return framesOfRest >= kFramesOfRest;
	};
	if (!Await(isAtRest, kLongestUnrest))
		throw ScriptError(fmt::format("{} does not come to rest: {}", path, text));
	return text;
}

bool ScriptedPlayer::Await(const std::function<bool()>& condition, TimeSpan limit)
{
	const TimeSpan end = Clock::RealTimeSpan() + limit;
	// The condition goes before the limit, so one that already holds costs no frame, and one that
	// the last frame fulfils still counts.
	while (!condition()) {
		if (Clock::RealTimeSpan() >= end || application.ExitCode())
			return false;
		application.RunFrame();
	}
	return true;
}

bool ScriptedPlayer::AwaitClicking(const std::function<bool()>& condition, const std::vector<std::string>& places, TimeSpan limit)
{
	// Clicks at most one place, the first in the list that can be pressed now, and lets its effect
	// begin before anyone looks again.
	const auto clickOne = [&] {
		for (const std::string& place : places) {
			if (const auto point = PointToPress(place)) {
				Click(*point);
				Wait(kTimeBetweenClicks);
				return;
			}
		}
	};
	return Await(
		[&] {
			// Looks before the click, so that nothing is pressed once the goal is reached, and
			// again after it, so that a click that brings the goal counts even when the time has
			// run out meanwhile.
			if (!condition())
				clickOne();
			return condition();
		},
		limit);
}

void ScriptedPlayer::Run(std::string_view script, std::string_view source)
{
	std::vector<Action> actions;
	std::istringstream lines{std::string(script)};
	for (std::string line; std::getline(lines, line);)
		NamingTheLine(source, actions.size(), [&] { actions.push_back(ReadLine(line)); });
	for (size_t index = 0; index < actions.size() && !application.ExitCode(); ++index)
		NamingTheLine(source, index, actions[index]);
}

void ScriptedPlayer::Follow(int descriptor, std::string_view source)
{
	// Reading and doing share one wrapper, so both kinds of failure name the line. Lines before a
	// faulty one have been done by then.
	for (size_t index = 0; const auto line = NextLine(descriptor, application); ++index)
		NamingTheLine(source, index, [&] { ReadLine (*line)(); });
}
