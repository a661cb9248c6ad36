/*
 * Makes object trees from template JSON or from existing objects. Each tree is built apart from
 * any parent, its fields are filled in, and only then does PlaceNewTree put it where it belongs,
 * so a failure while reading does not leave a half-made tree in a scene. Prototypes are built once
 * per data revision and kept by name in a dormant scene of their own. Copies travel through JSON
 * field by field, with a table of twins to redirect references.
 */
#include "engine/scene/templates.h"

#include "engine/content/data_store.h"
#include "engine/core/global_state.h"
#include "engine/core/json.h"
#include "engine/core/type_name.h"
#include "engine/scene/life_cycle.h"
#include "engine/scene/scene_files.h"
#include "engine/scene/tree_builder.h"

#include <unordered_map>
#include <utility>

namespace {

struct Prototypes {
	std::shared_ptr<Scene> scene;
	std::unordered_map<std::string, Ref<SceneObject>> byName;

	// That of the data which the prototypes point into.
	int dataRevision = 0;
};

// Allocated and never deleted, so no static destructor runs for it when the program exits.
Prototypes& prototypes = *new Prototypes;

const GlobalState reset(
	[] {
		// The record is emptied before the scene is destroyed, so code that runs during the
		// destruction finds no prototypes by name.
		if (const auto scene = std::exchange(prototypes, {}).scene)
			LifeCycle::Destroy(*scene);
	},
	GlobalState::Stage::Objects);

SceneObject& Build(const Json& node, const std::string& file, SceneObject* parent)
{
	LifeCycle::RequireAlive(parent);
	TreeBuilder builder(file);
	SceneObject& root = builder.AddRoot(node);
	// If this throws, the builder's destructor destroys the tree, and the placing below is not
	// reached.
	builder.Finish();
	LifeCycle::PlaceNewTree(root, parent);
	return root;
}

// Copies a tree by writing each component's fields and reading them into its twin.
class TreeCopy : private ReferenceReader {
public:
	TreeCopy(const SceneObject& original, SceneObject* parent) : ReferenceReader("copy of " + original.Path())
	{
		LifeCycle::RequireAlive(parent);
		if (!original.Exists())
			throw MissingEntity("The destroyed object \"" + original.name + "\" cannot be copied");

		// Copied without a parent, so that copying an object to a place inside itself does not
		// meet the copy among the children and go on forever.
		SceneObject& root = CopyObject(original, nullptr);
		// Fields wait until every twin exists, because a reference may point to an object or
		// component that is copied later.
		for (const auto& [from, to] : components)
			CopyFields(*from, *to);
		// The unplaced tree has no other owner to clean it up, so it goes before the errors are
		// thrown.
		if (!errors.empty())
			root.Destroy();
		ThrowSceneErrors(*this);
		LifeCycle::PlaceNewTree(root, parent);
	}

	// Null for what lies outside the tree.
	Entity* TwinOf(const Entity& original) const
	{
		const auto twin = twins.find(&original);
		return twin == twins.end() ? nullptr : twin->second;
	}

private:
	SceneObject& CopyObject(const SceneObject& original, SceneObject* parent)
	{
		SceneObject& copy = LifeCycle::NewObject(original.name, parent);
		twins[&original] = &copy;
		copy.SetActive(original.IsActive());
		copy.layer = original.layer;
		copy.localPosition = original.localPosition;
		copy.localRotation = original.localRotation;
		copy.localScale = original.localScale;
		copy.rect = original.rect;

		for (const auto& component : original.Components()) {
			// A component for which no twin can be made is left out of the copy, and references to
			// it keep pointing to the original.
			if (const auto twin = LifeCycle::NewOfSameKind(*component)) {
				twins[component.get()] = twin.get();
				components.emplace_back(component.get(), twin.get());
				LifeCycle::Attach(twin, copy, component->IsEnabled());
			}
		}
		for (const SceneObject* child : original.Children())
			CopyObject(*child, &copy);
		return copy;
	}

	void CopyFields(const Component& from, Component& to)
	{
		const Step objectStep(*this, from.Object().name);
		const FieldView source = from.Fields();
		const FieldView target = to.Fields();
		for (const Field& field : *source.table) {
			const Step step(*this, field.name);
			Json json;
			// The writer and this reader share one JSON value per field. A reference is written as
			// an index into writer.targets, which Resolve looks up: 2 means the third target the
			// writer has recorded.
			field.type->WriteJson(source.ValueOf(field), json, writer);
			field.type->ReadJson(target.ValueOf(field), json, *this);
		}
		to.AfterRead(*this);
	}

	Entity* Resolve(const Json& json, const ReferenceType&) override
	{
		Entity* target = writer.targets.at(json.get<size_t>());
		Entity* twin = TwinOf(*target);
		// A target inside the copied tree is replaced by its twin; one outside stays shared
		// between original and copy.
		return twin ? twin : target;
	}

	ReferenceWriter writer;
	std::unordered_map<const Entity*, Entity*> twins;
	std::vector<std::pair<const Component*, Component*>> components;
};

} // namespace

SceneObject& Templates::Instantiate(std::string_view name, SceneObject* parent)
{
	return Build(*SceneFiles::LoadTemplate(name), SceneFiles::TemplateFile(name), parent);
}

SceneObject& Templates::InstantiateText(std::string_view json, SceneObject* parent)
{
	const std::string file = "template text";
	return Build(SceneFiles::ParseTemplate(json, file), file, parent);
}

SceneObject& Templates::Prototype(std::string_view name)
{
	// The exchange stores the new revision while comparing the old one. Only the names are
	// dropped; the earlier trees remain in the dormant scene.
	if (std::exchange(prototypes.dataRevision, DataStore::Revision()) != DataStore::Revision())
		prototypes.byName.clear();
	// Loading may call this method again for other templates. An unordered_map keeps references to
	// its elements valid while such calls insert more names.
	Ref<SceneObject>& prototype = prototypes.byName[std::string(name)];
	if (prototype)
		return *prototype;

	// It is known by name before its fields are read, which may lead back to it.
	const auto node = SceneFiles::LoadTemplate(name);
	TreeBuilder builder(SceneFiles::TemplateFile(name));
	prototype = builder.AddRoot(*node);
	builder.Finish();
	if (!prototypes.scene)
		prototypes.scene = LifeCycle::NewDormantScene("Templates");
	LifeCycle::PlaceNewTree(*prototype, nullptr, prototypes.scene.get());
	return *prototype;
}

bool Templates::CanLoad(std::string_view name)
{
	return SceneFiles::Exists(SceneFiles::TemplateFile(name));
}

std::vector<std::string> Templates::Available()
{
	return SceneFiles::NamesIn("templates");
}

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent)
{
	return static_cast<SceneObject&>(*TreeCopy(original, parent).TwinOf(original));
}

Component& InstantiateComponent(const Component& original, SceneObject* parent)
{
	// Existence is checked before the object is asked for. The whole object is copied, and the
	// component's twin is then picked from the table.
	Entity* twin = original.Exists() ? TreeCopy(original.Object(), parent).TwinOf(original) : nullptr;
	if (!twin)
		throw MissingEntity(
			"The " + SimpleTypeName(typeid(original)) + " of \"" + original.Object().name + "\" cannot be copied");
	return static_cast<Component&>(*twin);
}
