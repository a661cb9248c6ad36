#include "careless_player/careless_player.h"

#include "careless_player/diary.h"
#include "common/localisation/localization_manager.h"
#include "data/rewards.h"
#include "engine/app/survey.h"
#include "engine/input/collider.h"
#include "engine/system/workers.h"
#include "engine/ui/input_field.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/panels/message_display.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "local_services/bank/bank.h"
#include "menus/common/currency_widgets.h"
#include "menus/framework/menu_manager.h"
#include "menus/startup/quit_popup.h"
#include "simulation/match/match_simulator.h"
#include "support/game/mode_setup.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

#include <array>
#include <cmath>

namespace {

constexpr int kDeedsBetweenVisitsHome = 60;
constexpr int kMostStepsHome = 200;
constexpr TimeSpan kFrameWhileWaiting = 50ms;

// A press here lets somebody in a match speak on.
constexpr Vector2 kBesideTheCards = {640, 300};

// For the last replies to come in.
constexpr TimeSpan kRest = 10s;

std::string ScreenName()
{
	const MenuManager* menus = Game::Instance() ? Scenes::Find<MenuManager>() : nullptr;
	const auto names = menus ? menus->SceneNames() : std::vector<std::string>();
	return names.empty() ? "start" : names.back();
}

// What somebody presses who wants to leave. Quitting the game is no way home.
bool IsWayOut(const SceneObject& object)
{
	constexpr std::array kNames = {"back", "close", "exit", "cancel", "concede", "leave", "next", "continue", "confirmbtn",
		"confirmbutton", "confirmhand", "confirmmap", "right", "ok", "play"};
	std::string name = object.name;
	std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
	const bool leads = std::ranges::any_of(kNames, [&](std::string_view word) { return name.starts_with(word); });
	return leads && object.GetComponent<Button>() && !(object.name == "okButton" && object.FindAbove<QuitPopup>());
}

bool SaysAnyOf(const LogEntry& entry, std::initializer_list<std::string_view> words)
{
	return std::ranges::any_of(words, [&](std::string_view word) { return entry.message.find(word) != std::string::npos; });
}

// What a failing request may say. Anything else is a fault, however bad the connection.
// The bank refuses who shops on after the reply to a purchase was lost, since the balance on the screen is then too high.
bool IsAboutConnection(const LogEntry& entry)
{
	return SaysAnyOf(entry,
		{"no route", "connection lost", "503", "Timeout", "timeout", "Unable to load image", "Not enough currency to buy"});
}

// A wrong password or code is refused, and the game notes that. So is the day's film, if the reply to the first try was lost.
bool IsRefusal(const LogEntry& entry)
{
	// A reward is claimed again when the reply to its claim was lost.
	return SaysAnyOf(entry, {"'DailyAdReward'! ERR_BANK_PURCHASE_TOO_SOON", "ERR_BANK_APP_MAXIMUM_PURCHASE_LIMIT"}) ||
		(SaysAnyOf(entry, {"InvalidRequestException"}) && SaysAnyOf(entry, {"/user/", "/support/"}));
}

} // namespace

void CarelessPlayer::Play(int seed, TimeSpan time)
{
	Diary::Begin(seed);
	random.emplace(seed);
	trouble.emplace(*wire, seed);
	log.emplace();

	Begin();
	GoOut();
	while (played < time && !HasFailure()) {
		Act();
		CheckLog();
		if (++deeds % kDeedsBetweenVisitsHome == 0) {
			GoHome();
			GoOut();
		}
	}
	if (!HasFailure())
		GoHome();
}

void CarelessPlayer::TearDown()
{
	const std::string diary = Diary::Text();
	if (HasFailure())
		fmt::print("{}On the screen:\n{}", diary, Survey::List());
	if (std::getenv("ZUV_CARELESS_VISITS"))
		PrintVisits();
	trouble.reset();
	log.reset();
}

void CarelessPlayer::PrintVisits() const
{
	for (const auto& [place, count] : visits)
		fmt::print("{:5} {}\n", count, place);
}

// Every other player has been here for long, so that nothing is locked or too dear.
void CarelessPlayer::Begin()
{
	BootToMainMenu();
	if (OneIn(2))
		return;
	Vessa::Wallet currencies;
	for (const char* name : User::PlayerCurrencyManager::CurrencyNames::AllCurrencies)
		currencies[name] = 20'000;
	for (const char* name : User::PlayerCurrencyManager::CurrencyNames::CardPackCurrencies)
		currencies[name] = 5;
	Give({{"Currencies", currencies}, {"Levels", {{"CurrentLvl", 20}}}});
	for (const CampaignId campaign : {CampaignId::Campaign1, CampaignId::Campaign2, CampaignId::Campaign3}) {
		if (OneIn(2))
			CompleteCampaign(*this, campaign);
	}
}

// The deeds.

void CarelessPlayer::Act()
{
	const std::string screen = ScreenName();
	chosenPlace.clear();
	const int die = random->Next(100);
	if (InGameUI::Instance() && OneIn(2))
		PlayCard();
	else if (die < 66)
		PressSomething();
	else if (die < 78)
		DragSomething();
	else if (die < 85)
		Tap(Key::Escape);
	else if (die < 88)
		DealWithTheServices();
	else if (die < 91)
		DecideTheMatch();
	else if (die < 94)
		TurnWheel();
	else if (die < 96)
		Tap(OneIn(2) ? Key::Enter : Key::Tab);
	else if (OneIn(20))
		StartAgain();
	else
		Pass(10s);

	++deedsOn[screen];

	constexpr std::array kPauses = {0ms, 0ms, 100ms, 500ms, 1000ms, 3000ms};
	Pass(kPauses.at(random->Next(int(kPauses.size()))));
	if (!chosenPlace.empty() && ScreenName() != screen)
		doors[chosenPlace] = ScreenName();
}

void CarelessPlayer::PressSomething()
{
	const auto point = ChoosePoint("press", Choices(), visits);
	if (!point)
		return;
	PressAt(*point);
	if (OneIn(10))
		PressAt(*point);
	if (chosen && chosen->GetComponent<InputField>())
		TypeSomething();
}

void CarelessPlayer::TypeSomething()
{
	constexpr std::array kTexts = {"", "ab", "Zuv 42", "<b>&\"'{0}%s", "Ünï çödé 猿", "somebody@example.org"};
	InputFeed::Type(OneIn(8) ? std::string(500, 'x') : kTexts.at(random->Next(int(kTexts.size()))));
	Frame();
}

void CarelessPlayer::TurnWheel()
{
	Diary::Note("wheel");
	InputFeed::TurnWheel({0, random->Range(-5.f, 5.f)});
	Frame();
}

void CarelessPlayer::PressAt(Vector2 point)
{
	const bool quits = chosen && chosen->name == "okButton" && chosen->FindAbove<QuitPopup>();
	ClickAt(point, OneIn(20) ? PointerButton::Right : PointerButton::Left);
	if (quits)
		StartAgain();
}

void CarelessPlayer::DragSomething()
{
	const auto choices = Choices();
	const auto from = ChoosePoint("drag", choices, visits);
	const auto to = OneIn(2) ? ChoosePoint("to", choices, visits) : std::nullopt;
	if (from)
		Drag(*from, to.value_or(Vector2{random->Range(0.f, Screen::Size().x), random->Range(0.f, Screen::Size().y)}));
}

// Or ends the turn, so that the match goes on.
void CarelessPlayer::PlayCard()
{
	const auto isInHand = [](const SceneObject& object) { return object.FindAbove<HandUI>() != nullptr; };
	const auto endTurn =
		OneIn(4) ? Choices([](const SceneObject& object) { return object.name == "endTurnBtn"; }) : std::vector<Choice>();
	if (const auto button = ChoosePoint("press", endTurn, visits))
		return PressAt(*button);
	const auto card = ChoosePoint("drag", Choices(isInHand), visits);
	const auto target = OneIn(3) ? ChoosePoint("to", Choices(), visits) : std::nullopt;
	if (card)
		Drag(*card, target.value_or(Screen::Size() * Vector2{random->Range(0.2f, 0.8f), 0.4f}));
}

void CarelessPlayer::DealWithTheServices()
{
	Diary::Note(trouble->IsOn() ? "the services recover" : "the services begin to fail");
	trouble->IsOn() ? trouble->End() : trouble->Begin();
}

// Nobody who plays like this ever wins, and few matches would come to their end.
void CarelessPlayer::DecideTheMatch()
{
	const InGameUI* screen = InGameUI::Instance();
	if (!screen || screen->HasEnded() || !screen->IsIdle() || IsShown("confirmHandBtn"))
		return;
	Diary::Note("a hero falls");
	MatchSimulator& rules = RulesOfMatch();
	rules.GetPlayer(random->Next(2)).SetPlayerHealth(0);
	rules.RunChecks();
}

void CarelessPlayer::StartAgain()
{
	Diary::Note("quits and starts again");
	trouble->End();
	QuitGame();
	StartGame();
	Pass(kRest);
}

// What can be reached.

std::vector<CarelessPlayer::Choice> CarelessPlayer::Choices(const std::function<bool(const SceneObject&)>& only)
{
	const std::string screen = ScreenName();
	std::map<std::string, size_t> indices;
	std::vector<Choice> choices;
	for (const SceneObject* object : Survey::ActiveObjects()) {
		if (!Survey::TakesPresses(*object) || (only && !only(*object)))
			continue;
		const std::string place = screen + ": " + object->Path();
		const auto [found, isNew] = indices.emplace(place, choices.size());
		if (isNew)
			choices.push_back({place, {}});
		choices[found->second].objects.push_back(object);
	}
	return choices;
}

// What has led to another screen draws the player there, until that is known as well as the others.
double CarelessPlayer::Pull(const std::string& place) const
{
	const auto door = doors.find(place);
	if (door == doors.end())
		return 0;
	const auto known = deedsOn.find(door->second);
	return 2.0 / (1 + (known == deedsOn.end() ? 0 : known->second) / 10);
}

std::optional<Vector2> CarelessPlayer::ChoosePoint(std::string_view verb, std::vector<Choice> choices, Counts& counts)
{
	chosen = nullptr;
	while (!choices.empty()) {
		std::vector<double> weights;
		for (const Choice& choice : choices)
			weights.push_back(std::pow(1 + counts[choice.place], -2) + Pull(choice.place));
		double mark = random->NextDouble() * std::accumulate(weights.begin(), weights.end(), 0.0);
		size_t index = 0;
		while (index + 1 < weights.size() && (mark -= weights[index]) > 0)
			++index;

		auto& [place, objects] = choices[index];
		const auto object = objects.begin() + random->Next(int(objects.size()));
		if (const auto point = Survey::PointToPress(**object)) {
			++counts[place];
			chosenPlace = place;
			chosen = const_cast<SceneObject*>(*object);
			Diary::Note(fmt::format("{} {} at {:.0f},{:.0f}", verb, place, point->x, Screen::Size().y - point->y));
			return point;
		}
		objects.erase(object);
		if (objects.empty())
			choices.erase(choices.begin() + index);
	}
	return std::nullopt;
}

// The hands. Every frame waits for the workers, so that a run can be repeated.

void CarelessPlayer::Frame(TimeSpan length)
{
	Workers().WaitUntilIdle();
	FileWorker().WaitUntilIdle();
	application.Step(length);
	played += length;
	trouble->Pass(length);
}

void CarelessPlayer::Pass(TimeSpan time)
{
	for (const TimeSpan end = Clock::RealTimeSpan() + time; Clock::RealTimeSpan() < end;)
		Frame(kFrameWhileWaiting);
}

void CarelessPlayer::ClickAt(Vector2 point, PointerButton button)
{
	InputFeed::MovePointer(point);
	Frame();
	InputFeed::Press(button);
	Frame();
	InputFeed::Release(button);
	Frame();
}

void CarelessPlayer::Drag(Vector2 from, Vector2 to)
{
	constexpr int kFrames = 6;
	InputFeed::MovePointer(from);
	Frame();
	InputFeed::Press();
	for (int frame = 1; frame <= kFrames; ++frame) {
		Frame();
		InputFeed::MovePointer(Lerp(from, to, float(frame) / kFrames));
	}
	Frame();
	InputFeed::Release();
	Frame();
}

void CarelessPlayer::Tap(Key key)
{
	Diary::Note(ToString(key));
	InputFeed::Press(key);
	Frame();
	InputFeed::Release(key);
	Frame();
}

// What must hold.

void CarelessPlayer::GoHome()
{
	Diary::Note("goes home");
	trouble->End();
	const auto isHome = [] { return IsOnScreen(MenuNames::MainMenu) && !MenuPopups::IsPopupActive(); };
	Counts tried;
	for (int step = 0; step < kMostStepsHome && !HasFailure(); ++step) {
		Pass(1s);
		CheckLog();
		if (isHome()) {
			Pass(kRest);
			if (isHome())
				return CheckBalances();
		}
		if (IsOnScreen(MenuNames::Title) && IsShown("playedBeforeBtn"))
			ComeAsSomebodyNew();
		const auto wayOut = OneIn(4) ? std::nullopt : ChoosePoint("leave by", Choices(IsWayOut), tried);
		if (wayOut)
			ClickAt(*wayOut, PointerButton::Left);
		else if (const auto* speech = Scenes::Find<MessageDisplay>(); speech && speech->HasMessages())
			ClickAt(kBesideTheCards, PointerButton::Left);
		else
			Tap(Key::Escape);
	}
	if (!HasFailure())
		ADD_FAILURE() << "There is no way back to the main menu";
}

// After a log-out, or when the account is gone.
void CarelessPlayer::ComeAsSomebodyNew()
{
	StartAgain();
	WaitForScreen(MenuNames::Title);
	SignIn(SignUp(fmt::format("Tester{}", deeds)));
	PlayToMainMenu();
}

void CarelessPlayer::GoOut()
{
	static const std::vector<std::string_view> kWays[] = {{}, {"storeBtn"},
		{"MainMenu/playBtn", "multiplayerToggle", "rankedGameMode"},
		{"MainMenu/playBtn", "adventureToggle", "lunetsAdventureMode"},
		{"MainMenu/playBtn", "adventureToggle", "lancersAdventureMode"}};
	for (const std::string_view place : kWays[random->Next(int(std::size(kWays)))]) {
		Pass(3s);
		const SceneObject* object = Survey::Find(place);
		const auto point = object ? Survey::PointToPress(*object) : std::nullopt;
		if (!point)
			return;
		Diary::Note(fmt::format("goes out by {}", place));
		ClickAt(*point, PointerButton::Left);
	}
}

void CarelessPlayer::CheckBalances()
{
	const Vessa::Wallet held = Services().Get<Local::Bank>().WalletsOf(Player().ID()).Read("Currencies");
	for (const PlayerCurrency* shown : Scenes::FindAll<PlayerCurrency>()) {
		if (!shown->currency)
			continue;
		const auto* amount = held.Find(shown->currency->name);
		EXPECT_EQ(shown->text->GetText(), LocalizationManager::Instance().FormatInt(amount ? *amount : 0))
			<< shown->currency->name;
	}
}

void CarelessPlayer::CheckLog()
{
	for (const LogEntry& entry : std::exchange(log->entries, {})) {
		const bool isExpected = IsRefusal(entry) || (trouble->Lingers() && IsAboutConnection(entry));
		if (entry.severity >= LogSeverity::Error && !isExpected)
			ADD_FAILURE() << "Logged: " << entry.message << " (" << entry.context << ")";
	}
}
