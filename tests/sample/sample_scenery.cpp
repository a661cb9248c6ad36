#include "engine/animation/animator.h"
#include "engine/ui/toggle.h"

namespace {

constexpr float kBriskSpeed = 8;

// Lets the sample scene's switches act on the sky, the turning circle and the hint.
class SampleScenery : public Component {
public:
	// Each holds the sky's parameter of its own name.
	std::vector<Ref<Toggle>> hours;
	Ref<Animator> sky;

	Ref<Toggle> brisk;
	Ref<Animator> circle;
	Ref<Toggle> hints;
	Ref<SceneObject> hint;

	FIELDS(hours, sky, brisk, circle, hints, hint)

protected:
	void OnStart() override
	{
		for (Toggle* hour : hours)
			Listen(hour->onValueChanged, [this, name = hour->Object().name](bool on) { sky->SetBool(name, on); });
		Listen(brisk->onValueChanged, [this](bool on) { circle->speed = on ? kBriskSpeed : 1; });
		Listen(hints->onValueChanged, [this](bool on) { hint->SetActive(on); });
	}
};

} // namespace

REGISTER_KINDS(SampleScenery);
