#pragma once

#include "data/variable_id.h"

#include <array>
#include <span>

// Turns templates such as "Deal {DamageAmount} damage" into display texts, so that a text always shows
// the current numbers. Braces name a variable and square brackets an extra value; either may be followed
// by a colon and a number format. When one placeholder cannot be filled, that is logged and all of its
// sort stay as they are. Templates come from the active ILocProvider.
namespace CardTextConverter {

using Extras = OrderedMap<std::string, int>;

// The variables that put a keyword in front of a description.
inline constexpr std::array<VariableId, 13> DescriptionKeywords = {VariableId::IsAttacker, VariableId::CanAttack,
	VariableId::IsDefender, VariableId::IsTemporary, VariableId::Immobile, VariableId::CurrentArmor, VariableId::CurrentShield,
	VariableId::MustPop, VariableId::Revive, VariableId::Regrow, VariableId::HasCamo, VariableId::IsUndead, VariableId::Detect};

struct DescriptionOptions {
	bool showKeywords = true;

	// Whether to say what stands between <match> and </match>, such as a count that only a match keeps.
	bool inMatch = false;

	// Without them, square brackets are plain text.
	const Extras* extras = nullptr;

	// An unknown key is an empty template.
	bool ignoreMissing = true;

	// Keys of texts for the places {0}, {1} and so on. A template that has those writes its variables in doubled braces,
	// and a malformed one throws FormatException.
	std::span<const std::string> extraParams = {};
};

std::string ConvertDescription(
	std::string_view locsKey, const VariableMap& currentVariables, const DescriptionOptions& options = {});

std::string ConvertTitle(
	std::string_view locsKey, const VariableMap& currentVariables, const Extras* extras = nullptr, bool ignoreMissing = true);

// Fills the placeholders and drops closing full stops. The key only labels errors.
std::string ConvertText(
	std::string localizedText, std::string_view locsKey, const VariableMap& currentVariables, const Extras* extras = nullptr);

// Fills in the variables, and does nothing else.
std::string ConvertUnLocalizedString(std::string_view input, const VariableMap& variables);

} // namespace CardTextConverter
