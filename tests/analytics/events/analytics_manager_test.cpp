/*
 * Calls the event functions of AnalyticsManager one after another and compares what comes out of
 * QMAnalytics, written as plain text, with the expected columns. Two line writers, one per service
 * filter, append to the same list, which Sent() empties. The collector is registered beside them
 * and posts through a transport that answers only on demand. The manager keeps match, turn and
 * tutorial state between calls and asks the fake host for the rest, so the order of the calls
 * within a test is part of what is tested.
 */
#include "analytics/analytics.h"
#include "analytics/collector/collector.h"
#include "analytics/events/analytics_manager.h"
#include "common/basics/strings.h"
#include "data/card_id.h"
#include "engine/system/device.h"
#include "engine/system/files.h"
#include "engine/system/guid.h"
#include "engine/system/preferences.h"
#include "engine/system/user_folders.h"
#include "simbridge/model/player_info.h"
#include "support/support.h"

#include <gmock/gmock.h>

using namespace AnalyticsManager;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Lines = std::vector<std::string>;

namespace {

constexpr CardId kCard = CardId::PinkPlimp;
// Days from the Unix epoch to the day of kTestStart, the unit in which the last reported day is
// stored under "retldp".
constexpr int kTestStartDay = 20526;

// Each answer is fixed and differs from the others, so a column shows which question filled it: 5
// turns up as card_number, 6 as ranked_win_streak, 77 as runid. The fixture keeps a pointer to the
// host, so a test can change its settings while the manager is using it.
struct FakeHost : AnalyticsHost {
	AnalyticsSettings Settings() const override { return settings; }
	// One hour after the start, so a search begun at kTestStart + 100ms has lasted 3599.9 seconds
	// and is sent as 3599.
	DateTime OnlineTime() const override { return kTestStart + 1h; }
	std::string NoVessaId() const override { return "guest"; }
	std::string LanguageTag() const override { return "pt-BR"; }
	int GetCardCount(CardId card) const override { return card == kCard ? 5 : 0; }
	int64_t RankedWinStreak() const override { return 6; }
	int AdventureChoiceCount() const override { return 77; }

	AnalyticsSettings settings;
};

// Writes each event as "name a=1 b=2", after a mark for the way by which it came.
template <AnalyticsServiceFilter filter>
struct LineWriter : AnalyticsService {
	// The filter goes into the service itself, which is how an event such as LevelAchieved reaches
	// the marketing writer and not the other.
	explicit LineWriter(Lines& lines) : lines(lines) { serviceFilter = filter; }

	void SendDataEventWithID(AnalyticsGroupSettings, const std::string&, AnalyticsData& data) override
	{
		// Base events stay bare, so an expected line without a mark also says that the event did
		// not come through the marketing writer.
		Write(filter == AnalyticsServiceFilter::Marketing ? "[marketing] " : "", data);
	}

	void SendAttributionEvent(AnalyticsGroupSettings, const std::string&, AnalyticsData& data) override
	{
		Write("[attribution] ", data);
	}

	void Write(const std::string& mark, const AnalyticsData& data)
	{
		// The reference stays valid while the columns are added, because nothing else is appended
		// to the list before the loop ends.
		std::string& line = lines.emplace_back(mark + data.EventName);
		// Columns are written in the order in which the event holds them, so a change of that
		// order fails the tests too.
		for (const auto& [name, value] : data.EventData)
			line += " " + name + "=" + value;
	}

	// Refers to the fixture's list and is shared by both writers; this keeps the lines of one call
	// in the order of sending, whichever service got them.
	Lines& lines;
};

// Holds every request until it is told to answer.
struct HeldTransport : WebTransport {
	Task<WebResponse> Send(WebRequest request, CancellationToken) override
	{
		// The request is kept so that a test can count the requests and read their headers.
		requests.push_back(std::move(request));
		// Every request gets the task of the one answer, so a single SetResult answers all of
		// them.
		return answer.GetTask();
	}

	std::vector<WebRequest> requests;
	TaskCompletionSource<WebResponse> answer;
};

class GameEvents : public testing::Test {
protected:
	GameEvents()
	{
		// Retention counts local days, so the tests begin in UTC, where the local day starts at
		// kTestStart itself.
		SetTimeZone("UTC0");
		SetHost(host);
		Web::SetTransport(transport);
		collector->settings.host = "http://collector";
		QMAnalytics::AddService(std::make_shared<LineWriter<AnalyticsServiceFilter::Base>>(lines));
		QMAnalytics::AddService(std::make_shared<LineWriter<AnalyticsServiceFilter::Marketing>>(lines));
		QMAnalytics::AddService(collector);
		// The store given here comes back in the store column of StartSession.
		QMAnalytics::Initialise(Common::Store::Google, FileIO::DefaultTemporaryStorage(), "guest");
	}

	// The zone belongs to the whole process, and the retention test leaves it at EAST-2, so it is
	// put back for the tests that follow.
	~GameEvents() override { SetTimeZone("UTC0"); }

	// Takes a POSIX zone, in which the sign is reversed: "EAST-2" is two hours ahead of UTC. The C
	// library needs tzset to take up the changed variable.
	static void SetTimeZone(const char* zone)
	{
		setenv("TZ", zone, 1);
		tzset();
	}

	// Those since the last call, with a bar between two.
	std::string Sent() { return Strings::Join(std::exchange(lines, {}), " | "); }

	// Moves the clock to a time relative to kTestStart, negative for earlier, runs one check and
	// gives what it sent. The preferences are reloaded after each check, so the next one has to
	// rely on what was stored.
	std::string RetentionAt(TimeSpan sinceStart)
	{
		Clock::SetUtcNow(kTestStart + sinceStart);
		CheckAndSendRetentionEvents();
		Preferences::Reload();
		return Sent();
	}

	const std::shared_ptr<FakeHost> host = std::make_shared<FakeHost>();
	const std::shared_ptr<HeldTransport> transport = std::make_shared<HeldTransport>();
	const std::shared_ptr<QMAnalytics_Redshift> collector = std::make_shared<QMAnalytics_Redshift>();
	Lines lines;
};

// The comma operator runs the call to its end before Sent() collects the lines. Lines left over
// from an earlier call would be collected too, so this also proves that unchecked calls in
// between, such as UseAbility, sent nothing.
#define EXPECT_SENDS(call, expected) EXPECT_EQ((call, Sent()), expected)

TEST_F(GameEvents, AMatchCarriesItsContextFromEventToEvent)
{
	// RankedDuel is reported with the bucket "ranked" and the host's win streak. The match id
	// given last is remembered, and Veto below sends it without being told.
	EXPECT_SENDS(Matchmaking(true, kTestStart + 100ms, "bo", 4, GameType::RankedDuel, "m1"),
		"matchmaking has_joined=true search_seconds=3599 opponent_id=bo rank=4 game_type=RankedDuel bucket=ranked "
		"ranked_win_streak=6 game_id=m1");
	EXPECT_SENDS(Veto("Mire", "true"), "veto game_id=m1 map_name=Mire was_vetoed=true");
	EXPECT_SENDS(SkipIntro(), "skipIntro");

	// Counted before the match begins. GameEnd below reports one ability although UseAbility is
	// called twice, so StartGame has to set the count back to zero.
	UseAbility();
	// The new match id replaces m1 and is carried by the match events from here on.
	EXPECT_SENDS(StartGame("m2", 9, "bo", "Harrow", "Lunet", "duel", "camp", "step", true, "Mire", "fog"),
		"StartGame game_id=m2 game_index=9 opponent_id=bo player1_hero=Harrow player2_hero=Lunet game_mode=duel campaign=camp "
		"campaign_step=step going_first=true map_name=Mire effects=fog");
	EXPECT_SENDS(DeckInfo(Guid(), "Mine", "Harrow", kCard, 3, "back", "pet", "plinth"),
		"playerdeckinfo game_id=m2 deck_id=00000000-0000-0000-0000-000000000000 deck_name=Mine hero=Harrow card_id=PinkPlimp "
		"card_quantity=3 card_back=back pet=pet platform=plinth");
	EXPECT_SENDS(Mulligan(kCard, false), "Mulligan game_id=m2 card_id=PinkPlimp was_mulligan=false");
	// No turn has started in this match, so turn and action number are both -1.
	EXPECT_SENDS(DrawCard("X"), "drawcard game_id=m2 turn=-1 action_number=-1 card_id=X");

	// The round and turn index set here and the action number set next appear in each event of the
	// action, none of which takes them as arguments.
	PlayerStartedTurn(3, 1);
	SetTurnAction(8);
	const std::string place = " game_id=m2 round_number=3 turn_index=1 action_number=8 ";
	EXPECT_SENDS(StartTurnAction("Play"), "StartTurnAction" + place + "action_type=Play");
	EXPECT_SENDS(PlayCard(ObjectId(12), kCard), "PlayCard" + place + "card_object_id=12 card_id=PinkPlimp");
	EXPECT_SENDS(CreatePlimp(ObjectId(13), kCard), "CreatePlimp" + place + "plimp_object_id=13 card_id=PinkPlimp");
	EXPECT_SENDS(
		CreateMonkey(ObjectId(14), kCard, 2), "CreateMonkey" + place + "monkey_object_id=14 card_id=PinkPlimp position_index=2");
	// Detailed variable changes are sent only while the host is in debug mode; the same call gives
	// a line as soon as the flag is set.
	EXPECT_SENDS(VariableChanged("Set", ObjectId(14), VariableId::MaxAmmo, 4, 6, 2), "");
	host->isDebug = true;
	// The columns do not follow the arguments: 4, 6, 2 are sent as previous value 4, change 2 and
	// current value 6.
	EXPECT_SENDS(VariableChanged("Set", ObjectId(14), VariableId::MaxAmmo, 4, 6, 2),
		"VariableChanged" + place +
			"variable_change_type=Set variable_owner=14 variable_name=MaxAmmo previous_value=4 change=2 currentValue=6");
	EXPECT_SENDS(EndTurnAction("Play"), "EndTurnAction" + place + "action_type=Play");
	// The turn column takes the round, 3, and not the turn index, 1. The action number is -1 once
	// the action has ended.
	EXPECT_SENDS(DrawCard("X"), "drawcard game_id=m2 turn=3 action_number=-1 card_id=X");

	UseAbility();
	EXPECT_SENDS(UseHeroAbility("Harrow", 2, "none"), "UseHeroAbility game_id=m2 hero=Harrow ability=2 target=none");
	EXPECT_SENDS(TurnEnd(1, 2, 3, 4, 5, 6, 7),
		"TurnEnd game_id=m2 round_number=3 turn_index=1 gold=1 hand_size=2 plimps_on_field=3 monkeys_on_field=4 plimptonium=5 "
		"remaining_ammo=6 defender_ammo=7");
	// The numbers are reordered on the way: after plimps 2 and monkeys 3 the arguments are
	// plimptonium 4, hp 5 and gold 6, while the event lists gold, hp, plimptonium.
	EXPECT_SENDS(GameEnd("bo", 2, 3, 4, 5, 6, "win", 7),
		"GameEnd game_id=m2 opponent_id=bo plimps_on_field=2 monkeys_on_field=3 gold=6 hp=5 plimptonium=4 "
		"number_of_abilities_used=1 win_loss_quit_draw=win xp_earnt=7");
	// The end of the game does not clear the match id, so a score reported afterwards still
	// belongs to m2.
	EXPECT_SENDS(BossBattleScore(1, 2, 3, "e"), "bossscore score=1 tier=2 stage=3 game_id=m2 event_id=e");

	// RankedSeason goes under its own name as bucket and gets -1 instead of the host's streak of
	// 6.
	EXPECT_SENDS(Matchmaking(false, kTestStart, "", 0, GameType::RankedSeason, ""),
		"matchmaking has_joined=false search_seconds=3600 opponent_id= rank=0 game_type=RankedSeason bucket=RankedSeason "
		"ranked_win_streak=-1 game_id=");
	// A search without a start time counts as 0 seconds rather than as the span since the default
	// time, and a missing game type leaves both of its columns blank.
	EXPECT_SENDS(Matchmaking(false, {}, "", 0, std::nullopt, ""),
		"matchmaking has_joined=false search_seconds=0 opponent_id= rank=0 game_type= bucket= ranked_win_streak=-1 game_id=");
}

// A completed step leaves its id behind, and the next task takes its own id from that, counted up
// by one, instead of from its argument.
TEST_F(GameEvents, TutorialProgressCountsTowardsTheNextStep)
{
	Context().match_id = "m";
	EXPECT_SENDS(PopupSummoned("Hello", 3), "PopupSummoned game_id=m message=Hello message_id=3");
	EXPECT_SENDS(TutorialComplete("T"), "tutorialComplete tutorial_id=T");
	EXPECT_SENDS(TutorialStepComplete("T", "A_Step1_Step9"),
		"tutorialStepsComplete tutorial_id=T tutorial_task_id=A_Step1_Step9 game_id=m");
	// Only the number after the last "Step" is raised: A_Step1_Step9 becomes A_Step1_Step10, with
	// Step1 untouched. The argument "given" is not sent, and the event has the same name as that
	// of a finished step.
	EXPECT_SENDS(TutorialTaskComplete("T", "given", "Pop", 1, 2),
		"tutorialStepsComplete tutorial_id=T tutorial_task_id=A_Step1_Step10 tutorial_task_name=Pop current_progress=1 "
		"target_progress=2 game_id=m");

	// Stored ids that cannot be counted up are sent unchanged: A_StepX has no number after "Step",
	// and Battle1 has no "Step" at all. The argument is used in the first row only.
	for (const auto& [stored, sent] : AnalyticsColumns{{"", "given"}, {"A_StepX", "A_StepX"}, {"Battle1", "Battle1"}}) {
		TaskIDUpdated(stored);
		TutorialTaskComplete("T", "given", "Pop", 1, 2);
		// The spaces on both sides make this match the whole value and not just its beginning.
		EXPECT_THAT(Sent(), testing::HasSubstr(" tutorial_task_id=" + sent + " "));
	}
}

TEST_F(GameEvents, TheServersChecks)
{
	EXPECT_SENDS(DeckValidationFailed("ann", "short", GameType::Training, "m"),
		"deckvalidationfailed player_id=ann reason=short game_type=Training match_id=m");
	// Each card in the list gives an event of its own, so two cards make two lines, and the second
	// is compared in full.
	DeckCountValidationFailed("ann", {{CardId::EmptyCard, {}}, {kCard, {3, 1}}}, true, GameType::Training, "m");
	ASSERT_THAT(lines, SizeIs(2));
	// Takes the second line and empties the list in one step, so that the checks below start with
	// none.
	EXPECT_EQ(std::exchange(lines, {})[1],
		"deckcountvalidationfailed player_id=ann was_enforced=true card_id=PinkPlimp cards_in_deck=3 cards_owned=1 "
		"game_type=Training match_id=m");

	using enum SetupRemoval::Kind;
	const GameInfo game = {GameType::Adventure, CampaignId::Campaign1, CampaignStepId::Act2};
	// The first pair is spelled out to give the list its element type, to which the braced ones
	// are converted. The kind of removal decides the event's name and leaves the columns the same.
	for (const auto& [kind, name] :
		{std::pair(HackedHeroVariableOverrides, "hackherovariables"), {HackedConsumableIds, "hackconsumables"},
			{HackedMatchEffectIds, "hackmatcheffects"}, {HackedOpponentMatchEffectIds, "hackOpponentMatcheffects"}}) {
		EXPECT_SENDS(SetupTrimmed("ann", game, {.kind = kind, .removed = "it"}),
			std::string(name) + " player_id=ann game_type=Adventure campaign_id=Campaign1 step_id=Act2 removed=it");
	}
}

TEST_F(GameEvents, TheMenus)
{
	// A match id is set although most menu events leave it out; of the events here, only
	// SpendCurrency and AdventureLifeLoss carry it.
	Context().match_id = "m";
	EXPECT_SENDS(MenuNavigation("a", "b", "open"), "MenuNavigation prior_page=a current_page=b direction=open");
	EXPECT_SENDS(OpenPopup("a", "b"), "openPopup popup_name=a menu=b");
	EXPECT_SENDS(SetLanguage("Thai"), "setLanguage language=Thai");
	EXPECT_SENDS(SetResolution(1, 2, true), "setResolution width=1 height=2 fullscreen=true");
	EXPECT_SENDS(SetAvatar("a"), "SetAvatar avatar=a");
	EXPECT_SENDS(SelectCosmetic("a", "b", "c", "d", "e"),
		"selectCosmetic deck_name=a deck_id=b cosmetic_type=c previous_cosmetic=d cosmetic=e");
	EXPECT_SENDS(CardCrafted("a", "b", 1, 2, 3, 4, "c", 5),
		"CardCrafted card_name=a currency=b card_cost=1 currency_starting=2 currency_remaining=3 card_number=4 from=c "
		"no_crafted=5");
	EXPECT_SENDS(SpendCurrency("a", "b", 1, true, 2, 3, 4),
		"SpendCurrency game_id=m from_where=a currency=b amount_spent=1 was_success=true currency_remaining=2 quantity=3 "
		"unit_cost=4");
	EXPECT_SENDS(RefreshDailyRewards(true, false), "refreshDailyRewards watched_ad=true ad_success=false");
	// Reaches the marketing writer alone, so no second line is expected.
	EXPECT_SENDS(LevelAchieved(2), "[marketing] LevelAchieved level=2");
	EXPECT_SENDS(RankUp(1, 2, 3), "rankup season_id=1 tier=2 innertier=3");
	EXPECT_SENDS(RerollQuest("a"), "RerollQuest quest_name=a");
	EXPECT_SENDS(CompleteQuest("a"), "CompleteQuest quest_name=a");
	EXPECT_SENDS(CompleteFeat("a"), "CompleteFeat feat_name=a");
	EXPECT_SENDS(AdventureDeckSelected("a", "b", 1), "adventureDeck deck=a hero=b runid=1");
	// The run id comes from the host's choice count, 77, and the argument 1 is the choice number.
	// AdventureDeckSelected above sends its own argument as run id instead.
	EXPECT_SENDS(AdventureChoiceProvided("a", "b", 1), "adventureChoiceProvided type=a choice=b choice_number=1 runid=77");
	EXPECT_SENDS(AdventureChoiceSelected("a", "b", 1), "adventureChoiceSelected type=a loot=b choice_number=1 runid=77");
	EXPECT_SENDS(
		AdventureLifeLoss(3, 1, 2, 4), "adventureLifeLost before_life=3 lost_life=1 new_life=2 stage=4 runid=77 game_id=m");
	EXPECT_SENDS(AdventureComplete("won", 1), "adventureComplete winloss=won stagescomplete=1 runid=77");
}

TEST_F(GameEvents, ALevelUpReportsEachItemAndCardsAlsoAsCrafted)
{
	// The entry with amount 0 gives no event. PinkPlimp gives a gain and a CardCrafted whose price
	// columns are -1 and whose card_number is the host's 5; NoCard gives only the gain. The empty
	// second group adds nothing.
	LevelUpAnalytics(HeroId::Lunet, {{{"Cards", {{"PinkPlimp", 2}, {"EvenMoreSpikes", 0}, {"NoCard", 1}}}}, {}});
	// Without a hero the source becomes "Player Level Up". Under "Misc" even the name of a card is
	// not reported as crafted.
	LevelUpAnalytics(HeroId::None, {{{"Misc", {{"PinkPlimp", 3}}}}});
	EXPECT_THAT(lines,
		ElementsAre("GainCurrency game_id= from_where=Hero Level Up currency=PinkPlimp currency_type=Cards amount_gained=2",
			"CardCrafted card_name=PinkPlimp currency=none card_cost=-1 currency_starting=-1 currency_remaining=-1 card_number=5 "
			"from=Hero Level Up no_crafted=2",
			"GainCurrency game_id= from_where=Hero Level Up currency=NoCard currency_type=Cards amount_gained=1",
			"GainCurrency game_id= from_where=Player Level Up currency=PinkPlimp currency_type=Misc amount_gained=3"));
}

TEST_F(GameEvents, TheInstallationAndItsSaves)
{
	// Written before the events that need it, so that DeviceModel reports this id and not one of
	// the machine's own.
	Files::Write(Files::Join(UserFolders::Persistent(), "device-id"), AsBytes("00112233445566778899aabbccddeeff"));
	EXPECT_SENDS(SendVessaAttributionEvent(),
		"[attribution] attribution provider_id=guest ad_id=9dc6d712ce7610d90f760d878c97cbdf "
		"attribution_id=fececa7f5911db7812d69609b40bce80 appid=21 skuid=2103");
	// One call gives two events: the session with its columns, and a bare login for marketing.
	EXPECT_SENDS(StartSession(),
		"StartSession game_version=1922 platform=LinuxPlayer client_version=" + AppFacts::VersionText() +
			".1922 is_staging=false sku_id=2103 country=pt-BR store=Google novessaid=guest | [marketing] login");
	DeviceModel();
	// Model name, memory and processor depend on the machine running the test, so only their form
	// is checked. The pattern has to match the whole text, which still fixes the set and order of
	// the columns.
	EXPECT_THAT(Sent(),
		testing::MatchesRegex("DeviceModel device_id=00112233445566778899aabbccddeeff new_device_id= model_name=[^A-Z]+ "
							  "system_memory_size=[0-9]+ processor_count=[0-9]+ processor_frequency=[0-9]+ "
							  "graohics_device_name=unknown graphics_memory_size=0 graphics_shader_level=0"));

	// A save without a time leaves its time column blank instead of showing the default date.
	EXPECT_SENDS(ChoseLocalSave({"ann", kTestStart}, {}),
		"saveConflict local_data_id=ann remote_data_id= remote_Data_time= local_data_time=03/14/2026 00:00:00 savechosen=local "
		"auto_selected=false");
	EXPECT_SENDS(ChoseCloudSave({}, {"bo", kTestStart + 1h}, true),
		"saveConflict local_data_id= remote_data_id=bo remote_Data_time=03/14/2026 01:00:00 local_data_time= savechosen=cloud "
		"auto_selected=true");
	EXPECT_SENDS(
		ReportIncompatibleDataVersion("2.0", "1.0", "play"), "dataversionmissm dataversion=2.0 clientversion=1.0 source=play");
	EXPECT_SENDS(NetworkException("down"), "NetworkException exception=down");
}

// Each first-time step is sent twice: to marketing with its values as separate columns, and as a
// summary with the values joined into one.
TEST_F(GameEvents, OnlySigningInNamesTheUserInTheSummaryOfAFirstTime)
{
	EXPECT_SENDS(FirstTimeUserExperience("first_open"),
		"[marketing] ftue_first_open | marketingEvents event_name=first_open event_values=");
	// Values are joined as name:value with # between them. For signed_in the user id is taken out
	// of that text and gets a column of its own.
	EXPECT_SENDS(FirstTimeUserExperience("signed_in", {{"by", "mail"}, {"userId", "ann"}, {"age", 30}}),
		"[marketing] ftue_signed_in by=mail userId=ann age=30 | "
		"marketingEvents event_name=signed_in event_values=by:mail#age:30 userId=ann");
	// For other steps the user id is dropped from the summary altogether, while the marketing
	// event keeps it.
	EXPECT_SENDS(FirstTimeUserExperience("other", {{"userId", "ann"}}),
		"[marketing] ftue_other userId=ann | marketingEvents event_name=other event_values=");
}

TEST_F(GameEvents, RetentionIsReportedOnceOnTheChosenLocalDays)
{
	// A first day that cannot be read counts as none, so the check starts over with day 0.
	Preferences::SetString("retfdp", "damaged");
	EXPECT_EQ(RetentionAt(0h), "[marketing] retention_000 | retention day=0 novessaid=guest");
	EXPECT_EQ(RetentionAt(23h), "");
	// With the clock still at 23 hours, local time is now 01:00 of the next day, so the same
	// moment reports day 1. This shows that days are counted at local midnight and not in spans of
	// 24 hours.
	SetTimeZone("EAST-2");
	EXPECT_EQ(RetentionAt(23h), "[marketing] retention_001 | retention day=1 novessaid=guest");
	// Day 2 is not among the chosen days, so nothing is sent, but it is stored as the last day
	// seen.
	EXPECT_EQ(RetentionAt(2 * 24h), "");
	EXPECT_EQ(Preferences::GetInt("retldp"), kTestStartDay + 2);
	EXPECT_EQ(RetentionAt(7 * 24h), "[marketing] retention_007 | retention day=7 novessaid=guest");
	// Day 8 sends nothing either and, unlike day 2, leaves the stored day at 7. The same moment
	// can then still report it once the settings are changed below.
	EXPECT_EQ(RetentionAt(8 * 24h), "");
	EXPECT_EQ(Preferences::GetInt("retldp"), kTestStartDay + 7);

	host->settings.retention = {std::nullopt, std::nullopt};
	EXPECT_EQ(RetentionAt(8 * 24h), "[marketing] retention_008 | retention day=8 novessaid=guest");
}

// An hour before the start is the previous local day. Both stored days then become the largest
// 32-bit integer, which no real day can pass, so later checks stay silent even with the clock put
// right.
TEST_F(GameEvents, AClockSetBackEndsRetentionForGood)
{
	RetentionAt(0h);
	EXPECT_EQ(RetentionAt(-1h), "");
	EXPECT_EQ(Preferences::GetString("retfdp"), "2147483647");
	EXPECT_EQ(Preferences::GetInt("retldp"), 2147483647);
	EXPECT_EQ(RetentionAt(24h), "");
}

// A flush starts when the queue reaches 100 events: 99 start none, the next one does. While that
// request is unanswered, another 100 only make the queue longer.
TEST_F(GameEvents, ALongQueueStartsOneFlushAtATimeInThePlayersName)
{
	const auto send = [](int count) {
		while (count-- > 0)
			SkipIntro();
	};
	QMAnalytics::SetEventsEnabled(true);
	LoadPlayer({"kid", "token", true});
	send(99);
	EXPECT_THAT(transport->requests, IsEmpty());
	send(1);
	ASSERT_THAT(transport->requests, SizeIs(1));
	// The third value given to LoadPlayer becomes the donottrack header, and the second the
	// session id.
	EXPECT_EQ(transport->requests[0].headers.Get("donottrack"), "1");
	EXPECT_EQ(transport->requests[0].headers.Get("qm-sessionid"), "token");
	EXPECT_EQ(transport->requests[0].headers.Get("qm-skuid"), "2103");

	send(100);
	transport->answer.SetResult(WebResponse{.status = 204});
	// Gives the code waiting for the answer some frames to run. The answer alone starts no second
	// request, although events are still queued.
	StepFrames(5);
	EXPECT_THAT(transport->requests, SizeIs(1));
	EXPECT_EQ(*collector->EventQueue().front().data.Find("userId"), "kid");

	// Half of the queue's limit is long too.
	collector->settings.maxMultiBundle = 1000;
	// Half of 204 is 102, which the 100 events still waiting reach with the two sent below. The
	// bundle setting is raised first so that it cannot start the flush instead.
	collector->settings.maximumQueueLength = 204;
	// The same player with the same flag, but for a server: new events carry the server's name as
	// userId, and donottrack is 0.
	LoadServer({"kid", "token", true}, "server-1");
	send(1);
	EXPECT_EQ(*collector->EventQueue().back().data.Find("userId"), "server-1");
	send(1);
	ASSERT_THAT(transport->requests, SizeIs(2));
	EXPECT_EQ(transport->requests[1].headers.Get("donottrack"), "0");
}

} // namespace
