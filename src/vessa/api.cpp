/*
 * Sets up the connection that the endpoints share and manages the session on it. A sign-in runs in
 * two steps: SignIn fetches a model, then InstantiateVessaAccount turns its session part into a
 * Session, puts that on the connection and creates the account over the same connection.
 */
#include "vessa/api.h"

#include "vessa/authentication/tokens.h"
#include "vessa/vessa_account.h"

namespace Vessa {

Api::Api(std::string noVessaID, Parameters parameters, ApiOptions options)
	: connection(std::make_shared<Connection>(Connection{
		  std::move(options), Authority{std::move(noVessaID), parameters.appID, parameters.skuID, parameters.skuSignature}})),
	  apiParameters(std::move(parameters))
{
	// Transport() dereferences this pointer, so it has to be filled before the calls below.
	if (!Options().httpRequestFactory)
		connection->options.httpRequestFactory = std::make_shared<HttpRequestFactory>();
	Transport().SetUp(ContentEncoding::JSON, ContentEncoding::JSON, Options().timeout);
	// The binding holds its own share of onlineUtility, so the callback keeps it alive.
	Transport().OnRequestStatusUpdate = std::bind_front(&OnlineUtility::UpdateRequestStatus, onlineUtility);

	// An empty option leaves the salt that another Api may have set.
	if (!Options().rawHashForV2ProviderConfirmations.empty())
		AuthenticationProviderToken::rawSaltForV2Hash = Options().rawHashForV2ProviderConfirmations;
}

Task<> Api::TrySignUp(const AuthenticationProviderToken& token) const
{
	try {
		// The new user's model is dropped, and other exceptions, such as a lost connection, still
		// reach the caller.
		co_await token.CreateVessaAccount(*this);
	} catch (const AccountAlreadyExistsException&) {
	} catch (const InvalidResponseException&) {
	} catch (const NotImplementedException&) {
	}
}

Task<VessaAccountModel> Api::SignIn(const AuthenticationProviderToken& token) const
{
	return token.LoginToVessaAccount(*this);
}

Task<std::shared_ptr<VessaAccount>> Api::InstantiateVessaAccount(VessaAccountModel model)
{
	// If no session can be made, this throws before the assignment and the former session stays.
	connection->authority.session = co_await CreateSession(model.session);
	co_return std::make_shared<VessaAccount>(std::move(model.user), connection);
}

void Api::ForgetSession()
{
	connection->authority.session = std::make_shared<NullSession>();
}

Task<DateTime> Api::RefreshServerTime()
{
	serverTime = co_await utils_GetTime.Call();
	co_return *serverTime;
}

Task<bool> Api::IsOnline(TimeSpan checkIfNotCheckedWithin)
{
	return onlineUtility->IsOnline(checkIfNotCheckedWithin, [this] { return RefreshServerTime(); });
}

Task<std::shared_ptr<Session>> Api::CreateSession(SessionModel model) const
{
	if (model.encryptedSessionID.empty() || !Options().getSessionTicket) {
		if (model.sessionID.empty())
			throw InvalidOperationException("No session token found.");
		co_return std::make_shared<StandardSession>(std::move(model));
	}

	// A renewal goes under a session that cannot be renewed, or one that is refused as expired too would start the next.
	const auto login = [copy = *connection](const SessionModel& expired, const std::string& ticket) {
		// Works on a copy, so the live connection keeps its session during the renewal, while the
		// transport behind the pointer is shared.
		const auto renewal = std::make_shared<Connection>(copy);
		renewal->authority.session = std::make_shared<StandardSession>(expired);
		return User_LoginSession{EndpointBase(renewal)}.Call(expired.encryptedSessionID, ticket);
	};
	const auto session = std::make_shared<TemporarySession>(std::move(model), login, Options().getSessionTicket);
	// A temporary session may start without a token; it is refreshed now, so that the first
	// request has one.
	if (session->Token().empty() && !co_await session->Refresh())
		throw InvalidOperationException("Could not refresh session ticket.");
	co_return session;
}

} // namespace Vessa
