#pragma once

#include "engine/scene/component.h"

// The film with which a run begins.
namespace QMSplashScreenManager {

// Lays the scene "QMSplashScreen" over the others, plays its video, and ends when the scene is gone again. A click cuts it
// short, and a video that cannot be played is passed over.
Task<> Run(std::function<void()> onSceneLoaded = {});

} // namespace QMSplashScreenManager

// The keys during the splash. A phone's back key leaves the game; at a desk, the usual keys skip as a click does.
class QMSplashScreen : public Component {
protected:
	void OnUpdate() override;
};
