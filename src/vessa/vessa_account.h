#pragma once

#include "engine/core/event.h"
#include "vessa/endpoints/friends.h"
#include "vessa/endpoints/guild.h"
#include "vessa/endpoints/matchmaking.h"
#include "vessa/endpoints/messages.h"
#include "vessa/endpoints/scores.h"
#include "vessa/endpoints/squad.h"
#include "vessa/endpoints/storage.h"
#include "vessa/endpoints/user.h"

namespace Vessa {

struct AuthenticationProviderToken;

// A signed-in account, with every endpoint that acts for it. The Api makes it.
class VessaAccount : public KeptByTasks {
	// The endpoints below are made from this, so it comes first.
	const EndpointBase endpoint;

public:
	struct Matchmaking_QuickMatchSystem {
		const Matchmaking_Play_LoggedIn Play;
		const Matchmaking_Cancel_LoggedIn Cancel;
	};

	VessaAccount(UserModel user, const std::shared_ptr<Connection>& connection);

	const UserModel& Info() const { return info; }
	const std::string& DisplayName() const { return info.displayName; }
	bool IsPersonalAccount() const { return info.IsChild(); }

	const std::string& SessionID() const { return session->Token(); }
	bool HasPreviouslyUsedSessionID(const std::string& sessionID) const { return session->HasUsed(sessionID); }
	bool SessionWasRejected() const { return session->wasRejected; }

	// All that is needed to make this account again.
	VessaAccountModel GetModel() const { return {info, session->Model()}; }

	Task<> UpdateDisplayName(const std::string& newDisplayName);
	Task<> RefreshInfo();
	Task<> LinkNewAuthProvider(const AuthenticationProviderToken& token);

	// Merges a newer record of this account.
	void UpdateInfo(const UserModel& newInfo);

	// The player has written it down, so that no device needs to keep it.
	void ForgetRecoveryCode();

	const std::string id;

	// The record has changed.
	Event<VessaAccount&> ModifiedEvent;

	const Matchmaking_QuickMatchSystem matchmaking_Quick{{endpoint}, {endpoint}};

	const PubSub_Read pubSub_Read{endpoint, "/pubsub/user/read"};
	const PubSub_Send pubSub_Send{endpoint};
	const PubSub_Remove pubSub_Remove{endpoint};
	const PubSub_Read pubSub_Global_Read{endpoint, "/pubsub/global/read"};
	const PubSub_Global_Send pubSub_Global_Send{endpoint};
	const PubSub_Global_Wipe pubSub_Global_Wipe{endpoint};
	const PubSub_Global_Remove pubSub_Global_Remove{endpoint};

	const Storage_Save storage_Save{endpoint};
	const Storage_Load storage_Load{endpoint};
	const Storage_SaveTransient storage_SaveTransient{endpoint};

	const Guild_Create guild_Create{endpoint};
	const Guild_AcceptMember guild_AcceptMember{endpoint};
	const Guild_FindMembers guild_FindMembers{endpoint};
	const Guild_Join guild_Join{endpoint};
	const Guild_ListMembers guild_ListMembers{endpoint};
	const Guild_RemoveMember guild_RemoveMember{endpoint};
	const Guild_Update guild_Update{endpoint};
	const Guild_UpdatePermissions guild_UpdatePermissions{endpoint, "/guild/members/permissions"};
	const Guild_UpdatePermissions guild_Member_AddPermissions{endpoint, "/guild/members/permissions/add"};
	const Guild_UpdatePermissions guild_Member_RemovePermissions{endpoint, "/guild/members/permissions/remove"};
	const Guild_UpdateOwner guild_UpdateOwner{endpoint};
	const Guild_GetInvitationCode guild_GetInvitationCode{endpoint};

	const User_SetOnline user_SetOnline{endpoint};
	const User_GetOnline user_GetOnline{endpoint};
	const User_CheckAndSetPlaySession user_CheckAndSetPlaySession{endpoint};
	const User_GetGamestates user_GetGamestates{endpoint};
	const User_Current user_Current{endpoint};
	const User_DisplayNameCheck user_DisplayNameCheck{endpoint};
	const User_Update user_Update{endpoint};
	const User_LinkFacebook user_LinkFacebook{endpoint};
	const User_LinkEpic user_LinkEpic{endpoint};
	const User_LinkEmail user_LinkEmail{endpoint};
	const User_LinkPlatform user_LinkPlatform{endpoint};
	const User_LinkGameCenterPlayerIDs user_LinkGameCenterPlayerIDs{endpoint};
	const User_GetVessaCode user_GetVessaCode{endpoint};
	const User_Delete user_Delete{endpoint};
	const User_CancelDelete user_CancelDelete{endpoint};
	const User_WebAuthToken user_WebAuthToken{endpoint};
	const User_AnonSendRecovery user_AnonSendRecovery{endpoint};

	const Social_Status social_Status{endpoint};
	const Social_Reconnect social_Reconnect{endpoint};
	const Social_GetLeaderboard social_GetLeaderboard{endpoint};

	const Friends_Action friends_Request{endpoint, "/friends/request"};
	const Friends_Action friends_Accept{endpoint, "/friends/accept"};
	const Friends_Action friends_Remove{endpoint, "/friends/reject"};
	const Friends_Action friends_Block{endpoint, "/friends/block"};
	const Friends_List friends_List{endpoint};
	const Friends_Update friends_Update{endpoint};
	const Friends_SetGameState friends_SetGameState{endpoint};
	const Friends_Settings friends_Settings{endpoint};
	const Invitation_Send invitation_Send{endpoint};
	const Invitation_Get invitation_Get{endpoint};
	const Invitation_Remove invitation_Remove{endpoint};

	const Utils_ESCreate utils_ESCreate{endpoint};
	const Utils_ESUpdate utils_ESUpdate{endpoint};
	const Support_GiftCodeRedeem support_GiftCodeRedeem{endpoint};

	const Squad_Create squad_Create{endpoint};
	const Squad_Join squad_Join{endpoint};
	const Squad_Kick squad_Kick{endpoint};
	const Squad_Leave squad_Leave{endpoint};
	const Squad_Matchmaking squad_Matchmaking{endpoint};
	Squad_Poll squad_Poll{endpoint};

private:
	UserModel info;
	const std::shared_ptr<Session> session;
};

} // namespace Vessa
