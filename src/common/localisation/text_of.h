#pragma once

#include "common/localisation/localization_manager.h"

// The key's text in the player's language.
inline std::string TextOf(std::string_view key)
{
	return LocalizationManager::Instance().GetText(key);
}
