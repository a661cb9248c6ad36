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
#include "vessa/chosen_server.h"
#include "vessa/client/local_storage/player_storage_paths.h"

#include <algorithm>
#include <array>

namespace RemovedAccounts {
namespace {

using Removals = OrderedMap<std::string, DateTime>;

constexpr const char* kKey = "AccountRemovals";

// Whoever was signed in here, while something of theirs may be left.
constexpr const char* kAccountsKey = "AccountsOnDevice";

template <class T>
T Read(const char* key)
try {
	return Preferences::HasKey(key) ? FromJsonText<T>(Preferences::GetString(key)) : T();
} catch (const JsonError& error) {
	QMDebug::LogErrorFormat("{} is forgotten: {}", key, error.what());
	return {};
}

Removals Load()
{
	return Read<Removals>(kKey);
}

void Store(const Removals& removals)
{
	removals.empty() ? Preferences::DeleteKey(kKey) : Preferences::SetString(kKey, ToJsonText(removals));
	Preferences::Save();
}

void StoreAccounts(const Vessa::Texts& accounts)
{
	Preferences::SetString(kAccountsKey, ToJsonText(accounts));
	Preferences::Save();
}

// The save that waits for the account's next sign-in, and what is left of a damaged one.
std::array<std::string, 2> FilesOf(const std::string& vessaID)
{
	constexpr const char* kName = User::PlayerService::PLAYER_SAVE_FILE_NAME;
	const Vessa::Client::PlayerStoragePaths paths = {UserFolders::Persistent(), QMApplication::Current().ENVIRONMENT};
	return {paths.GetKeptFile(kName, vessaID), paths.GetDamagedFile(kName, vessaID)};
}

void Wipe(const std::string& vessaID)
{
	ZuvPlayer::TryClearWalletCacheStorage(vessaID);
	std::ranges::for_each(FilesOf(vessaID), Files::DeleteWithRemains);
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

Task<> WipeThoseRemovedElsewhere(std::shared_ptr<ZuvPlayer> player)
try {
	auto accounts = Read<Vessa::Texts>(kAccountsKey);
	std::erase_if(accounts, [&](const std::string& vessaID) {
		return vessaID == player->ID() || std::ranges::none_of(FilesOf(vessaID), Files::FileExists);
	});
	accounts.push_back(player->ID());
	StoreAccounts(accounts);
	if (accounts.size() == 1 || Vessa::HasPrivateServices())
		co_return;

	// A reply without the player's own account tells nothing of the others.
	const auto living = co_await player->GetVessa().user_Find.Call(accounts, Vessa::User_Find::Method::Vessa_ID);
	for (const std::string& vessaID : accounts) {
		if (living.contains(player->ID()) && !living.contains(vessaID))
			Wipe(vessaID);
	}
} catch (const Vessa::InternetException&) {
	// The next start asks again.
}

void NoteSignOut(const std::string& vessaID)
{
	auto accounts = Read<Vessa::Texts>(kAccountsKey);
	if (std::ranges::count(accounts, vessaID) > 0)
		return;
	accounts.push_back(vessaID);
	StoreAccounts(accounts);
}

bool HasSeenAnAccount()
{
	return Preferences::HasKey(kAccountsKey);
}

} // namespace RemovedAccounts
