/*
 * Turns localised templates into display texts in stages. ConvertDescription fetches a template,
 * keeps or cuts its match part, puts in the extra texts and sets the keywords in front, while
 * ConvertTitle only fetches. Both pass the result to ConvertText, which fills square brackets if
 * there are extras, drops the closing stops and fills the braces last. Both kinds of bracket go
 * through Fill, which asks a lookup for each number and gives its text back untouched when that
 * lookup throws.
 */
#include "data/card_text_converter.h"

#include "common/basics/debug.h"
#include "common/basics/enum_text.h"
#include "common/records/text_source.h"
#include "common/text/format.h"

#include <functional>

namespace {

constexpr std::string_view kIdeographicStop = "。";

// Throws for a name that has no value.
using ValueByName = std::function<int(std::string_view name)>;

// A placeholder holds at least one character and no line break, and ends at the first closing bracket
// after that character. Empty when the text has no more.
std::string_view NextPlaceholder(std::string_view text, char open, char close)
{
	for (size_t start = text.find(open); start != text.npos; start = text.find(open, start + 1)) {
		const size_t end = text.find(close, start + 2);
		// A missing closing bracket gives npos, which is below nothing, so the test fails before
		// text[start + 1] can lie past the end. An empty pair such as {} is passed over and stays
		// as plain text.
		if (end < text.find('\n', start) && text[start + 1] != close)
			return text.substr(start, end + 1 - start);
	}
	return {};
}

std::string ValueText(std::string_view content, const ValueByName& valueOf)
{
	// Only the first colon splits: "Cost:N0" is the name "Cost" with the format "N0". A colon in
	// first place does not split, and the whole content is then the name.
	const size_t colon = content.find(':');
	if (colon == 0 || colon == content.npos)
		return FormatValue(valueOf(content));
	return FormatValue(valueOf(content.substr(0, colon)), content.substr(colon + 1));
}

// All or nothing: after a failure the text comes back as it was.
std::string Fill(std::string_view text, char open, char close, const ValueByName& valueOf, std::string_view errorPrefix)
{
	// Names are looked up and numbers formatted inside the try, so a std::exception from either
	// ends here and the half-filled string is dropped.
	try {
		std::string filled;
		std::string_view rest = text;
		for (std::string_view placeholder; !(placeholder = NextPlaceholder(rest, open, close)).empty();) {
			// The placeholder is a view into rest, so pointer differences measure what lies before
			// and behind it. With "Deal {X} now", the first pass copies "Deal ", adds the number
			// and leaves " now". Inserted numbers are not searched again.
			filled.append(rest.data(), placeholder.data());
			filled += ValueText(placeholder.substr(1, placeholder.size() - 2), valueOf);
			rest.remove_prefix(placeholder.data() + placeholder.size() - rest.data());
		}
		return filled.append(rest);
	} catch (const std::exception& error) {
		QMDebug::LogErrorFormat("{}{}", errorPrefix, text);
		QMDebug::LogError(error.what());
		return std::string(text);
	}
}

int Required(const int* value, std::string_view name)
{
	// Throwing is how a lookup tells Fill to give up the whole text.
	if (!value)
		throw std::out_of_range(fmt::format("There is no value for '{}'", name));
	return *value;
}

std::string FillVariables(std::string_view text, const VariableMap& variables, std::string_view errorPrefix)
{
	const auto valueOf = [&](std::string_view name) {
		return Required(variables.Find(EnumAsString::Parse<VariableId>(name)), name);
	};
	return Fill(text, '{', '}', valueOf, errorPrefix);
}

std::string FillExtras(std::string_view text, const CardTextConverter::Extras& extras, std::string_view errorPrefix)
{
	const auto valueOf = [&](std::string_view key) { return Required(extras.Find(key), key); };

	// Texts come wholly bracketed while the localisation is being debugged. In "[low] to [high]" the first and
	// the last bracket are no pair, though.
	const bool isBracketed = text.size() > 1 && text.starts_with('[') && text.ends_with(']');
	const std::string_view inside = isBracketed ? text.substr(1, text.size() - 2) : text;
	// In "[Deal [low] damage]" an opening bracket comes first inside, so the outer pair is a
	// wrapper and is put back after filling. With no brackets inside, both finds give npos and the
	// text counts as wrapped too.
	if (isBracketed && inside.find('[') <= inside.find(']'))
		return "[" + Fill(inside, '[', ']', valueOf, errorPrefix) + "]";
	return Fill(text, '[', ']', valueOf, errorPrefix);
}

std::string_view WithoutEnding(std::string_view text)
{
	// Keywords without a description leave a stop and a space at the end, so the space has to go
	// before the stop can be seen: "Camo. " becomes "Camo." and then "Camo".
	text = Strings::TrimEnd(text);
	if (text.ends_with(kIdeographicStop))
		text.remove_suffix(kIdeographicStop.size());
	// All closing dots go, so "Wait..." becomes "Wait". For a text of nothing but dots, npos + 1
	// wraps round to 0 and the result is empty.
	return text.substr(0, text.find_last_not_of('.') + 1);
}

std::string TemplateOf(std::string_view locsKey, bool ignoreMissing)
{
	const ILocProvider& texts = ILocProvider::Active();
	return ignoreMissing && !texts.ContainsKey(locsKey) ? std::string() : texts.GetText(locsKey);
}

std::string ForPlace(std::string text, bool inMatch)
{
	static constexpr std::string_view kOpening = "<match>";
	static constexpr std::string_view kClosing = "</match>";
	const size_t start = text.find(kOpening);
	const size_t end = text.find(kClosing, start);
	// Without an opening tag, start is npos and the second search fails as well, so this one test
	// covers either tag missing.
	if (end == text.npos)
		return text;
	const size_t inside = start + kOpening.size();
	// "Deal 3<match> (2 left)</match>" reads "Deal 3 (2 left)" in a match and "Deal 3" elsewhere.
	// Only the first pair is handled.
	return text.replace(start, end + kClosing.size() - start, inMatch ? text.substr(inside, end - inside) : "");
}

// A language may have a full stop of its own. The ideographic one brings its space with it.
std::string KeywordEnding()
{
	const std::string stop = TemplateOf("Keyword.End", true);
	if (stop == kIdeographicStop)
		return stop;
	return (stop.empty() ? "." : stop) + " ";
}

// In the order in which they are read.
std::vector<std::string_view> KeywordKeys(const VariableMap& variables)
{
	static constexpr std::pair<VariableId, std::string_view> kPlainKeywords[] = {
		{VariableId::Detect, "Detect.Name"},
		{VariableId::IsUndead, "Undead.Name"},
		{VariableId::HasCamo, "Camo.Name"},
		{VariableId::Revive, "Revive.Name"},
		{VariableId::Immobile, "Immobile.Name"},
		{VariableId::MustPop, "MustPop.Name"},
		{VariableId::Regrow, "Regrow.Name"},
		{VariableId::CurrentArmor, "IsArmored.Name"},
		{VariableId::CurrentShield, "Shield.Name"},
		{VariableId::IsTemporary, "Temporary.Name"},
	};
	static_assert(
		std::ranges::all_of(kPlainKeywords,
			[](const auto& keyword) { return std::ranges::count(CardTextConverter::DescriptionKeywords, keyword.first) > 0; }),
		"Name the keyword in DescriptionKeywords too, or no card prints it");
	// The fallback stands for a variable that is absent, which is not the same as one that is 0.
	const auto valueOr = [&](VariableId id, int whenAbsent) { return variables.contains(id) ? *variables.Find(id) : whenAbsent; };

	std::vector<std::string_view> keys;
	for (const auto& [variable, key] : kPlainKeywords) {
		if (valueOr(variable, 0) != 0)
			keys.push_back(key);
	}
	// Without DefenderDamage the fallback of 1 gives the ordinary keyword; only a value of 0 or
	// less gives the other.
	if (valueOr(VariableId::IsDefender, 0) != 0)
		keys.push_back(valueOr(VariableId::DefenderDamage, 1) <= 0 ? "DefendingNoDamage.Name" : "Defending.Name");
	// A card without IsAttacker counts as an attacker and gets neither text. With IsAttacker at 0,
	// a CanAttack of 0 or none gives "Can't Attack", one above 0 gives "Doesn't Attack", and a
	// negative one gives nothing.
	if (const int canAttack = valueOr(VariableId::CanAttack, 0); valueOr(VariableId::IsAttacker, 1) == 0 && canAttack >= 0)
		keys.push_back(canAttack == 0 ? "Can't Attack" : "Doesn't Attack");
	return keys;
}

} // namespace

namespace CardTextConverter {

std::string ConvertDescription(std::string_view locsKey, const VariableMap& currentVariables, const DescriptionOptions& options)
{
	const ILocProvider& texts = ILocProvider::Active();
	std::string description = ForPlace(TemplateOf(locsKey, options.ignoreMissing), options.inMatch);
	if (!options.extraParams.empty()) {
		std::vector<FormatArgument> arguments;
		for (const std::string& key : options.extraParams)
			arguments.emplace_back(texts.GetText(key));
		// This has to come before the variables are filled, since it turns {{DamageAmount}} into
		// the {DamageAmount} that FillVariables looks for. The keywords are added afterwards, so
		// their braces are not doubled.
		description = FormatComposite(description, arguments);
	}

	std::string keywords;
	if (options.showKeywords) {
		for (const std::string_view key : KeywordKeys(currentVariables))
			keywords += texts.GetText(key) + KeywordEnding();
	}
	// Keywords and description are converted as one text, so a keyword may hold placeholders too,
	// and one that fails leaves its sort unfilled in both.
	return ConvertText(keywords + description, locsKey, currentVariables, options.extras);
}

std::string ConvertTitle(std::string_view locsKey, const VariableMap& currentVariables, const Extras* extras, bool ignoreMissing)
{
	// Titles skip ForPlace, so match tags in them would be shown as they are.
	return ConvertText(TemplateOf(locsKey, ignoreMissing), locsKey, currentVariables, extras);
}

std::string ConvertText(
	std::string localizedText, std::string_view locsKey, const VariableMap& currentVariables, const Extras* extras)
{
	const std::string errorPrefix = fmt::format("Error in locs: {} - ", locsKey);
	if (extras)
		localizedText = FillExtras(localizedText, *extras, errorPrefix);
	// WithoutEnding gives a view into localizedText, which must stay alive and unchanged until
	// FillVariables has built its own string.
	return FillVariables(WithoutEnding(localizedText), currentVariables, errorPrefix);
}

std::string ConvertUnLocalizedString(std::string_view input, const VariableMap& variables)
{
	return FillVariables(input, variables, "Error in string ");
}

} // namespace CardTextConverter
