#include "local_services/matches/hosting.h"

#include "common/basics/strings.h"
#include "data/card_id.h"

#include <fmt/core.h>

namespace {

constexpr CardId kGiants[] = {CardId::Mistmite, CardId::Gustling, CardId::Dewdrop, CardId::Sleetkin, CardId::Fluffkin,
	CardId::Breezelet, CardId::Sparklet, CardId::Smudge, CardId::Wisplet, CardId::Pufflet};
constexpr int kCopies = 3;

constexpr const char* kRecords = R"({
	GIANT_RECORDS
	"GiantChallenges": {"kind": "DailyChallenge",
		"decks": {"deckName": "HarrowDeck", "heroId": "Harrow", "cards": {GIANT_CARDS}},
		"matchEffects": {"matchEffectName": "Payday", "playerEffect": "Payday"}},

	"FirstOpponents": {"kind": "AITutorialDeck", "decks": "@PyralisDeck"},

	"Graduation": {"kind": "ChildObject", "uniqueId": 9000, "customTriggers": {
		"kind": "TurnEndTrigger", "ownerOnly": true, "actions": [
			{"kind": "CompleteCampaignStep", "campaign": "Campaign1", "campaignStep": "StarterCampaign1_Step1"},
			{"extends": "@OwnSideAction", "kind": "ForceHeroWin"}]}},
	"StarterCampaign1_Step1": {"kind": "StarterCampaignLevelStep", "playerHeroDataId": "Solenne", "opponentHeroDataId": "Pyralis",
		"opponentDeck": "@PyralisDeck", "playerEffects": "Graduation", "map": "LanternMarket"},
	"Campaign1": {"kind": "Campaign", "campaignSteps": "StarterCampaign1_Step1"},

	"Battle2": {"kind": "CampaignLunetStep", "opponentDeck": "@SolenneDeck", "opponentVariableOverrides": {"CurrentHealth": 15}},
	"LunetTheAmazing": {"kind": "CampaignLunet", "prologueSteps": "Battle2"},

	"Pufflings": {"kind": "LancersBattlegroundDeck", "uniqueId": 9001, "cards": {"Puffling": 20}},
	"LancersBattleFinal": {"kind": "LancersBattlegroundHeroStep",
		"opponents": {"heroId": "Pyralis", "effect": "Payday", "deck": "Pufflings"}},
	"LancersBattleground": {"kind": "CampaignLancersBattleground", "campaignSteps": "LancersBattleFinal",
		"playableDecks": {
			"kind": "PlayableDeck", "uniqueId": 9002, "rewardBankId": "Giants", "heroId": "Pyralis", "cards": {GIANT_CARDS}}}
})";

std::string Records()
{
	std::string records;
	std::vector<std::string> cards;
	for (const CardId giant : kGiants) {
		records += fmt::format(
			R"("{}": {{"extends": "@Plimp", "$cost": 0, "$health": {}, "$delay": 0}},)", ToString(giant), Hosting::kGiantDamage);
		cards.push_back(fmt::format(R"("{}": {})", ToString(giant), kCopies));
	}
	return Strings::Replace(Strings::Replace(kRecords, "GIANT_RECORDS", records), "GIANT_CARDS", Strings::Join(cards, ","));
}

const AvailableActions* ActionsOnTurn(const Hosting::Client& client)
{
	const auto* update = client.Last<UpdateActionsEvent>();
	return update && update->availableActions.isActivePlayer ? &update->availableActions : nullptr;
}

} // namespace

const GameInfo Hosting::kLesson = {GameType::Tutorial, CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1};
const GameInfo Hosting::kAdventure = {GameType::Adventure, CampaignId::LunetTheAmazing, CampaignStepId::Battle2};
const GameInfo Hosting::kBattlegroundFinal = {
	GameType::Adventure, CampaignId::LancersBattleground, CampaignStepId::LancersBattleFinal, 7, "Giants"};

Hosting::Hosting(TestServices& services) : services(services), records(Records(), GameData::Shipped()) {}

TestAccount Hosting::Equip(TestAccount account)
{
	Local::AccountWallets wallets = WalletsOf(account);
	wallets.Set(WalletKeys::kHeroes, ToString(HeroId::Pyralis), 1);
	for (const CardId giant : kGiants)
		wallets.Set(WalletKeys::kCards, ToString(giant), kCopies);
	return account;
}

Hosting::PlayerInfo Hosting::SetupOf(const TestAccount& account) const
{
	PlayerInfo setup{.vessaId = account.id, .deck = {.heroId = HeroId::Pyralis, .cardBackId = CosmeticId::CardBackDefault}};
	for (const CardId giant : kGiants)
		setup.deck.Cards[giant] = kCopies;
	return setup;
}

Vessa::LobbyModel Hosting::Create(const TestAccount& account, GameType type)
{
	const int players = GameTypeExtensions::IsMultiplayer(type) ? 2 : 1;
	return Await(ApiOf(account).matchmaking.Create.Call(GameTypeExtensions::GetMatchmakingBucket(type), players, 5min));
}

Vessa::LobbyModel Hosting::JoinByCode(const TestAccount& account, const std::string& code)
{
	return Await(ApiOf(account).matchmaking.Join.Call(code, 2));
}

Task<Vessa::LobbyModel> Hosting::Search(const TestAccount& account, GameType type, std::string version)
{
	return ApiOf(account).matchmaking_Quick.Play.Call(
		{.bucket = GameTypeExtensions::GetMatchmakingBucket(type), .maxPlayers = 2, .matchmakingVersions = {std::move(version)}},
		account.id);
}

Hosting::Client& Hosting::Connect(const Vessa::LobbyModel& lobby, const GameInfo& game, PlayerInfo setup)
{
	Client& client = clients.emplace_back();
	RemoteClientBridge& bridge = *client.bridge;
	bridge.OnQueueFull.Add([this, &client] { turnedAway.push_back(&client); });
	bridge.OnDisconnect.Add([this, &client] { turnedAway.push_back(&client); });
	bridge.myPlayerInfo = std::move(setup);
	Finish(bridge.ConnectToServer(lobby.RelayInfo.value().ip, lobby.id, lobby.RelayInfo->port, game));
	bridge.SendPlayerInfo(bridge.myPlayerInfo);
	RunUntil([] { return false; }, 250ms);
	return client;
}

Hosting::Client& Hosting::StartAlone(const TestAccount& account, const GameInfo& game)
{
	return StartAlone(SetupOf(account), account, game);
}

Hosting::Client& Hosting::StartAlone(PlayerInfo setup, const TestAccount& account, const GameInfo& game)
{
	const GameType type = game.GameType;
	const Vessa::LobbyModel lobby =
		GameTypeExtensions::IsPublicMatch(type) ? Await(Search(account, type)) : Create(account, type);
	Client& client = Connect(lobby, game, std::move(setup));
	AwaitFirstTurn(client);
	return client;
}

std::pair<Hosting::Client&, Hosting::Client&> Hosting::StartPair(
	const TestAccount& first, const TestAccount& second, const GameInfo& game)
{
	const Task<Vessa::LobbyModel> waiting = Search(first, game.GameType);
	StepFrames(3);
	Client& two = Connect(Await(Search(second, game.GameType)), game, SetupOf(second));
	Client& one = Connect(Await(waiting), game, SetupOf(first));
	AwaitFirstTurn(one);
	AwaitFirstTurn(two);
	return {one, two};
}

void Hosting::PlayTurn(Client& client, int cards)
{
	ASSERT_TRUE(RunUntil([&] { return ActionsOnTurn(client) != nullptr; }));
	for (; cards > 0; --cards) {
		const AvailableActions* before = ActionsOnTurn(client);
		client.bridge->PlayCard(before->CanPlayCards().at(0)->id, 1, ObjectId::Default, 0);
		ASSERT_TRUE(RunUntil([&] { return ActionsOnTurn(client) != before; }));
	}
	client.bridge->EndTurn();
	ASSERT_TRUE(RunUntil([&] { return !ActionsOnTurn(client) || client.Last<EndMatchEvent>(); }));
}

EndGameXp Hosting::Rewards(Client& client)
{
	if (!RunUntil([&] { return client.Last<EndMatchRewardsEvent>() != nullptr; }))
		throw std::runtime_error("No rewards came");
	return client.Last<EndMatchRewardsEvent>()->endGameXp;
}

EndGameXp Hosting::Win(Client& client, int cards)
{
	PlayTurn(client, cards);
	const EndGameXp xp = Rewards(client);
	EXPECT_EQ(static_cast<int>(client.Last<EndMatchEvent>()->endMatchWinner), client.bridge->GetClientPlayerNumber());
	client.bridge->Stop();
	return xp;
}

EndGameXp Hosting::Concede(Client& client)
{
	client.bridge->Concede();
	const EndGameXp xp = Rewards(client);
	client.bridge->Stop();
	return xp;
}

bool Hosting::IsTurnedAway(const Client& client)
{
	const auto wasTold = [&] { return std::ranges::count(turnedAway, &client) > 0; };
	RunUntil([&] { return wasTold() || !client.seen.empty(); }, 5s);
	return wasTold();
}

bool Hosting::RunUntil(const std::function<bool()>& condition, TimeSpan limit)
{
	for (const TimeSpan end = Clock::RealTimeSpan() + limit; !condition();) {
		if (Clock::RealTimeSpan() >= end)
			return false;
		FrameLoop::Step(50ms);
		PollUntil([this] { return !Lobbies().host.IsAwaitingPongs(); });
		for (Client& client : clients)
			client.Update();
	}
	return true;
}

Local::AccountWallets Hosting::WalletsOf(const TestAccount& account) const
{
	return services.Services().Get<Local::Bank>().WalletsOf(account.id);
}

Vessa::Api& Hosting::ApiOf(const TestAccount& account)
{
	std::shared_ptr<Vessa::Api>& api = apis[account.session];
	if (!api)
		api = TestServices::MakeApi(account);
	return *api;
}

void Hosting::AwaitFirstTurn(const Client& client)
{
	if (!RunUntil([&] { return client.Last<StartTurnEvent>() != nullptr; }))
		throw std::runtime_error("The match did not begin");
}
