/*
 * Fills a container with tiles for one kind of cosmetic, previews the tile that is picked and
 * writes it into the deck when applied. The small classes below say what belongs to a kind, where
 * the deck keeps it and what its default is, and the base does the rest. Show builds the tiles and
 * selects one; clicks on tiles come back through Select, which redraws marks and buttons and
 * raises onPreviewed. Show, Select and Apply look the deck up anew by its id and do nothing when
 * it is gone.
 */
#include "menus/collection/decks/cosmetic_select_popup.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/profile/cosmetic_rules.h"
#include "simbridge/model/deck_save_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

namespace {

// Select compares a reason with this key to keep the store button hidden, so both places must go
// on using the same constant.
constexpr const char* kOfAnotherHero = "Cosmetic.OtherHero";

class CardBackSelectPopup : public CosmeticSelectPopup {
protected:
	bool Lists(const CosmeticObject& cosmetic) const override { return dynamic_cast<const CardBackCosmeticObject*>(&cosmetic); }
	// A reference into the deck itself: Show and Apply write through it.
	CosmeticId& WornBy(DeckSaveData& deck) const override { return deck.cardBackId; }
	CosmeticId Default() const override { return CosmeticId::CardBackDefault; }
	const char* KindName() const override { return "Deck Sleeve"; }
};

class HeroPlatformSelectPopup : public CosmeticSelectPopup {
protected:
	bool Lists(const CosmeticObject& cosmetic) const override { return dynamic_cast<const PlatformCosmeticObject*>(&cosmetic); }
	CosmeticId& WornBy(DeckSaveData& deck) const override { return deck.heroPlatformId; }
	CosmeticId Default() const override { return CosmeticId::HeroBaseDefault; }
	const char* KindName() const override { return "Hero Platform"; }
};

class HeroPetSelectPopup : public CosmeticSelectPopup {
protected:
	bool Lists(const CosmeticObject& cosmetic) const override { return dynamic_cast<const PetCosmeticObject*>(&cosmetic); }
	CosmeticId& WornBy(DeckSaveData& deck) const override { return deck.heroPetId; }
	// This default makes BuildEntries put a "none" tile in front, so that a pet can be taken off
	// again.
	CosmeticId Default() const override { return CosmeticId::NoCosmetic; }
	const char* KindName() const override { return "Hero Pet"; }
};

REGISTER_KINDS(CardBackSelectPopup, HeroPlatformSelectPopup, HeroPetSelectPopup);

} // namespace

void CosmeticSelectPopup::OnCreate()
{
	Listen(applyBtn->onClick, &CosmeticSelectPopup::Apply);
	Listen(storeBtn->onClick, [this] { host->ShowStore(StoreMenuData(selectedCosmetic)); });
}

void CosmeticSelectPopup::Show(const std::string& newDeckId, CosmeticId sought)
{
	deckId = newDeckId;
	const auto player = Game::PlayerWithWallets();
	DeckSaveData* deck = player ? player->FindDeck(deckId) : nullptr;
	if (!deck)
		return;
	// An id of zero or below means that the deck was never dressed. The default is put into the
	// deck here, without saving, so that Select finds a worn id to compare the tiles with.
	if (int(WornBy(*deck)) <= 0)
		WornBy(*deck) = Default();
	BuildEntries(*player);
	// What is sought counts only if a tile has that id. An id of another kind falls back to what
	// the deck wears.
	Select(std::ranges::count(cosmetics, sought, &Entry::Id) ? sought : WornBy(*deck));
}

// The default comes first, and what is locked last.
void CosmeticSelectPopup::BuildEntries(const ZuvPlayer& player)
{
	std::vector<const CosmeticObject*> offered;
	for (const CosmeticObject* cosmetic : AllData::Get().allCosmeticData.allCosmetics) {
		if (Lists(*cosmetic) && IsOffered(player, *cosmetic))
			offered.push_back(cosmetic);
	}
	// False sorts before true: the default has (false, …), what is available (true, false) and
	// what is locked (true, true). The sort is stable, so equals keep their order in allCosmetics.
	std::ranges::stable_sort(offered, {}, [&](const CosmeticObject* cosmetic) {
		return std::pair(cosmetic->cosmeticId != Default(), !IsAvailable(player, *cosmetic));
	});

	cosmeticContainer->Clear();
	cosmetics.clear();
	if (Default() == CosmeticId::NoCosmetic)
		AddEntry(nullptr);
	std::ranges::for_each(offered, std::bind_front(&CosmeticSelectPopup::AddEntry, this));
}

void CosmeticSelectPopup::AddEntry(const CosmeticObject* cosmetic)
{
	auto& tile = cosmeticContainer->Add<CosmeticTile>();
	// The reference holds only until the next emplace_back may move the entries, so the listener
	// below takes a copy of the id.
	const Entry& entry = cosmetics.emplace_back(cosmetic, tile);
	if (cosmetic) {
		tile.Init(*cosmetic);
	} else {
		tile.Object().name = "none";
		tile.label->localizeKey = "Cosmetic.None";
		tile.picture->sprite = Sprite::Load("pictures/menus/collection/no_pet.svg");
	}
	Listen(tile.onClick, [this, id = entry.Id()] {
		Audio::PlaySelect();
		Select(id);
	});
}

std::string CosmeticSelectPopup::ReasonAgainst(const CosmeticObject& cosmetic, const ZuvPlayer& player, HeroId hero) const
{
	// What belongs to no hero suits every one. This comes first, so that nobody buys for this deck what it cannot wear.
	const auto* ofHero = dynamic_cast<const HeroCosmeticObject*>(&cosmetic);
	if (ofHero && cosmetic.purchased && ofHero->heroSpecific != HeroId::None && ofHero->heroSpecific != hero)
		return kOfAnotherHero;
	if (IsAvailable(player, cosmetic))
		return "";
	// An empty result means that nothing stands in the way, so a cosmetic without a key of its own
	// needs this general one.
	return cosmetic.lockedKey.empty() ? "Cosmetic.Locked" : cosmetic.lockedKey;
}

void CosmeticSelectPopup::Select(CosmeticId id)
{
	const auto player = Game::PlayerWithWallets();
	DeckSaveData* deck = player ? player->FindDeck(deckId) : nullptr;
	if (!deck)
		return;
	selectedCosmetic = id;
	// Stays empty for "none", which has no cosmetic to ask about and can thus be applied at once.
	std::string reason;
	bool leadsToStore = false;
	for (const Entry& entry : cosmetics) {
		const bool isSelected = entry.Id() == id;
		const bool locked = entry.cosmetic && !IsAvailable(*player, *entry.cosmetic);
		// All tiles are marked anew, since the mark of the selected one and of the one in use may
		// both have moved.
		entry.tile->Mark({.selected = isSelected, .locked = locked, .inUse = entry.Id() == WornBy(*deck)});
		if (!isSelected || !entry.cosmetic)
			continue;
		reason = ReasonAgainst(*entry.cosmetic, *player, deck->heroId);
		// A locked cosmetic with gotoStore set still gets no store button when the reason is that
		// it belongs to another hero.
		leadsToStore = locked && entry.cosmetic->gotoStore && reason != kOfAnotherHero;
		if (!reason.empty())
			lockedMessageTxt->SetText(LocalizationManager::Instance().Format(reason, entry.cosmetic->lockedValue));
	}
	lockedMessageTxt->Object().SetActive(!reason.empty());
	storeBtn->Object().SetActive(leadsToStore);
	// With a reason against it the button is hidden; without one it is shown, but cannot be
	// pressed while the deck already wears this id.
	applyBtn->Object().SetActive(reason.empty());
	applyBtn->interactable = WornBy(*deck) != id;
	onPreviewed(id);
}

void CosmeticSelectPopup::Apply()
{
	const auto player = Game::PlayerWithWallets();
	DeckSaveData* deck = player ? player->FindDeck(deckId) : nullptr;
	if (!deck)
		return;
	Audio::PlayClick();
	// Select shows the button for this only when there is no reason against the selection, so none
	// is asked for here. The old id is kept for the analytics, which hear of real changes alone.
	const CosmeticId previous = std::exchange(WornBy(*deck), selectedCosmetic);
	player->Save();
	if (previous != selectedCosmetic)
		AnalyticsManager::SelectCosmetic(deck->deckName, deckId, KindName(), ToString(previous), ToString(selectedCosmetic));
	// Selecting the same id again moves the mark of use to its tile and disables the apply button.
	Select(selectedCosmetic);
}
