#include "engine/text/text_layout.h"

#include <limits>
#include <tuple>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <utility>

namespace {

// In ems, and the same for every font, so that a line keeps its height and baseline whatever script it holds.
constexpr float kAscent = 1.0f;
constexpr float kDescent = 0.3f;

// A box made exactly as large as a text prefers must hold it in spite of rounding.
constexpr float kSlack = 1.0005f;

constexpr int kShrinkSteps = 7;

// What it costs to end a centred line within a clause, where an empty line costs 1.
constexpr float kSplitClause = 0.15f;

float ShareBefore(TextAlignment alignment)
{
	return alignment == TextAlignment::Left ? 0 : alignment == TextAlignment::Center ? 0.5f : 1;
}

// A full stop before a small letter belongs to an abbreviation.
bool DividesClauses(char16_t before, char16_t after)
{
	return std::u16string_view(u",.:;!?…、。，：；！？").find(before) != std::u16string_view::npos &&
		!(before == u'.' && u_islower(after));
}

float ShareAbove(VerticalAlignment alignment)
{
	return alignment == VerticalAlignment::Top ? 0 : alignment == VerticalAlignment::Middle ? 0.5f : 1;
}

} // namespace

TextLayout::TextLayout(const ShapedText& shaped, const TextBox& box) : shaped(shaped), box(box), items(shaped.clusters.size())
{
	BreakLines(box.fontSize);
	if (box.minFontSize > 0 && box.minFontSize < box.fontSize && !Fits())
		ShrinkToFit();
	if (box.wrap && lines.size() > 1 && !splitsWord)
		EvenOut();

	const float top = box.rect.Max().y - (box.rect.height - size.y) * ShareAbove(box.verticalAlignment);
	for (int line = 0; line < int(lines.size()); ++line)
		PlaceLine(line, top);
}

void TextLayout::BreakLines(float newFontSize)
{
	fontSize = newFontSize;
	lines.clear();
	size = {};
	splitsWord = false;

	const int count = int(shaped.clusters.size());
	for (int begin = 0; begin < count; begin = lines.back().end)
		AddLine(begin, EndOfLine(begin));
	if (count == 0 || shaped.clusters.back().isNewline)
		AddLine(count, count);
}

int TextLayout::EndOfLine(int begin)
{
	const float room = box.wrap ? box.rect.width * kSlack / fontSize : std::numeric_limits<float>::max();
	float width = 0;
	int lastBreak = begin;
	for (int index = begin; index < int(shaped.clusters.size()); ++index) {
		const ShapedText::Cluster& cluster = shaped.clusters[index];
		if (cluster.isNewline)
			return index + 1;
		if (cluster.mayStartLine)
			lastBreak = index;
		width += cluster.advance;
		if (width > room && !cluster.isSpace && index > begin) {
			splitsWord |= lastBreak == begin;
			return lastBreak == begin ? index : lastBreak;
		}
	}
	return int(shaped.clusters.size());
}

// Greedy lines leave the last one short. The same number of lines can be about equally long.
void TextLayout::EvenOut()
{
	const std::vector<Line> greedy = std::exchange(lines, {});
	size = {};
	int begin = 0;
	for (const Line& line : greedy) {
		const bool endsParagraph = line.end == int(shaped.clusters.size()) || shaped.clusters[line.end - 1].isNewline;
		if (endsParagraph && line.begin == begin)
			AddLine(begin, line.end);
		else if (endsParagraph)
			EvenOutParagraph(begin, line.end);
		begin = endsParagraph ? line.end : begin;
	}
}

void TextLayout::EvenOutParagraph(int begin, int end)
{
	// Where a line may start, and the best way to break all before it.
	struct Start {
		int cluster;

		// The length of all before it, with the spaces at its end and without.
		float advance, width;

		// Whether a comma or the like stands before it.
		bool startsClause;

		int lineCount = 0;
		float unevenness = 0;
		int previous = 0;
	};
	std::vector<Start> starts = {{begin, 0, 0, true}};
	float advance = 0, width = 0;
	char16_t lastSign = 0;
	for (int index = begin; index < end; ++index) {
		const ShapedText::Cluster& cluster = shaped.clusters[index];
		if (cluster.mayStartLine && index > begin)
			starts.push_back({index, advance, width, DividesClauses(lastSign, shaped.text.units[cluster.firstUnit])});
		advance += cluster.advance;
		if (cluster.isSpace)
			continue;
		width = advance;
		lastSign = shaped.text.units[cluster.firstUnit];
	}
	starts.push_back({end, advance, width, true});

	const float room = box.rect.width * kSlack / fontSize;
	const int last = int(starts.size()) - 1;
	const bool isCentred = box.alignment == TextAlignment::Center;
	for (int next = 1; next <= last; ++next) {
		Start& best = starts[next];
		for (int start = next - 1; start >= 0; --start) {
			const float gap = 1 - (best.width - starts[start].advance) / room;
			if (gap < 0 && start < next - 1)
				break;

			// Other than in centred texts, the end of a paragraph may be short; but a short word should not stand alone.
			const bool isLoneWord = start == next - 1, mayBeShort = next == last && !isCentred;
			const float unevenness = starts[start].unevenness + gap * gap * float(!mayBeShort + isLoneWord) +
				(isCentred && !best.startsClause ? kSplitClause : 0);
			const int lineCount = starts[start].lineCount + 1;
			if (best.lineCount == 0 || std::pair(lineCount, unevenness) < std::pair(best.lineCount, best.unevenness))
				std::tie(best.lineCount, best.unevenness, best.previous) = std::tuple(lineCount, unevenness, start);
		}
	}

	std::vector<int> ends;
	for (int start = last; start > 0; start = starts[start].previous)
		ends.push_back(starts[start].cluster);
	for (; !ends.empty(); ends.pop_back())
		AddLine(std::exchange(begin, ends.back()), ends.back());
}

// Until the line is placed, its heights are measured from the top of the text.
void TextLayout::AddLine(int begin, int end)
{
	float advance = 0, width = 0, scale = begin == end ? 1 : 0;
	for (int index = begin; index < end; ++index) {
		const ShapedText::Cluster& cluster = shaped.clusters[index];
		advance += cluster.advance * fontSize;
		width = cluster.isSpace ? width : advance;
		scale = std::max(scale, cluster.scale);
	}

	const float em = scale * fontSize;
	const float top = lines.empty() ? 0 : lines.back().top - (lines.back().top - lines.back().bottom) * box.lineSpacing;
	lines.push_back({begin, end, width, 0, top, top - kAscent * em, top - (kAscent + kDescent) * em});
	size = {std::max(size.x, width), -lines.back().bottom};
}

bool TextLayout::Fits() const
{
	return !splitsWord && size.x <= box.rect.width * kSlack && size.y <= box.rect.height * kSlack;
}

bool TextLayout::Overflows() const
{
	// Lines have some air above and below their letters, which may as well lie outside.
	return size.x > box.rect.width * kSlack || (lines.size() > 1 && size.y > box.rect.height + kDescent * fontSize);
}

void TextLayout::ShrinkToFit()
{
	float fitting = box.minFontSize, tooLarge = box.fontSize;
	for (int step = 0; step < kShrinkSteps; ++step) {
		BreakLines((fitting + tooLarge) / 2);
		(Fits() ? fitting : tooLarge) = fontSize;
	}
	BreakLines(fitting);
}

void TextLayout::PlaceLine(int index, float top)
{
	Line& line = lines[index];
	line.left = box.rect.x + (box.rect.width - line.width) * ShareBefore(box.alignment);
	line.top += top;
	line.baseline += top;
	line.bottom += top;

	std::vector<UBiDiLevel> levels;
	for (int cluster = line.begin; cluster < line.end; ++cluster) {
		levels.push_back(shaped.clusters[cluster].level);
		items[cluster] = {cluster, index, 0, shaped.clusters[cluster].advance * fontSize};
	}
	const bool rightToLeft = !levels.empty() && std::ranges::min(levels) % 2 == 1;
	while (!levels.empty() && shaped.clusters[line.begin + levels.size() - 1].isSpace)
		levels.pop_back();

	std::vector<int32_t> leftToRight(levels.size());
	ubidi_reorderVisual(levels.data(), int(levels.size()), leftToRight.data());
	float x = line.left;
	for (const int32_t inLine : leftToRight) {
		items[line.begin + inLine].x = x;
		x += items[line.begin + inLine].width;
	}

	// Spaces at the end hang beyond the edge at which reading ends.
	x = rightToLeft ? line.left : x;
	for (int cluster = line.begin + int(levels.size()); cluster < line.end; ++cluster) {
		Item& item = items[cluster];
		item.x = rightToLeft ? x - item.width : x;
		x += rightToLeft ? -item.width : item.width;
	}
}

Rect TextLayout::RectOf(const Item& item) const
{
	const Line& line = lines[item.line];
	return {item.x, line.bottom, item.width, line.top - line.bottom};
}

// The caret stands where the cluster begins; at the end of a line, where the one before it ends.
float TextLayout::CaretX(int line, int cluster) const
{
	if (lines[line].begin == lines[line].end)
		return lines[line].left;
	const bool atEnd = cluster == lines[line].end;
	const Item& item = items[cluster - atEnd];
	return item.x + (shaped.clusters[item.cluster].IsRightToLeft() != atEnd ? item.width : 0);
}

Rect TextLayout::CaretAt(int offset) const
{
	int cluster = 0;
	while (cluster < int(items.size()) && shaped.SourceOffsetOf(cluster) < offset)
		++cluster;
	const int line = cluster < int(items.size()) ? items[cluster].line : int(lines.size()) - 1;
	return {CaretX(line, cluster), lines[line].bottom, 0, lines[line].top - lines[line].bottom};
}

int TextLayout::OffsetAt(Vector2 point) const
{
	const int lastLine = int(lines.size()) - 1;
	int line = 0;
	while (line < lastLine && point.y < lines[line].bottom)
		++line;

	// The end of any other line is the start of the next.
	const int last = line == lastLine ? lines[line].end : lines[line].end - 1;
	int nearest = lines[line].begin;
	for (int cluster = nearest + 1; cluster <= last; ++cluster) {
		if (std::abs(CaretX(line, cluster) - point.x) < std::abs(CaretX(line, nearest) - point.x))
			nearest = cluster;
	}
	return shaped.SourceOffsetOf(nearest);
}

std::vector<Rect> TextLayout::RectsBetween(int firstOffset, int endOffset) const
{
	std::vector<Rect> rects;
	for (const Item& item : items) {
		const int offset = shaped.SourceOffsetOf(item.cluster);
		if (offset >= firstOffset && offset < endOffset)
			rects.push_back(RectOf(item));
	}
	std::ranges::sort(rects, {}, [](const Rect& rect) { return std::pair(-rect.y, rect.x); });

	std::vector<Rect> joined;
	for (const Rect& rect : rects) {
		if (!joined.empty() && joined.back().y == rect.y && rect.x - joined.back().Max().x < fontSize / 100)
			joined.back().width = rect.Max().x - joined.back().x;
		else
			joined.push_back(rect);
	}
	return joined;
}
