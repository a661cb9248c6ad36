#include "common/text/disguise.h"

#include "common/text/icu_text.h"
#include "common/text/regex.h"
#include "common/text/unicode.h"

#include <algorithm>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

namespace {

struct Stand {
	char32_t sign;
	char32_t latin;
	char32_t cyrillic;
};

// A 1 may also be an l, which has a reading of its own.
constexpr Stand kStands[] = {{U'0', U'o', U'о'}, {U'1', U'i', U'и'}, {U'!', U'i', U'и'}, {U'3', U'e', U'з'}, {U'4', U'a', U'ч'},
	{U'@', U'a', U'а'}, {U'5', U's', 0}, {U'$', U's', 0}, {U'6', 0, U'б'}, {U'7', U't', 0}};

// Letters of one alphabet that are taken for those of another. Where one has two, the first is what is meant.
constexpr std::u32string_view kLatin = U"abcehkmoptxyiisj";
constexpr std::u32string_view kCyrillic = U"авсенкмортхуиіѕј";

// Greek letters, small capitals and rare Cyrillic letters that are taken for Latin ones.
constexpr std::u32string_view kLikeLatin = U"ΑΒΕΖΗΙΚΛΜΝΟΡΣΤΥΧαάβγεέηιίκμνοόρςτυύχωᴀʙᴄᴅᴇꜰɢʜɪıᴊᴋʟᴍɴᴏᴘʀꜱᴛᴜᴠᴡʏᴢһԁԛԝӏҺԀԚԜӀ";
constexpr std::string_view kTakenForThem = "abezhikamnopetyxaabyeeniikuvoopctuuxwabcdefghiijklmnoprstuvwyzhdqwlhdqwl";
static_assert(kLikeLatin.size() == kTakenForThem.size());

// The first letters of the alphabets in brackets, in black circles and in black boxes.
constexpr char32_t kFramedAlphabets[] = {U'\u249C', U'\U0001F110', U'\U0001F150', U'\U0001F170'};

enum class Script { Latin, Cyrillic, Other };

bool IsLetter(char32_t character)
{
	return u_isalpha(static_cast<UChar32>(character));
}

Script ScriptOf(char32_t letter)
{
	UErrorCode status = U_ZERO_ERROR;
	const UScriptCode script = uscript_getScript(static_cast<UChar32>(letter), &status);
	return script == USCRIPT_LATIN ? Script::Latin : script == USCRIPT_CYRILLIC ? Script::Cyrillic : Script::Other;
}

const Stand* StandOf(char32_t character)
{
	const Stand* found = std::ranges::find(kStands, character, &Stand::sign);
	return found == std::end(kStands) ? nullptr : found;
}

char32_t LatinFor(char32_t letter)
{
	const size_t found = kLikeLatin.find(letter);
	return found == kLikeLatin.npos ? letter : kTakenForThem[found];
}

// Whether a word without any Latin letter is taken for a Latin one. An accent or an "и" tells that it is not.
bool LooksLatin(std::u32string_view word)
{
	constexpr std::u32string_view kOwn = U"άέίόύи";
	return std::ranges::all_of(word, [kOwn](char32_t letter) {
		const auto small = static_cast<char32_t>(u_tolower(static_cast<UChar32>(letter)));
		const bool isTaken = LatinFor(letter) != letter || kCyrillic.find(small) != kCyrillic.npos;
		return !IsLetter(letter) || (isTaken && kOwn.find(small) == kOwn.npos);
	});
}

char32_t WithoutFrame(char32_t letter)
{
	const auto* first =
		std::ranges::find_if(kFramedAlphabets, [&](char32_t a) { return letter >= a && letter <= a + ('z' - 'a'); });
	return first == std::end(kFramedAlphabets) ? letter : U'a' + (letter - *first);
}

// What is still a mark once letters and accents are one only strikes letters through or draws round them.
std::u32string PlainLetters(std::string_view text)
{
	std::u32string letters = Unicode::Decode(text);
	std::ranges::transform(letters, letters.begin(), WithoutFrame);
	UErrorCode status = U_ZERO_ERROR;
	const icu::Normalizer2* composer = icu::Normalizer2::getNFKCInstance(status);
	const icu::UnicodeString plain = composer->normalize(ToIcu(Unicode::Encode(letters)), status);
	if (U_SUCCESS(status))
		letters = Unicode::Decode(FromIcu(plain));
	std::erase_if(letters, [](char32_t character) { return U_GET_GC_MASK(static_cast<UChar32>(character)) & U_GC_M_MASK; });
	return letters;
}

std::u32string WithEachWordInOneAlphabet(std::u32string text, std::u32string_view from, std::u32string_view to)
{
	const auto isOfWord = [](char32_t character) { return IsLetter(character) || StandOf(character); };
	for (auto word = text.begin(); word != text.end();) {
		word = std::find_if(word, text.end(), isOfWord);
		const auto end = std::find_if_not(word, text.end(), isOfWord);
		const auto has = [&](Script script) {
			return std::any_of(word, end, [script](char32_t letter) { return ScriptOf(letter) == script; });
		};
		const bool looksLatin = LooksLatin({word, end});
		if (has(Script::Latin) || has(Script::Cyrillic) || looksLatin)
			std::transform(word, end, word, LatinFor);
		const bool changes = (has(Script::Latin) && has(Script::Cyrillic)) || (looksLatin && to == kLatin);
		for (; word != end; ++word) {
			const size_t found = changes ? from.find(u_tolower(static_cast<UChar32>(*word))) : from.npos;
			if (found != from.npos)
				*word = to[found];
		}
	}
	return text;
}

// Between letters any number of signs may stand for some, and at either end of a word one. But many a harmless name ends with a
// number. Among signs that are syllables, they stand for nothing.
std::u32string WithLettersForSigns(const std::u32string& text, char32_t one)
{
	std::u32string read;
	for (size_t at = 0; at < text.size();) {
		const size_t end = std::ranges::find_if_not(text.begin() + at, text.end(), StandOf) - text.begin();
		if (end == at) {
			read += text[at++];
			continue;
		}
		const bool followsLetter = at > 0 && IsLetter(text[at - 1]), precedesLetter = end < text.size() && IsLetter(text[end]);
		const bool mayEndWord = std::u32string_view(U"04@$").find(text[at]) != std::u32string_view::npos;
		const bool standsForLetters =
			(followsLetter && precedesLetter) || (end - at == 1 && (precedesLetter || (followsLetter && mayEndWord)));
		const Script script = standsForLetters ? ScriptOf(text[followsLetter ? at - 1 : end]) : Script::Other;
		for (; at < end; ++at) {
			const Stand& stand = *StandOf(text[at]);
			const char32_t letter = script == Script::Cyrillic ? stand.cyrillic : stand.sign == U'1' ? one : stand.latin;
			if (script != Script::Other)
				read += letter ? letter : text[at];
			else if (!standsForLetters)
				read += text[at];
		}
	}
	return read;
}

// Joins "f u c k", but leaves the blanks around it.
std::u32string WithSingleLettersJoined(const std::u32string& text)
{
	const auto isSingle = [&](size_t at) {
		return at < text.size() && IsLetter(text[at]) && (at == 0 || !u_isalnum(static_cast<UChar32>(text[at - 1]))) &&
			(at + 1 == text.size() || !u_isalnum(static_cast<UChar32>(text[at + 1])));
	};
	std::u32string joined;
	for (size_t at = 0; at < text.size(); ++at) {
		joined += text[at];
		if (isSingle(at) && isSingle(at + 2))
			++at;
	}
	return joined;
}

} // namespace

bool IsLegible(std::string_view name)
{
	// Beside what is invisible by its category: the fillers of Korean, an empty sign of Braille, and a joiner.
	static const Regex form(
		R"(^(?=.*[\p{L}\p{N}\p{P}\p{S}])(?!.*\p{M}{4})[^\p{Cc}\p{Cf}\p{Zl}\p{Zp}\u115F\u1160\u3164\uFFA0\u2800\u034F]+\z)");
	return form.IsMatch(name);
}

std::vector<std::string> UndisguisedReadings(std::string_view text)
{
	std::vector<std::string> readings;
	const std::u32string plain = WithSingleLettersJoined(PlainLetters(text));
	for (const auto& [from, to] : {std::pair(kLatin, kCyrillic), std::pair(kCyrillic, kLatin)}) {
		const std::u32string words = WithEachWordInOneAlphabet(plain, from, to);
		for (const char32_t one : {U'i', U'l'}) {
			std::string reading = Unicode::Encode(WithLettersForSigns(words, one));
			if (reading != text && std::ranges::count(readings, reading) == 0)
				readings.push_back(std::move(reading));
		}
	}
	return readings;
}
