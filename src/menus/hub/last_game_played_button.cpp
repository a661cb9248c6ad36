/*
 * Offers the latest played game that can still be played, and starts it again. Refresh picks the
 * game from the player's history and turns it into an Offer: texts, a picture and an action, which
 * is stored for the next press. An Offer without an action hides the button. Actions built by
 * Replay go through PlayLastGameMode, which puts the game modes into the history behind the screen
 * it opens. Making an Offer may wait for a leaderboard, so the component's existence is checked
 * before it is drawn.
 */
#include "menus/hub/last_game_played_button.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/common/boss_art.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "menus/modes/daily_challenge_button.h"
#include "menus/modes/duel_buttons.h"
#include "menus/ranked/season_widgets.h"
#include "menus/rewards/lesson_rewards.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/wallets/daily_challenge_manager.h"
#include "user/zuv_player.h"
#include "vessa/chosen_server.h"

using TaskExtensions::RunAsync;

namespace {

bool IsCampaign(GameType gameType)
{
	return gameType == GameType::Tutorial || gameType == GameType::Training || gameType == GameType::Adventure;
}

// Null when the data holds no campaign with the recorded id.
const CampaignData* CampaignOf(PlayedGamesData::PlayedGame game)
{
	return AllData::Get().allCampaignData.GetCampaignById(game.campaignId);
}

bool IsComplete(const CampaignData& campaign)
{
	// A campaign without steps counts as complete, and so does one with more steps saved than it
	// has now.
	return Game::Player()->GetCompletedSteps(campaign.campaignId).size() >= campaign.campaignSteps.size();
}

// With nothing left to learn, it is the one that was played.
const CampaignData& NextLessons(const CampaignData& played)
{
	// The search starts at the played campaign, so earlier ones are not offered even if
	// unfinished. With starters A, B and C, a finished B leads to C. A campaign that is no starter
	// gives an empty range, and is returned itself.
	const auto first = std::ranges::find(kStarterCampaigns, played.campaignId);
	for (const CampaignId id : std::ranges::subrange(first, std::end(kStarterCampaigns))) {
		const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(id);
		if (campaign && !IsComplete(*campaign))
			return *campaign;
	}
	return played;
}

PlayedGamesData::PlayedGame LastAvailableGame(const ZuvPlayer& player)
{
	const std::vector<GameType> unavailable = GetUnavailableGameTypes(player);
	return player.Data().lastPlayedGames.GetLastGamePlayed([&](const PlayedGamesData::Names& names) {
		const PlayedGamesData::PlayedGame game = names.Parse();
		// Campaign games pass only if their record exists. CampaignOffer relies on this when it
		// dereferences CampaignOf.
		return std::ranges::count(unavailable, game.gameType) == 0 && (!IsCampaign(game.gameType) || CampaignOf(game));
	});
}

} // namespace

std::vector<GameType> GetUnavailableGameTypes(const ZuvPlayer& player)
{
	const Sku& sku = SkuSettings::Current();
	const bool isOff = sku.serverSettings.disableMultiplayer;
	std::vector<GameType> unavailable;
	if (isOff || !player.CanPlayBossBattle() || !SkuSettings::HasActive<BossBattleEvent>())
		unavailable.push_back(GameType::BossBattle);
	if (isOff || !player.IsLevelUnlocked(sku.settings.rankedLevelRequirement) || !SkuSettings::HasActive<RankedSeasonEvent>())
		unavailable.push_back(GameType::RankedSeason);
	// Unlike the boss battle and the ranked season, the daily challenge stays available when
	// multiplayer is disabled.
	if (!player.CanPlayDailyChallenge() ||
		player.PlayerDailyChallengeManager->HasCompletedDailyChallenge(DailyChallengeButton::GetChallengeId()))
		unavailable.push_back(GameType::DailyChallenge);
	if (isOff)
		unavailable.insert(unavailable.end(), {GameType::RankedDuel, GameType::FakeRankedDuel, GameType::PrivateMatch});
	return unavailable;
}

void LastGamePlayedButton::OnCreate()
{
	// The texts are looked up when the offer is drawn, so a new language needs a new drawing.
	Listen(LocalizationManager::Instance().OnLanguageChanged, &LastGamePlayedButton::Refresh);
	// The action is read at the press and not bound here, because each refresh may replace it.
	Listen(replayBtn->onClick, [this] {
		Audio::PlayClick();
		play();
	});
}

void LastGamePlayedButton::Refresh()
{
	RunAsync(ShowLastGame());
}

Task<> LastGamePlayedButton::ShowLastGame()
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		co_return;
	const PlayedGamesData::PlayedGame game = LastAvailableGame(*player);
	const Offer offer = co_await OfferFor(game);
	// The offer may have waited for a score, and the screen may have closed meanwhile.
	if (!Exists())
		co_return;
	replayBtn->Object().SetActive(bool(offer.play));
	if (!offer.play)
		co_return;

	// Kept for PlayLastGameMode, which hands it to the game modes screen that Back leads to.
	lastGameType = game.gameType;
	play = offer.play;
	caption->SetText(LocalizationManager::Instance().GetText(offer.captionKey));
	gameModeText->SetText(LocalizationManager::Instance().GetText(offer.textKey));
	picture->Object().SetActive(offer.picture.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(offer.picture, picture.Get());
}

Task<LastGamePlayedButton::Offer> LastGamePlayedButton::OfferFor(PlayedGamesData::PlayedGame game)
{
	switch (game.gameType) {
	// Replay is called inside the lambda, so DeckChoice is evaluated at the press and not when the
	// button is drawn.
	case GameType::RankedDuel:
	case GameType::FakeRankedDuel:
		// The main menu may yet buy the level that makes it a duel against a player.
		co_return Offer{"Duel", duelBackground, [this] { Replay({MenuNames::DeckSelect, DuelGameModeButton::DeckChoice()})(); }};
	case GameType::DailyChallenge:
		co_return Offer{"DailyChallenge", dailyChallengeBackground,
			[] { DailyChallengeButton::PlayDailyChallenge(DailyChallengeButton::GetChallengeId()); }};
	case GameType::PrivateMatch:
		co_return PrivateMatchOffer();
	case GameType::RankedSeason:
		co_return RankedOffer();
	case GameType::BossBattle:
		co_return co_await BossOffer();
	default:
		// Campaign kinds share this branch. A kind that is not handled gives an empty Offer, which
		// hides the button.
		co_return IsCampaign(game.gameType) ? CampaignOffer(game) : Offer();
	}
}

LastGamePlayedButton::Offer LastGamePlayedButton::CampaignOffer(PlayedGamesData::PlayedGame game)
{
	const CampaignData& played = *CampaignOf(game);
	if (game.gameType == GameType::Training)
		return {"TRAINING", played.largeIcon, Replay({played.name})};
	// Only the tutorial moves on to the next lessons; an adventure is offered again as it was
	// played. When all lessons are passed, NextLessons returns the played campaign, which is
	// complete, so the caption becomes "Hub.PlayAgain" instead of "Continue".
	const CampaignData& campaign = game.gameType == GameType::Tutorial ? NextLessons(played) : played;
	return {campaign.titleLocs, campaign.largeIcon, Replay({campaign.name}),
		game.gameType == GameType::Tutorial && !IsComplete(campaign) ? "Continue" : "Hub.PlayAgain"};
}

LastGamePlayedButton::Offer LastGamePlayedButton::PrivateMatchOffer()
{
	if (Vessa::HasPrivateServices())
		return {};
	// The saved flag decides which side of a private match is offered: creating one by way of the
	// deck choice, or joining one by way of the game modes screen.
	if (!Game::Player()->Data().lastPlayedGames.joinMatch)
		return {"Modes.Private.Title", createPrivateMatchBackground,
			Replay({MenuNames::DeckSelect, PrivateMatchGameModeButton::DeckChoice()})};
	const auto askForCode = [] {
		const auto record = std::make_shared<GameModesMenuData>(GameType::PrivateMatch);
		record->joinPrivateGame = true;
		GoTo(MenuNames::GameModes, record);
	};
	return {"Modes.Private.Title", joinPrivateMatchBackground, askForCode};
}

LastGamePlayedButton::Offer LastGamePlayedButton::RankedOffer()
{
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	if (!season)
		return {};
	// A season without art is still offered, with an empty picture reference.
	const RankedSeasonArtData* art = ArtOf(*season);
	return {"Ranked", art ? art->seasonButton : SpriteReference(),
		Replay({MenuNames::Ranked, std::make_shared<RankedMenuData>(season)})};
}

Task<LastGamePlayedButton::Offer> LastGamePlayedButton::BossOffer()
{
	using namespace BossBattleLeaderboardHandler;
	const auto event = SkuSettings::GetActiveEvent<BossBattleEvent>();
	if (!event)
		co_return Offer();
	// The picture depends on the stage, and the stage on the combined score of the global
	// leaderboard, so this offer has to wait.
	const int64_t globalScore = co_await LoadCombinedScore(GetGlobalLeaderboardId(event->id));
	if (!Exists())
		co_return Offer();
	const BossArtData* art = BossArtOf(event->FindStageSettingsFromGlobalScore(globalScore));
	co_return Offer{"BossBattle", art ? art->bossButtonIcon : SpriteReference(),
		Replay({.sceneName = MenuNames::BossBattle,
			.menuData = std::make_shared<BossBattleMenuData>(event),
			.showTransition = true})};
}

std::function<void()> LastGamePlayedButton::Replay(Start start)
{
	// Nothing opens yet. The action keeps its own copy of start, so it can be pressed again after
	// an opening was refused.
	return [this, start] { TaskExtensions::RunUnlessCancelled(PlayLastGameMode(start)); };
}

// Back from there leads to the game modes, as if the player had come that way.
Task<> LastGamePlayedButton::PlayLastGameMode(Start start)
{
	// The scope lives as long as this coroutine. Presses made while a screen is opening get an
	// empty one and do nothing.
	const BusyFlag::Scope scope = opening.Begin();
	if (!scope)
		co_return;

	const Ref<MenuManager> stack = MenuManager::Instance();
	// Added before the opening, so that the entry already lies behind the new screen. It has to be
	// taken back below if no screen comes.
	stack->AddHistory(MenuNames::GameModes, false, std::make_shared<GameModesMenuData>(lastGameType));
	// The lambda holds a copy of Close instead of this, so it does not depend on the button still
	// being there.
	const auto closeThisScreen = [close = Close] { RunAsync(close()); };
	const Task<Ref<Menu>> opened =
		stack->OpenMenu(start.sceneName, start.menuData, {.showTransition = start.showTransition, .onComplete = closeThisScreen});
	// Waiting through WhenAny, and not on the task itself, leaves a failure unraised until the
	// history has been put right.
	co_await WhenAny({opened});

	// Refused, or failed.
	if (stack && Exists() && (opened.Failure() || !opened.Result()))
		stack->RemoveHistory(MenuNames::GameModes);
	// Called for its exception alone: a failed opening is raised here, for RunUnlessCancelled to
	// deal with.
	opened.Result();
}

REGISTER_KINDS(LastGamePlayedButton);
