/*
 * Plays the game up to the main menu against local services and checks what the menu shows and
 * asks for. Tests change the wallets, the clock or the settings, then reopen the menu or wait for
 * it to notice. The wire can fail, hold, refuse or lose replies and counts the calls. It is set up
 * before the step that sends the request, and mended or released after it. Several tests leave the
 * menu while a request is held, to see what a late reply does.
 */
#include "common/localisation/localised_text.h"
#include "common/time/timer.h"
#include "local_services/matches/leaderboards.h"
#include "menus/framework/menu_manager.h"
#include "menus/hub/main_menu.h"
#include "settings/document/sku_settings.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/progress/quests_manager.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

namespace {

class MainMenuTest : public GameTest {
protected:
	static std::string TextOf(std::string_view path) { return Find<Text>(path).GetText(); }
	static int Coins() { return Player().PlayerCurrencyManager->GetCurrency("DuziviRudid"); }
	static int Packs() { return Player().PlayerCurrencyManager->GetTotalCardPacks(); }

	void ReopenMainMenu()
	{
		// Starts the game anew instead of walking back to the screen, so what it shows has to come
		// from the save and the services. The pause gives the first requests time to finish.
		QuitAndStartAgain();
		Wait(3s);
	}

	// Gives the statistics that the first of today's quests asks for.
	std::string CompleteFirstQuest()
	{
		// Needs a signed-in player with at least one daily quest, as at() throws on an empty list.
		// The id is returned for claiming the quest later.
		const std::string id = WaitFor(Player().QuestsManager->GetQuests())->DailyQuests.at(0).Id;
		const Orvel::QuestDetails& quest = *SkuSettings::Current().QuestSettings->GetQuestDetails(id);
		Give({{"Stats", {{quest.StatKeys.at(0), quest.RequiredStatIncrement}}}});
		return id;
	}

	// Puts the player on the board of the boss event that ended last.
	std::string TakePartInTheLastBossEvent()
	{
		const std::string id = SkuSettings::GetLatestEndedEvent<BossBattleEvent>()->id;
		// Writes to the service's own board, so the game knows nothing of the score until it asks.
		Services().Get<Local::Leaderboards>().SetScore(
			BossBattleLeaderboardHandler::GetLeaderboardId(id), {.userID = account.id, .score = 500}, Clock::UtcNow());
		return id;
	}
};

TEST_F(MainMenuTest, BalancesAndBadgesFollowTheWallets)
{
	BootToMainMenu();
	// Gives only what is missing, so the total is exact whatever the player starts with: from 200
	// coins it would give 1300.
	Give({{"Currencies", {{"DuziviRudid", 1500 - Coins()}}}});
	// The badge counts packs of all kinds together, so adding one kind is enough to reach 1234.
	Give({{"Currencies", {{"IronveilCardPack", 1234 - Packs()}}}});
	EXPECT_EQ(TextOf("balances/text"), "1,500");
	EXPECT_EQ(TextOf("cardCollectionPip/text"), "1,234");

	Press("inventoryBtn");
	EXPECT_EQ(Find<ItemList>("currencyContainer").Rows().size(), 15u);
	EXPECT_EQ(TextOf("inventoryPopup/DuziviRudid/text"), "1,500");
}

TEST_F(MainMenuTest, EscapeClosesThePopupThenThePanelAndNeverTheScreen)
{
	BootToMainMenu();
	Press("inventoryBtn");
	const Task<> popup = MenuPopups::ShowOkPopup("Title", "Body");
	WaitForText("Body");

	PressKey(Key::Escape);
	// Waiting for the popup's task shows that the first Escape closed the popup, while the panel
	// below stayed.
	WaitFor(popup);
	EXPECT_TRUE(IsShown("inventoryPopup"));
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("inventoryPopup"));
	// With nothing left to close, the third Escape must not leave the main menu.
	PressKey(Key::Escape);
	Wait(1s);
	EXPECT_TRUE(IsOnScreen(MenuNames::MainMenu));
}

TEST_F(MainMenuTest, AQuestIsMarkedWhenCompleteWaitsWhenClaimedAndIsReplacedTheNextDay)
{
	BootToMainMenu();
	Wait(3s);
	EXPECT_FALSE(IsShown("questsPip"));
	const std::string id = CompleteFirstQuest();
	ReopenMainMenu();
	EXPECT_TRUE(IsShown("questsPip") && IsShown("dailyQuests/tick"));

	ASSERT_TRUE(WaitFor(Player().QuestsManager->ClaimQuest(id)).Success());
	ReopenMainMenu();
	// Once the quest is claimed, its place shows the time left until the next one, as in 07:05:09.
	EXPECT_THAT(TextOf("dailyQuests/refreshTimer"), testing::MatchesRegex("[0-9]{2}:[0-9]{2}:[0-9]{2}"));

	// The screen stays open overnight.
	Save().dailyRewardSaveData.nextDailyRewardClaim = ZuvTimeUtil::OnlineTime() + 20h;
	Wait(1s);
	EXPECT_TRUE(IsShown("dailyRewardTick"));
	// 25 hours go beyond both the end of the day and the 20 hours set above, so the daily reward
	// is due again.
	PassTime(25h);
	// Fetches the server time by force, so the timers learn of the jump in the clock at once.
	WaitFor(QMTimer::RefreshServerDateTime(ZuvTimeUtil::GetServerTime({.forceRefresh = true})));
	Wait(3s);
	EXPECT_TRUE(IsShown("dailyRewardWarning") && !IsShown("dailyRewardTick"));
	EXPECT_FALSE(IsShown("dailyQuests/refreshWaitPanel") || IsShown("questsPip"));
	// The open screen must ask for new quests a single time, not again on each update.
	EXPECT_EQ(wire->CountOf("quests/reroll"), 1);
	EXPECT_FALSE(WaitFor(Player().QuestsManager->GetQuests())->DailyQuests.at(0).HasClaimedRewards);
}

TEST_F(MainMenuTest, AMaintenanceClosesTheServicesButtonsForAsLongAsItLasts)
{
	BootToMainMenu();
	Wait(3s);
	// The event goes into a copy of the settings, which then replaces the current ones as a whole.
	auto sku = std::make_shared<Sku>(SkuSettings::Current());
	auto maintenance = std::make_shared<ServerMaintenanceEvent>();
	maintenance->startDate = {ZuvTimeUtil::OnlineTime() + 2s};
	maintenance->endDate = {ZuvTimeUtil::OnlineTime() + 4s};
	sku->events.push_back(maintenance);
	SkuSettings::SetInstance(sku);

	// The rounds look at about 0, 2.5 and 5 seconds. The maintenance runs from second 2 to second
	// 4, so only the middle round falls into it.
	for (const bool open : {true, false, true}) {
		EXPECT_EQ(Find<Button>("storeBtn").interactable, open);
		EXPECT_EQ(Find<Button>("featsBtn").interactable, open);
		for (const char* name : {"questsBtn", "questsContainer", "dailyRewardBtn"})
			EXPECT_EQ(IsShown(name), open) << name;
		Wait(2500ms);
	}
}

TEST_F(MainMenuTest, TheListOfQuestsStaysAwayUntilThereAreSome)
{
	{
		const LogCapture log;
		// Set before the boot, so that the very first request for quests fails.
		wire->Fail("quests/get");
		BootToMainMenu();
		Wait(3s);
		EXPECT_FALSE(IsShown("questsContainer"));
	}
	wire->Mend();
	ReopenMainMenu();
	EXPECT_TRUE(IsShown("questsContainer"));
}

TEST_F(MainMenuTest, ABossEventsEndRewardIsClaimedOnceAndAgainOnlyAfterAFailure)
{
	BootToMainMenu();
	Wait(3s);
	const std::string id = TakePartInTheLastBossEvent();
	EXPECT_EQ(wire->CountOf("zuv/boss/claimEnd"), 0);
	const int before = Packs();
	{
		const LogCapture log;
		wire->Fail("zuv/boss/claimEnd");
		PassTime(1h);
		ReopenMainMenu();
		// A failed claim is logged, told to the player and not saved as claimed. The missing mark
		// is what makes the next start ask again.
		EXPECT_EQ(log.Count("Failed claiming boss battle stage rewards!"), 1);
		EXPECT_TRUE(MenuPopups::IsPopupActive());
		EXPECT_FALSE(Save().bossBattleSaveData.HasClaimedBossEvent(id));
	}

	wire->Mend();
	// Counted only now, so the failed attempts above do not matter. The first start below may add
	// one call and the second none.
	const int asked = wire->CountOf("zuv/boss/claimEnd");
	ReopenMainMenu();
	EXPECT_GT(Packs(), before);
	ReopenMainMenu();
	EXPECT_EQ(wire->CountOf("zuv/boss/claimEnd"), asked + 1);
}

TEST_F(MainMenuTest, ABossEventsEndIsToldNextTimeToWhoeverLeavesTooSoon)
{
	BootToMainMenu();
	Wait(3s);
	TakePartInTheLastBossEvent();
	PassTime(1h);
	// Held before the restart, because the menu sends the claim as it comes up.
	wire->Hold("zuv/boss/claimEnd");
	QuitAndStartAgain();
	WaitUntil([&] { return wire->held > 0; });
	Press("playBtn");
	WaitForScreen(MenuNames::GameModes);
	wire->Release();
	Wait(1s);
	// The reply came while another screen was open, so its message is kept back until the player
	// returns to the main menu.
	EXPECT_FALSE(ShowsText("The storm has passed"));
	Press("backButton");
	WaitForText("The storm has passed");
}

TEST_F(MainMenuTest, ALevelWhoseReplyWasLostShowsWhenTheWalletIsReadAgain)
{
	BootToMainMenu();
	// The experience is added on the service alone. The game learns of it when it next reads the
	// wallets.
	GiveOnService({{"Levels", {{"XP", 80}}}});
	const LogCapture log;
	// The level is bought but the reply never arrives, and the balances that would show it fail as
	// well. Only the second refresh, after Mend, can reveal level 2.
	wire->LoseReplies("bank/purchase/item");
	wire->Fail("bank/balances");
	WaitFor(Player().RefreshWalletCaches());
	Wait(3s);
	wire->Mend();
	WaitFor(Player().RefreshWalletCaches());
	Wait(1s);
	EXPECT_EQ(TextOf("levelTxt"), "2");
}

TEST_F(MainMenuTest, LevelsThatComeAfterTheirPlayerHasLeftAreShownNextTime)
{
	BootToMainMenu();
	Wait(3s);
	GiveOnService({{"Levels", {{"XP", 1000}}}});
	// Level 2 is asked for by the refresh and level 3 by coming back to the menu. Each time the
	// player has left before the reply is released, so neither reward may appear on the other
	// screen.
	for (int level = 2; level <= 3; ++level) {
		wire->Hold("bank/purchase/item");
		if (level == 2)
			WaitFor(Player().RefreshWalletCaches());
		else
			Press("backButton");
		WaitUntil([&] { return wire->held > 0; });
		Press("playBtn");
		WaitForScreen(MenuNames::GameModes);
		wire->Release();
		Wait(1s);
		EXPECT_FALSE(ShowsText("Classic Card Pack"));
	}

	// The fourth fails, and hides nothing of the others.
	const LogCapture log;
	wire->Refuse("bank/purchase/item", "ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT");
	Press("backButton");
	WaitForText("Classic Card Pack");
	EXPECT_TRUE(ShowsText("A new level for you!"));
	EXPECT_EQ(TextOf("levelTxt"), "3");
}

TEST_F(MainMenuTest, ALevelThatDoesNotComeIsNotAskedForWithoutEnd)
{
	BootToMainMenu();
	GiveOnService({{"Levels", {{"XP", 1000}}}});
	const LogCapture log;
	// The refusal stays in force through the restart and the ten seconds after it. Exactly one
	// more request may be sent in that time, and the level stays at 1.
	wire->Refuse("bank/purchase/item", "ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT");
	const int before = wire->CountOf("bank/purchase/item");
	ReopenMainMenu();
	Wait(10s);
	EXPECT_EQ(wire->CountOf("bank/purchase/item"), before + 1);
	EXPECT_EQ(TextOf("levelTxt"), "1");
}

TEST_F(MainMenuTest, ADoubleClickDoesNotDismissThePopupThatItBroughtUp)
{
	BootToMainMenu();
	// The position is taken before the popup covers the label, so all three clicks land on the
	// same point.
	const Vector2 point = PositionOf("buildInfo");
	player.Click(point);
	MenuPopups::ShowOkPopup("Title", "Body");
	WaitForText("Body");
	// Comes so soon after the popup appeared that it still belongs to the first click and is
	// ignored. The click a second later does dismiss it.
	player.Click(point);
	Wait(1s);
	EXPECT_TRUE(MenuPopups::IsPopupActive());
	player.Click(point);
	Wait(1s);
	EXPECT_FALSE(MenuPopups::IsPopupActive());
}

TEST_F(MainMenuTest, ALogOutWhileItsRequestsAreOpenIsNoCrash)
{
	BootToMainMenu();
	Wait(3s);
	TakePartInTheLastBossEvent();
	for (const char* path : {"leaderboard/rank", "zuv/boss/claimEnd", "quests/get", "pubsub/user/read"}) {
		SCOPED_TRACE(path);
		const LogCapture log;
		QuitGame();
		PassTime(1h);
		BootToTitle();
		// The log out at the end of a round can leave the title asking for an account, and then
		// the next round has to sign in again.
		if (IsShown("logIn"))
			SignIn(account);
		// Held only after the title is up, so that the request is caught on the way into the main
		// menu.
		wire->Hold(path);
		PlayToMainMenu();
		WaitUntil(path, [&] { return wire->held > 0; });
		Game::Instance()->LogoutAndRestartGameAsync();
		WaitForScreen(MenuNames::Title);
		wire->Release();
		Wait(3s);
		// The late reply finds neither its player nor its screen. It must throw nothing and bring
		// up no popup over the title.
		EXPECT_THAT(log.Messages(LogSeverity::Exception), testing::IsEmpty());
		EXPECT_FALSE(MenuPopups::IsPopupActive());
	}
}

// It is the sanitisers that see most faults here.
TEST_F(MainMenuTest, MayCloseWhileEachOfItsRequestsIsOpen)
{
	BootToMainMenu();
	Wait(3s);
	TakePartInTheLastBossEvent();
	for (const char* path : {"leaderboard/rank", "zuv/boss/claimEnd", "quests/get"}) {
		SCOPED_TRACE(path);
		wire->Hold(path);
		PassTime(1h);
		QuitAndStartAgain();
		WaitUntil([&] { return wire->held > 0; });
		// Takes the menu away while its request is still held, so the reply released next has no
		// screen to return to.
		WaitFor(MenuManager::Instance()->UnloadAll());
		wire->Release();
		Wait(3s);
		EXPECT_FALSE(MenuPopups::IsPopupActive());
	}
}

} // namespace
