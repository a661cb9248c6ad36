/*
 * Runs the same check on each row of the table: open the screen, let it settle, then take a
 * picture and audit the front object at three window sizes.
 */
#include "menus/every_screen/every_screen.h"

#include "common/localisation/localization_manager.h"
#include "engine/system/preferences.h"
#include "support/game/screen_audit.h"

#include <fmt/format.h>

namespace {

constexpr PixelSize kSizes[] = {{1280, 720}, {1024, 768}, {2400, 1080}};

// For whatever slides or fades in.
constexpr TimeSpan kSettlingTime = 1s;

// As in ZUV_LANGUAGE=German.
std::string ChosenLanguage()
{
	const char* name = std::getenv("ZUV_LANGUAGE");
	return name ? name : "English";
}

} // namespace

TEST_P(EveryScreen, HasNothingMissingCutOffOrCovered)
{
	const ScreenAudit audit;
	// Set before the row boots the game, which picks its language while starting.
	Preferences::SetString(LocalizationManager::kPrefKey, ChosenLanguage());
	GetParam().open(*this);

	// The splash comes before any language.
	ASSERT_THAT(ToString(LocalizationManager::Instance().ActiveLanguage()), testing::AnyOf(ChosenLanguage(), "Unknown"));
	Wait(kSettlingTime);
	for (const PixelSize size : kSizes) {
		const std::string name = fmt::format("{}_{}x{}", GetParam().name, size.width, size.height);
		Resize(size.width, size.height);
		// The layout needs a frame at the new size before it is pictured and judged.
		Step();
		SaveScreenshot(name);
		EXPECT_THAT(audit.FaultsOf(Find(GetParam().front)), testing::IsEmpty()) << name;
	}
}
