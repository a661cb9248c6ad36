/*
 * Plays through the inbox of the main menu: letters, gifts with codes, the field for typed codes,
 * and the badge. Messages come from the local services or from a list that a test delivers, and
 * redeeming is done by the services in either case. The wire fails, holds or loses replies, so
 * that tests can click twice, leave early or try again. The number of packs shows whether a gift
 * arrived once, and the badge how many are still waiting.
 */
#include "engine/graphics/screen.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "menus/inbox/inbox_ui.h"
#include "settings/document/sku_settings.h"
#include "support/game/game_test.h"
#include "support/game/screen_audit.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* kReadPath = "pubsub/user/read";
constexpr const char* kRedeemPath = "support/giftcode/redeem";
constexpr const char* kBannerPath = "appdocs/21/assets/assets/WelcomeLetter.jpg";

class InboxTest : public GameTest {
protected:
	static int Packs() { return Player().PlayerCurrencyManager->GetTotalCardPacks(); }
	// A hidden badge reads as empty text, so tests compare with "" to say that nothing is waiting.
	static std::string Badge() { return IsShown("inboxbtn/badge") ? Find<Text>("inboxbtn/text").GetText() : ""; }
	static std::string Typed() { return Find<InputField>("codeInputField").GetText(); }

	// Lists these codes in the inbox. Redeeming them is left to the services.
	void Deliver(std::vector<std::string> codes)
	{
		Json messages = Json::array();
		for (const std::string& code : codes) {
			// The payload travels as JSON text inside the JSON message, hence the separate dump
			// below. The code serves as the id of the message too, so codes delivered together
			// should differ.
			const Json payload = {{"code", code}, {"message", "<b>" + code + "</b>"}};
			messages.push_back({{"id", code}, {"type", 3}, {"createdAt", Clock::UtcNow().UnixTime() / 1ms},
				{"messageData", {{"payload", payload.dump()}}}});
		}
		wire->Answer(kReadPath, TestWire::Signed(Json{{"channel", {{"channel", "inbox"}, {"messages", messages}}}}.dump()));
	}

	void OpenInbox()
	{
		BootToMainMenu();
		Press("inboxbtn");
		Wait(1s);
	}

	void DoubleClick(std::string_view path)
	{
		// Taken once before the first click, because the button may be covered or gone by the
		// second.
		const Vector2 point = PositionOf(path);
		player.Click(point);
		Wait(100ms);
		player.Click(point);
	}

	void TakeRewards()
	{
		Press("rewardPanel/confirmButton");
		Wait(3s);
	}
};

TEST_F(InboxTest, TheLatestLetterOpensByItselfOnceAndStaysDeleted)
{
	// Has to be set before the boot, as the letter opens while the main menu comes up.
	opensLetters = true;
	BootToMainMenu();
	WaitUntil([] { return IsShown("letterPopup/banner"); });
	EXPECT_EQ(Badge(), "1");
	// One Escape closes the letter and nothing else. It must not go on to ask about quitting.
	PressKey(Key::Escape);
	EXPECT_FALSE(IsShown("letterPopup") || IsShown("quitPopup"));

	QuitAndStartAgain();
	Press("inboxbtn");
	Wait(1s);
	// The second click lands on the letter that the first one opened and must not close it.
	DoubleClick("WelcomeLetter/readBtn");
	EXPECT_TRUE(ShowsText("So you found us!"));
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("inboxPanel") && !IsShown("letterPopup"));

	// A gift that was not claimed is not lost by a click too many.
	DoubleClick("WELCOME/binBtn");
	// The right button keeps the gift and the left one, pressed on the second try, deletes it.
	Press("rightButton");
	EXPECT_EQ(Badge(), "1");
	Press("WELCOME/binBtn");
	Press("leftButton");
	EXPECT_EQ(Badge(), "");
	EXPECT_FALSE(Find<Button>("claimAll").IsInteractable());
	Wait(1s);
	// The letter holds no gift, so it goes without a question.
	Press("WelcomeLetter/binBtn");
	EXPECT_TRUE(IsShown("emptyItem"));

	// Both deletions have to outlast a restart, and the letter must not open by itself again.
	QuitAndStartAgain();
	Press("inboxbtn");
	WaitUntil([] { return IsShown("emptyItem"); });
}

TEST_F(InboxTest, NewsFromWhoeverRunsTheServerCanBeReadToItsEnd)
{
	const ScreenAudit audit;
	// The whole text is used as the code and, in bold tags, as the message, so both are far longer
	// than usual and have to fit the panel.
	Deliver({"The tournament begins on Saturday at eight. Everybody meets everybody once, in private matches, with the same "
			 "deck all evening. Whoever comes late plays the lamplighters first."});
	OpenInbox();
	EXPECT_THAT(audit.FaultsOf(Find("inboxPanel")), IsEmpty());
}

TEST_F(InboxTest, TheBadgeIsThereAtOnceOnTheWayBack)
{
	Deliver({"LANTERN"});
	BootToMainMenu();
	WaitUntil([] { return !Badge().empty(); });
	const std::string badge = Badge();
	GoTo(MenuNames::Store);
	WaitForScreen(MenuNames::Store);
	// The list cannot be read again while this is held, so the badge has to come from what the
	// game already knew.
	wire->Hold(kReadPath);
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	EXPECT_EQ(Badge(), badge);
	wire->Release();
}

TEST_F(InboxTest, AGiftIsClaimedOnceAndItsRewardsAreShown)
{
	OpenInbox();
	const int packs = Packs();
	// Keeps the first claim open while the second click and the button for all arrive. Only one
	// request may go out.
	wire->Hold(kRedeemPath);
	DoubleClick("WELCOME/claimBtn");
	Click("claimAll");
	wire->Release();
	TakeRewards();
	EXPECT_EQ(wire->CountOf(kRedeemPath), 1);
	EXPECT_TRUE(IsShown("WELCOME/claimedNote") && !IsShown("WELCOME/claimBtn"));
	EXPECT_EQ(Badge(), "");

	QuitAndStartAgain();
	EXPECT_EQ(Packs(), packs + 1);
	EXPECT_EQ(Badge(), "");
}

TEST_F(InboxTest, AGiftWhoseReplyWasLostArrivesWithTheNextTry)
{
	const LogCapture log;
	OpenInbox();
	const int packs = Packs();
	// The service redeems the code but the game sees an error. The next try must still hand over
	// the gift, one pack in total, and not report a used code.
	wire->LoseReplies(kRedeemPath);
	Press("WELCOME/claimBtn");
	Press("errorPopup/okButton");
	wire->Mend();
	Press("WELCOME/claimBtn");
	TakeRewards();
	EXPECT_EQ(Packs(), packs + 1);
	EXPECT_FALSE(IsShown("WELCOME/claimBtn"));
	EXPECT_EQ(Badge(), "");
}

TEST_F(InboxTest, ClaimingAllTellsOfFailuresOnceAndThenShowsTheRest)
{
	const LogCapture log;
	Deliver({"WELCOME", "NONSENSE", "FAIRWINDS"});
	OpenInbox();
	// The tags appear as plain characters: text from the server is not read as markup.
	EXPECT_TRUE(ShowsText("<b>NONSENSE</b>"));
	const int packs = Packs();

	// Every claim fails, so a single message speaks of several gifts and all three stay in the
	// badge.
	wire->Fail(kRedeemPath);
	Press("claimAll");
	WaitForText("Several gifts could not be claimed.");
	EXPECT_EQ(Find<Text>("errorPopup/details").GetText(), "");
	Press("errorPopup/okButton");
	EXPECT_EQ(Badge(), "3");

	wire->Mend();
	// Two codes are good and NONSENSE is not. The message about it comes first, and one panel with
	// the rewards of both gifts follows only when it is closed. The badge drops from 3 to 1.
	Press("claimAll");
	WaitForText("Code NONSENSE");
	Wait(1s);
	EXPECT_FALSE(IsShown("rewardPanel"));
	PressKey(Key::Escape);
	TakeRewards();
	EXPECT_FALSE(IsShown("rewardPanel"));
	EXPECT_EQ(Packs(), packs + 2);
	EXPECT_EQ(Badge(), "1");
}

TEST_F(InboxTest, ATypedCodeIsCleanedAndKeptUntilItIsAccepted)
{
	const LogCapture log;
	OpenInbox();
	const int packs = Packs();
	Press("codeInputField");
	player.Type("fair-wínd!");
	// The accented letter and the exclamation mark are dropped, while the hyphen and the lower
	// case stay.
	EXPECT_EQ(Typed(), "fair-wnd");
	// The first Escape only takes the focus from the field and leaves the panel open.
	PressKey(Key::Escape);
	EXPECT_TRUE(IsShown("inboxPanel") && !Find<InputField>("codeInputField").IsFocused());
	Press("codeInputField");
	PressKey(Key::Enter);
	WaitForText("We don't know this code.");
	PressKey(Key::Escape);
	// A refused code stays in the field so that it can be corrected.
	EXPECT_EQ(Typed(), "fair-wnd");

	// Codes are accepted in lower case. The second click of each pair must not send the code
	// again, which would bring up an error. The code "welcome" belongs to a gift in the list, so
	// its row has to become claimed too.
	for (const char* code : {"fair-winds", "welcome"}) {
		Find<InputField>("codeInputField").SetText(code);
		DoubleClick("claimCodeBtn");
		TakeRewards();
		EXPECT_EQ(Typed(), "");
		EXPECT_FALSE(IsShown("errorPopup"));
	}
	EXPECT_EQ(Packs(), packs + 2);
	EXPECT_TRUE(IsShown("WELCOME/claimedNote"));
}

TEST_F(InboxTest, TheClipboardMayFillTheFieldButIsNeverSent)
{
	OpenInbox();
	// Only text in the form of a code with its hyphen is taken over. The order matters: the last
	// row expects FAIR-WINDS because the field still holds it from the row before.
	const std::pair<const char*, const char*> cases[] = {
		{"FAIRWINDS", ""}, {"FAIR-WINDS-", ""}, {"s3cret!pwd", ""}, {"FAIR-WINDS", "FAIR-WINDS"}, {"0123456789", "FAIR-WINDS"}};
	for (const auto [copied, expected] : cases) {
		Clipboard::Set(copied);
		Press("codeInputField");
		EXPECT_EQ(Typed(), expected) << copied;
		// Takes the focus away, so the next press on the field focuses it afresh and looks at the
		// clipboard again.
		Click("inboxPanel/heading");
	}
	Wait(1s);
	EXPECT_EQ(wire->CountOf(kRedeemPath), 0);
}

TEST_F(InboxTest, WithoutTheListThereIsNoLetterButCodesStillWork)
{
	const LogCapture log;
	opensLetters = true;
	wire->Fail(kReadPath);
	OpenInbox();
	WaitUntil([] { return IsShown("inboxLoadingFailed"); });
	// The failure has its own note. An empty inbox would be a wrong claim, and no letter may open.
	EXPECT_FALSE(IsShown("inboxLoading") || IsShown("emptyItem") || IsShown("letterPopup"));

	Press("codeInputField");
	player.Type("FAIRWINDS");
	PressKey(Key::Enter);
	TakeRewards();
}

TEST_F(InboxTest, ALetterWhoseBannerFailsIsShownWithoutIt)
{
	const LogCapture log;
	wire->Fail(kBannerPath);
	OpenInbox();
	Press("WelcomeLetter/readBtn");
	// The frame is hidden once the download has failed, and the words of the letter remain.
	WaitUntil([] { return !IsShown("bannerFrame"); });
	EXPECT_TRUE(ShowsText("So you found us!"));
	EXPECT_EQ(log.Count("Unable to load image (WelcomeLetter.jpg)"), 1);
}

TEST_F(InboxTest, ALetterWaitsForTheUpdateThatBringsItsWords)
{
	BootToMainMenu();
	const auto letter = std::make_shared<PatchNotesEvent>(*SkuSettings::GetLatestActiveOrEndedEvent<PatchNotesEvent>());
	// A copy of the letter gets a key for which this build has no words, so the list must leave it
	// out instead of showing a bare key.
	letter->metadata.locsKeyOverride = "NextLetter";
	const auto sku = std::make_shared<Sku>(SkuSettings::Current());
	sku->events.assign({letter});
	SkuSettings::SetInstance(sku);
	EXPECT_EQ(std::ranges::count(ListMail(Player()), letter->id, &Mail::id), 0);
}

TEST_F(InboxTest, RepliesThatComeAfterTheScreenWasLeftHarmNothing)
{
	OpenInbox();
	const int packs = Packs();
	wire->Hold(kRedeemPath);
	// Two replies are now open at once: the banner of a letter that is closed again, and the claim
	// of a screen that is left.
	wire->Hold(kBannerPath);
	Press("WelcomeLetter/readBtn");
	PressKey(Key::Escape);
	Press("claimAll");
	WaitUntil([this] { return wire->held > 0; });
	GoTo(MenuNames::AccountManagement);
	WaitForScreen(MenuNames::AccountManagement);

	// The inbox of the next visit tells of the gift.
	PressKey(Key::Escape);
	WaitForScreen(MenuNames::MainMenu);
	// Released only after the return to the main menu, so the rewards of the earlier visit appear
	// there.
	wire->Release();
	TakeRewards();
	EXPECT_EQ(Packs(), packs + 1);
}

TEST_F(InboxTest, ABossIsAnnouncedFromItsLevelOnAndAgainNearItsEnd)
{
	BootToMainMenu();
	const auto boss = SkuSettings::GetActiveEvent<BossBattleEvent>();
	// Lists the letters for a boss that ends this long from now. The boss and the settings are
	// copied, and the copy holds this one event, so nothing else adds a letter.
	const auto lettersAt = [&](TimeSpan beforeTheEnd) {
		const auto moved = std::make_shared<BossBattleEvent>(*boss);
		moved->endDate = ZuvTimeUtil::OnlineTime() + beforeTheEnd;
		const auto sku = std::make_shared<Sku>(SkuSettings::Current());
		sku->events.assign({moved});
		SkuSettings::SetInstance(sku);

		std::vector<std::string> letters;
		for (const Mail& mail : ListMail(Player())) {
			// Reads as a condition: a letter about the ending must be dated 48 hours before the
			// end, and other letters pass.
			EXPECT_TRUE(mail.locs != "BossBattleIsEnding" || mail.start == moved->endDate - 48h);
			// Mail with a code is a gift and is left out here.
			if (!mail.code)
				letters.push_back(mail.id + ' ' + mail.locs);
		}
		return letters;
	};
	EXPECT_THAT(lettersAt(49h), ElementsAre());
	// A player on level 1 gets exactly what is missing: with a requirement of 5, four levels.
	// Before that, the list above was empty.
	Give({{"Levels", {{User::PlayerLevels::level, SkuSettings::Current().settings.bossBattleLevelRequirement - 1}}}});
	// With 49 hours left the boss has only started. At 47 hours the 48-hour mark is passed, and
	// the letter about the ending takes the place of the first.
	EXPECT_THAT(lettersAt(49h), ElementsAre(boss->id + "_started BossBattleHasStarted"));
	EXPECT_THAT(lettersAt(47h), ElementsAre(boss->id + "_ending BossBattleIsEnding"));
}

} // namespace
