/*
 * Shows the player's standing in a ranked season and leads to a match. SetUpRankInfo draws from
 * the cached standing, so the screen is filled at once, and is called again after a refresh or a
 * claim. It compares the standing with the progress last seen to decide where the points bar
 * starts and whether a rank-up is shown. Meanwhile the time left is updated once a second, and the
 * buttons stay locked until the player has been told of ended seasons. Playing first settles what
 * those still owe, then opens the choice of deck.
 */
#include "menus/ranked/ranked.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/rewards.h"
#include "engine/animation/tween.h"
#include "menus/common/ended_seasons.h"
#include "menus/common/navigation.h"
#include "menus/common/retry.h"
#include "menus/framework/menu_manager.h"
#include "menus/framework/rate_utils.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/deck_select.h"
#include "menus/ranked/season_claim.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/reward_group.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using TaskExtensions::RunAsync;

namespace {

constexpr int kDaysUntilCountdown = 7;
constexpr TimeSpan kRankUpTime = 3s;
constexpr Timing kPointsBarTiming = {.seconds = 1, .realTime = true};

LocalizationManager& Locs()
{
	return LocalizationManager::Instance();
}

// A need of 0 or less gives 0 and avoids the division. 150 of 200 gives 0.75, and 250 of 200 stays
// at 1.
float ShareOf(float points, int needed)
{
	return needed > 0 ? std::clamp(points / float(needed), 0.f, 1.f) : 0.f;
}

void SearchForMatch(const std::shared_ptr<const RankedSeasonEvent>& season, const DeckSaveData& deck)
{
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby,
		std::make_shared<RankedSeasonLobbyMenuData>(PlayerWithDeck(deck), season, GameInfo::RankedSeason),
		{.transitional = true, .unloadCurrentScene = true});
}

} // namespace

void Ranked::OnCreate()
{
	Menu::OnCreate();
	Listen(playButton->onClick, &Ranked::RankedPlayClicked);
	Listen(rankedRewardsButton->onClick, [this] {
		Audio::PlayClick();
		rankedRewardsPopup->Show(season);
	});
	Listen(rankedRewardsPopup->onClaimed, &Ranked::SetUpRankInfo);
	Listen(rankUpObject->onClick, [this] { rankUpObject->Object().SetActive(false); });
	// nextTierRewards is read at the hover, not now, so it follows the latest ShowRungs.
	Listen(rankButton->onHoverChanged, [this](bool hovered) { OnHoveredReward(hovered, rankButton->Object(), nextTierRewards); });
	Audio::PlayMusic("MusicMainMenu");
}

Task<> Ranked::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	const auto record = std::dynamic_pointer_cast<const RankedMenuData>(openData);
	if (!record)
		throw std::logic_error("RankedMenuData required when opening Ranked menu!");
	player = Game::PlayerWithWallets();
	if (!player)
		co_return;
	season = record->rankedSeasonEvent;

	seasonHeading->Show(*season);
	if (const RankedSeasonArtData* art = ArtOf(*season))
		ResourceLoader::LoadSpriteFromSpriteReference(art->seasonBackground, seasonBackground.Get());
	SetUpRankInfo();
	if (player->PlayerRankSeasonManager->IsDirty)
		RunAsync(RefreshRankWalletAndUpdateUi());
	RunAsync(ShowPreviousRewardsToClaim(), TaskExceptionHandling::Throw);
	ShowTimeLeft();
}

// The standing.

void Ranked::SetUpRankInfo()
{
	const User::PlayerRankSeasonManager& standing = *player->PlayerRankSeasonManager;
	const int points = standing.GetCachedActiveSeasonPoints(*season);
	const Rank rank = Rank::Of(*season, standing.GetCachedActiveSeasonTier(*season), points);
	// Has to be read before the next line replaces it. As the new progress is saved at once, a
	// later call with the same standing finds no difference and does not repeat the rank-up.
	const Progress lastSeen = player->Data().rankedCache.TryGetLastSeenRankProgress(season->id);
	player->Data().rankedCache.SetLastSeenProgress(season->id, rank.tier, points);
	player->Save();

	emblem->Show(*season, rank);
	towerAnimator->SetInt("Tier", rank.tier);
	winStreakObject->SetActive(standing.IsOnWinStreakForActiveSeason(*season));
	ShowRungs(rank);

	const Orvel::RankedSeasonTierSettings* settings = season->GetTierSettings(rank.tier);
	nextRankTierFillbarObject->SetActive(settings && !rank.IsParagon());
	paragonText->Object().SetActive(rank.IsParagon());
	if (!settings)
		return;
	const auto rules = SkuSettings::Current().RankedSeason.value_or(Orvel::RankedSeasonSettings());
	// A loss is shown as no more than the player has: 5 points against DefeatPoints of 20 cost 5,
	// and 0 points choose the other text. The win is priced at one above the present streak, which
	// it would extend.
	const int costOfLoss = std::min(points, settings->DefeatPoints);
	stakesText->SetText(Locs().Format(costOfLoss > 0 ? "Ranked.Stakes" : "Ranked.SafeStakes",
		rules.PointsForWin(*settings, standing.GetCachedActiveSeasonWinStreak(*season) + 1), costOfLoss));
	// Points of different tiers cannot be compared, so the bar starts at 0 after a change: from
	// tier 2 with 80 points to tier 3 with 20, it runs from 0 to 20.
	if (rank.IsParagon())
		ShowParagonText(rank, points, *settings);
	else
		ShowPointsBar(rank, lastSeen.tier == rank.tier ? lastSeen.points : 0, points, settings->CompletionPoints);

	if (IsRankUp(rank, lastSeen))
		RunAsync(ShowRankUp(rank));
	else
		RateUtils::ShowRateGamePopupAsync();
}

void Ranked::ShowRungs(const Rank& rank)
{
	const std::vector<Rung> rungs = RungsOf(*season, *player->PlayerRankSeasonManager);
	rewardPip->ShowCount(std::ranges::count_if(rungs, &Rung::canClaim));
	hoverObject->SetActive(false);
	rankSubRewardParent->Clear();

	// The steps are placed as shares of the completion's points. The last tier has no completion
	// rung, so it gets no markers.
	const auto completion = std::ranges::find_if(
		rungs, [&](const Rung& rung) { return rung.tier == rank.tier && rung.kind == Rung::Kind::Completion; });
	if (completion == rungs.end())
		return;
	nextTierRewards = completion->rewards;
	for (const Rung& step : rungs) {
		if (step.tier != rank.tier || step.kind != Rung::Kind::Step)
			continue;
		Button& marker = rankSubRewardParent->Add<Button>();
		SceneObject& object = marker.Object();
		// Equal anchors pin the marker to one point of its parent: a step at 50 of 200 sits at
		// 0.25.
		object.rect.anchorMin.x = object.rect.anchorMax.x = ShareOf(float(step.requiredPoints), completion->requiredPoints);
		Ref<Animator>(object.GetComponent<Animator>())->SetBool("Claimed", step.hasClaimed);
		// step is copied, as rungs ends with this method, while object belongs to the very marker
		// that is listened to.
		if (!step.hasClaimed)
			Listen(
				marker.onHoverChanged, [this, &object, step](bool hovered) { OnHoveredReward(hovered, object, step.rewards); });
	}
}

void Ranked::ShowPointsBar(const Rank& rank, int from, int to, int needed)
{
	nextRankTierText->SetText(Locs().FormatInt(NextRankNumber(*season, rank)));
	if (const RankedSeasonArtData* art = ArtOf(*season))
		ResourceLoader::LoadSpriteFromSpriteReference(art->GetIconForTier(rank.tier + 1), nextTierIcon.Get());

	// A later run is called after an earlier one in each frame, and outlasts it.
	Tween::Run(this, kPointsBarTiming, [=, this](float fraction) {
		// The values are captured as copies, since the tween runs on after the return. From 80 to
		// 120 of 200, a fraction of 0.5 gives 100, half a bar and "100 / 200".
		const float points = std::lerp(float(from), float(to), fraction);
		rankPointsBar->ShowAtOnce(ShareOf(points, needed), fmt::format("{} / {}", std::lround(points), needed));
	});
}

void Ranked::ShowParagonText(const Rank& rank, int points, const Orvel::RankedSeasonTierSettings& settings)
{
	const std::optional<int> missing = PointsToNextInnerTier(settings, points);
	const char* key = !missing ? "Ranked.AtTheTop" : settings.HasEndlessInnerTiers ? "Ranked.ToFill" : "Ranked.ToReach";
	paragonText->SetText(Locs().Format(key, points, missing.value_or(0), NextRankNumber(*season, rank)));
}

bool Ranked::IsRankUp(const Rank& rank, Progress lastSeen) const
{
	// A last seen tier below 0 counts as 0, so arriving in tier 0 is no rank-up but arriving in
	// tier 1 is. Falling to a lower tier is none either.
	if (lastSeen.tier != rank.tier)
		return rank.tier > std::max(lastSeen.tier, 0);
	// In a regular tier both sides are empty, and an empty optional is not less than another, so
	// more points alone are no rank-up.
	return Rank::Of(*season, lastSeen.tier, lastSeen.points).innerTier < rank.innerTier;
}

// The rank is taken by value, as the caller's own is gone before the delay ends.
Task<> Ranked::ShowRankUp(Rank rank)
{
	const Ref<SceneObject> curtain = rankUpObject->Object();
	curtain->SetActive(true);
	Ref<Animator>(curtain->GetComponent<Animator>())->SetBool("Rewards", !rank.IsParagon());
	rankUpEmblem->Show(*season, rank);
	Audio::Play("LevelUp");
	AnalyticsManager::RankUp(season->SeasonId(), rank.tier, rank.innerTier.value_or(-1));
	co_await Delay(kRankUpTime);
	// The screen may have gone during the delay, so only the local reference is tested and used
	// from here.
	if (curtain)
		curtain->SetActive(false);
}

void Ranked::OnHoveredReward(bool hovered, const SceneObject& anchor, const Orvel::RewardTable& rewards)
{
	hoverObject->SetActive(hovered);
	if (!hovered)
		return;
	hoverObject->SetWorldPosition(anchor.WorldPosition());
	RewardUtils::ShowRewards(User::RewardGroup::BuildRewards(rewards), hoverParent);
}

Task<> Ranked::RefreshRankWalletAndUpdateUi()
{
	// The first drawing has already saved its progress, so this one shows the step from the cached
	// standing to the fresh one.
	if (co_await RequestUntilGivenUp(this, [this] { return player->PlayerRankSeasonManager->Refresh(); }))
		SetUpRankInfo();
}

// Time, and playing.

Task<> Ranked::ShowPreviousRewardsToClaim()
{
	toldOfSeasons = co_await ShowEndedSeasons(player, this);
	if (Exists())
		ShowTimeLeft();
}

// Goes by what the player has been told, not by whether rewards are left: an ended season counts
// until it is saved as seen or is among toldOfSeasons.
bool Ranked::HasPreviousRewardsToClaim() const
{
	return std::ranges::any_of(SkuSettings::GetEndedEvents<RankedSeasonEvent>(), [this](const auto& ended) {
		return !player->Data().rankedCache.hasSeenEndedEvents.contains(ended->id) &&
			std::ranges::count(toldOfSeasons, ended->id) == 0;
	});
}

void Ranked::OnUpdate()
{
	Menu::OnUpdate();
	if (Exists() && season && Clock::RealTimeSpan() >= nextTimeUpdate)
		ShowTimeLeft();
}

void Ranked::ShowTimeLeft()
{
	nextTimeUpdate = Clock::RealTimeSpan() + 1s;
	// Play stops endGraceTime before endDate: with an end at 12:00 and 30 minutes of grace, 11:40
	// leaves -10 minutes and counts as ended.
	const TimeSpan remaining = DateTime(season->endDate) - season->metadata.endGraceTime - ZuvTimeUtil::OnlineTime();
	const bool isRunning = remaining > TimeSpan{};
	timerText->SetText(isRunning
			? ZuvTimeUtil::GetDisplayTimeRemaining(remaining, kDaysUntilCountdown, ZuvTimeUtil::TimerDisplayType::Ends)
			: Locs().GetText("EventEnded"));
	// The rewards button is set first, as the play button takes over its lock and adds the
	// season's own end.
	rankedRewardsButton->interactable = !HasPreviousRewardsToClaim();
	playButton->interactable = isRunning && rankedRewardsButton->interactable;
}

void Ranked::RankedPlayClicked()
{
	if (SkuSettings::Current().serverSettings.disableMultiplayer)
		return;
	Audio::PlayClick();
	RunAsync(ChooseDeck());
}

// The first match of a season pays out what the last one still owes, and tells nobody. So the player is given it before that.
Task<> Ranked::ChooseDeck()
{
	const BusyFlag::Scope scope = claiming->Begin();
	if (!scope)
		co_return;
	for (const auto& ended : SkuSettings::GetEndedEvents<RankedSeasonEvent>()) {
		if (!player->PlayerRankSeasonManager->HasRewardsToClaim(*ended))
			continue;
		if (co_await ClaimSeasonRewards(ended, this) != ClaimOutcome::Failed) {
			player->Data().rankedCache.hasSeenEndedEvents.insert(ended->id);
			player->SaveAndSync();
		}
		// The player may have left during the claim, and going on would pull them from wherever
		// they are now to the choice of deck.
		if (!Exists())
			co_return;
	}
	// The shared pointer to the season is bound into the callback, so the season is still there
	// when a deck is chosen after this menu has closed.
	GoTo(MenuNames::DeckSelect,
		std::make_shared<DeckSelect::DeckSelectMenuData>(std::bind_front(SearchForMatch, season), GameType::RankedSeason));
}

REGISTER_KINDS(Ranked);
