#pragma once

#include "vessa/utils/values.h"

namespace Vessa {

// A request failed. The level says whose fault that was.
struct InternetException : std::runtime_error {
	enum class ErrorLevel { Network, InvalidRequest, InvalidResponse };

	InternetException(std::string url, ErrorLevel level, const std::string& message);

	std::string url;
	ErrorLevel Level;
};

struct NetworkException : InternetException {
	NetworkException(const std::string& url, const std::string& baseMessage);

	std::string baseMessage;

protected:
	NetworkException(const std::string& url, const std::string& baseMessage, const std::string& message);
};

struct ApiDisabledException : NetworkException {
	explicit ApiDisabledException(const std::string& url);
};

struct ApiUnavailableException : NetworkException {
	static constexpr std::string_view RESPONSE_MESSAGE = "ERR_API_IS_NOT_AVAILABLE";

	explicit ApiUnavailableException(const std::string& url);
};

// The service's refusal, as it stands in a reply.
struct ServiceError {
	struct DetailsField {
		std::string reason;
		std::string fix;

		FIELDS(reason, fix)
	};

	struct Issue {
		std::string parameter;
		std::string message;

		FIELDS(parameter, message)
	};

	void AfterRead(JsonReader&);

	std::string type;
	MaybeText account;
	std::optional<DetailsField> details;
	std::optional<std::vector<Issue>> Issues;
	MaybeText Description;

	FIELDS(type, account, details, Named("issues", Issues), Named("description", Description))
};

// A refusal that has no class of its own; callers tell them apart by their type.
struct InvalidRequestException : InternetException, ServiceError {
	InvalidRequestException(const std::string& url, const ServiceError& error);
};

struct InvalidResponseException : InternetException {
	InvalidResponseException(const std::string& url, const std::string& reason);
};

struct InvalidSessionException : InternetException {
	static constexpr std::string_view RESPONSE_MESSAGE = "ERR_SESSION_INVALID";

	explicit InvalidSessionException(const std::string& url);
};

struct TemporarySessionExpiredException : InternetException {
	static constexpr std::string_view RESPONSE_MESSAGE = "XXXXXXXXXXXXXXXXXXXXXXXXX";

	explicit TemporarySessionExpiredException(const std::string& url);
};

struct AccountAlreadyExistsException : InternetException {
	static bool MatchesType(std::string_view type);

	explicit AccountAlreadyExistsException(const std::string& url);
};

struct NotFoundException : InternetException {
	NotFoundException(const std::string& url, int statusCode);

	int statusCode;
};

struct SquadException : InternetException {
	SquadException(const std::string& url, const std::string& reason);

	std::string reason;
};

struct MatchmakingGroupFullException : std::runtime_error {
	MatchmakingGroupFullException() : std::runtime_error("The matchmaking group is full") {}
};

// An object was used in a state that does not allow it.
struct InvalidOperationException : std::logic_error {
	using std::logic_error::logic_error;
};

// The service has no such operation.
struct NotImplementedException : std::logic_error {
	explicit NotImplementedException(const char* message = "The operation is not implemented") : std::logic_error(message) {}
};

// Throws the exception that stands for this refusal.
[[noreturn]] void ThrowServiceError(const std::string& url, const ServiceError& error);

} // namespace Vessa
