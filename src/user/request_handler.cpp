/*
 * Awaits a request and turns a refusal, a lost connection or an ended session into false. The
 * first two are logged and passed to the caller's handlers; the third goes to the game once the
 * catch blocks are left.
 */
#include "user/request_handler.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "user/game.h"
#include "vessa/errors/errors.h"

namespace VessaRequestHandler {
namespace {

void LogFailure(const OnFailure& onFailure)
{
	// The text comes from the exception being handled, so this must be called from inside a catch
	// block.
	if (!onFailure.errorMessage.empty())
		QMDebug::LogError(onFailure.errorMessage + FullTextOf(std::current_exception()));
}

} // namespace

Task<bool> Request(Task<> request, OnFailure onFailure)
{
	// Taken before the wait, to be compared with the game that is current afterwards.
	const Ref<Game> game = Game::Instance();
	try {
		co_await request;
		co_return true;
	} catch (const Vessa::InvalidRequestException& refusal) {
		LogFailure(onFailure);
		if (onFailure.catchInvalidRequest)
			onFailure.catchInvalidRequest(refusal.type);
		co_return false;
	} catch (const Vessa::InvalidSessionException&) {
		// A handler cannot wait.
	} catch (const Vessa::InternetException&) {
		LogFailure(onFailure);
		if (onFailure.catchNetwork)
			onFailure.catchNetwork();
		co_return false;
	}

	// After a restart, the session that ended is not that of whoever plays now.
	if (game.Get() == Game::Instance())
		co_await OnInvalidSession();
	co_return false;
}

Task<> OnInvalidSession()
{
	Game* game = Game::Instance();
	return game ? game->OnInvalidSession() : Task<>();
}

} // namespace VessaRequestHandler
