#pragma once

#include "engine/core/fields.h"
#include "engine/core/json.h"

// Reads and writes a std::vector<T> whose elements have a JSON form of their own, which ItemForm gives. What is read comes after
// what the list holds; null empties it.
template <class T, class ItemForm>
struct ListItemConverterDecorator : ValueType {
	void ReadJson(void* value, const Json& json, JsonReader& reader) const override
	{
		auto& list = *static_cast<std::vector<T>*>(value);
		if (json.is_null())
			return list.clear();
		if (!json.is_array())
			return reader.Fail(std::string("Unexpected token ") + json.type_name() + ", expected array");
		for (size_t index = 0; index < json.size(); ++index) {
			const JsonReader::Step step(reader, index);
			itemConverter.ReadJson(&list.emplace_back(), json[index], reader);
		}
	}

	void WriteJson(const void* value, Json& json, JsonWriter& writer) const override
	{
		json = Json::array();
		for (const T& element : *static_cast<const std::vector<T>*>(value))
			itemConverter.WriteJson(&element, json.emplace_back(), writer);
	}

	ItemForm itemConverter;
};
