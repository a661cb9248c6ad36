#pragma once

#include "analytics/events/analytics_manager.h"
#include "engine/text/text.h"
#include "engine/ui/widget.h"
#include "menus/framework/popup_panels.h"
#include "menus/startup/data_conflict.h"
#include "user/save/player_save_data.h"

AnalyticsManager::SaveStamp StampOf(const std::optional<PlayerSaveData>& save);

// One of the two saves: where it is, how old, and how many decks it has.
class DataConflictPopupSaveInfo : public Component {
public:
	enum class InfoType { Local, Cloud };
	NESTED_ENUM(TimeFormat, int32_t, Seconds, Minutes, Hours, Days);

	// In whole units of the largest kind that fits.
	static std::pair<std::string, TimeFormat> TimeSpanToText(TimeSpan span);

	void Init(const std::optional<PlayerSaveData>& saveData, InfoType type, bool isLatestSave);

	Ref<SceneObject> latestSaveObj;
	Ref<Button> selectBtn;
	Ref<Text> age;
	Ref<Text> title;
	Ref<Text> deckCount;

	FIELDS(latestSaveObj, selectBtn, age, title, deckCount)
};

// Shows the two saves side by side, and destroys itself once the player's choice has taken effect.
class DataConflictPopup : public SaveChoicePopup {
public:
	void Init(const SaveConflict& conflict) override;

	Ref<DataConflictPopupSaveInfo> localDataInfo;
	Ref<DataConflictPopupSaveInfo> remoteDataInfo;

	FIELDS(localDataInfo, remoteDataInfo)

private:
	using InfoType = DataConflictPopupSaveInfo::InfoType;

	Task<> Choose(InfoType save);
	void SetButtonsInteractable(bool value);

	std::optional<SaveConflict> dataConflict;
};
