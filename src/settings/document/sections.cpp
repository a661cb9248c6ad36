/*
 * Works out what the settings records cannot hold as plain values: matchmaking versions,
 * experience sums and the weighted choices of the daily challenge. The methods combine the
 * document's fields with facts of the build or the installed content. They store no results, so
 * each call sees the fields as they are.
 */
#include "settings/document/sections.h"

#include "common/collections/list_extensions.h"
#include "common/text/unicode.h"
#include "data/all_data.h"
#include "settings/application.h"

#include <fmt/core.h>

namespace {

// Weights are not rescaled when entries drop out: 1, 1 and 2 with the last one missing leaves 1
// and 1. The result is empty if nothing qualifies.
DailyChallengeSettings::Chances ChancesOf(const DailyChallengeSettings::Weights& weights, auto exists)
{
	DailyChallengeSettings::Chances chances;
	for (const auto& [name, weight] : weights) {
		if (weight > 0 && exists(name))
			chances.push_back({.Ratio = weight, .Value = name});
	}
	return chances;
}

} // namespace

std::string MatchmakingSettings::GetMatchmakingVersion() const
{
	const std::string version = QMApplication::VersionText();
	return isStrict ? fmt::format("{}.{}", version, QMApplication::BuildNumber()) : version;
}

Vessa::Texts MatchmakingSettings::GetMatchmakingVersions() const
{
	// This build's own version comes first. The compatible ones are taken as written, without a
	// build number being added.
	Vessa::Texts versions = {GetMatchmakingVersion()};
	for (const std::string& version : compatibleVersions) {
		if (!Contains(versions, version))
			versions.push_back(version);
	}
	return versions;
}

// The default of imageUrlPrefix, so making a PlayerSettings calls QMApplication::Current().
std::string PlayerSettings::UsualImageUrlPrefix()
{
	return Vessa::GetUriForCdn(
		QMApplication::Current().ENVIRONMENT, fmt::format("/appdocs/{}/assets/assets/", QMApplication::APP_ID));
}

int XpSettings::SumXpRewarded(const std::vector<XpBracket>& xpBrackets, int maxRange) const
{
	// A scale of 0 gives no experience and keeps the division below from dividing by zero.
	if (xpScale == 0)
		return 0;

	__int128 sum = 0;
	for (const XpBracket& bracket : xpBrackets) {
		// The overlap of the bracket with 1 to maxRange, both ends included. For a bracket of 5 to
		// 10, a maxRange of 7 gives 7 - 5 + 1 = 3 counts; a maxRange of 3 gives -1, which is
		// raised to 0 below.
		const int64_t counts = int64_t{std::min(bracket.max, maxRange)} - std::max(bracket.min, 1) + 1;
		sum += std::max<int64_t>(counts, 0) * bracket.xpRewarded;
	}
	// Dividing the whole sum rounds only once: two brackets worth 5 each at scale 10 give 1, not
	// 0.
	return std::clamp<__int128>(sum / xpScale, INT32_MIN, INT32_MAX);
}

bool DedicatedServerSettings::CanIgnoreValidation(GameType gameType) const
{
	return std::ranges::any_of(gameTypesWithoutValidation,
		[name = ToString(gameType)](const std::string& listed) { return Unicode::EqualsIgnoreCase(listed, name); });
}

DailyChallengeSettings::Chances DailyChallengeSettings::GetDeckChances() const
{
	// Deck names must match the installed content exactly, case included.
	return ChancesOf(randomDeck, [](const std::string& name) {
		return std::ranges::count(AllData::Get().dailyChallengeData.decks, name, &StarterDeckData::deckName) > 0;
	});
}

DailyChallengeSettings::Chances DailyChallengeSettings::GetMapChances() const
{
	return ChancesOf(randomMap, [](const std::string& name) { return AllData::Get().allMapData.GetMapByName(name) != nullptr; });
}

DailyChallengeSettings::Chances DailyChallengeSettings::GetEffectChances() const
{
	using Pair = DailyChallengeData::MatchEffectDataPair;
	return ChancesOf(randomEffect, [](const std::string& name) {
		return std::ranges::count(AllData::Get().dailyChallengeData.matchEffects, name, &Pair::matchEffectName) > 0;
	});
}
