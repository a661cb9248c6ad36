/*
 * Settles what a match is played with before its session opens. MatchTerms::Settle takes the day,
 * season and event from one moment and has Prepare choose a function by the type of game. That
 * function sets the AI's side, if there is one, and the settleSetup that later turns what a player
 * sent into what the player gets. If it cannot, there are no terms and so no match.
 */
#include "local_services/matches/match_terms.h"

#include "common/basics/enum_text.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/adventure_setups.h"
#include "local_services/matches/leaderboards.h"
#include "settings/document/sku.h"
#include "settings/setups/battleground_roll.h"
#include "settings/setups/boss_setup.h"
#include "settings/setups/daily_challenge_roll.h"
#include "simbridge/model/premade_setups.h"

using SimBridge::PlayerInfo;

namespace Local {
namespace {

// Null when the campaign has no such step of that kind.
template <class Kind>
const Kind* FindStep(const GameInfo& asked)
{
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(asked.CampaignId);
	if (!campaign)
		return nullptr;
	// This is a copy, because the steps of the prologue may be appended to it.
	std::vector<const CampaignStepData*> steps = campaign->campaignSteps;
	if (const auto* withPrologue = dynamic_cast<const CampaignLunetData*>(campaign))
		steps.insert(steps.end(), withPrologue->prologueSteps.begin(), withPrologue->prologueSteps.end());
	const auto found = std::ranges::find(steps, asked.CampaignStepId, &CampaignStepData::campaignStepId);
	// A step that exists but is of another kind gives null as well, so callers need only one test.
	return found == steps.end() ? nullptr : dynamic_cast<const Kind*>(*found);
}

std::vector<DeckSaveData> DecksOfAI(MatchTerms::Opponent opponent)
{
	const AllData& data = AllData::Get();
	std::vector<DeckSaveData> decks;
	if (opponent == MatchTerms::Opponent::FriendlyAI)
		decks = MakeCopies(data.aITutorialDeckData.decks);
	else if (opponent == MatchTerms::Opponent::StrongAI)
		decks = MakeCopies(data.strongDecksData.decks);
	// The starter decks stand in when the opponent has no list of its own or the list is empty.
	return decks.empty() ? StarterDecks() : decks;
}

// Each of these says whether the match can be played.

bool PrepareDuel(MatchTerms& terms, MatchTerms::Opponent opponent)
{
	// The rules would take the map from the first seat's set-up.
	terms.settleSetup = [](PlayerInfo sent) {
		sent.mapId = PlayerInfo::kDrawnMap;
		return sent;
	};
	// Without a set-up for the AI, the second seat stays open for a person.
	if (opponent == MatchTerms::Opponent::Person)
		return true;
	const std::vector<DeckSaveData> decks = DecksOfAI(opponent);
	if (decks.empty())
		return false;
	terms.aiSetup = AIOpponent(RandomElementOrDefault(decks, GlobalRandom()));
	terms.aiSetup->friendlyAI = opponent == MatchTerms::Opponent::FriendlyAI;
	return true;
}

bool PrepareLesson(MatchTerms& terms, const GameInfo& asked)
{
	const auto* step = FindStep<StarterCampaignLevelStepData>(asked);
	if (!step)
		return false;
	// Only the type, campaign and step are taken over. The other fields of the request keep their
	// defaults.
	terms.gameInfo = {asked.GameType, asked.CampaignId, asked.CampaignStepId};
	// The lesson is prepared twice: here without a player, just for the AI's side, and again for
	// the pupil once the set-up arrives.
	terms.aiSetup = PrepareTutorial(*step, {}, {}).playerTwo;
	terms.lentDeck = LessonDeck(step->playerHeroDataId);
	// The deck is copied into the lambda, which outlives these terms being moved. Of what the
	// pupil sends, only the id and the avatar count, and the deck is replaced by the lesson's.
	terms.settleSetup = [step, deck = *terms.lentDeck](const PlayerInfo& sent) {
		PlayerInfo pupil = PrepareTutorial(*step, sent.vessaId, sent.GetAvatar()).playerOne;
		pupil.deck = deck;
		return pupil;
	};
	return true;
}

bool PrepareAdventure(MatchTerms& terms, const GameInfo& asked)
{
	const auto* step = FindStep<CampaignLevelStepData>(asked);
	if (!step)
		return false;
	// The whole request is kept, as the reward for a battleground reads the run's deck from it.
	terms.gameInfo = asked;
	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(asked.CampaignId);
	if (const auto* battleground = dynamic_cast<const CampaignLancersBattlegroundData*>(campaign)) {
		terms.aiSetup = GetMinionDeckData(step, asked.AdventureSeed).Opponent();
		// Capturing by value copies the request, which belongs to the join and may be gone when
		// the set-up is settled. The campaign and the step are pointers into the game's data.
		terms.settleSetup = [=](PlayerInfo sent) {
			return SettleBattlegroundSetup(std::move(sent), *battleground, *step, asked);
		};
	} else if (const auto* lunet = dynamic_cast<const CampaignLunetData*>(campaign)) {
		const auto* act = dynamic_cast<const CampaignLunetStepData*>(step);
		if (!act)
			return false;
		terms.aiSetup = AdventureOpponent(*step);
		terms.settleSetup = [=](PlayerInfo sent) { return SettleLunetSetup(std::move(sent), *lunet, *act); };
	}
	// A campaign of any other kind has set no opponent by now and is turned down here.
	return terms.aiSetup.has_value();
}

bool PrepareChallenge(MatchTerms& terms, const DailyChallengeSettings& settings)
{
	const auto roll = settings.isActive ? DailyChallengeRoll::Of(settings, terms.challengeDay) : std::nullopt;
	if (!roll)
		return false;
	// The AI's side and the player's come from the same roll, which the lambda keeps, so they fit
	// together even if the day changes in between.
	terms.aiSetup = roll->Prepare({}, {}).playerTwo;
	terms.settleSetup = [roll](const PlayerInfo& sent) { return roll->Prepare(sent.vessaId, sent.activeCosmetics).playerOne; };
	return true;
}

bool HoldsBannedCard(const DeckSaveData& deck, const Vessa::Texts& bannedCards)
{
	return std::ranges::any_of(bannedCards, [&](const std::string& name) {
		const std::optional<CardId> card = EnumAsString::TryParse<CardId>(name);
		// Names that are no card are passed over, and a card listed with 0 copies is not held.
		const int* copies = card ? deck.Cards.Find(*card) : nullptr;
		return copies && *copies > 0;
	});
}

bool PrepareBossBattle(MatchTerms& terms, const Leaderboards& boards)
{
	const Orvel::BossSettings& settings = *terms.bossEvent.settings;
	const int64_t globalScore = boards.SumOf(Orvel::BossEventSettings::GetGlobalLeaderboardId(terms.bossEvent.id));
	// The number of beaten stages is also the index of the next one: after two, index 2 is the
	// third stage. Once all of five are beaten, the index stays at 4 and the last stage goes on.
	const int stageIndex = std::min<int>(terms.bossEvent.BeatenStages(globalScore), settings.Stages.size() - 1);
	const Orvel::BossStageSettings* stage = settings.Stages.Find(stageIndex);
	const auto boss = stage ? BossSetup::Of(*stage, stageIndex) : std::nullopt;
	if (!boss)
		return false;

	terms.aiSetup = boss->Prepare({}, {}, {}).playerTwo;
	// Unlike the other modes here, a deck can be refused outright: one banned card gives no set-up
	// at all. The list is copied, so it stays the one from when the match was settled.
	terms.settleSetup = [boss, banned = settings.BannedCards](const PlayerInfo& sent) -> std::optional<PlayerInfo> {
		if (HoldsBannedCard(sent.deck, banned))
			return std::nullopt;
		return boss->Prepare(sent.vessaId, sent.deck, sent.activeCosmetics).playerOne;
	};
	return true;
}

bool Prepare(MatchTerms& terms, LocalServices& services, MatchTerms::Opponent opponent, const GameInfo& asked)
{
	switch (asked.GameType) {
	case GameType::Tutorial:
		return PrepareLesson(terms, asked);
	case GameType::Adventure:
		return PrepareAdventure(terms, asked);
	case GameType::DailyChallenge:
		return PrepareChallenge(terms, services.Get<Economy>().settings.DailyChallenge);
	case GameType::BossBattle:
		return PrepareBossBattle(terms, services.Get<Leaderboards>());
	default:
		// Every type without a case of its own is a duel, against a person or the AI.
		return PrepareDuel(terms, opponent);
	}
}

} // namespace

std::optional<MatchTerms> MatchTerms::Settle(LocalServices& services, GameType type, Opponent opponent, const GameInfo& asked)
{
	const Economy& economy = services.Get<Economy>();
	const DateTime now = services.Now();
	// All of these use one reading of the clock, so a match settled at midnight does not mix two
	// days.
	MatchTerms terms{.gameInfo = {type},
		.challengeDay = economy.settings.DailyChallenge.GetCurrentId(now),
		.season = economy.calendar.SeasonAt(now),
		.bossEvent = economy.calendar.BossEventAt(now),
		.stormId = economy.calendar.StormIdAt(now)};
	terms.bossDay = terms.bossEvent.DailyId(now);
	// The types are compared first, because Prepare goes by the requested one, while the terms
	// carry the reserved one.
	if (asked.GameType != type || !Prepare(terms, services, opponent, asked))
		return std::nullopt;
	return terms;
}

} // namespace Local
