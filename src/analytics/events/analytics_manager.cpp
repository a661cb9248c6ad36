/*
 * Keeps what the game's events share, which is the host, the match context and a flag for a
 * running flush, and passes events on to QMAnalytics. Send then looks at the collector's queue and
 * starts an early flush if it has grown long.
 */
#include "analytics/events/analytics_manager.h"

#include "analytics/analytics.h"
#include "analytics/collector/collector.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/runtime/error_handler.h"
#include "common/time/timer.h"
#include "engine/core/global_state.h"

DateTime AnalyticsHost::OnlineTime() const
{
	return isDedicatedServer ? Clock::UtcNow() : TimeUtil::OnlineTime();
}

std::string AnalyticsHost::NoVessaId() const
{
	return "no_vessa" + ApplicationUtilities::UniqueDeviceId();
}

namespace AnalyticsManager {
namespace {

struct State {
	std::shared_ptr<const AnalyticsHost> host;
	MatchContext context;
	bool isFlushing = false;
};

State state;
const GlobalState reset([] { state = {}; });

bool HasLongQueue(const QMAnalytics_RedshiftBase& collector)
{
	// With limits of 100 and 1000, 100 events are enough; with 600 and 1000, half the maximum
	// decides, at 500.
	const auto length = std::ssize(collector.EventQueue());
	return length >= collector.settings.maxMultiBundle || 2 * length >= collector.settings.maximumQueueLength;
}

Task<> TryFlushEventsAsync()
{
	// A call during a running flush returns at once, so flushes do not pile up.
	if (std::exchange(state.isFlushing, true))
		co_return;
	try {
		co_await QMAnalytics::TryFlushEvents();
	} catch (...) {
		QMDebug::LogErrorFormat("Failed flushing analytics queue! {}", GetTypeAndMessage(std::current_exception()));
	}
	// Reached after a failure too, or no early flush could start again.
	state.isFlushing = false;
}

} // namespace

void SetHost(std::shared_ptr<const AnalyticsHost> host)
{
	state.host = std::move(host);
}

const AnalyticsHost& Host()
{
	static const AnalyticsHost plain;
	// The reference may dangle after the next SetHost, so callers should not keep it.
	return state.host ? *state.host : plain;
}

MatchContext& Context()
{
	return state.context;
}

void LoadPlayer(const Account& player)
{
	state.isFlushing = false;
	QMAnalytics::SetUserId(player.id);
	QMAnalytics::SetDoNotTrack(player.isChildAccount);
	QMAnalytics::SetUserVessaAuth(kAppId, kSkuId, player.sessionId);
}

void LoadServer(const Account& player, const std::string& analyticId)
{
	// The events go under the analytic id but use the player's session, and do-not-track stays off
	// by default.
	LoadPlayer({.id = analyticId, .sessionId = player.sessionId});
}

QMAnalytics_RedshiftBase* RedshiftBase()
{
	if (Host().isAppleArcade)
		return QMAnalytics::GetService<QMAnalytics_RedshiftArcade>();
	return QMAnalytics::GetService<QMAnalytics_Redshift>();
}

std::string SessionId()
{
	const auto* collector = RedshiftBase();
	return collector ? collector->SessionId() : "";
}

void Send(AnalyticsData data, AnalyticsEventGroup eventGroup, AnalyticsServiceFilter eventFilter)
{
	QMAnalytics::Send(std::move(data), eventGroup, eventFilter);
	// Checked after sending, so that the new event counts. The flush is not awaited, and the
	// caller goes on.
	if (const auto* collector = RedshiftBase(); collector && HasLongQueue(*collector))
		TryFlushEventsAsync();
}

} // namespace AnalyticsManager
