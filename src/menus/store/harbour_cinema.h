#pragma once

#include "engine/ui/widget.h"
#include "user/rewarded_video_sdk.h"

// The screening of a short film. Its template is "store/cinema".
class CinemaScreening : public Component {
public:
	// Shows one of them, chosen at random.
	std::vector<Ref<SceneObject>> reels;
	float seconds = 8;

	// To the end, and out.
	Ref<Button> skipButton;
	Ref<Button> leaveButton;

	FIELDS(reels, seconds, skipButton, leaveButton)

	Event<> onWatched;

	// Also after it was watched.
	Event<> onClosed;

protected:
	void OnCreate() override;
	void OnUpdate() override;
	void OnDestroy() override;

private:
	Task<> Play();
	void End();
};

// The harbour's own advertisements, in place of a service's. They earn nothing but a smile.
class HarbourCinema final : public RewardedVideoSdk {
public:
	~HarbourCinema() override;

	void Start(const AdAccount& account, const std::string& userId) override;
	void LoadAd() override;
	bool IsAdReady() const override { return isReady; }
	void ShowAd() override;

private:
	AdAccount account;
	bool isReady = false;
	Ref<CinemaScreening> screening;
};
