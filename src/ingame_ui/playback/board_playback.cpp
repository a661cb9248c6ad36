#include "analytics/events/analytics_manager.h"
#include "data/all_data.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/board_events.h"

namespace {

constexpr int kPauseAfterMonkeyMilliseconds = 500;

Task<> DoAction(const AddMonkeyToPlayFieldEvent& event, InGameUI& screen)
{
	PlayerUI* half = screen.GetPlayerUI(event.playerNumber);
	if (!half)
		co_return;
	const bool own = screen.Bridge().IsClientPlayer(event.playerNumber);
	co_await half->AddMonkey(
		event.uniqueDataId, event.id, event.variables, event.cosmetics, event.playFieldPosition, event.silent);
	if (own)
		AnalyticsManager::CreateMonkey(event.id, event.uniqueDataId, event.playFieldPosition);
	if (!event.silent)
		Playback::BeginPause(kPauseAfterMonkeyMilliseconds);
}

Task<> DoAction(const AddPlimpToPlayFieldEvent& event, InGameUI& screen)
{
	PlayerUI* half = screen.GetPlayerUI(event.playerNumber);
	if (!half)
		co_return;
	if (const CardData* card = AllData::Get().allCardsData.allCards.Find(event.cardId); card && screen.StruckPlayer() >= 0)
		InGameUI::AddHistoryEntry(
			"HistoryMessageStormPlimp", HistoryText::Card(*card), HistoryText::Player(screen.StruckPlayer()));
	const bool own = screen.Bridge().IsClientPlayer(event.playerNumber);
	co_await half->AddPlimp(event.cardId, event.plimpId, event.variables, event.cosmetics, event.placeholderId);
	if (own)
		AnalyticsManager::CreatePlimp(event.plimpId, event.cardId);
}

Task<> DoAction(const MoveMonkeyEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->MoveMonkey(event.id, event.playfieldPosition);
}

Task<> DoAction(const ReplaceMonkeyEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->ReplaceMonkey(event.id);
}

Task<> DoAction(const AddMonkeyBlockerEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->AddMonkeyBlocker(event.blockerDataId, event.blockerId, event.index);
}

Task<> DoAction(const AddPlimpBlockerEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->AddPlimpBlocker(event.blockerDataId, event.blockerId, event.index);
}

Task<> DoAction(const AddTrapToPlayFieldEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->AddTrap(event.trapDataId, event.trapId, event.variables, event.playFieldIndex);
}

Task<> DoAction(const ReplaceTrapEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->ReplaceTrap(event.id);
}

Task<> DoAction(const ExpiredEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->playFieldUI->ExpireTarget(screen.GetTarget(event.id));
}

Task<> DoAction(const DiedEvent& event, InGameUI& screen)
{
	if (PlayerUI* half = screen.GetPlayerUI(event.playerNumber))
		co_await half->playFieldUI->KillTarget(screen.GetTarget(event.id));
}

Task<> DoAction(const RemovedEvent& event, InGameUI& screen)
{
	PlayerUI* half = screen.GetPlayerUI(event.playerNumber);
	if (!half)
		co_return;
	Target* view = screen.GetTarget(event.id);
	const auto note = [&](std::string_view key, const CardData& card) {
		InGameUI::AddHistoryEntry(key, HistoryText::Player(event.playerNumber), HistoryText::Card(card));
	};
	if (const auto* monkey = dynamic_cast<InGameUI::Monkey*>(view))
		note("HistoryMessageMonkeyRemoved", *monkey->cardData);
	else if (const auto* plimp = dynamic_cast<InGameUI::Plimp*>(view))
		note("HistoryMessagePlimpRemoved", *plimp->cardData);
	half->playFieldUI->RemoveTarget(view);
}

} // namespace

REGISTER_PLAYBACK(AddMonkeyToPlayFieldEvent, AddPlimpToPlayFieldEvent, MoveMonkeyEvent, ReplaceMonkeyEvent, AddMonkeyBlockerEvent,
	AddPlimpBlockerEvent, AddTrapToPlayFieldEvent, ReplaceTrapEvent, ExpiredEvent, DiedEvent, RemovedEvent);
