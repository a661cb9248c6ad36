/*
 * Fills a picker tile from a cosmetic record and shows its marks. The tile keeps only a pointer,
 * so Init must come before Cosmetic is called, and the record must outlive the tile.
 */
#include "menus/profile/cosmetic_tile.h"

#include "common/assets/resource_loader.h"
#include "data/all_data.h"
#include "engine/animation/animator.h"

const HeroData* OnlyHeroOf(const CosmeticObject& cosmetic)
{
	// The cast goes through a pointer, so another kind of cosmetic yields null instead of an
	// exception.
	const auto* ofHero = dynamic_cast<const HeroCosmeticObject*>(&cosmetic);
	return ofHero ? AllData::Get().allHeroesData.GetHero(ofHero->heroSpecific) : nullptr;
}

void ShowHeroSign(const CosmeticObject& cosmetic, Image& sign)
{
	const HeroData* hero = OnlyHeroOf(cosmetic);
	sign.Object().SetActive(hero != nullptr);
	if (hero)
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroClassIcon, &sign);
}

void CosmeticTile::Init(const CosmeticObject& shown)
{
	cosmetic = &shown;
	Object().name = shown.name;
	label->localizeKey = ToString(shown.cosmeticId) + ".Name";
	ResourceLoader::LoadSpriteFromSpriteReference(shown.largeIcon, picture.Get());
	ShowHeroSign(shown, *heroSign);
}

void CosmeticTile::Mark(Marks marks)
{
	// Each call sets all four marks, so a field that the caller leaves out clears an earlier mark.
	for (Animator* animator : Object().GetComponents<Animator>()) {
		animator->SetBool("Selected", marks.selected);
		animator->SetBool("Locked", marks.locked);
	}
	tick->SetActive(marks.inUse);
	newPip->SetActive(marks.isNew);
}

REGISTER_KINDS(CosmeticTile);
