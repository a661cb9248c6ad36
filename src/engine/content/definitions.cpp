/*
 * Expands authored JSON, in which a value can extend named definitions and take parameters, into
 * plain JSON. Expand starts one Expansion, whose Value sends objects, lists and texts down their
 * own paths and is called again for what lies inside them. An object is built from its bases
 * first, and its own members are then laid over the result. A Scope carries the parameters down
 * the walk, while the stack of open definitions lets Find pass over one that is still being
 * expanded.
 */
#include "engine/content/definitions.h"

#include <algorithm>
#include <fmt/core.h>
#include <set>

namespace {

constexpr std::string_view kExtends = "extends";
constexpr std::string_view kKind = "kind";

const std::string& TextOf(const Json& json)
{
	return json.get_ref<const std::string&>();
}

const Json::object_t& MembersOf(const Json& json)
{
	return json.get_ref<const Json::object_t&>();
}

// An object that grows by itself copies all that is in it, to the last leaf. This one moves it.
void MakeRoom(Json::object_t& members, size_t additions)
{
	if (members.capacity() >= members.size() + additions)
		return;
	Json::object_t grown;
	// Room for at least twice the size keeps repeated additions from moving everything each time:
	// 4 members and 1 addition get room for 8.
	grown.reserve(std::max(2 * members.size(), members.size() + additions));
	for (auto& [key, value] : members)
		grown.emplace_back(key, std::move(value));
	members.swap(grown);
}

bool NamesShared(const Json& json)
{
	return json.is_string() && TextOf(json).starts_with('@');
}

// An element that is a list is spliced in; one that is null is left out.
void Splice(Json& list, Json&& addition)
{
	if (addition.is_array())
		std::move(addition.begin(), addition.end(), std::back_inserter(list));
	else if (!addition.is_null())
		list.push_back(std::move(addition));
}

void Append(Json& list, Json&& addition)
{
	// A field that holds a single value becomes a list with that value first: 1 and then 2 give
	// [1, 2]. A field that was missing is null here, so Splice drops it and the list starts empty.
	if (!list.is_array()) {
		Json lone = std::exchange(list, Json::array());
		Splice(list, std::move(lone));
	}
	Splice(list, std::move(addition));
}

// An object changes the one it inherits member by member, unless it says anew what it is.
bool Amends(const Json& written, const Json& inherited)
{
	return written.is_object() && inherited.is_object() && !written.contains(kKind) && !written.contains(kExtends);
}

// The parameters that a definition sees: those of whoever extends it, then its own defaults.
class Scope {
public:
	// The name is a view of a key in the JSON that is being expanded, so that JSON must outlive
	// the scope.
	void Bind(std::string_view name, Json value) { parameters.push_back({name, std::move(value)}); }
	bool Has(std::string_view name) const { return std::ranges::count(parameters, name, &Parameter::name) > 0; }

	// Null when there is no such parameter.
	const Json* Use(std::string_view name)
	{
		const auto found = std::ranges::find(parameters, name, &Parameter::name);
		if (found == parameters.end())
			return nullptr;
		found->used = true;
		return &found->value;
	}

	bool WasUsed(std::string_view name) const { return std::ranges::find(parameters, name, &Parameter::name)->used; }

private:
	struct Parameter {
		std::string_view name;
		Json value;
		bool used = false;
	};

	std::vector<Parameter> parameters;
};

} // namespace

// One call of Expand.
class Definitions::Expansion {
public:
	Expansion(const Definitions& definitions, std::string_view recordName, JsonReader& reader)
		: definitions(definitions), recordName(recordName), reader(reader)
	{}

	Json Root(const Json& value)
	{
		Scope scope;
		// Find tells open definitions by their address, so a record is recognised as open only if
		// this is the copy that Definitions::Add returned.
		open.push_back(&value);
		return Value(value, scope);
	}

private:
	Json Value(const Json& value, Scope& scope)
	{
		if (value.is_object())
			return Object(value, scope);
		if (value.is_array())
			return List(value, scope);
		if (NamesShared(value)) {
			Json shared;
			Scope noArguments;
			Inherit(shared, value, noArguments);
			return shared;
		}
		return value.is_string() ? Text(TextOf(value), scope) : value;
	}

	Json List(const Json& elements, Scope& scope)
	{
		Json list = Json::array();
		for (size_t index = 0; index < elements.size(); ++index) {
			const JsonReader::Step step(reader, index);
			const Json& element = elements[index];
			// A list written in place stays one element, but one that comes from a name or a
			// parameter is spliced in: with "@L" as [2, 3], ["@L", 1] gives [2, 3, 1], while [[2,
			// 3], 1] stays as it is.
			if (element.is_array() || element.is_null())
				list.push_back(Value(element, scope));
			else
				Splice(list, Value(element, scope));
		}
		return list;
	}

	// A text that is only a parameter becomes that parameter's value, whatever its type.
	Json Text(const std::string& text, Scope& scope)
	{
		const auto inName = [](unsigned char letter) { return std::isalnum(letter) != 0; };
		std::string filled;
		size_t done = 0;
		// Each turn adds the text before a parameter and then its value: with "$n" as 3, "a$n-b"
		// becomes "a3-b".
		for (size_t start; (start = text.find('$', done)) != text.npos;) {
			const size_t end = std::find_if_not(text.begin() + start + 1, text.end(), inName) - text.begin();
			Json value = Parameter(std::string_view(text).substr(start, end - start), scope);
			if (start == 0 && end == text.size())
				return value;
			filled += text.substr(done, start - done) + (value.is_string() ? TextOf(value) : value.dump());
			done = end;
		}
		return filled.append(text, done);
	}

	Json Parameter(std::string_view name, Scope& scope)
	{
		if (const Json* value = scope.Use(name))
			return *value;
		if (name == "$name")
			return recordName;
		reader.Fail(fmt::format("the parameter \"{}\" must be given", name));
		return nullptr;
	}

	Json Object(const Json& object, Scope& scope)
	{
		// Arguments are worked out in the surrounding scope but bound in a new one, so they reach
		// the bases, but neither each other nor the object's own members.
		Scope arguments;
		for (const auto& [key, value] : MembersOf(object)) {
			if (key.starts_with('$'))
				arguments.Bind(key, Value(value, scope));
		}

		Json result;
		InheritAll(result, object, arguments);
		// This has to follow InheritAll, during which the bases mark the arguments that they use.
		for (const auto& [key, value] : MembersOf(object)) {
			if (key.starts_with('$') && !arguments.WasUsed(key))
				reader.Fail(fmt::format("nothing uses the parameter \"{}\"", key));
		}
		SetMembers(result, object, scope);
		return result;
	}

	void InheritAll(Json& result, const Json& object, Scope& scope)
	{
		const auto bases = object.find(kExtends);
		if (bases == object.end())
			return;
		// Walking anything but a list gives the value itself.
		for (const Json& base : *bases) {
			// A base may bring the kind if it comes first. A later one may do so only if the
			// result already has a kind.
			const bool followsAnAddition = &base != &*bases->begin() && !result.contains(kKind);
			Inherit(result, base, scope);
			if (followsAnAddition && result.contains(kKind))
				reader.Fail(base.dump() + " says what this is, so it must come first: it would overwrite what stands before it");
		}
	}

	void Inherit(Json& result, const Json& name, Scope& scope)
	{
		const Json* definition = Find(name);
		if (!definition)
			return;

		open.push_back(definition);
		if (definition->is_object()) {
			// Names that are already bound are kept, so the order decides who wins: the arguments
			// of whoever extends this, then its own defaults, then those of its bases.
			BindDefaults(*definition, scope);
			InheritAll(result, *definition, scope);
			SetMembers(result, *definition, scope);
		} else {
			result = Value(*definition, scope);
		}
		open.pop_back();
	}

	void BindDefaults(const Json& definition, Scope& scope)
	{
		for (const auto& [key, value] : MembersOf(definition)) {
			if (key.starts_with('$') && !scope.Has(key))
				scope.Bind(key, Value(value, scope));
		}
	}

	void SetMembers(Json& result, const Json& object, Scope& scope)
	{
		if (result.is_null())
			result = Json::object();
		if (result.is_object())
			MakeRoom(result.get_ref<Json::object_t&>(), object.size());
		for (const auto& [key, value] : MembersOf(object)) {
			if (key == kExtends || key.starts_with('$'))
				continue;
			const JsonReader::Step step(reader, key);
			if (result.is_object())
				SetMember(result, key, value, scope);
			else
				reader.Fail("what is extended here is no object, so it has no fields");
		}
	}

	void SetMember(Json& result, const std::string& key, const Json& value, Scope& scope)
	{
		if (key.starts_with('+'))
			return Append(result[key.substr(1)], Value(value, scope));

		// The reference stays good while Value runs, since that builds a separate value and does
		// not touch the result.
		Json& member = result[key];
		if (Amends(value, member))
			SetMembers(member, value, scope);
		else
			member = Value(value, scope);
		// Writing null takes an inherited field away. A field whose value could not be worked out
		// goes the same way.
		if (member.is_null())
			result.erase(key);
	}

	// What is being expanded does not count, so that a record can extend the one that it replaces.
	const Json* Find(const Json& name)
	{
		bool isOpen = false;
		// The nearest layer that has a definition not yet open wins. A record "A" that extends "A"
		// passes over itself here and finds the one in a layer below. When nothing is found,
		// isOpen only chooses the message.
		for (const Definitions* layer = &definitions; layer && name.is_string(); layer = layer->below) {
			std::vector<const Json*> found;
			for (auto [entry, end] = layer->byName.equal_range(TextOf(name)); entry != end; ++entry) {
				if (std::ranges::count(open, &entry->second) > 0)
					isOpen = true;
				else
					found.push_back(&entry->second);
			}
			if (found.size() > 1)
				reader.Fail(fmt::format("several records are named {}", name.dump()));
			if (!found.empty())
				return found.front();
		}
		reader.Fail(name.dump() + (isOpen ? " is built on itself" : " is not defined"));
		return nullptr;
	}

	const Definitions& definitions;
	std::string_view recordName;
	JsonReader& reader;

	// The definitions that are being expanded, outermost first.
	std::vector<const Json*> open;
};

const Json& Definitions::Add(std::string name, Json definition)
{
	// A multimap leaves its entries in place, so the reference stays good as more are added. Equal
	// names are kept side by side, which lets Find report them.
	return byName.emplace(std::move(name), std::move(definition))->second;
}

Json Definitions::Expand(const Json& value, std::string_view name, JsonReader& reader) const
{
	return Expansion(*this, name, reader).Root(value);
}

Json ParseAuthoredJson(std::string_view text, JsonReader& reader)
{
	std::vector<std::set<std::string>> openObjects;
	std::string recordName;
	const auto watchKeys = [&](int depth, Json::parse_event_t event, const Json& parsed) {
		if (event == Json::parse_event_t::object_start) {
			openObjects.emplace_back();
		} else if (event == Json::parse_event_t::object_end) {
			openObjects.pop_back();
		} else if (event == Json::parse_event_t::key) {
			// Keys at depth 1 belong to the outermost object, so the message names the entry in
			// which the repeated key lies.
			if (depth == 1)
				recordName = TextOf(parsed);
			if (!openObjects.back().insert(TextOf(parsed)).second)
				reader.Fail(fmt::format("{}: {} is written twice", recordName, parsed.dump()));
		}
		return true;
	};

	try {
		return Json::parse(text, watchKeys, true, true);
	} catch (const Json::exception& error) {
		const std::string_view message = error.what();
		// The library begins its messages with an identifier in brackets, which is cut off here.
		reader.Fail(message.substr(message.find("] ") + 2));
		return nullptr;
	}
}
