/*
 * Loops over attempts, reading each failure from the finished task instead of catching it, until
 * one succeeds, the player declines or the screen goes.
 */
#include "menus/common/retry.h"

#include "menus/framework/menu_popups.h"

Task<bool> RequestUntilGivenUp(Ref<Component> screen, std::function<Task<>()> request)
{
	while (screen) {
		const Task<> attempt = request();
		co_await WhenAny({attempt});
		const std::exception_ptr failure = attempt.Failure();
		if (!failure)
			co_return bool(screen);
		if (!screen || !co_await MenuPopups::ShowInternetErrorTryAgainPopup(failure))
			break;
	}
	co_return false;
}
