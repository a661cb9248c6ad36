/*
 * Runs the posters of the duel and the private match. Both open the deck choice with a record from
 * DeckChoice, whose static callback later opens the lobby with the chosen deck, so nothing of the
 * poster has to survive until then. The duel poster picks live or practice opponents by level, and
 * the private one is locked by private services first and by level second.
 */
#include "menus/modes/duel_buttons.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/deck_select.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"
#include "vessa/chosen_server.h"

namespace {

// Decides both the deck choice and the words on the poster, so the two agree.
bool MeetsLivePlayers()
{
	return Game::Player()->IsLevelUnlocked(SkuSettings::Current().settings.livePlayerDuelsLevelRequirement);
}

template <class LobbyRecord>
void OpenDuelLobby(const DeckSaveData& deck, const GameInfo& gameInfo)
{
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby, std::make_shared<LobbyRecord>(PlayerWithDeck(deck), gameInfo),
		{.transitional = true, .unloadCurrentScene = true});
}

} // namespace

// The callback and the game type in the record must name the same duel: one opens the lobby, the
// other gives the title.
MenuDataPtr DuelGameModeButton::DeckChoice()
{
	if (MeetsLivePlayers())
		return std::make_shared<DeckSelect::DeckSelectMenuData>(OnRankedDuelDeckSelected, GameType::RankedDuel);
	return std::make_shared<DeckSelect::DeckSelectMenuData>(OnFakeRankedDuelDeckSelected, GameType::FakeRankedDuel);
}

void DuelGameModeButton::OnRankedDuelDeckSelected(const DeckSaveData& deck)
{
	OpenDuelLobby<RankedLobbyMenuData>(deck, GameInfo::RankedDuel);
}

void DuelGameModeButton::OnFakeRankedDuelDeckSelected(const DeckSaveData& deck)
{
	OpenDuelLobby<FakeRankedDuelLobbyMenuData>(deck, GameInfo::FakeRankedDuel);
}

Task<> DuelGameModeButton::UpdateUI()
{
	const Sku& sku = SkuSettings::Current();
	const bool isOff = sku.serverSettings.disableMultiplayer;
	ShowOpen();
	button->interactable = !isOff;
	unavailableObject->SetActive(isOff);
	// Asked before MarkSeen, so this refresh still shows the state from before it.
	newObject->SetActive(IsNew(GameType::RankedDuel));
	MarkSeen(GameType::RankedDuel);

	// Private services override the level's wording. All three texts are given the required level
	// as their argument.
	const char* opponents = MeetsLivePlayers() ? "Modes.Duel.Live" : "Modes.Duel.Practice";
	opponentText->SetText(LocalizationManager::Instance().Format(
		Vessa::HasPrivateServices() ? "Modes.Duel.Alone" : opponents, sku.settings.livePlayerDuelsLevelRequirement));
	const auto neverHappened = [this](StatType result) { return player->PlayerStatsManager->GetCachedStat(result) < 1; };
	unplayedGlow->SetActive(!isOff &&
		std::ranges::any_of(std::array{StatType::RankedWin, StatType::RankedLoss, StatType::RankedDraw}, neverHappened));
	co_return;
}

void DuelGameModeButton::Clicked()
{
	// Sets the ranked duel for a practice duel too; only DeckChoice tells the two apart.
	SetGameType(GameType::RankedDuel);
	GoTo(MenuNames::DeckSelect, DeckChoice());
}

MenuDataPtr PrivateMatchGameModeButton::DeckChoice()
{
	return std::make_shared<DeckSelect::DeckSelectMenuData>(OnDeckSelected, GameType::PrivateMatch);
}

void PrivateMatchGameModeButton::OnDeckSelected(const DeckSaveData& deck)
{
	// Unlike the duels, this goes through GoTo and does not ask for the scene to be unloaded.
	GoTo(MenuNames::Lobby, std::make_shared<CreatePrivateLobbyMenuData>(PlayerWithDeck(deck), GameInfo::PrivateMatch));
}

void PrivateMatchGameModeButton::Init(std::function<void(GameType)> setGameType)
{
	GameModeButton::Init(std::move(setGameType));
	Listen(createPrivateMatchButton->onClick, &PrivateMatchGameModeButton::CreatePrivateMatchClicked);
	Listen(joinPrivateMatchButton->onClick, &PrivateMatchGameModeButton::JoinPrivateMatchClicked);
	joinPrivateMatchPopup->Init(SetGameType);
}

Task<> PrivateMatchGameModeButton::UpdateUI()
{
	// Private services are tested first, so a failed IsUnlocked below can only mean the level.
	if (Vessa::HasPrivateServices())
		ShowServerNeeded();
	else if (IsUnlocked())
		ShowOpen();
	else
		ShowLevelLocked(SkuSettings::Current().settings.privateDuelLevelRequirement);
	co_return;
}

// Its code would be of no use to anybody else.
void PrivateMatchGameModeButton::ShowServerNeeded()
{
	ShowLocked(LocalizationManager::Instance().GetText("Modes.Private.NeedsServer"));
	blurb->localizeKey = "Modes.Private.Alone";
	TaskExtensions::RunAsync(blurb->LocalizeTextAndFontAsync());
}

bool PrivateMatchGameModeButton::IsUnlocked() const
{
	// Includes the private services as well, so a caller needs no second test.
	return !Vessa::HasPrivateServices() && player->IsLevelUnlocked(SkuSettings::Current().settings.privateDuelLevelRequirement);
}

void PrivateMatchGameModeButton::CreatePrivateMatchClicked()
{
	Audio::PlayClick();
	SetGameType(GameType::PrivateMatch);
	GoTo(MenuNames::DeckSelect, DeckChoice());
}

void PrivateMatchGameModeButton::JoinPrivateMatchClicked()
{
	Audio::PlayClick();
	joinPrivateMatchPopup->Object().SetActive(true);
}

REGISTER_KINDS(DuelGameModeButton, PrivateMatchGameModeButton);
