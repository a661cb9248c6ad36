/*
 * Answers the game's web requests inside its own process: those whose URL begins with an address
 * of the staging or production deployment go to the local services, the others to the network. The
 * constructor starts the services before it installs the transport that leads to them, and the
 * destructor goes the opposite way.
 */
#include "local_services/in_process.h"

#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "local_services/economy/content.h"
#include "vessa/chosen_server.h"
#include "vessa/deployment.h"

#include <clocale>

namespace {

bool IsOurs(const std::string& url)
{
	for (const Vessa::UrlsDefinition* urls : {&Vessa::Deployment::Current().staging, &Vessa::Deployment::Current().production}) {
		for (const std::string* address : {&urls->api, &urls->cdn, &urls->webview, &urls->priority, &urls->gameServices}) {
			if (url.starts_with(Vessa::WithPath(*address, "")))
				return true;
		}
	}
	return false;
}

class InProcessTransport final : public WebTransport {
public:
	explicit InProcessTransport(std::shared_ptr<LocalServices> services) : services(std::move(services)) {}

	Task<WebResponse> Send(WebRequest request, CancellationToken abandoned) override
	{
		if (IsOurs(request.url))
			return services->Handle(std::move(request), abandoned);
		return Web::NetworkTransport()->Send(std::move(request), abandoned);
	}

private:
	const std::shared_ptr<LocalServices> services;
};

} // namespace

InProcessServices::InProcessServices(Local::SlowWork slowWork)
	: services(LocalServices::Start({.folder = Files::Join(UserFolders::Persistent(), "services"),
		  .isPlayersOwn = true,
		  .mayStartAfresh = true,
		  .waitForAPerson = {},
		  .slowWork = slowWork}))
{
	Web::SetTransport(std::make_shared<InProcessTransport>(services));
	Vessa::SetPrivateServices(true);
}

InProcessServices::~InProcessServices()
{
	Vessa::SetPrivateServices(false);
	// Taken out before the services stop, since from then on they answer 503.
	Web::SetTransport(nullptr);
	services->Stop();
}

std::future<void> InProcessServices::ReadAhead()
{
	// The future of std::async waits in its destructor, so a caller who drops it at once gains
	// nothing from the other thread. The locale set here holds for this thread alone.
	return std::async(std::launch::async, [] {
		// A window takes up the user's locale for a moment, in which "1.5" may be no number.
		uselocale(newlocale(LC_ALL_MASK, "C", nullptr));
		Local::EconomyContent::Shipped();
	});
}
