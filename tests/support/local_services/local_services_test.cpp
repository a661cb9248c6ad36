/*
 * Runs the local services inside a test and talks to them directly or through the game's own
 * transport. A direct request goes from Get through Ask to BeginAsking, which seals the body in
 * the envelope of the route's service, passes it to the services and opens the reply. Requests
 * from game code arrive through the wire that the constructor installs in Web. Accounts are plain
 * values that carry their session, so a test signs up first and hands the result to later calls.
 */
#include "support/local_services/local_services_test.h"

#include "local_services/routes.h"
#include "orvel/web_requests.h"
#include "settings/application.h"
#include "vessa/api.h"

#include <fmt/core.h>
#include <sqlite3.h>

namespace {

constexpr int32_t kAppId = QMApplication::APP_ID;
constexpr int32_t kSkuId = QMApplication::SKU_ID;

// Longer than any request is held open.
constexpr TimeSpan kLongestWait = 6min;

// Both signs requests and checks replies. An account without a session gives an empty session ID.
Vessa::Authority AuthorityOf(const TestAccount& account)
{
	return {"device", kAppId, kSkuId, Vessa::Deployment::Current().skuSignature,
		std::make_shared<Vessa::Session>(Vessa::SessionModel{.sessionID = account.session})};
}

// Each row as one line.
std::string Query(sqlite3* connection, const std::string& sql)
{
	std::string text;
	const auto addRow = [](void* target, int count, char** values, char**) {
		// SQLite passes a null pointer for NULL, so a row of 1 and NULL becomes "1|null" and a
		// line break.
		for (int column = 0; column < count; ++column)
			*static_cast<std::string*>(target) +=
				fmt::format("{}{}", values[column] ? values[column] : "null", column + 1 < count ? '|' : '\n');
		// Any other value would make sqlite3_exec abort the query.
		return 0;
	};
	EXPECT_EQ(sqlite3_exec(connection, sql.c_str(), addRow, &text, nullptr), SQLITE_OK) << sqlite3_errmsg(connection);
	return text;
}

} // namespace

WebRequest ServiceReply::Seal(bool forGameServices, const TestAccount& account, const std::string& path, const std::string& data)
{
	// The account service takes the signature within the body; the game services take the bare
	// data, with the signature in a header.
	if (!forGameServices)
		return {.method = "POST", .url = '/' + path, .body = ToJsonText(AuthorityOf(account).Authorise(data))};

	// The same nonce must go into the header and the signature, or the two would not match.
	const std::string nonce = Orvel::WebRequests::GetRandomNonce();
	return {.method = "POST",
		.url = '/' + path,
		.headers = {{"Player-Id", account.id}, {"Session", account.session}, {"App-Id", std::to_string(kAppId)}, {"Nonce", nonce},
			{"Version", "1.0"}, {"Signature", Orvel::WebRequests::Sign(kAppId, "1.0", nonce, data)}},
		.body = data};
}

ServiceReply ServiceReply::Open(bool fromGameServices, const WebResponse& response)
{
	// The body of such a reply is not parsed, so it need not be JSON.
	if (response.status != 200)
		return {.status = response.status, .error = fmt::format("status {}", response.status)};
	if (fromGameServices) {
		const Json data = Json::parse(response.body);
		// Only a string under "Error" is a refusal; a null there counts as success. The data is
		// kept in both cases.
		return {.status = 200, .error = data.contains("Error") && data["Error"].is_string() ? data["Error"] : "", .data = data};
	}

	const auto envelope = Vessa::JsonValue::Parse(response.body).As<Vessa::Response>();
	if (envelope.error)
		return {.status = 200, .error = envelope.error->type};
	// A refusal has returned by now, so only replies with data have their signature checked.
	EXPECT_TRUE(AuthorityOf({}).Validate(envelope));
	return {.status = 200, .data = Json::parse(envelope.data.value())};
}

TestServices::TestServices(Local::Options options)
{
	options.folder = servicesFolder.path;
	// Reads servicesAhead at each call, so a test can shift the time while the services run. It
	// also ties the clock to this object's address.
	options.clock = [this] { return Clock::UtcNow() + servicesAhead; };
	wire->services = LocalServices::Start(std::move(options));
	Web::SetTransport(wire);
}

TestServices::~TestServices()
{
	// The clock reads this object, so the services stop while its members still exist.
	Services().Stop();
}

Local::Options TestServices::QuickOptions()
{
	return {.slowWork = Local::SlowWork::InTheCall, .passwordCost = 4, .waitsForDisk = false};
}

void TestServices::RestartServices()
{
	Services().Stop();
	// The old services live until the assignment, so their options, with the same folder and
	// clock, can still be read here.
	wire->services = LocalServices::Start(Services().options);
}

TestAccount TestServices::SignUp(const std::string& name)
{
	TestAccount account = {.email = name + "@example.org", .password = "password of " + name};
	const Json reply =
		Get({}, "user/create/plove", {{"username", name}, {"email", account.email}, {"password", account.password}});
	// A missing field throws, so a failed sign-up ends here and not with a half-filled account.
	account.id = reply.at("user").at("qmapiID");
	account.session = reply.at("session").at("sessionID");
	return account;
}

TestAccount TestServices::SignInAgain(TestAccount account)
{
	// The account is a copy, so the caller's keeps its earlier session and a test can use both.
	account.session =
		Get({}, "user/login/plove", {{"email", account.email}, {"password", account.password}}).at("session").at("sessionID");
	return account;
}

// The parameters are taken by value because the coroutine may outlast the caller's arguments.
Task<ServiceReply> TestServices::BeginAsking(TestAccount account, std::string path, Json body, CancellationToken callerGone)
{
	const Local::Routes::Route* route = Services().routes->Find(path);
	// A path without a route is sent in the account service's envelope.
	const bool isGame = route && route->service == Local::Service::Game;
	co_return ServiceReply::Open(
		isGame, co_await Services().Handle(ServiceReply::Seal(isGame, account, path, body.dump()), callerGone));
}

ServiceReply TestServices::Ask(const TestAccount& account, const std::string& path, const Json& body)
{
	const Task<ServiceReply> reply = BeginAsking(account, path, body);
	if (Services().options.slowWork == Local::SlowWork::OnWorkers)
		return Finish(reply);
	// A request answered within the call is done already; one that is held open needs frames to
	// pass.
	EXPECT_TRUE(StepUntil([&] { return reply.IsDone(); }, kLongestWait)) << path;
	return reply.Result();
}

Json TestServices::Get(const TestAccount& account, const std::string& path, const Json& body)
{
	const ServiceReply reply = Ask(account, path, body);
	EXPECT_EQ(reply.error, "") << path << ' ' << body;
	return reply.data;
}

WebResponse TestServices::Download(const std::string& path)
{
	return Services().Handle({.url = '/' + path}).Result();
}

std::shared_ptr<Vessa::Api> TestServices::MakeApi(const TestAccount& account)
{
	const auto api = std::make_shared<Vessa::Api>(
		"device", Vessa::Api::Parameters{kAppId, kSkuId, Vessa::Deployment::Current().skuSignature}, Vessa::ApiOptions());
	// The result is awaited here, so the client is signed in before the caller gets it.
	if (!account.session.empty())
		api->InstantiateVessaAccount({.user = {.vessaID = account.id}, .session = {.sessionID = account.session}}).Result();
	return api;
}

std::string TestServices::DumpDatabase() const
{
	sqlite3* connection = nullptr;
	// A second connection, opened for reading only, so that the dump cannot alter what it shows.
	sqlite3_open_v2(Services().database.path.c_str(), &connection, SQLITE_OPEN_READONLY, nullptr);
	std::string dump;
	std::istringstream tables(Query(connection, "SELECT name FROM sqlite_schema WHERE type = 'table' ORDER BY name"));
	// The names come from the schema, so new tables are included without a change here. The quotes
	// allow a name that is also an SQL keyword.
	for (std::string table; std::getline(tables, table);)
		dump += fmt::format("[{}]\n{}", table, Query(connection, fmt::format("SELECT * FROM \"{}\"", table)));
	sqlite3_close(connection);
	return dump;
}
