/*
 * Fills a popup with one button per option, copied from a template, and fits it to the room on the
 * screen. Opening builds the items, activates the popup, then widens, places and scrolls the list
 * in that order, as the later steps measure what the earlier ones arranged. Picking an item goes
 * through SetIndex, which tells listeners only of a real change, while the late update keeps the
 * caption in step with the index.
 */
#include "engine/ui/drop_down.h"

#include "engine/animation/animator.h"
#include "engine/core/global_state.h"
#include "engine/core/json.h"
#include "engine/graphics/screen.h"
#include "engine/scene/templates.h"

REGISTER_KINDS(OptionView, DropDown);

namespace {

constexpr float kListGap = 6;

// There is never more than one, because its shield covers all others.
Ref<DropDown> lastOpened;
const GlobalState reset([] { lastOpened = nullptr; });

} // namespace

void DropDownOption::ReadJson(const Json& json, JsonReader& reader)
{
	if (json.is_string())
		reader.Read(json, text);
	else
		reader.ReadFields(json, Fields());
}

void OptionView::Show(const DropDownOption& option)
{
	label->SetText(option.text);
	if (!icon)
		return;
	icon->sprite = option.icon;
	icon->color = option.tint;
	icon->Object().SetActive(static_cast<bool>(option.icon));
}

void DropDown::SetIndex(int wanted)
{
	const int before = index;
	SetIndexWithoutNotify(wanted);
	if (index != before)
		onValueChanged(index);
}

void DropDown::SetIndexWithoutNotify(int wanted)
{
	// With three options, 5 becomes 2 and -1 becomes 0. Without options the upper bound is -1, so
	// the index still ends at 0 and points at nothing.
	index = std::max(std::min(wanted, static_cast<int>(options.size()) - 1), 0);
}

bool DropDown::IsAnyOpen()
{
	// Closing does not clear the reference, so the popup has to be asked too.
	return lastOpened && lastOpened->IsOpen();
}

void DropDown::OnClick(const PointerEvent&)
{
	if (IsOpen())
		Close();
	else if (IsInteractable())
		Open();
}

void DropDown::Open()
{
	if (IsOpen() || options.empty())
		return;
	// The options may have changed since the index was set, and it picks the child to scroll to
	// below.
	SetIndexWithoutNotify(index);
	list->content->DestroyChildren();
	for (size_t itemIndex = 0; itemIndex < options.size(); ++itemIndex)
		AddItem(static_cast<int>(itemIndex));
	popup->SetActive(true);
	lastOpened = this;
	WidenList();
	PlaceList();
	list->ScrollTo(*list->content->Children()[index]);
}

void DropDown::Close()
{
	if (popup)
		popup->SetActive(false);
}

void DropDown::AddItem(int itemIndex)
{
	Button& button = Instantiate(*item, list->content);
	button.Object().name = "option" + std::to_string(itemIndex);
	button.Object().SetActive(true);
	Ref<OptionView>(button.Object().GetComponent<OptionView>())->Show(options[itemIndex]);
	if (auto* animator = button.Object().GetComponent<Animator>())
		animator->SetBool("On", itemIndex == index);
	Listen(button.onClick, [this, itemIndex] {
		// Listeners to the change find the list already closed.
		Close();
		SetIndex(itemIndex);
	});
}

// So that the longest option is read in full, as far as the screen is wide enough.
void DropDown::WidenList()
{
	Layout::Arrange(*popup);
	float& widening = list->Object().rect.sizeDelta.x;
	float wanted = 0;
	for (const SceneObject* option : list->content->Children()) {
		const Text& label = *option->GetComponent<OptionView>()->label;
		// If the list is widened by 10 and a label 100 wide needs 120, the wanted widening is 30.
		wanted = std::max(wanted, widening + std::ceil(label.PreferredWidth()) - label.Object().Size().x);
	}
	const Rect own = Object().LocalRect();
	const float left = own.x - Object().ToLocal({}).x;
	const float right = Object().ToLocal(WithZ(Screen::Size())).x - own.Max().x;
	// Half of the widening is counted for either side, so the narrower one decides: with 40 free
	// on the left and 100 on the right, at most 2 * (40 - 6) = 68.
	widening = std::min(wanted, 2 * std::max(std::min(left, right) - kListGap, 0.f));
}

// Below the drop-down, unless it does not fit there and there is more room above.
void DropDown::PlaceList()
{
	Layout::Arrange(*popup);
	SceneObject& frame = list->Object();
	const float wanted = std::min(list->content->Size().y + frame.Size().y - list->viewport->Size().y, maxListHeight);
	const Rect own = Object().LocalRect();
	const float below = own.y - Object().ToLocal({}).y - 2 * kListGap;
	const float above = Object().ToLocal(WithZ(Screen::Size())).y - own.Max().y - 2 * kListGap;
	// If 210 is wanted, with 150 below and 400 above, the list opens upwards.
	const bool upwards = below < wanted && above > below;

	frame.rect.anchorMin.y = frame.rect.anchorMax.y = upwards ? 1 : 0;
	// The pivot lies on the edge nearest the drop-down, so the height extends away from it.
	frame.rect.pivot.y = upwards ? 0 : 1;
	frame.rect.sizeDelta.y = std::min(wanted, upwards ? above : below);
	frame.localPosition.y = upwards ? kListGap : -kListGap;
}

void DropDown::OnLateUpdate()
{
	if (IsOpen() && (Input::WasPressed(Key::Escape) || !IsInteractable()))
		Close();
	caption->Show(static_cast<size_t>(index) < options.size() ? options[index] : DropDownOption());
}

void DropDown::SetLook(Animator& animator) const
{
	Widget::SetLook(animator);
	animator.SetBool("Open", IsOpen());
}
