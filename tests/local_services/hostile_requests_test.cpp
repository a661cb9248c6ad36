// Nobody acts for another. Every path has a row here, and every request below must be refused and change nothing.

#include "common/basics/strings.h"
#include "local_services/bank/bank.h"
#include "local_services/envelopes.h"
#include "support/local_services/local_services_test.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

using namespace Local;

namespace {

// In bodies, $own stands for the caller's account and $other for the victim's.
struct Row {
	std::string path;

	// A body in good form, with only members that the path reads. The cases that all paths share are made from it.
	std::string honest = "{}";

	// Each is laid over the honest body.
	std::vector<std::string> hostile;

	// Gives the victim something to lose. What it returns stands in for $theirs.
	std::function<std::string(TestServices&, const TestAccount& victim)> prepare;

	// For what is not kept in the database.
	std::function<bool(TestServices&, const TestAccount& victim, const std::string& theirs)> isStillThere;
};

void PrintTo(const Row& row, std::ostream* stream)
{
	*stream << row.path;
}

std::string SaveAFile(TestServices& services, const TestAccount& victim)
{
	services.Get(victim, "storage/save/buffer", {{"filename", "Profile.save"}, {"data", "progress"}});
	return "Profile.save";
}

// Gives coins, packs, a win and quests, and names one of those.
std::string Enrich(TestServices& services, const TestAccount& victim)
{
	services.Get(victim, "bank/purchase/item", {{"accountHolder", victim.id}, {"item", "InitialPack"}, {"quantity", 1}});
	const Json quests = services.Get(victim, "quests/get");
	services.Services().Get<Bank>().WalletsOf(victim.id).Add(WalletKeys::kStats, "WinGame", 1);
	return quests["PlayerQuests"]["DailyQuests"][0]["Id"];
}

std::string OpenALobby(TestServices& services, const TestAccount& victim)
{
	return services.Get(victim, "matchmaking/create", {{"bucket", "PrivateMatch"}}).at("matchID");
}

std::string ReserveASoloMatch(TestServices& services, const TestAccount& victim)
{
	return services.Get(victim, "matchmaking/create", {{"bucket", "Tutorial"}}).at("matchID");
}

bool CanBeLeft(TestServices& services, const TestAccount& victim, const std::string& lobby)
{
	return services.Get(victim, "matchmaking/leave", {{"matchID", lobby}}).at("leftMatch");
}

std::string BeginASearch(TestServices& services, const TestAccount& victim)
{
	services.BeginAsking(victim, "matchmaking/play", {{"bucket", "ranked"}});
	return "ranked";
}

bool CanBeCancelled(TestServices& services, const TestAccount& victim, const std::string& bucket)
{
	return services.Ask(victim, "matchmaking/play/cancel", {{"bucket", bucket}}).error.empty();
}

const Row kRows[] = {
	{"utility/time"},
	{"user/create/plove", R"({"email":"new@example.org","password":"p","username":"New"})",
		{R"({"email":"VICTIM@example.org"})", R"({"email":"no address"})", R"({"password":""})", R"({"username":"a\u0000b"})"}},
	{"user/create/anonymous"},
	{"user/create/token"},
	{"user/login/plove", R"({"email":"Caller@example.org","password":"password of Caller"})",
		{R"({"email":"Victim@example.org"})", R"({"email":"' OR 1=1 --"})", R"({"email":"%"})", R"({"password":""})"}},
	{"user/login/token", R"({"token":"ABCDEFGH2345"})", {R"({"token":""})", R"({"token":"$other"})"}},
	{"user/current"},
	{"user/current/plove"},
	{"user/update", R"({"displayName":"Name","age":30,"avatar":1,"country":"NZ","continent":"OC"})",
		{R"({"age":-1})", R"({"avatar":99999999999})", R"({"displayName":" "})", R"({"displayName":"a\nb"})",
			R"({"displayName":"\u202eturned"})", R"({"displayName":"far longer than any label has room for"})"}},
	{"user/update/email", R"({"email":"new@example.org","password":"password of Caller"})",
		{R"({"email":"victim@example.org"})", R"({"password":"password of Victim"})"}},
	{"user/search", R"({"method":"qmapiID","keys":["$other"]})",
		{R"({"method":"email","keys":["Victim@example.org"]})", R"({"method":"shortcode"})"}},
	{"user/marketing", R"({"marketing":{"NEWS":1}})"},
	{"user/online/singleSession", R"({"duration":1000})", {R"({"duration":-1})", R"({"duration":9223372036854775807})"}},
	{"user/consent/status"},
	{"user/delete", R"({"confirmation":"password of Caller"})",
		{R"({"confirmation":"password of Victim"})", R"({"confirmation":"","confirmationType":"ADMIN"})"}},
	{"user/delete/cancel"},
	{"user/delete/games"},
	{"user/anon/recovery/send"},
	{"support/generateNewPassword"},
	{"support/contact", R"({"type":"other_issue","body":"Hello","version":"1","device":"Linux"})"},
	{"storage/load", R"({"filename":"$theirs","owner":"$own","includeBody":true})",
		{R"({"owner":"$other"})", R"({"owner":null})"}, SaveAFile},
	{"storage/save/buffer", R"({"filename":"$theirs","data":"mine","options":{"metadata":"{}"}})",
		{fmt::format(R"({{"options":{{"metadata":"{}"}}}})", std::string(5000, 'x'))}, SaveAFile},

	{"bank/balances", R"({"accountHolder":"$own","wallets":["Currencies"]})",
		{R"({"accountHolder":"$other"})", R"({"accountHolder":"$other","wallets":["RankSeason","Cards"]})",
			Json{{"wallets", std::vector<std::string>(100, "Cards")}}.dump()},
		Enrich},
	{"bank/purchase/item", R"({"accountHolder":"$own","item":"InitialPack","quantity":1})",
		{R"({"accountHolder":"$other","item":"DeckSlot"})", R"({"quantity":2})", R"({"quantity":0})",
			R"({"item":"Convert_PrimaryToken","quantity":-1})", R"({"item":"DeckSlot","quantity":184467440737095517})",
			R"({"item":"DailyChallengeReward","quantity":18446744073709551615})", R"({"item":"Card_Puffling"})",
			R"({"item":"Cosmetic_AvatarDreadPlimp"})", R"({"item":"Level_60"})"},
		Enrich},
	{"payment/nexus/creator", R"({"nexusCreator":"QUAYSIDE"})", {"{\"nexusCreator\":null}"}},
	{"support/giftcode/redeem", R"({"giftCode":"WELCOME"})", {R"({"giftCode":"%"})", R"({"giftCode":""})"}},
	{"pubsub/user/read", R"({"channel":"inbox"})"},
	{"pubsub/user/remove", R"({"message":"WELCOME"})"},
	{"quests/get"},
	{"quests/claim", R"({"QuestId":"$theirs"})", {"{}", R"({"QuestId":null})"}, Enrich},
	{"quests/reroll", R"({"QuestId":"$theirs"})", {"{}", R"({"QuestId":"' OR 1=1 --"})"}, Enrich},
	{"achievements/claim", R"({"AchievementId":"FirstLantern"})", {"{}", R"({"AchievementId":"*"})"}, Enrich},
	{"dailyRewards/claim"},
	{"zuv/dailyStore/get"},
	{"zuv/dailyStore/reroll"},
	{"zuv/dailyStore/claim", R"({"Type":1,"TokenIndex":0})",
		{"{}", R"({"Type":2})", R"({"TokenIndex":-1})", R"({"TokenIndex":3})", R"({"Type":0,"CardType":4294967296})"}, Enrich},
	{"cardPack/open", R"({"CardPackId":"ClassicCardPack"})", {"{}", R"({"CardPackId":"DailyCardCrate"})"}, Enrich},
	{"ranked/claim", R"({"EventId":"r0000"})", {"{}", R"({"EventId":""})"}},
	{"zuv/boss/claimStage", R"({"EventId":"b0000"})", {"{}", R"({"EventId":"zzzzzzzzzzzzzzzzzzzzzzzzz"})"}},
	{"zuv/boss/claimEnd", R"({"EventId":"b0000"})", {"{}", R"({"EventId":"1y2p0ij32e8e8"})"}},

	{"leaderboard/top", R"({"leaderboardID":"board","limit":10})", {R"({"limit":-1})", R"({"limit":2000000000})"}},
	{"leaderboard/rank", R"({"leaderboardID":"board","userID":"$own"})"},
	{"matchmaking/create", R"({"bucket":"Tutorial"})", {R"({"bucket":"ranked"})", R"({"bucket":"Training"})"}},
	{"matchmaking/join", R"({"matchID":"NOSUCH"})", {R"({"matchID":"$theirs"})"}, ReserveASoloMatch, CanBeLeft},
	{"matchmaking/leave", R"({"matchID":"NOSUCH"})", {R"({"matchID":"$theirs","playerGlobalID":"$other"})"}, OpenALobby,
		CanBeLeft},
	{"matchmaking/remove", R"({"matchID":"NOSUCH"})", {R"({"matchID":"$theirs"})"}, OpenALobby, CanBeLeft},
	{"matchmaking/play", R"({"bucket":"ranked","identifier":"$own"})",
		{R"({"identifier":"$other"})", R"({"bucket":"Tutorial"})",
			Json{{"matchmakingVersionArray", std::vector<std::string>(100, "1.0")}}.dump()}},
	{"matchmaking/play/cancel", R"({"bucket":"$theirs","identifier":"$own"})", {R"({"identifier":"$other"})"}, BeginASearch,
		CanBeCancelled},
};

class HostileRequests : public LocalServicesTest, public testing::WithParamInterface<Row> {
protected:
	Json Filled(std::string body) const
	{
		for (const auto& [name, value] : {std::pair("$own", caller.id), {"$other", victim.id}, {"$theirs", theirs}})
			body = Strings::Replace(body, name, value);
		return Json::parse(body);
	}

	WebRequest Sealed(const TestAccount& account, const std::string& data) const
	{
		return ServiceReply::Seal(isGame, account, row.path, data);
	}

	// Without a code, any will do that is not a fault of the services.
	void ExpectRefused(const std::string& what, const WebRequest& request, std::string_view code = {})
	{
		SCOPED_TRACE(what);
		const std::string before = DumpDatabase();
		const ServiceReply reply = ServiceReply::Open(isGame, Finish(Services().Handle(request)));
		EXPECT_EQ(reply.status, 200);
		EXPECT_THAT(reply.error, testing::Not(testing::AnyOf("", "ERR_API_IS_NOT_AVAILABLE", kTooManyRequests)));
		if (!code.empty())
			EXPECT_EQ(reply.error, code);
		EXPECT_EQ(DumpDatabase(), before);
	}

	void TryOtherIdentities()
	{
		const auto key = *Services().database.One<std::string>("SELECT key FROM sessions WHERE account = ?", {victim.id});
		for (const std::string& session : {std::string(), std::string(32, '0'), victim.id, key})
			ExpectRefused("the session '" + session + "'", Sealed({victim.id, session}, honest.dump()), "ERR_SESSION_INVALID");
		if (isGame)
			ExpectRefused("another's id", Sealed({victim.id, caller.session}, honest.dump()), kAccessDenied);
	}

	void TryBrokenForms()
	{
		WebRequest forged = Sealed(caller, honest.dump());
		forged.body = isGame ? forged.body + ' ' : Strings::Replace(forged.body, R"("data":"{)", R"("data":" {)");
		ExpectRefused("a wrong signature", forged, Envelopes::kInvalidSignature);
		ExpectRefused("no envelope", {.method = "POST", .url = forged.url, .body = "\xff{"});

		const std::string deep = R"({"a":)" + std::string(1000, '[') + std::string(1000, ']') + '}';
		for (const std::string& data : {std::string(), std::string("{"), std::string("[]"), std::string("null"), deep})
			ExpectRefused("the body " + data.substr(0, 20), Sealed(caller, data), kInvalidRequest);
		ExpectRefused("too large", Sealed(caller, honest.dump() + std::string(route.options.largestBody, ' ')), kTooLarge);

		for (const auto& [member, value] : honest.items()) {
			Json body = honest;
			body[member] = Json::parse("[[1]]");
			ExpectRefused("the wrong type for " + member, Sealed(caller, body.dump()));
		}
	}

	const Row& row = GetParam();
	const Routes::Route route = Services().routes->All().at(row.path);
	const bool isGame = route.service == Service::Game;
	const TestAccount caller = SignUp("Caller");
	const TestAccount victim = SignUp("Victim");
	const std::string theirs = row.prepare ? row.prepare(*this, victim) : "";
	const Json honest = Filled(row.honest);
};

// Each line that names the account.
std::string RowsOf(const TestAccount& account, const std::string& dump)
{
	std::vector<std::string> lines = Strings::Split(dump, '\n');
	std::erase_if(lines, [&](const std::string& line) { return line.find(account.id) == line.npos; });
	return Strings::Join(lines, "\n");
}

} // namespace

TEST_P(HostileRequests, AreRefusedAndChangeNothing)
{
	if (route.options.access == Access::SignedIn)
		TryOtherIdentities();
	TryBrokenForms();
	for (const std::string& changes : row.hostile) {
		Json body = honest;
		body.update(Filled(changes));
		ExpectRefused(changes.substr(0, 100), Sealed(caller, body.dump()));
	}

	// Or all of the above might have been refused for the row's own mistake.
	const std::string victimsRows = RowsOf(victim, DumpDatabase());
	EXPECT_THAT(Ask(caller, row.path, honest).error,
		testing::Not(testing::AnyOf(kInvalidRequest, kAccessDenied, kTooLarge, kTooManyRequests, Envelopes::kInvalidSignature)));
	EXPECT_EQ(RowsOf(victim, DumpDatabase()), victimsRows);
	EXPECT_TRUE(!row.isStillThere || row.isStillThere(*this, victim, theirs));
}

INSTANTIATE_TEST_SUITE_P(EveryPath, HostileRequests, testing::ValuesIn(kRows),
	[](const testing::TestParamInfo<Row>& info) { return Strings::Replace(info.param.path, "/", "_"); });

TEST_F(LocalServicesTest, EveryPathHasARowOfHostileRequestsAndFewAreOpenToAnyone)
{
	std::vector<std::string> open;
	for (const auto& [path, route] : Services().routes->All()) {
		EXPECT_EQ(std::ranges::count(kRows, path, &Row::path), 1) << path << " needs a row in " << __FILE__;
		if (route.options.access == Access::Anyone)
			open.push_back(path);
	}
	EXPECT_THAT(open,
		testing::UnorderedElementsAre("utility/time", "user/create/plove", "user/create/anonymous", "user/login/plove",
			"user/login/token", "support/generateNewPassword"));

	const TestAccount caller = SignUp();
	for (const char* path :
		{"bank/set", "leaderboard/set", "quests/debugReset", "dailyRewards/debug/reset", "zuv/boss/debug/clear"})
		EXPECT_EQ(Ask(caller, path).status, 404) << path;
}
