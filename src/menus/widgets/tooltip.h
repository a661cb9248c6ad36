#pragma once

#include "common/localisation/localised_text.h"
#include "common/records/asset_references.h"
#include "engine/graphics/image.h"

// A panel that tells about whatever is hovered, and stays beside it. It lies on a canvas; its template is "widgets/tooltip".
class Tooltip : public Component {
public:
	// The anchor may be on a canvas or in the world. The texts are shown as given. An offset stays for later calls.
	void OnHovered(bool hovered, SceneObject* parent, std::string title, std::string description, const SpriteReference& icon,
		std::optional<Vector3> newOffset = {});
	void OnHovered(bool hovered, SceneObject* parent, std::string title, std::string description, Sprite icon);
	void Hide() { hoverObject->SetActive(false); }

	Ref<SceneObject> hoverObject;
	Ref<QM_TextUI> hoverTitle;
	Ref<QM_TextUI> hoverDescription;
	Ref<Image> hoverIcon;

	// From the anchor, in the canvas's units. The panel hangs below it where there is no room above, and never leaves the screen.
	Vector3 offset = {0, 1.5f, 0};

	FIELDS(hoverObject, hoverTitle, hoverDescription, hoverIcon, offset)

protected:
	void OnLateUpdate() override;

private:
	void Show(SceneObject* parent, std::string title, std::string description, bool hasIcon);
	void FollowAnchor();

	Ref<SceneObject> hoverParent;
};
