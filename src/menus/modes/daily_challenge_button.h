#pragma once

#include "menus/modes/game_mode_button.h"
#include "menus/widgets/busy.h"

// The match of the day, which is the same for everybody. While the reward for a win waits, the poster claims that instead.
class DailyChallengeButton : public EarnedGameModeButton {
public:
	DailyChallengeButton() : EarnedGameModeButton(GameType::DailyChallenge) {}

	static int GetChallengeId();

	// Opens the lobby, or says that the settings leave nothing to draw.
	static void PlayDailyChallenge(int challengeId);

	Task<> UpdateUI() override;
	bool HasNotification() const override;
	void SeenNotifications() override;

	// False when no reward waits.
	bool TryClaimDailyChallengeReward();

	Ref<BusyCover> processing;
	Ref<SceneObject> playObject;
	Ref<SceneObject> claimObject;
	Ref<SceneObject> claimedObject;
	Ref<SceneObject> unavailableObject;
	Ref<SceneObject> completedTick;
	Ref<QM_TextUI> completeValueTxt;

	FIELDS_WITH_BASE(
		GameModeButton, processing, playObject, claimObject, claimedObject, unavailableObject, completedTick, completeValueTxt)

protected:
	void OnUpdate() override;
	int RequiredLevel() const override;
	void Clicked() override;

private:
	Task<> ClaimDailyChallenge();

	// The one whose state is on show. The screen may be left open past midnight.
	std::optional<int> shownChallenge;

	// Lasts until the reward has been shown.
	BusyFlag claiming;
};
