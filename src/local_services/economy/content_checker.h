#pragma once

#include "common/records/text_source.h"
#include "data/game_data.h"
#include "local_services/economy/content.h"
#include "user/stats/stat_wrapper.h"

#include <fmt/core.h>

namespace Local {

// Collects the mistakes in the economy's content. A place is the way to a field, and begins with its section.
class ContentChecker {
protected:
	explicit ContentChecker(const EconomyContent& content) : content(content) {}

	bool Expect(bool holds, std::string_view place, std::string_view message)
	{
		if (holds)
			return true;
		const std::string* file = content.fileOfSection.Find(place.substr(0, place.find_first_of(".[")));
		mistakes.source = file ? *file : "services/economy";
		mistakes.Fail(fmt::format("{}: {}", place, message));
		return false;
	}

	bool ExpectKnown(bool isKnown, std::string_view place, std::string_view what, std::string_view name)
	{
		return isKnown || Expect(false, place, fmt::format("there is no {} \"{}\"", what, name));
	}

	// The game would show a key without a text as it stands.
	void ExpectTexts(std::string_view place, const Texts& keys)
	{
		for (const std::string& key : keys)
			ExpectKnown(TableTextSource::English().ContainsKey(key), place, "text", key);
	}

	// Nothing unless the key is spelt as a match writes it.
	static std::optional<IStatWrapper> StatOf(std::string_view key)
	{
		if (ParseEnum<StatType>(key.substr(0, key.find(IStatWrapper::kStatSeparator))).value_or(StatType::Unkown) ==
			StatType::Unkown)
			return std::nullopt;
		const auto stat = IStatWrapper::Deserialize(key, 0);
		return stat && stat->StatKey() == key ? stat : std::nullopt;
	}

	const EconomyContent& content;
	const Sku& settings = content.settings;
	const AllData& records = content.data.All();
	JsonReader mistakes;
};

} // namespace Local
