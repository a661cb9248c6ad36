/*
 * Creates, finds, checks and removes the rows of accounts. Create stores its text as given, so
 * emails and names have to pass CheckedEmail and CheckedName before it. Get starts from FindPublic
 * and adds what only the owner may see. RemoveThoseDue compares remove_at with the days in
 * days_served, a table that must exist before the first call.
 */
#include "local_services/accounts/users.h"

#include "common/basics/strings.h"
#include "common/text/disguise.h"
#include "common/text/regex.h"
#include "local_services/accounts/secrets.h"
#include "local_services/call.h"
#include "local_services/economy/calendar.h"
#include "settings/remote/profanity_filter.h"

namespace Local::Users {
namespace {

constexpr size_t kIdBytes = 12;
constexpr int kAgeOfChildren = 1;

// There are 26^6, about 309 million, codes, so a taken one is rare and simply drawn again. The
// column's UNIQUE constraint still holds if the look and the insert are not in one transaction.
std::string FreeShortCode(Database& database)
{
	for (;;) {
		const std::string code = Secrets::RandomCode(Secrets::kCapitals, kShortCodeLength);
		if (!database.Any("SELECT 1 FROM accounts WHERE short_code = ?", {code}))
			return code;
	}
}

std::string Checked(std::string_view text, const Regex& form)
{
	// Trimmed before the test, so spaces at the ends neither count towards a length nor get
	// stored.
	text = Strings::Trim(text);
	return form.IsMatch(text) ? std::string(text) : throw Refusal(kInvalidRequest);
}

} // namespace

void Declare(Database& database)
{
	// UNIQUE lets any number of accounts have a NULL email, as those of children do. NOCASE makes
	// both the constraint and FindByEmail ignore case, for ASCII letters only. The partial index
	// holds just the accounts that wait for removal, so looking for due ones stays quick however
	// many accounts there are.
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS accounts (
			id TEXT NOT NULL PRIMARY KEY,
			short_code TEXT NOT NULL UNIQUE,
			email TEXT UNIQUE COLLATE NOCASE,
			password_hash TEXT NOT NULL,
			display_name TEXT NOT NULL,
			safe_name TEXT NOT NULL,
			age INTEGER NOT NULL,
			age_stated_at INTEGER NOT NULL,
			country TEXT NOT NULL DEFAULT '',
			continent TEXT NOT NULL DEFAULT '',
			avatar INTEGER NOT NULL DEFAULT 0,
			wants_news INTEGER NOT NULL DEFAULT 0,
			wants_marketing INTEGER NOT NULL DEFAULT 0,
			remove_at INTEGER) WITHOUT ROWID;
		CREATE INDEX IF NOT EXISTS accounts_to_remove ON accounts (remove_at) WHERE remove_at IS NOT NULL)");
}

std::string Create(Database& database, const Newcomer& newcomer, DateTime now)
{
	const std::string id = Secrets::RandomHex(kIdBytes);
	// The age starts as a mark and not as a stated one: 0 with an email, 1 without.
	database.Run(R"(INSERT INTO accounts (id, short_code, email, password_hash, display_name, safe_name, age, age_stated_at)
		VALUES (?, ?, ?, ?, ?, ?, ?, ?))",
		{id, FreeShortCode(database), newcomer.email, newcomer.passwordHash, newcomer.displayName, newcomer.safeName,
			newcomer.email ? 0 : kAgeOfChildren, now});
	return id;
}

bool Exists(Database& database, std::string_view account)
{
	return database.Any("SELECT 1 FROM accounts WHERE id = ?", {account});
}

Vessa::UserModel Get(Database& database, std::string_view account)
{
	std::optional<Vessa::UserModel> user = FindPublic(database, account);
	if (!user)
		throw Refusal(std::string(Vessa::InvalidSessionException::RESPONSE_MESSAGE));

	// A second query for the same row, which FindPublic has just found; hence the result is used
	// without a test. The variables, the types and the selected columns must keep the same order.
	DateTime ageStatedAt;
	bool hasEmail = false;
	std::tie(user->shortCode, user->age, ageStatedAt, user->country, user->continent, user->avatar, hasEmail) =
		*database.One<std::string, int32_t, DateTime, std::string, std::string, int32_t, bool>(
			"SELECT short_code, age, age_stated_at, country, continent, avatar, email IS NOT NULL FROM accounts WHERE id = ?",
			{account});
	user->ageTimestamp = Vessa::ToMilliseconds(ageStatedAt.UnixTime());
	user->providersAvailable = hasEmail ? Vessa::Texts{"plove"} : Vessa::Texts{};
	return *user;
}

std::optional<Vessa::UserModel> FindPublic(Database& database, std::string_view account)
{
	const auto names =
		database.One<std::string, std::string>("SELECT display_name, safe_name FROM accounts WHERE id = ?", {account});
	if (!names)
		return std::nullopt;
	const auto& [displayName, safeName] = *names;
	// The other members keep their defaults, so nothing private can slip into a reply built from
	// this.
	return Vessa::UserModel{.vessaID = std::string(account), .displayName = displayName, .safeName = safeName};
}

std::optional<std::string> FindByEmail(Database& database, std::string_view email)
{
	// Trims as CheckedEmail does, so an address typed with a space at its end still finds its
	// account.
	return database.One<std::string>("SELECT id FROM accounts WHERE email = ?", {Strings::Trim(email)});
}

void RemoveThoseDue(Database& database, DateTime now)
{
	// Looking first keeps a request that only reads from taking the lock for writing. No day was served that lies ahead: a wrong
	// clock has been there.
	const int64_t today = DayOf(now);
	if (database.Any("SELECT 1 FROM days_served WHERE day > ? LIMIT 1", {today}))
		database.Run("DELETE FROM days_served WHERE day > ?", {today});
	if (!database.Any("SELECT 1 FROM accounts WHERE remove_at <= ? LIMIT 1", {now}))
		return;

	// A clock that runs ahead for a moment must not cut short the time for second thoughts: they go on the next day of service.
	if (!database.Any("SELECT 1 FROM days_served WHERE day = ?", {today}))
		database.Run("INSERT INTO days_served VALUES (?)", {today});
	// Say an account falls due on day 101. On day 101 the day before is at most 100, so the end is
	// no later than the start of 101 and the account stays. If day 101 was recorded and the next
	// call comes on day 105, the end is the start of 102 and the account goes. With no earlier day
	// on record, the end is the start of day 1.
	const auto dayBefore = database.One<int64_t>("SELECT day FROM days_served WHERE day < ? ORDER BY day DESC LIMIT 1", {today});
	const DateTime end = StartOfDay(dayBefore.value_or(0) + 1);
	if (database.Any("SELECT 1 FROM accounts WHERE remove_at < ? LIMIT 1", {end}))
		database.Run("DELETE FROM accounts WHERE remove_at < ?", {end});
}

std::string CheckedEmail(std::string_view email)
{
	// The part before the last @ may hold spaces and further @ signs; the part after it may not.
	// Control characters are refused in both. \z matches at the very end only, where $ could also
	// stop before a line break.
	static const Regex form(R"(^\P{Cc}+@[^\p{Cc}\s@]+\z)");
	return Checked(email, form);
}

std::string CheckedName(const Options& options, std::string_view name)
{
	// The player's own game has looked at it already.
	static const Regex form(R"(^.{1,24}\z)");
	// Names must be legible on any server; the profanity filter is asked only where strangers are
	// served.
	std::string checked = Checked(name, form);
	if (!IsLegible(checked) || (options.servesStrangers && ProfanityFilter::Packaged()->Blocks(checked)))
		throw Refusal(kInvalidRequest);
	return checked;
}

} // namespace Local::Users
