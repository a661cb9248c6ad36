/*
 * Turns a compact table of towers into the default tower settings, and lists special towers for
 * two of the bosses. Each row of kTowers packs its yes-or-no properties into one integer of Trait
 * bits, which GetDefaultTowerSettings unpacks into separate flags. The names become the keys of
 * the result, so they have to be unique.
 */
#include "orvel/territory/settings/towers.h"

namespace Orvel::CtDefaults {
namespace {

// Each trait is a bit of its own, so a new one takes the next power of two, 32.
enum Trait { Water = 1, Metal = 2, Camo = 4, Reveal = 8, Required = 16 };

struct Tower {
	const char* name;
	int traits;
	// Applies to rows without a third value; only Diver and Galleon give their own, 0.1.
	float proportion = 0.16f;
};

constexpr Tower kTowers[] = {
	{"Slinger", Metal | Camo | Required},
	{"Whirler", Metal | Required},
	{"Kegthrower", Metal | Required},
	{"Burrcaster", Metal | Required},
	{"Rimekeeper", Metal | Reveal | Required},
	{"Tarpourer", Required},
	{"Longbow", Metal | Camo | Required},
	{"Diver", Water | Metal | Reveal | Required, 0.1f},
	{"Galleon", Water | Metal | Camo | Required, 0.1f},
	{"Glider", Metal | Camo},
	{"Windrider", Metal},
	{"Trebuchet", Metal | Reveal},
	{"Ballista", Metal},
	{"Runesinger", Metal | Reveal | Required},
	{"Starcaller", Metal},
	{"Shadestep", Camo | Required},
	{"Brewer", Metal | Required},
	{"Mosswarden", Metal | Required},
	{"Caltropper", Metal | Camo},
	{"Watchpost", Metal | Camo},
	{"Tinker", Metal | Reveal},
	{"Falconer", Metal},
};

} // namespace

CtTowerSettings GetDefaultTowerSettings()
{
	CtTowerSettings settings;
	// The names bind to the members of Tower by position. Rimekeeper has 2 + 8 + 16 = 26, so it
	// gets the metal, reveal and required flags but not those for water and camo.
	for (const auto& [name, traits, proportion] : kTowers) {
		settings[name] = {
			.proportion = proportion,
			.isAdjustedByMapWater = (traits & Water) != 0,
			.isOnMetalList = (traits & Metal) != 0,
			.isOnCamoList = (traits & Camo) != 0,
			.isOnCamoRevealList = (traits & Reveal) != 0,
			.isOnRequiredTowerList = (traits & Required) != 0,
		};
	}
	return settings;
}

TowerListsByBoss GetDefaultBossSpecialTowers()
{
	// Each of the two bosses has three lists, and a tower may be in several: Kegthrower is in the
	// first two of kBosses[1]. That boss sorts its towers by category, while kBosses[2] fills only
	// AllTowers, so a reader has to handle both forms.
	TowerListsByBoss towers;
	towers[kBosses[1]] = {
		{
			.Primary = {"Slinger", "Whirler", "Kegthrower", "Burrcaster", "Rimekeeper"},
			.Military = {"Longbow", "Diver", "Galleon", "Glider", "Windrider", "Ballista"},
			.Magic = {"Runesinger", "Starcaller", "Shadestep", "Mosswarden"},
			.Support = {"Tinker"},
		},
		{.Primary = {"Kegthrower"},
			.Military = {"Longbow", "Glider", "Ballista"},
			.Magic = {"Starcaller"},
			.Support = {"Caltropper"}},
		{.Military = {"Trebuchet"}, .Magic = {"Brewer", "Mosswarden"}, .Support = {"Watchpost", "Falconer"}},
	};
	towers[kBosses[2]] = {
		{.AllTowers = {"Slinger", "Whirler", "Kegthrower", "Burrcaster", "Rimekeeper", "Longbow", "Diver", "Galleon", "Glider",
			 "Windrider", "Trebuchet", "Ballista", "Runesinger", "Starcaller", "Shadestep", "Mosswarden", "Caltropper", "Tinker",
			 "Falconer"}},
		{.AllTowers = {"Slinger", "Longbow", "Galleon", "Glider", "Shadestep", "Caltropper", "Watchpost"}},
		{.AllTowers = {"Rimekeeper", "Diver", "Trebuchet", "Runesinger", "Tinker"}},
	};
	return towers;
}

} // namespace Orvel::CtDefaults
