#pragma once

// What the game services answer in place of what was asked for, by the names that both sides know it by.
namespace Orvel::Refusals {

inline constexpr char kNothingToClaim[] = "NOTHING_TO_CLAIM";
inline constexpr char kAlreadyClaimed[] = "ALREADY_CLAIMED";
inline constexpr char kNotEnoughCoins[] = "NOT_ENOUGH_MM";
inline constexpr char kOfferChanged[] = "OFFER_CHANGED";
inline constexpr char kNoPackLeft[] = "NOT_ENOUGH_CARD_PACKS";

} // namespace Orvel::Refusals
