/*
 * Works out once what searching and sorting need to know of each card, then answers queries from
 * that. Fill has to run before Find, and again after a change of language, since the texts and the
 * ranks of names and keywords depend on it. Find drops the cards that miss a word or fail a
 * filter, then sorts the rest by where the words were found and by the chosen keys. Nothing about
 * the player is stored here: the number of copies is asked of the caller's function each time.
 */
#include "menus/collection/card_shelf.h"

#include "common/basics/strings.h"
#include "common/localisation/text_of.h"
#include "common/text/unicode.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"

namespace Collection {
namespace {

// Empty for None.
template <class Enum>
std::string NameOf(Enum value)
{
	return value == Enum::None ? "" : TextOf(ToString(value));
}

std::string GetCardSubtitle(const CardData& card)
{
	if (const auto* plimp = dynamic_cast<const PlimpCardData*>(&card))
		return NameOf(plimp->plimpType);
	if (const auto* monkey = dynamic_cast<const MonkeyCardData*>(&card))
		return NameOf(monkey->monkeyType) + " " + NameOf(monkey->monkeyClass);
	if (const auto* power = dynamic_cast<const PowerCardData*>(&card))
		return NameOf(power->powerType);
	return "";
}

std::string WithoutTags(std::string text)
{
	// The start is not moved on after a tag is cut out, as the following text has slid into its
	// place: "<b>Guard</b>" becomes "Guard</b>", then "Guard". A "<" that is never closed ends the
	// loop and stays in the text.
	for (size_t start = 0; (start = text.find('<', start)) != text.npos;) {
		const size_t end = text.find('>', start);
		if (end == text.npos)
			break;
		text.erase(start, end - start + 1);
	}
	return text;
}

std::string FirstKeyword(const CardData& card)
{
	const InfoObjectData* info = card.keywordInfo.empty() ? nullptr : card.keywordInfo.front();
	// A defender that lists no keyword still sorts under one. A card with neither gives an empty
	// text, which Fill takes as the sign to put it last.
	if (!info && card.StartingValue(VariableId::IsDefender) >= 1)
		info = AllInfoData::GetInfoObjecttWithName("Defending");
	return info ? WithoutTags(CardTextConverter::ConvertTitle(info->infoTitleKey, card.AllVariables())) : "";
}

// What costs Plimptonium comes before all that costs gold.
float GoldCost(const CardData& card)
{
	const auto cost = float(card.StartingValue(VariableId::CostToPlayCard));
	// A Plimptonium cost of 3 becomes 0.003 - 1 = -0.997 and one of 5 becomes -0.995, so they keep
	// their own order and stay below a gold cost of 0. This holds for costs under 1000.
	return card.StartingValue(VariableId::CostsPlimptonium) > 0 ? cost * 0.001f - 1 : cost;
}

// The kinds of monkeys, then those of Plimps, then those of powers.
float TypeOrder(const CardData& card)
{
	constexpr float kOther = 10;
	const auto place = [](auto type, auto last, float first) {
		// Types count from 1, so a Plimp type of value 2 gets 4 + 2 - 1 = 5. Values below 1 or
		// past the last known type get 10, behind all others.
		return int(type) >= 1 && type <= last ? first + float(type) - 1 : kOther;
	};
	if (const auto* monkey = dynamic_cast<const MonkeyCardData*>(&card))
		return place(monkey->monkeyType, MonkeyType::Support, 0);
	if (const auto* plimp = dynamic_cast<const PlimpCardData*>(&card))
		return place(plimp->plimpType, PlimpType::Large, 4);
	if (const auto* power = dynamic_cast<const PowerCardData*>(&card))
		return place(power->powerType, PowerType::Exotic, 7);
	return kOther;
}

float KindOrder(const CardData& card)
{
	return card.Type() == CardType::Monkey ? 0 : card.Type() == CardType::Plimp ? 1 : 2;
}

// What a Plimp has left when it arrives is what it hits for.
float Attack(const CardData& card)
{
	switch (card.Type()) {
	case CardType::Monkey:
		return float(card.StartingValue(VariableId::BasicDamage));
	case CardType::Plimp:
		return float(card.StartingValue(VariableId::MaxHealth));
	default:
		return 0;
	}
}

// The place of each text among all of them, in the order of a dictionary.
std::vector<float> Ranks(const std::vector<std::string>& texts)
{
	std::vector<std::string> sorted = texts;
	const auto comesBefore = [](const std::string& a, const std::string& b) { return Unicode::Compare(a, b) < 0; };
	std::ranges::sort(sorted, comesBefore);
	std::vector<float> ranks;
	// Equal texts share a rank, because the first match is taken: Ant, Bee, Bee, Cat give 0, 1, 1,
	// 3. The search must use the same comparison as the sort.
	for (const std::string& text : texts)
		ranks.push_back(float(std::ranges::lower_bound(sorted, text, comesBefore) - sorted.begin()));
	return ranks;
}

bool IsOfType(const CardData& card, ShowOnlyCards type)
{
	switch (type) {
	case ShowOnlyCards::Monkeys:
		return card.Type() == CardType::Monkey;
	case ShowOnlyCards::Plimps:
		return card.Type() == CardType::Plimp;
	case ShowOnlyCards::Powers:
		return card.Type() == CardType::Power;
	default:
		return true;
	}
}

bool CanShowCard(const CardData& card, const CardQuery& query, const CardShelf::Copies& copies)
{
	// The copies are asked for last, and only when cards that are not owned are to be hidden.
	return IsOfType(card, query.type) && (query.cardSet == CardSet::None || card.cardSet == query.cardSet) &&
		(query.hero == HeroId::None || card.IsUsableBy(query.hero)) && (query.showNotOwned || copies(card.DataId) > 0);
}

} // namespace

std::string GetCardHeroType(const CardData& card)
{
	const HeroData* hero =
		card.specificToHero.empty() ? nullptr : AllData::Get().allHeroesData.GetHero(card.specificToHero.front());
	return hero ? TextOf(hero->heroArtData->heroName) : "";
}

void CardShelf::Fill()
{
	shelf.clear();
	std::vector<std::string> names, keywords, heroes;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		// What is skipped here is missing from the totals of copies as well as from every search.
		if (!card->availableToPlayer || card->Type() == CardType::None)
			continue;
		const CardArtData& art = *card->cardArtData;
		names.push_back(TextOf(art.TitleKey()));
		keywords.push_back(FirstKeyword(*card));
		heroes.push_back(card->specificToHero.empty() ? "" : ToString(card->specificToHero.front()));
		// The order of these texts is their weight in Match: name 0, type 1, rules 2, hero 3. Find
		// puts the query through the same PlainCapitals, without which the words would not meet.
		shelf.push_back({.card = card,
			.texts = {Unicode::PlainCapitals(names.back()), Unicode::PlainCapitals(GetCardSubtitle(*card)),
				Unicode::PlainCapitals(CardTextConverter::ConvertDescription(art.DescriptionKey(), card->AllVariables())),
				Unicode::PlainCapitals(GetCardHeroType(*card))}});
	}

	// The three lists were filled side by side with the shelf, so index i means the same card in
	// all of them. The shelf may therefore be sorted only after the keys are set.
	const auto nameRanks = Ranks(names), keywordRanks = Ranks(keywords), heroRanks = Ranks(heroes);
	for (size_t i = 0; i < shelf.size(); ++i) {
		const CardData& card = *shelf[i].card;
		auto& keys = shelf[i].keys;
		const auto keysOf = [&](CardSort sort) -> SortKeys& { return keys[size_t(sort)]; };
		keysOf(CardSort::GoldCost) = {.first = GoldCost(card)};
		keysOf(CardSort::Name) = {.first = nameRanks[i]};
		keysOf(CardSort::Type) = {.first = KindOrder(card), .second = TypeOrder(card)};
		keysOf(CardSort::Attack) = {.first = Attack(card)};
		// A card without a keyword gets group 1 and comes after those with one. Find does not turn
		// the group round, so it stays last in descending order too.
		keysOf(CardSort::Keywords) = {.group = float(keywords[i].empty()), .first = keywordRanks[i]};
		keysOf(CardSort::Rarity) = {.first = float(card.cardRarity)};
		// Negated, so that the sets with higher values come first when ascending.
		keysOf(CardSort::Set) = {.first = -float(card.cardSet)};
		keysOf(CardSort::Hero) = {.group = float(heroes[i].empty()), .first = heroRanks[i]};
	}
	// This order settles ties in Find, whose sort is stable: two cards of the same rarity come by
	// cost, then by name.
	std::ranges::stable_sort(shelf, {}, [](const Facts& facts) {
		return std::pair(facts.keys[size_t(CardSort::GoldCost)].first, facts.keys[size_t(CardSort::Name)].first);
	});
}

std::optional<size_t> CardShelf::Facts::Match(const std::vector<std::string>& words) const
{
	// The word found latest decides. With one word in the name (0) and another in the rules (2)
	// the result is 2, and a word found nowhere rules the card out. Without any words the result
	// is 0 for each card, so the sort keys alone decide.
	size_t last = 0;
	for (const std::string& word : words) {
		const auto found = std::ranges::find_if(texts, [&](const std::string& text) { return text.find(word) != text.npos; });
		if (found == texts.end())
			return std::nullopt;
		last = std::max(last, size_t(found - texts.begin()));
	}
	return last;
}

CardShelf::Cards CardShelf::Find(const CardQuery& query, const Copies& copies) const
{
	struct Hit {
		std::tuple<size_t, float, float, float> order;
		const CardData* card;
	};
	std::vector<Hit> hits;
	std::vector<std::string> words = Strings::Split(Unicode::PlainCapitals(query.text), ' ');
	std::erase(words, "");
	const float direction = query.descending ? -1 : 1;
	for (const Facts& facts : shelf) {
		const std::optional<size_t> match = facts.Match(words);
		if (!match || !CanShowCard(*facts.card, query, copies))
			continue;
		const SortKeys& keys = facts.keys[size_t(query.sort)];
		// Descending negates the keys, so costs 3 and 5 become -3 and -5 and the 5 comes first.
		// The place of the match is not negated: better matches lead either way.
		hits.push_back({{*match, keys.group, keys.first * direction, keys.second * direction}, facts.card});
	}

	// Equal ones keep the order of the shelf.
	std::ranges::stable_sort(hits, {}, &Hit::order);
	Cards cards;
	std::ranges::transform(hits, std::back_inserter(cards), &Hit::card);
	return cards;
}

int CardShelf::OwnedCopies(const Copies& copies) const
{
	int total = 0;
	for (const Facts& facts : shelf)
		total += std::min(copies(facts.card->DataId), facts.card->MaxOwneable());
	return total;
}

int CardShelf::MostCopies() const
{
	int total = 0;
	for (const Facts& facts : shelf)
		total += facts.card->MaxOwneable();
	return total;
}

} // namespace Collection
