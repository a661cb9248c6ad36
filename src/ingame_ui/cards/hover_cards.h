#pragma once

#include "ingame_ui/cards/card_builder.h"

// Stands an enlarged card beside the middle of the screen, and lets it grow and shrink.
class HoverCardSpacer : public Component {
public:
	void Init(float distance, float offset);

	// Takes the side away from the point. True when the point lies in the left half of the view.
	bool SetHoverPosition(Vector3 objectPosition);
	void SetHoverScale(float scale) { hoverScale = scale; }

protected:
	void OnUpdate() override;

private:
	void Place();

	Ref<SceneObject> graphicsContainer;
	float hoverDistance = 0;
	float hoverOffset = 0;
	float side = 1;
	float currentScale = 0;
	float hoverScale = 1;
};

// What the local half shows on top of the board: the enlarged cards of units, a tutorial's markers, and the banner that
// says that the track is full. Its template is "match/hover_cards", which stands in the world. Whether hovering is allowed
// at the moment is for the caller to say.
class HoverCards : public Component {
public:
	// Hover ids that no object of a match has.
	static constexpr ObjectId kScriptedId{-999};
	static constexpr ObjectId kStormId{-9999};
	static constexpr int kNoMarker = -1;

	// Returns at once. Does nothing while that id has a card. One that is a unit's follows its variables, and goes with it.
	void ShowHoverCard(ObjectId objectId, const CardData* cardData, const VariableMap& variables, Vector3 objectPosition,
		const std::vector<int64_t>& infos, const std::vector<CosmeticId>& cosmetics, int markerId = kNoMarker);
	void HideHoverCard(ObjectId objectId);
	void HideAllHoverCards();

	// Null while it loads, and once it was hidden.
	Cards::Card* GetHoverCard(ObjectId objectId) const;

	// A marker stands on the location of its container's name.
	void AddMarkerLocation(SceneObject* location);
	SceneObject* FindMarker(std::string_view markerName) const;
	Task<> ShowMarker(int markerId);
	void HideMarkers();

	// The banner stays from the first until a moment after the second. The third shows it for a while.
	void ShowOrUpdatePlimpLimitReached();
	void ReleasePlimpLimit();
	Task<> ShowPlimpLimitReachedAsync();

	Ref<SceneObject> plimpLimitMessage;

	// From the camera, and from the middle of the view.
	float hoverDistance = 2;
	float hoverOffset = 1;

	FIELDS(plimpLimitMessage, hoverDistance, hoverOffset)

protected:
	void OnUpdate() override;

private:
	// A card that is wanted. The ticket tells a build whether it is still the one.
	struct Hover {
		int ticket = 0;
		Ref<Cards::Card> card;
		bool followsUnit = false;
		bool anchoredLeft = false;
		VariableMap shown;
	};

	Task<> Build(ObjectId objectId, CardBuilder::Order order, Vector3 objectPosition, std::vector<int64_t> infos, int markerId);
	void FollowUnits();
	void UpdateBanner();

	OrderedMap<ObjectId, Hover> hovers;
	int lastTicket = 0;
	std::vector<Ref<SceneObject>> markerLocations;
	std::vector<Ref<SceneObject>> markers;
	bool showPlimpLimit = false;
	float plimpLimitLinger = 0;
};
