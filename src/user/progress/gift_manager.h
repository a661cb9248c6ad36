#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "orvel/models/rewards.h"
#include "vessa/errors/errors.h"
#include "vessa/models/messages.h"

class ZuvPlayer;

namespace User {

struct ObjectGift {
	std::string currency;
	int32_t value = 0;

	FIELDS(currency, value)
};

// What a gift holds for one wallet.
struct ObjectModel {
	std::string name;
	std::vector<ObjectGift> value;

	FIELDS(name, value)
};

// The payload of a gift, and of the reply to a redeemed code.
struct GiftPackModel {
	static constexpr int32_t kMessageType = 2;

	// Throws std::invalid_argument when a wallet, or an item in one, occurs twice.
	Orvel::RewardTable Rewards() const;

	std::vector<ObjectModel> multiCurrencies;
	std::string message;

	FIELDS(multiCurrencies, message)
};

// The payload of a message that brings a code.
struct CodeModel {
	static constexpr int32_t kMessageType = 3;

	std::string code;
	std::string message;

	// The message's own time.
	DateTime createdTime;

	FIELDS(code, message)
};

// Reads the player's inbox at the account service, and redeems gift codes. It is a part of its player.
class PlayerGiftManager {
public:
	struct ClaimResult {
		static ClaimResult Successful() { return {}; }
		static ClaimResult FromError(std::string localizedErrorMessage);

		bool IsSuccess() const { return LocalizedErrorMessage.empty(); }

		std::string LocalizedErrorMessage;
		bool IsExpired = false;

		// Elsewhere, or by a request whose reply was lost.
		bool WasRedeemedBefore = false;
	};

	// The save remembers the codes of the inbox that are used up.
	enum class FromInbox { No, Yes };

	explicit PlayerGiftManager(ZuvPlayer& player) : player(player) {}

	// The text for a refused code.
	static std::string GetErrorLocKey(const Vessa::InvalidRequestException& invalidRequestException);

	// Reads the inbox. False when the request failed.
	Task<bool> CheckAndRecieve();

	// A reply without messages changes nothing.
	void OnGiftReceived(const Vessa::PubSubChannelModel& response);

	// By the id of their message.
	const OrderedMap<std::string, GiftPackModel>& GetExternalGifts() const { return allExternalGifts; }
	const OrderedMap<std::string, CodeModel>& GetInboxCodes() const { return allCodes; }

	// Deletes a message, without waiting. A code in it is unlisted, and the save forgets that it was claimed.
	void RemoveGift(std::string id);

	// One at a time: during a claim, another is told to try again.
	Task<ClaimResult> ClaimCode(std::string input, FromInbox fromInbox);

	// A claim that may run beside others.
	Task<ClaimResult> ClaimManyCodes(std::string input, FromInbox fromInbox);

	// The redemption alone: no wallet is refreshed and nobody is told.
	Task<ClaimResult> ClaimCodeAndResult(std::string giftCode);

	bool IsClaimInProgress() const { return isClaimInProgress; }
	void ClamingCode(bool condition) const { claimingCode(condition); }

	// The last gift of an inbox that has some.
	Event<const GiftPackModel&> onGiftReceived;

	// Whether a ClaimCode is under way.
	Event<bool> claimingCode;

	// The result, the rewards, and the code.
	Event<const ClaimResult&, const Orvel::RewardTable&, const std::string&> claimResults;

private:
	struct Redemption {
		ClaimResult result;
		Vessa::PubSubMessageModel claimedCode;
	};

	Task<Redemption> Redeem(std::string giftCode);
	void List(const Vessa::PubSubMessageModel& message);
	void SetClaimInProgress(bool inProgress);

	ZuvPlayer& player;
	OrderedMap<std::string, GiftPackModel> allExternalGifts;
	OrderedMap<std::string, CodeModel> allCodes;
	bool isClaimInProgress = false;
};

} // namespace User
