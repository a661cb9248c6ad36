/*
 * Checks how scene and template files become objects: binding references by name, filling in
 * parameters, overriding parts, reporting mistakes and copying live objects. The fixture writes a
 * few templates into a temporary folder and adds that folder to the content, after which tests
 * build objects from text and look at the fields of Form and Caption. Later tests write further
 * files into the same folder before they use them.
 */
#include "engine/content/data_store.h"
#include "engine/scene/templates.h"
#include "support/support.h"

#include <gmock/gmock.h>

namespace {

struct Flavour : DataAsset {};

struct Caption : Component {
	void OnCreate() override { created = true; }

	std::string text;
	int size = 0;
	const Flavour* flavour = nullptr;
	// Left out of FIELDS, so a copy does not take it over, and it tells whether this very
	// component came to life.
	bool created = false;

	FIELDS(text, size, flavour)
};

struct Form : Component {
	Ref<Caption> title;
	Ref<SceneObject> extra;
	std::vector<Ref<Caption>> rows;

	// An unbound title is an error unless the file says null; the optional ones may stay empty.
	// Without a value, a reference is bound by the name of its field.
	FIELDS(title, Optional(extra), Optional(rows))
};

REGISTER_KINDS(Caption, Form);

class SceneFilesTest : public testing::Test {
protected:
	// "big/plate" builds on "plate" and reaches into its title to change the size. "loop" contains
	// itself and serves as a mistake to be reported.
	SceneFilesTest()
	{
		folder.Write("templates/plate.json", R"({"parameters": {"text": "blank"}, "name": "plate", "size": 10,
			"Form": {}, "children": [{"name": "title", "Caption": {"text": "$text", "size": 12}}]})");
		folder.Write("templates/big/plate.json", R"({"template": "plate", "with": {"title": {"Caption": {"size": 30}}}})");
		folder.Write("templates/loop.json", R"({"children": [{"template": "loop"}]})");
		Scenes::AddContentFolder(folder.path);
	}

	static Form& MakeForm(std::string_view json) { return *Templates::InstantiateText(json).FindBelow<Form>(); }

	TemporaryFolder folder;
};

} // namespace

TEST_F(SceneFilesTest, ReferencesBindToTheNearestDescendantOfTheirName)
{
	const Form& form = MakeForm(R"({"name": "form", "Form": {}, "children": [
		{"template": "plate"}, {"name": "title", "Caption": {"text": "mine"}},
		{"name": "rows", "children": [{"Caption": {"size": 1}}, {"name": "divider"}, {"Caption": {"size": 2}}]}]})");
	// The title inside the plate is written first but lies one level deeper, so the form's own
	// child wins.
	EXPECT_EQ(form.title->text, "mine");
	EXPECT_FALSE(form.extra);
	// The list takes the captions below the object named "rows" in order and passes over the
	// divider, which has none.
	ASSERT_EQ(form.rows.size(), 2u);
	EXPECT_EQ(form.rows[1]->size, 2);
}

TEST_F(SceneFilesTest, OfTwoThatAreEquallyNearTheFirstIsBoundAndTheLogNamesBoth)
{
	const LogCapture log;
	// The titles of "first" and "second" both lie two levels below the form. The third plate's
	// lies three levels down and does not count.
	const Form& form = MakeForm(R"({"name": "form", "Form": {}, "children": [
		{"name": "first", "template": "plate"}, {"name": "second", "template": "plate"}, {"children": [{"template": "plate"}]}]})");
	EXPECT_EQ(form.title->Object().Path(), "form/first/title");
	EXPECT_THAT(log.Messages(LogSeverity::Error),
		testing::ElementsAre(testing::StartsWith("form/first/title and form/second/title are equally near")));
}

TEST_F(SceneFilesTest, AFileMayPointAReferenceAnywhere)
{
	// "." is the form's own object and ".." its parent. "side" is found although it is not below
	// the form, and "second/title" picks one of two titles by its path. An explicit null leaves
	// the required title unbound without an error.
	Scenes::LoadText("S", R"({"objects": [
		{"name": "top", "Caption": {}, "children": [
			{"name": "form", "Caption": {}, "Form": {"title": null, "rows": [".", "..", "side", "second/title"]}},
			{"name": "side", "Caption": {}}]},
		{"name": "first", "template": "plate"}, {"name": "second", "template": "plate"}]})");
	std::vector<std::string> paths;
	for (const auto& row : Scenes::Find<Form>()->rows)
		paths.push_back(row->Object().Path());
	EXPECT_THAT(paths, testing::ElementsAre("top/form", "top", "top/side", "second/title"));
}

TEST_F(SceneFilesTest, TemplatesTakeArgumentsAndOverrides)
{
	// "text" goes through "big/plate" to the parameter of "plate", while "size" sets a field of
	// the object itself. The added child joins those of the template and takes its layer from the
	// outermost object.
	const Form& form = MakeForm(R"({"layer": "UI", "children": [
		{"name": "ok", "template": "big/plate", "text": "OK", "size": [4, 5], "children": [{"name": "extra"}]}]})");
	EXPECT_EQ(form.title->text, "OK");
	EXPECT_EQ(form.title->size, 30);
	EXPECT_EQ(form.Object().Size(), (Vector2{4, 5}));
	EXPECT_EQ(form.extra->Path(), "unnamed/ok/extra");
	EXPECT_EQ(form.extra->layer, Layers::kInterface);

	EXPECT_EQ(Templates::Instantiate("big/plate").FindBelow<Caption>()->text, "blank");
	// Null removes a component that the template has.
	EXPECT_FALSE(Templates::InstantiateText(R"({"template": "plate", "Form": null})").GetComponent<Form>());

	folder.Write("templates/box.json", R"({"parameters": {"items": []}, "name": "box", "children": "$items"})");
	// A box given to a box as an argument is no endless loop: the inner one falls back on its
	// empty list.
	const SceneObject& nested = Templates::InstantiateText(R"({"template": "box", "items": [{"template": "box"}]})");
	EXPECT_EQ(nested.Children().size(), 1u);

	EXPECT_THAT(Templates::Available(), testing::IsSupersetOf({"big/plate", "plate"}));
	// That path would lead back to a file that exists, but a name may not climb out of its folder.
	EXPECT_FALSE(Templates::CanLoad("../templates/plate"));
}

TEST_F(SceneFilesTest, MistakesNameFileObjectAndField)
{
	// Each left side is put into object "b" below "a", so most messages begin with "a/b" and the
	// field at fault. The mistakes in "with" are told by the name they use.
	const std::pair<const char*, const char*> cases[] = {
		{R"("Form": {})", R"(a/b.Form.title: unbound: there is no Caption named "title" below)"},
		{R"("Form": {"title": "a"})", R"(a/b.Form.title: unbound: there is no Caption named "a")"},
		{R"("Caption": {"size": "big"})", "a/b.Caption.size: expected a whole number"},
		{R"("Caption": {"flavour": "mint"})", "a/b.Caption.flavour: there is no record"},
		{R"("Captoin": {})", R"(a/b: there is no kind of component "Captoin")"},
		{R"("anchor": "middle")", "a/b.anchor: expected"},
		{R"("template": "plate", "txet": "")", "a/b.txet: no such field"},
		{R"("template": "plate", "with": {"tilte": {}})", R"("with" names "tilte")"},
		{R"("template": "absent")", "there is no templates/absent.json"},
		{R"("template": "loop")", "templates/loop.json: templates/loop.json contains itself"},
		{R"("children": [3])", "expected an object"},
		{R"("Caption": {}, "Caption": {})", R"(objects: "Caption" is written twice)"},
	};
	for (const auto& [members, message] : cases) {
		const auto text = std::string(R"({"objects": [{"name": "a", "children": [{"name": "b", )") + members + "}]}]}";
		folder.Write("scenes/Bad.json", text);
		EXPECT_THAT([] { Scenes::Check("Bad"); },
			testing::ThrowsMessage<SceneError>(testing::StartsWith(std::string("scenes/Bad.json: ") + message)));
	}
}

TEST_F(SceneFilesTest, ACopyHasTheLiveFieldsAndPointsIntoItself)
{
	DataStore store;
	auto mint = std::make_unique<Flavour>();
	mint->name = "mint";
	store.Add(std::move(mint));
	// The store must be in place before the text below names "mint", or the record would not be
	// found.
	store.Install();

	// The title lies inside the part to be copied, while "extra" points to the list around it.
	// That shows both ways a copy treats a reference.
	const Form& original = MakeForm(R"({"name": "list", "children": [
		{"template": "plate", "Form": {"extra": "list"}, "with": {"title": {"Caption": {"flavour": "mint"}}}}]})");
	original.title->text = "changed";
	original.Object().SetActive(false);

	// References to something within the original move to the copy's counterpart; those that lead
	// outside stay. The original is inactive, so the copy is too, and its create hook waits until
	// it is activated.
	const Form& copy = Instantiate(original, original.extra);
	EXPECT_EQ(copy.title->Object().Parent(), &copy.Object());
	EXPECT_EQ(copy.title->text, "changed");
	EXPECT_EQ(copy.title->flavour, store.Find<Flavour>("mint"));
	EXPECT_EQ(copy.extra, original.extra);
	EXPECT_FALSE(copy.title->created);
	copy.Object().SetActive(true);
	EXPECT_TRUE(copy.title->created);
}

TEST_F(SceneFilesTest, AReferenceToATemplateIsAPrototypeThatNeverComesToLife)
{
	folder.Write("templates/branch.json", R"({"template": "plate", "Form": {"extra": {"template": "branch"}}})");
	const Form& form = *Templates::Instantiate("branch").GetComponent<Form>();
	EXPECT_FALSE(form.extra->FindBelow<Caption>()->created);
	// The prototype is not part of any search, even one that includes inactive objects. A copy of
	// it is an ordinary object and comes to life.
	EXPECT_EQ(Scenes::FindAll<Form>(Search::IncludeInactive).size(), 1u);
	EXPECT_TRUE(Instantiate(*form.extra, &form.Object()).FindBelow<Caption>()->created);
}
