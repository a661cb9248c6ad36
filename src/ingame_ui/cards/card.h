#pragma once

#include "data/cards.h"
#include "data/ids.h"
#include "ingame_ui/animation/animated_object.h"
#include "ingame_ui/animation/variable_modifiers.h"
#include "ingame_ui/cards/hand_card_spacer.h"

class ColliderButton;
class Image;
class InfoLayout;
class QM_TextUI;

namespace Cards {

// The view of one card, wherever one is shown. It keeps its texts, badges and infos in step with its variables, and
// changes nothing in a match. CardBuilder makes one. At scale 1 it is kSize large, and faces -z.
class Card : public HighlightableObject {
public:
	static constexpr Vector2 kSize = {1.16f, 1.62f};

	using HighlightableObject::Init;
	void Init(ObjectId objectId, const CardData& data, std::vector<CosmeticId> ownersCosmetics);

	// The title and the icons stay as they are.
	void UpdateData(const CardData& data);

	// Several at once show no change; a single one does.
	void UpdateVariables(const VariableMap& changedVariables);
	void UpdateVariable(VariableId variable, int value);
	void AddVariable(VariableId variable, int value);

	// A variable that the card lacks reads as 0.
	const VariableMap& GetVariables() const { return variables.Current(); }
	bool HasVariable(VariableId variable) const { return variables.Has(variable); }
	int GetInt(VariableId variable) const { return variables.Get(variable); }
	bool GetBool(VariableId variable) const { return GetInt(variable) != 0; }
	float GetFloat(VariableId variable) const { return static_cast<float>(GetInt(variable)) / FloatVariableModifier; }

	void HideCard(bool hidden);

	// The opponent points at it.
	void Highlight() { SetBool("Hover", true); }
	void ClearHighlight() { SetBool("Hover", false); }

	// It is in the deck that a menu shows.
	void SetGlow() { SetBool("CardInDeck", true); }
	void ClearGlow() { SetBool("CardInDeck", false); }

	// Says on the raised card why it cannot be played; an empty key says nothing.
	void SetRefusal(const std::string& locsKey);

	// Draws the eye to that. Returns whether it is there to be seen.
	bool PointAtRefusal();

	void AddInfoObject(ObjectId infoId, int64_t infoDataId) { activeInfos[infoId] = infoDataId; }
	void RemoveInfoObject(ObjectId infoId) { activeInfos.erase(infoId); }

	// Those of its keywords and states, then the attached ones; each once.
	std::vector<int64_t> GetActiveInfos(bool collectionScreen) const;
	void ShowInfos(const std::vector<int64_t>& infoIds, bool anchoredLeft);
	void HideInfos();

	Task<> ShowMarker(int markerId);
	void HideMarkers();

	// Whether its markers are seen, while it has any.
	void ToggleMarkers(bool shown);

	// A key of -1 is no cue. The tasks end when the next record may play.
	Task<> PlayAnimation(int64_t animationKey);
	Task<> PlayEffect(int64_t effectKey);
	Task<> PlayEffect(const EffectData* effect, VariableMap effectVariables);

	// The descendant of that name, or else the card's own object.
	SceneObject& GetRoot(std::string_view rootName) const;

	// Replaces the one that it had.
	HandCardSpacer& AddHandSpacer();
	HandCardSpacer* GetHandCardSpacer() const { return handSpacer; }

	// Default for a card that is no object of a match.
	ObjectId id;
	const CardData* cardData = nullptr;
	bool inMatch = false;
	std::vector<CosmeticId> cosmetics;
	Ref<HandCardSpacer> handSpacer;

	// All that is seen. The spacers move this, and not the card's own object.
	Ref<SceneObject> graphics;
	Ref<SceneObject> transformContainer;
	Ref<Image> illistration;
	Ref<Image> cardBack;
	Ref<ColliderButton> cardBtn;
	Ref<InfoLayout> layout;

	// The cost's currency, bright while it can be paid, and dull in its place when it cannot.
	Ref<Image> costIcon;
	Ref<Image> usedCostIcon;

	// What stands beside the cost, in its currency's colour.
	Ref<QM_TextUI> extraResourcesText;
	Ref<QM_TextUI> titleText;
	Ref<QM_TextUI> descriptionText;
	Ref<QM_TextUI> classTypeText;
	Ref<QM_TextUI> refusalText;
	Ref<Image> cardClassIcon;
	Ref<Image> cardHeroIcon;

	FieldView Fields() const override;

protected:
	// Writes the line that names its type.
	virtual void SetClassName();
	virtual void UpdateDisplay();

	void OnDestroy() override { HideMarkers(); }

private:
	void UpdateCostDisplay();
	void SetHeroIcon();
	std::string Description() const;

	ViewVariables variables;
	VariableModifiers variableModifiers;
	OrderedMap<ObjectId, int64_t> activeInfos;
	std::vector<Ref<SceneObject>> markers;
	std::optional<bool> showsPlimptonium;
};

class MonkeyCard : public Card {
protected:
	void SetClassName() override;
};

class PlimpCard : public Card {
protected:
	void SetClassName() override;
};

class PowerCard : public Card {
protected:
	void SetClassName() override;
};

// A card whose face is not known.
class EmptyCard : public Card {
protected:
	void UpdateDisplay() override {}
};

} // namespace Cards
