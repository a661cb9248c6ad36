#pragma once

#include "data/match_records.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/animated_object.h"
#include "ingame_ui/screen/in_game_ui.h"

class PlayerUI;

// What keeps a monkey slot or an anchor of the track from being used. Records cannot reach it, and it never leaves.
class InGameUI::Blocker : public HighlightableObject {
public:
	using HighlightableObject::Init;
	void Init(PlayerUI& player, ObjectId id, const BlockerData& data);

	ObjectId GetId() const { return id; }
	int GetPlayerId() const { return playerId; }

	int boardIndex = -1;
	ObjectId id;
	int playerId = 0;
	const BlockerData* data = nullptr;

	Ref<Image> figure;

	FIELDS_WITH_BASE(HighlightableObject, figure)
};

class InGameUI::MonkeyBlocker : public Blocker {};
class InGameUI::PlimpBlocker : public Blocker {};
