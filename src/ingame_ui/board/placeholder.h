#pragma once

#include "data/ids.h"
#include "ingame_ui/animation/animated_object.h"
#include "ingame_ui/screen/in_game_ui.h"

class Image;

// A face-down card that marks where a unit will stand while its card is being placed. Its id travels with the play, so
// that the unit that arrives can take its place.
class Placeholder : public AnimatedObject {
public:
	// What the opponent's placeholders carry.
	static constexpr int kOpponentsId = 999999;

	// Counts up from 0, over all matches.
	static int GetPlaceholderId();

	virtual int GetBoardIndex() const { return boardIndex; }

	// Whether its unit has arrived.
	virtual bool IsConnected() const { return false; }

	void SetBoardIndex(int index);
	void SetActive(bool active);

	// Shows the card back among the cosmetics, once it has loaded.
	Task<> SetCardBack(std::vector<CosmeticId> cosmetics);

	int uniqueId = 0;
	int boardIndex = 0;

	// The point of the world that it hurries to.
	Vector3 boardPosition;

	Ref<SceneObject> container;
	Ref<Image> card;

	FieldView Fields() const override;

protected:
	void OnUpdate() override;
};

// Stands on a monkey slot.
class MonkeyPlaceholder : public Placeholder {
public:
	int GetBoardIndex() const override;
	bool IsConnected() const override { return connectedMonkey.GetEntity() || connectedMonkey.WasDestroyed(); }

	Ref<InGameUI::Monkey> connectedMonkey;

	// By how many slots it makes room for another card.
	int offset = 0;
};

// Stands on the track, where its card's delay puts it.
class PlimpPlaceholder : public Placeholder {
public:
	int GetBoardIndex() const override;
	bool IsConnected() const override { return connectedPlimp.GetEntity() || connectedPlimp.WasDestroyed(); }

	Ref<InGameUI::Plimp> connectedPlimp;
	int delay = 0;
	bool immobile = false;
};
