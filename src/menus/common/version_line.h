#pragma once

#include "common/localisation/localization_manager.h"
#include "settings/application.h"

// What a player reads out to support: the build and, with an account, its short code.
inline std::string VersionLine(const std::optional<std::string>& shortCode)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const std::string version = QMApplication::VersionText() + '.' + std::to_string(QMApplication::BuildNumber());
	const std::string line = texts.Format("Copyright", version);
	return shortCode ? line + " / " + texts.GetText("DEZ.UserId") + ' ' + *shortCode : line;
}
