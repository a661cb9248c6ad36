/*
 * Makes accounts, signs into them, and changes or removes them, through handlers that the
 * constructor binds to the account routes. Handlers that need a password first spend from a
 * throttle, then wait for a hash, and only afterwards write to the database; what they looked up
 * before the wait may have changed by then. New accounts go through Welcome, and both new and
 * returning ones end in SignIn, which opens the session. An account without an email has a
 * recovery code as its password, and a device can also be let in by a linking code that works
 * once.
 */
#include "local_services/accounts/accounts.h"

#include "common/basics/strings.h"
#include "common/random/random.h"
#include "common/text/unicode.h"
#include "engine/core/paths.h"
#include "local_services/accounts/disk_bounds.h"
#include "local_services/accounts/secrets.h"
#include "local_services/accounts/sessions.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "local_services/routes.h"

namespace Local {
namespace {

constexpr const char* kEmailTaken = "ERR_ACCOUNT_PLOVE_EMAIL_ALREADY_TAKEN";
constexpr const char* kInvalidLogin = "ERR_ACCOUNT_PLOVE_INVALID_LOGIN";

constexpr const char* kNamesFile = "services/documents/appdocs/4/appdocs/prettynames.json";

// A short code and a recovery code together fit the field for a linking code, which is the only one that the game has.
constexpr size_t kLinkingCodeLength = 12;
// Must stay in step with the split in LogInWithCode, which takes everything after the short code
// as the recovery code.
constexpr size_t kRecoveryCodeLength = kLinkingCodeLength - Users::kShortCodeLength;

constexpr TimeSpan kBetweenCleanings = 1h;

// The game in this process is its owner's, and may ask as often as it likes.
void SpendForPeer(Throttle& throttle, const Call& call)
{
	if (call.peer.empty())
		return;
	// Checked before the caller's allowance is touched, so a refusal for a busy server costs the
	// caller nothing.
	if (Secrets::AreManyUnderWay())
		throw Refusal(kTooManyRequests);
	throttle.Spend(call.peer);
}

std::string NormalisedCode(std::string_view typed)
{
	std::string code = Unicode::ToUpper(typed);
	// Codes may be typed in groups: "ab-cd" becomes "ABCD". The hyphens must go before the length
	// is compared.
	std::erase(code, '-');
	return code;
}

} // namespace

Accounts::Accounts(LocalServices& services)
	: services(services), nameParts(FromJsonText<NameParts>(ReadWholeFile(ContentPath(kNamesFile)), JsonReader(kNamesFile))),
	  creations(services.Get<Economy>().content.strangers.accountsAtOnce, 1min)
{
	// RandomName draws an index from each list, and an empty one has none to give.
	if (nameParts.first.empty() || nameParts.second.empty())
		throw JsonError(std::string(kNamesFile) + ": first and second must each hold a word");

	Users::Declare(database);
	Sessions::Declare(database);
	DiskBounds::Declare(database);
	// With the account as the key, each has one code at most. The code itself is not stored, only
	// its fingerprint.
	database.Declare(R"(CREATE TABLE IF NOT EXISTS linking_codes (
		account TEXT NOT NULL PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
		fingerprint TEXT NOT NULL UNIQUE,
		made_at INTEGER NOT NULL) WITHOUT ROWID)");

	const auto add = [&](const char* path, Task<Json> (Accounts::*handler)(Call), Access access) {
		services.routes->AddWaiting(Service::Account, path, std::bind_front(handler, this), {.access = access});
	};
	add("user/create/plove", &Accounts::CreateWithEmail, Access::Anyone);
	add("user/create/anonymous", &Accounts::CreateForChild, Access::Anyone);
	add("user/login/plove", &Accounts::LogInWithEmail, Access::Anyone);
	add("user/login/token", &Accounts::LogInWithCode, Access::Anyone);
	add("user/update/email", &Accounts::ChangeEmail, Access::SignedIn);
	add("user/delete", &Accounts::AskForRemoval, Access::SignedIn);
	// Added with Add rather than AddWaiting, since this handler hashes no password and returns its
	// reply directly.
	services.routes->Add(
		Service::Account, "user/create/token", std::bind_front(&Accounts::CreateLinkingCode, this), {.repliesWithSecret = true});
}

void Accounts::Step()
{
	if (!services.options.servesStrangers || Clock::RealTimeSpan() < nextCleaning)
		return;
	// It starts at zero, so the first step of a server for strangers cleans too, and later ones
	// once an hour.
	nextCleaning = Clock::RealTimeSpan() + kBetweenCleanings;
	DiskBounds::RemoveUnusedAccounts(database, services.Now());
}

Task<Json> Accounts::CreateWithEmail(Call call)
{
	const std::string email = Users::CheckedEmail(call.Text("email"));
	const std::string password = call.Text("password");
	const std::string typedName = call.OptionalText("username").value_or("");
	const std::string name = typedName.empty() ? RandomName() : Users::CheckedName(services.options, typedName);
	if (password.empty())
		throw Refusal(kInvalidRequest);

	// Both refusals come before the hash, which is the costly part of the request.
	DiskBounds::RequireRoom(services);
	SpendForPeer(creations, call);
	const std::string hash = co_await Secrets::HashPassword(password, services.options);

	// Only now: another request may have taken it during the wait.
	if (Users::FindByEmail(database, email))
		throw Refusal(kEmailTaken);
	// Nothing waits between the check of the email and this insert, so no other request can slip
	// in between them on the way.
	co_return Welcome({.email = email, .passwordHash = hash, .displayName = name, .safeName = RandomName()}, call.now);
}

Task<Json> Accounts::CreateForChild(Call call)
{
	DiskBounds::RequireRoom(services);
	SpendForPeer(creations, call);
	// This serves as the account's password. Only its hash is stored, so the reply below is the
	// one time that it can be told.
	const std::string recoveryCode = Secrets::RandomCode(Secrets::kCapitalsAndDigits, kRecoveryCodeLength);
	const std::string hash = co_await Secrets::HashPassword(recoveryCode, services.options);

	const std::string name = RandomName();
	Json reply = Welcome({.passwordHash = hash, .displayName = name, .safeName = name}, call.now);
	reply["recoverCode"] = recoveryCode;
	co_return reply;
}

Task<Json> Accounts::LogInWithEmail(Call call)
{
	SpendForPeer(passwordRequests, call);
	const std::string password = call.Text("password");
	const std::string email = call.Text("email");
	const std::optional<std::string> account = Users::FindByEmail(database, email);
	// The answer is also false for an email without an account, so past this point the account
	// holds a value.
	if (!co_await IsPasswordOf(account, email, call.peer, password))
		throw Refusal(kInvalidLogin);
	co_return SignIn(*account);
}

Task<Json> Accounts::LogInWithCode(Call call)
{
	SpendForPeer(passwordRequests, call);
	const std::string code = NormalisedCode(call.Text("token"));
	// A code of the wrong length can be neither kind, and is turned away before any lookup or
	// hash.
	if (code.size() != kLinkingCodeLength)
		throw Refusal(kInvalidLogin);

	// Linking codes are tried first, as they need no hash. One made at 12:00 is good until just
	// before 12:10.
	const auto linked = database.One<std::string>("SELECT account FROM linking_codes WHERE fingerprint = ? AND made_at > ?",
		{Secrets::Fingerprint(code), call.now - kLinkingCodeLife});
	if (linked) {
		// The code's removal is committed only once the session is open. If SignIn throws, the
		// commit is never reached.
		Transaction transaction(database);
		database.Run("DELETE FROM linking_codes WHERE account = ?", {*linked});
		const Json reply = SignIn(*linked);
		transaction.Commit();
		co_return reply;
	}

	// Not a linking code, so it is read as a short code followed by a recovery code. The short
	// code finds the account and the rest is checked as its password. Accounts with an email are
	// left out of the search and must log in with that.
	const std::string shortCode = code.substr(0, Users::kShortCodeLength);
	const auto child = database.One<std::string>("SELECT id FROM accounts WHERE short_code = ? AND email IS NULL", {shortCode});
	if (!co_await IsPasswordOf(child, shortCode, call.peer, code.substr(Users::kShortCodeLength)))
		throw Refusal(kInvalidLogin);
	co_return SignIn(*child);
}

Task<Json> Accounts::ChangeEmail(Call call)
{
	SpendForPeer(passwordRequests, call);
	const std::string email = Users::CheckedEmail(call.Text("email"));
	// An account without this provider is refused before a password is tried, so it spends nothing
	// from the limits on wrong ones.
	if (!Users::Get(database, call.account).HasProvider("plove") || !co_await IsOwnPassword(call, call.Text("password")))
		throw Refusal("ERR_ACCOUNT_EMAIL_WRONG_PASSWORD");
	// An email that nobody has counts as the caller's own here, and so does the one that the
	// caller already uses; only another account's is refused. It is looked up after the wait, when
	// it is still current.
	if (Users::FindByEmail(database, email).value_or(call.account) != call.account)
		throw Refusal("ERR_ACCOUNT_EMAIL_USED");

	// Whoever has fallen out with a device, or lost one, ends its session so. Neither may a code that it made lead back in.
	Transaction transaction(database);
	// False if the account's row went away during the wait.
	const bool changed = database.Run("UPDATE accounts SET email = ? WHERE id = ?", {email, call.account}) == 1;
	database.Run("DELETE FROM linking_codes WHERE account = ?", {call.account});
	Sessions::EndOthers(database, call.account, call.session);
	transaction.Commit();
	co_return Json{{"success", changed}, {"email", email}};
}

Task<Json> Accounts::AskForRemoval(Call call)
{
	SpendForPeer(passwordRequests, call);

	// The account decides what confirms, whatever the request says: a short code is no secret.
	const Vessa::UserModel user = Users::Get(database, call.account);
	const std::string confirmation = call.Text("confirmation");
	const bool confirmed = user.HasProvider("plove") ? co_await IsOwnPassword(call, confirmation)
													 : Unicode::EqualsIgnoreCase(confirmation, user.shortCode);
	if (!confirmed)
		throw Refusal("ERR_USER_CANT_DELETE_CONFIRMATION");

	// The account is only marked here, and stays usable for logins in this code. The reply gives
	// the delay of 14 days as 1,209,600,000 milliseconds.
	database.Run("UPDATE accounts SET remove_at = ? WHERE id = ?", {call.now + kRemovalDelay, call.account});
	co_return Json{{"deleteUserDelay", Vessa::ToMilliseconds(kRemovalDelay)}};
}

Json Accounts::CreateLinkingCode(const Call& call)
{
	const std::string code = Secrets::RandomCode(Secrets::kCapitalsAndDigits, kLinkingCodeLength);
	// The account is the key, so a new code replaces the one before it, which stops working at
	// once.
	database.Run("REPLACE INTO linking_codes VALUES (?, ?, ?)", {call.account, Secrets::Fingerprint(code), call.now});
	return {{"token", code}};
}

Json Accounts::Welcome(const Users::Newcomer& newcomer, DateTime now)
{
	// The account and its first session are committed together, so a failed sign-in leaves no
	// account that nobody has the reply for.
	Transaction transaction(database);
	const Json reply = SignIn(Users::Create(database, newcomer, now));
	transaction.Commit();
	return reply;
}

Json Accounts::SignIn(const std::string& account)
{
	// It may have been removed while its password was being checked.
	if (!Users::Exists(database, account))
		throw Refusal(kInvalidLogin);

	Transaction transaction(database);
	const Json reply = {
		{"user", JsonOf(Users::Get(database, account))}, {"session", {{"sessionID", Sessions::Open(database, account)}}}};
	transaction.Commit();
	return reply;
}

Task<bool> Accounts::IsOwnPassword(Call call, std::string password)
{
	// The name can stay empty, because it is used only where there is no account.
	return IsPasswordOf(call.account, "", call.peer, std::move(password));
}

Task<bool> Accounts::IsPasswordOf(std::optional<std::string> account, std::string name, std::string peer, std::string password)
{
	// Spent before the wait, or any number of guesses could be under way at once.
	const std::string target = account ? *account : Unicode::ToLower(Strings::Trim(name));
	// The same account tried from two addresses gives two keys here, but a single one for
	// wrongPasswordsOfAll.
	const std::string attempt = target + ' ' + peer;
	wrongPasswords.Spend(attempt);
	wrongPasswordsOfAll.Spend(target);
	if (!account) {
		// The result is thrown away. The hash is there so that a missing account takes about as
		// long as a wrong password.
		co_await Secrets::HashPassword(password, services.options);
		co_return false;
	}

	const std::string stored = database.One<std::string>("SELECT password_hash FROM accounts WHERE id = ?", {*account}).value();
	const bool isRight = co_await Secrets::IsPassword(password, stored, services.options);
	// A right password gives back what it spent, so only wrong ones, and those still being
	// checked, weigh on the limits.
	if (isRight) {
		wrongPasswords.Refund(attempt);
		wrongPasswordsOfAll.Refund(target);
	}
	co_return isRight;
}

std::string Accounts::RandomName() const
{
	// The two words are drawn independently, so lists of 3 and 4 words make 12 names, and two
	// accounts may well get the same one.
	const auto anyOf = [](const Vessa::Texts& words) { return words[GlobalRandom().Next(static_cast<int>(words.size()))]; };
	return anyOf(nameParts.first) + anyOf(nameParts.second);
}

} // namespace Local
