// What the lobby shows at each stage.

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/ui/canvas_group.h"
#include "menus/lobby/lobby.h"
#include "menus/profile/options_panel.h"
#include "settings/document/sku_settings.h"
#include "simbridge/client/client_bridge.h"
#include "user/game.h"
#include "user/name_cache.h"
#include "user/wallets/ownership_managers.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"

using Way = LobbyPlan::Way;

namespace {

constexpr TimeSpan kPauseBeforeOpponent = 50ms;

// A lesson or any other way that is neither private nor a search falls through to
// "Lobby.Approaching".
std::string_view StatusKeyOf(Way way)
{
	if (way == Way::PrivateHost)
		return "Loading";
	if (way == Way::PrivateGuest)
		return "Lobby.Joining";
	return way == Way::Search ? "Lobby.Searching" : "Lobby.Approaching";
}

// Null for every other game type. SetUpPlayer and SetOpponentMedals both take null to mean that
// there is no rank to show.
std::shared_ptr<const RankedSeasonEvent> SeasonOf(const LobbyPlan& plan)
{
	return plan.Type() == GameType::RankedSeason ? SkuSettings::GetActiveEvent<RankedSeasonEvent>() : nullptr;
}

} // namespace

// Sets every widget that depends on the stage. Cases that call ShowSearch must do so first, since
// it resets the back button and the loading signs that they then adjust.
void Lobby::Enter(Stage next)
{
	stage = next;
	OptionsPanel::CanQuit = stage != Stage::Searching && stage != Stage::Connecting;
	animator->SetBool("Loading", stage == Stage::LoadingGame);
	// The record is looked at only for LoadingGame; in every other stage the flag is cleared
	// without reading it.
	animator->SetBool("Nightfall", stage == Stage::LoadingGame && plan.record->playerOne.ChoosesHand());
	switch (stage) {
	case Stage::Searching:
		ShowSearch(StatusKeyOf(plan.way));
		// A guest already has the code to show. A host's code is the id of the seat, which is not
		// known until the finder has connected, so the panel opens without one.
		if (const auto* guest = plan.As<JoinPrivateLobbyMenuData>())
			privateCode->Show(guest->matchCode, PrivateMatchCode::Role::Guest);
		else if (plan.way == Way::PrivateHost)
			privateCode->Show("", PrivateMatchCode::Role::Host);
		break;
	case Stage::Connecting:
		backBtn->interactable = true;
		break;
	case Stage::ChoosingMap:
		backBtn->interactable = !plan.isDuel;
		break;
	case Stage::LoadingGame:
		backBtn->interactable = false;
		break;
	case Stage::Stuck:
		// ShowSearch turns the opponent's loading sign on, so it has to be switched off again
		// after the call, not before.
		ShowSearch("Lobby.NoMatch");
		privateCode->Object().SetActive(plan.way == Way::PrivateGuest);
		player2Loading->SetActive(false);
		searchSign->SetActive(false);
		break;
	case Stage::Leaving:
		backBtn->interactable = false;
		// Only a search has a queue to leave, and cancelling that may take several attempts, so
		// the player is told why the lobby stays.
		if (plan.way == Way::Search)
			ShowWarning("CancellingMatchSearch");
		break;
	}
	// Set after the switch for every stage, so that leaving ChoosingMap takes back both the note
	// and the use of the board.
	noWayBack->SetActive(stage == Stage::ChoosingMap && plan.isDuel);
	mapVeto->Object().GetComponent<CanvasGroup>()->interactable = stage == Stage::ChoosingMap;
}

void Lobby::ShowSearch(std::string_view statusKey)
{
	backBtn->interactable = true;
	// This also cancels an offer that is still waiting out its pause, which would otherwise bring
	// the board back during the search.
	mapVeto->Withdraw();
	opponentSide->Object().SetActive(false);
	animator->SetBool("Met", false);
	player2Loading->SetActive(true);
	searchBoard->SetActive(true);
	statusText->SetText(LocalizationManager::Instance().GetText(statusKey));
}

// The text stays up until SetUpOpponent hides it, so a warning from a failed attempt remains
// readable during the next search.
void Lobby::ShowWarning(const std::string& warningKey)
{
	warningText->SetText(LocalizationManager::Instance().GetText(warningKey));
	warningText->Object().SetActive(true);
	animator->SetTrigger("Failed");
}

void Lobby::SetUpPlayer()
{
	topBar->ShowButtons(false);
	const auto* lesson = plan.As<TutorialLobbyMenuData>();
	topBar->SetTitle(lesson && lesson->tutorialStepData ? lesson->tutorialStepData->stepName
														: GameTypeExtensions::ToTitleLocsKey(plan.Type()));
	Enter(Stage::Searching);

	const std::shared_ptr<ZuvPlayer> player = Game::Player();
	const SimBridge::PlayerInfo& own = plan.record->playerOne;
	// Show hides the rank, so ShowRank has to follow it.
	playerSide->Show({.name = player->DisplayName().value_or(PlayerNameCache::defaultName),
		.hero = own.deck.heroId,
		.cosmetics = own.activeCosmetics,
		.hasMasterCard = player->PlayerCosmeticManager->HasUnlockedHeroCardCosmetic(own.deck.heroId)});
	if (const auto season = SeasonOf(plan)) {
		const User::PlayerRankSeasonManager& ranks = *player->PlayerRankSeasonManager;
		playerSide->ShowRank(*season, ranks.GetCachedActiveSeasonTier(*season), ranks.GetCachedActiveSeasonPoints(*season));
	}
}

Task<> Lobby::SetUpOpponent(ConnectionNotice opponent)
{
	co_await Delay(kPauseBeforeOpponent);
	// During the pause the lobby may have closed or gone back to searching, and an opponent who
	// has left must not appear. LoadingGame is allowed because the match may begin within these 50
	// ms.
	if (!Exists() || (stage != Stage::ChoosingMap && stage != Stage::LoadingGame))
		co_return;

	player2Loading->SetActive(false);
	searchBoard->SetActive(false);
	warningText->Object().SetActive(false);
	opponentSide->Object().SetActive(true);
	animator->SetBool("Met", true);
	Audio::Play("MatchFound");

	const auto* boss = plan.As<BossBattleLobbyMenuData>();
	// The opponent's ownership is read from the cosmetics that came with the notice. A card made
	// for another hero does not count.
	const auto isCardOfHero = [&](CosmeticId id) {
		const HeroCardCosmeticObject* card = AllData::Get().allCosmeticData.GetHeroCardFromId(id);
		return card && card->heroSpecific == opponent.opponentHero;
	};
	opponentSide->Show({.name = opponent.opponentName,
		.hero = opponent.opponentHero,
		.cosmetics = opponent.opponentCosmetics,
		.hasMasterCard = std::ranges::any_of(opponent.opponentCosmetics, isCardOfHero),
		.bossStage = boss ? std::optional(boss->bossStage) : std::nullopt});

	// The badge is only an ornament.
	SetOpponentMedals().IgnoreFailure();
}

Task<> Lobby::SetOpponentMedals()
{
	const auto season = SeasonOf(plan);
	const auto player = Game::Player();
	// Keeps the bridge that the question is about. If a new search has replaced it when the answer
	// comes, the comparison below fails and the old opponent's rank is dropped.
	const auto asked = bridge;
	if (!season || !player || !asked)
		co_return;
	const User::OpponentRankedStats stats = co_await player->PlayerRankSeasonManager->TryGetOpponentRankedStats(
		*season, asked->GetPlayerVessaId(asked->GetOpponentPlayerNumber()));
	// Negative values are raised to zero: a tier of -1 with 30 points is shown as tier 0 with 30
	// points.
	if (Exists() && asked == bridge && stats.found)
		opponentSide->ShowRank(*season, std::max(stats.tier, 0), std::max(stats.points, 0));
}
