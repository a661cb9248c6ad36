/*
 * Reveals a grant: a queue of unlocks, each on its own stage, and then a summary of icons.
 * ShowAsync parses both groups, prepares the summary, fills the queue and calls UpdateRewards,
 * which hides the current stage and starts the next, or shows the summary when the queue is empty.
 * A completed stage, a skip and a failed stage all lead back to UpdateRewards. While buildingCard
 * is set, skipping is refused.
 */
#include "menus/rewards/reward_panel.h"

#include "audio/audio.h"
#include "common/basics/debug.h"
#include "common/localisation/localization_manager.h"
#include "data/rewards.h"
#include "engine/animation/tween.h"
#include "engine/ui/layout_rules.h"
#include "settings/remote/bank_data.h"
#include "user/game.h"
#include "user/wallets/currency_manager.h"
#include "user/zuv_player.h"

REGISTER_KINDS(RewardPanel);

namespace {

constexpr TimeSpan kPauseBetweenSkips = 200ms;
constexpr int kMostColumns = 7;

// So few would look lost on the whole screen.
constexpr int kFewIcons = 4;
constexpr float kScaleOfFewIcons = 1.4f;

// From the middle of an icon to the foot of what is told of it.
constexpr float kTooltipHeight = 92;

// The summary's icons spring up one after another, and all have begun within the longer time.
constexpr TimeSpan kIconInterval = 70ms;
constexpr TimeSpan kAllIconsTime = 500ms;

// As few rows as will do, and those about equally full.
int ColumnsFor(int icons)
{
	// Both divisions round up. 8 icons need (8 + 6) / 7 = 2 rows and then (8 + 1) / 2 = 4 columns,
	// so two rows of 4 and not 7 and 1. No icons give 0 rows, and the answer 1 avoids a division
	// by zero.
	const int rows = (icons + kMostColumns - 1) / kMostColumns;
	return rows > 0 ? (icons + rows - 1) / rows : 1;
}

// Card packs have no limit worth telling. Without the bank's catalogue, none is known.
Task<bool> IsAtLimit(std::string currency)
try {
	const auto player = Game::Player();
	if (!player || std::ranges::count(User::PlayerCurrencyManager::CurrencyNames::AllCurrencies, currency) == 0)
		co_return false;
	const std::optional<int64_t> limit = co_await BankData::GetCurrencyLimit(currency);
	// Reaching the limit exactly already counts: 100 of 100 is at the limit. A currency without a
	// limit never is.
	co_return limit && player->PlayerCurrencyManager->GetCurrency(currency) >= *limit;
} catch (const std::exception& error) {
	QM_VERBOSE(QMDebug::LogWarningFormat("The limit of {} is not known: {}", currency, error.what()));
	co_return false;
}

Task<> MarkIfAtLimit(Ref<RewardItem> item, std::string currency)
{
	// The item may have gone while the limit was being fetched, so it is tested after the wait.
	// Until then the amount stays visible.
	if (co_await IsAtLimit(std::move(currency)) && item)
		item->count->SetText(LocalizationManager::Instance().GetText("Max"));
}

Task<> SpringUp(Ref<SceneObject> icon, TimeSpan delay)
{
	// Shrinking comes before the wait; otherwise the icon would stand there at full size until its
	// turn came.
	icon->localScale = {};
	co_await Delay(delay);
	if (icon)
		Tween::Scale(*icon, Vector3::kOne, {.seconds = 0.28f, .ease = Ease::OutBack, .realTime = true});
}

} // namespace

void RewardPanel::OnCreate()
{
	Listen(confirmButton->onClick, &RewardPanel::CloseRewards);
	Listen(skip->onClick, &RewardPanel::OnSkip);
	Listen(skipAll->onClick, &RewardPanel::OnSkipAll);
}

void RewardPanel::OnUpdate()
{
	// Set anew on each update, because CanSkip also turns true by the mere passing of time.
	skip->interactable = skipAll->interactable = CanSkip();
}

Task<> RewardPanel::ShowAsync(std::string titleKey, RewardGroup::Ptr rewards, RewardGroup::Ptr overpurchaseRewards, bool isIAP)
{
	// Both groups must be parsed before anything below reads them. The panel may be destroyed
	// during these waits, so no widget is touched before the Exists check.
	co_await rewards->ParseAndValidate();
	co_await overpurchaseRewards->ParseAndValidate();
	if (!Exists())
		co_return;

	summaryTitle->SetText(LocalizationManager::Instance().GetText(titleKey));
	// The summary is filled now although it is shown last, because the panel does not keep the
	// groups. ShowSummary only has to animate the rows.
	SetUpSummary(*rewards, isIAP);
	std::ranges::move(UnlocksOf(*rewards, *overpurchaseRewards), std::back_inserter(unlocks));
	ComeUp();
	UpdateRewards();
}

void RewardPanel::OnEscape()
{
	// With a stage up, Escape jumps to the summary, and the next one closes the panel. OnSkipAll
	// still obeys CanSkip, so an Escape that comes too early does nothing.
	if (stage)
		OnSkipAll();
	else
		CloseRewards();
}

bool RewardPanel::CanSkip() const
{
	// Measured from the last UpdateRewards: a second click 150 ms after the first is ignored.
	return !buildingCard && Clock::RealTimeSpan() - lastAdvance > kPauseBetweenSkips;
}

void RewardPanel::OnSkip()
{
	if (CanSkip())
		UpdateRewards();
}

void RewardPanel::OnSkipAll()
{
	if (!CanSkip())
		return;
	// An empty queue sends UpdateRewards straight to the summary, which already holds these
	// rewards.
	unlocks.clear();
	UpdateRewards();
}

void RewardPanel::UpdateRewards()
{
	// The member is emptied at once, so that OnEscape no longer sees a stage when the summary is
	// up. The old stage fades and destroys itself meanwhile.
	if (const Ref<RewardStage> last = std::exchange(stage, nullptr))
		last->Hide();
	lastAdvance = Clock::RealTimeSpan();
	// A closing panel still hides its last stage, but begins nothing new.
	if (closing)
		return;
	if (unlocks.empty())
		return ShowSummary();

	Unlock next = std::move(unlocks.front());
	unlocks.pop_front();
	ShowStage(std::move(next));
}

// One that cannot be shown is passed over; the summary still has its reward.
Task<> RewardPanel::ShowStage(Unlock unlock)
{
	// Set before the stage is made and cleared on both ways out; if it stayed set, the player
	// could not skip any more.
	buildingCard = true;
	try {
		stage = Instantiate(stages[unlock.kind]->Object(), stageContainer).GetComponent<RewardStage>();
		Listen(stage->onCompleted, &RewardPanel::UpdateRewards);
		co_await stage->Show(std::move(unlock));
		buildingCard = false;
	} catch (const std::exception& error) {
		QMDebug::LogErrorFormat("A reward cannot be revealed: {}", error.what());
		buildingCard = false;
		// If the stage had already been made, UpdateRewards hides it before it goes on to the next
		// unlock.
		if (Exists())
			UpdateRewards();
	}
}

void RewardPanel::SetUpSummary(const RewardGroup& rewards, bool isIAP)
{
	const std::vector<RewardEntry> entries = SummaryOf(rewards);
	const float scale = std::ssize(entries) <= kFewIcons ? kScaleOfFewIcons : 1;
	rewardList->localScale = Vector3::kOne * scale;
	// The tooltip moves away as the icons grow: 92 for a full list, 92 * 1.4 = 128.8 for up to
	// four icons.
	tooltip->offset = {0, kTooltipHeight * scale, 0};
	Ref<Grid>(rewardContainer->Object().GetComponent<Grid>())->columns = ColumnsFor(int(entries.size()));
	rewardContainer->Clear();
	for (const RewardEntry& entry : entries) {
		auto& item = rewardContainer->Add<RewardItem>();
		item.Init(entry, RewardUtils::ShowIn(tooltip));
		// This follows Init, because it overwrites the number that Init has set.
		if (entry.currency && !isIAP)
			MarkIfAtLimit(item, entry.currency->name);
	}
}

void RewardPanel::ShowSummary()
{
	skip->Object().SetActive(false);
	skipAll->Object().SetActive(false);
	summaryAnimator->SetBool("Show", true);

	const auto& icons = rewardContainer->Rows();
	const int count = int(icons.size());
	// Many icons shorten the interval: 5 keep 70 ms, since 500 / 5 = 100 is longer, while 20 get
	// 25 ms and the last starts at 500 ms. With no icons the loop body, and so the division, is
	// not reached.
	for (int index = 0; index < count; ++index)
		SpringUp(icons[index], std::min(kIconInterval, kAllIconsTime / count) * (index + 1));
}

void RewardPanel::CloseRewards()
{
	if (!BeginClosing())
		return;
	Audio::PlayClick();
	tooltip->Hide();
	summaryAnimator->SetBool("Show", false);
}
