#pragma once

// What events point at to have something shown: visual effects, animation cues, infos, markers and messages.

#include "common/records/asset_references.h"
#include "common/records/numbered.h"
#include "data/catalogue.h"
#include "data/variables.h"

// A visual effect that is played on an object.
struct EffectData : Numbered<int64_t> {
	std::string effectKey;
	TemplateReference effect;

	// The point of the object that it is attached to.
	std::string effectParent;
	bool constrainToParentPosition = false;

	// Seconds that the screen waits after starting it.
	float delay = 0;

	FIELDS_WITH_BASE(Numbered, effectKey, effect, effectParent, constrainToParentPosition, delay)
};

// A cue for an animator: which parameter to set, to what, and how long that takes.
struct AnimationObject : Numbered<int64_t> {
	NESTED_ENUM(ParamType, int32_t, Trigger, Boolean, Float, Int, VariableInt);

	// In whole milliseconds, rounded down.
	int AnimDuration() const;

	std::string animationParam;
	ParamType paramType = ParamType::Trigger;
	bool booleanValue = false;
	float floatValue = 0;
	int intValue = 0;
	const VariableNameObject* variableValue = nullptr;

	// In seconds.
	float animDuration = 0;

	FIELDS_WITH_BASE(Numbered, animationParam, paramType, booleanValue, floatValue, intValue, variableValue, animDuration)
};

// The box that explains a keyword or a state.
struct InfoObjectData : Numbered<int64_t> {
	SpriteReference icon;
	bool showsOnPlayfield = false;

	// The variable whose current value it shows, if any.
	VariableId displayedVariable = VariableId::UNDEFINED;
	std::string infoTitleKey;
	std::string infoDiscriptionKey;
	TemplateReference infoTemplate;
	int roundDuration = -1;

	// Hidden while this one is shown.
	const InfoObjectData* hideInfoFor = nullptr;

	FIELDS_WITH_BASE(Numbered, icon, showsOnPlayfield, displayedVariable, infoTitleKey, infoDiscriptionKey, infoTemplate,
		roundDuration, hideInfoFor)
};

// A pointer that a scripted match puts on the screen.
struct MarkerData : Numbered<int32_t> {
	TemplateReference markerTemplate;
	std::string markerContainerName;

	FIELDS_WITH_BASE(Numbered, markerTemplate, markerContainerName)
};

// clang-format off
NAMED_ENUM(MessagePosition, int32_t,
	TopLeftTitle = 1, BottomRightTitle = 7, BottomRightNoTitle, MiddleRightTitle, MiddleNoTitle);
// clang-format on

// Something that a character says during a match.
struct MessageData : Numbered<int32_t> {
	MessagePosition position = MessagePosition::TopLeftTitle;
	std::string messageTitleKey;
	SpriteReference titleBackground;
	SpriteReference actorIcon;
	std::string messageDiscriptionKey;
	SpriteReference leftActorIcon;
	SpriteReference rightActorIcon;
	bool shout = false;

	FIELDS_WITH_BASE(Numbered, position, messageTitleKey, titleBackground, actorIcon, messageDiscriptionKey, leftActorIcon,
		rightActorIcon, shout)
};

// In the catalogues below, a look-up by id throws MissingRecord; one by name asks the installed data,
// and logs and gives null.

struct AllEffectData {
	const EffectData* GetEffectFromID(int64_t id) const { return allEffects.Require(id, "effect"); }
	static const EffectData* GetEffectWithName(std::string_view name);

	Catalogue<EffectData> allEffects;
};

struct AllAnimationData {
	const AnimationObject* GetAnimationFromId(int64_t id) const { return allAnimations.Require(id, "animation"); }

	Catalogue<AnimationObject> allAnimations;
};

struct AllInfoData {
	const InfoObjectData* GetInfoObjectFromID(int64_t id) const { return allInfo.Require(id, "info"); }
	static const InfoObjectData* GetInfoObjecttWithName(std::string_view name);

	Catalogue<InfoObjectData> allInfo;
};

struct AllMarkerData {
	const MarkerData* GetMarkerFromID(int id) const { return allMarkers.Require(id, "marker"); }
	static const MarkerData* GetMarkerWithName(std::string_view name);

	Catalogue<MarkerData> allMarkers;
};

struct AllMessageData {
	const MessageData* GetMessageFromID(int id) const { return allMessages.Require(id, "message"); }
	static const MessageData* GetMessageWithName(std::string_view name);

	Catalogue<MessageData> allMessages;
};
