#pragma once

#include "engine/scene/component.h"
#include "menus/collection/collection_host.h"

// The panel in which a deck is given its card back, platform and pet.
class DeckCosmeticsSelect : public Component {
public:
	void Init(CollectionHost& host);
	void SetDeck(const DeckSaveData& deck);
	void Close();
};
