#pragma once

struct PlayerSaveData;

// What a player would miss when one save replaces another.
namespace SaveComparison {

// Whether the save has everything that is in the other, also what was only looked at.
bool HoldsAllOf(const PlayerSaveData& save, const PlayerSaveData& other);

bool HoldsProgressOf(const PlayerSaveData& save, const PlayerSaveData& other);

} // namespace SaveComparison
