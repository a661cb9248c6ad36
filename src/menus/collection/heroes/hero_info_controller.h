#pragma once

#include "engine/scene/component.h"
#include "menus/collection/collection_host.h"

// The tab of heroes, with a page for each.
class HeroInfoController : public Component {
public:
	void Init(CollectionHost& host);

	// True when it had a page to close.
	bool TryEscape();
};
