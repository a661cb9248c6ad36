#pragma once

#include "common/text/format.h"
#include "engine/math/geometry.h"
#include "ingame_ui/screen/forward.h"
#include "ingame_ui/screen/match_screen_services.h"
#include "menus/framework/menu.h"

class Announcer;
class BossPhaseUI;
class DamageIndicators;
class EndGameUI;
class FinalBattleUI;
class MatchHistory;
class MessageDisplay;
class Scene;
class SidePanels;
class StormIndicator;
class TurnTimer;
class TutorialGuide;
struct EndMatchEvent;
struct EndMatchRewardsEvent;
struct StartMatchEvent;

// The screen of one match. It plays the bridge's records one after another, owns the two halves, the arena and the
// panels, and is where views find the camera and each other.
class InGameUI : public Menu {
public:
	class Blocker;
	class Monkey;
	class MonkeyBlocker;
	class Plimp;
	class PlimpBlocker;
	class Trap;
	class VictoryCondition;

	struct InGameMenuData : MenuData {
		std::shared_ptr<ClientBridge> bridge;
		GameInfo gameInfo;
		int activeMap = 0;
		HeroId playerHero = {};
		HeroId opponentHero = {};
		std::vector<MatchEffectId> playerEffectIds;
		std::vector<MatchEffectId> opponentEffectIds;
	};

	// How much a hovered hand card grows in the mobile layout, and how much the collider of a raised one does.
	static constexpr float kMobilHoverScale = 1.3f;
	static constexpr float CardScale = 1.6f;

	// For views. All of these may be called without an open screen, and then give null, false or nothing.

	static InGameUI* Instance();

	// Open, with its arena, and not being left.
	static bool IsInitialized();
	static bool IsPerformingAction();

	static Camera* GetActiveCamera();
	static ClientUI* GetClientUI();
	static PlayerUI* GetOpponentUI();
	static GameType GetGameType();
	static CampaignId GetCampaignId();
	static CampaignStepId GetCampaignStepId();
	static int GetOpponentNumber(int playerNumber) { return playerNumber == 0 ? 1 : 0; }

	// A view that is destroyed drops out by itself.
	static void AddTarget(Target& target);
	static void RemoveTarget(const Target& target);
	static Target* TryGetTarget(ObjectId id);

	static Ray GetCameraPositionAsRayToTarget(Vector3 targetPosition);
	static Ray GetMouseLocationAsRay(bool shiftUpOnDevice);

	// Names come from history_text.h. Dropped unless the screen is initialised.
	static void AddHistoryEntry(std::string_view locsKey, std::vector<FormatArgument> arguments);

	template <class... Args>
	static void AddHistoryEntry(std::string_view locsKey, const Args&... arguments)
	{
		AddHistoryEntry(locsKey, std::vector<FormatArgument>{FormatArgument(arguments)...});
	}

	// Opening and leaving.

	// Throws std::invalid_argument for a record that is no InGameMenuData.
	Task<> OnOpen(MenuDataPtr openData) override;
	void OnClose() override;
	bool HasCustomEscKey() override;

	// Tells the server that the records may come.
	Task<> PlayIntro();

	// Whether the match is being left now. It is not under the lock for this screen, nor when it is being left already.
	bool Exit(MatchExit way);

	// For playbacks. These hold once the screen was opened.

	ClientBridge& Bridge() const { return *match->bridge; }
	const InGameMenuData& Match() const { return *match; }

	// Null for a number that is no player's. Playbacks follow it untested, since reading a record refuses such a number.
	Ref<PlayerUI> GetPlayerUI(int playerNumber) const;
	Ref<PlayerUI> GetOpponentUI(int playerNumber) const { return GetPlayerUI(GetOpponentNumber(playerNumber)); }

	// The first that was registered under the id, or null.
	Target* GetTarget(ObjectId id) const;

	// In order of registration.
	std::vector<Target*> GetTargets() const;

	// True while the last record has been shown to its end and none waits.
	bool IsIdle() const { return idle; }
	bool HasEnded() const { return endedGame; }

	// That of a boss battle. It is kept from the opening, since it may run out during the match.
	const std::optional<std::string>& BossEventId() const { return bossEventId; }

	// Both are -1 before the first turn.
	int ActivePlayer() const { return activePlayer; }
	int CurrentRound() const { return currentRound; }

	// Whom the storm is striking at this moment, or -1.
	int StruckPlayer() const { return struckPlayer; }

	// The course of the match.

	Task<> OnMatchStarted(const StartMatchEvent& start);
	void OnMatchLoaded(bool stormDisabled, std::vector<StormInfo> stormIds, int playerTurn);

	// Ends when the arena stands, so that whoever awaits it may count on the camera.
	Task<> OnMapLoaded(int activeMap);
	void PlayersReady();
	Task<> OnTurnStarted(int playerTurn, int round);
	void OnTurnEnded(int playerTurn);
	void OnTurnEndedCancelled(int playerTurn);
	Task<> OnStormIncreasesStart(int playerTurn, int64_t effectId, bool firstTime);
	void OnStormIncreasesEnd() { struckPlayer = -1; }
	Task<> RunCameraShake(float magnitude, float duration);
	Task<> OnMatchEnded(const EndMatchEvent& end);
	void OnMatchXpAwarded(const EndMatchRewardsEvent& rewards);

	// Panels.

	// Closes every side panel.
	void ToggleAll();
	void ToggleOptions();

	// What the texts of hover panels may name: the own hero's variables, and values such as "StormCountdown".
	VariableMap GetGameVariables() const;
	const OrderedMap<std::string, int>& GetExtraVariables() const { return extraVariables; }

	Ref<ClientUI> clientUI;
	Ref<PlayerUI> opponentUI;
	Ref<Announcer> announcer;
	Ref<TurnTimer> turnTimer;
	Ref<DamageIndicators> damageIndicators;
	Ref<StormIndicator> storm;
	Ref<SidePanels> sidePanels;
	Ref<MatchHistory> history;
	Ref<EmoteOptionsUI> emoteOptions;
	Ref<MessageDisplay> messageObject;
	Ref<TutorialGuide> tutorial;
	Ref<BossPhaseUI> bossPhaseUI;
	Ref<FinalBattleUI> finalBattleAnnouncementUI;
	Ref<EndGameUI> standardEndGameUITemplate;
	Ref<EndGameUI> bossEndGameUITemplate;
	Ref<SceneObject> endGameContainer;
	Ref<SceneObject> exitBlackout;

	// Listed in the source file, where these are complete types.
	FieldView Fields() const override;

protected:
	void OnUpdate() override;
	void OnDestroy() override;

private:
	// By player number.
	std::array<Ref<PlayerUI>, 2> Halves() const { return {GetPlayerUI(0), GetPlayerUI(1)}; }

	Task<> ReadBossEvent();
	Task<> InitHalves();
	void InitHoverPanels();
	Task<> MessageHandler();
	Task<> LoadMap(std::string sceneName);
	void UnLoadMap();
	void ShowTimeOut(ServerLoss loss);
	std::string_view TextOfLoss(ServerLoss loss) const;
	Task<> Leave(MatchExit way);
	void Release();

	Task<> ShowSeasonRanks();
	void ForecastStorm();
	void ShowResultOnHeroes(const EndMatchEvent& end);
	void RecordResult(const EndMatchEvent& end);

	std::shared_ptr<const InGameMenuData> match;
	std::vector<Ref<Target>> targets;
	OrderedMap<std::string, int> extraVariables;
	Ref<EndGameUI> activeEndGameUI;

	Ref<Scene> loadedMap;
	Ref<Camera> arenaCamera;
	Vector3 startingCameraPosition;

	std::optional<std::string> bossEventId;

	// None when it could not be read. Then no score is called a new best.
	std::optional<int> previousScore;
	int struckPlayer = -1;

	std::optional<MatchResult> result;
	int activePlayer = -1;
	int currentRound = -1;
	bool isReady = false;
	bool idle = false;
	bool endedGame = false;
	bool exiting = false;

	// What the player is being told of the connection.
	ServerLoss showingDisconnected = {};
};
