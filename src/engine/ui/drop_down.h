#pragma once

#include "engine/graphics/image.h"
#include "engine/text/text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget.h"

// In JSON also just its text.
struct DropDownOption {
	void ReadJson(const Json& json, JsonReader& reader);

	std::string text;
	Sprite icon;

	// Of the icon.
	Color tint;

	FIELDS(text, icon, tint)
};

// Shows one option: the chosen one on a drop-down, or any in its list.
class OptionView : public Component {
public:
	void Show(const DropDownOption& option);

	Ref<Text> label;
	Ref<Image> icon;

	FIELDS(label, Optional(icon))
};

// One choice from a list that opens on a click. It also sets the bool "Open", and "On" for the chosen item.
class DropDown : public Widget {
public:
	int Index() const { return index; }

	// Both keep the index within the options, so set those first.
	void SetIndex(int wanted);
	void SetIndexWithoutNotify(int wanted);

	bool IsOpen() const { return popup->IsActive(); }

	// Whether any is open: the next Escape closes that one, and is to close nothing else.
	static bool IsAnyOpen();

	void Open();
	void Close();

	void OnClick(const PointerEvent& event) override;

	std::vector<DropDownOption> options;

	// A longer list scrolls.
	float maxListHeight = 300;

	Event<int> onValueChanged;

	FIELDS_WITH_BASE(Widget, options, index, maxListHeight, caption, popup, list, item)

protected:
	void OnLateUpdate() override;
	void OnDisable() override { Close(); }
	void SetLook(Animator& animator) const override;

private:
	void AddItem(int itemIndex);
	void WidenList();
	void PlaceList();

	int index = 0;
	Ref<OptionView> caption;

	// Holds the list, and behind it a shield over the whole screen whose clicks come to the drop-down.
	Ref<SceneObject> popup;
	Ref<ScrollView> list;

	// Inactive; copied for each option. It has an OptionView too.
	Ref<Button> item;
};
