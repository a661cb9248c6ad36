// The course of a match, from its map to its rewards.

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/random/random.h"
#include "data/all_data.h"
#include "engine/graphics/camera.h"
#include "engine/ui/toggle.h"
#include "ingame_ui/animation/task_utils.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/halves/consumable_belt.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/announcer.h"
#include "ingame_ui/panels/emotes.h"
#include "ingame_ui/panels/end_game_ui.h"
#include "ingame_ui/panels/side_panels.h"
#include "ingame_ui/panels/storm.h"
#include "ingame_ui/panels/turn_timer.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/screen/match_reports.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

namespace {

constexpr int kResultMilliseconds = 1000;
constexpr float kThunderShake = 0.09f;
constexpr float kThunderSeconds = 0.45f;

// Draws points from the cube around the sphere until one lies inside it. This spreads them evenly
// over the volume, and since the sphere fills about 52% of the cube, two tries are enough on
// average.
Vector3 RandomPointInUnitSphere()
{
	const auto coordinate = [] { return GlobalRandom().NextFloat() * 2 - 1; };
	for (;;) {
		const Vector3 point = {coordinate(), coordinate(), coordinate()};
		if (point.Length() <= 1)
			return point;
	}
}

// The opponent's rank is an ornament, for which no match waits in vain.
Task<SeasonRank> RankOrLowest(std::string vessaId)
{
	// The await has to stay inside the try block, because a failed request throws there. The id is
	// taken by value, so it outlives the caller's string while the request runs.
	try {
		co_return co_await MatchScreenServices::Get().GetOpponentSeasonRank(std::move(vessaId));
	} catch (const std::exception&) {
		co_return SeasonRank{};
	}
}

// Relies on the values of EndMatchWinner being player numbers, as ShowResultOnHeroes does too.
bool HasWon(const ClientBridge& bridge, EndMatchWinner winner)
{
	return bridge.IsClientPlayer(static_cast<int>(winner));
}

} // namespace

// The start.

Task<> InGameUI::OnMapLoaded(int activeMap)
{
	// An unknown map, or one without art data, throws before the panel or the music has changed.
	const MapData* map = AllData::Get().allMapData.GetMapById(activeMap);
	if (!map || !map->mapArtData)
		throw std::runtime_error(fmt::format("There is no map {}", activeMap));
	sidePanels->ShowMap(*map);

	Audio::FadeMusic();
	// The boss music takes precedence over the map's own playlist. A map without audio data starts
	// no new music after the fade.
	if (match->gameInfo.GameType == GameType::BossBattle)
		Audio::PlayMusic("MusicInGameBoss");
	else if (map->mapAudioData)
		Audio::PlayMusicFromPlaylist(map->mapAudioData->musicPlaylist);
	// This is no coroutine: the panel and the music change during the call, and the returned task
	// covers only the loading of the scene.
	return LoadMap(map->mapArtData->sceneName);
}

Task<> InGameUI::OnMatchStarted(const StartMatchEvent& start)
{
	storm->SetTable(start.stormDisabled, start.stormIds);

	const StartMatchPlayerValues& opponent = start.playerStartingValues[Bridge().GetOpponentPlayerNumber()];
	// The variable may be missing, in which case the stage counts as 1.
	const int* stage = opponent.variables.Find(VariableId::CurrentBossStage);
	const int bossStage = stage ? *stage : 1;
	// Stages count from 1 and the panel's argument from 0, so stage 1 is passed as 0.
	sidePanels->bossEffectsPanel->SetBossName(bossStage - 1, opponent.heroId);
	MatchReports::Started(*this, {.goingFirst = Bridge().IsClientPlayer(start.firstPlayerIndex), .bossStage = bossStage});
	MatchScreenServices::Get().BeginCampaignStep(match->gameInfo.CampaignId, match->gameInfo.CampaignStepId);

	// The halves are filled one after the other. The screen may close during each wait, so Exists
	// is asked again before the next half is followed.
	for (int playerNumber = 0; playerNumber < std::ssize(start.playerStartingValues) && Exists(); ++playerNumber) {
		const StartMatchPlayerValues& values = start.playerStartingValues[playerNumber];
		PlayerUI& half = *GetPlayerUI(playerNumber);
		half.MatchStart(start.playerStartingValues, playerNumber, playerNumber == start.firstPlayerIndex, start.activeMap);
		co_await half.SetStartingValues(Bridge().GetPlayerName(playerNumber), AllData::Get().allHeroesData.GetHero(values.heroId),
			values.heroUniqueId, values.variables, values.activeCosmetics);
	}
	if (!Exists())
		co_return;
	emoteOptions->Init(*opponentUI);
	// Not awaited, so a slow answer about the opponent's rank does not hold up the match.
	if (match->gameInfo.GameType == GameType::RankedSeason)
		TaskExtensions::RunAsync(ShowSeasonRanks());
}

Task<> InGameUI::ShowSeasonRanks()
{
	const std::optional<SeasonStanding> own = MatchScreenServices::Get().GetSeasonStanding();
	// Without a standing of one's own in a season from 1 upwards, neither side shows a rank.
	if (!own || own->seasonNumber < 1)
		co_return;
	// One's own rank is known at once and is shown before the request for the other goes out.
	clientUI->SetSeasonData(own->seasonNumber, own->rank.tier, own->rank.innerTier);

	const SeasonRank other = co_await RankOrLowest(Bridge().GetPlayerVessaId(Bridge().GetOpponentPlayerNumber()));
	// The opponent is shown under the player's own season number. A negative tier is raised to 0.
	if (Exists())
		opponentUI->SetSeasonData(own->seasonNumber, std::max(other.tier, 0), other.innerTier);
}

void InGameUI::OnMatchLoaded(bool stormDisabled, std::vector<StormInfo> stormIds, int playerTurn)
{
	storm->SetTable(stormDisabled, std::move(stormIds));
	for (PlayerUI* half : Halves())
		half->MatchLoaded();
	emoteOptions->Init(*opponentUI);
	// There is no start record here, so the stage is read from the opponent's hero, after
	// MatchLoaded has run on both halves.
	MatchReports::Restored(*this,
		{.goingFirst = Bridge().IsClientPlayer(playerTurn),
			.bossStage = opponentUI->heroUI->GetInt(VariableId::CurrentBossStage)});
}

void InGameUI::PlayersReady()
{
	for (PlayerUI* half : Halves())
		half->PlayersReady();
}

// Turns.

Task<> InGameUI::OnTurnStarted(int playerTurn, int round)
{
	const bool isOwnTurn = Bridge().IsClientPlayer(playerTurn);
	// The announcement is awaited before anything else changes. Until it has ended, activePlayer
	// and currentRound still hold the previous turn, and OnUpdate goes on using them.
	co_await (isOwnTurn ? announcer->Announce("YourTurn", Announcer::Tone::OwnTurn)
						: announcer->Announce("OpponentsTurn", Announcer::Tone::OpponentsTurn));
	if (!Exists())
		co_return;

	// Set before ForecastStorm is called, which takes the round from this field.
	currentRound = round;
	activePlayer = playerTurn;
	GetPlayerUI(playerTurn)->StartTurn(round, playerTurn);
	GetOpponentUI(playerTurn)->OpponentStartTurn(round, playerTurn);

	// Set on each turn, so that the player's own turn clears what the opponent's turn began.
	opponentUI->heroUI->SetBool("Thinking", !isOwnTurn);
	if (isOwnTurn)
		Audio::Play("YourTurn");
	announcer->ShowRound(round);
	turnTimer->StartTurn(isOwnTurn);
	ForecastStorm();

	AnalyticsManager::PlayerStartedTurn(round, playerTurn);
}

void InGameUI::ForecastStorm()
{
	const auto allowsStorm = [](const PlayerUI* half) { return half->heroUI->GetBool(VariableId::EnableStorm); };
	// One hero that allows the storm is enough. The forecast is read only after ShowRound has been
	// given the new round.
	storm->ShowRound(currentRound, std::ranges::any_of(Halves(), allowsStorm));
	if (storm->Forecast())
		extraVariables["StormCountdown"] = storm->Forecast()->roundsLeft;
}

void InGameUI::OnTurnEnded(int playerTurn)
{
	const Ref<PlayerUI> mover = GetPlayerUI(playerTurn);
	// The report is given the half before EndTurn acts on it.
	if (Bridge().IsClientPlayer(playerTurn))
		MatchReports::TurnEnded(*mover);
	mover->EndTurn();
	Audio::Play("NewTurn");
}

void InGameUI::OnTurnEndedCancelled(int playerTurn)
{
	GetPlayerUI(playerTurn)->EndTurnCancelled();
}

Task<> InGameUI::OnStormIncreasesStart(int playerTurn, int64_t effectId, bool firstTime)
{
	co_await announcer->Announce(firstTime ? "StormBegins" : "StormIncreases", Announcer::Tone::Storm);
	if (!Exists())
		co_return;
	Audio::Play("Zuvarra");
	// Stays set after this method returns, until OnStormIncreasesEnd puts it back to -1. What is
	// played in between can thus tell whom the storm is striking.
	struckPlayer = playerTurn;

	// Each Plimp that it sends has a line of its own.
	if (!storm->Forecast() || !storm->Forecast()->GetCard())
		AddHistoryEntry("HistoryMessageStormStruck", HistoryText::Player(playerTurn));
	// Awaited, so that the lightning and the shaking come after the effect.
	co_await GetPlayerUI(playerTurn)->playFieldUI->PlayEffect(AllData::Get().allEffectData.GetEffectFromID(effectId));
	if (!Exists())
		co_return;
	Audio::Play("ZuvarraLightning");
	// Left to run by itself, so the next record need not wait for the camera to settle.
	TaskExtensions::RunAsync(RunCameraShake(kThunderShake, kThunderSeconds));
}

Task<> InGameUI::RunCameraShake(float magnitude, float duration)
{
	// It dies away, and at once when the player takes aim.
	const auto goesOn = [&] { return arenaCamera && !(clientUI && clientUI->IsHoldingSomething()); };
	// The condition is asked again after each frame, since the camera may be gone by then. A
	// duration of 0 never enters the loop, so the division below cannot be by zero.
	for (float elapsed = 0; elapsed < duration && goesOn(); co_await NextFrame()) {
		// The strength falls evenly from 1 towards 0. With a magnitude of 0.09 over 0.45 seconds,
		// after 0.15 seconds left is 1 - 0.15 / 0.45 = 0.67, and the camera strays by 0.06 at
		// most.
		const float left = 1 - elapsed / duration;
		elapsed += Clock::DeltaTime();
		// Measured from the resting position and not from the last one, so the offsets do not add
		// up to a drift.
		arenaCamera->Object().SetWorldPosition(startingCameraPosition + RandomPointInUnitSphere() * magnitude * left);
	}
	// Needed however the loop ended, since the last frame left the camera off its place.
	if (arenaCamera)
		arenaCamera->Object().SetWorldPosition(startingCameraPosition);
}

// The end.

Task<> InGameUI::OnMatchEnded(const EndMatchEvent& end)
{
	// Set first: OnUpdate then leaves the timer and the damage indicators alone, so that stopping
	// and clearing them below is not undone in the next frame.
	endedGame = true;
	Audio::FadeMusic();
	turnTimer->Stop();
	damageIndicators->Show(0, 0);
	ToggleAll();
	emoteOptions->mutePanel->SetActive(false);

	// Before anything that is only shown, and might fail.
	RecordResult(end);
	for (PlayerUI* half : Halves())
		half->OnGameOver();
	opponentUI->heroUI->SetBool("Thinking", false);
	ShowResultOnHeroes(end);

	// A changed game speed ends here, before the pause and the end panel.
	Clock::SetTimeScale(1);
	co_await TaskUtils::DelayBasedOnGameTime(kResultMilliseconds, true);
	if (!Exists())
		co_return;
	const int score = clientUI->heroUI->GetInt(VariableId::PlayerScore);
	// If the earlier score could not be read, the new one stands in for it. A score of 1200 is
	// then passed as 1200 and 1200, which is no improvement.
	activeEndGameUI->SetScore(score, previousScore.value_or(score));
	activeEndGameUI->ShowEndGame(end);
}

void InGameUI::ShowResultOnHeroes(const EndMatchEvent& end)
{
	for (PlayerUI* half : Halves())
		half->heroUI->Trigger(half->playerId == static_cast<int>(end.endMatchWinner) ? "Victory" : "Defeat");

	// In a lesson the heroes keep quiet, and a win is still heard.
	const bool won = HasWon(Bridge(), end.endMatchWinner);
	// A draw reaches neither the hero's voice nor the sound of victory, and a lost lesson is
	// silent as well.
	if (end.endMatchWinner != EndMatchWinner::Draw && !end.gameInfo.IsTutorial())
		clientUI->heroUI->PlayVictorySound(won);
	else if (won)
		Audio::Play("Victory");
}

void InGameUI::RecordResult(const EndMatchEvent& end)
{
	MatchScreenServices& services = MatchScreenServices::Get();
	const GameInfo& game = end.gameInfo;
	const bool won = HasWon(Bridge(), end.endMatchWinner);
	// A won deck is counted for each game type, whereas the flag below is narrower.
	if (won) {
		services.CountDeckWin(Bridge().myPlayerInfo.deck);
		services.CompleteCampaignStep(game.CampaignId, game.CampaignStepId);
	}
	// Also called after a loss or a draw, so that an earlier win does not remain on record.
	services.SetHasWonLastGame(won && GameTypeExtensions::CanEarnStatsAndXp(game.GameType) && !game.IsTutorial());

	if (game.GameType == GameType::BossBattle) {
		// Without an event id there is nothing to file the score under, so both steps are left
		// out.
		if (bossEventId) {
			// The score to beat is not affected by this, as it was read into previousScore at the
			// opening.
			services.ClearBossScoreCaches(*bossEventId);
			MatchReports::BossScore(*this, *bossEventId);
		}
	} else if (game.CampaignId == CampaignId::LancersBattleground && won) {
		services.WinBattleground(clientUI->consumableBeltUI->usedConsumablesId);
	} else if (game.CampaignId == CampaignId::LancersBattleground) {
		// The loss is taken from the two counts: 3 lives before and 2 after are reported as 1
		// lost.
		const LifeLoss lives = services.LoseBattleground();
		AnalyticsManager::AdventureLifeLoss(lives.before, lives.before - lives.after, lives.after, lives.currentStepIndex);
	} else if (game.IsTutorial() && won) {
		AnalyticsManager::TutorialComplete(ToString(game.CampaignId));
	}
}

void InGameUI::OnMatchXpAwarded(const EndMatchRewardsEvent& rewards)
{
	// Only the first record counts. A second pass could read experience that the refresh below has
	// already raised, and would pass it off as the state before the match.
	if (result)
		return;

	MatchScreenServices& services = MatchScreenServices::Get();
	const SimBridge::PlayerInfo& player = Bridge().myPlayerInfo;
	// The previous values must be taken before RefreshStatsAndXp is started. Once result is set,
	// OnUpdate also stops reporting a lost server.
	result = {.activeHero = player.deck.heroId,
		.win = HasWon(Bridge(), rewards.endMatchWinner),
		.draw = rewards.endMatchWinner == EndMatchWinner::Draw,
		.gameInfo = rewards.gameInfo,
		.cosmetics = player.activeCosmetics,
		.previousPlayerXp = services.GetPlayerXp(),
		.previousHeroXp = services.GetHeroXp(player.deck.heroId),
		.previousMatches = services.GetMatches()};
	// Comes after result is filled, because Leave hands that on when the player goes out through
	// the panel.
	activeEndGameUI->AwardedRewards();

	const GameType gameType = rewards.gameInfo.GameType;
	if (GameTypeExtensions::CanEarnStatsAndXp(gameType))
		TaskExtensions::RunAsync(services.RefreshStatsAndXp(gameType));
	MatchReports::Ended(*this, *result, rewards.endGameXp.playerXp);
}
