/*
 * Lists the offered emotes and lets the player fill the loadout from them. A tap selects an emote
 * and marks it as seen, while the buttons at the foot change the loadout. Both end in ShowLoadout,
 * which redraws tiles, count and foot from the save and the selection. ActionFor decides both
 * which button is shown and what its click does, so the two agree.
 */
#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_names.h"
#include "menus/profile/cosmetic_rules.h"
#include "menus/profile/cosmetic_tile.h"
#include "menus/profile/profile_page.h"
#include "menus/widgets/kit.h"
#include "user/zuv_player.h"

// Chooses the emotes that the player brings to a match. The foot of the tab offers what can be done with the one that was tapped.
class EmotesTab : public ProfilePage {
public:
	Ref<ItemList> emoteContainer;
	Ref<QM_TextUI> emoteCount;

	// One of these is shown at a time.
	Ref<SceneObject> hint;
	// Shown when the loadout is full and the tapped emote, though available, is not in it.
	Ref<SceneObject> max;
	Ref<Button> assignBtn;
	Ref<Button> unassignBtn;
	Ref<Button> emoteStoreBtn;

	FIELDS(emoteContainer, emoteCount, hint, max, assignBtn, unassignBtn, emoteStoreBtn)

protected:
	void OnCreate() override;
	void Fill() override;

private:
	void OnTap(const EmoteCosmeticObject& emote);
	// Puts the selected emote into the loadout or takes it out, whichever ActionFor gives.
	void SelectEmote();
	void GotoStore();
	void ShowLoadout();

	// Null for none.
	const EmoteCosmeticObject* selectedEmote = nullptr;
};

void EmotesTab::OnCreate()
{
	ProfilePage::OnCreate();
	// Both buttons can share a handler because it reads the direction from the save.
	Listen(assignBtn->onClick, &EmotesTab::SelectEmote);
	Listen(unassignBtn->onClick, &EmotesTab::SelectEmote);
	Listen(emoteStoreBtn->onClick, &EmotesTab::GotoStore);
}

void EmotesTab::Fill()
{
	// A selection from an earlier fill is dropped, so the foot starts with the hint.
	selectedEmote = nullptr;
	emoteContainer->Clear();
	for (const EmoteCosmeticObject* emote : OfferedEmotes(*player)) {
		auto& tile = emoteContainer->Add<CosmeticTile>();
		tile.Init(*emote);
		Listen(tile.onClick, [this, emote] { OnTap(*emote); });
	}
	ShowLoadout();
}

void EmotesTab::OnTap(const EmoteCosmeticObject& emote)
{
	Audio::PlaySelect();
	selectedEmote = &emote;
	// Noted at the tap and not at the listing, so an emote keeps its new mark until it is tapped.
	// It must precede ShowLoadout for the mark to go at once.
	player->Data().seenEmotes.SetEmoteSeen(emote.cosmeticId);
	player->Save();
	ShowLoadout();
}

void EmotesTab::SelectEmote()
{
	Audio::PlayClick();
	// Clears the selection, so the foot returns to the hint after the change. There is one to
	// take, since the two buttons are shown only for a selected emote.
	const EmoteCosmeticObject& emote = *std::exchange(selectedEmote, nullptr);
	const EmoteAction action = ActionFor(*player, emote);
	// The other two actions leave the loadout as it is.
	if (action == EmoteAction::Assign)
		player->Data().AddSelectedEmote(emote.cosmeticId);
	else if (action == EmoteAction::Unassign)
		player->Data().RemoveSelectedEmote(emote.cosmeticId);
	player->Save();
	ShowLoadout();
}

void EmotesTab::GotoStore()
{
	Audio::PlayClick();
	// The selection cannot be null here, because this button is shown only when ActionFor gave
	// Buy.
	GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(selectedEmote->cosmeticId));
}

void EmotesTab::ShowLoadout()
{
	const PlayerSaveData& save = player->Data();
	for (CosmeticTile* tile : emoteContainer->Object().FindAllBelow<CosmeticTile>()) {
		const CosmeticObject& emote = tile->Cosmetic();
		// Only an emote that has to be bought can be new; a free one gets no such mark. A locked
		// one can carry it too.
		tile->Mark({.selected = &emote == selectedEmote,
			.locked = !IsAvailable(*player, emote),
			.inUse = save.selectedEmotes.contains(emote.cosmeticId),
			.isNew = emote.purchased && !save.seenEmotes.HasSeenEmote(emote.cosmeticId)});
	}
	emoteCount->SetText(
		LocalizationManager::Instance().Format("QuantityOfQuantity", save.selectedEmotes.size(), kMaxSelectedEmotes));

	// An empty action equals none of the values below, so only the hint is left. With 8 of 8
	// chosen, tapping one of them offers to take it out, and tapping another available one shows
	// max.
	const auto action = selectedEmote ? std::optional(ActionFor(*player, *selectedEmote)) : std::nullopt;
	hint->SetActive(!action);
	max->SetActive(action == EmoteAction::MakeRoom);
	assignBtn->Object().SetActive(action == EmoteAction::Assign);
	unassignBtn->Object().SetActive(action == EmoteAction::Unassign);
	emoteStoreBtn->Object().SetActive(action == EmoteAction::Buy);
}

REGISTER_KINDS(EmotesTab);
