/*
 * Turns the source text of macro arguments into names and answers questions by those names.
 * BuildFieldTable pairs the names with byte offsets, so that one table can serve all objects of a
 * class. Kinds keeps a process-wide registry, which Register fills and the other functions search.
 * A family is only a test on a finished record, so a lookup has to make a record before it knows
 * whether the kind belongs. The value types at the end move integers of different widths through
 * int64_t.
 */
#include "engine/core/fields.h"

#include <algorithm>
#include <map>
#include <set>
#include <typeindex>

namespace {

// The members' names in a list as it was written: "a, Within(0, 1, b)" gives "a" and "b".
std::vector<std::string_view> SplitNames(std::string_view list)
{
	const auto inName = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
	std::vector<std::string_view> names;
	// The name seen last before a top-level comma is the member's. In "Within(0, 1, b)" the words
	// Within, 0 and 1 are overwritten in turn by b, and the inner commas end nothing because depth
	// is 1 there.
	std::string_view lastName;
	int depth = 0;
	for (size_t at = 0; at < list.size(); ++at) {
		if (inName(list[at])) {
			const auto end = std::find_if_not(list.begin() + at, list.end(), inName);
			lastName = {list.begin() + at, end};
			// One less than the length, because the loop's own ++at takes the last step.
			at += lastName.size() - 1;
		} else if (list[at] == '"') {
			// A quoted text, as in Named("x", b), is passed over whole, so its letters and commas
			// do not count.
			at = list.find('"', at + 1);
		} else if (list[at] == ',' && depth == 0) {
			names.push_back(lastName);
		} else {
			depth += (list[at] == '(') - (list[at] == ')');
		}
	}
	names.push_back(lastName);
	return names;
}

ptrdiff_t Distance(const void* from, const void* to)
{
	return static_cast<const char*>(to) - static_cast<const char*>(from);
}

template <class Integer>
FieldRef WithWidthOf(FieldRef field)
{
	field.options.width = ValueTypes::kWidthOf<Integer>;
	return field;
}

FieldRef WithFlag(FieldRef field, bool FieldOptions::* flag)
{
	field.options.*flag = true;
	return field;
}

struct KindRegistry {
	// Kinds of different families may share a name, hence the multimap; std::less<> lets it be
	// searched with a string_view.
	std::multimap<std::string, Kinds::Factory, std::less<>> factories;
	// The names are views, so the registered text must live as long as the registry, as the
	// literals of REGISTER_KINDS do.
	std::map<std::type_index, std::string_view> names;
	std::set<RecordTest> checkedFamilies;
};

// Made at first use, because REGISTER_KINDS calls in while the static objects of other files are
// still being set up.
KindRegistry& Registry()
{
	static KindRegistry registry;
	return registry;
}

// A family is known only by its test, so it is checked when it is first used: as the content or a scene is loaded.
void RequireDistinctNames(RecordTest family)
{
	KindRegistry& registry = Registry();
	if (registry.checkedFamilies.contains(family))
		return;
	std::set<std::string_view> taken;
	// Only names held more than once are worth a trial record. The first such kind of the family
	// enters its name in taken; a second cannot, and throws before the family is marked as
	// checked.
	for (const auto& [name, create] : registry.factories) {
		if (registry.factories.count(name) > 1 && family(*std::unique_ptr<Record>(create())) && !taken.insert(name).second)
			throw std::logic_error("Two kinds of one family are named " + name + "; rename one of the classes");
	}
	registry.checkedFamilies.insert(family);
}

// Tries the kinds of this name in turn. A record that fails the family's test is destroyed at
// once, and null means that none passed.
std::unique_ptr<Record> CreateExactly(std::string_view name, RecordTest family)
{
	for (auto [kind, end] = Registry().factories.equal_range(name); kind != end; ++kind) {
		std::unique_ptr<Record> record(kind->second());
		if (family(*record))
			return record;
	}
	return nullptr;
}

} // namespace

FieldRef AsByte(FieldRef field)
{
	return WithWidthOf<uint8_t>(field);
}

FieldRef AsInt16(FieldRef field)
{
	return WithWidthOf<int16_t>(field);
}

FieldRef LongCount(FieldRef field)
{
	return WithFlag(field, &FieldOptions::longCount);
}

FieldRef Unsent(FieldRef field)
{
	return WithFlag(field, &FieldOptions::unsent);
}

FieldRef Within(int32_t lowest, int32_t highest, FieldRef field)
{
	field.options.lowest = lowest;
	field.options.highest = highest;
	return WithFlag(field, &FieldOptions::bounded);
}

FieldRef Named(const char* name, FieldRef field)
{
	field.options.name = name;
	return field;
}

FieldRef Required(FieldRef field)
{
	return WithFlag(field, &FieldOptions::required);
}

FieldRef Optional(FieldRef field)
{
	return WithFlag(field, &FieldOptions::optional);
}

FieldTable BuildFieldTable(const void* object, FieldView base, std::string_view names, std::initializer_list<FieldRef> fields)
{
	// The base's offsets count from the base part of the object. If that part begins 8 bytes in, a
	// field at 16 there is at 24 here. Without a base the table starts empty.
	FieldTable table = base.table ? *base.table : FieldTable();
	for (Field& inherited : table)
		inherited.offset += Distance(object, base.object);

	const auto ownNames = SplitNames(names);
	size_t index = 0;
	for (const FieldRef& field : fields) {
		// A name given by Named wins, but the index still moves on, since the list holds a name
		// for that entry too.
		const std::string_view name = field.options.name ? field.options.name : ownNames.at(index);
		table.push_back({name, Distance(object, field.address), field.type, field.options});
		++index;
	}
	return table;
}

FieldView Record::Fields() const
{
	static const FieldTable none;
	return {this, &none};
}

void Kinds::Register(std::string_view names, std::initializer_list<Kind> kinds)
{
	// New kinds may clash in a family that has already passed, so families are checked again at
	// their next use.
	Registry().checkedFamilies.clear();
	// Moves in step with the names, so both lists must have the same order and length.
	const Kind* kind = kinds.begin();
	for (const std::string_view name : SplitNames(names)) {
		// A class that is registered again keeps its first name and gets no second factory.
		if (Registry().names.emplace(*kind->type, name).second)
			Registry().factories.emplace(name, kind->create);
		++kind;
	}
}

std::unique_ptr<Record> Kinds::Create(std::string_view name, RecordTest family)
{
	RequireDistinctNames(family);
	// The exact name goes first: if a family has both Spinner and SpinnerData, "Spinner" means the
	// former.
	if (auto record = CreateExactly(name, family))
		return record;
	return CreateExactly(std::string(name) + "Data", family);
}

std::string_view Kinds::NameOf(const Record& record)
{
	const auto found = Registry().names.find(typeid(record));
	return found == Registry().names.end() ? std::string_view() : found->second;
}

std::vector<std::string_view> Kinds::Names(RecordTest family)
{
	std::vector<std::string_view> names;
	for (const auto& [name, create] : Registry().factories) {
		if (family(*std::unique_ptr<Record>(create())))
			names.push_back(name);
	}
	return names;
}

namespace ValueTypes {

namespace {

// Passes a zero whose type tells the call what to work with. Eight bytes of either sign go through
// int64_t, so an unsigned number above its maximum comes out negative.
template <class Call>
auto WithIntegerOf(IntegerWidth width, Call call)
{
	switch (width.bytes) {
	case 1:
		return width.isSigned ? call(int8_t()) : call(uint8_t());
	case 2:
		return width.isSigned ? call(int16_t()) : call(uint16_t());
	case 4:
		return width.isSigned ? call(int32_t()) : call(uint32_t());
	default:
		return call(int64_t());
	}
}

} // namespace

// Widening keeps the sign of the stored type: a byte of 0xFF gives -1 when signed and 255 when
// not.
int64_t Integer::Load(const void* value) const
{
	return WithIntegerOf(width, [value](auto number) -> int64_t {
		std::memcpy(&number, value, sizeof number);
		return number;
	});
}

// Copies the first bytes of the number, which hold its low part on a little-endian machine. The
// range is not checked here: 300 stored in one byte becomes 44.
void Integer::Store(void* value, int64_t number) const
{
	std::memcpy(value, &number, width.bytes);
}

// The index is not checked; callers keep it below the list's size.
void* List::At(const void* list, size_t index) const
{
	return static_cast<char*>(const_cast<void*>(Data(list))) + index * stride;
}

void Object::GetFields(const void*, FieldView&) const
{
	throw std::logic_error("A type without fields was used in a form that it does not define");
}

} // namespace ValueTypes
