#pragma once

#include "orvel/content_browser/player_content.h"
#include "orvel/team_store/top_contributor.h"

namespace Orvel {

// How often a piece of content has received one kind of accolade.
struct Accolade {
	bool operator==(const Accolade&) const = default;

	Vessa::MaybeText Id;
	int32_t Quantity = 0;
	int64_t LastPurchaseAt = 0;

	FIELDS(Id, Quantity, LastPurchaseAt)
};

// One gift of accolades. The server's increasing id alone tells two of them apart.
struct AccoladeTransaction {
	bool operator==(const AccoladeTransaction& other) const { return Id == other.Id; }
	void WriteJson(Json& json, JsonWriter&) const { WriteWithEnumNumbers(Fields(), json); }

	int64_t Id = 0;
	Vessa::MaybeText FromUserId;
	Vessa::MaybeText ToUserId;
	Orvel::ContentType ContentType = {};
	Vessa::MaybeText ContentId;
	Vessa::MaybeText AccoladeId;
	int32_t Quantity = 0;
	DateTime CreationTime;

	FIELDS(Id, FromUserId, ToUserId, ContentType, ContentId, AccoladeId, Quantity, CreationTime)
};

} // namespace Orvel

namespace Orvel::AccoladeExtensions {

using Accolades = std::vector<Accolade>;

// Throws std::overflow_error for a total beyond 32 bits.
int32_t Sum(const std::optional<Accolades>& accolades);
bool Any(const std::optional<Accolades>& accolades);
int32_t GetQuantity(const std::optional<Accolades>& accolades, std::string_view accoladeId);

// Of an empty list, an accolade without id.
std::optional<Accolade> MostRecentlyPurchased(const std::optional<Accolades>& accolades);

// Of two that were given as often, the more recent.
std::optional<Accolade> GetMostPopular(const std::optional<Accolades>& accolades);

// The most recent first.
Accolades ParseAccolades(const OrderedMap<std::string, int64_t>& rawAccolades);
std::optional<Accolades> GetAccolades(const PlayerContentInfo& playerContentInfo);

// In order of place, passing over entries that cannot be read.
std::vector<TopContributor> GetTopContributors(
	const PlayerContentInfo& playerContentInfo, int32_t maxContributors, std::string_view excludeUserId = {});

} // namespace Orvel::AccoladeExtensions
