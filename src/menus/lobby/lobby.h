#pragma once

#include "menus/common/talking_heads.h"
#include "menus/common/top_bar.h"
#include "menus/lobby/lobby_hints.h"
#include "menus/lobby/lobby_side.h"
#include "menus/lobby/map_veto.h"
#include "menus/lobby/match_finder.h"
#include "menus/lobby/private_match_code.h"

struct ConnectionNotice;

// The end of the pier, where every match starts. It has a MatchFinder get a seat, or starts the match in this process; shows
// both players and the map; and hands the bridge to the match screen.
class Lobby : public Menu {
public:
	// Throws std::invalid_argument for a record that is none of lobby_records.h.
	Task<> OnOpen(MenuDataPtr openData) override;

	// Gives back all that was found or asked for. The way into the match does not lead through here.
	Task<> Close() override;
	bool HasCustomEscKey() override;

	Ref<Animator> animator;
	Ref<TopBar> topBar;
	Ref<Button> backBtn;
	Ref<TalkingHeads> talkingHeads;
	Ref<LobbySide> playerSide;
	Ref<LobbySide> opponentSide;
	Ref<MapVeto> mapVeto;
	Ref<LobbyHints> hints;

	// While there is no opponent: a ship far off, and a board that says how things stand.
	Ref<SceneObject> player2Loading;
	Ref<SceneObject> searchBoard;
	Ref<SceneObject> searchSign;
	Ref<QM_TextUI> statusText;
	Ref<QM_TextUI> warningText;
	Ref<PrivateMatchCode> privateCode;

	// Says why Back is off.
	Ref<SceneObject> noWayBack;

	FIELDS_WITH_BASE(Menu, animator, topBar, backBtn, talkingHeads, playerSide, opponentSide, mapVeto, hints, player2Loading,
		searchBoard, searchSign, statusText, warningText, privateCode, noWayBack)

protected:
	void OnCreate() override;
	void OnUpdate() override;
	void OnDestroy() override;

private:
	enum class Stage { Searching, Connecting, ChoosingMap, LoadingGame, Stuck, Leaving };

	// What is shown.
	void SetUpPlayer();
	Task<> SetUpOpponent(ConnectionNotice opponent);
	Task<> SetOpponentMedals();
	void ShowSearch(std::string_view statusKey);
	void ShowWarning(const std::string& warningKey);
	void Enter(Stage next);

	// Finding the match.
	Task<> FindMatch();
	void SetupLocalLobby();
	void OnConnected(const std::string& id);
	void OnSetback(const std::string& warningKey);
	void UseBridge(std::shared_ptr<ClientBridge> newBridge);
	void DropBridge();
	void ConnectionEstablished(const ConnectionNotice& notice);
	void ReportMatchmaking(const ConnectionNotice* found) const;

	// Beginning it.
	void TakeRecord();
	Task<> ShowOffer(WaitingForMapConfirmationEvent offer);
	void ShowHints();
	Task<> MoveToInGame();
	void NoteAsPlayed() const;
	void ShowCutscene(int dialogueId);
	Task<> TryConfirmMap();

	// Not beginning it.
	void BackClicked();
	Task<> StopFinding();
	void TimeOut();
	void Fail(std::exception_ptr failure);

	LobbyPlan plan;
	Stage stage = Stage::Searching;
	DateTime rankedMatchSearchStartTime = {};
	std::shared_ptr<MatchFinder> finder;
	std::shared_ptr<ClientBridge> bridge;
	HeroId opponentHero = {};
	bool showingDisconnected = false;

	// After a lesson's cutscene nobody is asked about the map.
	bool confirmsByItself = false;
};
