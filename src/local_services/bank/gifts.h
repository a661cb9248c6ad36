#pragma once

#include "local_services/game_services/boss_rewards.h"
#include "local_services/throttle.h"

namespace Local {

class EconomyContent;
struct Gift;

// Gift codes, and the inbox that some of them lie in, beside what old boss events have left for a player. It needs the Bank and
// the BossRewards.
class Gifts final : public Module {
public:
	explicit Gifts(LocalServices& services);

private:
	struct Message {
		std::string code;
		std::string text;
		DateTime arrival;
	};

	Json Redeem(const Call& call);
	Json ReadInbox(const Call& call) const;
	Json RemoveFromInbox(const Call& call);
	std::vector<Message> InboxOf(const Call& call) const;

	Database& database;
	const EconomyContent& content;
	Bank& bank;
	BossRewards& bosses;

	// By account.
	Throttle wrongCodes{10, 30s};
};

} // namespace Local
