// Events of a match, from the search for an opponent to the score.

#include "analytics/events/report.h"
#include "common/basics/strings.h"
#include "common/collections/list_extensions.h"
#include "engine/system/guid.h"
#include "simbridge/model/player_info.h"

namespace AnalyticsManager {
namespace {

// The variables whose changes every build reports.
constexpr std::array<VariableId, 0> kEnabledVariableIds = {};

// Starts the event with the match id and the round, turn and action number held in the context,
// then adds the caller's pairs. The place is read at the time of the call, so PlayerStartedTurn
// and SetTurnAction have to run before the events they are meant to label.
void ReportInAction(std::string eventName, const AnalyticsPairs& pairs)
{
	const AnalyticsPairs place = {GameId(), {"round_number", Context().thisRound}, {"turn_index", Context().thisTurn},
		{"action_number", Context().actionNumberOnTurn}};
	Send(AnalyticsData(std::move(eventName), place).AddPairs(pairs));
}

// "Campaign_Step4" after "Campaign_Step3". An id that does not end in a step's number stays as it is.
std::string NextStepOf(const std::string& task)
{
	constexpr std::string_view kStep = "_Step";
	// The search runs from the end, so only the last "_Step" counts. For "Campaign_Step3" it is
	// found at 8, the number starts at 8 + 5 = 13, "3" is parsed, and the first 13 characters are
	// joined with "4".
	const size_t lastStep = task.rfind(kStep);
	// Without the marker the whole id is tried as a number, so a bare "7" would become "8", while
	// a text that does not parse is returned unchanged.
	const size_t numberStart = lastStep == task.npos ? 0 : lastStep + kStep.size();
	const auto number = Strings::Parse<int>(task.substr(numberStart));
	// The sum is made in 64 bits, so that a step of 2147483647 gives 2147483648 instead of
	// overflowing an int.
	return number ? task.substr(0, numberStart) + std::to_string(int64_t{*number} + 1) : task;
}

const char* EventNameOf(SetupRemoval::Kind kind)
{
	switch (kind) {
	case SetupRemoval::Kind::HackedMatchEffectIds:
		return "hackmatcheffects";
	case SetupRemoval::Kind::HackedOpponentMatchEffectIds:
		return "hackOpponentMatcheffects";
	case SetupRemoval::Kind::HackedConsumableIds:
		return "hackconsumables";
	case SetupRemoval::Kind::HackedHeroVariableOverrides:
		return "hackherovariables";
	}
	// Reached only by a kind that has no case above. SetupTrimmed asks for the name first, so
	// nothing is sent under a wrong one. A new kind needs its own case here.
	throw std::logic_error("No event for the removal " + ToString(kind));
}

} // namespace

// Where the match stands

void PlayerStartedTurn(int currentRound, int currentTurn)
{
	// Both values stay in the context until the next turn starts. TurnEnd and the events sent
	// through ReportInAction read them from there.
	Context().thisRound = currentRound;
	Context().thisTurn = currentTurn;
}

// The number labels the events that follow. EndTurnAction passes -1 to say that no action is under
// way.
void SetTurnAction(int actionNumber)
{
	Context().actionNumberOnTurn = actionNumber;
}

void UseAbility()
{
	// StartGame sets this count back to zero and GameEnd sends it. UseHeroAbility does not touch
	// it, so an ability needs both calls to be counted and reported.
	Context().abilityUses++;
}

void TaskIDUpdated(std::string task)
{
	// The stored task is where TutorialTaskComplete carries on from. An empty one means that no
	// step has been completed yet.
	Context().thisTask = std::move(task);
}

void PlayerGoldChange(int currentGold, int goldChange, int previousGold)
{
	// The braces fill the value by position as previous, change, current, which is the reverse of
	// the parameters' order. A player going from 5 to 8 is stored as 5, 3, 8.
	Context().playerGold = {previousGold, goldChange, currentGold};
}

void PlayerPlimptoniumChange(int current, int change, int previous)
{
	// Turned round in the same way as the gold: previous, change, current.
	Context().playerPlimptonium = {previous, change, current};
}

// A match

void Matchmaking(bool hasJoined, DateTime searchStartTime, std::string_view opponentVessaId, int rank,
	std::optional<GameType> gameType, std::string matchId)
{
	// The id has to be stored before the report, because GameId() below reads it from the context.
	// After the move matchId must not be used any more.
	Context().match_id = std::move(matchId);
	// Most matches start without a search, and so without the time of one.
	const TimeSpan searchTime = searchStartTime == DateTime() ? 0s : Host().OnlineTime() - searchStartTime;
	// Without a game type the bucket is an empty text. The win streak is -1 for anything but a
	// ranked duel, and also without a type, since an empty optional never equals a value.
	Report("matchmaking",
		{{"has_joined", hasJoined}, {"search_seconds", searchTime / 1s}, {"opponent_id", opponentVessaId}, {"rank", rank},
			{"game_type", gameType}, {"bucket", gameType ? GameTypeExtensions::GetMatchmakingBucket(*gameType) : ""},
			{"ranked_win_streak", gameType == GameType::RankedDuel ? Host().RankedWinStreak() : -1}, GameId()});
}

void Veto(std::string_view mapName, std::string_view wasVetoed)
{
	Report("veto", {GameId(), {"map_name", mapName}, {"was_vetoed", wasVetoed}});
}

void SkipIntro()
{
	Report("skipIntro");
}

// Clears what the previous match left in the context before it reports, so that the counts and the
// tutorial step of one match do not run on into the next.
void StartGame(std::string matchid, int gameIndex, std::string_view opponent, std::string_view hero,
	std::string_view opponentHero, std::string_view gameMode, std::string_view campaignId, std::string_view campaignStepId,
	bool goingFirst, std::string_view mapName, std::string_view effects)
{
	MatchContext& context = Context();
	// Has to come before the report, whose first column is read back from here.
	context.match_id = std::move(matchid);
	// -1 stands for a match whose first turn has not started. PlayerStartedTurn replaces both
	// values.
	context.thisRound = context.thisTurn = -1;
	context.abilityUses = 0;
	// With no task left over, TutorialTaskComplete uses the id its caller gives instead of
	// counting on from a step of an earlier match.
	context.thisTask.clear();

	Report("StartGame",
		{GameId(), {"game_index", gameIndex}, {"opponent_id", opponent}, {"player1_hero", hero}, {"player2_hero", opponentHero},
			{"game_mode", gameMode}, {"campaign", campaignId}, {"campaign_step", campaignStepId}, {"going_first", goingFirst},
			{"map_name", mapName}, {"effects", effects}});
}

// An event holds a single card and its quantity, so a deck of several different cards takes a call
// for each of them, with the deck's own columns repeated.
void DeckInfo(const Guid& deck_id, std::string_view deck_name, std::string_view hero, CardId card_id, int card_quantity,
	std::string_view cardBack, std::string_view pet, std::string_view platform)
{
	Report("playerdeckinfo",
		{GameId(), {"deck_id", deck_id}, {"deck_name", deck_name}, {"hero", hero}, {"card_id", card_id},
			{"card_quantity", card_quantity}, {"card_back", cardBack}, {"pet", pet}, {"platform", platform}});
}

void Mulligan(CardId cardId, bool was_mulligan)
{
	Report("Mulligan", {GameId(), {"card_id", cardId}, {"was_mulligan", was_mulligan}});
}

// The action number comes from the context, so SetTurnAction has to be called before this for the
// action to carry its own number.
void StartTurnAction(std::string_view actionType)
{
	ReportInAction("StartTurnAction", {{"action_type", actionType}});
}

void EndTurnAction(std::string_view actionType)
{
	ReportInAction("EndTurnAction", {{"action_type", actionType}});
	// Comes after the report, which would otherwise carry -1 itself. Events between two actions
	// have -1 as their action number.
	SetTurnAction(-1);
}

void DrawCard(std::string_view cardid)
{
	Report("drawcard",
		{GameId(), {"turn", Context().thisRound}, {"action_number", Context().actionNumberOnTurn}, {"card_id", cardid}});
}

void PlayCard(ObjectId cardObjectId, CardId cardId)
{
	ReportInAction("PlayCard", {{"card_object_id", cardObjectId}, {"card_id", cardId}});
}

void CreateMonkey(ObjectId monkeyObjectId, CardId cardId, int positionIndex)
{
	ReportInAction(
		"CreateMonkey", {{"monkey_object_id", monkeyObjectId}, {"card_id", cardId}, {"position_index", positionIndex}});
}

void CreatePlimp(ObjectId plimpObjectId, CardId cardId)
{
	ReportInAction("CreatePlimp", {{"plimp_object_id", plimpObjectId}, {"card_id", cardId}});
}

// Sends the match id but neither round nor action, and leaves the count of ability uses to
// UseAbility.
void UseHeroAbility(std::string_view hero, int abilityIndex, std::string_view target)
{
	Report("UseHeroAbility", {GameId(), {"hero", hero}, {"ability", abilityIndex}, {"target", target}});
}

void VariableChanged(
	std::string_view variableChangeType, ObjectId ownerId, VariableId variableId, int previousValue, int currentValue, int change)
{
	// A debug host reports changes of all variables. Otherwise the list of enabled ids decides,
	// and as long as that is empty no change gets past this line.
	if (!Host().isDebug && !IsVariableEnabled(variableId))
		return;
	ReportInAction("VariableChanged",
		{{"variable_change_type", variableChangeType}, {"variable_owner", ownerId}, {"variable_name", variableId},
			{"previous_value", previousValue}, {"change", change}, {"currentValue", currentValue}});
}

bool IsVariableEnabled(VariableId variableId)
{
	// False for any id while the list is empty. The list's length is part of its type, so adding
	// an id means raising that number too.
	return Contains(kEnabledVariableIds, variableId);
}

// The figures come from the caller but the round and turn from the context. Call this before
// PlayerStartedTurn stores the next turn, or the event is counted towards that one.
void TurnEnd(int gold, int hand_size, int plimps, int monkeys, int plimptonium, int currentAmmo, int defenderAmmo)
{
	Report("TurnEnd",
		{GameId(), {"round_number", Context().thisRound}, {"turn_index", Context().thisTurn}, {"gold", gold},
			{"hand_size", hand_size}, {"plimps_on_field", plimps}, {"monkeys_on_field", monkeys}, {"plimptonium", plimptonium},
			{"remaining_ammo", currentAmmo}, {"defender_ammo", defenderAmmo}});
}

// Leaves the context as it is, so that BossBattleScore can still send the same match id
// afterwards. The ability count covers the UseAbility calls since StartGame.
void GameEnd(std::string_view opponent, int plimps, int monkeys, int plimptonium, int hp, int gold,
	std::string_view win_draw_loss_quit, int xp)
{
	Report("GameEnd",
		{GameId(), {"opponent_id", opponent}, {"plimps_on_field", plimps}, {"monkeys_on_field", monkeys}, {"gold", gold},
			{"hp", hp}, {"plimptonium", plimptonium}, {"number_of_abilities_used", Context().abilityUses},
			{"win_loss_quit_draw", win_draw_loss_quit}, {"xp_earnt", xp}});
}

void BossBattleScore(int64_t score, int tier, int stage, std::string_view eventId)
{
	Report("bossscore", {{"score", score}, {"tier", tier}, {"stage", stage}, GameId(), {"event_id", eventId}});
}

// Tutorials

void PopupSummoned(std::string_view message, int messageId)
{
	Report("PopupSummoned", {GameId(), {"message", message}, {"message_id", messageId}});
}

void TutorialComplete(std::string_view tutorialName)
{
	Report("tutorialComplete", {{"tutorial_id", tutorialName}});
}

void TutorialStepComplete(std::string_view tutorialName, const std::string& tutorialTask)
{
	// Remembers the finished step, from which TutorialTaskComplete works out the step that its
	// tasks belong to.
	TaskIDUpdated(tutorialTask);
	Report("tutorialStepsComplete", {{"tutorial_id", tutorialName}, {"tutorial_task_id", tutorialTask}, GameId()});
}

void TutorialTaskComplete(std::string_view tutorialName, const std::string& tutorialTaskID, std::string_view tutorialTask,
	int currentprogress, int targetprogress)
{
	// The stored task is the last step that was finished, so a task in progress belongs to the one
	// after it. After "Intro_Step2" the event carries "Intro_Step3"; before any step is finished
	// it carries the caller's id. The event name is the one TutorialStepComplete uses, and the
	// task name and progress columns tell the two apart.
	const std::string& lastTask = Context().thisTask;
	Report("tutorialStepsComplete",
		{{"tutorial_id", tutorialName}, {"tutorial_task_id", lastTask.empty() ? tutorialTaskID : NextStepOf(lastTask)},
			{"tutorial_task_name", tutorialTask}, {"current_progress", currentprogress}, {"target_progress", targetprogress},
			GameId()});
}

// The match server's checks

void DeckCountValidationFailed(std::string_view playerVessaId, const OrderedMap<CardId, CopyCounts>& validationFailures,
	bool wasValidationEnforced, GameType gameType, std::string_view matchId)
{
	// Sends an event for each card that failed, and none at all for an empty map.
	for (const auto& [card, counts] : validationFailures) {
		Report("deckcountvalidationfailed",
			{{"player_id", playerVessaId}, {"was_enforced", wasValidationEnforced}, {"card_id", card},
				{"cards_in_deck", counts.cardsInDeck}, {"cards_owned", counts.cardsOwned}, {"game_type", gameType},
				{"match_id", matchId}});
	}
}

// Takes the match id as an argument, as the card count check does, and does not read the context.
// The id stored there by StartGame or Matchmaking has no effect on it.
void DeckValidationFailed(std::string_view playerVessaId, std::string_view reason, GameType gameType, std::string_view matchId)
{
	Report("deckvalidationfailed",
		{{"player_id", playerVessaId}, {"reason", reason}, {"game_type", gameType}, {"match_id", matchId}});
}

// The kind of removal shows only in the event's name, as the columns are the same for all kinds.
// The match id is not among them.
void SetupTrimmed(std::string_view playerVessaId, const GameInfo& gameInfo, const SetupRemoval& removal)
{
	Report(EventNameOf(removal.kind),
		{{"player_id", playerVessaId}, {"game_type", gameInfo.GameType}, {"campaign_id", gameInfo.CampaignId},
			{"step_id", gameInfo.CampaignStepId}, {"removed", removal.removed}});
}

} // namespace AnalyticsManager
