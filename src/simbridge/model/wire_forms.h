#pragma once

// What the binary forms of a match add to the entries of a FIELDS list.

#include "engine/core/fields.h"

#include <algorithm>

// Narrowing that throws std::out_of_range instead of losing bits.
namespace SerializingExtensions {

int16_t ToShort(int value);
uint8_t ToByte(int value);

} // namespace SerializingExtensions

// A player number: one byte, and reading anything but 0 or 1 is an error.
FieldRef AsPlayer(const int& playerNumber);

// Reading a place that the board does not have is an error.
FieldRef AsMonkeySlot(const int& slot);
FieldRef AsTrackPosition(const int& position);

// Travels as 16 bits; writing a value that does not fit is an error.
FieldRef AsCheckedInt16(const int& value);

// The fields of a struct that may have none, and then needs no list.
template <class T>
FieldView FieldsOf(const T& object)
{
	if constexpr (std::is_empty_v<T>) {
		static const FieldTable kNone;
		return {&object, &kNone};
	} else {
		return object.Fields();
	}
}

// Changes the binary form of a type and leaves its JSON as it is.
template <class T>
struct BinaryFormOf : ValueType {
	void ReadJson(void* value, const Json& json, JsonReader& reader) const override
	{
		ValueTypeOf<T>().ReadJson(value, json, reader);
	}
	void WriteJson(const void* value, Json& json, JsonWriter& writer) const override
	{
		ValueTypeOf<T>().WriteJson(value, json, writer);
	}
};

// An entry that the given ValueType reads and writes, whatever the member's own type would do.
template <class Form, class T>
FieldRef InForm(const T& member)
{
	static const Form form;
	FieldRef field(0);
	field.address = &member;
	field.type = &form;
	return field;
}

template <class Collection, size_t kMost>
struct ByteCountedForm final : BinaryFormOf<Collection> {
	static constexpr bool kIsMap = requires { typename Collection::mapped_type; };

	void ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const override
	{
		auto& collection = ValueTypes::As<Collection>(value);
		collection.clear();
		for (int left = reader.Read<uint8_t>(); left > 0; --left) {
			if constexpr (kIsMap) {
				auto& mapped = collection[ReadValue<typename Collection::key_type>(reader)];
				ValueTypeOf<typename Collection::mapped_type>().ReadBinary(&mapped, reader, options);
			} else {
				auto element = ReadValue<typename Collection::value_type>(reader);
				if (collection.size() < kMost)
					collection.push_back(std::move(element));
			}
		}
	}

	void WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const override
	{
		const auto& collection = ValueTypes::As<Collection>(value);
		const size_t count = std::min(collection.size(), kMost);
		writer.Write<uint8_t>(SerializingExtensions::ToByte(static_cast<int>(count)));
		for (const auto& entry : std::span(collection.begin(), count)) {
			if constexpr (kIsMap) {
				WriteValue(writer, entry.first);
				ValueTypeOf<typename Collection::mapped_type>().WriteBinary(&entry.second, writer, options);
			} else {
				WriteValue(writer, entry);
			}
		}
	}
};

// A list or map whose count travels as one byte. With a limit, only that many entries are written, and a list
// keeps only that many of those read; without one, more than 255 are an error. A width given around it applies to
// a map's values.
template <size_t kMost = SIZE_MAX, class Collection>
FieldRef ByteCount(const Collection& collection)
{
	return InForm<ByteCountedForm<Collection, kMost>>(collection);
}
