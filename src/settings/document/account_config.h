#pragma once

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"

// One reason for writing to support.
struct ContactReasonDetails {
	// What the service is sent.
	std::string VessaKey;
	std::string DisplayLocKey;

	FIELDS(VessaKey, DisplayLocKey)
};

// How the account screens behave. The default addresses lie on this build's own hosts.
struct AccountManagementConfig {
	using Texts = OrderedMap<std::string, std::string>;

	AccountManagementConfig();

	int32_t ChildMaxAgeInclusive = 15;

	std::string TermsAndConditionsUrl;
	std::string PrivacyPolicyUrl;
	std::string SupportUrl;

	// {0} stands for a game's id.
	std::string GameIconUrl;

	// By the name of a language. Keys may leave out their "DEZ.".
	OrderedMap<std::string, Texts> LocalizationOverrides;

	// For the names that children are given. A negative number leaves the generator its own.
	std::string RandomNameFormulaUrlOverride;
	int32_t RandomNameMaxLength = 14;
	int32_t RandomNameMaxNumberCount = 5;

	// The names of the classes, such as "EmailSignInPanel".
	std::vector<std::string> DisabledSignInPanels;

	// Only told to the player; the service decides how long a code lasts.
	int32_t LinkingCodeLifeMin = 10;
	int32_t LinkingCodeDashIndex = 5;
	int32_t LinkingCodeMaxLength = 12;
	int32_t PlayerNameMaxLength = 14;

	// What these two match is removed while the player types.
	std::string CodeValidationRegex = "[^a-zA-Z0-9]";
	std::string PlayerNameValidation = R"([^a-zA-Z0-9\'\!\@\$\%\*\(\)\;\:\-\=\+\<\>\.\ __])";

	std::string EmailValidationRegex = R"re(^(?!\.)("([^"\r\\]|\\["\r\\])*"|([-a-z0-9!#$%&'*+/=?^_`{|}~]|(?<!\.)\.)*)(?<!\.))re"
									   R"re(@[a-z0-9][\w\.-]*[a-z0-9]\.[a-z][a-z\.]*[a-z]$)re";

	std::vector<::ContactReasonDetails> ContactReasonDetails = {
		{"bug_report", "SupportSubject_BugReport"},
		{"lost_items", "SupportSubject_LostItems"},
		{"iap_query", "SupportSubject_IAP"},
		{"hacker_report", "SupportSubject_HackerReport"},
		{"design_feedback", "SupportSubject_DesignFeedback"},
		{"account_issue", "SupportSubject_AccountIssue"},
		{"other_issue", "SupportSubject_Other"},
	};

	FIELDS(ChildMaxAgeInclusive, TermsAndConditionsUrl, PrivacyPolicyUrl, SupportUrl, GameIconUrl, LocalizationOverrides,
		RandomNameFormulaUrlOverride, RandomNameMaxLength, RandomNameMaxNumberCount, DisabledSignInPanels, LinkingCodeLifeMin,
		LinkingCodeDashIndex, LinkingCodeMaxLength, PlayerNameMaxLength, CodeValidationRegex, PlayerNameValidation,
		EmailValidationRegex, ContactReasonDetails)
};
