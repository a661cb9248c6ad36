/*
 * Keeps the request paths of the game services as constants, grouped by feature in nested
 * namespaces. Short names such as Get and Claim recur from group to group, so a caller has to
 * qualify them, as endpoints.cpp does through an alias for the Game half. The namespaces only sort
 * the constants and are not a guide to the path: several groups use another prefix or another
 * wording than their name suggests. A constant can be renamed freely within the program, but its
 * text is what the server is asked for.
 */
#pragma once

// Every path lies directly under the address of the game services.
namespace Orvel::EndpointPaths {

namespace Guilds::Ct {
// Neither Guilds nor Ct shows up in the paths of the Ct groups, which start straight with the
// feature.
inline constexpr char Register[] = "/register";
} // namespace Guilds::Ct

namespace Guilds::Ct::Search {
inline constexpr char UserIds[] = "/search/userIds";
inline constexpr char Instance[] = "/search/instance";
} // namespace Guilds::Ct::Search

namespace Guilds::Ct::Status {
// Not to be confused with Search::Instance, which has the same name but leads to
// "/search/instance".
inline constexpr char Instance[] = "/status/instance";
inline constexpr char Node[] = "/status/node";
} // namespace Guilds::Ct::Status

namespace Guilds::Ct::Ticket {
inline constexpr char Status[] = "/ticket/status";
inline constexpr char Claim[] = "/ticket/claim";
inline constexpr char Purchase[] = "/ticket/purchase";
} // namespace Guilds::Ct::Ticket

namespace Guilds::Ct::Score {
inline constexpr char Start[] = "/score/start";
inline constexpr char Set[] = "/score/set";
} // namespace Guilds::Ct::Score

namespace Guilds::Ct::Activity {
inline constexpr char Get[] = "/activity/get";
inline constexpr char Set[] = "/activity/set";
} // namespace Guilds::Ct::Activity

namespace Guilds::Ct::Relics {
inline constexpr char Get[] = "/relics/get";
} // namespace Guilds::Ct::Relics

namespace Guilds::Ct::User {
// The last part is all lower case, unlike "/competitive/setStance". Case matters in a URL path, so
// it must not be evened out.
inline constexpr char ClaimBonusRewards[] = "/user/claimbonus";
} // namespace Guilds::Ct::User

namespace Guilds::Ct::Competitive {
inline constexpr char Get[] = "/competitive/get";
inline constexpr char SetStance[] = "/competitive/setStance";
} // namespace Guilds::Ct::Competitive

namespace Guilds::Guild {
inline constexpr char Kick[] = "/guild/kick";
// The path turns the words round: undoKick, not kickUndo.
inline constexpr char KickUndo[] = "/guild/undoKick";
} // namespace Guilds::Guild

namespace Guilds::TeamStore {
// The prefix is plain "/store". The daily store of the Game half has a prefix of its own.
inline constexpr char Contribute[] = "/store/contribute";
} // namespace Guilds::TeamStore

namespace Guilds::BossRush {
inline constexpr char GetStatus[] = "/bossRush/getStatus";
inline constexpr char SubmitScore[] = "/bossRush/submitScore";
inline constexpr char GetScores[] = "/bossRush/getScores";
inline constexpr char ClaimTeamTrophies[] = "/bossRush/claimTeamTrophies";
// The path has no "get" and does not mention the tier, unlike getStatus and getScores beside it.
inline constexpr char GetCompletedTier[] = "/bossRush/completed";
} // namespace Guilds::BossRush

namespace Game::Quests {
inline constexpr char Get[] = "/quests/get";
inline constexpr char Claim[] = "/quests/claim";
inline constexpr char Reroll[] = "/quests/reroll";
// One single segment here, whereas the resets of DailyRewards and Sweepstakes are spelled
// "/debug/reset".
inline constexpr char DEBUG_Reset[] = "/quests/debugReset";
} // namespace Game::Quests

namespace Game::Achievements {
inline constexpr char Claim[] = "/achievements/claim";
} // namespace Game::Achievements

namespace Game::DailyStore {
// The daily store's paths lie below "/zuv", although its namespace stands beside Zuv and not
// inside it.
inline constexpr char Get[] = "/zuv/dailyStore/get";
inline constexpr char Reroll[] = "/zuv/dailyStore/reroll";
inline constexpr char Claim[] = "/zuv/dailyStore/claim";
} // namespace Game::DailyStore

namespace Game::CardPack {
inline constexpr char Open[] = "/cardPack/open";
} // namespace Game::CardPack

namespace Game::Zuv {
inline constexpr char ClaimBossStageRewards[] = "/zuv/boss/claimStage";
// The path says claimEnd where the constant speaks of final rewards.
inline constexpr char ClaimBossFinalRewards[] = "/zuv/boss/claimEnd";
inline constexpr char DEBUG_BossClear[] = "/zuv/boss/debug/clear";
// The one path in this group without the "/zuv/boss" prefix.
inline constexpr char ClaimRankedRewards[] = "/ranked/claim";
} // namespace Game::Zuv

namespace Game::DailyRewards {
inline constexpr char Claim[] = "/dailyRewards/claim";
inline constexpr char DEBUG_Reset[] = "/dailyRewards/debug/reset";
} // namespace Game::DailyRewards

namespace Game::Sweepstakes {
inline constexpr char GetStatus[] = "/sweepstakes/getStatus";
inline constexpr char ClaimTickets[] = "/sweepstakes/claim";
inline constexpr char MultiClaimTickets[] = "/sweepstakes/multiClaim";
inline constexpr char SeeShareCode[] = "/sweepstakes/seeShareCode";
inline constexpr char ShareCode[] = "/sweepstakes/shareCode";
inline constexpr char CanParticipate[] = "/sweepstakes/canParticipate";
inline constexpr char GetWinners[] = "/sweepstakes/getWinners";
inline constexpr char DEBUG_Reset[] = "/sweepstakes/debug/reset";
inline constexpr char DEBUG_Unlock[] = "/sweepstakes/debug/unlock";
} // namespace Game::Sweepstakes

namespace Game::ContentBrowser {
inline constexpr char GetInfo[] = "/contentBrowser/getInfo";
inline constexpr char Report[] = "/contentBrowser/report";
// Lies below "/content", while the rest of this group and the curation group lie below
// "/contentBrowser".
inline constexpr char Submit[] = "/content/submit";
inline constexpr char GetAccolades[] = "/contentBrowser/accolades/get";
} // namespace Game::ContentBrowser

namespace Game::ContentBrowser::Curation {
inline constexpr char GetList[] = "/contentBrowser/curation/getList";
inline constexpr char Search[] = "/contentBrowser/curation/search";
inline constexpr char Update[] = "/contentBrowser/curation/update";
} // namespace Game::ContentBrowser::Curation

} // namespace Orvel::EndpointPaths
