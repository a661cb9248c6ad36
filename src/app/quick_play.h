#pragma once

#include "app/match_setup.h"
#include "engine/scene/ref.h"
#include "ingame_ui/screen/forward.h"
#include "ingame_ui/screen/match_screen_services.h"

class LocalClientBridge;
class MatchSimulator;
class SinglePlayerServer;

// Matches against the AI in this process, without a lobby or any other menu:
//     QuickPlay::Install()->Open(MatchSetup::Between(seed));
class QuickPlay : public MatchScreenServices, public KeptByTasks {
public:
	// Makes a new one the services of the match screen.
	static std::shared_ptr<QuickPlay> Install();

	// Starts the match and opens its screen. Ends when the screen has told the server that it is ready.
	Task<Ref<InGameUI>> Open(MatchSetup setup);

	// Null without a match.
	MatchSimulator* Simulator() const;
	SinglePlayerServer* Server() const { return server.get(); }

	void LeaveMatch(MatchExit, const std::optional<MatchResult>&) override;
	Task<> CleanUpServerAndBridge() override;

	// Gives the match that follows when the player leaves one. Without it the screen only closes.
	std::function<MatchSetup()> nextMatch;

private:
	void StartServer(const MatchSetup& setup);
	Task<int> SettleMap();
	Task<> MoveOn();

	std::shared_ptr<SinglePlayerServer> server;
	std::shared_ptr<LocalClientBridge> bridge;
};
