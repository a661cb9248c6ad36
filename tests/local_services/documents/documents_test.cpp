/*
 * Checks the documents that the game downloads: the settings, which change with the clock, and a
 * table of fixed paths. The good cases fetch through the client or by path. The bad ones lay a
 * broken file over the shipped content and expect the start to fail with a message that names it,
 * so that an operator learns of the mistake before any player does.
 */
#include "local_services/documents/documents.h"

#include "data/game_data.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "settings/application.h"
#include "settings/remote/profanity_filter.h"
#include "support/local_services/local_services_test.h"
#include "vessa/client/caching/sku_settings_helper.h"

#include <gmock/gmock.h>

using DocumentsTest = LocalServicesTest;
using testing::AllOf;
using testing::HasSubstr;

TEST_F(DocumentsTest, TheClientReadsTheSettingsAndDownloadsThemAgainOnlyWhenTheyHaveChanged)
{
	const auto helper = QMApplication::CreateSkuSettingsHelper();
	// With this option an unchanged document comes back as no value.
	const auto retrieve = [&] { return Finish(helper->RetrieveByBuild({"1.0"}, {.returnNullIfUnchanged = true})); };
	const Json first = Json::parse(retrieve().value());
	EXPECT_TRUE(first.contains("settings") && first.contains("events"));

	PassTime(1s);
	EXPECT_EQ(retrieve(), std::nullopt);
	// Sends the client's last request again, directly to the services, to see the bare answer:
	// status 304 and no body.
	const WebRequest again = wire->calls.back().request;
	const WebResponse unchanged = Services().Handle(again).Result();
	EXPECT_EQ(unchanged.status, 304);
	EXPECT_EQ(unchanged.body, "");

	PassTime(std::chrono::days(90));
	// The events depend on the date, so after 90 days there is a new document to download.
	EXPECT_NE(Json::parse(retrieve().value())["events"], first["events"]);
}

TEST_F(DocumentsTest, SettingsThatTheClientWouldCutApartStopTheStart)
{
	const auto wrapped = [](DateTime) { return R"({"settings":{},"events":{}})"; };
	// The text is valid JSON, so the complaint is about how it begins and not about its syntax.
	EXPECT_THAT([&] { Services().Get<Local::Documents>().ServeSettings(wrapped); },
		testing::ThrowsMessage<std::logic_error>(testing::HasSubstr("must not begin")));
}

TEST_F(DocumentsTest, TheTableHasWhatTheGameFetchesAndNothingBesideIt)
{
	// The last path carries a query, which must not keep the document from being found.
	for (const char* path : {"appdocs/21/appdocs/UpdateSettings", "appdocs/4/appdocs/prettynames.json",
			 "storage/static/appdocs/21/appdocs/bank_purchasable_items?fresh=1"})
		EXPECT_TRUE(Json::accept(Download(path).body)) << path;
	EXPECT_THAT(Download("appdocs/4/assets/assets/21.png").body, testing::StartsWith("\x89PNG"));

	// Neither steps up to a parent folder nor the path of another request may lead to a document.
	for (const char* path : {"", "appdocs", "appdocs/../../prices.json", "../settings.json", "user/current"})
		EXPECT_EQ(Download(path).status, 404) << path;
}

TEST_F(DocumentsTest, AFileThatNoGameCouldReadStopsTheStartOfAServer)
{
	GameData::Shipped().Install();
	const TemporaryFolder content;
	LayOverContent(content.path);
	// Each case has the file, its broken text and a piece of the expected message. The first text
	// lacks its closing brace, while the others are valid JSON with a wrong value, shape or
	// expression.
	const std::tuple<std::string, std::string, std::string> cases[] = {
		{"services/documents/appdocs/21/appdocs/UpdateSettings", R"({"Default":{})", "parse error"},
		{"services/documents/appdocs/21/appdocs/UpdateSettings", R"({"Default":{"RequiredVersion": 2}})",
			"Default.RequiredVersion"},
		{"settings/word_list.json", R"({"blacklist": "moth", "whitelist": []})", "wrong shape"},
		{"settings/word_list.json", R"({"blacklist": ["(moth"], "whitelist": []})", "'(moth' is no regular expression"},
	};
	for (const auto& [file, text, message] : cases) {
		const std::string written = content.Write(file, text);
		Local::Options server = QuickOptions();
		// The check is made for a server that is open to strangers.
		server.servesStrangers = true;
		EXPECT_THAT([&] { TestServices{server}; }, testing::ThrowsMessage<JsonError>(AllOf(HasSubstr(file), HasSubstr(message))));
		// Removes the broken file, so that the next case fails for its own fault alone.
		Files::Delete(written);
	}
}

TEST(Documents, AnOperatorsCommentIsLeftOut)
{
	const TemporaryFolder content;
	LayOverContent(content.path);
	content.Write("services/documents/appdocs/21/appdocs/UpdateSettings", "{} // Any version");
	// The space before the comment goes too, so the body is exactly the two braces.
	EXPECT_EQ(TestServices().Download("appdocs/21/appdocs/UpdateSettings").body, "{}");
}

TEST_F(DocumentsTest, NoNameThatIsHandedOutIsTooLongOrBlocked)
{
	const ProfanityFilter filter(Download("appdocs/4/appdocs/qm-profanity-list-regex.json").body);
	const Json words = Json::parse(Download("appdocs/4/appdocs/prettynames.json").body);
	// Names are made of one word from each list, so every pair is tried: two harmless words can
	// form a blocked one. The limit of 14 counts bytes.
	for (const std::string first : words["first"]) {
		for (const std::string second : words["second"])
			EXPECT_TRUE((first + second).size() <= 14 && !filter.Blocks(first + second)) << first << second;
	}
}
