/*
 * Turns a reward group into a flat list of display entries, each with an amount, a picture and
 * text keys. The three functions at the end each fill an EntryList of their own, which looks ids
 * up in AllData, appends what it finds and keeps the order of the calls. That order is the order
 * of the icons. Apart from the composed text of a card, entries hold keys and not texts, so Title
 * and Description translate at the moment they are called.
 */
#include "menus/rewards/reward_entries.h"

#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "user/wallets/reward_group.h"

namespace {

// Empty for None.
template <class Enum>
std::string NameOf(Enum value)
{
	// None is caught before the lookup, so that it is never treated as a text. As a second part,
	// the empty result makes Joined leave out the dash.
	return value == Enum::None ? "" : TextOf(ToString(value));
}

std::string Joined(const std::string& first, const std::string& second)
{
	// The second part alone decides on the dash: "Rare" with "" stays "Rare", while "Rare" with
	// "Large" becomes "Rare - Large".
	return second.empty() ? first : first + " - " + second;
}

// "Rare - Large"
std::string KindOf(const CardData& card)
{
	// The record's dynamic type decides which two facts are told: rarity and type for a plimp or a
	// power, type and class for a monkey.
	if (const auto* plimp = dynamic_cast<const PlimpCardData*>(&card))
		return Joined(NameOf(card.cardRarity), NameOf(plimp->plimpType));
	if (const auto* power = dynamic_cast<const PowerCardData*>(&card))
		return Joined(NameOf(card.cardRarity), NameOf(power->powerType));
	const auto* monkey = dynamic_cast<const MonkeyCardData*>(&card);
	// A null pointer means a card of some further type. Such a card, and a monkey of type None or
	// Util, gets an empty text.
	if (!monkey || monkey->monkeyType == MonkeyType::None || monkey->monkeyType == MonkeyType::Util)
		return {};
	return Joined(NameOf(monkey->monkeyType), NameOf(monkey->monkeyClass));
}

std::string RulesOf(const CardData& card)
{
	// The text depends on the variables of this one card, so it has to be composed here and cannot
	// be left as a key for later.
	return CardTextConverter::ConvertDescription(card.cardArtData->DescriptionKey(), card.AllVariables());
}

// Gathers entries, kind by kind.
class EntryList {
public:
	// One whose texts are under the key with ".Name" and ".Description".
	void Add(const std::string& key, const SpriteReference& picture, int32_t amount = 0)
	{
		// The members that are left out keep their defaults: no composed description, no currency,
		// no kind and no voice lines. AddAvatars and AddVoicePacks fill in theirs afterwards.
		entries.push_back({amount, picture, key + ".Name", key + ".Description"});
	}

	// The count is unsigned, and a negative number converted to it would become huge, so callers
	// with a signed count raise it to 0 first. A count of 3 gives three separate entries of amount
	// 0, which show no number.
	void AddEach(size_t count, const std::string& key, const SpriteReference& picture)
	{
		for (size_t added = 0; added < count; ++added)
			Add(key, picture);
	}

	void AddCurrencies(const std::vector<CraftingCost>& amounts)
	{
		// The values follow the order of the struct's members. The nullopt leaves the composed
		// description out, so that the description's key is used. The entry does not own the
		// currency and must not outlive it.
		for (const auto& [currency, amount] : amounts)
			entries.push_back({amount, currency->icon, currency->title, currency->description, std::nullopt, currency});
	}

	// The forwarding reference takes a temporary view, such as the reversed cards of SummaryOf, as
	// well as the group's own container.
	void AddCards(std::ranges::range auto&& cards, std::string (*describe)(const CardData&))
	{
		for (const auto& [id, copies] : cards) {
			// The empty braces stand for the description's key, which is not needed because the
			// text from describe takes its place.
			if (const CardData* card = all.allCardsData.allCards.Find(id))
				entries.push_back({copies, card->cardArtData->cardIcon, card->cardArtData->TitleKey(), {}, describe(*card)});
		}
	}

	// The pointer to a member chooses which sprite is read from each record, so that card backs
	// can use their small icon through the same loop.
	void AddCosmetics(const std::vector<CosmeticId>& ids, SpriteReference CosmeticObject::* icon = &CosmeticObject::largeIcon)
	{
		for (const CosmeticId id : ids) {
			if (const CosmeticObject* cosmetic = all.allCosmeticData.GetCosmeticFromId(id))
				Add(ToString(id), cosmetic->*icon);
		}
	}

	void AddVoicePacks(const std::vector<CosmeticId>& ids)
	{
		for (const CosmeticId id : ids) {
			if (const VoicePackCosmeticObject* pack = all.allCosmeticData.GetVoicePackFromId(id)) {
				Add(ToString(id), pack->largeIcon);
				// Add has just appended this pack's entry, so back() is the right one. RewardItem
				// plays from these lines when the pointer comes over the icon.
				entries.back().voiceLines = pack->voiceLines;
			}
		}
	}

	// They bear the names of heroes.
	void AddAvatars(const std::vector<CosmeticId>& ids)
	{
		// Ids without a record add nothing, so the number of ids does not tell how many entries
		// are new. With 5 entries before and 3 ids of which one is unknown, entries 5 and 6 get
		// the kind.
		const size_t first = entries.size();
		AddCosmetics(ids);
		for (size_t added = first; added < entries.size(); ++added)
			entries[added].kindKey = "Reward.Avatar";
	}

	void AddHeroCards(const std::vector<HeroId>& ids)
	{
		for (const HeroId id : ids) {
			// The texts are the same for each hero; only the picture tells the cards apart.
			if (const HeroData* hero = all.allHeroesData.GetHero(id))
				entries.push_back({0, hero->heroArtData->heroAltCard, "Cosmetic", "MasterHeroCard.Name"});
		}
	}

	void AddHeroes(const std::vector<HeroId>& ids)
	{
		for (const HeroId id : ids) {
			if (const HeroData* hero = all.allHeroesData.GetHero(id)) {
				const HeroArtData& art = *hero->heroArtData;
				entries.push_back({0, art.heroPortrait, art.heroName, art.heroDescription});
			}
		}
	}

	// entryOf is a plain function pointer, so a lambda passed here must not capture anything.
	void AddAdventures(const std::vector<CampaignId>& ids, RewardEntry (*entryOf)(const CampaignData&))
	{
		for (const CampaignId id : ids) {
			if (const CampaignData* campaign = all.allCampaignData.GetCampaignById(id))
				entries.push_back(entryOf(*campaign));
		}
	}

	std::vector<RewardEntry> entries;

private:
	const AllData& all = AllData::Get();
};

} // namespace

std::string RewardEntry::Title() const
{
	// The title is translated first, and the finished text, not its key, goes into the text of the
	// kind.
	return kindKey.empty() ? TextOf(titleKey) : LocalizationManager::Instance().Format(kindKey, TextOf(titleKey));
}

std::string RewardEntry::Description() const
{
	// What counts is that a composed text is present, not that it has content. A card whose KindOf
	// is empty shows nothing, and no empty key is looked up.
	return composedDescription ? *composedDescription : TextOf(descriptionKey);
}

std::vector<RewardEntry> PreviewOf(const User::RewardGroup& group)
{
	const RewardArtData& art = AllData::Get().rewardArtData;
	EntryList list;
	list.AddCurrencies(group.currency);
	// However high the count is, a preview shows this once and without a number.
	if (group.NoAds > 0)
		list.Add("NoAds", art.noAdsImage);
	list.AddCards(group.cards, KindOf);
	list.AddAvatars(group.avatars);
	list.AddCosmetics(group.cardBacks, &CosmeticObject::smallIcon);
	// One slot gives amount 0 and so no number; 3 slots give one icon with a 3.
	if (group.DeckSlots > 0)
		list.Add("DeckSlot", art.deckSlotImage, group.DeckSlots > 1 ? group.DeckSlots : 0);
	list.AddHeroCards(group.heroCards);
	list.AddEach(group.preMadeDecks.size(), "PreMadeDeck", art.premadeDeckPyrelImage);
	list.AddAdventures(group.adventures, [](const CampaignData& campaign) {
		return RewardEntry{0, campaign.smallIcon, "Adventure", campaign.name + ".Description"};
	});
	list.AddHeroes(group.heroes);
	// The kind is both the prefix of the text keys and the choice of the picture.
	for (const auto& [kind, count] : group.randomRewards)
		list.Add(kind, art.GetRandomRewardImage(kind), count);
	return list.entries;
}

std::vector<RewardEntry> SummaryOf(const User::RewardGroup& group)
{
	const RewardArtData& art = AllData::Get().rewardArtData;
	EntryList list;
	list.AddCurrencies(group.currency);
	// A negative count would turn into a huge size_t without the max. Here each unit has an icon
	// of its own, where PreviewOf shows a single one.
	list.AddEach(std::max(group.NoAds, 0), "NoAd", art.noAdsImage);
	// The cards come in the opposite order to PreviewOf, and with their rules in place of their
	// kind.
	list.AddCards(std::views::reverse(group.cards), RulesOf);
	list.AddAvatars(group.avatars);
	for (const auto* cosmetics : {&group.pets, &group.platforms, &group.emotes})
		list.AddCosmetics(*cosmetics);
	list.AddVoicePacks(group.voicePacks);
	list.AddCosmetics(group.cardBacks, &CosmeticObject::smallIcon);
	list.AddHeroCards(group.heroCards);
	list.AddEach(std::max(group.DeckSlots, 0), "DeckSlot", art.deckSlotImage);
	list.AddEach(group.preMadeDecks.size(), "PreMadeDeck", art.premadeDeckPyrelImage);
	list.AddAdventures(group.adventures, [](const CampaignData& campaign) {
		return RewardEntry{0, campaign.smallIcon, campaign.titleLocs, campaign.descriptionLocs};
	});
	list.AddHeroes(group.heroes);
	return list.entries;
}

std::vector<RewardEntry> VoicePacksOf(const User::RewardGroup& group)
{
	EntryList list;
	list.AddVoicePacks(group.voicePacks);
	return list.entries;
}
