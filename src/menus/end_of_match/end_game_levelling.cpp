/*
 * Plays experience and levels back as a filling bar, from a given start to what the wallet holds.
 * Init comes first, as it fetches the player and subscribes to the level messages; SetPrevious
 * then fixes the start, BuyLevels spends the experience and StartLevelling runs the bar level by
 * level. previousXP and previousLevel move along during the run, so they are both what is
 * displayed and the loop's progress. Prices arrive later, and until then no rewards are shown. A
 * second, simpler component runs a bar for a single score frame by frame.
 */
#include "menus/end_of_match/end_game_levelling.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/animation/tween.h"
#include "menus/rewards/reward_item.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using TaskExtensions::RunAsync;
using User::PlayerXPManager;

namespace {

// From empty; a bar that starts higher up takes its share of this.
constexpr float kLevelBarSeconds = 0.5f;
constexpr float kFeatBarSeconds = 1;

constexpr TimeSpan kLevelUpPause = 1s;
constexpr float kFeatBarDelaySeconds = 1;

// Without a positive goal the bar stays empty and reads as out of 0, which covers the negative
// cost of a level without a price.
void ShowShare(ProgressBar& bar, float value, int needed)
{
	bar.ShowAtOnce(needed > 0 ? value / float(needed) : 0.f, fmt::format("{} / {}", int(value), std::max(needed, 0)));
}

} // namespace

void EndGameLevelling::Init(HeroId hero)
{
	player = Game::PlayerWithWallets();
	heroId = hero;
	// Registered before anything is bought, so that what BuyLevels earns is caught. The player's
	// message names no hero, so None is filled in to pass the test in SetRewards.
	Messaging<PlayerXPManager::PlayerLevelChanged>::Register(
		{this, [this](bool, const RewardList& granted, const RewardList& shared) { SetRewards(granted, shared, HeroId::None); }});
	Messaging<PlayerXPManager::HeroLevelChanged>::Register({this, &EndGameLevelling::SetRewards});

	ShowOwner();
	SetPrevious(GetXp(), GetLevel());
	RunAsync(LoadPrices(), TaskExceptionHandling::LogWarning);
}

void EndGameLevelling::ShowOwner()
{
	const AllData& all = AllData::Get();
	if (heroId == HeroId::None) {
		nameTxt->SetText(player->DisplayName().value_or(""));
		if (const auto* avatar = all.allCosmeticData.GetAvatarFromId(player->Data().selectedAvatarId))
			ResourceLoader::LoadSpriteFromSpriteReference(avatar->largeIcon, icon.Get());
	} else if (const HeroData* hero = all.allHeroesData.GetHero(heroId)) {
		nameTxt->SetText(LocalizationManager::Instance().GetText(hero->heroArtData->heroName));
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroPortrait, icon.Get());
	}
}

void EndGameLevelling::SetRewards(const RewardList& granted, const RewardList& shared, HeroId hero)
{
	if (hero != heroId)
		return;
	rewards = granted;
	sharedRewards = shared;
}

// The wallet and the prices.

int EndGameLevelling::GetXp() const
{
	return heroId == HeroId::None ? player->PlayerXPManager->GetPlayerXp() : player->PlayerXPManager->GetHeroXp(heroId);
}

int EndGameLevelling::GetLevel() const
{
	return heroId == HeroId::None ? player->PlayerXPManager->GetPlayerLevel() : player->PlayerXPManager->GetHeroLevel(heroId);
}

int EndGameLevelling::GetLevelCap() const
{
	return heroId == HeroId::None ? PlayerXPManager::PlayerLevelCap : PlayerXPManager::HeroLevelCap;
}

int EndGameLevelling::GetXPCost(int level) const
{
	if (!prices)
		return VessaBankData::kNoCost;
	return heroId == HeroId::None ? prices->GetPlayerLevelXpCost(level) : prices->GetHeroLevelXpCost(heroId, level);
}

// Adds the price of each level bought since the start to the change in what is left. From level 3
// with 40 to level 5 with 10, at prices of 100 and 120, that is 220 + 10 - 40 = 190.
int EndGameLevelling::XpGained(int currentXp, int currentLevel) const
{
	int spent = 0;
	for (int level = previousLevel + 1; level <= currentLevel; ++level)
		spent += std::max(GetXPCost(level), 0);
	return std::max(spent + currentXp - previousXP, 0);
}

// Init starts this and BuyLevels awaits it again, so a first load that failed gets a second try.
Task<> EndGameLevelling::LoadPrices()
{
	if (prices)
		co_return;
	prices = co_await BankData::GetVessaBankData();
	if (Exists())
		ShowAtRest();
}

Task<> EndGameLevelling::BuyLevels()
{
	co_await LoadPrices();
	const int cost = GetXPCost(GetLevel() + 1);
	if (!Exists() || cost < 0 || GetXp() < cost)
		co_return;
	constexpr auto kAllThatAreDue = PlayerXPManager::Recursive::Yes;
	PlayerXPManager& levels = *player->PlayerXPManager;
	co_await (heroId == HeroId::None ? levels.LevelUpPlayer(kAllThatAreDue) : levels.LevelUpHero(heroId, kAllThatAreDue));
}

// The bar.

void EndGameLevelling::SetPrevious(int xp, int level)
{
	previousXP = xp;
	previousLevel = level;
	ShowAtRest();
}

Task<> EndGameLevelling::StartLevelling(TimeSpan delay)
{
	// The targets are fixed before the pause; the wallet is read afresh only at the end of the
	// run.
	const int currentXp = GetXp();
	const int currentLevel = GetLevel();
	co_await UnlessSkipped(Delay(delay));
	if (!Exists())
		co_return;
	xpGainTxt->SetText(LocalizationManager::Instance().Format("XPGained", XpGained(currentXp, currentLevel)));
	levelUpAnimator->SetBool("XpGain", true);

	// SetPrevious raises ShownLevel by one each round, which ends the loop. From level 2 to 4 the
	// bar fills twice, then runs from 0 to what is left.
	while (ShownLevel() < currentLevel) {
		co_await FillTo(GetXPCost(ShownLevel() + 1));
		if (!Exists())
			co_return;
		hasGainedLevel = true;
		SetPrevious(0, ShownLevel() + 1);
		levelUpAnimator->SetTrigger("LevelUp");
		if (!skipped.GetTask().IsDone())
			Audio::Play("LevelUp");
		co_await UnlessSkipped(Delay(kLevelUpPause));
		if (!Exists())
			co_return;
	}
	co_await FillTo(currentXp);
	if (!Exists())
		co_return;
	SetPrevious(GetXp(), GetLevel());
	levelUpAnimator->SetBool("XpGain", false);
	levelUpAnimator->SetTrigger("FillBarDone");
}

Task<> EndGameLevelling::FillTo(int xp)
{
	// An unknown price is negative and returns here too. Otherwise the time is the share still to
	// fill: from 30 to 120 it is 0.5 * 90 / 120 = 0.375 s.
	if (xp <= previousXP || previousLevel >= GetLevelCap() || skipped.GetTask().IsDone())
		return {};
	Audio::Play("XpGained");
	const auto from = float(previousXP);
	const Timing timing = {.seconds = kLevelBarSeconds * (float(xp) - from) / float(xp), .ease = Ease::Linear, .realTime = true};
	return UnlessSkipped(Tween::Run(this, timing, [=, this](float fraction) {
		// The tween can outlive a skip, and its late frames must not draw over what has been shown
		// since.
		if (!skipped.GetTask().IsDone())
			ShowXp(std::lerp(from, float(xp), fraction));
	}));
}

void EndGameLevelling::Skip()
{
	skipped.SetResult();
}

Task<> EndGameLevelling::UnlessSkipped(Task<> animation) const
{
	return WhenAny({std::move(animation), skipped.GetTask()});
}

void EndGameLevelling::ShowAtRest()
{
	levelUpAnimator->SetBool("Max", previousLevel >= GetLevelCap());
	levelTxt->SetText(std::to_string(ShownLevel()));
	ShowXp(float(previousXP));
	RunAsync(ShowLevelRewards());
}

void EndGameLevelling::ShowXp(float xp)
{
	if (previousLevel >= GetLevelCap())
		xpFillBar->ShowAtOnce(1, LocalizationManager::Instance().GetText("EndGame.HighestLevel"));
	else
		ShowShare(*xpFillBar, xp, GetXPCost(ShownLevel() + 1));
}

Task<> EndGameLevelling::ShowLevelRewards()
{
	if (!prices)
		co_return;
	// Noted because the bar can move on while the rewards load; a late answer for an older level
	// is then dropped and does not replace newer rows.
	const int level = previousLevel;
	const auto group = User::RewardGroup::BuildRewards(co_await User::RewardGroup::GetDictionaryFromReward(
		heroId == HeroId::None ? prices->GetLevelReward(level) : prices->GetHeroLevelReward(heroId, level)));
	co_await group->ParseAndValidate();
	if (!Exists() || level != previousLevel)
		co_return;
	rewardContainer->Clear();
	RewardUtils::BuildRewardItems(group.get(), *rewardContainer);
	for (const RewardEntry& voice : VoicePacksOf(*group))
		rewardContainer->Add<RewardItem>().Init(voice, {});
	rewardTitle->SetText(
		LocalizationManager::Instance().Format(hasGainedLevel ? "EndGame.LevelBrought" : "EndGame.LevelRewards", level));
	const bool hasRewards = !rewardContainer->Rows().empty();
	rewardTitle->Object().SetActive(hasRewards);
	levelUpAnimator->SetBool("Received", hasRewards && !hasGainedLevel);
}

void AnimatingFillBar::Init(int64_t previous, int64_t desired, int32_t max)
{
	maxValue = std::max(max, 0);
	previousValue = float(std::clamp<int64_t>(previous, 0, maxValue));
	desiredValue = float(std::clamp<int64_t>(desired, 0, maxValue));
	Show(previousValue);
}

void AnimatingFillBar::Finish()
{
	// Equal values tell OnUpdate that nothing is left to run.
	previousValue = desiredValue;
	Show(desiredValue);
}

void AnimatingFillBar::OnUpdate()
{
	elapsed += Clock::UnscaledDeltaTime();
	if (previousValue == desiredValue || elapsed < kFeatBarDelaySeconds)
		return;
	// The pace is the final score per second, so once the delay is over, 0 to 10 takes one second
	// and 5 to 10 half of one.
	const float value = previousValue + desiredValue * (elapsed - kFeatBarDelaySeconds) / kFeatBarSeconds;
	if (value < desiredValue)
		Show(value);
	else
		Finish();
}

void AnimatingFillBar::Show(float value)
{
	ShowShare(*fillbar, value, maxValue);
}

REGISTER_KINDS(EndGameLevelling, AnimatingFillBar);
