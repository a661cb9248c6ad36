#include "support/services/fake_services.h"
#include "vessa/authentication/tokens.h"
#include "vessa/vessa_account.h"

using namespace Vessa;

namespace {

class Requests : public testing::Test {
protected:
	Requests()
	{
		services->intercept = [](auto&) { return FakeServices::Signed("{}"); };
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	const std::shared_ptr<Api> guest = FakeServices::MakeApi();
	const std::shared_ptr<Api> api = FakeServices::MakeApi();
	const std::shared_ptr<VessaAccount> account = api->InstantiateVessaAccount({.session = {"tok"}}).Result();
};

TEST_F(Requests, EveryEndpointPostsItsPathAndMembers)
{
	const Texts two = {"a", "b"};
	const JsonValue one = JsonValue::Of(1);
	const auto member = GuildMembershipState::IS_MEMBER;
	const auto open = LobbyInviteModel::InviteType::PUBLIC;
	const QuickMatch match = {"b", 4, {"r"}, OrderedMap<std::string, Texts>{{"k", {"x"}}}, 2, "f", "v", {"w"}, 1900us};
	MatchMakingParameters wanted;
	wanted.AddSearchBuckets(two)
		.SetBucket("b")
		.SetParameter("k", "v")
		.MustMatch("M", {"X"})
		.MustNotMatch("M", {"Y"})
		.MustMatch("M", {"Z"});

	struct Case {
		Task<> call;
		const char* path;
		const char* data;
	};
	const Case cases[] = {
		{api->user_CreateVessa.Call("e", "p", "n"), "/user/create/plove", R"({"username":"n","email":"e","password":"p"})"},
		{api->user_CreateReZO.Call("u", "t", "n"), "/user/create/rezo", R"({"userid":"u","displayName":"n","token":"t"})"},
		{api->user_CreateKong.Call("u", "t", "n"), "/user/create/kongregate", R"({"displayName":"n","userid":"u","token":"t"})"},
		{api->user_CreateFacebook.Call("t", "n"), "/user/create/facebook", R"({"displayName":"n","accessToken":"t"})"},
		{api->user_CreateEpic.Call("t", {}), "/user/create/epic", R"({"accessToken":"t","displayName":null})"},
		{api->user_CreateChild.Call(), "/user/create/anonymous", R"({})"},
		{api->user_LoginVessa.Call("e", "p"), "/user/login/plove", R"({"email":"e","password":"p"})"},
		{api->user_LoginReZO.Call("u", "t"), "/user/login/rezo", R"({"userid":"u","token":"t"})"},
		{api->user_LoginKong.Call("u", "t"), "/user/login/kongregate", R"({"userid":"u","token":"t"})"},
		{api->user_LoginFacebook.Call("t"), "/user/login/facebook", R"({"accessToken":"t"})"},
		{api->user_LoginEpic.Call("t"), "/user/login/epic", R"({"accessToken":"t"})"},
		{api->user_CreateSteam.Call("i", "c", "n", "t"), "/user/create/steam",
			R"({"username":"n","identifier":"i","confirmation":"c","sessionTicket":"t"})"},
		{api->user_LoginSteam.Call("i", "c"), "/user/login/steam",
			R"({"identifier":"i","confirmation":"c","sessionTicket":null})"},
		{api->user_LoginVessaCode.Call("c"), "/user/login/token", R"({"token":"c"})"},
		{api->user_LoginRecovery.Call("c"), "/user/login/recovery", R"({"token":"c"})"},
		{api->user_LoginSession.Call("e", "t"), "/user/login/session", R"({"encryptedSessionID":"e","sessionTicket":"t"})"},
		{api->user_SteamTicket.Call(Bytes{1, 171}), "/user/steam/ticket", R"({"sessionTicket":"01ab"})"},
		{api->user_Find.Call(two, User_Find::Method::Vessa_ID), "/user/search",
			R"({"method":"qmapiID","keys":["a","b"],"includeOnlineStatus":false})"},
		{account->user_Current.Call(), "/user/current", R"({})"},
		{account->user_Update.Call({.avatar = 3, .displayName = "n"}), "/user/update",
			R"({"age":null,"gender":null,"country":null,"displayName":"n","continent":null,"avatar":3})"},
		{account->user_DisplayNameCheck.Call("n"), "/user/displayname/check", R"({"displayName":"n"})"},
		{account->user_LinkEmail.Call("e", "p"), "/user/link/plove/session", R"({"email":"e","password":"p"})"},
		{account->user_LinkFacebook.Call("t"), "/user/link/facebook/session", R"({"accessToken":"t"})"},
		{account->user_LinkEpic.Call("t"), "/user/link/epic/session", R"({"accessToken":"t"})"},
		{account->user_LinkPlatform.Call(AuthProviderType::STEAM, "i", "c", "t"), "/user/link/provider/session",
			R"({"provider":"steam","identifier":"i","confirmation":"c","sessionTicket":"t"})"},
		{account->user_LinkGameCenterPlayerIDs.Call("o", "n"), "/user/link/gamecenter/merge", R"({"identifiers":["o","n"]})"},
		{account->user_GetVessaCode.Call(), "/user/create/token", R"({})"},
		{account->user_Delete.Call("c", User_Delete::ConfirmationType::SHORTCODE_CRC), "/user/delete",
			R"({"confirmation":"c","confirmationType":"SHORTCODE_CRC"})"},
		{account->user_CancelDelete.Call(), "/user/delete/cancel", R"({})"},
		{account->user_WebAuthToken.Call("d", "a"), "/user/webauth/token", R"({"destination":"d","additional":"a"})"},
		{account->user_AnonSendRecovery.Call("e"), "/user/anon/recovery/send", R"({"email":"e"})"},
		{account->user_SetOnline.Call(2900us, "s"), "/user/online", R"({"sessionID":"s","duration":2,"gamestate":null})"},
		{account->user_GetOnline.Call("i"), "/user/online/check", R"({"qmapiID":"i"})"},
		{account->user_CheckAndSetPlaySession.Call(1s, "g", true), "/user/online/singleSession",
			R"({"duration":1000,"gamestate":"g","makeCurrent":true})"},
		{account->user_GetGamestates.Call(), "/user/online/gamestate", R"({})"},

		{api->bank_GetWallet.Call("h", "w"), "/bank/balances", R"({"accountHolder":"h","wallets":["w"]})"},
		{api->bank_GetWalletMulti.Call(two, "w"), "/bank/balances/multi", R"({"accountHolders":["a","b"],"wallets":["w"]})"},
		{api->bank_SetWallet.Call("h", "w", "c", 5), "/bank/set",
			R"({"accountHolder":"h","wallets":{"w":{"c":5}},"returnBalances":false})"},
		{api->bank_AddToWallet.Call("h", "w", "c", -5, true), "/bank/update",
			R"({"accountHolder":"h","wallets":{"w":{"c":-5}},"returnBalances":true})"},
		{api->bank_ChangeWallets.ForPlayer("h")
				.WithWallet("w")
				.Add("a", 1)
				.Add("b", 2)
				.Add("a", 3)
				.Set("c", 4)
				.WithWallet("v")
				.Call(),
			"/bank/change",
			R"({"accountHolder":"h","changes":{"w":[{"action":"UPDATE","currencies":{"a":1,"b":2}},{"action":"UPDATE","currencies":{"a":3}},)"
			R"({"action":"SET","currencies":{"c":4}}],"v":[]},"returnBalances":false})"},
		{api->bank_PurchaseItem.Call("h", "i", 2), "/bank/purchase/item", R"({"accountHolder":"h","item":"i","quantity":2})"},
		{api->bank_PurchaseItem.Call("h", "i", 2, "", {"f", "t"}), "/bank/purchase/item",
			R"({"accountHolder":"h","item":"i","quantity":2,"from":"f","to":"t","referenceCode":""})"},
		{api->payment_NexusCreator.Call("c"), "/payment/nexus/creator", R"({"nexusCreator":"c"})"},

		{account->storage_Save.Call("f", "d"), "/storage/save/buffer",
			R"({"filename":"f","data":"d","options":{"metadata":null,"isPublic":true,"compress":false,"decode":false,)"
			R"("reducedRedundancy":false,"expiresIn":3600000,"render":"plain","contentType":"text/plain","ostrel":false}})"},
		{account->storage_Load.Call("f", "o"), "/storage/load", R"({"filename":"f","owner":"o","includeBody":false})"},
		{api->storage_SaveTemp.Call("i", "f", "d"), "/storage/save/temp",
			R"({"identifier":"i","filename":"f","data":"d","expiresIn":1209600000})"},
		{account->storage_SaveTransient.Call("f", "d"), "/storage/save/transient",
			R"({"filename":"f","data":"d","expiresIn":1209600000})"},

		{api->scores_GetNeighbours.Call("l", 3), "/leaderboard/neighbours",
			R"({"leaderboardID":"l","limit":3,"userID":"device"})"},
		{api->scores_GetRank.Call("l", "u"), "/leaderboard/rank", R"({"leaderboardID":"l","userID":"u"})"},
		{guest->scores_GetRank.Call("l"), "/leaderboard/anon/rank", R"({"leaderboardID":"l","userID":"device"})"},
		{api->scores_GetRanks.Call("l", two), "/leaderboard/ranks", R"({"leaderboardID":"l","userIDs":["a","b"]})"},
		{api->scores_GetScores.Call("l", two), "/leaderboard/scores",
			R"({"leaderboardID":"l","userIDs":["a","b"],"userID":"device"})"},
		{api->scores_GetTopX.Call("l", 3), "/leaderboard/top", R"({"leaderboardID":"l","limit":3})"},
		{api->scores_Set.Call("l", INT64_MAX, {}, "m", 1500ms, "u", ""), "/leaderboard/set",
			R"({"leaderboardID":"l","score":9007199254740991,"metadata":null,"setModifier":"m",)"
			R"("expiresIn":1500,"userID":"u","event":""})"},
		{account->social_Status.Call(), "/social/status", R"({})"},
		{account->social_Reconnect.Call(SocialLeaderboardProvider::TWITCH, "t"), "/social/reconnect",
			R"({"provider":"tw","accessToken":"t"})"},
		{account->social_GetLeaderboard.Call("t", "n"), "/social/leaderboard/get", R"({"type":"t","leaderboard":"n"})"},

		{account->pubSub_Read.Call("c", 5), "/pubsub/user/read", R"({"channel":"c","limit":5,"lastUpdated":0})"},
		{account->pubSub_Global_Read.Call("c", 5, 7), "/pubsub/global/read", R"({"channel":"c","limit":5,"lastUpdated":7})"},
		{account->pubSub_Send.Call({"c"}, "p", "r"), "/pubsub/user/send",
			R"({"channels":["c"],"messageData":{"payload":"p"},"expiresIn":3600000,"isPublic":true,"type":1000,"to":"r"})"},
		{account->pubSub_Global_Send.Call({"c"}, "p", {{{"k", one}}, 1s, 2}), "/pubsub/global/send",
			R"({"channels":["c"],"messageData":{"k":1,"payload":"p"},"expiresIn":1000,"isPublic":true,"type":2})"},
		{account->pubSub_Remove.Call("m"), "/pubsub/user/remove", R"({"message":"m"})"},
		{account->pubSub_Global_Remove.Call("m"), "/pubsub/global/remove", R"({"message":"m"})"},
		{account->pubSub_Global_Remove.Call(two), "/pubsub/global/remove/multi", R"({"messages":["a","b"]})"},
		{account->pubSub_Global_Wipe.Call("c"), "/pubsub/global/wipe", R"({"channel":"c"})"},
		{account->support_GiftCodeRedeem.Call("g", true), "/support/giftcode/redeem",
			R"({"giftCode":"g","sendPubsubMessageOnRedeem":true})"},
		{api->utils_GetTime.Call(), "/utility/time", R"({})"},
		{account->utils_ESCreate.Call("i", one), "/utility/es/create", R"({"index":"i","payload":1})"},
		{account->utils_ESUpdate.Call("i", "d", {{"k", "v"}}), "/utility/es/update",
			R"({"index":"i","id":"d","modify":{"k":"v"},"skipQueue":false})"},
		{api->utils_ESSearch.Call("i", "q", 1, 2, "h"), "/utility/es/search",
			R"({"index":"i","query":"q","limit":1,"offset":2,"hint":"h","options":{}})"},
		{api->utils_ESFullSearch.Call("i", one, {}, 1, 2, "h"), "/utility/es/search/full",
			R"({"index":"i","query":1,"options":null,"limit":1,"offset":2,"hint":"h"})"},

		{account->friends_Request.Call("f"), "/friends/request", R"({"friendqmapiID":"f"})"},
		{account->friends_Accept.Call("f"), "/friends/accept", R"({"friendqmapiID":"f"})"},
		{account->friends_Remove.Call("f"), "/friends/reject", R"({"friendqmapiID":"f"})"},
		{account->friends_Block.Call("f"), "/friends/block", R"({"friendqmapiID":"f"})"},
		{account->friends_Update.Call("f", FriendStatus::FRIENDS), "/friends/update", R"({"friendqmapiID":"f","status":3})"},
		{account->friends_SetGameState.Call({{"k", one}}), "/friends/status", R"({"status":{"k":1},"expiresIn":120000})"},
		{account->friends_Settings.Call("s", FriendSetting::off), "/friends/settings", R"({"setting":"s","value":"off"})"},
		{account->friends_List.Call(), "/friends/list", R"({})"},
		{account->invitation_Send.Call("f", "t", "m"), "/friends/invite/send",
			R"({"friendqmapiID":"f","type":"t","metadata":"m","expiresIn":604800000.0})"},
		{account->invitation_Get.Call({"t"}), "/friends/invite/get", R"({"types":["t"]})"},
		{account->invitation_Remove.Call("t", "u"), "/friends/invite/remove", R"({"type":"t","uuid":"u"})"},

		{api->guild_GetInfo.Call("g"), "/guild/get/id/multi", R"({"guildIDs":["g"],"errorOnMissing":false})"},
		{api->guild_GetInfoByName.Call("n"), "/guild/get/name", R"({"name":"n"})"},
		{api->guild_ListAll.Call({GuildStatus::OPEN, GuildStatus::FILTERED}, true, 9), "/guild/list",
			R"({"validStatus":["OPEN","FILTERED"],"showFull":true,"maximumGuilds":9})"},
		{api->guild_Search.Call("q", 1, 2), "/guild/search", R"({"searchQuery":"q","limit":1,"offset":2})"},
		{api->guild_CheckName.Call("n"), "/guild/valid/name", R"({"name":"n"})"},
		{api->guild_GetMember.Call("m"), "/guild/get/member", R"({"qmapiID":"m"})"},
		{api->guild_GenerateName.Call(), "/guild/valid/name/generator", R"({})"},
		{account->guild_Create.Call("n", GuildStatus::CLOSED, 9, "t"), "/guild/create",
			R"({"name":"n","status":"CLOSED","maximumMembers":9,"tagline":"t"})"},
		{account->guild_Update.Call({.guildID = "g", .name = "n"}), "/guild/update",
			R"({"guildID":"g","name":"n","status":"UNKNOWN","maximumMembers":0,"tagline":""})"},
		{account->guild_UpdateOwner.Call("g", "o"), "/guild/owner/update", R"({"guildID":"g","newOwnerID":"o"})"},
		{account->guild_Join.Call("g"), "/guild/members/join", R"({"guildID":"g"})"},
		{account->guild_AcceptMember.Call("g", "m", true), "/guild/members/accept",
			R"({"guildID":"g","qmapiID":"m","accept":true})"},
		{account->guild_RemoveMember.Call("g", "m"), "/guild/members/remove",
			R"({"guildID":"g","qmapiID":"m","allowDisband":false})"},
		{account->guild_FindMembers.Call("g", two), "/guild/members/find", R"({"guildID":"g","qmapiIDs":["a","b"]})"},
		{account->guild_ListMembers.Call("g", 1, 2), "/guild/members/list", R"({"guildID":"g","limit":1,"offset":2})"},
		{account->guild_ListMembers.Call("g", 1, 2, member, GuildMembershipState::MAXIMUM), "/guild/members/list/filter",
			R"({"guildID":"g","limit":1,"offset":2,"permissionMin":8,"permissionMax":2147483647})"},
		{account->guild_UpdatePermissions.Call("g", "m", member), "/guild/members/permissions",
			R"({"guildID":"g","qmapiID":"m","permissions":8})"},
		{account->guild_Member_AddPermissions.Call("g", "m", member), "/guild/members/permissions/add",
			R"({"guildID":"g","qmapiID":"m","permissions":8})"},
		{account->guild_Member_RemovePermissions.Call("g", "m", member), "/guild/members/permissions/remove",
			R"({"guildID":"g","qmapiID":"m","permissions":8})"},
		{account->guild_GetInvitationCode.Call(), "/guild/members/code", R"({})"},
		{account->guild_GetInvitationCode.Call(5), "/guild/members/code", R"({"uses":5})"},

		{api->reZO_GetGameStore.Call("g"), "/rezo/game/store", R"({"gameName":"g"})"},
		{api->reZO_GetUserInfo.Call("u"), "/rezo/user/info", R"({"userid":"u"})"},
		{api->reZO_GetUserInventory.Call("u", "g"), "/rezo/user/inventory", R"({"userid":"u","gameName":"g"})"},
		{api->reZO_ItemBuy.Call("u", 42, "t"), "/rezo/user/item/buy", R"({"userid":"u","itemid":"42","itemtag":"t"})"},
		{api->reZO_ItemConsume.Call("u", "i"), "/rezo/user/item/consume", R"({"userid":"u","itemuuid":"i"})"},
		{api->reZO_SetAchievement.Call("u", 7, "g", 50), "/rezo/user/achievement/set",
			R"({"userid":"u","achid":"7","gamename":"g","perc":50})"},

		{api->matchmaking_Quick.Play.Call({"b"}, "p"), "/matchmaking/play", R"({"bucket":"b","score":0,"identifier":"p"})"},
		{api->matchmaking_Quick.Play.Call(match, "p"), "/matchmaking/play",
			R"({"bucket":"b","score":4,"identifier":"p","faction":"f","matchmakingVersion":"v","restrictions":["r"],)"
			R"("matchmakingVersionArray":["w"],"filter":{"k":["x"]},"maxPlayers":2,"timeWaited":1})"},
		{account->matchmaking_Quick.Play.Call(match), "/matchmaking/play",
			R"({"bucket":"b","score":4,"restrictions":["r"],"faction":"f","filter":{"k":["x"]},"maxPlayers":2})"},
		{api->matchmaking_Quick.Cancel.Call(match, "p"), "/matchmaking/play/cancel",
			R"({"bucket":"b","identifier":"p","restrictions":["r"],"faction":"f","maxPlayers":2})"},
		{account->matchmaking_Quick.Cancel.Call({"b"}), "/matchmaking/play/cancel", R"({"bucket":"b"})"},
		{api->matchmaking.Create.Call(wanted), "/matchmaking/create",
			R"({"maxPlayers":2,"bucket":"b","metadata":{"k":"v"},"expiresIn":120000,"unique":false,"prettyName":false,)"
			R"("enforcePlayerCount":true,"onCellConnection":false,"joinGroup":false})"},
		{api->matchmaking.Find.Call(wanted, "u"), "/matchmaking/find",
			R"({"buckets":["b"],"maxPlayers":2,"maxRetries":4,"retryDelay":25,"excludeMatches":[],)"
			R"("metadataFilter":[{"parameter":"M","excludedValues":["Y"],"allowedValues":["X","Z"]}]})"},
		{api->matchmaking.FindLocal.Call(), "/matchmaking/find/local", R"({})"},
		{guest->matchmaking.Join.Call("m", 4), "/matchmaking/anon/join",
			R"({"matchID":"m","maxPlayers":4,"expiresIn":120000,"leaveMatchIn":120000,"joinGroup":false})"},
		{api->matchmaking.Leave.Call("m"), "/matchmaking/leave", R"({"matchID":"m","playerGlobalID":"device"})"},
		{api->matchmaking.Leave.Call("m", "p"), "/matchmaking/anon/leave", R"({"matchID":"m","playerGlobalID":"p"})"},
		{guest->matchmaking.Leave.Call("m"), "/matchmaking/anon/leave", R"({"matchID":"m","playerGlobalID":"device"})"},
		{api->matchmaking.Purge.Call("m"), "/matchmaking/purge", R"({"matchID":"m"})"},
		{api->matchmaking.Migrate.Call("m", "a", "b"), "/matchmaking/migrate",
			R"({"matchID":"m","previousBucket":"a","newBucket":"b"})"},
		{api->matchmaking.Region.Call(), "/matchmaking/region", R"({})"},
		{api->matchmaking.Delete.Call("m"), "/matchmaking/remove", R"({"matchID":"m"})"},
		{api->matchmaking.GetInfo.Call("m"), "/matchmaking/get", R"({"matchID":"m"})"},
		{api->matchmaking.GetGroups.Call(two, {}), "/matchmaking/group/get", R"({"groups":["a","b"],"events":[]})"},
		{api->matchmaking.JoinGroup.Call(two, 4, "e"), "/matchmaking/group/join",
			R"({"groups":["a","b"],"maxPlayers":4,"eventID":"e"})"},
		{api->matchmaking.SendInvites.Call("m", "d", two, open), "/matchmaking/invite/set",
			R"({"matchID":"m","providerIds":["a","b"],"type":"public","metadata":"d","expiresIn":300000})"},
		{api->matchmaking.GetInvites.Call(two, open), "/matchmaking/invite/get", R"({"providerIds":["a","b"],"type":"public"})"},
		{api->matchmaking.RemoveInvites.Call("m", "r", open), "/matchmaking/invite/remove",
			R"({"matchID":"m","providerId":"r","type":"public"})"},
		{api->matchmaking.SwarmFind.Call({two, "g", SwarmScaleRule{"n", "v"}}), "/matchmaking/swarm/find",
			R"({"mmv":["a","b"],"gameMode":"g","scaleRule":{"annotationName":"n","annotationValue":"v"},"preferredSwarm":null})"},
		{api->matchmaking.UpdateMetadata.Call("m", "o", {{"k", one}}), "/matchmaking/metadata/update",
			R"({"matchID":"m","owner":"o","metadata":{"k":1}})"},

		{account->squad_Create.Call(SquadMatchmakingParameters::ForVersion("v")), "/fl/party/create",
			R"({"partyType":"normal",)"
			R"("matchmakingParameters":{"metadata":{"MM_VERSION":"v"},"additionalData":null,"countryCode":null}})"},
		{account->squad_Join.Call("s"), "/fl/party/join", R"({"partyID":"s"})"},
		{account->squad_Kick.Call("s", "m"), "/fl/party/kick", R"({"partyID":"s","qmapiID":"m"})"},
		{account->squad_Leave.Call(), "/fl/party/leave", R"({})"},
		{account->squad_Matchmaking.Call(two, "g", {}), "/fl/party/matchmaking",
			R"({"mmv":["a","b"],"gameMode":"g","preferredSwarm":[]})"},
		{account->squad_Poll.CallImmediate(), "/fl/party/poll", R"({"updateKey":""})"},
	};

	ASSERT_EQ(services->calls.size(), std::size(cases));
	auto sent = services->calls.begin();
	for (const Case& each : cases) {
		EXPECT_EQ(sent->path, each.path);
		EXPECT_EQ(sent->data, each.data) << each.path;
		++sent;

		// An empty reply may not be enough, but it must end every call.
		each.call.IgnoreFailure();
		EXPECT_TRUE(StepUntil([&] { return each.call.IsDone(); })) << each.path;
	}
}

template <class Token>
TokenPtr WithId(std::string Token::* id)
{
	const auto token = std::make_shared<Token>();
	(*token).*id = "id";
	return token;
}

TEST_F(Requests, APlatformsTokenConfirmsItsIdOnThatPlatformsPaths)
{
	EXPECT_EQ(AuthenticationProviderToken::HashV2("id"), "b80bb7740288fda1f201890375a60c8f");
	FakeServices::MakeApi({.rawHashForV2ProviderConfirmations = "0123456789abc"});
	const std::string proof = R"("identifier":"id","confirmation":"v2-abd79226781c3ae9867c6c3ab158bc2f")";

	// The last word names the platform in a link, if it can be linked.
	const std::tuple<TokenPtr, std::string, std::string> cases[] = {
		{WithId(&AppleArcadeToken::id), "gcarcade", ""},
		{WithId(&AppleToken::userID), "apple", "apl"},
		{WithId(&GameCenterToken::id), "gamecenter", "gc"},
		{WithId(&GooglePlayToken::playerID), "googleplay", "gp"},
		{WithId(&NetflixToken::id), "netflix", "nf"},
		{WithId(&NintendoToken::id), "nintendo", ""},
		{WithId(&PlaystationToken::playstationID), "ps", ""},
		{WithId(&XboxToken::xboxID), "xbox", ""},
	};
	const auto sentBy = [&](Task<> call) {
		call.IgnoreFailure();
		return services->calls.back().path + ' ' + services->calls.back().data;
	};
	for (const auto& [token, word, code] : cases) {
		EXPECT_EQ(sentBy(token->CreateVessaAccount(*api)), "/user/create/" + word + R"( {"username":null,)" + proof + '}');
		EXPECT_EQ(sentBy(token->LoginToVessaAccount(*api)), "/user/login/" + word + " {" + proof + '}');
		if (code.empty())
			EXPECT_THROW(token->LinkToVessaAccount(*account), std::logic_error);
		else
			EXPECT_EQ(sentBy(token->LinkToVessaAccount(*account)),
				fmt::format(R"(/user/link/provider/session {{"provider":"{}",{},"sessionTicket":null}})", code, proof));
	}
}

} // namespace
