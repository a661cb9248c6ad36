#pragma once

#include "common/records/asset_references.h"
#include "common/records/audio_data.h"

struct CurrencyObject;

namespace User {
class RewardGroup;
}

// One reward as an icon shows it.
struct RewardEntry {
	// In the language that is active when they are asked for.
	std::string Title() const;
	std::string Description() const;

	// 0 shows no number.
	int32_t amount = 0;
	SpriteReference picture;
	std::string titleKey;
	std::string descriptionKey;

	// Stands in place of the description's key.
	std::optional<std::string> composedDescription;

	// For a currency only.
	const CurrencyObject* currency = nullptr;

	// The key of a text that says what the title names, with a place for it. Empty where the title says so itself.
	std::string kindKey;

	// What a voice pack lets be heard of itself.
	VoiceLines voiceLines;
};

// Both need a group that is parsed, and pass over an id without a record.

// What is promised, as in a calendar or on a track: with the random rewards, and without the lesser cosmetics.
std::vector<RewardEntry> PreviewOf(const User::RewardGroup& group);

// All that was received.
std::vector<RewardEntry> SummaryOf(const User::RewardGroup& group);

// The voice packs alone, for where a preview has to name them too.
std::vector<RewardEntry> VoicePacksOf(const User::RewardGroup& group);
