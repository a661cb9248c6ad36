#include "user/removed_accounts.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "engine/core/json.h"
#include "engine/system/preferences.h"
#include "engine/system/user_folders.h"
#include "settings/application.h"
#include "settings/game_time.h"
#include "user/player_service.h"
#include "vessa/client/local_storage/player_storage_paths.h"

namespace RemovedAccounts {
namespace {

using Removals = OrderedMap<std::string, DateTime>;

constexpr const char* kKey = "AccountRemovals";

Removals Load()
try {
	return FromJsonText<Removals>(Preferences::GetString(kKey, "{}"));
} catch (const JsonError& error) {
	QMDebug::LogErrorFormat("The removals of accounts are forgotten: {}", error.what());
	return {};
}

void Store(const Removals& removals)
{
	removals.empty() ? Preferences::DeleteKey(kKey) : Preferences::SetString(kKey, ToJsonText(removals));
	Preferences::Save();
}

void Wipe(const std::string& vessaID)
{
	using namespace Vessa::Client;
	ZuvPlayer::TryClearWalletCacheStorage(vessaID);
	const PlayerStoragePaths paths = {UserFolders::Persistent(), QMApplication::Current().ENVIRONMENT};
	FileSystemStorage::DeleteWithSideFiles(paths.GetKeptFile(User::PlayerService::PLAYER_SAVE_FILE_NAME, vessaID));
}

} // namespace

void Note(const std::string& vessaID, std::optional<TimeSpan> timeLeft)
{
	Removals removals = Load();
	removals.erase(vessaID);
	if (timeLeft)
		removals[vessaID] = ZuvTimeUtil::OnlineTime() + *timeLeft;
	Store(removals);
}

void NoteThatItLives(const std::string& vessaID)
{
	const Removals removals = Load();
	if (const DateTime* time = removals.Find(vessaID); time && *time <= ZuvTimeUtil::OnlineTime())
		Note(vessaID, std::nullopt);
}

void WipeWhatIsLeft(const std::string& signedInID)
try {
	Removals removals = Load();
	const size_t before = removals.size();
	for (const auto& [vessaID, time] : Removals(removals)) {
		if (vessaID == signedInID || time > ZuvTimeUtil::OnlineTime())
			continue;
		Wipe(vessaID);
		removals.erase(vessaID);
	}
	if (removals.size() != before)
		Store(removals);
} catch (...) {
	QMDebug::LogErrorFormat("What is left of a removed account stays: {}", FullTextOf(std::current_exception()));
}

} // namespace RemovedAccounts
