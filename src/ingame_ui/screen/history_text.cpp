/*
 * Writes the names in history lines as link tags and reads the ids back out of finished lines.
 * Card, Player and Hero put an id behind one of two fixed starts, and CardIn and PlayerIn look for
 * the same starts through LinkIn. A change to the form of a link therefore has to suit both the
 * writing and the reading side.
 */
#include "ingame_ui/screen/history_text.h"

#include "common/basics/strings.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/units/hero_ui.h"
#include "simbridge/client/client_bridge.h"

namespace {

constexpr std::string_view kCardLink = "<link=Card_";
constexpr std::string_view kPlayerLink = "<link=Player_";
constexpr std::string_view kOwnColour = "#ffe3a0";
constexpr std::string_view kOpponentColour = "#ff9db8";

// A word joiner, which is not drawn, keeps what follows from being read as a tag.
std::string WithoutTags(std::string_view typed)
{
	return Strings::Replace(typed, "<", "<\u2060");
}

// Needs an open screen, which both callers test for. The name is inserted as it is, so a typed one
// must go through WithoutTags first.
std::string PlayerLink(int playerNumber, std::string_view name)
{
	const bool isOwn = InGameUI::Instance()->Bridge().IsClientPlayer(playerNumber);
	return fmt::format(
		"{}{}><b><color={}>{}</color></b></link>", kPlayerLink, playerNumber, isOwn ? kOwnColour : kOpponentColour, name);
}

// What follows the start of the first such link, up to the end of its tag.
std::string_view LinkIn(std::string_view line, std::string_view start)
{
	// A line that links player 1 gives "1", and one without such a link gives an empty view. The
	// result points into the caller's text and lives no longer than that.
	const size_t found = line.find(start);
	if (found == line.npos)
		return {};
	line.remove_prefix(found + start.size());
	return line.substr(0, line.find('>'));
}

} // namespace

std::string HistoryText::Card(const CardData& card)
{
	// A card without art data has no title key, so its plain name is used.
	const std::string name = card.cardArtData ? LocalizationManager::Instance().GetText(card.cardArtData->TitleKey()) : card.name;
	return fmt::format("{}{}><u>{}</u></link>", kCardLink, ToString(card.DataId), name);
}

std::string HistoryText::Player(int playerNumber)
{
	const InGameUI* screen = InGameUI::Instance();
	return screen ? PlayerLink(playerNumber, WithoutTags(screen->Bridge().GetPlayerName(playerNumber))) : "";
}

std::string HistoryText::Hero(int playerNumber)
{
	const PlayerUI* half = InGameUI::Instance() ? InGameUI::Instance()->GetPlayerUI(playerNumber) : nullptr;
	// The hero's view may be missing even when the half is there.
	if (!half || !half->heroUI)
		return {};
	return PlayerLink(playerNumber, LocalizationManager::Instance().GetText(half->heroUI->GetName()));
}

const CardData* HistoryText::CardIn(std::string_view line)
{
	const std::optional<CardId> id = ParseEnum<CardId>(LinkIn(line, kCardLink));
	return id ? AllData::Get().allCardsData.allCards.Find(*id) : nullptr;
}

std::optional<int> HistoryText::PlayerIn(std::string_view line)
{
	const std::string_view number = LinkIn(line, kPlayerLink);
	// Only "0" gives player 0, and other text gives player 1.
	return number.empty() ? std::nullopt : std::optional(number == "0" ? 0 : 1);
}
