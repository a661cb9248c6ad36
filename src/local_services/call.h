#pragma once

#include "engine/core/task.h"
#include "vessa/utils/values.h"

namespace Local {

// The codes that any path may refuse with.
constexpr const char* kInvalidRequest = "ERR_INVALID_REQUEST";
constexpr const char* kAccessDenied = "ERR_ACCESS_DENIED";
constexpr const char* kTooLarge = "ERR_REQUEST_TOO_LARGE";
constexpr const char* kTooManyRequests = "ERR_TOO_MANY_REQUESTS";

// Thrown by a handler to refuse a request. The request's transaction is undone.
struct Refusal : std::runtime_error {
	// The game services send the members of the details beside the code.
	explicit Refusal(const std::string& code, Vessa::JsonValue details = {}) : std::runtime_error(code), details(details) {}

	Vessa::JsonValue details;
};

// One request whose envelope and session were found in order. Its body is still hostile: a JsonError from reading it refuses
// the request with kInvalidRequest, as the readers below do.
struct Call {
	static constexpr size_t kLongestText = 256;

	// The member must be there and within the bounds. Lengths are in bytes.
	std::string Text(std::string_view member, size_t longest = kLongestText) const;
	int64_t Integer(std::string_view member, int64_t lowest, int64_t highest) const;
	Vessa::Texts TextList(std::string_view member, size_t most) const;

	// Nothing for a member that is missing or null.
	Vessa::MaybeText OptionalText(std::string_view member, size_t longest = kLongestText) const;

	// Refuses with kAccessDenied unless the member names the caller's own account.
	void RequireOwn(std::string_view member) const;

	// For a request that is held open: nobody waits for the answer any more, or the services are stopping.
	bool IsAbandoned() const { return callerGone.IsCancellationRequested() || stopping.IsCancellationRequested(); }

	// The account of the session. Empty on a path that is open to anyone.
	std::string account;

	// Tells the sessions of one account apart. It is a hash, and signs nobody in.
	std::string session;

	// A fingerprint, which a second copy of the same request shares.
	std::string request;

	// Always an object.
	Vessa::JsonValue body;
	DateTime now;

	// The caller's network address; empty in process.
	std::string peer;

	CancellationToken callerGone;
	CancellationToken stopping;
};

} // namespace Local
