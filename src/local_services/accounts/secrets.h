#pragma once

#include "common/random/random.h"
#include "engine/core/task.h"
#include "local_services/options.h"

namespace Local::Secrets {

constexpr std::string_view kCapitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";

// Without those that a player could take for one another.
constexpr std::string_view kCapitalsAndDigits = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

// Nobody can foretell these.
std::string RandomCode(std::string_view alphabet, size_t length);
std::string RandomHex(size_t bytes);

// For whatever is drawn for a player. Take a new one in each request, so that no earlier draw tells of it or moves it on.
Random NewRandom();

// What is stored of a secret that is too long to be guessed.
std::string Fingerprint(std::string_view secret);

// What is stored of a password: salted scrypt, with its cost, so that the cost may be raised later.
Task<std::string> HashPassword(std::string password, const Options& options);
Task<bool> IsPassword(std::string password, std::string stored, const Options& options);

// One takes a core for a tenth of a second, and those who wait for theirs hold connections that others need.
bool AreManyUnderWay();

} // namespace Local::Secrets
