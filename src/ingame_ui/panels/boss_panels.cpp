/*
 * Fills the panels of a boss fight: the boss's name, the lists of effects, and the banners for a
 * phase and for the final battle. Effects that FindShownEffect does not find are skipped
 * throughout. Both banners set their content first and then return the task of
 * TimedBanner::Present, which shows the object, triggers its exit and hides it.
 */
#include "ingame_ui/panels/boss_panels.h"

#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/match_records.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/task_utils.h"

namespace {

constexpr int kBannerMilliseconds = 2000;
constexpr int kBannerExitMilliseconds = 650;

} // namespace

void BossInGameInfoPanel::SetBossName(int stageIndex, HeroId currentBossId)
{
	const HeroData* boss = AllData::Get().allHeroesData.GetHero(currentBossId);
	const auto* art = boss ? dynamic_cast<const BossArtData*>(boss->heroArtData) : nullptr;
	// Without boss art the name shown stays as it was.
	if (!art)
		return;

	auto& texts = LocalizationManager::Instance();
	const std::string name = texts.GetText(art->heroName);
	// The index counts from 0 and the text from 1, so index 1 reads as stage 2. A boss with no
	// more than one stage icon goes by its bare name.
	bossName->SetText(art->stageIcon.size() > 1 ? texts.Format("DreadPlimpStageX", stageIndex + 1, name) : name);
}

void BossEffectList::SetBossEffects(const std::vector<MatchEffectId>& matchEffects)
{
	for (const MatchEffectId& id : matchEffects) {
		const MatchEffectData* effect = FindShownEffect(id.matchEffectId);
		if (!effect)
			continue;
		// Effects that belong to no phase go into the common list. A phase effect that names no
		// target phase gets no row.
		if (!dynamic_cast<const PhaseEffectData*>(effect)) {
			matchEffectTemplate->AddRow(*matchEffectContainer, *effect, id.modifiedVariables);
		} else if (const int* phase = id.modifiedVariables.Find(VariableId::TargetBossPhase)) {
			const SkullEventGroup& group = GroupOf(*phase);
			// Phase 2 brings the first skull event, so the number is one lower: phase 3 fills the
			// second group under number 2.
			group.title->SetText(LocalizationManager::Instance().Format("SkullEventX", *phase - 1));
			group.effectContainer->SetActive(true);
			matchEffectTemplate->AddRow(*group.effectContainer, *effect, id.modifiedVariables);
		}
	}
}

void BossEffectList::AddOwnEffects(const std::vector<MatchEffectId>& ownEffects)
{
	for (const MatchEffectId& id : ownEffects) {
		if (const MatchEffectData* effect = FindShownEffect(id.matchEffectId))
			matchEffectTemplate->AddRow(*matchEffectContainer, *effect, id.modifiedVariables, InfoPopup::Sides::Own);
	}
}

const BossEffectList::SkullEventGroup& BossEffectList::GroupOf(int phase) const
{
	// Any phase other than 3 and 4 falls to the first group.
	return phase == 3 ? skullEffectTwo : phase == 4 ? skullEffectThree : skullEffectOne;
}

Task<> TimedBanner::Present(std::string exitTrigger)
{
	if (animator)
		animator->Restart();
	Object().SetActive(true);
	co_await TaskUtils::DelayBasedOnGameTime(kBannerMilliseconds);
	if (animator) {
		animator->SetTrigger(exitTrigger);
		// The exit needs time of its own, or the object would be hidden before it is seen.
		co_await TaskUtils::DelayBasedOnGameTime(kBannerExitMilliseconds);
	}
	if (Exists())
		Object().SetActive(false);
}

Task<> BossPhaseUI::ShowPhase(int phaseNumber, const std::vector<int>& phaseEffectIds)
{
	// Clears the rows of the phase shown before, which would otherwise pile up.
	effectContainer->DestroyChildren();
	for (const int id : phaseEffectIds) {
		const auto* effect = dynamic_cast<const PhaseEffectData*>(FindShownEffect(id));
		if (!effect)
			continue;
		// Null for an effect without phase art, whose row then takes the card icon.
		const auto* art = dynamic_cast<const PhaseEffectArtData*>(effect->artData);
		InfoPopup& row = Instantiate(*effectTemplate, effectContainer);
		row.Init("", DescribeEffect(*effect, {{VariableId::TargetBossPhase, phaseNumber}}),
			art ? art->effectIcon : effect->artData->effectCardIcon);
		row.Object().SetActive(true);
	}
	activeEffectsObject->SetActive(!effectContainer->Children().empty());
	title->SetText(LocalizationManager::Instance().Format("PhaseX", phaseNumber));
	return Present("ExitAnnouncement");
}

Task<> FinalBattleUI::Show(const std::vector<int>& battleEffectIds)
{
	// Stays hidden unless an effect is found. Of several, the text of the last one stands.
	effectText->Object().SetActive(false);
	for (const int id : battleEffectIds) {
		if (const MatchEffectData* effect = FindShownEffect(id)) {
			effectText->SetText(DescribeEffect(*effect));
			effectText->Object().SetActive(true);
		}
	}
	return Present("Exit");
}

REGISTER_KINDS(BossEffectList, BossInGameInfoPanel, BossPhaseUI, FinalBattleUI);
