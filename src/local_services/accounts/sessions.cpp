/*
 * Opens, finds and ends sessions, each a row that ties a key to an account. Open gives out a
 * secret and stores only its fingerprint; KeyOf turns a secret into that key again, by which
 * AccountOf finds the account.
 */
#include "local_services/accounts/sessions.h"

#include "local_services/accounts/secrets.h"

namespace Local::Sessions {

constexpr size_t kSecretBytes = 16;

void Declare(Database& database)
{
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS sessions (
			number INTEGER PRIMARY KEY,
			key TEXT NOT NULL UNIQUE,
			account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE);
		CREATE INDEX IF NOT EXISTS sessions_by_account ON sessions (account))");
}

std::string Open(Database& database, std::string_view account)
{
	const std::string secret = Secrets::RandomHex(kSecretBytes);
	database.Run("INSERT INTO sessions (key, account) VALUES (?, ?)", {KeyOf(secret), account});
	// Numbers grow with each insert, so the newest sessions come first and the one just opened
	// stays. With 101 rows, the lowest number goes. SQLite takes OFFSET only after a LIMIT, and -1
	// means no limit.
	database.Run(R"(DELETE FROM sessions WHERE number IN
		(SELECT number FROM sessions WHERE account = ? ORDER BY number DESC LIMIT -1 OFFSET ?))",
		{account, kMostForAnAccount});
	return secret;
}

std::string KeyOf(std::string_view secret)
{
	return Secrets::Fingerprint(secret);
}

// A key that matches none of the account's sessions ends all of them.
void EndOthers(Database& database, std::string_view account, std::string_view key)
{
	database.Run("DELETE FROM sessions WHERE account = ? AND key != ?", {account, key});
}

std::optional<std::string> AccountOf(Database& database, std::string_view key)
{
	return database.One<std::string>("SELECT account FROM sessions WHERE key = ?", {key});
}

} // namespace Local::Sessions
