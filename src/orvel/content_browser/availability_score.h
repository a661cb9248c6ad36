#pragma once

#include "engine/core/fields.h"

#include <compare>

namespace Orvel {

NAMED_ENUM(AvailabilityScoreComponent, uint8_t, ReplayValidationStatus = 1, TextValidationStatus = 2, ImageValidationStatus = 4,
	AdminPassed = 8);
NAMED_ENUM(ValidationStatus, uint8_t, Pending, Failed, Passed);
NAMED_ENUM(AdminPassStatus, uint8_t, Pending, Passed);

// The layout of a score. These take a single component, and throw for a combination.
int32_t GetBitAllowance(AvailabilityScoreComponent component);
int32_t GetComponentBitShift(AvailabilityScoreComponent component);
int32_t GetMaxValue(AvailabilityScoreComponent component);

bool ContainsFlag(AvailabilityScoreComponent test, AvailabilityScoreComponent flag);

// How far a piece of content has come through its four checks, packed into one number that is never negative.
class AvailabilityScore {
public:
	using Component = AvailabilityScoreComponent;

	static constexpr int32_t kMaxBitOffset = 31;
	static constexpr Component kComponentMask = Component{15};
	static const AvailabilityScore Zero;

	static int32_t GetMinimumRawScoreWithAutomatedCurationPass();
	static int32_t GetMinimumRawScoreWithAdminPass();

	constexpr AvailabilityScore() = default;
	explicit AvailabilityScore(int32_t rawAvailabilityScore);
	explicit AvailabilityScore(const std::vector<std::pair<Component, int32_t>>& componentValues);

	int32_t GetScore(Component component) const;

	// Too great a value is cut down. Replacing a value other than 0 also drops the bits that belong to no component.
	void SetScore(Component component, int32_t value);

	ValidationStatus GetReplayValidationStatus() const { return ValidationStatus(GetScore(Component::ReplayValidationStatus)); }
	ValidationStatus GetTextValidationStatus() const { return ValidationStatus(GetScore(Component::TextValidationStatus)); }
	ValidationStatus GetImageValidationStatus() const { return ValidationStatus(GetScore(Component::ImageValidationStatus)); }
	AdminPassStatus GetAdminPassStatus() const { return AdminPassStatus(GetScore(Component::AdminPassed)); }

	void SetReplayValidationStatus(ValidationStatus status) { SetScore(Component::ReplayValidationStatus, int32_t(status)); }
	void SetTextValidationStatus(ValidationStatus status) { SetScore(Component::TextValidationStatus, int32_t(status)); }
	void SetImageValidationStatus(ValidationStatus status) { SetScore(Component::ImageValidationStatus, int32_t(status)); }
	void SetAdminPassStatus(AdminPassStatus status) { SetScore(Component::AdminPassed, int32_t(status)); }

	explicit operator int32_t() const { return rawScore; }
	auto operator<=>(const AvailabilityScore&) const = default;
	std::string ToString() const { return std::to_string(rawScore); }

	// The bare number. Whatever is no whole number reads as 0.
	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const { writer.Write(rawScore, json); }

private:
	int32_t rawScore = 0;
};

inline constexpr AvailabilityScore AvailabilityScore::Zero;

} // namespace Orvel
