// Events about the installation, its sessions and its saves.

#include "analytics/analytics.h"
#include "analytics/attribution/identifiers.h"
#include "analytics/events/report.h"
#include "common/basics/strings.h"
#include "common/collections/list_extensions.h"
#include "common/runtime/error_handler.h"
#include "common/text/format.h"
#include "common/text/unicode.h"
#include "engine/system/device.h"
#include "engine/system/preferences.h"

#include <ctime>
#include <fmt/core.h>

namespace AnalyticsManager {
namespace {

// Preferences that hold local days since 1970, the first of them as text.
constexpr const char* kFirstDayPlayed = "retfdp";
constexpr const char* kLastDayPlayed = "retldp";
// Stored in place of a day, this says that retention is no longer reported. It cannot be mistaken
// for a real day, since those are only in the tens of thousands.
constexpr int kRetentionOff = std::numeric_limits<int32_t>::max();

// Shifts the UTC seconds by the local offset and rounds down to whole days. At 23:00 UTC on day
// 100 with an offset of two hours, this gives 101.
int LocalDayNumber()
{
	const std::time_t now = Clock::UtcNow().UnixTime() / 1s;
	std::tm local = {};
	// Needed for tm_gmtoff alone, the offset that holds at this very moment, daylight saving
	// included.
	localtime_r(&now, &local);
	return std::chrono::floor<std::chrono::days>(std::chrono::seconds(now + local.tm_gmtoff)).count();
}

int FirstDayPlayed(int today)
{
	// A text that is no number counts as missing and is replaced by today, which makes this day 0.
	if (const auto stored = Strings::Parse<int>(Preferences::GetString(kFirstDayPlayed)))
		return *stored;
	Preferences::SetString(kFirstDayPlayed, std::to_string(today));
	return today;
}

void StoreLastDayPlayed(int day)
{
	// Saved here and not in FirstDayPlayed, whose new value is set earlier in the same check.
	Preferences::SetInt(kLastDayPlayed, day);
	Preferences::Save();
}

// Unlike other dates, these reach the collector in their plain form.
std::string TimeText(const SaveStamp& save)
{
	return save.timeStamp ? FormatValue(*save.timeStamp) : "";
}

} // namespace

void StartSession()
{
	Report("StartSession",
		{{"game_version", AppFacts::kBuildNumber}, {"platform", AppFacts::kPlatform},
			{"client_version", fmt::format("{}.{}", AppFacts::VersionText(), AppFacts::kBuildNumber)},
			{"is_staging", Host().isStaging}, {"sku_id", kSkuId}, {"country", Host().LanguageTag()}, {"store", Host().store},
			{"novessaid", Host().NoVessaId()}});
	// The attribution service has its own name for "login", while the social one has none and
	// sends it as it is.
	ReportToMarketing("login");
}

void DeviceModel()
{
	// The renderer tells neither of these.
	constexpr int kGraphicsMemory = 0;
	constexpr int kShaderLevel = 0;

	const std::string deviceId = Device::UniqueId();
	const std::string newDeviceId = ApplicationUtilities::UniqueDeviceId();
	// The second id is left empty when it equals the first, so a value in that column means that
	// the two differ.
	Report("DeviceModel",
		{{"device_id", deviceId}, {"new_device_id", newDeviceId == deviceId ? "" : newDeviceId},
			{"model_name", Unicode::ToLower(Device::Model())}, {"system_memory_size", Device::MemoryMegabytes()},
			{"processor_count", Device::ProcessorCount()}, {"processor_frequency", Device::ProcessorMegahertz()},
			{"graohics_device_name", Device::Graphics().name}, {"graphics_memory_size", kGraphicsMemory},
			{"graphics_shader_level", kShaderLevel}});
}

void SendVessaAttributionEvent()
{
	QMAnalytics::SendAttributionEvent(AnalyticsData("attribution",
		{{"provider_id", Host().NoVessaId()}, {"ad_id", QMAttribution::AdId(kAppId)},
			{"attribution_id", QMAttribution::AttributionId()}, {"appid", kAppId}, {"skuid", kSkuId}}));
}

// Reports how many local days after the first one the game is played, at most once a day. It
// relies on both stored days and ends by storing today as the last.
void CheckAndSendRetentionEvents()
{
	const int today = LocalDayNumber();
	const int lastDay = Preferences::GetInt(kLastDayPlayed);
	// A later start on the same day stops here, as does an installation whose retention was turned
	// off.
	if (lastDay == today || lastDay == kRetentionOff)
		return;
	const int firstDay = FirstDayPlayed(today);
	if (firstDay == kRetentionOff)
		return;

	// The first day is day 0. With a first day of 20000 and today 20007 this is 7. The subtraction
	// is done in 64 bits because the stored day can be any int.
	const int64_t day = int64_t{today} - firstDay;
	// Today lies before the first day, as after the device's date was set back, so the count means
	// nothing. Both preferences get the mark, and later checks stop early.
	if (day < 0) {
		Preferences::SetString(kFirstDayPlayed, std::to_string(kRetentionOff));
		return StoreLastDayPlayed(kRetentionOff);
	}

	// A missing limit means no last day, and a missing list means that all days are reported. A
	// list that is there but empty reports none.
	const auto [maxDay, reportDays] = Host().Settings().retention;
	if (maxDay && day > *maxDay)
		return;
	if (!reportDays || Contains(*reportDays, day)) {
		// Padded to three digits: day 7 becomes "retention_007".
		ReportToMarketing(fmt::format("retention_{:03}", day));
		Report("retention", {{"day", day}, {"novessaid", Host().NoVessaId()}});
	}
	// Also done on a day that is not in the list, so that further starts today end at the first
	// test.
	StoreLastDayPlayed(today);
}

// Sends the event twice: to marketing with its parameters as separate columns, and as a
// "marketingEvents" row that folds them into one text.
void FirstTimeUserExperience(const std::string& eventName, const AnalyticsPairs& eventParameters)
{
	ReportToMarketing("ftue_" + eventName, eventParameters);

	std::vector<std::string> values;
	std::string userId;
	for (const auto& [name, value] : eventParameters) {
		// The user id is kept out of the joined text and held apart for the summary.
		if (name == kUserId)
			userId = value;
		else
			values.push_back(name + ":" + value);
	}

	// Parameters a = 1 and b = 2 become "a:1#b:2".
	AnalyticsPairs summary = {{"event_name", eventName}, {"event_values", Strings::Join(values, "#")}};
	// The summary names the user for "signed_in" alone. For other events the id reaches marketing
	// but not this row.
	if (eventName == "signed_in" && !userId.empty())
		summary.emplace_back(kUserId, userId);
	Report("marketingEvents", summary);
}

void ChoseSaveFromConflict(const SaveStamp& localData, const SaveStamp& remoteData, bool usedLocal, bool wasAutoSelected)
{
	Report("saveConflict",
		{{"local_data_id", localData.miscId}, {"remote_data_id", remoteData.miscId}, {"remote_Data_time", TimeText(remoteData)},
			{"local_data_time", TimeText(localData)}, {"savechosen", usedLocal ? "local" : "cloud"},
			{"auto_selected", wasAutoSelected}});
}

void ChoseLocalSave(const SaveStamp& local, const SaveStamp& remote)
{
	// There is no parameter for an automatic choice here; a local save is reported as chosen by
	// hand.
	ChoseSaveFromConflict(local, remote, /*usedLocal=*/true, /*wasAutoSelected=*/false);
}

void ChoseCloudSave(const SaveStamp& local, const SaveStamp& remote, bool wasAutoSelected)
{
	ChoseSaveFromConflict(local, remote, /*usedLocal=*/false, wasAutoSelected);
}

void ReportIncompatibleDataVersion(std::string_view dataVersion, std::string_view clientVersion, std::string_view playOrConflict)
{
	Report("dataversionmissm", {{"dataversion", dataVersion}, {"clientversion", clientVersion}, {"source", playOrConflict}});
}

void NetworkException(std::string_view exception)
{
	Report("NetworkException", {{"exception", exception}});
}

} // namespace AnalyticsManager
