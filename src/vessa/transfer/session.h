#pragma once

#include "vessa/api_options.h"

#include <deque>

namespace Vessa {

// A session as a sign-in hands it out. An empty text is one that was not given.
struct SessionModel {
	std::string sessionID;
	std::string encryptedSessionID;
	int64_t expires = 0;

	FIELDS(sessionID, encryptedSessionID, expires)
};

// The token that signs requests, and those that it replaced.
class Session : public KeptByTasks {
public:
	static constexpr size_t kHistoryLength = 8;

	explicit Session(SessionModel model) : sessionModel(std::move(model)) {}
	virtual ~Session() = default;

	// True when the session has a new token afterwards.
	virtual Task<bool> Refresh() { return TaskFromResult(false); }
	virtual bool Exists() const { return true; }

	const SessionModel& Model() const { return sessionModel; }

	// Empty when there is none.
	const std::string& Token() const { return sessionModel.sessionID; }
	void SetToken(std::string token);

	// Does not count the current token.
	bool HasUsed(const std::string& token) const;

	// Set once the service has called this session invalid.
	bool wasRejected = false;

private:
	SessionModel sessionModel;
	std::deque<std::string> pastTokens;
};

// Its token lasts.
using StandardSession = Session;

// Stands in while nobody is signed in.
class NullSession : public Session {
public:
	NullSession() : Session({}) {}
	bool Exists() const override { return false; }
};

// Its token runs out, and is renewed with a ticket from the platform.
class TemporarySession : public Session {
public:
	using Login = std::function<Task<std::string>(const SessionModel& expired, const std::string& ticket)>;

	TemporarySession(SessionModel model, Login login, TicketProvider getSessionTicket)
		: Session(std::move(model)), login(std::move(login)), getSessionTicket(std::move(getSessionTicket))
	{}

	Task<bool> Refresh() override;

private:
	const Login login;
	const TicketProvider getSessionTicket;
};

} // namespace Vessa
