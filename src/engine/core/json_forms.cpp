/*
 * Gives values their JSON form in both directions and notes what does not fit. A value type works
 * on a raw pointer and hands the parts of its value to their own types, so the code descends along
 * with the JSON tree; types with fields go through ReadFields and WriteFields. The reader carries
 * the path and the list of mistakes along: Step extends the path, Fail puts it before the message,
 * and reading goes on. ReadJsonText ends with ThrowIfFailed, which makes one JsonError of the
 * whole list.
 */
#include "engine/core/fields.h"
#include "engine/core/json.h"

#include <algorithm>
#include <charconv>
#include <fmt/ranges.h>
#include <numeric>
#include <utility>

namespace {

// Counts the letters to insert, drop or replace, keeping a single row of the usual table. Here
// row[at] still holds the value from the previous letter until it is exchanged, and that old value
// is the diagonal of the next column. From "a" to "b" the row goes from 0, 1 to 1, 1, so the
// distance is 1.
size_t EditDistance(std::string_view from, std::string_view to)
{
	std::vector<size_t> row(to.size() + 1);
	std::iota(row.begin(), row.end(), 0);
	for (const char letter : from) {
		size_t diagonal = row[0]++;
		for (size_t at = 1; at < row.size(); ++at)
			diagonal = std::exchange(row[at], std::min({row[at] + 1, row[at - 1] + 1, diagonal + (letter != to[at - 1])}));
	}
	return row.back();
}

// Names the kind of the family that was probably meant, if any comes close.
std::string Suggestion(std::string_view written, RecordTest family)
{
	std::string suggestion;
	// Allows about one slip in three letters: for a name of 7 letters best starts at 3, so a
	// distance of 2 still counts. Among equals the first in sorted order stays.
	size_t best = written.size() / 3 + 1;
	for (std::string_view kind : Kinds::Names(family)) {
		// Shown without the ending, since Kinds::Create accepts the short name as well.
		if (kind.ends_with("Data") && !written.ends_with("Data"))
			kind.remove_suffix(4);
		if (const size_t distance = EditDistance(written, kind); distance < best) {
			best = distance;
			suggestion = fmt::format("; did you mean \"{}\"?", kind);
		}
	}
	return suggestion;
}

constexpr std::string_view kKind = "kind";

// One line without spaces. Text that is not valid UTF-8 gets replacement characters, where the
// default handler would throw in the middle of reporting a mistake.
std::string Dump(const Json& json)
{
	return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

// Lists and objects are named only by their type, so that a message does not carry a whole tree.
void FailExpected(JsonReader& reader, std::string_view expected, const Json& found)
{
	reader.Fail(fmt::format("expected {}, found {}", expected, found.is_structured() ? found.type_name() : Dump(found)));
}

bool EqualInAnyCase(std::string_view a, std::string_view b)
{
	return std::ranges::equal(a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

// The exact name wins; a lenient reader also takes one that differs in case.
template <class Entries>
const typename Entries::value_type* FindByName(const Entries& entries, std::string_view name, const JsonReader& reader)
{
	auto found = std::ranges::find_if(entries, [&](const auto& entry) { return entry.name == name; });
	if (found == entries.end() && reader.mode == JsonReader::Mode::Lenient)
		found = std::ranges::find_if(entries, [&](const auto& entry) { return EqualInAnyCase(entry.name, name); });
	return found == entries.end() ? nullptr : &*found;
}

std::string NamesOf(const FieldTable& table)
{
	std::string names;
	for (const Field& field : table)
		names += fmt::format("{}{}", names.empty() ? "" : ", ", field.name);
	return names.empty() ? "none" : names;
}

// The keys of an object are always text, also those of a map from numbers.
Json KeyAsValue(const std::string& key, const ValueType& type)
{
	// The key must be a number from end to end: "12" becomes 12 for a map from integers, while
	// "12a" and an empty key stay text. A map from strings keeps "12" as text too.
	int64_t number = 0;
	const auto parsed = std::from_chars(key.data(), key.data() + key.size(), number);
	const bool isNumber = parsed.ec == std::errc() && parsed.ptr == key.data() + key.size();
	return isNumber && &type != &ValueTypeOf<std::string>() ? Json(number) : Json(key);
}

// An optional is excepted, because null has a meaning for it: it clears the value.
bool IsIgnoredNull(const Json& json, const Field& field, const JsonReader& reader)
{
	return json.is_null() && reader.mode == JsonReader::Mode::Lenient && !dynamic_cast<const ValueTypes::Maybe*>(field.type);
}

// What stands for an entry that others sent as null. A number or a flag may be known by its place, so it becomes 0 or false;
// anything else is left out.
std::optional<Json> InPlaceOfNull(const ValueType& element)
{
	if (&element == &ValueTypeOf<bool>())
		return false;
	// An enumeration is an Integer too, but a 0 in its place might be a member that nobody sent.
	const bool isWhole =
		dynamic_cast<const ValueTypes::Integer*>(&element) && !dynamic_cast<const ValueTypes::Enumeration*>(&element);
	if (isWhole || &element == &ValueTypeOf<float>() || &element == &ValueTypeOf<double>())
		return 0;
	return std::nullopt;
}

// Whoever goes through a list of records of its own finds one at every place.
bool IsMissingRecord(const Json& entry, const ValueType& element)
{
	const auto* pointer = entry.is_null() ? dynamic_cast<const ValueTypes::RecordPointer*>(&element) : nullptr;
	return pointer && pointer->owned;
}

// With integers [1, null, 3] becomes [1, 0, 3]; with texts ["a", null] becomes ["a"]. The result
// holds no null, which lets List::ReadJson call itself with it just once.
Json WithoutNulls(const Json& list, const ValueType& element)
{
	const std::optional<Json> substitute = InPlaceOfNull(element);
	Json rest = Json::array();
	for (const Json& entry : list) {
		if (!entry.is_null())
			rest.push_back(entry);
		else if (substitute)
			rest.push_back(*substitute);
	}
	return rest;
}

void ReadField(const Json& json, FieldView fields, const Field& field, JsonReader& reader)
{
	const FieldOptions& options = field.options;
	// Compared before the value is narrowed to its own width. Only a number is compared; anything
	// else goes on to the type's reader, which accepts or refuses it.
	if (options.bounded && json.is_number() && (json < options.lowest || json > options.highest))
		return FailExpected(reader, fmt::format("a number from {} to {}", options.lowest, options.highest), json);
	field.type->ReadJson(fields.ValueOf(field), json, reader);
}

} // namespace

Json ParseJson(std::string_view text, std::string_view source)
{
	try {
		// The last two arguments ask for exceptions and for comments to be skipped.
		return Json::parse(text, nullptr, true, true);
	} catch (const Json::exception& error) {
		// The library puts its own error name in brackets before the text; only what follows "] "
		// is kept, with the line and column.
		const std::string_view message = error.what();
		throw JsonError(fmt::format("{}: {}", source, message.substr(message.find("] ") + 2)));
	}
}

std::string WriteJsonText(const ValueType& type, const void* value)
{
	Json json;
	JsonWriter writer;
	type.WriteJson(value, json, writer);
	return Dump(json);
}

// Mistakes are thrown only after the whole value was read, so the value may be partly filled by
// then.
void ReadJsonText(const ValueType& type, void* value, std::string_view text, JsonReader& reader)
{
	type.ReadJson(value, ParseJson(text, reader.source.empty() ? "JSON" : reader.source), reader);
	reader.ThrowIfFailed();
}

// Remembers the length of the path so that the destructor can cut it back. Steps must therefore
// end in the reverse order of their making, as local variables do. The steps "to", 2 and "value"
// give "to[2].value"; an index needs no dot before it.
JsonReader::Step::Step(JsonReader& reader, std::string_view name) : reader(reader), lengthBefore(reader.path.size())
{
	if (lengthBefore > 0)
		reader.path += '.';
	reader.path += name;
}

JsonReader::Step::Step(JsonReader& reader, size_t index) : reader(reader), lengthBefore(reader.path.size())
{
	fmt::format_to(std::back_inserter(reader.path), "[{}]", index);
}

JsonReader::Step::~Step()
{
	reader.path.resize(lengthBefore);
}

// Goes by the members that the JSON has, so a field that is left out keeps the value it had. Only
// a field marked as required must be there, which is checked at the end.
void JsonReader::ReadFields(const Json& json, FieldView fields, std::initializer_list<std::string_view> reserved)
{
	if (!json.is_object())
		return FailExpected(*this, "an object", json);

	std::vector<bool> given(fields.table->size());
	for (const auto& [name, member] : json.get_ref<const Json::object_t&>()) {
		if (std::ranges::count(reserved, name) > 0)
			continue;
		const Step step(*this, name);
		const Field* field = FindByName(*fields.table, name, *this);
		if (!field && mode == Mode::Strict)
			Fail("no such field; there are: " + NamesOf(*fields.table));
		if (!field || IsIgnoredNull(member, *field, *this))
			continue;
		// The field's place in the table is its index in given. A null does not satisfy a required
		// field, even if its type can read one.
		given[field - fields.table->data()] = !member.is_null();
		ReadField(member, fields, *field, *this);
	}

	for (size_t index = 0; index < given.size(); ++index) {
		const Field& field = (*fields.table)[index];
		if (field.options.required && !given[index]) {
			// The member is not in the JSON, so its name is added to the path by hand.
			const Step step(*this, field.name);
			Fail("must be given");
		}
	}
}

std::unique_ptr<Record> JsonReader::CreateKind(const Json& json, RecordTest family)
{
	// Either the text itself or the object's "kind". An object without one stands for itself here
	// and fails the test for a string below.
	const Json& name = json.is_object() && json.contains(kKind) ? json.at(kKind) : json;
	if (!name.is_string()) {
		FailExpected(*this, "the name of a kind, or an object with a \"kind\"", name);
		return nullptr;
	}
	auto record = Kinds::Create(name.get_ref<const std::string&>(), family);
	if (!record)
		Fail(fmt::format("there is no kind {} for this place{}", Dump(name), Suggestion(name.get<std::string>(), family)));
	return record;
}

// An empty source or path is left out together with its colon, so a mistake at the root of unnamed
// JSON is the bare message.
void JsonReader::Fail(std::string_view message)
{
	std::string line;
	for (const std::string& place : {source, path}) {
		if (!place.empty())
			line += place + ": ";
	}
	errors.push_back(line.append(message));
}

void JsonReader::ThrowIfFailed() const
{
	if (!errors.empty())
		throw JsonError(fmt::format("{}", fmt::join(errors, "\n")));
}

// Knows no assets, so with the plain reader a reference by name is always a mistake; a derived
// reader overrides this.
const DataAsset* JsonReader::FindAsset(std::string_view, RecordTest)
{
	return nullptr;
}

// Adds to an object that is already there, which keeps the "kind" that RecordPointer::WriteJson
// sets first. Anything else, such as a new null, is replaced.
void JsonWriter::WriteFields(FieldView fields, Json& json)
{
	if (!json.is_object())
		json = Json::object();
	for (const Field& field : *fields.table)
		field.type->WriteJson(fields.ValueOf(field), json[std::string(field.name)], *this);
}

// The fallback for types that define no JSON form: reading is noted as a mistake, while writing
// gives null.
void ValueType::ReadJson(void*, const Json&, JsonReader& reader) const
{
	reader.Fail("cannot be given in JSON");
}

void ValueType::WriteJson(const void*, Json& json, JsonWriter&) const
{
	json = nullptr;
}

namespace ValueTypes {

template <class T>
void Scalar<T>::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	constexpr bool kFlag = std::is_same_v<T, bool>;
	constexpr bool kText = std::is_same_v<T, std::string>;
	// Whole numbers also pass for float and double. After a mistake the value stays as it was.
	if (kFlag ? json.is_boolean() : kText ? json.is_string() : json.is_number())
		As<T>(value) = json.get<T>();
	else
		FailExpected(reader, kFlag ? "true or false" : kText ? "a text" : "a number", json);
}

template <class T>
void Scalar<T>::WriteJson(const void* value, Json& json, JsonWriter&) const
{
	if constexpr (std::is_same_v<T, float>) {
		// By way of its shortest text, or 0.1f would be written as 0.10000000149011612.
		const std::string text = fmt::format("{}", As<T>(value));
		double number = 0;
		std::from_chars(text.data(), text.data() + text.size(), number);
		json = number;
	} else {
		json = As<T>(value);
	}
}

// The bodies above are visible only in this source file, so the types that other files use must be
// instantiated here.
template struct Scalar<bool>;
template struct Scalar<float>;
template struct Scalar<double>;
template struct Scalar<std::string>;

void JsonTree::ReadJson(void* value, const Json& json, JsonReader&) const
{
	As<Json>(value) = json;
}

void JsonTree::WriteJson(const void* value, Json& json, JsonWriter&) const
{
	json = As<Json>(value);
}

void Integer::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	if (!json.is_number_integer())
		return FailExpected(reader, "a whole number", json);

	const auto number = json.get<int64_t>();
	// A number from 2^63 up turns negative in int64_t, which is right only for an unsigned field.
	// So a negative result needs either a signed field and a signed number, or an unsigned field
	// and an unsigned number.
	const bool signFits = number >= 0 || width.isSigned != json.is_number_unsigned();
	// Load reads the number back in the field's width, and a difference means that it was cut: 300
	// in an unsigned byte comes back as 44, and 200 in a signed one as -56.
	if (!signFits || Load(&number) != number)
		return reader.Fail(fmt::format("{} does not fit into {} bits", Dump(json), width.bytes * 8));
	Store(value, number);
}

void Integer::WriteJson(const void* value, Json& json, JsonWriter&) const
{
	if (width.isSigned)
		json = Load(value);
	else
		json = static_cast<uint64_t>(Load(value));
}

void Enumeration::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	// A number needs only to fit the width, not to belong to a member. That way a value without a
	// name, which WriteJson writes as its number, can be read again.
	if (json.is_number())
		return Integer::ReadJson(value, json, reader);

	const auto* member = json.is_string() ? FindByName(table.members, json.get_ref<const std::string&>(), reader) : nullptr;
	if (!member)
		return FailExpected(reader, fmt::format("a member of {}", table.typeName), json);
	Store(value, member->value);
}

void Enumeration::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	const std::string_view name = table.NameOf(Load(value));
	if (writer.enumsAsNumbers || name.empty())
		Integer::WriteJson(value, json, writer);
	else
		json = name;
}

void List::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	// A fixed list must have its exact length, so the Resize calls below never ask it for another,
	// and the short form for one element is not open to it.
	if (fixed && !(json.is_array() && json.size() == Size(value)))
		return FailExpected(reader, fmt::format("a list of {}", Size(value)), json);

	// In what we author, a list of one may be written as its element.
	if (!json.is_array() && reader.mode == JsonReader::Mode::Strict && !json.is_null()) {
		Resize(value, 1);
		return element().ReadJson(At(value, 0), json, reader);
	}
	if (!json.is_array())
		return FailExpected(reader, "a list", json);

	// The list is first read as it is, because null may be right for its elements, as with
	// optionals. Only if that adds mistakes is it worth reading again without the nulls.
	const size_t errorsBefore = reader.errors.size();
	Resize(value, json.size());
	for (size_t index = 0; index < json.size(); ++index) {
		const JsonReader::Step step(reader, index);
		if (IsMissingRecord(json[index], element()))
			FailExpected(reader, "a record", json[index]);
		else
			element().ReadJson(At(value, index), json[index], reader);
	}
	const bool isMendable = reader.mode == JsonReader::Mode::Lenient && std::ranges::any_of(json, &Json::is_null);
	if (reader.errors.size() == errorsBefore || !isMendable)
		return;
	// A fixed list cannot lose entries, so it is mended only when each null had a substitute. The
	// mistakes of the first try are dropped, since the second reading notes again those that
	// remain.
	if (const Json rest = WithoutNulls(json, element()); !fixed || rest.size() == json.size()) {
		reader.errors.resize(errorsBefore);
		ReadJson(value, rest, reader);
	}
}

void List::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	json = Json::array();
	for (size_t index = 0; index < Size(value); ++index)
		element().WriteJson(At(value, index), json.emplace_back(), writer);
}

void Map::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	if (!json.is_object())
		return FailExpected(reader, "an object", json);

	// The JSON replaces the map's content and is not merged into it.
	Clear(value);
	for (const auto& entry : json.get_ref<const Json::object_t&>()) {
		const JsonReader::Step step(reader, entry.first);
		// Insert calls this to fill in the new key, so the key is read before its value, and
		// mistakes in either carry the same path.
		Visiting readKey([&](void* newKey, void*) { key().ReadJson(newKey, KeyAsValue(entry.first, key()), reader); });
		mapped().ReadJson(Insert(value, readKey), entry.second, reader);
	}
}

void Map::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	json = Json::object();
	Visiting writeEntry([&](void* entryKey, void* entryValue) {
		Json name;
		key().WriteJson(entryKey, name, writer);
		// A text is used as it is, because Dump would put quotes around it. The number 3 becomes
		// the key "3", which KeyAsValue turns back.
		mapped().WriteJson(entryValue, json[name.is_string() ? name.get<std::string>() : Dump(name)], writer);
	});
	Walk(value, writeEntry);
}

// Set empties the optional on null and otherwise returns the place of the element to read into.
void Maybe::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	if (void* present = Set(value, !json.is_null()))
		element().ReadJson(present, json, reader);
}

void Maybe::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	if (const void* present = Get(value))
		element().WriteJson(present, json, writer);
	else
		json = nullptr;
}

namespace {

const Record* ReadOwnedRecord(const Json& json, RecordTest family, JsonReader& reader)
{
	auto record = reader.CreateKind(json, family);
	if (!record)
		return nullptr;
	// The short form, just the kind's name, is read like an object without members, so required
	// fields are still missed.
	static const Json noFields = Json::object();
	reader.ReadFields(json.is_object() ? json : noFields, record->Fields(), {kKind});
	// Runs even if some fields were mistaken, so it must cope with values that were not read.
	record->AfterRead(reader);
	// Held by a unique_ptr until here, so an exception on the way frees the record; from now on
	// the pointer that receives it is the owner.
	return record.release();
}

const Record* ReadNamedAsset(const Json& json, RecordTest family, JsonReader& reader)
{
	if (!json.is_string()) {
		FailExpected(reader, "the name of a record", json);
		return nullptr;
	}
	const DataAsset* asset = reader.FindAsset(json.get_ref<const std::string&>(), family);
	if (!asset)
		reader.Fail(fmt::format("there is no record {} of the kind needed here", Dump(json)));
	return asset;
}

} // namespace

// After a mistake both readers return null, so the pointer never keeps its former record.
void RecordPointer::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	if (json.is_null())
		Set(value, nullptr);
	else
		Set(value, owned ? ReadOwnedRecord(json, family, reader) : ReadNamedAsset(json, family, reader));
}

void RecordPointer::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	const Record* record = Get(value);
	if (!record) {
		json = nullptr;
	} else if (owned) {
		// The double braces make an object with one member, to which WriteFields then adds the
		// record's fields.
		json = {{kKind, Kinds::NameOf(*record)}};
		writer.WriteFields(record->Fields(), json);
	} else {
		// A record held by reference must be a DataAsset, or the cast throws std::bad_cast.
		json = dynamic_cast<const DataAsset&>(*record).name;
	}
}

void Object::ReadJson(void* value, const Json& json, JsonReader& reader) const
{
	FieldView fields;
	GetFields(value, fields);
	reader.ReadFields(json, fields);
}

void Object::WriteJson(const void* value, Json& json, JsonWriter& writer) const
{
	FieldView fields;
	GetFields(value, fields);
	writer.WriteFields(fields, json);
}

} // namespace ValueTypes
