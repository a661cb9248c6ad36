#include "menus/collection/heroes/hero_info_controller.h"

void HeroInfoController::Init(CollectionHost&) {}

bool HeroInfoController::TryEscape()
{
	return false;
}

REGISTER_KINDS(HeroInfoController);
