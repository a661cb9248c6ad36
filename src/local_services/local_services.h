#pragma once

#include "engine/net/web.h"
#include "local_services/database_backup.h"

namespace Local {

class DiskWriter;
class Routes;
struct Call;

// One area of the services. Its constructor takes the LocalServices, declares its tables and adds its paths.
class Module {
public:
	virtual ~Module() = default;

	// Once in every frame, outside any transaction.
	virtual void Step() {}

	// The clock has jumped by a day or more, or the services start: whatever was done more than kMostDaysAhead days ahead of
	// now is to count as done today. Runs inside a transaction.
	virtual void BringBackDays(DateTime) {}

	// The last moment at which the database is open.
	virtual void Stop() {}
};

} // namespace Local

// The other side of the wire: the account service, the game services, the documents and the match host, with their state in one
// SQLite file. It lives on the main thread and follows the frame loop by itself.
class LocalServices final : public KeptByTasks {
public:
	static constexpr const char* kDatabaseName = "services.sqlite";

	// Throws when the database cannot be opened or the content has a mistake.
	static std::shared_ptr<LocalServices> Start(Local::Options options);
	~LocalServices();

	// "https://host/a/b?c" gives "a/b".
	static std::string PathOf(std::string_view url);

	// Goes by the request's path alone. The peer is the caller's network address, if it has one.
	Task<WebResponse> Handle(WebRequest request, CancellationToken callerGone = {}, std::string peer = {});

	// Abandons the requests that are held open, stops the modules and closes the database. Later requests get status 503.
	void Stop();

	// Modules are stopped and destroyed in the opposite order, so each may keep references to those before it.
	template <class T, class... Arguments>
	T& Add(Arguments&&... arguments)
	{
		modules.push_back(std::make_unique<T>(*this, std::forward<Arguments>(arguments)...));
		return static_cast<T&>(*modules.back());
	}

	template <class T>
	T& Get() const
	{
		for (const auto& module : modules) {
			if (T* found = dynamic_cast<T*>(module.get()))
				return *found;
		}
		throw std::logic_error("The local services have no such module");
	}

	DateTime Now() const { return options.clock(); }

	const Local::Options options;
	const Local::Recovery recovery;
	Local::Database database;
	const std::unique_ptr<Local::Routes> routes;

private:
	explicit LocalServices(Local::Options options);

	void AddModules();
	void StepInNextFrame();
	void WatchClock();
	WebResponse Download(const std::string& path, const WebRequest& request) const;
	Task<WebResponse> Answer(std::string path, WebRequest request, Local::Call call);

	std::unique_ptr<Local::DiskWriter> disk;
	Local::DatabaseBackup backup;
	std::vector<std::unique_ptr<Local::Module>> modules;
	CancellationSource stopping;
	std::optional<DateTime> lastSeenTime;
};
