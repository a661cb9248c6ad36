#pragma once

#include "local_services/routes.h"

// How the two services wrap what they are asked and what they answer. The signatures are checked, but prove nothing about the
// sender: their keys ship with the game.
namespace Local::Envelopes {

constexpr const char* kInvalidSignature = "ERR_INVALID_SIGNATURE";

struct Opened {
	// Empty when none was sent.
	std::string session;

	// Who the game services are told is asking.
	Vessa::MaybeText claimedAccount;

	// New for each request, so a second copy of one is known by it.
	std::string nonce;

	Vessa::JsonValue body;
};

// Throws a Refusal or a JsonError.
Opened Open(Service service, const WebRequest& request);

// These have status 200: the game reads any other as a lost connection.
WebResponse Seal(Service service, const Json& reply);
WebResponse Seal(Service service, const Refusal& refusal);

// For a failure that is the services' own. It never looks like an invalid session, which would log the player out, nor like a
// refusal that the player could do something about.
WebResponse Fault(Service service);

// A reply that was sealed before, from its body.
WebResponse SealedBefore(std::string body);

// The form of the account service's replies and of its signed documents.
std::string Signed(const std::string& data);

} // namespace Local::Envelopes
