// The requests of MenuPopups that take no turn in the queue.

#include "common/assets/resource_loader.h"
#include "menus/framework/menu_popups.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/wallets/reward_group.h"

namespace {

// Lets the panel begin to fade before its caller shows the next thing.
constexpr TimeSpan kPauseAfterRewards = 300ms;

// In the order of the host's templates.
constexpr auto& kCardPacks = User::PlayerCurrencyManager::CurrencyNames::CardPackCurrencies;

using TemplateChoice = std::function<TemplateReference(const MenuPopups&)>;

// Waits for a host. Null when the request was dropped, or the host has no such template.
template <class Panel>
Task<Ref<Panel>> Make(TemplateChoice choose)
{
	// The player at the time of the request stands for the session. If another one, or none, has
	// taken its place when the wait ends, the panel would concern the wrong player, so nothing is
	// made.
	const auto player = Game::Player();
	while (!MenuPopups::Instance() && player == Game::Player())
		co_await NextFrame();
	if (player != Game::Player())
		co_return nullptr;

	const MenuPopups& host = *MenuPopups::Instance();
	const TemplateReference reference = choose(host);
	const Ref<SceneObject> object = co_await ResourceLoader::InstantiateAsync(reference, host.popupContainer);
	if (!object)
		co_return nullptr;
	if (Panel* panel = object->GetComponent<Panel>())
		co_return panel;
	// The object already lies in the host's container, so it has to go before the error is thrown,
	// or it would stay there with nobody to close it.
	object->Destroy();
	throw SceneError(ResourceLoader::AddressOf(reference) + " is not the panel that was asked for");
}

// False when nothing was made.
template <class Panel>
Task<bool> ShowAndWait(TemplateChoice choose, std::function<Task<>(Panel&)> show)
{
	const Ref<Panel> panel = co_await Make<Panel>(std::move(choose));
	if (!panel)
		co_return false;
	try {
		co_await show(*panel);
	} catch (...) {
		// The panel may have gone while it was preparing, so the Ref is tested before use. The
		// failure still reaches the caller.
		if (panel)
			panel->Object().Destroy();
		throw;
	}
	// Ends when the panel lowers IsShowing or is destroyed. A panel that found nothing to show
	// never raised it, so the loop ends at once and the result is still true.
	while (panel && panel->IsShowing)
		co_await NextFrame();
	co_return true;
}

TemplateReference CardPackTemplate(const MenuPopups& host, std::string_view cardPackId)
{
	const auto& templates = host.cardPackOpenTemplates;
	// A pack that stands third in kCardPacks gets index 2. An unknown one gets the size of the
	// list, and falls back to the first template below, as does index 2 when the host has only two
	// templates.
	const size_t index = std::ranges::find(kCardPacks, cardPackId) - std::begin(kCardPacks);
	if (templates.empty())
		return {};
	return index < std::size(kCardPacks) && index < templates.size() ? templates[index] : templates.front();
}

} // namespace

Task<> MenuPopups::ShowRewardsPanel(std::shared_ptr<User::RewardGroup> rewardGroup,
	std::shared_ptr<User::RewardGroup> overPurchaseRewards, RewardsOptions options)
{
	// Capturing by reference works here because this coroutine's frame keeps the parameters until
	// ShowAndWait is done.
	const auto show = [&](RewardsPopup& panel) {
		return panel.ShowAsync(options.title, rewardGroup, overPurchaseRewards, options.isIAP);
	};
	// The pointer to a member serves as the chooser: called with a host, it gives that host's
	// field. Without a panel there is no pause.
	if (co_await ShowAndWait<RewardsPopup>(&MenuPopups::rewardsTemplate, show))
		co_await Delay(kPauseAfterRewards);
}

Task<> MenuPopups::ShowRewardsPanel(const Vessa::Wallets& rewards, const Vessa::Wallets& shardedRewards, RewardsOptions options)
{
	return ShowRewardsPanel(
		User::RewardGroup::BuildRewards(rewards), User::RewardGroup::BuildRewards(shardedRewards), std::move(options));
}

Task<> MenuPopups::ShowCardPackPanel(std::string cardPackId, std::shared_ptr<User::RewardGroup> cardPackRewardGroup,
	std::shared_ptr<User::RewardGroup> shardedCardPackRewardGroup, std::function<void()> openNext)
{
	// This is no coroutine, so its parameters end when it returns the task. The lambdas therefore
	// hold copies.
	return ShowAndWait<CardPackPopup>([=](const MenuPopups& host) { return CardPackTemplate(host, cardPackId); },
		[=](CardPackPopup& panel) {
			return panel.ShowAsync(cardPackRewardGroup, shardedCardPackRewardGroup, cardPackId, openNext);
		});
}

Task<> MenuPopups::ShowCardPackPanel(std::string cardPackId, const Vessa::Wallets& cardPackRewards,
	const Vessa::Wallets& shardedCardPackRewards, std::function<void()> openNext)
{
	return ShowCardPackPanel(std::move(cardPackId), User::RewardGroup::BuildRewards(cardPackRewards),
		User::RewardGroup::BuildRewards(shardedCardPackRewards), std::move(openNext));
}

Task<> MenuPopups::ShowRankedSeasonEnded(std::shared_ptr<const RankedSeasonEvent> endedRankedSeasonEvent)
{
	return ShowAndWait<SeasonEndPopup>(&MenuPopups::rankedSeasonEndedPopup,
		[=](SeasonEndPopup& panel) { return panel.ShowRankedSeasonEnded(endedRankedSeasonEvent); });
}

Task<> MenuPopups::ShowBossBattleEndedPopup(
	std::shared_ptr<const BossBattleEvent> endedBossBattleEvent, Vessa::Wallets rewards, Vessa::Wallets sharedRewards)
{
	return ShowAndWait<BossEndPopup>(&MenuPopups::bossBattleEndedPopup,
		[=](BossEndPopup& panel) { return panel.ShowBossBattleEnded(endedBossBattleEvent, rewards, sharedRewards); });
}

Task<Ref<SaveChoicePopup>> MenuPopups::ShowDataConflictPopup()
{
	// The caller gets the panel itself, or null, and has to fill and await it.
	return Make<SaveChoicePopup>(&MenuPopups::dataConflictPopupTemplate);
}
