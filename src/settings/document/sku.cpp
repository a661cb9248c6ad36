#include "settings/document/sku.h"

#include "common/basics/debug.h"
#include "common/text/unicode.h"
#include "settings/json_nulls.h"

namespace {

// Elsewhere a null may mean something, such as no last day for reports.
void DropNullsOfEventTables(Json& document)
{
	for (const auto& [name, section] : document.items()) {
		if (Unicode::EqualsIgnoreCase(name, "GameEvents") || Unicode::EqualsIgnoreCase(name, "RankedSeason"))
			DropNulls(section);
	}
}

template <class T>
Json ToJson(const T& value)
{
	Json json;
	JsonWriter().Write(value, json);
	return json;
}

} // namespace

Sku::Sku()
{
	QuestSettings.emplace();
	AchievementsSettings.emplace();
}

std::optional<Sku> Sku::Parse(std::string_view json)
try {
	Json document = ToJson(Vessa::JsonValue::Parse(json));
	DropNullsOfEventTables(document);

	std::optional<Sku> sku;
	JsonReader reader({}, JsonReader::Mode::Lenient);
	reader.Read(document, sku);
	reader.ThrowIfFailed();
	return sku;
} catch (const JsonError& error) {
	throw SkuDeserialisationError(std::string("SKU Deserialisation failed\n") + error.what());
}

void Sku::AfterRead(JsonReader& reader)
{
	if (!QuestSettings)
		QuestSettings.emplace();
	if (!AchievementsSettings)
		AchievementsSettings.emplace();

	// No screen may promise or count what is switched off.
	if (!AchievementsSettings->IsEnabled)
		AchievementsSettings->Achievements.clear();

	// In a document that was only half read, sound events would be blamed too.
	if (reader.errors.empty())
		std::erase_if(events, [this](const auto& event) { return !event->IsValid(*this); });
}

Orvel::RewardTable SkuExtensions::ParseRewards(const Orvel::RewardLines& rewards)
{
	for (const Orvel::WalletRewardGroup& line : rewards) {
		if (line.RandomRewardKey.empty() && (line.WalletId.empty() || line.ItemId.empty()))
			QMDebug::LogError("Found broken ranked season reward on SKU settings: " + ToJson(line).dump(2));
	}
	return Orvel::BossRewards::ParseBossRewards(rewards);
}
