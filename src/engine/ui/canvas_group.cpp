/*
 * Walks from the object itself up through its parents until an enabled group denies the asked
 * permission; a group that is disabled or allows it cannot overrule a denial higher up.
 */
#include "engine/ui/canvas_group.h"

REGISTER_KINDS(CanvasGroup);

namespace {

bool AllGroupsAllow(const SceneObject* object, bool CanvasGroup::* permission)
{
	for (; object; object = object->Parent()) {
		const auto* group = object->GetComponent<CanvasGroup>();
		if (group && group->IsEnabled() && !(group->*permission))
			return false;
	}
	return true;
}

} // namespace

bool CanvasGroup::AllowsInteraction(const SceneObject& object)
{
	return AllGroupsAllow(&object, &CanvasGroup::interactable);
}

bool CanvasGroup::AllowsPointer(const SceneObject& object)
{
	return AllGroupsAllow(&object, &CanvasGroup::blocksPointer);
}
