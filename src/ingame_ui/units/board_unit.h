#pragma once

#include "data/cards.h"
#include "ingame_ui/units/keyword_icons.h"
#include "ingame_ui/units/target.h"

// What stands on the play field, which chooses its place: a monkey, a Plimp or a trap. Leave its object unturned and
// unscaled; the template turns its own parts towards the camera.
class BoardUnit : public Target {
public:
	using Target::GetPosition;
	Vector3 GetPosition() const override;

	// These end when the next record may play. The play field removes the view later.
	virtual Task<> Killed() = 0;
	virtual Task<> Expired() = 0;

	// It counts as killed and is hidden at once; its effect "Vanish" marks the place.
	void Vanish();

	// -1 until it is placed.
	int boardIndex = -1;

	// Where its anchor lies in the world.
	Vector3 boardPosition;
	bool killed = false;

	Ref<Image> figure;

	// How far above its feet it is aimed at.
	float aimHeight = 0.2f;

	FIELDS_WITH_BASE(Target, figure, aimHeight)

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

	FIELDS_WITH_BASE(BoardUnit, keywordIcons)

protected:
	void ShowVariables() override;

	// Throws std::invalid_argument when the card's art is of another kind.
	template <class Art>
	static const Art& ArtOf(const CardData& data)
	{
		const auto* art = dynamic_cast<const Art*>(data.cardArtData);
		if (!art)
			throw std::invalid_argument("The card " + data.name + " has the wrong kind of art");
		return *art;
	}

	// Takes on another card's name, figure and starting values.
	Task<> Become(const CardData& newCard, const SpriteReference& picture);

	// One of the card's own sounds, if it has it.
	void PlaySound(const AudioData* AudioCardData::* sound) const;

	const CardData* card = nullptr;
};
