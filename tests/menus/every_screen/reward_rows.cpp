/*
 * Shows the reward panel, card packs, the daily calendar, purchase popups and hero abilities over
 * the main menu. Most contents are handed straight to the popups instead of being earned, which
 * keeps the cards and amounts the same from run to run. Panels without a popup call of their own
 * are instantiated from templates under the main menu. The functions leave their panel open, and
 * some hover over an item at the end to bring up its details.
 */
#include "data/all_data.h"
#include "data/card_id.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_popups.h"
#include "menus/rewards/hero_displays.h"
#include "menus/rewards/purchase_popups.h"
#include "settings/game_time.h"
#include "support/game/mode_setup.h"
#include "user/save/player_save_data.h"
#include "user/wallets/reward_group.h"

namespace {

// Rewards and spares are two separate wallets. The SpareCard row passes 25 tokens as the reward
// and the card they stand for as the spare.
auto Reveal(Vessa::Wallets rewards, Vessa::Wallets spares = {})
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		MenuPopups::ShowRewardsPanel(rewards, spares);
	};
}

void RevealAdventure(EveryScreen& game)
{
	game.BootToMainMenu();
	AddTestCampaigns();
	// Built from an empty wallet and then filled by hand, so the adventure is the one thing in it.
	// The campaigns are added first so that the adventure can be found.
	const auto group = User::RewardGroup::BuildRewards(Vessa::Wallets());
	group->adventures = {CampaignId::LunetTheAmazing};
	MenuPopups::ShowRewardsPanel(group, User::RewardGroup::EmptyRewards());
}

void OpenSummary(EveryScreen& game)
{
	// Reveal just returns a function, so it is called on the spot with the game. One reward or
	// more of each kind gives the summary a mixed set to lay out.
	Reveal({
		{"Currencies", {{"DuziviRudid", 12'500}, {"AdvancedPlimpToken", 150}, {"ShadeveilCardPack", 2}}},
		{"Cards", {{"Lookout", 3}, {"LighthouseWarden", 1}}},
		{"Cosmetics", {{"CardBackDefault", 1}, {"EmoteThanks", 1}, {"AvatarBaseScout", 1}}},
		{"Misc", {{"DeckSlot", 1}, {"PreBuilt_PyralisStarter", 1}, {"RemoveAds", 1}}},
		{"Heroes", {{"Solenne", 1}}},
	})(game);
	game.Press("skipAll");
	game.Wait(1s);
	game.Hover("rewardContainer/rewardItem");
}

void OpenPack(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Press("cardPackButton");
	game.Press("openPackButton");
	game.Wait(3s);
	// Nothing has been turned over yet, so this hovers over a card that is still face down.
	game.Hover("slot4");
}

void TurnPackOver(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Give({{"Currencies", {{"IronveilCardPack", 3}}}});
	// Four cards as rewards and one as a spare make up five. The contents are fixed here, whereas
	// OpenPack goes through the buttons and takes what it gets.
	MenuPopups::ShowCardPackPanel("IronveilCardPack",
		Vessa::Wallets{{"Cards", {{"Lookout", 1}, {"AnchorHauler", 1}, {"PepperCloud", 1}, {"CumulusRex", 1}}}},
		Vessa::Wallets{{"Cards", {{"Deckhand", 1}}}}, [] {});
	game.Press("openAllBtn");
	game.Wait(1s);
}

void OpenCardOfPack(EveryScreen& game)
{
	TurnPackOver(game);
	game.Press("slot4");
}

auto Calendar(int lastClaimedDay, TimeSpan wait)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// The wait is added to the present, so its sign picks the state: -1h puts the next reward
		// an hour in the past and makes it ready, 5h leaves it still to come. It is saved before
		// the popup opens.
		game.Save().dailyRewardSaveData = {ZuvTimeUtil::OnlineTime() + wait, lastClaimedDay};
		game.Press("dailyRewardBtn");
		game.Wait(1s);
		game.Hover("day5/rewardItem");
	};
}

template <class Panel>
Panel& AddToMenu(EveryScreen& game, std::string_view templateName)
{
	// The main menu becomes the parent, so it must be open. The template has to carry a Panel, as
	// the result is dereferenced unchecked.
	return *Templates::Instantiate(templateName, &game.Find("MainMenu")).GetComponent<Panel>();
}

void OpenPurchase(EveryScreen& game)
{
	game.BootToMainMenu();
	const AllCurrencyData& currencies = AllData::Get().allCurrencyData;
	AddToMenu<PurchaseItemPopup>(game, "rewards/purchase_item")
		.SetupPurchase("CumulusRex.Name", "CraftCard_CumulusRex",
			{{currencies.GetCurrencyFromName("LargePlimpToken"), 660}, {currencies.GetUniversalToken(), 40}},
			{[](const ZuvPlayer& player) { return player.GetCardCount(CardId::CumulusRex); }, 0});
}

void OpenPurchaseResult(EveryScreen& game)
{
	game.BootToMainMenu();
	// The failure is shown directly, with no purchase attempted.
	AddToMenu<PurchaseResult>(game, "rewards/purchase_result").ShowFailure(VessaPurchaseFailedReason::PurchaseTooSoon);
}

void OpenAbilities(EveryScreen& game)
{
	game.BootToMainMenu();
	AddToMenu<HeroAbilityInfoDisplay>(game, "rewards/hero_abilities").ShowHeroAbilities(HeroId::Solenne);
}

} // namespace

SCREEN_ROWS(Rewards, //
	{"NewHero", "rewardPanel", Reveal({{"Heroes", {{"Pyralis", 1}}}})}, {"NewAdventure", "rewardPanel", RevealAdventure}, //
	{"NewCardBack", "rewardPanel", Reveal({{"Cosmetics", {{"CardBackDefault", 1}}}})},
	{"NewHeroCard", "rewardPanel", Reveal({{"Cosmetics", {{"AltHarrowHeroCard01", 1}}}})},
	{"NewCard", "rewardPanel", Reveal({{"Cards", {{"GateWarden", 1}}}})},
	{"SpareCard", "rewardPanel", Reveal({{"Currencies", {{"UniversalToken", 25}}}}, {{"Cards", {{"Deckhand", 1}}}})},
	{"Summary", "rewardPanel", OpenSummary}, //
	{"PackFaceDown", "cardPackPanel", OpenPack}, //
	{"PackFaceUp", "cardPackPanel", TurnPackOver}, //
	{"CardInfo", "cardInfo", OpenCardOfPack}, //
	{"DailyRewardReady", "dailyRewardPopup", Calendar(1, -1h)}, //
	{"DailyRewardClaimed", "dailyRewardPopup", Calendar(2, 5h)}, //
	{"Purchase", "purchaseItemPopup", OpenPurchase}, //
	{"PurchaseResult", "purchaseFailed", OpenPurchaseResult}, //
	{"HeroAbilities", "heroAbilityDisplay", OpenAbilities});
