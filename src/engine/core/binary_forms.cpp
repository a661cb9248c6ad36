/*
 * Gives each value type its binary form and walks an object's field table to write or read the
 * fields in order. The bytes hold neither names nor types, so both sides need the same table and
 * the same options. An object inside another goes through WriteFields and ReadFields again, while
 * lists and maps put a count before their elements unless the list is fixed.
 */
#include "engine/core/fields.h"

#include <fmt/core.h>

namespace {

constexpr size_t kLongestShortCount = std::numeric_limits<int16_t>::max();

void WriteCount(BinaryWriter& writer, size_t count, const FieldOptions& options, std::string_view collection)
{
	if (options.longCount)
		return writer.Write<int32_t>(count);
	if (count > kLongestShortCount)
		throw BinaryError(fmt::format("{} contains too many elements! More than short.MaxValue...", collection));
	writer.Write<int16_t>(count);
}

int32_t ReadCount(BinaryReader& reader, const FieldOptions& options)
{
	// The width of the count is not in the data, so the options must be those it was written with.
	return options.longCount ? reader.Read<int32_t>() : reader.Read<int16_t>();
}

// What a list's options say about its elements.
FieldOptions ForElements(FieldOptions options)
{
	// A long count holds for the outermost collection only: in a list of lists it takes four
	// bytes, and each inner count takes two. The other options, such as width and bounds, pass on
	// to the elements.
	options.longCount = false;
	return options;
}

} // namespace

void WriteFields(BinaryWriter& writer, FieldView fields)
{
	for (const Field& field : *fields.table) {
		if (!field.options.unsent)
			field.type->WriteBinary(fields.ValueOf(field), writer, field.options);
	}
}

void ReadFields(BinaryReader& reader, FieldView fields)
{
	for (const Field& field : *fields.table) {
		if (!field.options.unsent)
			field.type->ReadBinary(fields.ValueOf(field), reader, field.options);
	}
}

void ValueType::ReadBinary(void*, BinaryReader&, const FieldOptions&) const
{
	// This is no BinaryError, so code that catches bad data does not take a type without a binary
	// form for such data.
	throw std::logic_error("A type without a binary form was read");
}

void ValueType::WriteBinary(const void*, BinaryWriter&, const FieldOptions&) const
{
	throw std::logic_error("A type without a binary form was written");
}

namespace ValueTypes {

template <class T>
void Scalar<T>::ReadBinary(void* value, BinaryReader& reader, const FieldOptions&) const
{
	if constexpr (std::is_same_v<T, std::string>)
		As<T>(value) = reader.ReadString();
	else
		As<T>(value) = reader.Read<T>();
}

template <class T>
void Scalar<T>::WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions&) const
{
	if constexpr (std::is_same_v<T, std::string>)
		writer.WriteString(As<T>(value));
	else
		writer.Write<T>(As<T>(value));
}

template struct Scalar<bool>;
template struct Scalar<float>;
template struct Scalar<double>;
template struct Scalar<std::string>;

void Integer::ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const
{
	// A width in the options replaces the type's own on the wire. The number is loaded at that
	// width and then stored at the width of the value.
	const Integer sent(options.width.bytes ? options.width : width);
	const int64_t number = sent.Load(reader.ReadBytes(sent.width.bytes).data());
	// Checked before Store, so a number out of bounds leaves the value as it was.
	if (options.bounded && (number < options.lowest || number > options.highest))
		throw BinaryError(fmt::format("{} is not between {} and {}", number, options.lowest, options.highest));
	Store(value, number);
}

void Integer::WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const
{
	const int64_t number = Load(value);
	// The lowest byte lies first in memory, so the first bytes of the wide number are the narrow
	// one: 258 in two bytes is 02 01.
	writer.WriteBytes({reinterpret_cast<const uint8_t*>(&number), options.width.bytes ? options.width.bytes : width.bytes});
}

void List::ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const
{
	const ValueType& type = element();
	// A fixed list sends no count. Its size is the one that the value already has.
	if (!fixed) {
		const int32_t count = ReadCount(reader, options);
		if (count < 0)
			throw BinaryError(fmt::format("A list of {} elements", count));

		// Every element takes at least a byte, so a count cannot ask for more than was received.
		reader.Require(count);
		Resize(value, count);
	}
	for (size_t index = 0, size = Size(value); index < size; ++index)
		type.ReadBinary(At(value, index), reader, ForElements(options));
}

void List::WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const
{
	const size_t size = Size(value);
	if (!fixed)
		WriteCount(writer, size, options, "Array");
	for (size_t index = 0; index < size; ++index)
		element().WriteBinary(At(value, index), writer, ForElements(options));
}

void Map::ReadBinary(void* value, BinaryReader& reader, const FieldOptions& options) const
{
	Clear(value);
	// Insert gets the key through this callback and returns the place for the mapped value. The
	// key is therefore read before its value, in the order in which WriteBinary puts them.
	Visiting readKey([&](void* newKey, void*) { key().ReadBinary(newKey, reader, {}); });
	const int32_t count = ReadCount(reader, options);
	// Require takes an unsigned size, in which a negative count would turn into a huge one.
	if (count > 0)
		reader.Require(count);
	for (int32_t index = 0; index < count; ++index)
		mapped().ReadBinary(Insert(value, readKey), reader, ForElements(options));
}

void Map::WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions& options) const
{
	WriteCount(writer, Size(value), options, "Dictionary");
	Visiting writeEntry([&](void* entryKey, void* entryValue) {
		key().WriteBinary(entryKey, writer, {});
		mapped().WriteBinary(entryValue, writer, ForElements(options));
	});
	Walk(value, writeEntry);
}

void Object::ReadBinary(void* value, BinaryReader& reader, const FieldOptions&) const
{
	FieldView fields;
	GetFields(value, fields);
	ReadFields(reader, fields);
}

void Object::WriteBinary(const void* value, BinaryWriter& writer, const FieldOptions&) const
{
	FieldView fields;
	GetFields(value, fields);
	WriteFields(writer, fields);
}

} // namespace ValueTypes
