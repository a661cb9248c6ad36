/*
 * Kills the real server again and again while players buy, open packs and claim rewards, then
 * starts it anew on the same folder and compares balances with the replies that arrived. The
 * fixture signs up three players per kill and fills the wallets of two before it hands the folder
 * over. Each round then waits until both loops have had a reply, kills at a random moment,
 * collects the replies, restarts and checks. What was acknowledged must be there, and at most one
 * more request of a loop may have been carried out.
 */
#include "common/random/random.h"
#include "local_services/bank/bank.h"
#include "programs/server/server_process.h"

#include <future>
#include <gmock/gmock.h>
#include <thread>

using namespace Local;
using testing::AnyOf;

namespace {

constexpr int64_t kTokens = 100'000;
constexpr int64_t kPacks = 999;
constexpr const char* kPack = "ClassicCardPack";
constexpr const char* kCraftingToken = "SupportToken";

// ZUV_KILLS asks for more.
int KillCount()
{
	const char* wanted = getenv("ZUV_KILLS");
	return wanted ? std::stoi(wanted) : 6;
}

// Asks until the server is gone. Gives the replies that arrived.
std::vector<Json> Repeat(
	const ServerProcess& server, TestAccount account, std::string path, Json body, bool isGame, std::atomic<int>& begun)
{
	std::vector<Json> replies;
	for (ServiceReply reply; (reply = server.Ask(account, path, body, isGame)).status == 200;) {
		EXPECT_EQ(reply.error, "") << path;
		replies.push_back(reply.data);
		begun += replies.size() == 1;
	}
	// A loop without any reply counts too, or the wait for both would run out.
	begun += replies.empty();
	return replies;
}

Wallets WalletsOf(const ServerProcess& server, const TestAccount& account)
{
	const Json request = {{"accountHolder", account.id}, {"wallets", {"Currencies", "Cards"}}};
	const Json found = server.Ask(account, "bank/balances", request).data.at("wallets");
	Wallets wallets;
	for (const auto& [name, wallet] : found.items())
		wallets[name] = FromJsonText<Wallet>(wallet.at("currencies").dump());
	return wallets;
}

// Every pack raises this: by its cards, or by the tokens that stand in for spare ones.
int64_t Riches(Wallets wallets)
{
	int64_t riches = wallets["Currencies"]["UniversalToken"];
	for (const auto& [card, copies] : wallets["Cards"])
		riches += copies;
	return riches;
}

// Those who are busy when the server is killed once.
struct Players {
	TestAccount buyer;
	TestAccount opener;
	TestAccount claimant;
};

class KilledServer : public LocalServicesTest {
protected:
	KilledServer()
	{
		for (int kill = 0; kill < KillCount(); ++kill) {
			const std::string number = std::to_string(kill);
			rounds.push_back({SignUp("Buyer" + number), SignUp("Opener" + number), SignUp("Claimant" + number)});
			Services().Get<Bank>().WalletsOf(rounds.back().buyer.id).Set("Currencies", "UniversalToken", kTokens);
			Services().Get<Bank>().WalletsOf(rounds.back().opener.id).Set("Currencies", kPack, kPacks);
		}
		HandOver(Services());
	}

	void StartServer() { server.emplace(std::vector<std::string>{"--port", "0", "--data", servicesFolder.path}); }
	ServiceReply ClaimDaily(const TestAccount& account) const
	{
		return server->Ask(account, "dailyRewards/claim", Json::object(), true);
	}

	// Members are set before the constructor's body runs, so this account exists before the
	// services stop.
	const TestAccount undisturbed = SignUp("Undisturbed");
	std::vector<Players> rounds;
	std::optional<ServerProcess> server;
};

} // namespace

TEST_F(KilledServer, ComesBackWithAllThatItAcknowledgedAndPaysNothingTwice)
{
	StartServer();
	ASSERT_EQ(ClaimDaily(undisturbed).error, "");
	const Wallets onePayment = WalletsOf(*server, undisturbed);

	Random random(1);
	for (const auto& [buyer, opener, claimant] : rounds) {
		std::atomic<int> begun = 0;
		const Json purchase = {{"accountHolder", buyer.id}, {"item", std::string("Convert_") + kCraftingToken}, {"quantity", 1}};
		auto buying =
			std::async(std::launch::async, [&] { return Repeat(*server, buyer, "bank/purchase/item", purchase, false, begun); });
		auto opening = std::async(
			std::launch::async, [&] { return Repeat(*server, opener, "cardPack/open", {{"CardPackId", kPack}}, true, begun); });
		ASSERT_TRUE(PollUntil([&] { return begun == 2; }));

		const auto claim = [&] { return ClaimDaily(claimant).error.empty(); };
		std::future<bool> claims[] = {std::async(std::launch::async, claim), std::async(std::launch::async, claim)};
		// Up to 40 milliseconds, so the kills fall at different points of a request.
		std::this_thread::sleep_for(std::chrono::microseconds(random.Next(40'000)));
		ASSERT_EQ(server->End(SIGKILL), -SIGKILL);

		// All four results are fetched before StartServer, which destroys the server object that
		// the threads use.
		const int64_t bought = buying.get().size();
		const std::vector<Json> opened = opening.get();
		const int claimsPaid = claims[0].get() + claims[1].get();
		ASSERT_TRUE(bought > 0 && !opened.empty());
		StartServer();

		// The request that was under way happened wholly or not at all.
		Wallet tokens = WalletsOf(*server, buyer)["Currencies"];
		EXPECT_THAT(tokens[kCraftingToken], AnyOf(bought, bought + 1));
		// One token buys one, so the two kinds together stay at 100000 whatever the kill cut off.
		EXPECT_EQ(tokens[kCraftingToken] + tokens["UniversalToken"], kTokens);

		Wallets acknowledged;
		for (const Json& reply : opened) {
			// Later replies overwrite earlier ones, which leaves the last balances acknowledged.
			for (const auto& [name, wallet] : FromJsonText<Wallets>(reply.at("NewBalances").dump()))
				acknowledged[name] = wallet;
		}
		Wallets found = WalletsOf(*server, opener);
		// With 989 packs left and 9 replies, 999 - 989 - 9 = 1 opening was made whose reply never
		// came.
		const int64_t unacknowledged = kPacks - found["Currencies"][kPack] - std::ssize(opened);
		EXPECT_THAT(unacknowledged, AnyOf(0, 1));
		// Riches are higher than acknowledged exactly when there was such an opening.
		EXPECT_EQ(Riches(found) <=> Riches(acknowledged), unacknowledged <=> 0);

		// Zero is allowed, as a claim may have been paid without its reply; the balances below
		// then show the one payment.
		EXPECT_LE(claimsPaid + ClaimDaily(claimant).error.empty(), 1);
		EXPECT_EQ(ToJsonText(WalletsOf(*server, claimant)), ToJsonText(onePayment));
	}
}
