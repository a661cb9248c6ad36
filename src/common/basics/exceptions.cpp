/*
 * Describes exceptions as text, following nested and bundled ones down to their causes. FullTextOf
 * writes one exception, asks CausesOf for those inside it and calls itself on each.
 */
#include "common/basics/exceptions.h"

#include "engine/core/log.h"

namespace {

std::string Summary(const std::vector<std::exception_ptr>& failures)
{
	std::string text = "One or more errors occurred.";
	for (const std::exception_ptr& failure : failures)
		text += " (" + MessageOf(failure) + ")";
	return text;
}

std::vector<std::exception_ptr> CausesOf(std::exception_ptr exception)
{
	// An exception_ptr shows its contents only when rethrown, so the type is sorted out by
	// catching. The pointer must not be null, which FullTextOf checks first.
	try {
		std::rethrow_exception(exception);
	} catch (const AggregateException& aggregate) {
		return aggregate.InnerExceptions;
	} catch (const std::nested_exception& wrapper) {
		return {wrapper.nested_ptr()};
	} catch (...) {
		return {};
	}
}

} // namespace

// The base is initialized before the member, so Summary reads the failures before they are moved
// away.
AggregateException::AggregateException(std::vector<std::exception_ptr> failures)
	: std::runtime_error(Summary(failures)), InnerExceptions(std::move(failures))
{}

std::string GetTypeAndMessage(std::exception_ptr exception)
{
	// This member belongs to libstdc++ and not to standard C++; it gives the thrown type without a
	// rethrow.
	return exception ? SimpleTypeName(*exception.__cxa_exception_type()) + ": " + MessageOf(exception) : "";
}

std::string FullTextOf(std::exception_ptr exception)
{
	if (!exception)
		return {};
	std::string text = GetTypeAndMessage(exception);
	for (const std::exception_ptr& cause : CausesOf(exception))
		text += "\n" + FullTextOf(cause);
	return text;
}
