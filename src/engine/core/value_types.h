/*
 * Gives each C++ type that a field can have one ValueType object, which reads and writes such
 * values through untyped addresses. ValueTypeOf creates the object on first use from what Choose
 * picks by compile-time tests on the type. Lists, maps and optionals hold getters for the types
 * inside them, so a nested type is handled by following getters from the outside in. A caller must
 * pass the address of exactly the type that the object was made for, because As casts it back
 * without a check.
 */
#pragma once

// The machinery behind "engine/core/fields.h". All reading and writing is in ordinary classes; a
// template only adds the few accessors that need to know the C++ type.

#include "engine/core/binary.h"
#include "engine/core/enum.h"
#include "engine/core/json_fwd.h"

#include <array>
#include <memory>
#include <typeinfo>

class DataAsset;
class JsonReader;
class JsonWriter;
class Record;
struct FieldView;

// Says whether a record belongs to a family of classes.
using RecordTest = bool (*)(const Record&);

// The address of one instance serves as a RecordTest, which carries a C++ type into code that is
// not a template. Classes derived from Family pass as well.
template <class Family>
bool IsA(const Record& record)
{
	return dynamic_cast<const Family*>(&record) != nullptr;
}

struct IntegerWidth {
	uint8_t bytes = 0;
	bool isSigned = false;
};

// Settings of a single field, as opposed to its type. Only the binary functions are handed them;
// ReadJson and WriteJson have no such parameter.
struct FieldOptions {
	IntegerWidth width;
	bool longCount = false;
	bool unsent = false;
	bool required = false;
	bool optional = false;
	bool bounded = false;
	int32_t lowest = 0;
	int32_t highest = 0;
	const char* name = nullptr;
};

// How the values of one C++ type are read and written. A form that a type lacks is an error when used.
class ValueType {
public:
	virtual void ReadJson(void* value, const Json& json, JsonReader& reader) const;
	virtual void WriteJson(const void* value, Json& json, JsonWriter& writer) const;
	// JsonTree, Maybe and RecordPointer do not override the binary pair, so a field of these kinds
	// ends up in this base version.
	virtual void ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const;
	virtual void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const;
};

// Declared ahead of its definition because ListOf, MapOf and MaybeOf take its address for their
// element types.
template <class T>
const ValueType& ValueTypeOf();

namespace ValueTypes {

// Types are named through a function, so that a record can hold a list of its own kind.
using TypeGetter = const ValueType& (*)();

#define VALUE_TYPE_JSON_FORM \
	void ReadJson(void* value, const Json& json, JsonReader& reader) const override; \
	void WriteJson(const void* value, Json& json, JsonWriter& writer) const override
#define VALUE_TYPE_BINARY_FORM \
	void ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const override; \
	void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const override

// A bool, float, double or string.
template <class T>
struct Scalar : ValueType {
	VALUE_TYPE_JSON_FORM;
	VALUE_TYPE_BINARY_FORM;
};

struct JsonTree : ValueType {
	VALUE_TYPE_JSON_FORM;
};

// One class for integers of every size: the width tells how many bytes lie at the address and
// whether they are signed. Numbers pass through int64_t on the way.
struct Integer : ValueType {
	constexpr explicit Integer(IntegerWidth width) : width(width) {}
	VALUE_TYPE_JSON_FORM;
	VALUE_TYPE_BINARY_FORM;

	int64_t Load(const void* value) const;
	void Store(void* value, int64_t number) const;

	IntegerWidth width;
};

// Only the JSON form differs from Integer. The binary form is inherited, so there an enum is
// handled as a number of its underlying type. The table is held by reference and must live as long
// as this object.
struct Enumeration : Integer {
	Enumeration(IntegerWidth width, const EnumTable& table) : Integer(width), table(table) {}
	VALUE_TYPE_JSON_FORM;

	const EnumTable& table;
};

struct List : ValueType {
	constexpr List(TypeGetter element, size_t stride, bool fixed) : element(element), stride(stride), fixed(fixed) {}
	VALUE_TYPE_JSON_FORM;
	VALUE_TYPE_BINARY_FORM;

	virtual size_t Size(const void* list) const = 0;
	virtual void Resize(void* list, size_t size) const = 0;
	virtual const void* Data(const void* list) const = 0;
	void* At(const void* list, size_t index) const;

	TypeGetter element;
	// Size of one element in bytes, which code without the C++ type needs to step through Data.
	size_t stride;
	// Set for lists whose length is part of their type, such as std::array. Resize does nothing to
	// them, so the size must be compared beforehand.
	bool fixed;
};

struct Map : ValueType {
	// Called with the address of a key and, when walking, of its value.
	struct Visitor {
		virtual void Visit(void* key, void* value) = 0;
	};

	// Wraps a lambda as a Visitor. Walk and Insert are virtual and so cannot be templates that
	// take the lambda directly.
	template <class Call>
	struct Visiting final : Visitor {
		explicit Visiting(Call call) : call(call) {}
		void Visit(void* key, void* value) override { call(key, value); }

		Call call;
	};

	constexpr Map(TypeGetter key, TypeGetter mapped) : key(key), mapped(mapped) {}
	VALUE_TYPE_JSON_FORM;
	VALUE_TYPE_BINARY_FORM;

	virtual size_t Size(const void* map) const = 0;
	virtual void Clear(void* map) const = 0;
	virtual void Walk(const void* map, Visitor& visitor) const = 0;

	// Lets the visitor fill a new key, and returns the place of that key's value.
	virtual void* Insert(void* map, Visitor& fillKey) const = 0;

	TypeGetter key;
	TypeGetter mapped;
};

struct Maybe : ValueType {
	constexpr explicit Maybe(TypeGetter element) : element(element) {}
	VALUE_TYPE_JSON_FORM;

	// Null when there is no value.
	virtual const void* Get(const void* maybe) const = 0;
	// Drops the old value in either case. Returns the place of a new default value to fill, or
	// null if none is to be present.
	virtual void* Set(void* maybe, bool present) const = 0;

	TypeGetter element;
};

// A pointer to a record of some family: one that it owns, or a data asset that it names.
struct RecordPointer : ValueType {
	constexpr RecordPointer(RecordTest family, bool owned) : family(family), owned(owned) {}
	VALUE_TYPE_JSON_FORM;

	virtual const Record* Get(const void* pointer) const = 0;
	// The record must have passed the family test, since the implementation casts it without a
	// check. An owning pointer takes the record over, so nothing else may own it.
	virtual void Set(void* pointer, const Record* record) const = 0;

	RecordTest family;
	bool owned;
};

// A class with a field list.
struct Object : ValueType {
	VALUE_TYPE_JSON_FORM;
	VALUE_TYPE_BINARY_FORM;

	// Not pure, because a class may qualify through its own ReadJson and have no Fields; ObjectOf
	// then falls back on this version.
	virtual void GetFields(const void* object, FieldView& fields) const;
};

#undef VALUE_TYPE_JSON_FORM
#undef VALUE_TYPE_BINARY_FORM

template <class T>
const T& As(const void* value)
{
	return *static_cast<const T*>(value);
}

template <class T>
T& As(void* value)
{
	return *static_cast<T*>(value);
}

template <class T>
struct ListOf final : List {
	// std::vector has clear() and can be resized; std::array has none and is fixed.
	static constexpr bool kFixed = !requires(T list) { list.clear(); };

	constexpr ListOf() : List(&ValueTypeOf<typename T::value_type>, sizeof(typename T::value_type), kFixed) {}
	size_t Size(const void* list) const override { return As<T>(list).size(); }
	const void* Data(const void* list) const override { return As<T>(list).data(); }
	void Resize([[maybe_unused]] void* list, [[maybe_unused]] size_t size) const override
	{
		// Replaces the whole list with default elements, so nothing of the old content survives,
		// even when the size stays the same.
		if constexpr (!kFixed)
			As<T>(list) = T(size);
	}
};

template <class T>
struct MapOf final : Map {
	using Key = typename T::key_type;
	using Mapped = typename T::mapped_type;

	constexpr MapOf() : Map(&ValueTypeOf<Key>, &ValueTypeOf<Mapped>) {}
	size_t Size(const void* map) const override { return As<T>(map).size(); }
	void Clear(void* map) const override { As<T>(map).clear(); }
	void Walk(const void* map, Visitor& visitor) const override
	{
		// The casts take off const to fit the Visitor. A visitor must still not change a key,
		// since the map's order or look-up depends on it.
		for (const auto& entry : As<T>(map))
			visitor.Visit(const_cast<Key*>(&entry.first), const_cast<Mapped*>(&entry.second));
	}
	void* Insert(void* map, Visitor& fillKey) const override
	{
		// The key is filled before it goes in, because its place in the map may depend on its
		// value. A key that is already there yields its existing value. With an OrderedMap the
		// returned address holds only until the next insertion, which may move the entries.
		Key newKey{};
		fillKey.Visit(&newKey, nullptr);
		return &As<T>(map)[newKey];
	}
};

template <class T>
struct MaybeOf final : Maybe {
	constexpr MaybeOf() : Maybe(&ValueTypeOf<typename T::value_type>) {}
	const void* Get(const void* maybe) const override { return As<T>(maybe) ? &*As<T>(maybe) : nullptr; }
	void* Set(void* maybe, bool present) const override
	{
		As<T>(maybe).reset();
		return present ? &As<T>(maybe).emplace() : nullptr;
	}
};

template <class Pointer, class Target>
struct PointerTo final : RecordPointer {
	// A raw pointer names a data asset; a smart pointer owns its record.
	constexpr PointerTo() : RecordPointer(&IsA<Target>, !std::is_pointer_v<Pointer>) {}
	const Record* Get(const void* pointer) const override { return As<Pointer>(pointer) ? &*As<Pointer>(pointer) : nullptr; }
	void Set(void* pointer, const Record* record) const override
	{
		// A null record clears the pointer.
		As<Pointer>(pointer) = Pointer(static_cast<Target*>(const_cast<Record*>(record)));
	}
};

template <class T>
struct ObjectOf final : Object {
	void GetFields(const void* object, FieldView& fields) const override
	{
		// Tested at compile time, here and in the methods below: what the class itself declares
		// goes before the general version in Object.
		if constexpr (requires { As<T>(object).Fields(); })
			fields = As<T>(object).Fields();
		else
			Object::GetFields(object, fields);
	}
	void ReadJson(void* value, const Json& json, JsonReader& reader) const override
	{
		if constexpr (requires { As<T>(value).ReadJson(json, reader); })
			As<T>(value).ReadJson(json, reader);
		else
			Object::ReadJson(value, json, reader);
		// Runs after either way of reading, when the JSON has been taken in. ReadBinary below has
		// no such step.
		if constexpr (requires { As<T>(value).AfterRead(reader); })
			As<T>(value).AfterRead(reader);
	}
	void WriteJson(const void* value, Json& json, JsonWriter& writer) const override
	{
		if constexpr (requires { As<T>(value).WriteJson(json, writer); })
			As<T>(value).WriteJson(json, writer);
		else
			Object::WriteJson(value, json, writer);
	}
	void ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const override
	{
		// A class that reads itself gets only the reader; the field's options do not reach it.
		if constexpr (requires { As<T>(value).ReadBinary(reader); })
			As<T>(value).ReadBinary(reader);
		else
			Object::ReadBinary(value, reader, options);
	}
	void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const override
	{
		if constexpr (requires { As<T>(value).WriteBinary(writer); })
			As<T>(value).WriteBinary(writer);
		else
			Object::WriteBinary(value, writer, options);
	}
};

// For int16_t this is 2 bytes, signed; for uint8_t, 1 byte, unsigned.
template <class T>
constexpr IntegerWidth kWidthOf = {sizeof(T), std::is_signed_v<T>};

// The first branch that fits decides. std::vector<int16_t> has no Fields, element_type or
// mapped_type but does have data(), so it becomes a ListOf with a stride of 2, whose element
// getter leads to a signed Integer of 2 bytes.
template <class T>
auto Choose()
{
	// This must come first: bool is also an integral type, and std::string has data() and would
	// pass for a list.
	if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T> || std::is_same_v<T, std::string>)
		return Scalar<T>();
	else if constexpr (std::is_same_v<T, Json>)
		return JsonTree();
	else if constexpr (std::is_integral_v<T>)
		return Integer(kWidthOf<T>);
	else if constexpr (std::is_enum_v<T>)
		return Enumeration(kWidthOf<std::underlying_type_t<T>>, EnumTableOf(T{}));
	else if constexpr (std::is_pointer_v<T>)
		return PointerTo<T, std::remove_pointer_t<T>>();
	else if constexpr (requires(T value) { value.Fields(); } || requires { &T::ReadJson; })
		return ObjectOf<T>();
	else if constexpr (requires { typename T::element_type; })
		return PointerTo<T, typename T::element_type>();
	else if constexpr (requires { typename T::mapped_type; })
		return MapOf<T>();
	else if constexpr (requires(T value) { value.data(); })
		return ListOf<T>();
	else {
		// What is left must behave like std::optional. The assertion turns a type that fits
		// nowhere into a readable message.
		static_assert(requires(T value) { value.has_value(); }, "This type cannot be a field: give it FIELDS or ReadJson");
		return MaybeOf<T>();
	}
}

} // namespace ValueTypes

template <class T>
const ValueType& ValueTypeOf()
{
	// A class can supply its own ValueType through a static FieldType, which bypasses Choose
	// altogether.
	if constexpr (requires { T::FieldType(); }) {
		return T::FieldType();
	} else {
		// One object for each T, made on first use. It is static, so the returned reference stays
		// valid after the call.
		static const auto type = ValueTypes::Choose<T>();
		return type;
	}
}
