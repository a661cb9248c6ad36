/*
 * Builds the exceptions that report a failed request, and picks the one that fits a refusal by the
 * service. ThrowServiceError compares the refusal's type with the codes that have a class of their
 * own, and otherwise throws InvalidRequestException, which carries the whole ServiceError. The
 * constructors pass url, level and a finished message up to InternetException, so what() is
 * complete from the start.
 */
#include "vessa/errors/errors.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Vessa {
namespace {

constexpr const char* kDisabled = "Vessa SDK is disabled";
constexpr const char* kNotAvailable = "Service not available";

// Puts the parts on lines of their own and skips each optional one that is absent. A refusal of
// type E with the single issue p, m gives the heading with the url, then " - type: E", then " -
// issues: [ Parameter: p, Message: m ]".
std::string Describe(const std::string& url, const ServiceError& error)
{
	std::string text = fmt::format("InvalidRequestException to \"{}\"\n - type: {}", url, error.type);
	if (error.account)
		text += "\n - account: " + *error.account;
	if (error.details)
		text += fmt::format("\n - reason: {}\n - fix: {}", error.details->reason, error.details->fix);
	if (error.Issues) {
		Texts issues;
		for (const auto& issue : *error.Issues)
			issues.push_back(fmt::format("Parameter: {}, Message: {}", issue.parameter, issue.message));
		text += fmt::format("\n - issues: [ {} ]", fmt::join(issues, ", "));
	}
	if (error.Description)
		text += "\n - description: " + *error.Description;
	return text;
}

} // namespace

InternetException::InternetException(std::string url, ErrorLevel level, const std::string& message)
	: std::runtime_error(message), url(std::move(url)), Level(level)
{}

NetworkException::NetworkException(const std::string& url, const std::string& baseMessage)
	: NetworkException(url, baseMessage, fmt::format("NetworkException from \"{}\" - {}", url, baseMessage))
{}

// Takes the message as it is, so the two classes below can show their bare text in what(). The url
// is then found only in the url member.
NetworkException::NetworkException(const std::string& url, const std::string& baseMessage, const std::string& message)
	: InternetException(url, ErrorLevel::Network, message), baseMessage(baseMessage)
{}

ApiDisabledException::ApiDisabledException(const std::string& url) : NetworkException(url, kDisabled, kDisabled) {}

ApiUnavailableException::ApiUnavailableException(const std::string& url) : NetworkException(url, kNotAvailable, kNotAvailable) {}

void ServiceError::AfterRead(JsonReader&)
{
	// What the service writes when it had no description to give.
	if (Description == "[object Object]")
		Description.reset();
}

InvalidRequestException::InvalidRequestException(const std::string& url, const ServiceError& error)
	: InternetException(url, ErrorLevel::InvalidRequest, Describe(url, error)), ServiceError(error)
{}

InvalidResponseException::InvalidResponseException(const std::string& url, const std::string& reason)
	: InternetException(url, ErrorLevel::InvalidResponse, fmt::format("InvalidResponseException from \"{}\" - {}", url, reason))
{}

InvalidSessionException::InvalidSessionException(const std::string& url)
	: InternetException(url, ErrorLevel::InvalidRequest, "Invalid session, log in again - from " + url)
{}

TemporarySessionExpiredException::TemporarySessionExpiredException(const std::string& url)
	: InternetException(url, ErrorLevel::InvalidRequest, "Temporary session expired, needs refreshing - from " + url)
{}

bool AccountAlreadyExistsException::MatchesType(std::string_view type)
{
	constexpr std::string_view kTypes[] = {"ERR_ACCOUNT_PROVIDER_ALREADY_USED", "ERR_USER_EMAIL_ALREADY_TAKEN",
		"ERR_ACCOUNT_PLOVE_EMAIL_ALREADY_TAKEN", "ERR_ACCOUNT_FACEBOOK_ALREADY_USED",
		"ERR_ACCOUNT_CANT_CHECK_FOR_EXISTING_ACCOUNT", "ERR_ACCOUNT_EPIC_ALREADY_USED"};
	// Compares whole codes and minds the case, so a new code for an existing account has to be
	// added to the list to be recognised.
	return std::ranges::count(kTypes, type) > 0;
}

AccountAlreadyExistsException::AccountAlreadyExistsException(const std::string& url)
	: InternetException(url, ErrorLevel::InvalidRequest, "The account already exists - from " + url)
{}

NotFoundException::NotFoundException(const std::string& url, int statusCode)
	: InternetException(
		  url, ErrorLevel::InvalidRequest, fmt::format("NotFoundException from \"{}\" - status {}", url, statusCode)),
	  statusCode(statusCode)
{}

SquadException::SquadException(const std::string& url, const std::string& reason)
	: InternetException(url, ErrorLevel::InvalidRequest, fmt::format("Squad exception from {} - {}", url, reason)), reason(reason)
{}

void ThrowServiceError(const std::string& url, const ServiceError& error)
{
	// The service did answer, yet this counts as a network failure, because the class derives from
	// NetworkException and takes its level.
	if (error.type == ApiUnavailableException::RESPONSE_MESSAGE)
		throw ApiUnavailableException(url);
	if (error.type == InvalidSessionException::RESPONSE_MESSAGE)
		throw InvalidSessionException(url);
	if (error.type == TemporarySessionExpiredException::RESPONSE_MESSAGE)
		throw TemporarySessionExpiredException(url);
	if (AccountAlreadyExistsException::MatchesType(error.type))
		throw AccountAlreadyExistsException(url);
	// Unknown and empty types end up here, so the function never returns. The classes above are
	// given just the url and drop the rest of the refusal.
	throw InvalidRequestException(url, error);
}

} // namespace Vessa
