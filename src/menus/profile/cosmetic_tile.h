#pragma once

#include "common/localisation/localised_text.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"

struct CosmeticObject;
struct HeroData;

// The one that the cosmetic is made for. Null where it suits them all.
const HeroData* OnlyHeroOf(const CosmeticObject& cosmetic);

// Shows that hero's sign.
void ShowHeroSign(const CosmeticObject& cosmetic, Image& sign);

// An avatar or an emote in a picker, as a "kit/tile" under the name of its record.
class CosmeticTile : public Button {
public:
	struct Marks {
		bool selected = false;
		bool locked = false;
		bool inUse = false;
		bool isNew = false;
	};

	// A cosmetic without a picture keeps that of the template.
	void Init(const CosmeticObject& shown);
	void Mark(Marks marks);

	const CosmeticObject& Cosmetic() const { return *cosmetic; }

	Ref<Image> picture;
	Ref<QM_TextUI> label;
	Ref<SceneObject> tick;
	Ref<SceneObject> newPip;
	Ref<Image> heroSign;

	FIELDS_WITH_BASE(Button, picture, label, tick, newPip, heroSign)

private:
	const CosmeticObject* cosmetic = nullptr;
};
