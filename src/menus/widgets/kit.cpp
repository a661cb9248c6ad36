/*
 * Small widgets that the menus share. Callers hand them values, and the bar and the countdown then
 * carry on by themselves in OnUpdate: one glides to its target, the other rewrites its text as the
 * seconds pass. Numbers in pips, bars and prices are grouped for the player's language.
 */
#include "menus/widgets/kit.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/rewards.h"
#include "menus/framework/menu.h"
#include "settings/game_time.h"

#include <fmt/format.h>

namespace {

// Of the whole bar, in a second.
constexpr float kGlideSpeed = 2.5f;

const Color kEnoughColor = {1, 0.957f, 0.863f};
const Color kTooLittleColor = {1, 0.616f, 0.561f};

std::string Grouped(int64_t number)
{
	return LocalizationManager::Instance().FormatInt(number);
}

} // namespace

void BackButton::OnCreate()
{
	Listen(Ref<Button>(Object().GetComponent<Button>())->onClick, [this] {
		Audio::PlayClick();
		Ref<Menu>(Object().FindAbove<Menu>())->CloseAsync();
	});
}

void NotificationPip::Show(std::string message)
{
	text->SetText(std::move(message));
	Show();
}

void NotificationPip::ShowCount(int64_t count)
{
	text->SetText(Grouped(count));
	// A count of zero or less hides the pip.
	Object().SetActive(count > 0);
}

void ItemList::Clear()
{
	// The list is emptied first, and rows that are gone already are skipped.
	for (const Ref<SceneObject>& old : std::exchange(rows, {})) {
		if (old)
			old->Destroy();
	}
	if (emptyNote)
		emptyNote->SetActive(true);
}

SceneObject& ItemList::Add()
{
	SceneObject& copy = Instantiate(*row, &Object());
	rows.push_back(&copy);
	copy.SetActive(true);
	if (emptyNote)
		emptyNote->SetActive(false);
	return copy;
}

void ProgressBar::Show(int64_t reached, int64_t needed)
{
	// 3 of 4 fills 0.75. A need of zero gives an empty bar instead of a division by zero.
	Show(needed > 0 ? float(reached) / float(needed) : 0.f, fmt::format("{}/{}", Grouped(reached), Grouped(needed)));
}

void ProgressBar::Show(float fraction, std::string text)
{
	fraction = std::clamp(fraction, 0.f, 1.f);
	// The first value, or one for a bar that is not running, is set at once. Later ones leave the
	// fill to OnUpdate.
	if (!target || !IsRunning())
		fill->fillAmount = fraction;
	target = fraction;
	value->SetText(std::move(text));
}

void ProgressBar::ShowAtOnce(float fraction, std::string text)
{
	// Without a target, Show sets the fill directly.
	target.reset();
	Show(fraction, std::move(text));
}

void ProgressBar::OnUpdate()
{
	const float step = kGlideSpeed * Clock::UnscaledDeltaTime();
	// A frame of 0.02 s allows a step of 0.05, so a fill of 0.2 with target 0.9 moves to 0.25.
	// Within one step of the target it lands exactly on it.
	if (target)
		fill->fillAmount = std::clamp(*target, fill->fillAmount - step, fill->fillAmount + step);
}

void Price::Show(const CurrencyObject& currency, int64_t cost, Means means)
{
	ResourceLoader::LoadSpriteFromSpriteReference(currency.icon, icon.Get());
	amount->SetText(Grouped(cost));
	amount->color = means == Means::Enough ? kEnoughColor : kTooLittleColor;
}

void Countdown::Start(DateTime until, Wording newWording)
{
	end = until;
	wording = newWording ? std::move(newWording) : ZuvTimeUtil::FormatTimeHHMMSS;
	// Makes the next update write the text even if the second is the same.
	shownSeconds.reset();
}

void Countdown::OnCreate()
{
	Listen(LocalizationManager::Instance().OnLanguageChanged, [this] { shownSeconds.reset(); });
}

void Countdown::OnUpdate()
{
	if (!end)
		return;
	const TimeSpan left = std::max(*end - ZuvTimeUtil::OnlineTime(), TimeSpan{});
	const int64_t seconds = left / 1s;
	// 4.9 s and 4.1 s both count as 4, so the text is written once for them. The end is written
	// regardless.
	if (std::exchange(shownSeconds, seconds) != seconds || left == TimeSpan{})
		Ref<QM_TextUI>(Object().GetComponent<QM_TextUI>())->SetText(wording(left));
	if (left > TimeSpan{})
		return;
	// Stopped before the event, so that a listener can Start it again, as StoreDealDaily does.
	Stop();
	onEnded();
}

REGISTER_KINDS(BackButton, NotificationPip, ItemList, ProgressBar, Price, Countdown);
