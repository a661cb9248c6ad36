/*
 * Shows sets of variables to spare view components and checks what becomes visible. Most tests go
 * through Showing, which builds an object around the component under test and runs the variables
 * through its modifiers once. The last one starts a match instead and looks up the views of both
 * players.
 */
#include "ingame_ui/units/hero_ui.h"
#include "simulation/player/player.h"
#include "spare/components/match_views.h"
#include "spare/components/variable_components.h"
#include "support/screen/match_screen_test.h"

namespace {

using enum VariableId;

class SpareVariableComponents : public MatchScreenTest {
protected:
	// The components text is pasted into the object's JSON, so it must be a bare member without
	// outer braces. The Text starts as "unset" and the child has an Image, so a test can tell
	// whether a component touched them.
	static SceneObject& Showing(const std::string& components, const VariableMap& base)
	{
		SceneObject& object = Templates::InstantiateText(
			R"({"Text": {"text": "unset"}, "children": [{"name": "fillbar", "Image": {}}], )" + components + "}");
		ViewVariables variables;
		variables.Reset(base);
		VariableModifiers modifiers;
		// Gather has to come before Show, since it finds the modifiers on the object that Show
		// then passes the variables to.
		modifiers.Gather(object);
		modifiers.Show(variables);
		return object;
	}
};

TEST_F(SpareVariableComponents, BarsFillByTheirBracketAndAreEmptyWithoutAMaximum)
{
	const char* bar = R"("VariableBracketFillBar":
		{"bracketVariable": "Round", "bracketIndex": 1, "currentVariable": "CurrentHealth", "maxVariable": "MaxHealth"})";
	// The bar stands for bracket 1. At Round 0 it is full, at Round 2 empty, and only at Round 1
	// does it show 1 / 4 = 0.25. A maximum of 0 gives an empty bar rather than a division by zero.
	for (const auto& [bracket, maximum, expected] : {std::tuple{0, 4, 1.0f}, {1, 4, 0.25f}, {2, 4, 0.0f}, {1, 0, 0.0f}}) {
		const SceneObject& object = Showing(bar, {{Round, bracket}, {CurrentHealth, 1}, {MaxHealth, maximum}});
		EXPECT_EQ(object.FindBelow<Image>()->fillAmount, expected) << bracket << " " << maximum;
	}
}

TEST_F(SpareVariableComponents, APipIsShownWhenLoadedAndItsSocketWhenNot)
{
	const char* pip = R"("AmmoEnabler": {"ammoIndex": 3})";
	const char* socket = R"("AmmoEnabler": {"ammoIndex": 3, "reverse": true})";
	// TempAmmo counts as loaded, so 2 + 1 reaches pip 3 but 1 + 1 does not. It does not raise the
	// maximum: with a MaxAmmo of 2, socket 3 stays hidden although it is not loaded.
	const std::tuple<const char*, int, int, bool> cases[] = {
		{pip, 2, 4, true}, {pip, 1, 4, false}, {socket, 1, 4, true}, {socket, 1, 2, false}};
	for (const auto& [component, ammo, maximum, shown] : cases) {
		const SceneObject& object = Showing(component, {{CurrentAmmo, ammo}, {TempAmmo, 1}, {MaxAmmo, maximum}});
		EXPECT_EQ(object.IsActive(), shown) << component << ammo << maximum;
	}
}

TEST_F(SpareVariableComponents, TheOtherHerosTextLeavesItsOwnersVariablesAlone)
{
	const SceneObject& object = Showing(R"("OpponentVariableText": {"variable": "MaxAmmo"})", {{MaxAmmo, 3}});
	EXPECT_EQ(object.GetComponent<Text>()->GetText(), "unset");
}

TEST_F(SpareVariableComponents, ViewsAreFoundByTheirKindAndEachOnce)
{
	using enum TargetType;
	StartMatch();
	const PlayerUI& own = *Ui().GetPlayerUI(Me().playerIndex);
	const PlayerUI& other = *Ui().GetOpponentUI(Me().playerIndex);
	// The result keeps the order of the request. PlayField adds no target here, and the second
	// PlayerHero is dropped as a repeat.
	EXPECT_EQ(GetTargetsOfType(own, other, {PlayField, PlayerHero, OpponentHero, PlayerHero}),
		(std::vector<Target*>{own.GetHeroUI(), other.GetHeroUI()}));
}

} // namespace
