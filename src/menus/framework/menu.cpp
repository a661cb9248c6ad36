/*
 * Gives a screen its opening, closing and Escape handling. OnOpen keeps the record and turns
 * interaction on, OnClose turns it off, and Close hands the screen to the MenuManager stack.
 * OnUpdate offers an Escape press to a popup or panel, then to the bar, then to the screen's own
 * handler, and closes the screen if none of them took it. The last Escape frame and the list of
 * bars are shared by all screens.
 */
#include "menus/framework/menu.h"

#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "engine/animation/animator.h"
#include "engine/core/global_state.h"
#include "engine/graphics/graphic.h"
#include "engine/graphics/sheets.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "menus/framework/menu_manager.h"

namespace {

// The screen that Escape brings back may be updated in the same frame, and must not take the same press.
int64_t lastEscapeFrame = -1;
std::vector<Ref<MenuBar>> bars;
const GlobalState reset([] {
	lastEscapeFrame = -1;
	bars.clear();
});

bool TakeEscape()
{
	// The exchange stands last, so a press refused by the earlier tests is not recorded. In frame
	// 120 the first call swaps 120 in for an older number and succeeds; a second call gets 120
	// back and fails.
	return Input::WasPressed(Key::Escape) && !InputField::HasTakenEscape() && !DropDown::IsAnyOpen() &&
		std::exchange(lastEscapeFrame, Clock::FrameCount()) != Clock::FrameCount();
}

} // namespace

MenuBar* MenuBar::Instance()
{
	const auto newest = std::find_if(bars.rbegin(), bars.rend(), [](const Ref<MenuBar>& bar) { return bool(bar); });
	return newest == bars.rend() ? nullptr : newest->Get();
}

void MenuBar::OnCreate()
{
	std::erase_if(bars, [](const Ref<MenuBar>& bar) { return !bar; });
	bars.push_back(this);
}

void Menu::OnCreate()
{
	if (!menuPopups && NeedsPopupHost())
		QMDebug::LogError(Object().name + " menu is missing MenuPopups!!");
}

void Menu::OnUpdate()
{
	// TakeEscape comes last because it uses up the press, which a closed or still opening screen
	// must leave to another.
	if (!interactable || closing || IsOpening || !TakeEscape())
		return;
	if (menuPopups && MenuPopups::TryClosePopup())
		return;
	if (MenuBar* bar = MenuBar::Instance(); bar && bar->TryHidePanel())
		return;
	if (!HasCustomEscKey())
		CloseAsync();
}

bool Menu::PressEscapeButton()
{
	// Reversed, so that what was painted last is tried first.
	for (const Graphic* graphic : std::views::reverse(PaintedInterface())) {
		auto* button = graphic->Object().GetComponent<EscapeButton>();
		if (button && button->Object().IsWithin(Object())) {
			button->Click();
			return true;
		}
	}
	return false;
}

Task<> Menu::OnOpen(MenuDataPtr openData)
{
	data = std::move(openData);
	SetInteractable(true);
	return {};
}

void Menu::OnClose()
{
	SetInteractable(false);
}

Task<> Menu::Close()
{
	MenuManager* stack = MenuManager::Instance();
	if (closing || !stack)
		co_return;

	closing = true;
	const Task<> closed = stack->CloseMenu(*this);
	co_await WhenAny({closed});
	closing = false;
	closed.Result();
}

void Menu::CloseAsync()
{
	TaskExtensions::RunUnlessCancelled(Close());
}

void Menu::ShowSceneOpenAnim()
{
	if (auto* animator = Object().GetComponent<Animator>())
		animator->SetTrigger("Start");
}

void Menu::SetInteractable(bool value)
{
	interactable = value;
	if (auto* group = Object().GetComponent<CanvasGroup>())
		group->interactable = value;
}

REGISTER_KINDS(EscapeButton);
