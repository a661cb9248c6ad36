#pragma once

#include "engine/scene/component.h"

#include <functional>

// The tab with a tile for each kind of card pack.
class CardPacks : public Component {
public:
	void Init(std::function<void(std::string cardPackId)> TryOpenPack);
};
