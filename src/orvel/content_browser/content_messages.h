/*
 * Declares the plain data that the content browser exchanges: what is asked, and what comes back.
 * Each struct names its members once more in its FIELDS line, and one that builds on another names
 * that base there too, so a new member belongs in both places. Numbers and flags start at zero or
 * false, and an optional member can also be absent, which is not the same as holding such a value.
 */
#pragma once

// The requests and replies of the content browser.

#include "common/basics/strings.h"
#include "orvel/content_browser/accolades.h"
#include "orvel/models/responses.h"

namespace Orvel {

struct ContentSubmissionRequest {
	// The type is written with its namespace because the member bears the same name and would hide
	// it inside the struct.
	Orvel::PlayerContentInfo PlayerContentInfo;
	std::string EncodedContentData;
	Orvel::ContentType ContentType = {};
	MaybeText ReplayId;

	FIELDS(PlayerContentInfo, EncodedContentData, ContentType, ReplayId)
};

struct ReportRequest {
	std::string ContentId;
	Orvel::ContentType ContentType = {};
	std::string ContentOwnerId;
	// Zero when no flag is set. Several reasons are joined by |, as in 1 | 4 = 5.
	RejectionReason ReportReason = {};

	FIELDS(ContentId, ContentType, ContentOwnerId, ReportReason)
};

struct CurationRequest {
	std::string ContentId;
	Orvel::ContentType ContentType = {};
	std::string ContentOwnerId;
	bool IsValidVote = false;
	Orvel::RejectionReason RejectionReason = {};
	// Absent, true and false are three different answers, so a vote can leave this open.
	std::optional<bool> IsCool;

	FIELDS(ContentId, ContentType, ContentOwnerId, IsValidVote, RejectionReason, IsCool)
};

struct ContentCurationListRequest {
	Orvel::ContentType ContentType = {};
	int32_t Limit = 0;
	int32_t Offset = 0;
	std::optional<Vessa::Texts> IgnorableIds;

	FIELDS(ContentType, Limit, Offset, IgnorableIds)
};

struct ContentCurationSearchRequest : ContentCurationListRequest {
	std::string SearchValue;

	FIELDS_WITH_BASE(ContentCurationListRequest, SearchValue)
};

struct AccoladeTransactionRequest {
	// The greatest id that the client already has.
	int64_t MinTransactionId = 0;

	FIELDS(MinTransactionId)
};

// Sent by the service that checks content, never by a client.
struct AnalysisCompletedRequest {
	uint64_t ContentCurationId = 0;
	Orvel::AvailabilityScore AvailabilityScore;
	MaybeText ServerId;

	FIELDS(ContentCurationId, AvailabilityScore, ServerId)
};

struct ContentSubmissionResponse : EndpointResponseBase {
	// Content that was given an id is stored, whatever the error says.
	bool Success() const { return ContentId && !Strings::IsBlank(*ContentId); }

	// Presence is not enough for Success: an id of nothing but blanks counts as none.
	MaybeText ContentId;

	FIELDS_WITH_BASE(EndpointResponseBase, ContentId)
};

struct ContentCurationListResponse : EndpointResponseBase {
	std::vector<Orvel::PlayerContentCurationInfo> PlayerContentCurationInfo;
	int32_t TotalResults = 0;

	FIELDS_WITH_BASE(EndpointResponseBase, PlayerContentCurationInfo, TotalResults)
};

struct CurationInfoResponse : EndpointResponseBase {
	bool IsCurator = false;
	bool IsAdmin = false;

	FIELDS_WITH_BASE(EndpointResponseBase, IsCurator, IsAdmin)
};

struct AccoladeTransactionRequestResponse : EndpointResponseBase {
	std::vector<AccoladeTransaction> AccoladeTransactions;

	FIELDS_WITH_BASE(EndpointResponseBase, AccoladeTransactions)
};

} // namespace Orvel
