#include "support/services/fake_services.h"
#include "vessa/api.h"
#include "vessa/vessa_account.h"

#include <gmock/gmock.h>

using namespace Vessa;

namespace {

// The endpoints that do more with a reply than read it.
class Replies : public testing::Test {
protected:
	Replies()
	{
		services->intercept = [this](auto&) { return FakeServices::Signed(reply); };
	}

	std::string reply;
	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	const std::shared_ptr<Api> api = FakeServices::MakeApi();
	const std::shared_ptr<VessaAccount> account = api->InstantiateVessaAccount({.session = {"tok"}}).Result();
};

TEST_F(Replies, Users)
{
	reply = R"({"user":{"qmapiID":"u","SHORTCODE":"ABCDEF","age":1},"session":{"sessionID":"s"},"recoverCode":"12AB"})";
	EXPECT_EQ(Outcome(api->user_CreateChild.Call()).user.recoveryCode, "ABCDEF-12AB");
	EXPECT_EQ(Outcome(api->user_LoginRecovery.Call("TYPED")).recoveryCode, "TYPED");
	EXPECT_FALSE(ChildVessaAccountModel::IsValidRecoveryCode("abcdef-12ab"));
	EXPECT_TRUE(ChildVessaAccountModel::IsValidRecoveryCode(ChildVessaAccountModel::NormaliseRecoveryCode(" abc def-12ab\n")));

	reply = R"({"users":{"k":{"qmapiID":"u","providersAvailable":["xbox","ps"]},"gone":null},"providerDetails":{"u":"tag"}})";
	const auto user = Outcome(api->user_Find.Call("k", User_Find::Method::EMAIL)).value();
	EXPECT_EQ(user.xboxID + '/' + user.psID, "tag/");
	EXPECT_FALSE(Outcome(api->user_Find.Call("gone", User_Find::Method::EMAIL)));

	reply = R"({"deleteUserDelay":1500,"online":{"hasSession":true,"sessionID":"other","expiresIn":20}})";
	EXPECT_EQ(Outcome(account->user_Delete.Call("c", {})), 1500ms);
	EXPECT_EQ(Outcome(account->user_GetOnline.Call("u")).expiresIn, TimeSpan(20ms));
	EXPECT_EQ(Outcome(account->user_CheckAndSetPlaySession.Call(1s, {}, false)).otherSession.value().sessionID, "other");
}

TEST_F(Replies, Bank)
{
	reply = R"({"purchaseSuccess":true,"wallets":{"W":{"currencies":{"g":5000000000}},"Empty":null},"wholePurchaseRewardList":[)"
			R"({"rewardCount":1,"finalRewards":{"W":{"g":5},"":{"x":1},"N":null}},null,{"finalRewards":{"W":{"g":5,"h":1}}}]})";
	const auto purchase = Outcome(api->bank_PurchaseItem.Call("h", "i", 1));
	EXPECT_TRUE(purchase.success);
	EXPECT_EQ(purchase.TryGetCurrency("W", "g"), 5'000'000'000);
	EXPECT_EQ(ToJsonText(purchase.GetMergedWalletRewards()), R"({"W":{"g":10,"h":1}})");
	EXPECT_TRUE(Outcome(api->bank_GetWallet.Call("h", "Empty")).empty());
	EXPECT_TRUE(Outcome(api->bank_GetWallet.Call("h", "Missing")).empty());
	EXPECT_FALSE(Outcome(api->bank_SetWallet.Call("h", Wallets())).success);

	reply = R"({"accountHolders":{"a":{"W":{"currencies":{"g":1}}},"b":{},"c":null},"failed":{"d":null}})";
	const auto single = Outcome(api->bank_GetWalletMulti.Call({}, "W"));
	EXPECT_EQ(ToJsonText(single.playerWallets), R"({"a":{"g":1},"b":{},"c":{}})");
	EXPECT_EQ(single.DidRequestFailForPlayer("d"), "");
	EXPECT_FALSE(single.DidRequestFailForPlayer("a"));
}

TEST_F(Replies, ALoadedFileMustMatchItsTag)
{
	const auto load = [&] { return Outcome(account->storage_Load.Call("f", "o", Storage_Load::Wanted::Body)); };
	reply = R"({"storage":{"data":"id","etag":"\"b80bb7740288fda1f201890375a60c8f\""}})";
	EXPECT_EQ(load().data, "id");
	reply = R"({"storage":{"data":"id","etag":"B80BB7740288FDA1F201890375A60C8F"}})";
	EXPECT_THAT(MessageOf<InvalidResponseException>(load), testing::EndsWith("etag validation failed"));
}

TEST_F(Replies, ScoresMessagesAndDocuments)
{
	reply = R"({"scores":{"above":[{"score":9}],"equal":[{"score":4}]}})";
	EXPECT_EQ(Outcome(api->scores_GetTopX.Call("l", 1)).at(0).score, 4);
	reply = R"({"loaded":false,"scores":[{}]})";
	EXPECT_TRUE(Outcome(account->social_GetLeaderboard.Call("t", "n")).empty());

	reply = R"({"channel":{"messages":[{"createdAt":1000,"expiresIn":5,"messageData":{"payload":{"a":1},"k":2}},{}]}})";
	const auto messages = Outcome(account->pubSub_Read.Call("c", 0)).messages;
	EXPECT_EQ(messages.at(0).Payload, R"({"a":1})");
	EXPECT_EQ(messages.at(0).MessageData.Dump(), R"({"k":2})");
	EXPECT_EQ(messages.at(0).createdAt, DateTime::FromUnixTime(1s));
	EXPECT_FALSE(messages.at(1).Payload);

	reply = R"({"total":12,"next":10,"results":[{"id":"d","createdAt":3}]})";
	const auto page = Outcome(api->utils_ESSearch.Call("i", "q", 1, 0, {}));
	EXPECT_EQ(std::pair(page.totalItems, page.nextOffset), std::pair(12, 10));
	EXPECT_THAT(page.Items.at(0).GetDataURL(21, Environments::STAGING, "i"), testing::EndsWith("/appdocs/21/es/i/d"));
}

TEST_F(Replies, FriendsGuildsAndTheWebSite)
{
	reply = R"({"friendsList":[{"qmapiID":"a","status":3},{"qmapiID":"b"}],"onlineStatus":{"a":true},)"
			R"("invites":{"duel":{"type":"unused","invites":[{"memberData":{"uuid":"1"}}]}}})";
	const auto friends = Outcome(account->friends_List.Call()).friends;
	EXPECT_TRUE(friends.at(0).isOnline && !friends.at(1).isOnline);
	EXPECT_EQ(Outcome(account->invitation_Get.Call({})).at(0).type, "duel");

	reply = R"({"guilds":[{"statusInfo":{}},{"statusInfo":{"id":4}}],"scores":[7],"isAvailable":true,"isProfane":true,)"
			R"("result":{"offset":20,"limit":10,"total":35,"members":[{"permissions":40}]}})";
	const auto guilds = Outcome(api->guild_GetInfo.Call(Texts()));
	EXPECT_EQ(guilds.at(0).status, GuildStatus::OPEN);
	EXPECT_FALSE(guilds.at(1).IsActive());
	EXPECT_THROW(Outcome(api->guild_ListAll.Call({}, true, 2)), InvalidResponseException);
	EXPECT_EQ(Outcome(api->guild_CheckName.Call("n")), GuildNameAvailability::PROFANE);
	EXPECT_FALSE(Outcome(api->guild_GetMember.Call("m")));
	EXPECT_THROW(Outcome(account->guild_UpdatePermissions.Call("g", "m", {})), std::runtime_error);

	using enum GuildMembershipState;
	const auto members = Outcome(account->guild_ListMembers.Call("g", 10, 20));
	EXPECT_EQ(members.nextOffset, 30);
	EXPECT_EQ(Minus(members.Items.at(0).permissions, CAN_REMOVE_MEMBERS), IS_MEMBER);
	EXPECT_EQ(Minus(IS_MEMBER, CAN_REMOVE_MEMBERS), IS_MEMBER);

	reply = R"({"store":[{"itemname":"Hat","hidden":2,"iscombo":0}],"consumed":["a","b","u"],"info":[]})";
	const auto item = Outcome(api->reZO_GetGameStore.Call("g")).at(0);
	EXPECT_TRUE(item.name == "Hat" && item.hidden && !item.isACombo);
	EXPECT_TRUE(Outcome(api->reZO_SetAchievement.Call("u", 1, "g", 100)).achievedNow);
	EXPECT_THROW(Outcome(api->reZO_GetUserInfo.Call("u")), InvalidResponseException);
}

TEST_F(Replies, ALobbyGivesUpItsRelayAndSurvivesABadOne)
{
	const auto join = [&] { return Outcome(api->matchmaking.Join.Call("m", 2)); };
	reply = R"({"matchID":"m","metadata":{"k":"v","relay_server_ip":"1.2.3.4","relay_server_port":"77",)"
			R"("relay":{"metadata":"{\"binaryVersion\":\"1.2\",\"playerCount\":3,\"x\":1}"}}})";
	const RelayInfo relay = join().RelayInfo.value();
	EXPECT_EQ(std::pair(relay.ip, relay.port), std::pair(std::string("1.2.3.4"), 77));
	EXPECT_EQ(relay.Details.value().PlayerCount, 3);
	EXPECT_EQ(relay.Details->Metadata.Dump(), R"({"x":1})");
	EXPECT_EQ(join().Metadata.Dump(), R"({"k":"v"})");

	reply = R"({"metadata":{"relay_server_port":"many","relay":{}}})";
	EXPECT_FALSE(join().RelayInfo);
	EXPECT_EQ(join().Metadata.Dump(), "{}");

	reply = R"({"swarm":{"port":"bad"},"invites":[{"type":"Private","invites":[{"memberData":{}}]}],"reason":"full"})";
	EXPECT_FALSE(Outcome(api->matchmaking.SwarmFind.Call({})).swarm.value().isValid);
	EXPECT_THROW(Outcome(api->matchmaking.GetInvites.Call({}, {})), std::invalid_argument);
	EXPECT_THROW(Outcome(api->matchmaking.JoinGroup.Call({}, 2, {})), MatchmakingGroupFullException);
	EXPECT_EQ(
		MessageOf<SquadException>([&] { Outcome(account->squad_Join.Call("s")); }), "Squad exception from /fl/party/join - full");
}

TEST_F(Replies, ASquadPollerReportsChangesAndPausesAfterAnyFailure)
{
	reply =
		R"({"updateKey":"1","joinedParty":true,"party":{"events":[{"messageData":{"type":"joinSwarm","swarm":{"port":7}}}]}})";
	std::vector<Squad_Poll::Squad> heard;
	account->squad_Poll.StartPolling([&](const Squad_Poll::Squad& squad) {
		heard.push_back(squad);
		if (!squad)
			throw std::runtime_error("the listener failed");
	});
	StepFrames(10);
	ASSERT_EQ(heard.size(), 1u);
	EXPECT_EQ(heard[0].value().events.at(0).Swarm.value().port, 7);
	EXPECT_EQ(services->calls.back().request.timeout, 90s);

	const LogCapture log;
	for (const char* failing : {"not JSON", R"({"updateKey":"2","party":{}})"}) {
		reply = failing;
		const size_t polls = services->calls.size() + 1;
		ASSERT_TRUE(StepUntil([&] { return services->calls.size() == polls; }));
		StepFor(44s);
		EXPECT_EQ(services->calls.size(), polls) << failing;
	}
	EXPECT_EQ(log.Count("the listener failed"), 1);

	account->squad_Poll.StopPolling();
	const size_t polls = services->calls.size();
	StepFor(2min);
	EXPECT_EQ(services->calls.size(), polls);
}

} // namespace
