/*
 * Keeps the latest lines of the match and turns them into rows with pictures. Add only stores text
 * and counts what has no row yet; OnUpdate makes the missing rows, drops the surplus ones and
 * scrolls. Both rely on rows and lines having the same order, oldest first.
 */
#include "ingame_ui/panels/match_history.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "data/cards.h"
#include "engine/scene/templates.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/panels/show_picture.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/hero_ui.h"

namespace {

// A list that is scrolled no further from its end than this share still follows it.
constexpr float kNearTheEnd = 0.02f;

const PlayerUI* PlayerIn(std::string_view line)
{
	const std::optional<int> playerNumber = HistoryText::PlayerIn(line);
	return playerNumber && InGameUI::Instance() ? InGameUI::Instance()->GetPlayerUI(*playerNumber) : nullptr;
}

} // namespace

void HistoryRow::Show(std::string text)
{
	card = HistoryText::CardIn(text);
	ShowPicture(*cardPicture, card && card->cardArtData ? card->cardArtData->cardIcon : SpriteReference());
	// A card takes precedence, and the hero's picture is used only for lines without one.
	ShowHero(card ? nullptr : PlayerIn(text));
	// The text is moved last, since the lookups above still read it.
	line->SetText(std::move(text));
	Object().SetActive(true);
}

// As on the board: with the portrait and the hat that the hero wears there.
void HistoryRow::ShowHero(const PlayerUI* player)
{
	SpriteReference picture;
	SpriteReference overlay;
	if (const HeroArtData* hero = player && player->heroUI ? player->heroUI->ArtData() : nullptr) {
		const AllCosmeticData& cosmetics = AllData::Get().allCosmeticData;
		const auto* portrait = cosmetics.First<PortraitCosmeticObject>(player->GetActiveCosmetics());
		const auto* hat = cosmetics.First<OverlayCosmeticObject>(player->GetActiveCosmetics());
		picture = portrait ? portrait->spriteSmall : hero->heroPortrait;
		overlay = hat ? hat->spriteSmall : SpriteReference();
	}
	ShowPicture(*heroPicture, picture);
	ShowPicture(*heroOverlay, overlay);
}

void HistoryRow::OnClick(const PointerEvent&)
{
	if (!card)
		return;
	Audio::PlayClick();
	TaskExtensions::RunAsync(MenuPopups::ShowCardInfo(*card));
}

void MatchHistory::Add(std::string text)
{
	lines.push_back(std::move(text));
	if (lines.size() > kHistoryLimit)
		lines.pop_front();
	// Capped because lines that were dropped need no row: after 60 additions to a closed panel, 50
	// are missing.
	linesWithoutRow = std::min(linesWithoutRow + 1, lines.size());
}

void MatchHistory::OnUpdate()
{
	if (linesWithoutRow == 0 && !justOpened)
		return;
	// Measured before rows are added, as they would shift the position. If everything fits, the
	// end is in view wherever the position stands.
	const bool showsTheEnd = historyView->VisibleShare().y >= 1 || historyView->NormalizedPosition().y < kNearTheEnd;
	const bool follows = std::exchange(justOpened, false) || showsTheEnd;

	SceneObject& rows = *historyView->content;
	// The missing rows belong to the last lines: with 50 lines and 3 missing, indices 47, 48 and
	// 49 are shown in turn.
	for (; linesWithoutRow > 0; --linesWithoutRow)
		Instantiate(*historyTextTemplate, &rows).Show(lines[lines.size() - linesWithoutRow]);
	// The oldest rows stand in front, and they belong to the lines that Add has dropped.
	while (rows.Children().size() > lines.size())
		rows.Children().front()->Destroy();

	emptyNote->SetActive(lines.empty());
	if (follows)
		historyView->SetNormalizedPosition({0, 0});
}

REGISTER_KINDS(HistoryRow, MatchHistory);
