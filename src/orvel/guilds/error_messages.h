/*
 * Pairs the refusal codes found in server replies with short public codes, and declares the two
 * lookups that lead from one to the other. The messages are compile-time constants, so code can
 * name one directly, while a code that arrives as text goes through ErrorMessageExtensions. Those
 * lookups search a separate table in error_messages.cpp, so a new message has to be added both
 * here and there.
 */
#pragma once

#include "vessa/utils/values.h"

namespace Orvel {

// A refusal: the code as the server writes it into a reply, and the one that may be shown to a player.
struct ErrorMessage {
	// Compares both codes, so two messages with the same internal code but different public ones
	// are not equal.
	bool operator==(const ErrorMessage&) const = default;

	// These are views and own no text. The constants below point at literals, which last for the
	// whole run, but a message built from a reply's string must not outlive that string.
	std::string_view Internal;
	std::string_view Public;
};

// The internal codes are the server's, spelling and all.
namespace ErrorMessages {

inline constexpr ErrorMessage CantSetCompetitive = {"CANT_SET_COMPETITIVE", "XMBH60"};
inline constexpr ErrorMessage NoActiveSkuEvent = {"NO_ACTIVE_SKU_EVENT", "VE4992"};
inline constexpr ErrorMessage CantRegisterYet = {"CANT_REGISTER_YET", "Q7OTXX"};
inline constexpr ErrorMessage NoSettings = {"NO_SETTINGS", "YI7NT5"};
inline constexpr ErrorMessage GuildNotRegistered = {"GUILD_NOT_REGISTERED", "MI3DI5"};
inline constexpr ErrorMessage UserNotRegistered = {"USER_NOT_REGISTERED", "Q3FU9C"};
inline constexpr ErrorMessage GuildMissmatch = {"GUILD_MISSMATCH", "ZEK449"};
inline constexpr ErrorMessage SkuSignatureMissing = {"SKU_SIGNATURE_MISSING", "687NW6"};
inline constexpr ErrorMessage CantCaptureStartNode = {"CANT_CAPTURE_START_NODE", "KXNGKX"};
inline constexpr ErrorMessage NotEnoughTickets = {"NOT_ENOUGH_TICKETS", "NPY45V"};
inline constexpr ErrorMessage MaxPurchaseReached = {"MAX_PURCHASE_REACHED", "POG877"};
inline constexpr ErrorMessage NoGuildTickets = {"NO_GUILD_TICKETS", "WVD6RP"};
inline constexpr ErrorMessage InvalidRequest = {"INVALID_REQUEST", "MT4ZTF"};
// The numbering skips 2: there is no constant for INVALID_REQUEST2, and the lookups would treat it
// as unknown.
inline constexpr ErrorMessage InvalidRequest3 = {"INVALID_REQUEST3", "X4E66A"};
inline constexpr ErrorMessage InvalidGuildEntryId = {"INVALID_GUILD_ENTRY_ID", "Y9N4EQ"};
inline constexpr ErrorMessage InvalidInstanceId = {"INVALID_INSTANCE_ID", "HHCK66"};
// The server's text speaks of tickets where the constant says entry, so a search for one does not
// find the other.
inline constexpr ErrorMessage InvalidUserEntryId = {"INVALID_USER_TICKETS_ID", "85MYN2"};
inline constexpr ErrorMessage LeaderNotInGuild = {"LEADER_NOT_IN_GUILD", "BN8QFB"};
inline constexpr ErrorMessage CantKick = {"CANT_KICK", "7K3Q73"};
inline constexpr ErrorMessage UserNotInGuild = {"USER_NOT_IN_GUILD", "F0O222"};
// The internal code is shorter than the constant's name and leaves out the request.
inline constexpr ErrorMessage QmApiRequestFailed = {"QM_API_FAILED", "JFZ66X"};
inline constexpr ErrorMessage InvalidRequest4 = {"INVALID_REQUEST4", "L9JC9C"};
inline constexpr ErrorMessage InvalidRequest5 = {"INVALID_REQUEST5", "BTGBZY"};
inline constexpr ErrorMessage GuildNotAllowed = {"GUILD_NOT_ALLOWED", "PQ6RDL"};
inline constexpr ErrorMessage InvalidNodeId = {"INVALID_NODE_ID", "9BF2IN"};
inline constexpr ErrorMessage NotInRange = {"NOT_IN_RANGE", "I4DG8V"};
inline constexpr ErrorMessage NoBankItems = {"NO_BANK_PURCHASABLE_ITEMS", "KOFBFN"};
inline constexpr ErrorMessage TooLongToComplete = {"TOO_LONG_TO_COMPLETE", "31UPZ4"};
inline constexpr ErrorMessage NotEnoughTrophies = {"NOT_ENOUGH_TROPHIES", "IOL97K"};
inline constexpr ErrorMessage InvalidItem = {"INVALID_ITEM", "O8VNY7"};
inline constexpr ErrorMessage PlayerKicked = {"PLAYER_KICKED", "GH30TI"};
// The server says no more than TOO_SOON. The wait for creating content has a code of its own,
// CONTENT_CREATION_WAIT.
inline constexpr ErrorMessage BonusRewardsTooSoon = {"TOO_SOON", "LPV6FE"};
inline constexpr ErrorMessage CantPlayForThisGuild = {"CANT_PLAY_FOR_GUILD", "0CKPMV"};
// Differs from CantSetCompetitive, which has its own internal and public codes.
inline constexpr ErrorMessage CantRegisterCompetitive = {"CANT_COMP_GUILD", "3E80J8"};
inline constexpr ErrorMessage InvalidSession = {"INVALID_SESSION", "7I0FCY"};
inline constexpr ErrorMessage ContentCreationDisabled = {"CONTENT_CREATION_DISABLED", "AIT6YW"};
inline constexpr ErrorMessage ContentCreationTooSoon = {"CONTENT_CREATION_WAIT", "Z9YK2M"};
inline constexpr ErrorMessage NoReplayFound = {"NO_REPLAY_FOUND", "VCRO9N"};
inline constexpr ErrorMessage InvalidSubmission = {"INVALID_SUBMISSION", "Z5ZCVU"};
inline constexpr ErrorMessage NotEnoughAccolades = {"NOT_ENOUGH_ACCOLADES", "W0LCJL"};
inline constexpr ErrorMessage MissingRewardSettings = {"MISSING_REWARD_SETTINGS", "EBAT3Y"};
inline constexpr ErrorMessage NotEnoughSettings = {"NOT_ENOUGH_SETTINGS", "NH2M3J"};
inline constexpr ErrorMessage QuestNotCompleted = {"QUEST_NOT_COMPLETED", "BNJYCF"};

} // namespace ErrorMessages

// Each has a fallback of its own for a code that it does not know.
namespace ErrorMessageExtensions {

// "CANT_KICK" gives "7K3Q73". The view points at a constant, not into the argument, so it may be
// kept after the argument is gone.
std::string_view GetErrorCode(const Vessa::MaybeText& internalErrorMessage);
// For an unknown code, Internal is the text "UNKNOWN" and not the code passed in, so a caller who
// wants to log the original has to keep it.
ErrorMessage GetErrorMessage(const Vessa::MaybeText& internalErrorMessage);

} // namespace ErrorMessageExtensions
} // namespace Orvel
