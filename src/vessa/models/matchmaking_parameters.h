#pragma once

#include "vessa/models/lobby.h"

namespace Vessa {

// What a search asks of one entry in other lobbies' metadata.
struct MatchMakingRule {
	std::string parameterName;
	Texts mustNotMatch;
	Texts mustMatch;

	FIELDS(Named("parameter", parameterName), Named("excludedValues", mustNotMatch), Named("allowedValues", mustMatch))
};

// Describes the lobby to create, find or join. Its operations chain.
struct MatchMakingParameters {
	struct NotCompatibleException : std::runtime_error {
		using std::runtime_error::runtime_error;
	};

	virtual ~MatchMakingParameters() = default;

	MatchMakingParameters& SetParameter(const std::string& parameterName, const std::string& value);

	// Also makes it the only bucket to search.
	MatchMakingParameters& SetBucket(const std::string& bucket);
	MatchMakingParameters& AddSearchBuckets(const Texts& values);
	MatchMakingParameters& MustMatch(const std::string& parameterName, const Texts& values);
	MatchMakingParameters& MustNotMatch(const std::string& parameterName, const Texts& values);

	// Why the lobby does not suit, or nothing.
	virtual MaybeText CheckCompatible(const LobbyModel&) const { return std::nullopt; }
	void ThrowIfNotCompatible(const LobbyModel& lobby) const;

	MaybeText Bucket;
	TimeSpan expiresIn = 2min;
	bool unique = false;
	bool prettyName = false;
	bool onMobileData = false;
	TextMap lobbyParameters;
	int32_t maxPlayers = 2;
	bool enforceCreatedMaxPlayers = true;
	int32_t maxAttempts = 5;
	TimeSpan retryDelay = 25ms;
	Texts searchBuckets;

	// For the host: whether to search further buckets than these. The client does not ask it.
	std::function<bool(const Texts&)> expandSearchBuckets = [](const Texts&) { return false; };

	std::vector<MatchMakingRule> searchRules;
	Texts excludeLobbyIDs;
	TimeSpan canBePurgedAfter = 2min;
	bool alsoJoinMatchmakingGroup = false;

private:
	MatchMakingRule& RuleFor(const std::string& parameterName);
};

} // namespace Vessa
