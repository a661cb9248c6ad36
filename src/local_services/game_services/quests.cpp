/*
 * Keeps the daily and weekly quests of an account as one JSON text and serves requests to see,
 * claim and reroll them. Each request begins with Load, which brings the periods up to date, drops
 * quests that no longer fit and fills free slots. That changes only the copy in memory, so each
 * request must end its changes with Save. Claim pays the milestones newly reached by the score,
 * while Reroll swaps one quest for another that is not yet held.
 */
#include "local_services/game_services/quests.h"

#include "common/random/random_sequences.h"
#include "local_services/accounts/secrets.h"
#include "local_services/claims.h"
#include "local_services/economy/economy.h"
#include "local_services/economy/rewards.h"
#include "local_services/game_services/claim_reply.h"
#include "local_services/routes.h"
#include "settings/days_ahead.h"
#include "settings/document/sku.h"
#include "user/stats/stat_wrapper.h"

#include <fmt/core.h>

namespace Local {
namespace {

using Orvel::ActiveQuest;
using Orvel::ActiveQuests;
using Orvel::QuestPeriod;

// Milestones are keyed by percentage, and the one with this key completes the quest.
constexpr int32_t kWhole = 100;

const Orvel::QuestTypeSettings& KindOf(const Orvel::QuestSettings& settings, QuestPeriod period)
{
	return period == QuestPeriod::Daily ? settings.Daily : settings.Weekly;
}

std::vector<ActiveQuest>& SlotsOf(ActiveQuests& quests, QuestPeriod period)
{
	return period == QuestPeriod::Daily ? quests.DailyQuests : quests.WeeklyQuests;
}

DateTime StartOf(const ActiveQuests& quests, QuestPeriod period)
{
	return period == QuestPeriod::Daily ? quests.DailyQuestStartTime : quests.WeeklyQuestStartTime;
}

int64_t MondayBefore(int64_t day)
{
	// Subtracting weekdays gives 0 to 6 days, so a Monday stays and a Sunday goes back 6. Day 0 is
	// Thursday, 1 January 1970: it goes back 3, to day -3.
	const std::chrono::weekday weekday = std::chrono::sys_days(std::chrono::days(day));
	return day - (weekday - std::chrono::Monday).count();
}

// The quest in the pair is a reference into the given quests. It holds only as long as its slot
// list neither grows nor shrinks.
std::pair<ActiveQuest&, QuestPeriod> RequireQuest(ActiveQuests& quests, const std::string& id)
{
	for (const QuestPeriod period : {QuestPeriod::Daily, QuestPeriod::Weekly}) {
		for (ActiveQuest& quest : SlotsOf(quests, period)) {
			if (quest.Id == id)
				return {quest, period};
		}
	}
	throw Refusal("QUEST_NOT_ACTIVE");
}

} // namespace

Quests::Quests(LocalServices& services)
	: database(services.database), settings(*services.Get<Economy>().settings.QuestSettings), bank(services.Get<Bank>())
{
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS quests (
			account TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
			state TEXT NOT NULL))");
	services.routes->Add(Service::Game, "quests/get", [this](const Call& call) { return Get(call); });
	services.routes->Add(Service::Game, "quests/claim", [this](const Call& call) { return Claim(call); });
	services.routes->Add(Service::Game, "quests/reroll", [this](const Call& call) { return Reroll(call); });
}

Json Quests::Get(const Call& call)
{
	const ActiveQuests quests = Load(call);
	// Load may have drawn new quests. Unless they were saved, the next request would draw others
	// than the player was shown.
	Save(call, quests);
	return {{"PlayerQuests", JsonOf(quests)}};
}

Json Quests::Claim(const Call& call)
{
	ActiveQuests quests = Load(call);
	ActiveQuest& quest = RequireQuest(quests, call.Text("QuestId")).first;
	if (quest.HasClaimedRewards)
		throw Refusal(Refusals::kAlreadyClaimed);

	AccountWallets wallets = bank.WalletsOf(call.account);
	// The quest refers into quests, so what TakeReached marks on it is part of the state saved
	// next and of the reply.
	const Wallets due = TakeReached(call, quest, ScoreOf(call, quest));
	Save(call, quests);

	Json reply = ClaimReply(bank.Grant(wallets, due), wallets);
	reply["PlayerQuests"] = JsonOf(quests);
	return reply;
}

int32_t Quests::ScoreOf(const Call& call, const ActiveQuest& quest) const
{
	const Wallet stats = bank.WalletsOf(call.account).Read(WalletKeys::kStats);
	return quest.GetCurrentScore(&stats, settings.GetQuestDetails(quest.Id)->StatKeys);
}

bool Quests::CanBeDone(const Call& call, const std::string& id, const ActiveQuest* underWay) const
{
	const Orvel::QuestDetails& details = *settings.GetQuestDetails(id);
	const auto countsCrafting = [](const std::string& key) { return key.starts_with(ToString(StatType::CraftCard)); };
	// One statistic that does not count crafting is enough for the quest to pass as doable.
	if (!std::ranges::all_of(details.StatKeys, countsCrafting))
		return true;
	// A quest under way needs only the rest: with 10 required and 4 done, the bank is asked about
	// 6 crafts.
	const int64_t done = underWay ? ScoreOf(call, *underWay) : 0;
	return bank.CanCraft(bank.WalletsOf(call.account), details.StatKeys, details.RequiredStatIncrement - done);
}

// A quest without milestones has one, at its end.
Wallets Quests::TakeReached(const Call& call, ActiveQuest& quest, int32_t score)
{
	const Orvel::QuestDetails& details = *settings.GetQuestDetails(quest.Id);
	const auto milestones =
		details.Rewards ? OrderedMap<int32_t, Orvel::RewardTable>{{kWhole, *details.Rewards}} : *details.MilestoneRewards;
	// Remembered so that a claim which adds no milestone can be told apart and refused after the
	// loop.
	const size_t claimedBefore = quest.ClaimedPercentages.size();

	Wallets due;
	for (const auto& [percentage, rewards] : milestones) {
		// Multiplying both sides avoids the rounding of a division. For half of 3, a score of 1
		// gives 100 >= 150 and fails, while 2 gives 200 >= 150 and passes. The 64 bits keep the
		// products from overflowing.
		const bool isReached = int64_t{score} * kWhole >= int64_t{details.RequiredStatIncrement} * percentage;
		// The start time lets the same quest pay again when it is handed out another time.
		const std::string which = fmt::format("{}:{}:{}", quest.Id, quest.StartTime.ticks, percentage);
		// Take comes last because it records the claim. Were it tried first, a milestone not yet
		// reached would be used up without pay.
		if (!isReached || std::ranges::count(quest.ClaimedPercentages, percentage) > 0 ||
			!Claims::Take(database, call.account, "quest", which))
			continue;
		quest.ClaimedPercentages.push_back(percentage);
		AddTo(due, RewardsOf(rewards));
		// Only the milestone at 100 closes the quest and draws the random extras; earlier ones
		// leave it open for further claims.
		if (percentage == kWhole) {
			quest.HasClaimedRewards = true;
			AddTo(due, DrawExtras(details));
		}
	}
	if (quest.ClaimedPercentages.size() == claimedBefore)
		throw Refusal(Refusals::kNothingToClaim);
	return due;
}

Wallets Quests::DrawExtras(const Orvel::QuestDetails& details)
{
	Wallets extras;
	Random random = Secrets::NewRandom();
	// Each key makes its own draw. An item drawn under several keys for the same wallet adds up.
	for (const std::string& key : details.RandomRewards) {
		const Orvel::RandomRewards& extra = *settings.RandomRewards.Find(key);
		for (const std::string& item : TakeRandom(extra.PossibleCurrencies, random, extra.CurrencyPicks))
			extras[extra.WalletId][item] += extra.Count;
	}
	return extras;
}

Json Quests::Reroll(const Call& call)
{
	ActiveQuests quests = Load(call);
	const auto [quest, period] = RequireQuest(quests, call.Text("QuestId"));
	// A daily quest that came in on Tuesday at 15:00 is newer than Tuesday's start and has to
	// stay; from Wednesday's start it may go. A weekly one waits for the next Monday in the same
	// way.
	if (quest.StartTime >= StartOf(quests, period))
		throw Refusal("CANT_REROLL_YET");
	// The old quest is still in its slot while the new one is chosen, so it cannot be drawn again.
	// The assignment then overwrites that slot in place.
	quest = NewQuest(call, quests, period);
	Save(call, quests);
	return {{"PlayerQuests", JsonOf(quests)}, {"NewQuest", JsonOf(quest)}};
}

ActiveQuests Quests::Load(const Call& call)
{
	RequireEnabled(settings.IsEnabled);
	const auto stored = database.One<std::string>("SELECT state FROM quests WHERE account = ?", {call.account});
	ActiveQuests quests = stored ? FromJsonText<ActiveQuests>(*stored) : ActiveQuests();

	// A clock that was set back brings no period again, unless it had been far ahead.
	const TimeSpan offset = settings.DailyUtcOffset;
	// The stored start of the daily period serves as the latest day seen. If it is day 100 and the
	// clock says 99, the day stays 100, provided kMostDaysAhead is at least 1.
	const int64_t latest = DayOf(quests.DailyQuestStartTime, offset);
	int64_t today = DayOf(call.now, offset);
	if (latest <= today + kMostDaysAhead)
		today = std::max(today, latest);
	quests.DailyQuestStartTime = StartOfDay(today, offset);
	quests.WeeklyQuestStartTime = StartOfDay(MondayBefore(today), offset);

	for (const QuestPeriod period : {QuestPeriod::Daily, QuestPeriod::Weekly}) {
		const Orvel::QuestTypeSettings& kind = KindOf(settings, period);
		std::vector<ActiveQuest>& slots = SlotsOf(quests, period);
		// A quest whose rewards were claimed stays even if it could not be done again. One still
		// open goes when the player can no longer craft enough cards for it.
		std::erase_if(slots, [&](const ActiveQuest& quest) {
			return !kind.Quests.contains(quest.Id) || (!quest.HasClaimedRewards && !CanBeDone(call, quest.Id, &quest));
		});
		// A start far in the future would block the reroll until that date came, so it is moved to
		// the present.
		for (ActiveQuest& quest : slots) {
			if (DayOf(quest.StartTime, offset) > today + kMostDaysAhead)
				quest.StartTime = call.now;
		}
		// Each new quest enters its slot before the next is drawn, so that the next draw passes
		// over it. If the settings now have fewer slots, the surplus quests stay.
		while (std::ssize(slots) < kind.Slots)
			slots.push_back(NewQuest(call, quests, period));
	}
	return quests;
}

void Quests::Save(const Call& call, const ActiveQuests& quests)
{
	// The condition on the state spares the write when nothing has changed, as on most repeated
	// looks at the same quests.
	database.Run("INSERT INTO quests VALUES (?1, ?2) ON CONFLICT DO UPDATE SET state = ?2 WHERE state != ?2",
		{call.account, ToJsonText(quests)});
}

ActiveQuest Quests::NewQuest(const Call& call, const ActiveQuests& quests, QuestPeriod period)
{
	Texts others;
	for (const auto& [id, details] : KindOf(settings, period).Quests) {
		if (!quests.Find(id) && CanBeDone(call, id))
			others.push_back(id);
	}

	// Only a player who still has more quests than the settings now have slots can hold them all.
	if (others.empty())
		throw Refusal("NO_OTHER_QUEST");

	Random random = Secrets::NewRandom();
	const std::string id = RandomElementOrDefault(others, random);
	const Texts& keys = settings.GetQuestDetails(id)->StatKeys;
	const Wallet stats = bank.WalletsOf(call.account).Read(WalletKeys::kStats);
	// The sum of the statistics at the start is noted so that earlier play does not count. After
	// the clock was set back, the start of the period is later than now; taking the later of the
	// two keeps the quest from being rerolled within the period it came in.
	return {.Id = id,
		.StartStatScore = Orvel::SumOfStats(&stats, [&](const std::string& key) { return std::ranges::count(keys, key) > 0; }),
		.StartTime = std::max<DateTime>(call.now, quests.DailyQuestStartTime)};
}

} // namespace Local
