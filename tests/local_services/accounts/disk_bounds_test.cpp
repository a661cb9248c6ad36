/*
 * Checks the bounds that a server open to strangers puts on its disk: growth in a day, total size
 * and accounts that nobody uses. Each test starts its own services with the shipped economy files
 * and one replaced rule, then works through raw requests and compares the error codes. Small
 * limits of one megabyte keep the number of saves low.
 */
#include "data/game_data.h"
#include "local_services/bank/bank.h"
#include "local_services/call.h"
#include "local_services/economy/content.h"
#include "support/local_services/local_services_test.h"

using namespace Local;

namespace {

Options ForStrangers(const std::string& rules)
{
	Options options = TestServices::QuickOptions();
	options.servesStrangers = true;
	EconomyContent::Files files = EconomyContent::ShippedFiles();
	// The rules are spliced in as the members of a JSON object, so an empty string gives an object
	// without any rule.
	files["strangers.json"] = "{\"Strangers\": {" + rules + "}}";
	options.economy = std::make_shared<EconomyContent>(files, GameData::Shipped());
	return options;
}

std::string Save(TestServices& services, const TestAccount& account, const std::string& name, size_t size)
{
	return services.Ask(account, "storage/save/buffer", {{"filename", name}, {"data", std::string(size, 'x')}}).error;
}

} // namespace

TEST(SavesOfStrangers, GrowOnlySoMuchADay)
{
	TestServices services(ForStrangers(R"("savedMegabytesADay": 1)"));
	constexpr size_t kLarge = 125'000;
	const TestAccount accounts[] = {services.SignUp("Ada"), services.SignUp("Bo"), services.SignUp("Cy")};
	// Eight saves of 125,000 bytes make 1,000,000, so two accounts together use up the day's
	// megabyte and a third cannot save even 100 bytes.
	for (const char* name : {"a", "b", "c", "d"}) {
		EXPECT_EQ(Save(services, accounts[0], name, kLarge), "");
		EXPECT_EQ(Save(services, accounts[1], name, kLarge), "");
	}
	EXPECT_EQ(Save(services, accounts[2], "a", 100), kTooManyRequests);
	// Replacing a file by one of the same size adds nothing, so it passes although the day's
	// growth is spent.
	EXPECT_EQ(Save(services, accounts[0], "a", kLarge), "");
	TestServices::PassTime(24h);
	EXPECT_EQ(Save(services, accounts[2], "a", 100), "");
}

TEST(AFullServer, TakesNobodyNewAndLetsTheOthersPlay)
{
	TestServices services(ForStrangers(R"("mostMegabytes": 1)"));
	const TestAccount ada = services.SignUp("Ada"), bo = services.SignUp("Bo");
	const LogCapture log;
	int saved = 0;
	for (const char* name : {"a", "b", "c", "d"}) {
		saved += Save(services, ada, name, 125'000).empty();
		saved += Save(services, bo, name, 125'000).empty();
	}
	// All eight saves would fill the megabyte with file data alone, so some must fail. The exact
	// number is left open.
	EXPECT_GT(saved, 2);
	EXPECT_LT(saved, 8);
	const Json newcomer = {{"email", "cy@example.org"}, {"password", "p"}};
	EXPECT_EQ(services.Ask({}, "user/create/plove", newcomer).error, kTooManyRequests);
	EXPECT_EQ(Save(services, ada, "a", 100), "");
	// Several requests are refused here, but the log tells of the full server only once.
	EXPECT_EQ(log.Count("no new accounts"), 1);
}

TEST(UnusedAccounts, GoAfterAMonthUnlessSomebodyHasPlayedOrBeenThere)
{
	TestServices services(ForStrangers(""));
	const TestAccount unused = services.SignUp("Unused"), player = services.SignUp("Player"),
					  visitor = services.SignUp("Visitor");
	// One counted game is enough to mark this account as used.
	services.Services().Get<Bank>().WalletsOf(player.id).Set(WalletKeys::kStats, "PlayGame", 1);
	const auto isThere = [&](const TestAccount& account) { return services.Ask(account, "user/current").error.empty(); };

	// Each day ends with an hour in one-minute steps, so that the services get to run their
	// regular work and not just see the clock jump.
	const auto serveDays = [](int days) {
		for (; days > 0; --days) {
			TestServices::PassTime(23h);
			StepFor(1h, 1min);
		}
	};

	// The clock was set wrongly for an hour.
	TestServices::PassTime(std::chrono::days(40));
	// Seen from here every account is 40 days old, yet two hours of running must not remove one.
	StepFor(2h, 1min);
	TestServices::PassTime(-std::chrono::days(40));
	serveDays(29);
	services.Get(visitor, "user/online/singleSession", {{"duration", 60'000}, {"makeCurrent", true}});
	EXPECT_TRUE(isThere(unused));
	// This makes 31 days for the unused account but only two since the visitor's claim. Asking for
	// the current user on day 29 did not count as a visit, or the unused account would stay as
	// well.
	serveDays(2);
	EXPECT_FALSE(isThere(unused));
	EXPECT_TRUE(isThere(player));
	EXPECT_TRUE(isThere(visitor));
}
