/*
 * Looks through the active objects of the scenes for what a player could see or press now. Names
 * and paths are resolved by a walk down the tree, parents before children, which also sets the
 * order of the lists. Whether something can be pressed is found by trying points on it and asking
 * Pointer what lies there, while texts are judged by the middle of their rectangle. List puts both
 * together as lines whose places and points a script can use again. Nothing is kept between calls,
 * so an answer holds only until the scenes change.
 */
#include "engine/app/survey.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/screen.h"
#include "engine/input/collider.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget.h"

#include <fmt/format.h>

namespace {

// Where an object is tried, along each side. Of a card in a fan only a strip may be free.
constexpr float kTriedShares[] = {0.5f, 0.3f, 0.7f, 0.1f, 0.9f};

// What a scene file calls an object that it gives no name.
constexpr std::string_view kNoName = "unnamed";

// Depth first, and the first match wins. For "Shop/close", a Shop passes only "close" on to its
// children, while any other object passes on the whole path, so levels in between may be left out.
// An inactive object hides all that is below it.
SceneObject* FindActive(const std::vector<SceneObject*>& candidates, std::string_view path)
{
	const size_t slash = path.find('/');
	for (SceneObject* object : candidates) {
		if (!object->IsActive())
			continue;
		const bool named = object->name == path.substr(0, slash);
		if (named && slash == path.npos)
			return object;
		if (SceneObject* found = FindActive(object->Children(), named ? path.substr(slash + 1) : path))
			return found;
	}
	return nullptr;
}

void AddActive(const std::vector<SceneObject*>& candidates, std::vector<const SceneObject*>& objects)
{
	for (const SceneObject* object : candidates) {
		if (!object->IsActive())
			continue;
		objects.push_back(object);
		AddActive(object->Children(), objects);
	}
}

template <class T>
const T* Running(const SceneObject& object)
{
	// A component of the type that is not running does not end the search, since a later one may
	// be.
	for (const auto& component : object.Components()) {
		if (const T* match = dynamic_cast<const T*>(component.get()); match && component->IsRunning())
			return match;
	}
	return nullptr;
}

const Camera* CameraFor(const SceneObject& object)
{
	// The main camera goes first if it sees the object's layer; otherwise the first camera that
	// does stands in.
	if (const Camera* main = Camera::Main(); main && main->Sees(object.layer))
		return main;
	const auto seeing = std::ranges::find_if(Camera::All(), [&](const Camera* camera) { return camera->Sees(object.layer); });
	return seeing == Camera::All().end() ? nullptr : *seeing;
}

// None for a point that lies outside the window, or that no camera sees.
std::optional<Vector2> OnScreen(const SceneObject& object, Vector3 localPoint)
{
	Vector3 point = object.ToWorld(localPoint);
	if (!object.FindAbove<Canvas>()) {
		const Camera* camera = CameraFor(object);
		// A negative depth means behind the camera, where x and y could still fall inside the
		// window.
		if (!camera || (point = camera->WorldToScreenPoint(point)).z < 0)
			return std::nullopt;
	}
	return Rect::Between({}, Screen::Size()).Contains(point.XY()) ? std::optional(point.XY()) : std::nullopt;
}

// A collider stands for its object, and for a handler above it.
Vector3 LocalPointOf(const SceneObject& object, Vector2 share)
{
	const BoxCollider* collider = object.FindBelow<BoxCollider>();
	if (!collider || object.FindAbove<Canvas>())
		return WithZ(object.LocalRect().PointAt(share));
	const Bounds box = collider->Box();
	// A share of 0.5 is the middle of the box: with a width of 10, a share of 0.1 lies 4 to the
	// left of it. The collider may sit on a child, so the point goes through the world into the
	// object's own coordinates, which OnScreen expects.
	return object.ToLocal(collider->Object().ToWorld(box.center + WithZ(box.size.XY() * (share - Vector2{0.5f, 0.5f}))));
}

bool FacesAway(const SceneObject& object)
{
	const Camera* camera = object.FindAbove<Canvas>() ? nullptr : CameraFor(object);
	if (!camera)
		return false;
	// Carries the object's axes and origin to the screen in one mapping. The sign of their triple
	// product tells which side is seen, and zero, an object seen edge on, counts as turned away.
	const Affine mapping = camera->ViewToScreen() * camera->WorldToView() * object.LocalToWorld();
	return Dot(Cross(mapping.x, mapping.y), mapping.origin) <= 0;
}

bool LiesWithin(const Text& text, const SceneObject& object, const Rect& rect)
{
	return rect.Contains(object.ToLocal(text.Object().ToWorld(WithZ(text.Object().LocalRect().Center()))).XY());
}

// Goes by the middle of the text's rectangle. What merely lies behind something else counts as shown.
bool IsShown(const Text& text)
{
	const SceneObject& object = text.Object();
	const Vector3 middle = WithZ(object.LocalRect().Center());
	// A transform without an inverse has squashed the object flat, so there is nothing to see, and
	// ToLocal could not be relied on further down.
	if (text.color.a <= 0 || text.visibleCharacters == 0 || !object.LocalToWorld().Inverse() || !OnScreen(object, middle))
		return false;
	if (const DrawGroup* group = object.FindAbove<DrawGroup>(); group && group->oneSided && FacesAway(group->Object()))
		return false;

	// Clipping ends at the nearest running Canvas, whose own ClipRect still counts because the
	// flag falls only after the test. Transparent groups hide the text from any height.
	bool clipsReach = true;
	for (const SceneObject* above = &object; above; above = above->Parent()) {
		if (const auto* group = Running<CanvasGroup>(*above); group && group->alpha * group->tint.a <= 0)
			return false;
		const ClipRect* clip = clipsReach ? Running<ClipRect>(*above) : nullptr;
		if (clip && !LiesWithin(text, *above, above->LocalRect().Inset(clip->padding)))
			return false;
		clipsReach &= !Running<Canvas>(*above);
	}
	return true;
}

// Its own texts, or else those of its siblings that it is laid over, as the button of a card is.
std::vector<const Text*> LabelsOf(const SceneObject& object)
{
	std::vector<const Text*> labels = Survey::ShownTexts(&object);
	if (!labels.empty() || !object.Parent())
		return labels;
	labels = Survey::ShownTexts(object.Parent());
	std::erase_if(labels, [&](const Text* text) { return !LiesWithin(*text, object, object.LocalRect()); });
	return labels;
}

std::string OnOneLine(const Text& text)
{
	std::string line = text.PlainText();
	// Keeps an entry of List on one line, and lets FindText match "Buy now" where the text breaks
	// between the words.
	std::ranges::replace(line, '\n', ' ');
	return line;
}

// The name, behind its parent's and those of the other ancestors that it takes to find this object and no other.
std::string PlaceOf(const SceneObject& object)
{
	if (object.name != kNoName && Survey::Find(object.name) == &object)
		return object.name;
	std::string path = object.Path();
	// Even the full path can lead to another object, such as an earlier sibling of the same name.
	// The parentheses then mark a name that does not lead here.
	if (Survey::Find(path) != &object)
		return fmt::format("({})", object.name);

	// Tries to drop each ancestor from the top and keeps those without which the search ends
	// elsewhere. The last slash is never passed, so the parent stays: "Root/Shop/Card/close" can
	// shrink to "Card/close", or to "Shop/Card/close" if another Card comes first.
	for (size_t begin = 0, slash; (slash = path.find('/', begin)) != path.rfind('/');) {
		const std::string shorter = path.substr(0, begin) + path.substr(slash + 1);
		if (Survey::Find(shorter) == &object)
			path = shorter;
		else
			begin = slash + 1;
	}
	return path;
}

} // namespace

SceneObject* Survey::Find(std::string_view path)
{
	return FindActive(Scenes::AllRoots(), path);
}

std::vector<const SceneObject*> Survey::ActiveObjects(const SceneObject* top)
{
	std::vector<const SceneObject*> objects;
	// The top itself is taken without asking whether it is active; that test applies to what is
	// below it.
	if (top)
		objects.push_back(top);
	AddActive(top ? top->Children() : Scenes::AllRoots(), objects);
	return objects;
}

std::vector<const Text*> Survey::ShownTexts(const SceneObject* top)
{
	std::vector<const Text*> texts;
	for (const SceneObject* object : ActiveObjects(top)) {
		if (const Text* text = Running<Text>(*object); text && !text->GetText().empty() && IsShown(*text))
			texts.push_back(text);
	}
	return texts;
}

bool Survey::TakesPresses(const SceneObject& object)
{
	// Does not ask whether the component is running, unlike PointToPress. An await for a button
	// that is switched off therefore goes on until it can be pressed.
	return object.GetComponent<PressHandler>() || object.GetComponent<DragHandler>() || object.GetComponent<BoxCollider>();
}

std::optional<Vector2> Survey::PointToPress(const SceneObject& object)
{
	if (!Running<PressHandler>(object) && !Running<DragHandler>(object) && !Running<BoxCollider>(object))
		return std::nullopt;
	if (const Widget* widget = object.GetComponent<Widget>(); widget && !widget->IsInteractable())
		return std::nullopt;

	// Tries up to 25 points, the middle first, then the rest of the middle row, then the other
	// rows.
	for (const float y : kTriedShares) {
		for (const float x : kTriedShares) {
			const auto point = OnScreen(object, LocalPointOf(object, {x, y}));
			// A hit on a child counts too, such as the label on a button. Anything else on top
			// rules out this point only.
			if (const SceneObject* hit = point ? Pointer::ObjectAt(*point) : nullptr; hit && hit->IsWithin(object))
				return point;
		}
	}
	return std::nullopt;
}

const Text* Survey::FindText(std::string_view words)
{
	const std::vector<const Text*> texts = ShownTexts();
	const auto found =
		std::ranges::find_if(texts, [&](const Text* text) { return OnOneLine(*text).find(words) != std::string::npos; });
	return found == texts.end() ? nullptr : *found;
}

std::string Survey::TextOf(const SceneObject& object)
{
	std::string line;
	for (const Text* text : ShownTexts(&object))
		line += (line.empty() ? "" : " ") + OnOneLine(*text);
	return line;
}

std::string Survey::List()
{
	std::string list;
	for (const SceneObject* object : ActiveObjects()) {
		const auto point = PointToPress(*object);
		if (!point)
			continue;
		const std::string place = PlaceOf(*object);
		// Quotes keep a name with spaces one word when a script reads it back.
		const std::string word = place.find(' ') == place.npos ? place : '"' + place + '"';
		// Turned to count from the top, as PointOf expects it: y = 620 in a window 720 high is
		// listed as 100.
		list += fmt::format("press {} at {:.0f},{:.0f}", word, point->x, Screen::Size().y - point->y);
		for (const Text* text : LabelsOf(*object))
			list += fmt::format(" \"{}\"", OnOneLine(*text));
		list += '\n';
	}
	for (const Text* text : ShownTexts())
		list += fmt::format("text \"{}\"\n", OnOneLine(*text));
	return list;
}
