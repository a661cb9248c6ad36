#pragma once

#include "engine/text/text.h"

class ViewVariables;

// What a monkey's attack does to a Plimp.
struct IncomingShot {
	int damage = 0;
	int attackCount = 1;
	bool piercesArmor = false;

	// One more hit, for a Plimp that has delay left.
	int damageIfDelayed = 0;
};

// What it would leave of it.
struct DamagePreview {
	// Each mark on the Plimp adds a hit of its own to every hit.
	static DamagePreview Of(const ViewVariables& plimp, std::span<const int> marks, const IncomingShot& shot);

	int health = 0;
	int shield = 0;

	// The attack gets past the shield, and the armour does not count.
	bool piercesArmor = false;
};

// The labels that show such a preview on the Plimp.
class PlimpUI : public Component {
public:
	void SetIncomingDamage(const DamagePreview& preview, const ViewVariables& plimp) const;
	void ClearIncomingDamage() const { incomingDamageObject->SetActive(false); }

	// Holds all the others.
	Ref<SceneObject> incomingDamageObject;
	Ref<Text> incomingDamage;
	Ref<SceneObject> deathSymbol;
	Ref<SceneObject> shieldLeftObject;
	Ref<Text> shieldLeft;
	Ref<SceneObject> shieldDestroyed;
	Ref<SceneObject> armorDestroyed;

	// Of a number that would fall.
	Color lossColour = {1, 0, 0, 1};

	FIELDS(incomingDamageObject, incomingDamage, deathSymbol, shieldLeftObject, shieldLeft, shieldDestroyed, armorDestroyed,
		lossColour)

private:
	void Write(Text& text, int left, int before) const;
};
