#include "data/all_data.h"
#include "data/game_data.h"
#include "local_services/bank/bank.h"
#include "local_services/claims.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/adventure_setups.h"
#include "local_services/matches/fair_play.h"
#include "support/local_services/local_services_test.h"

using namespace Local;
using enum MatchResult;

namespace {

constexpr const char* kAll = "all";
constexpr const char* kOnlyTheLoss = "loss";
constexpr const char* kOnlyExperience = "experience";
constexpr const char* kNothing = "nothing";

struct Strangers : LocalServicesTest {
	struct Side {
		const char* account;
		MatchResult result;
		const char* address = "";
	};

	// What each side is left with.
	std::pair<std::string, std::string> Judge(
		Side one, std::optional<Side> other, TimeSpan duration, GameType type = GameType::RankedSeason)
	{
		FinishedMatch match{.terms = {.gameInfo = {type}, .challengeDay = 1}, .duration = duration};
		const std::optional<Side> sides[] = {one, other};
		for (int side = 0; side < kSides; ++side) {
			if (sides[side])
				match.sides[side] = Performance{.account = sides[side]->account,
					.address = sides[side]->address,
					.result = sides[side]->result,
					.statistics = {IStatWrapper(StatType::PlayGame, 1), IStatWrapper(StatType::WinStreak)}};
		}
		fairPlay.Judge(match);
		const auto share = [](const std::optional<Performance>& own) {
			if (!own)
				return kNothing;
			if (!own->movesOnLadder)
				return own->statistics.empty() ? kOnlyExperience : "too much";
			return own->statistics.size() == 2 ? kAll : kOnlyTheLoss;
		};
		return {share(match.sides[0]), share(match.sides[1])};
	}

	FairPlay fairPlay{Services()};
};

using Shares = std::pair<std::string, std::string>;

} // namespace

TEST_F(Strangers, EarnNothingByAMatchThatWasTooShort)
{
	const std::tuple<MatchResult, TimeSpan, std::string> againstTheAI[] = {
		{Win, 59s, kNothing}, {Draw, 59s, kNothing}, {Loss, 1s, kOnlyTheLoss}, {Quit, 1s, kOnlyTheLoss}, {Win, 60s, kAll}};
	for (const auto& [result, duration, share] : againstTheAI)
		EXPECT_EQ(Judge({"Ada", result}, {}, duration).first, share) << ToSeconds(duration);

	// Only the day's challenge pays, which it does once in any case.
	const std::string pupil = SignUp().id;
	EXPECT_EQ(Judge({pupil.c_str(), Loss}, {}, 59s, GameType::DailyChallenge).first, kOnlyTheLoss);
	EXPECT_EQ(Judge({pupil.c_str(), Win}, {}, 59s, GameType::DailyChallenge).first, kAll);

	// Nor by several at once.
	EXPECT_EQ(Judge({"Ada", Win}, {}, 10min).first, kNothing);
	StepFor(1min, 1s);
	EXPECT_EQ(Judge({"Ada", Win}, {}, 10min).first, kAll);
	EXPECT_EQ(Judge({"Bo", Win}, Side{"Cy", Loss}, 10s), Shares(kNothing, kOnlyTheLoss));
}

TEST_F(Strangers, WinFairlyAgainstWhoeverGivesUpAtOnceButFewTimesADay)
{
	for (const char* quitter : {"Bo", "Cy", "Di"})
		EXPECT_EQ(Judge({"Ada", Win}, Side{quitter, Quit}, 5s), Shares(kAll, kOnlyTheLoss));
	EXPECT_EQ(Judge({"Ada", Win}, Side{"Ed", Quit}, 5s), Shares(kNothing, kOnlyTheLoss));
	EXPECT_EQ(Judge({"Ada", Win}, Side{"Ed", Quit}, 2min), Shares(kAll, kAll));
	PassTime(24h);
	EXPECT_EQ(Judge({"Ada", Win}, Side{"Fay", Quit}, 5s).first, kAll);
}

TEST_F(Strangers, RiseInFewMatchesADayAgainstTheSameAccountOrAddress)
{
	const auto play = [this](Side one, Side other) {
		StepFor(1min, 1s);
		return Judge(one, other, 5min);
	};
	const int most = Services().Get<Economy>().content.strangers.matchesADayWithOne;
	for (int match = 0; match < most; ++match) {
		EXPECT_EQ(play({"Ada", Draw}, {"Bo", Draw}), Shares(kAll, kAll));
		EXPECT_EQ(play({"Cy", Win, "1.1.1.1"}, {match % 2 ? "Di" : "Ed", Loss, "2.2.2.2"}), Shares(kAll, kAll));
	}
	EXPECT_EQ(play({"Bo", Win}, {"Ada", Loss}), Shares(kOnlyExperience, kOnlyExperience));
	EXPECT_EQ(Judge({"Bo", Win}, Side{"Ada", Quit}, 5s), Shares(kNothing, kNothing));
	StepFor(1min, 1s);
	EXPECT_EQ(Judge({"Bo", Win}, Side{"Ada", Quit}, 2min), Shares(kNothing, kNothing));
	EXPECT_EQ(play({"Cy", Win, "1.1.1.1"}, {"Fay", Loss, "2.2.2.2"}), Shares(kOnlyExperience, kOnlyExperience));
	EXPECT_EQ(play({"Cy", Win, "1.1.1.1"}, {"Fay", Loss, "3.3.3.3"}), Shares(kAll, kAll));
	PassTime(24h);
	EXPECT_EQ(play({"Bo", Win}, {"Ada", Loss}), Shares(kAll, kAll));
}

TEST_F(Strangers, LearnAsFastAsTheyLikeButRepeatALessonOnceAMinute)
{
	const TestAccount pupil = SignUp();
	const auto win = [&] { return Judge({pupil.id.c_str(), Win}, {}, 5s, GameType::Tutorial).first; };
	EXPECT_EQ(win(), kAll);
	EXPECT_EQ(win(), kAll);
	EXPECT_TRUE(Claims::Take(Services().database, pupil.id, Bank::kLessonWon, ToString(CampaignStepId::NoCampaignStep)));
	EXPECT_EQ(win(), kNothing);
	StepFor(1min, 1s);
	EXPECT_EQ(win(), kAll);
}

TEST(AdventureSetups, HoldOnlyWhatTheAdventureOffersByThatStep)
{
	GameData::Shipped().Install();
	const AllData& data = AllData::Get();
	const auto idsOf = [](const std::vector<MatchEffectId>& effects) {
		std::vector<int> ids;
		for (const MatchEffectId& effect : effects)
			ids.push_back(effect.modifiedVariables.empty() ? effect.matchEffectId : -1);
		return ids;
	};
	using Ids = std::vector<int>;
	constexpr int kBounty = 201, kShield = 430, kHeal = 431;
	const MatchEffectId easyBounty = {kBounty, {{VariableId::TriggerMax, 0}}};

	const auto& lunet =
		dynamic_cast<const CampaignLunetData&>(*data.allCampaignData.GetCampaignById(CampaignId::LunetTheAmazing));
	const auto& act = *lunet.GetCampaignStepData<CampaignLunetStepData>(CampaignStepId::Act2);
	SimBridge::PlayerInfo guest =
		SettleLunetSetup({.matchEffectIds = {easyBounty, {kHeal}},
							 .opponentMatchEffectIds = {{kShield, {{VariableId::ShieldAmount, -9}}}, {kHeal}},
							 .consumableIds = {{1}},
							 .heroVariableOverrides = {{VariableId::MaxHealth, 999}}},
			lunet, act);
	EXPECT_EQ(idsOf(guest.opponentMatchEffectIds), Ids{kShield});
	EXPECT_EQ(idsOf(guest.matchEffectIds), Ids{kShield});
	EXPECT_TRUE(guest.consumableIds.empty() && guest.heroVariableOverrides.empty());

	const auto& ground = dynamic_cast<const CampaignLancersBattlegroundData&>(
		*data.allCampaignData.GetCampaignById(CampaignId::LancersBattleground));
	const auto& step = *ground.GetCampaignStepData<CampaignLevelStepData>(CampaignStepId::LancersBattleEasy);
	const PlayableDeckData& deck = *ground.playableDecks.front();
	SimBridge::PlayerInfo sent{.matchEffectIds = {easyBounty}, .heroVariableOverrides = {{VariableId::MaxHealth, 999}}};
	for (const MatchEffectData* item : ground.itemPool)
		sent.matchEffectIds.push_back({item->uniqueId});
	for (const StarterCardData& card : deck.cards)
		sent.deck.Cards[card.cardId] = card.cardCount;
	const int size = sent.deck.GetCardCount();
	for (const CardData* card : data.allCardsData.allCards)
		++sent.deck.Cards[card->DataId];

	// The easy steps come first and second: one item, and three cards.
	GameInfo game = {GameType::Adventure, ground.campaignId, step.campaignStepId};
	game.LancersBattlefieldRunIndex = deck.rewardBankId;
	const SimBridge::PlayerInfo runner = SettleBattlegroundSetup(sent, ground, step, game);
	EXPECT_EQ(idsOf(runner.matchEffectIds), Ids{ground.itemPool.front()->uniqueId});
	EXPECT_EQ(runner.deck.heroId, deck.heroId);
	EXPECT_EQ(runner.deck.GetCardCount(), size + 3);
	EXPECT_TRUE(runner.heroVariableOverrides.empty());
}
