/*
 * Fills and places the boxes that explain a card's keywords. ShowInfo hides the boxes on hand,
 * filters the ids, then reuses or loads a box for each record and hangs it in a container beside
 * the card or below it. Loading suspends it, so a request number shared with HideInfo lets a newer
 * call end an older one. RaisesIntoView works apart from this and fits its own object to the
 * screen after every frame.
 */
#include "ingame_ui/animation/info_layout.h"

#include "common/assets/resource_loader.h"
#include "data/card_text_converter.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/screen.h"
#include "engine/scene/templates.h"
#include "engine/ui/layout.h"
#include "ingame_ui/animation/effect.h"

REGISTER_KINDS(InfoBox, InfoLayout, RaisesIntoView);

namespace {

// The records of the ids, each once, without those that another of them hides.
std::vector<const InfoObjectData*> VisibleInfos(const std::vector<int64_t>& ids)
{
	std::vector<const InfoObjectData*> infos;
	for (const int64_t id : ids) {
		const InfoObjectData* info = ShownRecords::FindInfo(id);
		if (info && std::ranges::count(infos, info) == 0)
			infos.push_back(info);
	}
	// Walks a copy, since erasing from the list under the loop would invalidate its iterators. A
	// record that is already hidden still hides its own: if A hides B and B hides C, only A stays.
	for (const InfoObjectData* info : std::vector(infos))
		std::erase(infos, info->hideInfoFor);
	return infos;
}

} // namespace

void InfoBox::SetInfoText(
	const std::string& name, const std::string& info, int duration, const SpriteReference& image, int64_t infoId)
{
	id = infoId;
	title->SetText(name);
	text->SetText(info);
	ResourceLoader::LoadSpriteFromSpriteReference(image, icon);
	if (!delay)
		return;

	delay->SetText(std::to_string(duration));
	delay->Object().Parent()->SetActive(duration >= 0);
}

Task<> InfoLayout::ShowInfo(std::vector<int64_t> infoDatas, VariableMap variables, bool anchoredLeft)
{
	HideInfo();
	const int ownRequest = request;
	const Ref<SceneObject> container = ContainerFor(anchoredLeft);

	for (const InfoObjectData* info : VisibleInfos(infoDatas)) {
		InfoBox* box = FindBox(info->uniqueId);
		if (!box) {
			const TemplatePtr boxTemplate = co_await ResourceLoader::LoadAsync(info->infoTemplate);
			// While the template loads, the component may be destroyed, or ShowInfo or HideInfo
			// called again. Going on would then add a box to the newer set.
			if (!Exists() || request != ownRequest)
				co_return;
			if (!boxTemplate)
				continue;
			box = infoObjects.emplace_back(Instantiate(*boxTemplate, container).GetComponent<InfoBox>());
		}

		box->SetInfoText(CardTextConverter::ConvertTitle(info->infoTitleKey, variables),
			CardTextConverter::ConvertTitle(info->infoDiscriptionKey, variables), info->roundDuration, info->icon,
			info->uniqueId);
		// A reused box may hang in another container. Moving each one last puts the boxes in the
		// order of the ids.
		box->Object().SetParent(container);
		box->Object().SetAsLastSibling();
		box->Object().SetActive(true);
	}
}

// Below the card they begin at one of its edges, and lead away from the nearer side of the screen.
SceneObject* InfoLayout::ContainerFor(bool anchoredLeft) const
{
	if (!opensBelow || !belowContainer)
		return anchoredLeft ? leftContainer : rightContainer;
	belowContainer->rect.pivot.x = anchoredLeft ? 1.f : 0.f;
	belowContainer->localPosition.x = Object().Size().x * (anchoredLeft ? 0.5f : -0.5f);
	return belowContainer;
}

void InfoLayout::HideInfo()
{
	++request;
	for (const InfoBox* box : infoObjects) {
		if (box)
			box->Object().SetActive(false);
	}
}

InfoBox* InfoLayout::FindBox(int64_t id) const
{
	const auto found = std::ranges::find_if(infoObjects, [&](const InfoBox* box) { return box && box->id == id; });
	return found == infoObjects.end() ? nullptr : found->Get();
}

void RaisesIntoView::OnLateUpdate()
{
	constexpr float kMargin = 8;
	const Camera* camera = Object().FindAbove<Canvas>() ? nullptr : Camera::Main();
	const auto heightOf = [&](Vector3 corner) { return camera ? camera->WorldToScreenPoint(corner).y : corner.y; };

	// The layout and the resting pose come before measuring, or the last frame's lift and scale
	// would be measured too.
	Layout::Arrange(Object());
	Object().localPosition.y = hangsAt;
	Object().localScale = Vector3::kOne;
	const auto [bottomLeft, topLeft, topRight, bottomRight] = Object().WorldCorners();
	const float top = heightOf(topLeft), height = top - heightOf(bottomLeft);
	if (height <= 0)
		return;

	const float scale = std::min(1.f, (Screen::Size().y - 2 * kMargin) / height);
	// On a screen 1000 high, a top at 300 and a height of 400 put the lower edge at -100, so 108
	// are missing. The next line turns them into 108/400 of the object's own height.
	const float missing = std::max(0.f, kMargin - (top - height * scale));
	Object().localPosition.y += missing / height * Object().Size().y;
	Object().localScale = Vector3::kOne * scale;
}
