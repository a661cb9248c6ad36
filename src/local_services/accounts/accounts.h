#pragma once

#include "engine/core/json_fwd.h"
#include "local_services/accounts/users.h"
#include "local_services/call.h"
#include "local_services/local_services.h"
#include "local_services/throttle.h"

namespace Local {

// The paths that make an account, lead into one, or ask for its password.
class Accounts final : public Module {
public:
	static constexpr TimeSpan kLinkingCodeLife = 10min;
	static constexpr TimeSpan kRemovalDelay = std::chrono::days(14);

	explicit Accounts(LocalServices& services);

	void Step() override;

private:
	// Two lists of words; a name is one of each.
	struct NameParts {
		Vessa::Texts first;
		Vessa::Texts second;

		FIELDS(Required(first), Required(second))
	};

	Task<Json> CreateWithEmail(Call call);
	Task<Json> CreateForChild(Call call);
	Task<Json> LogInWithEmail(Call call);
	Task<Json> LogInWithCode(Call call);
	Task<Json> ChangeEmail(Call call);
	Task<Json> AskForRemoval(Call call);
	Json CreateLinkingCode(const Call& call);

	Json Welcome(const Users::Newcomer& newcomer, DateTime now);
	Json SignIn(const std::string& account);
	Task<bool> IsOwnPassword(Call call, std::string password);

	// The name is whatever the caller gave for the account, if there is one. Neither the time nor the refusals tell whether.
	Task<bool> IsPasswordOf(std::optional<std::string> account, std::string name, std::string peer, std::string password);
	std::string RandomName() const;

	LocalServices& services;
	Database& database = services.database;
	const NameParts nameParts;
	TimeSpan nextCleaning = {};

	// By the caller's address.
	Throttle creations;
	Throttle passwordRequests{30, 2s};

	// By the account whose password is tried and the caller's address together, so that nobody locks the owner out; and, against
	// many callers at once, by the account alone.
	Throttle wrongPasswords{10, 30s};
	Throttle wrongPasswordsOfAll{1000, 1s};
};

} // namespace Local
