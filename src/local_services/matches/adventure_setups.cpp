/*
 * Rebuilds the set-up a client sends for an adventure from the content's own records, and lists
 * what was dropped on the way. Each Settle function takes the sent set-up by value, reads what it
 * needs from it, then overwrites its effects, consumables, hero variables and map. Player choices
 * pass through TakeOffered, or through WithCardsWon for a deck. RemovalsOf later compares a sent
 * set-up with a settled one and changes neither for the caller.
 */
#include "local_services/matches/adventure_setups.h"

#include "data/all_data.h"
#include "settings/setups/battleground_roll.h"
#include "simbridge/model/premade_setups.h"

#include <algorithm>

using SimBridge::PlayerInfo;

namespace Local {
namespace {

using Supplies = LancersCampaignStepInfoData::SupplyDropOption;

// At most so many of those that were sent, each once and as its record has it.
template <class Record, class Entry>
std::vector<Entry> TakeOffered(const std::vector<Entry>& sent, int Entry::* id, const std::vector<const Record*>& pool, int most)
{
	// Earlier entries win when the limit is reached: with 7, 7, 9 sent, both in the pool and a
	// limit of 1, only one 7 is taken.
	std::vector<Entry> taken;
	for (const Entry& entry : sent) {
		const bool isOffered = std::ranges::count(pool, entry.*id, &Record::uniqueId) > 0;
		// The signed size keeps the comparison right for a limit of zero or less, which takes
		// nothing. Only the id is copied, so values the client attached to the entry are lost.
		if (isOffered && std::ssize(taken) < most && std::ranges::count(taken, entry.*id, id) == 0)
			taken.push_back({entry.*id, {}});
	}
	return taken;
}

void Append(std::vector<MatchEffectId>& effects, const std::vector<MatchEffectId>& more)
{
	effects.insert(effects.end(), more.begin(), more.end());
}

void AppendAll(PlayerInfo& setup, const std::vector<DailyChallengeData::MatchEffectDataPair>& pairs)
{
	// A pair may lack an effect for one side. That side then gets the id -1 instead of a read
	// through null.
	const auto idOf = [](const MatchEffectData* effect) { return MatchEffectId{effect ? effect->uniqueId : -1}; };
	for (const auto& pair : pairs) {
		setup.matchEffectIds.push_back(idOf(pair.playerEffect));
		setup.opponentMatchEffectIds.push_back(idOf(pair.opponentEffect));
	}
}

// What a run has been offered on arriving at the last place where it may meet the step.
Supplies OfferedUpTo(const CampaignLancersBattlegroundData& campaign, CampaignStepId step)
{
	// Holds one more than the last matching index, so 0 means that the step was found nowhere and
	// nothing is added up. A step at indexes 1 and 3 gives 4, and the drops of postSteps 0 to 3
	// count.
	size_t places = 0;
	for (size_t place = 0; place < campaign.possibleSteps.size(); ++place) {
		if (std::ranges::count(campaign.possibleSteps[place].options, step) > 0)
			places = place + 1;
	}
	Supplies sum;
	for (size_t place = 0; place < std::min(places, campaign.postSteps.size()); ++place) {
		for (const auto& option : campaign.postSteps[place]->stepEndSequence) {
			// Other kinds of option in the sequence fail the cast and are passed over.
			if (const auto* drop = dynamic_cast<const Supplies*>(option.get())) {
				sum.cardChoices += drop->cardChoices;
				sum.itemChoices += drop->itemChoices;
				sum.potionChoices += drop->potionChoices;
			}
		}
	}
	return sum;
}

// The deck that the run's reward names, or else one of the same hero.
const PlayableDeckData* DeckOfRun(const CampaignLancersBattlegroundData& campaign, const std::string& reward, HeroId hero)
{
	const auto& decks = campaign.playableDecks;
	auto found = std::ranges::find(decks, reward, &PlayableDeckData::rewardBankId);
	if (found == decks.end())
		found = std::ranges::find(decks, hero, &PlayableDeckData::heroId);
	// With neither the reward nor the hero found, the first deck serves. Null comes back only when
	// the campaign has no decks, and the caller must test for it.
	return found != decks.end() ? *found : decks.empty() ? nullptr : decks.front();
}

OrderedMap<CardId, int> WithCardsWon(const PlayableDeckData& deck, const OrderedMap<CardId, int>& sent, int most)
{
	const AllData& data = AllData::Get();
	OrderedMap<CardId, int> cards;
	// The deck's own cards come first and are never reduced, whatever the client sent.
	for (const StarterCardData& card : deck.cards)
		cards[card.cardId] += card.cardCount;
	for (const auto& [id, copies] : sent) {
		const CardData* card = data.allCardsData.allCards.Find(id);
		// Usability is judged by the hero of the settled deck, not by the one the client named.
		if (!card || !card->availableToPlayer || !card->IsUsableBy(deck.heroId))
			continue;
		const int* had = cards.Find(id);
		// The copies sent include those of the deck, so only the surplus counts as won. With a
		// limit of 3, one copy in the deck and five sent, two are won; if only one choice is left,
		// one is added and later cards get none.
		const int won = std::min({copies, data.deckData.individualCardLimit}) - (had ? *had : 0);
		if (const int taken = std::min(won, most); taken > 0) {
			cards[id] += taken;
			most -= taken;
		}
	}
	return cards;
}

template <class List>
void NoteRemoved(std::vector<SetupRemoval>& removals, SetupRemoval::Kind kind, const List& sent, const List& settled)
{
	List removed;
	// An entry counts as kept if an equal one is settled, so sending the same effect twice is no
	// removal as long as one of them stayed.
	for (const auto& entry : sent) {
		if (std::ranges::count(settled, entry) == 0)
			removed.insert(removed.end(), entry);
	}
	if (!removed.empty())
		removals.push_back({kind, removed.size(), "Not on offer in this match", ToJsonText(removed)});
}

} // namespace

// The run's effects are the opponent's, and with mirrors set up the player's too.
PlayerInfo SettleLunetSetup(PlayerInfo sent, const CampaignLunetData& campaign, const CampaignLunetStepData& step)
{
	// The pool and the limit are the same for both sides, and each call has the whole limit to
	// itself.
	const auto take = [&](const std::vector<MatchEffectId>& effects) {
		return TakeOffered(effects, &MatchEffectId::matchEffectId, campaign.potentialMatchEffects, step.activePickedCards);
	};
	// Both lists must be read before they are overwritten below. The player's own list only tells
	// whether there are mirrors: its content is dropped, and the opponent's checked effects are
	// used for both sides.
	const std::vector<MatchEffectId> ofRun = take(sent.opponentMatchEffectIds);
	const bool isMirrored = !take(sent.matchEffectIds).empty();

	sent.matchEffectIds = GetPlayerEffects(step);
	sent.opponentMatchEffectIds = GetOpponentEffects(step);
	Append(sent.opponentMatchEffectIds, ofRun);
	if (isMirrored)
		Append(sent.matchEffectIds, ofRun);
	sent.consumableIds.clear();
	sent.heroVariableOverrides = {};
	sent.mapId = step.mapId();
	return sent;
}

PlayerInfo SettleBattlegroundSetup(
	PlayerInfo sent, const CampaignLancersBattlegroundData& campaign, const CampaignLevelStepData& step, const GameInfo& game)
{
	// The roll comes from the step and the seed of the run, so nothing the client sent in its
	// set-up can sway it.
	const RandomStepData roll = GetMinionDeckData(&step, game.AdventureSeed);
	const Supplies offered = OfferedUpTo(campaign, step.campaignStepId);

	// The choices are limited before the rolled effects are added, or those would use up the
	// player's share.
	sent.matchEffectIds = TakeOffered(sent.matchEffectIds, &MatchEffectId::matchEffectId, campaign.itemPool, offered.itemChoices);
	Append(sent.matchEffectIds, roll.playerEffects);
	sent.opponentMatchEffectIds = roll.opponentEffects;
	sent.consumableIds = TakeOffered(sent.consumableIds, &ConsumableId::consumableId, campaign.potionPool, offered.potionChoices);
	sent.heroVariableOverrides = roll.playerVariableOverrides;
	sent.mapId = roll.mapId;
	// Without a deck in the campaign, the deck stays as it was sent.
	if (const PlayableDeckData* deck = DeckOfRun(campaign, game.LancersBattlefieldRunIndex, sent.deck.heroId)) {
		sent.deck.heroId = deck->heroId;
		sent.deck.Cards = WithCardsWon(*deck, sent.deck.Cards, offered.cardChoices);
	}
	return sent;
}

// While an honest player chose a deck, the boss's next stage or the next day may have begun. So there, whatever any stage or day
// can bring is no offence.
std::vector<SetupRemoval> RemovalsOf(PlayerInfo sent, PlayerInfo settled, GameType type)
{
	using Kind = SetupRemoval::Kind;
	const AllData& data = AllData::Get();
	// Both set-ups are copies, so widening the settled one here changes the comparison but not
	// what is played.
	if (type == GameType::DailyChallenge)
		AppendAll(settled, data.dailyChallengeData.matchEffects);
	if (type == GameType::BossBattle) {
		AppendAll(settled, data.bossBattleData.possibleMatchEffects);
		AppendAll(settled, data.bossBattleData.possiblePhaseEffects);
		// The entries added above carry no target phase, so a sent one that names a phase would
		// otherwise not equal them.
		for (auto* effects : {&sent.matchEffectIds, &sent.opponentMatchEffectIds}) {
			for (MatchEffectId& effect : *effects)
				effect.modifiedVariables.erase(VariableId::TargetBossPhase);
		}
	}

	std::vector<SetupRemoval> removals;
	NoteRemoved(removals, Kind::HackedMatchEffectIds, sent.matchEffectIds, settled.matchEffectIds);
	NoteRemoved(removals, Kind::HackedOpponentMatchEffectIds, sent.opponentMatchEffectIds, settled.opponentMatchEffectIds);
	NoteRemoved(removals, Kind::HackedConsumableIds, sent.consumableIds, settled.consumableIds);
	// The values are compared as a whole, and reported whole if they differ. Sending none is no
	// offence, even if the settled set-up has some.
	if (const VariableMap& overrides = sent.heroVariableOverrides;
		!overrides.empty() && overrides != settled.heroVariableOverrides) {
		removals.push_back(
			{Kind::HackedHeroVariableOverrides, overrides.size(), "Not on offer in this match", ToJsonText(overrides)});
	}
	return removals;
}

} // namespace Local
