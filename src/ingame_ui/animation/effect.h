#pragma once

#include "data/effects.h"
#include "engine/scene/scene_object.h"

// Destroys its object after so many seconds of game time. An effect that is played once carries one.
class Effect : public Component {
public:
	float duration = 1;

	FIELDS(duration)

protected:
	void OnUpdate() override;

private:
	float currentDuration = 0;
};

// Makes the effect's template as a root of the scene, with the pose that the root has in the world; mirrored for the far
// side. Null when there is no template, or the root was destroyed during the load.
Task<Ref<SceneObject>> PlaceEffect(const EffectData& effect, Ref<SceneObject> root, bool flip);

// How long the screen waits after starting it.
Task<> WaitForEffect(const EffectData& effect);

// The records that events name. A key of -1 gives null; so does one that the catalogue lacks, which is logged once.
namespace ShownRecords {

const EffectData* FindEffect(int64_t effectKey);
const AnimationObject* FindAnimation(int64_t animationKey);
const InfoObjectData* FindInfo(int64_t infoDataId);
const MarkerData* FindMarker(int markerId);
const MessageData* FindMessage(int messageId);

} // namespace ShownRecords
