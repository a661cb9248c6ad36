/*
 * Holds the written economy content against its own rules and against the game's records, so that
 * mistakes come out together and not one at a time. CheckRules builds a RuleChecker, whose
 * constructor runs the groups of checks and throws at the end if something failed. The groups
 * share the content, settings, records and list of mistakes of the base class. Expect and
 * ExpectKnown also return whether the condition held, and a check uses that to pass over what it
 * could not read further.
 */
#include "common/text/regex.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "local_services/economy/card_rolls.h"
#include "local_services/economy/content_checker.h"
#include "local_services/economy/content_checks.h"
#include "settings/remote/bank_catalogue.h"
#include "settings/string_validator.h"

namespace Local {
namespace {

using Orvel::DailyStoreClaimType;

constexpr const char* kPictures = "services/documents/appdocs/21/assets/assets";
constexpr size_t kStoreSlots = 3;
constexpr int32_t kMostCardsOfARarity = 20;

// The game's calendar has no place for more, and nobody gets past a day that it does not show.
constexpr size_t kMostDailyRewards = 7;

// The boss's screens have no place for more.
constexpr size_t kMostBossStages = 3;

// Those that the game asks for by name, besides the ones that are made from the prices.
constexpr const char* kNeededProducts[] = {"InitialPack", "AdventurePack", ProductIds::kDeckSlot, "DailyAdReward",
	"DailyChallengeReward", "DailyBossBattleReward", "ChangeOfPaceFeat", "NoAdditivesNecessaryFeat"};

// The nameField is a projection, so it may be a pointer to a member, such as deckName, or a
// function that makes the name, as CheckBossStage needs for its enum ids.
template <class Records>
bool HasNamed(const Records& records, std::string_view name, auto nameField)
{
	return std::ranges::count(records, name, nameField) > 0;
}

// The counter moves on with each entry, in the map's order. Keys 0, 1, 2 pass; 0, 1, 3 fail at the
// 3, where 2 was due; an empty map fails too.
template <class Value>
bool IsNumberedFromZero(const OrderedMap<int32_t, Value>& map)
{
	int32_t next = 0;
	return !map.empty() && std::ranges::all_of(map, [&](const auto& entry) { return entry.first == next++; });
}

class RuleChecker : ContentChecker {
public:
	explicit RuleChecker(const EconomyContent& content) : ContentChecker(content)
	{
		CheckGameSettings();
		CheckPrices();
		CheckQuests("QuestSettings.Daily", settings.QuestSettings->Daily);
		CheckQuests("QuestSettings.Weekly", settings.QuestSettings->Weekly);
		CheckFeats();
		CheckDailyStore();
		CheckPacks();
		CheckChallenge();
		CheckCalendar();
		CheckSeasons();
		CheckBosses();
		CheckStorms();
		CheckLetters();
		CheckMaintenanceAndCreators();
		// From 1 to 7 days pass. This has to stand before ThrowIfFailed, like the groups above.
		const size_t days = settings.DailyRewards->Rewards.size();
		Expect(
			days > 0 && days <= kMostDailyRewards, "DailyRewards.Rewards", fmt::format("needs 1 to {} days", kMostDailyRewards));
		// Comes last so that one run reports the mistakes of all groups. A check added below it
		// would be noted but not thrown here.
		mistakes.ThrowIfFailed();
	}

private:
	using EffectPair = DailyChallengeData::MatchEffectDataPair;

	void CheckGameSettings()
	{
		constexpr size_t kMost = MatchmakingSettings::kMostVersions;
		// What is counted is the result of GetMatchmakingVersions, while the message speaks of
		// compatibleVersions, which may hold one fewer.
		Expect(settings.settings.matchmaking.GetMatchmakingVersions().size() <= kMost, "settings.matchmaking.compatibleVersions",
			fmt::format("takes {} at most", kMost - 1));

		// Without the section, the defaults are checked in its place.
		const AccountManagementConfig accounts = settings.settings.accountManagement.value_or(AccountManagementConfig());
		CheckPattern("CodeValidationRegex", accounts.CodeValidationRegex);
		CheckPattern("PlayerNameValidation", accounts.PlayerNameValidation);
		CheckPattern("EmailValidationRegex", accounts.EmailValidationRegex);
	}

	void CheckPattern(std::string_view name, const std::string& pattern)
	{
		try {
			// Built only to see whether it compiles, then dropped. An std::invalid_argument
			// becomes a mistake with its own text; another kind of exception would end the whole
			// check.
			Regex{pattern};
		} catch (const std::invalid_argument& failure) {
			Expect(false, fmt::format("settings.accountManagement.{}", name), failure.what());
		}
	}

	void CheckPrices()
	{
		const Prices& prices = content.prices;
		// The pairs hold pointers, so the tables are not copied, and the name becomes part of the
		// place that is reported, such as Prices.crafting.
		for (const auto& [name, table] : {std::pair("crafting", &prices.crafting), std::pair("spareCard", &prices.spareCard)}) {
			for (const auto& [rarity, price] : *table)
				Expect(price > 0, fmt::format("Prices.{}.{}", name, ToString(rarity)), "must be above 0");
		}
		for (const auto& [kind, price] : prices.cosmetics) {
			// The key has to be the name of a kind that is a CosmeticObject, so a price for
			// another kind of object is reported even if that kind exists.
			ExpectKnown(std::ranges::count(Kinds::Names(&IsA<CosmeticObject>), kind) > 0, "Prices.cosmetics", "kind", kind);
			Expect(price > 0, "Prices.cosmetics." + kind, "must be above 0");
		}
		for (const auto& [name, levels] : {std::pair("playerLevels", &prices.playerLevels), {"heroLevels", &prices.heroLevels}}) {
			// It is the key that is checked here, not the reward under it.
			for (const auto& entry : levels->rewardsEvery)
				Expect(entry.first > 0, fmt::format("Prices.{}.rewardsEvery", name), "the numbers must be above 0");
		}
		// Looked up among the written products, so one of these has to stand in the settings
		// itself.
		for (const char* id : kNeededProducts)
			ExpectKnown(content.writtenProducts.contains(id), "Products", "product", id);
		for (const auto& [id, product] : content.writtenProducts) {
			for (const std::string& deck : product.decks)
				ExpectKnown(FindPremadeDeck(deck, content.data), fmt::format("Products.{}.decks", id), "premade deck", deck);
		}
	}

	void CheckQuests(const std::string& kindPlace, const Orvel::QuestTypeSettings& kind)
	{
		// No slots are allowed only while quests are switched off as a whole.
		Expect(kind.Slots > 0 || !settings.QuestSettings->IsEnabled, kindPlace + ".Slots",
			"must be above 0, or the game shows an empty page");
		// With 3 slots there must be at least 4 quests, so that one is left to change to. Unlike
		// the rule above, this also holds while quests are off.
		Expect(std::ssize(kind.Quests) > kind.Slots, kindPlace, "needs more quests than slots, or none could be rerolled");
		for (const auto& [id, quest] : kind.Quests) {
			const std::string place = fmt::format("{}.Quests.{}", kindPlace, id);
			// The rest of the loop reads through the pointer, so a null quest must not get past
			// this line.
			if (!Expect(quest && !quest->StatKeys.empty(), place, "needs StatKeys"))
				continue;
			// The cast gives null both when there is no record with this id and when the record is
			// of another type, so either is reported.
			ExpectKnown(dynamic_cast<const QuestArtData*>(records.allArtData.allArtData.Find(id)), place, "QuestArt record", id);
			ExpectTexts(place, {id + ".Description"});
			for (const std::string& key : quest->StatKeys) {
				// StatOf may find nothing, so the test for a value has to come before the arrow.
				const auto stat = StatOf(key);
				ExpectKnown(stat && stat->IsCommonTypeStat(), place + ".StatKeys", "statistic that adds up under the key", key);
			}
			for (const std::string& key : quest->RandomRewards)
				ExpectKnown(settings.QuestSettings->RandomRewards.contains(key), place + ".RandomRewards", "random reward", key);
		}
	}

	void CheckFeats()
	{
		for (const auto& [id, feat] : settings.AchievementsSettings->Achievements) {
			const std::string place = "AchievementsSettings.Achievements." + id;
			// As with quests, a null feat is passed over before it is read further.
			if (!Expect(feat && !feat->StatKeys.empty() && feat->RequiredScore > 0, place, "needs StatKeys and a RequiredScore"))
				continue;
			const FeatData* record = records.allFeatData.GetDataWithName(id);
			// The order matters: the record is known not to be null before its artData is read. A
			// record without artData is accepted, and then no texts are asked for.
			if (ExpectKnown(record, place, "Feat record", id) && record->artData)
				ExpectTexts(place, {record->artData->featName, record->artData->featDescription});
			// These are patterns, which may fit several statistics, whereas a quest's keys are
			// looked up exactly.
			for (const std::string& pattern : feat->StatKeys)
				ExpectKnown(IsPatternOfAStat(pattern), place + ".StatKeys", "statistic", pattern);
		}
	}

	// Tries the pattern on the bare key of one type after another, and if none fits, takes it for
	// the full key of a single statistic.
	static bool IsPatternOfAStat(const std::string& pattern)
	{
		// Starts at PlayCard and stops at the first value that IsDefined rejects, so types must
		// follow one another without gaps to be reached.
		for (auto type = StatType::PlayCard; IsDefined(type); type = static_cast<StatType>(static_cast<int>(type) + 1)) {
			if (Orvel::AchievementsSettings::IsMatchingStatKey(pattern, IStatWrapper(type).StatKey()))
				return true;
		}
		return StatOf(pattern).has_value();
	}

	void CheckDailyStore()
	{
		const Orvel::DailyStoreSettings& store = *settings.DailyStore;
		// These lists need exactly three entries, one for each slot, while PossibleDailyTokens
		// further down may be longer.
		for (const auto& [name, size] : {std::pair("Costs.Card", store.CardsDuziviRudidCosts()->size()),
				 {"Costs.Token", store.TokensDuziviRudidCosts()->size()}, {"TokenRewards", store.TokenRewards.size()},
				 {"CardPackContents", store.CardPackContents.size()}, {"RareChances", store.RareChances.size()}})
			Expect(size == kStoreSlots, fmt::format("DailyStore.{}", name), "needs three entries");
		for (const auto& [type, prices] : store.Costs) {
			// A price of 0 passes here, unlike those in CheckPrices.
			Expect(std::ranges::none_of(prices, [](int32_t price) { return price < 0; }),
				fmt::format("DailyStore.Costs.{}", ToString(type)), "must not be below 0");
		}
		for (const Orvel::CardsByRarity& counts : store.CardPackContents)
			CheckCardCounts("DailyStore.CardPackContents", counts);
		Expect(store.PossibleDailyTokens.size() >= kStoreSlots, "DailyStore.PossibleDailyTokens", "needs at least three entries");

		// The roll may be unknown, so the pointer is tested first. A roll that exists but has no
		// cards among the records is a mistake as well.
		const CardSet* set = content.cardRolls.Find(store.CardRollWeightsId);
		ExpectKnown(set && HasCards(*set, records.allCardsData), "DailyStore.CardRollWeightsId", "roll with cards named",
			store.CardRollWeightsId);
	}

	void CheckPacks()
	{
		CheckCardCounts("CardPacks.CardPackContents", settings.CardPacks->CardPackContents);
		// One id ties four things together: the key of the pack, its CurrencyName, the currency's
		// record and the card roll. Renaming a pack means changing them all.
		for (const auto& [id, pack] : settings.CardPacks->Packs) {
			const std::string place = "CardPacks.Packs." + id;
			Expect(pack.CurrencyName == id, place, "must have the name of its currency");
			ExpectKnown(records.allCurrencyData.GetCurrencyFromName(id), place, "currency", id);
			ExpectKnown(content.cardRolls.contains(id), place, "roll", id);
		}
	}

	// Shared by the store and the packs. A count of 0 or 20 passes, -1 or 21 does not, and NONE
	// may not be a key even with a count of 0.
	void CheckCardCounts(const std::string& place, const Orvel::CardsByRarity& counts)
	{
		Expect(
			!counts.empty() && !counts.contains(Orvel::ZuvCardRarity::NONE), place, "needs counts of Common, UnCommon or Rare");
		for (const auto& entry : counts)
			Expect(entry.second >= 0 && entry.second <= kMostCardsOfARarity, place, "has a count that is out of range");
	}

	void CheckChallenge()
	{
		const DailyChallengeData& known = records.dailyChallengeData;
		for (const auto& [name, weights] : {std::pair("randomDeck", &settings.DailyChallenge.randomDeck),
				 {"randomMap", &settings.DailyChallenge.randomMap}, {"randomEffect", &settings.DailyChallenge.randomEffect}}) {
			// Weights of 0 and 0 fail, 0 and 5 pass. An empty table passes here, which is how
			// decks and effects may be left out; maps get a check of their own below.
			Expect(weights->empty() || std::ranges::any_of(*weights, [](const auto& entry) { return entry.second > 0; }),
				fmt::format("DailyChallenge.{}", name), "needs a weight above 0");
		}
		for (const auto& [name, weight] : settings.DailyChallenge.randomDeck)
			ExpectKnown(HasNamed(known.decks, name, &StarterDeckData::deckName), "DailyChallenge.randomDeck", "deck", name);
		Expect(!settings.DailyChallenge.randomMap.empty(), "DailyChallenge.randomMap", "needs a map");
		for (const auto& [name, weight] : settings.DailyChallenge.randomMap)
			ExpectKnown(records.allMapData.allMaps.Find(name), "DailyChallenge.randomMap", "map", name);
		for (const auto& [name, weight] : settings.DailyChallenge.randomEffect) {
			ExpectKnown(
				HasNamed(known.matchEffects, name, &EffectPair::matchEffectName), "DailyChallenge.randomEffect", "effect", name);
		}
	}

	void CheckCalendar()
	{
		const CalendarRules& calendar = content.calendar;
		const Orvel::BossEventSettings& bosses = settings.GameEvents.Bosses;
		// An empty id counts as known, so a season without an override passes, and so does a turn
		// without a storm.
		const auto isStorm = [&](const std::string& id) { return id.empty() || settings.StormSettings->stormSets.contains(id); };

		Expect(!calendar.seasons.turns.empty() && !calendar.bosses.turns.empty() && !calendar.storms.turns.empty(), "Calendar",
			"seasons, bosses and storms each need a turn");
		ExpectKnown(content.seasonCount > 0, "Calendar.seasons", "RankedSeasonArt record", "Season01");
		// The texts are numbered from 1 without a leading zero: for two seasons, Season1Title and
		// Season2Title.
		for (int season = 1; season <= content.seasonCount; ++season)
			ExpectTexts("Calendar.seasons", {fmt::format("Season{}Title", season)});
		for (const RankedSeasonMetadata& season : calendar.seasons.turns) {
			const std::string& key = season.tierSettings;
			ExpectKnown(settings.RankedSeason->TierSettings.contains(key), "Calendar.seasons.turns", "table of tiers", key);
			ExpectKnown(isStorm(season.stormIdOverride), "Calendar.seasons.turns", "storm set", season.stormIdOverride);
		}
		for (const BossBattleMetadata& boss : calendar.bosses.turns) {
			const Orvel::BossSettings* stages = bosses.Settings.Find(boss.bossSettings);
			const Orvel::BossRewards* rewards = bosses.Rewards.Find(boss.bossRewards);
			// Both pointers are followed below, so both must be found first. If the boss is
			// unknown, the rewards are not looked at for this turn.
			if (ExpectKnown(stages, "Calendar.bosses.turns", "boss", boss.bossSettings) &&
				ExpectKnown(rewards, "Calendar.bosses.turns", "table of rewards", boss.bossRewards)) {
				// Counting from 0 and having equal sizes together mean that no stage lacks
				// rewards: three stages need the keys 0, 1 and 2.
				Expect(IsNumberedFromZero(rewards->StageIdRewards) && rewards->StageIdRewards.size() == stages->Stages.size(),
					fmt::format("GameEvents.Bosses.Rewards.{}.StageIdRewards", boss.bossRewards),
					"needs an entry for each stage");
				CheckBossOnShow("GameEvents.Bosses.Settings." + boss.bossSettings, *stages);
			}
		}
		for (const std::string& storm : calendar.storms.turns)
			ExpectKnown(isStorm(storm), "Calendar.storms.turns", "storm set", storm);
	}

	// What only players would notice. One that has no turn may stay as it is.
	void CheckBossOnShow(const std::string& place, const Orvel::BossSettings& boss)
	{
		Expect(boss.Stages.size() <= kMostBossStages, place, fmt::format("the game shows {} stages", kMostBossStages));
		for (const auto& [number, stage] : boss.Stages) {
			// One for each phase after the first. The game passes over any other, but announces it.
			const HeroData* hero = records.allHeroesData.GetHero(ParseEnum<HeroId>(stage.BossId).value_or(HeroId::None));
			// A hero with 3 phases has 2 skulls. The lower bound keeps a starting value of 0 from
			// giving -1, and without a hero's record the count is 0, so that SkullEffects are then
			// a mistake.
			const int skulls = hero ? std::max(hero->StartingValue(VariableId::MaxBossPhase) - 1, 0) : 0;
			// With 2 skulls, the keys 0 and 1 pass, and so does 0 alone, but not 1 alone.
			Expect(stage.SkullEffects.empty() ||
					(IsNumberedFromZero(stage.SkullEffects) && std::ssize(stage.SkullEffects) <= skulls),
				fmt::format("{}.Stages.{}.SkullEffects", place, number),
				fmt::format("skulls count from 0, and {} has {} of them", stage.BossId, skulls));
		}
	}

	void CheckLetters()
	{
		for (const auto& [key, letter] : content.letters) {
			ExpectTexts("Letters." + key, {key + ".Title", key + ".Description"});
			ExpectKnown(IsPicture(letter.banner), "Letters." + key + ".banner", "picture", letter.banner);
		}
	}

	// Of one that lies elsewhere, or that differs by language or size, nothing is known here.
	bool IsPicture(const std::string& banner) const
	{
		// The disk is asked last, and only for a plain name under the usual prefix. The other
		// cases are accepted unseen.
		return settings.settings.imageUrlPrefix != PlayerSettings::UsualImageUrlPrefix() ||
			StringValidator::IsWebAddress(banner) || banner.find("{{") != banner.npos ||
			Files::FileExists(Files::Join(ContentPath(kPictures), banner));
	}

	void CheckMaintenanceAndCreators()
	{
		// A window that ends at the moment it starts is refused too.
		for (const MaintenanceWindow& window : content.maintenance)
			Expect(window.start < window.end, "Maintenance", "must end after it starts");

		// The game takes the blanks out of what is typed.
		for (const auto& [code, creator] : content.creators)
			Expect(!code.empty() && !creator.empty() && code.find(' ') == code.npos, "Creators." + code,
				"needs a code without blanks, and a name");
	}

	void CheckSeasons()
	{
		for (const auto& [key, tiers] : settings.RankedSeason->TierSettings) {
			Expect(IsNumberedFromZero(tiers), "RankedSeason.TierSettings." + key, "needs tiers, numbered from 0");
			for (const auto& [number, tier] : tiers) {
				const std::string place = fmt::format("RankedSeason.TierSettings.{}.{}", key, number);
				// Relies on the numbering from 0: of 5 tiers the last is number 4. If the
				// numbering is broken, that has been noted above and the loop goes on.
				const bool isLast = number == std::ssize(tiers) - 1;
				// Comparing the two with != demands that exactly one is true: the last tier must
				// not have CompletionRewards, and the others must.
				Expect(tier.CompletionRewards.has_value() != isLast, place, "every tier but the last has CompletionRewards");
				Expect(!tier.StepRewards.empty(), place, "needs StepRewards");
				int32_t points = 0;
				for (const Orvel::RankedSeasonStepRewards& step : tier.StepRewards) {
					// With CompletionPoints of 100, steps at 30 and 60 pass; a second 30 fails,
					// and so does a step at 100. The last tier has no upper bound.
					Expect(step.RequiredPoints > points && (isLast || step.RequiredPoints < tier.CompletionPoints),
						place + ".StepRewards", "the RequiredPoints must rise, between 0 and the CompletionPoints");
					// Moves on even after a mistake, so a step is compared with its direct
					// neighbour: in 50, 20, 30 only the 20 is reported.
					points = step.RequiredPoints;
				}
			}
		}
	}

	void CheckBosses()
	{
		// Goes through all written bosses, with or without a turn, unlike CheckBossOnShow.
		for (const auto& [key, boss] : settings.GameEvents.Bosses.Settings) {
			const std::string place = "GameEvents.Bosses.Settings." + key;
			Expect(!boss.BossName.empty() && IsNumberedFromZero(boss.Stages), place, "needs a BossName, and Stages from 0");
			for (const std::string& card : boss.BannedCards)
				ExpectKnown(records.allCardsData.allCards.Find(card), place + ".BannedCards", "card", card);
			Expect(boss.CardLimits.empty(), place + ".CardLimits", "no screen tells the players of these; use BannedCards");
			int32_t score = 0;
			for (const auto& [number, stage] : boss.Stages) {
				const std::string stagePlace = fmt::format("{}.Stages.{}", place, number);
				// The exchange returns the score of the stage before while storing this one.
				// Scores of 100, 250, 250 fail at the third, and the first must be above 0.
				Expect(stage.CompletionScore > std::exchange(score, stage.CompletionScore), stagePlace, "the scores must rise");
				CheckBossStage(stagePlace, stage);
			}
		}
		for (const auto& [key, rewards] : settings.GameEvents.Bosses.Rewards) {
			// A bracket gets its position from a Place or a Perc; one of them above 0 is enough.
			const auto isWhole = [](const auto& bracket) { return bracket.Rewards && (bracket.Place > 0 || bracket.Perc > 0); };
			Expect(rewards.FinalRewards && std::ranges::all_of(*rewards.FinalRewards, isWhole),
				fmt::format("GameEvents.Bosses.Rewards.{}.FinalRewards", key),
				"needs brackets that each have a position and rewards");
		}
	}

	void CheckBossStage(const std::string& place, const Orvel::BossStageSettings& stage)
	{
		const BossBattleData& known = records.bossBattleData;
		// The records hold an enum, the settings a text, so the names are compared.
		const auto nameOfBoss = [](const BossBattleData::BossDataPair& boss) { return ToString(boss.bossId); };
		ExpectKnown(HasNamed(known.possibleBosses, stage.BossId, nameOfBoss), place + ".BossId", "boss", stage.BossId);

		// A copy, to which the effects of the skulls are added, so that one loop checks them all.
		Texts effects = stage.MatchEffects;
		for (const auto& [skull, more] : stage.SkullEffects)
			effects.insert(effects.end(), more.begin(), more.end());
		for (const std::string& effect : effects) {
			// Being in either list is enough, wherever in the stage the effect was written.
			ExpectKnown(HasNamed(known.possibleMatchEffects, effect, &EffectPair::matchEffectName) ||
					HasNamed(known.possiblePhaseEffects, effect, &EffectPair::matchEffectName),
				place, "effect", effect);
		}
	}

	void CheckStorms()
	{
		for (const auto& [id, storm] : settings.StormSettings->stormSets) {
			// A set without a value counts as an empty one, so its id is known but there is
			// nothing in it to check.
			for (const auto& [round, entry] : storm.value_or(Storm())) {
				// Only what stands before the first colon is the name: "A:2" gives "A". Without a
				// colon, find returns npos and the whole entry is kept.
				const std::string child = entry.substr(0, entry.find(':'));
				ExpectKnown(records.allChildrenData.allChildren.Find(child),
					fmt::format("StormSettings.stormSets.{}.{}", id, round), "storm", child);
			}
		}
	}
};

} // namespace

void CheckRules(const EconomyContent& content)
{
	// Building the checker is the whole check; the object is not used afterwards.
	const RuleChecker checker(content);
}

} // namespace Local
