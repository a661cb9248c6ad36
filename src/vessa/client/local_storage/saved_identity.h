#pragma once

#include "vessa/models/user.h"

namespace Vessa::Client {

// Who is signed in, kept from run to run. It holds the session and, until the player has written it down, the recovery code.
struct SavedIdentity {
	// Whether anything changed.
	bool MixInPropertiesFrom(const VessaAccountModel& source);
	VessaAccountModel ConvertToVessaAccountModel() const;

	MaybeText vessaID;
	MaybeText shortCode;
	MaybeText displayName;
	MaybeText safeName;
	std::optional<Texts> providersAvailable;
	int32_t age = 0;
	MaybeText recoveryCode;
	MaybeText sessionID;
	MaybeText encryptedSessionID;

	// The mixed spelling is that of the files.
	FIELDS(Named("VessaID", vessaID), Named("ShortCode", shortCode), Named("DisplayName", displayName),
		Named("SafeName", safeName), Named("ProvidersAvailable", providersAvailable), Named("Age", age), recoveryCode,
		Named("SessionID", sessionID), encryptedSessionID)
};

} // namespace Vessa::Client
