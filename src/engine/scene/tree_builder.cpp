/*
 * Turns the JSON of one file into object trees in two passes. AddRoot creates the objects and
 * attaches their components, noting where each component's JSON lies; Finish then reads all
 * component fields, when every object that a reference may name exists. A reference that is
 * written out is searched from its owner outwards, while one left out is bound by the name of its
 * field. Mistakes are gathered along the way and thrown together at the end. Until Finish returns,
 * the builder owns the roots and its destructor destroys them.
 */
#include "engine/scene/tree_builder.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/type_name.h"
#include "engine/scene/life_cycle.h"
#include "engine/scene/scene_files.h"
#include "engine/scene/templates.h"

#include <fmt/core.h>
#include <utility>

namespace {

// What a file says about an object, apart from its components and children.
struct ObjectFields {
	// The name is not applied here, because the object was already created with it.
	void ApplyTo(SceneObject& object) const
	{
		object.SetActive(active);
		object.layer = layer.empty() ? Layers::kDefault : Layers::Named(layer);
		object.localRotation = rotation;
		object.localScale = scale;

		// A margin shrinks the object where it stretches, and elsewhere keeps it away from the side that it is on.
		const Vector2 origin = pivot.value_or(anchor.Middle());
		// With a left margin of 10 and a total of 40, an origin of 0 shifts by 10, an origin of 1
		// by -30, and one of 0.5 by -10, so each side is respected from where the object is
		// anchored.
		const Vector2 shift = Vector2{margin.left, margin.bottom} - margin.Total() * origin;
		object.rect = {anchor.min, anchor.max, origin, size};
		object.localPosition = position + WithZ(shift);
		for (int axis = 0; axis < 2; ++axis) {
			// On a stretched axis the written size is replaced: a total margin of 40 across a
			// parent of 200 with anchors at 0 and 1 leaves 160. Each axis decides for itself.
			if (anchor.min[axis] != anchor.max[axis])
				object.rect.sizeDelta[axis] = -margin.Total()[axis];
		}
	}

	std::string name;
	bool active = true;
	std::string layer;
	Vector3 position;
	Quaternion rotation;
	Vector3 scale = Vector3::kOne;
	Anchors anchor;
	std::optional<Vector2> pivot;
	Vector2 size;
	Insets margin;

	FIELDS(name, active, layer, position, rotation, scale, anchor, pivot, size, margin)
};

std::string NameOf(const Json& node)
{
	const auto name = node.find("name");
	// A missing name or one that is not text still gives the object something to be called by in
	// error messages.
	return name != node.end() && name->is_string() ? name->get<std::string>() : "unnamed";
}

// The object itself or one of its components, whichever the reference can hold.
Entity* TargetOn(SceneObject& object, const ReferenceType& type)
{
	// The object is tried before its components, so a reference that accepts both gets the object.
	// Among components, the first fitting one wins.
	if (type.accepts(object))
		return &object;
	for (const auto& component : object.Components()) {
		if (type.accepts(*component))
			return component.get();
	}
	return nullptr;
}

// The objects of that name in the trees, the shallowest first.
std::vector<SceneObject*> AllNamed(std::vector<SceneObject*> trees, std::string_view name)
{
	// The list is also the queue: children are appended behind everything already waiting, which
	// gives the breadth-first order. It is walked by index because the insertion may move the
	// elements.
	for (size_t next = 0; next < trees.size(); ++next) {
		const auto& children = trees[next]->Children();
		trees.insert(trees.end(), children.begin(), children.end());
	}
	std::erase_if(trees, [&](const SceneObject* object) { return object->name != name; });
	return trees;
}

int DepthOf(const SceneObject* object)
{
	return object ? 1 + DepthOf(object->Parent()) : 0;
}

// Each step of the path is a name somewhere below the last, or "..".
Entity* Follow(SceneObject& from, std::string_view path, const ReferenceType& type);

// The first of two that are equally near may be the wrong one, but players are better off with it than without the screen, which
// may come from an older bundle. Tests fail at an error in the log.
Entity* FollowInto(const std::vector<SceneObject*>& trees, std::string_view path, const ReferenceType& type)
{
	// Without a slash the position is npos, and the first step below is then the whole path.
	const size_t slash = path.find('/');
	const SceneObject* nearest = nullptr;
	Entity* target = nullptr;
	for (SceneObject* object : AllNamed(trees, path.substr(0, slash))) {
		// The candidates come shallowest first, so once a target is found at depth 3, one at depth
		// 4 ends the search, while another at depth 3 is still compared and reported.
		if (nearest && DepthOf(object) > DepthOf(nearest))
			break;
		// Only a candidate that leads to a fitting target counts. A nearer object of the right
		// name without the wanted component, or without the rest of the path below it, is passed
		// over.
		Entity* found = slash == path.npos ? TargetOn(*object, type) : Follow(*object, path.substr(slash + 1), type);
		if (found && nearest) {
			EngineLog::ErrorOnce(fmt::format(
				"{} and {} are equally near: give the path of the one that is meant", nearest->Path(), object->Path()));
		} else if (found) {
			nearest = object;
			target = found;
		}
	}
	return target;
}

Entity* Follow(SceneObject& from, std::string_view path, const ReferenceType& type)
{
	if (path == ".")
		return TargetOn(from, type);
	// A final ".." becomes "." on the parent, and "../Button" goes on with "Button" from there.
	// Climbing past a root finds nothing.
	if (path == ".." || path.starts_with("../"))
		return from.Parent() ? Follow(*from.Parent(), path == ".." ? "." : path.substr(3), type) : nullptr;
	return FollowInto(from.Children(), path, type);
}

} // namespace

TreeBuilder::~TreeBuilder()
{
	// After a successful Finish the list is empty. It still holds trees when Finish was not called
	// or has thrown.
	for (SceneObject* root : roots)
		root->Destroy();
}

SceneObject& TreeBuilder::AddRoot(const Json& node)
{
	// Listed as soon as it exists, so that the destructor can destroy it if filling it throws.
	SceneObject& root = *roots.emplace_back(&LifeCycle::NewObject(NameOf(node), nullptr));
	Fill(root, node);
	return root;
}

std::vector<SceneObject*> TreeBuilder::Finish()
{
	for (const Unread& unread : components)
		ReadComponent(unread);
	// A throw here leaves the roots in the list for the destructor; otherwise the exchange empties
	// it and the caller takes over.
	ThrowSceneErrors(*this);
	return std::exchange(roots, {});
}

void TreeBuilder::Fill(SceneObject& object, const Json& node)
{
	// Gathers the keys that are neither components nor children, so that the object's own fields
	// can be read as one group.
	Json own = Json::object();
	for (const auto& [key, value] : node.get_ref<const Json::object_t&>()) {
		if (SceneFiles::IsComponentKey(key)) {
			AddComponent(object, key, value);
		} else if (key != "children") {
			own[key] = value;
		} else {
			for (const Json& child : value)
				Fill(LifeCycle::NewObject(NameOf(child), &object), child);
		}
	}

	const Step step(*this, object.Path());
	ObjectFields fields;
	Read(own, fields);
	fields.ApplyTo(object);
}

void TreeBuilder::AddComponent(SceneObject& object, const std::string& key, const Json& fields)
{
	// "Image#2" is a second component of its kind. With "kind", the user of a template puts a derived class in.
	const bool namesKind = fields.contains("kind") && fields["kind"].is_string();
	// "Image#2" is cut to "Image". A key without "#" is used whole, because the search then gives
	// npos.
	const std::string kind = namesKind ? fields["kind"].get<std::string>() : key.substr(0, key.find('#'));
	std::shared_ptr<Component> component(static_cast<Component*>(Kinds::Create(kind, &IsA<Component>).release()));
	if (!component) {
		const Step step(*this, object.Path());
		// The failure is noted and the component skipped, so the rest of the file is still
		// examined.
		return Fail("there is no kind of component \"" + kind + "\"; REGISTER_KINDS makes a class known");
	}
	// Keeps pointers to the key and value inside the caller's JSON, not copies. The component's
	// own address is taken before the shared pointer is moved on.
	components.push_back({component.get(), &key, &fields});
	LifeCycle::Attach(std::move(component), object, true);
}

void TreeBuilder::ReadComponent(const Unread& unread)
{
	Component& component = *unread.component;
	const Json& json = *unread.fields;
	// Resolve and the binding methods start their searches from this object, so it must be set
	// before any field is read.
	owner = &component.Object();
	const Step objectStep(*this, owner->Path());
	const Step componentStep(*this, *unread.key);

	const FieldView fields = component.Fields();
	// The two extra names are keys that the builder handles itself.
	ReadFields(json, fields, {"enabled", "kind"});
	for (const Field& field : *fields.table) {
		// Being present in the JSON is what counts: a field that is written there, whatever its
		// value, is not bound by name.
		if (!json.contains(field.name))
			BindByName(field, fields.ValueOf(field));
	}

	if (json.contains("enabled")) {
		const Step step(*this, "enabled");
		bool enabled = true;
		Read(json["enabled"], enabled);
		component.SetEnabled(enabled);
	}
	// Comes last, when written fields, bound references and the enabled switch are all in place.
	component.AfterRead(*this);
}

void TreeBuilder::BindByName(const Field& field, void* value)
{
	const Step step(*this, field.name);
	// Only references and lists of references are bound by name; a field of another type that the
	// file leaves out keeps its value.
	if (const auto* reference = dynamic_cast<const ReferenceType*>(field.type)) {
		Entity* target = Follow(*owner, field.name, *reference);
		*static_cast<AnyRef*>(value) = target;
		if (!target && !field.options.optional)
			Fail(fmt::format("unbound: there is no {} named \"{}\" below{}", SimpleTypeName(reference->target), field.name,
				TargetOn(*owner, *reference) ? "; \".\" names this object itself" : ""));
	} else if (const auto* list = dynamic_cast<const ValueTypes::List*>(field.type)) {
		if (const auto* element = dynamic_cast<const ReferenceType*>(&list->element()))
			BindListByName(field, *list, *element, value);
	}
}

// A list takes the fitting children of the descendant that has its name.
void TreeBuilder::BindListByName(const Field& field, const ValueTypes::List& list, const ReferenceType& element, void* value)
{
	const auto& anyObject = static_cast<const ReferenceType&>(Ref<SceneObject>::FieldType());
	// The search accepts scene objects only, which is what makes the cast valid.
	const auto* holder = static_cast<SceneObject*>(Follow(*owner, field.name, anyObject));
	if (!holder) {
		if (!field.options.optional)
			Fail(fmt::format("unbound: there is no object named \"{}\" below", field.name));
		return;
	}

	std::vector<Entity*> targets;
	for (SceneObject* child : holder->Children()) {
		// Children without a fitting target are skipped, so positions in the list may differ from
		// positions among the children.
		if (Entity* target = TargetOn(*child, element))
			targets.push_back(target);
	}
	list.Resize(value, targets.size());
	// Not every list takes the new size. If it holds 3 and 4 children fit, this reports that 3
	// were expected and binds none.
	if (list.Size(value) != targets.size())
		return Fail(fmt::format("expected {} children with a {}", list.Size(value), SimpleTypeName(element.target)));
	for (size_t index = 0; index < targets.size(); ++index)
		*static_cast<AnyRef*>(list.At(value, index)) = targets[index];
}

Entity* TreeBuilder::Resolve(const Json& json, const ReferenceType& type)
{
	if (json.size() == 1 && json.contains("template") && json["template"].is_string())
		return ResolveTemplate(json["template"], type);
	if (!json.is_string()) {
		Fail("expected the name of an object, or {\"template\": name}");
		return nullptr;
	}

	// Below the object first and then ever further out, so that a template finds its own parts.
	const auto& path = json.get_ref<const std::string&>();
	Entity* target = Follow(*owner, path, type);
	// For "Label" on Canvas/Panel/Button this looks below Button, then below Panel, then below
	// Canvas, and finally among all roots of the file, where a root itself can match. The first
	// level with a result ends the search.
	for (SceneObject* above = owner->Parent(); above && !target; above = above->Parent())
		target = FollowInto(above->Children(), path, type);
	if (!target)
		target = FollowInto(roots, path, type);
	if (!target)
		Fail(fmt::format("unbound: there is no {} named \"{}\"", SimpleTypeName(type.target), path));
	return target;
}

Entity* TreeBuilder::ResolveTemplate(const std::string& name, const ReferenceType& type)
{
	try {
		if (Entity* target = TargetOn(Templates::Prototype(name), type))
			return target;
		Fail(fmt::format("the root of the template \"{}\" has no {}", name, SimpleTypeName(type.target)));
	} catch (const SceneError& error) {
		// A mistake inside the other template becomes one of this file's errors, so reading goes
		// on and finds the remaining ones.
		Fail(error.what());
	}
	return nullptr;
}
