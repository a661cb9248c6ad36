#include "menus/framework/menu_manager.h"

#include "analytics/events/analytics_manager.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "engine/scene/life_cycle.h"
#include "menus/framework/transition.h"

namespace {

// The failure of a task, so that the caller may wait for its own clearing up before it passes the failure on.
Task<std::exception_ptr> FailureOf(Task<> task)
{
	co_await WhenAny({task});
	co_return task.Failure();
}

} // namespace

// Opening.

Task<Ref<Menu>> MenuManager::OpenMenu(std::string sceneName, MenuDataPtr data, OpenOptions options)
{
	if (IsLoadingOrUnloadingMenu() || IsShowingDataConflict)
		co_return nullptr;

	Entry entry = Find(sceneName);
	if (entry && entry->menuStatus != MenuStatus::unloaded) {
		QMDebug::LogError(sceneName + " is already loading/unloading or loaded!");
		co_return entry->menu;
	}

	const Entry previous = Top() == entry ? nullptr : Top();
	if (previous && previous->menu)
		previous->menu->OnClose();

	const bool isNew = !entry;
	if (isNew) {
		entry = std::make_shared<MenuInfo>(
			MenuInfo{.sceneName = sceneName, .transitional = options.transitional, .showTransition = options.showTransition});
		menuStack.push_back(entry);
	}
	entry->menuStatus = MenuStatus::loading;

	// Taken now, because the new screen may itself open another while it opens.
	const std::vector<Entry> obsolete = MadeObsoleteBy(entry);

	if (const auto failure = co_await FailureOf(Enter(entry, std::move(data), options.showTransition))) {
		if (isNew)
			std::erase(menuStack, entry);
		co_await Withdraw(entry, previous);
		std::rethrow_exception(failure);
	}

	if (previous)
		AnalyticsManager::MenuNavigation(previous->sceneName, sceneName, "open");
	if (previous && options.unloadCurrentScene) {
		co_await Unload(previous);
		if (previous->transitional)
			std::erase(menuStack, previous);
	}
	co_await FinishOpening(entry, options.showTransition);
	if (options.onComplete)
		options.onComplete();
	co_await Drop(obsolete);
	co_return entry->menu;
}

void MenuManager::OpenMenuAsync(std::string sceneName, MenuDataPtr data, OpenOptions options)
{
	TaskExtensions::RunUnlessCancelled(OpenMenu(std::move(sceneName), std::move(data), std::move(options)));
}

// What lies above the entry. The main menu is the bottom of every stack, so what lies below that goes too.
std::vector<MenuManager::Entry> MenuManager::MadeObsoleteBy(const Entry& opened) const
{
	const auto first = opened->sceneName == MenuNames::MainMenu ? menuStack.begin() : std::ranges::find(menuStack, opened);
	std::vector<Entry> obsolete(first, menuStack.end());
	std::erase(obsolete, opened);
	return obsolete;
}

Task<> MenuManager::Enter(Entry entry, MenuDataPtr data, bool covered)
{
	if (covered)
		co_await LoadTransitionScreen();
	co_await Load(entry);
	Scenes::SetActive(*entry->scene);
	entry->data = std::move(data);
	entry->menu->IsOpening = true;
	co_await entry->menu->OnOpen(entry->data);
}

// Under the transition nobody has seen the screen come in, so it does that again while the transition leaves.
Task<> MenuManager::FinishOpening(Entry entry, bool covered)
{
	if (covered && !(entry->menu && entry->menu->staysCovered)) {
		if (entry->menu)
			entry->menu->ShowSceneOpenAnim();
		co_await UnloadTransitionScreen();
	}
	if (entry->menu)
		entry->menu->IsOpening = false;
}

Task<> MenuManager::Withdraw(Entry failed, Entry previous)
{
	co_await Unload(failed);
	co_await UnloadTransitionScreen();

	// Only the base's part of opening: the screen has not been away.
	if (previous && previous->menu)
		co_await previous->menu->Menu::OnOpen(previous->data);
}

// Closing.

Task<> MenuManager::CloseMenu(const Menu& menu)
{
	for (const Entry& entry : menuStack) {
		if (entry->menu == &menu)
			return CloseScene(entry->sceneName);
	}
	QMDebug::LogErrorFormat("No Menu on the stack to close! ({})", menu.Object().name);
	return {};
}

Task<> MenuManager::CloseScene(std::string sceneName)
{
	const Entry closed = Find(sceneName);
	const bool wasTop = closed == Top();
	if (IsLoadingOrUnloadingMenu() || (wasTop && MenuPopups::IsPopupActive()))
		co_return;
	if (!closed || closed->menuStatus != MenuStatus::loaded) {
		QMDebug::LogError(sceneName + (closed ? " is not loaded" : " not on the menu stack"));
		co_return;
	}

	// The main menu always stays on the stack, and there is nothing to go back to from it.
	if (sceneName != MenuNames::MainMenu)
		std::erase(menuStack, closed);
	else if (wasTop)
		co_return;

	leaving.push_back(closed);
	const auto failure = co_await FailureOf(Leave(closed, wasTop));
	std::erase(leaving, closed);
	if (failure)
		std::rethrow_exception(failure);
}

Task<> MenuManager::Leave(Entry closed, bool wasTop)
{
	const Entry previous = Top();
	const bool goesBack = previous && wasTop;
	const bool covered = goesBack && (previous->showTransition || closed->showTransition);

	closed->menu->OnClose();
	closed->menuStatus = MenuStatus::unloading;
	if (covered)
		co_await TaskExtensions::Await(LoadTransitionScreen(), TaskExceptionHandling::LogError);
	if (previous)
		AnalyticsManager::MenuNavigation(closed->sceneName, previous->sceneName, "close");

	// The screen below may open another as it comes back, which the one that leaves must not hinder.
	closed->menuStatus = MenuStatus::loaded;
	const auto failure = goesBack ? co_await FailureOf(Reopen(previous)) : nullptr;

	co_await Unload(closed);
	if (previous)
		co_await FinishOpening(previous, covered);
	if (failure)
		std::rethrow_exception(failure);
}

Task<> MenuManager::Reopen(Entry entry)
{
	if (entry->menuStatus == MenuStatus::unloaded) {
		co_await Load(entry);
		entry->menu->IsOpening = true;
	}
	co_await entry->menu->OnOpen(entry->data);
}

Task<> MenuManager::UnloadAll()
{
	std::vector<Entry> loaded = menuStack;
	std::erase_if(loaded, [](const Entry& entry) { return !entry->scene; });
	return Drop(std::move(loaded));
}

// Scenes.

Task<> MenuManager::Load(Entry entry)
{
	entry->menuStatus = MenuStatus::loading;
	try {
		entry->scene = co_await ResourceLoader::LoadSceneAsync(entry->sceneName, LoadMode::Additive);
	} catch (...) {
		entry->menuStatus = MenuStatus::unloaded;
		throw;
	}

	// The game has restarted meanwhile, and nobody would ever unload this.
	if (!Exists()) {
		if (entry->scene)
			Scenes::Unload(*entry->scene);
		throw TaskCancelled();
	}
	entry->menu = entry->scene->Find<Menu>(Search::IncludeInactive);
	if (!entry->menu) {
		co_await Unload(entry);
		throw SceneError(entry->sceneName + " has no Menu");
	}
	entry->menuStatus = MenuStatus::loaded;

	// A load may take no time at all, and a screen's parts expect to have started before it is opened.
	LifeCycle::Start();

	// With its first picture. Later, it would be seen to vanish first.
	entry->menu->ShowSceneOpenAnim();
}

Task<> MenuManager::Unload(Entry entry)
{
	entry->menuStatus = MenuStatus::unloading;
	if (entry->scene)
		co_await ResourceLoader::UnloadSceneAsync(entry->scene).Ended();
	entry->menuStatus = MenuStatus::unloaded;
}

Task<> MenuManager::Drop(std::vector<Entry> entries)
{
	for (const Entry& entry : std::views::reverse(entries)) {
		if (entry->menuStatus == MenuStatus::loaded)
			co_await Unload(entry);
		std::erase(menuStack, entry);
	}
}

Task<> MenuManager::LoadTransitionScreen()
{
	if (transitionInfo->menuStatus != MenuStatus::unloaded)
		co_return;
	co_await Load(transitionInfo);
	co_await transitionInfo->menu->OnOpen(nullptr);
	co_await dynamic_cast<Transition&>(*transitionInfo->menu).TransitionIn();
}

Task<> MenuManager::UnloadTransitionScreen()
{
	if (transitionInfo->menuStatus != MenuStatus::loaded)
		co_return;
	if (auto* cover = dynamic_cast<Transition*>(transitionInfo->menu.Get()))
		co_await cover->TransitionOut();
	co_await Unload(transitionInfo);
}

void MenuManager::SetTransitionMessage(const std::string& message)
{
	if (auto* cover = dynamic_cast<Transition*>(transitionInfo->menu.Get()))
		cover->message->SetText(message);
}

// The stack.

void MenuManager::AddHistory(std::string sceneName, bool transitional, MenuDataPtr menuData)
{
	menuStack.push_back(std::make_shared<MenuInfo>(
		MenuInfo{.sceneName = std::move(sceneName), .transitional = transitional, .data = std::move(menuData)}));
}

void MenuManager::RemoveHistory(std::string_view sceneName)
{
	if (!IsMenuOpened(sceneName))
		std::erase(menuStack, Find(sceneName));
}

MenuManager::Entry MenuManager::Find(std::string_view sceneName) const
{
	const auto found = std::ranges::find(menuStack, sceneName, &MenuInfo::sceneName);
	return found == menuStack.end() ? nullptr : *found;
}

bool MenuManager::IsMenuOpened(std::string_view menuName) const
{
	const Entry entry = Find(menuName);
	return entry && entry->menuStatus != MenuStatus::unloaded;
}

bool MenuManager::IsLoadingOrUnloadingMenu() const
{
	const auto isBusy = [](const Entry& entry) {
		return entry->menuStatus == MenuStatus::loading || entry->menuStatus == MenuStatus::unloading;
	};
	return std::ranges::any_of(menuStack, isBusy) || std::ranges::any_of(leaving, isBusy);
}

std::vector<std::string> MenuManager::SceneNames() const
{
	std::vector<std::string> names;
	for (const Entry& entry : menuStack)
		names.push_back(entry->sceneName);
	return names;
}
