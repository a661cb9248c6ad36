/*
 * Stores save files in the database and lets one session at a time claim to be the one playing.
 * The constructor declares the two tables and binds the three free functions to their routes, with
 * references to the database and to this module's throttle and bounds. Save passes its limits in
 * turn, on rate, size, number of files and growth, and writes only after the last.
 */
#include "local_services/accounts/cloud_saves.h"

#include "local_services/routes.h"
#include "vessa/utils/hash.h"

#include <algorithm>

namespace Local {
namespace {

using Vessa::MaybeText;

constexpr size_t kLongestMetadata = 1024;
// Added to the largest file when the route's body limit is set, so that a file of full size still
// fits with the JSON around it.
constexpr size_t kRoomForEnvelope = 8 * 1024;
constexpr TimeSpan kLongestPlaySession = 24h;

Json Describe(const std::string& name, const std::string& tag, const MaybeText& metadata)
{
	return {{"success", true}, {"filename", name}, {"etag", tag},
		{"storageOptions", {{"metadata", JsonOf(metadata)}, {"isPublic", false}}}};
}

// A file that is not there is no refusal: that would stop a new player's start.
Json Load(Database& database, const Call& call)
{
	call.RequireOwn("owner");
	const std::string name = call.Text("filename");
	// Without includeBody the data comes back as NULL, and the reply describes the file without
	// its contents.
	const auto file = database.One<std::string, MaybeText, MaybeText>(
		"SELECT tag, metadata, iif(?, data, NULL) FROM cloud_files WHERE account = ? AND name = ?",
		{call.body["includeBody"].As<bool>(), call.account, name});

	// A missing file becomes an empty tag with no metadata and no data, and is still reported with
	// success.
	const auto& [tag, metadata, data] = file.value_or(std::tuple<std::string, MaybeText, MaybeText>());
	Json storage = Describe(name, tag, metadata);
	if (data)
		storage["data"] = *data;
	return {{"storage", storage}};
}

// A file stays for good, whatever life the request asks for.
Json Save(LocalServices& services, Throttle& uploads, DiskBounds& bounds, const Call& call)
{
	Database& database = services.database;
	uploads.Spend(call.account);
	const std::string name = call.Text("filename");
	const std::string data = call.Text("data", CloudSaves::kLargestFile);
	const auto metadata = call.body["options"]["metadata"].As<MaybeText>();
	if (metadata && metadata->size() > kLongestMetadata)
		throw Refusal(kInvalidRequest);
	// The file being saved is not counted. With 4 files stored, saving one of them again counts 3
	// and passes, while a fifth name counts 4 and is refused.
	if (database.One<int>("SELECT count(*) FROM cloud_files WHERE account = ? AND name != ?", {call.account, name}) >=
		CloudSaves::kMostFiles)
		throw Refusal("ERR_STORAGE_TOO_MANY_FILES");

	// The cast makes SQLite count bytes, as std::ssize does, where the length of a text would be
	// in characters.
	const auto before = database.One<int64_t>(
		"SELECT length(CAST(data AS BLOB)) FROM cloud_files WHERE account = ? AND name = ?", {call.account, name});
	// Only growth is charged: going from 4,000 to 4,500 bytes costs 500, and a save that shrinks
	// or keeps its size costs nothing.
	if (const int64_t growth = std::ssize(data) - before.value_or(0); growth > 0)
		bounds.Grow(services, call.peer, growth);

	// The quotes are part of the tag, as in an HTTP ETag, and equal data gives an equal tag.
	const std::string tag = '"' + Vessa::Hash::HexMD5(data) + '"';
	database.Run("REPLACE INTO cloud_files VALUES (?, ?, ?, ?, ?)", {call.account, name, tag, metadata, data});
	return {{"storage", Describe(name, tag, metadata)}};
}

// The reply never names the session that is in the way.
Json ClaimPlaySession(Database& database, const Call& call)
{
	const std::chrono::milliseconds duration(call.Integer("duration", 0, Vessa::ToMilliseconds(kLongestPlaySession)));
	const auto otherEnds =
		database.One<DateTime>("SELECT ends_at FROM play_sessions WHERE account = ? AND session != ? AND ends_at > ?",
			{call.account, call.session, call.now});
	if (otherEnds && !call.body["makeCurrent"].As<bool>()) {
		// Capped so that the reply never exceeds a day, even if the stored end lies further ahead
		// of the clock.
		const TimeSpan left = std::min(*otherEnds - call.now, kLongestPlaySession);
		return {{"online", {{"currentSessionIsActive", false}, {"expiresIn", Vessa::ToMilliseconds(left)}}}};
	}

	// One row per account, so this also takes over from another session. A duration of 0 ends at
	// once and so gives up the claim.
	database.Run("REPLACE INTO play_sessions VALUES (?, ?, ?)", {call.account, call.session, call.now + duration});
	return {{"online", {{"currentSessionIsActive", true}, {"expiresIn", duration.count()}}}};
}

} // namespace

CloudSaves::CloudSaves(LocalServices& services)
{
	services.database.Declare(R"(
		CREATE TABLE IF NOT EXISTS cloud_files (
			account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
			name TEXT NOT NULL,
			tag TEXT NOT NULL,
			metadata TEXT,
			data TEXT NOT NULL,
			PRIMARY KEY (account, name));
		CREATE TABLE IF NOT EXISTS play_sessions (
			account TEXT NOT NULL PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
			session TEXT NOT NULL,
			ends_at INTEGER NOT NULL) WITHOUT ROWID)");

	// Bound by reference, since bind_front would otherwise copy its arguments. The module must
	// therefore live as long as its routes are called.
	const auto database = std::ref(services.database);
	services.routes->Add(Service::Account, "storage/load", std::bind_front(Load, database));
	services.routes->Add(Service::Account, "storage/save/buffer",
		std::bind_front(Save, std::ref(services), std::ref(uploads), std::ref(bounds)),
		{.largestBody = kLargestFile + kRoomForEnvelope});
	services.routes->Add(Service::Account, "user/online/singleSession", std::bind_front(ClaimPlaySession, database));
}

} // namespace Local
