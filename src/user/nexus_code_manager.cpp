/*
 * Reads and writes the supported creator's code in the player's save. Reading goes through
 * SavedCode, which hides the code while the feature is off, and writing through Store, which saves
 * and syncs at once.
 */
#include "user/nexus_code_manager.h"

#include "common/basics/strings.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "user/game.h"
#include "user/zuv_player.h"
#include "vessa/api.h"

namespace NexusCodeManager {
namespace {

std::optional<SavedCreatorCode> SavedCode()
{
	const auto player = Game::Player();
	return player && CanSupportContentCreator() ? player->Data().nexus : std::nullopt;
}

void Store(std::optional<SavedCreatorCode> code)
{
	if (const auto player = Game::Player()) {
		player->Data().nexus = std::move(code);
		player->SaveAndSync();
	}
}

} // namespace

bool CanSupportContentCreator()
{
	// Both the platform and the settings must allow the feature.
	return QMApplication::Current().CanSupportNexusContentCreator && SkuSettings::Current().settings.nexus.isEnabled;
}

std::optional<std::string> CreatorId()
{
	const auto code = SavedCode();
	// The code is saved as it was given, and trimmed only here.
	return code && code->creatorId ? std::optional(std::string(Strings::Trim(*code->creatorId))) : std::nullopt;
}

bool HasValidCreatorId()
{
	const auto code = SavedCode();
	return code && code->isValid;
}

Task<bool> IsValidCreatorId(std::string creatorId)
{
	const auto player = Game::Player();
	if (!player)
		throw Vessa::InvalidOperationException("A creator code cannot be checked without a player");
	co_return co_await player->GetVessa().payment_NexusCreator.Call(creatorId);
}

void SetValidCreatorId(std::string creatorCode)
{
	// Nothing is checked here, so IsValidCreatorId has to be asked first.
	Store(SavedCreatorCode{.creatorId = std::move(creatorCode), .isValid = true});
}

void ClearSavedCode()
{
	// This also works while the feature is off, as Store does not test for it.
	Store(std::nullopt);
}

} // namespace NexusCodeManager
