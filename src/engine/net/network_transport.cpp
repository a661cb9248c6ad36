#include "engine/core/global_state.h"
#include "engine/net/first_attempt.h"
#include "engine/net/web.h"

#include <cstring>
#include <curl/curl.h>

namespace {

constexpr long kMaxRedirections = 8;

// A server that never stops sending must not fill the memory.
constexpr size_t kLargestBody = 64 << 20;

// In seconds. Servers soon close an idle connection, and a request that meets the close has lost its way there and back.
constexpr long kLongestIdle = 1;

// In seconds. From a server that answers with a file, nothing at all comes for so long only when it hangs.
constexpr long kLongestSilence = 20;

// Open connections, which later requests to the same host use again.
using Session = std::shared_ptr<CURLM>;

// One request on its way. Destroying it aborts it.
class Transfer {
public:
	Transfer(Session sharedSession, const WebRequest& request) : session(std::move(sharedSession))
	{
		if (!session || !handle)
			throw std::runtime_error("libcurl could not start a request");

		Set(CURLOPT_URL, request.url.c_str());
		Set(CURLOPT_PROTOCOLS_STR, "http,https");
		Set(CURLOPT_NOSIGNAL, 1L);

		// Otherwise giving a request up waits for a name server that says nothing.
		Set(CURLOPT_QUICK_EXIT, 1L);
		Set(CURLOPT_ACCEPT_ENCODING, "");
		Set(CURLOPT_PRIVATE, this);
		Set(CURLOPT_ERRORBUFFER, errorText);
		Set(CURLOPT_WRITEDATA, &body);
		Set(
			CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t count, void* text) {
				return static_cast<std::string*>(text)->append(data, count).size() <= kLargestBody ? count : 0;
			});
		if (const char* trusted = std::getenv("SSL_CERT_FILE"))
			Set(CURLOPT_CAINFO, trusted);
		SetMethod(request);
		SetHeaders(request.headers);
		curl_multi_add_handle(session.get(), handle);
	}

	Transfer(const Transfer&) = delete;

	~Transfer()
	{
		curl_multi_remove_handle(session.get(), handle);
		curl_easy_cleanup(handle);
		curl_slist_free_all(headerLines);
	}

	// Moves every transfer of the session on, and says whether this one has ended.
	bool Poll()
	{
		int count = 0;
		if (curl_multi_perform(session.get(), &count) != CURLM_OK)
			throw std::runtime_error("libcurl could not go on with its requests");
		while (const CURLMsg* message = curl_multi_info_read(session.get(), &count)) {
			void* ended = nullptr;
			curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
			static_cast<Transfer*>(ended)->outcome = message->data.result;
		}
		return outcome.has_value();
	}

	WebResponse TakeResponse()
	{
		if (outcome != CURLE_OK)
			return WebResponse::NoReply(errorText[0] ? errorText : curl_easy_strerror(*outcome));

		long status = 0;
		curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
		WebResponse response = {.status = static_cast<int>(status), .body = std::move(body)};
		for (curl_header* line = nullptr; (line = curl_easy_nextheader(handle, CURLH_HEADER, -1, line));) {
			// In some versions an empty value keeps the end of its line.
			const std::string value(line->value, std::strcspn(line->value, "\r\n"));
			const auto earlier = response.headers.Get(line->name);
			response.headers.Set(line->name, earlier ? *earlier + ", " + value : value);
		}
		return response;
	}

private:
	void Set(CURLoption option, auto value) { curl_easy_setopt(handle, option, value); }

	void SetMethod(const WebRequest& request)
	{
		if (request.method == "GET") {
			Set(CURLOPT_CONNECTTIMEOUT, kLongestSilence);
			Set(CURLOPT_LOW_SPEED_TIME, kLongestSilence);
			Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
			Set(CURLOPT_FOLLOWLOCATION, 1L);
			Set(CURLOPT_MAXREDIRS, kMaxRedirections);
			if (request.url.starts_with("https:"))
				Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
		} else if (request.method == "HEAD") {
			Set(CURLOPT_NOBODY, 1L);
		} else {
			ChooseConnection(request.mayRepeat);
			Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
			Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
			Set(CURLOPT_COPYPOSTFIELDS, request.body.data());
		}
	}

	// When a connection that was kept open ends without a reply, libcurl sends the request again on a new one. The server may
	// have acted on the first by then, so what must not be repeated goes over a new one from the start.
	void ChooseConnection(bool mayRepeat)
	{
		Set(CURLOPT_MAXAGE_CONN, kLongestIdle);
		Set(CURLOPT_FRESH_CONNECT, mayRepeat ? 0L : 1L);
	}

	// To libcurl "name:" removes a header of its own, and "name;" sends an empty one.
	void SetHeaders(const HttpHeaders& headers)
	{
		for (const auto& [name, value] : headers)
			headerLines = curl_slist_append(headerLines, (value.empty() ? name + ";" : name + ": " + value).c_str());
		headerLines = curl_slist_append(headerLines, "Expect:");
		Set(CURLOPT_HTTPHEADER, headerLines);
	}

	const Session session;
	CURL* const handle = curl_easy_init();
	curl_slist* headerLines = nullptr;
	char errorText[CURL_ERROR_SIZE] = {};
	std::string body;
	std::optional<CURLcode> outcome;
};

class CurlTransport : public WebTransport {
public:
	Task<WebResponse> Send(WebRequest request, CancellationToken abandoned) override
	{
		const FirstAttempt first;
		Transfer transfer(session, request);
		while (!transfer.Poll()) {
			co_await NextFrame();
			abandoned.ThrowIfCancellationRequested();

			// The device has slept, and libcurl might send it again now. What may take so long is only still on its way.
			if (request.mayRepeat && !first.IsStillKnown() && first.Age() > request.timeout)
				co_return WebResponse::NoReply("It is too late for a reply");
		}
		co_return transfer.TakeResponse();
	}

private:
	const Session session{curl_multi_init(), curl_multi_cleanup};
};

std::shared_ptr<WebTransport> network;
const GlobalState reset([] { network = nullptr; });

} // namespace

std::shared_ptr<WebTransport> Web::NetworkTransport()
{
	[[maybe_unused]] static const CURLcode initialised = curl_global_init(CURL_GLOBAL_DEFAULT);
	if (!network)
		network = std::make_shared<CurlTransport>();
	return network;
}
