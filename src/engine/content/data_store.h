#pragma once

#include "engine/core/fields.h"

// Loads and owns named, read-only records. docs/content.md describes the files.
//
// A store may stand on another, which must outlive it. It then sees the records and the shared
// definitions of that one too, and its own hide those of the same name.
class DataStore {
public:
	// Reads JSON whose references name the records of a store.
	class Reader : public JsonReader {
	public:
		explicit Reader(const DataStore& store, std::string source = {}) : JsonReader(std::move(source)), store(store) {}
		const DataAsset* FindAsset(std::string_view name, RecordTest family) override;

	private:
		const DataStore& store;
	};

	explicit DataStore(const DataStore* below = nullptr);
	DataStore(const DataStore&) = delete;
	~DataStore();

	// These throw one JsonError that lists every mistake. The files of a folder and of the folders in it
	// are taken in the order of their paths, and may refer to each other freely.
	void LoadFolder(const std::string& folder);
	void LoadText(std::string_view text, std::string_view source = "text");

	// Takes a record that was made in code.
	void Add(std::unique_ptr<DataAsset> asset);

	// Names are unique within a family only. Null when there is no such record.
	const DataAsset* Find(std::string_view name, RecordTest family) const;

	template <class T>
	const T* Find(std::string_view name) const
	{
		return static_cast<const T*>(Find(name, &IsA<T>));
	}

	// Throws std::out_of_range when there is no such record.
	template <class T>
	const T& Get(std::string_view name) const
	{
		return static_cast<const T&>(Get(name, &IsA<T>));
	}

	// The records of a family in authoring order.
	template <class T>
	std::vector<const T*> All() const
	{
		std::vector<const T*> records;
		for (const DataAsset* asset : All(&IsA<T>))
			records.push_back(static_cast<const T*>(asset));
		return records;
	}

	// For families of one: the record loaded last, or null.
	template <class T>
	const T* Last() const
	{
		return static_cast<const T*>(Last(&IsA<T>));
	}

	// Reads a value that is no record of the store, but may use its records and shared definitions.
	template <class T>
	T Parse(std::string_view text) const
	{
		T value{};
		Parse(text, ValueTypeOf<T>(), &value);
		return value;
	}

	// "file: name", to begin a message about the record.
	std::string PlaceOf(const DataAsset& asset) const;

	// Makes this the store that scenes and asset singletons look in, until it ends or another is installed.
	void Install() const;
	static const DataStore* Installed() { return installed; }

	// Changes whenever what was found in the installed store may no longer hold.
	static int Revision() { return revision; }

private:
	class Loader;
	struct Contents;

	const DataAsset& Get(std::string_view name, RecordTest family) const;
	std::vector<const DataAsset*> All(RecordTest family) const;
	const DataAsset* Last(RecordTest family) const;
	void Parse(std::string_view text, const ValueType& type, void* value) const;
	static void SetInstalled(const DataStore* store);

	const DataStore* below;
	std::unique_ptr<Contents> contents;

	static inline const DataStore* installed = nullptr;
	static inline int revision = 0;
};
