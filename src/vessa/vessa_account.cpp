#include "vessa/vessa_account.h"

#include "vessa/authentication/tokens.h"

namespace Vessa {

VessaAccount::VessaAccount(UserModel user, const std::shared_ptr<Connection>& connection)
	: endpoint(connection), id(user.vessaID), info(std::move(user)), session(connection->authority.session)
{}

Task<> VessaAccount::UpdateDisplayName(const std::string& newDisplayName)
{
	UpdateInfo(co_await user_Update.Call({.displayName = newDisplayName}));
}

Task<> VessaAccount::RefreshInfo()
{
	UpdateInfo(co_await user_Current.Call());
}

Task<> VessaAccount::LinkNewAuthProvider(const AuthenticationProviderToken& token)
{
	UpdateInfo(co_await token.LinkToVessaAccount(*this));
}

void VessaAccount::UpdateInfo(const UserModel& newInfo)
{
	if (info.MixInPropertiesFrom(newInfo))
		ModifiedEvent(*this);
}

void VessaAccount::ForgetRecoveryCode()
{
	info.recoveryCode.clear();
	ModifiedEvent(*this);
}

} // namespace Vessa
