/*
 * Sends requests to the local services, most of them through handlers registered just for the
 * test, and checks what surrounds a handler: the transaction, the replay of repeated requests,
 * waiting and stopping. A signed-up account asks, and the database then shows whether a change was
 * kept or undone. Further tests open the database of stopped services to see that a refused start
 * leaves it as it was. The last two check the services inside the game's process and the user
 * folder that goes with each chosen server.
 */
#include "engine/core/paths.h"
#include "engine/system/folder_lock.h"
#include "engine/system/user_folders.h"
#include "local_services/claims.h"
#include "local_services/in_process.h"
#include "local_services/routes.h"
#include "support/local_services/local_services_test.h"
#include "vessa/api.h"
#include "vessa/chosen_server.h"

#include <gmock/gmock.h>

using namespace Local;

namespace {

class FrameTest : public LocalServicesTest {
protected:
	using LocalServicesTest::LocalServicesTest;

	// Both references are bound once, when the fixture is built. The test that restarts the
	// services asks Services() anew instead of using them.
	Database& database = Services().database;
	Routes& routes = *Services().routes;
	const TestAccount ada = SignUp("Ada");
};

class DurableFrameTest : public FrameTest {
protected:
	// Passes its own options in place of the base's default. Under these a change is not answered
	// at once, which the disk test relies on.
	DurableFrameTest() : FrameTest({.passwordCost = 4}) {}
};

} // namespace

TEST_F(FrameTest, HoweverAHandlerFailsItsChangesAreUndoneAndTheSessionIsNotBlamed)
{
	// Four ways to fail: a refusal, a missing argument, an error of the database, and a reply that
	// cannot be written as JSON because its text is not UTF-8.
	const std::pair<const char*, std::function<Json(const Call&)>> failures[] = {
		{"NO", [](const Call&) -> Json { throw Refusal("NO"); }},
		{kInvalidRequest, [](const Call& call) -> Json { return call.Text("missing"); }},
		{"ERR_API_IS_NOT_AVAILABLE", [&](const Call&) -> Json { return database.Run("DELETE FROM no_such_table"); }},
		{"ERR_API_IS_NOT_AVAILABLE", [](const Call&) -> Json { return "no UTF-8: \xff"; }},
	};
	const LogCapture log;
	for (const Service service : {Service::Account, Service::Game}) {
		for (const auto& [code, fail] : failures) {
			// Each added route makes the list longer, so its size gives every round a path of its
			// own.
			const std::string path = "test/" + std::to_string(routes.All().size());
			routes.Add(service, path, [&](const Call& call) {
				// Gives the failure something to undo. The same prize can be taken in all eight
				// rounds only because each earlier round was rolled back.
				EXPECT_TRUE(Claims::Take(database, call.account, "prize"));
				return fail(call);
			});
			const ServiceReply reply = Ask(ada, path);

			// A fault of the game services must not look like a refusal.
			const bool isFault = service == Service::Game && code == std::string_view("ERR_API_IS_NOT_AVAILABLE");
			// Account services report even a fault with status 200 and a code; only the game
			// services turn it into a 500.
			EXPECT_EQ(reply.status, isFault ? 500 : 200);
			EXPECT_EQ(reply.error, isFault ? "status 500" : code);
			EXPECT_FALSE(Claims::IsTaken(database, ada.id, "prize"));
		}
	}
	// Two of the four failures are faults, and each happens once per service: 2 * 2 = 4. Refusals
	// and invalid requests log no error.
	EXPECT_EQ(log.Messages(LogSeverity::Error).size(), 4u);
}

TEST_F(FrameTest, ARequestThatArrivesTwiceIsDoneOnceAlsoAfterARestart)
{
	for (const bool isGame : {false, true}) {
		const std::string path = isGame ? "test/game" : "test/account";
		// Lives outside the services and so survives their restart. A handler that ran again would
		// answer 2 instead of the remembered 1.
		int runs = 0;
		// Needed again after the restart, since routes added by a test are not there in the new
		// services.
		const auto addPath = [&] {
			Services().routes->Add(isGame ? Service::Game : Service::Account, path, [&](const Call& call) {
				Services().database.Run("UPDATE accounts SET avatar = avatar + 1 WHERE id = ?", {call.account});
				return Json{{"run", ++runs}};
			});
		};
		const auto send = [&](const WebRequest& request) {
			return ServiceReply::Open(isGame, Finish(Services().Handle(request))).data["run"];
		};

		addPath();
		const WebRequest request = ServiceReply::Seal(isGame, ada, path, "{}");
		EXPECT_EQ(send(request), 1);
		EXPECT_EQ(send(request), 1);
		RestartServices();
		addPath();
		EXPECT_EQ(send(request), 1);

		// The same words in another request, or from another session.
		EXPECT_EQ(send(ServiceReply::Seal(isGame, ada, path, "{}")), 2);
		EXPECT_EQ(send(ServiceReply::Seal(isGame, SignInAgain(ada), path, "{}")), 3);

		// A hundred more requests must not pile up: at most 32 replies are remembered, and after
		// an hour the next request leaves only its own.
		for (int other = 0; other < 100; ++other)
			send(ServiceReply::Seal(isGame, ada, path, "{}"));
		EXPECT_LE(Services().database.One<int>("SELECT count(*) FROM recent_replies"), 32);
		PassTime(1h);
		send(ServiceReply::Seal(isGame, ada, path, "{}"));
		EXPECT_EQ(Services().database.One<int>("SELECT count(*) FROM recent_replies"), 1);
	}
}

TEST_F(FrameTest, AnInnerTransactionIsUndoneAloneOrWithTheOuter)
{
	const auto takeInside = [&](const char* period, bool commits) {
		// Without Commit the destructor rolls back, and with it the claim just taken.
		Transaction inner(database);
		EXPECT_TRUE(Claims::Take(database, ada.id, "day", period));
		if (commits)
			inner.Commit();
	};
	{
		// Period 1 is committed on both levels and stays; period 2 is undone alone, without harm
		// to the outer transaction.
		Transaction outer(database);
		takeInside("1", true);
		takeInside("2", false);
		outer.Commit();
	}
	{
		// Never committed, so period 3 goes too, although its inner transaction was.
		const Transaction outer(database);
		takeInside("3", true);
	}
	EXPECT_THAT(database.All<std::string>("SELECT period FROM claims WHERE kind = 'day'"), testing::ElementsAre("1"));
	EXPECT_FALSE(Claims::Take(database, ada.id, "day", "1"));
}

TEST_F(FrameTest, AHeldRequestLearnsThatItsCallerHasGoneOrTheServicesStop)
{
	struct Holder {
		// Takes the call by value, so that the coroutine holds its own copy while it is suspended
		// from frame to frame.
		static Task<Json> Hold(Call call)
		{
			while (!call.IsAbandoned())
				co_await NextFrame();
			throw Refusal("ABANDONED");
		}
	};
	routes.AddWaiting(Service::Account, "test/hold", Holder::Hold);
	const CancellationSource caller;
	// Two callers wait on the same route, but only the first has a token; cancelling it must not
	// wake the other.
	const auto left = BeginAsking(ada, "test/hold", Json::object(), caller.Token()), stayed = BeginAsking(ada, "test/hold");

	caller.Cancel();
	StepFrames(2);
	EXPECT_EQ(left.Result().error, "ABANDONED");
	EXPECT_FALSE(stayed.IsDone());

	// Stopping counts as abandonment for whoever still waits, and requests that come later get a
	// 503.
	Services().Stop();
	EXPECT_EQ(Finish(stayed).error, "ABANDONED");
	EXPECT_EQ(Ask(ada, "user/current").status, 503);
}

TEST_F(DurableFrameTest, OnlyAChangeWaitsForTheDiskAndTheLogDoesNotGrowForEver)
{
	// A read is finished as soon as it is asked, while the update below is still pending until
	// frames have passed.
	EXPECT_TRUE(BeginAsking(ada, "user/current").IsDone());
	const auto change = BeginAsking(ada, "user/update", {{"avatar", 1}});
	EXPECT_FALSE(change.IsDone());
	EXPECT_EQ(Finish(change).error, "");

	// Each is about 200 pages.
	database.Declare("CREATE TABLE bulk (number INTEGER PRIMARY KEY, data TEXT)");
	routes.Add(Service::Account, "test/bulk", [&](const Call& call) {
		// The letter changes with the count (0 gives 'a', 27 gives 'b'), so each write differs
		// from the one before.
		database.Run("REPLACE INTO bulk VALUES (1, ?)", {std::string(800'000, 'a' + call.Integer("count", 0, 100) % 26)});
		return Json::object();
	});
	int restarts = 0;
	for (int count = 0; count < 100 && restarts == 0; ++count) {
		const int before = database.PagesInLog();
		Get(ada, "test/bulk", {{"count", count}});
		// A log shorter than before the request has started over. That ends the loop, and it must
		// happen within 100 writes.
		restarts += database.PagesInLog() < before;
	}
	EXPECT_EQ(restarts, 1);
}

TEST_F(FrameTest, ADatabaseOfALaterGameIsRefusedAndLeftAlone)
{
	Services().Stop();
	// A second connection to the same file, opened once the services have stopped, sets the
	// version and later reads what the refused start left.
	Database later(Services().database.path);
	later.SetVersion(1000);
	EXPECT_THAT([&] { LocalServices::Start(Services().options); },
		testing::ThrowsMessage<FolderOfLaterVersion>(testing::HasSubstr("belongs to a later game")));
	EXPECT_EQ(later.One<int>("PRAGMA user_version"), 1000);
}

TEST_F(FrameTest, ARefusedStartLeavesTheDatabaseToOlderGames)
{
	Services().Stop();
	Database older(Services().database.path);
	// Version 0 and a missing table make the file look like one that a start would have to bring
	// up to date.
	older.SetVersion(0);
	older.Run("DROP TABLE claims");

	const TemporaryFolder content;
	LayOverContent(content.path);
	// Content that cannot be read makes the start fail. Neither the version nor the table may have
	// changed by then.
	content.Write("services/documents/appdocs/4/appdocs/prettynames.json", "{}");
	EXPECT_THROW(LocalServices::Start(Services().options), JsonError);
	EXPECT_EQ(older.One<int>("PRAGMA user_version"), 0);
	EXPECT_FALSE(older.Any("SELECT 1 FROM sqlite_schema WHERE name = 'claims'"));
}

TEST(InProcessServices, AnswerTheGameAndKeepTheirStateInItsFolder)
{
	std::optional<InProcessServices> services(std::in_place);
	const auto api = TestServices::MakeApi();
	const std::string id = Finish(api->user_CreateVessa.Call("ada@example.org", "open sesame", "Ada")).vessaID;
	// Destroys the first services before it builds the second, so the account can only be known
	// from the folder. The api made earlier goes on working.
	services.emplace();
	EXPECT_EQ(Finish(api->user_LoginVessa.Call("ada@example.org", "open sesame")).user.vessaID, id);
	EXPECT_FALSE(Finish(Web::Send({.url = "http://127.0.0.1:1/appdocs/21/appdocs/skuBranch"})).HasReply());
}

TEST(ChosenServer, EachHasItsOwnUserFolder)
{
	const std::string root = getenv("ZUV_USER_DIR");
	std::set<std::string> folders = {UserFolders::Persistent()};
	for (const char* address : {"http://example.org:80/", "EXAMPLE.org:80", "https://example.org:80", "http://[::1]:81"}) {
		// Back to the root before each choice, so that no folder is derived from the one chosen
		// before.
		UserFolders::Redirect(root);
		Vessa::UseServer(address);
		folders.insert(UserFolders::Persistent());
	}
	// The starting folder and four addresses make five, but the first two addresses differ only in
	// scheme prefix, case and final slash and share one folder. Changing http to https does give
	// another.
	EXPECT_EQ(folders.size(), 4u);
	EXPECT_EQ(Vessa::GetUriForPriorityCdn(Vessa::Environments::PRODUCTION, "a/b"), "http://[::1]:81/a/b");
	for (const char* address : {"", "ftp://example.org", "http://../..", "http://example.org/path", "user:secret@example.org"})
		EXPECT_THROW(Vessa::UseServer(address), std::invalid_argument) << address;
}
