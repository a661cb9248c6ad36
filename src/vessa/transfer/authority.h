#pragma once

#include "vessa/transfer/session.h"

namespace Vessa {

// Who is asking.
struct Auth {
	MaybeText session;
	int32_t appID = 0;
	int32_t skuID = 0;
	std::string deviceID;

	FIELDS(session, appID, skuID, deviceID)
};

// The envelope of every request. The request's own JSON travels as a text, so that both ends sign the same bytes.
struct Payload {
	std::string data;
	Auth auth;
	std::string sig;
	std::string nonce;

	FIELDS(data, auth, sig, nonce)
};

// The envelope of every reply.
struct Response {
	std::optional<ServiceError> error;
	std::string sig;
	MaybeText data;

	FIELDS(error, sig, data)
};

// Signs requests and checks replies, for one build on one device.
struct Authority {
	// The last 19 decimal digits of the number.
	static std::string NonceOf(uint64_t random);
	static std::string Generate64BitNonce();

	Payload Authorise(const std::string& data, const std::string& nonce = Generate64BitNonce()) const;
	bool Validate(const Response& response) const;

	std::string noVessaID;
	int32_t appID = 0;
	int32_t skuID = 0;
	std::string skuSignature;
	std::shared_ptr<Session> session = std::make_shared<NullSession>();
};

} // namespace Vessa
