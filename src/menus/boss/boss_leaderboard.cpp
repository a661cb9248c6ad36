/*
 * Loads the event's board and today's as a pair and shows one of them at a time, with the player's
 * own row apart from the list. Init starts the first load and OnUpdate another when the event's
 * day changes. A finished load, opening the panel and switching the toggle all lead to
 * DisplayLeaderboards, which fills the own row and hands the list to ShowEntries to be built over
 * several frames. Init has to come before Show, since the display reads the event.
 */
#include "menus/boss/boss_leaderboard.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/ui/scroll_view.h"
#include "user/game.h"
#include "user/name_cache.h"
#include "user/wallets/medal_manager.h"
#include "user/zuv_player.h"

using namespace BossBattleLeaderboardHandler;
using TaskExtensions::RunAsync;

namespace {

constexpr int kDaysWithTime = 3;
constexpr int kShownMedals = 3;

std::string NumberOrDash(int64_t number)
{
	return number < 0 ? "-" : LocalizationManager::Instance().FormatInt(number);
}

} // namespace

// One player.

void LeaderboardItem::Show(int64_t place, int64_t points, CosmeticId avatarId, const std::vector<MedalCountData>& medalCounts)
{
	// Ranks count from 0, so a 0 shows as 1. A negative one is passed on as it is, since adding 1
	// to -1 would show 0 in place of the dash.
	rank->SetText(NumberOrDash(place < 0 ? place : place + 1));
	score->SetText(NumberOrDash(points));
	if (const auto* picture = AllData::Get().allCosmeticData.GetAvatarFromId(avatarId))
		ResourceLoader::LoadSpriteFromSpriteReference(picture->largeIcon, avatar.Get());

	medals->Clear();
	for (const auto& [id, count] : medalCounts) {
		// The limit goes by the rows added, so a medal with a count of 0 or an unknown id takes up
		// none of the places.
		const MedalData* medal =
			count > 0 && medals->Rows().size() < kShownMedals ? AllData::Get().allMedalData.TryGetMedal(id) : nullptr;
		if (medal)
			medals->Add<RewardItem>().Init(count, medal->medalIcon);
	}
}

void LeaderboardItem::ShowBracket(const MedalData* medal)
{
	rankIcon->Object().SetActive(medal != nullptr);
	if (medal)
		ResourceLoader::LoadSpriteFromSpriteReference(medal->largeMedalIcon, rankIcon.Get());
}

Task<> LeaderboardItem::ShowNameAsync(std::string userId, Names getPlayerNames)
{
	displayName->SetText("...");
	std::string name;
	try {
		// The rows of a list await the same request. If it fails, or the names lack this player,
		// the name stays empty and the default one is shown.
		const OrderedMap<std::string, std::string> names = co_await getPlayerNames;
		if (const std::string* found = names.Find(userId))
			name = *found;
	} catch (const std::exception&) {
		QMDebug::LogErrorFormat(
			"Failed loading player name for UserID {}! {}", userId, GetTypeAndMessage(std::current_exception()));
	}
	if (Exists())
		displayName->SetText(name.empty() ? PlayerNameCache::defaultName : name);
}

// The boards.

Task<BossLeaderboard::Board> BossLeaderboard::Board::Load(std::string leaderboardId)
{
	const auto player = Game::Player();
	Board board;
	board.scores = co_await LoadScores(leaderboardId);
	board.own = co_await LoadRank(player ? player->ID() : "", leaderboardId);
	co_return board;
}

void BossLeaderboard::OnCreate()
{
	BossPanel::OnCreate();
	Listen(showRewards->onClick, [this] {
		Audio::PlayClick();
		leaderBoardRewardPopup->Show();
	});
	Listen(dailyLeaderboardToggle->onValueChanged, [this](bool isOn) {
		Audio::PlaySelect();
		ShowSpecificLeaderboard(isOn);
	});
}

void BossLeaderboard::Init(std::shared_ptr<const BossBattleEvent> event)
{
	bossBattleEvent = std::move(event);
	RunAsync(LoadLeaderboards());
}

void BossLeaderboard::Show()
{
	BossPanel::Show();
	DisplayLeaderboards();
}

void BossLeaderboard::OnUpdate()
{
	if (bossBattleEvent && loadedId != bossBattleEvent->GetDailyId() && !loadingSpinner->IsBusy())
		RunAsync(LoadLeaderboards());
}

Task<> BossLeaderboard::LoadLeaderboards()
{
	BusyFlag::Scope scope = loadingSpinner->Begin();
	const std::string& id = bossBattleEvent->id;
	// The day is noted before the loads, so OnUpdate does not start over each frame if they fail,
	// and a day that changes meanwhile is still noticed afterwards.
	loadedId = bossBattleEvent->GetDailyId();
	Board whole = co_await Board::Load(GetLeaderboardId(id));
	Board today = co_await Board::Load(GetDailyLeaderboardId(id, loadedId));
	if (!Exists())
		co_return;
	eventBoard = std::move(whole);
	dailyBoard = std::move(today);
	leaderBoardRewardPopup->Init(*bossBattleEvent, eventBoard.own);
	// This must come before the display, which keeps the notice for an empty board hidden while
	// the spinner is busy.
	scope.reset();
	if (IsRunning())
		DisplayLeaderboards();
}

void BossLeaderboard::ShowSpecificLeaderboard(bool daily)
{
	// The exchange stores the new choice and returns the old one, so choosing the board already
	// shown neither scrolls nor rebuilds it.
	if (std::exchange(showDaily, daily) == daily)
		return;
	eventLeaderboardContainer->Object().FindAbove<ScrollView>()->ScrollToTop();
	DisplayLeaderboards();
}

void BossLeaderboard::DisplayLeaderboards()
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		return;
	const Board& board = showDaily ? dailyBoard : eventBoard;
	eventPlayerRank->displayName->SetText(player->DisplayName().value_or(PlayerNameCache::defaultName));
	eventPlayerRank->Show(board.own.rank, board.own.rank < 0 ? -1 : board.own.score, player->Data().selectedAvatarId,
		player->PlayerMedalManager->GetTopXBossMedals(kShownMedals));
	// The medal goes by the event's board even while today's is shown, unlike the rank and score
	// above it.
	eventPlayerRank->ShowBracket(GetMedalForRank(*bossBattleEvent, eventBoard.own.rank, eventBoard.own.total));

	dailyTimer->Object().SetActive(showDaily);
	dailyTimer->Start(ZuvTimeUtil::OnlineTime() + bossBattleEvent->GetTimeTillNextDay(),
		[](TimeSpan left) { return GetDisplayTimeRemaining(left, kDaysWithTime, ZuvTimeUtil::TimerDisplayType::Refreshes); });

	// The player's own row says it all while there is no other.
	const bool isAlone = board.scores.size() == 1 && board.scores[0].userID == player->ID();
	emptyQuay->SetActive(!loadingSpinner->IsBusy() && (isAlone || board.scores.empty()));
	noEntriesObject->SetText(LocalizationManager::Instance().GetText(isAlone ? "Boss.Board.Alone" : "Boss.Board.Empty"));
	// Even an empty list goes through ShowEntries, which clears the old rows and stops an earlier
	// call that is still adding its own.
	RunAsync(ShowEntries(isAlone ? Scores() : board.scores, player));
}

// A few in each frame, since a hundred would hold it up.
Task<> BossLeaderboard::ShowEntries(Scores scores, std::shared_ptr<ZuvPlayer> player)
{
	constexpr int kEntriesOfAFrame = 12;
	// Each call takes a number of its own. A call that wakes to find a newer number stops, or the
	// rows of two boards would mix in one list.
	const int shown = ++timesShown;
	std::vector<std::string> userIds;
	for (const BossBattleLeaderboardScore& entry : scores)
		userIds.push_back(entry.userID);
	const LeaderboardItem::Names names = PlayerNameCache::GetAppropriateDisplayNames(userIds);

	eventLeaderboardContainer->Clear();
	int64_t place = 0;
	for (const BossBattleLeaderboardScore& entry : scores) {
		// With 30 entries, places 0 to 11 come at once, and the call waits for a frame before 12
		// and before 24.
		if (place > 0 && place % kEntriesOfAFrame == 0)
			co_await NextFrame();
		if (!Exists() || shown != timesShown)
			co_return;
		auto& row = eventLeaderboardContainer->Add<LeaderboardItem>();
		row.Show(
			place++, entry.score, entry.userID == player->ID() ? player->Data().selectedAvatarId : entry.avatarId, entry.medals);
		RunAsync(row.ShowNameAsync(entry.userID, names));

		// By the place on the event's board, also on today's.
		const auto whole = std::ranges::find(eventBoard.scores, entry.userID, &BossBattleLeaderboardScore::userID);
		// The position in the event's list serves as the rank, also from 0. A player missing from
		// that list gets no medal.
		row.ShowBracket(whole == eventBoard.scores.end()
				? nullptr
				: GetMedalForRank(*bossBattleEvent, whole - eventBoard.scores.begin(), eventBoard.own.total));
	}
}

REGISTER_KINDS(LeaderboardItem, BossLeaderboard);
