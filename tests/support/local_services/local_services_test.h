#pragma once

#include "engine/core/json.h"
#include "local_services/local_services.h"
#include "support/local_services/test_wire.h"
#include "support/support.h"

namespace Vessa {
class Api;
}

struct TestAccount {
	std::string id;
	std::string session;
	std::string email;
	std::string password;
};

// A reply of either service, out of its envelope.
struct ServiceReply {
	// The request in the envelope of the path's service, rightly signed, and the reply to it, with its signature checked.
	static WebRequest Seal(bool forGameServices, const TestAccount& account, const std::string& path, const std::string& data);
	static ServiceReply Open(bool fromGameServices, const WebResponse& response);

	int status = 0;

	// The code of a refusal, or "status 404" and the like. Empty when all went well.
	std::string error;
	Json data;
};

// The real services behind Web::Send, on a fresh folder. They use no worker and never wait for the disk, so any way of stepping
// the clock will do. A fixture may hold this or derive from it. Paths have no leading slash.
class TestServices {
public:
	// The folder and the clock are filled in.
	explicit TestServices(Local::Options options = QuickOptions());
	TestServices(const TestServices&) = delete;
	~TestServices();

	static Local::Options QuickOptions();

	LocalServices& Services() const { return *wire->services; }

	// Stops them, and starts new ones on the same folder.
	void RestartServices();

	// These move Clock::UtcNow(), which the services follow. No frame passes.
	static void SetTime(DateTime now) { Clock::SetUtcNow(now); }
	static void PassTime(TimeSpan time) { SetTime(Clock::UtcNow() + time); }

	// A new account of that display name with the address <name>@example.org, signed in; and another session of one.
	TestAccount SignUp(const std::string& name = "Tester");
	TestAccount SignInAgain(TestAccount account);

	// Go straight to the services, past the wire. Ask steps frames only for a request that is held open, and Get fails the test
	// on a refusal. An empty account sends no session.
	Task<ServiceReply> BeginAsking(
		TestAccount account, std::string path, Json body = Json::object(), CancellationToken callerGone = {});
	ServiceReply Ask(const TestAccount& account, const std::string& path, const Json& body = Json::object());
	Json Get(const TestAccount& account, const std::string& path, const Json& body = Json::object());
	WebResponse Download(const std::string& path);

	// The real client, over the wire, and signed in if the account has a session.
	static std::shared_ptr<Vessa::Api> MakeApi(const TestAccount& account = {});

	// Every row of every table, to show that a request changed nothing.
	std::string DumpDatabase() const;

	// How far the services' clock is ahead of the device's.
	TimeSpan servicesAhead = {};

	const TemporaryFolder servicesFolder;
	const std::shared_ptr<TestWire> wire = std::make_shared<TestWire>();
};

class LocalServicesTest : public testing::Test, public TestServices {
protected:
	using TestServices::TestServices;
};
