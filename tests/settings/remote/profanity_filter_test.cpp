/*
 * Checks the name filter twice over: as an object built from a word list, and through the static
 * check that first loads a list. The static path prefers the served list and turns to the packaged
 * one when that cannot be used. Two long tables hold the packaged list to both of its duties, to
 * refuse slurs in many languages and to let harmless names through.
 */
#include "data/game_data.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "settings/remote/profanity_filter.h"
#include "settings/served_documents.h"

namespace {

class Profanity : public ServedDocumentsTest {
protected:
	static constexpr const char* kPath = "/appdocs/4/appdocs/qm-profanity-list-regex.json";

	static bool Contains(const char* text) { return Finish(ProfanityFilter::Contains(text)); }
};

TEST_F(Profanity, OnlyWholeAllowedWordsExcuseAMatch)
{
	// A match is excused only if whole allowed words cover it. "badges" and "abadge" merely
	// contain one, and in "badge bad" the second word has no excuse. Case does not matter, and
	// accented letters around a word must not shift where it begins or ends.
	const ProfanityFilter filter(R"({"blacklist": [".*bad.*", " x"], "whitelist": ["badge", "x?"]})");
	for (const char* text : {"", "good", "nice badge", "ééé BADGE ü", "badge badge"})
		EXPECT_FALSE(filter.Blocks(text)) << text;
	for (const char* text : {"BAD", "badge bad", "badges", "abadge", "badge x"})
		EXPECT_TRUE(filter.Blocks(text)) << text;
}

TEST_F(Profanity, ACheckDuringTheLoadWaitsForIt)
{
	documents[kPath] = R"({"blacklist": ["bad"], "whitelist": []})";
	ProfanityFilter::Init();
	// The load begun by Init is still under way; the check waits for it and sends no request of
	// its own.
	EXPECT_TRUE(Contains("bad"));
	// The packaged list refuses this word, so passing it shows that the served list is in use.
	EXPECT_FALSE(Contains("idiot"));
	EXPECT_EQ(services->calls.size(), 1);
}

TEST_F(Profanity, ThePackagedListStandsIn)
{
	// The pattern does not compile, which makes the whole served list unusable.
	documents[kPath] = R"({"blacklist": ["(unclosed"], "whitelist": []})";
	GameData::Shipped().Install();
	EXPECT_TRUE(Contains("Big Idiot"));
	EXPECT_FALSE(Contains("Scrappy Shell"));
}

TEST_F(Profanity, EveryLanguageHasItsSlursRefused)
{
	// Besides plain words, the names use separators between letters, digits in place of letters,
	// look-alikes from other alphabets, and enclosed, full-width or struck-through letters.
	const ProfanityFilter filter(ReadWholeFile(ContentPath("settings/word_list.json")));
	for (const char* name :
		{"xXFuckerXx", "f.u.c.k", "n i g g e r", "Sh1t 99", "n1gger", "big_cock", "Faggot", "Kike", "Hurensohn", "Neger",
			"Judensau", "Fils de pute", "Bougnoule", "Enculé", "Vaffanculo", "Frocio", "Hijo de puta", "Maricón", "Sudaca",
			"Caralho", "Viado", "ちんこ", "キチガイ", "씨발", "짱깨", "보지", "操你媽", "黑鬼", "Kurwa", "Czarnuch", "Pedał",
			"Fitta", "Svartskalle", "Fitte", "Pakkis", "Perker", "Fisse", "Нахуй", "Пидор", "Жид", "Hurens0hn", "Arsch1och",
			"C4zzo", "Put@ madre", "Пид0р", "시1발", "시 발", "k-u-r-w-a", "Ｆｕｃｋ", "草你媽", "撲街", "Hundesohn", "xyй",
			"fаggot", "shіt", "ѕhit", "пiдор", "NiqueTaMere", "filhodaputa", "VaiTomarNoCu", "fυck", "ΝIGGER", "χуй", "ɴɪɢɢᴇʀ",
			"🅕🅤🅒🅚", "n⒤gger", "n̶i̶g̶g̶e̶r̶", "с u n t", "Sh1т", "ΚΙΚΕ", "Ν4ΖΙ", "ϲυητ", "КІКЕ", "ԝһоrе", "hijodeputa", "conchetumare",
			"TuPutaMadre", "fickdich", "fick_dich", "fck", "nlgger", "KissMyAss", "傻B", "煞笔", "草泥马", "Идинахуй", "Jävel"})
		EXPECT_TRUE(filter.Blocks(name)) << name;
}

TEST_F(Profanity, HarmlessNamesWithTheSameLettersPass)
{
	// The counterweight to the table above: forbidden letters inside longer words or across a word
	// boundary, and real Greek and Cyrillic names made of letters that look Latin. A change to the
	// list has to satisfy both tables.
	const ProfanityFilter filter(ReadWholeFile(ContentPath("settings/word_list.json")));
	for (const char* name :
		{"Scunthorpe United", "Essex Lantern", "Cockatoo", "Peacock Parade", "Moby Dick", "Assassin", "Classic Bassoon",
			"Matsushita", "Shih Tzu", "Titanic", "Analog Storm", "Magna cum laude", "Raccoon", "Maine Coon", "Spice Merchant",
			"Nigeria", "Snigger", "Therapist", "Grapefruit", "Pussycat", "Button", "Leotard", "Scrap Collector", "Oxymoron",
			"Ignazio", "Siriporn", "Herz-Ass", "Hell und Dunkel", "Tischlampe", "Pique-nique", "Cul-de-sac", "En retard",
			"Soffitta", "Cálculo", "Disputa", "Reputación", "Snart är det slut", "Jag fick en katt", "Snu ræv", "Djævel",
			"Pedał gazu", "Blachuj", "Корабля", "Страхуй", "Мандарин", "Скипидар", "パチンコ", "エセックス", "エクソシスト",
			"시발점", "미니미", "돌보지 마", "體操你我他", "媽媽的味道", "ちびっこ", "いきちがい", "博多ハカタワン", "乳頭山",
			"건강간식", "또다시발견", "질병신고", "風土人情", "烏龜頭目", "男性交友", "Хохлов", "Сукин", "Bitche",
			"Spaghetti Puttanesca", "Golf Uckermark", "Marica", "Ana1", "Cancun7", "B 52 Pilot", "J R R", "1. FC Uckermark",
			"港口交響樂", "太陽具有", "橙色情人", "火雞巴士", "媽媽比較好", "発射精度", "販売女王", "背中出し", "源氏ねこ",
			"まめくらし", "Toма", "Καλημέρα", "αlpha Wolf", "Kıvanç", "Team 🅱", "Ρακί", "ΝΙΚΟΣ ΚΑΤΣΑΝΤΩΝΗΣ", "ΑΝΝΑ", "ΜΑΡΙΚΑ",
			"Раки", "Сосновка", "АННА", "Нина Каренина", "Сірко", "Hamnliggaren", "Jag fick dig", "煞筆記", "傻Boy"})
		EXPECT_FALSE(filter.Blocks(name)) << name;
}

TEST_F(Profanity, AnUnreadableListPassesNothingAsClean)
{
	// Points the packaged list at a file that is no word list, with none served either.
	const GameData data(R"({"AllData": {"kind": "AllData", "profanityFilter": "settings/services.json"}})");
	EXPECT_THROW(Contains("bad"), JsonError);
	// Asked twice, because the first failure must not be remembered as an empty list that lets
	// everything pass. Once a good list is served, the same check works.
	EXPECT_THROW(Contains("bad"), JsonError);

	documents[kPath] = R"({"blacklist": ["bad"], "whitelist": []})";
	EXPECT_TRUE(Contains("bad"));
}

TEST_F(Profanity, WithoutAnyListNothingIsBlocked)
{
	// This content names no list at all, which counts as nothing to block and not as an error.
	GameData::Essentials().Install();
	EXPECT_FALSE(Contains("idiot"));
}

} // namespace
