#pragma once

#include "engine/core/event.h"

#include <set>
#include <string>

class SceneObject;

// Finds what a player would take for a mistake on a screen. Make it before the screen opens, so that it hears of the texts
// that are looked up.
class ScreenAudit {
public:
	ScreenAudit();
	~ScreenAudit();

	// A line for each text below the object that is missing, cut off or broken within a word, each picture that is missing,
	// and each widget that is off the screen or under something else; and one if another scene is drawn over the object.
	// Of what a list has scrolled away, only the texts count. The end of a text that says "ellipsis" is passed over.
	std::vector<std::string> FaultsOf(const SceneObject& top) const;

private:
	std::set<std::string> missingKeys;
	ListenerId listener = 0;
};
