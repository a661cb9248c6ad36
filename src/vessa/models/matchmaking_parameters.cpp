/*
 * Builds up a lobby search through setters that change the object and return it. MustMatch and
 * MustNotMatch share one rule per parameter name, which RuleFor finds or adds. SetBucket has to
 * come before AddSearchBuckets, because it replaces the list that the other extends.
 */
#include "vessa/models/matchmaking_parameters.h"

#include <algorithm>

namespace Vessa {

MatchMakingParameters& MatchMakingParameters::SetParameter(const std::string& parameterName, const std::string& value)
{
	lobbyParameters[parameterName] = value;
	return *this;
}

MatchMakingParameters& MatchMakingParameters::SetBucket(const std::string& bucket)
{
	Bucket = bucket;
	searchBuckets = {bucket};
	return *this;
}

MatchMakingParameters& MatchMakingParameters::AddSearchBuckets(const Texts& values)
{
	std::ranges::copy(values, std::back_inserter(searchBuckets));
	return *this;
}

MatchMakingParameters& MatchMakingParameters::MustMatch(const std::string& parameterName, const Texts& values)
{
	// Values pile up over calls: "a" and then "b" for one parameter leaves both in the rule.
	std::ranges::copy(values, std::back_inserter(RuleFor(parameterName).mustMatch));
	return *this;
}

MatchMakingParameters& MatchMakingParameters::MustNotMatch(const std::string& parameterName, const Texts& values)
{
	std::ranges::copy(values, std::back_inserter(RuleFor(parameterName).mustNotMatch));
	return *this;
}

void MatchMakingParameters::ThrowIfNotCompatible(const LobbyModel& lobby) const
{
	// CheckCompatible finds no objection unless a derived class overrides it, so the plain
	// parameters never throw here.
	if (const MaybeText reason = CheckCompatible(lobby))
		throw NotCompatibleException(*reason);
}

MatchMakingRule& MatchMakingParameters::RuleFor(const std::string& parameterName)
{
	const auto rule = std::ranges::find(searchRules, parameterName, &MatchMakingRule::parameterName);
	// The reference points into the vector, so use it before another rule is added.
	return rule != searchRules.end() ? *rule : searchRules.emplace_back(MatchMakingRule{parameterName});
}

} // namespace Vessa
