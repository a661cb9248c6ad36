/*
 * Runs the content browser requests for signed-in players and checks the text sent, the replies
 * handed back and what is kept between calls. One fake server answers from a reply that tests
 * change as they go, and its recorded calls show whether an answer was fetched. Rights and
 * accolades are kept for each player, the accolades in a file, so the fixture waits for the file
 * worker as well as for the task.
 */
#include "engine/system/device.h"
#include "engine/system/files.h"
#include "engine/system/workers.h"
#include "orvel/config.h"
#include "orvel/content_browser/accolade_storage.h"
#include "orvel/content_browser/content_browser_web_requests.h"
#include "support/services/test_device.h"

using namespace Orvel;
using namespace Orvel::ContentBrowserWebRequests;
using AccoladeTransactionStorage::Transactions;

namespace {

constexpr ContentType kMap = ContentType::Map;

class ContentBrowserRequests : public testing::Test {
protected:
	ContentBrowserRequests()
	{
		Outcome(device.SignIn());
		Outcome(otherDevice.SignIn("x@y.z"));
		Config::Initialize({.AppId = 21, .SkuId = 2103, .GetVessaSession = [] { return "tok"; }});
		// The tests count and index calls from zero, so any made while signing in must go.
		services->calls.clear();
		// The reply is read anew at each call, so a test can change it between requests.
		services->intercept = [this](auto&) { return WebResponse{.status = 200, .body = reply}; };
	}

	// Simulated time must not run away from the file worker.
	template <class T>
	static T Outcome(Task<T> task)
	{
		StepUntil([&] {
			FileWorker().WaitUntilIdle();
			return task.IsDone();
		});
		return task.Result();
	}

	const std::string& LastBody() const { return services->calls.back().request.body; }

	// Members are built in declaration order, so the players are loaded from devices that exist,
	// and before the constructor body signs them in.
	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	TestDevice device;
	TestDevice otherDevice;
	const Player& player = device.Load();
	const Player& other = otherDevice.Load();
	std::string reply = "{}";
};

TEST_F(ContentBrowserRequests, EachPostsItsPathHeadersAndBody)
{
	const auto reasons = RejectionReason::OffensiveGraphics | RejectionReason::OffensiveAreas;
	const std::string about = R"({"ContentId":"c","ContentType":2,"ContentOwnerId":"o",)";
	// Validate sends reason 0 and its cool flag, while Reject sends the combined reasons, 5, and a
	// null flag. The search text is trimmed, and the accolade request starts at -1 when no
	// transaction is stored.
	const std::tuple<Task<>, const char*, std::string> cases[] = {
		{CB_SubmitNewContent(player, kMap, PlayerContentInfo(), "", std::nullopt), "/content/submit",
			R"({"PlayerContentInfo":)" + ToJsonText(PlayerContentInfo()) +
				R"(,"EncodedContentData":"","ContentType":2,"ReplayId":null})"},
		{CB_ReportContent(player, kMap, "c", "o", RejectionReason::TooEasy), "/contentBrowser/report",
			about + R"("ReportReason":16})"},
		{CB_Validate(player, kMap, "c", "o", false), "/contentBrowser/curation/update",
			about + R"("IsValidVote":true,"RejectionReason":0,"IsCool":false})"},
		{CB_Reject(player, kMap, "c", "o", reasons), "/contentBrowser/curation/update",
			about + R"("IsValidVote":false,"RejectionReason":5,"IsCool":null})"},
		{CB_GetCurationList(player, kMap, 10, 20, std::nullopt), "/contentBrowser/curation/getList",
			R"({"ContentType":2,"Limit":10,"Offset":20,"IgnorableIds":null})"},
		{CB_CurationSearch(player, kMap, 10, 20, std::set<std::string>{"a", "b"}, " x y "), "/contentBrowser/curation/search",
			R"({"ContentType":2,"Limit":10,"Offset":20,"IgnorableIds":["a","b"],"SearchValue":"x y"})"},
		{CB_GetInfo(player), "/contentBrowser/getInfo", "{}"},
		{CB_GetReceivedAccolades(player), "/contentBrowser/accolades/get", R"({"MinTransactionId":-1})"},
	};
	size_t index = 0;
	for (const auto& [call, path, body] : cases) {
		Outcome(call);
		const FakeServices::Call& sent = services->calls.at(index++);
		const HttpHeaders& headers = sent.request.headers;
		EXPECT_EQ(sent.path, path);
		EXPECT_EQ(sent.request.body, body);
		EXPECT_EQ(headers.Get("Player-Id"), "a@b.c");
		EXPECT_EQ(headers.Get("Session"), "tok");
		EXPECT_EQ(headers.Get("SkuId"), "2103");
		// The nonce is taken from the request itself, as the expected signature has to be worked
		// out with the one sent.
		EXPECT_EQ(headers.Get("Signature"), WebRequests::Sign(21, AppFacts::VersionText(), headers.Get("Nonce").value(), body));
	}
}

TEST_F(ContentBrowserRequests, NothingIsSentWithoutAnAccountOrWithBlanks)
{
	TestDevice guestDevice;
	const Player& guest = guestDevice.Load();
	// No content is given either, yet the error is the account's, so that check comes first. These
	// two throw at the call, whereas the four below return a task that fails.
	EXPECT_THROW(CB_SubmitNewContent(guest, kMap, std::nullopt, "", ""), Vessa::InvalidOperationException);
	EXPECT_THROW(CB_Validate(guest, kMap, "c", "o", true), Vessa::InvalidOperationException);
	const Task<> failing[] = {CB_GetCurationList(guest, kMap, 1, 0, {}), CB_CurationSearch(guest, kMap, 1, 0, {}, ""),
		CB_GetInfo(guest), CB_GetReceivedAccolades(guest)};
	for (const Task<>& call : failing)
		EXPECT_THROW(Outcome(call), Vessa::InvalidOperationException);

	EXPECT_THROW(CB_SubmitNewContent(player, kMap, PlayerContentInfo(), std::nullopt, ""), std::invalid_argument);
	EXPECT_THROW(CB_SubmitNewContent(player, kMap, std::nullopt, "data", ""), std::invalid_argument);
	EXPECT_THROW(CB_Reject(player, kMap, "", "o", {}), std::invalid_argument);
	EXPECT_EQ(MessageOf<std::invalid_argument>([&] { CB_ReportContent(player, kMap, "c", " \t", {}); }), "Invalid submission!");
	// A blank search text gives a successful reply without a request, which the empty call list
	// confirms.
	EXPECT_TRUE(Outcome(CB_CurationSearch(player, kMap, 1, 0, {}, "  ")).value().Success());
	EXPECT_TRUE(services->calls.empty());
}

TEST_F(ContentBrowserRequests, RepliesReachTheCaller)
{
	// A submission succeeds by having a ContentId that is not blank, even beside an error.
	const std::pair<const char*, bool> submissions[] = {
		{R"({"ContentId":"c","Error":"X"})", true}, {R"({"ContentId":" "})", false}, {"{}", false}};
	for (const auto& [given, succeeds] : submissions) {
		reply = given;
		EXPECT_EQ(Outcome(CB_SubmitNewContent(player, kMap, PlayerContentInfo(), "d", "r")).Success(), succeeds) << given;
	}

	reply = R"({"Error":"NO","PlayerContentCurationInfo":null})";
	EXPECT_EQ(Outcome(CB_ReportContent(player, kMap, "c", "o", {})).Error, "NO");
	EXPECT_EQ(Outcome(CB_Validate(player, kMap, "c", "o", true)).Error, "NO");
	EXPECT_EQ(Outcome(CB_GetCurationList(player, kMap, 1, 0, {})).Error, "NO");

	reply = R"({"PlayerContentCurationInfo":[{"id":"a"},{"id":"b","contentType":3}],"TotalResults":9})";
	for (const auto& list :
		{Outcome(CB_GetCurationList(player, kMap, 2, 0, {})), Outcome(CB_CurationSearch(player, kMap, 2, 0, {}, "x")).value()}) {
		EXPECT_EQ(list.TotalResults, 9);
		EXPECT_EQ(list.PlayerContentCurationInfo.at(1).id, "b");
		// One item has no type and the other says 3, but both come back as the requested type.
		EXPECT_EQ(std::ranges::count(list.PlayerContentCurationInfo, kMap, &PlayerContentInfo::contentType), 2);
	}
}

TEST_F(ContentBrowserRequests, ACancelledSearchHasNoReplyAndACancelledFetchFails)
{
	services->hold = [](auto&) { return true; };
	const CancellationSource cancellation;
	const auto search = CB_CurationSearch(player, kMap, 1, 0, {}, "x", cancellation.Token());
	const auto fetch = CB_GetReceivedAccolades(player, {}, cancellation.Token());
	// This call has no token of its own but joins the fetch already under way, so cancelling that
	// one ends it too.
	const auto joined = CB_GetReceivedAccolades(player);
	cancellation.Cancel();
	EXPECT_FALSE(Outcome(search));
	EXPECT_THROW(Outcome(fetch), TaskCancelled);
	EXPECT_THROW(Outcome(joined), TaskCancelled);

	services->hold = nullptr;
	// A cancelled fetch must not remain as the one that later calls join.
	EXPECT_TRUE(Outcome(CB_GetReceivedAccolades(player)).Success());
}

TEST_F(ContentBrowserRequests, RightsAreKeptForTheirOwnPlayerOnly)
{
	reply = R"({"IsCurator":true,"IsAdmin":true})";
	EXPECT_TRUE(Outcome(CB_GetInfo(player)).IsCurator);
	reply = R"({"Error":"NO"})";
	const auto refused = Outcome(CB_GetInfo(other));
	EXPECT_TRUE(refused.Error == "NO" && !refused.IsCurator && !refused.IsAdmin);
	// The reply still says NO, so this right comes from what was kept for the first player; the
	// other player's refusal did not replace it.
	EXPECT_TRUE(Outcome(CB_GetInfo(player)).IsAdmin);
	EXPECT_EQ(services->calls.size(), 2u);
}

TEST_F(ContentBrowserRequests, AccoladesAreFetchedOnceInACacheLifeForEachPlayer)
{
	const std::string five = R"([{"Id":5,"FromUserId":"f","ToUserId":"t","ContentType":1,"ContentId":"c","AccoladeId":"gold",)"
							 R"("Quantity":2,"CreationTime":"2024-05-01T12:30:00Z"}])";
	reply = R"({"AccoladeTransactions":)" + five + "}";
	// Three calls make two requests: the second shares the first player's, while the other player
	// needs a separate one.
	for (const auto& call : {CB_GetReceivedAccolades(player), CB_GetReceivedAccolades(player), CB_GetReceivedAccolades(other)})
		EXPECT_EQ(ToJsonText(Outcome(call).AccoladeTransactions), five);
	ASSERT_EQ(services->calls.size(), 2u);
	EXPECT_EQ(LastBody(), R"({"MinTransactionId":-1})");

	StepFor(30s, 1s);
	const DateTime asked = Clock::UtcNow();
	// After 30 s the stored list still serves, though no sooner than 100 ms after asking.
	// Comparing with a bare id works because the other fields do not take part in equality.
	EXPECT_EQ(Outcome(CB_GetReceivedAccolades(player)).AccoladeTransactions, Transactions{{5}});
	EXPECT_GE(Clock::UtcNow() - asked, 100ms);
	EXPECT_EQ(services->calls.size(), 2u);

	reply = R"({"Error":"NO","AccoladeTransactions":[{"Id":9}]})";
	// A life of 10 s has run out by now, so the server is asked. Its refusal is passed on with the
	// stored list, and transaction 9 is not taken in.
	const auto refused = Outcome(CB_GetReceivedAccolades(player, 10s));
	EXPECT_EQ(refused.Error, "NO");
	EXPECT_EQ(refused.AccoladeTransactions, Transactions{{5}});

	StepFor(30s, 1s);
	reply = R"({"AccoladeTransactions":[{"Id":6}]})";
	// Now the default life has passed too. The request asks from the newest stored id, 5, and the
	// new transaction is put before it.
	EXPECT_EQ(Outcome(CB_GetReceivedAccolades(player)).AccoladeTransactions, (Transactions{{6}, {5}}));
	EXPECT_EQ(LastBody(), R"({"MinTransactionId":5})");

	// A file that cannot be read counts as holding nothing, so the next fetch starts again from
	// -1.
	Files::Write(AccoladeTransactionStorage::GetCacheFilePath(player.ID()), AsBytes("damaged"));
	Outcome(CB_GetReceivedAccolades(player));
	EXPECT_EQ(LastBody(), R"({"MinTransactionId":-1})");
}

TEST_F(ContentBrowserRequests, AFileDamagedDuringTheFetchCostsTheCallerNoAccolades)
{
	Outcome(AccoladeTransactionStorage::Add({{5}}, player.ID()));
	// The damage happens while the request is under way, so 5 has to come from the list read
	// before it, joined with the 6 in the reply.
	services->intercept = [this](auto&) {
		Files::Write(AccoladeTransactionStorage::GetCacheFilePath(player.ID()), AsBytes("damaged"));
		return WebResponse{.status = 200, .body = R"({"AccoladeTransactions":[{"Id":6}]})"};
	};
	EXPECT_EQ(Outcome(CB_GetReceivedAccolades(player, 0s)).AccoladeTransactions, (Transactions{{6}, {5}}));
	Outcome(CB_GetReceivedAccolades(player));
	EXPECT_EQ(LastBody(), R"({"MinTransactionId":-1})");
}

} // namespace
