/*
 * Checks how components turn a set of variables into text, colour, arrows and visibility. Each
 * test is a table of cases: Showing builds an object with the component, sets the base values,
 * applies the changes and lets the modifiers write to the object, whose state is then compared.
 * The base matters as much as the current value, because some components tell whether a value has
 * gone up or down from it.
 */
#include "engine/text/text.h"
#include "ingame_ui/animation/variable_modifiers.h"
#include "support/screen/match_screen_test.h"

namespace {

using enum VariableId;

class VariableModifiersTest : public MatchScreenTest {
protected:
	// An object with a text and these components, after the base values have changed so.
	static SceneObject& Showing(const std::string& components, const VariableMap& base, const VariableMap& changes = {})
	{
		// The components are pasted into the object as JSON members, so they must come without
		// outer braces or a trailing comma.
		SceneObject& object = Templates::InstantiateText(R"({"Text": {"text": "unset"}, )" + components + "}");
		ViewVariables variables;
		// Reset sets the base, and Set then moves the current value away from it. Passing the
		// changes to Reset as well would leave nothing to compare.
		variables.Reset(base);
		for (const auto& [variable, value] : changes)
			variables.Set(variable, value);
		VariableModifiers modifiers;
		// Gathering has to come before showing, since it finds the components that Show will write
		// to.
		modifiers.Gather(object);
		modifiers.Show(variables);
		return object;
	}
};

TEST_F(VariableModifiersTest, TextsAreWrittenFromTheVariables)
{
	// A single text whose variable is missing keeps what it had, while in a pair the missing one
	// counts as 0. Immobile and IsTemporary win over a delay that is present, and a reload text
	// shows the maximum of 2, not the current 1.
	const std::tuple<const char*, VariableMap, const char*> cases[] = {
		{R"("VariableText": {"variable": "MaxAmmo"})", {{MaxAmmo, 1200}}, "1,200"},
		{R"("VariableText": {"variable": "MaxAmmo", "formatString": "x{0}"})", {{MaxAmmo, 3}}, "x3"},
		{R"("VariableText": {"variable": "MaxAmmo"})", {}, "unset"},
		{R"("MultiVariableText": {"currentVariable": "CurrentAmmo", "maxVariable": "MaxAmmo"})", {{MaxAmmo, 3}}, "0/3"},
		{R"("DelayText": {})", {{CurrentDelay, 2}, {Immobile, 1}}, "∞"},
		{R"("ReloadDelayText": {})", {{MaxReloadDelay, 2}, {CurrentReloadDelay, 1}}, "2"},
		{R"("ReloadDelayText": {})", {{MaxReloadDelay, 2}, {IsTemporary, 1}}, "∞"},
	};
	for (const auto& [component, variables, expected] : cases)
		EXPECT_EQ(Showing(component, variables).GetComponent<Text>()->GetText(), expected) << component;
}

TEST_F(VariableModifiersTest, ColoursTellWhichWayAValueWent)
{
	const char* health = R"("HealthTextColour":
		{"healthvariable": "CurrentHealth", "maxVariable": "MaxHealth", "underColour": "#f00", "overColour": "#0f0"})";
	const char* raised = R"("VariableTextColour": {"variable": "MaxHealth", "condition": "GreaterThan", "colour": "#0f0"})";
	// The base is 4 of 4. Health of 3 is below its maximum and turns red. At 6 of 6 it is full,
	// but above its base, and turns green. The other component has no number to compare with and
	// measures against the base, so 3 stays white.
	const std::tuple<const char*, VariableMap, const char*> cases[] = {
		{health, {}, "#ffffffff"},
		{health, {{CurrentHealth, 3}}, "#ff0000ff"},
		{health, {{CurrentHealth, 6}, {MaxHealth, 6}}, "#00ff00ff"},
		{raised, {{MaxHealth, 6}}, "#00ff00ff"},
		{raised, {{MaxHealth, 3}}, "#ffffffff"},
	};
	for (const auto& [component, changes, expected] : cases)
		EXPECT_EQ(Showing(component, {{CurrentHealth, 4}, {MaxHealth, 4}}, changes).GetComponent<Text>()->color.Hex(), expected);
}

TEST_F(VariableModifiersTest, AnArrowTellsWhichWayAValueWentWithoutItsColour)
{
	const char* health = R"("VariableArrow": {"variable": "CurrentHealth", "maxVariable": "MaxHealth"})";
	const char* damage = R"("VariableArrow": {"variable": "MaxHealth"})";
	enum class Arrow { None, Up, Down };
	// With a maximum, being below it comes first: 5 of 6 points down although 5 is above the base
	// of 4. Without one, the base alone decides.
	const std::tuple<const char*, VariableMap, Arrow> cases[] = {
		{health, {}, Arrow::None},
		{health, {{CurrentHealth, 3}}, Arrow::Down},
		{health, {{CurrentHealth, 6}, {MaxHealth, 6}}, Arrow::Up},
		{health, {{CurrentHealth, 5}, {MaxHealth, 6}}, Arrow::Down},
		{damage, {{MaxHealth, 6}}, Arrow::Up},
		{damage, {{MaxHealth, 3}}, Arrow::Down},
		{damage, {}, Arrow::None},
	};
	for (const auto& [component, changes, expected] : cases) {
		const SceneObject& object = Showing(component, {{CurrentHealth, 4}, {MaxHealth, 4}}, changes);
		// Up and down are the same arrow, turned over. Rotating the up vector shows which way it
		// points, whatever axis it was turned about.
		const bool isTurned = (object.localRotation * Vector3::kUp).y < 0;
		EXPECT_EQ(!object.IsActive() ? Arrow::None : isTurned ? Arrow::Down : Arrow::Up, expected) << component;
	}
}

TEST_F(VariableModifiersTest, SwitchesShowTheirObjectWhileTheirConditionsHold)
{
	const char* both = R"("MultiVariableEnabler": {"variableCompares": {"variable": "MaxAmmo", "condition": "GreaterThan"},
		"variableOrCompares": [
			{"variable": "CurrentAmmo", "condition": "GreaterThan"}, {"variable": "TempAmmo", "condition": "GreaterThan"}]})";
	const char* even = R"("VariableEnabler": {"variable": "CurrentAmmo", "condition": "IsEven"})";
	// The numbers are CurrentAmmo, TempAmmo and MaxAmmo. MaxAmmo must be above 0 and so must at
	// least one of the other two: with 0, 1, 2 the object shows, with 0, 0, 2 neither alternative
	// holds, and with 1, 1, 0 the required condition fails.
	const std::tuple<const char*, int, int, int, bool> cases[] = {
		{both, 0, 1, 2, true},
		{both, 0, 0, 2, false},
		{both, 1, 1, 0, false},
		{even, 2, 0, 2, false},
	};
	for (const auto& [component, ammo, temporary, maximum, shown] : cases) {
		// The values are passed as the base itself, so "GreaterThan" can't mean a rise from the
		// base here as it does for the text colour.
		const SceneObject& object = Showing(component, {{CurrentAmmo, ammo}, {TempAmmo, temporary}, {MaxAmmo, maximum}});
		EXPECT_EQ(object.IsActive(), shown) << component << ammo << temporary << maximum;
	}
}

} // namespace
