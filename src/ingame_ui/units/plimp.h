#pragma once

#include "ingame_ui/board/track_path.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/units/board_unit.h"
#include "ingame_ui/units/plimp_ui.h"

class HeroUI;
class PlimpGroupingController;

// A Plimp on its track.
class InGameUI::Plimp : public CardUnit {
public:
	using CardUnit::Init;

	// Throws std::invalid_argument for a card without a Plimp's art.
	void Init(PlayerUI& player, ObjectId id, const PlimpCardData& cardData, std::vector<CosmeticId> cosmetics, bool flipEntities);

	// It became another Plimp. Without a card nothing changes.
	Task<> UpdateData(const PlimpCardData* data);

	Task<> UpdateVariable(VariableId variable, int value, int change) override;
	Task<> Killed() override;
	Task<> Expired() override;

	// Whether it is about to strike, and for how much.
	bool CanAttack() const;
	int GetDamage() const;

	// Shows what would be left of it after a monkey's attack.
	void SetIncomingDamage(const IncomingShot& shot);
	void ClearIncomingDamage();

	// It walks the path, unless it is attacking.
	void SetPath(SplineClone spline);

	// The two steps of its attack, which board/plimp_attack.cpp holds.
	Task<> TransitionToStaging(HeroUI* hero);
	Task<> TransitionToTarget(HeroUI* hero, float haste = 1);

	const PlimpCardData* cardData = nullptr;
	const PlimpArtData* artData = nullptr;

	// A blocker stands on its anchor, and it stays there.
	bool lockInPlace = false;
	Ref<PlimpGroupingController> groupingController;

	// From the start of its attack on.
	bool attacking = false;

	// Whole paths in a second.
	float travelSpeed = 4;

	Ref<PlimpUI> plimpUI;

	FIELDS_WITH_BASE(CardUnit, plimpUI)

protected:
	Task<> UpdateEffects(const ViewVariables& values) override;
	void ShowVariables() override;
	void OnUpdate() override;

private:
	std::vector<int> Marks() const;
	Task<> Leave(std::string_view trigger, const EffectData* effect);
	Task<> TravelTowards(HeroUI* hero, float speed, float endPoint);

	std::optional<SplineClone> pathSpline;
	float pathTime = 0;

	// Where its attack began, and the time on its art's travel curve.
	Vector3 startingPosition;
	float currentTravelOffset = 0;

	// How much each has added to the extra damage that it takes from a hit.
	std::vector<int> marks;
};
