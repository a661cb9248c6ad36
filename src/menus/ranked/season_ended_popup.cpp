/*
 * Tells the player how a finished season went and offers what is left to claim.
 * ShowRankedSeasonEnded fills the popup and keeps the season, which the claim button later needs.
 * Every way out goes through Hide, which destroys the object, so the popup is not used twice.
 */
#include "menus/ranked/season_ended_popup.h"

#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "engine/animation/tween.h"
#include "menus/ranked/season_claim.h"
#include "user/game.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"

void RankedSeasonEndedPopup::OnCreate()
{
	Listen(claimAllButton->onClick, &RankedSeasonEndedPopup::ClaimRankedRewards);
	for (const Ref<Button>& button : {confirmButton, closeButton}) {
		Listen(button->onClick, [this] {
			Audio::PlayClick();
			Hide();
		});
	}
}

Task<> RankedSeasonEndedPopup::ShowRankedSeasonEnded(std::shared_ptr<const RankedSeasonEvent> season)
{
	// Without a player there is no standing to show, so the popup goes before it counts as
	// showing.
	const auto player = Game::PlayerWithWallets();
	if (!player) {
		Hide();
		return {};
	}

	const User::PlayerRankSeasonManager& standing = *player->PlayerRankSeasonManager;
	seasonHeading->Show(*season);
	emblem->Show(
		*season, Rank::Of(*season, standing.GetCachedActiveSeasonTier(*season), standing.GetCachedActiveSeasonPoints(*season)));

	const bool canClaim = standing.HasRewardsToClaim(*season);
	message->SetText(LocalizationManager::Instance().GetText(canClaim ? "Ranked.EndedWithRewards" : "Ranked.Ended"));
	claimAllButton->Object().SetActive(canClaim);
	confirmButton->Object().SetActive(!canClaim);
	// Moved last, because the lines above still read the season.
	rankedSeasonEvent = std::move(season);
	IsShowing = true;
	return {};
}

void RankedSeasonEndedPopup::OnEscape()
{
	if (!busy->IsBusy())
		Hide();
}

Task<> RankedSeasonEndedPopup::ClaimRankedRewards()
{
	const BusyFlag::Scope scope = busy->Begin();
	if (!scope)
		co_return;
	Audio::PlayClick();

	// Once paid it goes, or it would be seen once more while the rewards fade.
	const ClaimOutcome outcome = co_await ClaimSeasonRewards(rankedSeasonEvent, this, [this] { Tween::Fade(Object(), 0); });
	// NothingToClaim closes it as well, since another try would bring nothing. After a failure it
	// stays with its claim button.
	if (Exists() && outcome != ClaimOutcome::Failed)
		Hide();
}

void RankedSeasonEndedPopup::Hide()
{
	IsShowing = false;
	Object().Destroy();
}

REGISTER_KINDS(RankedSeasonEndedPopup);
