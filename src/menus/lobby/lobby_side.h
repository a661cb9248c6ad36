#pragma once

#include "common/localisation/localised_text.h"
#include "data/ids.h"
#include "engine/graphics/image.h"

struct HeroData;
struct RankedSeasonEvent;

// One player's ship in the lobby, with name, avatar, hero and rank. Its template is "lobby/side".
class LobbySide : public Component {
public:
	struct Crew {
		std::string name;
		HeroId hero = {};
		std::vector<CosmeticId> cosmetics;
		bool hasMasterCard = false;

		// Only for a boss.
		std::optional<int> bossStage;
	};

	// Also hides the rank.
	void Show(const Crew& crew);
	void ShowRank(const RankedSeasonEvent& season, int tier, int points);

	Ref<QM_TextUI> playerName;
	Ref<Image> avatar;
	Ref<SceneObject> heroCardContainer;

	// For a hero that has no card.
	Ref<SceneObject> heroIconContainer;
	Ref<Image> heroIcon;
	Ref<Image> heroOverlayIcon;

	Ref<SceneObject> rankInfo;
	Ref<Image> rankIcon;
	Ref<QM_TextUI> rankText;

	FIELDS(playerName, avatar, heroCardContainer, heroIconContainer, heroIcon, heroOverlayIcon, rankInfo, rankIcon, rankText)

private:
	void ShowPortrait(const HeroData* hero, const Crew& crew);
};
