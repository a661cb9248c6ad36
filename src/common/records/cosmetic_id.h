#pragma once

#include "engine/core/enum.h"

// Every cosmetic there is or will be. Names are keys of wallets and saves and numbers travel between
// peers, so neither is ever changed or used again. It lies this low because sounds name their voice pack.
// clang-format off
NAMED_ENUM(CosmeticId, int16_t,
	UNDEFINED = -1, NoCosmetic = 0, Storm = 1,

	// Avatars
	AvatarBaseScout = 9, AvatarFernwaldPremium = 10, AvatarLunetPremium = 11, AvatarHarrowThink = 13, AvatarPyrelHeat = 14,
	AvatarSolennePremium = 34, AvatarKestrelPremium = 40, AvatarDreadPlimp = 50, AvatarLancerPremium = 52, AvatarMinion1 = 68,
	AvatarMinion2 = 69, AvatarMinion3 = 70, AvatarMinion4 = 71, AvatarMtFernwaldPremium = 122, AvatarNocturnaPremium = 123,
	AvatarTinker = 12, AvatarLamplighter = 15, AvatarCartographer = 16, AvatarCook = 17, AvatarBellRinger = 18,
	AvatarHerbalist = 19, AvatarStoryteller = 20, AvatarKiteFlyer = 22, AvatarStargazer = 23, AvatarHarbourMaster = 24,
	AvatarPuffling = 25, AvatarDrizzlet = 26, AvatarThunderloaf = 27, AvatarFogling = 28, AvatarHailstone = 29,
	AvatarStormwhale = 30,

	// Card backs
	CardBackDefault = 21, CardBackLanterns = 31, CardBackStarChart = 32, CardBackCogwheels = 33, CardBackPatchwork = 35,
	CardBackRaindrops = 36, CardBackThunder = 37, CardBackTeatime = 38, CardBackKites = 39, CardBackHerbarium = 41,
	CardBackBells = 42, CardBackSunrise = 43, CardBackMidnight = 44, CardBackFrost = 45, CardBackStorybook = 46,
	CardBackChampion = 47,

	// Portraits
	PortraitRope = 48, PortraitBrass = 49, PortraitDriftwood = 51, PortraitIvy = 53, PortraitCloud = 144,
	PortraitStainedGlass = 145, PortraitSilver = 146, PortraitGilded = 147,

	// Overlays
	OverlayFireflies = 148, OverlayDrizzle = 149, OverlaySnowfall = 150, OverlaySparks = 151, OverlayPetals = 152,
	OverlayStardust = 153,

	// The colours and the hats of the battleground's minions
	ClayPlimpPortrait = 55, GreenPlimpPortrait = 57, PrismPlimpPortrait = 61, RedPlimpPortrait = 62, YellowPlimpPortrait = 65,
	LeadPlimpPortrait = 66, BluePlimpPortrait = 67, FrenchMarionOverlay = 56, HelmetMoustaceOverlay = 58,
	MilitaryHelmetOverlay = 59, ModernCamoOverlay = 60, RomanOverlay = 63, ShakoOverlay = 64,

	// Titles
	NameNewcomer = 154, NameDeckhand = 155, NameTinkerer = 156, NameTaleSpinner = 72, NameCloudChaser = 73,
	NameStormTamer = 74, NameKeeperOfLamps = 75, NameHarbourLegend = 76,

	// Hero platforms
	HeroBaseDefault = 81, HeroBaseJetty = 77, HeroBaseWorkbench = 78, HeroBaseBelfry = 79, HeroBaseRoofGarden = 80,
	HeroBaseStage = 82, HeroBaseObservatory = 85, HeroBaseCloud = 86, HeroBaseLilyPond = 157, HeroBaseTreeStump = 158,
	HeroBaseBookStack = 159, HeroBaseCrowsNest = 160, HeroBaseRooftop = 161, HeroBaseSummit = 162, HeroBaseCrescent = 163,

	// Emotes
	EmoteGoodLuck = 87, EmoteGoodGame = 88, EmoteNicePlay = 89, EmoteThanks = 90, EmoteThinking = 91, EmoteWaiting = 92,
	EmoteRNG = 93, EmoteWhatHappened = 94, EmoteHello = 95, EmoteOops = 96, EmoteBravo = 97, EmoteYawn = 98, EmoteTeatime = 99,
	EmoteGasp = 100, EmoteGiggle = 101, EmoteRainCheck = 102, EmoteEureka = 116, EmoteBow = 117,

	// Pets
	PetFirefly = 118, PetPigeon = 119, PetClockworkMouse = 120, PetLanternMoth = 121, PetPuffling = 124, PetWolfPup = 125,
	PetPaperCrane = 129, PetTeapot = 130, PetBumblebee = 134, PetSkyMinnow = 135, PetSnail = 136, PetOwlet = 137, PetKite = 141,
	PetEmber = 142, PetRaincloud = 143,

	// Voice packs
	AltVoiceSolenne01 = 105, AltVoiceFernwald01 = 106, AltVoiceHarrow01 = 107, AltVoicePyrel01 = 126, AltVoiceLunet01 = 127,
	AltVoiceKestrel01 = 128,

	// Other faces of the hero cards
	AltHarrowHeroCard01 = 108, AltPyrelHeroCard01 = 109, AltFernwaldHeroCard01 = 110, AltLunetHeroCard01 = 111,
	AltSolenneHeroCard01 = 112, AltKestrelHeroCard01 = 113, AltLancerVaneHeroCard01 = 114, AltMountainFernwaldHeroCard01 = 115,
	AltNocturnaHeroCard01 = 131);
// clang-format on

// False for the two values that stand for no cosmetic.
constexpr bool IsCosmetic(CosmeticId id)
{
	return id != CosmeticId::UNDEFINED && id != CosmeticId::NoCosmetic;
}
