/*
 * Packs the states of four checks into the low bits of one number and reads them back.
 * AllScoreComponents is the layout from which the shifts, the masks and kUsedBits are derived:
 * replay has bits 0 and 1, text 2 and 3, image 4 and 5, and the admin's pass bit 6. A changed
 * width or order there gives stored numbers another meaning. Raw numbers come in through a
 * constructor or ReadJson, and both refuse a negative one.
 */
#include "orvel/content_browser/availability_score.h"

#include "engine/core/json.h"
#include "vessa/errors/errors.h"

#include <fmt/core.h>

#include <algorithm>

namespace Orvel {
namespace {

using Component = AvailabilityScoreComponent;

struct Allowance {
	Component component;
	int32_t bits;
};

// From the lowest bits up.
constexpr Allowance AllScoreComponents[] = {{Component::ReplayValidationStatus, 2}, {Component::TextValidationStatus, 2},
	{Component::ImageValidationStatus, 2}, {Component::AdminPassed, 1}};

constexpr int32_t kUsedBits = [] {
	int32_t sum = 0;
	for (const Allowance& allowance : AllScoreComponents)
		sum += allowance.bits;
	return sum;
}();
static_assert(kUsedBits > 0 && kUsedBits <= AvailabilityScore::kMaxBitOffset, "The components must fit below the sign bit");

std::string ComplaintAboutNegative(int64_t raw)
{
	return fmt::format("rawAvailabilityScore can't be negative, must be 0 or bigger than 0. Received: {}", raw);
}

} // namespace

int32_t GetBitAllowance(Component component)
{
	for (const Allowance& allowance : AllScoreComponents) {
		if (allowance.component == component)
			return allowance.bits;
	}
	throw Vessa::NotImplementedException(
		fmt::format("Missing shift definition for AvailabilityScoreComponent.{}", ToString(component)).c_str());
}

int32_t GetComponentBitShift(Component component)
{
	// The widths of the components that come earlier add up, which gives 0, 2, 4 and 6.
	int32_t shift = 0;
	for (const Allowance& allowance : AllScoreComponents) {
		if (allowance.component == component)
			return shift;
		shift += allowance.bits;
	}
	throw std::invalid_argument("Failed finding shift amount for component " + ToString(component));
}

int32_t GetMaxValue(Component component)
{
	// Two bits give 3, one bit gives 1.
	return (1 << GetBitAllowance(component)) - 1;
}

bool ContainsFlag(Component test, Component flag)
{
	return (uint8_t(test) & uint8_t(flag)) == uint8_t(flag);
}

int32_t AvailabilityScore::GetMinimumRawScoreWithAutomatedCurationPass()
{
	AvailabilityScore score;
	score.SetReplayValidationStatus(ValidationStatus::Passed);
	score.SetTextValidationStatus(ValidationStatus::Passed);
	score.SetImageValidationStatus(ValidationStatus::Passed);
	// Passed is 2 in each field, so this is 2 + (2 << 2) + (2 << 4) = 42.
	return score.rawScore;
}

int32_t AvailabilityScore::GetMinimumRawScoreWithAdminPass()
{
	AvailabilityScore score;
	score.SetAdminPassStatus(AdminPassStatus::Passed);
	// This is 1 << 6 = 64, more than the 63 that the six lower bits can hold, so an admin's pass
	// outranks them in a comparison.
	return score.rawScore;
}

AvailabilityScore::AvailabilityScore(int32_t rawAvailabilityScore) : rawScore(rawAvailabilityScore)
{
	if (rawScore < 0)
		throw std::out_of_range(ComplaintAboutNegative(rawScore));
}

AvailabilityScore::AvailabilityScore(const std::vector<std::pair<Component, int32_t>>& componentValues)
{
	for (const auto& [scoreComponent, componentValue] : componentValues)
		SetScore(scoreComponent, componentValue);
}

int32_t AvailabilityScore::GetScore(Component component) const
{
	// This stops only values above 15. A combination such as 3 goes on to GetComponentBitShift,
	// which finds no such component and throws.
	if (component > kComponentMask)
		throw std::invalid_argument(fmt::format("{} is not a valid component for data: {}", ::ToString(component), rawScore));
	const int32_t shift = GetComponentBitShift(component);
	return (rawScore >> shift) & GetMaxValue(component);
}

void AvailabilityScore::SetScore(Component component, int32_t value)
{
	if (component > kComponentMask)
		throw std::invalid_argument("kComponentMask doesn't containt AvailabilityScoreComponent." + ::ToString(component));
	if (value < 0)
		throw std::out_of_range(fmt::format("{} cannot be set to {}", ::ToString(component), value));

	const int32_t shift = GetComponentBitShift(component);
	const int32_t greatest = GetMaxValue(component);
	// The old bits must go before the new ones are or-ed in, or 2 and 1 would make 3. With a score
	// of 42, setting the text to 1 first leaves 42 & 127 & ~12 = 34, and then 34 | 4 = 38.
	if (GetScore(component) > 0)
		rawScore &= ((1u << kUsedBits) - 1) & ~(greatest << shift);
	rawScore |= std::min(value, greatest) << shift;
}

void AvailabilityScore::ReadJson(const Json& json, JsonReader& reader)
{
	// An unsigned number is compared as such, because one beyond the signed 64-bit range would not
	// survive the conversion below.
	if (json.is_number_unsigned() ? json.get<uint64_t>() > INT32_MAX : json.is_number_integer() && json > INT32_MAX) {
		return reader.Fail(
			fmt::format("AvailabilityScore can contain a 31bit un-signed integer. {} is over the maximum valid number ({}).",
				json.dump(), INT32_MAX));
	}
	const int64_t raw = json.is_number_integer() ? json.get<int64_t>() : 0;
	if (raw < 0)
		return reader.Fail(ComplaintAboutNegative(raw));
	// Both failures return earlier, so a refused number leaves the score as it was.
	rawScore = static_cast<int32_t>(raw);
}

} // namespace Orvel
