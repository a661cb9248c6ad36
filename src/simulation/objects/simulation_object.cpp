/*
 * Gives each object its id and its slot in the match's registry. The id is the index at which the
 * constructor appends the object, so destroying one blanks its slot instead of erasing it, which
 * would shift every later id.
 */
#include "simulation/objects/simulation_object.h"

#include "simbridge/events/attachment_events.h"
#include "simulation/match/match_simulator.h"

#include <limits>

namespace {

ObjectId NextSimObjectId(const MatchSimulator& sim)
{
	// Checked before the append: with 32767 objects listed the next still gets id 32767, with
	// 32768 it throws.
	if (sim.simObjects.size() > std::numeric_limits<int16_t>::max())
		throw MatchError("The match has run out of object ids");
	return ObjectId(static_cast<int>(sim.simObjects.size()));
}

} // namespace

SimulationObject::SimulationObject(MatchSimulator& sim, ObjectKind kind) : sim(sim), id(NextSimObjectId(sim)), kind(kind)
{
	sim.simObjects.push_back(this);
}

void SimulationObject::Destroy()
{
	sim.simObjects[id.value] = nullptr;
}

bool SimulationObject::IsDestroyed() const
{
	return sim.simObjects[id.value] == nullptr;
}

PlayerObject::PlayerObject(Simulation::Player& player, ObjectKind kind) : SimulationObject(player.sim, kind), player(player) {}

ObjectId PlayerObject::AddInfo(int64_t infoDataId)
{
	InfoObject& added = sim.Create<InfoObject>(sim, infoDataId);
	info.push_back(&added);
	sim.AddSimEvent(AddInfoEvent{player.playerIndex, id, added.id, infoDataId});
	return added.id;
}

void PlayerObject::RemoveInfo(ObjectId infoObjectId)
{
	sim.AddSimEvent(RemoveInfoEvent{player.playerIndex, id, infoObjectId});
	// Only the listing ends here; the marker itself keeps its registry slot.
	std::erase_if(info, [&](const InfoObject* marker) { return marker->id == infoObjectId; });
}
