#pragma once

// The names in the lines of the history. Each carries a link, by which its line finds the picture to show and a click
// finds the card:
//     InGameUI::AddHistoryEntry("HistoryMessagePlayedCard", HistoryText::Player(playerNumber), HistoryText::Card(data));

#include <optional>
#include <string>

struct CardData;

namespace HistoryText {

// For a card, and for the unit that was made from it.
std::string Card(const CardData& card);

// For a player of the open match, and for that player's hero. Tags in a name are shown as they were typed.
std::string Player(int playerNumber);
std::string Hero(int playerNumber);

// The first card and the first player that a line names.
const CardData* CardIn(std::string_view line);
std::optional<int> PlayerIn(std::string_view line);

} // namespace HistoryText
