#pragma once

#include "engine/text/text.h"

class LanguageFonts;

// A text that follows the player's language, in the interface or in the world. With a key it fills itself; with or without
// one it takes the language's fonts, and shows Arabic from the right.
class QM_TextUI : public Text {
public:
	// While Arabic is active, an Arabic text is stored in reverse, and that is what GetText gives.
	void SetText(std::string value) override;

	void SetupFontFeatures();

	// A text with a key is empty while it waits for its font.
	Task<> LocalizeTextAndFontAsync();

	// Empty for a text that code sets.
	std::string localizeKey;

	// The name of an outline and shadow among the language's fonts; empty to keep those given here.
	std::string fontMaterial;

	// Keeps a left-aligned Arabic text on the left.
	bool noRTLAutoAlign = false;

	// Whether it localises itself when it starts.
	bool AutoLocalize = true;

	FIELDS_WITH_BASE(Text, localizeKey, fontMaterial, noRTLAutoAlign, AutoLocalize, AlignmentSwapped, fontAssetName, languageFont)

protected:
	void OnCreate() override { SetupFontFeatures(); }
	void OnStart() override;

private:
	void FollowDirection();
	void LocalizeText();
	Task<> UpdateTextObjectFontAsync();
	Task<> UpdateTextObjectFontMaterialAsync(std::shared_ptr<LanguageFonts> fonts);
	bool StillWants(const std::shared_ptr<LanguageFonts>& fonts) const;

	// These are fields so that a copy can find its way back too. Once a language has put its own font in, the name that
	// was asked for is kept beside it.
	bool AlignmentSwapped = false;
	std::string fontAssetName;
	std::string languageFont;
};

// What code calls such a text when it stands in the world. Scene files say QM_TextUI for both.
using QM_Text = QM_TextUI;

// Reveals its text one character after another. The whole text is laid out from the start, so that no word jumps.
class TextRoller : public QM_TextUI {
public:
	// The display changes from the next frame on.
	void SetRollingText(std::string value);

	// Shows all of it at once.
	void InterruptRollingText();

	// True while it rolls.
	bool textStarted = false;

protected:
	void OnUpdate() override;

private:
	std::string fullText;
	float currentIdx = 0;
};
