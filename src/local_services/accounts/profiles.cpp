/*
 * Answers the requests by which players see and change their account, state choices about mail and
 * write to support. Each handler is a free function over the call and either the database or all
 * the services; the constructor binds that first argument and registers the result under a path of
 * Service::Account. A handler finds its row by the call's account, writes if it has to, and builds
 * the reply from what the database then holds. The constructor also declares support_cases, which
 * ContactSupport alone fills here.
 */
#include "local_services/accounts/profiles.h"

#include "local_services/accounts/cloud_saves.h"
#include "local_services/accounts/users.h"
#include "local_services/routes.h"
#include "settings/application.h"

#include <fmt/core.h>

namespace Local {
namespace {

constexpr int kOldest = 150;
constexpr size_t kLongestPlace = 64;
constexpr size_t kMostKeysInASearch = 250;
constexpr size_t kLargestSearch = 16 * 1024;
constexpr size_t kLongestSupportMessage = 16 * 1024;
constexpr int kMostSupportCasesInADay = 10;

Json Current(Database& database, const Call& call)
{
	return {{"user", JsonOf(Users::Get(database, call.account))}};
}

// Null leaves a member as it is.
Json Update(LocalServices& services, const Call& call)
{
	Database& database = services.database;
	// A null here is bound as SQL NULL, and ifnull then keeps the column. A body with only avatar
	// 5 changes the avatar and leaves name, country and continent alone.
	const auto number = [&](const char* member, int64_t highest) {
		return call.body[member].IsNull() ? std::nullopt : std::optional(call.Integer(member, 0, highest));
	};
	const Vessa::MaybeText name = call.OptionalText("displayName");
	// CheckedName runs while the arguments are built, so a name that it refuses stops the request
	// before anything is written.
	database.Run(R"(UPDATE accounts SET display_name = ifnull(?, display_name), country = ifnull(?, country),
		continent = ifnull(?, continent), avatar = ifnull(?, avatar) WHERE id = ?)",
		{name ? Users::CheckedName(services.options, *name) : name, call.OptionalText("country", kLongestPlace),
			call.OptionalText("continent", kLongestPlace), number("avatar", INT32_MAX), call.account});
	// Age has a statement of its own because age_stated_at may move only when an age was sent, not
	// with each change of name or avatar.
	if (const auto age = number("age", kOldest))
		database.Run("UPDATE accounts SET age = ?, age_stated_at = ? WHERE id = ?", {age, call.now, call.account});
	// Reads the row again, so the reply shows the trimmed name and the members that stayed as they
	// were.
	return Current(database, call);
}

// By id only: nobody may learn whether an address or a short code has an account.
Json Search(Database& database, const Call& call)
{
	if (call.Text("method") != "qmapiID")
		throw Refusal(kAccessDenied);

	// Starts as an object, so that a search without a hit answers {} and not null. Unknown ids are
	// left out, and an id sent twice fills the same member.
	Json users = Json::object();
	for (const std::string& key : call.TextList("keys", kMostKeysInASearch)) {
		if (const auto user = Users::FindPublic(database, key))
			users[key] = {{"qmapiID", key}, {"displayName", user->displayName}, {"safeName", user->safeName}};
	}
	return {{"users", users}};
}

Json Email(Database& database, const Call& call)
{
	// The row itself must exist; the email in it may be null, and is then told as null.
	return {{"email", JsonOf(*database.One<Vessa::MaybeText>("SELECT email FROM accounts WHERE id = ?", {call.account}))}};
}

// Stores the choices if the request has any, and tells them either way.
Json Marketing(Database& database, const Call& call)
{
	// Both columns are written together, and only the number 1 counts as a yes: a 2 is stored as
	// 0.
	if (const Vessa::JsonValue choices = call.body["marketing"]; !choices.IsNull()) {
		database.Run("UPDATE accounts SET wants_news = ?, wants_marketing = ? WHERE id = ?",
			{choices["NEWS"].As<int>() == 1, choices["MARKETING"].As<int>() == 1, call.account});
	}
	const auto [news, marketing] =
		*database.One<int, int>("SELECT wants_news, wants_marketing FROM accounts WHERE id = ?", {call.account});
	return {{"marketing", {{"NEWS", news}, {"MARKETING", marketing}}}};
}

Json ConsentStatus(Database& database, const Call& call)
{
	// The flag stays up from the request for removal until the row is deleted or CancelRemoval
	// clears the date, also once the date has passed.
	const bool isFlagged = database.Any("SELECT 1 FROM accounts WHERE id = ? AND remove_at IS NOT NULL", {call.account});
	return {{"showRecoveryCodePrompt", false}, {"accountFlaggedForRemoval", isFlagged}};
}

Json CancelRemoval(Database& database, const Call& call)
{
	// Without a date the account is out of reach of Users::RemoveThoseDue. An account that had
	// none is left as it was, and the answer is the same.
	database.Run("UPDATE accounts SET remove_at = NULL WHERE id = ?", {call.account});
	return {{"success", true}};
}

// Whoever runs the services reads the cases in the database.
Json ContactSupport(LocalServices& services, const Call& call)
{
	Database& database = services.database;
	// The window slides with the clock and does not start at midnight. With 9 cases in the last 24
	// hours the tenth goes in; with 10 the next is refused until the oldest is a day old.
	const auto recent = database.One<int>(
		"SELECT count(*) FROM support_cases WHERE account = ? AND opened_at > ?", {call.account, call.now - TimeSpan(24h)});
	if (recent >= kMostSupportCasesInADay)
		throw Refusal(kTooManyRequests);
	const std::string body = call.Text("body", kLongestSupportMessage);
	// Has to come before the insert, so that a message over the address's share leaves no row.
	// Only the length of the body is counted.
	services.Get<CloudSaves>().bounds.Grow(services, call.peer, std::ssize(body));

	const auto number = database.One<int64_t>(
		"INSERT INTO support_cases (account, opened_at, type, version, device, body) VALUES (?, ?, ?, ?, ?, ?) RETURNING number",
		{call.account, call.now, call.Text("type"), call.OptionalText("version"), call.OptionalText("device"), body});
	// Four digits are the least, not the most: case 7 is ZUV-0007 and case 12345 is ZUV-12345.
	return {{"caseName", fmt::format("ZUV-{:04}", *number)}};
}

// Takes the database only to have the signature that add expects.
Json Time(Database&, const Call& call)
{
	return {{"date", {{"time", Vessa::ToMilliseconds(call.now.UnixTime())}}}};
}

} // namespace

Profiles::Profiles(LocalServices& services)
{
	// AUTOINCREMENT never gives a number twice, even after rows were deleted with their account,
	// so a case name goes on meaning one case.
	services.database.Declare(R"(
		CREATE TABLE IF NOT EXISTS support_cases (
			number INTEGER PRIMARY KEY AUTOINCREMENT,
			account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
			opened_at INTEGER NOT NULL,
			type TEXT NOT NULL,
			version TEXT,
			device TEXT,
			body TEXT NOT NULL);
		CREATE INDEX IF NOT EXISTS support_cases_by_account ON support_cases (account))");

	// For handlers that need the database alone. Update and ContactSupport take all the services
	// and are registered directly. What is bound is a reference, so the services must outlive
	// their routes.
	const auto add = [&](const char* path, Json (*handler)(Database&, const Call&), RouteOptions options = {}) {
		services.routes->Add(Service::Account, path, std::bind_front(handler, std::ref(services.database)), options);
	};
	add("utility/time", Time, {.access = Access::Anyone});
	add("user/current", Current);
	services.routes->Add(Service::Account, "user/update", std::bind_front(Update, std::ref(services)));
	add("user/search", Search, {.largestBody = kLargestSearch});
	add("user/current/plove", Email);
	add("user/marketing", Marketing);
	add("user/consent/status", ConsentStatus);
	add("user/delete/cancel", CancelRemoval);
	// Twice the longest message, which leaves room for the other members and for characters that
	// JSON escapes.
	services.routes->Add(Service::Account, "support/contact", std::bind_front(ContactSupport, std::ref(services)),
		{.largestBody = 2 * kLongestSupportMessage});

	// The lambda keeps its own copy of the reply, since the argument is gone once the constructor
	// returns.
	const auto always = [&](const char* path, const Json& reply, RouteOptions options = {}) {
		services.routes->Add(Service::Account, path, [reply](const Call&) { return reply; }, options);
	};
	always("user/delete/games", {{"games", Json::array({fmt::format("app:{}", QMApplication::APP_ID)})}});

	// The services send no mail, and say so.
	always("support/generateNewPassword", {{"result", false}}, {.access = Access::Anyone});
	always("user/anon/recovery/send", {{"success", false}});
}

} // namespace Local
