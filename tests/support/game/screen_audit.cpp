#include "support/game/screen_audit.h"

#include "common/localisation/localization_manager.h"
#include "engine/app/survey.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/image.h"
#include "engine/graphics/screen.h"
#include "engine/graphics/sheets.h"
#include "engine/input/pointer.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget.h"

#include <fmt/format.h>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>

namespace {

// In pixels, for rounding.
constexpr float kTolerance = 1;

Rect OnScreen(const SceneObject& object)
{
	const auto corners = object.WorldCorners();
	const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
	const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
	return Rect::Between({left, bottom}, {right, top});
}

bool LiesWithin(const Rect& inner, const Rect& outer)
{
	const Rect room = outer.Inset({-kTolerance, -kTolerance, -kTolerance, -kTolerance});
	return room.Contains(inner.Min()) && room.Contains(inner.Max());
}

bool IsOnScreen(const SceneObject& object)
{
	return LiesWithin(OnScreen(object), Rect::Between({}, Screen::Size()));
}

// Faded out, or scrolled out of its list.
bool IsPutAway(const SceneObject& object)
{
	for (const SceneObject* above = &object; above; above = above->Parent()) {
		if (const auto* group = above->GetComponent<CanvasGroup>(); group && group->alpha <= 0)
			return true;
		if (above->GetComponent<ClipRect>() && !LiesWithin(OnScreen(object), OnScreen(*above)))
			return true;
	}
	return false;
}

// In a list, outside of what it shows now.
bool IsScrolledAway(const Text& text)
{
	const SceneObject& object = text.Object();
	if (!text.IsRunning() || text.GetText().empty() || text.color.a <= 0)
		return false;
	bool isClipped = false;
	for (const SceneObject* above = &object; above; above = above->Parent()) {
		if (const auto* group = above->GetComponent<CanvasGroup>(); group && group->alpha <= 0)
			return false;
		isClipped |= above->GetComponent<ClipRect>() && !LiesWithin(OnScreen(object), OnScreen(*above));
	}
	return isClipped;
}

std::vector<const Text*> TextsOf(const SceneObject& top)
{
	std::vector<const Text*> texts = Survey::ShownTexts(&top);
	for (const SceneObject* object : Survey::ActiveObjects(&top)) {
		if (const auto* text = object->GetComponent<Text>();
			text && IsScrolledAway(*text) && std::ranges::count(texts, text) == 0)
			texts.push_back(text);
	}
	return texts;
}

// An image that waits for a sprite in vain is a plain white box.
bool LacksPicture(const Image& image)
{
	if (!image.IsRunning() || image.color.a <= 0)
		return false;
	if (image.sprite)
		return !image.sprite.GetPicture();
	return image.keepAspect || (image.color == Color::kWhite && image.cornerRadius == 0 && !image.bottomColor);
}

// Null when a press at its middle reaches it. A dimmer lies under its panel by design.
const SceneObject* CoverOf(const SceneObject& widget)
{
	const Rect area = OnScreen(widget);
	if (area.width >= Screen::Size().x - kTolerance || !CanvasGroup::AllowsPointer(widget))
		return nullptr;
	const SceneObject* hit = Pointer::ObjectAt(area.Center());
	return hit && !hit->IsWithin(widget) ? hit : nullptr;
}

// What stands at the end of a line that breaks within a word, or between an amount and its unit; empty if none does. The
// dictionary has most words of Japanese and Chinese.
std::string BrokenWordIn(const Text& text)
{
	if (text.LineCount() < 2)
		return {};

	// As they are shown, without tags.
	icu::UnicodeString units;
	std::vector<int> lineEnds;
	const std::string& source = text.GetText();
	float height = 0;
	for (int offset = 0, next = 0; offset < int(source.size()); offset = next) {
		UChar32 character = 0;
		U8_NEXT(source.data(), next, int(source.size()), character);
		const std::vector<Rect> places = text.SelectionRects(offset, next);
		if (places.empty())
			continue;
		if (!units.isEmpty() && places[0].y != height)
			lineEnds.push_back(units.length());
		height = places[0].y;
		units.append(character);
	}

	UErrorCode status = U_ZERO_ERROR;
	const std::unique_ptr<icu::BreakIterator> words(icu::BreakIterator::createWordInstance("", status));
	words->setText(units);
	for (const int end : lineEnds) {
		const bool splitsAmount = u_isdigit(units[end - 1]) && u_isalpha(units[end]);
		std::string line;
		if (splitsAmount || !words->isBoundary(end))
			return units.tempSubStringBetween(0, end).toUTF8String(line);
	}
	return {};
}

// The first thing of another scene that is drawn after it has begun, whether that takes the pointer or not.
const SceneObject* StrangerOver(const SceneObject& top)
{
	bool hasBegun = false;
	for (const Graphic* graphic : PaintedInterface()) {
		const SceneObject& object = graphic->Object();
		hasBegun |= object.IsWithin(top);
		if (hasBegun && object.GetScene() != top.GetScene() && graphic->color.a > 0)
			return &object;
	}
	return nullptr;
}

} // namespace

ScreenAudit::ScreenAudit()
{
	// A key has no spaces, unlike a finished text that somebody passes through the table once more.
	listener = LocalizationManager::Instance().OnMissingText.Add([this](std::string_view key) {
		if (!key.empty() && key.find(' ') == key.npos)
			missingKeys.emplace(key);
	});
}

ScreenAudit::~ScreenAudit()
{
	LocalizationManager::Instance().OnMissingText.Remove(listener);
}

std::vector<std::string> ScreenAudit::FaultsOf(const SceneObject& top) const
{
	std::vector<std::string> faults;
	const auto note = [&](const SceneObject& object, std::string_view fault) {
		faults.push_back(fmt::format("{}: {}", object.Path(), fault));
	};

	if (const SceneObject* stranger = StrangerOver(top))
		note(top, "is drawn over by " + stranger->Path());

	for (const Text* text : TextsOf(top)) {
		const SceneObject& object = text->Object();
		const std::string words = text->PlainText();
		for (const std::string& key : missingKeys) {
			if (words.find(key) != words.npos)
				note(object, fmt::format("there is no text for \"{}\"", key));
		}
		const bool offScreen = object.FindAbove<Canvas>() && !IsPutAway(object) && !IsOnScreen(object);
		if (offScreen || (text->Overflows() && !text->ellipsis))
			note(object, fmt::format("\"{}\" is cut off", words));
		if (const std::string line = BrokenWordIn(*text); !line.empty())
			note(object, fmt::format("a word breaks after \"{}\"", line));
	}

	for (const SceneObject* object : Survey::ActiveObjects(&top)) {
		if (IsPutAway(*object))
			continue;
		if (const auto* image = object->GetComponent<Image>(); image && LacksPicture(*image))
			note(*object, "has no picture");
		if (!object->GetComponent<Widget>() || !object->FindAbove<Canvas>())
			continue;
		if (!IsOnScreen(*object))
			note(*object, "is off the screen");
		else if (const SceneObject* cover = CoverOf(*object))
			note(*object, "lies under " + cover->Path());
	}
	return faults;
}
