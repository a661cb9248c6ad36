#pragma once

#include "local_services/bank/bank.h"
#include "orvel/models/quests.h"

namespace Local {

// Hands out daily and weekly quests and pays for them. A quest stays in its slot, done or not, until the player rerolls it, which
// is allowed from the period after the one that it came in.
class Quests final : public Module {
public:
	explicit Quests(LocalServices& services);

private:
	Json Get(const Call& call);
	Json Claim(const Call& call);
	Json Reroll(const Call& call);

	// With the present periods, and every slot filled with a quest that can be done.
	Orvel::ActiveQuests Load(const Call& call);
	void Save(const Call& call, const Orvel::ActiveQuests& quests);

	Orvel::ActiveQuest NewQuest(const Call& call, const Orvel::ActiveQuests& quests, Orvel::QuestPeriod period);
	int32_t ScoreOf(const Call& call, const Orvel::ActiveQuest& quest) const;

	// Whoever lacks no card can craft none. Every other quest is done by playing.
	bool CanBeDone(const Call& call, const std::string& id, const Orvel::ActiveQuest* underWay = nullptr) const;

	Wallets TakeReached(const Call& call, Orvel::ActiveQuest& quest, int32_t score);
	Wallets DrawExtras(const Orvel::QuestDetails& details);

	Database& database;
	const Orvel::QuestSettings& settings;
	Bank& bank;
};

} // namespace Local
