#pragma once

#include "common/records/asset_references.h"
#include "data/variable_id.h"
#include "engine/graphics/image.h"
#include "engine/text/text.h"

struct MatchEffectData;
struct MatchEffectId;

// The record of an effect that players are told about; null for any other id.
const MatchEffectData* FindShownEffect(int id);

// Those that the opponent lacks.
std::vector<MatchEffectId> OnlyOwnEffects(const std::vector<MatchEffectId>& own, const std::vector<MatchEffectId>& opponents);

// With its numbers filled in. A match may have changed some of them.
std::string DescribeEffect(const MatchEffectData& effect, const VariableMap& changes = {}, bool isOwn = false);

// One row of a list of effects or items.
class InfoPopup : public Component {
public:
	// An effect that both players have is mirrored. One that only the local player has is told as theirs.
	enum class Sides { One, Mirrored, Own };

	// An empty title takes no room.
	void Init(std::string titleText, std::string descriptionText, const SpriteReference& icon, Sides sides = Sides::One);

	// A copy of this row that shows the effect.
	InfoPopup& AddRow(
		SceneObject& parent, const MatchEffectData& effect, const VariableMap& changes = {}, Sides sides = Sides::One) const;

	Ref<Image> image;
	Ref<Text> title;
	Ref<Text> description;
	Ref<SceneObject> mirrored;

	FIELDS(image, title, description, Optional(mirrored))
};
