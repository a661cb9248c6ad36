/*
 * Fills a panel with a title, a description and an icon, and places it beside the hovered object.
 * The position is worked out again in each late update while the panel is active, so it follows an
 * anchor that moves. All sums are in screen points, so lengths in canvas units are multiplied by
 * the canvas's scale first.
 */
#include "menus/widgets/tooltip.h"

#include "common/assets/resource_loader.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/screen.h"

REGISTER_KINDS(Tooltip);

namespace {

// In the canvas's units.
constexpr float kScreenMargin = 8;

Vector2 ScreenPointOf(const SceneObject& object)
{
	// Positions under a Canvas are taken as screen points already, and so is any position while
	// there is no main camera.
	const Camera* camera = object.FindAbove<Canvas>() ? nullptr : Camera::Main();
	return (camera ? camera->WorldToScreenPoint(object.WorldPosition()) : object.WorldPosition()).XY();
}

} // namespace

void Tooltip::OnHovered(bool hovered, SceneObject* parent, std::string title, std::string description,
	const SpriteReference& icon, std::optional<Vector3> newOffset)
{
	// The new offset is kept even when this call only hides the panel.
	offset = newOffset.value_or(offset);
	if (!hovered)
		return Hide();

	Show(parent, std::move(title), std::move(description), icon.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(icon, hoverIcon);
}

void Tooltip::OnHovered(bool hovered, SceneObject* parent, std::string title, std::string description, Sprite icon)
{
	if (!hovered)
		return Hide();

	Show(parent, std::move(title), std::move(description), static_cast<bool>(icon));
	hoverIcon->sprite = std::move(icon);
}

void Tooltip::Show(SceneObject* parent, std::string title, std::string description, bool hasIcon)
{
	hoverParent = parent;
	hoverObject->SetActive(true);
	hoverIcon->Object().SetActive(hasIcon);
	hoverTitle->SetText(std::move(title));
	hoverDescription->SetText(std::move(description));
	FollowAnchor();
}

void Tooltip::OnLateUpdate()
{
	// Hiding comes first, so that the check below does not follow an anchor that is gone.
	if (hoverParent.WasDestroyed())
		Hide();
	if (hoverObject->IsActive())
		FollowAnchor();
}

void Tooltip::FollowAnchor()
{
	if (!hoverParent)
		return;

	const float scale = Object().WorldScale().x;
	const Vector2 size = hoverObject->Size() * scale;
	const Vector2 pivot = hoverObject->rect.pivot;
	const Vector2 anchor = ScreenPointOf(*hoverParent);
	Vector2 point = anchor + offset.XY() * scale;

	// Without room above its anchor, it would cover it.
	if (offset.y > 0 && point.y + size.y * (1 - pivot.y) > Screen::Size().y - kScreenMargin * scale)
		point.y = anchor.y - offset.y * scale - size.y * (1 - pivot.y);
	for (const int axis : {0, 1}) {
		const float lowest = kScreenMargin * scale + size[axis] * pivot[axis];
		const float highest = Screen::Size()[axis] - kScreenMargin * scale - size[axis] * (1 - pivot[axis]);
		// The lower bound is applied last: a panel too large for the screen keeps its left or
		// bottom edge at the margin and runs out at the other side.
		point[axis] = std::max(lowest, std::min(point[axis], highest));
	}
	hoverObject->SetWorldPosition(WithZ(point));
}
