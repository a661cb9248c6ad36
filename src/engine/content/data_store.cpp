/*
 * Keeps records that are read from JSON or made in code, and finds them by name and family. Stores
 * can be stacked: a lookup asks its own store first and then the one below, so an upper record
 * hides a lower one. Loading goes through a Loader: Collect for each text, then Finish once, which
 * creates every record before it reads any fields, so that references may point forwards or in
 * circles. Mistakes gather in the Reader and are thrown together. One store at a time is
 * installed, and a shared revision count rises with each load, added record and change of the
 * installed store.
 */
#include "engine/content/data_store.h"

#include "engine/content/definitions.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <fmt/core.h>
#include <utility>

struct DataStore::Contents {
	struct Entry {
		std::unique_ptr<DataAsset> asset;
		std::string source;
	};

	explicit Contents(const Definitions* definitionsBelow) : definitions(definitionsBelow) {}

	void Add(std::unique_ptr<DataAsset> asset, std::string source)
	{
		// The key is a view into the record's own name, so that name must not change from here on.
		// The view survives the move below, because the record itself stays where it is on the
		// heap.
		byName.emplace(asset->name, asset.get());
		entries.push_back({std::move(asset), std::move(source)});
	}

	Definitions definitions;
	std::vector<Entry> entries;
	std::multimap<std::string_view, const DataAsset*> byName;
};

namespace {

// The family that a field refers to by name, itself or through the elements of its list; null for other fields.
RecordTest ReferredFamily(const ValueType& type)
{
	if (const auto* list = dynamic_cast<const ValueTypes::List*>(&type))
		return ReferredFamily(list->element());
	// An owned pointer gives null too, so a record written there is not declared under a name of
	// its own.
	const auto* pointer = dynamic_cast<const ValueTypes::RecordPointer*>(&type);
	return pointer && !pointer->owned ? pointer->family : nullptr;
}

std::vector<std::filesystem::path> JsonFilesIn(const std::string& folder)
{
	if (!std::filesystem::is_directory(folder))
		throw std::runtime_error("The game's records are missing: there is no folder " + folder);
	std::vector<std::filesystem::path> files;
	for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
		if (entry.path().extension() == ".json")
			files.push_back(entry.path());
	}
	// A directory is walked in no fixed order. Sorting keeps the order of loading, and with it
	// that of All and Last, the same everywhere.
	std::ranges::sort(files);
	return files;
}

} // namespace

// Loads a set of files in three passes, so that order does not matter: collect what is written, make every
// record, and only then read their fields.
class DataStore::Loader {
public:
	explicit Loader(DataStore& store) : contents(*store.contents), reader(store) {}

	void Collect(std::string_view text, std::string source)
	{
		reader.source = source;
		Json file = ParseAuthoredJson(text, reader);
		if (!file.is_object()) {
			hasUnreadFile = true;
			// Null beside errors is taken for a failed parse and gets no second message.
			if (!file.is_null() || reader.errors.empty())
				reader.Fail("expected an object of named records");
			return;
		}
		for (auto& [name, value] : file.get_ref<Json::object_t&>()) {
			// A name that starts with '@' goes into the definitions only and makes no record. Any
			// other is stored there as well, and Finish makes its record from the stored JSON, so
			// the pointer to that has to stay valid until then.
			const bool isShared = name.starts_with('@');
			if (isShared && contents.definitions.Has(name))
				reader.Fail(name + ": is already defined");
			else if (const Json& kept = contents.definitions.Add(name, std::move(value)); !isShared)
				written.push_back({name, source, &kept});
		}
	}

	void Finish()
	{
		// Every reference into a file that cannot be parsed would be reported too, and bury the cause.
		if (hasUnreadFile)
			reader.ThrowIfFailed();

		for (const Written& record : written) {
			reader.source = record.source + ": " + record.name;
			Json expanded = contents.definitions.Expand(*record.json, record.name, reader);
			Declare(record.name, record.source, std::move(expanded), &IsA<DataAsset>);
		}
		// What they are read from is freed only afterwards: in the gaps that it leaves, the records would lie scattered, and
		// whoever reads them often, as the rules of a match do, would wait for memory.
		for (const Declared& record : declared) {
			reader.source = record.source + ": " + record.asset->name;
			reader.ReadFields(record.json, record.asset->Fields(), {"kind"});
			// This runs before the fields of later records are read, so a record reached through a
			// reference may still be unread here.
			record.asset->AfterRead(reader);
		}
		reader.ThrowIfFailed();
	}

private:
	struct Written {
		std::string name;
		std::string source;
		const Json* json;
	};

	struct Declared {
		DataAsset* asset;
		std::string source;
		Json json;
	};

	// False after a mistake.
	bool Declare(const std::string& name, const std::string& source, Json json, RecordTest family)
	{
		reader.source = source + ": " + name;
		std::unique_ptr<DataAsset> asset(static_cast<DataAsset*>(reader.CreateKind(json, family).release()));
		if (!asset)
			return false;
		asset->name = name;
		if (IsTaken(*asset)) {
			reader.Fail("there is already a record of this name and kind");
			return false;
		}

		// The raw pointer is taken before the record moves into the store. Anything but an object
		// becomes an empty one, so that the search for fields has an object to work on.
		Declared& record =
			declared.emplace_back(Declared{asset.get(), source, json.is_object() ? std::move(json) : Json::object()});
		contents.Add(std::move(asset), source);
		DeclareInnerRecords(record);
		return true;
	}

	bool IsTaken(const DataAsset& asset) const
	{
		// Compares exact types within this store alone. Another kind may use the same name, and a
		// record may replace one of the store below.
		const auto [first, end] = contents.byName.equal_range(asset.name);
		return std::any_of(first, end, [&](const auto& entry) { return typeid(*entry.second) == typeid(asset); });
	}

	// A record may be written in the place of its name. It is then called "Outer.field" or "Outer.field[2]".
	void DeclareInnerRecords(Declared& outer)
	{
		for (const Field& field : *outer.asset->Fields().table) {
			const auto value = outer.json.find(field.name);
			const RecordTest family = value == outer.json.end() ? nullptr : ReferredFamily(*field.type);
			if (!family)
				continue;
			// If "Deck" has a list "cards" of a name, an object and another name, only the object
			// is declared, as "Deck.cards[1]". Its own inner records go on from there, as in
			// "Deck.cards[1].effect".
			const std::string name = fmt::format("{}.{}", outer.asset->name, field.name);
			if (!value->is_array())
				DeclareInner(*value, name, outer.source, family);
			for (size_t index = 0; value->is_array() && index < value->size(); ++index)
				DeclareInner((*value)[index], fmt::format("{}[{}]", name, index), outer.source, family);
		}
	}

	void DeclareInner(Json& value, const std::string& name, const std::string& source, RecordTest family)
	{
		if (!value.is_object())
			return;
		// The kind may be left out where the family has exactly one.
		if (!value.contains("kind")) {
			if (const auto kinds = Kinds::Names(family); kinds.size() == 1)
				value["kind"] = kinds.front();
		}
		// Declaring uses the value up, so the new name takes its place. When the outer fields are
		// read, it looks like any reference by name.
		const bool wasDeclared = Declare(name, source, std::move(value), family);
		value = wasDeclared ? Json(name) : Json();
	}

	Contents& contents;
	Reader reader;
	std::vector<Written> written;

	// Its elements stay in place while inner records are added.
	std::deque<Declared> declared;
	bool hasUnreadFile = false;
};

const DataAsset* DataStore::Reader::FindAsset(std::string_view name, RecordTest family)
{
	return store.Find(name, family);
}

// The store below has to outlive this one, since lookups and definitions reach into it.
DataStore::DataStore(const DataStore* below)
	: below(below), contents(std::make_unique<Contents>(below ? &below->contents->definitions : nullptr))
{}

DataStore::~DataStore()
{
	// If another store has been installed since, that one stays.
	if (installed == this)
		SetInstalled(nullptr);
}

void DataStore::LoadFolder(const std::string& folder)
{
	// Counted before the work, so a load that throws has changed the number too.
	++revision;
	// One loader serves the whole folder, so records can refer to each other across files.
	Loader loader(*this);
	for (const std::filesystem::path& file : JsonFilesIn(folder))
		loader.Collect(ReadWholeFile(file), file.lexically_relative(folder));
	loader.Finish();
}

void DataStore::LoadText(std::string_view text, std::string_view source)
{
	++revision;
	Loader loader(*this);
	loader.Collect(text, std::string(source));
	loader.Finish();
}

// The name must be set already, as it is indexed at once. Of two records with the same name and
// type, Find returns the first added and Last the latest.
void DataStore::Add(std::unique_ptr<DataAsset> asset)
{
	++revision;
	contents->Add(std::move(asset), "code");
}

const DataAsset* DataStore::Find(std::string_view name, RecordTest family) const
{
	for (auto [entry, end] = contents->byName.equal_range(name); entry != end; ++entry) {
		if (family(*entry->second))
			return entry->second;
	}
	return below ? below->Find(name, family) : nullptr;
}

const DataAsset& DataStore::Get(std::string_view name, RecordTest family) const
{
	if (const DataAsset* asset = Find(name, family))
		return *asset;
	throw std::out_of_range(fmt::format("There is no record \"{}\" of the kind asked for", name));
}

std::vector<const DataAsset*> DataStore::All(RecordTest family) const
{
	std::vector<const DataAsset*> records = below ? below->All(family) : std::vector<const DataAsset*>();
	const auto inherited = std::ssize(records);
	for (const Contents::Entry& entry : contents->entries) {
		if (!family(*entry.asset))
			continue;
		// With A and B below, and B and C here, the result is A, this store's B, C: a replacement
		// keeps the inherited place. The limit is a count because push_back may invalidate
		// iterators.
		const auto hidden = std::ranges::find(records.begin(), records.begin() + inherited, entry.asset->name, &DataAsset::name);
		if (hidden != records.begin() + inherited)
			*hidden = entry.asset.get();
		else
			records.push_back(entry.asset.get());
	}
	return records;
}

// The latest added here wins, and the store below is asked only if this one has no match.
const DataAsset* DataStore::Last(RecordTest family) const
{
	for (auto entry = contents->entries.rbegin(); entry != contents->entries.rend(); ++entry) {
		if (family(*entry->asset))
			return entry->asset.get();
	}
	return below ? below->Last(family) : nullptr;
}

void DataStore::Parse(std::string_view text, const ValueType& type, void* value) const
{
	Reader reader(*this, "text");
	const Json json = ParseAuthoredJson(text, reader);
	// Stops at a syntax error, before anything is read into the value.
	reader.ThrowIfFailed();
	type.ReadJson(value, contents->definitions.Expand(json, {}, reader), reader);
	reader.ThrowIfFailed();
}

std::string DataStore::PlaceOf(const DataAsset& asset) const
{
	for (const Contents::Entry& entry : contents->entries) {
		// Compares addresses, not names, so a hidden record still gets its own place.
		if (entry.asset.get() == &asset)
			return entry.source + ": " + asset.name;
	}
	return below ? below->PlaceOf(asset) : asset.name;
}

void DataStore::Install() const
{
	// Set up once, by the first call, however often stores are installed.
	static const GlobalState reset([] { SetInstalled(nullptr); }, GlobalState::Stage::Foundation);
	SetInstalled(this);
}

void DataStore::SetInstalled(const DataStore* store)
{
	installed = store;
	++revision;
}
