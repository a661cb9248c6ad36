/*
 * Plays motions on one property and writes the result to the scene. Play copies a clip's matching
 * motions, Advance moves their clocks and blends from start to end value, and Show does the
 * writing and notes the value in current. Offset, turn and scale are relative to the pose kept at
 * construction; the other properties take their values outright.
 */
#include "engine/animation/channel.h"

#include "engine/graphics/image.h"
#include "engine/ui/canvas_group.h"

namespace {

// Null when the object has nothing with that property.
float* NumberOf(const SceneObject& object, MotionProperty property)
{
	if (property == MotionProperty::Fill) {
		auto* image = object.GetComponent<Image>();
		return image ? &image->fillAmount : nullptr;
	}
	if (auto* group = object.GetComponent<CanvasGroup>())
		return property == MotionProperty::Grey ? &group->grey
			: property == MotionProperty::Flash ? &group->flash
												: &group->alpha;
	auto* graphic = object.GetComponent<Graphic>();
	return graphic && property == MotionProperty::Alpha ? &graphic->color.a : nullptr;
}

Color* TintOf(const SceneObject& object)
{
	if (auto* graphic = object.GetComponent<Graphic>())
		return &graphic->color;
	auto* group = object.GetComponent<CanvasGroup>();
	return group ? &group->tint : nullptr;
}

} // namespace

MotionChannel::MotionChannel(const Motion& sample, SceneObject* target)
	: targetName(sample.target), property(sample.property), target(target)
{
	if (!target)
		return;
	restPosition = target->localPosition;
	restRotation = target->localRotation;
	restScale = target->localScale;
	current = settled = rest = Read();
}

bool MotionChannel::Carries(const Motion& motion) const
{
	return motion.property == property && !motion.IsEvent() && motion.target == targetName;
}

void MotionChannel::Play(const Clip& clip, bool skip)
{
	playing.clear();
	for (const Motion& motion : clip) {
		if (!Carries(motion))
			continue;

		// What fades in after a delay must not show before it.
		if (playing.empty() && motion.from)
			Show(*motion.from);
		// Only a one-way motion without a start value is skipped. Its clock begins at its end, so
		// the next Advance lands on the value at once, whatever its delay.
		const bool skipped = skip && !motion.from && motion.repeat == MotionRepeat::Once;
		playing.push_back({motion, skipped ? motion.time : -motion.delay});
	}
}

void MotionChannel::PlayBackToRest(float seconds)
{
	// Target and property keep their defaults, which nothing reads here, since Show goes by the
	// channel's own. Zero seconds gives a fraction of 1 at the next Advance.
	playing = {{{.to = rest, .time = seconds}, 0}};
}

void MotionChannel::Advance(float seconds)
{
	// The listed order lets a chain work even in one long frame: with alpha to 0 in 0.1 s, then to
	// 1 after a delay of 0.2 s, a step of 0.25 s first shows 0, and the second motion starts from
	// there.
	for (auto& [motion, elapsed] : playing) {
		elapsed += seconds;
		if (elapsed < 0)
			continue;
		const bool oneWay = motion.repeat == MotionRepeat::Once;
		if (oneWay)
			settled = motion.to;
		// Written to the channel's copy, not to the shared table. When a pulse from scale 1 is cut
		// short at 1.1 by another, the new one starts from the settled 1.
		if (!motion.from)
			motion.from = oneWay ? current : settled;
		Show(LerpUnclamped(*motion.from, motion.to, motion.FractionAt(elapsed)));
	}
	std::erase_if(playing, [](const Playing& entry) { return !entry.motion.Repeats() && entry.elapsed >= entry.motion.time; });
}

void MotionChannel::Scrub(const Motion& motion, float fraction)
{
	// Without a start value it begins at rest, not at current, or the same fraction would give a
	// different place each frame.
	Show(LerpUnclamped(motion.from.value_or(rest), motion.to, fraction));
}

MotionValue MotionChannel::Read() const
{
	switch (property) {
	case MotionProperty::Offset:
	case MotionProperty::Turn:
		break;
	case MotionProperty::Scale:
		return {Vector3::kOne};
	case MotionProperty::Size:
		return {WithZ(target->rect.sizeDelta)};
	case MotionProperty::Alpha:
	case MotionProperty::Fill:
	case MotionProperty::Grey:
	case MotionProperty::Flash:
		if (const float* number = NumberOf(*target, property))
			return {{*number}};
		break;
	case MotionProperty::Tint:
		if (const Color* tint = TintOf(*target))
			return {{tint->r, tint->g, tint->b}, tint->a};
		break;
	case MotionProperty::Active:
		return {{target->IsActive() ? 1.f : 0.f}};
	}
	return {};
}

void MotionChannel::Show(const MotionValue& value)
{
	current = value;
	if (!target)
		return;

	switch (property) {
	case MotionProperty::Offset:
		target->localPosition = restPosition + value.xyz;
		break;
	case MotionProperty::Turn:
		target->localRotation = restRotation * Quaternion::FromEuler(value.xyz);
		break;
	case MotionProperty::Scale:
		target->localScale = restScale * value.xyz;
		break;
	case MotionProperty::Size:
		target->rect.sizeDelta = value.xyz.XY();
		break;
	case MotionProperty::Alpha:
	case MotionProperty::Fill:
	case MotionProperty::Grey:
	case MotionProperty::Flash:
		// The blend is unclamped, so a value can pass its end. A pose may do so, but here 1.1 is
		// written as 1.
		if (float* number = NumberOf(*target, property))
			*number = Clamp01(value.xyz.x);
		break;
	case MotionProperty::Tint:
		if (Color* tint = TintOf(*target))
			*tint = {value.xyz.x, value.xyz.y, value.xyz.z, value.w};
		break;
	case MotionProperty::Active:
		// On from the start of a motion that switches it on, and until the end of one that switches it off.
		target->SetActive(value.xyz.x > 0);
		break;
	}
}
