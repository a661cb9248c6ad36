/*
 * Looks up a user's providers, merges two copies of one account, and cleans and checks recovery
 * codes.
 */
#include "vessa/models/user.h"

#include "common/text/regex.h"
#include "common/text/unicode.h"
#include "vessa/utils/mix.h"

#include <algorithm>

namespace Vessa {

bool UserModel::HasProvider(std::string_view provider) const
{
	return providersAvailable && std::ranges::count(*providersAvailable, provider) > 0;
}

bool UserModel::MixInPropertiesFrom(const UserModel& source)
{
	// Checked before anything is written, so a mismatch leaves this model as it was.
	if (source.vessaID != vessaID)
		throw InvalidOperationException("Mistmatched Vessa Account ID");

	// These two are copied as they are and do not count towards the result.
	online = source.online;
	onlineApp = source.onlineApp;
	const auto mix = [&](auto member) { return Mix::From(this->*member, source.*member); };
	return Mix::AnyOf({mix(&UserModel::shortCode), mix(&UserModel::displayName), mix(&UserModel::safeName), mix(&UserModel::age),
		mix(&UserModel::ageTimestamp), mix(&UserModel::clan), mix(&UserModel::country), mix(&UserModel::continent),
		mix(&UserModel::avatar), mix(&UserModel::access), mix(&UserModel::xboxID), mix(&UserModel::psID),
		mix(&UserModel::recoveryCode), mix(&UserModel::providersAvailable)});
}

std::string ChildVessaAccountModel::NormaliseRecoveryCode(std::string_view text)
{
	static const Regex unwanted("[^A-Z0-9-]");
	// Capitals come first, since the pattern would strip small letters: "ab 1-c" becomes "AB1-C".
	return unwanted.Replace(Unicode::ToUpper(text), "");
}

bool ChildVessaAccountModel::IsValidRecoveryCode(std::string_view text)
{
	// Accepts "ABCDEF-12AB" but no small letters, so normalise first. Unlike a dollar sign, \z
	// also refuses a trailing line break.
	static const Regex code(R"(^[A-Z]{6,10}-[A-Z0-9]{4,6}\z)");
	return code.IsMatch(text);
}

} // namespace Vessa
