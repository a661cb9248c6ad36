/*
 * Opens the quest and feat screens with progress already made. EnoughFor works out from the
 * player's own quests which stat to raise and by how much, so the rows hold whichever quests were
 * dealt. Stats are given before the menu opens, and the claimed quest carries on from where the
 * plain one stops.
 */
#include "common/time/timer.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_names.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "user/progress/quests_manager.h"
#include "user/zuv_player.h"

namespace {

// What finishes the player's first quest of the period.
Vessa::Wallets EnoughFor(EveryScreen& game, Orvel::QuestPeriod period)
{
	// A first quest asking for 3 of a stat gives a wallet with 3 of that stat. Only the first stat
	// key is raised. No quests at all for the period makes at(0) throw.
	const Orvel::ActiveQuests quests = game.WaitFor(game.Player().QuestsManager->GetQuests()).value();
	const Orvel::ActiveQuest& first = (period == Orvel::QuestPeriod::Daily ? quests.DailyQuests : quests.WeeklyQuests).at(0);
	const Orvel::QuestDetails& details = *SkuSettings::Current().QuestSettings->GetQuestDetails(first.Id);
	return {{"Stats", {{details.StatKeys.at(0), details.RequiredStatIncrement}}}};
}

void OpenQuests(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give(EnoughFor(game, Orvel::QuestPeriod::Daily));
	game.Press("questsBtn");
	game.WaitForScreen(MenuNames::Quests);
	game.WaitUntil([&] { return game.IsShown("claimBtn"); });
}

void OpenClaimedQuest(EveryScreen& game)
{
	OpenQuests(game);
	game.Press("claimBtn");
	game.Press("summary/confirmButton");
	// Waits for the reward panel to go, so that the quest list is what remains.
	game.WaitUntil([&] { return !game.IsShown("rewardPanel"); });
}

void OpenWeeklyQuests(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give(EnoughFor(game, Orvel::QuestPeriod::Weekly));
	game.Press("questsBtn");
	game.WaitForScreen(MenuNames::Quests);
	game.Press("weeklyTab");
}

void OpenOldQuests(EveryScreen& game)
{
	game.BootToMainMenu();
	game.PassTime(24h);
	// Moving the clock is not enough by itself: the server time is fetched afresh so that the
	// quest timer learns of the new day before the menu opens.
	game.WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	game.Press("questsBtn");
	game.WaitForScreen(MenuNames::Quests);
	game.Press("binBtn");
}

auto OpenFeats(const char* tab)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// The same stats serve all the tabs, so these rows differ just in the tab pressed.
		game.Give(
			{{"Stats", {{"PlayGame", 26}, {"WinGame", 4}, {"CraftCard:4", 1}, {"WinGameWithHero:1", 12}, {"PopPlimp", 64}}}});
		game.Press("featsBtn");
		game.WaitForScreen(MenuNames::Feats);
		game.Press(tab);
	};
}

} // namespace

SCREEN_ROWS(Quests, {"Quests", "Quests", OpenQuests}, {"QuestsClaimed", "Quests", OpenClaimedQuest},
	{"QuestsWeekly", "Quests", OpenWeeklyQuests}, {"QuestsSwap", "Quests", OpenOldQuests},
	{"FeatsAdventures", "Feats", OpenFeats("adventureFeatsToggle")},
	{"FeatsProgression", "Feats", OpenFeats("progressionFeatsToggle")}, {"FeatsHeroes", "Feats", OpenFeats("heroFeatsToggle")},
	{"FeatsCrafting", "Feats", OpenFeats("craftingFeatsToggle")}, {"FeatsMatches", "Feats", OpenFeats("gameplayFeatsToggle")});
