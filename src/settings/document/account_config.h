#pragma once

#include "vessa/utils/values.h"

// A subject that the player can write to the support about.
struct ContactReasonDetails {
	std::string VessaKey;
	std::string DisplayLocKey;

	FIELDS(VessaKey, DisplayLocKey)
};

// The limits and addresses of the account screens. A new one is a sound configuration.
struct AccountManagementConfig {
	// Fills in the addresses, the patterns and the subjects.
	AccountManagementConfig();

	int ChildMaxAgeInclusive = 15;
	std::string TermsAndConditionsUrl;
	std::string PrivacyPolicyUrl;
	std::string SupportUrl;

	// By the name of the language, then by key.
	OrderedMap<std::string, Vessa::TextMap> LocalizationOverrides;

	std::string RandomNameFormulaUrlOverride;
	int RandomNameMaxLength = 14;
	int RandomNameMaxNumberCount = 5;

	// The names of the panels' classes.
	Vessa::Texts DisabledSignInPanels;

	int LinkingCodeLifeMin = 10;
	int LinkingCodeDashIndex = 5;
	int LinkingCodeMaxLength = 12;

	// With "{0}" for the application's id.
	std::string GameIconUrl;
	int PlayerNameMaxLength = 14;

	// What these two match is removed from a typed code or name.
	std::string CodeValidationRegex;
	std::string PlayerNameValidation;

	// Matched in any case.
	std::string EmailValidationRegex;
	std::vector<::ContactReasonDetails> ContactReasonDetails;

	FIELDS(ChildMaxAgeInclusive, TermsAndConditionsUrl, PrivacyPolicyUrl, SupportUrl, LocalizationOverrides,
		RandomNameFormulaUrlOverride, RandomNameMaxLength, RandomNameMaxNumberCount, DisabledSignInPanels, LinkingCodeLifeMin,
		LinkingCodeDashIndex, LinkingCodeMaxLength, GameIconUrl, PlayerNameMaxLength, CodeValidationRegex, PlayerNameValidation,
		EmailValidationRegex, ContactReasonDetails)
};
