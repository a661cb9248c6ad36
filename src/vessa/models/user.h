#pragma once

#include "vessa/transfer/session.h"

namespace Vessa {

NAMED_ENUM(AuthProviderType, int32_t, APPLE_ARCADE, APPLE, EMAIL, EPIC, FACEBOOK, GAMECENTRE, GOOGLEPLAY, KONG, VESSA_CODE,
	NETFLIX, QMWEBSITE, PLAYSTATION, STEAM, XBOX, NINTENDO);

// What the service knows about an account.
struct UserModel {
	bool IsChild() const { return age == 1; }
	bool HasProvider(std::string_view provider) const;

	// Takes over a newer record of the same account. Going on- or offline alone does not count as a change.
	bool MixInPropertiesFrom(const UserModel& source);

	std::string vessaID;
	std::string shortCode;
	std::string displayName;
	std::string safeName;
	int32_t age = 0;
	int64_t ageTimestamp = 0;
	int32_t clan = 0;
	std::string country;
	std::string continent;
	int32_t avatar = 0;
	bool online = false;
	int32_t onlineApp = 0;
	int32_t access = 0;
	std::string xboxID;
	std::string psID;
	std::string recoveryCode;
	std::optional<Texts> providersAvailable;

	FIELDS(Named("qmapiID", vessaID), Named("shortcode", shortCode), displayName, safeName, age, Named("ageTS", ageTimestamp),
		clan, country, continent, avatar, online, onlineApp, access, xboxID, psID, recoveryCode, providersAvailable)
};

// The answer to a sign-in.
struct VessaAccountModel {
	UserModel user;
	SessionModel session;

	FIELDS(Required(user), session)
};

// An account without e-mail address, which only its recovery code leads back to.
struct ChildVessaAccountModel : VessaAccountModel {
	// Capitals, digits and hyphens; all else is dropped.
	static std::string NormaliseRecoveryCode(std::string_view text);
	static bool IsValidRecoveryCode(std::string_view text);

	// Turns the service's raw code into the one that the player types: the short code, a hyphen, the raw code.
	void GenerateRecoveryCode() { SetRecoveryCode(user.shortCode + '-' + recoveryCode); }
	void SetRecoveryCode(const std::string& fullRecoveryCode) { recoveryCode = user.recoveryCode = fullRecoveryCode; }

	std::string recoveryCode;

	// The service spells this key so.
	FIELDS_WITH_BASE(VessaAccountModel, Named("recoverCode", recoveryCode))
};

struct OnlineModel {
	bool isOnline = false;
	std::string playSession;
	MillisecondsSpan expiresIn;

	FIELDS(Named("hasSession", isOnline), Named("sessionID", playSession), expiresIn)
};

// Whether this device holds the account's one play session, and if not, who does.
struct SetPlaySessionResponse {
	struct OtherSession {
		std::string sessionID;
		int32_t expiresIn = 0;

		FIELDS(sessionID, expiresIn)
	};

	bool success = false;
	std::optional<OtherSession> otherSession;
};

struct OauthTokensModel {
	MaybeText facebook;
	MaybeText twitch;

	FIELDS(Named("fb", facebook), Named("tw", twitch))
};

} // namespace Vessa
