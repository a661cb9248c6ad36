/*
 * Walks the object trees of the loaded scenes, turns them into sheets of placed graphics, and then
 * paints the sheets or tests a point against them. Every public function builds a fresh Sheets,
 * whose walk hands a state down from parent to child. The lists it leaves point into its own
 * deques, so they are used while it lives. Painting merges cameras and canvases by their sort
 * order, while the pointer goes through the canvases alone. Between calls, the remembered dusks
 * and the table of known roles stay.
 */
#include "engine/graphics/sheets.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/dusk.h"
#include "engine/graphics/painter.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas_group.h"

#include <deque>
#include <map>
#include <unordered_map>

namespace {

// A rectangle in an object's space.
struct PlacedRect {
	// The point of the rectangle's plane that lies under a point of the screen, if the rectangle has it.
	std::optional<Vector2> Hit(Vector2 screenPoint) const
	{
		// With z dropped, the two axes and the origin map the plane to the screen; the forward
		// axis fills the third column so that there can be an inverse. A plane seen edge-on, or
		// scaled to nothing, has none and is never hit.
		const auto fromScreen = Affine{WithZ(toWorld.x.XY()), WithZ(toWorld.y.XY()), Vector3::kForward, toWorld.origin}.Inverse();
		const Vector2 point = fromScreen ? fromScreen->Point(WithZ(screenPoint)).XY() : Vector2{};
		return fromScreen && rect.Contains(point) ? std::optional(point) : std::nullopt;
	}

	Affine toWorld;
	Rect rect;
};

// One link in a chain from the innermost clip outwards. A point must lie in every link to be
// visible.
struct Clip {
	PlacedRect place;
	const Clip* outer;
};

// The alpha and shading already include those of all groups above the graphic. The clip points
// into the Sheets that made it.
struct PlacedGraphic {
	Graphic* graphic;
	PlacedRect place;
	float alpha;
	Shading shading;
	const Clip* clip;
};

struct Sheet {
	bool onScreen = false;

	// A canvas's sort order, or the queue of a thing in the world.
	int order = 0;

	int layer = 0;
	bool oneSided = false;
	// Used for sorting by depth and for finding the back; a canvas leaves it as it is.
	Affine toWorld;
	std::vector<PlacedGraphic> graphics;
};

// Where the last picture with it showed each dusk, alone on a sheet. One that has gone lifts there.
auto& dusks = *new std::map<std::shared_ptr<Dusk>, Sheet>;
const GlobalState reset([] { dusks.clear(); });

enum class Role : uint8_t { None, Graphic, Canvas, DrawGroup, CanvasGroup, ClipRect };

// Asked of every component in every frame, where five failing casts would cost more than the rest of the walk.
Role RoleOf(const Component& component)
{
	// A component's type decides its role, so the casts run once for each type and later calls
	// cost one lookup.
	static std::unordered_map<const std::type_info*, Role> known;
	const auto [entry, isNew] = known.try_emplace(&typeid(component), Role::None);
	if (isNew) {
		entry->second = IsA<Graphic>(component) ? Role::Graphic
			: IsA<Canvas>(component)            ? Role::Canvas
			: IsA<DrawGroup>(component)         ? Role::DrawGroup
			: IsA<CanvasGroup>(component)       ? Role::CanvasGroup
			: IsA<ClipRect>(component)          ? Role::ClipRect
												: Role::None;
	}
	return entry->second;
}

// The sheets of all loaded scenes, each kind in its order.
class Sheets {
public:
	// Interface leaves out the things in the world, and neither remembers nor adds dusks.
	enum class Scope { Interface, Everything };

	explicit Sheets(Scope scope) : scope(scope)
	{
		for (const SceneObject* root : Scenes::AllRoots())
			Visit(*root, {});
		// The lifting dusks go in before the sheets are listed, behind all others, so that the
		// stable sort keeps them last among equals.
		if (scope == Scope::Everything)
			AddLiftingDusks();
		for (const Sheet& sheet : sheets)
			(sheet.onScreen ? canvases : things).push_back(&sheet);
		// Canvases of the same order stay in the order of the tree. Things are not sorted here,
		// since their depth differs from camera to camera.
		std::ranges::stable_sort(canvases, {}, &Sheet::order);
	}

	std::vector<const Sheet*> canvases;
	std::vector<const Sheet*> things;

private:
	// What an object hands down to its children.
	struct Inherited {
		PlacedRect place;
		Sheet* sheet = nullptr;
		float alpha = 1;
		Shading shading;
		const Clip* clip = nullptr;
	};

	// The state comes as a copy, so what an object changes reaches its children but not its
	// siblings.
	void Visit(const SceneObject& object, Inherited state)
	{
		if (!object.IsActive())
			return;
		// Both halves are worked out from the parent's place before it is overwritten. Two
		// separate assignments would give the rectangle the wrong parent.
		state.place = {state.place.toWorld * object.LocalToParent(state.place.rect), object.rect.Within(state.place.rect)};

		const ClipRect* clipRect = nullptr;
		for (const auto& component : object.Components()) {
			const Role role = component->IsEnabled() ? RoleOf(*component) : Role::None;
			if (role == Role::Canvas)
				BeginCanvas(static_cast<const Canvas&>(*component), state);
			else if (role == Role::DrawGroup && !(state.sheet && state.sheet->onScreen))
				BeginThing(object, static_cast<const DrawGroup*>(component.get()), state);
			else if (role == Role::CanvasGroup)
				Shade(static_cast<const CanvasGroup&>(*component), state);
			else if (role == Role::ClipRect)
				clipRect = static_cast<const ClipRect*>(component.get());
		}
		// The object's own graphics are added before its clip is set, so a ClipRect cuts the
		// children but not the object that carries it.
		AddGraphics(object, state);
		// The interface needs no things in the world, so the walk turns back at the first one and
		// skips what is below it.
		if (scope == Scope::Interface && state.sheet && !state.sheet->onScreen)
			return;

		if (clipRect)
			state.clip = &clips.emplace_back(Clip{{state.place.toWorld, state.place.rect.Inset(clipRect->padding)}, state.clip});
		for (const SceneObject* child : object.Children())
			Visit(*child, state);
	}

	// Alphas multiply: a group with alpha 0.5 and a tint alpha of 0.5 leaves 0.25 of what it
	// inherited. Grey and flash do not add up; the strongest one on the way down counts.
	static void Shade(const CanvasGroup& group, Inherited& state)
	{
		const Color outer = state.shading.tint;
		state.alpha *= group.alpha * group.tint.a;
		state.shading = {{outer.r * group.tint.r, outer.g * group.tint.g, outer.b * group.tint.b},
			std::max(state.shading.grey, group.grey), std::max(state.shading.flash, group.flash)};
	}

	// A nested canvas counts from the outer one: order 2 inside order 10 gives 12. It leaves the
	// clips of the outer canvas behind, but keeps alpha and shading.
	void BeginCanvas(const Canvas& canvas, Inherited& state)
	{
		const int outerOrder = state.sheet && state.sheet->onScreen ? state.sheet->order : 0;
		state.sheet = &sheets.emplace_back(Sheet{.onScreen = true, .order = outerOrder + canvas.sortOrder});
		state.clip = nullptr;
	}

	void BeginThing(const SceneObject& object, const DrawGroup* group, Inherited& state)
	{
		state.sheet = &sheets.emplace_back(Sheet{.order = group ? group->queue : DrawGroup::kUsualQueue,
			.layer = object.layer,
			.oneSided = group && group->oneSided,
			.toWorld = state.place.toWorld});
	}

	void AddGraphics(const SceneObject& object, Inherited& state)
	{
		for (const auto& component : object.Components()) {
			if (!component->IsEnabled() || RoleOf(*component) != Role::Graphic)
				continue;
			// A graphic under neither a canvas nor a DrawGroup starts a sheet here. The state is a
			// reference, so later graphics of this object, and its children, join the same sheet.
			if (!state.sheet)
				BeginThing(object, nullptr, state);
			Graphic& graphic = static_cast<Graphic&>(*component);
			state.sheet->graphics.push_back({&graphic, state.place, state.alpha, state.shading, state.clip});
			if (scope == Scope::Everything && typeid(graphic) == typeid(Dusk))
				Remember(std::static_pointer_cast<Dusk>(component), state);
		}
	}

	// Without the clip, which lasts no longer than this picture.
	static void Remember(const std::shared_ptr<Dusk>& dusk, const Inherited& state)
	{
		const Sheet& sheet = *state.sheet;
		const PlacedGraphic alone = {dusk.get(), state.place, state.alpha, state.shading, nullptr};
		// Replaced in each picture, so the place kept is the last one. The shared pointer in the
		// map keeps the dusk alive after its object has gone.
		dusks[dusk] = {sheet.onScreen, sheet.order, sheet.layer, sheet.oneSided, sheet.toWorld, {alone}};
	}

	// Over whatever has the same order.
	void AddLiftingDusks()
	{
		// A dusk that has lifted entirely is dropped first, which also gives up this hold on it.
		std::erase_if(dusks, [](const auto& entry) { return entry.first->Fallen() <= 0; });
		for (const auto& [dusk, sheet] : dusks) {
			if (!dusk->IsRunning())
				sheets.push_back(sheet);
		}
	}

	const Scope scope;
	// Deques, because adding to their end leaves earlier elements where they are. The state, the
	// lists and the links between clips hold pointers to them, which a growing vector would break.
	std::deque<Sheet> sheets;
	std::deque<Clip> clips;
};

void PaintGraphic(Painter& painter, const PlacedGraphic& placed, const Affine& worldToScreen)
{
	const Painter::ClipScope scope(painter);
	for (const Clip* clip = placed.clip; clip; clip = clip->outer) {
		// A clip may be turned or scaled differently from the graphic, so each is applied under
		// its own projection. The graphic's projection must therefore be set after the loop.
		painter.projection = {worldToScreen * clip->place.toWorld};
		painter.KeepInside(clip->place.rect);
	}
	painter.projection = {worldToScreen * placed.place.toWorld};
	painter.alpha = placed.alpha;
	painter.shading = placed.shading;
	// Set anew for every graphic, so that none inherits what the one before it left.
	painter.finish = PictureFinish::Plain;
	// A graphic that throws loses its own drawing, and the rest of the picture goes on.
	try {
		placed.graphic->Draw(painter, placed.place.rect);
	} catch (const std::exception& error) {
		painter.Discard();
		EngineLog::ErrorOnce("Cannot draw " + placed.graphic->Object().Path() + ": " + error.what());
	}
}

void PaintSheet(Painter& painter, const Sheet& sheet, const Affine& worldToScreen)
{
	for (const PlacedGraphic& placed : sheet.graphics) {
		if (placed.alpha > 0)
			PaintGraphic(painter, placed, worldToScreen);
	}
}

// The sign of this triple product tells which way round the plane appears. The origin takes part
// because in perspective it matters where the thing stands. Axes (1,0,0) and (0,1,0) at (0,0,5)
// give 5, the front; with x mirrored they give -5, the back. Edge-on gives 0 and counts as the
// back.
bool ShowsItsBack(const Sheet& sheet, const Affine& worldToScreen)
{
	const Affine mapping = worldToScreen * sheet.toWorld;
	return Dot(Cross(mapping.x, mapping.y), mapping.origin) <= 0;
}

void PaintView(Painter& painter, const Camera& camera, const std::vector<const Sheet*>& things)
{
	const Affine worldToView = camera.WorldToView();
	const Affine worldToScreen = camera.ViewToScreen() * worldToView;
	const auto depthOf = [&](const Sheet* sheet) { return worldToView.Point(sheet->toWorld.origin).z; };

	// A copy, since every camera leaves out and sorts for itself.
	std::vector<const Sheet*> seen = things;
	std::erase_if(seen, [&](const Sheet* sheet) {
		return !camera.Sees(sheet->layer) || (camera.orthographic && depthOf(sheet) < 0) ||
			(sheet->oneSided && ShowsItsBack(*sheet, worldToScreen));
	});
	// By queue, then the farthest first: in one queue, depths 2 and 8 have the keys -2 and -8, so
	// 8 is painted first and 2 over it.
	std::ranges::stable_sort(seen, {}, [&](const Sheet* sheet) { return std::pair(sheet->order, -depthOf(sheet)); });

	const Painter::ClipScope scope(painter);
	painter.projection = {};
	painter.KeepInside(camera.PixelRect());
	for (const Sheet* sheet : seen)
		PaintSheet(painter, *sheet, worldToScreen);
}

bool IsHit(const PlacedGraphic& placed, Vector2 screenPoint)
{
	const auto point = placed.graphic->blocksPointer ? placed.place.Hit(screenPoint) : std::nullopt;
	if (!point)
		return false;
	// The point must be inside every clip, each tested in its own plane. Covers comes last and
	// gets the point in the graphic's own space.
	for (const Clip* clip = placed.clip; clip; clip = clip->outer) {
		if (!clip->place.Hit(screenPoint))
			return false;
	}
	return placed.graphic->Covers(placed.place.rect, *point);
}

} // namespace

// Merges two sorted lists. With canvases at -1, 0 and 5 and cameras at 0 and 3, the order is
// canvas -1, camera 0, canvas 0, camera 3, canvas 5. A canvas thus lies over a camera of the same
// order, and without cameras the canvases are still painted.
void PaintScenes(Painter& painter)
{
	const Sheets sheets(Sheets::Scope::Everything);
	std::vector<Camera*> cameras = Camera::All();
	std::ranges::stable_sort(cameras, {}, &Camera::sortOrder);

	auto canvas = sheets.canvases.begin();
	for (const Camera* camera : cameras) {
		for (; canvas != sheets.canvases.end() && (*canvas)->order < camera->sortOrder; ++canvas)
			PaintSheet(painter, **canvas, Projection::kFlat);
		PaintView(painter, *camera, sheets.things);
	}
	for (; canvas != sheets.canvases.end(); ++canvas)
		PaintSheet(painter, **canvas, Projection::kFlat);
}

std::vector<Graphic*> PaintedInterface()
{
	const Sheets sheets(Sheets::Scope::Interface);
	std::vector<Graphic*> painted;
	for (const Sheet* sheet : sheets.canvases) {
		for (const PlacedGraphic& placed : sheet->graphics) {
			if (placed.alpha > 0)
				painted.push_back(placed.graphic);
		}
	}
	return painted;
}

std::vector<Graphic*> HitInterface(Vector2 screenPoint)
{
	const Sheets sheets(Sheets::Scope::Interface);
	std::vector<Graphic*> hits;
	for (const Sheet* sheet : sheets.canvases) {
		for (const PlacedGraphic& placed : sheet->graphics) {
			if (IsHit(placed, screenPoint))
				hits.push_back(placed.graphic);
		}
	}
	// Gathered in the order of painting, hindmost first, so the reverse puts the foremost in
	// front.
	std::ranges::reverse(hits);
	return hits;
}
