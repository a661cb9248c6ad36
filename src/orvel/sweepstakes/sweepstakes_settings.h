#pragma once

#include "vessa/utils/values.h"

namespace Orvel {

// The outcome of checking settings, which stops at the first mistake.
struct SettingsCheck {
	bool Valid() const { return !message; }

	Vessa::MaybeText message;
};

struct SweepstakesTaskStepConditions {
	SettingsCheck Validate(std::string_view parentTaskId) const;

	std::optional<std::vector<Vessa::MaybeText>> Ids;
	std::optional<int32_t> Count;

	FIELDS(Ids, Count)
};

// A task is made of steps. Each has a reward in tickets, and either all have a target or all have a condition.
struct SweepstakesTaskSettings {
	SettingsCheck Validate() const;

	std::string Id;
	std::vector<int32_t> StepRewards;
	std::optional<std::vector<int32_t>> StepTargets;
	std::optional<std::vector<std::optional<SweepstakesTaskStepConditions>>> StepConditions;

	FIELDS(Id, StepRewards, StepTargets, StepConditions)
};

struct SweepstakesEventSettings {
	// One task unlocks in each interval, so the event must last as many intervals as it has tasks.
	SettingsCheck Validate(DateTime eventStartTime, DateTime eventEndTime) const;

	std::optional<std::vector<std::optional<SweepstakesTaskSettings>>> TasksSettings;
	int32_t ShareTickets = 0;
	int32_t SeeShareTickets = 0;
	int32_t OpenReferralTickets = 0;
	TimeSpan TaskUnlockInterval = std::chrono::days(1);

	FIELDS(TasksSettings, ShareTickets, SeeShareTickets, OpenReferralTickets, TaskUnlockInterval)
};

struct SweepstakesSettings {
	// By event id.
	std::optional<OrderedMap<std::string, SweepstakesEventSettings>> EventSettings;
	bool IsEnabled = false;
	int32_t WinnerCount = 100;
	bool CanFlagsParticipate = false;
	TimeSpan LocalCacheTime = 5s;
	TimeSpan WinnersCheckTimeout = 6h;
	TimeSpan DrawDelay = 5h;
	TimeSpan EndedEventLingeringTime = std::chrono::days(5);
	bool ForceShowEndedEvent = false;

	FIELDS(EventSettings, IsEnabled, WinnerCount, CanFlagsParticipate, LocalCacheTime, WinnersCheckTimeout, DrawDelay,
		EndedEventLingeringTime, ForceShowEndedEvent)
};

// A settings document derives from this to carry sweepstakes.
struct ISweepstakesSkuSettings {
	std::optional<SweepstakesSettings> Sweepstakes;

	FIELDS(Sweepstakes)
};

// The notice that a winner is sent over publish/subscribe.
struct SweepstakesWinnerMessage {
	static constexpr int32_t PubSubMessageType = 6676;
	static constexpr std::string_view ChannelName = "sweepstakes";

	std::string ClaimCode;
	std::string EventId;
	std::string ClaimUrl;
	std::string PrizeImage;
	DateTime SentTime;

	FIELDS(ClaimCode, EventId, ClaimUrl, PrizeImage, SentTime)
};

} // namespace Orvel
