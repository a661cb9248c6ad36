/*
 * Narrows the 64-bit entries to the 32 bits of the territory contest and tells whether a set of
 * them can be used there.
 */
#include "orvel/guilds/event_requests.h"

namespace Orvel {
namespace {

int32_t Narrow(uint64_t value)
{
	if (!std::in_range<int32_t>(value))
		throw std::out_of_range("'value' does not fit 32 bits");
	return static_cast<int32_t>(value);
}

bool IsCtEntry(uint64_t entry)
{
	// Answers without throwing where Narrow would throw, as for 2147483648. It also refuses 0, the
	// value of an entry that was never set, which Narrow lets through.
	return entry >= 1 && std::in_range<int32_t>(entry);
}

} // namespace

int32_t UserServerIds::CtGuildEntryId() const
{
	return Narrow(GuildEntryId);
}

int32_t UserServerIds::CtUserEntryId() const
{
	return Narrow(UserEntryId);
}

bool UserServerIds::IsValidForCt() const
{
	return CtInstanceId >= 1 && IsCtEntry(GuildEntryId) && IsCtEntry(UserEntryId);
}

} // namespace Orvel
