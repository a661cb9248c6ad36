/*
 * Brings a save that was just read up to the current format, judges whether this game may use it,
 * and keeps the tutorial state and the chosen emotes. Validate notes a later format before it
 * overwrites the version number, and IsFromNewerGame depends on that note.
 */
#include "user/save/player_save_data.h"

#include "analytics/events/analytics_manager.h"
#include "common/basics/debug.h"
#include "common/basics/enum_text.h"
#include "common/random/random.h"
#include "data/all_data.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"

namespace {

constexpr int kLastVersionWithoutTotalSteps = 25;

// What the operators have declared that this game can play with.
std::optional<DottedVersion> LatestCompatible()
{
	return SkuSettings::Current().settings.saveFile.latestCompatible;
}

void RepairCosmetics(DeckSaveData& deck)
{
	if (!IsDefined(deck.heroPetId))
		deck.heroPetId = CosmeticId::NoCosmetic;
	if (!IsDefined(deck.heroPlatformId))
		deck.heroPlatformId = CosmeticId::HeroBaseDefault;
}

std::string TutorialExitEvent(PlayerSaveData::TutorialGroup group)
{
	using enum PlayerSaveData::TutorialGroup;
	return "tutorial_exit_" + (group == FLEXIBLE_TUTORIAL ? "unlocked" : group == LOCKED_TUTORIAL ? "locked" : ToString(group));
}

} // namespace

bool IsCompatibleWithThisGameVersion(const std::optional<DottedVersion>& savedByGameVersion)
{
	const DottedVersion& own = QMApplication::Version();
	// Used when no limit is declared: a game of version 2.3.0 then accepts a save from 2.9.1 but
	// not one from 3.0.0.
	const DottedVersion anyMinor = {{own.parts.front(), INT32_MAX}};

	// "1.1" is less than 1.1.0, and no limit may shut a game out of its own saves.
	return !savedByGameVersion || *savedByGameVersion <= std::max(own, LatestCompatible().value_or(anyMinor));
}

void PlayerSaveData::Validate()
{
	// Version 25 and older get their totals rebuilt from the claimed and completed steps; version
	// 26 keeps what it read.
	if (version <= kLastVersionWithoutTotalSteps) {
		lunetSaveData.totalCompletedSteps = lunetSaveData.claimedRewards;
		lunetSaveData.totalCompletedSteps.InsertAll(lunetSaveData.completedSteps);
	}
	if (!nexus)
		nexus.emplace();
	if (!AllData::Get().allCosmeticData.GetAvatarFromId(selectedAvatarId))
		selectedAvatarId = CosmeticId::AvatarBaseScout;

	std::erase_if(savedDecks, [](const SavedDeck& deck) { return !deck.HasValidHero(); });
	std::ranges::for_each(savedDecks, RepairCosmetics);

	// The ids are not stored, so they are rebuilt from the names. An unknown name is logged but
	// stays in the raw set, and so is written again.
	for (const std::string& name : rawSelectedEmotes) {
		if (const auto emote = EnumAsString::TryParse<CosmeticId>(name))
			selectedEmotes.insert(*emote);
		else
			QMDebug::LogError("Invalid Emote: " + name);
	}

	// Must precede the assignment below, after which the comparison could never hold. The "or"
	// keeps the mark when Validate runs again on the same save.
	wasReadInLaterVersion |= version > CURRENT_VERSION;
	version = CURRENT_VERSION;
}

bool PlayerSaveData::IsFromNewerGame() const
{
	// Writing a later format would drop what it has added. Only the operators can say that this does no harm.
	const bool vouchedFor = savedByGameVersion && LatestCompatible();
	// A save of format 27 passes only if it names its game version, a limit is declared and that
	// version is within it.
	return !IsCompatibleWithThisGameVersion(savedByGameVersion) || (wasReadInLaterVersion && !vouchedFor);
}

void PlayerSaveData::SetupTutorialGroup(TutorialGroup skuGroup)
{
	if (skuGroup == TutorialGroup::RANDOM)
		skuGroup = GlobalRandom().Next(2) == 0 ? TutorialGroup::LOCKED_TUTORIAL : TutorialGroup::FLEXIBLE_TUTORIAL;
	tutorialGroup = skuGroup;
	AnalyticsManager::FirstTimeUserExperience(TutorialExitEvent(skuGroup));
}

PlayerSaveData::TutorialStage PlayerSaveData::GetCurrentTutorialStage()
{
	// This branch also stores the stage, which is why the method is not const; the result below is
	// only returned.
	if (!hasSeenTutorial)
		return tutorialStage = TutorialStage::PLAYING_LEVEL_X;
	// Once the tutorial has been seen, only the locked group can be sent back, and only when a
	// stage was stored before and its campaign is not yet covered.
	const bool mustFinish = tutorialStage != TutorialStage::NOT_STARTED && tutorialGroup == TutorialGroup::LOCKED_TUTORIAL;
	return mustFinish && !tutorialSaveData.HasCompletedTutorial() ? TutorialStage::PLAYING_LEVEL_X
																  : TutorialStage::FINISHED_TUTORIAL;
}

int PlayerSaveData::GetWinsForDeck(const std::string& deckUniqueId) const
{
	const int* wins = savedDeckWins.Find(deckUniqueId);
	return wins ? *wins : 0;
}

void PlayerSaveData::AddSelectedEmote(CosmeticId emote)
{
	// Both sets must change together: the ids serve this session, while only the names reach the
	// file.
	selectedEmotes.insert(emote);
	rawSelectedEmotes.insert(ToString(emote));
}

void PlayerSaveData::RemoveSelectedEmote(CosmeticId emote)
{
	selectedEmotes.erase(emote);
	rawSelectedEmotes.erase(ToString(emote));
}
