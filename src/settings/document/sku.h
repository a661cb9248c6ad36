#pragma once

#include "orvel/models/sku_sections.h"
#include "settings/document/events.h"
#include "settings/document/sections.h"

// A settings document could not be read. The message has a line for each mistake.
struct SkuDeserialisationError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// The settings document: all that the operators may change without a release. It is a plain value, which the game has one of
// in SkuSettings and a server may have its own of.
struct Sku : Orvel::SkuSections {
	// QuestSettings and AchievementsSettings are always there.
	Sku();

	// Reads a text as the game does, passing over what it does not know. Nothing for "null". Throws SkuDeserialisationError.
	static std::optional<Sku> Parse(std::string_view json);

	// Drops the events that are not valid.
	void AfterRead(JsonReader& reader);

	// sku.EventsAt(now).GetActiveEvent<BossBattleEvent>()
	EventCalendar EventsAt(DateTime now) const { return {events, now}; }

	ServerEvents events;
	PlayerSettings settings;
	DedicatedServerSettings serverSettings;
	StoreSettings storeSettings;
	DailyChallengeSettings DailyChallenge;
	::GameEvents GameEvents;
	std::optional<::StormSettings> StormSettings;
	std::optional<TestClientPlayerSettings> TestClientPlayer;

	FIELDS_WITH_BASE(Orvel::SkuSections, events, settings, serverSettings, storeSettings, DailyChallenge, GameEvents,
		StormSettings, TestClientPlayer)
};

namespace SkuExtensions {

// A later line for the same item replaces an earlier one. A line without a wallet or an item is logged and left out.
Orvel::RewardTable ParseRewards(const Orvel::RewardLines& rewards);

} // namespace SkuExtensions
