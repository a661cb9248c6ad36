#pragma once

#include "orvel/content_browser/content_messages.h"
#include "orvel/web_requests.h"

#include <set>

// Publishing, reporting and curating what players have made. All of it needs an account: InvalidOperationException otherwise.
namespace Orvel::ContentBrowserWebRequests {

using WebRequests::Player;
using IgnorableIds = std::optional<std::set<std::string>>;

// These five throw at once, also a std::invalid_argument for missing content or a blank id.
Task<ContentSubmissionResponse> CB_SubmitNewContent(const Player& player, ContentType contentType,
	const std::optional<PlayerContentInfo>& playerContentInfo, const MaybeText& encodedContentData, const MaybeText& replayId);
Task<EmptyResponse> CB_ReportContent(const Player& player, ContentType contentType, const std::string& contentId,
	const std::string& contentOwnerId, RejectionReason reportReason);
Task<EmptyResponse> CB_Update(const Player& player, ContentType contentType, const std::string& contentId,
	const std::string& contentOwnerId, bool isValidVote, RejectionReason rejectionReason, std::optional<bool> isCool);
Task<EmptyResponse> CB_Validate(
	const Player& player, ContentType contentType, const std::string& contentId, const std::string& contentOwnerId, bool isCool);
Task<EmptyResponse> CB_Reject(const Player& player, ContentType contentType, const std::string& contentId,
	const std::string& contentOwnerId, RejectionReason rejectionReason);

// The others fail through their tasks.
Task<ContentCurationListResponse> CB_GetCurationList(
	const Player& player, ContentType contentType, int32_t limit, int32_t offset, const IgnorableIds& ignorableIds);

// A blank text finds nothing, without a request. A cancelled search has no reply.
Task<std::optional<ContentCurationListResponse>> CB_CurationSearch(const Player& player, ContentType contentType, int32_t limit,
	int32_t offset, const IgnorableIds& ignorableIds, std::string searchValue, CancellationToken cancellationToken = {});

// The player's rights, which are kept once the server has told them.
Task<CurationInfoResponse> CB_GetInfo(const Player& player);

// All that the player has received, the newest first; with a refusal, those that are cached. The server is asked once in a cache
// life, a minute unless given. A caller who comes while this player's fetch runs shares it, with its cache life and its token.
Task<AccoladeTransactionRequestResponse> CB_GetReceivedAccolades(
	const Player& player, std::optional<TimeSpan> cacheLife = {}, CancellationToken cancellationToken = {});

} // namespace Orvel::ContentBrowserWebRequests
