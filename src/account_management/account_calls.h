#pragma once

// The paths of the account service that only these pages call, and what they answer.

#include "common/basics/debug.h"
#include "engine/core/type_name.h"
#include "vessa/endpoints/endpoint.h"
#include "vessa/errors/errors.h"

namespace Vessa {
class VessaAccount;
}

namespace AccountScreens {

struct PasswordResetResponse {
	bool result = false;

	FIELDS(result)
};

struct EmailUpdateResponse {
	bool success = false;
	std::string email;

	FIELDS(success, email)
};

struct VessaSupportResponse {
	Vessa::LooseText caseName;

	FIELDS(Required(caseName))
};

struct VessaPloveUser {
	std::string email;

	FIELDS(email)
};

struct UserConsentStatus {
	bool showRecoveryCodePrompt = false;
	bool accountFlaggedForRemoval = false;

	FIELDS(showRecoveryCodePrompt, accountFlaggedForRemoval)
};

struct Subscriptions {
	static constexpr int32_t kSubscribed = 1;

	int32_t NEWS = 0;
	int32_t MARKETING = 0;

	FIELDS(NEWS, MARKETING)
};

struct MarketingResponse {
	Subscriptions marketing;

	FIELDS(Required(marketing))
};

// The games that an account is used in.
struct UserGames {
	static constexpr std::string_view kAppIdPrefix = "app:";

	// Ascending, each once.
	std::vector<int> GetGameIds() const;

	std::vector<std::string> games;

	FIELDS(games)
};

// Whether the service knows no account with that address and password.
bool IsWrongLogin(const Vessa::InvalidRequestException& refusal);

// Whether the account signs in with an address and a password.
bool HasPloveProvider(const Vessa::VessaAccount& account);

template <class T>
Task<T> ReadReply(std::string endpointPath, Task<std::string> reply)
{
	const std::string data = co_await reply;
	try {
		co_return Vessa::JsonValue::Parse(data).As<T>();
	} catch (const JsonError& error) {
		QMDebug::LogErrorFormat(
			"Can't parse {} from response data:\n{}\n\nException: {}", SimpleTypeName(typeid(T)), data, error.what());
		throw Vessa::NetworkException(endpointPath, "Failed deserializing response!");
	}
}

// A reply that is no T is logged, and becomes a NetworkException.
template <class T>
Task<T> Call(const Vessa::GenericEndpoint& endpoint, const std::string& endpointPath, const Vessa::Request& requestPayload = {})
{
	return ReadReply<T>(endpointPath, endpoint.Call(endpointPath, requestPayload));
}

} // namespace AccountScreens
