#pragma once

#include "engine/app/application.h"
#include "engine/ui/toggle.h"
#include "menus/profile/options_sub_panel.h"
#include "menus/widgets/kit.h"

// Of these sizes, those that the screens are laid out for: from 4:3 to 21:9. Each comes once, in the order given.
std::vector<PixelSize> OfferedScreenSizes(const std::vector<PixelSize>& supported);

// Chooses the size of the window, and full screen. The application holds and remembers what was applied.
class ScreenSizePanel : public OptionsSubPanel {
public:
	Ref<Toggle> fullscreenToggle;
	Ref<ItemList> screenSizeContainer;
	Ref<Button> applyBtn;

	FIELDS_WITH_BASE(OptionsSubPanel, fullscreenToggle, screenSizeContainer, applyBtn)

	void ScrollToSelected() override { ShowScreenSize(selected.size); }

protected:
	void OnCreate() override;
	void OnEnable() override;

private:
	void AddSize(PixelSize size);
	void SelectScreenSize(PixelSize size);
	void ShowScreenSize(PixelSize size);
	void OnFullScreenToggled(bool fullScreen);
	void Apply();

	std::vector<std::pair<PixelSize, Ref<Toggle>>> screenSizes;
	ScreenMode selected;
};
