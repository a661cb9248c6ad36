/*
 * Plays a match against the AI inside this process, with a local bridge between the match screen
 * and a single-player server. Open starts the server, settles the map over the bridge, and then
 * hands that same bridge to the screen. When the player leaves, MoveOn closes the screen and goes
 * through Open again if nextMatch is set. Server and bridge are shared by these steps and stay
 * until CleanUpServerAndBridge takes them away.
 */
#include "app/quick_play.h"

#include "common/basics/task_extensions.h"
#include "common/localisation/localization_manager.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "menus/framework/menu_manager.h"
#include "simbridge/events/match_flow_events.h"
#include "simbridge/server/single_player_server.h"

namespace {

// Without an account, the player goes by the name of the hero, as the AI does.
class HeroAsPlayer final : public ClientServices {
public:
	explicit HeroAsPlayer(const SimBridge::PlayerInfo& player)
	{
		vessaId = player.vessaId;
		displayName = GetText(ToString(player.deck.heroId) + ".Name");
	}

	std::string GetText(const std::string& locsKey) const override { return LocalizationManager::Instance().GetText(locsKey); }
};

} // namespace

std::shared_ptr<QuickPlay> QuickPlay::Install()
{
	auto services = std::make_shared<QuickPlay>();
	MatchScreenServices::Install(services);
	return services;
}

Task<Ref<InGameUI>> QuickPlay::Open(MatchSetup setup)
{
	// Must come first: it creates the bridge that the menu data and SettleMap use.
	StartServer(setup);
	auto match = std::make_shared<InGameUI::InGameMenuData>();
	match->bridge = bridge;
	match->gameInfo = setup.gameInfo;
	match->activeMap = co_await SettleMap();
	match->playerHero = setup.player.deck.heroId;
	match->opponentHero = setup.opponent.deck.heroId;
	match->playerEffectIds = setup.player.matchEffectIds;
	match->opponentEffectIds = setup.player.opponentMatchEffectIds;

	const Ref<InGameUI> screen =
		co_await MenuManager::Instance()->OpenMenu<InGameUI>(MenuNames::InGameUI, match, {.transitional = true});
	if (!screen)
		throw std::runtime_error("The match screen cannot be opened now");
	co_await screen->PlayIntro();
	co_return screen;
}

void QuickPlay::StartServer(const MatchSetup& setup)
{
	bridge = std::make_shared<LocalClientBridge>(std::make_shared<HeroAsPlayer>(setup.player));
	bridge->myPlayerInfo = setup.player;
	server = std::make_shared<SinglePlayerServer>(setup.gameInfo, std::make_shared<SeededServices>(setup.seed));
	server->StartAgainstAI(bridge, setup.opponent, setup.playerSeat);
}

// Accepts the first map on offer, and leaves the records that follow to the screen.
Task<int> QuickPlay::SettleMap()
{
	// Takes one message per round and waits a frame only when the queue is empty. Stopping at
	// MoveToInGameEvent leaves later messages in the queue; messages of other kinds that come
	// before it are dropped.
	int mapId = 0;
	// The bridge is looked at again in each round, because CleanUpServerAndBridge may clear it
	// during the wait for a frame.
	while (bridge && !bridge->HasTimedOut()) {
		const SimEventPtr event = bridge->TryPopMessage();
		if (!event) {
			co_await NextFrame();
		} else if (const auto* offer = event->As<WaitingForMapConfirmationEvent>()) {
			mapId = offer->mapId;
			bridge->ConfirmMap(/*vetoMap=*/false, mapId);
		} else if (event->As<MoveToInGameEvent>()) {
			co_return mapId;
		}
	}
	throw std::runtime_error("The match ended before it had a map");
}

MatchSimulator* QuickPlay::Simulator() const
{
	// The simulator belongs to the server's session, so the pointer must not be kept beyond the
	// match.
	return server ? server->serverSession->matchSimulator.get() : nullptr;
}

void QuickPlay::LeaveMatch(MatchExit, const std::optional<MatchResult>&)
{
	TaskExtensions::RunAsync(MoveOn(), TaskExceptionHandling::Throw);
}

Task<> QuickPlay::MoveOn()
{
	const Ref<MenuManager> menus = MenuManager::Instance();
	MenuPopups::OnGameRestarted();
	// The transition screen covers the gap between the old match screen and the next one, so it
	// goes only after Open has ended.
	co_await menus->LoadTransitionScreen();
	co_await menus->CloseScene(MenuNames::InGameUI);
	if (nextMatch)
		co_await Open(nextMatch());
	co_await menus->UnloadTransitionScreen();
}

Task<> QuickPlay::CleanUpServerAndBridge()
{
	// Each member is emptied before its object is stopped, so a second call finds nothing to do,
	// and Simulator gives null while the server is still shutting down.
	if (const auto stopped = std::exchange(bridge, nullptr))
		stopped->Stop();
	if (const auto stopped = std::exchange(server, nullptr))
		co_await stopped->ShutDown();
}
