#include "menus/profile/screen_size_panel.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "engine/ui/scroll_view.h"

#include <fmt/format.h>

std::vector<PixelSize> OfferedScreenSizes(const std::vector<PixelSize>& supported)
{
	std::vector<PixelSize> offered;
	for (const PixelSize size : supported) {
		const bool hasUsableShape = size.height > 0 && 3 * size.width >= 4 * size.height && 3 * size.width <= 7 * size.height;
		if (hasUsableShape && std::ranges::count(offered, size) == 0)
			offered.push_back(size);
	}
	return offered;
}

void ScreenSizePanel::OnCreate()
{
	OptionsSubPanel::OnCreate();
	Listen(fullscreenToggle->onValueChanged, &ScreenSizePanel::OnFullScreenToggled);
	Listen(applyBtn->onClick, &ScreenSizePanel::Apply);
}

// The window may be on another display by now, so the list is made anew.
void ScreenSizePanel::OnEnable()
{
	screenSizeContainer->Clear();
	screenSizes.clear();
	for (const PixelSize size : OfferedScreenSizes(Application::Current().DisplaySizes()))
		AddSize(size);

	selected = Application::Current().GetScreenMode();
	fullscreenToggle->SetIsOnWithoutNotify(selected.fullScreen);
}

void ScreenSizePanel::AddSize(PixelSize size)
{
	auto& toggle = screenSizeContainer->Add<Toggle>();
	toggle.Object().name = fmt::format("{}x{}", size.width, size.height);
	toggle.Object().FindBelow<Text>()->SetText(fmt::format("{} x {}", size.width, size.height));
	screenSizes.emplace_back(size, &toggle);
	Listen(toggle.onValueChanged, [this, size](bool isOn) {
		if (!isOn)
			return;
		Audio::PlaySelect();
		SelectScreenSize(size);
	});
}

void ScreenSizePanel::SelectScreenSize(PixelSize size)
{
	selected.size = size;
	for (const auto& [offered, toggle] : screenSizes)
		toggle->SetIsOnWithoutNotify(offered == size);
}

// Selects it, and brings it into view, or else the next larger one: a window that had to shrink has a size of its own.
void ScreenSizePanel::ShowScreenSize(PixelSize size)
{
	SelectScreenSize(size);
	const auto row = std::ranges::find_if(screenSizes, [size](const auto& offer) {
		return std::pair(offer.first.width, offer.first.height) >= std::pair(size.width, size.height);
	});
	if (!screenSizes.empty()) {
		const Ref<Toggle>& nearest = row == screenSizes.end() ? screenSizes.back().second : row->second;
		screenSizeContainer->Object().FindAbove<ScrollView>()->ScrollTo(nearest->Object());
	}
}

// A display is sharpest in its own size, so that is proposed; the player may still choose another. A window takes up its last
// size again.
void ScreenSizePanel::OnFullScreenToggled(bool fullScreen)
{
	Audio::PlaySelect();
	selected.fullScreen = fullScreen;
	ShowScreenSize(fullScreen ? Application::Current().DesktopSize() : Application::Current().WindowSize());
}

void ScreenSizePanel::Apply()
{
	Audio::PlayClick();
	Application::Current().SetScreenMode(selected);
	AnalyticsManager::SetResolution(selected.size.width, selected.size.height, selected.fullScreen);
}

REGISTER_KINDS(ScreenSizePanel);
