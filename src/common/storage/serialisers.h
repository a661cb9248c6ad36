#pragma once

#include "engine/core/fields.h"

// Turns any value that can be a field into text and back.
class IStorageManagerSerialiser {
public:
	virtual ~IStorageManagerSerialiser() = default;

	template <class T>
	std::string Serialise(const T& obj) const
	{
		return Write({ValueTypeOf<T>(), typeid(T), const_cast<T*>(&obj)});
	}

	template <class T>
	T Deserialize(std::string_view data) const
	{
		T value{};
		Read({ValueTypeOf<T>(), typeid(T), &value}, data);
		return value;
	}

protected:
	struct Value {
		const ValueType& type;
		const std::type_info& id;
		void* address;
	};

	virtual std::string Write(const Value& value) const = 0;
	virtual void Read(const Value& value, std::string_view data) const = 0;
};

// Compact JSON. Reading passes over members that it does not know, and throws JsonError for anything else.
class StorageManagerJsonSerialiser : public IStorageManagerSerialiser {
public:
	explicit StorageManagerJsonSerialiser(JsonWriter settings = {}) : settings(settings) {}

protected:
	std::string Write(const Value& value) const override;
	void Read(const Value& value, std::string_view data) const override;

private:
	JsonWriter settings;
};

// A text as it stands, and a number as its digits. Reading any other type throws std::invalid_argument.
class StorageManagerStringSerialiser : public IStorageManagerSerialiser {
protected:
	std::string Write(const Value& value) const override;
	void Read(const Value& value, std::string_view data) const override;
};
