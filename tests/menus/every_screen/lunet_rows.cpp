/*
 * Brings the Lunet adventure map into the states listed in the table at the end, where a row pairs
 * its own name with that of a screen or panel and a function that drives the game there. The
 * functions boot to the main menu, write progress into the save's lunetSaveData and then open the
 * map through OpenMap, so the screen is built from that progress. Some go on to press buttons. The
 * helpers returning lambdas let one recipe serve several rows.
 */
#include "data/campaigns.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

namespace {

constexpr const char* kScreen = "LunetTheAmazing";

using Names = std::vector<std::string>;

const Names kPrologue = {"Battle1", "Battle2", "Battle3", "PrologueReward"};
const Names kToTheFork = {
	"Battle1", "Battle2", "Battle3", "PrologueReward", "Act1", "Act2", "LunetReward1", "Act3", "Act4", "LunetReward2"};

// On the map, after so many steps. A chest counts as claimed.
void OpenMap(EveryScreen& game, const Names& done)
{
	LunetAdventureSaveData& save = game.Save().lunetSaveData;
	// The name alone decides: "PrologueReward" goes to claimedRewards, "Battle1" to
	// completedSteps. Inserting keeps whatever a caller has put in the sets before.
	for (const std::string& step : done)
		(step.find("Reward") == step.npos ? save.completedSteps : save.claimedRewards).insert(step);
	game.WaitFor(MenuManager::Instance()->OpenMenu(kScreen, nullptr, {.unloadCurrentScene = true}));
	game.Wait(1s);
}

auto Map(Names done)
{
	// Captures by value, since the row runs long after the list passed in is gone.
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		OpenMap(game, done);
	};
}

auto MapAndPress(Names done, const char* button)
{
	return [=](EveryScreen& game) {
		Map(done)(game);
		game.Press(button);
		game.Wait(500ms);
	};
}

void OpenWithoutTicket(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Player().PlayerAdventureManager->SetAdventureCache({});
	OpenMap(game, kPrologue);
	game.Press("lockSymbol");
	game.Wait(500ms);
}

void OpenBranch(EveryScreen& game)
{
	game.BootToMainMenu();
	LunetAdventureSaveData& save = game.Save().lunetSaveData;
	for (const int effect : {430, 431, 432})
		save.AddAdventureActiveEffects(effect);
	save.chosenPath = int(LunetCampaignPath::SleightOfHand);
	// Assigning replaces the whole set, so this has to precede OpenMap, which adds the steps up to
	// the fork. The other way round those steps would be lost.
	save.completedSteps = {"SleightOfHandAct1", "SleightOfHandAct2"};
	save.claimedRewards = {"SleightOfHandReward1"};
	OpenMap(game, kToTheFork);
}

// Some of the cards are known from an earlier run.
void OpenOffer(EveryScreen& game)
{
	game.BootToMainMenu();
	LunetAdventureSaveData& save = game.Save().lunetSaveData;
	for (int effect = 430; effect < 436; ++effect)
		save.AddAdventureActiveEffects(effect);
	// 430 has been added once before this clearing and is added again after it, while 441 is new.
	save.ClearAdventureEffects(true);
	for (const int effect : {430, 441})
		save.AddAdventureActiveEffects(effect);
	save.chosenPath = int(LunetCampaignPath::Magician);
	save.completedSteps = {"MagicianAct1", "MagicianAct2"};
	save.claimedRewards = {"MagicianReward1"};
	OpenMap(game, kToTheFork);
	// This brings up the talking heads, where LunetDialogue stops, so they are skipped to get to
	// the offer.
	game.Press("playBtn");
	game.Press("skipButton");
	game.Wait(1s);
}

void PickEffect(EveryScreen& game)
{
	OpenOffer(game);
	game.Press("offered/second");
	game.Wait(1s);
}

auto Panel(const char* panel)
{
	return [=](EveryScreen& game) {
		Map(kPrologue)(game);
		// Switched on by hand over a map that has got no further than the prologue, which spares
		// playing the adventure to its end.
		game.Find("LunetTheAmazing").FindDescendant(panel)->SetActive(true);
		game.Wait(500ms);
	};
}

} // namespace

SCREEN_ROWS(Lunet, {"LunetStart", kScreen, Map({})}, {"LunetChest", "rewardInfoTab", Map({"Battle1", "Battle2", "Battle3"})},
	{"LunetActs", "infoTab", Map(kPrologue)}, {"LunetFork", "choiceTab", Map(kToTheFork)},
	{"LunetEndings", kScreen, MapAndPress(kToTheFork, "choiceStep")}, {"LunetBranch", "infoTab", OpenBranch},
	{"LunetTicket", "lockTab", OpenWithoutTicket}, {"LunetDialogue", "talkingHeads", MapAndPress({}, "playBtn")},
	{"LunetOffer", "adventureEffect", OpenOffer}, {"LunetOfferTaken", "adventureEffect", PickEffect},
	{"LunetNewRun", "resetConfirmPanel", MapAndPress(kPrologue, "resetBtn")},
	{"LunetComplete", "adventureCompletePanel", Panel("adventureCompletePanel")});
