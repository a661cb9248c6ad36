#pragma once

#include "careless_player/trouble.h"
#include "support/game/game_test.h"

#include <map>

// Presses, drags and types without thinking, on whatever a player could reach, and most where it has been least. The seed
// decides everything. Call Play, and look for failures afterwards.
class CarelessPlayer : public GameTest {
protected:
	// Boots the game and plays for so long in the game's own time.
	void Play(int seed, TimeSpan time);

	// With the seed and the last deeds, if something went wrong.
	void TearDown() override;

private:
	using Counts = std::map<std::string, int>;

	// Things that look alike in one place count as one.
	struct Choice {
		std::string place;
		std::vector<const SceneObject*> objects;
	};

	void Begin();
	void Act();
	void PressSomething();
	void DragSomething();
	void DealWithTheServices();
	void DecideTheMatch();
	void StartAgain();
	void PlayCard();
	void TypeSomething();
	void TurnWheel();

	void Frame(TimeSpan length = FrameLoop::kUsualFrame);
	void Pass(TimeSpan time);
	void ClickAt(Vector2 point, PointerButton button);
	void Drag(Vector2 from, Vector2 to);
	void Tap(Key key);

	// "Only" decides what counts.
	std::vector<Choice> Choices(const std::function<bool(const SceneObject&)>& only = {});
	double Pull(const std::string& place) const;
	std::optional<Vector2> ChoosePoint(std::string_view verb, std::vector<Choice> choices, Counts& counts);
	void PressAt(Vector2 point);

	// Has Escape and the visible buttons lead to the main menu, with sound services.
	void GoHome();
	void ComeAsSomebodyNew();

	// From home to where chance alone seldom leads, if that is open.
	void GoOut();
	void CheckBalances();
	void CheckLog();
	void PrintVisits() const;

	bool OneIn(int chances) { return random->Next(chances) == 0; }

	std::optional<Random> random;
	std::optional<Trouble> trouble;
	std::optional<LogCapture> log;
	Counts visits;
	Counts deedsOn;

	// Where a place has led to.
	std::map<std::string, std::string> doors;
	std::string chosenPlace;
	Ref<SceneObject> chosen;
	int deeds = 0;

	// The clock begins anew with every start of the game.
	TimeSpan played = {};
};
