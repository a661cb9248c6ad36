#pragma once

#include "data/ids.h"

// Every card there is or will be. Names are keys of wallets and saves and numbers travel between
// peers, so neither is ever changed or used again.
// clang-format off
NAMED_ENUM(CardId, int16_t,
	UNDEFINED = -1, EmptyCard = 0,

	// Plimps: small fry and their flocks
	RedPlimp = 1, Puffling = 2, Drizzlet = 3, PinkPlimp = 4, Mistmite = 5, Gustling = 6, Dewdrop = 9, Sleetkin = 10,
	Fluffkin = 11, DoubleRedPlimp = 13, Breezelet = 14, Sparklet = 15, Smudge = 16, Wisplet = 17, Pufflet = 18, Squallet = 19,
	SwarmRedPlimp = 122, PufflingFlock = 20, DrizzletTwins = 21, GnatCloud = 22,

	// Plimps: swift winds
	Zephyrling = 23, Skitterwind = 24, Hastygust = 25, Tailwinder = 26, Whirligig = 27, Dustdancer = 28, Downdraught = 29,
	Galeprancer = 30, Shutterbanger = 31, HatSnatcher = 32,

	// Plimps: ice and hard shells
	Hailstone = 33, Rimecoat = 34, Sleetshell = 35, Frostbun = 36, Icicling = 37, Glazeback = 38, Snowdumpling = 39,
	Hoarhelm = 40, Slushbucket = 41, Pebblehail = 42,

	// Plimps: fog and hiding
	Fogling = 43, PeaSouper = 44, Hazelurk = 45, Murkmuffin = 46, Duskveil = 47, Smogwort = 48, Mirageling = 49, Gloamer = 51,
	Hushmist = 52, Seafret = 53,

	// Plimps: rain that swells, mends and returns
	Puddlejack = 54, Soakling = 55, Mossdrizzle = 56, Springshower = 57, Monsoonling = 58, Rainbowbelly = 59, Cloudnanny = 60,
	Dampsquib = 61, Lingerling = 62, Encorain = 64,

	// Plimps: thunder and heat
	Thunderloaf = 65, Rumbletum = 66, Cracklepuff = 67, Staticling = 68, Boltbiter = 69, Emberpuff = 70, Swelterling = 71,
	Scorchwind = 72, Sundog = 73, Grumblecloud = 74,

	// Plimps: mischief
	GoldenPlimp = 266, Pursepuff = 75, Wicksnuffer = 76, Pageflipper = 77, Laundrythief = 78, Mimicloud = 79, Hiccup = 80,
	Sneezle = 81, Knotfumbler = 82, Tattlewind = 83,

	// Plimps: those that sit and brood
	Doldrum = 84, Broodcloud = 85, Anchorfog = 86, Stillair = 87, Snowdrift = 88, Cloudbank = 89,

	// Plimps: giants
	OldAnvilhead = 90, GreatOvercast = 91, CumulusRex = 93, Blizzardame = 94, Cyclonius = 95, MotherMonsoon = 96,
	Hailbarge = 97, Stormwhale = 98, TheLongNight = 100, Thunderbanquet = 101,

	// Plimps: brought by storms
	RedPlimpStorm = 63, StormDrizzlet = 102, StormHailstone = 103, StormThunderloaf = 104,

	// Monkeys: storytellers and stage folk
	WizardMonkey = 107, Storyteller = 106, Puppeteer = 108, ShadowPlayer = 109, Balladeer = 111, Fabulist = 113,
	Understudy = 115, Prompter = 117, RiddleKeeper = 119, GrandNarrator = 120, Juggler = 123, ExtraStrongMonkey = 124,

	// Monkeys: tinkers
	TinkerApprentice = 125, CogTinker = 126, SpringWinder = 127, Kettlesmith = 128, Clockmaker = 129, BellowsWright = 130,
	Patchworker = 131, MasterTinker = 132, WindUpHelper = 133, ClockworkSentry = 136, EvenMoreSpikes = 137,
	ScrapCollector = 138,

	// Monkeys: lamplighters and glassblowers
	WickTrimmer = 139, Lamplighter = 140, LanternBearer = 142, BeaconKeeper = 144, Candlemaker = 145, FireflyHerder = 146,
	LighthouseWarden = 147, Glassblower = 148, LensGrinder = 149, PrismCutter = 150,

	// Monkeys: cartographers and sky-watchers
	MapRunner = 151, Cartographer = 152, Surveyor = 153, CompassMaker = 154, Stargazer = 155, CometChaser = 156,
	WeatherReader = 157, VaneWatcher = 158, AlmanacWriter = 159, OrreryKeeper = 160,

	// Monkeys: cooks
	PotScrubber = 161, SoupCook = 162, PepperGrinder = 163, PancakeFlipper = 164, DumplingChef = 165, TeaBrewer = 166,
	NightBaker = 167, HeadChef = 168, JamMaker = 169, NoodlePuller = 170,

	// Monkeys: bell-ringers and musicians
	ChimeChild = 171, BellRinger = 172, GongBearer = 173, CarillonMaster = 174, TownCrier = 175, Drummer = 176,
	FoghornPlayer = 177, OrganGrinder = 178, Whistler = 179, BellFounder = 180,

	// Monkeys: herbalists and keepers of beasts
	SeedSower = 181, Herbalist = 182, RoofGardener = 183, NettlePicker = 188, Beekeeper = 189, MossDoctor = 190,
	HedgeDruid = 191, CloudWolf = 192, WolfPup = 193, PigeonKeeper = 194, MothWhisperer = 195, OldRootwife = 196,

	// Monkeys: the harbour watch
	Lookout = 197, NightWatch = 198, GateWarden = 199, UmbrellaGuard = 200, NetCaster = 201, BroomSergeant = 202,
	WatchCaptain = 203, ChimneySweep = 204, RooftopRunner = 205, SignalFlagger = 206,

	// Monkeys: docks and rigging
	Deckhand = 207, Dockhand = 208, Rigger = 209, Sailmaker = 210, KiteFlyer = 211, KiteCourier = 212, CraneDriver = 213,
	Ferrymonkey = 214, AnchorHauler = 215, HarbourMaster = 216, KnotTier = 217, SkyFisher = 218,

	// Monkeys: market and library
	Peddler = 219, TollKeeper = 220, Auctioneer = 221, CoinPolisher = 222, Postmaster = 223, Scribe = 224, Librarian = 225,
	Bookbinder = 226, InkMixer = 227, Archivist = 228, PaperFolder = 229, PaperCrane = 230,

	// Powers: harm
	PinPrick = 231, PepperCloud = 232, HotKettle = 233, FallingFlowerpot = 234, LanternFlare = 236, NoonBell = 237,
	SpringCleaning = 238, SunThroughGlass = 239, LooseCog = 240, CrackOfDawn = 241, GrandFinale = 242, ChimneySparks = 243,
	HatpinVolley = 244, DroppedAnchor = 245,

	// Powers: mending and shelter
	WarmSoup = 246, HerbalTea = 247, PatchKit = 248, StoutUmbrella = 249, StormShutters = 250, HarbourFeast = 251,
	QuiltedCoat = 252, SafeMooring = 253, GoodNightsSleep = 254, HoneyPoultice = 255,

	// Powers: cards and knowledge
	FreshInk = 256, OldAlmanac = 257, PigeonPost = 258, ChartTheSkies = 259, TallTale = 260, PlotTwist = 261,
	LostAndFound = 262, SecondEdition = 263, RummageSale = 264, MessageInABottle = 265, OnceUponATime = 267, SpyglassPeek = 268,

	// Powers: gold and Plimptonium
	LuckyPenny = 269, MarketDay = 270, HarbourDues = 271, TipJar = 272, BottledLightning = 273, RainBarrel = 274,
	FairTrade = 275, RainyDayFund = 276,

	// Powers: help for monkeys
	ElbowGrease = 277, SpareParts = 278, OilCan = 279, RousingChorus = 280, ExtraPockets = 281, StandingOvation = 282,
	ShiftChange = 283, StrongCoffee = 284, AllHands = 285, Apprenticeship = 286, MovingDay = 287,

	// Powers: weather for Plimps
	FairWind = 288, ColdSnap = 289, RisingDamp = 290, RollingFog = 291, Cloudburst = 292, Updraught = 293, SilverLining = 294,
	GatheringClouds = 295, EchoingThunder = 296, SecondShower = 297, PerfectCalm = 298,

	// Powers: hindrance and tricks
	Lullaby = 299, Headwind = 300, TangledLines = 301, ReturnToSender = 302, Switcheroo = 303, CurfewBell = 304,
	StickyJam = 305, PaperMoon = 306, ClearSkies = 307, RoadWorks = 308, StageTrapdoor = 309,

	// Powers: traps
	WashingLine = 310, WindChimeSnare = 311, ButterflyNet = 312, KiteStrings = 313, FlypaperBunting = 314, LightningRod = 315,

	// Powers: wonders
	FestivalOfLanterns = 316, TheGreatOrrery = 317, TurnBackTheClock = 318, HappilyEverAfter = 319);
// clang-format on
