/*
 * Starts the real server program and checks it from outside: its address line, its error output,
 * its exit status and its replies. The fixture gives each test a folder for state, certificate and
 * key, and With puts the usual arguments before a test's own. A server that should run is asked
 * things and then ended, mostly with a signal; one that should refuse is left to end by itself,
 * and its message is compared.
 */
#include "data/game_data.h"
#include "engine/core/paths.h"
#include "local_services/host/exhibition_match.h"
#include "programs/server/server_process.h"
#include "simbridge/client/remote_client_bridge.h"
#include "support/match/scripted_client.h"
#include "support/self_signed.h"
#include "vessa/api.h"
#include "vessa/chosen_server.h"

#include <gmock/gmock.h>
#include <httplib.h>
#include <openssl/pem.h>

using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

namespace {

class ServerProgram : public testing::Test {
protected:
	std::vector<std::string> With(std::vector<std::string> more = {}) const
	{
		// The usual values come first, so a later --data in more can take their place.
		more.insert(more.begin(), {"--port", "0", "--data", folder.path + "/data"});
		return more;
	}

	using File = std::unique_ptr<FILE, int (*)(FILE*)>;

	static void WriteKey(const std::string& path, EVP_PKEY* key)
	{
		// The file is closed at the end of the statement, so the key is written out before a
		// server is started.
		PEM_write_PrivateKey(File(fopen(path.c_str(), "w"), fclose).get(), key, nullptr, nullptr, 0, nullptr, nullptr);
	}

	void WriteIdentity(const SelfSigned& identity) const
	{
		PEM_write_X509(File(fopen(certificate.c_str(), "w"), fclose).get(), identity.certificate.get());
		WriteKey(key, identity.key.get());
	}

	const TemporaryFolder folder;
	const std::string certificate = folder.path + "/certificate.pem";
	const std::string key = folder.path + "/key.pem";
};

} // namespace

TEST_F(ServerProgram, ServesTheGameAtItsFirstLineAndKeepsAllAcrossAStop)
{
	std::string id;
	{
		ServerProcess server(With());
		EXPECT_THAT(server.address, MatchesRegex(R"(http://127\.0\.0\.1:[0-9]+)"));
		Vessa::UseServer(server.address);
		id = Finish(TestServices::MakeApi()->user_CreateVessa.Call("ada@example.org", "open sesame", "Ada")).vessaID;

		const std::string url = Vessa::GetUriForCdn(Vessa::Environments::PRODUCTION, "appdocs/21/appdocs/skuBranch");
		const std::string tag = Finish(Web::Send({.url = url})).headers.Get("ETag").value();
		// Asked again with the tag it gave, the server answers 304, not modified.
		EXPECT_EQ(Finish(Web::Send({.url = url, .headers = {{"If-None-Match", tag}}})).status, 304);

		ServerProcess rival({"--port", server.address.substr(server.address.rfind(':') + 1), "--data", folder.path + "/other"});
		EXPECT_THAT(rival.Errors(), MatchesRegex(".*Cannot listen on port [0-9]+ of 127.0.0.1: Address already in use\n"));
		// Port 0 gives this one a free port, so only the shared data folder can stop it.
		ServerProcess second(With());
		EXPECT_EQ(second.End(), 1);
		EXPECT_THAT(second.Errors(), HasSubstr("Another program is using"));

		EXPECT_EQ(server.End(SIGTERM), 0);
		// The pattern allows a single line, so any further message fails the test.
		EXPECT_THAT(server.Errors(), MatchesRegex("[^\n]*Nobody has an account yet in /[^\n]*/data/services.sqlite\n"));
		// SQLite removes this file when the last connection closes in order, so it would still be
		// here after a stop that skipped that.
		EXPECT_FALSE(std::filesystem::exists(folder.path + "/data/services.sqlite-wal"));
	}
	const ServerProcess server(With());
	EXPECT_EQ(server.Errors(), "");
	EXPECT_EQ(
		server.Ask({}, "user/login/plove", {{"email", "ada@example.org"}, {"password", "open sesame"}}).data["user"]["qmapiID"],
		id);
}

TEST_F(ServerProgram, HostsAMatchWhereItsLobbySaysAndStopsInTheMiddleOfIt)
{
	GameData::Shipped().Install();
	// Another loopback address than the usual one, to show that the lobby gives the address
	// listened on and not a fixed one.
	ServerProcess server(With({"--listen", "127.0.0.2"}));
	Vessa::UseServer(server.address);
	const TestAccount ada = server.SignUp("Ada");
	const Vessa::LobbyModel lobby = Finish(TestServices::MakeApi(ada)->matchmaking.Create.Call("FakeRankedDuel", 1, 5min));
	EXPECT_EQ(lobby.RelayInfo.value().ip, "127.0.0.2");

	ScriptedClient<RemoteClientBridge> client;
	client.bridge->myPlayerInfo = {.vessaId = ada.id, .deck = StarterDecks().at(0)};
	Finish(client.bridge->ConnectToServer(lobby.RelayInfo->ip, lobby.id, lobby.RelayInfo->port, GameInfo::FakeRankedDuel));
	client.bridge->SendPlayerInfo(client.bridge->myPlayerInfo);
	// The first turn shows that the match is under way when the signal comes.
	EXPECT_TRUE(PollUntil([&] {
		client.Update();
		return client.Last<StartTurnEvent>() != nullptr;
	}));
	EXPECT_EQ(server.End(SIGTERM), 0);

	// The starter deck is nobody's before the first lesson.
	EXPECT_THAT(server.Errors(), HasSubstr(ada.id + " has brought to a match what it may not"));
}

TEST_F(ServerProgram, WarnsWhenItIsOpenToOthersUnlessItSpeaksTls)
{
	ServerProcess open(With({"--listen", "0.0.0.0", "--public", "127.0.0.1"}));
	EXPECT_EQ(open.End(SIGINT), 0);
	EXPECT_THAT(open.Errors(), HasSubstr("in the clear"));
	// Every write to /dev/full fails for lack of space, and a warning that cannot be written must
	// not change the exit status.
	ServerProcess onFullDisk(With({"--listen", "0.0.0.0", "--public", "127.0.0.1"}), "/dev/full");
	EXPECT_EQ(onFullDisk.End(SIGINT), 0);

	WriteIdentity(SelfSigned());
	ServerProcess secure(With({"--listen", "0.0.0.0", "--public", "127.0.0.1", "--certificate", certificate, "--key", key}));
	ASSERT_THAT(secure.address, testing::StartsWith("https://127.0.0.1:"));
	// OpenSSL looks here for the certificates it accepts. It is unset afterwards, as the
	// environment is shared by the whole test process.
	setenv("SSL_CERT_FILE", certificate.c_str(), 1);
	Vessa::UseServer(secure.address);
	EXPECT_NO_THROW(Finish(TestServices::MakeApi()->RefreshServerTime()));
	unsetenv("SSL_CERT_FILE");
	EXPECT_EQ(secure.End(SIGTERM), 0);
	EXPECT_THAT(secure.Errors(), Not(HasSubstr("in the clear")));
}

TEST_F(ServerProgram, ShowsARenewedCertificateWithoutARestart)
{
	WriteIdentity(SelfSigned());
	ServerProcess server(With({"--certificate", certificate, "--key", key}));
	const auto isTrusted = [&] {
		// A new client each time means a new handshake, against the certificate file as it is now.
		httplib::Client client(server.address);
		client.set_ca_cert_path(certificate.c_str());
		return bool(client.Get("/"));
	};
	EXPECT_TRUE(isTrusted());
	WriteIdentity(SelfSigned());
	// The file has changed but the server still shows the old certificate, until it reads the
	// files again.
	EXPECT_FALSE(isTrusted());
	EXPECT_TRUE(PollUntil(isTrusted));
	EXPECT_THAT(server.Errors(), Not(HasSubstr(certificate)));

	WriteIdentity(SelfSigned(-1));
	EXPECT_TRUE(PollUntil([&] { return server.Errors().find(certificate + " has expired") != std::string::npos; }));
}

TEST_F(ServerProgram, TurnsAwayWhatNoGameSendsAndGoesOn)
{
	ServerProcess server(With());
	const auto status = [](const httplib::Result& result) { return result ? result->status : 0; };
	const auto client = [&] { return httplib::Client(server.address); };

	// A few kilobytes on the wire.
	httplib::Client packing(server.address);
	packing.set_compress(true);
	// Twenty megabytes of spaces, packed small: the limit has to hold for the unpacked size. Zero
	// stands for a connection that gave no reply.
	EXPECT_THAT(
		status(packing.Post("/storage/save/buffer", std::string(20 << 20, ' '), "application/json")), testing::AnyOf(413, 0));
	EXPECT_EQ(status(client().Post("/user/current", std::string(3 << 20, ' '), "application/json")), 413);
	EXPECT_EQ(status(client().Put("/user/current", "{}", "application/json")), 404);
	EXPECT_EQ(status(client().Post("/user/current", "--b--", "multipart/form-data; boundary=b")), 404);
	EXPECT_EQ(status(client().Get("/appdocs/../../../settings/services.json")), 404);
	EXPECT_EQ(status(client().Get("/" + std::string(8000, 'a'))), 404);
	// Three ranges that each cover the whole document must not triple the reply; it comes once.
	EXPECT_EQ(client().Get("/appdocs/21/appdocs/UpdateSettings", {{"Range", "bytes=0-,0-,0-"}})->body,
		ReadWholeFile(ContentPath("services/documents/appdocs/21/appdocs/UpdateSettings")));

	EXPECT_EQ(server.Ask({}, "utility/time").error, "");
	EXPECT_EQ(server.End(SIGTERM), 0);
}

TEST_F(ServerProgram, CopiesTheStateOfARunningServerForAnotherFolder)
{
	ServerProcess server(With());
	const TestAccount ada = server.SignUp("Ada");
	const std::string copy = folder.Write("copy/services.sqlite", "");
	ServerProcess copier({"--data", folder.path + "/data", "--backup", copy});
	// With no signal, End waits for the copier to finish by itself.
	EXPECT_EQ(copier.End(), 0);
	EXPECT_EQ(copier.Errors(), "");
	// The detour through copy names the live database in another spelling, which has to be
	// noticed.
	ServerProcess careless({"--data", folder.path + "/data", "--backup", folder.path + "/copy/../data/services.sqlite"});
	EXPECT_EQ(careless.End(), 1);
	EXPECT_THAT(careless.Errors(), HasSubstr("belongs to the state itself"));

	// Bo signs up after the copy was made, so the running server knows Bo and the restored one
	// does not.
	const TestAccount bo = server.SignUp("Bo");
	EXPECT_EQ(server.Ask(bo, "user/current").error, "");
	const ServerProcess restored({"--port", "0", "--data", folder.path + "/copy"});
	EXPECT_EQ(restored.Ask(ada, "user/current").error, "");
	EXPECT_NE(restored.Ask(bo, "user/current").error, "");
}

TEST_F(ServerProgram, SaysWhatKeepsItFromStarting)
{
	WriteIdentity(SelfSigned());
	const std::string otherKey = folder.path + "/rsa.pem";
	WriteKey(otherKey, std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)>(EVP_RSA_gen(2048), EVP_PKEY_free).get());
	const std::string notADatabase = folder.Write("damaged/services.sqlite", std::string(4096, 'x'));
	// Status 2 stands for arguments that are refused, 1 for a failure met when they are put to
	// use.
	const std::tuple<std::vector<std::string>, int, std::string> cases[] = {
		{{"--port", "0"}, 2, "--data is required"},
		{{"--data", folder.path + "/data"}, 2, "--port is required"},
		{{"--data", folder.path + "/none", "--backup", folder.path + "/copy"}, 1, "There is no"},
		{With({"--port", "70000"}), 2, "Could not convert: --port"},
		{With({"--listen", "0.0.0.0"}), 2, "needs --public"},
		{With({"--public", "http://example.org"}), 2, "more than a name"},
		{With({"--key", "key.pem"}), 2, "requires --certificate"},
		{With({"--certificate", "none.pem", "--key", "none.pem"}), 1, "none.pem: No such file"},
		{With({"--certificate", certificate, "--key", certificate}), 1, "not a certificate and its key"},
		{With({"--certificate", certificate, "--key", otherKey}), 1, "not a certificate and its key"},
		{With({"--data", folder.path + "/damaged"}), 1, notADatabase},
	};
	for (const auto& [arguments, exitCode, message] : cases) {
		ServerProcess server(arguments);
		// Stops the test here if a server did start, since End without a signal would wait for it
		// forever.
		ASSERT_EQ(server.address, "") << message;
		EXPECT_EQ(server.End(), exitCode) << message;
		EXPECT_THAT(server.Errors(), HasSubstr(message));
	}
}
