// What a player has after so many matches, when the AI plays them and the services pay for them. A person does better.

#include "data/game_data.h"
#include "local_services/bank/bank.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/match_grant.h"
#include "settings/document/sku.h"
#include "settings/remote/bank_catalogue.h"
#include "settings/setups/prepared_match.h"
#include "simbridge/model/premade_setups.h"
#include "support/match/headless_match.h"
#include "support/player/player_test.h"
#include "user/stats/trackers/player_progress_stats.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

using namespace WalletKeys;
using Local::MatchTerms;
using SimBridge::PlayerInfo;

namespace {

// A new player's account whose progress is paid by the real services. Play and Learn earn,
// CollectAll turns what is due into levels and claims, and Buy and Craft spend it. Wallets are
// read anew at each call, so the amounts are those after the last payment.
class FirstEvening : public PlayerTest {
protected:
	void SetUp() override
	{
		PlayerTest::SetUp();
		GiveStarterPacks();
	}

	Local::AccountWallets Held() const { return Services().Get<Local::Bank>().WalletsOf(account.id); }
	int64_t Coins() const { return Held().Amount(kCurrencies, kDuziviRudid); }
	int64_t Packs() const { return Held().Amount(kCurrencies, "ClassicCardPack"); }
	int64_t Tokens() const { return Held().Amount(kCurrencies, kUniversalToken); }

	// One match of the kind. Bosses and challenges are as the host sets them up, and all others are duels by another name.
	void Play(const GameInfo& game, DeckSaveData deck = MakeCopy(AllData::Get().startingData.harrowStarterDeck))
	{
		// The count is also the seed, so each match of a test differs from the others while a new
		// run repeats them all. It picks the opponent's deck too: match 1 meets opponents[1 %
		// size].
		const int seed = ++matches;
		const bool isDuel = game.GameType != GameType::BossBattle && game.GameType != GameType::DailyChallenge;
		// Duels are settled on the terms of a FakeRankedDuel, whatever mode was asked for.
		MatchTerms terms = MatchTerms::Settle(Services(), isDuel ? GameType::FakeRankedDuel : game.GameType,
			MatchTerms::Opponent::AI, isDuel ? GameInfo::FakeRankedDuel : game)
							   .value();
		// Puts the real mode back, so that the match is paid for and counted as what was asked for
		// and not as the duel it was settled as.
		terms.gameInfo = game;

		const std::vector<DeckSaveData> opponents = StarterDecks();
		PlayerInfo own = AIOpponent(std::move(deck));
		own.vessaId = account.id;
		PlayerInfo opponent = isDuel ? AIOpponent(opponents[size_t(seed) % opponents.size()]) : terms.aiSetup.value();
		if (isDuel)
			own.mapId = opponent.mapId = AllData::Get().allMapData.allMaps[0]->uniqueId;
		else
			own = terms.settleSetup(own).value();
		// Set after settleSetup, which returns a whole new setup in place of the old one.
		own.isAIControlled = true;

		HeadlessMatch match({.setups = {own, opponent},
			.gameInfo = game,
			.seed = seed,
			.stage = MatchOptions::Stage::Mulligan,
			.recordsEvents = false});
		// Must exist before the first tick, as it follows the simulation from there; its numbers
		// are read once the match has ended.
		const PlayerProgressStats progress(match.sim, match.Side(0));
		while (!match.sim.matchEnded)
			match.Tick(1);
		rounds += match.sim.currentRound;
		// Whatever is not a win is paid as a loss, a draw included.
		Local::GrantMatch(Services(), terms,
			{.account = account.id,
				.result = progress.GetWins() > 0 ? Local::MatchResult::Win : Local::MatchResult::Loss,
				.hero = own.deck.heroId,
				.effort = {.heroDamage = progress.GetHeroDamage(),
					.cardsPlayed = progress.GetPlayedCardCount(),
					.rounds = match.sim.currentRound},
				.statistics = progress.StatWrappers});
	}

	// The next lessons of the first two campaigns, won and paid for.
	void Learn(int count)
	{
		for (const CampaignId campaign : {CampaignId::Campaign1, CampaignId::Campaign2}) {
			for (const CampaignStepData* step : AllData::Get().allCampaignData.GetCampaignById(campaign)->campaignSteps) {
				// The order of the two conditions matters: once count is 0, insert is no longer
				// called, so a lesson that was not taken is not marked as learned. Steps from
				// earlier calls are passed over without using up count.
				if (count == 0 || !learned.insert(step).second)
					continue;
				--count;
				const GameInfo game = {GameType::Tutorial, campaign, step->campaignStepId};
				const auto terms = MatchTerms::Settle(Services(), GameType::Tutorial, MatchTerms::Opponent::AI, game);
				// No match is simulated here; the win is simply granted. It has to come before the
				// purchase of the step's product, which the lesson must first be won for.
				Local::GrantMatch(Services(), terms.value(),
					{.account = account.id, .result = Local::MatchResult::Win, .hero = HeroId::Harrow});
				EXPECT_TRUE(Buy(step->bankId)) << step->name;
			}
		}
		CollectAll();
	}

	// True only if there was no error and the reply confirms the purchase. The data is not looked
	// at after an error.
	bool Buy(const std::string& product, int quantity = 1)
	{
		const Json order = {{"accountHolder", account.id}, {"item", product}, {"quantity", quantity}};
		const ServiceReply reply = Ask(account, "bank/purchase/item", order);
		return reply.error.empty() && reply.data.at("purchaseSuccess") == true;
	}

	bool Claim(const std::string& feat) { return Ask(account, "achievements/claim", {{"AchievementId", feat}}).error.empty(); }

	// Every level, quest and feat that is due.
	void CollectAll()
	{
		// Buys the level after the one held until a purchase is refused. The held level is read
		// again each time, so several levels that are due come one after another.
		while (Buy(ProductIds::PlayerLevel(int(Held().Amount(kLevels, kPlayerLevel)) + 1))) {
		}
		while (Buy(ProductIds::HeroLevel(HeroId::Harrow, int(Held().Amount(kLevels, HeroLevel(HeroId::Harrow))) + 1))) {
		}
		const Json quests = Get(account, "quests/get")["PlayerQuests"];
		for (const char* period : {"DailyQuests", "WeeklyQuests"}) {
			// Asks for each quest whether or not it is finished, and leaves it to the services to
			// refuse the rest. The feats below are handled in the same way.
			for (const Json& quest : quests[period])
				Ask(account, "quests/claim", {{"QuestId", quest["Id"]}});
		}
		for (const auto& feat : Services().Get<Local::Economy>().settings.AchievementsSettings->Achievements)
			Claim(feat.first);
	}

	// In tokens of the card's own kind, which universal ones can be turned into.
	static std::pair<std::string, int> PriceOf(const CardData& card)
	{
		const Local::Product& crafted = Local::EconomyContent::Shipped().products.at(ProductIds::CraftCard(card.DataId));
		// A card's price has a single currency, so the first entry is the whole price.
		const auto& [token, price] = *crafted.costs.Find(kCurrencies)->begin();
		return {token, int(price)};
	}

	bool Craft(const CardData& card)
	{
		const auto [token, price] = PriceOf(card);
		// Converts the full price, even if the player already holds some of the card's own tokens.
		// With a price of 50 this orders 50 conversions and then the card. If the card is refused,
		// the converted tokens stay converted.
		return Buy("Convert_" + token, price) && Buy(ProductIds::CraftCard(card.DataId));
	}

	static const CardData& CardOf(Rarity rarity)
	{
		const auto& cards = AllData::Get().allCardsData.allCards;
		// The first such card in the order of the records. There must be one, because the result
		// is dereferenced without a check.
		return **std::ranges::find_if(
			cards, [&](const CardData* card) { return card->availableToPlayer && card->cardRarity == rarity; });
	}

	std::string Standing() const
	{
		// With no match played the divisor is 1, so the average reads 0.0. Lessons do not count as
		// matches.
		return fmt::format("after {} matches of {:.1f} rounds: level {}, {} coins, {} tokens, {} packs", matches,
			double(rounds) / std::max(matches, 1), Held().Amount(kLevels, kPlayerLevel), Coins(), Tokens(), Packs());
	}

	std::set<const CampaignStepData*> learned;
	int matches = 0;
	int rounds = 0;
};

} // namespace

// A match takes some seven minutes.
TEST_F(FirstEvening, BringsAPackAtOnceAnyCardInHalfAnHourAndASecondHero)
{
	EXPECT_GE(Packs(), 1);
	EXPECT_GE(Tokens(), 2 * PriceOf(CardOf(Rarity::Common)).second) << "the quest for crafting";
	const auto play = [this](int count) {
		for (int match = 0; match < count; ++match)
			Play(GameInfo::FakeRankedDuel);
		// Collected once after the whole batch, so levels and quests come together at its end.
		CollectAll();
	};
	// Four matches of seven minutes are the half hour of the test's name; the next four bring the
	// total to eight, or nearly an hour.
	play(4);
	EXPECT_TRUE(Craft(CardOf(Rarity::UltraRare))) << Standing();
	play(4);
	EXPECT_TRUE(Buy(ProductIds::Hero(HeroId::Solenne))) << Standing();
}

// The lessons take some four minutes each, and those of the second campaign seven.
TEST_F(FirstEvening, BringsAsMuchToWhoeverTakesTheLessonsFirst)
{
	const int64_t packs = Packs();
	Learn(1);
	EXPECT_GT(Packs(), packs);
	Learn(3);
	EXPECT_GE(
		Held().Amount(kLevels, kPlayerLevel), Services().Get<Local::Economy>().settings.settings.dailyChallengeLevelRequirement);
	// The fifth lesson in all, after one and three; the six below make eleven.
	Learn(1);
	EXPECT_TRUE(Craft(CardOf(Rarity::UltraRare))) << Standing();
	Learn(6);
	EXPECT_EQ(Held().Amount(kHeroes, "Pyralis"), 1);
	EXPECT_TRUE(Buy(ProductIds::Hero(HeroId::Solenne))) << Standing();
}

TEST_F(FirstEvening, FeatsOfTheOtherModesAndOfCraftingAreReached)
{
	const GameInfo battleground = {GameType::Adventure, CampaignId::LancersBattleground, CampaignStepId::LancersBattleFinal};
	const GameInfo prologue = {GameType::Adventure, CampaignId::LunetTheAmazing, CampaignStepId::Battle3};
	const std::vector<DeckSaveData> decks = StarterDecks();
	// Five matches a day for 40 days are 200 in all. A day passes after each round, so the daily
	// modes and quests can come round again.
	for (size_t day = 0; day < 40; ++day) {
		for (const GameInfo& game : {GameInfo::RankedSeason, GameInfo::BossBattle, GameInfo{GameType::DailyChallenge}, prologue})
			Play(game);
		// Goes through the starter decks day by day, so that other heroes than Harrow take part.
		Play(battleground, decks[day % decks.size()]);
		CollectAll();
		PassTime(24h);
	}

	// The client reports these two deeds.
	EXPECT_TRUE(Buy("ChangeOfPaceFeat") && Buy("NoAdditivesNecessaryFeat"));
	// Tries each common card and ignores the refusals, since the tokens may run out.
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		if (card->availableToPlayer && card->cardRarity == Rarity::Common)
			Craft(*card);
	}
	EXPECT_TRUE(Craft(CardOf(Rarity::SuperRare))) << Standing();

	// Read after the crafting. A feat that CollectAll has already claimed is not claimed again,
	// and any other must be claimable now.
	const Vessa::Wallet claimed = Held().Read(Orvel::AchievementsSettings::kAchievementsWalletId);
	for (const char* feat : {"UpForAChallenge", "CreatureOfHabit", "IntoTheWeather", "BreakInTheClouds", "CurtainUp",
			 "UpTheRigging", "ChangeOfPace", "Handmade", "FineWork", "SawdustEverywhere", "LastOneStanding", "FullCompany",
			 "NothingAdded", "ClearTheRing", "OneGoodSwing", "CrowdPleaser"})
		EXPECT_TRUE(claimed.contains(feat) || Claim(feat)) << feat << ' ' << Standing();
}
