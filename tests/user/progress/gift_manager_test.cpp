/*
 * Checks the claiming of gift codes, typed in or taken from the inbox, and the sorting of inbox
 * messages. A claim goes through ClaimCode, which returns a result and also announces the rewards
 * through claimResults, where the fixture collects them. Codes from the inbox are remembered in
 * the save data as well, so the tests compare the result, the announcement, the save and the
 * wallets.
 */
#include "common/records/text_source.h"
#include "support/player/player_test.h"
#include "user/progress/gift_manager.h"
#include "user/wallets/currency_manager.h"

#include <gmock/gmock.h>

using namespace User;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;
using ClaimResult = PlayerGiftManager::ClaimResult;
using FromInbox = PlayerGiftManager::FromInbox;

namespace {

constexpr const char* kRedeem = "support/giftcode/redeem";

// Checks the key first, so that no comparison can pass on a text the table does not have.
std::string Text(const char* key)
{
	EXPECT_TRUE(TableTextSource::English().ContainsKey(key)) << key;
	return TableTextSource::English().GetText(key);
}

class GiftManagerTest : public PlayerTest {
protected:
	void SetUp() override
	{
		PlayerTest::SetUp();
		// Gifts() reads the player, so the base set-up has to run before this. A refused claim is
		// announced too, with an empty table.
		Gifts().claimResults.Add([this](auto&, const Orvel::RewardTable& rewards, auto&) { told.push_back(rewards); });
	}

	PlayerGiftManager& Gifts() const { return *player->gifting; }
	ClaimResult Claim(const std::string& code, FromInbox fromInbox) const { return Await(Gifts().ClaimCode(code, fromInbox)); }

	std::vector<Orvel::RewardTable> told;
};

TEST_F(GiftManagerTest, ACodeFromTheInboxIsRedeemedRememberedAndDeleted)
{
	ASSERT_TRUE(Await(Gifts().CheckAndRecieve()));
	ASSERT_EQ(Gifts().GetInboxCodes().size(), 1);
	// Copied rather than bound by reference, so the id and the code stay usable whatever the claim
	// does to the list.
	const auto [messageId, message] = *Gifts().GetInboxCodes().begin();

	ASSERT_TRUE(Claim(message.code, FromInbox::Yes).IsSuccess());

	const int32_t coins = told.at(0)["Currencies"]["DuziviRudid"];
	EXPECT_GT(coins, 0);
	EXPECT_EQ(player->PlayerCurrencyManager->GetCurrency("DuziviRudid"), coins);
	EXPECT_THAT(player->Data().claimedInboxItems, ElementsAre(message.code));

	// Lets the save caused by the claim finish, so that a pending save further down can only come
	// from RemoveGift.
	StepFor(2s);
	Gifts().RemoveGift(messageId);
	EXPECT_TRUE(player->IsPendingSave);
	StepFor(2s);
	// Asking again shows that the message is gone from the services too, not just from the local
	// list. Its code then no longer needs to be remembered.
	Await(Gifts().CheckAndRecieve());
	EXPECT_THAT(Gifts().GetInboxCodes(), IsEmpty());
	EXPECT_THAT(player->Data().claimedInboxItems, IsEmpty());
}

TEST_F(GiftManagerTest, UnreadableMessagesAreLoggedAndTheRestListed)
{
	std::vector<std::string> heard;
	Gifts().onGiftReceived.Add([&](const GiftPackModel& gift) { heard.push_back(gift.message); });
	const LogCapture log;

	// Type 2 is listed as a gift and type 3 as a code. "torn" is broken JSON and "null" parses but
	// holds no object, so both count as failed; type 5 is just logged. The good code stands last
	// to show that the bad messages before it do not end the loop.
	Gifts().OnGiftReceived({.messages = {
								{.id = "gift", .type = 2, .Payload = R"({"message": "For you"})"},
								{.id = "torn", .type = 2, .Payload = "{"},
								{.id = "null", .type = 3, .Payload = "null"},
								{.id = "other", .type = 5, .Payload = "?"},
								{.id = "code", .createdAt = kTestStart, .type = 3, .Payload = R"({"code": "AHOY"})"},
							}});
	// An empty batch must not clear what the first one listed.
	Gifts().OnGiftReceived({});

	EXPECT_THAT(Gifts().GetExternalGifts(), ElementsAre(Key("gift")));
	ASSERT_THAT(Gifts().GetInboxCodes(), ElementsAre(Key("code")));
	EXPECT_EQ(Gifts().GetInboxCodes().Find("code")->createdTime, kTestStart);
	EXPECT_THAT(heard, ElementsAre("For you"));
	EXPECT_EQ(log.Count("failed deserializing"), 2);
	EXPECT_EQ(log.Count("Unhandled type recieved. Type = 5"), 1);
}

TEST_F(GiftManagerTest, ARefusalIsExplainedAndOnlyAUsedUpCodeOfTheInboxIsRemembered)
{
	const LogCapture log;
	// Known refusals have a text of their own; any other gets the general text with the code from
	// the services below it.
	const std::pair<const char*, std::string> cases[] = {
		{"ERR_GIFTING_ALREADYCONSUMED", Text("CodeErrorUsed")},
		{"ERR_GIFTING_NOTVALID", Text("CodeErrorNotValid")},
		{"ERR_GIFTING_EXPIRED", Text("CodeErrorExpired")},
		{"ERR_NEW", Text("InvalidRequestException") + "\n\nERR_NEW"},
	};
	for (const auto& [refusal, text] : cases) {
		wire->Refuse(kRedeem, refusal);
		EXPECT_EQ(Claim("typed", FromInbox::No).LocalizedErrorMessage, text);
		// The refusal doubles as the gift code here, so the remembered list shows which refusals
		// led to an entry.
		EXPECT_EQ(Claim(refusal, FromInbox::Yes).LocalizedErrorMessage, text);
	}

	// The typed codes are missing, and so are the inbox codes refused as not valid or for an
	// unknown reason, which may be tried again.
	EXPECT_THAT(player->Data().claimedInboxItems, ElementsAre("ERR_GIFTING_ALREADYCONSUMED", "ERR_GIFTING_EXPIRED"));
	// Four cases with two claims each make eight announcements, all without rewards.
	EXPECT_THAT(told, testing::AllOf(testing::SizeIs(8), testing::Each(IsEmpty())));
}

TEST_F(GiftManagerTest, NothingIsSentWithoutACodeOrAnAccount)
{
	EXPECT_EQ(Claim("", FromInbox::No).LocalizedErrorMessage, Text("CodeError"));
	LogOut();
	// Set up without a sign-in, so that the next calls run for a player who has no account.
	player->Setup();
	EXPECT_EQ(Claim("FAIRWINDS", FromInbox::No).LocalizedErrorMessage, Text("LoginRequiredBody"));
	EXPECT_FALSE(Await(Gifts().CheckAndRecieve()));
	EXPECT_EQ(wire->CountOf(kRedeem), 0);
}

TEST_F(GiftManagerTest, OneClaimRunsAtATime)
{
	std::vector<bool> busy;
	Gifts().claimingCode.Add([&](bool inProgress) { busy.push_back(inProgress); });
	// Holding the request keeps the first claim in progress while the second is tried.
	wire->Hold(kRedeem);
	const auto first = Gifts().ClaimCode("FAIRWINDS", FromInbox::No);

	EXPECT_EQ(Claim("WELCOME", FromInbox::No).LocalizedErrorMessage, Text("CodeErrorRetry"));
	wire->Release();

	EXPECT_TRUE(Await(first).IsSuccess());
	// The refused second claim must not raise the event, or listeners would take the first for
	// finished too early.
	EXPECT_THAT(busy, ElementsAre(true, false));
	EXPECT_EQ(wire->CountOf(kRedeem), 1);
}

TEST_F(GiftManagerTest, AReplyWithoutReadableRewardsStillCountsAndRefreshesTheWallets)
{
	// The reply is properly signed, but the payload inside it is torn JSON. The code has been
	// redeemed by then, so the claim succeeds with an empty reward table, and the balances are
	// fetched to find out what was given.
	wire->Answer(kRedeem, TestWire::Signed(R"({"redeemMessage": {"messageData": {"payload": "{"}}})"));

	EXPECT_TRUE(Claim("AHOY", FromInbox::No).IsSuccess());

	EXPECT_THAT(told, ElementsAre(IsEmpty()));
	EXPECT_EQ(wire->CountOf("bank/balances"), 1);
}

TEST_F(GiftManagerTest, AGiftArrivesAlsoWhenTheReplyWasLost)
{
	Await(Gifts().CheckAndRecieve());
	const std::string code = Gifts().GetInboxCodes().begin()->second.code;
	const LogCapture log;
	// The services carry out the request here and just the answer is lost, so the claim looks
	// failed although the coins were granted.
	wire->LoseReplies(kRedeem);
	EXPECT_FALSE(Claim(code, FromInbox::Yes).IsSuccess());
	// The wallets catch up after the claim has already returned, hence the stepping.
	EXPECT_TRUE(StepUntil([&] { return player->PlayerCurrencyManager->GetCurrency("DuziviRudid") > 0; }));
}

TEST_F(GiftManagerTest, AClaimThatOutlastsItsPlayerTellsNobody)
{
	wire->Hold(kRedeem);
	const auto claim = Gifts().ClaimCode("WELCOME", FromInbox::Yes);
	ASSERT_TRUE(StepUntil([&] { return wire->held == 1; }));
	LogOut();
	SignIn(SignUp("Next"));

	wire->Release();
	Await(claim);

	// The reply belongs to the player who logged out: it may reach neither the listener nor the
	// save and wallets of the next one.
	EXPECT_THAT(told, IsEmpty());
	EXPECT_THAT(player->Data().claimedInboxItems, IsEmpty());
	EXPECT_EQ(player->PlayerCurrencyManager->CachedCurrencies(), nullptr);
}

} // namespace
