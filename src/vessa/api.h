/*
 * Gathers the service's calls as constant members of one object, so that a caller writes
 * api.bank_GetWallet.Call(...). The endpoints are built from one EndpointBase over one Connection,
 * which holds the options and the current session; replacing the session there changes what later
 * requests carry without rebuilding an endpoint. Members are initialised in the order of their
 * declaration, so that order matters here. Requests run through the transport in the options,
 * which also reports their outcome to onlineUtility.
 */
#pragma once

#include "vessa/endpoints/bank.h"
#include "vessa/endpoints/guild.h"
#include "vessa/endpoints/matchmaking.h"
#include "vessa/endpoints/messages.h"
#include "vessa/endpoints/scores.h"
#include "vessa/endpoints/sign_in.h"
#include "vessa/endpoints/storage.h"
#include "vessa/endpoints/user.h"
#include "vessa/endpoints/web_site.h"
#include "vessa/net/online_utility.h"

namespace Vessa {

// Declared, not included: tokens.h includes this header, and references and shared pointers in
// declarations do not need the full types.
struct AuthenticationProviderToken;
class VessaAccount;

// The root of the account service's client: it signs in, and holds every endpoint that needs no account. Own it by a shared_ptr.
class Api : public KeptByTasks {
	// The endpoints below are made from these, so they come first.
	const std::shared_ptr<Connection> connection;
	// Reads connection, so it has to stay below it, and the public endpoints in turn have to stay
	// below this line.
	const EndpointBase endpoint{connection};

public:
	// Which application and build is asking.
	struct Parameters {
		int32_t appID = 0;
		int32_t skuID = 0;
		std::string skuSignature;
	};

	// Has no endpoint of its own, unlike the lobby system; its two calls are built one by one
	// where matchmaking_Quick is declared.
	struct Matchmaking_QuickMatchSystem {
		const Matchmaking_Play Play;
		const Matchmaking_Cancel Cancel;
	};

	struct Matchmaking_LobbySystem {
		// First, because the initialisers below read it. A caller gives this one value and the
		// calls are made from it.
		const EndpointBase endpoint;
		const Matchmaking_Create Create{endpoint};
		const Matchmaking_Find Find{endpoint};
		const Matchmaking_FindLocal FindLocal{endpoint};
		const Matchmaking_Join Join{endpoint};
		const Matchmaking_Leave Leave{endpoint};
		const Matchmaking_Purge Purge{endpoint};
		const Matchmaking_Migrate Migrate{endpoint};
		const Matchmaking_Region Region{endpoint};
		const Matchmaking_Delete Delete{endpoint};
		const Matchmaking_GetInfo GetInfo{endpoint};
		const Matchmaking_GetGroups GetGroups{endpoint};
		const Matchmaking_JoinGroup JoinGroup{endpoint};
		const Matchmaking_SendInvites SendInvites{endpoint};
		const Matchmaking_GetInvites GetInvites{endpoint};
		const Matchmaking_RemoveInvites RemoveInvites{endpoint};
		const Matchmaking_Swarm_Find SwarmFind{endpoint};
		const Matchmaking_UpdateMetadata UpdateMetadata{endpoint};
	};

	Api(std::string noVessaID, Parameters parameters, ApiOptions options = {});
	// A copy would share the connection, so signing in or out on one would change the other's
	// session.
	Api(const Api&) = delete;

	const ApiOptions& Options() const { return connection->options; }
	Environments Environment() const { return Options().environment; }
	const std::string& NoVessaID() const { return connection->authority.noVessaID; }

	// Timeouts and the transfer switch belong to the transport. When the host passes the same
	// factory to several clients, a change here reaches them as well.
	TimeSpan TimeoutForNextRequest() const { return Transport().TimeoutForNextRequest(); }
	void SetTimeoutForNextRequest(TimeSpan timeout) { Transport().SetTimeoutForNextRequest(timeout); }
	bool DataTransferIsDisabled() const { return Transport().IsDisabled; }
	void SetDataTransferIsDisabled(bool disabled) { Transport().IsDisabled = disabled; }

	// Creates the token's account, unless there is one or its provider cannot.
	Task<> TrySignUp(const AuthenticationProviderToken& token) const;
	// Changes nothing on the connection: requests carry the new session once
	// InstantiateVessaAccount has been given the model.
	Task<VessaAccountModel> SignIn(const AuthenticationProviderToken& token) const;

	// From now on, every request carries this account's session.
	Task<std::shared_ptr<VessaAccount>> InstantiateVessaAccount(VessaAccountModel model);

	// From now on, requests carry no session.
	void ForgetSession();

	// Asks the server and stores the answer. If the call fails, the former time stays.
	Task<DateTime> RefreshServerTime();
	// Empty until a RefreshServerTime has succeeded. It is the time of that answer and does not
	// run on by itself.
	std::optional<DateTime> ServerTime() const { return serverTime; }

	// Asks for the server's time when no request has ended lately.
	Task<bool> IsOnline(TimeSpan checkIfNotCheckedWithin);
	// With no online moment known this gives the largest TimeSpan, so a test such as "more than 30
	// seconds" counts that as offline without a case of its own.
	TimeSpan TimeSinceLastOnline() const { return onlineUtility->TimeSinceOnline().value_or(TimeSpan::max()); }
	Event<>& BackOnlineEvent() { return onlineUtility->BackOnlineEvent; }

	// Declared after connection, whose initialiser still reads the parameters before they are
	// moved into this member.
	const Parameters apiParameters;

	const GenericEndpoint genericEndpoint{endpoint};
	const Utils_GetTime utils_GetTime{endpoint};
	const Utils_ESSearch utils_ESSearch{endpoint};
	const Utils_ESFullSearch utils_ESFullSearch{endpoint};

	const Guild_GetInfo guild_GetInfo{endpoint};
	const Guild_ListAll guild_ListAll{endpoint};
	const Guild_GetInfoByName guild_GetInfoByName{endpoint};
	const Guild_Search guild_Search{endpoint};
	const Guild_CheckName guild_CheckName{endpoint};
	const Guild_GetMember guild_GetMember{endpoint};
	const Guild_GenerateName guild_GenerateName{endpoint};

	const User_Find user_Find{endpoint};
	const User_CreateChild user_CreateChild{endpoint};
	const User_CreateVessa user_CreateVessa{endpoint};
	const User_CreateReZO user_CreateReZO{endpoint};
	const User_CreateKong user_CreateKong{endpoint};
	const User_CreateFacebook user_CreateFacebook{endpoint};
	const User_CreateEpic user_CreateEpic{endpoint};
	// One class serves several platforms, told apart by the name given here. The login endpoint of
	// the same platform has to carry the same name, as "googleplay" does in both, and
	// PlatformToken picks such a pair by pointers to these members.
	const User_CreatePlatform user_CreateGooglePlay{endpoint, "googleplay"};
	const User_CreatePlatform user_CreateGameCentre{endpoint, "gamecenter"};
	const User_CreatePlatform user_CreateSteam{endpoint, "steam"};
	const User_CreatePlatform user_CreateXbox{endpoint, "xbox"};
	const User_CreatePlatform user_CreatePlaystation{endpoint, "ps"};
	const User_CreatePlatform user_CreateApple{endpoint, "apple"};
	const User_CreatePlatform user_CreateAppleArcade{endpoint, "gcarcade"};
	const User_CreatePlatform user_CreateNetflix{endpoint, "netflix"};
	const User_CreatePlatform user_CreateNintendo{endpoint, "nintendo"};

	const User_LoginVessa user_LoginVessa{endpoint};
	// These two send a user id with a token, while the access token logins below send the token
	// alone.
	const User_LoginSite user_LoginReZO{endpoint, "rezo"};
	const User_LoginSite user_LoginKong{endpoint, "kongregate"};
	const User_LoginAccessToken user_LoginFacebook{endpoint, "facebook"};
	const User_LoginAccessToken user_LoginEpic{endpoint, "epic"};
	const User_LoginPlatform user_LoginGooglePlay{endpoint, "googleplay"};
	const User_LoginPlatform user_LoginGameCentre{endpoint, "gamecenter"};
	const User_LoginPlatform user_LoginSteam{endpoint, "steam"};
	const User_LoginPlatform user_LoginXbox{endpoint, "xbox"};
	const User_LoginPlatform user_LoginPlaystation{endpoint, "ps"};
	const User_LoginPlatform user_LoginApple{endpoint, "apple"};
	const User_LoginPlatform user_LoginAppleArcade{endpoint, "gcarcade"};
	const User_LoginPlatform user_LoginNetflix{endpoint, "netflix"};
	const User_LoginPlatform user_LoginNintendo{endpoint, "nintendo"};
	const User_LoginVessaCode user_LoginVessaCode{endpoint};
	// Goes out under the current session. CreateSession builds a separate one for renewals, over a
	// connection of its own.
	const User_LoginSession user_LoginSession{endpoint};
	const User_LoginRecovery user_LoginRecovery{endpoint};
	const User_RefreshSession user_RefreshSession{endpoint};
	const User_SteamTicket user_SteamTicket{endpoint};

	const ReZO_GetGameStore reZO_GetGameStore{endpoint};
	const ReZO_GetUserInfo reZO_GetUserInfo{endpoint};
	const ReZO_GetUserInventory reZO_GetUserInventory{endpoint};
	const ReZO_ItemBuy reZO_ItemBuy{endpoint};
	const ReZO_ItemConsume reZO_ItemConsume{endpoint};
	const ReZO_SetAchievement reZO_SetAchievement{endpoint};

	const Bank_GetWallet bank_GetWallet{endpoint};
	const Bank_GetWalletMulti bank_GetWalletMulti{endpoint};
	// This and the next member share a class and differ in the path alone, so the path decides
	// which operation a call performs.
	const Bank_WriteWallet bank_SetWallet{endpoint, "/bank/set"};
	const Bank_WriteWallet bank_AddToWallet{endpoint, "/bank/update"};
	const Bank_PurchaseItem bank_PurchaseItem{endpoint};
	const Bank_ChangeWallets bank_ChangeWallets{endpoint};
	const Payment_NexusCreator payment_NexusCreator{endpoint};
	const Storage_SaveTemp storage_SaveTemp{endpoint};

	const Scores_GetNeighbours scores_GetNeighbours{endpoint};
	const Scores_GetRank scores_GetRank{endpoint};
	const Scores_GetRanks scores_GetRanks{endpoint};
	const Scores_GetScores scores_GetScores{endpoint};
	const Scores_GetTopX scores_GetTopX{endpoint};
	const Scores_Set scores_Set{endpoint};

	// The inner braces are one endpoint each, in the order Play, Cancel.
	const Matchmaking_QuickMatchSystem matchmaking_Quick{{endpoint}, {endpoint}};
	const Matchmaking_LobbySystem matchmaking{endpoint};

private:
	// The constructor fills in a factory when the options have none, so the pointer is set before
	// a method can run.
	HttpRequestFactory& Transport() const { return *Options().httpRequestFactory; }
	Task<std::shared_ptr<Session>> CreateSession(SessionModel model) const;

	// Shared because the transport's status callback holds it too and may outlive this object.
	const std::shared_ptr<OnlineUtility> onlineUtility = std::make_shared<OnlineUtility>();
	std::optional<DateTime> serverTime;
};

} // namespace Vessa
