#pragma once

#include "orvel/content_browser/elastic_query.h"
#include "orvel/content_browser/player_content.h"

namespace Orvel::ElasticSearch {

NAMED_ENUM(AdvSearchTimeSpan, int32_t, last24Hours, lastWeek, lastMonth, allTime);

// Content that cannot be lost, cannot be won, or is a page file.
enum class SillyChallenges { Excluded, Included };

// The search form as the player has filled it in.
struct AdvancedSearchValues {
	static const AdvancedSearchValues Default;

	// The shortest that is ticked.
	AdvSearchTimeSpan GetTimeSpan() const;

	bool last24Hours = false;
	bool lastWeek = false;
	bool lastMonth = false;
	bool allTime = false;
	bool includeOldVersions = false;
	bool hideCompleted = false;
	float minRoundsSlider = 0;
	float maxRoundsSlider = 0;

	// How many of the completed ids are hidden, counted from the end.
	int32_t maxIdFilterCount = 0;
	Vessa::Texts completedIds;

	int32_t highestCompatibleVersion = 0;
	int32_t lowestCompatibleVersion = 0;

	// A slider above the first, or not above the second, sets no bound.
	int32_t maxRoundsMaxValue = 0;
	int32_t minRoundsMinValue = 0;

	// Without it, the device's time counts.
	std::function<DateTime()> GetServerTime;
};

// A search among published content of one kind. The kind chooses the index and is not in the body.
class ContentBrowserQuery : public ElasticQuery {
public:
	explicit ContentBrowserQuery(Orvel::ContentType contentType) : ContentType(contentType) {}

	// A search for a list of ids hides no completed content.
	ContentBrowserQuery(const AdvancedSearchValues& values, Orvel::ContentType contentType, SillyChallenges sillyChallenges,
		bool isIdListQuery = false);

	Orvel::ContentType ContentType;

private:
	void FilterByVersion(const AdvancedSearchValues& values);
	void HideCompleted(const AdvancedSearchValues& values);
	void FilterByAge(const AdvancedSearchValues& values);
	void FilterByRounds(const AdvancedSearchValues& values);
	void BoundRoundCount(std::string_view comparison, int32_t count);
};

struct Trending {
	std::vector<int32_t> dayWeights;
};

class ContentBrowserTrendingQuery : public ContentBrowserQuery {
public:
	ContentBrowserTrendingQuery(std::vector<int32_t> dayWeights, const AdvancedSearchValues& values,
		Orvel::ContentType contentType, SillyChallenges sillyChallenges);

	Json ToJson() const override;

	Trending trending;
};

class CurationBrowserQuery : public ContentBrowserQuery {
public:
	explicit CurationBrowserQuery(Orvel::ContentType contentType) : ContentBrowserQuery(contentType) {}
};

} // namespace Orvel::ElasticSearch
