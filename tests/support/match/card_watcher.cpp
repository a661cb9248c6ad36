/*
 * Checks a match's event stream for wrong payments, negative stores and effects on units that have
 * left. Follow hands each event to the base class, then to the purchase checks and the unit
 * checks. Purchases form a stack: a start event pushes one, changes of gold or plimptonium add to
 * the top one, and an end event pops it and compares price with payment.
 */
#include "support/match/card_watcher.h"

#include "data/all_data.h"

#include <fmt/core.h>

namespace {

int CostOf(const OpponentPlayCardEvent& shown)
{
	// The cost sent with the event wins; the card data's starting value serves only when the event
	// has none.
	const int* cost = shown.variables.Find(VariableId::CostToPlayCard);
	return cost ? *cost : AllData::Get().allCardsData.GetCardWithId(shown.cardId)->StartingValue(VariableId::CostToPlayCard);
}

bool IsCurrency(VariableId variable)
{
	return variable == VariableId::CurrentGold || variable == VariableId::CurrentPlimptonium;
}

} // namespace

void CardWatcher::Follow(const ISimEvent& event)
{
	MatchWatcher::Follow(event);
	FollowPurchase(event);
	FollowEffect(event);
}

void CardWatcher::FollowPurchase(const ISimEvent& event)
{
	if (const auto* start = event.As<StartPlayCardEvent>()) {
		// The price is not known yet; it stays 0 until the card is shown.
		purchases.push_back({.side = start->playerNumber, .currency = VariableId::CurrentGold, .card = start->cardObjectId});
	} else if (const auto* shown = event.As<OpponentPlayCardEvent>()) {
		// A rule may also place the unit of a card, which is no play.
		if (!purchases.empty() && purchases.back().card == shown->cardObjectId) {
			purchases.back().price = CostOf(*shown);
			purchases.back().name = ToString(shown->cardId);
		}
	} else if (const auto* ability = event.As<HeroStartUseAbilityEvent>(); ability && !ability->actionDenied) {
		// The price is read as the ability starts, before its effects can change it. A denied use
		// opens no purchase.
		const Hero& hero = match.HeroOf(ability->playerNumber);
		purchases.push_back({.side = ability->playerNumber,
			.currency = VariableId::CurrentPlimptonium,
			.price = hero.GetAbilityCost(ability->abilityIndex),
			.name = fmt::format("{}'s ability {}", hero.dataName, ability->abilityIndex)});
	} else if (event.As<EndPlayCardEvent>() || event.As<EndHeroAbilityEvent>()) {
		Close();
	} else if (const auto* change = event.As<TargetVariableChangedEvent>(); change && IsCurrency(change->variable)) {
		FollowValue(*change);
	}
}

void CardWatcher::FollowValue(const TargetVariableChangedEvent& change)
{
	// Stores the new value and yields the old one, which is needed for the difference. This
	// happens even with no purchase open, so that the next difference is right.
	const int before = std::exchange(stores[change.playerNumber][change.variable], change.value);
	if (change.value < 0)
		Report(fmt::format("{} is {}", ToString(change.variable), change.value));
	if (purchases.empty())
		return;
	Purchase& open = purchases.back();
	// Only decreases count: gold going from 5 to 3 and then to 4 adds 2 and then 0. A change for
	// the other side, or in the other currency, is not charged to an outer purchase either.
	if (open.side == change.playerNumber && open.currency == change.variable)
		open.taken += std::max(before - change.value, 0);
}

void CardWatcher::Close()
{
	if (purchases.empty())
		return;
	const Purchase closed = std::move(purchases.back());
	purchases.pop_back();
	// Paying too much is reported as well as too little: a price of 3 with 2 taken fails, and so
	// does one with 4.
	if (closed.taken != closed.price)
		Report(fmt::format("{} costs {} and took {}", closed.name, closed.price, closed.taken));
}

void CardWatcher::FollowEffect(const ISimEvent& event)
{
	// Units are noted by card as they arrive, so that a report can name one after it has left.
	if (const auto* monkey = event.As<AddMonkeyToPlayFieldEvent>())
		units[monkey->id] = monkey->uniqueDataId;
	else if (const auto* plimp = event.As<AddPlimpToPlayFieldEvent>())
		units[plimp->plimpId] = plimp->cardId;
	else if (const auto* removed = event.As<RemovedEvent>())
		departed.insert(removed->id);
	else if (const auto* effect = event.As<TargetPlayEffectEvent>())
		ExpectPresent(effect->id, "an effect plays");
	else if (const auto* thrown = event.As<CreateProjectileEvent>())
		ExpectPresent(thrown->targetId, "something lands");
}

void CardWatcher::ExpectPresent(ObjectId unit, std::string_view what)
{
	if (departed.contains(unit))
		Report(fmt::format("{} on {}, which has left", what, ToString(units[unit])));
}
