#include "engine/system/byte_text.h"
#include "support/self_signed.h"
#include "support/services/fake_services.h"
#include "vessa/api.h"

#include <httplib.h>
#include <openssl/pem.h>

namespace {

// A real server on the loopback address, whose certificate is trusted for as long as it runs.
class OverHttps : public testing::Test {
protected:
	void SetUp() override
	{
		const auto [key, certificate] = SelfSigned();

		const std::string trusted = folder.path + "/trusted.pem";
		const std::unique_ptr<BIO, int (*)(BIO*)> file(BIO_new_file(trusted.c_str(), "w"), BIO_free);
		PEM_write_bio_X509(file.get(), certificate.get());
		setenv("SSL_CERT_FILE", trusted.c_str(), 1);
		setenv("no_proxy", "127.0.0.1", 1);

		server.emplace(certificate.get(), key.get());
		server->set_keep_alive_max_count(1);
		server->Post("/utility/time", [](auto&, httplib::Response& response) {
			response.set_content(FakeServices::Signed(R"({"date":{"time":1500}})").body, "application/json");
		});
		server->Post("/endless", [](auto&, httplib::Response& response) {
			response.set_chunked_content_provider("application/octet-stream", [](size_t, httplib::DataSink& sink) {
				static const std::string blanks(1 << 20, ' ');
				return sink.write(blanks.data(), blanks.size());
			});
		});
		Vessa::Deployment::Current().staging.api = "https://127.0.0.1:" + std::to_string(server->bind_to_any_port("127.0.0.1"));
		serving = std::jthread([this] { server->listen_after_bind(); });
		PollUntil([&] { return server->is_running(); });
	}

	void TearDown() override
	{
		server->stop();
		unsetenv("SSL_CERT_FILE");
	}

	const TemporaryFolder folder;
	std::optional<httplib::SSLServer> server;
	std::jthread serving;
};

TEST_F(OverHttps, ASignedExchangeSucceeds)
{
	EXPECT_EQ(Finish(FakeServices::MakeApi()->RefreshServerTime()), DateTime::FromUnixTime(1500ms));
}

TEST_F(OverHttps, AReplyWithoutEndIsCutOff)
{
	EXPECT_THROW(Finish(FakeServices::MakeApi()->genericEndpoint.Call("/endless")), Vessa::NetworkException);
}

} // namespace
