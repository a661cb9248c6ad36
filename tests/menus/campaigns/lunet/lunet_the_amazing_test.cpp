/*
 * Plays the Lunet campaign through its map, partly from saves written by hand and partly match by
 * match. OpenAfter puts steps, claimed chests and a path into the save and opens the map on it,
 * and StepsWith reads back which steps carry a mark, such as the glow of those that can be played.
 * Win and ClaimChest go the player's own way through the screens. The wire to the bank can be held
 * or made to lose replies, which shows what a claim does when it is interrupted.
 */
#include "menus/campaigns/lunet/lunet_the_amazing.h"

#include "menus/framework/menu_manager.h"
#include "support/game/game_test.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* kScreen = "LunetTheAmazing";
constexpr const char* kPurchase = "bank/purchase/item";

class LunetTest : public GameTest {
protected:
	// Anew, if it is open already.
	void Open()
	{
		// A map that is already open was built before the save was changed, so the way leads
		// through the main menu first.
		if (IsOnScreen(kScreen)) {
			Press("backButton");
			WaitForScreen(MenuNames::MainMenu);
		}
		WaitFor(MenuManager::Instance()->OpenMenu(kScreen, nullptr, {.unloadCurrentScene = true}));
		Wait(500ms);
	}

	// A chest counts as claimed.
	void OpenAfter(const std::vector<std::string>& steps, LunetCampaignPath path = LunetCampaignPath::None)
	{
		// Steps, chests and path are replaced, while held effects stay as they are. A test may
		// therefore add effects before it calls this.
		Run().completedSteps.clear();
		Run().claimedRewards.clear();
		// The name decides: MagicianReward2 goes to the claimed rewards and MagicianAct1 to the
		// completed steps.
		for (const std::string& step : steps)
			(step.find("Reward") == step.npos ? Run().completedSteps : Run().claimedRewards).insert(step);
		Run().chosenPath = static_cast<int>(path);
		Open();
	}

	// Brings the step into view, and closes its tab if that is open.
	void Select(const std::string& step)
	{
		Find<ScrollView>("scrollRect").ScrollTo(Find("content/" + step));
		Press("content/" + step);
	}

	// Begins where a deck is confirmed and ends on the map again.
	void WinMatch()
	{
		Press("confirmDeckButton");
		PlayMatch(Ending::Win, 0);
		Press("exitBtn");
		// How many pages follow a match is left open. As long as the last button is missing, the
		// loop waits for one of the two and turns the page.
		while (!IsShown("confirmBtn")) {
			WaitUntil([] { return IsShown("nextBtn") || IsShown("confirmBtn"); });
			if (IsShown("nextBtn"))
				Press("nextBtn");
		}
		Press("confirmBtn");
		WaitForScreen(kScreen);
		Wait(500ms);
	}

	// The step that the map has selected.
	void Win()
	{
		Press("playBtn");
		Press("skipButton");
		// Some matches first offer effects and others go straight to the deck, so whichever comes
		// first decides.
		WaitUntil([] { return IsShown("adventureEffect") || IsShown("confirmDeckButton"); });
		if (IsShown("adventureEffect")) {
			Press("offered/second");
			Press("okButton");
		}
		WinMatch();
	}

	void ClaimChest()
	{
		Press("rewardClaim");
		Press("summary/confirmButton");
		// The map can be used again once the panel is gone, so callers may go on at once.
		WaitUntil([] { return !IsShown("rewardPanel"); });
	}

	static LunetAdventureSaveData& Run() { return Save().lunetSaveData; }
	static LunetTheAmazing& Screen() { return Find<LunetTheAmazing>(kScreen); }
	static int Tokens() { return Player().PlayerCurrencyManager->GetCurrency("UniversalToken"); }

	// The names come in the order in which the steps are found below the map, and the tests
	// compare that order too. A step without a descendant of this name would be a null
	// dereference.
	static std::vector<std::string> StepsWith(std::string_view mark)
	{
		std::vector<std::string> names;
		for (const LunetCampaignStep* step : Find("scrollRect").FindAllBelow<LunetCampaignStep>()) {
			if (step->Object().FindDescendant(mark)->IsActive())
				names.push_back(step->step->name);
		}
		return names;
	}
	static std::vector<std::string> Playable() { return StepsWith("glow"); }

	static std::vector<int> Ids(const std::vector<MatchEffectId>& effects)
	{
		std::vector<int> ids;
		for (const MatchEffectId& effect : effects)
			ids.push_back(effect.matchEffectId);
		return ids;
	}

	// The ten steps before the three branches, in the order of play: seven matches and three
	// chests.
	const std::vector<std::string> toTheFork = {
		"Battle1", "Battle2", "Battle3", "PrologueReward", "Act1", "Act2", "LunetReward1", "Act3", "Act4", "LunetReward2"};
};

TEST_F(LunetTest, TheMapFollowsTheSave)
{
	BootToMainMenu();
	OpenAfter({});
	EXPECT_THAT(Playable(), ElementsAre("Battle1"));
	EXPECT_TRUE(IsShown("playBtn"));
	EXPECT_FALSE(IsShown("resetBtn") || IsShown("mirrorMode") || IsShown("lockSymbol"));

	OpenAfter({"Battle1", "Battle2", "Battle3"});
	EXPECT_THAT(Playable(), ElementsAre("PrologueReward"));
	EXPECT_TRUE(IsShown("rewardClaim"));

	OpenAfter(toTheFork);
	EXPECT_THAT(Playable(), ElementsAre("MagicianAct1", "SleightOfHandAct1", "PlimpStudiesAct1"));
	EXPECT_TRUE(IsShown("choiceTab") && IsShown("resetBtn") && IsShown("mirrorMode"));

	// With a path chosen, the other branches lose their glow. Their steps can still be selected,
	// but show a lock in place of the play button.
	OpenAfter(toTheFork, LunetCampaignPath::Magician);
	EXPECT_THAT(Playable(), ElementsAre("MagicianAct1"));
	Select("PlimpStudiesAct1");
	EXPECT_TRUE(IsShown("infoTab/stepLocked"));
	EXPECT_FALSE(IsShown("playBtn"));
	Press("content/PlimpStudiesAct1");
	EXPECT_FALSE(IsShown("infoTab")) << "a second click closes it";

	// A later run passes the chests that an earlier one has claimed, and each needs the match before it.
	OpenAfter({"Battle1", "Battle2", "Battle3", "PrologueReward", "LunetReward1", "Act1", "MagicianReward2"});
	// LunetReward1 is claimed already, yet Act2 is next and not Act3: a claimed chest does not
	// stand in for the match before it.
	EXPECT_THAT(Playable(), ElementsAre("Act2"));
	// Now that Act2 is won, the claimed chest behind it is skipped.
	OpenAfter({"Battle1", "Battle2", "Battle3", "PrologueReward", "LunetReward1", "Act1", "Act2"});
	EXPECT_THAT(Playable(), ElementsAre("Act3"));
}

TEST_F(LunetTest, ADragMovesTheMapAndSelectsNothing)
{
	BootToMainMenu();
	Open();
	const auto position = [] { return Find<ScrollView>("scrollRect").NormalizedPosition().x; };
	const float atFirst = position();
	player.Drag(PositionOf("content/Battle2"), PositionOf("content/Battle2") - Vector2{250, 0});
	// What is left of the drag must be over before the position is read, or it would be credited
	// to the wheel below.
	Wait(2s);
	const float dragged = position();
	EXPECT_GT(dragged, atFirst);
	player.TurnWheel(-2);
	Wait(1s);
	EXPECT_GT(position(), dragged);
	// The drag began on Battle2, so taking it for a click would have put another title here.
	EXPECT_EQ(Find<Text>("infoTitle").PlainText(), "Casting Call");
}

TEST_F(LunetTest, WithoutTheAdventureOnlyThePrologueCanBePlayed)
{
	BootToMainMenu();
	// An empty cache takes the adventure away from the player.
	Player().PlayerAdventureManager->SetAdventureCache({});
	OpenAfter({});
	EXPECT_TRUE(IsShown("playBtn"));
	OpenAfter({"Battle1", "Battle2", "Battle3", "PrologueReward"});
	EXPECT_TRUE(IsShown("storeBtn"));
	EXPECT_FALSE(IsShown("playBtn"));
	Press("lockSymbol");
	EXPECT_TRUE(IsShown("lockStoreBtn"));
	OpenAfter(toTheFork);
	EXPECT_THAT(Playable(), IsEmpty());
}

TEST_F(LunetTest, AMatchTakesAsManyEffectsAsItsStepWants)
{
	BootToMainMenu();
	// The ids are out of numerical order, so that the results below show that effects are taken in
	// the order in which they were added.
	for (const int effect : {433, 430, 431, 432})
		Run().AddAdventureActiveEffects(effect);
	OpenAfter(toTheFork, LunetCampaignPath::Magician);
	// Four are held and this match takes the first two. Mirror mode then gives the player the same
	// two.
	EXPECT_THAT(Ids(Screen().GetExtraOpponentActiveEffects()), ElementsAre(433, 430));
	EXPECT_THAT(Ids(Screen().GetExtraPlayerActiveEffects()), IsEmpty());
	EXPECT_FALSE(IsShown("randomEffectIcon"));
	Press("mirrorMode");
	EXPECT_THAT(Ids(Screen().GetExtraPlayerActiveEffects()), ElementsAre(433, 430));

	// Nothing is offered on the way, so the deck follows directly on the skipped scene.
	Press("playBtn");
	Press("skipButton");
	Press("confirmDeckButton");
	PlayToMulligan();
	QuitAndStartAgain();
	EXPECT_TRUE(Run().mirrorModeEnabled);
}

TEST_F(LunetTest, ABranchCanBeLeftUntilItsFirstMatch)
{
	BootToMainMenu();
	OpenAfter(toTheFork);
	Select("MagicianAct1");
	Press("playBtn");
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("playBtn"));
	Press("playBtn");
	Press("skipButton");
	WaitUntil([] { return IsShown("adventureEffect"); });
	PressKey(Key::Escape);
	// Leaving the offer without a pick adds nothing to the save.
	EXPECT_THAT(Ids(Run().GetAdventureActiveEffects()), IsEmpty());
	Press("playBtn");
	Press("skipButton");
	Press("offered/first");
	Press("okButton");
	WaitForScreen(MenuNames::DeckSelect);
	Press("backButton");
	WaitForScreen(kScreen);
	Wait(500ms);
	// A pick was made and the deck was reached, but no match began. The effect is kept, and the
	// three branches are still open.
	EXPECT_THAT(Playable(), ElementsAre("MagicianAct1", "SleightOfHandAct1", "PlimpStudiesAct1"));
	EXPECT_THAT(Run().GetAdventureActiveEffects(), testing::SizeIs(1));

	Select("PlimpStudiesAct1");
	Press("playBtn");
	Press("skipButton");
	Press("offered/first");
	Press("okButton");
	Press("confirmDeckButton");
	WaitForScreen(MenuNames::Lobby);
	// In the lobby the path is not yet written. It is once the match has got as far as the
	// mulligan.
	EXPECT_EQ(Run().chosenPath, 0);
	PlayToMulligan();
	EXPECT_EQ(Run().chosenPath, int(LunetCampaignPath::PlimpStudies));
}

TEST_F(LunetTest, APickedEffectOutlastsQuittingBeforeTheMatch)
{
	BootToMainMenu();
	// OpenAfter marks the chest in the save alone, so here the bank pays it as well.
	EXPECT_TRUE(WaitFor(Player().TryClaimProduct("PrologueReward")).success);
	OpenAfter({"Battle1", "Battle2", "Battle3", "PrologueReward", "Act1"});
	EXPECT_TRUE(IsShown("randomEffectIcon"));
	Press("playBtn");
	Press("skipButton");
	// Read before the press, while the offer is certain to be there.
	const int picked = Find<EffectButton>("offered/third").id;
	Press("offered/third");
	// The okButton is not pressed before quitting. The first pick counts at once, and a click on
	// another offer must not replace it.
	Click("offered/first");
	Wait(1s);
	QuitAndStartAgain();
	EXPECT_THAT(Ids(Run().GetAdventureActiveEffects()), ElementsAre(picked));

	Open();
	Press("playBtn");
	Press("skipButton");
	// The effect is there already, so the second try leads to the deck without an offer.
	WaitForScreen(MenuNames::DeckSelect);
	Press("backButton");
	WaitForScreen(kScreen);
	EXPECT_THAT(Playable(), ElementsAre("Act2"));
}

TEST_F(LunetTest, AChestPaysOnceAndOpensTheWay)
{
	BootToMainMenu();
	OpenAfter({"Battle1", "Battle2", "Battle3"});
	const int tokens = Tokens();
	// While the purchase is held, the first claim is still under way when the second click and the
	// Escape arrive. Paying twice would give more than the 150 tokens expected below.
	wire->Hold(kPurchase);
	Press("rewardClaim");
	Click("rewardClaim");
	PressKey(Key::Escape);
	wire->Release();
	Press("summary/confirmButton");
	WaitUntil([] { return !IsShown("rewardPanel"); });
	EXPECT_EQ(Tokens(), tokens + 150);
	EXPECT_THAT(Playable(), ElementsAre("Act1")) << "without opening the map anew";
	EXPECT_TRUE(IsShown("resetBtn"));
}

TEST_F(LunetTest, ANewRunFirstOpensTheChestThatWaits)
{
	BootToMainMenu();
	OpenAfter({"Battle1", "Battle2", "Battle3", "PrologueReward", "Act1", "Act2"});
	EXPECT_THAT(Playable(), ElementsAre("LunetReward1"));
	Press("resetBtn");
	// The new run would leave LunetReward1 behind unclaimed, so confirming the reset first pays
	// it. The run then starts at Act1, behind the prologue.
	Press("resetConfirmPanel/contents/confirm");
	Press("summary/confirmButton");
	WaitUntil([] { return !IsShown("rewardPanel"); });
	Wait(500ms);
	EXPECT_TRUE(Run().claimedRewards.contains("LunetReward1"));
	EXPECT_THAT(Playable(), ElementsAre("Act1"));
}

TEST_F(LunetTest, AnEndingIsToldAlsoWhenItsChestIsEmpty)
{
	BootToMainMenu();
	std::vector<std::string> steps = toTheFork;
	// MagicianReward2 is the chest behind the last match and is claimed from the outset. Winning
	// MagicianAct4 therefore leaves nothing to open, and the ending must be told without a claim.
	for (const char* step : {"MagicianAct1", "MagicianAct2", "MagicianReward1", "MagicianAct3", "MagicianReward2"})
		steps.push_back(step);
	OpenAfter(steps, LunetCampaignPath::Magician);
	EXPECT_FALSE(IsShown("adventureCompletePanel"));
	Win();
	EXPECT_TRUE(IsShown("adventureCompletePanel"));
}

// The bank has paid the final chest, and the game never heard of it.
TEST_F(LunetTest, AChestWhoseReplyWasLostShowsWhatItHeldTheNextTime)
{
	BootToMainMenu();
	std::vector<std::string> steps = toTheFork;
	for (const char* step : {"MagicianAct1", "MagicianAct2", "MagicianReward1", "MagicianAct3", "MagicianAct4"})
		steps.push_back(step);
	OpenAfter(steps, LunetCampaignPath::Magician);

	const LogCapture log;
	const int tokens = Tokens();
	wire->LoseReplies(kPurchase);
	Press("rewardClaim");
	Press("purchaseFailed/confirm");
	EXPECT_TRUE(IsShown("rewardClaim"));
	EXPECT_FALSE(IsShown("adventureCompletePanel"));

	wire->Mend();
	ClaimChest();
	// The tokens were counted before the first try, so 300 more means that two claims were paid
	// once.
	EXPECT_EQ(Tokens(), tokens + 300);
	EXPECT_TRUE(IsShown("adventureCompletePanel") && IsShown("rewardClaimedBtn"));
}

TEST_F(LunetTest, ARunLeadsToTheMoonAndTheNextToAnotherEnding)
{
	BootToMainMenu();
	Open();
	// Each number is the matches to win before the next chest: 3, 2, 2 is the prologue and the
	// four acts up to the fork, with three chests.
	const auto play = [this](const std::vector<int>& matchesBeforeChests) {
		for (const int matches : matchesBeforeChests) {
			for (int match = 0; match < matches; ++match)
				Win();
			ClaimChest();
		}
	};
	play({3, 2, 2});
	QuitAndStartAgain();
	Open();
	// At the fork several steps are open, so one has to be selected. Elsewhere Win takes the step
	// that the map has selected itself.
	Select("SleightOfHandAct1");
	play({2, 2});
	WaitUntil([] { return IsShown("adventureCompletePanel"); });
	// Ten steps up to the fork, and four matches and two chests on the branch.
	EXPECT_THAT(StepsWith("tick").size(), 16);
	const size_t held = Run().GetAdventureActiveEffects().size();
	EXPECT_EQ(held, 3);

	Press("adventureCompletePanel/contents/confirm");
	Wait(500ms);
	EXPECT_EQ(Run().runsCompleted, 1);
	// The three effects of the finished run now count as seen, and the prologue is not played
	// again.
	EXPECT_EQ(Run().GetSeenEffectsCount(), held);
	EXPECT_THAT(Playable(), ElementsAre("Act1"));
	Win();
	EXPECT_THAT(Playable(), ElementsAre("Act2"));
}

} // namespace
