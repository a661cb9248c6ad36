#include "menus/every_screen/every_screen.h"

#include "support/game/screen_audit.h"

#include <fmt/format.h>

namespace {

constexpr PixelSize kSizes[] = {{1280, 720}, {1024, 768}, {2400, 1080}};

// For whatever slides or fades in.
constexpr TimeSpan kSettlingTime = 1s;

} // namespace

TEST_P(EveryScreen, HasNothingMissingCutOffOrCovered)
{
	const ScreenAudit audit;
	GetParam().open(*this);
	Wait(kSettlingTime);
	for (const PixelSize size : kSizes) {
		const std::string name = fmt::format("{}_{}x{}", GetParam().name, size.width, size.height);
		Resize(size.width, size.height);
		Step();
		SaveScreenshot(name);
		EXPECT_THAT(audit.FaultsOf(Find(GetParam().front)), testing::IsEmpty()) << name;
	}
}
