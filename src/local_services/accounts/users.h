#pragma once

#include "local_services/database.h"
#include "local_services/options.h"
#include "vessa/models/user.h"

// The table "accounts", whose key is the account's id.
namespace Local::Users {

constexpr size_t kShortCodeLength = 6;

struct Newcomer {
	// Without one, the account is a child's, and its recovery code takes the place of a password.
	Vessa::MaybeText email;
	std::string passwordHash;
	std::string displayName;
	std::string safeName;
};

void Declare(Database& database);

// Gives the new account's id.
std::string Create(Database& database, const Newcomer& newcomer, DateTime now);

bool Exists(Database& database, std::string_view account);

// The whole record, for its owner. Refuses the session when the account is gone.
Vessa::UserModel Get(Database& database, std::string_view account);

// What anybody may know of an account: its id and its names. Nothing for an unknown one.
std::optional<Vessa::UserModel> FindPublic(Database& database, std::string_view account);

// Addresses match in any case.
std::optional<std::string> FindByEmail(Database& database, std::string_view email);

// Deletes the accounts whose owners asked for that long enough ago, with all that refers to them, a day after they are due.
void RemoveThoseDue(Database& database, DateTime now);

// These give the text as it is stored, or refuse the request.
std::string CheckedEmail(std::string_view email);
std::string CheckedName(const Options& options, std::string_view name);

} // namespace Local::Users
