/*
 * Fills the tab in one pass from the player's managers, and again whenever the base class asks for
 * it. The cost of the next level and the place among boss fighters have to be awaited, so they run
 * as tasks of their own and check after the wait that the tab still exists. The avatar is kept
 * apart from this: OnUpdate compares the player's choice with the one last drawn, so a new choice
 * shows without a refill. Medals become buttons that share one tooltip.
 */
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/ui/widget.h"
#include "menus/common/final_brackets.h"
#include "menus/profile/profile_facts.h"
#include "menus/profile/profile_page.h"
#include "menus/widgets/kit.h"
#include "menus/widgets/tooltip.h"
#include "settings/document/sku_settings.h"
#include "settings/remote/bank_data.h"
#include "user/leaderboards/boss_leaderboard_handler.h"
#include "user/wallets/rank_season_manager.h"
#include "user/wallets/stats_manager.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

// The first tab of the profile: who the player is, and what they have to show for it.
class SummaryTab : public ProfilePage {
public:
	Ref<Image> avatar;
	Ref<QM_TextUI> playerName;
	Ref<QM_TextUI> playerLevel;
	Ref<ProgressBar> playerXp;
	Ref<SceneObject> maxPlayerXpObject;

	Ref<QM_TextUI> gamesPlayed;
	Ref<QM_TextUI> overallWins;
	Ref<QM_TextUI> highestOverkill;
	Ref<QM_TextUI> dailyChallengeWins;

	Ref<Image> topHeroIcon;
	Ref<QM_TextUI> topHeroName;
	Ref<QM_TextUI> topHeroRecord;

	Ref<Image> rankIcon;
	Ref<QM_TextUI> rankValue;
	Ref<QM_TextUI> rankDetail;
	Ref<Image> bossRankIcon;
	Ref<QM_TextUI> bossRankValue;
	Ref<QM_TextUI> bossRankDetail;

	Ref<ItemList> medalContainer;
	Ref<Tooltip> tooltip;

	FIELDS(avatar, playerName, playerLevel, playerXp, maxPlayerXpObject, gamesPlayed, overallWins, highestOverkill,
		dailyChallengeWins, topHeroIcon, topHeroName, topHeroRecord, rankIcon, rankValue, rankDetail, bossRankIcon, bossRankValue,
		bossRankDetail, medalContainer, Optional(tooltip))

protected:
	void Fill() override;
	void OnUpdate() override;
	void OnDisable() override;

private:
	Task<> ShowExperience();
	void SetupTopHero();
	void SetupRankedTier();
	Task<> SetupBossRank();
	void AddMedal(const ShownMedal& shown);

	// The avatar last drawn, not the player's setting; OnUpdate compares the two.
	CosmeticId selectedAvatar = CosmeticId::NoCosmetic;
};

namespace {

using ResourceLoader::LoadSpriteFromSpriteReference;

const LocalizationManager& Texts()
{
	return LocalizationManager::Instance();
}

} // namespace

void SummaryTab::Fill()
{
	playerName->SetText(player->DisplayName().value_or(""));
	gamesPlayed->SetText(Texts().FormatInt(StatTotal(*player, StatType::PlayGame)));
	overallWins->SetText(Texts().FormatInt(StatTotal(*player, StatType::WinGame)));
	highestOverkill->SetText(Texts().FormatInt(StatTotal(*player, StatType::MaxOverkillHeroDamage)));
	dailyChallengeWins->SetText(Texts().FormatInt(StatTotal(*player, StatType::WinDailyChallenge)));
	SetupTopHero();
	SetupRankedTier();

	// Fill runs again when the level or the language changes, so the earlier medals have to go
	// first.
	medalContainer->Clear();
	for (const ShownMedal& medal : MedalsOf(*player))
		AddMedal(medal);

	// Neither is awaited, so the rest of the page is up while they wait for their data.
	TaskExtensions::RunAsync(ShowExperience());
	TaskExtensions::RunAsync(SetupBossRank());
}

void SummaryTab::OnUpdate()
{
	if (!player || selectedAvatar == player->Data().selectedAvatarId)
		return;
	// Noted before the lookup, so that an id without a record is not looked up again on each
	// update; the earlier picture then stays.
	selectedAvatar = player->Data().selectedAvatarId;
	if (const auto* chosen = AllData::Get().allCosmeticData.GetAvatarFromId(selectedAvatar))
		LoadSpriteFromSpriteReference(chosen->largeIcon, avatar.Get());
}

void SummaryTab::OnDisable()
{
	// The tab can go away while a medal is still hovered, and its tooltip would be left standing.
	if (tooltip && tooltip->hoverObject)
		tooltip->Hide();
}

Task<> SummaryTab::ShowExperience()
{
	const User::PlayerXPManager& levels = *player->PlayerXPManager;
	const int level = levels.GetPlayerLevel();
	// A level beyond the cap counts as capped too. The bar then gives way to the other object, and
	// no cost is asked for a level that cannot be reached.
	const bool atCap = level >= User::PlayerXPManager::PlayerLevelCap;
	playerLevel->SetText(Texts().Format("Profile.Level", level));
	playerXp->Object().SetActive(!atCap);
	maxPlayerXpObject->SetActive(atCap);
	if (atCap)
		co_return;

	// The cost belongs to the level being worked towards: at level 7 it is asked for 8.
	const int cost = co_await BankData::GetPlayerLevelXpCost(level + 1);
	// A level gained during the wait makes this cost the wrong one, and the fill that follows the
	// change shows the right one.
	if (!Exists() || levels.GetPlayerLevel() != level)
		co_return;
	// A negative cost cannot give the bar a length, so it stands empty with the bare experience as
	// its text.
	if (cost < 0)
		playerXp->Show(0.f, Texts().FormatInt(levels.GetPlayerXp()));
	else
		playerXp->Show(levels.GetPlayerXp(), cost);
}

void SummaryTab::SetupTopHero()
{
	const HeroId hero = TopHero(*player);
	const int64_t wins = player->PlayerStatsManager->GetHeroCachedStat(StatType::WinGameWithHero, hero);
	topHeroName->SetText(HeroShortName(hero));
	topHeroRecord->SetText(Texts().Format("Profile.HeroRecord", player->PlayerXPManager->GetHeroLevel(hero), wins));
	// The hero may be the fallback of TopHero, which has not passed through ListedHeroes, so its
	// data is tested before use.
	if (const HeroData* record = AllData::Get().allHeroesData.GetHero(hero); record && record->heroArtData)
		LoadSpriteFromSpriteReference(record->heroArtData->heroPortrait, topHeroIcon.Get());
}

void SummaryTab::SetupRankedTier()
{
	const User::PlayerRankSeasonManager& standing = *player->PlayerRankSeasonManager;
	const auto season = SkuSettings::GetLatestActiveOrEndedEvent<RankedSeasonEvent>();
	// Without a season the tier is 0 and isRanked is false, which leads to the texts for an
	// unranked player.
	const int tier = season ? standing.GetCachedActiveSeasonTier(*season) : 0;
	// Points alone are enough: tier 0 with 10 points is shown as a tier, tier 0 with none as no
	// tier.
	const bool isRanked = tier > 0 || (season && standing.GetCachedActiveSeasonPoints(*season) > 0);
	rankValue->SetText(isRanked ? Texts().Format("Profile.Tier", tier) : Texts().GetText("Profile.NoTier"));

	const Orvel::RankedSeasonTierSettings* settings = season ? season->GetTierSettings(tier) : nullptr;
	// A tier without completion rewards is taken as the endless one, which is divided into inner
	// tiers. These count from zero, so inner tier 0 is shown as 1. The season can be dereferenced
	// here, since the settings came from it.
	if (settings && !settings->CompletionRewards) {
		const int innerTier = settings->GetInnerTier(standing.GetCachedActiveSeasonPoints(*season)).tier;
		rankDetail->SetText(Texts().Format("Profile.Paragon", innerTier + 1));
	} else {
		rankDetail->SetText(isRanked ? "" : Texts().GetText("Profile.NoTierHint"));
	}

	const AllRankedSeasonArtData& allArt = AllData::Get().allRankedSeasonArtData;
	// The season selects the set of art and the tier the icon within it. Without art the icon
	// stays as it is.
	if (const auto* art = season ? allArt.GetRankedSeasonArtDataWithName(season->metadata.SeasonNumber()) : nullptr)
		LoadSpriteFromSpriteReference(art->GetIconForTier(tier), rankIcon.Get());
}

Task<> SummaryTab::SetupBossRank()
{
	using namespace BossBattleLeaderboardHandler;
	const auto event = SkuSettings::GetLatestActiveOrEndedEvent<BossBattleEvent>();
	// Keeps its defaults when there is no event. Its rank must then be negative, because a place
	// found leads to the medal lookup below, which dereferences the event.
	BossBattleLeaderboardRank place;
	if (event)
		place = co_await LoadRank(player->ID(), GetLeaderboardId(event->id));
	if (!Exists())
		co_return;

	const bool hasPlace = place.rank >= 0;
	// Ranks count from zero, so rank 0 is shown as place 1.
	bossRankValue->SetText(hasPlace ? Texts().Format("Profile.Place", place.rank + 1) : Texts().GetText("Profile.NoPlace"));
	bossRankDetail->SetText(hasPlace ? "" : Texts().GetText("Profile.NoPlaceHint"));
	if (!hasPlace)
		co_return;
	if (const MedalData* medal = GetMedalForRank(*event, place.rank, place.total))
		LoadSpriteFromSpriteReference(medal->largeMedalIcon, bossRankIcon.Get());
}

void SummaryTab::AddMedal(const ShownMedal& shown)
{
	auto& button = medalContainer->Add<Button>();
	SceneObject& object = button.Object();
	object.name = shown.medal->name;
	// Zero means no number, so the label is emptied instead of showing a 0.
	object.FindBelow<QM_TextUI>()->SetText(shown.number > 0 ? Texts().FormatInt(shown.number) : "");
	LoadSpriteFromSpriteReference(shown.medal->medalIcon, object.GetComponent<Image>());
	// Captures the medal's pointer and not the ShownMedal, which lives in a temporary list of Fill
	// and is gone by the time anyone hovers.
	Listen(button.onHoverChanged, [this, &object, medal = shown.medal](bool hovered) {
		tooltip->OnHovered(hovered, &object, medal->GetMedalName(), "", medal->medalIcon);
	});
}

REGISTER_KINDS(SummaryTab);
