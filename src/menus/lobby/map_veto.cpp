/*
 * Runs the board on which a map is offered, vetoed or confirmed, and fills the panel that
 * describes it. Each offer locks the buttons, waits briefly, draws the map and then unlocks what
 * the player may use. A running offer number ties these steps together: a newer offer or a
 * withdrawal raises it, and an older one that wakes up afterwards stops without touching the
 * board. Answers go to the bridge that brought the latest offer, together with that offer's map
 * id.
 */
#include "menus/lobby/map_veto.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "data/card_text_converter.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/match_flow_events.h"

namespace {

constexpr TimeSpan kPauseBeforeOffer = 50ms;

// A click that was meant for the last map must not spend a veto on this one.
constexpr TimeSpan kPauseBeforeVeto = 1s;

} // namespace

void LobbyInfoPanel::UpdateMap(const MapData& activeMap)
{
	ResourceLoader::LoadSpriteFromSpriteReference(activeMap.mapArtData->mapIcon, mapImage);
	mapName->SetText(LocalizationManager::Instance().GetText(activeMap.mapArtData->mapName));
}

void StandardLobbyInfoPanel::UpdateMap(const MapData& activeMap)
{
	LobbyInfoPanel::UpdateMap(activeMap);
	// A map without an effect still has a description, which is then converted with no variables.
	const VariableMap variables = activeMap.mapEffectData ? activeMap.mapEffectData->AllVariables() : VariableMap();
	mapDescription->SetText(CardTextConverter::ConvertDescription(activeMap.mapArtData->mapDescription, variables));
}

void BossLobbyInfoPanel::UpdateMap(const MapData& activeMap)
{
	StandardLobbyInfoPanel::UpdateMap(activeMap);
	// The base class has just filled in the text; here it is hidden when the map has no rule of
	// its own, which leaves only the list of effects.
	mapDescription->Object().SetActive(activeMap.mapEffectData);
}

void MapVeto::OnCreate()
{
	Listen(vetoMap->onClick, &MapVeto::VetoMap);
	Listen(confirmMap->onClick, &MapVeto::ConfirmMap);
}

void MapVeto::OnUpdate()
{
	// Without a bridge the time counts as -1, which hides the timer. The cast drops the fraction,
	// so 125.9 becomes 125 and is shown as "02:05".
	const float timeLeft = bridge ? bridge->GetMapTime() : -1;
	const int seconds = static_cast<int>(timeLeft);
	vetoTimerObject->SetActive(seconds >= 0);
	vetoTimer->SetText(seconds < 0 ? "-" : fmt::format("{:02}:{:02}", seconds / 60, seconds % 60));
}

void MapVeto::ShowEffects(const std::vector<MatchEffectId>& matchEffects, const std::vector<MatchEffectId>& ownEffects)
{
	// Show picks the panel by this flag, so the effects must be set before the offer is drawn.
	// Withdraw leaves the flag as it is, and later offers use the boss panel too.
	hasEffects = true;
	bossLobby->effects->SetBossEffects(matchEffects);
	bossLobby->effects->AddOwnEffects(ownEffects);
}

Task<> MapVeto::UpdateMapConfirm(std::shared_ptr<ClientBridge> from, WaitingForMapConfirmationEvent offer)
{
	// Takes the next number at once. If offer 1 is still waiting when offer 2 arrives, offerCount
	// is 2 and offer 1 ends at its next check. Exists comes first, since the board itself may be
	// gone by then.
	const auto isNewest = [this, number = ++offerCount] { return Exists() && number == offerCount; };
	bridge = std::move(from);
	activeMapId = offer.mapId;
	// From here activeMapId names the new map while the old one may still be on screen, so a click
	// must not get through.
	LockButtons();
	co_await Delay(kPauseBeforeOffer);
	if (!isNewest())
		co_return;

	const MapData* map = AllData::Get().allMapData.GetMapById(offer.mapId);
	if (!map)
		throw std::runtime_error(fmt::format("No map with ID {}!", offer.mapId));
	// Player number 0 is player one; any other number reads player two's count.
	const int vetoesLeft = bridge->GetClientPlayerNumber() == 0 ? offer.playerOneMapVetoCount : offer.playerTwoMapVetoCount;
	Show(*map, vetoesLeft, offer);

	const bool canVeto = offer.allowVetos && vetoesLeft > 0;
	// Confirming waits out this second as well. Without a veto to protect, it opens as soon as the
	// map is drawn.
	if (canVeto)
		co_await Delay(kPauseBeforeVeto);
	if (!isNewest())
		co_return;
	vetoMap->interactable = canVeto;
	confirmMap->interactable = true;
}

void MapVeto::Show(const MapData& map, int vetoesLeft, const WaitingForMapConfirmationEvent& offer)
{
	Object().SetActive(true);
	confirmedNote->SetActive(false);
	LobbyInfoPanel& activeLobby = hasEffects ? static_cast<LobbyInfoPanel&>(*bossLobby) : *standardLobby;
	activeLobby.UpdateMap(map);
	vetoCount->SetText(fmt::format("{} ({}/{})", LocalizationManager::Instance().GetText("Veto"), vetoesLeft, offer.mapVetoMax));

	animator->SetInt("GameMode", hasEffects);
	animator->SetBool("Veto", offer.allowVetos);
	// Maps are compared by address: the first offer plays "OpponentFound", a different map
	// "NewMap", and the same map again plays nothing.
	if (shownMap != &map)
		animator->SetTrigger(shownMap ? "NewMap" : "OpponentFound");
	shownMap = &map;
}

void MapVeto::Withdraw()
{
	// Must go with the reset below: an offer that woke up and still took itself for the newest
	// would use the empty bridge.
	++offerCount;
	bridge.reset();
	shownMap = nullptr;
	LockButtons();
	Object().SetActive(false);
}

void MapVeto::VetoMap()
{
	// A veto is final for this offer, so both buttons stay locked until the next one.
	LockButtons();
	Audio::PlaySelect();
	AnalyticsManager::Veto(shownMap->mapArtData->sceneName, "true");
	bridge->ConfirmMap(/*vetoMap=*/true, activeMapId);
}

// The player may still think better of it until the opponent has agreed too.
void MapVeto::ConfirmMap()
{
	// CanConfirm reads this flag, so it turns false as soon as the player has agreed.
	confirmMap->interactable = false;
	confirmedNote->SetActive(true);
	Audio::PlayClick();
	animator->SetTrigger("MapConfirmed");
	AnalyticsManager::Veto(shownMap->mapArtData->sceneName, "false");
	bridge->ConfirmMap(/*vetoMap=*/false, activeMapId);
}

REGISTER_KINDS(StandardLobbyInfoPanel, BossLobbyInfoPanel, MapVeto);
