/*
 * Covers both halves of the update check: how a document is judged for a given version, and how
 * RefreshUpdateSettings fetches it and tries again. VerdictFor takes the first half by itself
 * through DownloadAndParse. The other tests refresh and then read the shared result through
 * functions such as IsForceUpdateEnabled and UpdateUrl.
 */
#include "settings/application.h"
#include "settings/remote/update_settings.h"
#include "settings/served_documents.h"
#include "vessa/utils/texture_material.h"

using namespace UpdateSettingsManager;
using testing::ElementsAre;

namespace {

class UpdateCheck : public ServedDocumentsTest {
protected:
	static constexpr const char* kPath = "/appdocs/21/appdocs/UpdateSettings";

	std::string VerdictFor(const std::string& json, const char* version)
	{
		documents[kPath] = json;
		const UpdateSettings rules = Outcome(
			UpdateSettings::DownloadAndParse(21, Vessa::Environments::PRODUCTION, "Google", *DottedVersion::Parse(version)));
		return rules.IsForceUpdateEnabled() ? "must" : rules.IsSoftUpdateEnabled() ? "should" : "fine";
	}
};

TEST_F(UpdateCheck, TheNarrowestRuleDecides)
{
	// The closing brace is left off so that the longer rules can be built on this text; the loop
	// adds it.
	const std::string usual = R"({"default": {"RequiredVersion": "2.0", "SuggestedVersion": "2.1.0"})";
	// An override replaces the default as a whole: 1.9.3 is fine against 1.5, and the default's
	// suggestion of 2.1.0 no longer applies. The null under "Google" does not hide the entry under
	// "google".
	const std::string overridden =
		usual + R"(, "PlatformOverrides": {"Apple": {}, "Google": null, "google": {"RequiredVersion": "1.5"}})";
	// A special case needs the store, in whatever case, and the exact version. So 1.9 must update
	// but 1.9.0 need not, 1.2 is let off although it is below 1.5, and the case for 3.0, which
	// names no store, has no effect.
	const std::string special = overridden + R"(, "SpecialCases": [{"Version": "3.0", "ForceUpdate": true},
		{"StoreName": "GOOGLE", "Version": "1.9", "ForceUpdate": true}, {"StoreName": "Google", "Version": "1.2"},
		{"StoreName": "Google", "Version": "1.8", "SuggestUpdate": true}])";
	// A missing part ranks below a zero, so 2.1 is older than the suggested 2.1.0.
	const std::tuple<std::string, const char*, const char*> cases[] = {{usual, "1.9.3", "must"}, {usual, "2.1", "should"},
		{usual, "2.1.0", "fine"}, {overridden, "1.9.3", "fine"}, {overridden, "1.2", "must"}, {special, "1.9", "must"},
		{special, "1.9.0", "fine"}, {special, "1.2", "fine"}, {special, "1.8", "should"}, {special, "3.0", "fine"}};
	for (const auto& [rules, version, verdict] : cases)
		EXPECT_EQ(VerdictFor(rules + '}', version), verdict) << version << " under " << rules;

	const LogCapture log;
	EXPECT_EQ(VerdictFor("{}", "1.0"), "fine");
	EXPECT_GT(log.Count("Invalid UpdateSettings detected!"), 0);
}

TEST_F(UpdateCheck, ThisBuildPassesADocumentThatAsksForNothing)
{
	documents[kPath] = Vessa::TextureMaterial::change(R"({"Default": {}})");
	Outcome(RefreshUpdateSettings({}));
	EXPECT_FALSE(IsForceUpdateEnabled() || IsSoftUpdateEnabled());
	EXPECT_EQ(InfoUrl(), "");

	QMApplication::Current().WebSite = "https://www.zuv.invalid";
	Outcome(RefreshUpdateSettings({}));
	EXPECT_EQ(InfoUrl(), "https://www.zuv.invalid/zuv_update");
}

TEST_F(UpdateCheck, OnlyWebAddressesArePassedOn)
{
	documents[kPath] = R"({"Default": {"RequiredVersion": "999.0"}, "DefaultUrl": "https://any.invalid",
		"StoreUpdateUrls": {"google": "https://phone.invalid", "Steam": "run://anything"}, "InfoUrl": "file:///etc/passwd"})";
	using enum Common::Store;
	// A store without an entry gets DefaultUrl. Steam has one that is no web address, and that
	// gives an empty text, not the default.
	for (const auto& [store, url] : {std::pair(None, "https://any.invalid"), {Google, "https://phone.invalid"}, {Steam, ""}}) {
		QMApplication::Current().Store = store;
		Outcome(RefreshUpdateSettings({}));
		EXPECT_EQ(UpdateUrl(), url);
	}
	EXPECT_TRUE(IsForceUpdateEnabled());
	EXPECT_EQ(InfoUrl(), "");
}

TEST_F(UpdateCheck, ASlowOrBrokenServerIsShownAndTriedAgain)
{
	const LogCapture log;
	documents[kPath] = "null";
	HoldEveryAnswer();
	const Task<> check = RefreshUpdateSettings(ShowError());
	StepFor(11s);
	EXPECT_THAT(shown, ElementsAre("SkuDownloadFailed"));

	LetAnswersPass();
	StepFor(3s);
	documents[kPath] = R"({"Default": {"SuggestedVersion": "999.0"}})";
	Outcome(check);
	EXPECT_TRUE(IsSoftUpdateEnabled());
	// Two tries fail and are logged; the third gets the document that suggests 999.0.
	EXPECT_EQ(services->calls.size(), 3);
	EXPECT_EQ(log.Count("Can't retrieve update Settings! "), 2);
}

TEST_F(UpdateCheck, ARestartEndsTheAttempts)
{
	const LogCapture log;
	const CancellationSource restart;
	const Task<> pausing = RefreshUpdateSettings(ShowError(), restart.Token());
	StepFor(1s);
	const Task<> asking = RefreshUpdateSettings(ShowError(), restart.Token());
	restart.Cancel();
	StepFor(10s);

	EXPECT_THROW(pausing.Result(), TaskCancelled);
	EXPECT_THROW(asking.Result(), TaskCancelled);
	// One request for each task: the first had failed and was waiting to try again, the second was
	// still under way. The 10 seconds would show any further attempt, and the cancelled request
	// must not be shown as an error.
	EXPECT_EQ(services->calls.size(), 2);
	EXPECT_EQ(shown.size(), 1);
}

} // namespace
