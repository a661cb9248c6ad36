/*
 * Puts the device's save and the cloud's next to each other and settles the conflict the way the
 * player picks. Init copies the conflict, fills both panels and ties each panel's button to
 * Choose. Choose reports the pick, runs the conflict's own settling task and then destroys the
 * popup, or gives the buttons back when that task failed. Init has to come before any click, since
 * Choose reads the stored conflict without checking for it.
 */
#include "menus/startup/data_conflict_popup.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "menus/framework/menu_popups.h"
#include "settings/game_time.h"
#include "user/game.h"

AnalyticsManager::SaveStamp StampOf(const std::optional<PlayerSaveData>& save)
{
	return save ? AnalyticsManager::SaveStamp{save->miscId, save->timeStamp} : AnalyticsManager::SaveStamp{};
}

// The units run from largest to smallest and the first that fits wins, with the remainder cut off:
// 47h gives "1" and Days, 90s gives "1" and Minutes. Less than a second, or a negative span, falls
// through to "0" and Seconds.
std::pair<std::string, DataConflictPopupSaveInfo::TimeFormat> DataConflictPopupSaveInfo::TimeSpanToText(TimeSpan span)
{
	using enum TimeFormat;
	const std::pair<TimeSpan, TimeFormat> units[] = {{24h, Days}, {1h, Hours}, {1min, Minutes}, {1s, Seconds}};
	for (const auto& [length, format] : units) {
		if (span >= length)
			return {std::to_string(span / length), format};
	}
	return {"0", Seconds};
}

void DataConflictPopupSaveInfo::Init(const std::optional<PlayerSaveData>& saveData, InfoType type, bool isLatestSave)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	title->SetText(texts.GetText(type == InfoType::Local ? "ConflictThisDevice" : "ConflictCloud"));
	// A side without a save keeps its title but cannot be chosen, and its age and deck count stay
	// blank.
	selectBtn->Object().SetActive(saveData.has_value());
	latestSaveObj->SetActive(isLatestSave);
	age->SetText("");
	deckCount->SetText("");
	if (!saveData)
		return;

	const auto [number, format] = TimeSpanToText(ZuvTimeUtil::OnlineTime() - saveData->timeStamp);
	std::string key = "ConflictTime" + ToString(format);
	// The format's name is a plural, so dropping its last letter gives the key for one:
	// "ConflictTimeDays" becomes "ConflictTimeDay".
	if (number == "1")
		key.pop_back();
	age->SetText(texts.Format(key, number));
	deckCount->SetText(texts.Format("ConflictSaveDeckCount", static_cast<int>(saveData->savedDecks.size())));
}

void DataConflictPopup::Init(const SaveConflict& conflict)
{
	dataConflict = conflict;
	IsShowing = true;

	// Later in a run, the device's save has been written since, and its age says nothing.
	const auto isLatest = [&](const std::optional<PlayerSaveData>& save, const std::optional<PlayerSaveData>& other) {
		// The comparison is strict, so two saves with equal stamps leave both panels unmarked.
		return conflict.isFirstSync && save && other && save->timeStamp > other->timeStamp;
	};
	localDataInfo->Init(conflict.localData, InfoType::Local, isLatest(conflict.localData, conflict.remoteData));
	remoteDataInfo->Init(conflict.remoteData, InfoType::Cloud, isLatest(conflict.remoteData, conflict.localData));
	Listen(localDataInfo->selectBtn->onClick, [this] { Choose(InfoType::Local); });
	Listen(remoteDataInfo->selectBtn->onClick, [this] { Choose(InfoType::Cloud); });
}

Task<> DataConflictPopup::Choose(InfoType save)
{
	Audio::PlayClick();
	// Both buttons go dead before the first wait, so a second click cannot start another settling.
	SetButtonsInteractable(false);
	const Ref<Game> game = Game::Instance();
	const auto local = StampOf(dataConflict->localData), remote = StampOf(dataConflict->remoteData);
	const bool usesCloud = save == InfoType::Cloud;
	usesCloud ? AnalyticsManager::ChoseCloudSave(local, remote, false) : AnalyticsManager::ChoseLocalSave(local, remote);

	const Task<> settling = usesCloud ? dataConflict->UseRemote() : dataConflict->UseLocal();
	co_await WhenAny({settling});
	if (const std::exception_ptr failure = settling.Failure()) {
		co_await MenuPopups::ShowInternetErrorPopup(failure);
		// The popup may have gone while the error was on screen, so it is checked before its
		// buttons are touched.
		if (Exists())
			SetButtonsInteractable(true);
		co_return;
	}

	// The screens are showing the save that was just replaced.
	if (usesCloud && !dataConflict->isFirstSync && game)
		game->RestartGameAsync();
	Object().Destroy();
}

void DataConflictPopup::SetButtonsInteractable(bool value)
{
	localDataInfo->selectBtn->interactable = remoteDataInfo->selectBtn->interactable = value;
}

REGISTER_KINDS(DataConflictPopup, DataConflictPopupSaveInfo);
