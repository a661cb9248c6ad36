#pragma once

// For source files only: it brings in the JSON library.

#include "engine/core/json.h"
#include "engine/net/web.h"
#include "local_services/call.h"

#include <map>

namespace Local {

// Anything that can be a field, as a reply or a part of one.
template <class T>
Json JsonOf(const T& value)
{
	Json json;
	JsonWriter().Write(value, json);
	return json;
}

// Whose envelope the requests and replies of a path have.
enum class Service { Account, Game };

enum class Access { SignedIn, Anyone };

struct RouteOptions {
	Access access = Access::SignedIn;

	// In bytes, with the envelope.
	size_t largestBody = 8 * 1024;

	// The reply holds a secret that must not be stored. A request that arrives twice is then done twice.
	bool repliesWithSecret = false;
};

// Every path that is answered; all others are 404. Paths have no leading slash.
//
//     routes.Add(Service::Game, "pets/feed", [this](const Call& call) { return JsonOf(Feed(call.account, call.Text("PetId")));
//     });
class Routes {
public:
	// Runs inside one transaction, and refuses by throwing a Refusal.
	using Handler = std::function<Json(const Call&)>;

	// May wait, so it opens a Transaction of its own for what it writes. One that waits long must end when the call
	// IsAbandoned. The services and their modules stay in memory until it has ended.
	using WaitingHandler = std::function<Task<Json>(Call)>;

	// Answers GET and HEAD.
	using Document = std::function<WebResponse(DateTime now)>;

	struct Route {
		Service service;
		RouteOptions options;
		std::variant<Handler, WaitingHandler> handler;
	};

	// These throw std::logic_error for a path that is taken.
	void Add(Service service, const std::string& path, Handler handler, RouteOptions options = {});
	void AddWaiting(Service service, const std::string& path, WaitingHandler handler, RouteOptions options = {});
	void AddDocument(const std::string& path, Document document);

	// Null when there is none.
	const Route* Find(const std::string& path) const;
	const Document* FindDocument(const std::string& path) const;

	const std::map<std::string, Route>& All() const { return routes; }

private:
	std::map<std::string, Route> routes;
	std::map<std::string, Document> documents;
};

} // namespace Local
