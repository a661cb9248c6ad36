/*
 * Checks what becomes of a reward when its player is no longer signed in. In the first test the
 * reply is held back until another player has reached the main menu, and must then change nothing.
 * In the second the claim is refused because the session has ended, which has to lead to the title
 * screen. Both run once for each Claim listed at the end.
 */
#include "menus/framework/menu_names.h"
#include "menus/framework/menu_popups.h"
#include "support/game/game_test.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

namespace {

struct Claim {
	const char* name;
	const char* path;
	std::vector<const char*> buttons;
};

// PrintToStringParamName makes the test's name from this output, so a name may hold only letters,
// digits and underscores and must not occur twice.
void PrintTo(const Claim& claim, std::ostream* out)
{
	*out << claim.name;
}

class ALateReward : public GameTest, public testing::WithParamInterface<Claim> {};

TEST_P(ALateReward, DoesNotReachTheNextPlayer)
{
	BootToMainMenu();
	wire->Hold(GetParam().path);
	for (const char* button : GetParam().buttons)
		Press(button);
	// The request must be out before the logout, or there would be no late reply to test.
	WaitUntil([&] { return wire->held == 1; });
	Game::Instance()->LogoutAndRestartGameAsync();
	WaitUntil([] { return !Game::Instance(); });
	WaitForScreen(MenuNames::Title);
	SignIn(SignUp("Next"));
	PlayToMainMenu();

	// Covers what the three claims could add to: coins, card packs, the daily index and the
	// claimed gifts.
	const auto holdings = [] {
		const auto& currencies = *Player().PlayerCurrencyManager;
		return std::tuple(currencies.GetCurrency("DuziviRudid"), currencies.GetTotalCardPacks(),
			Save().dailyRewardSaveData.dailyRewardIndex, Save().claimedInboxItems.size());
	};
	const auto before = holdings();
	wire->Release();
	Wait(2s);
	EXPECT_EQ(holdings(), before);
	EXPECT_FALSE(IsShown("rewardPanel") || IsShown("cardPackPanel") || MenuPopups::IsPopupActive());
}

// As after a change of the password on another device.
TEST_P(ALateReward, OfAnEndedSessionLeadsToTheSignIn)
{
	const LogCapture log;
	BootToMainMenu();
	wire->Refuse(GetParam().path, "ERR_SESSION_INVALID");
	for (const char* button : GetParam().buttons)
		Press(button);
	WaitForText("You have been signed out");
	Press("rightButton");
	WaitForScreen(MenuNames::Title);
}

INSTANTIATE_TEST_SUITE_P(AfterLoggingOut, ALateReward,
	testing::Values(Claim{"Daily", "dailyRewards/claim", {"dailyRewardBtn", "day1"}},
		Claim{"Pack", "cardPack/open", {"cardPackButton", "openPackButton"}},
		Claim{"Gift", "support/giftcode/redeem", {"inboxbtn", "WELCOME/claimBtn"}}),
	testing::PrintToStringParamName());

} // namespace
