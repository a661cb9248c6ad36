/*
 * Keeps at most one notice until Show puts it in an OK popup. A later Set replaces one that still
 * waits, and the global reset drops it.
 */
#include "menus/startup/start_notice.h"

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "engine/core/global_state.h"
#include "menus/framework/menu_popups.h"

namespace StartNotice {
namespace {

struct Notice {
	std::string title;
	std::string body;
	DateTime date;
};

std::optional<Notice> waiting;
const GlobalState reset([] { waiting.reset(); });

} // namespace

void Set(std::string title, std::string body, DateTime date)
{
	waiting = {std::move(title), std::move(body), date};
}

void Show()
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	// Emptied before the popup opens, so a second call finds nothing to repeat.
	if (const auto notice = std::exchange(waiting, std::nullopt))
		TaskExtensions::RunAsync(
			MenuPopups::ShowOkPopup(texts.GetText(notice->title), texts.Format(notice->body, texts.FormatDate(notice->date))));
}

} // namespace StartNotice
