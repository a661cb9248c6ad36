/*
 * Decides whether the player is to be asked for a rating now, and starts the popup without waiting
 * for its answer.
 */
#include "menus/framework/rate_utils.h"

#include "common/basics/task_extensions.h"
#include "menus/framework/menu_popups.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/zuv_player.h"

void RateUtils::ShowRateGamePopupAsync()
{
	const PlayerSettings& settings = SkuSettings::Current().settings;
	const auto player = Game::Player();
	if (!(QMApplication::Current().IsAndroid || QMApplication::Current().IsIOS) || !settings.allowRatePrompt || !player)
		return;

	const PlayerSaveData& save = player->Data();
	// With an interval of seven days, a prompt last put off exactly seven days ago is due, one put
	// off six days ago is not.
	const bool isDue = ZuvTimeUtil::OnlineTime() - save.lastSeenRateGamePrompt >= settings.skuRatePromptInterval;
	if (isDue && save.hasWonLastGame && !save.neverShowRateGamePrompt)
		TaskExtensions::RunAsync(MenuPopups::ShowRateGamePopup(), TaskExceptionHandling::Throw);
}
