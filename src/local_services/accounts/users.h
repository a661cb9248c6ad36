#pragma once

#include "local_services/database.h"
#include "vessa/models/user.h"

// The table "accounts", whose key is the account's id.
namespace Local::Users {

bool Exists(Database& database, std::string_view account);

// What anybody may know of an account: its id and its names. Nothing for an unknown one.
std::optional<Vessa::UserModel> FindPublic(Database& database, std::string_view account);

} // namespace Local::Users
