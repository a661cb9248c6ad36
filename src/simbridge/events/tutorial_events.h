#pragma once

// How scripted matches guide the player. A markerId of -1 means no marker.

#include "simbridge/events/sim_event.h"

// Replaces the text of the tutorial box.
struct UpdateTutorialTextEvent {
	int messageId = 0;

	static constexpr auto kType = SimEventType::UpdateTutorialText;
	FIELDS(messageId)
};

// From now on, grabbing that card replaces the text of the tutorial box. markerTargetType is the number of a TargetType,
// which no screen needs.
struct TutorialMessageMarkersEvent {
	int messageId = 0;
	CardId cardId = {};
	int markerTargetType = 0;

	static constexpr auto kType = SimEventType::TutorialMessageMarkers;
	FIELDS(messageId, cardId, markerTargetType)
};

// Grabbing a card changes no text any more.
struct TutorialRemoveMessageMarkersEvent {
	static constexpr auto kType = SimEventType::TutorialRemoveMessageMarkers;
};

// A marker on an object or, without one, on the player's panel.
struct ShowMarkerEvent {
	int playerNumber = 0;
	ObjectId targetId;
	int markerId = -1;

	static constexpr auto kType = SimEventType::ShowMarker;
	FIELDS(Unsent(playerNumber), targetId, markerId)
};

// Removes the markers of an object or, without one, of the player's panel.
struct HideMarkersEvent {
	int playerNumber = 0;
	ObjectId targetId;

	static constexpr auto kType = SimEventType::HideMarkers;
	FIELDS(Unsent(playerNumber), targetId)
};

// Shows a unit's card, enlarged, beside it.
struct ShowHoverCardEvent {
	int playerNumber = 0;
	ObjectId targetId;
	int markerId = -1;

	static constexpr auto kType = SimEventType::ShowHoverCard;
	FIELDS(Unsent(playerNumber), targetId, markerId)
};

// Hides the enlarged card.
struct HideHoverCardEvent {
	int playerNumber = 0;

	static constexpr auto kType = SimEventType::HideHoverCard;
	FIELDS(Unsent(playerNumber))
};

// Hints at a drag from one object to another until it is hidden.
struct ShowDragAnimationEvent {
	ObjectId fromId;
	ObjectId targetId;

	static constexpr auto kType = SimEventType::ShowDragAnimation;
	FIELDS(fromId, targetId)
};

// Ends the drag hint.
struct HideDragAnimationEvent {
	ObjectId fromId;

	static constexpr auto kType = SimEventType::HideDragAnimation;
	FIELDS(fromId)
};

// Marks a step as done in the profile of whoever sees it.
struct CompleteCampaignStepEvent {
	CampaignId campaignId = {};
	CampaignStepId campaignStepId = {};

	static constexpr auto kType = SimEventType::CompleteCampaignStep;
	FIELDS(campaignId, campaignStepId)
};
