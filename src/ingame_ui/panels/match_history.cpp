#include "ingame_ui/panels/match_history.h"

#include "audio/audio.h"
#include "common/basics/task_extensions.h"
#include "data/cards.h"
#include "engine/scene/templates.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/panels/show_picture.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/hero_ui.h"

namespace {

// A list that is scrolled no further from its end than this share still follows it.
constexpr float kNearTheEnd = 0.02f;

const HeroArtData* HeroIn(std::string_view line)
{
	const std::optional<int> playerNumber = HistoryText::PlayerIn(line);
	const PlayerUI* half = playerNumber && InGameUI::Instance() ? InGameUI::Instance()->GetPlayerUI(*playerNumber) : nullptr;
	return half && half->heroUI ? half->heroUI->ArtData() : nullptr;
}

} // namespace

void HistoryRow::Show(std::string text)
{
	card = HistoryText::CardIn(text);
	const HeroArtData* hero = card ? nullptr : HeroIn(text);
	ShowPicture(*cardPicture, card && card->cardArtData ? card->cardArtData->cardIcon : SpriteReference());
	ShowPicture(*heroPicture, hero ? hero->heroPortrait : SpriteReference());
	line->SetText(std::move(text));
	Object().SetActive(true);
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
	linesWithoutRow = std::min(linesWithoutRow + 1, lines.size());
}

void MatchHistory::OnUpdate()
{
	if (linesWithoutRow == 0 && !justOpened)
		return;
	const bool showsTheEnd = historyView->VisibleShare().y >= 1 || historyView->NormalizedPosition().y < kNearTheEnd;
	const bool follows = std::exchange(justOpened, false) || showsTheEnd;

	SceneObject& rows = *historyView->content;
	for (; linesWithoutRow > 0; --linesWithoutRow)
		Instantiate(*historyTextTemplate, &rows).Show(lines[lines.size() - linesWithoutRow]);
	while (rows.Children().size() > lines.size())
		rows.Children().front()->Destroy();

	emptyNote->SetActive(lines.empty());
	if (follows)
		historyView->SetNormalizedPosition({0, 0});
}

REGISTER_KINDS(HistoryRow, MatchHistory);
