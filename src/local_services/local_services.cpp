/*
 * Runs the services behind one entrance, Handle. A GET or HEAD is answered at once from the
 * documents; a POST becomes a coroutine that checks the caller, looks for a reply given before,
 * runs the route's handler and holds the answer back until its commits are flushed. Between
 * requests, a task that posts itself anew in every frame steps the modules, the disk writer and
 * the backup. Stop ends all of this, and a request that comes later gets 503.
 */
#include "local_services/local_services.h"

#include "engine/core/frame_loop.h"
#include "engine/core/log.h"
#include "engine/system/files.h"
#include "local_services/accounts/secrets.h"
#include "local_services/accounts/sessions.h"
#include "local_services/accounts/users.h"
#include "local_services/claims.h"
#include "local_services/disk_writer.h"
#include "local_services/envelopes.h"
#include "local_services/recent_replies.h"
#include "vessa/errors/errors.h"

using namespace Local;

namespace {

// By less than this, a clock that was wrong is not right again.
constexpr TimeSpan kCorrection = 24h;

std::string DatabasePathIn(const std::string& folder)
{
	Files::CreateFolder(folder);
	return Files::Join(folder, LocalServices::kDatabaseName);
}

// Fills in who is asking and what.
void Admit(Database& database, const Routes::Route& route, const WebRequest& request, Call& call)
{
	// Checked before the envelope is opened, so that no work goes into a body that is too large.
	if (request.body.size() > route.options.largestBody)
		throw Refusal(kTooLarge);
	const Envelopes::Opened opened = Envelopes::Open(route.service, request);
	call.body = opened.body;

	// Before the session is looked up, so that the lookup already sees the removals.
	Users::RemoveThoseDue(database, call.now);
	if (route.options.access == Access::Anyone)
		return;
	call.session = Sessions::KeyOf(opened.session);
	call.account = Sessions::AccountOf(database, call.session).value_or("");
	if (call.account.empty())
		throw Refusal(std::string(Vessa::InvalidSessionException::RESPONSE_MESSAGE));
	// The claim is optional: without one, the session's account is compared with itself and
	// passes.
	if (opened.claimedAccount.value_or(call.account) != call.account)
		throw Refusal(kAccessDenied);
	// The same path, session, nonce and body give the same fingerprint, by which Answer knows a
	// repeated request. A new nonce makes an equal body a new request.
	call.request = Secrets::Fingerprint(
		LocalServices::PathOf(request.url) + '\n' + call.session + '\n' + opened.nonce + '\n' + request.body);
}

Task<WebResponse> Perform(Database& database, const Routes::Route& route, Call call)
{
	// A handler that waits gets no transaction here, as that would stay open across frames, and
	// its reply is not kept for repeats.
	if (const auto* waiting = std::get_if<Routes::WaitingHandler>(&route.handler))
		co_return Envelopes::Seal(route.service, co_await (*waiting)(call));

	// Sealed first: a reply that cannot be written must not leave a grant behind.
	Transaction transaction(database);
	const int64_t changesBefore = database.ChangeCount();
	WebResponse response = Envelopes::Seal(route.service, std::get<Routes::Handler>(route.handler)(call));
	// Kept in the same transaction as the change, so neither is there without the other. A request
	// that changed nothing can simply be performed again.
	if (database.ChangeCount() != changesBefore && !call.account.empty() && !route.options.repliesWithSecret)
		RecentReplies::Keep(database, call.account, call.request, response.body, call.now);
	transaction.Commit();
	co_return response;
}

} // namespace

std::shared_ptr<LocalServices> LocalServices::Start(Options options)
{
	// The constructor is private, so std::make_shared cannot be used. Declared before the
	// transaction, the services also outlive it when something below throws.
	const std::shared_ptr<LocalServices> services(new LocalServices(std::move(options)));

	// A start that is refused, as for a mistake in a file, leaves the database to older games.
	Transaction transaction(services->database);
	services->database.SetVersion(DiskWriter::kVersion);
	Claims::Declare(services->database);
	RecentReplies::Declare(services->database);
	services->AddModules();
	// With no earlier time to compare, this first call always reaches the modules. It opens a
	// transaction within the one above.
	services->WatchClock();

	// The first write to a log does wait for the disk. Let that be now.
	transaction.Commit();
	services->StepInNextFrame();
	return services;
}

// Members are initialised in the order of the header, not of this list: the options first, as all
// else reads them, then the recovery, which must be through before the database opens the same
// file.
LocalServices::LocalServices(Options chosen)
	: options(std::move(chosen)), recovery(DatabaseBackup::Recover(DatabasePathIn(options.folder), options)),
	  database(DatabasePathIn(options.folder), options.waitsForDisk ? Database::Syncing::Careful : Database::Syncing::Careless),
	  routes(std::make_unique<Routes>()), disk(std::make_unique<DiskWriter>(database, options)), backup(database, options)
{}

LocalServices::~LocalServices()
{
	Stop();
	// A vector promises no order for destroying its elements, and later modules may refer to
	// earlier ones.
	while (!modules.empty())
		modules.pop_back();
}

std::string LocalServices::PathOf(std::string_view url)
{
	url = url.substr(0, url.find('?'));
	const size_t slash = url.starts_with('/') ? 0 : url.find('/', url.find("//") + 2);
	return slash == url.npos ? "" : std::string(url.substr(slash + 1));
}

Task<WebResponse> LocalServices::Handle(WebRequest request, CancellationToken callerGone, std::string peer)
{
	if (stopping.Token().IsCancellationRequested())
		return TaskFromResult(WebResponse{.status = 503});

	const std::string path = PathOf(request.url);
	if (request.method == "GET" || request.method == "HEAD")
		return TaskFromResult(Download(path, request));
	if (request.method != "POST" || !routes->Find(path))
		return TaskFromResult(WebResponse{.status = 404});
	// The time is read once, so the whole request goes by the same moment.
	return Answer(path, std::move(request),
		{.now = Now(), .peer = std::move(peer), .callerGone = callerGone, .stopping = stopping.Token()});
}

void LocalServices::Stop()
{
	if (stopping.Token().IsCancellationRequested())
		return;
	// Comes first: it tells the held requests to end, and makes a second Stop, such as the
	// destructor's, return at once.
	stopping.Cancel();
	for (auto module = modules.rbegin(); module != modules.rend(); ++module)
		FrameLoop::Guarded([&] { (*module)->Stop(); });
	disk.reset();
	FrameLoop::Guarded([this] { backup.Finish(); });
	database.Close();
}

void LocalServices::StepInNextFrame()
{
	// The weak pointer lets the services be destroyed while a step is still posted; the locked one
	// keeps them alive until the step is over.
	FrameLoop::PostNextFrame([this, alive = weak_from_this()] {
		const auto kept = alive.lock();
		if (!kept || stopping.Token().IsCancellationRequested())
			return;
		// Posted before the work, so that nothing that goes wrong below can break the chain.
		StepInNextFrame();
		FrameLoop::Guarded([this] { WatchClock(); });
		for (const auto& module : modules)
			FrameLoop::Guarded([&] { module->Step(); });
		disk->Step();
		FrameLoop::Guarded([this] { backup.Step(); });
	});
}

void LocalServices::WatchClock()
{
	const DateTime now = Now();
	const auto before = std::exchange(lastSeenTime, now);
	// Compared with the last look, in either direction: from 12:00 to 12:01 nothing happens, while
	// a clock set back by 25 hours brings the modules in.
	if (before && std::chrono::abs(*before - now) < kCorrection)
		return;
	Transaction transaction(database);
	for (const auto& module : modules)
		module->BringBackDays(now);
	transaction.Commit();
}

WebResponse LocalServices::Download(const std::string& path, const WebRequest& request) const
try {
	const Routes::Document* document = routes->FindDocument(path);
	if (!document)
		return {.status = 404};
	WebResponse response = (*document)(Now());
	// A request without the header never matches, not even when the document has no ETag.
	if (request.headers.Get("If-None-Match") == response.headers.Get("ETag").value_or(""))
		response.status = 304;
	if (response.status == 304 || request.method == "HEAD")
		response.body.clear();
	return response;
} catch (const std::exception& fault) {
	EngineLog::Error(path + ": " + fault.what());
	return {.status = 500};
}

Task<WebResponse> LocalServices::Answer(std::string path, WebRequest request, Call call)
{
	// Handle has already found this route, so the pointer is not null. The path and the request
	// are taken by value because the coroutine outlives its caller's variables.
	const Routes::Route& route = *routes->Find(path);
	try {
		Admit(database, route, request, call);
		if (auto earlier = RecentReplies::Find(database, call.account, call.request)) {
			// The first copy may still be waiting for the disk.
			co_await disk->Flush();
			co_return Envelopes::SealedBefore(std::move(*earlier));
		}
		const int64_t commitsBefore = database.CommitCount();
		const WebResponse response = co_await Perform(database, route, call);
		// The disk writer is gone if Stop came while the handler waited. Commits that others made
		// meanwhile count too, which costs no more than a flush.
		if (disk && database.CommitCount() != commitsBefore)
			co_await disk->Flush();
		co_return response;
	} catch (const Refusal& refusal) {
		co_return Envelopes::Seal(route.service, refusal);
	} catch (const JsonError&) {
		co_return Envelopes::Seal(route.service, Refusal(kInvalidRequest));
	} catch (const std::exception& fault) {
		// Once the services are stopping, a request that breaks off is expected and not worth an
		// entry in the log.
		if (!call.stopping.IsCancellationRequested())
			EngineLog::Error(path + ": " + fault.what());

		co_return Envelopes::Fault(route.service);
	}
}
