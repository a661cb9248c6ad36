/*
 * Translates between the flat identity record that is stored and the nested user and session model
 * of an account.
 */
#include "vessa/client/local_storage/saved_identity.h"

#include "vessa/utils/mix.h"

namespace Vessa::Client {

bool SavedIdentity::MixInPropertiesFrom(const VessaAccountModel& source)
{
	const auto& [user, session] = source;
	// Every element of a braced list is evaluated, so all the fields are mixed in. Chained with ||
	// they would stop at the first that changed.
	return Mix::AnyOf(
		{Mix::From(vessaID, user.vessaID), Mix::From(shortCode, user.shortCode), Mix::From(displayName, user.displayName),
			Mix::From(safeName, user.safeName), Mix::From(providersAvailable, user.providersAvailable), Mix::From(age, user.age),
			Mix::From(recoveryCode, user.recoveryCode), Mix::From(sessionID, session.sessionID),
			Mix::From(encryptedSessionID, session.encryptedSessionID)});
}

VessaAccountModel SavedIdentity::ConvertToVessaAccountModel() const
{
	// A text that was never set becomes an empty one, so the model cannot tell the two apart.
	return {.user = {.vessaID = vessaID.value_or(""),
				.shortCode = shortCode.value_or(""),
				.displayName = displayName.value_or(""),
				.safeName = safeName.value_or(""),
				.age = age,
				.recoveryCode = recoveryCode.value_or(""),
				.providersAvailable = providersAvailable},
		.session = {.sessionID = sessionID.value_or(""), .encryptedSessionID = encryptedSessionID.value_or("")}};
}

} // namespace Vessa::Client
