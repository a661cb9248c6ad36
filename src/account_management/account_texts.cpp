/*
 * Finds the words for the account pages. A text from the configuration's overrides for the active
 * language wins over the localisation tables, both for labels in the layout, replaced once at the
 * start, and for keys looked up later. GetErrorMessage builds on that lookup: it sorts a failure
 * by its type and falls back to the general text with details when nothing more exact is known.
 */
#include "account_management/account_calls.h"
#include "account_management/account_management.h"
#include "common/localisation/localised_text.h"
#include "common/localisation/localization_manager.h"
#include "common/runtime/exception_extensions.h"
#include "settings/document/account_config.h"
#include "settings/error_texts.h"

namespace AccountScreens {
namespace {

constexpr std::string_view kPrefix = "DEZ.";

std::string FullKey(std::string_view key)
{
	return std::string(kPrefix).append(key);
}

// A failure's code may have a text of its own, which says more than the general one.
bool HasText(std::string_view key)
{
	// The English table decides whether a key exists at all, whatever language is active.
	return LocalizationManager::Instance().ContainsKeyEnglish(FullKey(key));
}

} // namespace

std::optional<std::string> AccountManagement::FindOverride(std::string_view key) const
{
	const auto* overrides = Config().LocalizationOverrides.Find(ToString(LocalizationManager::Instance().ActiveLanguage()));
	if (!overrides)
		return std::nullopt;
	for (const auto& [name, text] : *overrides) {
		// An override may be written with or without the prefix: "OK" and "DEZ.OK" both match the
		// key "OK". An empty text ends the search and counts as no override, so the table's text
		// is used.
		if (name == key || name == FullKey(key))
			return text.empty() ? std::nullopt : std::optional(text);
	}
	return std::nullopt;
}

// Texts that never change have their keys in the layout, and would fill themselves from the tables alone.
void AccountManagement::ApplyTextOverrides()
{
	for (QM_TextUI* label : Object().FindAllBelow<QM_TextUI>(Search::IncludeInactive)) {
		if (!label->localizeKey.starts_with(kPrefix))
			continue;
		if (const auto text = FindOverride(label->localizeKey.substr(kPrefix.size()))) {
			// Without its key the label can't fill itself from the tables again and undo the
			// override.
			label->localizeKey.clear();
			label->SetText(*text);
		}
	}
}

std::string AccountManagement::GetLocalizedString(std::string_view key) const
{
	const auto text = FindOverride(key);
	return text ? *text : LocalizationManager::Instance().GetText(FullKey(key));
}

std::string AccountManagement::GetLocalizedString(std::string_view key, const FormatArgument& value) const
{
	const std::string text = GetLocalizedString(key);
	try {
		// A text with a broken placeholder is shown as it stands, so a bad translation costs the
		// value but not the popup.
		return StringFormat(text, value);
	} catch (const FormatException&) {
		return text;
	}
}

std::string AccountManagement::GetErrorMessage(std::exception_ptr exception) const
{
	try {
		// Throwing it again lets the catch blocks sort it by type, and the first that fits wins. A
		// null pointer throws nothing and goes on to the general text.
		if (exception)
			std::rethrow_exception(exception);
	} catch (const Vessa::NetworkException&) {
		return host.reachesOthers ? GetLocalizedString("NetworkException")
								  : ExceptionExtension::GetLocalizedErrorMessage(exception);
	} catch (const Vessa::AccountAlreadyExistsException&) {
		return GetLocalizedString("LoginFailedTakenBody");
	} catch (const Vessa::InvalidRequestException& refusal) {
		if (IsWrongLogin(refusal))
			return GetLocalizedString(host.reachesOthers ? "LoginFailedBody" : "LoginFailedAlone");
		if (HasText(refusal.type))
			return GetLocalizedString(refusal.type);
		return GetLocalizedString("InvalidRequestException") + "\n\n" + refusal.type;
	} catch (const Vessa::InvalidResponseException&) {
		return GetLocalizedString("InvalidResponseException");
	} catch (const Vessa::InvalidSessionException&) {
		// This key is looked up without the prefix and past the overrides, unlike its neighbours.
		return LocalizationManager::Instance().GetText("InvalidSessionException");
	} catch (const Vessa::InternetException&) {
		return GetLocalizedString("InternetException");
	} catch (const AccountManagementException& failure) {
		// If the key has no text, control leaves the try block and the general message below is
		// used.
		if (HasText(failure.ErrorMessageLocKey))
			return GetLocalizedString(failure.ErrorMessageLocKey);
	} catch (...) {
	}
	// MaxErrorLines limits the details: 2 unless the host gave another number in Initialize.
	const std::string details = GetExceptionDetails(exception, MaxErrorLines, {}, ExceptionCleanOptions::All);
	return GetLocalizedString("UnknownError") + "\n\n" + details;
}

} // namespace AccountScreens
