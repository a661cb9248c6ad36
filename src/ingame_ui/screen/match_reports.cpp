/*
 * Turns moments of a match into analytics events: its start or restoration, the end of a turn, a
 * boss score and the result. Started and Restored differ in where they get the match effects, then
 * both go through StartGame, which gathers the common fields. The figures are read from the screen
 * and its halves at the moment of the call, so those must still hold the state to be reported.
 */
#include "ingame_ui/screen/match_reports.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/strings.h"
#include "common/text/unicode.h"
#include "data/all_data.h"
#include "engine/system/guid.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "ingame_ui/units/monkey.h"
#include "simbridge/client/client_bridge.h"

namespace {

// Where in the game a match takes place. Events stand in for campaigns.
struct Place {
	std::string campaign;
	std::string step;
};

// The first case that fits wins: a boss event, then a ranked season with a known standing, then
// the campaign ids. A boss event at stage 2 gives its event id and "2". A ranked match without a
// standing falls through to the campaign ids.
Place PlaceOf(const InGameUI& screen, int bossStage)
{
	const GameInfo& game = screen.Match().gameInfo;
	if (const auto& eventId = screen.BossEventId())
		return {*eventId, std::to_string(bossStage)};
	if (game.GameType == GameType::RankedSeason) {
		if (const auto standing = MatchScreenServices::Get().GetSeasonStanding())
			return {standing->eventId, std::to_string(standing->rank.tier)};
	}
	return {ToString(game.CampaignId), ToString(game.CampaignStepId)};
}

// Joins the effect names in order of first appearance. Ids without data are skipped, and repeats
// are dropped by name rather than by id, so effects named A, B and A give "A:B". An empty list
// gives an empty string.
std::string NamesOf(const std::vector<MatchEffectId>& effects)
{
	std::vector<std::string> names;
	for (const MatchEffectId& effect : effects) {
		const ChildObjectData* data = AllData::Get().allChildrenData.GetChildWithId(effect.matchEffectId);
		if (data && std::ranges::count(names, data->name) == 0)
			names.push_back(data->name);
	}
	return Strings::Join(names, ":");
}

const std::string& OpponentOf(const InGameUI& screen)
{
	return screen.Bridge().GetPlayerVessaId(screen.Bridge().GetOpponentPlayerNumber());
}

int CountPlimps(const PlayerUI& half)
{
	return static_cast<int>(half.playFieldUI->GetAllPlimps().size());
}

int CountMonkeys(const PlayerUI& half)
{
	return static_cast<int>(half.playFieldUI->GetAllMonkeys().size());
}

void StartGame(const InGameUI& screen, MatchReports::Start start, const std::vector<MatchEffectId>& effects)
{
	const InGameUI::InGameMenuData& match = screen.Match();
	const MapData* map = AllData::Get().allMapData.GetMapById(match.activeMap);
	// The suffix depends on the match's own player effects, not on the effects passed in, which
	// Restored may take from elsewhere.
	const std::string mode = ToString(match.gameInfo.GameType) + (match.playerEffectIds.empty() ? "" : "_Mirrored");
	const Place place = PlaceOf(screen, start.bossStage);
	// CountStartedGame changes the count as well as returning it, so it must run just once per
	// report. A map that is unknown or has no art is reported with an empty scene name.
	AnalyticsManager::StartGame(screen.Bridge().GetMatchId(), MatchScreenServices::Get().CountStartedGame(), OpponentOf(screen),
		ToString(match.playerHero), ToString(match.opponentHero), mode, place.campaign, place.step, start.goingFirst,
		map && map->mapArtData ? map->mapArtData->sceneName : "", NamesOf(effects));
}

} // namespace

void MatchReports::Started(const InGameUI& screen, Start start)
{
	// This is a copy, so that appending the opponent's effects leaves the match data as it was.
	std::vector<MatchEffectId> effects = screen.Match().playerEffectIds;
	std::ranges::copy(screen.Match().opponentEffectIds, std::back_inserter(effects));
	StartGame(screen, start, effects);

	const DeckSaveData& deck = screen.Bridge().myPlayerInfo.deck;
	// Sends one event per entry of the deck, with the number of copies in it, so an empty deck
	// sends none. An id that does not parse is replaced by a default Guid.
	for (const auto& [card, count] : deck.Cards) {
		AnalyticsManager::DeckInfo(Guid::Parse(deck.deckUniqueId).value_or(Guid()), deck.deckName, ToString(deck.heroId), card,
			count, ToString(deck.cardBackId), ToString(deck.heroPetId), ToString(deck.heroPlatformId));
	}
}

void MatchReports::Restored(const InGameUI& screen, Start start)
{
	const GameInfo& game = screen.Match().gameInfo;
	// Only this campaign takes its effects from the adventure run; any other restored match
	// reports none.
	const bool hasEffects = game.CampaignId == CampaignId::LunetTheAmazing;
	StartGame(screen, start, hasEffects ? MatchScreenServices::Get().GetAdventureActiveEffects() : std::vector<MatchEffectId>());
	if (game.CampaignId == CampaignId::TutorialCampaign)
		AnalyticsManager::FirstTimeUserExperience(Unicode::ToLower(ToString(game.CampaignStepId)) + "_confirm");
}

void MatchReports::TurnEnded(const PlayerUI& ownHalf)
{
	int ammo = 0;
	int defenderAmmo = 0;
	// A defender's ammo goes into both sums: a monkey with 2 and a defender with 3 give 5 in all
	// and 3 for defenders.
	for (const InGameUI::Monkey* monkey : ownHalf.playFieldUI->GetAllMonkeys()) {
		ammo += monkey->GetInt(VariableId::CurrentAmmo);
		if (monkey->GetBool(VariableId::IsDefender))
			defenderAmmo += monkey->GetInt(VariableId::CurrentAmmo);
	}
	const HeroUI& hero = *ownHalf.heroUI;
	AnalyticsManager::TurnEnd(hero.GetInt(VariableId::CurrentGold), static_cast<int>(ownHalf.handUI->GetCards().size()),
		CountPlimps(ownHalf), CountMonkeys(ownHalf), hero.GetInt(VariableId::CurrentPlimptonium), ammo, defenderAmmo);
}

void MatchReports::BossScore(const InGameUI& screen, std::string_view eventId)
{
	// The score is kept on the player's own hero, but the phase and stage on the opposing one.
	const HeroUI& boss = *screen.opponentUI->heroUI;
	AnalyticsManager::BossBattleScore(screen.clientUI->heroUI->GetInt(VariableId::PlayerScore),
		boss.GetInt(VariableId::CurrentBossPhase), boss.GetInt(VariableId::CurrentBossStage), eventId);
}

void MatchReports::Ended(const InGameUI& screen, const MatchResult& result, int playerXp)
{
	// A draw is tested first, so it takes precedence should the win flag be set too.
	const std::string outcome = result.draw ? "draw" : result.win ? "win" : "loss";
	const PlayerUI& own = *screen.clientUI;
	const HeroUI& hero = *own.heroUI;
	AnalyticsManager::GameEnd(OpponentOf(screen), CountPlimps(own), CountMonkeys(own),
		hero.GetInt(VariableId::CurrentPlimptonium), hero.GetInt(VariableId::CurrentHealth), hero.GetInt(VariableId::CurrentGold),
		outcome, playerXp);
	// The XP is sent a second time as a currency gain, whose source names the outcome, such as
	// "Game End: win".
	AnalyticsManager::GainCurrency("Game End: " + outcome, "XP", "XP", playerXp);
}
