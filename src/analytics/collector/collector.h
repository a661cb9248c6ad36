#pragma once

#include "analytics/analytics_service.h"
#include "analytics/collector/protocol.h"
#include "common/storage/storage_manager.h"
#include "engine/core/event.h"

// The client of our event collector. It queues events, sends them in batches, tries failed ones again, and keeps a backup
// of the queue that the next session sends. When the queue is sent is up to the two classes below it.
class QMAnalytics_RedshiftBase : public AnalyticsService {
public:
	~QMAnalytics_RedshiftBase() override;

	void Reset() override;
	void Init(std::shared_ptr<IFileIO> fileIO, const std::string& buildId) override;
	void Process(float dt) override;

	// While it is not enabled it goes on queueing, but sends nothing.
	void SetEnabled(bool value) override;

	void SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data) override;
	void SendAttributionEvent(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data) override;
	void SendIAPEventWithID(AnalyticsGroupSettings group, const std::string& userId, const AnalyticsPurchase& purchase) override;

	void SetUserVessaAuth(int appId, int skuId, const std::string& sessionId) override;
	void ResetUserVessaAuth() override;

	// Takes a new session id. Init does that for the first session.
	void StartSession();

	// Announces the end, and backs the queue up.
	void EndSession();

	// Ends the session, sends its backup as that of the last session, and starts another with an empty queue.
	void RestartSession();

	// Told by every request, and by the game clock. Going online sends what the last session left.
	void SetOnline(bool isOnline);

	bool IsOnline() const { return run.isOnline; }
	bool AreEventsInFlight() const { return run.eventsInFlight; }
	const std::vector<QueuedEvent>& EventQueue() const { return run.eventQueue; }
	const std::string& SessionId() const { return run.sessionId; }
	DateTime SessionStartedAt() const { return run.sessionStartedAt; }

	// The name as it was sent, the status and the text of the reply.
	using AcceptRejectEvent = Event<const std::string&, int64_t, const std::string&>;
	AcceptRejectEvent EventAccepted;
	AcceptRejectEvent EventRejected;

	CollectorSettings settings;

	FIELDS_WITH_BASE(AnalyticsService, settings)

protected:
	// As the user agent names it.
	virtual std::string Platform() const;

	// Events that come or fail meanwhile wait for the next one.
	Task<> FlushQueue();

	// Forgets the queue and both backups.
	void Purge();

private:
	enum class OnFailure { Requeue, Drop };

	// All that Reset forgets.
	struct Run {
		std::string userAgent;
		std::optional<QMAnalytics_AuthModel> authentication;
		std::string sessionId;
		DateTime sessionStartedAt;

		std::vector<QueuedEvent> eventQueue;

		// Since when the collector has not wanted a name.
		std::map<std::string, DateTime> disabledMessages;

		bool isOnline = false;
		bool eventsInFlight = false;
		bool hasFlushedLastSession = false;
		size_t backedUpEventsCount = 0;
		float tUntilBackup = 0;
	};

	void OnTimeUpdated(bool isUsingServerTime, DateTime estimatedUTC);

	void Accept(AnalyticsGroupSettings group, AnalyticsData& data, const std::string& pathFormat, const AnalyticsPairs& defaults);
	void Requeue(QueuedEvent event);

	void CaptureLastSession();
	void TryFlushLastSession();
	Task<> FlushLastSession();

	bool BeginBackup();
	Task<> BackupQueueAsync();

	CollectorProtocol::Sender Sender() const;
	Task<> SendQueue(std::vector<QueuedEvent> queue, OnFailure onFailure);
	Task<> SendSingle(QueuedEvent event, OnFailure onFailure);
	Task<> SendBatch(std::vector<QueuedEvent> events, OnFailure onFailure);
	void HandleReply(const QueuedEvent& event, const CollectorProtocol::EventReply& reply);
	void EndRequest(const WebResponse& response, std::vector<QueuedEvent> events, OnFailure onFailure);

	Run run;
	std::optional<StorageManager> storage;
};

// Sends the queue by a timer: the first event after a quiet spell at once, those that follow it together.
class QMAnalytics_Redshift : public QMAnalytics_RedshiftBase, public IAnalyticsServiceFlushable {
public:
	void Init(std::shared_ptr<IFileIO> fileIO, const std::string& buildId) override;
	void Process(float dt) override;
	Task<> TryFlushQueue() override;

	// The least seconds between two flushes while online, and while not.
	float bufferEventsForSeconds = 1;
	float offlineRetryTimer = 10;

	FIELDS_WITH_BASE(QMAnalytics_RedshiftBase, bufferEventsForSeconds, offlineRetryTimer)

private:
	Task<> FlushAndRestartTimer();

	float tUntilFlush = 0;
};

// Sends only sessions that have ended, and so needs backups to send anything. A session ends with the application, with
// its age, or with a long time out of focus. Disabling this client erases what it has collected.
class QMAnalytics_RedshiftArcade : public QMAnalytics_RedshiftBase {
public:
	void Reset() override;
	void Process(float dt) override;
	void SetEnabled(bool value) override;
	void AppFocusChanged(bool hasFocus) override;
	void AppWillQuit() override { EndSession(); }

	int sessionTimeoutHours = 24;
	int sessionSleepTimeoutMinutes = 5;

	FIELDS_WITH_BASE(QMAnalytics_RedshiftBase, sessionTimeoutHours, sessionSleepTimeoutMinutes)

private:
	std::string Platform() const override { return "arcade"; }

	DateTime timeAtSleep;
	TimeSpan lastCheckTime = {};
};
