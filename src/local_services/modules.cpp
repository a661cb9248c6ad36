#include "local_services/accounts/accounts.h"
#include "local_services/documents/documents.h"
#include "local_services/local_services.h"

using namespace Local;

void LocalServices::AddModules()
{
	Add<Accounts>();
	Add<Documents>();
}
