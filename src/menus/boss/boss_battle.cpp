/*
 * Runs the boss battle menu. Opening it starts ShowEvent, which loads the progress of the event,
 * fills the page and its panels from it, and then starts the daily hint and the claiming of
 * rewards side by side. The loaded progress is shared by nearly everything here, and the battle
 * button stays off until it has an event. The menu can close during any wait, so the coroutines
 * ask Exists before they touch its members again. The battle button leads through deck selection
 * to MeetBoss, which opens the lobby.
 */
#include "menus/boss/boss_battle.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/enum_text.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/animation/animator.h"
#include "ingame_ui/panels/info_popup.h"
#include "ingame_ui/units/hero_ability.h"
#include "menus/common/boss_art.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/deck_select.h"
#include "settings/setups/boss_setup.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

using TaskExtensions::RunAsync;

namespace {

constexpr const char* kDailyProduct = "DailyBossBattleReward";

bool IsPlayOver(const BossBattleEvent& event)
{
	return ZuvTimeUtil::OnlineTime() >= EndOfPlay(event);
}

// Called by the deck selection with the chosen deck. The setup was bound when the battle button
// was pressed, so the stage is the one that was current then.
void MeetBoss(const BossSetup& setup, const DeckSaveData& deck)
{
	SimBridge::PlayerInfo own = PlayerWithDeck(deck);
	PreparedMatch match = setup.Prepare(own.vessaId, std::move(own.deck), own.activeCosmetics);
	const auto record =
		std::make_shared<BossBattleLobbyMenuData>(std::move(match.playerOne), std::move(match.playerTwo), GameInfo::BossBattle);
	record->bossStage = setup.stageIndex;
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby, record, {.transitional = true, .unloadCurrentScene = true});
}

} // namespace

void BossBattle::OnCreate()
{
	Menu::OnCreate();
	Listen(battleButton->onClick, &BossBattle::PlayBossBattle);
	// The panel is captured by value because the click comes long after this lambda has returned.
	const auto lead = [this](Button& button, auto panel) {
		Listen(button.onClick, [panel] {
			Audio::PlayClick();
			panel->Show();
		});
	};
	lead(*showLeaderboards, leaderboards);
	lead(*showMilestones, milestones);
	lead(*showBossInfo, bossInfo);
	Audio::PlayMusic("MusicMainMenu");
}

Task<> BossBattle::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	const auto record = std::dynamic_pointer_cast<const BossBattleMenuData>(openData);
	if (!record)
		throw std::logic_error("BossBattleMenuData required when opening BossBattle menu!");
	player = Game::PlayerWithWallets();
	// Started but not awaited, so the menu opens while the event is still loading.
	if (player)
		RunAsync(ShowEvent(record->bossBattleEvent), TaskExceptionHandling::Throw);
}

Task<> BossBattle::ShowEvent(std::shared_ptr<const BossBattleEvent> event)
{
	// Despite its name, the field gets today's day count and not the id of the event. It is saved
	// before the loading, so the visit counts even if that fails.
	player->Data().seenBossBattleId = ZuvTimeUtil::GetTodaysDayCount();
	player->Save();
	const BusyFlag::Scope scope = loadingThrobber->Begin();
	BossProgress loaded = co_await BossProgress::Load(event);
	if (!Exists())
		co_return;

	// Must come before the calls below, which read the progress and dereference its event.
	progress = std::move(loaded);
	boss->SetActive(true);
	page->SetActive(true);
	SetUpGlobalProgress();
	milestones->Init(progress);
	bossInfo->Init(progress);
	leaderboards->Init(progress.event);
	RunAsync(ShowDailyHint());
	RunAsync(ClaimRewards(), TaskExceptionHandling::Throw);
}

void BossBattle::OnUpdate()
{
	Menu::OnUpdate();
	// Decided anew in each frame, since play may end while the menu is open.
	if (Exists())
		battleButton->interactable = progress.event && !IsPlayOver(*progress.event) && !showingRewards.IsBusy();
}

bool BossBattle::HasCustomEscKey()
{
	// PressEscapeButton comes first so that it is called even while rewards are being shown.
	return PressEscapeButton() || showingRewards.IsBusy();
}

// The stage being fought.

void BossBattle::SetUpGlobalProgress()
{
	CountDownToEndOfPlay(*timerText, *progress.event);
	globalScoreText->SetText(LocalizationManager::Instance().FormatInt(progress.globalScore));
	stages->Clear();
	for (int stage = 0; stage < progress.StageCount(); ++stage)
		stages->Add<BossStageBar>().Show(progress, stage);
	// When the current stage has no settings, the score and the stage bars are still shown, but no
	// boss is set up.
	if (const BossBattleEvent::Stage current = progress.CurrentStage(); current.settings)
		ShowBoss(current);
}

void BossBattle::ShowBoss(const BossBattleEvent::Stage& stage)
{
	// An id that does not parse becomes None, which gets the armour background like every hero
	// other than the two named below.
	const HeroId boss = EnumAsString::TryParse<HeroId>(stage.settings->BossId).value_or(HeroId::None);
	BGDreadDeck->SetActive(boss == HeroId::DreadPlimpDeckManipulation);
	BGDreadBoard->SetActive(boss == HeroId::DreadPlimpBoardDestruction);
	BGDreadArmour->SetActive(!BGDreadDeck->IsActive() && !BGDreadBoard->IsActive());
	bossAnimator->SetInt("Stage", stage.index);
	bossStageName->SetText(TitleOf(stage));
	if (const BossArtData* art = BossArtOf(stage)) {
		ResourceLoader::LoadSpriteFromSpriteReference(art->figure, bossFigure.Get());
		// Abilities are numbered from 1 and the icons from 0. A slot whose ability has no valid
		// icon is hidden.
		for (int number = 1; number <= std::ssize(bossAbilityIcon); ++number) {
			const SpriteReference icon = HeroAbility::Of(*art, number).icon;
			bossAbilityIcon[number - 1]->Object().SetActive(icon.RuntimeKeyIsValid());
			ResourceLoader::LoadSpriteFromSpriteReference(icon, bossAbilityIcon[number - 1].Get());
		}
	}
	BuildBossStageEffects(*stage.settings);
}

void BossBattle::BuildBossStageEffects(const Orvel::BossStageSettings& stage)
{
	effectsContainer->Clear();
	for (const std::string& name : stage.MatchEffects)
		AddEffect(name, {});
	// These effects depend on the skull, so their descriptions get the values of its phase; the
	// stage's general effects above are described without changes.
	for (const auto& [skull, names] : stage.SkullEffects) {
		for (const std::string& name : names)
			AddEffect(name, BossSetup::PhaseOf(skull));
	}
}

void BossBattle::AddEffect(std::string_view name, VariableMap changes)
{
	const auto* pair = BossSetup::FindEffects(name);
	// The player's side of the pair is preferred and the opponent's is the fallback. An unknown
	// name, or an effect without art, adds no icon.
	const MatchEffectData* effect = pair ? (pair->playerEffect ? pair->playerEffect : pair->opponentEffect) : nullptr;
	if (!effect || !effect->artData)
		return;
	auto& icon = effectsContainer->Add<RewardItem>();
	// The handler outlives this call, so it takes the changes over and builds its texts at each
	// hover.
	icon.Init(0, effect->artData->effectCardIcon, [this, effect, changes = std::move(changes), &icon](bool hovered) {
		tooltip->OnHovered(hovered, &icon.Object(), LocalizationManager::Instance().GetText(effect->artData->effectTitle),
			DescribeEffect(*effect, changes), effect->artData->effectCardIcon);
	});
}

Task<> BossBattle::ShowDailyHint()
{
	using namespace BossBattleLeaderboardHandler;
	// Hidden until the rank has arrived, then shown only to a player who has not scored today.
	dailyRewardObject->SetActive(false);
	const BossBattleLeaderboardRank today =
		co_await LoadRank(player->ID(), GetDailyLeaderboardId(progress.event->id, progress.event->GetDailyId()));
	if (Exists())
		dailyRewardObject->SetActive(today.score < 1);
}

// Rewards.

Task<> BossBattle::ClaimRewards()
{
	// The steps run one after another so that the reward panels do not cover each other: first the
	// defeated stages, then the daily reward, which is tried even when no stage paid anything.
	std::vector<StagePayment> payments = co_await TryClaimStageRewards(player, progress, this);

	// Nobody would see them behind the transition.
	while (Exists() && IsOpening)
		co_await NextFrame();
	if (Exists() && !payments.empty())
		co_await ShowBossDefeatedPopup(std::move(payments));
	if (Exists())
		co_await AttemptToClaimOutstandingRewards();
}

Task<> BossBattle::ShowBossDefeatedPopup(std::vector<StagePayment> payments)
{
	// Held across all the popups, which keeps the battle button off between two of them as well.
	const BusyFlag::Scope scope = showingRewards.Begin();
	for (const StagePayment& payment : payments) {
		co_await bossDefeatPopup->Show(progress, payment.stage);
		if (!Exists())
			co_return;
		// A stage that paid nothing still gets its defeat popup, but no empty rewards panel.
		if (!payment.rewards.empty())
			co_await MenuPopups::ShowRewardsPanel(payment.rewards, payment.spares);
		if (!Exists())
			co_return;
	}
}

Task<> BossBattle::AttemptToClaimOutstandingRewards()
{
	// Without a token there is nothing to claim. With several, just one product is bought each
	// time the event is shown.
	if (player->PlayerCurrencyManager->GetCurrency(User::PlayerCurrencyManager::kDailyBossBattleRewardToken) < 1)
		co_return;
	const VessaPurchaseResult result = co_await player->TryPurchaseProduct(kDailyProduct, 1);
	if (Exists() && result.success)
		co_await MenuPopups::ShowRewardsPanel(result.rewards, result.sharedRewards, {.title = "Rewards"});
}

void BossBattle::PlayBossBattle()
{
	// Before the event has loaded this is an empty stage without settings, so no setup results and
	// the click does nothing.
	const BossBattleEvent::Stage stage = progress.event ? progress.CurrentStage() : BossBattleEvent::Stage();
	const auto setup = stage.settings ? BossSetup::Of(*stage.settings, stage.index) : std::nullopt;
	if (!setup)
		return;
	Audio::PlayClick();
	GoTo(MenuNames::DeckSelect,
		std::make_shared<DeckSelect::DeckSelectMenuData>(
			std::bind_front(MeetBoss, *setup), GameType::BossBattle, progress.event->GetBannedCards()));
}

REGISTER_KINDS(BossBattle);
