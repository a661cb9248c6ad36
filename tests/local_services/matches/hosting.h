#pragma once

#include "data/game_data.h"
#include "local_services/bank/bank.h"
#include "local_services/economy/economy.h"
#include "local_services/matches/matchmaking.h"
#include "settings/document/sku.h"
#include "simbridge/client/remote_client_bridge.h"
#include "support/local_services/local_services_test.h"
#include "support/match/scripted_client.h"
#include "vessa/api.h"

#include <list>

// Goes the way of the lobby screen: through the real matchmaking client to the host, over TCP.
//
// Its matches are short and their numbers known. Every card of its deck is a free Plimp that hits the enemy hero for 15 at the
// end of the turn, so three of them win. It adds a lesson, an adventure and a battleground to the shipped records.
class Hosting {
public:
	using Client = ScriptedClient<RemoteClientBridge>;
	using PlayerInfo = SimBridge::PlayerInfo;

	static constexpr int kGiantDamage = 15;
	static const GameInfo kLesson, kAdventure, kBattlegroundFinal;

	explicit Hosting(TestServices& services);

	// Gives the account the hero and the cards of the deck.
	TestAccount Equip(TestAccount account);
	PlayerInfo SetupOf(const TestAccount& account) const;

	Vessa::LobbyModel Create(const TestAccount& account, GameType type);
	Vessa::LobbyModel JoinByCode(const TestAccount& account, const std::string& code);
	Task<Vessa::LobbyModel> Search(const TestAccount& account, GameType type, std::string version = "1");

	Client& Connect(const Vessa::LobbyModel& lobby, const GameInfo& game, PlayerInfo setup);

	// These run until the first turn. The first account of a pair has seat 0.
	Client& StartAlone(const TestAccount& account, const GameInfo& game);
	Client& StartAlone(PlayerInfo setup, const TestAccount& account, const GameInfo& game);
	std::pair<Client&, Client&> StartPair(const TestAccount& first, const TestAccount& second, const GameInfo& game);

	// Waits for the client's turn, plays so many cards and ends it.
	void PlayTurn(Client& client, int cards);

	// These run until the rewards have come, and give the client's own.
	EndGameXp Rewards(Client& client);
	EndGameXp Win(Client& client, int cards = 3);
	EndGameXp Concede(Client& client);

	// Whether the host sent the client away before its match began.
	bool IsTurnedAway(const Client& client);

	// Lets time pass, but never faster than the network can answer a ping.
	bool RunUntil(const std::function<bool()>& condition, TimeSpan limit = 2min);

	template <class T>
	T Await(Task<T> task)
	{
		RunUntil([&] { return task.IsDone(); });
		return task.Result();
	}

	Local::Lobbies& Lobbies() const { return services.Services().Get<Local::Matchmaking>().lobbies; }
	const Local::Economy& Economy() const { return services.Services().Get<Local::Economy>(); }
	Local::AccountWallets WalletsOf(const TestAccount& account) const;

private:
	Vessa::Api& ApiOf(const TestAccount& account);
	void AwaitFirstTurn(const Client& client);

	TestServices& services;
	const GameData records;
	std::map<std::string, std::shared_ptr<Vessa::Api>> apis;
	std::list<Client> clients;
	std::vector<const Client*> turnedAway;
};

// The services with two equipped accounts.
struct HostingTest : LocalServicesTest, Hosting {
	HostingTest() : Hosting(static_cast<TestServices&>(*this)) {}

	const TestAccount ada = Equip(SignUp("Ada"));
	const TestAccount bo = Equip(SignUp("Bo"));
};
