/*
 * Checks how content browser records are read, written and judged: scores packed into bits, votes
 * stored as short strings, accolades taken from loose key and value pairs, replay addresses and
 * server settings. Input that cannot be read becomes a default, a null or nothing at all,
 * depending on the type, while some out-of-range numbers throw. The replay test also sets the
 * global configuration, so its steps depend on their order.
 */
#include "orvel/config.h"
#include "orvel/content_browser/accolades.h"
#include "orvel/content_browser/deployment.h"
#include "orvel/content_browser/server_settings.h"
#include "orvel/utils/date_time_extensions.h"
#include "support/services/fake_services.h"
#include "vessa/errors/errors.h"

#include <gmock/gmock.h>

using namespace Orvel;
using namespace Orvel::AccoladeExtensions;
using namespace Orvel::DateTimeExtensions;

namespace {

template <class T>
T Read(std::string_view json)
{
	return Vessa::JsonValue::Parse(json).As<T>();
}

TEST(AvailabilityScore, PacksEachCheckIntoItsOwnBits)
{
	using enum AvailabilityScoreComponent;
	// Replay takes bits 0 and 1, text 2 and 3, image 4 and 5, and admin starts at bit 6. So text 2
	// is 2 << 2 = 8, image 1 adds 16 to make 24, and text 0 clears its bits to leave 16. An admin
	// value of 5 is stored as a plain 64.
	const std::tuple<int32_t, AvailabilityScoreComponent, int32_t, int32_t> cases[] = {{0, TextValidationStatus, 2, 8},
		{8, ImageValidationStatus, 1, 24}, {24, TextValidationStatus, 0, 16}, {0, AdminPassed, 5, 64},
		{128, ReplayValidationStatus, 2, 130}, {130, ReplayValidationStatus, 1, 1}, {127, AdminPassed, 0, 63}};
	for (const auto& [before, component, value, after] : cases) {
		AvailabilityScore score(before);
		score.SetScore(component, value);
		EXPECT_EQ(int32_t(score), after) << before;
	}
	// All three checks stand at 2, passed: 2 + 8 + 32 = 42.
	EXPECT_EQ(AvailabilityScore::GetMinimumRawScoreWithAutomatedCurationPass(), 42);
	EXPECT_EQ(AvailabilityScore::GetMinimumRawScoreWithAdminPass(), 64);

	AvailabilityScore score({{ReplayValidationStatus, 1}, {ImageValidationStatus, 2}, {AdminPassed, 1}});
	EXPECT_EQ(score.GetReplayValidationStatus(), ValidationStatus::Failed);
	EXPECT_EQ(score.GetTextValidationStatus(), ValidationStatus::Pending);
	EXPECT_EQ(score.GetImageValidationStatus(), ValidationStatus::Passed);
	EXPECT_EQ(score.GetAdminPassStatus(), AdminPassStatus::Passed);

	EXPECT_EQ(MessageOf<std::invalid_argument>([&] { score.GetScore(AvailabilityScoreComponent{3}); }),
		"Failed finding shift amount for component 3");
	EXPECT_EQ(MessageOf<std::invalid_argument>([&] { score.SetScore(AvailabilityScoreComponent{16}, 1); }),
		"kComponentMask doesn't containt AvailabilityScoreComponent.16");
	EXPECT_THROW(score.SetScore(AdminPassed, -1), std::out_of_range);
	EXPECT_THROW(AvailabilityScore(-1), std::out_of_range);
	// 1 + 32 + 64 = 97, so the rejected writes above left the score as it was.
	EXPECT_EQ(score.ToString(), "97");
}

TEST(AvailabilityScore, TravelsAsABareNumber)
{
	for (const char* json : {"0", "42", "2147483647"})
		EXPECT_EQ(ToJsonText(FromJsonText<AvailabilityScore>(json)), json);
	// A value that is not an integer reads as zero, but an integer outside 0 to 2147483647 is an
	// error.
	for (const char* json : {"null", "\"42\"", "4.5", "{}"})
		EXPECT_EQ(FromJsonText<AvailabilityScore>(json), AvailabilityScore::Zero) << json;
	for (const char* json : {"-1", "2147483648", "18446744073709551615"})
		EXPECT_THROW(FromJsonText<AvailabilityScore>(json), JsonError) << json;
}

TEST(CurationVote, ReadsBackWhatItWritesAndNothingElse)
{
	const CurationVote vote = {"u1", kUnixEpoch + 900s, true, RejectionReason::OffensiveLanguage | RejectionReason::TooDifficult};
	EXPECT_EQ(vote.ToString(), "A_R_u1_900_34");
	// The letter after the optional A_ tells a vote with reasons from one without. In V_A_900 the
	// A comes after the V and is therefore a user id.
	for (const char* text : {"A_R_u1_900_34", "R_u1_-5_-1", "A_V_u1_0", "V_A_900"})
		EXPECT_EQ(CurationVote::TryParse(text).value().ToString(), text);
	// Underscores separate the parts, so a user id holding one is refused. The last number is the
	// first second of year 10000, past the dates accepted.
	for (const char* text :
		{"", " ", "A_", "V_u1_x", "V_u1", "R_u1_900", "R_u1_900_x", "X_u1_900", "V__900", "V_u_1_900", "V_u1_253402300800"})
		EXPECT_FALSE(CurationVote::TryParse(text)) << text;
	// Five entries become three: user a already has a vote when R_a_2_1 comes, and the two
	// unreadable entries share one null.
	EXPECT_EQ(ToJsonText(Read<CurationVotes>(R"(["V_a_1","bad","R_a_2_1",7,"V_b_3"])")), R"(["V_a_1",null,"V_b_3"])");
}

TEST(PlayerContent, KeepsEveryMemberThroughJson)
{
	const Json fresh = ParseJson(ToJsonText(PlayerContentInfo()));
	EXPECT_TRUE(fresh.at("challengeName").is_null());
	EXPECT_EQ(fresh.at("stats").at("latestWin"), "id_");
	EXPECT_EQ(fresh.at("contentType"), 0);
	EXPECT_FALSE(fresh.contains("topContributors"));

	// The comparison below is by text, so the members must stand in the order they are written;
	// parsing first removes the line breaks.
	const Json full =
		ParseJson(R"({"id":"i","owner":"o","challengeName":"n","map":"m","gameVersionNumber":35,"gameVersion":"35.0",
		"latestVersionBeaten":34,"stats":{"plays":1,"playsUnique":2,"wins":3,"winsUnique":4,"losses":5,"lossesUnique":6,"upvotes":7,
		"restarts":8,"firstWin":"id_a","latestWin":"id_b"},"pageFile":true,"isUnlosable":true,"isUnwinable":true,"isDeleted":true,
		"properties":{"startRound":1,"endRound":9,"isExtreme":true},"contentType":2,"voyageDifficulty":3,"isArcadePlayer":true,
		"isNetflixPlayer":true,"availabilityScore":42,"curations":["V_a_1"],"validationCount":1,"rejectionCount":2,
		"rawAccolades":{"gold_qt":3},"topContributors":{"top1":"a_gold_3"},
		"reports":[{"ReportTime":"2024-05-01T12:30:00Z","ReportReason":4,"UserId":"r"}],"createdAt":1500})");
	const auto item = Read<PlayerContentCurationInfo>(full.dump());
	EXPECT_EQ(ToJsonText(item), full.dump());
	EXPECT_EQ(item.creationTime, kUnixEpoch + 1500ms);
	EXPECT_EQ(item.ReportsCount(), 1);
	EXPECT_TRUE(PlayerContentCurationInfo() < item);

	EXPECT_EQ(GetEsIndex(ContentType::Voyage), "voyages");
	EXPECT_THROW(GetEsIndex(ContentType{4}), Vessa::NotImplementedException);
}

TEST(DateTimeExtensions, CutTowardsZeroAndFindTheStartOfTheWeek)
{
	const DateTime sunday = DateTime::FromDate(std::chrono::year(2024) / 5 / 5);
	// Weeks start on Monday by default, so Sunday 5 May belongs to the week that began six days
	// before.
	EXPECT_EQ(GetStartOfWeek(sunday + 15h), sunday - 6 * 24h);
	EXPECT_EQ(GetStartOfWeek(sunday + 15h, std::chrono::Sunday), sunday);
	// Rounding down would give -1 here.
	EXPECT_EQ(ToUnixTimeSeconds(kUnixEpoch - 500ms), 0);
	EXPECT_EQ(ToUnixTimeDays(kUnixEpoch + 36h), 1.5);
}

TEST(Accolades, AreParsedNewestFirstAndSummedUp)
{
	// The suffixes qt and ts carry quantity and time. A zero quantity and the key without a name
	// are left out, and 4294967303 keeps its low 32 bits, 7. Gold leads by time; the others have
	// none and stay in document order.
	const auto item = Read<PlayerContentInfo>(
		R"({"rawAccolades":{"bronze_qt":2,"gold_qt":3,"gold_ts":500,"silver_qt":0,"_qt":4,"amber_qt":4294967303}})");
	const auto accolades = GetAccolades(item);
	EXPECT_EQ(accolades, (Accolades{{"gold", 3, 500}, {"bronze", 2, 0}, {"amber", 7, 0}}));
	EXPECT_EQ(Sum(accolades), 12);
	EXPECT_EQ(GetQuantity(accolades, "bronze"), 2);
	EXPECT_EQ(GetQuantity(accolades, "Gold"), 0);
	EXPECT_EQ(MostRecentlyPurchased(accolades).value().Id, "gold");
	// Three share the top quantity 2, y and z share the latest time 20, and the earlier in the
	// list wins.
	EXPECT_EQ(GetMostPopular(Accolades{{"w", 1, 30}, {"x", 2, 10}, {"y", 2, 20}, {"z", 2, 20}}).value().Id, "y");

	EXPECT_FALSE(GetAccolades({}));
	EXPECT_FALSE(MostRecentlyPurchased(std::nullopt));
	EXPECT_EQ(MostRecentlyPurchased(Accolades()), Accolade());
	EXPECT_FALSE(GetMostPopular(Accolades{{"x", 0, 10}}));
	EXPECT_THROW(Sum(Accolades{{"x", INT32_MAX}, {"y", 1}}), std::overflow_error);
}

TEST(Accolades, TopContributorsComeInOrderOfPlace)
{
	const char* four = R"({"top4":"c_gold_1","top1":"a_gold_3","top2":"me_gold_9","top3":"b_silver_x"})";
	// The excluded id, me, and unreadable places are skipped without counting towards the limit:
	// with 2 allowed, a and c are found. A null place is passed over, but an absent one ends the
	// search, so without top2 the entry at top3 is not reached.
	const std::tuple<const char*, int32_t, const char*> cases[] = {{four, 2, "a gold 3;c gold 1;"}, {four, 1, "a gold 3;"},
		{four, 0, ""}, {"null", 5, ""},
		{R"({"top1":"a_b_gold_3","top2":null,"top3":"_gold_1","top4":"d_tin_ +2"})", 5, "d tin 2;"},
		{R"({"top1":"a_gold_3","top3":"c_gold_1"})", 5, "a gold 3;"}};
	for (const auto& [places, most, expected] : cases) {
		const auto item = Read<PlayerContentInfo>(std::string(R"({"topContributors":)") + places + "}");
		std::string found;
		for (const TopContributor& one : GetTopContributors(item, most, "me"))
			found += one.UserId + ' ' + one.AccoladeId + ' ' + std::to_string(one.Quantity) + ';';
		EXPECT_EQ(found, expected) << places;
	}
}

TEST(ReplayUrl, NamesTheEnvironmentsHostAndKeepsIdsInTheirSegments)
{
	EXPECT_EQ(ReplayUrl::Get(7, Vessa::Environments::STAGING, "", "a/b?c"), "https://replays.staging.zuv.invalid/7//a%2Fb%3Fc");
	// The short form depends on Config, so this failure must be tried before Initialize.
	EXPECT_THROW(ReplayUrl::Get("u", "r"), Vessa::InvalidOperationException);
	Config::Initialize({.AppId = 21, .Environment = Vessa::Environments::PRODUCTION});
	EXPECT_EQ(ReplayUrl::Get("u-1", "r_2"), "https://replays.zuv.invalid/21/u-1/r_2");
	// Percent encoding leaves dots alone, so .. would step out of its path segment and is refused.
	EXPECT_THROW(ReplayUrl::Get("..", "r"), std::invalid_argument);
}

TEST(ContentBrowserSettings, FillInWhatTheDocumentLeavesOut)
{
	const auto settings = Read<ContentBrowserServerSettings>(
		R"({"ContentTypeSettings":{"Map":{"IsEnabled":true}},"TitleSettings":{"MaxLength":10},"CurationSettings":{"Reports":null}})");
	ASSERT_EQ(settings.ContentTypeSettings.size(), 4u);
	// Map is in the document but gives no timeout, which reads as 0h; the three kinds filled in
	// are disabled with 24h.
	for (const auto& [kind, entry] : settings.ContentTypeSettings) {
		EXPECT_EQ(entry.IsEnabled, kind == ContentType::Map);
		EXPECT_EQ(entry.CreationTimeout, kind == ContentType::Map ? 0h : 24h);
	}
	EXPECT_EQ(settings.TitleSettings.MaxLength, 10);
	EXPECT_EQ(settings.TitleSettings.AllowedSymbols.size(), 12u);
	EXPECT_EQ(settings.CurationSettings.Reports.HighCountThreshold, 10);
	EXPECT_FALSE(settings.AnalysisSettings.EsUpdateFailureDelays);

	const Json written = ParseJson(ToJsonText(settings));
	EXPECT_EQ(written.at("ContentTypeSettings").at("Game").at("CreationTimeout"), "1.00:00:00");
	EXPECT_EQ(written.at("CurationSettings").at("SearchType"), 1);
	// The limit is one character, not one byte: é takes two bytes in UTF-8.
	EXPECT_EQ(Read<TitleSettings>(R"({"AllowedSymbols":["é"]})").AllowedSymbols, Vessa::Texts{"é"});
	EXPECT_THROW(Read<TitleSettings>(R"({"AllowedSymbols":["ab"]})"), JsonError);
}

TEST(ContentBrowserSettings, AnalysisTimesAreBroughtIntoRange)
{
	// A wait of 2 s is raised to 5 s, a negative one is replaced by 20 s, and 6 s is kept.
	const std::pair<std::string, TimeSpan> waits[] = {{"00:00:02", 5s}, {"-00:00:01", 20s}, {"00:00:06", 6s}};
	for (const auto& [given, expected] : waits) {
		const auto analysis = Read<ContentAnalysisSettings>(
			R"({"DelayBetweenChecks":"-00:00:01","EsUpdateFailureDelays":[],"MaxDownloadWaitTime":")" + given + "\"}");
		EXPECT_EQ(analysis.MaxDownloadWaitTime, expected);
		EXPECT_EQ(analysis.DelayBetweenChecks, 1min);
		EXPECT_EQ(analysis.EsUpdateFailureDelays.value().size(), 9u);
	}
}

} // namespace
