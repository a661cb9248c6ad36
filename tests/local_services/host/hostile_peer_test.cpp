// Peers that speak the protocol well and mean harm. The random ones run a fixed number of matches by default;
// for as long as you like, with new seeds, by ZUV_FUZZ_SECONDS=60. A failure names the seed of its match.

#include "local_services/host/exhibition_match.h"
#include "local_services/host/host_fixture.h"
#include "local_services/host/setup_limits.h"

#include <fmt/core.h>
#include <gmock/gmock.h>
#include <random>
#include <set>

using enum ServerMessageType;
using SimBridge::PlayerInfo;
using testing::AnyOf;
using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr int kUsualMatches = 12;
constexpr const char* kTooLarge = "is larger than byte.MaxValue!";

// Makes up commands and set-ups, close enough to real ones to get past the first check.
class Mischief {
public:
	explicit Mischief(int seed) : random(seed) {}

	IServerMessage Command()
	{
		const IServerMessage commands[] = {PlayerPlayCardMessage{Id(), Number(), Id(), Number()},
			PlayerAttackWithMonkeyMessage{Id(), Id()}, PlayerUseHeroAbilityMessage{Id(), Number()},
			PlayerUseConsumableMessage{Id(), Id()}, PlayerPickCardMessage{Id()}, PlayerPickTargetMessage{Ids()},
			PlayerSendNewTargetMessage{Ids()}, PlayerMulliganCardMessage{Id()}, PlayerConfirmMapMessage{random.Bool(), Number()},
			PlayerTransitionReadyMessage{Number(), Number()}, HoveredOverCardMessage{Id()},
			PlayerPlayEmoteMessage{Number(), Number(), Number()}, PlayerToggleAutoAttackMessage{random.Bool()},
			PlayerReadyMessage{}, PlayerConfirmHandMessage{}, PlayerProgressTurnMessage{}, PlayerFakeEndTurnMessage{},
			PongMessage{-1}};
		return OneOf(commands);
	}

	// Each part of the set-up is spoilt or not by chance.
	PlayerInfo Spoil(PlayerInfo setup)
	{
		const AllData& data = AllData::Get();
		if (OneIn(3))
			setup.mapId = Number();
		if (OneIn(3))
			setup.deck.heroId = random.Bool() ? OneOf(data.allHeroesData.allHeroes)->heroId : HeroId(Number());
		if (OneIn(6))
			setup.deck.Cards.clear();
		Sometimes([&] { setup.deck.Cards[OneOf(data.allCardsData.allCards)->DataId] = random.Next(OneIn(20) ? 256 : 4); });
		Sometimes([&] { setup.activeCosmetics.push_back(CosmeticId(Number())); });
		for (auto* effects : {&setup.matchEffectIds, &setup.opponentMatchEffectIds})
			Sometimes([&] { effects->push_back(EntryFrom<MatchEffectId>(data.allChildrenData.allChildren)); });
		Sometimes([&] { setup.consumableIds.push_back(EntryFrom<ConsumableId>(data.allConsumableData.allConsumables)); });
		setup.heroVariableOverrides = VariablesFor(*OneOf(data.allHeroesData.allHeroes));
		setup.deck.Cards.erase(CardId::EmptyCard);
		return setup;
	}

	bool OneIn(int chances) { return random.Next(chances) == 0; }

	template <class List>
	auto OneOf(const List& list) -> std::remove_cvref_t<decltype(list[0])>
	{
		return list[random.Next(std::size(list))];
	}

private:
	int Number()
	{
		constexpr int kExtremes[] = {INT32_MIN, INT32_MAX, INT16_MIN, INT16_MAX, 255, -1'000'000, 1'000'000};
		return OneIn(3) ? OneOf(kExtremes) : random.Next(-2, 12);
	}

	// Seldom beyond what a host allows, because that ends the attempt.
	int Value()
	{
		constexpr int kLimit = SetupLimits::kLargestValue;
		return OneIn(300) ? Number() : std::clamp(Number(), -kLimit, kLimit);
	}

	ObjectId Id() { return ObjectId(OneIn(4) ? Number() : random.Next(150)); }

	std::vector<ObjectId> Ids()
	{
		std::vector<ObjectId> ids;
		while (!OneIn(3))
			ids.push_back(Id());
		return ids;
	}

	template <class Entry, class Record>
	Entry EntryFrom(const Catalogue<Record>& records)
	{
		const Record& record = *OneOf(records);
		return {OneIn(100) ? Number() : record.uniqueId, VariablesFor(record)};
	}

	// Mostly those that the record's rules read.
	VariableMap VariablesFor(const VariableObjectData& record)
	{
		const std::span own(record.AllVariables().begin(), record.AllVariables().end());
		VariableMap variables;
		Sometimes([&] { variables[OneIn(4) ? OneOf(EnumValues<VariableId>()) : OneOf(own).first] = Value(); });
		return variables;
	}

	// Not at all, or up to twenty times.
	void Sometimes(const std::function<void()>& step)
	{
		for (int left = random.Bool() ? random.Next(20) : 0; left > 0; --left)
			step();
	}

	Random random;
};

struct HostilePeer : Host {
	HostilePeer()
	{
		GameData::Shipped().Install();
		deck = StarterDecks().at(0);
	}

	// A match of any kind, against the AI or between two hostile peers. They play, and from the join until after
	// the end they send a made-up command every few frames.
	void PlayWithMischief(int seed)
	{
		SCOPED_TRACE(fmt::format("seed {}", seed));
		const LogCapture contentErrors;
		Mischief mischief(seed);
		const GameInfo games[] = {GameInfo::Training, {GameType::Tutorial}, {GameType::Adventure, CampaignId::LunetPrologue},
			{GameType::Adventure, CampaignId::LancersBattleground}, {GameType::DailyChallenge}, GameInfo::BossBattle,
			GameInfo::PrivateMatch, GameInfo::RankedDuel};
		const GameInfo game = mischief.OneOf(games);
		const SeatBooking rival =
			game.IsMultiplayer() ? SeatBooking{"bo"} : SeatBooking::ForAI(MakeSetup(PlayerInfo::kAiVessaId));
		sessions = {host.OpenMatch({std::to_string(seed), game, {{"ada"}, rival}, std::make_shared<SeededServices>(seed)})};
		const ServerSession& match = *sessions[0];
		Connect("ada", match.matchId).plays = true;
		if (!rival.aiSetup)
			Connect("bo", match.matchId).plays = true;

		Harass(mischief, 10);
		for (Client& client : clients)
			client.bridge->SendPlayerInfo(mischief.Spoil(client.bridge->myPlayerInfo));
		Harass(mischief, 800, [&] { return match.HasMatchEnded(); });
		played += match.HasMatchStarted();
		clients.front().bridge->Concede();
		Harass(mischief, 40);

		clients.clear();
		EXPECT_TRUE(RunUntil([&] { return match.IsShutdown(); }, 11min));

		// A set-up within the limits may still have the cards do what no player's can. The step is skipped; a record that cannot
		// be written is left out, and its client notices.
		EXPECT_LE(log.Count("Received a message out of sequence!"), log.Count(kTooLarge));
		EXPECT_THAT(std::exchange(log.lines, {}),
			Each(AnyOf(
				Not(HasSubstr("[ERROR]")), HasSubstr("Refusing a set-up"), HasSubstr(kTooLarge), HasSubstr("out of sequence"))));
		// A hero who falls with a choice open loses his rules one by one, and his actions are weighed once more in between.
		EXPECT_THAT(contentErrors.Messages(LogSeverity::Error),
			Each(AnyOf(HasSubstr("rules keep adding to a row"), HasSubstr(kTooLarge), HasSubstr("weighs no target"))));
		EXPECT_THAT(contentErrors.Messages(LogSeverity::Exception), IsEmpty());
	}

	void Harass(Mischief& mischief, int frames, const std::function<bool()>& enough = nullptr)
	{
		RunUntil([&] {
			for (Client& client : clients) {
				if (mischief.OneIn(3))
					client.bridge->EnqueueServerMessage(mischief.Command(), false);
			}
			return --frames < 0 || (enough && enough());
		});
	}

	int played = 0;
};

} // namespace

// What it does not try, nobody has tried.
TEST(Mischief, TriesEveryCommandButThoseThatEndATurnOrTheMatch)
{
	std::set<ServerMessageType> tried = {PlayerEndTurn, PlayerConcede};
	Mischief mischief(1);
	for (int count = 0; count < 1000; ++count)
		tried.insert(TypeOf(mischief.Command()));
	int others = 0;
	for (int code = 1; code <= kServerMessageTypeMaxValue; ++code) {
		const Bytes zeros(300);
		BinaryReader reader(zeros);
		const IServerMessage message = ReadPayload(ServerMessageType(code), reader);
		if (!EmptyAIBridge().Relay(message))
			++others;
		else
			EXPECT_TRUE(tried.contains(TypeOf(message))) << "Mischief::Command lacks " << TypeNameOf(message);
	}
	EXPECT_EQ(others, 16) << "A new command needs a Run in server_bridge.cpp. If the new message is none, raise this number.";
}

TEST_F(HostilePeer, NoNumberInACommandHarmsAMatchBetweenTwoPeople)
{
	Client& ada = Join("ada");
	Client& bo = Join("bo");
	ada.plays = bo.plays = true;

	Mischief mischief(1);
	const auto harass = [&] {
		if (mischief.OneIn(4))
			ada.bridge->EnqueueServerMessage(mischief.Command(), false);
		return session->HasMatchEnded() || session->IsShutdown();
	};
	ASSERT_TRUE(RunUntil(harass, 2h));
	EXPECT_TRUE(RunUntilSeen<EndMatchRewardsEvent>(bo));
	EXPECT_EQ(log.Count("[ERROR]"), 0);
}

TEST_F(HostilePeer, FuzzedSetUpsAndCommandsBreakNoMatch)
{
	const char* seconds = std::getenv("ZUV_FUZZ_SECONDS");
	const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 0);
	int matches = 0;
	for (; matches < kUsualMatches && !HasFailure(); ++matches)
		PlayWithMischief(matches);
	for (std::random_device seeds; std::chrono::steady_clock::now() < end && !HasFailure(); ++matches)
		PlayWithMischief(static_cast<int>(seeds() >> 1));

	EXPECT_GE(played, matches / 3) << "too few set-ups got as far as the rules";
	if (seconds)
		fmt::print("{} set-ups, of which {} were played\n", matches, played);
}

TEST_F(HostilePeer, ASetUpBeyondTheLimitsIsRefusedAndLeavesTheSeatFree)
{
	const std::pair<std::function<void(PlayerInfo&)>, const char*> cases[] = {
		{[](PlayerInfo& setup) { setup.deck.Cards = {{CardId::Puffling, 255}, {CardId::Lookout, 255}}; }, "510 cards"},
		{[](PlayerInfo& setup) { setup.opponentMatchEffectIds.resize(3000); }, "3000 effects"},
		{[](PlayerInfo& setup) { setup.matchEffectIds = {{40'000}}; }, "the unknown effect 40000"},
		{[](PlayerInfo& setup) { setup.consumableIds = {{40'000}}; }, "the unknown consumable 40000"},
		{[](PlayerInfo& setup) { setup.heroVariableOverrides[VariableId{999}] = 1; }, "the unknown variable 999"},
		{[](PlayerInfo& setup) { setup.heroVariableOverrides[VariableId::TurnDrawCount] = 1001; }, "TurnDrawCount 1001"},
		{[](PlayerInfo& setup) { setup.matchEffectIds = {{-1, {{VariableId::CurrentArmor, INT32_MIN}}}}; }, "CurrentArmor -2"},
	};
	for (const auto& [spoil, excess] : cases) {
		PlayerInfo setup = MakeSetup("ada");
		spoil(setup);
		WirePeer peer(host.Port());
		peer.Send({JoinAs("ada"), PlayerInfoMessage{setup}});
		EXPECT_EQ(peer.LastWords(), PlayerDisconnected);
		EXPECT_EQ(log.Count(std::string("Refusing a set-up with ") + excess), 1);
	}

	PlayerInfo withFraction = MakeSetup("ada");
	withFraction.heroVariableOverrides[VariableId::PlimptoniumModifier] = 25'000;
	Client& ada = Connect("ada", "match");
	ada.bridge->SendPlayerInfo(withFraction);
	Join("bo");
	EXPECT_TRUE(RunUntilSeen<StartTurnEvent>(ada));
}

TEST_F(HostilePeer, WhoeverKeepsSendingWhatNoClientSendsIsDropped)
{
	const std::function<NetworkMessage(int count)> cases[] = {
		[](int count) { return NetworkMessage{PlayerReadyMessage{}, 2 * count + 3}; },
		[](int) { return NetworkMessage{PlayerReadyMessage{}, 1}; },
		[](int) { return NetworkMessage{PingMessage{}}; },
	};
	for (const auto& nonsense : cases) {
		BinaryWriter flood;
		for (int count = 0; count < 100; ++count)
			WriteFrame(flood, nonsense(count));
		WirePeer peer(host.Port());
		peer.Send({JoinAs("ada")});
		peer.socket->Send(flood.bytes);

		EXPECT_EQ(peer.LastWords(), PlayerDisconnected);
		EXPECT_EQ(log.Count("[ERROR]"), RemoteServerBridge::kDamageTolerated + 1);
		log.lines.clear();
	}
}

TEST_F(HostilePeer, AFloodOfCommandsReachesTheOpponentAsATrickleAndOnlyOnceBothHaveLoaded)
{
	constexpr int kHovers = 2000;
	WirePeer ada = BeginByHand(MakeSetup("ada"));
	const Client& bo = clients.back();
	int heard = 0;
	bo.bridge->OnSimEventReceived.Add([&](const SimEventPtr& event) { heard += event->As<HoveredOverCardEvent>() != nullptr; });
	ada.Send({HoveredOverCardMessage{}, PlayerConfirmMapMessage{false, session->matchSimulator->activeMap->uniqueId},
		PlayerReadyMessage{}});
	ASSERT_TRUE(RunUntilSeen<StartMatchEvent>(bo));
	EXPECT_EQ(heard, 0);

	for (int count = 0; count < kHovers; ++count)
		ada.Send({HoveredOverCardMessage{}});
	StepFrames(5);
	EXPECT_LT(heard, 60);
	EXPECT_TRUE(PollUntil([&] { return heard == kHovers; }));
	EXPECT_FALSE(session->playerBridges.Any([](const auto& seat) { return seat->HasTimedOut(); }));
}

TEST_F(HostilePeer, ACrowdOfIdleConnectionsKeepsNobodyOut)
{
	std::list<WirePeer> crowd;
	while (crowd.size() <= MatchHost::kMostWaiting)
		crowd.emplace_back(host.Port());
	EXPECT_EQ(crowd.front().LastWords(), ServerFull);

	Join("bo");
	EXPECT_TRUE(RunUntilSeen<StartTurnEvent>(Join("ada"), MatchHost::kJoinTimeout / 2));
}

// The reader would try the whole unfinished frame again for every byte that trickles in.
TEST_F(HostilePeer, AStrangerMayNotHoldALargeFrameOpen)
{
	WirePeer stranger(host.Port());
	const Bytes frame = stranger.Framed({PlayerPickTargetMessage{std::vector<ObjectId>(8000)}});
	stranger.socket->Send(std::span(frame).first(MatchHost::kMostBytesBeforeJoin + 1));
	EXPECT_EQ(stranger.LastWords(), Timeout);
}
