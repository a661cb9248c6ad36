// What the local services cost: for the game that runs them in its own process, and as a server. Both use a real folder, wait for
// the disk and hash passwords at full cost.

#include "data/game_data.h"
#include "engine/system/files.h"
#include "engine/system/guid.h"
#include "local_services/http/http_listener.h"
#include "local_services/routes.h"
#include "orvel/web_requests.h"
#include "settings/application.h"
#include "tables.h"
#include "vessa/transfer/authority.h"
#include "vessa/utils/hash.h"

#include <benchmark/benchmark.h>
#include <httplib.h>

namespace {

using WallClock = std::chrono::steady_clock;

constexpr int kPlayers = 100;
constexpr int kMatches = 200;
// Each reader starts requests for this long, counted from its own first one; a reply may still
// come in later.
constexpr auto kLoadTime = 5s;
constexpr size_t kSaveSize = 32 * 1024;

// In milliseconds.
class Timings {
public:
	void Add(WallClock::duration time) { times.push_back(std::chrono::duration<double, std::milli>(time).count()); }
	void Add(const Timings& more) { times.insert(times.end(), more.times.begin(), more.times.end()); }
	size_t Count() const { return times.size(); }

	// Sorts in place, so the order of the samples is lost. With 30 of them the median is index 15
	// and p99 is index 30 * 99 / 100 = 29, the same sample as the worst. Without a sample, at()
	// throws.
	void Report(benchmark::State& state)
	{
		std::ranges::sort(times);
		state.counters["median_ms"] = times.at(times.size() / 2);
		state.counters["p99_ms"] = times.at(times.size() * 99 / 100);
		state.counters["worst_ms"] = times.back();
	}

private:
	std::vector<double> times;
};

struct Player {
	std::string id;
	std::string session;
};

// The services on a folder of their own.
struct Installation {
	~Installation()
	{
		// Stopped before the folder goes, so that the services are not at work on files that are
		// being deleted.
		services->Stop();
		Files::DeleteWithContents(services->options.folder);
	}

	WebRequest Request(const Player& player, const std::string& path, const Json& body) const
	{
		// Dumped once, because the signature has to cover the very bytes that are sent.
		const std::string data = body.dump();
		// Account routes take the session inside an authorised body; the others take it in
		// headers, beside a signature. The path comes without its leading slash and has to be a
		// known route, since the result of Find is used unchecked.
		if (services->routes->Find(path)->service == Local::Service::Account) {
			const Vessa::Authority authority = {"device", QMApplication::APP_ID, QMApplication::SKU_ID,
				Vessa::Deployment::Current().skuSignature, std::make_shared<Vessa::Session>(Vessa::SessionModel{player.session})};
			return {.method = "POST", .url = '/' + path, .body = ToJsonText(authority.Authorise(data))};
		}
		const std::string nonce = Orvel::WebRequests::GetRandomNonce();
		return {.method = "POST",
			.url = '/' + path,
			.headers = {{"Player-Id", player.id}, {"Session", player.session}, {"App-Id", "21"}, {"Nonce", nonce},
				{"Signature", Orvel::WebRequests::Sign(21, "", nonce, data)}},
			.body = data};
	}

	// Also gives the longest that the call or one of the frames until its reply took.
	std::pair<WebResponse, WallClock::duration> Send(WebRequest request) const
	{
		// The call and each frame are timed apart and the largest wins: a call of 2 ms and frames
		// of 1, 7 and 1 ms give 7 ms. The clock restarts after the sleep, so the pause is not
		// counted.
		auto start = WallClock::now();
		const Task<WebResponse> reply = services->Handle(std::move(request));
		auto longest = WallClock::now() - start;
		while (!reply.IsDone()) {
			std::this_thread::sleep_for(1ms);
			start = WallClock::now();
			FrameLoop::Step({});
			longest = std::max(longest, WallClock::now() - start);
		}
		if (!reply.Result().IsSuccess() || IsRefusal(reply.Result().body))
			throw std::runtime_error("Refused: " + reply.Result().body);
		return {reply.Result(), longest};
	}

	static bool IsRefusal(std::string_view body)
	{
		// The body is searched because a refusal can arrive with a status of success. The second
		// form includes the opening quote of the value, so an "Error" that is null does not count.
		return body.starts_with(R"({"error")") || body.find(R"("Error":")") != body.npos;
	}

	// With the starter pack, so that its wallets are not empty.
	Player SignUp() const
	{
		// The envelope's data is JSON inside a string, which is why it is parsed a second time.
		const Json envelope = Json::parse(Send(Request({}, "user/create/anonymous", Json::object())).first.body);
		const Json reply = Json::parse(envelope.at("data").get<std::string>());
		const Player player = {reply.at("user").at("qmapiID"), reply.at("session").at("sessionID")};
		Send(Purchase(player));
		return player;
	}

	WebRequest Purchase(const Player& player, const char* item = "InitialPack") const
	{
		return Request(player, "bank/purchase/item", {{"accountHolder", player.id}, {"item", item}, {"quantity", 1}});
	}

	WebRequest WalletRead(const Player& player) const
	{
		const Json wallets = {"Cards", "Heroes", "Currencies", "Levels"};
		return Request(player, "bank/balances", {{"accountHolder", player.id}, {"wallets", wallets}});
	}

	// The new GUID gives each installation an empty start. The destructor deletes this folder with
	// all that is in it, so it must not be one that holds anything else.
	const std::shared_ptr<LocalServices> services =
		LocalServices::Start({.folder = std::filesystem::temp_directory_path() / ("zuv-services-" + Guid::NewGuid().ToString())});
};

using RequestMaker = WebRequest (*)(const Installation&, const Player&);

// The longest that a request holds up one frame. Each is the first of its kind from a new player.
void CostToAFrame(benchmark::State& state, RequestMaker make)
{
	const Installation installation;
	Timings timings;
	for (auto _ : state) {
		// Signing up goes through Send as well, but its time is dropped: only the request under
		// test gives the figure.
		const WallClock::duration longest = installation.Send(make(installation, installation.SignUp())).second;
		timings.Add(longest);
		// Needed by UseManualTime. The usual clock would add the sign-up and the sleeps between
		// frames.
		state.SetIterationTime(std::chrono::duration<double>(longest).count());
	}
	timings.Report(state);
}

const std::pair<const char*, RequestMaker> kRequests[] = {
	{"SignUp", [](const Installation& at, const Player&) { return at.Request({}, "user/create/anonymous", Json::object()); }},
	{"WalletRead", [](const Installation& at, const Player& player) { return at.WalletRead(player); }},
	{"Purchase", [](const Installation& at, const Player& player) { return at.Purchase(player, "AdventurePack"); }},
	{"Claim",
		[](const Installation& at, const Player& player) { return at.Request(player, "dailyRewards/claim", Json::object()); }},
	{"Quests", [](const Installation& at, const Player& player) { return at.Request(player, "quests/get", Json::object()); }},
	{"Upload",
		[](const Installation& at, const Player& player) {
			// SignUp has only bought a pack, so this is the player's first upload: 32 * 1024 =
			// 32768 letters of data.
			return at.Request(
				player, "storage/save/buffer", {{"filename", "Profile.save"}, {"data", std::string(kSaveSize, 'A')}});
		}},
	{"Settings",
		[](const Installation&, const Player&) {
			return WebRequest{.url = "/qmapi/skusettings/" + Vessa::Hash::HexMD5("21_2103live") + ".json"};
		}},
	{"Catalogue",
		[](const Installation&, const Player&) {
			return WebRequest{.url = "/storage/static/appdocs/21/appdocs/bank_purchasable_items"};
		}},
};

// One player's connection. With an interval, a request is timed from when it was due, so that a stall counts for all that it held
// up.
Timings ReadWallets(uint16_t port, WebRequest request, WallClock::time_point first, WallClock::duration interval)
{
	httplib::Client client("127.0.0.1", port);
	client.set_keep_alive(true);
	client.set_tcp_nodelay(true);
	Timings timings;
	// At an interval of 50 ms, a read that takes 120 ms makes the next one start 70 ms late, and
	// those 70 ms are part of its time. Without an interval, the next read is due as soon as the
	// last is done.
	for (auto due = first; due < first + kLoadTime; due = interval > 0s ? due + interval : WallClock::now()) {
		std::this_thread::sleep_until(due);
		const httplib::Result result = client.Post(request.url, request.body, "application/json");
		// The exception stays in the future and comes out on the main thread, at get().
		if (!result || result->status != 200 || Installation::IsRefusal(result->body))
			throw std::runtime_error("A wallet could not be read");
		timings.Add(WallClock::now() - due);
	}
	return timings;
}

// The argument is how many reads all players together ask for in a second; zero is as many as they can. The matches, the clients
// that watch them and the services share the main thread.
void WalletReadsBesideMatches(benchmark::State& state)
{
	// Declared first and so destroyed last, after the listener that uses its services.
	const Installation installation;
	std::vector<WebRequest> reads;
	for (int player = 0; player < kPlayers; ++player)
		reads.push_back(installation.WalletRead(installation.SignUp()));

	GameData::Shipped().Install();
	MatchHost host;
	host.Start();
	const std::vector<Table> tables = OpenTables(host, kMatches);
	Local::HttpListener listener(installation.services, {});

	// At 2000 reads a second the spacing is 0.5 ms, and each of the 100 players reads every 50 ms.
	// Zero must not reach the division.
	const WallClock::duration spacing = state.range() > 0 ? WallClock::duration(1s) / state.range() : 0s;
	// The second's lead lets the threads start before the first read is due.
	const auto start = WallClock::now() + 1s;
	std::vector<std::future<Timings>> players;
	for (int player = 0; player < kPlayers; ++player) {
		// Starts are staggered, the last player 49.5 ms after the first, so that reads come
		// evenly. The async policy is needed: a deferred future would never be ready in the loop
		// below.
		players.push_back(std::async(
			std::launch::async, ReadWallets, listener.Port(), reads[player], start + player * spacing, kPlayers * spacing));
	}

	Timings timings;
	for (auto _ : state) {
		for (std::future<Timings>& player : players) {
			// This thread has to go on serving while it waits. A plain get() would block it, and
			// the readers would wait for replies that it should give.
			while (player.wait_for(0s) != std::future_status::ready) {
				listener.ServeFrame();
				std::ranges::for_each(tables, &Table::TakeRecords);
			}
			timings.Add(player.get());
		}
	}
	timings.Report(state);
	state.counters["reads_a_second"] = timings.Count() / std::chrono::duration<double>(WallClock::now() - start).count();
	state.counters["matches"] = std::ranges::count_if(
		tables, [](const Table& table) { return table.session->HasMatchStarted() && !table.session->HasMatchEnded(); });
}

const bool registered = [] {
	for (const auto& [name, make] : kRequests) {
		benchmark::RegisterBenchmark((std::string("CostToAFrame/") + name).c_str(), CostToAFrame, make)
			->Iterations(30)
			->UseManualTime()
			->Unit(benchmark::kMillisecond);
	}
	return true;
}();

} // namespace

// One iteration is the whole load, and the futures can be read only once.
BENCHMARK(WalletReadsBesideMatches)->Arg(2000)->Arg(0)->Iterations(1)->Unit(benchmark::kSecond);
