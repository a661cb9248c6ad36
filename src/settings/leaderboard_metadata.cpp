/*
 * Turns the text of a leaderboard entry into typed fields and back. Reading runs through
 * ParseOrEmpty into a MetadataBuilder, whose getters hand over a value or nothing, so a bad field
 * costs only itself, while a repeated key costs the whole entry. Writing fills a new builder and
 * joins what it holds. Zeros and empty texts are left out there, which is why a reader must supply
 * the defaults again.
 */
#include "settings/leaderboard_metadata.h"

#include "common/text/string_extensions.h"
#include "vessa/utils/values.h"

#include <fmt/core.h>

namespace {

using BossMetadata = BossBattleLeaderboardMetadata;

// One stranger's entry with a repeated key must not spoil the whole board.
MetadataBuilder ParseOrEmpty(std::string_view text)
{
	try {
		return MetadataBuilder(text);
	} catch (const std::invalid_argument&) {
		// The other entries are lost as well: "ts,250;av,1;av,2" gives no time stamp either.
		return MetadataBuilder();
	}
}

std::optional<int64_t> JsonTimeStamp(std::string_view text)
{
	try {
		const auto timeStamp = Vessa::JsonValue::Parse(text)["timeStamp"].As<int64_t>();
		// Zero and negative numbers count as absent, so GetTimeStamp answers kNoTimeStamp for
		// them.
		return timeStamp > 0 ? std::optional(timeStamp) : std::nullopt;
	} catch (const JsonError&) {
		return std::nullopt;
	}
}

bool IsAvatar(int32_t number)
{
	// Keeps Read from casting a number that belongs to some other kind of cosmetic.
	return EnumTableOf(CosmeticId{}).NameOf(number).starts_with("Avatar");
}

// A piece that cannot be read still uses up its place.
std::vector<MedalCountData> ReadMedals(std::string_view text)
{
	std::vector<std::string> pieces = Strings::Split(text, BossMetadata::kMetadataMedalsSeparator);
	// Cuts the surplus and pads a short list with blanks, which the loop skips. "5:2#x#7:1#9:4"
	// gives medals 5 and 7: "x" used up the second place, and "9:4" is cut.
	pieces.resize(BossMetadata::kMedalDisplayCount);

	std::vector<MedalCountData> medals;
	for (const std::string& piece : pieces) {
		const std::vector<std::string> parts = Strings::Split(piece, BossMetadata::kMetadataMedalsCountSeparator);
		if (parts.size() != 2)
			continue;
		const auto id = Strings::Parse<int32_t>(parts[0]);
		const auto count = Strings::Parse<int32_t>(parts[1]);
		// Tests whether both were read, not their values: "5:0" is kept as a count of 0.
		if (id && count)
			medals.push_back({.medalId = *id, .medalCount = *count});
	}
	return medals;
}

std::string WriteMedals(const std::vector<MedalCountData>& medals)
{
	std::string text;
	for (const MedalCountData& medal : medals) {
		if (!text.empty())
			text += BossMetadata::kMetadataMedalsSeparator;
		text += fmt::format("{}{}{}", medal.medalId, BossMetadata::kMetadataMedalsCountSeparator, medal.medalCount);
	}
	return text;
}

} // namespace

MetadataBuilder::MetadataBuilder(std::string_view source)
	: metadatas(StringExtensions::ToDictionary(source, kMetadataSeparator, kKvpSeparator))
{}

void MetadataBuilder::Set(const std::string& key, const std::string& value)
{
	if (key.empty())
		throw std::invalid_argument("key cannot be null or empty");
	if (value.empty())
		metadatas.erase(key);
	else
		metadatas[key] = value;
}

void MetadataBuilder::Set(const std::string& key, int64_t value)
{
	// The text overload does the removing. An unset time stamp is therefore absent from the text,
	// and GetTimeStamp later reads that as kNoTimeStamp, not as 0.
	Set(key, value == 0 ? "" : std::to_string(value));
}

std::optional<std::string> MetadataBuilder::Get(std::string_view key) const
{
	const std::string* value = metadatas.Find(key);
	return value ? std::optional(*value) : std::nullopt;
}

std::optional<int32_t> MetadataBuilder::TryGetInt(std::string_view key) const
{
	return Strings::Parse<int32_t>(Get(key).value_or(""));
}

std::optional<int64_t> MetadataBuilder::TryGetLong(std::string_view key) const
{
	return Strings::Parse<int64_t>(Get(key).value_or(""));
}

std::optional<std::string> MetadataBuilder::ToString() const
{
	if (metadatas.empty())
		return std::nullopt;
	return StringExtensions::FromDictionary(metadatas, kMetadataSeparator, kKvpSeparator);
}

int64_t BaseLeaderboardMetadata::GetTimeStamp(std::string_view metadataString)
{
	// The first character after the blanks picks the form, and there is no second try: broken JSON
	// is not searched for a "ts" key.
	if (Strings::Trim(metadataString).starts_with('{'))
		return JsonTimeStamp(metadataString).value_or(kNoTimeStamp);
	return ParseOrEmpty(metadataString).TryGetLong(kTimeStampKey).value_or(kNoTimeStamp);
}

std::string BaseLeaderboardMetadata::Write() const
{
	MetadataBuilder builder;
	builder.Set(kTimeStampKey, timeStamp);
	return builder.ToString().value_or("");
}

void BaseLeaderboardMetadata::SetDate(DateTime dateTime)
{
	timeStamp = Vessa::ToMilliseconds(dateTime.UnixTime());
}

BossBattleLeaderboardMetadata BossBattleLeaderboardMetadata::Read(std::string_view rawMetadata)
{
	const MetadataBuilder builder = ParseOrEmpty(rawMetadata);
	BossBattleLeaderboardMetadata metadata;
	if (const auto avatar = builder.TryGetInt(kMetadataAvatarKey); avatar && IsAvatar(*avatar))
		metadata.avatarId = static_cast<CosmeticId>(*avatar);
	// Here the default is 0, the field's own unset value, so writing the result again leaves the
	// key out.
	metadata.timeStamp = builder.TryGetLong(kTimeStampKey).value_or(0);
	metadata.medals = ReadMedals(builder.Get(kMetadataMedalsKey).value_or(""));
	return metadata;
}

// Hides the base's Write without overriding it: called through a BaseLeaderboardMetadata, only the
// time stamp is written.
std::string BossBattleLeaderboardMetadata::Write() const
{
	MetadataBuilder builder;
	builder.Set(kMetadataAvatarKey, static_cast<int64_t>(avatarId));
	builder.Set(kTimeStampKey, timeStamp);
	// The medals need separators of their own, since ';' or ',' inside the value would split the
	// entry in the wrong place.
	builder.Set(kMetadataMedalsKey, WriteMedals(medals));
	return builder.ToString().value_or("");
}
