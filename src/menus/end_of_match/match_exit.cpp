/*
 * Decides which screen follows a match and goes there. DestinationAfter looks at the campaign
 * first and at the game type only when no campaign screen was found, and pairs the scene name with
 * the record that the screen is opened with. ExitToAppropriateMenu passes that answer to GoTo.
 */
#include "menus/end_of_match/match_exit.h"

#include "data/all_data.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "menus/modes/duel_buttons.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"

namespace {

const Destination kMainMenu = {.sceneName = MenuNames::MainMenu, .cover = Cover::Yes};

// The event may have ended during the match.
template <class Event, class Record>
Destination ScreenOfEvent(const char* sceneName, Cover cover)
{
	if (const auto event = SkuSettings::GetActiveEvent<Event>())
		return {sceneName, std::make_shared<Record>(event), cover};
	// The cover is left at its default here, Cover::No, whatever the caller chose for the event's
	// screen.
	return {MenuNames::MainMenu};
}

} // namespace

Destination DestinationAfter(const MatchResult* result)
{
	if (!result)
		return kMainMenu;

	const GameInfo& game = result->gameInfo;
	if (game.CampaignId != CampaignId::NoCampaign) {
		// A campaign id without a record falls through to the switch, so the game type still
		// yields a screen.
		if (const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(game.CampaignId))
			return {campaign->name, std::make_shared<AdventureMenuData>(result->win)};
	}

	switch (game.GameType) {
	case GameType::RankedDuel:
	case GameType::FakeRankedDuel:
		return {MenuNames::DeckSelect, DuelGameModeButton::DeckChoice()};
	case GameType::RankedSeason:
		return ScreenOfEvent<RankedSeasonEvent, RankedMenuData>(MenuNames::Ranked, Cover::No);
	case GameType::BossBattle:
		return ScreenOfEvent<BossBattleEvent, BossBattleMenuData>(MenuNames::BossBattle, Cover::Yes);
	case GameType::DailyChallenge:
		return {MenuNames::GameModes, std::make_shared<GameModesMenuData>(game.GameType), Cover::Yes};
	default:
		return kMainMenu;
	}
}

void ExitToAppropriateMenu(const MatchResult* result)
{
	// A restart may have begun.
	if (!Game::Player())
		return;
	const Destination next = DestinationAfter(result);
	GoTo(next.sceneName, next.data, next.cover);
}
