#pragma once

#include "data/cosmetics.h"

// Which avatars and emotes a player is offered, and may use.

class ZuvPlayer;

// How many emotes go into a match.
constexpr size_t kMaxSelectedEmotes = 8;

// Free, or in the player's wallet.
bool IsAvailable(const ZuvPlayer& player, const CosmeticObject& cosmetic);

// Whether the store has it among the offers of the moment.
bool IsOnOffer(const CosmeticObject& cosmetic);

// Whether a picker lists it. A hidden one is offered once it is held, and while a season or an offer gives it.
bool IsOffered(const ZuvPlayer& player, const CosmeticObject& cosmetic);

// Those that are available come first.
std::vector<const AvatarCosmeticObject*> OfferedAvatars(const ZuvPlayer& player);

// Those in the wallet come first.
std::vector<const EmoteCosmeticObject*> OfferedEmotes(const ZuvPlayer& player);

// What the player can do with an emote next.
enum class EmoteAction { Assign, Unassign, MakeRoom, Buy };

EmoteAction ActionFor(const ZuvPlayer& player, const EmoteCosmeticObject& emote);

// Takes out of the loadout what the wallet no longer holds.
void DropLostEmotes(ZuvPlayer& player);
