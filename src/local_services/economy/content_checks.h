#pragma once

// Both throw one JsonError that names the file and the field of every mistake. What passes them, the services rely on.
namespace Local {

class EconomyContent;

// Of content as it was read: sizes, keys and the records that it names.
void CheckRules(const EconomyContent& content);

// Of content with its products and its tables of random cards: whatever is paid or asked in payment can be.
void CheckRewards(const EconomyContent& content);

} // namespace Local
