/*
 * Reads the economy's files into typed sections, then completes them from the game's records and
 * turns the result into the two texts that are kept for the game. The order in the constructor
 * matters: products are made from the prices that were read, and rewards are checked once products
 * and settings are complete. The sections are held twice meanwhile, as typed values and as JSON,
 * and what is worked out for the settings has to be written into both.
 */
#include "local_services/economy/content.h"

#include "data/game_data.h"
#include "engine/content/definitions.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "local_services/economy/card_rolls.h"
#include "local_services/economy/content_checks.h"
#include "settings/remote/bank_catalogue.h"

namespace Local {
namespace {

constexpr const char* kRequiredSections[] = {"Calendar", "Prices", "QuestSettings", "AchievementsSettings", "DailyRewards",
	"DailyStore", "CardPacks", "RankedSeason", "GameEvents", "StormSettings"};

bool HasField(FieldView fields, std::string_view name)
{
	return std::ranges::count(*fields.table, name, &Field::name) > 0;
}

// An empty table draws all records alike. Any other gets those that it leaves out with the weight 0, since the game logs an
// error for each that it misses.
template <class Records>
void CompleteWeights(DailyChallengeSettings::Weights& weights, const Records& records, auto name)
{
	// Settled before the loop, since the first entry added makes the table no longer empty. An
	// empty table gives every record 1; one that names a single map gives the others 0.
	const int unnamed = weights.empty() ? 1 : 0;
	for (const auto& record : records) {
		if (!weights.contains(std::invoke(name, record)))
			weights[std::invoke(name, record)] = unnamed;
	}
}

} // namespace

EconomyContent::Files EconomyContent::ShippedFiles()
{
	const std::string folder = ContentPath("services/economy");
	Files files;
	// The leading colons are needed because within this class Files means the map of texts.
	for (const std::string& name : ::Files::ListFiles(folder, true)) {
		if (name.ends_with(".json"))
			files[name] = ReadWholeFile(::Files::Join(folder, name));
	}
	return files;
}

const EconomyContent& EconomyContent::Shipped()
{
	// Made once, even when several threads ask first at the same time. If the constructor throws,
	// the next call tries again.
	static const EconomyContent content(ShippedFiles(), GameData::Shipped());
	return content;
}

EconomyContent::EconomyContent(const Files& files, const GameData& data) : data(data)
{
	Json sections = ReadSections(files);
	// Stops at the first gap, as the numbers must run on from 1: with art for 1, 2 and 4 the count
	// is 2.
	while (seasonCount < RankedSeasonMetadata::kSeasonsInCycle &&
		data.All().allRankedSeasonArtData.GetRankedSeasonArtDataWithName(seasonCount + 1))
		++seasonCount;

	CheckRules(*this);
	CompleteProducts(sections["Products"]);
	// The raw entries were only needed to see which members were written, and must not get into
	// the settings document.
	sections.erase("Products");
	CompleteSettings(sections);
	CheckRewards(*this);

	settingsText = sections.dump();
	catalogueText = ToJsonText(MakeCatalogue(products, prices.limits));
}

// Gives the sections of the settings document as they were written, so that it says nothing where the game's defaults hold.
Json EconomyContent::ReadSections(const Files& files)
{
	JsonReader reader;
	Definitions shared(nullptr);
	Json written = Json::object();
	// Only gathers. A section may use a shared definition from a file that comes later, so nothing
	// is expanded until all are read.
	for (const auto& [file, text] : files) {
		reader.source = file;
		const Json members = ParseAuthoredJson(text, reader);
		for (const auto& [name, value] : members.items()) {
			// Shared definitions are held to this too: a name may stand in one file only.
			if (const std::string* rival = fileOfSection.Find(name))
				reader.Fail(name + ": is already in " + *rival);
			else if (name.starts_with('@'))
				shared.Add(name, value);
			else
				written[name] = value;
			fileOfSection[name] = file;
		}
	}
	// Stops before the second pass, which would otherwise work on incomplete sections. Within each
	// pass the mistakes are collected and thrown together.
	reader.ThrowIfFailed();

	Json sections = Json::object();
	for (const auto& [name, value] : written.items()) {
		reader.source = fileOfSection[name];
		const Json section = shared.Expand(Json{{name, value}}, name, reader);
		const bool isOurs = HasField(Fields(), name);
		reader.ReadFields(section, isOurs ? Fields() : settings.Fields());
		if (name == "events")
			reader.Fail("events: are made from the Calendar");
		// Products belong to the services, but CompleteProducts still needs them as they were
		// written.
		if (!isOurs || name == "Products")
			sections.update(section);
	}
	reader.source = "services/economy";
	for (const char* name : kRequiredSections) {
		// Looking up a missing name adds it as null, so a section left out and one written as null
		// both fail here.
		if (written[name].is_null())
			reader.Fail(std::string(name) + ": is in no file");
	}
	reader.ThrowIfFailed();
	return sections;
}

// An entry that does not say what the product brings only changes the one that the prices make.
void EconomyContent::CompleteProducts(const Json& entries)
{
	products = MakeProducts(prices, data);
	for (const auto& [id, written] : writtenProducts) {
		Product& product = products[id];
		const Json& entry = entries.at(id);
		// The typed product has defaults wherever the entry is silent, and copying it would wipe
		// out what the prices made. Hence the other case reads the entry once more, over the
		// product that is there.
		if (entry.contains("rewards") || entry.contains("products") || entry.contains("decks"))
			product = written;
		else
			JsonReader().ReadFields(entry, product.Fields());
		for (const std::string& deck : written.decks)
			AddDeck(product, *FindPremadeDeck(deck, data), products);
	}
	for (const auto* lesson : data.store.All<StarterCampaignLevelStepData>()) {
		// Does not add a product as the brackets above do, so a lesson must name one that exists
		// by now.
		if (!lesson->bankId.empty())
			products.at(lesson->bankId).lessons.push_back(ToString(lesson->campaignStepId));
	}
	// Several products may share a key, which is listed once. The calendar goes through this list
	// by position, so its order decides what is on offer when.
	for (const auto& [id, product] : products) {
		if (!product.offerKey.empty() && std::ranges::count(offerKeys, product.offerKey) == 0)
			offerKeys.push_back(product.offerKey);
	}
}

void EconomyContent::CompleteSettings(Json& sections)
{
	const AllCardsData& cards = data.All().allCardsData;
	for (const auto& [key, rarity] : randomCards)
		settings.RandomItems[key] = CardProductsOf(rarity, cards);
	for (const auto& [id, set] : cardRolls) {
		// Asked first because CardRollOf would fill the tables from all sets, and a pack for a set
		// without cards would then bring others. Such a pack is taken out instead.
		if (HasCards(set, cards))
			settings.CardRollWeights[id] = CardRollOf(set, settings.DailyStore->RareChances, cards);
		else
			settings.CardPacks->Packs.erase(id);
	}

	using EffectPair = DailyChallengeData::MatchEffectDataPair;
	const DailyChallengeData& challenges = data.All().dailyChallengeData;
	CompleteWeights(settings.DailyChallenge.randomDeck, challenges.decks, &StarterDeckData::deckName);
	CompleteWeights(settings.DailyChallenge.randomEffect, challenges.matchEffects, &EffectPair::matchEffectName);
	CompleteWeights(settings.DailyChallenge.randomMap, data.All().allMapData.allMaps, &MapData::name);

	// The document's text is made from the sections, not from the settings, so what was changed
	// above would not reach it without this.
	JsonWriter writer;
	writer.Write(settings.RandomItems, sections["RandomItems"]);
	writer.Write(settings.CardRollWeights, sections["CardRollWeights"]);
	writer.Write(settings.CardPacks, sections["CardPacks"]);
	writer.Write(settings.DailyChallenge, sections["DailyChallenge"]);

	// Switched on only when there is at least one creator's code. Only this member is written, and
	// the rest of its section stays as the file has it.
	settings.settings.nexus.isEnabled = !creators.empty();
	writer.Write(settings.settings.nexus, sections["settings"]["nexus"]);
}

const Product* EconomyContent::FindProduct(std::string_view id) const
{
	const auto found = products.find(id);
	return found == products.end() ? nullptr : &found->second;
}

std::optional<int64_t> EconomyContent::LimitOf(std::string_view wallet, std::string_view item) const
{
	using namespace WalletKeys;
	// The limit stands in the card's own record, so the item must be the name of a card.
	if (wallet == kCards)
		return data.All().allCardsData.GetCardWithId(ParseEnum<CardId>(item).value())->MaxOwneable();
	if (wallet == kHeroes || wallet == kCosmetics || wallet == kAdventure)
		return 1;
	// The limits among the prices are asked only for the remaining wallets. An item that they do
	// not list has no limit of its own.
	const Wallet* limits = prices.limits.Find(wallet);
	const int64_t* limit = limits ? limits->Find(item) : nullptr;
	return limit ? std::optional(*limit) : std::nullopt;
}

} // namespace Local
