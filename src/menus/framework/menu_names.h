/*
 * Holds the scene names that MenuManager loads screens by and finds them by on its stack, so a
 * value must match its scene exactly.
 */
#pragma once

// The scene of each screen. A campaign's screen has the name of the campaign's record.
namespace MenuNames {

constexpr const char* AccountManagement = "AccountManagement";
constexpr const char* AdventureSelect = "AdventureSelect";
constexpr const char* BossBattle = "BossBattle";
constexpr const char* CardCollection = "CardCollection";
constexpr const char* DeckSelect = "DeckSelect";
constexpr const char* EndGameRewards = "EndGameRewards";
constexpr const char* Feats = "Feats";
constexpr const char* GameModes = "GameModes";
constexpr const char* InGameUI = "InGameUI";
constexpr const char* InitialLoadingUI = "InitialLoadingUI";
constexpr const char* Lobby = "Lobby";
// Opening this name makes all other stack entries obsolete, and CloseScene never takes it off the
// stack.
constexpr const char* MainMenu = "MainMenu";
constexpr const char* Quests = "Quests";
constexpr const char* Ranked = "Ranked";
constexpr const char* Store = "Store";
constexpr const char* Title = "Title";
// Here the value differs from the constant's name.
constexpr const char* TutorialCampaign = "Campaign1";

} // namespace MenuNames
