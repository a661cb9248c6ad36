#pragma once

#include "simulation/objects/variable_object.h"

struct CardData;
struct PlayfieldIndexParameterMetaData;

namespace Simulation {

// A card in a deck, in a hand or on offer. It carries the card triggers of its record; the unit that it
// may become is another object. What playing it costs and does is all up to those triggers.
class Card final : public TriggeredObject {
public:
	static constexpr KindRange kKinds = ObjectKind::Card;

	Card(Player& player, Cosmetics cosmetics) : TriggeredObject(player, ObjectKind::Card, std::move(cosmetics)) {}

	void SetData(const CardData& cardData);

	bool CanPlay();
	bool DoesPlayCardRequiresTarget();
	TargetIds GetPlayTargets();
	TargetIds GetPlayTargets(const Candidates& allUnits);

	// The two steps of a play: both screens are shown the card, and then its triggers run.
	void RevealAndSpendCharge(int chargesRemaining, const PlayfieldIndexParameterMetaData& drop);
	void Play(VariableObject* target, int playFieldIndex, int placeholderId);

	// A doubled power plays twice, the second time only where that is still possible.
	void PlayAsOftenAsDue(VariableObject* target, const PlayfieldIndexParameterMetaData& drop);

	// How much the AI likes to play it, and to put its monkey in a slot.
	float GetPlayWeight(Player& player, Player& opponent, VariableObject* target);
	float GetPlacementWeight(Player& player, Player& opponent, VariableObject* target, int index);

	bool HasInfo(int64_t infoId) const override;

	const CardData* data = nullptr;

	// A doubled power is at its second play, which has been paid for.
	bool repeats = false;

private:
	bool CanPlayOn(VariableObject* target);
};

} // namespace Simulation
