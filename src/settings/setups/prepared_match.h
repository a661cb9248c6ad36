#pragma once

// The set-ups of matches against the AI. The screens and the match host make them with the same functions, so that what a
// screen shows is what is played.

#include "simbridge/model/player_info.h"

struct CampaignLevelStepData;
struct StarterCampaignLevelStepData;

// Player one is the person, and player two the AI.
struct PreparedMatch {
	SimBridge::PlayerInfo playerOne;
	SimBridge::PlayerInfo playerTwo;
};

// The base avatar for a hero without a record.
CosmeticId DefaultAvatarOf(HeroId hero);

// Leaves out those that the list has already.
void AddCosmetics(std::vector<CosmeticId>& cosmetics, const std::vector<CosmeticId>& more);

SimBridge::PlayerInfo AIOpponent(DeckSaveData deck, std::vector<CosmeticId> cosmetics);

// With the avatar of the deck's hero, and the default card back.
SimBridge::PlayerInfo AIOpponent(DeckSaveData deck);
SimBridge::PlayerInfo AdventureOpponent(const CampaignLevelStepData& step);

// The person's deck has a hero but no cards.
PreparedMatch PrepareTutorial(const StarterCampaignLevelStepData& step, std::string vessaId, CosmeticId avatar);

// What fills that deck: the hero's starter deck, or for a hero without one, the first cards that it may play.
DeckSaveData LessonDeck(HeroId hero);
