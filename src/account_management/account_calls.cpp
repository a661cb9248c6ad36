/*
 * Turns raw account data into answers for the account pages: the ids of the games played, whether
 * a refusal means a wrong login, and whether a certain provider is attached.
 */
#include "account_management/account_calls.h"

#include "common/basics/strings.h"
#include "vessa/vessa_account.h"

#include <set>

namespace AccountScreens {

std::vector<int> UserGames::GetGameIds() const
{
	// One game is listed under two ids.
	constexpr int kSecondId = 20, kFirstId = 11;

	std::set<int> ids;
	for (const std::string& game : games) {
		// The prefix ends with the colon, so the split below surely has a second part.
		if (!game.starts_with(kAppIdPrefix))
			continue;
		// "app:20" and "app:11" together give just 11. An id that can't be parsed is passed over.
		if (const auto id = Strings::Parse<int>(Strings::Split(game, ':')[1]))
			ids.insert(*id == kSecondId ? kFirstId : *id);
	}
	return {ids.begin(), ids.end()};
}

bool IsWrongLogin(const Vessa::InvalidRequestException& refusal)
{
	return refusal.type == "ERR_ACCOUNT_PLOVE_INVALID_LOGIN" || refusal.type == "ERR_ACCOUNT_PLOVE_INVALID_PLOVE_CREDENTIALS";
}

bool HasPloveProvider(const Vessa::VessaAccount& account)
{
	return account.Info().HasProvider("plove");
}

} // namespace AccountScreens
