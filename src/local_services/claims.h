#pragma once

#include "local_services/database.h"

// What an account may have only once, or once in a period. A claim is taken in the transaction of its grant, so there is never
// one without the other. The period is whatever tells two claims of a kind apart: a day's number, an event's or a feat's id.
namespace Local::Claims {

void Declare(Database& database);

// False when it was taken before.
[[nodiscard]] bool Take(Database& database, std::string_view account, std::string_view kind, std::string_view period = {});

bool IsTaken(Database& database, std::string_view account, std::string_view kind, std::string_view period = {});

std::vector<std::string> PeriodsTaken(Database& database, std::string_view account, std::string_view kind);

// For a kind whose periods are days, which its module's BringBackDays must name. False also when a later day was taken: a clock
// that is set back opens nothing.
[[nodiscard]] bool TakeDay(Database& database, std::string_view account, std::string_view kind, int64_t day);

// The first day, from today on, that can still be taken.
int64_t NextDay(Database& database, std::string_view account, std::string_view kind, int64_t today);

// See Module::BringBackDays. The kinds may be given as a pattern with "*".
void BringBackDays(Database& database, std::string_view kinds, int64_t today);

struct Days {
	int64_t count = 0;
	int64_t latest = 0;
};

Days DaysTaken(Database& database, std::string_view account, std::string_view kind);

} // namespace Local::Claims
