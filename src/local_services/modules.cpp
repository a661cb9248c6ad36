#include "local_services/accounts/accounts.h"
#include "local_services/accounts/cloud_saves.h"
#include "local_services/accounts/profiles.h"
#include "local_services/documents/documents.h"
#include "local_services/local_services.h"
#include "local_services/matches/leaderboards.h"
#include "local_services/matches/matchmaking.h"

using namespace Local;

void LocalServices::AddModules()
{
	Add<Accounts>();
	Add<Profiles>();
	Add<CloudSaves>();
	Add<Documents>();
	Add<Leaderboards>();
	Add<Matchmaking>();
}
