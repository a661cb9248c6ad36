/*
 * Turns server messages into state that the screens can poll. HandleMessage sorts each message by
 * kind: records join a queue that TryPopMessage empties, and timer values go into a TimerReading
 * with their time of arrival. A connection notice starts a coroutine that stores the match facts,
 * finds the opponent's name, and then raises OnConnectionEstablished. Between those steps the
 * getters already answer from the new facts, but the opponent's name is still the earlier one.
 */
#include "simbridge/client/client_bridge.h"

#include "common/basics/debug.h"
#include "common/basics/task_extensions.h"
#include "common/basics/version.h"
#include "data/all_data.h"
#include "engine/core/listening_time.h"
#include "engine/system/device.h"
#include "simbridge/events/match_flow_events.h"

namespace {

// Bounds how long an account lookup can hold back OnConnectionEstablished.
constexpr TimeSpan kNameTimeout = 5s;

// In seconds. The screens count in whole numbers, and a server may send anything.
constexpr float kLongestTime = 1e6f;

// The key of the name that a cosmetic gives its wearer, or that an AI takes from its hero; empty for neither.
std::string OpponentNameKey(const ConnectionNotice& notice)
{
	// Without data the key stays empty, and ResolveOpponentName then asks for the name by account.
	const AllData* data = AllData::Instance();
	if (!data)
		return {};
	if (const auto* name = data->allCosmeticData.First<NameCosmeticObject>(notice.opponentCosmetics))
		return name->titleLocs;
	if (notice.opponentVessaId != SimBridge::PlayerInfo::kAiVessaId)
		return {};
	const auto* hero = data->allHeroesData.GetHero(notice.opponentHero);
	return hero && hero->heroArtData ? hero->heroArtData->heroName : ToString(notice.opponentHero) + ".Name";
}

} // namespace

MatchVersion MatchVersion::OfThisProgram()
{
	const Version version = Version::FromVersionString(AppFacts::VersionText());
	return {version.Major, version.Minor, AppFacts::kBuildNumber};
}

ClientBridge::ClientBridge(std::shared_ptr<ClientServices> services) : services(std::move(services))
{
	notice.opponentName = "Player";
}

void ClientBridge::PlayCard(ObjectId cardObjectId, int placeholderId, ObjectId targetId, int playFieldIndex)
{
	Send(PlayerPlayCardMessage{cardObjectId, placeholderId, targetId, playFieldIndex});
}

const std::string& ClientBridge::GetPlayerVessaId(int playerNumber) const
{
	// Any number other than the client's own counts as the opponent.
	return IsClientPlayer(playerNumber) ? services->vessaId : notice.opponentVessaId;
}

const std::string& ClientBridge::GetPlayerName(int playerNumber) const
{
	return IsClientPlayer(playerNumber) ? services->displayName : notice.opponentName;
}

SimEventPtr ClientBridge::TryPopMessage()
{
	if (simEventQueue.empty())
		return nullptr;
	SimEventPtr first = std::move(simEventQueue.front());
	simEventQueue.pop_front();
	return first;
}

bool ClientBridge::IsEndWaiting() const
{
	// Looks at the type of each waiting record without popping any.
	return std::ranges::count(simEventQueue, EndMatchEvent::kType, &ISimEvent::Type) > 0;
}

void ClientBridge::HandleMessage(const IServerMessage& message)
{
	if (const auto* record = std::get_if<SimEventMessage>(&message))
		ReceiveNewEventMessage(record->simEvent);
	else if (const auto* turn = std::get_if<TurnTimeMessage>(&message))
		TurnTimeChanged(turn->turnTime);
	else if (const auto* map = std::get_if<MapTimeMessage>(&message))
		MapTimeChanged(map->mapTime);
	else if (const auto* mulligan = std::get_if<MulliganTimeMessage>(&message))
		MulliganTimeChanged(mulligan->mulliganTime);
	else if (const auto* total = std::get_if<TotalGameTimeMessage>(&message))
		TotalGameTimeChanged(total->totalGameTime);
	else if (const auto* established = std::get_if<ConnectionEstablishedMessage>(&message))
		TaskExtensions::RunAsync(ConnectionEstablishedAsync(*established));
	else
		throw std::logic_error("Don't know how to process " + TypeNameOf(message) + "!");
}

// Queues a record and then tells the watchers. After a concession the queue holds just the end of
// the match, followed by the rewards if they were already waiting.
void ClientBridge::ReceiveNewEventMessage(SimEventPtr simEvent)
{
	SimEventPtr rewards;
	if (const auto* end = simEvent->As<EndMatchEvent>(); end && end->hasConceded) {
		// Empties the queue, but keeps the first rewards record, which would otherwise be lost
		// with the rest.
		while (const SimEventPtr dropped = TryPopMessage()) {
			if (!rewards && dropped->As<EndMatchRewardsEvent>())
				rewards = dropped;
		}
	}

	// Critical records go to the very front, so of two that wait, the later one is shown first.
	simEventQueue.insert(simEvent->IsCritical() ? simEventQueue.begin() : simEventQueue.end(), simEvent);
	// Put back after the end has been inserted, so the end is shown before its rewards.
	if (rewards)
		simEventQueue.push_back(std::move(rewards));
	OnSimEventReceived(simEvent);
}

Task<> ClientBridge::ConnectionEstablishedAsync(ConnectionEstablishedMessage message)
{
	// Assigns only the base part, which leaves opponentName untouched until the lookup is done.
	static_cast<ConnectionEstablishedMessage&>(notice) = std::move(message);
	// The notice counts as a sign of life, so the silence is measured from here even before a
	// first ping.
	lastUpdatedPing = Clock::ListeningTimeSpan();
	notice.opponentName = co_await ResolveOpponentName();
	OnConnectionEstablished(notice);
}

Task<std::string> ClientBridge::ResolveOpponentName()
{
	const std::string key = OpponentNameKey(notice);
	return key.empty() ? TryGetPlayerName(notice.opponentVessaId) : TaskFromResult(services->GetText(key));
}

// The lobby waits for the name, so no failure may keep it from coming.
Task<std::string> ClientBridge::TryGetPlayerName(std::string accountId)
{
	try {
		// Awaited inside the try block, because a task that was merely passed on would fail
		// outside these handlers.
		co_return co_await TaskExtensions::WithTimeout(services->GetAppropriateDisplayName(accountId), kNameTimeout);
	} catch (const TimeoutException&) {
		QMDebug::LogError("Failed downloading player names! Timed out...");
	} catch (const std::exception& error) {
		QMDebug::LogErrorFormat("Failed downloading player names! {}", error.what());
	}
	co_return services->GetText(ToString(notice.opponentHero) + ".Name");
}

void ClientBridge::TimerReading::Set(float value)
{
	// Negative values pass through, since they mark a timer that is off. NaN fails the comparison
	// and so becomes the limit too.
	seconds = value < kLongestTime ? value : kLongestTime;
	arrival = Clock::RealTime();
}

float ClientBridge::TimerReading::CountedDown() const
{
	// A reading of 30 that came 12 seconds ago gives 18, and after 40 seconds it gives 0. It never
	// runs down to -1, which is kept for a timer that is off.
	return seconds < 0 ? -1 : std::max(0.0f, seconds - static_cast<float>(Clock::RealTime() - arrival));
}

float ClientBridge::TimerReading::CountedUp() const
{
	return std::max(0.0f, seconds + static_cast<float>(Clock::RealTime() - arrival));
}
