// The game passes over an asset that it cannot load, so a mistyped address would only show as a gap on some screen.

#include "common/assets/resource_loader.h"
#include "data/game_data.h"
#include "support/display/fixture.h"

#include <gmock/gmock.h>
#include <set>

namespace {

// Loads every asset that the fields of records name, however deep, and notes those that fail.
class AddressCheck {
public:
	void Walk(const Record* record, const std::string& place)
	{
		// Noting the record before going into it ends cycles, and a record that several others
		// share is loaded once, under the first place that led to it.
		if (record && seen.insert(record).second)
			Walk(record->Fields(), place);
	}

	void Walk(const SceneObject& root, const std::string& place)
	{
		// A component is a record too, so its fields are walked in the same way. Inactive objects
		// count, since they may be shown later.
		for (const Component* component : root.FindAllBelow<Component>(Search::IncludeInactive))
			Walk(component, place + ": " + component->Object().Path());
	}

	int addresses = 0;
	std::vector<std::string> failures;

private:
	void Walk(FieldView fields, const std::string& place)
	{
		if (!fields.table)
			return;
		for (const Field& field : *fields.table)
			Walk(*field.type, fields.ValueOf(field), place + "." + std::string(field.name));
	}

	void Walk(const ValueType& type, const void* value, const std::string& place)
	{
		using namespace ValueTypes;
		// Each type has one description object, so comparing addresses identifies it. The sprite
		// is wrapped in a reference to make it load now.
		if (&type == &ValueTypeOf<Sprite>()) {
			// One in an atlas is not looked for until it is drawn.
			Load(SpriteReference(As<Sprite>(value).Address()), place);
		} else if (const auto* list = dynamic_cast<const List*>(&type)) {
			for (size_t index = 0; index < list->Size(value); ++index)
				Walk(list->element(), list->At(value, index), place);
		} else if (const auto* map = dynamic_cast<const Map*>(&type)) {
			// Keys are neither walked nor added to the place, which is why the test below expects
			// "shelves.crate" without "top".
			Map::Visiting entries([&](void*, void* mapped) { Walk(map->mapped(), mapped, place); });
			map->Walk(value, entries);
		} else if (const auto* maybe = dynamic_cast<const Maybe*>(&type); maybe && maybe->Get(value)) {
			// An empty one does not get here but falls through to the last branch, where no
			// reference type matches it.
			Walk(maybe->element(), maybe->Get(value), place);
		} else if (const auto* pointer = dynamic_cast<const RecordPointer*>(&type)) {
			Walk(pointer->Get(value), place);
		} else if (const auto* object = dynamic_cast<const Object*>(&type)) {
			Walk(FieldsOf(*object, value), place);
		} else {
			LoadIfAnyOf<TemplateReference, DataAssetReference, SpriteReference, TextureReference, MaterialReference,
				AudioClipReference, TextAssetReference, AnimationControllerReference>(type, value, place);
		}
	}

	// None for a type that reads itself, as a colour does.
	static FieldView FieldsOf(const ValueTypes::Object& type, const void* value)
	{
		// Starts without a table, so after an exception the caller gets a view at which Walk
		// stops.
		FieldView fields = {};
		try {
			type.GetFields(value, fields);
		} catch (const std::logic_error&) {
		}
		return fields;
	}

	// Compares the type with each listed reference and loads the value as the one that matches.
	// For plain values such as numbers nothing matches and nothing happens.
	template <class... Reference>
	void LoadIfAnyOf(const ValueType& type, const void* value, const std::string& place)
	{
		((&type == &Reference::FieldType() ? Load(ValueTypes::As<Reference>(value), place) : void()), ...);
	}

	void Load(const auto& reference, const std::string& place)
	{
		// Counts the references that do hold an address. An empty one is loaded as well, without a
		// failure.
		addresses += reference.RuntimeKeyIsValid();
		try {
			// Taking the result here brings a failed load out as an exception, so that one bad
			// address is noted and the walk goes on.
			ResourceLoader::LoadAsync(reference).GetTask().Result();
		} catch (const AssetError& error) {
			failures.push_back(place + ": " + error.what());
		}
	}

	std::set<const Record*> seen;
};

class AddressesTest : public DisplayTest {
protected:
	AddressesTest() { GameData::Shipped().Install(); }

	AddressCheck check;
};

TEST_F(AddressesTest, EveryAssetThatTheContentNamesCanBeLoaded)
{
	const DataStore& store = GameData::Shipped().store;
	for (const DataAsset* record : store.All<DataAsset>())
		check.Walk(record, store.PlaceOf(*record));
	for (const std::string& name : Templates::Available())
		check.Walk(Templates::Prototype(name), name);
	for (const std::string& name : Scenes::Available()) {
		// A screen complains when it comes to life without a player.
		const LogCapture complaints;
		for (const SceneObject* root : Scenes::Load(name, LoadMode::Additive).Roots())
			check.Walk(*root, name);
	}
	// A walk that found nothing would have no failures either, so the count has to show that
	// addresses were reached.
	EXPECT_GT(check.addresses, 0);
	EXPECT_THAT(check.failures, testing::IsEmpty());
}

// Stands for the harder kinds of field: an optional reference, a text that must not be taken for
// an address, and a colour, which has no fields to walk.
struct Shelf {
	std::optional<TemplateReference> crate;
	std::string note;
	Color color;

	FIELDS(crate, note, color)
};

struct Cupboard : Record {
	std::vector<SpriteReference> pictures;
	std::map<std::string, Shelf> shelves;
	std::shared_ptr<Cupboard> inner;

	FIELDS(pictures, shelves, inner)
};

TEST_F(AddressesTest, TheCheckFindsAnAddressAtAnyDepthAndOfTheWrongKind)
{
	Cupboard cupboard;
	// One without an address, one that loads, and a sound where a picture is wanted; the last
	// alone must fail.
	cupboard.pictures = {SpriteReference(), SpriteReference("pictures/icon.svg"), SpriteReference("sounds/select.ogg")};
	cupboard.inner = std::make_shared<Cupboard>();
	// The misspelt address is intended. It lies behind a pointer, a map and an optional, and the
	// expected place spells out that path.
	cupboard.inner->shelves["top"] = {TemplateReference("widgets/buton"), "no address"};

	const LogCapture log;
	check.Walk(&cupboard, "cupboard");
	EXPECT_THAT(check.failures,
		testing::ElementsAre("cupboard.pictures: Error loading sounds/select.ogg",
			"cupboard.inner.shelves.crate: No asset with the address widgets/buton was found"));
}

} // namespace
