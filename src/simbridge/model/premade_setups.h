#pragma once

// Turns what the content prepares into the parts of a match set-up.

#include "simbridge/model/deck_save_data.h"
#include "simbridge/model/player_info.h"

struct CampaignLevelStepData;
struct StarterDeckData;

// A deck without an id, in the default cosmetics.
DeckSaveData MakeCopy(const StarterDeckData& deck);
std::vector<DeckSaveData> MakeCopies(const std::vector<StarterDeckData>& decks);

// The decks that the installed content offers a new player, each once.
std::vector<DeckSaveData> StarterDecks();

std::vector<MatchEffectId> GetPlayerEffects(const CampaignLevelStepData& step);
std::vector<MatchEffectId> GetOpponentEffects(const CampaignLevelStepData& step);
