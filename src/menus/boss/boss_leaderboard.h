#pragma once

#include "engine/ui/toggle.h"
#include "menus/boss/boss_leaderboard_rewards_popup.h"
#include "menus/widgets/busy.h"

class ZuvPlayer;

// One player on a board of the boss event.
class LeaderboardItem : public Component {
public:
	using Names = Task<OrderedMap<std::string, std::string>>;

	// A rank or score below 0 shows a dash.
	void Show(int64_t place, int64_t points, CosmeticId avatarId, const std::vector<MedalCountData>& medalCounts);

	// That of the bracket that the player is in. Null for none.
	void ShowBracket(const MedalData* medal);

	// Shows dots until the names have come.
	Task<> ShowNameAsync(std::string userId, Names getPlayerNames);

	Ref<QM_TextUI> displayName;
	Ref<Image> avatar;
	Ref<Image> rankIcon;
	Ref<QM_TextUI> score;
	Ref<QM_TextUI> rank;
	Ref<ItemList> medals;

	FIELDS(displayName, avatar, rankIcon, score, rank, medals)
};

// The event's board and today's, with the player's own place on top. It reads them anew when the event's next day begins.
class BossLeaderboard : public BossPanel {
public:
	// Once. The boards are read meanwhile.
	void Init(std::shared_ptr<const BossBattleEvent> event);
	void Show();

	Ref<Toggle> eventLeaderboardToggle;
	Ref<Toggle> dailyLeaderboardToggle;
	Ref<ItemList> eventLeaderboardContainer;
	Ref<LeaderboardItem> eventPlayerRank;

	// In place of the entries while nobody or only the player is on the board.
	Ref<SceneObject> emptyQuay;
	Ref<QM_TextUI> noEntriesObject;
	Ref<BusyCover> loadingSpinner;
	Ref<Button> showRewards;
	Ref<BossLeaderboardRewardsPopup> leaderBoardRewardPopup;
	Ref<Countdown> dailyTimer;

	FIELDS_WITH_BASE(BossPanel, eventLeaderboardToggle, dailyLeaderboardToggle, eventLeaderboardContainer, eventPlayerRank,
		emptyQuay, noEntriesObject, loadingSpinner, showRewards, leaderBoardRewardPopup, dailyTimer)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	using Scores = std::vector<BossBattleLeaderboardHandler::BossBattleLeaderboardScore>;

	struct Board {
		static Task<Board> Load(std::string leaderboardId);

		Scores scores;
		BossBattleLeaderboardHandler::BossBattleLeaderboardRank own;
	};

	Task<> LoadLeaderboards();
	void ShowSpecificLeaderboard(bool daily);
	void DisplayLeaderboards();
	Task<> ShowEntries(Scores scores, std::shared_ptr<ZuvPlayer> player);

	std::shared_ptr<const BossBattleEvent> bossBattleEvent;
	Board eventBoard;
	Board dailyBoard;
	bool showDaily = false;

	// How often entries were put up. Those of an earlier time stop coming.
	int timesShown = 0;

	// The event's day that the boards were read on.
	int loadedId = 0;
};
