#pragma once

#include "common/random/random.h"
#include "data/targets.h"
#include "simbridge/events/sim_event.h"
#include "simbridge/model/game_state.h"
#include "simulation/match/match_services.h"
#include "simulation/match/trigger_handler.h"
#include "simulation/match/zuv_collection.h"
#include "simulation/player/player.h"

class AIDude;
struct MapData;

// The match cannot go on: its set-up names what the catalogue lacks, or it ran out of object ids.
struct MatchError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The rules of one match. Commands come in through its two players, time through Process, and all that
// it decides leaves at once as event records. The same set-ups, seed and commands give the same records.
//
// It is only a frame: drawing, paying, placing and damage are triggers in the content, which listen to
// the bus that it derives from. It keeps everything that it ever created until it is itself destroyed.
class MatchSimulator final : public TriggerHandler {
public:
	enum class MatchState { None, Map, Loading, Mulligan, Turns };

	using EventSink = std::function<void(const SimEventPtr&)>;
	using LogSink = std::function<void(std::string_view)>;

	static constexpr float kMapSeconds = 30;
	static constexpr float kMulliganSeconds = 30;
	static constexpr float kTurnSwitchSeconds = 120;

	// Either callback may be empty. Then await ValidateAndInitializePlayers, and call SetupMap.
	MatchSimulator(std::string matchId, ZuvCollection<SimBridge::PlayerInfo> playerInfos, int seed, GameInfo gameInfo,
		MatchServices& services, EventSink sendSimEventToPlayers, LogSink logMessage = {});
	~MatchSimulator();

	// Objects (match_simulator.cpp).

	// Makes anything that lasts until the match ends. An object takes the next id; give it its data next:
	// sim.Create<Simulation::Plimp>(player, cosmetics).SetData(record).
	template <class T, class... Args>
	T& Create(Args&&... args)
	{
		return owned.Create<T>(std::forward<Args>(args)...);
	}

	// Null when the id names nothing, something destroyed, or an object of another class.
	template <class T = VariableObject>
	T* FindObject(ObjectId id) const
	{
		const auto index = static_cast<size_t>(id.value);
		return index < simObjects.size() ? As<T>(simObjects[index]) : nullptr;
	}

	template <SimEventRecord Event>
	void AddSimEvent(Event event)
	{
		AddSimEvent(MakeSimEvent(std::move(event)));
	}

	void AddSimEvent(const SimEventPtr& event)
	{
		++happenings;
		if (sendSimEventToPlayers)
			sendSimEventToPlayers(event);
		lastSimEventTimeSecs = services.RealTime();
	}

	void Log(std::string_view message) const;

	// Pairs the start record of an action with its end on the screens.
	int GetNextActionIndex() { return currentActionIndex++; }

	// A side that does anything in its turn is not idle.
	void PlayerInteraction(int side);

	Player& GetPlayer(int side) const { return *players[side]; }
	Player& GetCurrentPlayer() const { return GetPlayer(playerTurn); }
	Player& GetOpponentPlayer(const Player& player) const { return GetPlayer(1 - player.playerIndex); }
	const std::string& GetPlayerVessaId(int side) const { return playerInfos[side].vessaId; }
	bool IsTutorialMatch() const { return gameInfo.IsTutorial(); }

	TimeSpan MatchDuration() const;

	// Older than ten minutes, and silent for five.
	bool IsStale() const;

	// Targets (target_queries.cpp).

	// The candidates of each kind in turn, as the owner's side sees them, that meet the conditions.
	Targets GetValidTargets(std::span<const TargetType> kinds, const ConditionList& conditions, VariableObject& owner) const;

	// Alive or not; the Plimps by priority.
	SmallList<Plimp*> GetAllFriendlyPlimps(const Player& player) const;
	SmallList<Monkey*> GetAllFriendlyMonkeys(const Player& player) const;

	// Before the first turn, and time (match_setup.cpp).

	Task<> ValidateAndInitializePlayers();

	// Starts from a stored board instead of fresh decks.
	void LoadTutorialState(GameState state);

	// Offers a map. The phases follow from the answers: map, loading, mulligan, turns.
	void SetupMap();
	void ConfirmMap(int side, bool veto, int mapId);
	void PlayerReady(int side);
	bool HasAnsweredMap(int side) const { return mapChoice.confirmed[side]; }
	void ConfirmHand(int side);
	bool IsMulliganOpen() const { return matchState == MatchState::Mulligan && mulliganTimer > 0 && !matchEnded; }

	// Counts every timer down and lets the AI act.
	void Process(float elapsedSeconds);

	// From now on the match answers for that side wherever it would wait for it.
	void PlayerDisconnected(int side, bool shuttingDown = false);

	// Turns (turn_cycle.cpp).

	void StartTurn();

	// Runs the combat and the storm, then waits for both screens to report with SwitchActivePlayers.
	void EndTurn(bool timeout);

	// The combat alone.
	void FakeEndTurn();
	void SwitchActivePlayers(int round, int turn, int side, bool forced);
	bool IsSwitchPending() const { return endTurnTimer >= 0; }

	bool StormEnabled() const;

	// The last entry serves all later rounds. Empty in a match without a storm.
	StormInfo GetStormId(int round) const;
	StormInfo GetStormId() const { return GetStormId(currentRound); }

	// Combat (combat.cpp). All end with the death and end checks.

	void PerformMonkeyAttack(Player& player, Monkey& monkey, VariableObject& target);
	void PerformHeroAbilityUse(Player& player, int abilityIndex, VariableObject* target);

	// For a command, whose records repeat the id that it gave, also one that names nothing.
	void PerformHeroAbilityUse(Player& player, int abilityIndex, VariableObject* target, ObjectId targetId);

	// Deaths and the end (match_resolution.cpp).

	void CheckForHeroDeath();
	void CheckForPlimpDeath();
	void CheckForMatchEnd();

	// The three above, in that order. Whatever may change health is followed by it.
	void RunChecks();

	Task<> ConcedeMatch(int concedingSide, Concession reason);

	MatchServices& services;
	const std::string matchId;
	const GameInfo gameInfo;
	const int seed;

	// Only the rules draw from it. The order and number of the draws are part of the rules.
	Random random;

	ZuvCollection<SimBridge::PlayerInfo> playerInfos;
	ZuvCollection<Player*> players;

	// Every object at the index of its id; null once it is destroyed.
	std::vector<SimulationObject*> simObjects;

	// Grows with every record that leaves and every rule that acts. While it stands still, nothing has changed.
	int64_t happenings = 0;

	int nextGameActionId = 0;
	int nextStatusId = 0;
	int nextTriggerId = 0;
	int nextPickActionId = 0;

	MatchState matchState = MatchState::None;
	bool matchStarted = false;
	bool matchEnded = false;

	// At least one side is played by the AI.
	bool localMatch = false;

	// The map on offer, and then the one played on.
	const MapData* activeMap = nullptr;

	int startingPlayer = 0;
	int playerTurn = 0;
	int currentRound = 0;

	// Indexed by round.
	std::vector<StormInfo> stormIds;
	bool stormDisabled = false;

	// Seconds left, but for the game's clock, which counts up. The switch timer is -1 while no switch is pending.
	float mapTimer = kMapSeconds;
	float mulliganTimer = kMulliganSeconds;
	float turnTimer = 0;
	float endTurnTimer = -1;
	float gameTimer = 0;

	// Seconds for which the sides have been loading.
	float loadingTimer = 0;

	bool mapTimeDisabled = false;
	bool mulliganTimeDisabled = false;
	bool turnTimeDisabled = false;

	// Set when a timer starts. The session tells the players, and clears the flag.
	bool updateMapTimer = false;
	bool updateMulliganTimer = false;
	bool updateTurnTimer = false;

	ZuvCollection<bool> readyPlayers;
	ZuvCollection<bool> disconnectedPlayers;

	// Cancelled with the simulator, for coroutines that may wake after it is gone.
	CancellationToken Lifetime() const { return lifetime.Token(); }

private:
	// How the sides agree on a map.
	struct MapChoice {
		// Empty when any map that players know may be drawn.
		std::vector<int> fixedMapIds;
		std::vector<int> vetoedMapIds;
		int mapVetoMax = 0;
		bool allowVeto = false;
		ZuvCollection<int> vetoCount;
		ZuvCollection<bool> confirmed;
	};

	struct PlimpMovement {
		bool advanced = false;
		bool attacked = false;
	};

	struct Ending {
		// Null for a draw.
		Player* winner = nullptr;
		bool hasConceded = false;
		bool wasDeckOut = false;
		bool wasDisconnect = false;
	};

	const MapData& ChooseMap();
	void SetMap();
	void StartMatchWhenReady();
	void LoadMatch();
	void SetupMatchDetails();
	std::array<StartMatchPlayerValues, 2> GenerateStartMatchValues();
	void SetupHand();
	void SetHand();
	void ProcessSetupTimers(float elapsedSeconds);
	void ProcessTurnTimers(float elapsedSeconds);
	void ForEachDroppedSide(void (MatchSimulator::*answer)(int));
	void ForEachAI(void (AIDude::*tell)());
	void AcceptMap(int side);

	// Each returns whether the match goes on.
	bool RunMonkeyPhase();
	bool RunPlimpPhase();
	bool RaiseStorm();
	void OpenTurnSwitch();

	void RunMonkeyAutoAttack();
	void AutoAttackWith(Monkey& monkey);
	PlimpMovement RunPlimpAttack();
	void PerformPlimpAttack(Player& player, Plimp& plimp, Hero& hero);
	void DefendWith(Monkey& monkey, Plimp& plimp);
	bool CheckMonkeyDefend(Monkey& monkey, Plimp& plimp);

	bool HasHeroes() const;
	bool RemoveDeadPlimps(Player& player);
	Task<> EndMatch(Ending ending);
	Task<> SendRewards(EndMatchWinner result);
	std::string DescribeEnding(const Ending& ending) const;

	EventSink sendSimEventToPlayers;
	LogSink logMessage;
	double creationTimeSecs;
	double lastSimEventTimeSecs;
	CancellationSource lifetime;

	Arena owned;
	ZuvCollection<AIDude*> aiDudes;
	std::optional<GameState> gameState;
	MapChoice mapChoice;
	ZuvCollection<bool> confirmedHand;

	// What a side did in this turn, and how many of its turns in a row ran out while it did nothing.
	ZuvCollection<int> actionCount;
	ZuvCollection<int> timeOutCount;

	// How many hand-overs a side has yet to report in time, to make up for those that it has not, and when the first report of
	// the last one came.
	ZuvCollection<int> owedReports;
	float firstReportTime = 0;

	// 1 once the side's screen is ready for the hand-over.
	ZuvCollection<int> endTurnReadyCount;
	bool firstStorm = true;
	int currentActionIndex = 0;
};
