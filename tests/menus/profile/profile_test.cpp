/*
 * Checks the player's profile: its counters, standings, medals, avatars and emotes. Most tests put
 * amounts into the wallets with Give, open the profile from the main menu and read the texts and
 * rows that it shows. Give adds to what is there, so later amounts in a test build on earlier
 * ones. When the profile is already open, a LevelUpdated message makes it read the wallets again.
 * Choices are checked in the save, in some tests after a restart.
 */
#include "data/game_data.h"
#include "engine/ui/scroll_view.h"
#include "local_services/matches/leaderboards.h"
#include "menus/common/player_info.h"
#include "menus/framework/menu_manager.h"
#include "menus/hub/main_menu.h"
#include "menus/profile/cosmetic_rules.h"
#include "menus/profile/profile_facts.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/bank_data.h"
#include "support/game/game_test.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

class ProfileTest : public GameTest {
protected:
	ProfileTest() { BootToMainMenu(); }

	static std::string TextOf(std::string_view path) { return Find<Text>(path).GetText(); }
	// Builds the name under which the stats wallet counts the wins with one hero.
	static std::string WinsWith(HeroId hero) { return "WinGameWithHero:" + std::to_string(int(hero)); }

	// The names of the rows of a list.
	static std::vector<std::string> RowsOf(std::string_view path)
	{
		std::vector<std::string> names;
		for (const Ref<SceneObject>& row : Find<ItemList>(path).Rows())
			names.push_back(row->name);
		return names;
	}

	// Lays the given records over the shipped ones, so a test writes down only what differs.
	void AddRecords(std::string_view text)
	{
		records = std::make_unique<GameData>(text, GameData::Shipped());
		records->Install();
	}

	// Held by the fixture so that the installed records last beyond the call that made them.
	std::unique_ptr<GameData> records;
};

TEST_F(ProfileTest, CountersAndStatisticsComeFromTheWallets)
{
	// With no wins at all there is still a top hero, and at seven wins each the tie stays with
	// Harrow.
	EXPECT_EQ(TopHero(Player()), HeroId::Harrow);
	Give({{"Heroes", {{"Pyralis", 1}}}, {"Levels", {{User::PlayerLevels::HeroLevel(HeroId::Pyralis), 3}}},
		{"Stats",
			{{"PlayGame", 1200}, {"WinGame", 700}, {"PlayCard:2", 30}, {"PlayCard:3", 12}, {WinsWith(HeroId::Harrow), 7},
				{WinsWith(HeroId::Pyralis), 7}}}});
	EXPECT_EQ(TopHero(Player()), HeroId::Harrow);
	// No plain PlayCard amount exists yet, so the parts are added: 30 + 12 = 42.
	EXPECT_EQ(StatTotal(Player(), StatType::PlayCard), 42);

	// A total of the service's own is not added to its parts.
	Give({{"Stats", {{"PlayCard", 50}, {WinsWith(HeroId::Pyralis), 1}}}});
	// Now the plain amount of 50 counts alone, and not 92.
	EXPECT_EQ(StatTotal(Player(), StatType::PlayCard), 50);

	Press("playerProfileBtn");
	WaitForText("No place yet");
	EXPECT_EQ(TextOf("ranked/value"), "Unranked");
	EXPECT_EQ(TextOf("played/value"), "1,200");
	EXPECT_EQ(TextOf("won/value"), "700");
	// One more win brings Pyralis to 8 against 7 and settles the tie.
	EXPECT_EQ(TextOf("topHero/value"), "Pyralis");
	EXPECT_EQ(TextOf("topHero/detail"), "Level 3 · Wins: 8");

	Press("statsToggle");
	// The page is filled a second time while it is open. The exact match of the rows below would
	// fail if heroes were listed twice.
	Messaging<Common::PlayerInfo::LevelUpdated>::Send();
	EXPECT_EQ(TextOf("totals/PlayCard/value"), "50");
	EXPECT_THAT(RowsOf("statsTab/heroes"), ElementsAre("Harrow", "Pyralis"));
	EXPECT_EQ(TextOf("Pyralis/WinGameWithHero/title"), "Matches won as Pyralis");
	EXPECT_EQ(TextOf("Pyralis/WinGameWithHero/value"), "8");
	EXPECT_FALSE(IsShown("profileTab"));
}

TEST_F(ProfileTest, TheLevelFollowsUpToTheHighest)
{
	Give({{"Levels", {{User::PlayerLevels::XP, 25}}}});
	Press("playerProfileBtn");
	WaitUntil([] { return TextOf("playerXp/value").starts_with("25/"); });
	EXPECT_FALSE(IsShown("maxPlayerXpObject"));

	// The player starts at level 1, so 59 more make 60. There the progress bar gives way to the
	// mark of the highest level.
	Give({{"Levels", {{User::PlayerLevels::level, 59}}}});
	Messaging<Common::PlayerInfo::LevelUpdated>::Send();
	EXPECT_EQ(TextOf("playerLevel"), "Level 60");
	EXPECT_TRUE(IsShown("maxPlayerXpObject"));
	EXPECT_FALSE(IsShown("playerXp"));
}

TEST_F(ProfileTest, StandingsAndMedalsAreShown)
{
	using Ranked = User::PlayerRankSeasonManager;
	const auto season = SkuSettings::GetActiveEvent<RankedSeasonEvent>();
	const std::string board = BossBattleLeaderboardHandler::GetLeaderboardId(SkuSettings::GetActiveEvent<BossBattleEvent>()->id);
	// The rival's 900 points stand above the player's 500, which gives the second place expected
	// below.
	for (const auto& [id, score] : {std::pair(SignUp("Rival").id, 900), std::pair(account.id, 500)})
		Services().Get<Local::Leaderboards>().SetScore(board, {.userID = id, .score = score}, Clock::UtcNow());

	// The third season counts as still to come, since their numbers go round.
	ASSERT_LT(season->metadata.SeasonNumber(), 3);
	// Points in the running season are enough to count as ranked, even before the first tier.
	Give({{Ranked::WalletId, {{Ranked::SeasonIdKey, season->SeasonId()}, {Ranked::PointsKey, 50}}}});
	Press("playerProfileBtn");
	EXPECT_EQ(TextOf("ranked/value"), "Tier 0");

	Give({{Ranked::WalletId, {{Ranked::TierKey, 5}}},
		{"Medals",
			{{"BossBattleDreadplimpRank04", 2}, {"BossBattleDreadplimpRank01", 1}, {"RankedSeason01Tier01", 1},
				{"RankedSeason01Tier02", 1}, {"RankedSeason03Tier05", 1}, {"RankedSeason03MaxParagonTier", 3}}}});

	Messaging<Common::PlayerInfo::LevelUpdated>::Send();
	WaitForText("Place 2");
	// The icon follows the place on the running board, not the medals of earlier battles.
	EXPECT_THAT(Find<Image>("boss/icon").sprite.Address(), testing::HasSubstr("BossBattleDreadplimpRank02"));
	EXPECT_EQ(TextOf("ranked/value") + ", " + TextOf("ranked/detail"), "Tier 5, Paragon 1");

	std::vector<std::string> medals;
	for (const std::string& name : RowsOf("medals/content"))
		medals.push_back(name + ' ' + TextOf(name + "/number"));
	// Of season 1 only the higher tier is listed. In season 3 the one tier medal and the three
	// paragon medals share a row, 1 + 3 = 4. Boss medals keep a row for each rank. A single medal
	// has no number, hence the names that end in a space.
	EXPECT_THAT(medals,
		ElementsAre(
			"RankedSeason01Tier02 ", "RankedSeason03Tier05 4", "BossBattleDreadplimpRank01 ", "BossBattleDreadplimpRank04 2"));
}

TEST_F(ProfileTest, OnlyAnAvailableAvatarIsAppliedAndItOutlastsARestart)
{
	Give({{"Cosmetics", {{"AvatarMinion2", 1}}}});
	Press("playerProfileBtn");
	Press("changeAvatar");
	// An owned avatar moves up to the front of the list, behind the first row.
	EXPECT_EQ(RowsOf("avatarSelectPopup/content").at(1), "AvatarMinion2");

	Press("AvatarHarrowThink");
	EXPECT_FALSE(IsShown("applyBtn"));
	EXPECT_TRUE(ShowsText("Reach level 3"));
	EXPECT_FALSE(IsShown("avatarSelectPopup/storeBtn")) << "what a level brings is not sold";
	Press("AvatarMinion2");
	EXPECT_FALSE(IsShown("avatarSelectPopup/storeBtn"));
	// Selecting only previews. The save changes with the apply button.
	EXPECT_EQ(Save().selectedAvatarId, CosmeticId::AvatarBaseScout);
	Press("applyBtn");

	// Each Escape closes one layer, and the second must not go on to the question about quitting.
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("playerProfilePopup") && !IsShown("avatarSelectPopup"));
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("playerProfilePopup") || IsShown("quitPopup"));
	EXPECT_THAT(Find<Image>("playerIcon").sprite.Address(), testing::HasSubstr("AvatarMinion2"));
	QuitAndStartAgain();
	EXPECT_EQ(Save().selectedAvatarId, CosmeticId::AvatarMinion2);
}

// Compares two sources that have to agree: the level that an avatar names as its lock, and the
// bank's reward for that hero at that level. Heroes without data or not open to the player are
// passed over.
TEST_F(ProfileTest, AHerosAvatarNamesTheLevelAtWhichTheBankGivesIt)
{
	for (const HeroId id : User::PlayerHeroManager::kAllHeroIds) {
		const HeroData* hero = AllData::Get().allHeroesData.GetHero(id);
		if (!hero || !hero->availableToPlayer)
			continue;
		const CosmeticObject& avatar = *AllData::Get().allCosmeticData.GetAvatarFromId(hero->GetDefaultAvatar());
		const auto givesIt = [&](const BankItem::Reward& line) {
			// The key of a reward has more in front of the name, so only its end is compared.
			return std::ranges::any_of(line.reward, [&](const auto& item) { return item.first.ends_with(avatar.name); });
		};
		EXPECT_TRUE(std::ranges::any_of(WaitFor(BankData::GetHeroLevelReward(id, avatar.lockedValue)), givesIt)) << avatar.name;
	}
}

TEST_F(ProfileTest, AHiddenAvatarIsOfferedWhileASeasonOrAnOfferGivesIt)
{
	const int season = SkuSettings::GetActiveEvent<RankedSeasonEvent>()->metadata.SeasonNumber();
	// Doubled braces are literal ones for the formatter, and the two single pairs take the running
	// season and the next. Of the four hidden avatars, the first belongs to the running season and
	// the third to a key that the offer switches on. The second is a season early, and the fourth
	// has its key switched off.
	AddRecords(fmt::format(R"({{
		"@Hidden": {{"kind": "AvatarCosmeticObject", "purchased": true, "hideFromPlayer": true}},
		"AvatarMinion1": {{"extends": "@Hidden", "seasonIndex": {}}},
		"AvatarMinion2": {{"extends": "@Hidden", "seasonIndex": {}}},
		"AvatarMinion3": {{"extends": "@Hidden", "limitedTimeKey": "on"}},
		"AvatarMinion4": {{"extends": "@Hidden", "limitedTimeKey": "off"}}
	}})",
		season, season + 1));
	const auto offer = std::make_shared<LimitedTimeStoreItems>();
	offer->endDate = Clock::UtcNow() + 1h;
	offer->metadata.productIDs = {{"on", true}, {"off", false}};
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	sku->events.push_back(offer);
	SkuSettings::SetInstance(sku);

	std::vector<std::string> minions;
	for (const AvatarCosmeticObject* avatar : OfferedAvatars(Player())) {
		// Other avatars are offered too, so the comparison is kept to the four records written
		// above.
		if (avatar->name.starts_with("AvatarMinion"))
			minions.push_back(avatar->name);
	}
	EXPECT_THAT(minions, ElementsAre("AvatarMinion1", "AvatarMinion3"));
}

TEST_F(ProfileTest, TheLoadoutHoldsEightEmotesOfThePlayersOwn)
{
	AddRecords(R"({"EmoteBow": {"kind": "EmoteCosmeticObject", "purchased": true}})");
	EXPECT_EQ(ActionFor(Player(), *AllData::Get().allCosmeticData.GetEmoteFromId(CosmeticId::EmoteBow)), EmoteAction::Buy);
	// An emote can enter the selection without being owned, and dropping the lost ones is what
	// takes it out again.
	Save().AddSelectedEmote(CosmeticId::EmoteBow);
	DropLostEmotes(Player());
	EXPECT_THAT(Save().rawSelectedEmotes, Not(Contains("EmoteBow")));

	Give({{"Cosmetics", {{"EmoteBow", 1}}}});
	Press("playerProfileBtn");
	Press("emotesToggle");
	EXPECT_EQ(RowsOf("emotesTab/content").at(0), "EmoteBow");
	EXPECT_TRUE(IsShown("EmoteBow/newPip") && !IsShown("EmoteThanks/newPip"));
	Press("EmoteBow");
	// All eight places are taken, so the limit is shown instead of the assign button. Looking at
	// the emote is enough to remove its mark as new.
	EXPECT_TRUE(IsShown("max") && !IsShown("assignBtn") && !IsShown("EmoteBow/newPip"));

	Press("EmoteGoodLuck");
	// Frees one place, 8 - 1 = 7, without which the new emote could not be assigned.
	Press("unassignBtn");
	EXPECT_EQ(TextOf("emoteCount"), "7 of 8");
	Press("EmoteBow");
	Press("assignBtn");
	EXPECT_TRUE(IsShown("EmoteBow/tick") && !IsShown("EmoteGoodLuck/tick"));

	QuitAndStartAgain();
	EXPECT_THAT(Save().selectedEmotes, testing::AllOf(Contains(CosmeticId::EmoteBow), Not(Contains(CosmeticId::EmoteGoodLuck))));
	EXPECT_TRUE(Save().seenEmotes.HasSeenEmote(CosmeticId::EmoteBow));
}

TEST_F(ProfileTest, AnAvatarThatWasLookedForInTheStoreIsChosenOnTheWayBack)
{
	Press("playerProfileBtn");
	Press("changeAvatar");
	// The avatar has to be scrolled into view before the pointer can reach it.
	Find<ScrollView>("avatarSelectPopup/scrollView").ScrollTo(Find("AvatarMinion3"));
	Press("AvatarMinion3");
	Press("avatarSelectPopup/storeBtn");
	WaitForScreen(MenuNames::Store);
	// Stands for the purchase, so the test does not depend on the store's own steps.
	Give({{"Cosmetics", {{"AvatarMinion3", 1}}}});
	Press("backButton");
	WaitForScreen(MenuNames::MainMenu);
	// No press reopens the profile or selects the avatar: the way back from the store has to
	// restore both.
	Press("applyBtn");
	EXPECT_EQ(Save().selectedAvatarId, CosmeticId::AvatarMinion3);
}

TEST_F(ProfileTest, TheMainMenuOpensOnTheEmotesOnceWhenAskedTo)
{
	const auto visitTheAccount = [this] {
		Press("optionsBtn");
		Press("accountBtn");
		WaitForScreen(MenuNames::AccountManagement);
	};
	visitTheAccount();
	const auto record = std::make_shared<MainMenu::MainMenuData>();
	// The wish travels in the record given to the menu, which then opens the profile on its
	// emotes.
	record->assigningEmotes = true;
	WaitFor(MenuManager::Instance()->OpenMenu(MenuNames::MainMenu, record, {.unloadCurrentScene = true}));
	EXPECT_TRUE(IsShown("emotesTab") && !IsShown("profileTab"));

	PressKey(Key::Escape);
	// A second return, this time by Escape, must not bring the profile up again.
	visitTheAccount();
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_FALSE(IsShown("playerProfilePopup"));
}

} // namespace
