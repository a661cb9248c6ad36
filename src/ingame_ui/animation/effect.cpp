/*
 * Places effects in the scene, destroys them when their time is up, and finds the records that
 * events name. Placing and waiting are separate tasks, so a caller can use either alone. The
 * lookups all end in FindOrReport, which shares one set of messages already logged.
 */
#include "ingame_ui/animation/effect.h"

#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "data/all_data.h"
#include "engine/core/global_state.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/follow_parent.h"
#include "ingame_ui/animation/task_utils.h"

#include <fmt/format.h>
#include <set>

REGISTER_KINDS(Effect);

namespace {

constexpr int64_t kNoKey = -1;

std::set<std::string> reportedRecords;
const GlobalState kReportedRecords([] { reportedRecords.clear(); });

template <class T>
const T* FindOrReport(const T* found, std::string_view what, int64_t key)
{
	// A key of -1 means that no record was named, so its absence is not logged.
	if (found || key == kNoKey)
		return found;

	const std::string message = fmt::format("There is no {} with the id {}", what, key);
	// The whole message is the entry, so a missing effect 7 and a missing marker 7 are each
	// logged.
	if (reportedRecords.insert(message).second)
		QMDebug::LogError(message);
	return nullptr;
}

} // namespace

void Effect::OnUpdate()
{
	currentDuration += Clock::DeltaTime();
	if (currentDuration >= duration)
		Object().Destroy();
}

Task<Ref<SceneObject>> PlaceEffect(const EffectData& effect, Ref<SceneObject> root, bool flip)
{
	const TemplatePtr loaded = co_await ResourceLoader::LoadAsync(effect.effect);
	// The root may be destroyed while the template loads, so it is checked after the wait. The
	// effect is held by reference and read again below, so it must outlive the task.
	if (!loaded || !root)
		co_return nullptr;

	SceneObject& copy = Instantiate(*loaded);
	if (effect.constrainToParentPosition)
		copy.AddComponent<FollowParent>().SetParent(root);
	if (flip)
		Flipper::FlipAll(copy);
	// The copy has no parent, so its local pose is its pose in the world. It is set whether or not
	// the copy also follows the root.
	copy.localPosition = root->WorldPosition();
	copy.localRotation = root->WorldRotation();
	copy.localScale = root->WorldScale();
	co_return copy;
}

Task<> WaitForEffect(const EffectData& effect)
{
	// From seconds to whole milliseconds: 1.25 becomes 1250, and any fraction left is cut off.
	return TaskUtils::DelayBasedOnGameTime(static_cast<int>(effect.delay * 1000));
}

const EffectData* ShownRecords::FindEffect(int64_t effectKey)
{
	return FindOrReport(AllData::Get().allEffectData.allEffects.Find(effectKey), "effect", effectKey);
}

const AnimationObject* ShownRecords::FindAnimation(int64_t animationKey)
{
	return FindOrReport(AllData::Get().allAnimationData.allAnimations.Find(animationKey), "animation", animationKey);
}

const InfoObjectData* ShownRecords::FindInfo(int64_t infoDataId)
{
	return FindOrReport(AllData::Get().allInfoData.allInfo.Find(infoDataId), "info", infoDataId);
}

const MarkerData* ShownRecords::FindMarker(int markerId)
{
	return FindOrReport(AllData::Get().allMarkerData.allMarkers.Find(markerId), "marker", markerId);
}

const MessageData* ShownRecords::FindMessage(int messageId)
{
	return FindOrReport(AllData::Get().allMessageData.allMessages.Find(messageId), "message", messageId);
}
