#pragma once

// The panels that MenuPopups makes from its templates. They take no turn in the queue and bring their own background.
// The classes that fill them lie above this library.

#include "engine/scene/component.h"
#include "vessa/client/conflicts.h"
#include "vessa/models/bank.h"

struct BossBattleEvent;
struct PlayerSaveData;
struct RankedSeasonEvent;

namespace User {
class RewardGroup;
}

// A panel that its caller waits for. The task of its show operation covers its preparation, and ends once IsShowing is
// raised or nothing is to be shown; when that task fails, the host destroys the panel. Otherwise it destroys itself.
class PopupPanel : public Component {
public:
	// The topmost panel that is showing takes the key, whatever it does with it.
	virtual void OnEscape() {}

	// Until closing begins.
	bool IsShowing = false;
};

class RewardsPopup : public PopupPanel {
public:
	virtual Task<> ShowAsync(std::string titleKey, std::shared_ptr<User::RewardGroup> rewards,
		std::shared_ptr<User::RewardGroup> overpurchaseRewards, bool isIAP) = 0;
};

class CardPackPopup : public PopupPanel {
public:
	virtual Task<> ShowAsync(std::shared_ptr<User::RewardGroup> rewards, std::shared_ptr<User::RewardGroup> overpurchaseRewards,
		std::string packType, std::function<void()> openNext) = 0;
};

class SeasonEndPopup : public PopupPanel {
public:
	virtual Task<> ShowRankedSeasonEnded(std::shared_ptr<const RankedSeasonEvent> season) = 0;
};

class BossEndPopup : public PopupPanel {
public:
	virtual Task<> ShowBossBattleEnded(
		std::shared_ptr<const BossBattleEvent> battle, Vessa::Wallets rewards, Vessa::Wallets sharedRewards) = 0;
};

// Lets the player choose between the device's save and the cloud's.
class SaveChoicePopup : public PopupPanel {
public:
	virtual void Init(const Vessa::Client::DataConflict<PlayerSaveData>& conflict) = 0;
};
