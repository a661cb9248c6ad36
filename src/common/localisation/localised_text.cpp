/*
 * Keeps text objects in step with the active language: their words, font, outline, direction and
 * font features. A localisation first waits for the font, then for the material if one is named,
 * and only then fetches the words by key. Since the language can change during any of these waits,
 * results are checked against the manager's current font set before they are applied. The rolling
 * variant sets its full text at each update and raises only the number of visible characters.
 */
#include "common/localisation/localised_text.h"

#include "common/basics/debug.h"
#include "common/localisation/language_fonts.h"
#include "common/localisation/localization_manager.h"
#include "common/localisation/scripts.h"
#include "engine/text/font.h"
#include "engine/text/markup.h"

REGISTER_KINDS(QM_TextUI, TextRoller);

namespace {

constexpr float kCharactersPerSecond = 60;

LocalizationManager& Manager()
{
	return LocalizationManager::Instance();
}

void Apply(const FontMaterial& material, Text& text)
{
	text.outlineWidth = material.outlineWidth;
	text.outlineColor = material.outlineColor;
	text.shadowOffset = material.shadowOffset;
	text.shadowColor = material.shadowColor;
}

} // namespace

void QM_TextUI::SetText(std::string value)
{
	// Both tests are needed: a Latin name shown while Arabic is active keeps its order.
	rightToLeft = LanguageEnumUtils::IsRTLLanguage(Manager().ActiveLanguage()) && LocalizationUtils::IsRTLString(value);
	Text::SetText(rightToLeft ? ReverseCodePoints(value) : std::move(value));
	if (!noRTLAutoAlign)
		FollowDirection();
}

// Only an alignment that was moved here is moved back.
void QM_TextUI::FollowDirection()
{
	if (rightToLeft && !AlignmentSwapped && alignment == TextAlignment::Left) {
		AlignmentSwapped = true;
		alignment = TextAlignment::Right;
	} else if (!rightToLeft && AlignmentSwapped && alignment == TextAlignment::Right) {
		AlignmentSwapped = false;
		alignment = TextAlignment::Left;
	}
}

void QM_TextUI::SetupFontFeatures()
{
	const bool thai = Manager().ActiveLanguage() == Language::Thai;
	LocalizationUtils::EnableDisableFeatures(*this, thai, LocalizationUtils::kThaiFontFeatures);
}

void QM_TextUI::OnStart()
{
	if (AutoLocalize)
		LocalizeTextAndFontAsync();
}

Task<> QM_TextUI::LocalizeTextAndFontAsync()
{
	// Hides the old words while the font loads. A text without a key keeps its words, as nothing
	// here would fill it again.
	if (!localizeKey.empty())
		SetText({});
	co_await UpdateTextObjectFontAsync();
	if (Exists())
		LocalizeText();
}

void QM_TextUI::LocalizeText()
{
	if (!localizeKey.empty())
		SetText(Manager().GetText(localizeKey));
}

Task<> QM_TextUI::UpdateTextObjectFontAsync()
{
	// A font that differs from languageFont was set from outside, so it is the new name to look
	// up. If "Title" was replaced by "ThaiBold", both fields hold "ThaiBold" at the next switch,
	// and "Title" stays the name asked of the new language.
	if (font != languageFont)
		fontAssetName = font;
	const auto fonts = Manager().Fonts();
	if (!fonts || Font::Find(fontAssetName) == &Font::Default())
		co_return;

	const auto fontAsset = co_await fonts->LoadFont(fontAssetName);
	if (!fontAsset || !StillWants(fonts))
		co_return;
	// Both are set together, or the next update would take the language's font for a requested
	// name.
	font = languageFont = fontAsset->font;
	if (!fontMaterial.empty())
		co_await UpdateTextObjectFontMaterialAsync(fonts);
}

Task<> QM_TextUI::UpdateTextObjectFontMaterialAsync(std::shared_ptr<LanguageFonts> fonts)
{
	const auto material = co_await fonts->LoadMaterial(fontMaterial);
	if (!material)
		QMDebug::LogErrorTag(LocalizationManager::kLogTag, fonts->FontAssetName(fontMaterial, ".mat") + " not loaded");
	else if (StillWants(fonts))
		Apply(*material, *this);
}

// What arrives for a language that is no longer the active one must not be shown.
bool QM_TextUI::StillWants(const std::shared_ptr<LanguageFonts>& fonts) const
{
	return Exists() && fonts == Manager().Fonts();
}

void TextRoller::SetRollingText(std::string value)
{
	fullText = std::move(value);
	currentIdx = 0;
	textStarted = true;
}

void TextRoller::InterruptRollingText()
{
	textStarted = false;
	visibleCharacters = -1;
	SetText(fullText);
}

void TextRoller::OnUpdate()
{
	if (!textStarted)
		return;
	SetText(fullText);
	// The fraction is kept between frames: at 144 frames a second each adds about 0.42, so the
	// first character shows in the third frame.
	currentIdx += kCharactersPerSecond * Clock::DeltaTime();
	visibleCharacters = int(currentIdx);
	if (visibleCharacters >= CharacterCount())
		InterruptRollingText();
}
