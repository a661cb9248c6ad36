#pragma once

#include "local_services/bank/bank.h"
#include "local_services/throttle.h"

namespace Local {

class EconomyContent;
struct Gift;

// Gift codes, and the inbox that some of them lie in. It needs the Bank.
class Gifts final : public Module {
public:
	explicit Gifts(LocalServices& services);

private:
	Json Redeem(const Call& call);
	Json ReadInbox(const Call& call) const;
	Json RemoveFromInbox(const Call& call);
	bool IsWaiting(const std::string& code, const Gift& gift, const Call& call) const;

	Database& database;
	const EconomyContent& content;
	Bank& bank;

	// By account.
	Throttle wrongCodes{10, 30s};
};

} // namespace Local
