/*
 * Puts the state of a battleground run on the screen: the places of the way, the opponent to come,
 * the lives, and the decks that the run has brought nearer. Callers hand in the state, and the
 * records behind its ids are looked up in AllData here. The step panel fills opponent, map and
 * effect independently, so a missing record in one leaves the others to be shown.
 */
#include "menus/campaigns/battleground/run_widgets.h"

#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "menus/campaigns/battleground/labelled_item.h"
#include "settings/setups/battleground_roll.h"

REGISTER_KINDS(LancersCampaignStep, StepInfoPanel, RunHearts, DeckUnlockProgress, RunEndPopup);

void LancersCampaignStep::Init(const CampaignStepData& step, StepState state)
{
	stepTitle->SetText(TextOf(step.stepName));
	ResourceLoader::LoadSpriteFromSpriteReference(step.icon, stepIcon.Get());
	// lifeReward is read only here, so it has to be set before Init; a later change shows after
	// another Init.
	lifeSign->SetActive(lifeReward > 0 && state != StepState::Completed);
	animator->SetInt("StepState", static_cast<int>(state));
}

void StepInfoPanel::Show(int stage, const RandomStepData& roll)
{
	stageNumberTxt->SetText(LocalizationManager::Instance().Format("StageX", stage));
	ShowOpponent(roll);
	ShowMap(roll.mapId);
	ShowEffect(roll);
}

// The first portrait and the first overlay among the cosmetics, or else the hero's own picture.
void StepInfoPanel::ShowOpponent(const RandomStepData& roll)
{
	const AllData& all = AllData::Get();
	const HeroData* hero = all.allHeroesData.GetHero(roll.deckInfo.heroId);
	// Without a hero record the name, pictures and health keep what they showed before.
	if (!hero)
		return;
	opponentName->SetText(TextOf(hero->heroArtData->heroName));

	const auto* portrait = all.allCosmeticData.First<PortraitCosmeticObject>(roll.activeCosmetics);
	const auto* hat = all.allCosmeticData.First<OverlayCosmeticObject>(roll.activeCosmetics);
	const SpriteReference overlay = hat ? hat->spriteSmall : SpriteReference();
	ResourceLoader::LoadSpriteFromSpriteReference(portrait ? portrait->spriteSmall : hero->heroArtData->figure, heroIcon.Get());
	// Switched both ways, so that the hat of an earlier opponent does not stay on one who has
	// none.
	heroOverlayIcon->Object().SetActive(overlay.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(overlay, heroOverlayIcon.Get());

	// The roll's own health goes before the hero's: an override of 45 is shown as 45, whatever the
	// hero starts with.
	const int* health = roll.opponentVariableOverrides.Find(VariableId::MaxHealth);
	minionHealth->SetText(
		LocalizationManager::Instance().FormatInt(health ? *health : hero->StartingValue(VariableId::MaxHealth)));
}

void StepInfoPanel::ShowMap(int mapId)
{
	const MapData* data = AllData::Get().allMapData.GetMapById(mapId);
	map->SetActive(data != nullptr);
	if (!data)
		return;
	ResourceLoader::LoadSpriteFromSpriteReference(data->mapArtData->mapIconSmall, mapIcon.Get());
	mapName->SetText(TextOf(data->mapArtData->mapName));
}

void StepInfoPanel::ShowEffect(const RandomStepData& roll)
{
	const int id = roll.opponentEffects.empty() ? -1 : roll.opponentEffects.front().matchEffectId;
	// The cast gives null for a missing record as well as for a child that is no match effect, and
	// both hide the block. Only the first effect of the roll is looked at.
	const auto* data = dynamic_cast<const MatchEffectData*>(AllData::Get().allChildrenData.GetChildWithId(id));
	effect->SetActive(data != nullptr);
	if (!data)
		return;
	const RunItem item = RunItem::Of(*data);
	effectTitle->SetText(TextOf(item.titleKey));
	minionEffect->SetText(item.description);
	ResourceLoader::LoadSpriteFromSpriteReference(item.icon, minionEffectIcon.Get());
}

// With lives 1 and before 3, places 1 and 2 play the loss; with lives 3 and before 1, the same two
// play the gain. Equal numbers send no trigger and only set the bool.
void RunHearts::Show(int lives, int before)
{
	for (int place = 0; place < static_cast<int>(hearts.size()); ++place) {
		Animator& heart = *hearts[place];
		heart.SetBool("Life", place < lives);
		if (place >= lives && place < before)
			heart.SetTrigger("LifeLost");
		else if (place < lives && place >= before)
			heart.SetTrigger("LifeGained");
	}
}

void DeckUnlockProgress::Init(const PlayableDeckData& deck)
{
	const int goal = deck.statRequiredAmount;
	// Progress beyond the goal is cut, so 12 of 10 shows as 10 of 10. The goal must not be
	// negative, since clamp needs its bounds in order.
	slider->Show(std::clamp(deck.GetProgress(), 0, goal), goal);
	text->SetText(TextOf(deck.deckName));
	if (const HeroData* hero = AllData::Get().allHeroesData.GetHero(deck.heroId))
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroPortrait, icon.Get());
}

void RunEndPopup::Show(const std::vector<const PlayableDeckData*>& progressedDecks)
{
	progressTab->SetActive(!progressedDecks.empty());
	picture->SetActive(progressedDecks.empty());
	// Rows of an earlier showing would otherwise stay above the new ones.
	deckProgress->Clear();
	for (const PlayableDeckData* deck : progressedDecks)
		deckProgress->Add<DeckUnlockProgress>().Init(*deck);
	Object().SetActive(true);
}
