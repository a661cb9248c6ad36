/*
 * Fills the defaults of the account screens from the application's settings and from fixed
 * patterns and subjects. Constructing one therefore calls QMApplication::Current(), which may read
 * the settings file.
 */
#include "settings/document/account_config.h"

#include "settings/application.h"

AccountManagementConfig::AccountManagementConfig()
{
	const QMApplication& application = QMApplication::Current();
	// Without a web site the three addresses stay empty instead of becoming bare paths such as
	// "/terms".
	if (!application.WebSite.empty()) {
		TermsAndConditionsUrl = application.WebSite + "/terms";
		PrivacyPolicyUrl = application.WebSite + "/privacy";
		SupportUrl = application.WebSite + "/support";
	}
	GameIconUrl = Vessa::GetUriForCdn(application.ENVIRONMENT, "/appdocs/4/assets/assets/") + "{0}.png";

	// A negated class, so it matches what must go: "AB-12" becomes "AB12".
	CodeValidationRegex = "[^a-zA-Z0-9]";
	PlayerNameValidation = R"([^a-zA-Z0-9\'\!\@\$\%\*\(\)\;\:\-\=\+\<\>\.\ __])";
	// The look-arounds refuse a dot at the start, before the "@" or right after another dot.
	EmailValidationRegex = R"re(^(?!\.)("([^"\r\\]|\\["\r\\])*"|([-a-z0-9!#$%&'*+/=?^_`{|}~]|(?<!\.)\.)*))re"
						   R"re((?<!\.)@[a-z0-9][\w\.-]*[a-z0-9]\.[a-z][a-z\.]*[a-z]$)re";

	ContactReasonDetails = {
		{"bug_report", "SupportSubject_BugReport"},
		{"lost_items", "SupportSubject_LostItems"},
		{"iap_query", "SupportSubject_IAP"},
		{"hacker_report", "SupportSubject_HackerReport"},
		{"design_feedback", "SupportSubject_DesignFeedback"},
		{"account_issue", "SupportSubject_AccountIssue"},
		{"other_issue", "SupportSubject_Other"},
	};
}
