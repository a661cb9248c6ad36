#include "menus/profile/cosmetic_tile.h"

#include "common/assets/resource_loader.h"
#include "data/cosmetics.h"
#include "engine/animation/animator.h"

void CosmeticTile::Init(const CosmeticObject& shown)
{
	cosmetic = &shown;
	Object().name = shown.name;
	label->localizeKey = ToString(shown.cosmeticId) + ".Name";
	ResourceLoader::LoadSpriteFromSpriteReference(shown.largeIcon, picture.Get());
}

void CosmeticTile::Mark(Marks marks)
{
	for (Animator* animator : Object().GetComponents<Animator>()) {
		animator->SetBool("Selected", marks.selected);
		animator->SetBool("Locked", marks.locked);
	}
	tick->SetActive(marks.inUse);
	newPip->SetActive(marks.isNew);
}

REGISTER_KINDS(CosmeticTile);
