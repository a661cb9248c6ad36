/*
 * Builds typed lists of accolades and contributors from the raw maps of a PlayerContentInfo, and
 * answers questions about such lists. GetAccolades hands its map to ParseAccolades, and the
 * optional result can go straight into Sum, Any, GetQuantity and the two searches. There a missing
 * list counts as 0 or false, or gives no accolade.
 */
#include "orvel/content_browser/accolades.h"

#include "common/basics/strings.h"
#include "orvel/utils/extensions.h"

#include <algorithm>

namespace Orvel::AccoladeExtensions {
namespace {

constexpr std::string_view kQuantityPostFix = "_qt";
// A char array, because before C++26 a std::string cannot be joined to a string_view with +.
constexpr char kTimestampPostFix[] = "_ts";

// From "user_accolade_quantity".
std::optional<TopContributor> ParseContributor(std::string_view text)
{
	const std::vector<std::string> pieces = Strings::Split(text, '_');
	// An id with an underscore of its own gives more than three pieces, so such an entry is not
	// read.
	if (pieces.size() != 3 || pieces[0].empty() || pieces[1].empty())
		return std::nullopt;
	const auto quantity = Strings::Parse<int32_t>(pieces[2]);
	if (!quantity)
		return std::nullopt;
	return TopContributor{.UserId = pieces[0], .AccoladeId = pieces[1], .Quantity = *quantity};
}

} // namespace

int32_t Sum(const std::optional<Accolades>& accolades)
{
	if (!accolades)
		return 0;
	int32_t sum = 0;
	for (const Accolade& accolade : *accolades) {
		// Checked at each step, since a signed overflow would be undefined.
		if (__builtin_add_overflow(sum, accolade.Quantity, &sum))
			throw std::overflow_error("The sum of the accolades does not fit into 32 bits");
	}
	return sum;
}

bool Any(const std::optional<Accolades>& accolades)
{
	return accolades && std::ranges::any_of(*accolades, [](const Accolade& accolade) { return accolade.Quantity > 0; });
}

int32_t GetQuantity(const std::optional<Accolades>& accolades, std::string_view accoladeId)
{
	if (!accolades)
		return 0;
	const auto found = std::ranges::find_if(*accolades, [&](const Accolade& accolade) { return accolade.Id == accoladeId; });
	return found == accolades->end() ? 0 : found->Quantity;
}

std::optional<Accolade> MostRecentlyPurchased(const std::optional<Accolades>& accolades)
{
	if (!accolades)
		return std::nullopt;
	return Extensions::CustomMaxBy(*accolades, &Accolade::LastPurchaseAt).value_or(Accolade());
}

std::optional<Accolade> GetMostPopular(const std::optional<Accolades>& accolades)
{
	// A list in which no quantity is above 0 has no most popular accolade.
	if (!Any(accolades))
		return std::nullopt;
	// Pairs compare by their first part, so the time decides only between equal quantities.
	return Extensions::CustomMaxBy(*accolades, [](const Accolade& one) { return std::pair(one.Quantity, one.LastPurchaseAt); });
}

Accolades ParseAccolades(const OrderedMap<std::string, int64_t>& rawAccolades)
{
	Accolades accolades;
	for (const auto& [key, quantity] : rawAccolades) {
		// The quantity key leads: "rose_qt" with 3 and "rose_ts" with 50 give the accolade rose,
		// 3, 50. Without "rose_ts" the time is 0, and "rose_ts" alone gives nothing.
		if (!key.ends_with(kQuantityPostFix) || key == kQuantityPostFix || quantity < 1)
			continue;
		const std::string id = key.substr(0, key.size() - kQuantityPostFix.size());
		const int64_t* time = rawAccolades.Find(id + kTimestampPostFix);
		accolades.push_back({.Id = id, .Quantity = static_cast<int32_t>(quantity), .LastPurchaseAt = time ? *time : 0});
	}
	std::ranges::stable_sort(accolades, std::greater(), &Accolade::LastPurchaseAt);
	return accolades;
}

std::optional<Accolades> GetAccolades(const PlayerContentInfo& playerContentInfo)
{
	if (!playerContentInfo.rawAccolades)
		return std::nullopt;
	return ParseAccolades(*playerContentInfo.rawAccolades);
}

std::vector<TopContributor> GetTopContributors(
	const PlayerContentInfo& playerContentInfo, int32_t maxContributors, std::string_view excludeUserId)
{
	std::vector<TopContributor> contributors;
	const auto& places = playerContentInfo.topContributors;
	// Asking for "top1", "top2" and so on gives the order of place, whatever the order in the map.
	// Entries passed over do not count towards the limit: with a limit of 2 and the second
	// contributor excluded, the first and the third are given.
	for (size_t place = 1; places && place <= places->size() && std::ssize(contributors) < maxContributors; ++place) {
		const Vessa::MaybeText* entry = places->Find("top" + std::to_string(place));
		const auto contributor = entry && *entry ? ParseContributor(**entry) : std::nullopt;
		if (contributor && contributor->UserId != excludeUserId)
			contributors.push_back(*contributor);
	}
	return contributors;
}

} // namespace Orvel::AccoladeExtensions
