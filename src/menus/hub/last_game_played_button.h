#pragma once

#include "common/localisation/localised_text.h"
#include "common/records/asset_references.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"
#include "menus/framework/menu.h"
#include "menus/widgets/busy.h"
#include "user/save/activity_saves.h"

class ZuvPlayer;

// What the settings, the level or today's finished challenge rule out now.
std::vector<GameType> GetUnavailableGameTypes(const ZuvPlayer& player);

// The main menu's way to play again what was played last, of all that can be played now. Hidden when there is nothing.
// Lessons go on with the next one instead, until all are passed.
class LastGamePlayedButton : public Component {
public:
	// The callback closes the screen that the button lies on.
	void SetButton(std::function<Task<>()> close) { Close = std::move(close); }

	// What can be played changes with the day.
	void Refresh();

	Ref<Button> replayBtn;
	Ref<QM_TextUI> caption;
	Ref<QM_TextUI> gameModeText;
	Ref<Image> picture;

	// For the modes that have no record with a picture.
	SpriteReference duelBackground;
	SpriteReference dailyChallengeBackground;
	SpriteReference joinPrivateMatchBackground;
	SpriteReference createPrivateMatchBackground;

	FIELDS(replayBtn, caption, gameModeText, picture, duelBackground, dailyChallengeBackground, joinPrivateMatchBackground,
		createPrivateMatchBackground)

protected:
	void OnCreate() override;

private:
	struct Offer {
		std::string textKey;
		SpriteReference picture;
		std::function<void()> play;
		std::string captionKey = "Hub.PlayAgain";
	};

	// A screen where a kind of game starts.
	struct Start {
		std::string sceneName;
		MenuDataPtr menuData;
		bool showTransition = false;
	};

	Task<> ShowLastGame();
	Task<Offer> OfferFor(PlayedGamesData::PlayedGame game);
	Offer CampaignOffer(PlayedGamesData::PlayedGame game);
	Offer PrivateMatchOffer();
	Offer RankedOffer();
	Task<Offer> BossOffer();

	std::function<void()> Replay(Start start);
	Task<> PlayLastGameMode(Start start);

	GameType lastGameType = GameType::None;
	std::function<void()> play;
	std::function<Task<>()> Close;
	BusyFlag opening;
};
