/*
 * Turns scene and template files into JSON in which no template is left to look up. A file is
 * searched for in the added folders and then the content, parsed, and walked by an Expander, which
 * replaces each use of a template by a filled-in copy with the user's changes laid over it. Each
 * template gets an Expander of its own, one level deeper than its user's. Templates are cached
 * both as parsed and as expanded, and both caches are dropped when a folder is added.
 */
#include "engine/scene/scene_files.h"

#include "engine/content/definitions.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/scene/reference_forms.h"
#include "engine/scene/scene.h"

#include <filesystem>
#include <map>
#include <set>

namespace {

std::vector<std::string> extraFolders;
// By file and as written, because each use fills in its own arguments. The map below goes by name
// and holds finished templates with their default parameters.
std::map<std::string, Json> parsedTemplates;
std::map<std::string, std::shared_ptr<const Json>, std::less<>> expandedTemplates;

void ForgetTemplates()
{
	parsedTemplates.clear();
	expandedTemplates.clear();
}

const GlobalState reset([] {
	extraFolders.clear();
	ForgetTemplates();
});

std::vector<std::filesystem::path> Folders()
{
	// The folder added last is searched first: after adding A and then B, the order is B, A,
	// content.
	std::vector<std::filesystem::path> folders(extraFolders.rbegin(), extraFolders.rend());
	folders.emplace_back(ContentPath());
	return folders;
}

// Empty when there is no such file. Names may come from a server, so none leads out of the folders.
std::string Locate(const std::string& file)
{
	if (file.find("..") != std::string::npos)
		return {};
	for (const auto& folder : Folders()) {
		if (std::error_code ignored; std::filesystem::is_regular_file(folder / file, ignored))
			return folder / file;
	}
	return {};
}

Json Parse(std::string_view text, const std::string& file)
{
	JsonReader reader(file);
	Json json = ParseAuthoredJson(text, reader);
	ThrowSceneErrors(reader);
	return json;
}

const Json& ParsedTemplate(const std::string& file)
{
	const auto known = parsedTemplates.find(file);
	// The right side of an assignment runs first, so a file that fails to read or parse leaves no
	// empty entry for Load to take as known.
	return known != parsedTemplates.end() ? known->second : parsedTemplates[file] = Parse(SceneFiles::Read(file), file);
}

// Removes the member and returns it; null when there is none.
Json Take(Json& object, const std::string& key)
{
	const auto found = object.find(key);
	if (found == object.end())
		return nullptr;
	Json value = std::move(*found);
	object.erase(found);
	return value;
}

// Replaces every text "$name" that names an argument.
void Substitute(Json& json, const Json& arguments)
{
	// Only a whole text counts: with speed 5, "$speed" becomes the number 5, while "at $speed" and
	// an unknown "$other" stay as they are. An inserted value is not searched again.
	if (json.is_structured()) {
		for (Json& inner : json)
			Substitute(inner, arguments);
	} else if (const auto* text = json.get_ptr<const std::string*>(); text && text->starts_with('$')) {
		if (const auto argument = arguments.find(text->substr(1)); argument != arguments.end())
			json = *argument;
	}
}

void MergeValues(Json& value, const Json& change)
{
	// Objects merge member by member, and all else is replaced whole: {"x":1,"y":2} with {"y":5}
	// keeps x at 1, but [1,2] with [3] gives [3].
	if (!value.is_object() || !change.is_object()) {
		value = change;
		return;
	}
	for (const auto& [key, inner] : change.items())
		MergeValues(value[key], inner);
}

// Children are added, a component set to null is removed, and everything else is laid over what is there.
void Override(Json& node, const Json& changes)
{
	for (const auto& [key, change] : changes.items()) {
		if (key == "children" && node.contains(key))
			node[key].insert(node[key].end(), change.begin(), change.end());
		else if (change.is_null())
			node.erase(key);
		else
			MergeValues(node[key], change);
	}
}

// The nearest descendant of that name; "a/b" is the nearest b below the nearest a.
Json* FindNode(Json& root, std::string_view path)
{
	// Breadth first, and the root itself never matches. After a slash only the first match is
	// searched, even if a later one of the same name has the rest of the path.
	const size_t slash = path.find('/');
	std::vector<Json*> queue = {&root};
	for (size_t next = 0; next < queue.size(); ++next) {
		Json& node = *queue[next];
		if (next > 0 && node.contains("name") && node["name"] == std::string(path.substr(0, slash)))
			return slash == path.npos ? &node : FindNode(node, path.substr(slash + 1));
		if (node.contains("children")) {
			for (Json& child : node["children"])
				queue.push_back(&child);
		}
	}
	return nullptr;
}

// Writes out the templates in one file.
class Expander {
public:
	explicit Expander(const std::string& file) : outermost(file), file(file) {}

	void ExpandList(Json& nodes) const
	{
		if (!nodes.is_array())
			Fail("expected a list of objects, found " + nodes.dump());
		for (Json& node : nodes)
			Expand(node);
	}

	// Takes the arguments for the template's parameters out of the object that uses it.
	Json ExpandTemplate(Json root, Json& use) const
	{
		RequireObject(root);
		Json arguments = Take(root, "parameters");
		for (const auto& [name, value] : arguments.items()) {
			// Taken out of the use, or the argument would later be laid over the template as a
			// member of the object.
			if (use.contains(name))
				value = Take(use, name);
		}
		// Done before expanding, so that an argument may also supply a template's name or be
		// passed on to another template.
		Substitute(root, arguments);
		Expand(root, &use);
		return root;
	}

private:
	// A template may rightly meet itself through an argument, as a list in a list does; only depth tells a loop.
	static constexpr int kDeepest = 32;

	Expander(std::string file, const Expander& user) : outermost(user.outermost), file(std::move(file)), depth(user.depth + 1) {}

	[[noreturn]] void Fail(const std::string& message) const
	{
		// Names the file that was asked for, then the template at fault: "scenes/a.json:
		// templates/b.json: expected an object, found 5".
		throw SceneError(outermost + ": " + (depth > 0 ? file + ": " : "") + message);
	}

	void RequireObject(const Json& node) const
	{
		if (!node.is_object())
			Fail("expected an object, found " + node.dump());
	}

	// For the root of a template, the use may also hold arguments for the template that the root is based on.
	void Expand(Json& node, Json* use = nullptr) const
	{
		RequireObject(node);
		const Json name = Take(node, "template");
		if (node.contains("children"))
			ExpandList(node["children"]);
		if (name.is_null())
			return;

		// Plain members of the use may be arguments for this root's own base. Children and
		// components stay behind, and the user's Override lays them over the finished tree.
		if (use)
			PassOnPlainMembers(*use, node);
		// Must leave the node before Load and Override, which would treat it as a plain member.
		// Its changes come before the node's own, so they cannot reach children that the node
		// adds.
		Json inner = Take(node, "with");
		Json base = Load(name, node);
		OverrideDescendants(base, inner);
		Override(base, node);
		node = std::move(base);
	}

	static void PassOnPlainMembers(Json& from, Json& to)
	{
		// A copy to loop over, since Take erases from the original.
		const Json members = from;
		for (const auto& [key, value] : members.items()) {
			if (key != "children" && !SceneFiles::IsComponentKey(key))
				to[key] = Take(from, key);
		}
	}

	Json Load(const Json& name, Json& use) const
	{
		const std::string used = SceneFiles::TemplateFile(name.is_string() ? name.get<std::string>() : name.dump());
		// The outermost file is at depth 0 and a template it uses at 1, so 32 may nest and the
		// next one fails.
		if (depth == kDeepest)
			Fail(used + " contains itself");
		if (!parsedTemplates.contains(used) && !SceneFiles::Exists(used))
			Fail("there is no " + used);
		return Expander(used, *this).ExpandTemplate(ParsedTemplate(used), use);
	}

	void OverrideDescendants(Json& root, Json& changesByName) const
	{
		for (const auto& [path, changes] : changesByName.items()) {
			Json* node = FindNode(root, path);
			if (!node)
				Fail("\"with\" names \"" + path + "\", which its template does not have");
			// Changes may use templates too. Null fails here, so a descendant cannot be removed
			// this way.
			Expand(changes);
			Override(*node, changes);
		}
	}

	const std::string outermost;
	const std::string file;
	const int depth = 0;
};

} // namespace

void Scenes::AddContentFolder(std::string folder)
{
	extraFolders.push_back(std::move(folder));
	// The new folder may hold another file for a template that is already cached.
	ForgetTemplates();
}

std::string SceneFiles::SceneFile(std::string_view name)
{
	return "scenes/" + std::string(name) + ".json";
}

std::string SceneFiles::TemplateFile(std::string_view name)
{
	return "templates/" + std::string(name) + ".json";
}

bool SceneFiles::Exists(const std::string& file)
{
	return !Locate(file).empty();
}

std::string SceneFiles::Read(const std::string& file)
{
	const std::string path = Locate(file);
	if (path.empty())
		throw SceneError("There is no " + file);
	return ReadWholeFile(path);
}

std::vector<std::string> SceneFiles::NamesIn(std::string_view folder)
{
	std::set<std::string> names;
	for (const auto& root : Folders()) {
		std::error_code absent;
		// With the error code, a root that lacks this folder gives an empty range instead of
		// throwing.
		for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder, absent)) {
			if (entry.path().extension() == ".json")
				names.insert(entry.path().lexically_relative(root / folder).replace_extension());
		}
	}
	return {names.begin(), names.end()};
}

Json SceneFiles::ParseScene(std::string_view text, const std::string& file)
{
	Json scene = Parse(text, file);
	// A list or a bare value has no such member, so it fails here as well.
	if (!scene.contains("objects") || scene.size() != 1)
		throw SceneError(file + ": expected {\"objects\": [...]}");
	Expander(file).ExpandList(scene["objects"]);
	return Take(scene, "objects");
}

Json SceneFiles::ParseTemplate(std::string_view text, const std::string& file)
{
	Json noArguments = Json::object();
	return Expander(file).ExpandTemplate(Parse(text, file), noArguments);
}

std::shared_ptr<const Json> SceneFiles::LoadTemplate(std::string_view name)
{
	// The pointer is shared, so a caller's template stays good after the cache is dropped.
	if (const auto known = expandedTemplates.find(name); known != expandedTemplates.end())
		return known->second;
	const std::string file = TemplateFile(name);
	return expandedTemplates[std::string(name)] = std::make_shared<Json>(ParseTemplate(Read(file), file));
}

bool SceneFiles::IsComponentKey(std::string_view key)
{
	// The cast matters: isupper is undefined for a negative char, which a non-ASCII name may begin
	// with.
	return !key.empty() && std::isupper(static_cast<unsigned char>(key.front()));
}
