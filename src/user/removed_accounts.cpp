/*
 * Keeps a table in the preferences that maps an account's id to the moment its removal falls due,
 * and deletes that account's local files once the moment has passed. Each operation loads the
 * table afresh from its JSON text, and a change writes it back whole, so no copy lives in memory
 * between calls. An entry leaves the table when the removal is taken back or after its files are
 * wiped.
 */
#include "user/removed_accounts.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "engine/core/json.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/system/user_folders.h"
#include "settings/application.h"
#include "settings/game_time.h"
#include "user/player_service.h"
#include "vessa/api.h"
#include "vessa/client/local_storage/player_storage_paths.h"

namespace RemovedAccounts {
namespace {

using Removals = OrderedMap<std::string, DateTime>;

constexpr const char* kKey = "AccountRemovals";
constexpr const char* kHasSeenOneKey = "AccountsOnDevice";

Removals Load()
try {
	// Text that cannot be read counts as an empty table, and the next Store replaces it.
	return FromJsonText<Removals>(Preferences::GetString(kKey, "{}"));
} catch (const JsonError& error) {
	QMDebug::LogErrorFormat("{} is forgotten: {}", kKey, error.what());
	return {};
}

void Store(const Removals& removals)
{
	// An empty table deletes its key, which Load then reads as "{}".
	removals.empty() ? Preferences::DeleteKey(kKey) : Preferences::SetString(kKey, ToJsonText(removals));
	Preferences::Save();
}

// Also the save that waits for the account's next sign-in, and what is left of a damaged one.
void Wipe(const std::string& vessaID)
{
	constexpr const char* kName = User::PlayerService::PLAYER_SAVE_FILE_NAME;
	const Vessa::Client::PlayerStoragePaths paths = {UserFolders::Persistent(), QMApplication::Current().ENVIRONMENT};
	ZuvPlayer::TryClearWalletCacheStorage(vessaID);
	Files::DeleteWithRemains(paths.GetKeptFile(kName, vessaID));
	Files::DeleteWithRemains(paths.GetDamagedFile(kName, vessaID));
}

} // namespace

void Note(const std::string& vessaID, std::optional<TimeSpan> timeLeft)
{
	Removals removals = Load();
	// Without a time, this erasure is the whole change. With three days left, the entry becomes
	// the online time plus three days.
	removals.erase(vessaID);
	if (timeLeft)
		removals[vessaID] = ZuvTimeUtil::OnlineTime() + *timeLeft;
	Store(removals);
}

bool IsNoted(const std::string& vessaID)
{
	return Load().contains(vessaID);
}

Task<> ForgetIfTakenBack(std::shared_ptr<ZuvPlayer> player)
try {
	if (!IsNoted(player->ID()))
		co_return;
	const std::string status = co_await player->GetVessa().genericEndpoint.Call("/user/consent/status");
	// A reply that cannot be parsed throws as well, so the entry stays until the service clearly
	// says that the flag is gone.
	if (!Vessa::JsonValue::Parse(status)["accountFlaggedForRemoval"].As<bool>())
		Note(player->ID(), std::nullopt);
} catch (const std::exception&) {
	// The next start asks again.
}

void WipeWhatIsLeft(const std::string& signedInID)
try {
	Removals removals = Load();
	const size_t before = removals.size();
	// Walks a copy, because erasing from the table that is being walked would invalidate the
	// loop's iterator.
	for (const auto& [vessaID, time] : Removals(removals)) {
		if (vessaID == signedInID || time > ZuvTimeUtil::OnlineTime())
			continue;
		Wipe(vessaID);
		// If Wipe throws, the Store below is skipped and the stored table keeps every entry, so a
		// later call tries again.
		removals.erase(vessaID);
	}
	if (removals.size() != before)
		Store(removals);
} catch (...) {
	QMDebug::LogErrorFormat("What is left of a removed account stays: {}", FullTextOf(std::current_exception()));
}

void NoteAnAccount()
{
	Preferences::SetInt(kHasSeenOneKey, 1);
	Preferences::Save();
}

bool HasSeenAnAccount()
{
	return Preferences::HasKey(kHasSeenOneKey);
}

} // namespace RemovedAccounts
