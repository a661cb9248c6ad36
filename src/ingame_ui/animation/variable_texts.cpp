/*
 * Turns a view's variables into texts and text colours. Most writing goes through Own, which looks
 * for a text when the template named none and keeps it for later calls. Plain numbers are
 * formatted by the LocalizationManager. A preview goes to a second text and is switched on by an
 * animator's bool, so the ordinary text can be kept up to date meanwhile.
 */
#include "ingame_ui/animation/variable_texts.h"

#include "common/localisation/localization_manager.h"

REGISTER_KINDS(VariableText, MultiVariableText, VariableCurrentAndMaxText, VariableCurrentAndMaxPreviewable, DelayText,
	ReloadDelayText, HealthTextColour, VariableTextColour);

namespace {

constexpr const char* kEndless = "∞";
constexpr const char* kCurrentOfMax = "{0}/{1}";

std::string NumberText(int value)
{
	return LocalizationManager::Instance().FormatInt(value);
}

} // namespace

void VariableText::Write(const ViewVariables& variables)
{
	if (!variables.Has(IdOf(variable)))
		return;

	// A blow may be stronger than what was left.
	const int held = variables.Get(IdOf(variable));
	// A held -2 becomes 0 for CurrentHealth, and stays -2 for another variable.
	const int value = IdOf(variable) == VariableId::CurrentHealth ? std::max(0, held) : held;
	if (!formatString.empty())
		Own(text).SetText(StringFormat(formatString, value));
	else if (!locsString.empty())
		Own(text).SetText(LocalizationManager::Instance().Format(locsString, value));
	else
		Own(text).SetText(NumberText(value));
}

void MultiVariableText::UpdateVariables(const ViewVariables& variables)
{
	// A custom format gets the current value as {0} and the maximum as {1}.
	const std::string format = formatString.empty() ? kCurrentOfMax : formatString;
	Own(text).SetText(StringFormat(format, variables.Get(IdOf(currentVariable)), variables.Get(IdOf(maxVariable))));
}

void VariableCurrentAndMaxPreviewable::UpdateVariables(const ViewVariables& variables)
{
	Own(text).SetText(StringFormat(kCurrentOfMax, variables.Get(IdOf(currentVariable)), variables.Get(IdOf(maxVariable))));
}

void VariableCurrentAndMaxPreviewable::PreviewChange(VariableId, int value, int maxValue, int)
{
	// With a maximum of 5, a value of 7 is written as "5/5" and one of -2 as "0/5".
	previewingText->SetText(StringFormat(kCurrentOfMax, std::max(0, std::min(value, maxValue)), maxValue));
	previewAnimation->SetBool("Previewing", true);
}

void VariableCurrentAndMaxPreviewable::CancelPreview(VariableId, int, int)
{
	previewAnimation->SetBool("Previewing", false);
}

void DelayText::UpdateVariables(const ViewVariables& variables)
{
	Own(text).SetText(variables.Get(VariableId::Immobile) > 0 ? kEndless : NumberText(variables.Get(VariableId::CurrentDelay)));
}

void DelayText::SetOverrideDelay(int delay)
{
	// This lasts until the next UpdateVariables, which writes the delay from the variables again.
	Own(text).SetText(NumberText(delay));
}

void ReloadDelayText::UpdateVariables(const ViewVariables& variables)
{
	const int turns = variables.Get(useCurrent ? VariableId::CurrentReloadDelay : VariableId::MaxReloadDelay);
	Own(text).SetText(variables.Get(VariableId::IsTemporary) > 0 ? kEndless : NumberText(turns));
}

void HealthTextColour::UpdateVariables(const ViewVariables& variables)
{
	const int maximum = variables.Get(IdOf(maxVariable));
	// The wound is asked for first: with a maximum raised from 3 to 5, a health of 4 takes
	// underColour and one of 5 overColour. White is set again when neither holds.
	if (variables.Get(IdOf(healthvariable)) < maximum)
		Own(text).color = underColour;
	else
		Own(text).color = variables.Base(IdOf(maxVariable)) < maximum ? overColour : Color::kWhite;
}

void VariableTextColour::UpdateVariables(const ViewVariables& variables)
{
	const VariableId id = IdOf(variable);
	// With compareToValue at -1, GreaterThan and a base of 3, a value of 4 is coloured. A
	// compareToValue of 0 is a real target, not the base.
	const int against = compareToValue < 0 ? variables.Base(id) : compareToValue;
	if (variables.Has(id) && ViewConditionMet(condition, against, variables.Get(id)))
		Own(text).color = colour;
}
