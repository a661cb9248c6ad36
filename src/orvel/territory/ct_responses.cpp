#include "orvel/territory/ct_responses.h"

namespace Orvel {
namespace {

constexpr DateTime kNever = DateTime::FromDate(std::chrono::year(10000) / 1 / 1) - TimeSpan(1);

} // namespace

int32_t TicketStatus::TotalAvailable() const
{
	const int64_t held = int64_t{AvailableFromPersonal} + AvailableFromGuild + AvailableFromPurchase;
	return static_cast<int32_t>(std::min<int64_t>(held, GuildTicketAllowance));
}

TicketResponse TicketResponse::NoTickets()
{
	return {{}, {.NextRefillAt = kNever, .NextPersonalRefillAt = kNever, .PurchaseAvailableAt = kNever}};
}

} // namespace Orvel
