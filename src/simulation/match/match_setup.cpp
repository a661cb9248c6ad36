// A match before its first turn: the map, the loading, the start and the mulligan; and all of its timers.
// The AI and dropped sides answer at once, so a phase may be over before the call that entered it returns.

#include "data/all_data.h"
#include "simbridge/events/announcement_events.h"
#include "simbridge/events/stored_board_events.h"
#include "simulation/ai/ai_player.h"
#include "simulation/match.h"

namespace {

using MapList = std::vector<const MapData*>;

bool Lists(const std::vector<int>& mapIds, const MapData* map)
{
	return std::ranges::find(mapIds, map->uniqueId) != mapIds.end();
}

MapList PlayerFacingMaps()
{
	MapList maps = AllData::Get().allMapData.GetPlayerFacingMaps();
	if (maps.empty())
		throw MatchError("There is no map to play on");
	return maps;
}

// In the catalogue's order. When none of them exists, the match is played on the first ordinary map.
MapList MapsWithIds(const std::vector<int>& mapIds)
{
	const auto& allMaps = AllData::Get().allMapData.allMaps;
	MapList maps(allMaps.begin(), allMaps.end());
	// Filters a copy of the catalogue, so ids {7, 3} give 3 first if the catalogue lists it first.
	// The result is never empty, which lets callers take the first entry.
	std::erase_if(maps, [&](const MapData* map) { return !Lists(mapIds, map); });
	if (maps.empty())
		maps.push_back(PlayerFacingMaps().front());
	return maps;
}

} // namespace

Task<> MatchSimulator::ValidateAndInitializePlayers()
{
	std::vector<Task<>> checks;
	// The checks of both sides are started before either is awaited, and the returned task covers
	// the two together.
	for (Player* player : players)
		checks.push_back(player->ValidateAndInitializePlayer(playerInfos[player->playerIndex]));
	return WhenAll(std::move(checks));
}

void MatchSimulator::LoadTutorialState(GameState state)
{
	// From here on the presence of gameState marks a stored board: SetMap then attaches no map
	// effect, and StartMatchWhenReady loads instead of dealing hands.
	const GameState& stored = gameState.emplace(std::move(state));
	activeMap = MapsWithIds({stored.mapSaveStateData.mapId}).front();
	mapChoice = {.fixedMapIds = stored.fixedMaps,
		.mapVetoMax = stored.vetoMax,
		.allowVeto = stored.allowVeto,
		.vetoCount = {stored.playerOneSaveData.vetoCount, 0}};

	stormIds = stored.stormIds;
	stormDisabled = stored.stormDisabled;
	turnTimeDisabled = stored.turnTimeDisabled;
	mapTimeDisabled = stored.mapTimeDisabled;
	mulliganTimeDisabled = stored.mulliganTimeDisabled;
	playerTurn = stored.currentPlayerTurn;
	currentRound = stored.currentRound;
	startingPlayer = stored.startingPlayer;

	// Without fixed maps no map phase is entered. The state stays None, which StartMatchWhenReady
	// accepts for a stored board once there are heroes.
	if (!stored.fixedMaps.empty())
		SetupMap();
}

void MatchSimulator::SetupMap()
{
	if (matchEnded)
		return;

	// A veto leads back here, so a new offer gets the full 30 seconds again. The state must be set
	// before the sides are asked below, because ConfirmMap ignores answers outside the map phase.
	matchState = MatchState::Map;
	updateMapTimer = true;
	mapTimer = kMapSeconds;

	activeMap = &ChooseMap();
	// Recorded when offered, not when vetoed, so that the next call of ChooseMap passes over it.
	mapChoice.vetoedMapIds.push_back(activeMap->uniqueId);
	AddSimEvent(WaitingForMapConfirmationEvent{
		mapChoice.vetoCount[0], mapChoice.vetoCount[1], activeMap->uniqueId, mapChoice.mapVetoMax, mapChoice.allowVeto});
	ForEachDroppedSide(&MatchSimulator::AcceptMap);
	ForEachAI(&AIDude::WaitingForConfirmMap);
}

const MapData& MatchSimulator::ChooseMap()
{
	const bool isDrawn = mapChoice.fixedMapIds.empty();
	MapList maps = isDrawn ? PlayerFacingMaps() : MapsWithIds(mapChoice.fixedMapIds);

	const auto wasOffered = [&](const MapData* map) { return Lists(mapChoice.vetoedMapIds, map); };
	// When everything has been offered, the round starts again; otherwise the erasure below would
	// leave nothing to pick from. With maps 3 and 7, the offers run 3, 7, 3.
	if (std::ranges::all_of(maps, wasOffered))
		mapChoice.vetoedMapIds.clear();
	std::erase_if(maps, wasOffered);
	// Fixed maps go in order and take no draw from the match's generator, so the later draws do
	// not shift.
	return *maps[isDrawn ? random.Next(0, static_cast<int>(maps.size())) : 0];
}

void MatchSimulator::AcceptMap(int side)
{
	ConfirmMap(side, /*veto=*/false, activeMap->uniqueId);
}

void MatchSimulator::ConfirmMap(int side, bool veto, int mapId)
{
	// The id must match the current offer, so a late answer to a map that has since been vetoed is
	// not taken for an answer to its successor.
	if (matchState != MatchState::Map || matchEnded || mapId != activeMap->uniqueId)
		return;

	// A veto that the side has no right to counts as its consent, but does not set the map.
	mapChoice.confirmed[side] = true;
	if (!veto) {
		if (mapChoice.confirmed.AllSet())
			SetMap();
	} else if (mapChoice.allowVeto && mapChoice.vetoCount[side] > 0) {
		--mapChoice.vetoCount[side];
		// Cleared before the new offer, because SetupMap lets dropped sides and the AI answer at
		// once, and clearing afterwards would wipe out those answers. With counts {1, 1}, a veto
		// of side 0 leaves {0, 1} and no confirmations.
		mapChoice.confirmed = {};
		SetupMap();
	}
}

void MatchSimulator::SetMap()
{
	if (!gameState && activeMap->mapEffectData) {
		for (Player* player : players)
			player->hero->AttachChild(*activeMap->mapEffectData);
	}
	AddSimEvent(MoveToInGameEvent{});
	AddSimEvent(LoadMapEvent{activeMap->uniqueId});

	// PlayerReady starts the match only from a state that has a map, so Loading has to be set
	// before the dropped sides and the AI report.
	matchState = MatchState::Loading;
	ForEachDroppedSide(&MatchSimulator::PlayerReady);
	ForEachAI(&AIDude::WaitingForPlayerReady);
	// Needed when both sides had reported before there was a map, since a repeated report starts
	// nothing. If an answer above has already started the match, the state is no longer Loading
	// and this call does nothing.
	StartMatchWhenReady();
}

void MatchSimulator::PlayerReady(int side)
{
	if (!std::exchange(readyPlayers[side], true))
		StartMatchWhenReady();
}

void MatchSimulator::StartMatchWhenReady()
{
	// A report that comes early is kept until there is a map. A stored board may bring its own.
	const bool hasMap = matchState == MatchState::Loading || (matchState == MatchState::None && gameState && HasHeroes());
	if (!hasMap || !readyPlayers.AllSet() || matchEnded)
		return;

	if (gameState) {
		// A stored board skips the mulligan: LoadMatch goes straight to SetHand, which opens the
		// turns.
		LoadMatch();
	} else {
		SetupMatchDetails();
		SetupHand();
	}
}

void MatchSimulator::LoadMatch()
{
	players[0]->LoadSaveState(gameState->playerOneSaveData);
	players[1]->LoadSaveState(gameState->playerTwoSaveData);
	AddSimEvent(LoadMatchEvent{stormDisabled, playerTurn, stormIds});
	onMatchLoadedActions.Fire();
	SetHand();
}

void MatchSimulator::SetupMatchDetails()
{
	// A local match starts with side 0 and takes no draw here.
	startingPlayer = localMatch ? 0 : random.Next(kSides);
	playerTurn = startingPlayer;
	currentRound = 1;

	for (Player* player : players) {
		for (const auto& [effectId, modifiedVariables] : playerInfos[player->playerIndex].matchEffectIds) {
			// Negative ids are passed over as empty entries.
			if (effectId >= 0)
				player->hero->LoadChild(effectId, modifiedVariables);
		}
	}

	// The values are generated before the record is sent, so cards and consumables already exist
	// when it leaves. Whatever the start actions below send comes after it.
	AddSimEvent(
		StartMatchEvent{GenerateStartMatchValues(), activeMap->uniqueId, startingPlayer, localMatch, stormDisabled, stormIds});
	onMatchStartActions.Fire();
}

std::array<StartMatchPlayerValues, 2> MatchSimulator::GenerateStartMatchValues()
{
	// This loop finishes for both sides before the next one reads a hero, since the cards of one
	// side may change the hero of the other.
	for (Player* player : players) {
		player->deck->CreateCards();
		player->hero->AddConsumables(playerInfos[player->playerIndex].consumableIds);
	}

	// Last, because the rules of all these may have changed either hero.
	std::array<StartMatchPlayerValues, 2> values;
	for (const Player* player : players) {
		const Hero& hero = *player->hero;
		VariableMap variables = hero.GetModifiedVariables();

		// Also what the set-up gave the value that the record has, such as a boss's first stage.
		for (const auto& [variable, value] : playerInfos[player->playerIndex].heroVariableOverrides)
			variables[variable] = hero.GetInt(variable);
		values[player->playerIndex] = {hero.data->heroId, hero.id, hero.activeCosmetics, std::move(variables)};
	}
	return values;
}

void MatchSimulator::SetupHand()
{
	matchState = MatchState::Mulligan;
	updateMulliganTimer = true;

	// A side whose maximum is 0 has nothing to choose and is confirmed at once. If that holds for
	// both, SetHand runs inside this loop, and the later confirmations find the mulligan closed.
	for (const Player* player : players) {
		if (const int most = player->GetMulliganMax(); most != 0)
			AddSimEvent(WaitingForHandConfirmationEvent{player->playerIndex, player->GetMulliganCount(), most, false});
		else
			ConfirmHand(player->playerIndex);
	}
	ForEachDroppedSide(&MatchSimulator::ConfirmHand);
	ForEachAI(&AIDude::WaitingForConfirmHand);
}

void MatchSimulator::ConfirmHand(int side)
{
	if (!IsMulliganOpen())
		return;
	confirmedHand[side] = true;
	if (confirmedHand.AllSet())
		SetHand();
}

void MatchSimulator::SetHand()
{
	// Reached by the last confirmation, by the mulligan timer or from a stored board. Leaving the
	// Mulligan state first keeps a further confirmation or timer step from running this again.
	matchState = MatchState::Turns;
	matchStarted = true;
	for (Player* player : players)
		player->CloseMulligan();

	AddSimEvent(PlayersReadyEvent{});
	if (gameInfo.GameType == GameType::BossBattle)
		AddSimEvent(BossPhaseChangeEvent{.phaseNumber = 1});
	onSendStartGameMessagesAction.Fire();
	CheckForPlimpDeath();

	// Both sides are started before the first turn begins.
	for (Player* player : players)
		player->StartMatch();
	StartTurn();
}

void MatchSimulator::Process(float elapsedSeconds)
{
	if (!matchEnded)
		ProcessSetupTimers(elapsedSeconds);
	// Tested again, because the timers above may have started the match or ended it. A match that
	// starts in this step also has its clock advanced by it.
	if (!matchStarted || matchEnded)
		return;

	gameTimer += elapsedSeconds;
	ProcessTurnTimers(elapsedSeconds);
	for (int side = 0; side < kSides; ++side) {
		// The end is tested for each side, because what the first AI does may finish the match.
		// Hover cards are updated in either side's turn, but an AI acts only in its own and while
		// no switch is pending.
		if (!aiDudes[side] || matchEnded)
			continue;
		aiDudes[side]->UpdateHoverCards();
		if (side == playerTurn && !IsSwitchPending())
			aiDudes[side]->Update();
	}
}

void MatchSimulator::ProcessSetupTimers(float elapsedSeconds)
{
	if (matchState == MatchState::Mulligan && !mulliganTimeDisabled) {
		mulliganTimer -= elapsedSeconds;
		// ConfirmHand already refuses answers at exactly 0, while the phase itself ends once the
		// timer falls below it.
		if (mulliganTimer < 0)
			SetHand();
	} else if (matchState == MatchState::Map && !mapTimeDisabled) {
		// Stopping at 0 makes the exact comparison below reliable: 0.5 seconds left and a step of
		// 0.7 give 0, not -0.2. The map on offer is then set, whoever has answered.
		mapTimer = std::max(0.0f, mapTimer - elapsedSeconds);
		if (mapTimer == 0)
			SetMap();
	} else if (matchState == MatchState::Loading) {
		// Counts up and ends nothing here; the loading phase lasts until both sides are ready.
		loadingTimer += elapsedSeconds;
	}
}

void MatchSimulator::ProcessTurnTimers(float elapsedSeconds)
{
	// It can do so for ever, and its opponent may leave the table.
	const bool isOnlyAIWaiting = localMatch && !aiDudes[playerTurn];
	if (IsSwitchPending()) {
		// While a switch is pending, this timer runs in place of the turn timer. When it is used
		// up, the switch is forced without waiting for the reports.
		endTurnTimer -= elapsedSeconds;
		if (endTurnTimer <= 0)
			SwitchActivePlayers(currentRound, playerTurn, playerTurn, /*forced=*/true);
	} else if (!turnTimeDisabled && !isOnlyAIWaiting && turnTimer > 0) {
		// A turn timer that stands at 0 does not enter this branch, so one expiry ends the turn
		// once.
		turnTimer = std::max(0.0f, turnTimer - elapsedSeconds);
		if (turnTimer == 0)
			GetCurrentPlayer().PlayerEndTurn(true);
	}
}

void MatchSimulator::PlayerDisconnected(int side, bool shuttingDown)
{
	// Kept for the later phases, which ask ForEachDroppedSide when they open. Only the phase that
	// is open now has to be answered below, and on a shutdown not even that.
	disconnectedPlayers[side] = true;
	if (shuttingDown)
		return;

	if (matchState == MatchState::Map)
		AcceptMap(side);
	else if (matchState == MatchState::Loading)
		PlayerReady(side);
	else if (matchState == MatchState::Mulligan)
		ConfirmHand(side);
}

void MatchSimulator::ForEachDroppedSide(void (MatchSimulator::*answer)(int))
{
	// One answer may close the phase before the next side is reached. That is harmless, because
	// each answering method checks the state itself.
	for (int side = 0; side < kSides; ++side) {
		if (disconnectedPlayers[side])
			(this->*answer)(side);
	}
}

void MatchSimulator::ForEachAI(void (AIDude::*tell)())
{
	for (AIDude* ai : aiDudes) {
		if (ai)
			(ai->*tell)();
	}
}
