#pragma once

// Small components, each for one thing.

#include "audio/audio_components.h"
#include "common/localisation/localised_text.h"
#include "engine/animation/animator.h"
#include "engine/input/pointer.h"
#include "ingame_ui/animation/animated_object.h"
#include "ingame_ui/animation/cosmetic_modifiers.h"

// Shows its object only during the highlight.
class TargetableEnabler : public TargetableModifier {
public:
	void SetTargetable() override { Object().SetActive(true); }
	void ClearTargetable() override { Object().SetActive(false); }
};

// Shown while its cosmetic is active.
class CosmeticEnabler : public CosmeticModifier {
public:
	Task<> UpdateCosmetics(std::vector<CosmeticId> activeCosmetics) override;

	const CosmeticObject* cosmetic = nullptr;

	FIELDS(cosmetic)
};

// Has its object drawn just after the usual queue.
class MaskedObject : public Component {
protected:
	void OnEnable() override;
};

// A delay as a number beside its icon, or another icon when it has run out.
class PlimpGroupingDelay : public Component {
public:
	void DisplayDelay(int delay);

	Ref<Text> delayText;
	Ref<SceneObject> delayIcon;
	Ref<SceneObject> delay0Icon;

	FIELDS(delayText, delayIcon, delay0Icon)
};

// Lets content note which object of the match an effect belongs to.
class ObjectEffect : public Component {
public:
	void Init(int objectId) { objectUniqueId = objectId; }

	int objectUniqueId = 0;

	FIELDS(objectUniqueId)
};

// Shows another object while the pointer is over its own.
class ShowObjectOnMouseOver : public Component, public HoverHandler {
public:
	void OnPointerEnter(const PointerEvent&) override { objectToShow->SetActive(true); }
	void OnPointerExit(const PointerEvent&) override { objectToShow->SetActive(false); }

	Ref<SceneObject> objectToShow;

	FIELDS(objectToShow)

protected:
	void OnStart() override { objectToShow->SetActive(false); }
};

// Hides its object, which is there only for whoever edits the scene.
class TurnOffOnRelease : public Component {
protected:
	void OnCreate() override { Object().SetActive(false); }
};

// Destroys another component when it is run.
class TurnOffComponentOnRelease : public Component {
public:
	void Run();

	Ref<Component> component;

	FIELDS(component)
};

// Keeps what content sets on the animator beside it until it is enabled. The first value of a bool and one of each trigger count.
class StupidAnimationFixer : public Component {
public:
	void AddBool(const std::string& key, bool value);
	void AddTrigger(const std::string& key);

protected:
	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override { ready = false; }

private:
	OrderedMap<std::string, bool> boolParameters;
	std::vector<std::string> triggerParameters;
	Ref<Animator> animator;
	bool ready = false;
};

// Gives a heading that several pages share the text of this one, whenever it is shown.
class HeaderSwapper : public Component {
public:
	Ref<QM_TextUI> headerTxt;
	std::string headerLocs;

	FIELDS(headerTxt, headerLocs)

protected:
	void OnEnable() override;
};

// Fills its object's QM_TextUI from a key and fixed arguments, whenever it is enabled or the language changes.
class LocalisedTextFormatter : public Component {
public:
	std::string locsKey;
	std::vector<std::string> parameters;

	// The parameters are keys themselves.
	bool localiseParams = false;

	FIELDS(locsKey, parameters, localiseParams)

protected:
	void OnEnable() override;
	void OnDisable() override;

private:
	void Refresh();

	ListenerId languageListener = 0;
};

// Lets a template carry a sound entry.
class AudioTemplateScript : public Component {
public:
	const AudioData* audioDefData = nullptr;

	FIELDS(audioDefData)
};

// Marks the objects that carry it, and does nothing.
class CameraSwap : public Component {};
