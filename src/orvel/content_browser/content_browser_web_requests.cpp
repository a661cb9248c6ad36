/*
 * Sends the content browser's requests: a call checks its input, fills a request, turns it into
 * JSON and hands it to Post, verdicts by way of PostVerdict and lists by way of PostForList. Two
 * things are kept between calls, the curation info of one player and the latest accolade fetch of
 * each player. The fetch works together with AccoladeTransactionStorage, which holds the records
 * themselves. Other calls can change this shared state during a wait, so code must look at it
 * afresh afterwards or hold a copy.
 */
#include "orvel/content_browser/content_browser_web_requests.h"

#include "common/random/random.h"
#include "engine/core/global_state.h"
#include "orvel/content_browser/accolade_storage.h"
#include "orvel/endpoint_paths.h"
#include "orvel/guilds/guild_web_request.h"
#include "vessa/client/player.h"

#include <map>

namespace Orvel::ContentBrowserWebRequests {
namespace {

namespace Paths = EndpointPaths::Game::ContentBrowser;
namespace Storage = AccoladeTransactionStorage;

constexpr char kEmptyPayload[] = "{}";
constexpr TimeSpan kUsualCacheLife = 1min;

// An answer from the cache takes about as long as one from the server.
constexpr int32_t kShortestPauseMs = 100;
constexpr int32_t kLongestPauseMs = 299;

// Room for one player's answer. The id tells whose it is, so that another player does not get it.
struct CurationInfoCache {
	std::string playerId;
	CurationInfoResponse curationInfoResponse;
};

std::optional<CurationInfoCache> curationInfoCache;

// The latest fetch of each player.
std::map<std::string, Task<AccoladeTransactionRequestResponse>> receivedAccoladesTasks;

const GlobalState reset([] {
	curationInfoCache.reset();
	// Callers that are still waiting hold their own copy of the task.
	receivedAccoladesTasks.clear();
});

// Fails with TaskCancelled when it was cancelled.
template <class Response>
Task<Response> Post(std::string playerId, const char* path, std::string body, CancellationToken token = {})
{
	auto response = co_await WebRequests::SendWebRequest<Response>(path, body, playerId, WebRequests::AddSessionHeaders, token);
	if (!response)
		throw TaskCancelled();
	co_return std::move(*response);
}

void EnsureSubmission(const Player& player, bool isComplete)
{
	WebRequests::EnsureVessaAccount(player);
	if (!isComplete)
		throw std::invalid_argument("Invalid submission!");
}

template <class Request>
Task<EmptyResponse> PostVerdict(const Player& player, const char* path, const Request& request)
{
	// This function is no coroutine, so the checks throw straight to the caller. With a co_await
	// in here they would fail through the task instead.
	EnsureSubmission(player, !Strings::IsBlank(request.ContentId) && !Strings::IsBlank(request.ContentOwnerId));
	// The JSON is made before Post is entered, so the request may be a temporary of the caller.
	return Post<EmptyResponse>(player.ID(), path, ToRequestJson(request.Fields()));
}

ContentCurationListRequest PageOf(ContentType contentType, int32_t limit, int32_t offset, const IgnorableIds& ignorableIds)
{
	ContentCurationListRequest page = {.ContentType = contentType, .Limit = limit, .Offset = offset};
	// Without a set the field stays unset, which is not the same as an empty list.
	if (ignorableIds)
		page.IgnorableIds.emplace(ignorableIds->begin(), ignorableIds->end());
	return page;
}

template <class Request>
Task<ContentCurationListResponse> PostForList(std::string playerId, const char* path, Request request, CancellationToken token)
{
	auto response = co_await Post<ContentCurationListResponse>(playerId, path, ToRequestJson(request.Fields()), token);
	// The request is taken by value because it is still needed here, after the wait.
	for (PlayerContentCurationInfo& item : response.PlayerContentCurationInfo)
		item.contentType = request.ContentType;
	co_return response;
}

const CurationInfoResponse* CachedInfoOf(const std::string& playerId)
{
	// The pointer leads into the shared cache, so it must be used or copied before the next wait.
	return curationInfoCache && curationInfoCache->playerId == playerId ? &curationInfoCache->curationInfoResponse : nullptr;
}

Task<AccoladeTransactionRequestResponse> FetchReceivedAccolades(std::string playerId, TimeSpan cacheLife, CancellationToken token)
{
	// Read first: a file that has lost records is neither fresh nor a place to go on from.
	const Storage::Transactions cached = co_await Storage::GetCachedTransactions(playerId);
	// Until an Add has ended, the time is the year 1, so a first call goes on to the server.
	if (Clock::UtcNow() - Storage::LastCacheTime(playerId) < cacheLife) {
		co_await Delay(std::chrono::milliseconds(GlobalRandom().Next(kShortestPauseMs, kLongestPauseMs + 1)), token);
		co_return AccoladeTransactionRequestResponse{.AccoladeTransactions = cached};
	}

	// With nothing cached this is kNoTransaction, -1.
	const AccoladeTransactionRequest request = {.MinTransactionId = co_await Storage::GetLastAccoladeTransactionId(playerId)};
	auto response =
		co_await Post<AccoladeTransactionRequestResponse>(playerId, Paths::GetAccolades, ToRequestJson(request.Fields()), token);
	if (!response.Success()) {
		// The refusal stays in the response, and only its list is replaced. Without an Add the
		// cache time does not move, so a later call with the same cache life asks the server
		// again.
		response.AccoladeTransactions = cached;
		co_return response;
	}

	// The file may have lost records while the server was answering.
	response.AccoladeTransactions = Storage::Merge(cached, co_await Storage::Add(response.AccoladeTransactions, playerId));
	co_return response;
}

} // namespace

Task<ContentSubmissionResponse> CB_SubmitNewContent(const Player& player, ContentType contentType,
	const std::optional<PlayerContentInfo>& playerContentInfo, const MaybeText& encodedContentData, const MaybeText& replayId)
{
	// Must come before the request is built, which takes the values out of both optionals without
	// looking.
	EnsureSubmission(player, playerContentInfo && encodedContentData);
	const ContentSubmissionRequest request = {.PlayerContentInfo = *playerContentInfo,
		.EncodedContentData = *encodedContentData,
		.ContentType = contentType,
		.ReplayId = replayId};
	return Post<ContentSubmissionResponse>(player.ID(), Paths::Submit, ToRequestJson(request.Fields()));
}

Task<EmptyResponse> CB_ReportContent(const Player& player, ContentType contentType, const std::string& contentId,
	const std::string& contentOwnerId, RejectionReason reportReason)
{
	return PostVerdict(player, Paths::Report, ReportRequest{contentId, contentType, contentOwnerId, reportReason});
}

Task<EmptyResponse> CB_Update(const Player& player, ContentType contentType, const std::string& contentId,
	const std::string& contentOwnerId, bool isValidVote, RejectionReason rejectionReason, std::optional<bool> isCool)
{
	// Filled by position. Both ids are strings, so swapping them would still compile.
	const CurationRequest request = {contentId, contentType, contentOwnerId, isValidVote, rejectionReason, isCool};
	return PostVerdict(player, Paths::Curation::Update, request);
}

Task<EmptyResponse> CB_Validate(
	const Player& player, ContentType contentType, const std::string& contentId, const std::string& contentOwnerId, bool isCool)
{
	return CB_Update(player, contentType, contentId, contentOwnerId, true, {}, isCool);
}

Task<EmptyResponse> CB_Reject(const Player& player, ContentType contentType, const std::string& contentId,
	const std::string& contentOwnerId, RejectionReason rejectionReason)
{
	// A rejection says nothing about isCool, hence nullopt and not false.
	return CB_Update(player, contentType, contentId, contentOwnerId, false, rejectionReason, std::nullopt);
}

Task<ContentCurationListResponse> CB_GetCurationList(
	const Player& player, ContentType contentType, int32_t limit, int32_t offset, const IgnorableIds& ignorableIds)
{
	WebRequests::EnsureVessaAccount(player);
	co_return co_await PostForList(player.ID(), Paths::Curation::GetList, PageOf(contentType, limit, offset, ignorableIds), {});
}

Task<std::optional<ContentCurationListResponse>> CB_CurationSearch(const Player& player, ContentType contentType, int32_t limit,
	int32_t offset, const IgnorableIds& ignorableIds, std::string searchValue, CancellationToken cancellationToken)
{
	WebRequests::EnsureVessaAccount(player);
	// The text is trimmed before it is tested and sent, so " boss " is searched as "boss".
	const ContentCurationSearchRequest request = {
		PageOf(contentType, limit, offset, ignorableIds), std::string(Strings::Trim(searchValue))};
	if (request.SearchValue.empty())
		co_return ContentCurationListResponse();
	try {
		// The wait must be inside the try: a task handed back unfinished would fail beyond the
		// reach of the catch.
		co_return co_await PostForList(player.ID(), Paths::Curation::Search, request, cancellationToken);
	} catch (const TaskCancelled&) {
		// Post made an exception of the missing response, and here it becomes an empty result
		// again.
		co_return std::nullopt;
	}
}

Task<CurationInfoResponse> CB_GetInfo(const Player& player)
{
	WebRequests::EnsureVessaAccount(player);
	// Copied before the first wait, after which the reference to the player is not used any more.
	const std::string playerId = player.ID();
	if (const auto* cached = CachedInfoOf(playerId))
		co_return *cached;

	const auto response = co_await Post<CurationInfoResponse>(playerId, Paths::GetInfo, kEmptyPayload);
	// A refusal is not kept, so it does not stop a later call from asking again. A success takes
	// the place of what was there, even if that was another player's.
	if (response.Success())
		curationInfoCache = {playerId, response};

	// After a refusal, another call may have had better luck meanwhile.
	const auto* cached = CachedInfoOf(playerId);
	co_return cached ? *cached : response;
}

Task<AccoladeTransactionRequestResponse> CB_GetReceivedAccolades(
	const Player& player, std::optional<TimeSpan> cacheLife, CancellationToken cancellationToken)
{
	WebRequests::EnsureVessaAccount(player);
	// A player's first call puts a default task here, which has to count as done for the fetch
	// below to start.
	auto& latest = receivedAccoladesTasks[player.ID()];
	// While a fetch runs, no second one is started for the same player. This also keeps their
	// storage calls from overlapping, as the storage requires.
	if (latest.IsDone())
		latest = FetchReceivedAccolades(player.ID(), cacheLife.value_or(kUsualCacheLife), cancellationToken);

	// A copy, because the next fetch may take the place before this caller goes on.
	const auto fetch = latest;
	co_return co_await fetch;
}

} // namespace Orvel::ContentBrowserWebRequests
