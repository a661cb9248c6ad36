#pragma once

#include "engine/core/enum.h"

#include <array>

namespace Orvel {

// Maps are drawn by these numbers: never reorder them.
NAMED_ENUM(TerritoryContestRelicType, int32_t, None = -1, AmberSextant, AshenLute, BrambleKnot, BrineLantern, CairnSeed,
	CinderQuill, CloudThimble, CopperWren, DewCompass, DuskBell, EchoFlask, FernBuckle, FlintOrchid, FrostSpindle, GaleRibbon,
	GlassAcorn, HearthNail, HollowReed, InkPebble, IvoryMoth, JuniperKey, KelpCrown, LichenMask, MarrowFlute, MistLadle,
	NettleBrooch, Goldmere, OchreDrum, OpalSnail, PeatCandle, QuartzComb, RainAbacus, RustFeather, SaltMirror, SlateKite,
	SorrelCharm, TallowIdol, ThistleLens, TideWhistle, UmberScroll, VelvetAnvil, WaxAntler, WillowGauge, YarrowPin, ZincPetal);

namespace CtRelics {

constexpr std::array TeamStoreOnlyRelics = {TerritoryContestRelicType::VelvetAnvil, TerritoryContestRelicType::WaxAntler,
	TerritoryContestRelicType::WillowGauge, TerritoryContestRelicType::YarrowPin, TerritoryContestRelicType::ZincPetal};

constexpr std::array RelicBlacklist = {TerritoryContestRelicType::OchreDrum, TerritoryContestRelicType::OpalSnail,
	TerritoryContestRelicType::PeatCandle, TerritoryContestRelicType::QuartzComb, TerritoryContestRelicType::RainAbacus};

// The kinds that a map can hold: all the others, in ascending order.
const std::vector<TerritoryContestRelicType>& BaseRelics();

} // namespace CtRelics
} // namespace Orvel
