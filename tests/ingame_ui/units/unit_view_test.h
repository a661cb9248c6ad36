/*
 * Fixture for testing single unit views in a scene without a match. The constructor creates an
 * inactive PlayerUI owned by the local player, and the Add functions instantiate a template, place
 * it and initialise it against that half. Change then drives a view, while Shown, IsShown and
 * RootsNamed read what came of it.
 */
#pragma once

#include "data/all_data.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/server/local_bridges.h"
#include "support/screen/match_screen_test.h"

// The shipped views in an arena, without a match or a play field. They belong to the local player.
class UnitViewTest : public MatchScreenTest {
protected:
	UnitViewTest()
	{
		LoadScene("HarbourQuay");
		SceneObject& halfObject = SceneObject::Create("half");
		halfObject.SetActive(false);
		half = halfObject.AddComponent<PlayerUI>();
		half->playerId = bridge.GetClientPlayerNumber();
	}

	template <class Card>
	static const Card& CardNamed(std::string_view name)
	{
		// The name must exist and the card must be of the requested type: a cast to a reference
		// throws std::bad_cast on a mismatch.
		return dynamic_cast<const Card&>(*AllData::Get().allCardsData.allCards.Find(name));
	}

	InGameUI::Plimp& AddPlimp(std::string_view name, Vector3 position = {})
	{
		const auto& card = CardNamed<PlimpCardData>(name);
		auto& plimp = Make<InGameUI::Plimp>("match/units/plimp", position);
		// The sign of x tells the view which side it stands on, so a position right of the middle
		// changes more than the place.
		plimp.Init(*half, ObjectId(nextId++), card, {}, position.x > 0);
		plimp.UpdateDisplay();
		return plimp;
	}

	InGameUI::Monkey& AddMonkey(std::string_view name, Vector3 position = {})
	{
		auto& monkey = Make<InGameUI::Monkey>("match/units/monkey", position);
		monkey.Init(bridge, *half, ObjectId(nextId++), CardNamed<MonkeyCardData>(name), {}, position.x > 0);
		return monkey;
	}

	HeroUI& AddHero(
		HeroId heroId, VariableMap variables = {}, Vector3 position = {-5.65f, 0, 1}, std::vector<CosmeticId> cosmetics = {})
	{
		auto& hero = Make<HeroUI>("match/hero/view", position);
		SceneObject& container = SceneObject::Create("heroContainer");
		container.localPosition = position;
		hero.Init(*half, position.x > 0);
		// Init has to come before the starting values, and the task is finished here so that
		// callers get a hero that is fully set up.
		Finish(hero.SetStartingValues(AllData::Get().allHeroesData.GetHero(heroId), ObjectId(nextId++), std::move(variables),
			container, {}, {}, cosmetics));
		Step();
		return hero;
	}

	static void Change(Target& view, VariableId variable, int value)
	{
		// The difference is worked out before the view takes the new value: going from 4 to 7
		// passes 3, and repeating a value passes 0.
		view.UpdateVariable(variable, value, value - view.GetInt(variable));
	}

	// What the player reads on a part of a view: nothing while it is hidden.
	static std::string Shown(const SceneObject& view, std::string_view part)
	{
		// The part itself must exist; a part without a text reads as empty.
		const Text* text = view.FindDescendant(part)->FindBelow<Text>();
		return text && text->Object().IsActiveInHierarchy() ? text->GetText() : "";
	}

	static bool IsShown(const SceneObject& view, std::string_view part)
	{
		return view.FindDescendant(part)->IsActiveInHierarchy();
	}

	// The roots of the scene that were made from a template of that name.
	std::vector<SceneObject*> RootsNamed(std::string_view name) const
	{
		std::vector<SceneObject*> roots = half->Object().GetScene()->Roots();
		// Compares only the end of the name, so a root whose name begins with a template path
		// still matches.
		std::erase_if(roots, [&](const SceneObject* root) { return !root->name.ends_with(name); });
		return roots;
	}

	LocalClientBridge bridge;
	Ref<PlayerUI> half;

private:
	template <class View>
	static View& Make(std::string_view templateName, Vector3 position)
	{
		SceneObject& object = Templates::Instantiate(templateName);
		object.localPosition = position;
		// The component must sit on the root object of the template.
		return *object.GetComponent<View>();
	}

	// Shared by plimps, monkeys and heroes, so that no two of them get the same id within a test.
	int nextId = 1;
};
