#include "data/game_data.h"
#include "settings/remote/profanity_filter.h"
#include "settings/served_documents.h"

namespace {

class Profanity : public ServedDocumentsTest {
protected:
	static constexpr const char* kPath = "/appdocs/4/appdocs/qm-profanity-list-regex.json";

	static bool Contains(const char* text) { return Outcome(ProfanityFilter::Contains(text)); }
};

TEST_F(Profanity, OnlyWholeAllowedWordsExcuseAMatch)
{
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
	EXPECT_TRUE(Contains("bad"));
	EXPECT_FALSE(Contains("idiot"));
	EXPECT_EQ(services->calls.size(), 1);
}

TEST_F(Profanity, ThePackagedListStandsIn)
{
	documents[kPath] = R"({"blacklist": ["(unclosed"], "whitelist": []})";
	GameData::Shipped().Install();
	EXPECT_TRUE(Contains("Big Idiot"));
	EXPECT_FALSE(Contains("Scrappy Shell"));
}

TEST_F(Profanity, AnUnreadableListPassesNothingAsClean)
{
	const GameData data(R"({"AllData": {"kind": "AllData", "profanityFilter": "settings/services.json"}})");
	EXPECT_THROW(Contains("bad"), JsonError);
	EXPECT_THROW(Contains("bad"), JsonError);

	documents[kPath] = R"({"blacklist": ["bad"], "whitelist": []})";
	EXPECT_TRUE(Contains("bad"));
}

TEST_F(Profanity, WithoutAnyListNothingIsBlocked)
{
	GameData::Essentials().Install();
	EXPECT_FALSE(Contains("idiot"));
}

} // namespace
