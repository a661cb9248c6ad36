#pragma once

#include "data/match_records.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/units/board_unit.h"

// A trap on an anchor of the track, which it may share with a Plimp.
class InGameUI::Trap : public BoardUnit {
public:
	using BoardUnit::Init;

	// Throws std::invalid_argument for a trap without art.
	void Init(PlayerUI& player, ObjectId id, const TrapData& trapData, bool flipEntities);

	// Takes on another trap's starting values, and keeps its own looks.
	Task<> UpdateData(const TrapData& data);

	std::string GetName() const override { return artData->trapLocsKey + ".Name"; }
	Task<> Killed() override;
	Task<> Expired() override;

	const TrapData* trapData = nullptr;
	const TrapArtData* artData = nullptr;

	// A trap's art lists no effects, so its template does.
	std::vector<const EffectData*> effects;

	FIELDS_WITH_BASE(BoardUnit, effects)
};
