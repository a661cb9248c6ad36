/*
 * Leads the player through a run, from the choice of a deck over each match to the reward. OnOpen
 * reads the save and either ends a run that has no lives left or goes on through InitAdventure to
 * the deck choice or to ShowRun. Drops and talks of a step not yet seen wait in actionQueue, and
 * each that ends leads back to CheckQueue, until FinishArrival saves the arrival and frees the
 * play button. Win and Lose take what they need from the run before ResetRun. The reward
 * coroutines can outlast the screen, which is why they ask Exists after waiting.
 */
#include "menus/campaigns/battleground/lancers_battleground.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_records.h"
#include "menus/rewards/reward_item.h"
#include "settings/setups/battleground_roll.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

#include <ctime>

REGISTER_KINDS(LancersBattleground);

using namespace BattlegroundRun;
using TaskExtensions::RunAsync;

namespace {

// Takes the hour and second in the device's own time zone and lets SeedOfRun mix them with a draw
// from the whole range of int.
int NewSeed()
{
	const time_t now = std::chrono::duration_cast<std::chrono::seconds>(Clock::UtcNow().UnixTime()).count();
	tm local = {};
	localtime_r(&now, &local);
	return SeedOfRun(local.tm_hour, local.tm_sec, GlobalRandom().Range(INT32_MIN, INT32_MAX));
}

std::string ProductOf(const PlayableDeckData& deck)
{
	return WalletKeys::kBattlegroundRewardPrefix + deck.rewardBankId;
}

void Switch(SceneObject& panel)
{
	Audio::PlayClick();
	panel.SetActive(!panel.IsActive());
}

} // namespace

void LancersBattleground::OnCreate()
{
	Menu::OnCreate();
	Listen(playBtn->onClick, &LancersBattleground::PlaySinglePlayerLevel);
	Listen(showConfirmReset->onClick, [this] { Switch(*resetPanel); });
	Listen(cancelReset->onClick, [this] { Switch(*resetPanel); });
	Listen(confirmReset->onClick, [this] {
		Switch(*resetPanel);
		Lose();
	});
	for (RunEndPopup* popup : {winPopup.Get(), losePopup.Get()}) {
		// Win and Lose have already reset the run when their popup shows, so this button only has
		// to leave the screen.
		Listen(popup->resetRunBtn->onClick, [this] {
			Audio::PlayClick();
			CloseAsync();
		});
	}
	Listen(claimRewardsBtn->onClick, [this] { RunAsync(ClaimReward(*wonDeck, AtEndOfRun::Yes)); });
	Listen(heroPicker->onClaim, [this](const PlayableDeckData& deck) { RunAsync(ClaimReward(deck, AtEndOfRun::No)); });
	Listen(heroPicker->storeBtn->onClick, [] {
		Audio::PlayClick();
		GoTo(MenuNames::Store);
	});
	Listen(heroPicker->onPickDeck, &LancersBattleground::ShowRun);
	Listen(choiceRoller->OnComplete, &LancersBattleground::CheckQueue);
	Listen(talkingHeads->dialogueCompleted, [this] {
		// The callback is taken out before it is called, because it may start another talk and so
		// set afterDialogue again. Clearing it afterwards would wipe out the new one.
		if (const auto next = std::exchange(afterDialogue, nullptr))
			next();
	});
	Audio::PlayMusic("MusicMainMenu");
}

Task<> LancersBattleground::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	player = Game::PlayerWithWallets();
	if (!player)
		co_return;
	// The exchange runs only when a potion was spent, and it returns the old mark, so the save is
	// written just the first time.
	if (HasSpentPotion(Run()) && !std::exchange(Run().potionUsed, true))
		player->Save();
	// Lives are checked here because a lost match becomes known to this screen when it opens
	// again.
	if (Run().lives < 1)
		Lose();
	else
		InitAdventure();
}

// A sync may replace the save, so this is asked anew each time.
RunSave& LancersBattleground::Run() const
{
	return player->Data().lancersBattlegroundSaveData;
}

// The run.

void LancersBattleground::InitAdventure()
{
	RunSave& run = Run();

	// What the first run brings counts from here.
	if (run.deckProgress.empty())
		GetProgressedDecks();
	// Only a run without steps gets a new seed. One whose steps merely differ in number is rolled
	// again below from the seed it has.
	if (run.currentSteps.empty())
		run.adventureSeed = NewSeed();
	// It may also come from a game with more places, or fewer.
	if (run.currentSteps.size() != steps.size())
		run.currentSteps = RollSteps(*campaign, run.adventureSeed);

	// With a deck chosen the run goes on at once. Otherwise the picker opens, and its onPickDeck
	// leads to ShowRun later.
	if (run.chosenDeck)
		return ShowRun();
	heroPicker->Open(*campaign);
	Talk(*dialogue.front(), {});
}

void LancersBattleground::ShowRun()
{
	heroPicker->Object().SetActive(false);
	runView->SetActive(true);
	inventory->InitInventory();
	const bool isClaimed = Run().claimedWonDecks.contains(Run().deckId);
	rewardChest->SetActive(!isClaimed);
	rewardClaimed->SetActive(isClaimed);
	InitSteps();
	// An index equal to the number of steps means that the last match was won. Win waits for the
	// closing talk to end.
	if (Run().currentStepIndex >= static_cast<int>(steps.size()))
		Talk(*dialogue.back(), [this] { Win(); });
}

void LancersBattleground::InitSteps()
{
	using enum LancersCampaignStep::StepState;
	const int current = Run().currentStepIndex;
	// With five steps and current at 2, steps 0 and 1 are completed, 2 is playable, 3 and 4 are
	// locked. With current at 5 all are completed.
	for (int step = 0; step < static_cast<int>(steps.size()); ++step)
		steps[step]->Init(StepAt(*campaign, Run(), step), step < current ? Completed : step == current ? Playable : Locked);

	const bool isComplete = current >= static_cast<int>(steps.size());
	stepInfo->Object().SetActive(!isComplete);
	playBtn->interactable = false;
	// Past the last step there is no steps[current] to show or scroll to, and the play button
	// stays off.
	if (isComplete)
		return hearts->Show(Run().lives, Run().prevLives);
	stepInfo->Show(current + 1, OpponentAt(current));
	scrollRect->ScrollTo(steps[current]->Object());
	// A step already seen queues nothing, so CheckQueue goes straight to FinishArrival, which
	// turns the play button on.
	if (!Run().stageSeen)
		QueueArrival(current);
	CheckQueue();
}

// The match's host draws the same opponent from the same seed.
RandomStepData LancersBattleground::OpponentAt(int step) const
{
	return GetMinionDeckData(&StepAt(*campaign, Run(), step), SeedOfStep(Run(), step));
}

void LancersBattleground::PlaySinglePlayerLevel()
{
	Audio::PlayClick();
	const RunSave& run = Run();
	const int step = run.currentStepIndex;

	// A save from another device may have come meanwhile.
	if (!run.chosenDeck || step >= static_cast<int>(run.currentSteps.size()))
		return CloseAsync();
	// The roll is not stored but drawn again from the step's seed, so the match gets the opponent
	// that stepInfo showed.
	const RandomStepData roll = OpponentAt(step);

	SimBridge::PlayerInfo setup = PlayerWithDeck(*run.chosenDeck);
	setup.mapId = roll.mapId;
	// The run's own items come first, followed by the effects that the roll gives the player.
	for (const int item : run.itemIds)
		setup.matchEffectIds.push_back({item});
	setup.matchEffectIds.insert(setup.matchEffectIds.end(), roll.playerEffects.begin(), roll.playerEffects.end());
	setup.opponentMatchEffectIds = roll.opponentEffects;
	setup.heroVariableOverrides = roll.playerVariableOverrides;

	// A match takes no more, and its host would report them as forged.
	for (const int potion : run.potionIds | std::views::take(LancersInventory::MaxPotions))
		setup.consumableIds.push_back({potion});

	// This may be null when the content has dropped the deck. The match can still start, as its
	// cards come from chosenDeck in the save, and the run index is then left empty.
	const PlayableDeckData* deck = campaign->GetPlayableDeckWithId(run.deckId);
	GameInfo game = {GameType::Adventure, campaign->campaignId, StepAt(*campaign, run, step).campaignStepId};
	game.AdventureSeed = SeedOfStep(run, step);
	game.LancersBattlefieldRunIndex = deck ? deck->rewardBankId : "";
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby,
		std::make_shared<AdventureLobbyMenuData>(std::move(setup), std::move(game)),
		{.transitional = true, .unloadCurrentScene = true});
}

// Arriving at a step.

void LancersBattleground::QueueArrival(int step)
{
	// Queued in the order of the content. The actions run later and keep plain pointers into the
	// campaign, so its data must stay in place until then. A drop returns to the queue through
	// OnComplete, a talk through its callback. Once the campaign was completed, talks are left out
	// but drops still come.
	for (const auto& option : campaign->postSteps.at(step)->stepEndSequence) {
		if (const auto* drop = dynamic_cast<const ChoiceRoller::SupplyDrop*>(option.get())) {
			actionQueue.push_back([this, drop, step] { choiceRoller->StartChoiceRoller(SeedOfStep(Run(), step), *drop); });
			continue;
		}
		const auto* talk = dynamic_cast<const LancersCampaignStepInfoData::DialogueStep*>(option.get());
		if (talk && talk->dialogueData && !Run().campaignCompleted)
			actionQueue.push_back([this, talk] { Talk(*talk->dialogueData, [this] { CheckQueue(); }); });
	}
}

void LancersBattleground::CheckQueue()
{
	if (actionQueue.empty())
		return FinishArrival();
	// The action leaves the queue before it runs, since it may lead back here or into
	// AbandonArrival, which clears the queue.
	const auto action = std::move(actionQueue.front());
	actionQueue.pop_front();
	action();
}

// The life that the step before brings is given together with the mark that this one was seen, and so only once.
void LancersBattleground::FinishArrival()
{
	RunSave& run = Run();
	// On arriving at step 3 the reward of step 2 is given. Step 0 has none before it and brings no
	// life.
	if (!run.stageSeen && run.currentStepIndex > 0)
		run.GainLives(steps[run.currentStepIndex - 1]->lifeReward);
	// The hearts need both the old and the new number, so prevLives is brought level only after
	// this call.
	hearts->Show(run.lives, run.prevLives);
	run.prevLives = run.lives;
	run.stageSeen = true;
	player->Save();
	playBtn->interactable = true;
}

void LancersBattleground::AbandonArrival()
{
	// The queue and the callback are emptied first, so that if ending the talk raises
	// dialogueCompleted, its handler finds nothing to go on with.
	actionQueue.clear();
	afterDialogue = nullptr;
	talkingHeads->EndDialogue();
	choiceRoller->Cancel();
}

void LancersBattleground::Talk(const DialogueData& talk, std::function<void()> next)
{
	// Set before the talk starts, so it is in place whenever the talk ends. An empty function is
	// allowed and means that nothing follows.
	afterDialogue = std::move(next);
	talkingHeads->StartDialogue(talk.uniqueId);
}

// The end of a run.

void LancersBattleground::Win()
{
	// Kept in a member because the popup and the claim need the deck after the run was reset. It
	// is null when the content no longer has that deck.
	wonDeck = campaign->GetPlayableDeckWithId(Run().deckId);
	if (!Run().potionUsed)
		RunAsync(player->CheckAndAwardNoAdditivesNecessaryTask());
	Audio::Play("AdventureVictory");

	// No step is current any more, which is reported as the first.
	AnalyticsManager::AdventureComplete("won", 1);
	Run().campaignCompleted = true;
	RunAsync(SetupWinRewards());
	ResetRun();
}

void LancersBattleground::Lose()
{
	AbandonArrival();
	Audio::Play("AdventureDefeat");
	// A run given up by the player still has lives, and this tells the two endings apart. Lives
	// and step must be read before ResetRun.
	AnalyticsManager::AdventureComplete(Run().lives > 0 ? "reset" : "lose", Run().currentStepIndex);
	ShowHowFar();
	losePopup->Show(GetProgressedDecks());
	ResetRun();
}

void LancersBattleground::ShowHowFar()
{
	const int won = Run().currentStepIndex;
	matchesWon->SetText(LocalizationManager::Instance().Format("Battleground.MatchesWon", won, static_cast<int>(steps.size())));
	// With three of five matches won, the lanterns at places 0 to 2 are lit and the other two stay
	// dark.
	for (int place = 0; place < std::ssize(steps); ++place)
		wonLanterns->Add().FindDescendant("lit")->SetActive(place < won);
}

void LancersBattleground::ResetRun()
{
	// The screen still shows the ended run, so no match may be started from it.
	playBtn->interactable = false;
	Run().ResetRun();
}

// The decks whose statistic has moved since this was last asked, and that were locked then.
std::vector<const PlayableDeckData*> LancersBattleground::GetProgressedDecks()
{
	std::vector<const PlayableDeckData*> progressed;
	for (const PlayableDeckData* deck : campaign->playableDecks) {
		const int progress = deck->GetProgress();
		const int* before = Run().deckProgress.Find(deck->uniqueId);
		// For a deck that needs 10, a move from 8 to 9 or to 12 is listed, but one from 10 to 11
		// is not, as it was unlocked before. A deck without a stored value is not listed either.
		// The new value is stored in each case, so asking again without further progress gives an
		// empty list.
		if (before && *before != progress && *before < deck->statRequiredAmount)
			progressed.push_back(deck);
		Run().deckProgress[deck->uniqueId] = progress;
	}
	return progressed;
}

// A deck that the content no longer has brings no reward.
Task<> LancersBattleground::SetupWinRewards()
{
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	const auto progressed = GetProgressedDecks();
	if (!co_await player->PlayerCurrencyManager->TryRefreshAllCurrencies())
		KeepClaim();
	if (!Exists())
		co_return;
	// Read after the refresh and after KeepClaim, since both the wallet and wonDecks decide
	// whether the reward can be claimed.
	const DeckStanding standing = wonDeck ? DeckStanding::Of(*wonDeck, *player) : DeckStanding();
	rewardsGroup->SetActive(standing.hasWon || standing.canClaim);
	claimRewardsBtn->Object().SetActive(standing.canClaim);
	winRewardClaimed->SetActive(!standing.canClaim);
	// The popup does not wait for the prize list, and a failure to load it is only logged.
	if (wonDeck)
		RunAsync(ShowPrize(*wonDeck), TaskExceptionHandling::LogWarning);
	winPopup->Show(progressed);
}

// While the bank does not tell whether it has given the reward, the deck offers it.
void LancersBattleground::KeepClaim()
{
	// A deck already claimed must not be offered again.
	if (!wonDeck || Run().claimedWonDecks.contains(wonDeck->uniqueId))
		return;
	Run().wonDecks.insert(wonDeck->uniqueId);
	player->Save();
}

Task<> LancersBattleground::ShowPrize(const PlayableDeckData& deck)
{
	const auto prize = co_await User::RewardGroup::GetDictionaryFromProduct(ProductOf(deck));
	if (Exists())
		RewardUtils::ShowRewards(User::RewardGroup::BuildRewards(prize), rewardList);
}

Task<> LancersBattleground::ClaimReward(const PlayableDeckData& deck, AtEndOfRun atEnd)
{
	Audio::PlayClick();
	BusyFlag::Scope scope = loadingThrobber->Begin();
	// Without a granted scope the call ends, so a second click does not start a second claim.
	if (!scope)
		co_return;
	// This copy keeps the player alive through the request, even if the screen and its own pointer
	// are gone by then.
	const auto claimant = player;
	const VessaPurchaseResult result = co_await claimant->TryClaimProduct(ProductOf(deck));

	// This also holds when the player has left the screen meanwhile.
	RunSave& run = claimant->Data().lancersBattlegroundSaveData;
	// A failed claim is remembered in wonDecks, from which DeckStanding makes the deck claimable
	// again. Both outcomes are saved before the screen is asked about.
	if (result.success)
		run.ClaimDeck(deck.uniqueId);
	else
		run.wonDecks.insert(deck.uniqueId);
	claimant->SaveAndSync();
	if (!Exists())
		co_return;
	// Ends the busy state early, as the rewards panel or the failure popup now waits for the
	// player.
	scope.reset();
	if (heroPicker->IsRunning())
		heroPicker->UpdateMarkers();

	if (result.success) {
		winPopup->Object().SetActive(false);
		co_await MenuPopups::ShowRewardsPanel(result.rewards, result.sharedRewards);
		if (Exists() && atEnd == AtEndOfRun::Yes)
			co_await CloseAfterPopups();
		co_return;
	}
	// At the end of a run the screen closes only when the player has dismissed the failure. From
	// the picker it stays open.
	purchaseFailed->closed = [this, atEnd] {
		if (atEnd == AtEndOfRun::Yes)
			CloseAsync();
	};
	purchaseFailed->ShowFailure(result.purchaseFailedReason);
}

// A screen stays while a popup is over it.
Task<> LancersBattleground::CloseAfterPopups()
{
	// The wait also ends when the screen is gone, so Exists has to be asked once more before
	// closing.
	co_await TaskExtensions::WaitUntil([this] { return !Exists() || !MenuPopups::IsPopupActive(); });
	if (Exists())
		CloseAsync();
}
