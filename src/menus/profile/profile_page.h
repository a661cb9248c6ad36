#pragma once

#include "engine/scene/scene_object.h"

class ZuvPlayer;

// A part of the profile that fills itself anew whenever it comes into view, and when the level or the language changes.
class ProfilePage : public Component {
protected:
	// An override calls this first.
	void OnCreate() override;
	void OnEnable() override { Refresh(); }

	virtual void Fill() = 0;

	// The screen lasts no longer than its player's run.
	std::shared_ptr<ZuvPlayer> player;

private:
	void Refresh();
};
