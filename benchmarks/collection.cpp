// What the collection costs a frame with 297 cards, a few more than ship: a key in the search field, and a turn of the page. "Our
// code" is all of a frame up to the list of triangles; the goal is 16 ms.

#include "data/game_data.h"
#include "engine/core/frame_loop.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/scene/scene_loop.h"
#include "engine/ui/layout.h"
#include "menus/collection/cards.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "support/game/game_test.h"

#include <fmt/format.h>

namespace {

constexpr int kCards = 297;

// The frames after an action in which its cards come up.
constexpr int kFollowingFrames = 20;

double MillisecondsWorked()
{
	timespec now;
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
	return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Doubles of the shipped cards, under the names of cards that nobody collects.
std::string MoreCards()
{
	const auto& shipped = GameData::Shipped().All().allCardsData.allCards;
	const auto isCollected = [](const CardData* card) {
		return card && card->availableToPlayer && card->Type() != CardType::None;
	};
	std::vector<const CardData*> models;
	std::ranges::copy_if(shipped, std::back_inserter(models), isCollected);
	std::string records;
	int missing = kCards - int(models.size());
	for (const CardId id : EnumValues<CardId>()) {
		if (missing <= 0)
			break;
		if (int(id) <= 0 || isCollected(shipped.Find(id)))
			continue;
		const CardData& model = *models[missing-- % models.size()];
		const std::string figure =
			model.GoesOnPlayfield() ? fmt::format(R"(, "figure": "pictures/cards/figures/{}.svg")", model.name) : "";
		records += fmt::format(R"({}"{}": {{"extends": "{}", "cardArtData": {{"cardlocsKey": "{}",
			"cardMaterial": "pictures/cards/{}.svg", "cardIcon": "pictures/cards/{}.svg"{}}}}})",
			records.empty() ? "" : ",\n", ToString(id), model.name, model.name, model.name, model.name, figure);
	}
	return "{" + records + "}";
}

struct Times {
	void Print(std::string_view what) const
	{
		double total = 0;
		for (const double time : own)
			total += time;
		fmt::print("{:<16} {:6.2f} ms in its own frame, {:6.2f} ms at most; {:6.2f} ms at most in the {} frames after it\n", what,
			total / double(own.size()), std::ranges::max(own), std::ranges::max(following), kFollowingFrames);
	}

	std::vector<double> own;
	std::vector<double> following;
};

class CollectionBenchmark : public GameTest {
protected:
	CollectionBenchmark()
	{
		BootToMainMenu();
		more.Install();
		GoTo(MenuNames::CardCollection);
		WaitForScreen(MenuNames::CardCollection);
		Press("showNonCraftedTog");
		Wait(2s);

		// A window has made its glyphs' pages and shown the backdrop, the largest picture of all, before anybody types.
		Application::Current().GetRenderer().sharedTexture.Reserve(GlyphCache::kMostPages + 1);
		Application::Current().GetRenderer().Screenshot();
		Times ignored;
		Time(ignored, [] {});
	}

	static Collection::Cards& Grid() { return Find<Collection::Cards>("cardController"); }

	static void Time(Times& times, const std::function<void()>& action)
	{
		times.own.push_back(TimeFrame(action));
		for (int frame = 0; frame < kFollowingFrames; ++frame)
			times.following.push_back(TimeFrame([] {}));
	}

	const GameData more{MoreCards(), GameData::Shipped()};

private:
	static double TimeFrame(const std::function<void()>& action)
	{
		const double start = MillisecondsWorked();
		action();
		SceneLoop::Step(FrameLoop::kUsualFrame, Input::Update, [] {
			Layout::Update();
			Application::Current().GetRenderer().Paint();
		});
		return MillisecondsWorked() - start;
	}
};

TEST_F(CollectionBenchmark, PrintsItsFigures)
{
	const double start = MillisecondsWorked();
	Collection::CardShelf().Fill();
	fmt::print("{} cards on {} pages; {:.1f} ms to work out what a search asks of them\n", Grid().CardCount(), Grid().PageCount(),
		MillisecondsWorked() - start);
	for (const char* round : {"", "again, "}) {
		Times keys, pages;
		for (const std::string word : {"plimp", "deal", "wolf", "lunet"}) {
			for (size_t length = 1; length <= word.size(); ++length)
				Time(keys, [&] { Grid().filterTextBox->SetText(word.substr(0, length)); });
		}
		Grid().filterTextBox->SetText("");
		for (int page = 0; page < Grid().PageCount(); ++page)
			Time(pages, [] { Grid().NextPage(); });
		keys.Print(std::string(round) + "a key");
		pages.Print(std::string(round) + "a page");
	}
}

} // namespace
