#pragma once

// The content browser's block of a settings document. Whatever the document leaves out has a usable value after reading.

#include "orvel/content_browser/elastic_query.h"
#include "orvel/content_browser/player_content.h"

namespace Orvel {

// Whether one kind of content is open, and how many votes decide about a piece of it.
struct ContentTypeSettings {
	TimeSpan CreationTimeout = {};
	Vessa::MaybeText DefaultPage;
	bool IsEnabled = false;
	bool IsCurationEnabled = false;
	bool HasReplayValidation = false;
	int32_t RequiredValidationCount = 3;
	int32_t ValidationToRejectionRatio = 2;
	int32_t RequiredRejectionCount = 4;
	int32_t RequiredValidationsToIgnoreReports = 5;

	FIELDS(CreationTimeout, DefaultPage, IsEnabled, IsCurationEnabled, HasReplayValidation, RequiredValidationCount,
		ValidationToRejectionRatio, RequiredRejectionCount, RequiredValidationsToIgnoreReports)
};

struct TitleSettings {
	void AfterRead(JsonReader& reader);

	// One character each.
	Vessa::Texts AllowedSymbols = {"?", ",", ".", "!", "'", ";", "~", "%", "/", "<", ">", "#"};
	int32_t MaxLength = 40;

	FIELDS(AllowedSymbols, MaxLength)
};

struct ReportSettings {
	int32_t DaysThreshold = 5;
	int32_t CountThreshold = 3;
	int32_t HighCountThreshold = 10;

	FIELDS(DaysThreshold, CountThreshold, HighCountThreshold)
};

struct ContentCurationSettings {
	void WriteJson(Json& json, JsonWriter&) const { WriteWithEnumNumbers(Fields(), json); }

	bool RequireReplayValidation = false;
	bool RequireTextValidation = false;
	bool RequireImageValidation = false;
	ElasticSearch::SearchType SearchType = ElasticSearch::SearchType::dfs_query_then_fetch;
	TimeSpan CurationListCacheLife = 30s;
	Vessa::Texts ReportingStores = {"AppleArcade", "Apple", "Google", "Amazon", "Steam", "Netflix", "Epic", "Microsoft"};
	ReportSettings Reports;

	FIELDS(RequireReplayValidation, RequireTextValidation, RequireImageValidation, SearchType, CurationListCacheLife,
		ReportingStores, Reports)
};

// For the service that checks new content.
struct ContentAnalysisSettings {
	void Validate();
	void AfterRead(JsonReader&) { Validate(); }

	bool CanContinueOnFailedReplay = false;
	bool CanContinueOnFailedProfanity = false;
	TimeSpan DelayBetweenChecks = 1min;
	TimeSpan SkuRefreshInterval = 5min;
	TimeSpan MaxDownloadWaitTime = 20s;
	bool CanSkipManuallyCurated = true;
	int32_t MapImageHeight = 1000;
	int32_t EsUpdateAttempts = 15;

	// Stays empty only when the document has no analysis settings at all.
	std::optional<std::vector<TimeSpan>> EsUpdateFailureDelays;
	TimeSpan PythonScriptTimeout = 30min;
	float RequiredTextConfidence = 0.1f;
	float RequiredImageConfidence = 0.1f;
	bool IgnoreFailedReplays = false;
	bool IgnoreFailedProfanity = false;
	bool IgnoreFailedPatterns = false;
	bool UploadThumbnail = true;
	bool SkipPatterns = false;
	bool SkipProfanity = false;
	bool SkipReplay = false;

	FIELDS(CanContinueOnFailedReplay, CanContinueOnFailedProfanity, DelayBetweenChecks, SkuRefreshInterval, MaxDownloadWaitTime,
		CanSkipManuallyCurated, MapImageHeight, EsUpdateAttempts, EsUpdateFailureDelays, PythonScriptTimeout,
		RequiredTextConfidence, RequiredImageConfidence, IgnoreFailedReplays, IgnoreFailedProfanity, IgnoreFailedPatterns,
		UploadThumbnail, SkipPatterns, SkipProfanity, SkipReplay)
};

struct MapEditorSettings {
	int32_t MaxPlaceables = 800;
	float MinPathLength = 400;
	float MaxPathLength = 20000;
	int32_t MaxPathCount = 5;
	int32_t MaxPathNodes = 25;
	int32_t MaxStampLayers = 10;
	int32_t MaxAreaLayers = 10;
	int32_t MaxAreaNodes = 25;

	FIELDS(MaxPlaceables, MinPathLength, MaxPathLength, MaxPathCount, MaxPathNodes, MaxStampLayers, MaxAreaLayers, MaxAreaNodes)
};

struct ContentBrowserServerSettings {
	// Gives every kind of content that has no entry a closed one.
	void Validate();
	void AfterRead(JsonReader&) { Validate(); }

	// The kinds are keyed by name, whoever writes them.
	void WriteJson(Json& json, JsonWriter&) const { JsonWriter().WriteFields(Fields(), json); }

	OrderedMap<ContentType, Orvel::ContentTypeSettings> ContentTypeSettings;
	Orvel::TitleSettings TitleSettings;
	ContentCurationSettings CurationSettings;
	ContentAnalysisSettings AnalysisSettings;
	Orvel::MapEditorSettings MapEditorSettings;
	uint8_t MaxTopContributors = 5;

	FIELDS(ContentTypeSettings, TitleSettings, CurationSettings, AnalysisSettings, MapEditorSettings, MaxTopContributors)
};

// The base of a settings document that has the block.
struct IContentBrowserSettings {
	std::optional<ContentBrowserServerSettings> ContentBrowserServer;

	FIELDS(ContentBrowserServer)
};

} // namespace Orvel
