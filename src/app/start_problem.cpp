/*
 * Turns the exception that kept the game from starting into a popup whose one button quits.
 * Explain picks title and text by the exception's type, and ShowStartProblem loads a scene for the
 * popup to stand in.
 */
#include "app/start_problem.h"

#include "common/localisation/text_of.h"
#include "engine/app/application.h"
#include "engine/scene/scene.h"
#include "engine/system/folder_lock.h"
#include "engine/system/user_folders.h"
#include "menus/framework/menu_popups.h"

namespace {

constexpr const char* kSceneName = "StartProblem";

// The first handler that fits wins, so std::exception has to stay last. The pointer must hold an
// exception, as rethrowing a null one is undefined.
PopupContent Explain(std::exception_ptr problem)
try {
	std::rethrow_exception(problem);
} catch (const FolderInUse&) {
	return {.title = TextOf("Start.OpenTitle"), .body = TextOf("Start.Open")};
} catch (const FolderOfLaterVersion&) {
	return {.title = TextOf("NewVersion"), .body = TextOf("NewerSaveFound")};
} catch (const std::system_error&) {
	return {.title = TextOf("Start.NoRoomTitle"),
		.body = LocalizationManager::Instance().Format("Start.NoRoom", UserFolders::Persistent())};
} catch (const std::exception& failure) {
	return {.title = TextOf("DEZ.Error"), .body = TextOf("UnknownError") + '\n' + failure.what()};
}

} // namespace

void ShowStartProblem(std::exception_ptr problem)
{
	Scenes::Load(kSceneName);
	PopupContent content = Explain(problem);
	// The button leaves the popup open and the background and Escape key cannot close it, so the
	// player is not left in an empty scene.
	content.right = {.text = TextOf("ExitGame"), .onClick = [] { Application::Current().Quit(); }, .closes = false};
	MenuPopups::ShowGenericPopup(std::move(content), {.canBackgroundAndEscKeyClosePopup = false});
}
