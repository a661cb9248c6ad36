#pragma once

#include "common/runtime/component_singleton.h"
#include "engine/scene/scene.h"
#include "menus/framework/menu.h"
#include "menus/framework/menu_names.h"

// How a screen is opened.
struct OpenOptions {
	// Covers the change, and later the way back.
	bool showTransition = false;

	// Going back skips this screen once another has replaced it.
	bool transitional = false;

	// Otherwise the present screen stays loaded below the new one.
	bool unloadCurrentScene = false;

	// Runs when the new screen stands.
	std::function<void()> onComplete;
};

// The stack of screens. Each is a scene with one Menu. Closing the top one opens the one below again, with the record
// that it had. While a screen loads or unloads, every other opening and closing is refused without a word.
class MenuManager : public ComponentSingleton<MenuManager> {
public:
	// Gives null when the opening was refused. After a failure the stack is as it was.
	Task<Ref<Menu>> OpenMenu(std::string sceneName, MenuDataPtr data = nullptr, OpenOptions options = {});

	// Null also when the screen is no T.
	template <class T>
	Task<Ref<T>> OpenMenu(std::string sceneName, MenuDataPtr data = nullptr, OpenOptions options = {})
	{
		const Ref<Menu> menu = co_await OpenMenu(std::move(sceneName), std::move(data), std::move(options));
		co_return dynamic_cast<T*>(menu.Get());
	}

	// For a caller that does not wait: a failure starts a crash report.
	void OpenMenuAsync(std::string sceneName, MenuDataPtr data = nullptr, OpenOptions options = {});

	// The top screen stays while a popup is shown.
	Task<> CloseMenu(const Menu& menu);
	Task<> CloseScene(std::string sceneName);

	// Puts a screen on the stack without loading it, for the way back.
	void AddHistory(std::string sceneName, bool transitional, MenuDataPtr menuData = nullptr);

	// Takes that back. A screen that is loaded stays.
	void RemoveHistory(std::string_view sceneName);

	// What the top screen is opened with on the way back to it.
	void SetRecord(MenuDataPtr data) { Top()->data = std::move(data); }

	// Top first. Entries that are only history stay.
	Task<> UnloadAll();

	Task<> LoadTransitionScreen();
	Task<> UnloadTransitionScreen();

	// Says on the cover why the player waits, until the cover goes. Without a cover it does nothing.
	void SetTransitionMessage(const std::string& message);

	// Loading and unloading count as open.
	bool IsMenuOpened(std::string_view menuName) const;
	bool IsIngame() const { return IsMenuOpened(MenuNames::InGameUI) || IsMenuOpened(MenuNames::EndGameRewards); }
	bool IsTransitioning() const { return transitionInfo->menuStatus != MenuStatus::unloaded; }
	bool IsLoadingOrUnloadingMenu() const;

	// Bottom first.
	std::vector<std::string> SceneNames() const;

	// No screen opens while the player chooses between two saves.
	bool IsShowingDataConflict = false;
	bool HasOpenedMainMenu = false;

private:
	enum class MenuStatus { loading, loaded, unloading, unloaded };

	struct MenuInfo {
		std::string sceneName;
		bool transitional = false;
		bool showTransition = false;
		MenuDataPtr data;
		MenuStatus menuStatus = MenuStatus::unloaded;
		Ref<Scene> scene;
		Ref<Menu> menu;
	};

	// Shared, because an entry may leave the stack while an operation waits.
	using Entry = std::shared_ptr<MenuInfo>;

	Entry Find(std::string_view sceneName) const;
	Entry Top() const { return menuStack.empty() ? nullptr : menuStack.back(); }
	std::vector<Entry> MadeObsoleteBy(const Entry& opened) const;

	Task<> Load(Entry entry);
	Task<> Unload(Entry entry);
	Task<> Drop(std::vector<Entry> entries);
	Task<> Enter(Entry entry, MenuDataPtr data, bool covered);
	Task<> FinishOpening(Entry entry, bool covered);
	Task<> Reopen(Entry entry);
	Task<> Withdraw(Entry failed, Entry previous);
	Task<> Leave(Entry closed, bool wasTop);

	std::vector<Entry> menuStack;

	// Closed screens that are off the stack but still have their scene.
	std::vector<Entry> leaving;

	const Entry transitionInfo = std::make_shared<MenuInfo>(MenuInfo{.sceneName = "Transition", .transitional = true});
};
