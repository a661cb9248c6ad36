#include "settings/document/account_config.h"

#include "vessa/deployment.h"

AccountManagementConfig::AccountManagementConfig()
{
	const Vessa::UrlsDefinition& hosts = Vessa::Deployment::Current().production;
	TermsAndConditionsUrl = Vessa::WithPath(hosts.webview, "/terms");
	PrivacyPolicyUrl = Vessa::WithPath(hosts.webview, "/privacy");
	SupportUrl = Vessa::WithPath(hosts.webview, "/support");
	GameIconUrl = Vessa::WithPath(hosts.cdn, "/appdocs/4/assets/assets/") + "{0}.png";
}
