/*
 * Queues events in memory and sends them to a collector by web request, with a backup on disk for
 * what a run leaves unsent. The Send methods pass through Accept, which renames and queues an
 * event; FlushQueue turns the queue into single or batched requests, and EndRequest puts back the
 * events of failed ones. Process writes the backup at intervals. Init and RestartSession move that
 * backup to a second file, which is sent once when the service is both enabled and online. Init
 * must come first, as it creates the storage.
 */
#include "analytics/collector/collector.h"

#include "analytics/analytics.h"
#include "analytics/network_utilities.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/task_extensions.h"
#include "common/collections/list_extensions.h"
#include "common/text/format.h"
#include "common/text/unicode.h"
#include "common/time/timer.h"
#include "engine/system/device.h"

namespace {

constexpr const char* kLogTag = "<color=#FF99F1>[Analytics RS]</color>";
constexpr const char* kStorageFolder = "qm-redshift";
constexpr const char* kEventQueueName = "event-queue";
constexpr const char* kLastSessionEventQueueName = "last-session-event-queue";

constexpr const char* kKeyUserId = "userId";
constexpr const char* kKeyCreatedAt = "created_at";
constexpr const char* kKeySessionId = "session_id";

constexpr std::string_view kForbiddenEventNameChars = " _";
constexpr TimeSpan kDisabledEventTimespan = 24h;

void LogCurrentException(std::string_view what)
{
	QMDebug::LogErrorTag(kLogTag, fmt::format("{}: {}", what, GetTypeAndMessage(std::current_exception())));
}

std::string Remapped(const std::string& name, const AnalyticsColumns& remap)
{
	const std::string* replacement = remap.Find(name);
	return replacement ? *replacement : name;
}

std::string NameAsSent(std::string name, const CollectorSettings& settings)
{
	// Letters are removed before the lookup, so the keys of eventNameRemap have to be written
	// without spaces and underscores: "level_up" is looked up as "levelup".
	std::erase_if(name, [](char letter) { return Contains(kForbiddenEventNameChars, letter); });
	return Remapped(name, settings.eventNameRemap);
}

AnalyticsColumns ColumnsAsSent(const AnalyticsColumns& columns, const CollectorSettings& settings)
{
	AnalyticsColumns sent;
	for (const auto& [name, value] : columns) {
		// A column that is remapped to an empty name is left out. When two columns end up with one
		// name, the later value wins.
		if (const std::string newName = Remapped(name, settings.eventDataRemap); !newName.empty())
			sent[newName] = value;
	}
	return sent;
}

} // namespace

QMAnalytics_RedshiftBase::~QMAnalytics_RedshiftBase()
{
	// The registration points at this object, so it must not outlive it.
	Messaging<::OnTimeUpdated>::Unregister({this, &QMAnalytics_RedshiftBase::OnTimeUpdated});
}

void QMAnalytics_RedshiftBase::Reset()
{
	AnalyticsService::Reset();
	run = {};
}

void QMAnalytics_RedshiftBase::Init(std::shared_ptr<IFileIO> fileIO, const std::string& buildId)
{
	AnalyticsService::Init(fileIO, buildId);
	storage.emplace(kStorageFolder, fileIO);

	const std::string appVersion = AppFacts::VersionText() + (buildId.empty() ? "" : "." + buildId);
	// Replaces the whole run state, so StartSession has to come afterwards or its session id would
	// be lost.
	run = {.userAgent = NetworkUtilities::MakeVessaUserAgentName(settings.gameName, Platform(), appVersion),
		.tUntilBackup = settings.backupIntervalInSeconds};

	Messaging<::OnTimeUpdated>::Register({this, &QMAnalytics_RedshiftBase::OnTimeUpdated});
	StartSession();
	CaptureLastSession();
}

void QMAnalytics_RedshiftBase::Process(float dt)
{
	// A name that the collector disabled may be queued again once 24 hours have passed.
	std::erase_if(
		run.disabledMessages, [](const auto& entry) { return Clock::UtcNow() - entry.second > kDisabledEventTimespan; });

	run.tUntilBackup -= dt;
	// During a flush the queue has been emptied into requests, and a backup would overwrite the
	// file without those events. The timer keeps falling meanwhile, so an overdue backup follows
	// soon after.
	if (settings.AreBackupsEnabled() && run.tUntilBackup <= 0 && !run.eventsInFlight)
		TaskExtensions::RunAsync(BackupQueueAsync());
}

void QMAnalytics_RedshiftBase::SetEnabled(bool value)
{
	AnalyticsService::SetEnabled(value);
	TryFlushLastSession();
}

void QMAnalytics_RedshiftBase::SetOnline(bool isOnline)
{
	run.isOnline = isOnline;
	TryFlushLastSession();
}

void QMAnalytics_RedshiftBase::OnTimeUpdated(bool isUsingServerTime, DateTime)
{
	// Having the server's time is taken as a sign that the network is there.
	SetOnline(isUsingServerTime);
}

void QMAnalytics_RedshiftBase::SetUserVessaAuth(int appId, int skuId, const std::string& sessionId)
{
	run.authentication = QMAnalytics_AuthModel(appId, skuId, sessionId);
}

void QMAnalytics_RedshiftBase::ResetUserVessaAuth()
{
	run.authentication.reset();
}

std::string QMAnalytics_RedshiftBase::Platform() const
{
	return Unicode::ToLower(AppFacts::kPlatform);
}

// The queue

void QMAnalytics_RedshiftBase::SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data)
{
	Accept(group, data, settings.pathFormat,
		{{kKeyUserId, userId}, {kKeyCreatedAt, Clock::UtcNow()}, {kKeySessionId, run.sessionId}});
}

void QMAnalytics_RedshiftBase::SendAttributionEvent(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data)
{
	Accept(group, data, settings.attributionPathFormat, {{kKeyUserId, userId}});
}

void QMAnalytics_RedshiftBase::SendIAPEventWithID(
	AnalyticsGroupSettings group, const std::string& userId, const AnalyticsPurchase& purchase)
{
	AnalyticsData data("Purchase",
		{{"productId", purchase.productId}, {"productName", purchase.productName}, {"price", purchase.price},
			{"currency", purchase.currency}});
	// Sent as an ordinary event, so a purchase also gets the user id, time and session id, and can
	// be renamed.
	SendDataEventWithID(group, userId, data);
}

void QMAnalytics_RedshiftBase::Accept(
	AnalyticsGroupSettings group, AnalyticsData& data, const std::string& pathFormat, const AnalyticsPairs& defaults)
{
	// Enabled() is not asked: events that arrive while sending is off are queued, and wait for a
	// flush after it is switched on.
	if (!Initialised() || !group.Enabled || settings.host.empty())
		return;

	const std::string name = NameAsSent(data.EventName, settings);
	// Compares the name as sent, which is also the one that HandleReply stores.
	if (run.disabledMessages.contains(name))
		return;

	// The defaults only fill gaps: a column that the caller has set stays, and an empty value,
	// such as a missing user id, adds none. They go in before ColumnsAsSent, so the remap applies
	// to them as well.
	for (const auto& [column, value] : defaults) {
		if (!value.empty() && !data.EventData.contains(column))
			data.EventData[column] = value;
	}

	run.eventQueue.push_back({.name = name,
		.time = Clock::UtcNow(),
		.path = StringFormat(pathFormat, name),
		.persist = group.PersistEvents,
		.data = ColumnsAsSent(data.EventData, settings)});
	// The oldest event makes room: with a limit of 100, the 101st pushes out the first.
	if (std::ssize(run.eventQueue) > settings.maximumQueueLength)
		run.eventQueue.erase(run.eventQueue.begin());
}

void QMAnalytics_RedshiftBase::Requeue(QueuedEvent event)
{
	// A missing network is not the event's fault.
	if (run.isOnline)
		event.retries++;
	// With eventRetries at 2, an event comes back after its first and second counted failure and
	// is dropped at the third. When the queue is full the returning event is given up, not a newer
	// one.
	if (event.retries <= settings.eventRetries && std::ssize(run.eventQueue) < settings.maximumQueueLength)
		run.eventQueue.push_back(std::move(event));
}

Task<> QMAnalytics_RedshiftBase::FlushQueue()
{
	// While disabled nothing is sent; the queue is only written to disk.
	if (!Enabled())
		co_return co_await BackupQueueAsync();

	run.eventsInFlight = true;
	try {
		// The queue is swapped for an empty one first, so events accepted during the sending
		// collect there and wait for the next flush.
		const Task<> sending = SendQueue(std::exchange(run.eventQueue, {}), OnFailure::Requeue);
		co_await sending;
		// Writes the queue after the sending, so that the file loses what went out and gains what
		// was put back.
		co_await BackupQueueAsync();
	} catch (...) {
		// If the flag stayed up, Process would make no more backups.
		run.eventsInFlight = false;
		LogCurrentException("Exception encountered while flushing event queue");
		throw;
	}
	run.eventsInFlight = false;
}

void QMAnalytics_RedshiftBase::Purge()
{
	// Events already in a request are out of reach here, and can still return through Requeue.
	run.eventQueue.clear();
	storage->Delete(kEventQueueName);
	storage->Delete(kLastSessionEventQueueName);
}

// Sessions and backups

void QMAnalytics_RedshiftBase::StartSession()
{
	run.sessionStartedAt = Clock::UtcNow();
	// The id is the start time in whole Unix seconds: one day after the epoch gives "86400".
	run.sessionId = std::to_string(static_cast<int32_t>(run.sessionStartedAt.UnixTime() / 1s));
}

void QMAnalytics_RedshiftBase::EndSession()
{
	Messaging<QMAnalytics::OnSessionEnded>::Send(run.sessionId);
	// Written at once and not with WriteAsync, because RestartSession moves the file right
	// afterwards.
	if (BeginBackup())
		storage->Write(run.eventQueue, kEventQueueName);
}

void QMAnalytics_RedshiftBase::RestartSession()
{
	if (!Initialised())
		return;

	EndSession();
	// With backups on, these events are now in the file that is about to be sent; left in memory
	// they would go out twice.
	run.eventQueue.clear();
	CaptureLastSession();
	TryFlushLastSession();

	// Copied because StartSession overwrites it, and the message needs both ids.
	const std::string oldSessionId = run.sessionId;
	StartSession();
	Messaging<QMAnalytics::OnSessionRestarted>::Send(oldSessionId, run.sessionId);
}

void QMAnalytics_RedshiftBase::CaptureLastSession()
{
	// Trouble with the files is only logged, so that it cannot stop Init or RestartSession.
	try {
		storage->Delete(kLastSessionEventQueueName);
		run.hasFlushedLastSession = false;
		storage->Move(kEventQueueName, kLastSessionEventQueueName);
	} catch (...) {
		LogCurrentException("Failed to capture last session queue");
	}
}

void QMAnalytics_RedshiftBase::TryFlushLastSession()
{
	// Being enabled, going online and a new session each lead here, in whatever order; the one
	// that completes the conditions starts the sending.
	if (!Initialised() || !Enabled() || !run.isOnline || run.hasFlushedLastSession || settings.host.empty())
		return;
	// Set before the start, because the requests of this flush end in SetOnline, which calls this
	// method again.
	run.hasFlushedLastSession = true;
	TaskExtensions::RunAsync(FlushLastSession());
}

Task<> QMAnalytics_RedshiftBase::FlushLastSession()
{
	try {
		// The file has one chance: it goes also when it turns out to be damaged.
		const auto reading = storage->GetAsync<std::vector<QueuedEvent>>(kLastSessionEventQueueName);
		co_await TaskExtensions::Await(reading, TaskExceptionHandling::Ignore);
		// Deleted before the sending, so no later run repeats these events. Drop goes with that:
		// failed ones are not put into the current queue either.
		storage->Delete(kLastSessionEventQueueName);

		if (const auto queue = reading.Result())
			co_await SendQueue(*queue, OnFailure::Drop);
	} catch (...) {
		LogCurrentException("Exception encountered while flushing last session queue");
		throw;
	}
}

// False when there is nothing to write. An empty queue is written once, over the events of the backup before it.
bool QMAnalytics_RedshiftBase::BeginBackup()
{
	if (!settings.AreBackupsEnabled())
		return false;
	run.tUntilBackup = settings.backupIntervalInSeconds;
	// With five events in the last backup and none now, this gives true and the file is
	// overwritten with an empty queue. The next call compares 0 with 0 and gives false.
	const size_t countBefore = std::exchange(run.backedUpEventsCount, run.eventQueue.size());
	return countBefore > 0 || !run.eventQueue.empty();
}

Task<> QMAnalytics_RedshiftBase::BackupQueueAsync()
{
	return BeginBackup() ? storage->WriteAsync(run.eventQueue, kEventQueueName) : Task<>();
}

// Requests

CollectorProtocol::Sender QMAnalytics_RedshiftBase::Sender() const
{
	// Made for each request, so events go out under the authentication of the moment of sending,
	// not of queueing.
	return {run.userAgent, DoNotTrack, run.authentication};
}

Task<> QMAnalytics_RedshiftBase::SendQueue(std::vector<QueuedEvent> queue, OnFailure onFailure)
{
	std::vector<Task<>> requests;
	// A lone event, or a bundle limit below 2, makes batches pointless, so each event gets a
	// request of its own.
	if (queue.size() == 1 || settings.maxMultiBundle < 2) {
		for (QueuedEvent& event : queue)
			requests.push_back(SendSingle(std::move(event), onFailure));
		return WhenAll(std::move(requests));
	}

	// Persistence is a header, so the two kinds cannot share a batch.
	std::vector<QueuedEvent> persisted, others;
	for (QueuedEvent& event : queue)
		(event.persist ? persisted : others).push_back(std::move(event));
	for (const auto* events : {&persisted, &others}) {
		for (auto& batch : Split(*events, settings.maxMultiBundle))
			requests.push_back(SendBatch(std::move(batch), onFailure));
	}
	return WhenAll(std::move(requests));
}

Task<> QMAnalytics_RedshiftBase::SendSingle(QueuedEvent event, OnFailure onFailure)
{
	const auto request = Web::Send(CollectorProtocol::SingleRequest(settings, Sender(), event));
	const WebResponse response = co_await request;
	// Without a reply nobody is told of acceptance or rejection; EndRequest alone deals with the
	// event.
	if (response.HasReply())
		HandleReply(event, {response.status, response.body});
	EndRequest(response, {std::move(event)}, onFailure);
}

Task<> QMAnalytics_RedshiftBase::SendBatch(std::vector<QueuedEvent> events, OnFailure onFailure)
{
	const auto request = Web::Send(CollectorProtocol::BatchRequest(settings, Sender(), events));
	const WebResponse response = co_await request;
	// Replies are matched by position, so the events must keep their order until the loop is done.
	// An event without a reply is passed over.
	const auto replies = CollectorProtocol::RepliesToBatch(response, events.size());
	for (size_t i = 0; i < events.size(); i++) {
		if (replies[i])
			HandleReply(events[i], *replies[i]);
	}
	EndRequest(response, std::move(events), onFailure);
}

void QMAnalytics_RedshiftBase::HandleReply(const QueuedEvent& event, const CollectorProtocol::EventReply& reply)
{
	(reply.IsAccepted() ? EventAccepted : EventRejected)(event.name, reply.status, reply.body);
	// This stops new events in Accept; those of the same name already in the queue are still sent.
	if (reply.DisablesName())
		run.disabledMessages[event.name] = Clock::UtcNow();
}

// Only a whole request counts as failed: an event that is rejected inside an accepted batch is not tried again.
void QMAnalytics_RedshiftBase::EndRequest(const WebResponse& response, std::vector<QueuedEvent> events, OnFailure onFailure)
{
	// Must come before Requeue, which reads the flag: without a reply the failure costs no retry,
	// while a reply with an error status uses one up.
	SetOnline(response.HasReply());
	if (response.IsSuccess() || onFailure == OnFailure::Drop)
		return;
	for (QueuedEvent& event : events)
		Requeue(std::move(event));
}
