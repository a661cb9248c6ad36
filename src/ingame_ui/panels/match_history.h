#pragma once

#include "engine/graphics/image.h"
#include "engine/text/text.h"
#include "engine/ui/scroll_view.h"

#include <deque>

class PlayerUI;
struct CardData;

// One line of the history, with the picture of the card or the hero that it is about. A click opens the card.
class HistoryRow : public Component, public PressHandler {
public:
	void Show(std::string text);
	void OnClick(const PointerEvent& event) override;

	Ref<Text> line;
	Ref<Image> cardPicture;
	Ref<Image> heroPicture;
	Ref<Image> heroOverlay;

	FIELDS(line, cardPicture, heroPicture, heroOverlay)

private:
	void ShowHero(const PlayerUI* player);

	const CardData* card = nullptr;
};

// What has happened in the match, oldest first. It follows the newest line unless the player has scrolled away.
class MatchHistory : public Component {
public:
	static constexpr size_t kHistoryLimit = 50;

	void Add(std::string text);
	const std::deque<std::string>& Lines() const { return lines; }

	Ref<ScrollView> historyView;
	Ref<HistoryRow> historyTextTemplate;
	Ref<SceneObject> emptyNote;

	FIELDS(historyView, historyTextTemplate, emptyNote)

protected:
	void OnEnable() override { justOpened = true; }
	void OnUpdate() override;

private:
	std::deque<std::string> lines;

	// Rows are made only while the panel is open, so that a closed one costs nothing.
	size_t linesWithoutRow = 0;
	bool justOpened = false;
};
