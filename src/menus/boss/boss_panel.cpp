/*
 * Holds the panels that open over the boss's screen and the opening and closing they share.
 * BossInfoPopup and BossGlobalMilestones are filled by Init from a BossProgress and then shown and
 * hidden through BossPanel. BossDefeatPopup instead fills itself in its own Show, which hides that
 * of the base class and lasts until the panel is closed.
 */
#include "menus/boss/boss_panel.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "menus/framework/menu_names.h"
#include "menus/framework/menu_popups.h"
#include "settings/setups/boss_setup.h"

// What the panels share.

void BossPanel::OnCreate()
{
	for (const Ref<Button>& button : {closeButton, backgroundButton}) {
		Listen(button->onClick, [this] {
			Audio::PlayClick();
			Hide();
		});
	}
}

void BossPanel::Show()
{
	Object().SetActive(true);
	AnalyticsManager::OpenPopup(Object().name, MenuNames::BossBattle);
}

void BossPanel::Hide()
{
	// A template may leave the tooltip out, so the reference can be empty.
	if (tooltip)
		tooltip->Hide();
	Object().SetActive(false);
}

// The stage being fought.

void BossInfoPopup::Init(const BossProgress& progress)
{
	const BossBattleEvent::Stage stage = progress.CurrentStage();
	const auto setup = stage.settings ? BossSetup::Of(*stage.settings, stage.index) : std::nullopt;
	// Without a setup for the stage the whole panel is left as it was.
	if (!setup)
		return;
	bossStageName->SetText(TitleOf(stage));
	heroAbilityDisplay->ShowHeroAbilities(setup->boss->bossId);
	ResourceLoader::LoadSpriteFromSpriteReference(PictureOf(stage), bossIcon.Get());
	if (const HeroData* boss = AllData::Get().allHeroesData.GetHero(setup->boss->bossId))
		bossDescription->SetText(CardTextConverter::ConvertDescription(
			boss->heroArtData->heroDescription, boss->AllVariables(), {.showKeywords = false}));

	// An effect on both sides is listed once.
	std::vector<MatchEffectId> all = setup->opponentEffects;
	// Effects are compared by matchEffectId alone, and the opponent's come first. From A and B for
	// the opponent and B and C for the player the list becomes A, B, C.
	for (const MatchEffectId& effect : setup->playerEffects) {
		if (std::ranges::count(all, effect.matchEffectId, &MatchEffectId::matchEffectId) == 0)
			all.push_back(effect);
	}
	effects->SetBossEffects(all);
	SetBannedCards(progress.event->GetBannedCards());
}

void BossInfoPopup::SetBannedCards(const std::vector<CardId>& cards)
{
	introduction->SetActive(cards.empty());
	bannedCards->SetActive(!cards.empty());
	bannedCardContainer->Clear();
	for (const CardId id : cards) {
		const CardData* card = AllData::Get().allCardsData.allCards.Find(id);
		if (!card)
			continue;
		Button& entry = bannedCardContainer->Add<Button>();
		ResourceLoader::LoadSpriteFromSpriteReference(card->cardArtData->cardIcon, entry.Object().GetComponent<Image>());
		// The listener keeps a bare pointer, so the card data must outlive the entry.
		Listen(entry.onClick, [card] {
			Audio::PlayClick();
			MenuPopups::ShowCardInfo(*card).IgnoreFailure();
		});
	}
}

// All stages.

void BossGlobalMilestones::Init(const BossProgress& progress)
{
	CountDownToEndOfPlay(*timerText, *progress.event);
	globalScoreText->SetText(LocalizationManager::Instance().FormatInt(progress.globalScore));
	stages->Clear();
	for (int stage = 0; stage < progress.StageCount(); ++stage)
		stages->Add<BossStageInfo>().Show(progress, stage, RewardUtils::ShowIn(tooltip));
}

// A stage that is over.

void BossDefeatPopup::OnCreate()
{
	// The base class wires the cross and the background, which would do nothing without this call.
	BossPanel::OnCreate();
	Listen(confirmButton->onClick, [this] {
		Audio::PlayClick();
		Hide();
	});
}

Task<> BossDefeatPopup::Show(BossProgress progress, int stageIndex)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const BossBattleEvent::Stage stage = {stageIndex, progress.event->GetStageSettings(stageIndex)};
	const bool isLast = stageIndex + 1 == progress.StageCount();
	heading->SetText(isLast ? texts.GetText("BossDefeated") : TitleOf(stage));
	description->SetText(texts.GetText(isLast ? "Boss.Beaten.Last" : "Boss.Beaten.Stage"));
	ResourceLoader::LoadSpriteFromSpriteReference(PictureOf(stage), icon.Get());
	// The panel has to be active before the loop below, which ends as soon as it is not running.
	// The class is named because a bare Show would mean the one declared here.
	BossPanel::Show();
	Audio::Play("LevelUp");
	while (Exists() && IsRunning())
		co_await NextFrame();
}

REGISTER_KINDS(BossInfoPopup, BossGlobalMilestones, BossDefeatPopup);
