/*
 * Places a short note near the pointer, lets it rise and fade in, and fades it out after a while.
 * Show does not wait for RiseAndFade, so runs can overlap on the same note; the count in
 * notesShown tells an older run to leave it to the newer.
 */
#include "ingame_ui/input/refusal_note.h"

#include "common/localisation/localization_manager.h"
#include "engine/animation/tween.h"
#include "engine/ui/layout.h"
#include "ingame_ui/input/input_controller.h"

namespace {

constexpr float kHeightAboveSheet = 26;
constexpr float kRise = 14;
constexpr float kScreenMargin = 8;
constexpr Timing kAppear = {.seconds = 0.16f, .realTime = true};
constexpr Timing kVanish = {.seconds = 0.25f, .realTime = true};
constexpr TimeSpan kReadingTime = 1400ms;

} // namespace

void RefusalNote::Show(Refusal refusal, float height, const SceneObject* sheet)
{
	reason->SetText(LocalizationManager::Instance().GetText(fmt::format("Refusal.{}", ToString(refusal))));
	note->SetActive(true);
	// Must come before the clamp below, which needs the note's size with the new text.
	Layout::Arrange(*note);

	const Vector2 pointer = InputController::GetInputPosition(false);
	Vector3 wanted = Object().ToLocal({pointer.x, pointer.y, 0}) + Vector3::kUp * height;
	if (sheet && sheet->IsActive())
		wanted.y = std::max(wanted.y, Object().ToLocal(sheet->WorldPosition()).y + kHeightAboveSheet);
	// A canvas 800 wide and a note 200 wide leave 292 to either side. A note that is too wide gets
	// 0, since clamp needs its lower bound not above the upper.
	const float room = std::max(0.0f, (Object().Size().x - note->Size().x) / 2 - kScreenMargin);
	RiseAndFade({std::clamp(wanted.x, -room, room), wanted.y, 0});
}

Task<> RefusalNote::RiseAndFade(Vector3 start)
{
	const int number = ++notesShown;
	note->localPosition = start;
	Tween::Move(*note, start + Vector3::kUp * kRise, kAppear);
	Tween::Fade(*note, 1, kAppear);

	co_await Delay(kReadingTime);
	if (!Exists() || number != notesShown)
		co_return;
	co_await Tween::Fade(*note, 0, kVanish);
	if (Exists() && number == notesShown)
		note->SetActive(false);
}

REGISTER_KINDS(RefusalNote);
