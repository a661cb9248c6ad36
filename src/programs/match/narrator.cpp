/*
 * Turns the events of a match into lines of English. Describe first lets LearnNames record what
 * the event introduces, then tries the flow of the match, the actions and the outcomes in turn,
 * and the first that has a line wins. The names and sides learned on the way are the state that
 * later events rely on, so a Narrator has to see the events in order from the start of the match.
 */
#include "programs/match/narrator.h"

#include "common/records/text_source.h"
#include "data/all_data.h"
#include "simbridge/events/all_events.h"

#include <fmt/core.h>

namespace {

std::string Text(std::string_view key)
{
	return ILocProvider::Active().GetText(key);
}

std::string TitleOf(CardId id)
{
	const CardData* card = AllData::Get().allCardsData.allCards.Find(id);
	// A card without data or art still gets a name, its id.
	return card && card->cardArtData ? Text(card->cardArtData->TitleKey()) : ToString(id);
}

std::string MapTitle(int id)
{
	const MapData* map = AllData::Get().allMapData.GetMapById(id);
	return map && map->mapArtData ? Text(map->mapArtData->mapName) : fmt::format("map {}", id);
}

std::string TrapTitle(int id)
{
	const TrapData* trap = AllData::Get().allTrapsData.GetTrapWithId(id);
	return trap && trap->trapArtData ? Text(trap->trapArtData->trapLocsKey + ".Name") : "Trap";
}

const HeroArtData* ArtOf(HeroId id)
{
	const HeroData* hero = AllData::Get().allHeroesData.GetHero(id);
	return hero ? hero->heroArtData : nullptr;
}

std::string AbilityTitle(const HeroArtData* art, int abilityIndex)
{
	constexpr std::string HeroArtData::* kTitles[] = {
		&HeroArtData::firstAbilityTitle, &HeroArtData::secondAbilityTitle, &HeroArtData::thirdAbilityTitle};
	// Abilities count from 1: index 2 reads kTitles[1], while 0, 4 or a hero without art gives the
	// plain number.
	const bool hasTitle = art && abilityIndex >= 1 && abilityIndex <= std::ssize(kTitles);
	return hasTitle ? Text(art->*kTitles[abilityIndex - 1]) : fmt::format("ability {}", abilityIndex);
}

// Empty for a variable whose changes are not worth a line.
std::string_view WordFor(VariableId variable)
{
	switch (variable) {
	case VariableId::CurrentHealth:
		return "health";
	case VariableId::CurrentShield:
		return "shield";
	case VariableId::CurrentArmor:
		return "armour";
	default:
		return {};
	}
}

} // namespace

std::string Narrator::Describe(const ISimEvent& event)
{
	// Names come first because the event that puts a monkey on the board is also the one that
	// tells which slot it takes.
	LearnNames(event);
	// The indent shows the level: none for the flow, two spaces for an action, four for what comes
	// of it.
	if (std::string line = DescribeFlow(event); !line.empty())
		return line;
	if (const std::string line = DescribeAction(event); !line.empty())
		return "  " + line;
	if (const std::string line = DescribeOutcome(event); !line.empty())
		return "    " + line;
	// PrintRecords takes an empty line as nothing to print.
	return {};
}

void Narrator::LearnNames(const ISimEvent& event)
{
	if (const auto* start = event.As<StartMatchEvent>()) {
		for (int seat = 0; seat < kSides; ++seat) {
			const StartMatchPlayerValues& hero = start->playerStartingValues[seat];
			const HeroArtData* art = ArtOf(hero.heroId);
			// Heroes are named like units, so in a match of one hero against itself the second
			// seat's is told apart by a 2.
			sides[seat] = {Christen(hero.heroUniqueId, art ? Text(art->heroName) : ToString(hero.heroId)), art};
		}
	} else if (const auto* card = event.As<AddCardToPlayerHandEvent>()) {
		// Cards in hand keep the bare title; the numbers are for what is on the board.
		names[card->cardObjectId] = TitleOf(card->cardId);
	} else if (const auto* preview = event.As<GivePlayerPreviewCardEvent>()) {
		names[preview->cardObjectId] = TitleOf(preview->cardId);
	} else if (const auto* monkey = event.As<AddMonkeyToPlayFieldEvent>()) {
		Christen(monkey->id, TitleOf(monkey->uniqueDataId));
	} else if (const auto* plimp = event.As<AddPlimpToPlayFieldEvent>()) {
		Christen(plimp->plimpId, TitleOf(plimp->cardId));
	} else if (const auto* trap = event.As<AddTrapToPlayFieldEvent>()) {
		Christen(trap->trapId, TrapTitle(trap->trapDataId));
	}
}

const std::string& Narrator::Christen(ObjectId id, const std::string& title)
{
	// The count does not go down when a unit leaves, so a number is not given twice: the first
	// unit keeps the bare title, and the next of that title gets a 2 even when the first is gone.
	const int number = ++namesakes[title];
	return names[id] = number == 1 ? title : fmt::format("{} {}", title, number);
}

std::string Narrator::DescribeFlow(const ISimEvent& event) const
{
	if (const auto* start = event.As<StartMatchEvent>())
		return fmt::format("{} against {} on {}", sides[0].name, sides[1].name, MapTitle(start->activeMap));
	if (const auto* turn = event.As<StartTurnEvent>())
		return fmt::format("\nRound {}, {}'s turn", turn->currentRound, sides[turn->playerNumber].name);

	const auto* end = event.As<EndMatchEvent>();
	if (!end)
		return {};
	if (end->endMatchWinner == EndMatchWinner::Draw)
		return "\nThe match is a draw\n";
	const int winner = static_cast<int>(end->endMatchWinner);
	// The deck that ran out is the loser's, who sits at 1 - winner.
	const std::string reason = end->wasDeckOut ? fmt::format(": {} has no card left to draw", sides[1 - winner].name) : "";
	return fmt::format("\n{} wins{}\n", sides[winner].name, reason);
}

std::string Narrator::DescribeAction(const ISimEvent& event) const
{
	// This card is known by the object id it had in hand, while the opponent's play below brings
	// its card id along. Denied plays are not told.
	if (const auto* play = event.As<PlayerPlayCardEvent>(); play && !play->actionDenied)
		return fmt::format("{} plays {}", sides[play->playerNumber].name, NameOf(play->cardObjectId));
	if (const auto* play = event.As<OpponentPlayCardEvent>())
		return fmt::format("{} plays {}", sides[play->playerNumber].name, TitleOf(play->cardId));
	if (const auto* ability = event.As<HeroStartUseAbilityEvent>(); ability && !ability->actionDenied)
		return DescribeAbility(*ability);
	if (const auto* attack = event.As<StartMonkeyAttackEvent>())
		return fmt::format("{} attacks {}", NameOf(attack->uniqueMonkeyId), NameOf(attack->targetId));
	if (const auto* defence = event.As<StartMonkeyDefendEvent>())
		return fmt::format("{} defends against {}", NameOf(defence->uniqueMonkeyId), NameOf(defence->targetId));
	if (const auto* attack = event.As<PlimpStartAttackEvent>())
		return fmt::format("{} attacks {}", NameOf(attack->plimpId), NameOf(attack->heroId));
	if (event.As<StormIncreasesStartEvent>())
		return "The storm rises";
	return {};
}

std::string Narrator::DescribeAbility(const HeroStartUseAbilityEvent& ability) const
{
	const Side& side = sides[ability.playerNumber];
	// A target that has no name yet is left out, where NameOf would print a bare id.
	const std::string target = names.contains(ability.targetId) ? " on " + NameOf(ability.targetId) : "";
	return fmt::format("{} uses {}{}", side.name, AbilityTitle(side.art, ability.abilityIndex), target);
}

std::string Narrator::DescribeOutcome(const ISimEvent& event) const
{
	// Positions start at 0, so position 0 is told as slot 1.
	if (const auto* monkey = event.As<AddMonkeyToPlayFieldEvent>())
		return fmt::format("{} takes slot {}", NameOf(monkey->id), monkey->playFieldPosition + 1);
	if (const auto* plimp = event.As<AddPlimpToPlayFieldEvent>())
		return fmt::format("{} sets out towards {}", NameOf(plimp->plimpId), sides[1 - plimp->playerNumber].name);
	if (const auto* trap = event.As<AddTrapToPlayFieldEvent>())
		return NameOf(trap->trapId) + " is laid on the track";
	if (const auto* changed = event.As<TargetVariableChangedEvent>())
		return DescribeChange(*changed);
	if (const auto* died = event.As<DiedEvent>())
		return NameOf(died->id) + " is out";
	return {};
}

std::string Narrator::DescribeChange(const TargetVariableChangedEvent& changed) const
{
	// What changes a unit on its way to the board is over when it arrives.
	const std::string_view word = WordFor(changed.variable);
	if (word.empty() || changed.change == 0 || !names.contains(changed.id))
		return {};
	if (changed.change > 0)
		return fmt::format("{} gains {} {}, now {}", NameOf(changed.id), changed.change, word, changed.value);
	// The value may lie below zero: a change of -5 that ends at -2 reads as a loss of 5 with 0
	// left.
	return fmt::format("{} loses {} {}, {} left", NameOf(changed.id), -changed.change, word, std::max(0, changed.value));
}

std::string Narrator::NameOf(ObjectId id) const
{
	const auto found = names.find(id);
	// The number stands in for ids that were not introduced, since lines such as those for attacks
	// name their target without checking it first.
	return found != names.end() ? found->second : "#" + ToString(id);
}
