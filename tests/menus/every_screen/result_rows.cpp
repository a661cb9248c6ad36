/*
 * Covers what follows a match: the rewards screen with its pages, and the ranked season with its
 * popups. EndMatch grants progress on the service and then goes to the rewards screen with a
 * made-up result, so no match is played. The pages are reached by pressing on from the defeat,
 * each function starting where the one before ends. The ranked rows set a standing in the active
 * season first and open the menu from it.
 */
#include "menus/common/open_records.h"
#include "menus/end_of_match/match_exit.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "settings/document/sku_settings.h"
#include "support/game/season_standing.h"
#include "user/progress/quests_manager.h"
#include "user/zuv_player.h"

namespace {

// The match has moved every quest and completed a number of feats.
void EndMatch(EveryScreen& game, GameInfo kind, bool win, int xp)
{
	game.BootToMainMenu();
	const HeroId hero = game.Player().Decks().at(0).heroId;
	Vessa::Wallet stats = {{"PlayGame", 25}, {"WinGame", 10}, {"WinDailyChallenge", 1}, {"LossStreak", win ? 0 : 3}};
	// Adds 6 to the first stat of each active quest, on top of what is there. If one quest counts
	// PlayGame it goes from 25 to 31, and two quests sharing a stat raise it by 12.
	for (const auto& row : User::QuestDisplayDetails::ParseActiveQuests(game.WaitFor(game.Player().QuestsManager->GetQuests())))
		stats[SkuSettings::Current().QuestSettings->GetQuestDetails(row.ActiveQuest.Id)->StatKeys.at(0)] += 6;
	// The XP goes both to the account and to the hero, whose key is its name followed by _XP. This
	// comes before the screen opens, as the screen is to show the progress.
	game.GiveOnService({{"Levels", {{"XP", xp}, {ToString(hero) + "_XP", xp}}}, {"Stats", stats}});
	GoTo(MenuNames::EndGameRewards,
		std::make_shared<EndGameMenuData>(MatchResult{.activeHero = hero,
			.win = win,
			.gameInfo = kind,
			.cosmetics = {CosmeticId::HeroBaseDefault, CosmeticId::PetPigeon}}));
	game.WaitForScreen(MenuNames::EndGameRewards);
}

void OpenVictory(EveryScreen& game)
{
	EndMatch(game, GameInfo::FakeRankedDuel, true, 230);
	game.Wait(3s);
}

void OpenDefeat(EveryScreen& game)
{
	EndMatch(game, GameInfo::FakeRankedDuel, false, 45);
	game.WaitUntil([&] { return game.IsShown("nextBtn"); });
}

void OpenLostLesson(EveryScreen& game)
{
	// No XP is earned here. A lost tutorial match is what brings up the tip.
	EndMatch(game, {.GameType = GameType::Tutorial, .CampaignId = CampaignId::Campaign2}, false, 0);
	game.WaitUntil([&] { return game.IsShown("lessonTip"); });
}

void OpenFriendlyMatch(EveryScreen& game)
{
	EndMatch(game, GameInfo::PrivateMatch, true, 0);
}

void OpenDrawWithCosmetics(EveryScreen& game)
{
	game.BootToMainMenu();
	// Does not go through EndMatch, which knows just win or loss and would grant stats too.
	GoTo(MenuNames::EndGameRewards,
		std::make_shared<EndGameMenuData>(MatchResult{.activeHero = game.Player().Decks().at(0).heroId,
			.draw = true,
			.gameInfo = GameInfo::PrivateMatch,
			.cosmetics = {CosmeticId::HeroBaseStage, CosmeticId::PetOwlet}}));
	// The order of the test matters: the container is searched for children only once it is shown.
	// A child in it means that the pet has arrived.
	game.WaitUntil([&] { return game.IsShown("petContainer") && !game.Find("petContainer").Children().empty(); });
}

void OpenQuestsPage(EveryScreen& game)
{
	OpenDefeat(game);
	game.Press("nextBtn");
}

void OpenFeatsPage(EveryScreen& game)
{
	OpenQuestsPage(game);
	game.Press("nextBtn");
}

void OpenRankedAt(EveryScreen& game, int tier, int points)
{
	game.BootToMainMenu();
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	// The season is dereferenced here, so one must be active at the game's current time.
	game.Give(StandingIn(*season, tier, points));
	game.Give({{"RankSeason", {{"WinStreak", 3}, {"ClaimedRewardTier", 1'000'050}}}});
	GoTo(MenuNames::Ranked, std::make_shared<RankedMenuData>(season));
	game.WaitForScreen(MenuNames::Ranked);
}

void OpenRankUp(EveryScreen& game)
{
	OpenRankedAt(game, 2, 70);
}

void OpenRanked(EveryScreen& game)
{
	OpenRankUp(game);
	// OpenRankUp leaves the rank-up object on screen, and the RankUp row stops there. Pressing it
	// goes on to the ranked menu proper.
	game.Press("rankUpObject");
	game.Hover("stepMarker");
}

void OpenParagon(EveryScreen& game)
{
	OpenRankedAt(game, 5, 240);
	game.Press("rankUpObject");
}

void OpenRankedRewards(EveryScreen& game)
{
	OpenRanked(game);
	game.Press("rankedRewardsButton");
}

void OpenSeasonEnd(EveryScreen& game)
{
	game.BootToMainMenu();
	// Takes a season that is already over, unlike the other ranked rows, and gives the standing
	// for that one before the popup reads it.
	const auto season = SkuSettings::GetLatestEndedEvent<RankedSeasonEvent>();
	game.Give(StandingIn(*season, 5, 420));
	MenuPopups::ShowRankedSeasonEnded(season);
}

} // namespace

SCREEN_ROWS(Results, {"Victory", "EndGameRewards", OpenVictory}, {"Defeat", "EndGameRewards", OpenDefeat},
	{"LostLesson", "EndGameRewards", OpenLostLesson}, {"FriendlyMatch", "EndGameRewards", OpenFriendlyMatch},
	{"DrawWithCosmetics", "EndGameRewards", OpenDrawWithCosmetics}, {"MatchQuests", "EndGameRewards", OpenQuestsPage},
	{"MatchFeats", "EndGameRewards", OpenFeatsPage}, {"Ranked", "Ranked", OpenRanked}, {"Paragon", "Ranked", OpenParagon},
	{"RankUp", "rankUpObject", OpenRankUp}, {"RankedRewards", "rankedRewardsPopup", OpenRankedRewards},
	{"SeasonEnd", "seasonEnded", OpenSeasonEnd});
