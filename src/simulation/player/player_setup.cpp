// A side before its first turn: the check of its set-up, the map and the mulligan.

#include "data/all_data.h"
#include "data/card_id.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/match.h"
#include "simulation/player/deck_check.h"

namespace Simulation {
namespace {

constexpr int kNaughtyHealth = 50;

const HeroData* HeroOf(const DeckSaveData& deck)
{
	return AllData::Get().allHeroesData.GetHero(deck.heroId);
}

// Returns a copy, since the set-up it goes into may be trimmed later and the shared starting data
// must stay as it is. It throws if the starter deck has no known hero, because the caller
// dereferences that hero.
DeckSaveData FallbackDeck()
{
	DeckSaveData deck = MakeCopy(AllData::Get().startingData.harrowStarterDeck);
	if (!HeroOf(deck))
		throw MatchError("A deck is not valid, and there is no starter deck to play instead");
	return deck;
}

void TrimSetup(const Player& player, SimBridge::PlayerInfo& playerInfo)
{
	MatchServices& services = player.sim.services;
	// Validate runs on each host, as it is the loop's range; only logging and reporting are
	// limited to a dedicated server.
	for (const SetupRemoval& removal : playerInfo.Validate(player.sim.gameInfo)) {
		if (!services.IsDedicatedServer())
			continue;
		player.LogTag(SetupRemoval::kLogTag, removal.message);
		services.SetupTrimmed(SetupContextOf(player), removal);
	}
}

} // namespace

Task<> Player::ValidateAndInitializePlayer(SimBridge::PlayerInfo& playerInfo)
{
	DeckVerdict verdict{.cosmetics = playerInfo.activeCosmetics};
	// The check is skipped only if the side is marked as AI and also carries the AI id. One
	// without the other is still checked.
	if (!playerInfo.isAIControlled || playerInfo.vessaId != SimBridge::PlayerInfo::kAiVessaId) {
		// Taken before the wait, because the match may end during it. The token is tested before
		// any member is touched again.
		const CancellationToken matchLifetime = sim.Lifetime();
		verdict = co_await ValidateDeck(*this, playerInfo);
		matchLifetime.ThrowIfCancellationRequested();
	}
	if (!verdict.valid || !HeroOf(playerInfo.deck))
		playerInfo.deck = FallbackDeck();
	TrimSetup(*this, playerInfo);
	playerInfo.activeCosmetics = verdict.cosmetics;

	// The deck gets only its list here. Its cards are made later by CreateCards, which needs the
	// hero for card backs and for the deck count.
	deck = &sim.Create<Deck>(*this, playerInfo.deck.Cards);
	hand = &sim.Create<Hand>(*this);
	playField = &sim.Create<PlayField>(*this);
	graveyard = &sim.Create<Graveyard>(*this);
	hero = &sim.Create<Hero>(*this, verdict.cosmetics);
	hero->SetDataWithoutTriggers(*HeroOf(playerInfo.deck), playerInfo.heroVariableOverrides);

	// A trigger that runs on creation may look at the other side.
	if (Opponent().hero) {
		// The side set up first finds no opposing hero and skips this; the second attaches the
		// triggers for both.
		for (const Player* player : sim.players)
			player->hero->AttachTriggers();
	}
}

// The zones restore their cards without adjusting the hero's counters, so those have to come with
// the hero's own state.
void Player::LoadSaveState(const PlayerState& saveState)
{
	hero->LoadSaveState(saveState.heroSaveStateData);
	deck->LoadSaveState(saveState.deckSaveStateData);
	hand->LoadSaveState(saveState.handSaveStateData);
	graveyard->LoadSaveState(saveState.graveyardSaveStateData);
	for (const MonkeyState& monkey : saveState.monkeySaveStateDatas)
		playField->LoadMonkey(monkey);
	for (const PlimpState& plimp : saveState.plimpSaveStateDatas)
		playField->LoadPlimp(plimp);
}

void Player::PlayerConfirmMap(bool vetoMap, int activeMapIndex)
{
	sim.ConfirmMap(playerIndex, vetoMap, activeMapIndex);
}

void Player::PlayerReady()
{
	sim.PlayerReady(playerIndex);
}

// -1 means that this side has no mulligan open, while 0 means that it is open and nothing has been
// swapped yet.
int Player::GetMulliganCount() const
{
	return mulliganedCards ? static_cast<int>(mulliganedCards->size()) : -1;
}

int Player::GetMulliganMax() const
{
	return mulliganedCards ? hero->GetInt(VariableId::MulliganMax) : -1;
}

void Player::PlayerMulliganCard(ObjectId cardObjectId)
{
	if (!sim.IsMulliganOpen())
		return;

	const int used = GetMulliganCount();
	const int most = GetMulliganMax();
	Card* card = hand->FindCard(cardObjectId);
	const CardId cardId = card ? card->data->DataId : CardId::UNDEFINED;
	// With no mulligan open both numbers are -1, and -1 >= -1 refuses the swap before the empty
	// list is dereferenced. The event then shows 0 for both.
	if (!card || used >= most || !deck->CanDraw()) {
		sim.AddSimEvent(MulliganCardEvent{playerIndex, cardId, std::max(used, 0), std::max(most, 0), false});
		return;
	}

	// The card is set aside and not put back into the deck, so it cannot come straight back as its
	// own replacement.
	mulliganedCards->push_back(card);
	hand->RemoveCard(*card);
	if (Card* replacement = deck->DrawCard())
		hand->AddCard(*replacement, true);
	sim.AddSimEvent(MulliganCardEvent{playerIndex, cardId, used + 1, most, true});
	// The last allowed swap confirms the hand by itself: with a maximum of 3, the third swap has
	// used = 2, and 2 + 1 == 3.
	if (used + 1 == most)
		PlayerConfirmHand();
}

void Player::PlayerConfirmHand()
{
	// An empty mulliganedCards also means already confirmed, so a second confirmation does
	// nothing.
	if (!sim.IsMulliganOpen() || !mulliganedCards)
		return;
	ReturnMulliganedCards();
	sim.ConfirmHand(playerIndex);
}

void Player::CloseMulligan()
{
	// Both -1 and 0 skip the return, which spares the deck a needless shuffle and the random
	// sequence the numbers for it.
	if (GetMulliganCount() > 0)
		ReturnMulliganedCards();
	mulliganedCards.reset();
}

// Needs an open mulligan. The cards are inserted directly, and it is Shuffle that brings the deck
// count up to date as well as hiding where they went.
void Player::ReturnMulliganedCards()
{
	deck->cards.insert(deck->cards.end(), mulliganedCards->begin(), mulliganedCards->end());
	mulliganedCards.reset();
	deck->Shuffle();
}

void Player::StartMatch()
{
	// Both values are set, so the side starts at full health under the replaced maximum.
	if (sim.services.IsOnNaughtyList(vessaID)) {
		hero->SetValue(VariableId::MaxHealth, kNaughtyHealth);
		hero->SetValue(VariableId::CurrentHealth, kNaughtyHealth);
	}
	CompileAndSendAvailableActions();
}

} // namespace Simulation
