/*
 * Works out the ticket total under its cap and builds the fixed reply for a player without
 * tickets.
 */
#include "orvel/territory/ct_responses.h"

#include "orvel/utils/date_time_extensions.h"

#include <algorithm>

namespace Orvel {

int32_t TicketStatus::TotalAvailable() const
{
	// Added in 64 bits, as three large counts could overflow an int32_t before the cap applies.
	const int64_t held = int64_t{AvailableFromPersonal} + AvailableFromGuild + AvailableFromPurchase;
	return static_cast<int32_t>(std::min<int64_t>(held, GuildTicketAllowance));
}

TicketResponse TicketResponse::NoTickets()
{
	constexpr DateTime kNever = DateTimeExtensions::kEndOfTime;
	return {{}, {.NextRefillAt = kNever, .NextPersonalRefillAt = kNever, .PurchaseAvailableAt = kNever}};
}

} // namespace Orvel
