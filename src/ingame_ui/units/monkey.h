#pragma once

#include "ingame_ui/screen/in_game_ui.h"
#include "ingame_ui/units/board_unit.h"

class ClientBridge;

// A monkey in its slot.
class InGameUI::Monkey : public CardUnit {
public:
	using CardUnit::Init;

	// Throws std::invalid_argument for a card without a monkey's art.
	void Init(ClientBridge& bridge, PlayerUI& player, ObjectId id, const MonkeyCardData& cardData,
		std::vector<CosmeticId> cosmetics, bool flipEntities);

	// It became another monkey. Without a card nothing changes.
	Task<> UpdateData(const MonkeyCardData* data);

	Task<> UpdateVariable(VariableId variable, int value, int change) override;
	Task<> UseAbility(int abilityId, int64_t animationKey, int64_t effectKey, Target* target) override;
	Task<> Killed() override;
	Task<> Expired() override { return Killed(); }

	// For the monkey that takes its slot. It counts as killed and hears no pointer, but is seen until it has gone.
	void MakeWay();

	bool HasAmmo() const { return GetBool(VariableId::CurrentAmmo) || GetBool(VariableId::TempAmmo); }
	int GetAmmoCount() const { return GetInt(VariableId::CurrentAmmo) + GetInt(VariableId::TempAmmo); }

	// Whether it may show that it can shoot.
	void ToggleReadyVFX(bool on);

	Event<Monkey&> onGrabbedMonkey;

	const MonkeyCardData* cardData = nullptr;
	const MonkeyArtData* artData = nullptr;

	// The way that its slot faces; its aim is measured from there.
	Vector3 startingDirection;

	// By how many slots it makes room for a card that is being placed.
	int offset = 0;

	// It came after the last legal actions, so that they cannot say whether it may attack.
	bool isNew = true;

protected:
	void ShowVariables() override;

	// It hurries to its boardPosition.
	void OnUpdate() override;

private:
	void ShowReadiness();

	bool ownMonkey = false;
	bool readyVFX = true;
};
