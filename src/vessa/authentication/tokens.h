/*
 * Defines the credentials a player can sign in with, behind one interface for creating, signing in
 * and linking. A provider hands out a token, Api or an account calls a method on it, and the token
 * chooses the endpoint that fits and fills in its own fields. Platforms that identify a player by
 * an id derive from PlatformToken and differ mainly in the endpoints they name; the rest implement
 * the calls themselves. The fields are filled in after construction, and TokenPtr points to a
 * constant token, so they have to be set before it is shared.
 */
#pragma once

#include "vessa/api.h"

namespace Vessa {

// A player's credential with one sign-in provider. What its provider cannot do throws NotImplementedException at once.
struct AuthenticationProviderToken {
	// The proof that goes with a platform's player id.
	static std::string HashV2(const std::string& input);

	// For the whole process; set by an Api whose options have one.
	static std::string rawSaltForV2Hash;

	// Virtual, because tokens are held and destroyed through pointers to this base.
	virtual ~AuthenticationProviderToken() = default;

	// What the provider knows the player by. Depending on the token this is an id, an email
	// address or the credential itself, so it is not fit for display or logs in general.
	virtual std::string PrimaryIdentifier() const = 0;
	virtual Task<UserModel> CreateVessaAccount(const Api& api) const = 0;
	virtual Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const = 0;
	// The default for providers without linking; KongToken and QMWebsiteToken rely on it.
	virtual Task<UserModel> LinkToVessaAccount(const VessaAccount&) const { throw NotImplementedException(); }

	// The name of an account that this token creates.
	MaybeText displayName;
};

using TokenPtr = std::shared_ptr<const AuthenticationProviderToken>;

// The player id of a platform, which travels with its confirmation.
class PlatformToken : public AuthenticationProviderToken {
public:
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;
	Task<UserModel> LinkToVessaAccount(const VessaAccount& account) const override;

protected:
	// The two pointers have to name the same platform's endpoints. The compiler checks their
	// types, not the match, so a mixed pair would create accounts on one platform and sign in on
	// another.
	PlatformToken(AuthProviderType provider, const User_CreatePlatform Api::* create, const User_LoginPlatform Api::* login)
		: provider(provider), create(create), login(login)
	{}

	// Sent with creating, signing in and linking. A platform that has a ticket overrides this, as
	// SteamToken does; for the others the field stays absent.
	virtual MaybeText SessionTicket() const { return std::nullopt; }

private:
	AuthProviderType provider;
	// Pointers to members, not to objects: they say which endpoint to use, and the Api is supplied
	// at the call. A token therefore needs no Api when it is made and works with any of them.
	const User_CreatePlatform Api::* create;
	const User_LoginPlatform Api::* login;
};

// The pattern for a further platform: name its provider type and its two endpoints, and return the
// player id.
struct AppleArcadeToken : PlatformToken {
	AppleArcadeToken() : PlatformToken(AuthProviderType::APPLE_ARCADE, &Api::user_CreateAppleArcade, &Api::user_LoginAppleArcade)
	{}
	std::string PrimaryIdentifier() const override { return id; }

	std::string id;
};

struct AppleToken : PlatformToken {
	AppleToken() : PlatformToken(AuthProviderType::APPLE, &Api::user_CreateApple, &Api::user_LoginApple) {}
	std::string PrimaryIdentifier() const override { return userID; }

	std::string userID;
};

struct GameCenterToken : PlatformToken {
	GameCenterToken() : PlatformToken(AuthProviderType::GAMECENTRE, &Api::user_CreateGameCentre, &Api::user_LoginGameCentre) {}
	std::string PrimaryIdentifier() const override { return id; }

	std::string id;
};

struct GooglePlayToken : PlatformToken {
	GooglePlayToken() : PlatformToken(AuthProviderType::GOOGLEPLAY, &Api::user_CreateGooglePlay, &Api::user_LoginGooglePlay) {}
	std::string PrimaryIdentifier() const override { return playerID; }

	std::string playerID;
};

struct NetflixToken : PlatformToken {
	NetflixToken() : PlatformToken(AuthProviderType::NETFLIX, &Api::user_CreateNetflix, &Api::user_LoginNetflix) {}
	std::string PrimaryIdentifier() const override { return id; }

	std::string id;
};

struct NintendoToken : PlatformToken {
	NintendoToken() : PlatformToken(AuthProviderType::NINTENDO, &Api::user_CreateNintendo, &Api::user_LoginNintendo) {}
	std::string PrimaryIdentifier() const override { return id; }

	std::string id;
};

// LinkToVessaAccount refuses this provider, and XboxToken's too, although both inherit the method.
struct PlaystationToken : PlatformToken {
	PlaystationToken() : PlatformToken(AuthProviderType::PLAYSTATION, &Api::user_CreatePlaystation, &Api::user_LoginPlaystation)
	{}
	std::string PrimaryIdentifier() const override { return playstationID; }

	std::string playstationID;
};

struct SteamToken : PlatformToken {
	SteamToken() : PlatformToken(AuthProviderType::STEAM, &Api::user_CreateSteam, &Api::user_LoginSteam) {}
	std::string PrimaryIdentifier() const override { return steamID; }
	// PlatformToken calls this through its virtual method, so the ticket reaches all three
	// requests. Left unset, it is sent as absent.
	MaybeText SessionTicket() const override { return sessionTicket; }

	std::string steamID;
	MaybeText sessionTicket;
};

struct XboxToken : PlatformToken {
	XboxToken() : PlatformToken(AuthProviderType::XBOX, &Api::user_CreateXbox, &Api::user_LoginXbox) {}
	std::string PrimaryIdentifier() const override { return xboxID; }

	std::string xboxID;
};

// Sends the address and password as they are, without the hash that platform ids get.
struct EmailToken : AuthenticationProviderToken {
	std::string PrimaryIdentifier() const override { return email; }
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;
	Task<UserModel> LinkToVessaAccount(const VessaAccount& account) const override;

	std::string email;
	std::string password;
};

// The access token is the sole credential, and the identifier as well, so the identifier changes
// whenever a new token is issued.
struct EpicToken : AuthenticationProviderToken {
	std::string PrimaryIdentifier() const override { return accessToken; }
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;
	Task<UserModel> LinkToVessaAccount(const VessaAccount& account) const override;

	std::string accessToken;
};

// As with EpicToken, the identifier is the token itself and not a lasting player id.
struct FacebookToken : AuthenticationProviderToken {
	std::string PrimaryIdentifier() const override { return token; }
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;
	Task<UserModel> LinkToVessaAccount(const VessaAccount& account) const override;

	std::string token;
};

// Needs both fields: the id says who the player is and the token goes with it as proof. Has no
// linking.
struct KongToken : AuthenticationProviderToken {
	std::string PrimaryIdentifier() const override { return userID; }
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;

	std::string userID;
	std::string gameAuthToken;
};

// Takes the same two values as KongToken, but goes to the endpoints named ReZO.
struct QMWebsiteToken : AuthenticationProviderToken {
	std::string PrimaryIdentifier() const override { return userID; }
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;

	std::string userID;
	std::string token;
};

// A linking code from a device that is signed in. It can only sign in.
struct VessaCodeToken : AuthenticationProviderToken {
	std::string PrimaryIdentifier() const override { return vessaCode; }
	Task<UserModel> CreateVessaAccount(const Api& api) const override;
	Task<VessaAccountModel> LoginToVessaAccount(const Api& api) const override;
	Task<UserModel> LinkToVessaAccount(const VessaAccount& account) const override;

	std::string vessaCode;
};

// The host's way to one platform's sign-in.
class IAuthenticationProvider {
public:
	virtual ~IAuthenticationProvider() = default;
	// Gives the token through a task, since asking a platform may take a while.
	virtual Task<TokenPtr> AskForAuthToken() = 0;
	virtual std::string GetIdWithProviderPrefixIfAuthenticated() const = 0;
};

using AuthenticationProvidersCollection = OrderedMap<AuthProviderType, std::shared_ptr<IAuthenticationProvider>>;

} // namespace Vessa
