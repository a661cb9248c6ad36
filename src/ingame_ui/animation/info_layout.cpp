#include "ingame_ui/animation/info_layout.h"

#include "common/assets/resource_loader.h"
#include "data/card_text_converter.h"
#include "engine/scene/templates.h"
#include "ingame_ui/animation/effect.h"

REGISTER_KINDS(InfoBox, InfoLayout);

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
	const Ref<SceneObject> container = anchoredLeft ? leftContainer : rightContainer;

	for (const InfoObjectData* info : VisibleInfos(infoDatas)) {
		InfoBox* box = FindBox(info->uniqueId);
		if (!box) {
			const TemplatePtr boxTemplate = co_await ResourceLoader::LoadAsync(info->infoTemplate);
			if (!Exists() || request != ownRequest)
				co_return;
			if (!boxTemplate)
				continue;
			box = infoObjects.emplace_back(Instantiate(*boxTemplate, container).GetComponent<InfoBox>());
		}

		box->SetInfoText(CardTextConverter::ConvertTitle(info->infoTitleKey, variables),
			CardTextConverter::ConvertTitle(info->infoDiscriptionKey, variables), info->roundDuration, info->icon,
			info->uniqueId);
		box->Object().SetParent(container);
		box->Object().SetAsLastSibling();
		box->Object().SetActive(true);
	}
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
