/*
 * Shows a player's consumables as a centred row and marks which of them can be used. The belt
 * creates a ConsumableUI from its template, passes the view's press and hover events on as its
 * own, and hands out new slots whenever one is added or removed. Each view glides to its slot by
 * itself, with its container and its icon eased separately so that the icon can be locked
 * elsewhere. The usable flags change only when UpdateConsumables is called.
 */
#include "ingame_ui/halves/consumable_belt.h"

#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/collider_button.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/input/action_checks.h"

REGISTER_KINDS(ConsumableUI, ConsumableBeltUI);

namespace {

constexpr float kRegularLerpDuration = 0.2f;
constexpr float kFastLerpDuration = 0.05f;
constexpr float kAboveBelt = 0.08f;

} // namespace

FIELDS_OF(ConsumableUI, HighlightableObject, graphics, transformContainer, consumableBtn, Optional(sprite), Optional(titleText),
	Optional(descriptionText), hoverRise)

void ConsumableUI::Init(ObjectId objectId, const ConsumableData& data)
{
	HighlightableObject::Init();
	id = objectId;
	variableModifiers.Gather(Object());
	Listen(consumableBtn->OnMouseDown, [this] { onGrabbedConsumable(*this); });
	Listen(consumableBtn->OnHovered, &ConsumableUI::OnHovered);

	if (titleText)
		titleText->SetText(LocalizationManager::Instance().GetText(data.artData->consumableTitle));
	if (sprite)
		ResourceLoader::LoadSpriteFromSpriteReference(data.artData->consumableIcon, sprite);
	UpdateData(data);
}

void ConsumableUI::UpdateData(const ConsumableData& data)
{
	// Only the address is kept, so the data has to outlive the view. AddConsumable passes an entry
	// of AllData.
	consumableData = &data;
	variables.Reset(data.AllVariables());
	UpdateDisplay();
}

void ConsumableUI::UpdateVariables(const VariableMap& changedVariables)
{
	// These values go through Add, while UpdateVariable uses Set: changes belong here, totals
	// there.
	for (const auto& [variable, value] : changedVariables)
		variables.Add(variable, value);
	UpdateDisplay();
}

void ConsumableUI::UpdateVariable(VariableId variable, int value)
{
	variables.Set(variable, value);
	UpdateDisplay();
}

void ConsumableUI::AddVariable(VariableId variable, int value)
{
	// Leaves the display as it is. The text and the modifiers show the new amount with the next
	// call that ends in UpdateDisplay.
	variables.Add(variable, value);
}

void ConsumableUI::UpdateDisplay()
{
	const ConsumableArtData& art = *consumableData->artData;
	if (descriptionText) {
		descriptionText->SetText(CardTextConverter::ConvertDescription(art.consumableDescription, variables.Current(),
			{.showKeywords = false, .extraParams = art.consumableDescriptionExtras}));
	}
	variableModifiers.Show(variables);
}

void ConsumableUI::SetHandPosition(Vector3 position, Quaternion rotation, Vector3 scale)
{
	const HandTransform slot = {position, rotation, scale};

	// A new one appears in its slot.
	if (!handTransform)
		consumableTransform = iconTransform = slot.Scaled(0);
	// Later calls change only the target, so the others glide along when the row closes or opens a
	// gap.
	handTransform = slot;
}

void ConsumableUI::LockGraphicsTransform(Vector3 position, Quaternion rotation, Vector3 scale)
{
	// Holds the icon alone. The container stays in the slot and still rises under the pointer.
	graphicsTransform = {position, rotation, scale};
}

void ConsumableUI::HideConsumable(bool hide)
{
	if (Exists())
		Object().SetActive(!hide);
}

void ConsumableUI::OnHovered(bool hovered)
{
	(hovered ? onHoveredOverConsumable : onHoveredOffConsumable)(*this);
	// Set after the event, so during it the view still has its earlier hover state.
	isHovered = hovered;
}

void ConsumableUI::OnUpdate()
{
	// Until the belt has given it a slot there is no pose to ease from or to.
	if (!handTransform)
		return;

	SetBool("Raised", isHovered && !graphicsTransform);
	// The object stays in the slot at a scale of one. The rise and the slot's scale go to the
	// container and the icon.
	handTransform->WithScale(Vector3::kOne).ApplyTo(Object());
	const HandTransform pose = handTransform->Moved(handTransform->rotation * Vector3::kUp * (isHovered ? hoverRise : 0));
	const float seconds = isHovered ? kFastLerpDuration : kRegularLerpDuration;

	consumableTransform = consumableTransform.EasedTowards(pose, seconds, Clock::DeltaTime());
	consumableTransform.ApplyTo(*transformContainer);
	// Without a lock the icon has the same target and pace as the container. With one it heads for
	// the locked pose at the fast pace, hovered or not.
	iconTransform = iconTransform.EasedTowards(
		graphicsTransform.value_or(pose), graphicsTransform ? kFastLerpDuration : seconds, Clock::DeltaTime());
	iconTransform.ApplyTo(*graphics);
}

void ConsumableBeltUI::Init(PlayerUI& player)
{
	playerUI = player;
}

Task<> ConsumableBeltUI::AddConsumable(ObjectId id, int consumableDataId)
{
	const ConsumableData* data = AllData::Get().allConsumableData.allConsumables.Require(consumableDataId, "consumable");
	const Ref<SceneObject> instance = co_await ResourceLoader::InstantiateAsync(data->artData->consumableTemplate, &Object());
	// The belt may have been destroyed while the template loaded, so this comes before its members
	// are used.
	if (!Exists())
		co_return;

	ConsumableUI* view = instance ? instance->GetComponent<ConsumableUI>() : nullptr;
	if (!view)
		throw AssetError("The consumable " + data->name + " has no template with a ConsumableUI");
	// A duplicate is reported and still added. Looking the id up then finds the one that was added
	// first.
	if (GetConsumable(id))
		QMDebug::LogErrorFormat("Trying to add another Consumable with the same ID: {0}", id.value);

	view->Init(id, *data);
	Listen(view->onGrabbedConsumable, [this](ConsumableUI& consumable) { onGrabbedConsumable(consumable); });
	Listen(view->onHoveredOverConsumable, [this](ConsumableUI& consumable) { onHoveredConsumable(consumable); });
	Listen(view->onHoveredOffConsumable, [this](ConsumableUI& consumable) { offHoveredConsumable(consumable); });
	consumables.emplace_back(view);
	// The new view gets its first slot here, and until then its OnUpdate does nothing.
	UpdateConsumablePositions();
}

void ConsumableBeltUI::RemoveConsumable(ObjectId id)
{
	ConsumableUI* view = GetConsumable(id);
	if (!view) {
		QMDebug::LogErrorFormat("No such consumable to remove: {0}", id.value);
		return;
	}

	// Has to come before Destroy, as it reads the data through the view.
	NoteUse(*view->consumableData);
	view->Object().Destroy();
	// Drops the reference that Destroy has just emptied, along with others whose view has gone, so
	// that the row closes up.
	std::erase_if(consumables, [](const Ref<ConsumableUI>& consumable) { return !consumable; });
	UpdateConsumablePositions();
}

void ConsumableBeltUI::NoteUse(const ConsumableData& data)
{
	// Uses are recorded in this one adventure campaign, and there only for potions that the player
	// is known to have.
	if (InGameUI::GetGameType() != GameType::Adventure || InGameUI::GetCampaignId() != CampaignId::LancersBattleground)
		return;

	if (MatchScreenServices::Get().HasBattlegroundPotion(data.uniqueId))
		usedConsumablesId.push_back(data.uniqueId);
	else
		QMDebug::LogError("No such consumable found in player save data");
}

ConsumableUI* ConsumableBeltUI::GetConsumable(ObjectId id) const
{
	const auto found = std::ranges::find_if(consumables, [id](const Ref<ConsumableUI>& view) { return view && view->id == id; });
	return found == consumables.end() ? nullptr : found->Get();
}

std::vector<ConsumableUI*> ConsumableBeltUI::GetConsumables() const
{
	// References to destroyed views turn into null pointers here and are then removed, so callers
	// need no check of their own.
	std::vector<ConsumableUI*> living(consumables.begin(), consumables.end());
	std::erase(living, nullptr);
	return living;
}

void ConsumableBeltUI::UpdateConsumablePositions()
{
	const std::vector<ConsumableUI*> row = GetConsumables();
	const Quaternion rotation = Object().WorldRotation();
	const float gaps = static_cast<float>(row.size()) - 1;
	// One view has no gaps and an empty row has -1, so both get a step of 0 and nothing is divided
	// by zero. With a spacing of 1 and a longest row of 4, three views stand 1 apart, while nine
	// share the 4 in steps of 0.5.
	const float step = gaps > 0 ? std::min(spacing, longestRow / gaps) : 0;

	// Half the row's length to the left, which centres it on the belt: nine views in steps of 0.5
	// run from -2 to 2.
	float along = -gaps * step / 2;
	for (ConsumableUI* view : row) {
		view->SetHandPosition(Object().WorldPosition() + rotation * Vector3{along, kAboveBelt, 0}, rotation, Vector3::kOne);
		along += step;
	}
}

void ConsumableBeltUI::UpdateConsumables()
{
	for (ConsumableUI* view : GetConsumables()) {
		const bool usable = CanUseConsumable(view->id) != nullptr;
		// The refused entry is looked up only for what cannot be used, so it stays null for a
		// usable one.
		const UseConsumable* refused = usable ? nullptr : InvalidUseConsumable(view->id);
		view->SetBool("CardPlayable", usable);
		view->SetBool("HasTargets", !ActionChecks::LacksTarget(refused));
		// Set by an entry in either list, so a consumable that the actions do not mention has it
		// off.
		view->SetBool("ActivePlayersTurn", usable || refused);
	}
}

const UseConsumable* ConsumableBeltUI::CanUseConsumable(ObjectId id) const
{
	return ActionChecks::CanUseConsumable(playerUI->availableActions, id);
}

const UseConsumable* ConsumableBeltUI::InvalidUseConsumable(ObjectId id) const
{
	return ActionChecks::InvalidUseConsumable(playerUI->availableActions, id);
}
