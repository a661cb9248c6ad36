#include "engine/text/line_breaks.h"

#include <algorithm>
#include <memory>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

namespace {

using Breaker = std::unique_ptr<icu::BreakIterator>;

// Of each unit, whether something begins with it.
std::vector<bool> BeginningsIn(const std::u16string& units, icu::BreakIterator& breaker)
{
	std::vector<bool> beginnings(units.size());
	const icu::UnicodeString view(false, units.data(), int(units.size()));
	breaker.setText(view);
	for (int begin = 0; begin >= 0 && begin < int(units.size()); begin = breaker.next())
		beginnings[begin] = true;
	return beginnings;
}

bool IsIn(UScriptCode script, char16_t unit)
{
	UErrorCode status = U_ZERO_ERROR;
	return uscript_getScript(unit, &status) == script;
}

bool EndsWithParticle(std::u16string_view japanese)
{
	constexpr std::u16string_view kParticles = u"はがをにでともへのてば";
	const bool isWithinWord = japanese.ends_with(u"のと") || japanese.ends_with(u"をと");
	return japanese.ends_with(u"から") || (kParticles.find(japanese.back()) != kParticles.npos && !isWithinWord);
}

// ICU takes the prefixes お and ご for the end of the phrase before them, as in あとでお|試し.
void GiveBackPrefixes(const std::u16string& units, std::vector<bool>& phrases)
{
	for (size_t unit = 1; unit < units.size(); ++unit) {
		const char16_t prefix = units[unit - 1];
		if (!phrases[unit] || (prefix != u'お' && prefix != u'ご'))
			continue;
		const std::u16string_view before = std::u16string_view(units).substr(0, unit - 1);
		const bool followsPhrase =
			phrases[unit - 1] || (!before.empty() && (EndsWithParticle(before) || IsIn(USCRIPT_HAN, before.back())));
		phrases[unit - 1] = followsPhrase;
		phrases[unit] = !followsPhrase && prefix == u'ご';
	}
}

std::vector<bool> LineStartsByUnicode(const std::u16string& units)
{
	UErrorCode status = U_ZERO_ERROR;
	static const Breaker breaker(icu::BreakIterator::createLineInstance("", status));
	return BeginningsIn(units, *breaker);
}

std::vector<bool> JapanesePhrases(const std::u16string& units)
{
	UErrorCode status = U_ZERO_ERROR;
	static const Breaker breaker(icu::BreakIterator::createLineInstance("ja@lw=phrase", status));
	std::vector<bool> phrases = BeginningsIn(units, *breaker);
	GiveBackPrefixes(units, phrases);
	return phrases;
}

std::vector<bool> ChineseWords(const std::u16string& units)
{
	UErrorCode status = U_ZERO_ERROR;
	static const Breaker breaker(icu::BreakIterator::createWordInstance("zh", status));
	return BeginningsIn(units, *breaker);
}

// "5ダメージ", "12마리", "3 damage".
bool SplitsAmount(const std::u16string& units, size_t unit)
{
	const size_t before = unit > 1 && units[unit - 1] == u' ' ? unit - 2 : unit - 1;
	return u_isdigit(units[before]) && u_isalpha(units[unit]);
}

// Korean may break between any two syllables, but reads better when its words stay whole.
bool SplitsKoreanWord(const std::u16string& units, size_t unit)
{
	const char16_t before = units[unit - 1], after = units[unit];
	return u_isalnum(before) && u_isalnum(after) && (IsIn(USCRIPT_HANGUL, before) || IsIn(USCRIPT_HANGUL, after));
}

// Phrases begin within compounds, as in 登場|時, and after the prefix in 敵|ヒーロー.
bool SplitsJapaneseCompound(const std::u16string& units, const std::vector<bool>& phrases, size_t unit)
{
	return IsIn(USCRIPT_HAN, units[unit - 1]) && (IsIn(USCRIPT_HAN, units[unit]) || phrases[unit - 1]);
}

// ICU also lets a phrase end with the stem of a verb, as in 受け|取って, though 少し is none.
bool SplitsJapaneseVerb(const std::u16string& units, size_t unit)
{
	constexpr std::u16string_view kStemEndings = u"きぎしちびみりえけげせねべめれ";
	return unit > 1 && IsIn(USCRIPT_HAN, units[unit]) && kStemEndings.find(units[unit - 1]) != kStemEndings.npos &&
		IsIn(USCRIPT_HAN, units[unit - 2]) && units[unit - 2] != u'少';
}

// A noun keeps the verb that it makes, a particle and a title: 終了|すると, 味方|として, 木|さま.
bool LeavesJapaneseNoun(const std::u16string& units, size_t unit)
{
	constexpr std::u16string_view kVerbs[] = {u"する", u"すれ", u"し", u"され", u"させ"};
	constexpr std::u16string_view kOthers[] = {u"で", u"と", u"さま", u"さん"};
	const auto isNext = [after = std::u16string_view(units).substr(unit)](auto word) { return after.starts_with(word); };
	const char16_t before = units[unit - 1];
	const bool endsNoun = IsIn(USCRIPT_HAN, before) || IsIn(USCRIPT_KATAKANA, before) || before == u'ー';
	return ((endsNoun || before == u'に') && std::ranges::any_of(kVerbs, isNext)) ||
		(endsNoun && std::ranges::any_of(kOthers, isNext));
}

// The dictionary also cuts words that are written without kanji, as in くだ|さい or ひょう|ころ. Between two such signs, a phrase
// surely ends only with a particle. A particle also stays with a quoted name.
bool SplitsHiraganaWord(const std::u16string& units, size_t unit)
{
	const char16_t before = units[unit - 1], after = units[unit];
	if (!IsIn(USCRIPT_HIRAGANA, after))
		return after == u'ー';
	return before == u'」' || before == u'』' ||
		(IsIn(USCRIPT_HIRAGANA, before) && !EndsWithParticle(std::u16string_view(units).substr(0, unit)));
}

// The dictionary takes a word that it does not know for single characters, as in 獲得|噗|靈|素, or cuts it wrongly, as in
// 每回|合. A particle stays with what is before it.
bool SplitsUnknownChineseWord(const std::u16string& units, const std::vector<bool>& words, size_t unit)
{
	constexpr char16_t kParticle = u'的';
	const auto isSingle = [&](size_t place) {
		return place < units.size() && words[place] && (place + 1 == units.size() || words[place + 1]) &&
			IsIn(USCRIPT_HAN, units[place]);
	};
	const bool beginsUnknownWord =
		!isSingle(unit - 1) && isSingle(unit + 1) && units[unit] != kParticle && units[unit + 1] != kParticle;
	return IsIn(USCRIPT_HAN, units[unit - 1]) && isSingle(unit) && !beginsUnknownWord;
}

} // namespace

std::vector<bool> LineStartsIn(const std::u16string& units, std::string_view language)
{
	const bool isJapanese = language.starts_with("ja"), isChinese = language.starts_with("zh");
	const std::vector<bool> allowed = isJapanese ? JapanesePhrases(units) : LineStartsByUnicode(units);
	const std::vector<bool> words = isChinese ? ChineseWords(units) : allowed;
	std::vector<bool> starts = allowed;
	for (size_t unit = 1; unit < units.size(); ++unit) {
		starts[unit] = allowed[unit] && words[unit] && !SplitsAmount(units, unit) && !SplitsKoreanWord(units, unit) &&
			!(isJapanese &&
				(SplitsJapaneseCompound(units, words, unit) || SplitsJapaneseVerb(units, unit) ||
					LeavesJapaneseNoun(units, unit) || SplitsHiraganaWord(units, unit))) &&
			!(isChinese && SplitsUnknownChineseWord(units, words, unit));
	}
	return starts;
}
