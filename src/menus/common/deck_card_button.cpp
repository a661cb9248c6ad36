/*
 * Puts a deck's cards in order and runs the row of one card. OnCreate ties each button to a member
 * of callbacks that is read at the click, so a later Init can replace them. Init must run before
 * SetAmount, UpdateMaxAmounts or a click, because all of these read cardData.
 */
#include "menus/common/deck_card_button.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/text_of.h"
#include "common/text/unicode.h"
#include "data/all_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

#include <fmt/format.h>

REGISTER_KINDS(DeckCardButton);

std::vector<DeckEntry> ListCards(const OrderedMap<CardId, int>& cards)
{
	// Holds the sort keys, so that cost and name are worked out once per card and not at each
	// comparison.
	struct Line : DeckEntry {
		int cost;
		std::string name;
	};

	std::vector<Line> lines;
	for (const auto& [id, copies] : cards) {
		if (const CardData* card = AllData::Get().allCardsData.allCards.Find(id))
			lines.push_back(
				{{card, copies}, card->StartingValue(VariableId::CostToPlayCard), TextOf(card->cardArtData->TitleKey())});
	}
	// A card of cost 2 named "Wolf" comes before one of cost 3 named "Ant". Cards equal in both
	// keep the order of the map.
	std::ranges::stable_sort(lines, [](const Line& left, const Line& right) {
		return left.cost != right.cost ? left.cost < right.cost : Unicode::Compare(left.name, right.name) < 0;
	});
	// Each Line is cut down to its DeckEntry part here, which drops the keys.
	return {lines.begin(), lines.end()};
}

void DeckCardButton::OnCreate()
{
	const auto tell = [this](CardCallback Callbacks::* callback, std::string_view sound) {
		return [this, callback, sound] {
			if (!(callbacks.*callback))
				return;
			Audio::Play(sound);

			// It may destroy this row.
			const CardCallback call = callbacks.*callback;
			// The local copy stays alive even if the call destroys the row and its callbacks, so
			// nothing of this object may be used afterwards.
			call(*cardData);
		};
	};
	Listen(cardButton->onClick, tell(&Callbacks::ShowCardInfo, "CardSelect"));
	Listen(addButton->onClick, tell(&Callbacks::AddCard, "CollectionCardAdded"));
	Listen(removeButton->onClick, tell(&Callbacks::RemoveCard, "CardDestroy"));
}

void DeckCardButton::Init(const CardData& card, Callbacks newCallbacks)
{
	cardData = &card;
	callbacks = std::move(newCallbacks);
	const bool isEditing = callbacks.IsEditingDeck && callbacks.IsEditingDeck();
	addButton->Object().SetActive(isEditing);
	removeButton->Object().SetActive(isEditing);
	if (bannedMarker)
		bannedMarker->SetActive(callbacks.GetBannedCards && std::ranges::count(callbacks.GetBannedCards(), card.DataId) > 0);

	const CardArtData& art = *card.cardArtData;
	ResourceLoader::LoadSpriteFromSpriteReference(art.cardIcon, cardIcon.Get());
	background->Object().SetActive(art.cardMiniBackground.RuntimeKeyIsValid());
	ResourceLoader::LoadSpriteFromSpriteReference(art.cardMiniBackground, background.Get());
	cardName->SetText(TextOf(art.TitleKey()));
	cost->SetText(LocalizationManager::Instance().FormatInt(card.StartingValue(VariableId::CostToPlayCard)));
}

void DeckCardButton::SetAmount(int copies)
{
	currentAmount = copies;
	amount->SetText(fmt::format("x{}", copies));
	UpdateMaxAmounts();
}

void DeckCardButton::UpdateMaxAmounts()
{
	const auto player = Game::Player();
	const int owned = player ? player->GetCardCount(cardData->DataId) : 0;
	// With 3 owned and a limit of 2, adding is open at 1 copy and closed at 2. Without a player
	// nothing counts as owned, so adding stays closed.
	addButton->interactable = currentAmount < std::min(owned, cardData->MaxOwneable());
	removeButton->interactable = currentAmount > 0;
}
