/*
 * Loads small JSON texts into stores and compares the records that come out with plain records,
 * pointers or error messages. The kinds registered here give the texts something to build: a toy
 * holds numbers, lists, a map, nested moves and references to other records. Names that begin with
 * @ are definitions to build on and do not turn up among the records, and names that begin with $
 * are parameters.
 */
#include "engine/content/data_store.h"

#include "engine/core/ordered_map.h"
#include "support/support.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Move : Record {};

struct Hop : Move {
	int height = 0;

	FIELDS(height)
};

struct Paint : DataAsset {
	std::string label;
	int coats = 1;

	FIELDS(label, coats)
};

struct Toy : DataAsset {
	int size = 0;
	OrderedMap<std::string, int> parts;
	std::vector<int> steps;
	std::vector<std::shared_ptr<const Move>> moves;
	const Toy* twin = nullptr;
	const Paint* paint = nullptr;
	std::vector<const Paint*> spares;

	FIELDS(size, parts, steps, moves, twin, paint, spares)
};

REGISTER_KINDS(Hop, Paint, Toy);

std::vector<std::string> NamesOfToys(const DataStore& store)
{
	std::vector<std::string> names;
	for (const Toy* toy : store.All<Toy>())
		names.push_back(toy->name);
	return names;
}

// Runs a load on a fresh store and returns the text of its JsonError. An empty result means that
// nothing was thrown; an exception of another type passes through and fails the test.
std::string MistakesOf(const std::function<void(DataStore&)>& load)
{
	try {
		DataStore store;
		load(store);
	} catch (const JsonError& error) {
		return error.what();
	}
	return {};
}

TEST(DataStore, KeepsAuthoringOrderAndResolvesReferencesInAnyOrder)
{
	const TemporaryFolder folder;
	// Refers to Yoyo, which another file defines, and makes a Toy called Top beside the Paint of
	// that name. The type of the referring field decides which of the two is meant: twin gets the
	// toy and paint gets the paint.
	folder.Write("b/late.json", R"({"Top": {"kind": "Toy", "twin": "Yoyo"}, "@Big": {"kind": "Toy", "size": 9}})");
	folder.Write("a.json", R"({"Yoyo": {"extends": "@Big", "twin": "Top", "paint": "Top"}, /* later */ "Ball": "Toy",
		"Top": {"kind": "Paint"}})");
	folder.Write("readme.txt", "no JSON");
	DataStore store;
	store.LoadFolder(folder.path);

	// The records of a.json come before those of b/late.json, and within a file they keep the
	// order in which they were written. @Big is missing, as it is a definition.
	EXPECT_THAT(NamesOfToys(store), ElementsAre("Yoyo", "Ball", "Top"));
	const Toy& yoyo = store.Get<Toy>("Yoyo");
	EXPECT_EQ(yoyo.size, 9);
	EXPECT_EQ(yoyo.twin->twin, &yoyo);
	EXPECT_EQ(yoyo.paint, store.Find<Paint>("Top"));
	EXPECT_EQ(store.Find<Toy>("yoyo"), nullptr);
	EXPECT_THROW(store.Get<Paint>("Yoyo"), std::out_of_range);
}

TEST(DataStore, BuildsRecordsFromSharedDefinitions)
{
	// Ends with a comma, because each case below is appended as one more member of the same
	// object.
	const std::string shared = R"(
		"@Steps": [1, 2],
		"@Twice": ["$step", "$step"],
		"@Hop": {"kind": "Hop", "$height": 1, "height": "$height"},
		"@Base": {"kind": "Toy", "$size": 3, "size": "$size", "parts": {"wheel": 4, "bell": "$size"}, "steps": "@Steps"},
		"@Bouncy": {"+steps": 7, "moves": ["@Hop", {"extends": "@Hop", "$height": "$size"}]},
		"Cart": {"extends": "@Base", "$size": 5},)";
	// Each pair is a record in shorthand and its meaning written out. In the last one, @Bouncy
	// adds 7 to the steps 1 and 2 of @Base; its first move keeps the default $height of 1, and the
	// second takes $height from $size, which is 8. A null takes away what was inherited, a plus
	// sign appends, and a definition that is a list is spliced into the list around it, so that
	// @Twice with @Steps becomes 1, 2, 1, 2.
	const struct {
		const char* written;
		const char* meaning;
	} cases[] = {
		{R"("@Base")", R"("size": 3, "parts": {"wheel": 4, "bell": 3}, "steps": [1, 2])"},
		{R"({"extends": "Cart"})", R"("size": 5, "parts": {"wheel": 4, "bell": 5}, "steps": [1, 2])"},
		{R"({"extends": "Cart", "$size": 6, "steps": 0})", R"("size": 6, "parts": {"wheel": 4, "bell": 6}, "steps": [0])"},
		{R"({"extends": "@Base", "size": null, "parts": {"wheel": null, "flag": 1}, "+steps": [3, "@Steps"]})",
			R"("parts": {"bell": 3, "flag": 1}, "steps": [1, 2, 3, 1, 2])"},
		{R"({"kind": "Toy", "steps": [0, {"extends": "@Twice", "$step": "@Steps"}, 9]})", R"("steps": [0, 1, 2, 1, 2, 9])"},
		{R"({"extends": ["@Base", "@Bouncy"], "$size": 8, "parts": null})",
			R"("size": 8, "steps": [1, 2, 7], "moves": [{"kind": "Hop", "height": 1}, {"kind": "Hop", "height": 8}])"},
	};
	for (const auto& [written, meaning] : cases) {
		DataStore store;
		store.LoadText("{" + shared + "\"Made\": " + written + "}");
		// Both sides go through the same writer, so fields that a case does not mention are
		// compared too, with their defaults.
		EXPECT_EQ(ToJsonText(store.Get<Toy>("Made")), ToJsonText(FromJsonText<Toy>("{" + std::string(meaning) + "}"))) << written;
	}
}

TEST(DataStore, RecordsWrittenInPlaceAreRecordsOfTheirOwn)
{
	DataStore store;
	// Kite changes only the coats of the paint that @Painted describes, and the label is still
	// inherited. $name stands for the outer record there, so the label says Kite and not
	// Kite.paint.
	store.LoadText(R"({
		"@Painted": {"kind": "Toy", "paint": {"label": "pictures/$name.svg"}},
		"Red": "Paint",
		"Kite": {"extends": "@Painted", "paint": {"coats": 2}, "spares": ["Red", {"coats": 3}]}
	})");

	const Toy& kite = store.Get<Toy>("Kite");
	EXPECT_EQ(kite.paint, store.Find<Paint>("Kite.paint"));
	EXPECT_EQ(ToJsonText(*kite.paint), R"({"label":"pictures/Kite.svg","coats":2})");
	// A record written inside a list is named after its field and its index there, counted with
	// the references: the second spare is Kite.spares[1].
	EXPECT_THAT(kite.spares, ElementsAre(&store.Get<Paint>("Red"), &store.Get<Paint>("Kite.spares[1]")));
}

TEST(DataStore, ReportsEveryMistakeAtOnceWithItsPlace)
{
	const TemporaryFolder folder;
	folder.Write("a.json", R"({
		"@Sized": {"kind": "Toy", "size": "$size"}, "@List": [1],
		"Ball": {"kind": "Toy", "moves": [{"kind": "Hop"}, {"kind": "Hop", "height": "high"}, null], "paint": "Ball"},
		"Drum": {"kind": "Toy", "colour": 1, "size": 1, "size": 2},
		"Robot": {"kind": "Machine"},
		"Hoop": {"extends": "@Sized", "$sise": 2, "steps": ["@Missing", {"extends": "@List", "more": 1}]},
		"Hen": {"extends": "Egg", "kind": "Toy"}, "Egg": {"extends": "Hen"}
	})");
	folder.Write("b.json", R"({"Drum": "Toy", "@Sized": {}, "Doll": {"kind": "Toy", "paint": {"coats": true}}})");

	// Both files are read before anything is thrown, so that one exception carries the mistakes of
	// a.json and b.json together.
	const std::string mistakes = MistakesOf([&](DataStore& store) { store.LoadFolder(folder.path); });
	for (const char* expected : {
			 "a.json: Ball: moves[1].height: expected a whole number",
			 "a.json: Ball: moves[2]: expected a record, found null",
			 "a.json: Ball: paint: there is no record \"Ball\"",
			 "a.json: Drum: colour: no such field",
			 "a.json: Drum: \"size\" is written twice",
			 "a.json: Robot: there is no kind \"Machine\"",
			 "a.json: Hoop: size: the parameter \"$size\" must be given",
			 "a.json: Hoop: nothing uses the parameter \"$sise\"",
			 "a.json: Hoop: steps[0]: \"@Missing\" is not defined",
			 "a.json: Hoop: steps[1].more: what is extended here is no object",
			 "a.json: Hen: \"Hen\" is built on itself",
			 "b.json: Drum: there is already a record",
			 "b.json: @Sized: is already defined",
			 "b.json: Doll.paint: coats: expected a whole number",
		 })
		EXPECT_THAT(mistakes, HasSubstr(expected));
}

TEST(DataStore, RefusesTextThatIsNoObjectOfRecords)
{
	EXPECT_THAT(
		MistakesOf([](DataStore& store) { store.LoadText("{\n\"Ball\": }", "toys"); }), HasSubstr("toys: parse error at line 2"));
	for (const char* text : {"[]", "null"})
		EXPECT_THAT(
			MistakesOf([&](DataStore& store) { store.LoadText(text); }), HasSubstr("expected an object of named records"));
}

TEST(DataStore, AStoreOnTopSeesAndHidesWhatIsBelow)
{
	DataStore below;
	below.LoadText(R"({"@Hop": {"kind": "Hop", "height": 4}, "Ball": {"kind": "Toy", "size": 2}, "Top": "Toy"})");
	// The upper store refers to the lower one, which is declared first and so is destroyed last.
	DataStore above(&below);
	// Ball extends a record of its own name. That is no circle here, since it means the Ball of
	// the store below, whose size of 2 it takes over.
	above.LoadText(R"({"Kite": {"kind": "Toy", "twin": "Ball"}, "Ball": {"extends": "Ball", "twin": "Top"}})");

	// The new Ball stands where the hidden one stood, before Top, and Kite comes after all that
	// was below.
	EXPECT_THAT(NamesOfToys(above), ElementsAre("Ball", "Top", "Kite"));
	const Toy* ball = above.All<Toy>().front();
	EXPECT_EQ(ball, above.Get<Toy>("Kite").twin);
	EXPECT_EQ(ball->size, 2);
	EXPECT_EQ(ball->twin, below.Find<Toy>("Top"));
	// Hiding a record leaves the one in the lower store as it was.
	EXPECT_EQ(below.Get<Toy>("Ball").twin, nullptr);
	EXPECT_EQ(ToJsonText(above.Parse<std::shared_ptr<const Move>>(R"("@Hop")")), R"({"kind":"Hop","height":4})");
}

} // namespace
