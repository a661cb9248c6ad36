/*
 * Runs a supply drop as a queue of crates, the front one being open. GiveChoices draws the offers
 * for it, ConfirmChoice or the skip button ends it, and CheckNewOption moves on until Finish
 * writes everything taken into the run's save data. Until then the choices live only in `chosen`
 * and in the inventory, so Cancel can drop the list without touching the save. `crates` must not
 * be empty while a crate is handled, since several methods read its front.
 */
#include "menus/campaigns/battleground/choice_roller.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/text_of.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "ingame_ui/animation/info_layout.h"
#include "ingame_ui/cards/card_builder.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(CrateOffer, ChoiceRoller);

namespace {

// In a card's own units.
constexpr float kTopOfCard = 178;

constexpr const char* kReportTypes[] = {"item", "card", "potion"};

LancersBattlegroundMayhemSaveData& Run()
{
	return Game::Player()->Data().lancersBattlegroundSaveData;
}

// A save would drop the copies beyond the limit.
bool HasRoomFor(const CardData& card, const DeckSaveData& deck)
{
	// A card missing from the deck has room. Otherwise the lower of the two limits counts: with
	// limits of 3 and 2, a card with two copies is left out.
	const int* copies = deck.Cards.Find(card.DataId);
	return !copies || *copies < std::min(card.MaxOwneable(), AllData::Get().deckData.individualCardLimit);
}

template <class Data>
std::vector<const Data*> Without(std::vector<const Data*> pool, const OrderedSet<int>& held)
{
	std::erase_if(pool, [&](const Data* entry) { return held.contains(entry->uniqueId); });
	return pool;
}

} // namespace

void CrateOffer::OnCreate()
{
	Listen(toggle->onHoverChanged, [this](bool hovered) {
		// The bool becomes 1 or 0, which lifts the hovered offer above its neighbours and lets it
		// sink back afterwards.
		canvas->sortOrder = hovered;
		if (shownCard && hovered)
			ShowKeywords();
		else if (shownCard)
			shownCard->HideInfos();
	});
	Listen(toggle->onValueChanged, [](bool isOn) {
		if (isOn)
			Audio::Play("Select");
	});
}

void CrateOffer::ShowItem(const RunItem& item)
{
	Object().SetActive(true);
	cardContainer->DestroyChildren();
	label->Object().SetActive(true);
	label->Init(item);
}

Task<> CrateOffer::ShowCard(const CardData& card)
{
	Object().SetActive(true);
	cardContainer->DestroyChildren();
	label->Object().SetActive(false);
	const Ref<Cards::Card> view = co_await CardBuilder::Build({.data = &card, .takesPointer = false}, cardContainer);
	// The offer may have been destroyed while the card was being built, so it is checked before
	// the member is written.
	if (Exists())
		shownCard = view;
}

// On the card's free side, so that they cover no other offer. The one in the middle has room only above it.
void CrateOffer::ShowKeywords()
{
	const float place = Object().localPosition.x;
	// Positions within one unit of 0 count as the middle. An offer at -300 passes true for the
	// side below, one at 300 passes false.
	if (std::abs(place) < 1) {
		SceneObject& boxes = *shownCard->layout->rightContainer;
		boxes.rect.pivot = {0.5f, 0};
		boxes.localPosition = {0, kTopOfCard, 0};
	}
	shownCard->ShowInfos(shownCard->GetActiveInfos(true), place < -1);
}

void ChoiceRoller::OnCreate()
{
	Listen(confirmBtn->onClick, &ChoiceRoller::ConfirmChoice);
	Listen(skipBtn->onClick, &ChoiceRoller::CheckNewOption);
	Listen(inventory->potionDeleted, &ChoiceRoller::PotionDeleted);
}

void ChoiceRoller::StartChoiceRoller(int seed, const SupplyDrop& drop)
{
	random = Random(seed);
	crates.clear();
	// Negative counts are raised to 0, as they would turn into huge sizes here. Two items, one
	// card and no potions give Items, Items, Cards and a repeatMax of 3.
	crates.insert(crates.end(), std::max(drop.itemChoices, 0), Crate::Items);
	crates.insert(crates.end(), std::max(drop.cardChoices, 0), Crate::Cards);
	crates.insert(crates.end(), std::max(drop.potionChoices, 0), Crate::Potions);
	repeatMax = static_cast<int>(crates.size());
	currentRepeat = 1;
	offered.clear();
	chosen.clear();

	const AllData& all = AllData::Get();
	const auto& campaign = dynamic_cast<const CampaignLancersBattlegroundData&>(
		*all.allCampaignData.GetCampaignById(CampaignId::LancersBattleground));
	const auto& run = Run();
	// What the run holds already is taken out once per drop. Later crates draw from the same
	// shrinking pools, so nothing is offered twice within a drop.
	itemPool = Without(campaign.itemPool, run.itemIds);
	potionPool = Without(campaign.potionPool, run.potionIds);
	cardPool.clear();
	for (const CardData* card : all.allCardsData.allCards) {
		if (run.chosenDeck && card->availableToPlayer && card->IsUsableBy(run.chosenDeck->heroId) &&
			HasRoomFor(*card, *run.chosenDeck))
			cardPool.push_back(card);
	}

	// GiveChoices needs a front crate. An empty drop still counts as a completed roll and tells
	// the listeners, but its panel is never opened.
	if (crates.empty())
		return Finish();
	rollerPanel->SetActive(true);
	GiveChoices(true);
}

void ChoiceRoller::Cancel()
{
	// The new number makes a ShowCards that is still waiting see that its crate is gone.
	++crateNumber;
	crates.clear();
	chosen.clear();
	rollerPanel->SetActive(false);
}

// What a crate offers. The number and order of the draws are rules.

void ChoiceRoller::GiveChoices(bool newType)
{
	const Crate crate = crates.front();
	++crateNumber;
	current.clear();
	// Cards load over time, so ShowCards enables the button for them later. Items and potions are
	// there at once.
	confirmBtn->interactable = crate != Crate::Cards;
	ShowSkip();
	title->SetText(LocalizationManager::Instance().Format("ChoiceRoll", currentRepeat++, repeatMax));
	animator->SetInt("CrateType", static_cast<int>(crate));
	animator->SetTrigger(newType ? "NewCrate" : "Next");

	if (crate == Crate::Items)
		OfferFrom(itemPool);
	else if (crate == Crate::Potions)
		OfferFrom(potionPool);
	else
		OfferCards();
}

template <class Data>
void ChoiceRoller::OfferFrom(std::vector<const Data*>& pool)
{
	// The seeded generator is used for one shuffle per crate and then one draw per filled offer.
	// Another call in between would change what the same seed offers from there on.
	ShuffleInPlace(pool, random);
	for (const Ref<CrateOffer>& offer : offers) {
		if (pool.empty()) {
			offer->Hide();
			continue;
		}
		const auto drawn = pool.begin() + random.Range(0, static_cast<int>(pool.size()));
		// Copied out before the erase, which makes the iterator invalid.
		const RunItem item = RunItem::Of(**drawn);
		pool.erase(drawn);
		offer->ShowItem(item);
		AddOffer(item.id, LocalizationManager::Instance().GetTextEnglish(item.titleKey));
	}
	Preselect();
}

void ChoiceRoller::OfferCards()
{
	std::vector<const CardData*> cards;
	while (cards.size() < offers.size() && !cardPool.empty()) {
		// Uses the global generator, so the cards do not depend on the seed and do not shift the
		// draws of later item or potion crates.
		const auto drawn = cardPool.begin() + GlobalRandom().Range(0, static_cast<int>(cardPool.size()));
		cards.push_back(*drawn);
		AddOffer(static_cast<int>((*drawn)->DataId), ToString((*drawn)->DataId));
		cardPool.erase(drawn);
	}
	TaskExtensions::RunAsync(ShowCards(std::move(cards)));
	Preselect();
}

// None can be taken before all are seen.
Task<> ChoiceRoller::ShowCards(std::vector<const CardData*> cards)
{
	// Remembered before the first wait and compared after the last, so a slow crate cannot enable
	// the button for its successor.
	const int crate = crateNumber;
	std::vector<Task<>> building;
	for (size_t index = 0; index < offers.size(); ++index) {
		if (index < cards.size())
			building.push_back(offers[index]->ShowCard(*cards[index]));
		else
			offers[index]->Hide();
	}
	// A card that fails to build is logged and does not stop the wait for the others, so the
	// choice can still be confirmed.
	for (const Task<>& card : building)
		co_await TaskExtensions::Await(card, TaskExceptionHandling::LogError);
	if (Exists() && crate == crateNumber)
		confirmBtn->interactable = true;
}

void ChoiceRoller::AddOffer(int id, std::string name)
{
	const Crate crate = crates.front();
	// Numbers run through the whole drop for each type. After an item crate with three offers, the
	// first item of the next one is number 4.
	const auto number = std::ranges::count(offered, crate, &Offered::crate) + 1;
	current.push_back({crate, id, std::move(name), static_cast<int>(number)});
	offered.push_back(current.back());
	AnalyticsManager::AdventureChoiceProvided(kReportTypes[static_cast<int>(crate)], current.back().name, current.back().number);
}

void ChoiceRoller::Preselect()
{
	// A crate whose pool has run dry is passed over as if it were skipped, so the drop can still
	// reach its end.
	if (current.empty()) {
		QMDebug::LogError("The battleground has nothing left to offer");
		return CheckNewOption();
	}
	// The earlier place is cut to what is there: after taking the third offer, a crate with only
	// two preselects the second.
	offers[std::min(highlightedIndex, current.size() - 1)]->toggle->SetIsOnWithoutNotify(true);
}

// Taking

void ChoiceRoller::ConfirmChoice()
{
	const auto selected = std::ranges::find_if(offers, [](const auto& offer) { return offer->toggle->IsOn(); });
	// With no toggle on, this is the number of offers, which is at least the size of `current`.
	// The check below thus also covers that case and a toggle on an offer without content.
	const auto index = static_cast<size_t>(selected - offers.begin());
	if (!IsOpen() || index >= current.size())
		return;
	Audio::PlayClick();
	highlightedIndex = index;
	const Offered& taken = chosen.emplace_back(current[index]);
	const AllData& all = AllData::Get();
	if (taken.crate == Crate::Cards)
		inventory->AddNewCard(static_cast<CardId>(taken.id));
	else if (taken.crate == Crate::Items)
		inventory->AddItem(dynamic_cast<const MatchEffectData&>(*all.allChildrenData.GetChildWithId(taken.id)));
	else
		inventory->AddPotion(*all.allConsumableData.GetConsumableWithId(taken.id));
	CheckNewOption();
}

void ChoiceRoller::CheckNewOption()
{
	// Kept before the erase to compare with the next crate. Items followed by Items plays "Next",
	// and Items followed by Cards plays "NewCrate".
	const Crate done = crates.front();
	crates.erase(crates.begin());
	if (crates.empty())
		Finish();
	else
		GiveChoices(crates.front() != done);
}

void ChoiceRoller::Finish()
{
	// The list is moved out first, leaving `chosen` empty before the run is changed.
	const std::vector<Offered> taken = std::exchange(chosen, {});
	const auto player = Game::Player();
	auto& run = player->Data().lancersBattlegroundSaveData;
	for (const Offered& choice : taken) {
		if (choice.crate == Crate::Items)
			run.itemIds.insert(choice.id);
		else if (choice.crate == Crate::Potions)
			run.potionIds.insert(choice.id);
		else if (run.chosenDeck)
			++run.chosenDeck->Cards[static_cast<CardId>(choice.id)];
		AnalyticsManager::AdventureChoiceSelected(kReportTypes[static_cast<int>(choice.crate)], choice.name, choice.number);
	}
	run.potionsActive = static_cast<int>(run.potionIds.size());
	++run.choiceRollsCompleted;
	player->Save();
	// Cleaning up comes before the event, because a listener may start the next drop at once, and
	// a later Cancel would wipe it.
	Cancel();
	OnComplete();
}

// Potions

void ChoiceRoller::PotionDeleted(int id)
{
	if (!IsOpen())
		return;
	// A potion taken in this drop is not in the save yet, so dropping it from `chosen` keeps
	// Finish from adding it. One held from before is not found here.
	const auto thrownAway =
		std::ranges::find_if(chosen, [id](const Offered& choice) { return choice.crate == Crate::Potions && choice.id == id; });
	if (thrownAway != chosen.end())
		chosen.erase(thrownAway);
	ShowSkip();
}

// Only a potion can be refused, and only with as many as a match takes.
void ChoiceRoller::ShowSkip()
{
	// Counts the potions in the save together with those taken in this drop, as the latter reach
	// the save only in Finish.
	const size_t held = Run().potionIds.size() + std::ranges::count(chosen, Crate::Potions, &Offered::crate);
	skipBtn->Object().SetActive(crates.front() == Crate::Potions && held >= LancersInventory::MaxPotions);
}
