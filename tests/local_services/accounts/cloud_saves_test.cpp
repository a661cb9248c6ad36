/*
 * Drives saving, loading and the one-device rule of an account, partly through the typed client
 * API and partly through raw requests whose error codes are compared. Data goes in through one
 * sign-in and comes back through another, so what is read has to come from the services. The clock
 * is moved by hand, which lets a test reach the end of a waiting time exactly.
 */
#include "local_services/accounts/cloud_saves.h"

#include "local_services/call.h"
#include "support/local_services/local_services_test.h"
#include "vessa/api.h"
#include "vessa/vessa_account.h"

using CloudSavesTest = LocalServicesTest;

TEST_F(CloudSavesTest, TheClientFindsNoFileAtFirstAndThenWhatItSavedForGood)
{
	const TestAccount ada = SignUp("Ada"), bob = SignUp("Bob");
	const auto signIn = [](const TestAccount& who) {
		return MakeApi()->InstantiateVessaAccount({.user = {.vessaID = who.id}, .session = {.sessionID = who.session}}).Result();
	};
	const auto load = [&](const TestAccount& who, Vessa::Storage_Load::Wanted wanted) {
		return Finish(signIn(who)->storage_Load.Call("Profile.save", who.id, wanted));
	};
	using enum Vessa::Storage_Load::Wanted;

	const std::string data(Local::CloudSaves::kLargestFile, 'x');
	// The second upload has the same name and the largest allowed size, so it has to replace the
	// first.
	for (int upload = 0; upload < 2; ++upload)
		Finish(signIn(ada)->storage_Save.Call("Profile.save", data, {.metadata = R"({"deviceID":"d"})"}));
	PassTime(std::chrono::years(1));
	EXPECT_EQ(load(ada, Body).data, data);
	EXPECT_EQ(load(ada, MetaOnly).data, std::nullopt);
	EXPECT_EQ(load(ada, MetaOnly).storageOptions.value().metadata, R"({"deviceID":"d"})");

	// A missing file is no error: the reply still has storage options, only without data and
	// metadata.
	const Vessa::StorageModel missing = load(bob, Body);
	EXPECT_EQ(missing.data, std::nullopt);
	EXPECT_EQ(missing.storageOptions.value().metadata, std::nullopt);
}

TEST_F(CloudSavesTest, AFullAccountTakesNoNewFileButStillReplacesItsOwnUnlessItNeverStops)
{
	const TestAccount ada = SignUp("Ada");
	const auto save = [&](int file) {
		return Ask(ada, "storage/save/buffer", {{"filename", std::to_string(file)}, {"data", "x"}}).error;
	};
	for (int file = 0; file < Local::CloudSaves::kMostFiles; ++file)
		EXPECT_EQ(save(file), "");
	// Names 0 to kMostFiles - 1 fill the account, so this name is one too many, while saving 0
	// again adds no file.
	EXPECT_NE(save(Local::CloudSaves::kMostFiles), "");
	EXPECT_EQ(save(0), "");

	std::string last;
	for (int count = 0; count < 200; ++count)
		last = save(0);
	// Only the last of the 200 answers is checked, so the exact allowance stays open.
	EXPECT_EQ(last, Local::kTooManyRequests);
	FrameLoop::Step(2s);
	EXPECT_EQ(save(0), "");
}

TEST_F(CloudSavesTest, OneDevicePlaysUntilItsTimeIsUpOrAnotherInsists)
{
	const TestAccount desk = SignUp("Ada"), laptop = SignInAgain(desk);
	const auto claim = [&](const TestAccount& device, bool insist = false) {
		const Json reply = Get(device, "user/online/singleSession", {{"duration", 60'000}, {"makeCurrent", insist}});
		EXPECT_FALSE(reply["online"].contains("sessionID"));
		return reply["online"]["currentSessionIsActive"].get<bool>();
	};
	EXPECT_TRUE(claim(desk));
	EXPECT_TRUE(claim(SignUp("Bob")));
	PassTime(59s);
	EXPECT_FALSE(claim(laptop));
	EXPECT_TRUE(claim(desk));
	// The desk renewed its minute at 59 seconds, so at 118 seconds the laptop is still refused.
	PassTime(59s);
	EXPECT_FALSE(claim(laptop));
	EXPECT_TRUE(claim(laptop, true));
	EXPECT_FALSE(claim(desk));
	// The laptop's claim ends after exactly 60 seconds, and the desk's refused attempt has not
	// changed that.
	PassTime(60s);
	EXPECT_TRUE(claim(desk));
}
