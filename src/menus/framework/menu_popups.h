#pragma once

#include "common/records/asset_references.h"
#include "menus/framework/popup.h"
#include "menus/framework/popup_panels.h"

struct CardData;

// How a popup sits on the screen.
struct PopupOptions {
	bool canShowBackground = true;
	bool canBackgroundAndEscKeyClosePopup = true;

	// Does not wait for the others. The one on screen comes back after it.
	bool cannotWait = false;

	// When this no longer holds, the popup goes by itself, and none of its buttons counts as pressed.
	std::function<bool()> isTrue;
};

// How the reward panel presents what was granted.
struct RewardsOptions {
	bool isIAP = false;

	// A key of the texts.
	std::string title = "Received";
};

// The popup host of a screen. Requests go to the newest host, wait until there is one, and are shown one after another.
// A request is dropped when the game restarts or the player changes, and a popup that is destroyed with its screen counts as
// dismissed. Titles, bodies and labels are shown as given.
class MenuPopups : public Component {
public:
	// Null while no screen has a host.
	static MenuPopups* Instance();

	static Popup* ActivePopup();
	static bool IsPopupActive() { return ActivePopup() != nullptr; }

	// Closes the popup if it allows that, or else tells a panel of Escape. True whenever there was either.
	static bool TryClosePopup();

	// Drops the popup on screen and all that wait.
	static void OnGameRestarted();

	// Ends when the popup is on screen:
	//     ShowGenericPopup({.title = title, .body = body, .right = {.text = yes, .onClick = concede}});
	static Task<> ShowGenericPopup(PopupContent content, PopupOptions options = {});

	// These end when the popup has closed.
	static Task<> Ask(PopupContent content, PopupOptions options = {});
	static Task<> ShowOkPopup(
		std::string title, std::string body, std::function<void()> onOkClicked = {}, PopupOptions options = {});
	static Task<> ShowOkCancelPopup(std::string title, std::string body, std::function<void()> onOkClicked,
		std::function<void()> onCancelClicked = {}, PopupOptions options = {});
	static Task<bool> CanTryAgainPopup(std::string title, std::string body, PopupOptions options = {});

	// Takes the place of a card that is shown already. Ends when the card has loaded.
	static Task<> ShowCardInfo(const CardData& cardData);

	// Say why a call to a service failed. When the session has ended, they say that instead, and their OK logs out.
	static Task<> ShowInternetErrorPopup(std::exception_ptr failure, PopupOptions options = {});
	static Task<bool> ShowInternetErrorTryAgainPopup(std::exception_ptr failure, PopupOptions options = {});
	static Task<> ShowLoggedOutPopup();

	// Tells of a match whose server is lost, for as long as that is true. While it may return, the button says that it does not
	// wait.
	static Task<> ShowServerLost(
		std::string_view textKey, bool mayReturn, std::function<void()> leave, std::function<bool()> isTrue);

	// The account is playing on another device: try again, or quit. Waits for the end of a match, and ends when closed.
	static Task<> ShowSingleSessionConflict(std::function<void()> onPopupClosed = {});

	// The player's answer to such a conflict: the same, and then a restart.
	static void ShowSingleSessionConflictAsync(const Vessa::Client::PlaySessionConflict& conflict);

	// Ends when the popup is on screen. RateUtils decides whether to ask.
	static Task<> ShowRateGamePopup();

	// These end when their panel has begun to close, the rewards a moment later.
	static Task<> ShowRewardsPanel(std::shared_ptr<User::RewardGroup> rewardGroup,
		std::shared_ptr<User::RewardGroup> overPurchaseRewards, RewardsOptions options = {});
	static Task<> ShowRewardsPanel(
		const Vessa::Wallets& rewards, const Vessa::Wallets& shardedRewards, RewardsOptions options = {});
	static Task<> ShowCardPackPanel(std::string cardPackId, std::shared_ptr<User::RewardGroup> cardPackRewardGroup,
		std::shared_ptr<User::RewardGroup> shardedCardPackRewardGroup, std::function<void()> openNext = {});
	static Task<> ShowCardPackPanel(std::string cardPackId, const Vessa::Wallets& cardPackRewards,
		const Vessa::Wallets& shardedCardPackRewards, std::function<void()> openNext = {});
	static Task<> ShowRankedSeasonEnded(std::shared_ptr<const RankedSeasonEvent> endedRankedSeasonEvent);
	static Task<> ShowBossBattleEndedPopup(
		std::shared_ptr<const BossBattleEvent> endedBossBattleEvent, Vessa::Wallets rewards, Vessa::Wallets sharedRewards);

	// Only makes the popup. Null when the request was dropped.
	static Task<Ref<SaveChoicePopup>> ShowDataConflictPopup();

	Ref<SceneObject> popupContainer;
	Ref<Button> background;
	TemplateReference genericPopupTemplate;
	TemplateReference rateGamePopup;
	TemplateReference cardInfoTemplate;
	TemplateReference rewardsTemplate;

	// For the classic, the Ironveil and the Shadeveil pack. Any other pack takes the first.
	std::vector<TemplateReference> cardPackOpenTemplates;
	TemplateReference dataConflictPopupTemplate;

	// While one of these is empty, its request shows nothing.
	TemplateReference rankedSeasonEndedPopup;
	TemplateReference bossBattleEndedPopup;

	FIELDS(popupContainer, background, genericPopupTemplate, rateGamePopup, cardInfoTemplate, rewardsTemplate,
		cardPackOpenTemplates, dataConflictPopupTemplate, rankedSeasonEndedPopup, bossBattleEndedPopup)

protected:
	void OnCreate() override;

private:
	struct Request;

	static Task<Ref<Popup>> Open(Request request);
	static Task<Ref<Popup>> Show(PopupContent content, PopupOptions options,
		TemplateReference MenuPopups::* popupTemplate = &MenuPopups::genericPopupTemplate);
};
