#include "vessa/transfer/session.h"

#include <algorithm>

namespace Vessa {

void Session::SetToken(std::string token)
{
	if (!Token().empty())
		pastTokens.push_back(Token());
	if (pastTokens.size() > kHistoryLength)
		pastTokens.pop_front();
	sessionModel.sessionID = std::move(token);
}

bool Session::HasUsed(const std::string& token) const
{
	return std::ranges::count(pastTokens, token) > 0;
}

Task<bool> TemporarySession::Refresh()
{
	const std::string ticket = co_await getSessionTicket();
	if (ticket.empty())
		co_return false;
	SetToken(co_await login(Model(), ticket));
	co_return true;
}

} // namespace Vessa
