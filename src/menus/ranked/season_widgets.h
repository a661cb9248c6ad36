#pragma once

#include "menus/ranked/ladder.h"
#include "menus/widgets/kit.h"

struct RankedSeasonArtData;

// Null for a season without any.
const RankedSeasonArtData* ArtOf(const RankedSeasonEvent& season);

// A season's number over its title.
class SeasonHeading : public Component {
public:
	void Show(const RankedSeasonEvent& season);

	Ref<QM_TextUI> seasonIndexText;
	Ref<QM_TextUI> seasonTitle;

	FIELDS(seasonIndexText, seasonTitle)
};

// A rank's emblem on the season's banner, with its name and number.
class RankEmblem : public Component {
public:
	void Show(const RankedSeasonEvent& season, const Rank& rank);

	Ref<Image> tierIcon;
	Ref<Image> tierBanner;
	Ref<QM_TextUI> tierText;
	Ref<QM_TextUI> tierReachedText;

	FIELDS(tierIcon, tierBanner, tierText, tierReachedText)
};
