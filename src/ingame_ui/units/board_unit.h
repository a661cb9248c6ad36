#pragma once

#include "data/cards.h"
#include "ingame_ui/units/target.h"

class Image;
class KeywordIcons;

// What stands on the play field, which chooses its place: a monkey, a Plimp or a trap. Leave its object unturned and
// unscaled; the template turns its own parts towards the camera.
class BoardUnit : public Target {
public:
	using Target::GetPosition;
	Vector3 GetPosition() const override;

	// These end when the next record may play. The play field removes the view later.
	virtual Task<> Killed() = 0;
	virtual Task<> Expired() = 0;

	// -1 until it is placed.
	int boardIndex = -1;

	// Where its anchor lies in the world.
	Vector3 boardPosition;
	bool killed = false;

	Ref<Image> figure;

	FieldView Fields() const override;

protected:
	void InitUnit(PlayerUI& owner, ObjectId objectId, const VariableObjectData& data, const SpriteReference& picture,
		std::vector<const EffectData*> effects, bool flip);
};

// A unit that was made from a card, and shows its keywords.
class CardUnit : public BoardUnit {
public:
	std::string GetName() const override { return card->cardArtData->TitleKey(); }
	const CardData* GetCardData() const { return card; }

	// The ids of the card's infos for the present variables, then of those that were attached.
	std::vector<int64_t> GetActiveInfos(bool collectionScreen = false) const;

	std::vector<CosmeticId> cosmetics;

	Ref<KeywordIcons> keywordIcons;

	FieldView Fields() const override;

protected:
	void ShowVariables() override;

	// Takes on another card's name, figure and starting values.
	Task<> Become(const CardData& newCard, const SpriteReference& picture);

	// One of the card's own sounds, if it has it.
	void PlaySound(const AudioData* AudioCardData::* sound) const;

	const CardData* card = nullptr;
};
