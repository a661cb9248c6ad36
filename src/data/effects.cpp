/*
 * Converts animation times and finds effects, infos, markers and messages by name. The name
 * look-ups are static and go through AllData::Get, so their result depends on which data is
 * installed when they are called.
 */
#include "data/effects.h"

#include "data/all_data.h"

#include <cmath>

REGISTER_KINDS(EffectData, AnimationObject, InfoObjectData, MarkerData, MessageData);

int AnimationObject::AnimDuration() const
{
	// A duration of 0.0625 seconds is 62.5 milliseconds and gives 62.
	return static_cast<int>(std::floor(animDuration * 1000.0f));
}

const EffectData* AllEffectData::GetEffectWithName(std::string_view name)
{
	return AllData::Get().allEffectData.allEffects.FindOrLog(name, "Effect not found!: ");
}

const InfoObjectData* AllInfoData::GetInfoObjecttWithName(std::string_view name)
{
	return AllData::Get().allInfoData.allInfo.FindOrLog(name, "Info not found!: ");
}

const MarkerData* AllMarkerData::GetMarkerWithName(std::string_view name)
{
	return AllData::Get().allMarkerData.allMarkers.FindOrLog(name, "Info not found!: ");
}

const MessageData* AllMessageData::GetMessageWithName(std::string_view name)
{
	return AllData::Get().allMessageData.allMessages.FindOrLog(name, "Info not found!: ");
}
