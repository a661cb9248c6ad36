// Events of the menus: navigation, options, rewards and battleground runs.

#include "analytics/events/report.h"
#include "common/basics/enum_text.h"

namespace AnalyticsManager {
namespace {

// The count is read when the event is built, so an event belongs to the run that the host counts
// at that moment. Report the end of a run before that count moves on.
AnalyticsPair RunId()
{
	return {"runid", Host().AdventureChoiceCount()};
}

} // namespace

void MenuNavigation(std::string_view priorPage, std::string_view currentPage, std::string_view direction)
{
	Report("MenuNavigation", {{"prior_page", priorPage}, {"current_page", currentPage}, {"direction", direction}});
}

void OpenPopup(std::string_view popUpName, std::string_view fromWhere)
{
	Report("openPopup", {{"popup_name", popUpName}, {"menu", fromWhere}});
}

void SetLanguage(std::string_view language)
{
	Report("setLanguage", {{"language", language}});
}

void SetResolution(int width, int height, bool fullscreen)
{
	Report("setResolution", {{"width", width}, {"height", height}, {"fullscreen", fullscreen}});
}

void SetAvatar(std::string_view avatar)
{
	Report("SetAvatar", {{"avatar", avatar}});
}

void SelectCosmetic(std::string_view deckName, std::string_view deckId, std::string_view cosmeticType,
	std::string_view previousCosmetic, std::string_view cosmeticName)
{
	Report("selectCosmetic",
		{{"deck_name", deckName}, {"deck_id", deckId}, {"cosmetic_type", cosmeticType}, {"previous_cosmetic", previousCosmetic},
			{"cosmetic", cosmeticName}});
}

// Currencies, rewards and progress

void CardCrafted(std::string_view cardName, std::string_view currency, int cardCost, int currencyStarting, int currencyRemaining,
	int cardsOwned, std::string_view fromWhere, int number)
{
	// Two columns are named unlike their parameters: the copies owned go out as "card_number" and
	// the copies made now as "no_crafted".
	Report("CardCrafted",
		{{"card_name", cardName}, {"currency", currency}, {"card_cost", cardCost}, {"currency_starting", currencyStarting},
			{"currency_remaining", currencyRemaining}, {"card_number", cardsOwned}, {"from", fromWhere}, {"no_crafted", number}});
}

// Meant for failed purchases as well, which differ by "was_success". The amounts go out as given;
// nothing here compares the amount spent with quantity times unit cost.
void SpendCurrency(std::string_view fromWhere, std::string_view currency, int amountSpent, bool success, int currencyRemaining,
	int quantity, int unitCost)
{
	Report("SpendCurrency",
		{GameId(), {"from_where", fromWhere}, {"currency", currency}, {"amount_spent", amountSpent}, {"was_success", success},
			{"currency_remaining", currencyRemaining}, {"quantity", quantity}, {"unit_cost", unitCost}});
}

// The match id is whatever the context holds at that time, also when the gain happens outside a
// match.
void GainCurrency(std::string_view fromWhere, std::string_view currency, std::string_view currencyType, int amountGained)
{
	Report("GainCurrency",
		{GameId(), {"from_where", fromWhere}, {"currency", currency}, {"currency_type", currencyType},
			{"amount_gained", amountGained}});
}

void RefreshDailyRewards(bool watchedAd, bool success)
{
	Report("refreshDailyRewards", {{"watched_ad", watchedAd}, {"ad_success", success}});
}

// Reports a reward as a gain of currency, and a card a second time as if it had been crafted.
void GainReward(std::string_view fromWhere, std::string_view wallet, std::string_view item, int amount)
{
	// The item takes the place of the currency and the wallet that of its type, so the two change
	// order here.
	GainCurrency(fromWhere, item, wallet, amount);
	// Both tests are needed: the item must name a card and must come from the "Cards" wallet.
	// Currency "none" and the three -1 values mark a card that was not paid for. The copies owned
	// are read from the host now, so they include the new ones only if the caller has added them
	// already.
	if (const auto card = EnumAsString::TryParse<CardId>(item); card && wallet == "Cards")
		CardCrafted(item, "none", -1, -1, -1, Host().GetCardCount(*card), fromWhere, amount);
}

// A hero id of None means that the player's own level rose. It changes only the text that says
// where the rewards came from.
void LevelUpAnalytics(HeroId heroId, const std::vector<RewardTable>& rewards)
{
	const char* fromWhere = heroId == HeroId::None ? "Player Level Up" : "Hero Level Up";
	// Goes from tables to wallets to items. A table whose "Cards" wallet holds one card with
	// amount 2 and another with amount 0 leads to a single GainReward, and so to two events. No
	// rewards, no events.
	for (const RewardTable& table : rewards) {
		for (const auto& [wallet, items] : table) {
			for (const auto& [item, amount] : items) {
				// Entries of zero are no reward and are left out. The others are narrowed to int
				// and have to fit it.
				if (amount != 0)
					GainReward(fromWhere, wallet, item, static_cast<int>(amount));
			}
		}
	}
}

void LevelAchieved(int playerLevel)
{
	// This goes to the marketing services alone. They look up the event name and "level" in their
	// own tables of names, so changing either text here means changing it in MarketingNames too.
	ReportToMarketing("LevelAchieved", {{"level", playerLevel}});
}

void RankUp(int64_t seasonId, int tier, int innerTier)
{
	Report("rankup", {{"season_id", seasonId}, {"tier", tier}, {"innertier", innerTier}});
}

void RerollQuest(std::string_view questName)
{
	Report("RerollQuest", {{"quest_name", questName}});
}

void CompleteQuest(std::string_view questName)
{
	Report("CompleteQuest", {{"quest_name", questName}});
}

void CompleteFeat(std::string_view featName)
{
	Report("CompleteFeat", {{"feat_name", featName}});
}

// Battleground runs

void AdventureDeckSelected(std::string_view deck, std::string_view hero, int adventureIndex)
{
	// The run's number comes from the caller here, while the other events of a run take it from
	// the host. It goes into the same "runid" column, so the two have to agree for a run's events
	// to be matched.
	Report("adventureDeck", {{"deck", deck}, {"hero", hero}, {"runid", adventureIndex}});
}

void AdventureChoiceProvided(std::string_view type, std::string_view choice, int choiceNumber)
{
	Report("adventureChoiceProvided", {{"type", type}, {"choice", choice}, {"choice_number", choiceNumber}, RunId()});
}

void AdventureChoiceSelected(std::string_view type, std::string_view loot, int choiceNumber)
{
	Report("adventureChoiceSelected", {{"type", type}, {"loot", loot}, {"choice_number", choiceNumber}, RunId()});
}

// Carries both the run and the match in which the life was lost. The three life values are sent as
// given and not worked out from one another.
void AdventureLifeLoss(int beforelife, int lostlife, int newlife, int stage)
{
	Report("adventureLifeLost",
		{{"before_life", beforelife}, {"lost_life", lostlife}, {"new_life", newlife}, {"stage", stage}, RunId(), GameId()});
}

void AdventureComplete(std::string_view winloss, int stagesCompleted)
{
	Report("adventureComplete", {{"winloss", winloss}, {"stagescomplete", stagesCompleted}, RunId()});
}

} // namespace AnalyticsManager
