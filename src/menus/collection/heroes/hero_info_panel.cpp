/*
 * Shows one hero at a time: model, card, abilities, experience and the rewards of each level.
 * Opening from the gallery and stepping with the arrows both lead to SetHeroAndShow, which takes
 * the loading cover, switches the page on, notes the hero in the host's record and loads the
 * content through ShowHero. The last hero is remembered for the arrows and the two buttons below
 * the page's content, and saves a second load. Each level row fetches its own rewards separately,
 * so rows may fill after the page is visible. After each wait the code checks that its object
 * still exists.
 */
#include "menus/collection/heroes/hero_info_panel.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "common/collections/array_extensions.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/collection/heroes/hero_stats_row.h"
#include "menus/rewards/hero_model.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/reward_group.h"
#include "user/wallets/xp_manager.h"
#include "user/zuv_player.h"

using HeroIdExtensions::PlayerFacingHeroes;
using TaskExtensions::RunAsync;
using User::PlayerXPManager;

// The levels.

void HeroLevelRewardsItem::Init(HeroId heroId, int rewardLevel, int currentLevel, RewardHoverCallback OnHovered)
{
	// Exactly one of the three marks is on. At level 3, rows up to 3 are claimed, row 4 is active
	// and row 5 onward is locked.
	claimed->SetActive(rewardLevel <= currentLevel);
	active->SetActive(rewardLevel == currentLevel + 1);
	locked->SetActive(rewardLevel > currentLevel + 1);
	heroLevel->SetText(LocalizationManager::Instance().FormatInt(rewardLevel));
	ResourceLoader::LoadSpriteFromSpriteReference(
		AllData::Get().allHeroesData.GetHero(heroId)->heroArtData->heroClassIcon, heroLevelBanner.Get());
	RunAsync(ShowRewards(heroId, rewardLevel, std::move(OnHovered)));
}

Task<> HeroLevelRewardsItem::ShowRewards(HeroId heroId, int level, RewardHoverCallback OnHovered)
{
	const BankItem::Rewards listed = co_await BankData::GetHeroLevelReward(heroId, level);
	const auto group = User::RewardGroup::BuildRewards(co_await User::RewardGroup::GetDictionaryFromReward(listed));
	co_await group->ParseAndValidate();
	if (!Exists())
		co_return;
	// Cleared only when the new rewards are ready, so the container is not empty during the wait.
	rewardContainer->Clear();
	RewardUtils::BuildRewardItems(group.get(), *rewardContainer, OnHovered);
	// Voice packs are added separately, behind the items that BuildRewardItems has made.
	for (const RewardEntry& voice : VoicePacksOf(*group))
		rewardContainer->Add<RewardItem>().Init(voice, OnHovered);
}

// The page.

void HeroInfoPanel::OnCreate()
{
	Listen(closeButton->onClick, [this] {
		Audio::PlayClick();
		Hide();
	});
	Listen(nextHeroButton->onClick, &HeroInfoPanel::NextHero);
	Listen(prevHeroButton->onClick, &HeroInfoPanel::PrevHero);
	Listen(createDeck->onClick, &HeroInfoPanel::CreateDeckClicked);
	Listen(getHeroButton->onClick, &HeroInfoPanel::GetHeroClicked);
	Listen(scrollRect->onDragBegin, [this] { tooltip->Hide(); });
}

Task<> HeroInfoPanel::SetHeroAndShow(HeroId heroId, bool open)
{
	const BusyFlag::Scope scope = loadingPanel->Begin();
	// Without the cover another hero is still loading, and this call is dropped so that two loads
	// do not fill the same containers.
	if (!scope)
		co_return;
	// Show resets the recorded hero to None, so the record has to be written after it.
	Show(true);
	host->Record().showHeroId = heroId;
	host->OnHeroClicked(heroId, open);

	// Ownership is read on every call, even when the content is kept, because the hero may have
	// been unlocked since.
	const bool owned = Game::Player() && Game::Player()->IsHeroUnlocked(heroId);
	createDeck->Object().SetActive(owned);
	getHeroButton->Object().SetActive(!owned);
	// The exchange stands first so that lastHero is updated in any case. Content is kept only for
	// the same hero after a finished load.
	if (heroId == std::exchange(lastHero, heroId) && hasLoaded)
		co_return;
	// Stays false during the load, so an unfinished page does not count as loaded.
	hasLoaded = false;
	co_await ShowHero(heroId);
	hasLoaded = Exists();
}

Task<> HeroInfoPanel::ShowHero(HeroId heroId)
{
	const auto player = Game::PlayerWithWallets();
	if (!player)
		co_return;
	// Model and card of the previous hero go before the first wait, so they do not stand beside
	// the new hero's name.
	heroContainer->DestroyChildren();
	playerHeroCardContainer->DestroyChildren();
	tooltip->Hide();

	const HeroData& hero = *AllData::Get().allHeroesData.GetHero(heroId);
	const HeroArtData& art = *hero.heroArtData;
	heroName->SetText(TextOf(art.heroName));
	ResourceLoader::LoadSpriteFromSpriteReference(art.heroClassIcon, heroLevelBanner.Get());
	heroAbilityDisplay->ShowHeroAbilities(heroId);

	const int level = player->PlayerXPManager->GetHeroLevel(heroId);
	const int xp = player->PlayerXPManager->GetHeroXp(heroId);
	const bool atCap = level >= PlayerXPManager::HeroLevelCap;
	levelLine->SetActive(level > 0);
	currentHeroLevel->SetText(LocalizationManager::Instance().FormatInt(level));
	heroXpBar->Object().SetActive(!atCap);
	maxXpObj->SetActive(atCap);
	ShowLevels(heroId, level);

	// At the cap there is no next level to ask for, and the bar is hidden anyway. A negative cost
	// from the bank counts as 0.
	const int price = atCap ? 0 : std::max(co_await BankData::GetHeroLevelXpCost(heroId, level + 1), 0);
	if (!Exists())
		co_return;
	heroXpBar->Show(xp, price);

	const bool isMaster = player->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(heroId);
	co_await HeroCard::Build(hero, isMaster ? HeroCard::Edition::Master : HeroCard::Edition::Plain, playerHeroCardContainer);
	// The page may go while the card is built; the model is then null, and the last step is
	// skipped as well.
	const Ref<SceneObject> model = Exists() ? co_await HeroModel::Build(art, heroContainer) : nullptr;
	if (model)
		co_await HeroModel::SetAtEase(model, art);
}

// Builds one row for each level from 2 to the cap, since level 1 has no row, and scrolls to the
// level that comes next.
void HeroInfoPanel::ShowLevels(HeroId heroId, int currentLevel)
{
	constexpr int kGreatLevel = 10;
	constexpr int kCap = PlayerXPManager::HeroLevelCap;
	const RewardHoverCallback onHovered = [this, show = RewardUtils::ShowIn(tooltip)](bool hovered, SceneObject* parent,
											  std::string title, std::string description, const SpriteReference& icon) {
		// A hover during a drag is passed on as not hovered, so no tooltip opens while rows slide
		// under the pointer. The drag listener in OnCreate hides one that is already open.
		show(hovered && !scrollRect->IsDragging(), parent, std::move(title), std::move(description), icon);
	};

	scrollRect->content->DestroyChildren();
	const SceneObject* next = nullptr;
	for (int level = 2; level <= kCap; ++level) {
		const bool isGreat = level == kGreatLevel || level == kCap;
		SceneObject& row = Instantiate(isGreat ? *greatLevelTemplate : *levelTemplate, scrollRect->content);
		row.SetActive(true);
		row.GetComponent<HeroLevelRewardsItem>()->Init(heroId, level, currentLevel, onHovered);
		// Ends on the row after the current level: at level 4 that is row 5. At level 0 the first
		// row, 2, is taken because nothing was chosen yet, and at the cap the last row remains.
		if (!next || level <= currentLevel + 1)
			next = &row;
	}
	scrollRect->ScrollTo(*next);
}

void HeroInfoPanel::Step(int direction)
{
	// Checked before the sound, so an arrow pressed during a load does nothing at all.
	if (loadingPanel->IsBusy())
		return;
	Audio::Play("UIWooshShort");
	const auto place = std::ranges::find(PlayerFacingHeroes, lastHero) - PlayerFacingHeroes.begin();
	// A step back from the first hero asks for index -1, which is wrapped to the end of the list;
	// a step past the last one returns to the start.
	const int next = ArrayExtensions::WrapIndex(PlayerFacingHeroes, int(place) + direction);
	RunAsync(SetHeroAndShow(PlayerFacingHeroes[size_t(next)], false));
}

void HeroInfoPanel::Show(bool isShown)
{
	tooltip->Hide();
	if (gallery)
		gallery->SetActive(!isShown);
	Object().SetActive(isShown);
	// Cleared on opening as well as on closing. Once the page is closed, the gallery's OnEnable
	// finds None and leaves it closed.
	host->Record().showHeroId = HeroId::None;
}

void HeroInfoPanel::Hide()
{
	Show(false);
	host->OnCloseHeroInfo();
}

bool HeroInfoPanel::TryClose()
{
	// The result tells the caller whether the key press was used up here or should go on to
	// something else.
	if (!Object().IsActive())
		return false;
	Hide();
	return true;
}

void HeroInfoPanel::CreateDeckClicked()
{
	Audio::PlayClick();
	// Show instead of Hide, because Hide would also tell the host that the hero page was closed,
	// while the host is about to move to the new deck.
	Show(false);
	host->MoveToCreateDeck(lastHero);
}

// Pyralis joins at the end of the lessons; the others are for sale.
void HeroInfoPanel::GetHeroClicked()
{
	if (lastHero == HeroId::Pyralis)
		host->GoToTutorial();
	else
		host->ShowStore(StoreMenuData(StoreTab::Heroes));
}

REGISTER_KINDS(HeroLevelRewardsItem, HeroInfoPanel);
