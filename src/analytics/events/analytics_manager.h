#pragma once

// Every analytics event of the game, one function each. The names of events and columns are those of the collector's
// tables, odd spellings included. All of it may be called before analytics is set up, and then sends nothing.

#include "analytics/analytics_service.h"
#include "analytics/events/analytics_host.h"
#include "data/ids.h"

class QMAnalytics_RedshiftBase;
struct GameInfo;
struct Guid;
struct SetupRemoval;

namespace AnalyticsManager {

constexpr int kAppId = 21;
constexpr int kSkuId = 2103;
constexpr const char* kUserId = "userId";

// Setting up and sending

void SetHost(std::shared_ptr<const AnalyticsHost> host);
const AnalyticsHost& Host();

// A signed-in player, as far as analytics knows one.
struct Account {
	std::string id;
	std::string sessionId;
	bool isChildAccount = false;
};

void LoadPlayer(const Account& player);
void LoadServer(const Account& player, const std::string& analyticId);

// The collector client of this build; null when none is registered, and then the session id is empty.
QMAnalytics_RedshiftBase* RedshiftBase();
std::string SessionId();

// Also flushes the collector's queue early when that has grown long.
void Send(AnalyticsData data, AnalyticsEventGroup eventGroup = AnalyticsEventGroup::global,
	AnalyticsServiceFilter eventFilter = AnalyticsServiceFilter::Base);

// The installation and its sessions

void StartSession();
void DeviceModel();
void SendVessaAttributionEvent();

// Looks once on each local day. A clock that is set back before the first day ends these reports for good.
void CheckAndSendRetentionEvents();

// A step that a new player takes once: "first_open", "signed_in".
void FirstTimeUserExperience(const std::string& eventName, const AnalyticsPairs& eventParameters = {});

// What tells one save from another.
struct SaveStamp {
	std::string miscId;
	std::optional<DateTime> timeStamp;
};

void ChoseSaveFromConflict(const SaveStamp& localData, const SaveStamp& remoteData, bool usedLocal, bool wasAutoSelected);
void ChoseLocalSave(const SaveStamp& local, const SaveStamp& remote);
void ChoseCloudSave(const SaveStamp& local, const SaveStamp& remote, bool wasAutoSelected);
void ReportIncompatibleDataVersion(std::string_view dataVersion, std::string_view clientVersion, std::string_view playOrConflict);
void NetworkException(std::string_view exception);

// Where the match stands

// The last change of one of the hero's resources.
struct ResourceChange {
	int before = 0;
	int cost = 0;
	int after = 0;
};

// What events say about the match that they belong to. It lasts until the next match.
struct MatchContext {
	std::string match_id;
	int thisRound = 0;
	int thisTurn = 0;
	int actionNumberOnTurn = -1;
	int abilityUses = 0;

	// The tutorial task that was reported last.
	std::string thisTask;

	ResourceChange playerGold;
	ResourceChange playerPlimptonium;
};

MatchContext& Context();

void PlayerStartedTurn(int currentRound, int currentTurn);
void SetTurnAction(int actionNumber);
void UseAbility();
void TaskIDUpdated(std::string task);
void PlayerGoldChange(int currentGold, int goldChange, int previousGold);
void PlayerPlimptoniumChange(int current, int change, int previous);

// A match

void Matchmaking(bool hasJoined, DateTime searchStartTime, std::string_view opponentVessaId, int rank,
	std::optional<GameType> gameType, std::string matchId);
void Veto(std::string_view mapName, std::string_view wasVetoed);
void SkipIntro();

void StartGame(std::string matchid, int gameIndex, std::string_view opponent, std::string_view hero,
	std::string_view opponentHero, std::string_view gameMode, std::string_view campaignId, std::string_view campaignStepId,
	bool goingFirst, std::string_view mapName, std::string_view effects);
void DeckInfo(const Guid& deck_id, std::string_view deck_name, std::string_view hero, CardId card_id, int card_quantity,
	std::string_view cardBack, std::string_view pet, std::string_view platform);
void Mulligan(CardId cardId, bool was_mulligan);

void StartTurnAction(std::string_view actionType);
void EndTurnAction(std::string_view actionType);
void DrawCard(std::string_view cardid);
void PlayCard(ObjectId cardObjectId, CardId cardId);
void CreateMonkey(ObjectId monkeyObjectId, CardId cardId, int positionIndex);
void CreatePlimp(ObjectId plimpObjectId, CardId cardId);
void UseHeroAbility(std::string_view hero, int abilityIndex, std::string_view target);

// Sent in debug builds, and in others only for the variables that are enabled.
void VariableChanged(std::string_view variableChangeType, ObjectId ownerId, VariableId variableId, int previousValue,
	int currentValue, int change);
bool IsVariableEnabled(VariableId variableId);

void TurnEnd(int gold, int hand_size, int plimps, int monkeys, int plimptonium, int currentAmmo, int defenderAmmo);
void GameEnd(std::string_view opponent, int plimps, int monkeys, int plimptonium, int hp, int gold,
	std::string_view win_draw_loss_quit, int xp);
void BossBattleScore(int64_t score, int tier, int stage, std::string_view eventId);

// Tutorials

void PopupSummoned(std::string_view message, int messageId);
void TutorialComplete(std::string_view tutorialName);
void TutorialStepComplete(std::string_view tutorialName, const std::string& tutorialTask);

// Progress counts towards the step after the one that was completed last; the id given serves until there is one.
void TutorialTaskComplete(std::string_view tutorialName, const std::string& tutorialTaskID, std::string_view tutorialTask,
	int currentprogress, int targetprogress);

// The match server's checks of what a player brings

struct CopyCounts {
	int cardsInDeck = 0;
	int64_t cardsOwned = 0;
};

// One event for each card.
void DeckCountValidationFailed(std::string_view playerVessaId, const OrderedMap<CardId, CopyCounts>& validationFailures,
	bool wasValidationEnforced, GameType gameType, std::string_view matchId);
void DeckValidationFailed(std::string_view playerVessaId, std::string_view reason, GameType gameType, std::string_view matchId);

// One of the four "hack" events, by the kind of the removal.
void SetupTrimmed(std::string_view playerVessaId, const GameInfo& gameInfo, const SetupRemoval& removal);

// Menus

void MenuNavigation(std::string_view priorPage, std::string_view currentPage, std::string_view direction);
void OpenPopup(std::string_view popUpName, std::string_view fromWhere);
void SetLanguage(std::string_view language);
void SetResolution(int width, int height, bool fullscreen);
void SetAvatar(std::string_view avatar);
void SelectCosmetic(std::string_view deckName, std::string_view deckId, std::string_view cosmeticType,
	std::string_view previousCosmetic, std::string_view cosmeticName);

// Currencies, rewards and progress

void CardCrafted(std::string_view cardName, std::string_view currency, int cardCost, int currencyStarting, int currencyRemaining,
	int cardsOwned, std::string_view fromWhere, int number);
void SpendCurrency(std::string_view fromWhere, std::string_view currency, int amountSpent, bool success, int currencyRemaining,
	int quantity, int unitCost);
void GainCurrency(std::string_view fromWhere, std::string_view currency, std::string_view currencyType, int amountGained);
void RefreshDailyRewards(bool watchedAd, bool success);

// An item that came as a reward: GainCurrency, and for a card also CardCrafted at no cost.
void GainReward(std::string_view fromWhere, std::string_view wallet, std::string_view item, int amount);

// Amounts by wallet and item.
using RewardTable = OrderedMap<std::string, OrderedMap<std::string, int64_t>>;

// Without a hero it is the player's own level.
void LevelUpAnalytics(HeroId heroId, const std::vector<RewardTable>& rewards);
void LevelAchieved(int playerLevel);
void RankUp(int64_t seasonId, int tier, int innerTier);
void RerollQuest(std::string_view questName);
void CompleteQuest(std::string_view questName);
void CompleteFeat(std::string_view featName);

// Battleground runs

void AdventureDeckSelected(std::string_view deck, std::string_view hero, int adventureIndex);
void AdventureChoiceProvided(std::string_view type, std::string_view choice, int choiceNumber);
void AdventureChoiceSelected(std::string_view type, std::string_view loot, int choiceNumber);
void AdventureLifeLoss(int beforelife, int lostlife, int newlife, int stage);
void AdventureComplete(std::string_view winloss, int stagesCompleted);

} // namespace AnalyticsManager
