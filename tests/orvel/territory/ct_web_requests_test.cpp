/*
 * Drives the territory calls against a fake server, down to the JSON that is sent and read back.
 * The fixture signs a device in, sets a guild with its key, and answers each request from a reply
 * and a status that a test may change between calls. Guild, event and player ids live in shared
 * configuration, so what one call learns decides whether the next one searches, registers or asks
 * nothing. Most tests therefore compare the list of paths sent, and move the clock by hand where
 * something expires.
 */
#include "orvel/config.h"
#include "orvel/guilds/guild_web_request.h"
#include "orvel/territory/ct_config.h"
#include "orvel/territory/ct_web_requests.h"
#include "orvel/territory/map/ct_tile.h"
#include "support/services/test_device.h"

#include <gmock/gmock.h>

using namespace Orvel;
using namespace Orvel::CtWebRequests;
using Vessa::InvalidOperationException;

namespace {

// These are the same ids that HoldIds stores, so a signed request has the same body whether its
// ids were held or found by a search.
const std::string kIds = R"("UserServerIds":{"GuildEntryId":1,"UserEntryId":2,"InstanceId":3})";
const std::string kIdsReply = '{' + kIds + '}';

// Members are built in the order they are declared: the services must be installed before the
// device exists, and the player is a reference into that device.
class Territory : public testing::Test {
protected:
	Territory()
	{
		Outcome(device.SignIn());
		Config::Initialize({.AppId = 21, .SkuId = 2103, .GetServerTime = Clock::UtcNow, .GetVessaSession = [] { return "tok"; }});
		// A renewal yields another key than the update below, so the Ct-Token header shows whether
		// one took place.
		GuildConfig::Initialize([]() -> Task<Vessa::Guild_GetMemberResponse> { co_return {{.guildID = "g"}, "renewed"}; });
		GuildConfig::Update("g", "key");
		// Drops whatever signing in has sent, so that a test's own first request is at index 0.
		services->calls.clear();
		// The reply and status are read when a request arrives, not here, so a test can change
		// them at any time before that. Sign-in came earlier and got the fake's own answers.
		services->intercept = [this](auto&) { return WebResponse{.status = status, .body = reply}; };
	}

	// Calls for event "e" can be signed at once after this, without a search.
	static void HoldIds() { CtConfig::SetEventData("e", UserServerIds{1, 2, 3}); }
	// A refusal is a normal answer with an error text in its body; the HTTP status stays as it
	// was.
	void Refuse(const std::string& error) { reply = R"({"Error":")" + error + "\"}"; }

	// The paths that were asked for since the last look.
	Texts Sent()
	{
		Texts paths;
		// Reading also empties the record, which is why some tests call this for that effect
		// alone.
		for (const auto& call : std::exchange(services->calls, {}))
			paths.push_back(call.path);
		return paths;
	}

	// A reply with these members loses none of them on its way through the call's model.
	template <class Call>
	auto ExpectRead(const std::string& members, Call call)
	{
		// The members bring their own leading comma. The response is written out again and
		// compared as text, so they must be listed in the order in which the model writes them.
		reply = R"({"Error":null)" + members + '}';
		const auto response = Outcome(call());
		EXPECT_TRUE(response.Success()) << reply;
		EXPECT_EQ(ToRequestJson(response.Fields()), reply);
		return response;
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	TestDevice device;
	const Player& player = device.Load();
	std::string reply = "{}";
	int status = 200;
};

TEST_F(Territory, EveryRequestHasItsPathHeadersAndBody)
{
	CtTile tile;
	tile.TileType = CtTileType::Relic;
	tile.RelicType = TerritoryContestRelicType{7};
	// Copied once the types are set, so the two tiles differ only in their rules. Misc lists game
	// type, tile type and relic type, with "n" for what is lacking: "n,3,7" for the plain tile and
	// "3,3,7" for this one.
	CtTile bossTile = tile;
	CtMapGenerationSettings onlyBosses;
	// Boss is the only game with a share, so generating the rules can pick nothing else.
	onlyBosses.GameSettings.emplace()[CtTileType::Relic].tileSettings[TerritoryContestGameType::Boss].proportion = 1;
	bossTile.GenerateBaseRules(onlyBosses);

	// The search goes first, since it asks nothing once ids are held.
	const Task<> search = CT_SearchUser(player, "e");
	HoldIds();
	const std::string event = R"("EventId":"e")";
	const std::string signedIn = event + ',' + kIds;
	// Kicks belong to the guild and not to an event, so they carry a placeholder event id and no
	// server ids, even while ids are held.
	const std::string kick = R"("EventId":"NOT_REQUIRED","GuildMemberId":"m")";
	// Each call starts as its row is built, and rows are built from top to bottom, so requests
	// leave in table order and the running index below pairs them.
	const std::tuple<Task<>, std::string, std::string> cases[] = {
		{search, "/search/userIds", event},
		{CT_Register(player, "e"), "/register", event + R"(,"UserServerIds":null)"},
		{CT_GetInstanceId(player, "e"), "/search/instance", event},
		{CT_GetStatus(player, "e", true), "/status/instance", signedIn},
		{CT_GetNodeStatus(player, "e", 9), "/status/node", signedIn + R"(,"NodeId":9)"},
		{CT_GetTicketStatus(player, "e"), "/ticket/status", signedIn},
		{CT_ClaimGuildTicket(player, "e"), "/ticket/claim", signedIn},
		{CT_PurchaseTicket(player, "e"), "/ticket/purchase", signedIn},
		{CT_StartScore(player, "e", 9, nullptr), "/score/start", signedIn + R"(,"NodeId":9,"Misc":"n,n,n")"},
		{CT_StartScore(player, "e", 9, &tile, {"x"}), "/score/start", signedIn + R"(,"NodeId":9,"Misc":"n,3,7,x")"},
		{CT_SetScore(player, "e", 9, 80, 5, "p", std::nullopt, &bossTile, {"x", "y"}), "/score/set",
			signedIn + R"(,"NodeId":9,"Score":80,"PlayerMetadata":"p","GuildMetadata":null,"Misc":"3,3,7,x,y","GameId":5)"},
		{CT_GetActivity(player, "e"), "/activity/get", signedIn},
		{CT_SetActivity(player, "e", NodeActivityType::NewScore, 9), "/activity/set",
			signedIn + R"(,"NodeId":9,"NodeActivityType":2)"},
		{CT_GetRelics(player, "e"), "/relics/get", signedIn},
		{CT_ClaimBonusRewards(player, "e"), "/user/claimbonus", signedIn},
		{CT_GetCompetitiveStatus(player, "e"), "/competitive/get", event},
		{CT_SetCompetitiveStance(player, "e", true), "/competitive/setStance", event + R"(,"IsCompetitive":true)"},
		{CT_KickPlayer(player, "m"), "/guild/kick", kick},
		{CT_KickPlayerUndo(player, "m"), "/guild/undoKick", kick},
	};
	size_t index = 0;
	for (const auto& [call, path, members] : cases) {
		SCOPED_TRACE(path);
		Outcome(call);
		const FakeServices::Call& sent = services->calls.at(index++);
		EXPECT_EQ(sent.request.method + ' ' + sent.path, "POST " + path);
		EXPECT_EQ(sent.request.body, '{' + members + '}');
		const HttpHeaders& headers = sent.request.headers;
		EXPECT_EQ(headers.Get("Player-Id"), "a@b.c");
		EXPECT_EQ(headers.Get("Guild-Id"), "g");
		EXPECT_EQ(headers.Get("Ct-Token"), "key");
		EXPECT_TRUE(headers.Get("Signature") && !headers.Get("Session"));
	}
	// No call may cause a request beyond its own, such as a second search.
	EXPECT_EQ(services->calls.size(), index);
}

TEST_F(Territory, EveryReplyIsReadWhole)
{
	const std::string node = R"({"GuildId":"g","UserId":"u","CapturedAt":"2026-03-14T01:00:00Z","Score":70,"ScoringType":1})";
	const std::string tickets =
		R"({"AvailableFromPersonal":1,"AvailableFromGuild":2,"AvailableFromPurchase":3,"GuildTicketAllowance":4,"RefilCount":5,)"
		R"("NextRefillAt":"2026-03-15T00:00:00Z","NextPersonalRefillAt":"2026-03-16T00:00:00Z","AvailableForPurchase":6,)"
		R"("PurchaseAvailableAt":null,"GuildTickets":7})";
	const std::string playing = R"({"GuildId":"g","NodeId":9,"NodeActivityType":1,"StartedAt":"2026-03-14T02:00:00Z"})";
	const std::string activity =
		R"(,"InstanceActivity":{"ActivePlayers":{"u":)" + playing + R"(},"RecentCaptures":[null,)" + playing + "]}";
	const std::string stance = R"(,"GuildCompetitiveStatus":{"PlayerIds":["u"],"CompetitiveStatus":2,"EventId":"e"})";
	// The Ts of 9000000000 is beyond 32 bits and would not survive a narrower field.
	const std::string contest = R"(,"IsRegistered":true,"InstanceId":3,"EventStatus":1,"TicketStatus":)" + tickets +
		R"(,"GuildInfos":[{"GuildId":"g","Index":4,"HomeNode":8}],"CapturedNodes":{"9":)" + node + '}' + activity +
		R"(,"Relics":[7,26],"CanClaimBonusRewards":true,"NextBonusRewardsAt":"2026-03-17T00:00:00Z",)"
		R"("ClaimedBonusRewardCount":200,"CompetitivePlayerIds":["u"],"Ts":9000000000)";
	const std::string score = R"(,"IsNodeCaptured":true,"NodeStatus":)" + node +
		R"(,"PreviousNodeStatus":null,"IsScoreSubmitted":true,"ScoreToBeat":71,"WasGuildTicket":true,"IsCompetitive":true,"Ts":1)";

	// The order matters. Known ids would answer the instance call and the search without a
	// request, so these two go before the registration, and the later calls use the ids found
	// here.
	ExpectRead(R"(,"InstanceId":3)", [&] { return CT_GetInstanceId(player, "e"); });
	ExpectRead(',' + kIds, [&] { return CT_SearchUser(player, "e"); });
	ExpectRead(',' + kIds, [&] { return CT_Register(player, "e"); });
	EXPECT_TRUE(ExpectRead(contest, [&] { return CT_GetStatus(player, "e", false); }).IsCompetitive());
	ExpectRead(R"(,"NodeStatus":)" + node, [&] { return CT_GetNodeStatus(player, "e", 9); });
	ExpectRead(R"(,"Tickets":)" + tickets, [&] { return CT_GetTicketStatus(player, "e"); });
	for (const auto call : {CT_ClaimGuildTicket, CT_PurchaseTicket})
		ExpectRead(R"(,"Tickets":)" + tickets, [&] { return call(player, "e"); });
	ExpectRead("", [&] { return CT_StartScore(player, "e", 9, nullptr); });
	EXPECT_TRUE(ExpectRead(score, [&] { return CT_SetScore(player, "e", 9, 1, 1, {}, {}, nullptr); }).IsTicketConsumed());
	ExpectRead(activity, [&] { return CT_GetActivity(player, "e"); });
	ExpectRead("", [&] { return CT_SetActivity(player, "e", NodeActivityType::Quit, 9); });
	ExpectRead(R"(,"GuildRelics":[0,44])", [&] { return CT_GetRelics(player, "e"); });
	ExpectRead(R"(,"TeamTrophies":12)", [&] { return CT_ClaimBonusRewards(player, "e"); });
	ExpectRead(stance, [&] { return CT_GetCompetitiveStatus(player, "e"); });
	ExpectRead(stance, [&] { return CT_SetCompetitiveStance(player, "e", true); });
	EXPECT_EQ(ExpectRead(R"(,"KickResult":2)", [&] { return CT_KickPlayer(player, "m"); }).KickResult, KickResult::Queued);
	ExpectRead("", [&] { return CT_KickPlayerUndo(player, "m"); });
	// One request for each of the 18 calls, so none was answered from memory and none needed an
	// extra search.
	EXPECT_EQ(Sent().size(), 18u);
}

TEST_F(Territory, AReplyWithoutWhatWasAskedForIsNoSuccess)
{
	HoldIds();
	// The reply is an empty object without an error, so success also depends on the data being
	// there.
	EXPECT_FALSE(Outcome(CT_GetStatus(player, "e", false)).Success());
	EXPECT_FALSE(Outcome(CT_GetInstanceId(player, "e")).Success());
	// 2147483648 is one more than a 32-bit id can hold. The registration fails and the ids held
	// before it stay in place.
	reply = R"({"UserServerIds":{"GuildEntryId":2147483648,"UserEntryId":2,"InstanceId":3}})";
	EXPECT_FALSE(Outcome(CT_Register(player, "e")).Success());
	EXPECT_EQ(CtConfig::Current().UserServerIds, (UserServerIds{1, 2, 3}));
}

TEST_F(Territory, ThreeRefusalsForgetTheGuildOrTheEvent)
{
	// The second text is what remains as guild/event. The first two errors drop the guild, the
	// third drops the event, and the others keep both. The comparison is exact, so "player_kicked"
	// in lower case changes nothing.
	const std::tuple<std::string, std::string> cases[] = {{"GUILD_MISSMATCH", "/e"}, {"PLAYER_KICKED", "/e"},
		{"NO_ACTIVE_SKU_EVENT", "g/"}, {"NOT_ENOUGH_TICKETS", "g/e"}, {"player_kicked", "g/e"}, {"", "g/e"}};
	for (const auto& [error, kept] : cases) {
		// Set again in each round, since the round before may have dropped the guild or the event.
		GuildConfig::Update("g", "key");
		HoldIds();
		Refuse(error);
		const TicketResponse response = Outcome(CT_PurchaseTicket(player, "e"));
		EXPECT_TRUE(response.Error == error && !response.Success()) << error;
		EXPECT_EQ(GuildConfig::Current().GuildId + '/' + CtConfig::Current().EventId, kept) << error;
	}

	Refuse("PLAYER_KICKED");
	// With a failing status the body is not taken as a refusal: the call throws and the guild is
	// kept, though the text says that the player was kicked.
	status = 500;
	EXPECT_THROW(Outcome(CT_PurchaseTicket(player, "e")), Vessa::NetworkException);
	EXPECT_EQ(GuildConfig::Current().GuildId, "g");
}

TEST_F(Territory, ARequestCarriesTheRenewedKeyAndNeedsAGuildUntilItLeaves)
{
	// The key is due for renewal 55 minutes after it was set, so the next request fetches a new
	// one first.
	Clock::Advance(55min);
	const auto first = CT_KickPlayer(player, "m");
	const auto waiting = CT_KickPlayer(player, "m");
	// Stepping stops as soon as the first request is done, while the second still waits for its
	// turn. The reset below therefore hits a request that was accepted but has not left.
	ASSERT_TRUE(StepUntil([&] { return first.IsDone(); }));
	EXPECT_EQ(services->calls.at(0).request.headers.Get("Ct-Token"), "renewed");

	GuildConfig::Reset();
	EXPECT_THROW(Outcome(waiting), InvalidOperationException);
	EXPECT_THROW(Outcome(CT_KickPlayer(player, "m")), InvalidOperationException);
	EXPECT_EQ(MessageOf<InvalidOperationException>([&] { Outcome(CT_GetInstanceId(player, "e")); }),
		"Can't find instance for empty guildId/eventId");
	EXPECT_EQ(services->CountOf("/guild/kick"), 1);
}

TEST_F(Territory, AWaitingRequestIsNotSentAfterARenewalFoundNoGuild)
{
	GuildConfig::Initialize([]() -> Task<Vessa::Guild_GetMemberResponse> { co_return {}; });
	// Both requests start 100 ms before the key is due and so begin with a guild. The renewal
	// happens only at the validation below, finds no guild, and must stop the one still waiting.
	Clock::Advance(55min - 100ms);
	const auto first = CT_KickPlayer(player, "m");
	const auto waiting = CT_KickPlayer(player, "m");
	Clock::Advance(100ms);
	EXPECT_THROW(Outcome(GuildConfig::Validate()), InvalidOperationException);
	EXPECT_THROW(Outcome(waiting), InvalidOperationException);
	EXPECT_EQ(services->CountOf("/guild/kick"), 1);
}

TEST_F(Territory, SignedRequestsNeedGoodIdsOfTheirEvent)
{
	HoldIds();
	// The held ids belong to "e", so a call for another event fails before any waiting; the task
	// is done without a step.
	const auto otherEvent = CT_GetStatus(player, "other", true);
	ASSERT_TRUE(otherEvent.IsDone());
	EXPECT_EQ(MessageOf<InvalidOperationException>([&] { otherEvent.Result(); }), "Event ID missmatch!");

	// An instance id of 0 makes the whole set invalid. That failure arrives like a network error,
	// after a delay: not yet at 249 ms, but by 500 ms.
	CtConfig::Current().UserServerIds->CtInstanceId = 0;
	const auto spoilt = CT_GetActivity(player, "e");
	StepFor(249ms, 1ms);
	EXPECT_FALSE(spoilt.IsDone());
	StepFor(251ms, 1ms);
	ASSERT_TRUE(spoilt.IsDone());
	EXPECT_THAT(MessageOf<Vessa::NetworkException>([&] { spoilt.Result(); }), testing::EndsWith("INVALID_GUILD_ENTRY_ID"));

	HoldIds();
	// A blank event id makes the ids invalid although the numbers are good.
	CtConfig::SetEventData(" ", UserServerIds{1, 2, 3});
	EXPECT_THROW(Outcome(CT_GetActivity(player, " ")), InvalidOperationException);
	EXPECT_FALSE(CtConfig::HasValidIds());
	EXPECT_EQ(Sent(), Texts{});
}

TEST_F(Territory, IdsAndInstanceAreLookedUpOncePerEvent)
{
	reply = kIdsReply;
	// With false the ids are searched for first, and the search that follows is answered from what
	// was found.
	Outcome(CT_GetStatus(player, "e", false));
	EXPECT_EQ(Outcome(CT_SearchUser(player, "e")).UserServerIds, (UserServerIds{1, 2, 3}));
	EXPECT_EQ(Sent(), (Texts{"/search/userIds", "/status/instance"}));

	// Registering asks the server even while ids are held. Its instance 4 does not replace the 3
	// already remembered for "e", which is returned below even after the event has changed to
	// "next".
	reply = R"({"UserServerIds":{"GuildEntryId":1,"UserEntryId":2,"InstanceId":4}})";
	Outcome(CT_Register(player, "e"));
	Outcome(CT_SearchUser(player, "next"));
	EXPECT_EQ(CtConfig::Current().EventId, "next");
	EXPECT_EQ(Outcome(CT_GetInstanceId(player, "e")).InstanceId, 3);
	EXPECT_EQ(Sent(), (Texts{"/register", "/search/userIds"}));

	// Instances are remembered for each guild, so another guild has to ask about the same event
	// again, but only once.
	GuildConfig::Update("other", "key");
	reply = R"({"InstanceId":8})";
	Outcome(CT_GetInstanceId(player, "e"));
	EXPECT_EQ(Outcome(CT_GetInstanceId(player, "e")).InstanceId, 8);
	EXPECT_EQ(Sent(), Texts{"/search/instance"});

	// After an answer of 0 the event's instance is not settled: the second look asks again, and so
	// does the third, although the second was told 5.
	for (const char* answer : {R"({"InstanceId":0})", R"({"InstanceId":5})", R"({"InstanceId":5})"}) {
		reply = answer;
		Outcome(CT_GetInstanceId(player, "unplaced"));
	}
	EXPECT_EQ(Sent().size(), 3u);
}

TEST_F(Territory, NotRegisteredIsRememberedUntilThePlayerRegisters)
{
	for (const std::string error : {"USER_NOT_REGISTERED", "GUILD_NOT_REGISTERED"}) {
		// Drops the ids that the previous round ended with, so that this round has to search.
		CtConfig::Reset();
		Refuse(error);
		EXPECT_EQ(Outcome(CT_GetStatus(player, "e", false)).Error, error);
		EXPECT_EQ(Outcome(CT_GetStatus(player, "e", false)).Error, error);
		EXPECT_EQ(Sent(), Texts{"/search/userIds"});

		reply = kIdsReply;
		// With true the call registers in place of searching, which also ends the remembered
		// refusal: the search below succeeds without a request.
		Outcome(CT_GetStatus(player, "e", true));
		EXPECT_TRUE(Outcome(CT_SearchUser(player, "e")).Success());
		EXPECT_EQ(Sent(), (Texts{"/register", "/status/instance"}));
	}
}

TEST_F(Territory, NotRegisteredHoldsForOneGuildPlayerAndEvent)
{
	TestDevice second;
	const Player& other = second.Load();
	// Each search differs from the one before it in just one thing, first the event, then the
	// player, then the guild. None may be answered by the refusal remembered for another, so all
	// four are sent.
	Refuse("USER_NOT_REGISTERED");
	Outcome(CT_SearchUser(player, "e"));
	Outcome(CT_SearchUser(player, "next"));
	Outcome(CT_SearchUser(other, "next"));
	GuildConfig::Update("other", "key");
	Outcome(CT_SearchUser(other, "next"));
	EXPECT_EQ(Sent().size(), 4u);
}

TEST_F(Territory, APlayerOutsideTheEventHasNoTicketsAndNoRelics)
{
	// A server failure must reach the caller and must not be remembered as being outside the
	// event; the search after it is sent again.
	status = 500;
	EXPECT_THROW(Outcome(CT_GetTicketStatus(player, "e")), Vessa::NetworkException);
	status = 200;
	Sent();

	Refuse("CANT_REGISTER_YET");
	for (int look = 0; look < 2; ++look) {
		// The refusal becomes a success with zero tickets and a refill at the last possible date.
		// The second look gets the same without a request.
		const TicketResponse response = Outcome(CT_GetTicketStatus(player, "e"));
		EXPECT_TRUE(response.Success() && response.Tickets.TotalAvailable() == 0);
		EXPECT_EQ(ToJsonText(response.Tickets.NextRefillAt), R"("9999-12-31T23:59:59.9999999Z")");
	}
	EXPECT_EQ(Sent(), Texts{"/search/userIds"});

	// What was remembered for tickets does not serve relics, so this searches again and returns a
	// success without a relic list.
	const RelicsResponse relics = Outcome(CT_GetRelics(player, "e"));
	EXPECT_TRUE(relics.Success() && !relics.GuildRelics);
	EXPECT_EQ(Sent(), Texts{"/search/userIds"});

	// Ids that are found allow one more search for tickets.
	reply = kIdsReply;
	Outcome(CT_GetRelics(player, "e"));
	for (int look = 0; look < 2; ++look) {
		// Each look starts without ids. The first searches and gets the ticket status; the second
		// sends nothing, as the one extra search is used up.
		CtConfig::Reset();
		Outcome(CT_GetTicketStatus(player, "e"));
	}
	EXPECT_EQ(Sent(), (Texts{"/search/userIds", "/relics/get", "/search/userIds", "/ticket/status"}));
}

TEST_F(Territory, TheStanceIsKeptForAMinuteForItsGuildAndEvent)
{
	const auto asksTheServer = [&](const char* eventId) {
		// Clears earlier paths, so the answer depends on this one call.
		Sent();
		Outcome(CT_GetCompetitiveStatus(player, eventId));
		return !Sent().empty();
	};
	reply = R"({"GuildCompetitiveStatus":{"CompetitiveStatus":1}})";
	Outcome(CT_SetCompetitiveStance(player, "e", true));
	// At 59 seconds the stance is still kept. The refused change below neither overwrites it nor
	// starts a new minute, since one second later the server is asked again.
	Clock::Advance(59s);
	Refuse("CANT_SET_COMPETITIVE");
	Outcome(CT_SetCompetitiveStance(player, "e", false));
	EXPECT_EQ(Outcome(CT_GetCompetitiveStatus(player, "e")).GuildCompetitiveStatus.value().CompetitiveStatus,
		CompetitiveStatus::Stanced);

	reply = "{}";
	Clock::Advance(1s);
	EXPECT_TRUE(asksTheServer("e"));
	// The reply held no stance at all, yet that answer is kept as well and spares the second
	// request.
	EXPECT_FALSE(asksTheServer("e"));
	EXPECT_TRUE(asksTheServer("next"));
	GuildConfig::Update("other", "key");
	EXPECT_TRUE(asksTheServer("next"));
}

TEST_F(Territory, ALateReplyIsNotKeptForThePlayersNextGuild)
{
	reply = R"({"InstanceId":3})";
	// Holds back the replies, so that the guild can change between a request and its answer.
	services->hold = [](auto&) { return true; };
	const Task<> late[] = {CT_GetInstanceId(player, "e"), CT_GetCompetitiveStatus(player, "e")};
	StepFor(1s);
	GuildConfig::Update("other", "key");
	services->hold = nullptr;
	services->Release();
	for (const Task<>& call : late)
		Outcome(call);

	Outcome(CT_GetInstanceId(player, "e"));
	Outcome(CT_GetCompetitiveStatus(player, "e"));
	// Two late calls and two new ones. Had a late reply been stored for the new guild, one of the
	// repeats would have sent nothing.
	EXPECT_EQ(Sent().size(), 4u);
}

} // namespace
