/*
 * Implements a node of the scene tree: its place among parent and siblings, its components, and
 * its pose and rectangle. Only local values are stored; world position, rotation, scale and size
 * are computed on request by climbing the parents, so they follow any change above without being
 * updated. The world setters do the reverse and convert into the parent's space. Changes to the
 * tree or the active switch go through LifeCycle, followed by a Refresh.
 */
#include "engine/scene/scene_object.h"

#include "engine/scene/life_cycle.h"

namespace {

std::vector<std::string>& LayerNames()
{
	static std::vector<std::string> names = {"Default", "UI"};
	return names;
}

// Along an axis on which the parent is flat, no scale would do, and the old one stays.
Vector3 ScaleFor(Vector3 wantedInWorld, Vector3 ofParent, Vector3 old)
{
	for (int axis = 0; axis < 3; ++axis) {
		// Each axis is solved alone: a wanted 6 under a parent of 2 gives 3, and under a parent of
		// 0 the axis keeps its old value.
		if (ofParent[axis] != 0)
			old[axis] = wantedInWorld[axis] / ofParent[axis];
	}
	return old;
}

} // namespace

int Layers::Named(std::string_view name)
{
	auto& names = LayerNames();
	// An unknown name yields the size of the list, which is also the number it gets when appended.
	const size_t layer = std::ranges::find(names, name) - names.begin();
	// Reached only when all 32 names are taken and none matches, because the numbers in use end at
	// 31.
	if (layer == 32)
		throw std::length_error("There is no number left for the layer " + std::string(name));
	if (layer == names.size())
		names.emplace_back(name);
	return static_cast<int>(layer);
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent)
{
	LifeCycle::RequireAlive(parent);
	SceneObject& object = LifeCycle::NewObject(std::move(name), nullptr);
	LifeCycle::PlaceNewTree(object, parent);
	return object;
}

void SceneObject::Destroy()
{
	LifeCycle::Destroy(*this);
}

void SceneObject::DestroyChildren()
{
	// Iterates over a copy, since each Destroy takes the child out of this very list.
	for (SceneObject* child : std::vector(children))
		child->Destroy();
}

void SceneObject::SetActive(bool value)
{
	if (active == value)
		return;
	active = value;
	LifeCycle::Refresh({this});
}

SceneObject& SceneObject::Root()
{
	return parent ? parent->Root() : *this;
}

std::vector<SceneObject*>& SceneObject::Siblings() const
{
	return parent ? parent->children : scene->roots;
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep)
{
	if (life != Life::Alive)
		return;
	LifeCycle::RequireAlive(newParent);
	// IsWithin counts the object itself, so this also refuses to make an object its own parent.
	if (newParent && newParent->IsWithin(*this))
		throw std::invalid_argument('"' + Path() + "\" cannot become its own descendant");

	// Taken before the move, because all four are derived from the parent that is about to change.
	const Vector3 position = WorldPosition();
	const Quaternion rotation = WorldRotation();
	const Vector3 scale = WorldScale();
	const Vector2 size = Size();
	LifeCycle::Move(*this, newParent, scene);
	if (keep == Keep::WorldPose) {
		// These setters measure against the new parent, so they must follow the move. Scale has no
		// exact answer under a flat parent, where the old local value stays.
		SetSize(size);
		SetWorldPosition(position);
		SetWorldRotation(rotation);
		localScale = ScaleFor(scale, parent ? parent->WorldScale() : Vector3::kOne, localScale);
	}
	LifeCycle::Refresh({this});
}

void SceneObject::SetSiblingIndex(int index)
{
	if (life != Life::Alive)
		return;
	auto& siblings = Siblings();
	std::erase(siblings, this);
	// The index counts positions after this object has been taken out. With three siblings, any
	// index of 2 or more puts it last, and a negative one puts it first.
	siblings.insert(siblings.begin() + std::clamp<int>(index, 0, siblings.size()), this);
}

void SceneObject::SetAsLastSibling()
{
	SetSiblingIndex(std::numeric_limits<int>::max());
}

bool SceneObject::IsWithin(const SceneObject& ancestor) const
{
	return this == &ancestor || (parent && parent->IsWithin(ancestor));
}

SceneObject* SceneObject::FindDescendant(std::string_view wanted) const
{
	for (SceneObject* child : children) {
		if (SceneObject* found = child->name == wanted ? child : child->FindDescendant(wanted))
			return found;
	}
	return nullptr;
}

void SceneObject::KeepAcrossScenes()
{
	SetParent(nullptr, Keep::WorldPose);
	// SetParent returns quietly for an object that is not alive, so the state is checked again
	// before the move to the persistent scene.
	if (life != Life::Alive)
		return;
	LifeCycle::Move(*this, nullptr, &Scenes::Persistent());
	LifeCycle::Refresh({this});
}

std::string SceneObject::Path() const
{
	return parent ? parent->Path() + '/' + name : name;
}

Component& SceneObject::AddComponent(std::shared_ptr<Component> component)
{
	// The reference is taken first, because the pointer is moved away in the next call.
	Component& added = *component;
	LifeCycle::Attach(std::move(component), *this, added.enabled);
	LifeCycle::Refresh(added);
	return added;
}

bool SceneObject::VisitBelow(Search search, const std::function<bool(Component&)>& visit) const
{
	for (const auto& component : components) {
		if (visit(*component))
			return true;
	}
	for (const SceneObject* child : children) {
		// An inactive child hides its whole branch from an active-only search, even where objects
		// further down are switched on.
		if ((child->active || search == Search::IncludeInactive) && child->VisitBelow(search, visit))
			return true;
	}
	return false;
}

Vector3 SceneObject::WorldPosition() const
{
	return LocalToWorld().origin;
}

void SceneObject::SetWorldPosition(Vector3 position)
{
	// The stored position starts at the anchor point: a target at 50 in the parent's space with
	// the anchor point at 20 is stored as 30.
	localPosition = (parent ? parent->ToLocal(position) : position) - WithZ(rect.AnchorPoint(ParentRect()));
}

Quaternion SceneObject::WorldRotation() const
{
	return parent ? parent->WorldRotation() * localRotation : localRotation;
}

void SceneObject::SetWorldRotation(Quaternion rotation)
{
	localRotation = parent ? parent->WorldRotation().Inverse() * rotation : rotation;
}

Vector3 SceneObject::WorldScale() const
{
	return parent ? parent->WorldScale() * localScale : localScale;
}

Affine SceneObject::LocalToWorld() const
{
	const Affine local = LocalToParent(ParentRect());
	return parent ? parent->LocalToWorld() * local : local;
}

Vector3 SceneObject::ToLocal(Vector3 worldPoint) const
{
	const auto inverse = LocalToWorld().Inverse();
	return inverse ? inverse->Point(worldPoint) : Vector3{};
}

Affine SceneObject::LocalToParent(const Rect& parentRect) const
{
	return Affine::FromPose(localPosition + WithZ(rect.AnchorPoint(parentRect)), localRotation, localScale);
}

Rect SceneObject::LocalRect() const
{
	// Only a stretching rectangle depends on the parent's, so the climb through the ancestors ends
	// at the first one that does not stretch.
	return rect.Within(rect.Stretches() ? ParentRect() : Rect{});
}

void SceneObject::SetSize(Vector2 size)
{
	// Stores what the anchors do not already provide. With a parent 200 wide and anchors at 0 and
	// 0.5, a width of 150 leaves 150 - 100 = 50.
	rect.sizeDelta = size - ParentRect().Size() * (rect.anchorMax - rect.anchorMin);
}

void SceneObject::SetOffsets(Vector2 min, Vector2 max)
{
	rect.sizeDelta = max - min;
	// The inverse of OffsetMin: from 10 to 50 with a pivot of 0.5 gives a size of 40 and a
	// position of 30, and 30 - 20 is 10 again. Depth is kept.
	localPosition = WithZ(min + rect.sizeDelta * rect.pivot, localPosition.z);
}

std::array<Vector3, 4> SceneObject::WorldCorners() const
{
	const Affine toWorld = LocalToWorld();
	const Rect area = LocalRect();
	const auto corner = [&](float x, float y) { return toWorld.Point(WithZ(area.PointAt({x, y}))); };
	return {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
}
