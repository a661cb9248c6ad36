/*
 * Looks up the server's internal error codes in a fixed table, from front to back. Both public
 * functions share that search and part ways only when it finds nothing: GetErrorCode then answers
 * P2UBEJ, and GetErrorMessage answers UNKNOWN with P3UBEX. The differing codes show which of the
 * two was asked.
 */
#include "orvel/guilds/error_messages.h"

#include <algorithm>

namespace Orvel::ErrorMessageExtensions {
namespace {

using namespace ErrorMessages;

// A message declared in the header is found only if it is listed here too. One left out would get
// the fallback.
constexpr ErrorMessage kKnown[] = {CantSetCompetitive, NoActiveSkuEvent, CantRegisterYet, NoSettings, GuildNotRegistered,
	UserNotRegistered, GuildMissmatch, SkuSignatureMissing, CantCaptureStartNode, NotEnoughTickets, MaxPurchaseReached,
	NoGuildTickets, InvalidRequest, InvalidRequest3, InvalidGuildEntryId, InvalidInstanceId, InvalidUserEntryId, LeaderNotInGuild,
	CantKick, UserNotInGuild, QmApiRequestFailed, InvalidRequest4, InvalidRequest5, GuildNotAllowed, InvalidNodeId, NotInRange,
	NoBankItems, TooLongToComplete, NotEnoughTrophies, InvalidItem, PlayerKicked, BonusRewardsTooSoon, CantPlayForThisGuild,
	CantRegisterCompetitive, InvalidSession, ContentCreationDisabled, ContentCreationTooSoon, NoReplayFound, InvalidSubmission,
	NotEnoughAccolades, MissingRewardSettings, NotEnoughSettings, QuestNotCompleted};

constexpr std::string_view kUnknownCode = "P2UBEJ";
constexpr ErrorMessage kUnknownMessage = {"UNKNOWN", "P3UBEX"};

// Gives null for an unknown code. Otherwise the pointer leads into kKnown and stays valid for the
// whole run.
const ErrorMessage* Find(const Vessa::MaybeText& internal)
{
	const auto found = std::ranges::find_if(kKnown, [&](const ErrorMessage& known) { return internal == known.Internal; });
	return found == std::end(kKnown) ? nullptr : found;
}

} // namespace

std::string_view GetErrorCode(const Vessa::MaybeText& internalErrorMessage)
{
	const ErrorMessage* known = Find(internalErrorMessage);
	return known ? known->Public : kUnknownCode;
}

ErrorMessage GetErrorMessage(const Vessa::MaybeText& internalErrorMessage)
{
	const ErrorMessage* known = Find(internalErrorMessage);
	return known ? *known : kUnknownMessage;
}

} // namespace Orvel::ErrorMessageExtensions
