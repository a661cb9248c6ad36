#pragma once

#include "engine/scene/reference_forms.h"
#include "engine/scene/scene_object.h"

// Makes the objects that one file describes, apart from every scene. Fields are read last, when all that
// they may refer to exists. Trees that are not taken by Finish are destroyed.
class TreeBuilder : private ReferenceReader {
public:
	explicit TreeBuilder(std::string file) : ReferenceReader(std::move(file)) {}
	~TreeBuilder() override;

	// The JSON has its templates written out, and must outlive the builder.
	SceneObject& AddRoot(const Json& node);

	// Reads the fields and hands over the roots. Throws SceneError with every mistake in the file.
	std::vector<SceneObject*> Finish();

private:
	struct Unread {
		Component* component;
		const std::string* key;
		const Json* fields;
	};

	void Fill(SceneObject& object, const Json& node);
	void AddComponent(SceneObject& object, const std::string& key, const Json& fields);
	void ReadComponent(const Unread& unread);
	void BindByName(const Field& field, void* value);
	void BindListByName(const Field& field, const ValueTypes::List& list, const ReferenceType& element, void* value);

	Entity* Resolve(const Json& json, const ReferenceType& type) override;
	Entity* ResolveTemplate(const std::string& name, const ReferenceType& type);

	std::vector<SceneObject*> roots;
	std::vector<Unread> components;

	// The object of the component whose fields are being read.
	SceneObject* owner = nullptr;
};
