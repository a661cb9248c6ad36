#pragma once

// A type lists its fields once, beside its members, and gets JSON both ways, a binary form and a
// text for logs:
//
//     struct Hit {
//         int side = 0;
//         std::vector<int> targets;
//         int recipient = 0;
//
//         FIELDS(AsByte(side), targets, Unsent(recipient))
//     };
//
// A field may be a number, bool, string, NAMED_ENUM, Json, vector, array, optional, map, another
// type with fields, a shared_ptr to a Record (loaded by kind name) or a const pointer to a DataAsset
// (found by name). A class changes one of its forms by having any of these members:
//
//     void ReadJson(const Json&, JsonReader&);       void WriteJson(Json&, JsonWriter&) const;
//     void ReadBinary(BinaryReader&);                void WriteBinary(BinaryWriter&) const;
//     void AfterRead(JsonReader&);                   runs once the fields were read from JSON
//     static const ValueType& FieldType();           replaces all of the above

#include "engine/core/value_types.h"

#include <initializer_list>
#include <stdexcept>

// One entry of a FIELDS list: where the member lies, and how it differs from the usual.
struct FieldRef {
	template <class T>
	FieldRef(const T& member) : address(&member), type(&ValueTypeOf<T>())
	{}

	const void* address;
	const ValueType* type;
	FieldOptions options;
};

// Integers and enumerations, also as elements of a list, travel in this width instead of their own.
FieldRef AsByte(FieldRef field);
FieldRef AsInt16(FieldRef field);

// A list whose count travels as 32 bits instead of 16.
FieldRef LongCount(FieldRef field);

// Left out of the binary form.
FieldRef Unsent(FieldRef field);

// Reading an integer outside the bounds is an error.
FieldRef Within(int32_t lowest, int32_t highest, FieldRef field);

// Has another name in JSON than in the code.
FieldRef Named(const char* name, FieldRef field);

// JSON without this field is an error.
FieldRef Required(FieldRef field);

// A reference in a scene that may stay unbound.
FieldRef Optional(FieldRef field);

struct Field {
	std::string_view name;
	ptrdiff_t offset;
	const ValueType* type;
	FieldOptions options;
};

using FieldTable = std::vector<Field>;

// The fields of one object, those of its base classes first.
struct FieldView {
	void* ValueOf(const Field& field) const { return static_cast<char*>(const_cast<void*>(object)) + field.offset; }

	const void* object;
	const FieldTable* table;
};

FieldTable BuildFieldTable(const void* object, FieldView base, std::string_view names, std::initializer_list<FieldRef> fields);

#define FIELDS(...) FIELDS_AFTER(FieldView{}, __VA_ARGS__)

// The fields of the base class, then these.
#define FIELDS_WITH_BASE(Base, ...) FIELDS_AFTER(Base::Fields(), __VA_ARGS__)

// The same in a source file, for members whose types the header only declares. The class declares
// "FieldView Fields() const override;".
#define FIELDS_OF(Type, Base, ...) FieldView Type::Fields() const FIELDS_BODY(Base::Fields(), __VA_ARGS__)

#define FIELDS_AFTER(base, ...) FieldView Fields() const FIELDS_BODY(base, __VA_ARGS__)

#define FIELDS_BODY(base, ...) \
	{ \
		static const FieldTable fieldTable = BuildFieldTable(this, base, #__VA_ARGS__, {__VA_ARGS__}); \
		return {this, &fieldTable}; \
	}

// The root of everything that is made by the name of its kind: {"kind": "Spinner", "speed": 2},
// or just "Spinner" when no field is set.
class Record {
public:
	virtual ~Record() = default;
	virtual FieldView Fields() const;

	// Runs once the fields were read from JSON: the place to check and to derive.
	virtual void AfterRead(JsonReader&) {}
};

// A named, read-only record of the content. Other records refer to it by name.
class DataAsset : public Record {
public:
	std::string name;
};

namespace Kinds {

using Factory = Record* (*)();

struct Kind {
	const std::type_info* type;
	Factory create;
};

template <class T>
Record* Make()
{
	return new T();
}

void Register(std::string_view names, std::initializer_list<Kind> kinds);

template <class... T>
bool RegisterAll(std::string_view names)
{
	Register(names, {Kind{&typeid(T), &Make<T>}...});
	return true;
}

// A new record of the named kind that belongs to the family, or null. Kinds of different families may
// share a name, and a name's ending "Data" may be left out.
std::unique_ptr<Record> Create(std::string_view name, RecordTest family);

// The name that the record's class was registered under; empty when it was not.
std::string_view NameOf(const Record& record);

// Every registered name of a family, sorted.
std::vector<std::string_view> Names(RecordTest family);

} // namespace Kinds

// Makes classes known by their names, without namespace. Once, in a source file.
#define REGISTER_KINDS(...) \
	[[maybe_unused]] static const bool KINDS_JOIN(kindsRegistered, __LINE__) = Kinds::RegisterAll<__VA_ARGS__>(#__VA_ARGS__)
#define KINDS_JOIN(a, b) KINDS_PASTE(a, b)
#define KINDS_PASTE(a, b) a##b

// JSON that does not fit; the message has one line for each mistake.
struct JsonError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Reads JSON into values. It goes on after a mistake, so that all of them can be reported at once.
// A loader derives from it to answer references.
class JsonReader {
public:
	enum class Mode {
		// For what we author: an unknown member is a mistake.
		Strict,
		// For what others send: unknown members and nulls are ignored, and names match in any case.
		Lenient,
	};

	// Names one step of the way to the value being read, for as long as it lives.
	class Step {
	public:
		Step(JsonReader& reader, std::string_view name);
		Step(JsonReader& reader, size_t index);
		Step(const Step&) = delete;
		~Step();

	private:
		JsonReader& reader;
		size_t lengthBefore;
	};

	explicit JsonReader(std::string source = {}, Mode mode = Mode::Strict) : source(std::move(source)), mode(mode) {}
	virtual ~JsonReader() = default;

	template <class T>
	void Read(const Json& json, T& value)
	{
		ValueTypeOf<T>().ReadJson(&value, json, *this);
	}

	// Reads an object's members into fields. The reserved members belong to the caller and are passed over.
	void ReadFields(const Json& json, FieldView fields, std::initializer_list<std::string_view> reserved = {});

	// Makes the record that the JSON names by its kind, without reading its fields. Null after a mistake.
	std::unique_ptr<Record> CreateKind(const Json& json, RecordTest family);

	// Notes a mistake as "source: way.to[2].value: message".
	void Fail(std::string_view message);
	void ThrowIfFailed() const;

	// The data asset of that name and family, or null.
	virtual const DataAsset* FindAsset(std::string_view name, RecordTest family);

	std::string source;
	Mode mode;
	std::vector<std::string> errors;

private:
	std::string path;
};

// Writes values as JSON.
class JsonWriter {
public:
	virtual ~JsonWriter() = default;

	template <class T>
	void Write(const T& value, Json& json)
	{
		ValueTypeOf<T>().WriteJson(&value, json, *this);
	}

	void WriteFields(FieldView fields, Json& json);

	bool enumsAsNumbers = false;
};

std::string WriteJsonText(const ValueType& type, const void* value);
void ReadJsonText(const ValueType& type, void* value, std::string_view text, JsonReader& reader);

// One line of JSON; also a value's text in logs.
template <class T>
std::string ToJsonText(const T& value)
{
	return WriteJsonText(ValueTypeOf<T>(), &value);
}

// Throws JsonError with every mistake.
template <class T>
T FromJsonText(std::string_view text, JsonReader&& reader = JsonReader())
{
	T value{};
	ReadJsonText(ValueTypeOf<T>(), &value, text, reader);
	return value;
}

void WriteFields(BinaryWriter& writer, FieldView fields);
void ReadFields(BinaryReader& reader, FieldView fields);

template <class T>
void WriteValue(BinaryWriter& writer, const T& value)
{
	ValueTypeOf<T>().WriteBinary(&value, writer, {});
}

template <class T>
T ReadValue(BinaryReader& reader)
{
	T value{};
	ValueTypeOf<T>().ReadBinary(&value, reader, {});
	return value;
}
